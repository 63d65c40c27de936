#include "CorvinaStoreUI/Cells/ExternalLinkCell.h"

#include <algorithm>
#include <limits>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat glyphSpacing = 10;

}

ShelfCell ExternalLinkCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.separatorMode = {.layout = ShelfCellListSeparatorMode::Layout::marginToMargin}}};
}

void ExternalLinkCell::init(CGRect frame) {
  UICollectionViewListCell::init(frame);
  setTintAdjustmentMode(TintAdjustmentMode::normal);  // behind an alert its icon keeps its colour as the title does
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

std::optional<CellLayout> ExternalLinkCell::cellLayout() {
  const auto row = contentView()->bounds();
  const auto margins = contentView()->directionalLayoutMargins();
  const auto icon = iconView_->sizeThatFits({});
  const auto room = std::max<CGFloat>(row.width() - margins.leading - margins.trailing - glyphSpacing - icon.width, 0);
  const auto text = listContent_->sizeThatFits({room, std::numeric_limits<CGFloat>::max()});
  const auto iconX = isCompact(traitCollection()) ? row.width() - margins.trailing - icon.width
                                                  : margins.leading + text.width + glyphSpacing;
  const auto iconY = roundToViewScale((row.height() - icon.height) / 2, *this);
  return CellLayout{
      {{listContent_, {margins.leading, 0, text.width, row.height()}}, {iconView_, {{iconX, iconY}, icon}}},
      text.height};
}

}
