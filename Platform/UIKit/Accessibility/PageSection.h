// The section of a page that something stands in. A page only makes what is near, so the next section may not be there
// yet.
#pragma once

#include "Platform/Foundation/NSRange.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UICollectionView;
class UIView;

class PageSection {
 public:
  explicit PageSection(const Ref<UIView>& view);  // one that is in no page has no neighbours
  bool isInPage(const UIView& view) const;  // the same one
  bool isFollowedBy(const UIView& view, int by) const;  // which stands further on that way
  bool revealNext(int by);  // brings that into sight, and becomes it; false: this is the last one
  void revealAgain() const;  // the place where the page was at the beginning
  bool revealStart() const;  // of the page; false: it is there

 private:
  bool revealHeading() const;  // false: there is none, or it is there

  Ref<UICollectionView> page_{};
  bool isAtRow_ = false;  // what stands in a row comes after the heading of its section
  NSInteger section_ = 0;
  CGPoint offset_{};  // of the page
};

}
