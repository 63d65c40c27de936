#include "CorvinaStoreUI/Cells/ExternalLinkCell.h"

#include <algorithm>
#include <limits>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaStoreUI {
namespace {

constexpr CGFloat glyphSpacing = 10;

}

void ExternalLinkCell::init(CGRect frame) {
  UICollectionViewListCell::init(frame);
  const auto font = Platform::preferred(Fonts::body, Fonts::title3)();
  auto configuration = UIListContentConfiguration::cell();
  configuration.axesPreservingSuperviewLayoutMargins = UIListContentConfiguration::Axes::none;
  configuration.directionalLayoutMargins.leading = configuration.directionalLayoutMargins.trailing = 0;
  configuration.textProperties = {.font = font, .color = Theme::appTintColor()};
  listContent_ = make<UIListContentView>(configuration);
  iconView_ = make<UIImageView>(UIImage::systemNamed("arrow.up.forward.app"));
  iconView_->setPreferredSymbolConfiguration(UIImageSymbolConfiguration::withFont(font, UIImageSymbolScale::medium));
  contentView()->addSubview(listContent_);
  contentView()->addSubview(iconView_);
}

void ExternalLinkCell::applyModel(const Ref<Action>& model) {
  auto configuration = listContent_->configuration();
  configuration.text = model->title();
  listContent_->setConfiguration(configuration);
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
