// Lets input methods write: letters with accents, scripts with more signs than keys, keyboards on the screen.
#pragma once

#include <string>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

class QEvent;
class QInputMethodEvent;

namespace CorvinaKit {

class UIResponder;

namespace Desktop {

class TextInput {
 public:
  explicit TextInput(Block commitAll = {});  // for tests: makes the methods write what they hold
  ~TextInput();
  bool handle(QEvent& event);  // true if the event was for an input method
  void follow();  // after each painting: they hear of another text, and where its caret is
  void showKeyboard(CGPoint at);  // after a tap on the text that is written, since the keyboard may have been closed

 private:
  void finish();  // what is being written stays where it stands
  void write(const QInputMethodEvent& event);

  Block commitAll_;
  std::string written_{}, echo_{};  // the last text; what a method may write once more since it had to finish
  Weak<UIResponder> text_{};
  CGRect caret_{};
};

}

}
