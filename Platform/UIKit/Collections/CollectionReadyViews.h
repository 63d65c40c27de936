// Views of a collection view that are ready though nobody sees them: what is about to be seen is made ahead, and what
// has just left sight may come back. They are in no window, and wait there for a second.
#pragma once

#include <functional>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Collections/ReusePool.h"
#include "Platform/UIKit/Collections/UICollectionViewLayout.h"

namespace CorvinaKit {

class CollectionReadyViews {
 public:
  using Attributes = UICollectionViewLayoutAttributes;
  using View = Ref<UICollectionReusableView>;
  using Maker = std::function<View(const Attributes&)>;  // none: it is in sight, or there is nothing to be seen
  CollectionReadyViews(UICollectionView& page, ReusePool& pool, Maker maker);

  struct Pass {
    CGRect visible{};
    CGFloat scrolled = 0;  // since the one before
    bool hasNewLayout = false, hasMadeViews = false;
  };
  void makeAhead(const Pass& after);
  void keep(const View& view);  // it has just left sight
  View take(const Attributes& place);  // none: it has to be made
  void recycleOldest(const ReusePool::Name& name);  // of those that have been seen: the others soon will be
  void recycleAll();

 private:
  struct Ready {
    View view{};
    bool hasBeenSeen = false;
    double until = 0;
  };
  void add(const View& view, bool hasBeenSeen);
  std::vector<Ready>::iterator find(const Attributes& place);
  bool make(const Attributes& place);  // false: there is nothing to do
  void lookAhead(const CGRect& visible);
  void lookAheadSoon();
  void recycleUnwanted(const CGRect& visible);

  UICollectionView& page_;
  ReusePool& pool_;
  Maker maker_{};
  std::vector<Ready> ready_{};  // the oldest first
  bool willLookAhead_ = false, looksAhead_ = false;  // after a later pass or the next one, if the page rests
  CGFloat lookedUntil_ = 0;  // all down to here has been made once
  std::size_t lookedAt_ = 0;  // so many of the elements below
};

}
