// Copied texts reach other programs, and theirs the app. What is marked can be pasted with the middle button.
#pragma once

#include <optional>
#include <string>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

struct KeyPress;

namespace Desktop {

class Clipboard {
 public:
  Clipboard();
  ~Clipboard();
  static std::optional<std::string> markedText();  // none of a secret
  static bool marks(const KeyPress& press);
  void offerSelection() const;  // after each press of the mouse, and of a key that marks
  void pasteSelection(CGPoint at) const;
};

}

}
