// Where the focus was on pages that went away, or behind menus. It comes back with them.
#pragma once

#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Accessibility/FocusPath.h"

namespace CorvinaKit {

class FocusHistory {
 public:
  void keep(const FocusPath& path);  // until its page is there again
  void followPlaces();
  // What has the focus, now that views may have gone: the same in new views, else what took its place. With its page,
  // or behind a menu, it has gone for as long as that is so: then what had the focus before has it again, or the new
  // page begins.
  Ref<UIAccessible> find(const FocusPath& latest, const KeyboardStops& stops);

 private:
  std::vector<FocusPath> paths_{};  // the latest last
};

}
