// An item of a collection view, or what stands beside items. Who holds it finds the view that shows it, also after the
// content has changed.
#pragma once

#include <optional>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Collections/UICollectionViewLayout.h"

namespace CorvinaKit {

class UICollectionReusableView;
class UICollectionView;

class CollectionPart : public Object {
 public:
  void init(Weak<UICollectionView> page, UICollectionViewLayoutAttributes place);
  Ref<UICollectionView> page() const;  // none: it is no longer there
  Ref<UICollectionReusableView> view() const;  // none: it isn't displayed
  bool isFar() const;  // it is still there, only too far away for a view
  std::optional<CGRect> frame() const;  // in the page's content, also then
  const UICollectionViewLayoutAttributes& place() const { return place_; }
  // A menu, a popover or the keyboard's focus belongs to that part of the view: it stays in sight when the page gets
  // another size.
  void pointAt(CGRect rect);
  const std::optional<CGRect>& pointedAt() const { return pointedAt_; }
  void follow(const UICollectionViewUpdate& update);

 private:
  Weak<UICollectionView> page_{};
  UICollectionViewLayoutAttributes place_{};
  std::optional<CGRect> pointedAt_{};
  bool isGone_ = false;
};

}
