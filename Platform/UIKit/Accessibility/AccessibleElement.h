// Something on screen as a screen reader or the keyboard finds it: what it is called, and what can be done with it.
#pragma once

#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/UIAccessible.h"

namespace CorvinaKit {

class UIScrollView;
class UIView;
class UIViewController;

struct AccessibleElement {
  Ref<UIAccessible> source{};  // a view, or a link in the text of one
  std::string name{};
  CGRect place{};  // on screen, when the element was found
  bool isPressable = false;
  std::vector<AccessibleElement> inner{};  // buttons in it

  Ref<UIView> view() const;  // the source, or the view that shows it
  Ref<UIViewController> page() const;  // the whole one that it stands in, or whose bar it stands in
  CGRect placeNow() const;
  std::vector<Ref<UIScrollView>> lists() const;  // around it, the innermost first
  CGRect partInSight() const;  // without what its lists have scrolled away, or something else lies over
  bool isSeen() const;  // half of it, or as much as fills half of its list
  bool isWhollySeen() const;

  std::string value() const;  // with those of the views that it speaks for, as are the actions
  std::string hint() const;
  std::vector<UIAccessibilityCustomAction> actions() const;

  void reveal() const;  // scrolls it into sight
  void press() const;  // does what a tap would
  bool slide(int toTheRight) const, slideTo(double share) const;  // false: it is no slider
  void openMenu() const;  // the one of a secondary click, else one that lists its actions
};

bool isShown(const UIView& view);  // neither hidden nor transparent
bool isTypedInto(const UIView& view);

}
