// What somebody is at, as a path: the page, the part of its list, and the element there. Views are made anew, or serve
// other items; the path still tells what was meant.
#pragma once

#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

struct UIAccessible;
class CollectionPart;
class KeyboardStops;
class UIScrollView;
class UIView;
class UIViewController;

class FocusPath {
 public:
  FocusPath() = default;  // nowhere
  explicit FocusPath(const Ref<UIAccessible>& element);
  void pointAtElement() const;  // so that it stays in sight when the page gets another size
  Ref<UIAccessible> element() const;  // none: its view has gone, or stands for something else
  Ref<UIAccessible> find(const KeyboardStops& stops) const;  // the same, also in new views
  Ref<UIAccessible> successor(const KeyboardStops& stops) const;  // what took its place on the same page
  Ref<UIAccessible> firstBeyond(const KeyboardStops& stops) const;  // on the page that took the place of its page
  bool isPageEmpty(const KeyboardStops& stops) const;  // it is in front, with nothing to press, as while it loads
  bool isFar(const KeyboardStops& stops) const;  // in its list, which is in use and only makes views for what is near
  bool isOnPageOf(const FocusPath& other) const;
  bool isAtSelectedRow() const;  // of a list whose rows stay selected
  std::vector<Ref<UIScrollView>> lists() const;  // around it on its page, the innermost first
  bool isInMenu() const { return onPage_.empty(); }
  void follow(const KeyboardStops& stops);  // notes how it is called now
  CGRect place() const { return place_; }  // on screen, when it was seen last
  void setPlace(CGRect place) { place_ = place; }
  void followPlace();  // behind a menu or sheet, where no ring does
  void leaveByEdge();  // of its lists: the place from now on, where it has been scrolled away

 private:
  bool isPageShown() const;

  Weak<UIAccessible> element_{};
  std::string name_{};
  CGRect place_{};
  Weak<UIViewController> page_{};  // none for menus
  Ref<CollectionPart> part_{};  // none outside of lists
  bool isPart_ = false;  // as a whole; else it stands in it
  bool isButtonOfRow_ = false;  // beside what the row itself does
  bool isInBar_ = false;  // which shows the buttons of the page that is on top
  std::vector<Weak<UIView>> onPage_{}, beyond_{};  // the views around it, the innermost first
};

}
