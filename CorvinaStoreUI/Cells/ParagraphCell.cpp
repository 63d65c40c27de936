/*
 * Shows a paragraph, cut to three lines while it is collapsed. applyModel() and a change of traits
 * just mark the text as new and ask for layout; layoutSubviews() then places the text view and
 * fills it, when its size is known. A tap on "more" leads to expand(), which changes the paragraph
 * itself and leaves it to the reload handler to show it again.
 */
#include "CorvinaStoreUI/Cells/ParagraphCell.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/ExpandableTextView.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/ParagraphText.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr int collapsedLines = 3;  // as the text view has it

}

ShelfCell ParagraphCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection& traits) {
  // Just an estimate for the shelf; the measured height comes from cellLayout().
  const auto text = collapsedLines * IdiomSpecificFontUseCase::paragraph().font()->lineHeight();
  return {.layout = ShelfGrid{.cellHeight = {.fractionOfWidth = isMac()             ? 1.0 / 6
                                                                : isCompact(traits) ? 3
                                                                                    : 0.5,
                                             .absolute = text},
                              .usesEstimatedHeight = true}};
}

void ParagraphCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  expandableTextView_ = make<ExpandableTextView>();
  expandableTextView_->setTintColor(Theme::appTintColor());
  // Held weakly, because the cell owns the view that keeps this handler, and a strong reference
  // would close a cycle.
  expandableTextView_->setMoreTapHandler(weakly(this, &ParagraphCell::expand));
  contentView()->addSubview(expandableTextView_);
}

void ParagraphCell::configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>&) {
  const auto color = presentation.background ? presentation.background->color() : nullptr;
  expandableTextView_->setColorBehind(color ? color : Theme::backgroundColor());
}

void ParagraphCell::applyModel(const Ref<Paragraph>& model) {
  paragraph_ = model;
  isTextNew_ = true;
  setNeedsLayout();
}
void ParagraphCell::setReloadHandler(const ModernShelf::ItemPresentation&, Block handler) {
  reload_ = std::move(handler);
}

void ParagraphCell::expand() {
  // A second tap finds the paragraph unfolded and causes no further reload.
  if (!paragraph_ || !paragraph_->isCollapsed()) return;
  paragraph_->setCollapsed(false);
  // Calls a copy, since the reload may set a new handler while this one is still running.
  if (const auto reload = reload_) reload();
}

Paragraph::Text ParagraphCell::text() const {
  return adjustedForContentSizeCategory(paragraph_->text(), traitCollection());
}

std::optional<CellLayout> ParagraphCell::cellLayout() {
  if (!paragraph_) return std::nullopt;
  constexpr CGFloat widestOnMac = 520;
  const auto size = bounds().size;
  const auto width = isMac(traitCollection()) ? std::min(size.width, widestOnMac) : size.width;
  // The frame uses the present height, the second value is the height wanted; 0 lines means no
  // limit. On a Mac, a cell 900 wide sets its text in 520.
  return CellLayout{{{expandableTextView_, {0, 0, width, size.height}}},
                    ExpandableTextView::heightOf(text(), paragraph_->isCollapsed() ? collapsedLines : 0, width)};
}

// The text goes by the size of its view when it decides whether there is more to show.
void ParagraphCell::layoutSubviews() {
  const auto old = expandableTextView_->frame();
  SelfSizingCell::layoutSubviews();
  // Without a paragraph the flag stays set for a later layout. Otherwise it is cleared here, and
  // the text is set again if it is new or its frame has changed.
  if (!paragraph_ || (!std::exchange(isTextNew_, false) && old == expandableTextView_->frame())) return;
  expandableTextView_->setText(text(), paragraph_->isCollapsed(), paragraph_->isLinkDetectionEnabled());
}

void ParagraphCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewCell::traitCollectionDidChange(previous);
  isTextNew_ = true;
  setNeedsLayout();
}

}
