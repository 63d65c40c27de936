// Closures for gesture recognisers, in place of targets.
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIGestureRecognizer;

namespace CorvinaStoreUI {

class GestureRecognizerHandler : public Object {
 public:
  using Handler = std::function<void(UIGestureRecognizer& recognizer)>;
  void init(Handler handler);
  void handleAction(UIGestureRecognizer* sender);

 private:
  Handler handler_{};
};

// Runs each time the recogniser fires, and lives as long as it. Several may be added.
void addHandler(UIGestureRecognizer& recognizer, GestureRecognizerHandler::Handler handler);

}
