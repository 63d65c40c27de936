// A show or a channel as most pages present it: square artwork with a title and a subtitle below.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Cells/ShelfCellHeight.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UILabel;

namespace MercatorKit {
class Action;
class LegacyLockup;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class LegacyCachingArtworkView;

class LargeLockupView : public UIView,
                        public HoverableLegacyCellWithArtworkContainer,
                        public LegacyCellWithArtworkView {
 public:
  // Fixed by init() for the life of the view, since it decides which labels are made.
  struct Style {
    bool showsOrdinal = false;  // the place in a chart, above the title
    bool isCircle = false;
    bool operator==(const Style&) const = default;
  };
  // Static, so that a shelf can be measured before any view exists.
  static ShelfCellHeight estimatedHeight(const Style& style, const UITraitCollection& traits);  // of any lockup

  using UIView::init;
  // Has to come before apply() and layout: the artwork, its container and the labels are null
  // until then.
  void init(Style style);
  // The width sets the preferred artwork size until the first layout with a width above zero.
  void apply(const Ref<LegacyLockup>& lockup, CGFloat width);  // `width`: that of the artwork
  void prepareForReuse();
  const Ref<DynamicTypeLabel>& ordinalLabel() const { return ordinalLabel_; }  // this and the last one may be none
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<DynamicTypeLabel>& subtitleLabel() const { return subtitleLabel_; }
  const Ref<DynamicTypeLabel>& explicitLabel() const { return explicitLabel_; }
  void layoutSubviews() override;

  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }
  void updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) override;

  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override { return preferredArtworkSize_; }
  ContentMode contentMode(const ArtworkCrop& crop) const override;

 private:
  std::optional<std::string> spokenText() const;
  void showExplicitBadge(bool isExplicit);
  void setSubtitleAction(Ref<Action> action);
  void subtitleTapped();
  void updateUnderlines();

  Style style_{};
  Ref<LegacyCachingArtworkView> artworkView_{};
  Ref<ArtworkContainer> artworkContainer_{};
  CGSize preferredArtworkSize_{};
  // The title and subtitle exist from init() on, the ordinal only if the style asks for it, and
  // the badge from the first explicit lockup with a title.
  Ref<DynamicTypeLabel> ordinalLabel_{}, titleLabel_{}, subtitleLabel_{}, explicitLabel_{};
  // Spoken but not shown. When it is empty, the title's text is spoken.
  std::optional<std::string> titleAccessibilityLabel_{};
  // Null means that the subtitle belongs to the same link as the title.
  Ref<Action> subtitleAction_{};
  // Where the last hover event found the pointer, kept so that underlines can be worked out again
  // when the action changes without a move.
  bool isPointerOnTitle_ = false, isPointerOnSubtitle_ = false;
};

}

}
