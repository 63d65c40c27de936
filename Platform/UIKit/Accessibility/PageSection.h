// The section of a page that something stands in. A page only makes what is near, so the next section may not be there
// yet.
#pragma once

#include "Platform/Foundation/NSRange.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

struct UIAccessible;
class UICollectionView;
class UIView;

class PageSection {
 public:
  explicit PageSection(const Ref<UIView>& view);  // one that is in no page has no neighbours
  bool isInPage(const UIView& view) const;  // the same one
  // Both answer what the keyboard reaches there.
  Ref<UIAccessible> revealBeyond(int by) const;  // in the next section on that way; none: the page stays where it was
  Ref<UIAccessible> revealStart() const;  // of the page; none: that is in sight

 private:
  bool isFollowedBy(const UIView& view, int by) const;
  bool revealNext(int by);  // becomes the section that follows; false: this is the last one
  bool revealHeading() const;  // false: there is none, or it is there

  Ref<UICollectionView> page_{};
  bool isAtRow_ = false;  // what stands in a row comes after the heading of its section
  NSInteger section_ = 0;
  CGPoint offset_{};  // of the page
};

}
