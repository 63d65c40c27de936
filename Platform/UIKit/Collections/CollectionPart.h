// An item of a collection view, or what stands beside items. Who holds it finds the view that shows it, also after the
// content has changed.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewLayout.h"

namespace CorvinaKit {

class UICollectionReusableView;
class UICollectionView;

class CollectionPart : public Object {
 public:
  void init(Weak<UICollectionView> page, UICollectionViewLayoutAttributes place);
  Ref<UICollectionReusableView> view() const;  // none: it isn't displayed
  bool isGone() const { return isGone_; }
  void follow(const UICollectionViewUpdate& update);

 private:
  Weak<UICollectionView> page_{};
  UICollectionViewLayoutAttributes place_{};
  bool isGone_ = false;
};

}
