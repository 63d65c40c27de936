/*
 * Shows a text in a text view that can't be edited or scrolled, and makes links of the pieces
 * named by the items. A tap comes back as a URL, which itemFor matches with the link of an item,
 * whose action is then run. Layout narrows the text view to the width of its text.
 */
#include "CorvinaStoreUI/Text/LinkedTextView.h"

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::CorvinaStoreUI {

using TextKey = NSAttributedStringKey;

void LinkedTextView::init(const FontUseCase& useCase) {
  // Made before UIView::init, since overrides such as sizeThatFits go straight to it.
  textView_ = make<DynamicTypeTextView>(useCase);
  textView_->setEditable(false);
  textView_->setScrollEnabled(false);
  UIView::init();
  // Weak, because this view owns the text view and a strong reference back would keep both alive.
  textView_->setDelegate(weak(this));
  addSubview(textView_);
}

void LinkedTextView::setText(std::optional<std::string> text, std::vector<Item> items) {
  text_ = std::move(text);
  items_ = std::move(items);
  setNeedsLayout();
  if (!text_) return textView_->setText(std::nullopt);
  AttributedString shown(*text_, {{TextKey::font, textView_->font()}});
  // Each search starts behind the last link, so equal pieces get places of their own: in "Terms or
  // Terms" the first is found at 0 and the second, searched from 5, at 9. A piece that isn't found
  // is skipped and doesn't move the start.
  std::size_t searched = 0;
  for (std::size_t i = 0; i < items_.size(); ++i) {
    const auto& wanted = items_[i].text;
    const auto found = text_->find(wanted, searched);
    const auto link = linkOf(i);
    if (found == std::string::npos || !link) continue;
    // The search counts bytes but attributes count UTF-16 units: an é in UTF-8 is two bytes and
    // one unit.
    shown.addAttribute(TextKey::link, *link, utf16Range(*text_, {found, wanted.size()}));
    searched = found + wanted.size();
  }
  textView_->setAttributedText(make<NSAttributedString>(std::move(shown)));
}

// The index at the end tells items with the same text apart. Without a valid host there is no
// link.
std::optional<URL> LinkedTextView::linkOf(std::size_t item) const {
  const auto text = percentEncodedHost(items_[item].text);
  return text ? URL::parse("attr-text://" + *text + "#" + std::to_string(item)) : std::nullopt;
}

std::optional<LinkedTextView::Item> LinkedTextView::itemFor(const URL& url) const {
  // Links are built again and compared, so no table has to be kept in step with items_.
  for (std::size_t i = 0; i < items_.size(); ++i)
    if (linkOf(i) == url) return items_[i];
  return std::nullopt;
}

bool LinkedTextView::textViewShouldInteractWithURL(UITextView&, const URL& url, NSRange,
                                                   UITextItemInteraction interaction) {
  const auto item = itemFor(url);
  if (item && interaction == UITextItemInteraction::invokeDefaultAction) runAction(item->action, strong(this), *this);
  // False for links of its own, even when the interaction runs no action, so the text view doesn't
  // try to open them; other URLs are left to it.
  return !item;
}

void LinkedTextView::layoutSubviews() {  // what lies beside the text can't be tapped
  UIView::layoutSubviews();
  // Without a use case there is no font to measure with, and the frame stays as it was.
  if (!textView_->fontUseCase()) return;
  const auto options =
      NSStringDrawingOptions::usesLineFragmentOrigin | NSStringDrawingOptions::truncatesLastVisibleLine;
  const TextAttributes attributes{{TextKey::font, textView_->fontUseCase()->font()}};
  const auto measured = cachedBoundingRect(textView_->text(), bounds().size, options, attributes).width();
  const auto width = roundedToScaleOf(measured, *this, FloatingPointRoundingRule::up);  // or the last word would wrap
  const auto& lines = textView_->textLayout()->lines();
  // The first line decides for the whole text; without lines it counts as left to right.
  const bool isRightToLeft = !lines.empty() && lines[0].direction == UIUserInterfaceLayoutDirection::rightToLeft;
  // In bounds from 0 to 200, a right-to-left text of width 80 starts at 120.
  const auto x = isRightToLeft ? bounds().maxX() - width : bounds().minX();
  textView_->setFrame({x, bounds().minY(), width, bounds().height()});
}

CGSize LinkedTextView::sizeThatFits(CGSize size) const { return textView_->sizeThatFits(size); }

}
