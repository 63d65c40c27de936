// What a menu or popover belongs to: a part of a view. A list keeps it in sight as long as the source exists, and it is
// found again where the list has made new views.
#pragma once

#include <optional>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class CollectionPart;
class UIView;

class PopupSource {
 public:
  PopupSource() = default;  // nothing
  explicit PopupSource(Ref<UIView> view, std::optional<CGRect> rect = {});  // none: all of the view
  Ref<UIView> view() const;  // none: out of sight
  std::optional<CGRect> placeIn(const UIView& container) const;

 private:
  Ref<UIView> viewIn(const Ref<UIView>& part) const;

  Weak<UIView> view_{};
  CGRect share_{0, 0, 1, 1};  // of the view, which may get another size
  Ref<CollectionPart> part_{};  // of the list around it
  std::vector<std::size_t> way_{};  // from there to the view, by the place among subviews
};

}
