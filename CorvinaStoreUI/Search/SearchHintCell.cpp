/*
 * Shows a suggested search as a list row with a magnifying glass. applyModel keeps the hint, and
 * both it and a trait change rebuild the content from it in showContent, so text and symbol are
 * made with the same current font.
 */
#include "CorvinaStoreUI/Search/SearchHintCell.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell SearchHintCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.separatorMode = {.layout = ShelfCellListSeparatorMode::Layout::marginToMargin}}};
}

void SearchHintCell::applyModel(const Ref<SearchAction>& model) {
  hint_ = model;
  showContent();
}

void SearchHintCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewListCell::traitCollectionDidChange(previous);
  showContent();  // the symbol is as large as the text
}

void SearchHintCell::showContent() {
  // A trait change may come before the first model.
  if (!hint_) return;
  AttributedString text(hint_->term());
  // The term is in the secondary colour set below; the matched range gets the stronger label
  // colour, which as an attribute wins over it. Without a match the whole term stays secondary.
  if (const auto typed = looseRange(hint_->term(), hint_->highlightText().value_or("")))
    text.addAttribute(NSAttributedStringKey::foregroundColor, UIColor::label(), *typed);

  const auto font = Fonts::body();
  auto content = defaultContentConfiguration();
  content.attributedText = make<NSAttributedString>(text);
  content.textProperties = {.font = font, .color = UIColor::secondaryLabel()};
  content.image = UIImage::systemNamed("magnifyingglass");
  content.imageProperties = {.tintColor = UIColor::label(),
                             .preferredSymbolConfiguration = UIImageSymbolConfiguration::withFont(font)};
  content.imageToTextPadding = 8;
  content.directionalLayoutMargins.leading = content.directionalLayoutMargins.trailing = 0;
  setContentConfiguration(content);
}

}
