#include "CorvinaStoreUI/Cells/ExternalLinkCell.h"

#include <algorithm>
#include <limits>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaStoreUI {
namespace {

constexpr CGFloat glyphSpacing = 10;

}

ShelfCell ExternalLinkCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.separatorMode = {.layout = ShelfCellListSeparatorMode::Layout::marginToMargin}}};
}

void ExternalLinkCell::init(CGRect frame) {
  UICollectionViewListCell::init(frame);
  listContent_ = make<UIListContentView>();
  iconView_ = make<UIImageView>(UIImage::systemNamed("arrow.up.forward.app"));
  contentView()->addSubview(listContent_);
  contentView()->addSubview(iconView_);
}

void ExternalLinkCell::applyModel(const Ref<Action>& model) {
  title_ = model->title();
  showContent();
}
void ExternalLinkCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewListCell::traitCollectionDidChange(previous);
  showContent();  // the glyph is as large as the text
}

void ExternalLinkCell::showContent() {
  const auto font = Platform::preferred(Fonts::body, Fonts::title3)();
  auto content = UIListContentConfiguration::cell();
  content.axesPreservingSuperviewLayoutMargins = UIListContentConfiguration::Axes::none;
  content.directionalLayoutMargins.leading = content.directionalLayoutMargins.trailing = 0;
  content.text = title_;
  content.textProperties = {.font = font, .color = Theme::appTintColor()};
  listContent_->setConfiguration(content);
  iconView_->setPreferredSymbolConfiguration(UIImageSymbolConfiguration::withFont(font, UIImageSymbolScale::medium));
  setNeedsLayout();
}

CGSize ExternalLinkCell::textSize() const {
  const auto row = contentView()->bounds().inset(contentView()->layoutMargins());
  const auto room = std::max<CGFloat>(row.width() - glyphSpacing - iconView_->sizeThatFits({}).width, 0);
  return listContent_->sizeThatFits({room, std::numeric_limits<CGFloat>::max()});
}

UICollectionViewLayoutAttributes ExternalLinkCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  auto preferred = attributes;
  preferred.frame.size.height = textSize().height;
  return preferred;
}

void ExternalLinkCell::layoutSubviews() {
  UICollectionViewListCell::layoutSubviews();
  auto& content = *contentView();
  const auto row = content.bounds();
  const auto margins = content.directionalLayoutMargins();
  const auto text = textSize(), icon = iconView_->sizeThatFits({});
  const bool isCompact = traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::compact;
  const auto iconX =
      isCompact ? row.width() - margins.trailing - icon.width : margins.leading + text.width + glyphSpacing;
  listContent_->setFrame(leadingRect({margins.leading, 0, text.width, row.height()}, content));
  iconView_->setFrame(leadingRect({{iconX, roundToViewScale((row.height() - icon.height) / 2, *this)}, icon}, content));
}

}
