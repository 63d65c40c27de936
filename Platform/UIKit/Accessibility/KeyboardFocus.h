// Where keys go while no text is typed: Tab and arrows take it from element to element, Return and Space press it.
#pragma once

#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

struct AccessibleElement;
struct KeyPress;
struct UIAccessible;
class FocusRing;
class UIView;

class KeyboardFocus {
 public:
  static KeyboardFocus& shared();
  Ref<UIAccessible> element() const;  // none until Tab is pressed, and after each touch
  void set(const Ref<UIAccessible>& element);
  bool handle(const KeyPress& press);  // whether the key did something
  void drop();  // when somebody uses the pointer instead
  void follow();  // at the end of each update: the ring stands around the element, wherever that is
  void reset();  // for tests

 private:
  void take(const Ref<UIAccessible>& element);
  bool step(int by);
  bool go(CGPoint way);  // one step along an axis
  bool press();
  bool openMenu();
  void findAgain();
  void showRing();

  Weak<UIAccessible> element_{};
  CGRect place_{};  // where it was last
  std::vector<Weak<UIView>> enclosingViews_{};  // the innermost first
  std::vector<Weak<UIAccessible>> formerElements_{};  // that went away while they had the focus, the latest last
  bool isActive_ = false, isPressing_ = false, isLooking_ = false;
  Ref<FocusRing> ring_{};
};
