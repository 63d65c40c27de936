// Lets a closure follow a gesture recogniser.
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

class GestureRecognizerHandler : public Object {
 public:
  using Handler = std::function<void(UIGestureRecognizer&)>;
  void init(Weak<UIGestureRecognizer> recognizer, Handler handler);
  Ref<UIGestureRecognizer> gestureRecognizer() const { return recognizer_.lock(); }
  void handleActionFromGestureRecognizer(UIGestureRecognizer* recognizer);

 private:
  Weak<UIGestureRecognizer> recognizer_{};
  Handler handler_{};
};

// Called each time the recogniser fires, as long as that lives.
Ref<GestureRecognizerHandler> addHandler(UIGestureRecognizer& to,
                                         std::function<void(UIGestureRecognizer&, UIGestureRecognizer::State)> handler);

}
