/*
 * Measures and places the parts of an episode. The static sizes follow from traits, style and
 * platform, while one pass, placeSubviews, serves both layoutSubviews and heightFitting. It asks
 * the trailing accessories for the width they take, gives the texts what remains beside the
 * artwork, and stacks them from the top while sharing out the lines. Frames of texts are set last,
 * because the stack is centred on the artwork and its height must be known first.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Episodes/EpisodeView.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/MarkedLabel.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

// Title and both summaries draw on these; the caption stands above them and costs none.
constexpr int lineBudget = 4;
constexpr CGFloat unlimited = std::numeric_limits<CGFloat>::max();

Dimension summarySpacing() { return {1, UseCase::episodeSummary()}; }

CGFloat widestDuration(const UITraitCollection& traits) {  // so that titles end at one line
  const TextAttributes attributes{{NSAttributedStringKey::font, UseCase::episodeDuration().font(traits)}};
  CGFloat width = 0;
  // 55 minutes, and 5 hours 55 minutes: one sample without hours and one with them. Both are
  // uppercased before they are measured.
  for (const auto seconds : {3300, 21300}) {
    const auto text = uppercased(Localization::duration(seconds).value_or(""));
    width = std::max(width, cachedBoundingRect(text, {unlimited, unlimited}, 0, attributes).width());
  }
  return std::ceil(width);
}

}

static bool isSmall(const UITraitCollection& traits, EpisodeView::Style style) {
  // Either condition is enough, so a tablet in a compact window gets the small sizes too.
  const bool isNarrow = traits.userInterfaceIdiom == UIUserInterfaceIdiom::phone || isCompact(traits);
  return !isMac() && style != EpisodeView::Style::preview && isNarrow;
}
CGFloat EpisodeView::artworkSide(const UITraitCollection& traits, Style style) {
  return isSmall(traits, style) ? 60 : 102;
}
FontUseCase EpisodeView::summaryFontUseCase(const UITraitCollection& traits, Style style) {
  return isSmall(traits, style) ? UseCase::previewFootnote() : UseCase::episodeSummary();
}
CGFloat EpisodeView::textInset(const UITraitCollection& traits, Style style) { return artworkSide(traits, style) + 12; }

CGFloat EpisodeView::estimatedHeight(Style style, const UITraitCollection& traits) {
  const auto lineHeight = [&](const FontUseCase& useCase) { return useCase.font(traits)->lineHeight(); };
  // Four lines in either case, like the budget, only split differently between title and summary.
  const int titleLines = style == Style::preview ? 3 : 2, summaryLines = style == Style::preview ? 1 : 2;
  const auto height = lineHeight(UseCase::episodeCaption()) + titleLines * lineHeight(UseCase::episodeTitle()) +
                      summarySpacing().value(traits) + summaryLines * lineHeight(summaryFontUseCase(traits, style));
  return std::ceil(std::max(height, artworkSide(traits, style)));
}

void EpisodeView::layoutSubviews() {
  UIView::layoutSubviews();
  // Negative, so insetBy enlarges: bounds of 500 by 102 give a background of 512 by 114 that
  // begins at -6, -6.
  constexpr CGFloat rim = -6;  // around the artwork, which fills its corner
  if (backgroundView_) backgroundView_->setFrame(bounds().insetBy(rim, rim));
  if (episode_) placeSubviews(bounds().width());
}

CGFloat EpisodeView::placeSubviews(CGFloat width) {
  const auto side = artworkSide(traitCollection(), style_), x = textInset(traitCollection(), style_);
  artworkContainer_->setFrame(leadingRect({0, 0, side, side}, *this));
  const auto trailing = placeTrailingAccessories(width);
  // At least one point, since a narrow window can leave less than nothing: a width of 60 minus an
  // inset of 114 would be -54.
  const auto textWidth = std::max<CGFloat>(width - x - trailing, 1);

  struct Text {
    Ref<UIView> view{};
    CGRect frame{};
  };
  std::vector<Text> texts;
  CGFloat y = 0;
  // Stacks a view below the previous ones and answers its height, from which the title's lines are
  // counted. The space above is dropped for the first text.
  const auto add = [&](const Ref<UIView>& view, CGFloat spaceAbove) {
    const auto height = std::ceil(view->sizeThatFits({textWidth, unlimited}).height);
    if (!texts.empty()) y += spaceAbove;
    texts.push_back({view, {x, y, textWidth, height}});
    y += height;
    return height;
  };
  if (!captionView_->isHidden()) add(captionView_, 0);
  auto lines = lineBudget;
  if (!titleLabel_->text().value_or("").empty())
    lines -= int(std::lround(add(titleLabel_, 0) / titleLabel_->font()->lineHeight()));
  const auto hasText = [](const MarkedLabel& label) { return !label.text().value_or("").empty(); };
  const bool showsSecond = hasText(*secondSummaryLabel_) && lines > 0;  // it has its line before the summary
  if (showsSecond) lines--;
  // A title of two lines leaves two: the second summary takes one and the summary gets the other.
  // After a title of three lines, a second summary leaves the summary none.
  const bool showsSummary = hasText(*summaryLabel_) && lines > 0;
  const auto spacing = summarySpacing().value(*this);
  summaryLabel_->setHidden(!showsSummary);
  secondSummaryLabel_->setHidden(!showsSecond);
  if (showsSummary) {
    // Set before add, which measures the label. Even without a title the summary stays at three
    // lines.
    summaryLabel_->setNumberOfLines(std::min(lines, 3));
    add(summaryLabel_, spacing);
  }
  if (showsSecond) add(secondSummaryLabel_, showsSummary ? 0 : spacing);

  // Texts 60 high beside artwork of 102 move down by 21; texts taller than the artwork start at
  // its top.
  const auto down = roundToViewScale(std::max<CGFloat>((side - y) / 2, 0), *this);  // level with the artwork
  for (const auto& text : texts) text.view->setFrame(leadingRect(text.frame.offsetBy(0, down), *this));
  return std::max(side, y);
}

CGFloat EpisodeView::placeTrailingAccessories(CGFloat width) {
  if (!contextButton_) return 0;
  constexpr CGFloat spacing = 10;
  // Centred in the current bounds, not in the height being measured. The width answered does not
  // depend on that.
  const auto place = [&](UIView& view, CGSize size) {
    view.setFrame(leadingRect({{width - size.width, std::round((bounds().height() - size.height) / 2)}, size}, *this));
  };
  const auto button = contextButton_->bounds().size;
  place(*contextButton_, button);
  if (durationLabel_) {
    const auto duration = durationLabel_->sizeThatFits({width, unlimited});
    place(*durationLabel_, duration);
    // The sample width keeps shorter durations from shifting the end of the titles; a longer
    // duration or a wider button still gets its room.
    return std::max({duration.width, widestDuration(traitCollection()), button.width}) + spacing;
  }
  textFade_->setFrame({{}, {width, bounds().height()}});
  fadeTexts(*textFade_, button.width);
  return 0;
}

}
