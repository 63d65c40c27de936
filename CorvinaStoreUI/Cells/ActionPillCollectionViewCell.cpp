/*
 * Lays out an action as a rounded pill with an optional icon, a title and an optional chevron.
 * applyModel sets the texts, the tint and which parts are hidden, then asks for layout;
 * layoutSubviews reads those hidden flags to share out the width. The icon's picture does not come
 * from applyModel but through the artwork methods of the cell.
 */
#include "CorvinaStoreUI/Cells/ActionPillCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

constexpr CGFloat pillHeight = 58, verticalPadding = 12, horizontalPadding = 16;
constexpr CGFloat iconSide = 32, iconSpacing = 6, labelSpacing = 10;

}

// The cell is 82 points high: the pill's 58 and 12 above and below, which layoutSubviews takes off
// again. Large text gets a grid of its own.
ShelfCell ActionPillCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&,
                                                  const UITraitCollection& traits) {
  // Three in a row would leave no room for the words on a phone.
  return {.layout = ShelfGrid{.columns = isTextLarge(traits) ? Grid::a : Grid::custom223,
                              .cellHeight = {.absolute = pillHeight + 2 * verticalPadding},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::gutter}}};
}

void ActionPillCollectionViewCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  background_ = make<UIView>();
  background_->setBackgroundColor(Theme::pillBackgroundColor());
  background_->setCornerRadius(CardCorners::pill);
  background_->setClipsToBounds(true);
  label_ = make<DynamicTypeLabel>(UseCase::actionPill(), 2, NSLineBreakMode::byTruncatingTail);
  // Label, template icon and symbol all take the tint, so a single setTintColor in applyModel
  // colours the whole pill.
  label_->setTextColorFollowsTintColor(true);
  chevronView_ = make<UIImageView>(UIImage::systemNamed("chevron.forward"));
  chevronView_->setContentMode(ContentMode::center);
  iconView_ = make<ArtworkView>();
  iconView_->setRenderingMode(UIImageRenderingMode::alwaysTemplate);
  addSubviews(*contentView(), {background_, label_, chevronView_, iconView_});
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
  // The block reads the label whenever it is asked, so a reused cell speaks its present title.
  setAccessibilityLabelBlock([this] { return label_->text(); });
}

void ActionPillCollectionViewCell::applyModel(const Ref<Action>& model) {
  const auto style = model->presentationStyle();
  const bool isTinted = style & ActionPresentationStyle::tintedTitle;
  label_->setText(model->title());
  label_->setFontUseCase(isTinted ? UseCase::actionPill() : UseCase::actionPillEmph());
  // A null tint goes back to the one inherited from the views above, undoing the label colour that
  // an earlier model may have set.
  setTintColor(isTinted ? nullptr : UIColor::label());
  iconView_->setHidden(!model->artwork());
  chevronView_->setHidden(!(style & ActionPresentationStyle::chevron));
  // Title, font and hidden parts all affect the frames, and a reused cell of the same size would
  // not be laid out again by itself.
  setNeedsLayout();
}

void ActionPillCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  auto& content = *contentView();
  const auto pill = content.bounds().inset({verticalPadding, 0, verticalPadding, 0});
  background_->setFrame(pill);

  // Both are the room already used at each end. In a pill 200 wide with an icon and a chevron of
  // 10, leading becomes 16 + 32 + 6 = 54 and trailing 16 + 10 + 10 = 36, which leaves 110 for the
  // label.
  auto leading = horizontalPadding, trailing = horizontalPadding;
  if (!iconView_->isHidden()) {
    const auto y = roundToViewScale(pill.midY() - iconSide / 2, *this);
    iconView_->setFrame(leadingRect({leading, y, iconSide, iconSide}, content));
    leading += iconSide + iconSpacing;
  }
  if (!chevronView_->isHidden()) {
    // Has to come before sizeThatFits, as the font decides how large the symbol is.
    chevronView_->setPreferredSymbolConfiguration(
        UIImageSymbolConfiguration::withFont(UseCase::actionPill().font(traitCollection())));
    const auto width = chevronView_->sizeThatFits({}).width;
    chevronView_->setFrame(leadingRect({pill.width() - trailing - width, pill.minY(), width, pill.height()}, content));
    trailing += width + labelSpacing;
  }
  // Never below zero, even when icon and chevron use up a narrow pill.
  const auto width = std::max<CGFloat>(pill.width() - leading - trailing, 0);
  label_->setFrame(leadingRect({leading, pill.minY(), width, pill.height()}, content));
}

std::optional<CGPath> ActionPillCollectionViewCell::accessibilityPath() const {
  // Covers the pill without the empty strips above and below it. It is worked out anew on each
  // call, since the pill's place in the window changes with scrolling.
  return CGPath::roundedRect(background_->convertTo(background_->bounds(), nullptr), CardCorners::pill);
}

// The same side as the icon's frame in layoutSubviews; change both together.
CGSize ActionPillCollectionViewCell::preferredArtworkSize() const { return {iconSide, iconSide}; }

}
