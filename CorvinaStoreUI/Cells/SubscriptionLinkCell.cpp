/*
 * Shows the title of an action as a row of text that ends in a chevron. applyModel stores the
 * title, and showTitle builds the whole content from it, the current font and the layout
 * direction. A change of traits runs showTitle again without needing the model.
 */
#include "CorvinaStoreUI/Cells/SubscriptionLinkCell.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Key = NSAttributedStringKey;

// The chevron stays on the line of the last word, in the middle of its height.
Ref<NSAttributedString> withChevron(const std::string& title, const Ref<UIFont>& font,
                                    UIUserInterfaceLayoutDirection direction) {
  const bool isRightToLeft = direction == UIUserInterfaceLayoutDirection::rightToLeft;
  // The symbol is configured from the title's font, so its size goes with the text.
  const auto symbols = UIImageSymbolConfiguration::withFont(font, UIImageSymbolScale::large);
  AttributedString chevron(
      NSTextAttachment{UIImage::systemNamed(isRightToLeft ? "chevron.left" : "chevron.right", symbols)});
  // The colour is set before the parts are joined, so it covers the chevron alone; the title gets
  // its own from the text properties. The paragraph style comes after and covers both.
  chevron.addAttribute(Key::foregroundColor, UIColor::secondaryLabel(), chevron.fullRange());
  auto text = AttributedString(title + "\u00A0") + chevron;
  text.addAttribute(Key::paragraphStyle, NSParagraphStyle{.baseWritingDirection = direction}, text.fullRange());
  return make<NSAttributedString>(text);
}

}

ShelfCell SubscriptionLinkCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  // The row has neither a separator nor spacing around it; the margins set in showTitle provide
  // the distance.
  return {.layout = ShelfList{.separatorMode = {ShelfCellListSeparatorMode::Placement::never()}},
          .spacingAbove = Dimension::zero(),
          .spacingBelow = Dimension::zero()};
}

// An action without a title still replaces the content, so the text of a former model does not
// stay.
void SubscriptionLinkCell::applyModel(const Ref<Action>& model) {
  title_ = model->title();
  showTitle();
  setBackgroundConfiguration(UIBackgroundConfiguration::clear());
}

void SubscriptionLinkCell::showTitle() {
  auto content = UIListContentConfiguration::cell();
  content.directionalLayoutMargins.top = Platform::preferred(19, 24);
  content.directionalLayoutMargins.bottom = Platform::preferred(22, 24);
  // preferred picks one of two font functions, and the last pair of brackets calls it, so the font
  // is asked for anew each time.
  const auto font = Platform::preferred(Fonts::footnoteEmph, Fonts::subheadEmph)();
  content.textProperties = {.font = font, .color = UIColor::secondaryLabel()};
  if (title_) content.attributedText = withChevron(*title_, font, effectiveUserInterfaceLayoutDirection());
  setContentConfiguration(content);
}

void SubscriptionLinkCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewListCell::traitCollectionDidChange(previous);
  showTitle();  // its chevron points where the row leads to
}

}
