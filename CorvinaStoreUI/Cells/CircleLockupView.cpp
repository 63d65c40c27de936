/*
 * Draws a lockup as round artwork over a block of texts of fixed height, with or without a card
 * behind. The kind and orientation of the item choose a Spec, and metrics() turns that into
 * heights, styles and gaps. The view reads those metrics while it builds its body, and shelfCell()
 * derives the cell's height from the same ones. Both scale the text height by the first label's
 * style, so a change to one must be made in the other, or the content no longer fills its cell.
 */
#include "CorvinaStoreUI/Cells/CircleLockupView.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "CorvinaStoreUI/Artwork/Artwork.h"
#include "CorvinaStoreUI/Artwork/ArtworkStyleModifier.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Spec = CircleLockupView::Spec;
using Metrics = CircleLockupView::Metrics;
using Style = CUITextStyle;
using Kind = ModernShelf::ItemKind;

// Applied at the top and both sides of a card, but not at the bottom; contentWidth() and
// shelfCell() allow for exactly that.
constexpr CGFloat cardPadding = 8;

// Used by the constructor and by shelfCell(), so that the view and its cell agree. A horizontal
// circleChartLockup, for example, gets the large channel card with an ordinal, and a vertical one
// the large people lockup with an ordinal.
Metrics metricsOf(const ModernShelf::ItemPresentation& presentation) {
  const auto kind = presentation.itemKind;
  const bool hasOrdinal = kind == Kind::circleChartLockup || kind == Kind::channelChartLockup;
  const bool isHorizontal = presentation.orientation == ModernShelf::ItemPresentation::Orientation::horizontal;
  const auto spec = [&] {
    switch (kind) {
      case Kind::largeCircleLockup:
      case Kind::circleChartLockup:
        return isHorizontal ? Spec::channelLockupLargeSizeClasses : Spec::peopleLockupLargeSizeClasses;
      case Kind::channelLockup:
      case Kind::channelChartLockup:
        return Spec::channelLockupSmallSizeClasses;
      default:
        return Spec::peopleLockupSmallSizeClasses;
    }
  }();
  return CircleLockupView::metrics(spec, hasOrdinal);
}

// Shared by the measuring in fontForWholeWords() and the title's line limit; were they to differ,
// the font would be chosen for another layout than the one shown.
constexpr int titleLines = 2;

// As large as the style has it, unless a word would then break that a smaller font keeps whole, with all of the title.
Vellum::Font fontForWholeWords(CUITextStyle style, const std::string& text, CGFloat width) {
  constexpr CGFloat smallestShare = 0.7;
  // Runs once the traits are known, since the point size to start from depends on the text size
  // that they carry.
  const auto fit = [=, usual = Vellum::Font(style)](const UITraitCollection& traits) {
    const auto font = usual.resolved(traits);
    const auto linesIn = [&](const Ref<UIFont>& font) {
      return make<TextLayout>(AttributedString(text), NSTextContainer{{width, 0}, titleLines}, TextDefaults{font});
    };
    const auto breaksWord = [](const TextLayout& layout) {
      return std::ranges::any_of(layout.lines(), &TextLine::endsWithinWord);
    };
    // Without a width there is nothing to measure against, and a title that breaks no word keeps
    // the usual font.
    if (width <= 0 || !breaksWord(*linesIn(font))) return font;
    // Steps down by whole points. From 17 it tries 16 to 12, as 0.7 * 17 is 11.9; from 15.5 it
    // starts at 15.
    for (auto size = std::ceil(font->pointSize()) - 1; size >= smallestShare * font->pointSize(); --size) {
      const auto smaller = UIFont::withDescriptor(font->fontDescriptor(), size);
      const auto layout = linesIn(smaller);
      // A smaller size must pass both tests: whole words are no gain if the end of the title is
      // cut off.
      if (!layout->isTruncated() && !breaksWord(*layout)) return smaller;
    }
    // No size helped, so the word breaks at the usual size rather than at a small one.
    return font;
  };
  // The name carries the text, the style's case and the width, the values that the closure
  // captures, so that titles or widths with different results do not share a name.
  return Vellum::Font::named(joined({text, caseName(style.textStyle), describe(width)}, "/"), fit);
}

Vellum::View gap(CGFloat height) { return Vellum::Spacer(0).frame({.height = height}); }

}

Metrics CircleLockupView::metrics(Spec spec, bool hasOrdinal) {
  // Cards use one style for both labels and set no gaps and no eyebrow style; textBlock() centres
  // their texts instead.
  const auto card = [&](CGFloat textHeight, Style style) {
    return Metrics{hasOrdinal, true, textHeight, style, style};
  };
  const auto plain = [&](CGFloat textHeight, Style first, Style second) {
    return Metrics{hasOrdinal, false, textHeight, first, second};
  };
  Metrics metrics;
  switch (spec) {
    case Spec::channelLockupSmallSizeClasses:
      return card(64, Style::footnote);
    case Spec::channelLockupLargeSizeClasses:
      return card(76, Style::subhead);
    case Spec::channelCardLockupMac:
      return card(62, Style::body);
    case Spec::peopleLockupSmallSizeClasses:
      // The height is smaller with an ordinal because the first label is then a single line, while
      // a title may take two.
      metrics = plain(hasOrdinal ? 52 : 72, Style::subhead, Style::footnote);
      metrics.extraSpaceFromImageBottomToText = 5;
      return metrics;
    case Spec::peopleLockupLargeSizeClasses:
      metrics = hasOrdinal ? plain(60, Style::subhead, Style::subhead) : plain(80, Style::body, Style::subhead);
      metrics.extraSpaceFromImageBottomToText = hasOrdinal ? 6 : 4;
      // Returning here leaves eyebrowTextStyle empty, and so charts show no eyebrow even if the
      // model has one.
      if (hasOrdinal) return metrics;
      metrics.extraSpaceFromImageBottomToEyebrow = 7;
      metrics.eyebrowTextStyle = Style::caption2;
      return metrics;
    case Spec::peopleLockupMacSmall:
      break;
  }
  metrics = plain(hasOrdinal ? 48 : 64, Style::callout, Style::callout);
  metrics.extraSpaceFromImageBottomToText = 8;
  metrics.extraSpaceFromImageBottomToEyebrow = 4;
  if (!hasOrdinal) metrics.eyebrowTextStyle = Style::caption1;
  return metrics;
}

// textHeight_ is initialised from metrics_, which works because metrics_ is declared before it.
CircleLockupView::CircleLockupView(const ModernShelf::ItemPresentation& itemPresentation, Ref<LegacyLockup> model)
    : metrics_(metricsOf(itemPresentation)),
      model_(std::move(model)),
      textHeight_(metrics_.pointsFromImageBottomViewBottom,
                  [style = metrics_.label1TextStyle](CGFloat height, const UITraitCollection& traits) {
                    return style.scaledValue(height, traits);
                  }) {}

Vellum::View CircleLockupView::body() const {
  auto content = lockupStack().multilineTextAlignment(Vellum::HorizontalAlignment::center);
  // In a card 120 wide with a scaled text height of 64, the padding, artwork and texts add up to 8
  // + 104 + 64 = 176. shelfCell() reaches the same by 120 + 64 - 8.
  if (metrics_.showCardBackground) {
    const auto card = Vellum::RoundedRectangle(CardCorners::plate).fill(Vellum::Color(UIColor::secondarySystemFill()));
    content = content.padding({cardPadding, cardPadding, 0, cardPadding}).background(card);
  }
  return content.accessibilityElement(Vellum::AccessibilityChildBehavior::combine)
      .accessibilityAddTraits(UIAccessibilityTraits::button);
}

CGFloat CircleLockupView::contentWidth() const {
  // Stays at 0 while the cell's width is smaller than the padding, instead of turning negative.
  return std::max<CGFloat>(cellSize_().width - (metrics_.showCardBackground ? 2 * cardPadding : 0), 0);
}

Vellum::View CircleLockupView::lockupStack() const {
  const auto side = contentWidth();
  ArtworkConfiguration artwork{.fittingImageSize = {side, side}};
  // With no room yet the artwork gets no model, so nothing is asked for at a size of zero.
  if (model_->icon() && side > 0) artwork.model = *model_->icon();
  // The spacing is 0 because shelfCell() counts only the artwork and the texts; space between them
  // comes out of the text block.
  return Vellum::VStack(Vellum::HorizontalAlignment::center, 0,
                        {Vellum::View(Artwork(artwork))
                             .modifier(artworkStyle(Vellum::Circle(), Vellum::Color::black().opacity(0.15), 6, 2)),
                         textBlock()});
}

Vellum::View CircleLockupView::textBlock() const {
  // Plain lockups start their texts at the top, so that they line up across a row whatever their
  // number of lines.
  const auto alignment = metrics_.showCardBackground ? Vellum::Alignment::center : Vellum::Alignment::top;
  return Vellum::VStack({eyebrow(), firstLabel(), secondLabel()})
      .frame({.height = textHeight_(), .alignment = alignment});
}

Vellum::View CircleLockupView::eyebrow() const {
  // Needs both a text and a style. Otherwise only the gap above the first label remains, or
  // nothing where the metrics have no gap.
  if (!model_->eyebrow() || !metrics_.eyebrowTextStyle) {
    const auto space = metrics_.extraSpaceFromImageBottomToText;
    return space ? gap(*space) : Vellum::View();
  }
  const auto space = metrics_.extraSpaceFromImageBottomToEyebrow;
  return Vellum::Group({space ? gap(*space) : Vellum::View(), Vellum::View(Vellum::Text(*model_->eyebrow()))
                                                                  .font(*metrics_.eyebrowTextStyle)
                                                                  .bold()
                                                                  .foregroundStyle(Vellum::Color::secondary())
                                                                  .lineLimit(1)});
}

Vellum::View CircleLockupView::firstLabel() const {
  // With an ordinal the labels shift by one: the ordinal comes first, the title second, and the
  // subtitles are not shown.
  const auto text = metrics_.hasOrdinal ? model_->ordinal() : model_->title();
  if (!text) return {};
  const Vellum::View label = Vellum::Text(*text);
  if (metrics_.hasOrdinal) return label.font(metrics_.label1TextStyle).bold().lineLimit(1);
  // Only titles go through the search for a font; an ordinal keeps its style and one line.
  return label.font(fontForWholeWords(metrics_.label1TextStyle, *text, contentWidth())).lineLimit(titleLines);
}

Vellum::View CircleLockupView::secondLabel() const {
  // Of the subtitles just the first line is used, as the block has a fixed height.
  const auto text = metrics_.hasOrdinal ? model_->title() : firstLine(model_->subtitles());
  if (!text) return {};
  return Vellum::View(Vellum::Text(*text))
      .font(metrics_.label2TextStyle)
      .foregroundStyle(metrics_.hasOrdinal ? Vellum::Color::primary() : Vellum::Color::secondary())
      .lineLimit(1);
}

ShelfCell CircleLockupView::shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits) {
  const auto metrics = metricsOf(of);
  const auto texts = metrics.label1TextStyle.scaledValue(metrics.pointsFromImageBottomViewBottom, traits);
  const auto padding = metrics.showCardBackground ? cardPadding : 0;
  // The fraction of 1 stands for the artwork, which is as high as it is wide; the absolute part is
  // the scaled text height, less the one padding by which a card's content is shorter.
  return {.layout = ShelfGrid{.columns = isTextLarge(traits) ? Grid::b : Grid::c,
                              .cellHeight = {.fractionOfWidth = 1, .absolute = texts - padding},
                              .fixedHeightPosition = ShelfCellFixedHeightPosition::below},
          .spacingBelow = metrics.showCardBackground ? std::nullopt : std::optional(Dimension::bodySpacing20())};
}
InteractionContext::View CircleLockupView::interactionContextView(const ModernShelf::ItemPresentation&,
                                                                  const Ref<LegacyLockup>&) {
  return InteractionContext::View::other;
}

}
