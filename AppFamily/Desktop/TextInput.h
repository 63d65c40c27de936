// Lets input methods write: letters with accents, scripts with more signs than keys.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

class QEvent;

namespace CorvinaKit {

class UIResponder;

namespace Desktop {

class TextInput {
 public:
  bool handle(QEvent& event);  // true if the event was for an input method
  void follow();  // after each painting: they hear of another text, and where its caret is

 private:
  Weak<UIResponder> text_{};
  CGRect caret_{};
};

}

}
