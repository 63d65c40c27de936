// Lets input methods write: letters with accents, scripts with more signs than keys, keyboards on the screen.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

class QEvent;

namespace CorvinaKit {

class UIResponder;

namespace Desktop {

class TextInput {
 public:
  TextInput();
  ~TextInput();
  bool handle(QEvent& event);  // true if the event was for an input method
  void follow();  // after each painting: they hear of another text, and where its caret is
  void showKeyboard(CGPoint at);  // after a tap on the text that is written, since the keyboard may have been closed

 private:
  Weak<UIResponder> text_{};
  CGRect caret_{};
};

}

}
