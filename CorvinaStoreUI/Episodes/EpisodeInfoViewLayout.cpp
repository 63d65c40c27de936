/*
 * Measures the texts of an episode's row, shares a style's line limit between title and
 * description, and stacks the visible parts from the top. prepareForLayout() looks for a
 * measurement in a cache that all views share; if there is none, it measures the title, gives the
 * remaining lines to the description through shareLines() and takes the size from lines().
 * layoutSubviews() goes the same way before it sets frames, because lines() measures the labels as
 * shareLines() left them. estimatedHeight() works from fonts alone, without any text.
 */
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <limits>
#include <string>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Element = EpisodeInfoViewElement;

struct CacheKey {  // all that changes the measurement
  EpisodeInfoViewStyle style{};
  UIUserInterfaceIdiom idiom{};
  UIContentSizeCategory contentSize{};
  std::size_t title = 0, summary = 0;  // as numbers: notes can be long
  bool showsEyebrow = false, showsFooter = false;
  std::size_t playState = 0;  // its kind
  CGFloat availableWidth = 0;
  bool operator==(const CacheKey&) const = default;
};
// Leaves out idiom, showsEyebrow and showsFooter. Keys that differ just in these get the same hash
// and are told apart by ==, which compares all fields.
struct CacheKeyHash {
  std::size_t operator()(const CacheKey& key) const {
    return hashOf(key.style, key.contentSize, key.title, key.summary, key.playState, key.availableWidth);
  }
};
struct Measurement {
  CGSize size{};
  int titleLines = 0;
};

}
}

// A std template cannot be specialized inside CorvinaKit, so the namespace is closed and opened
// again. The hash has to be known before layoutCache() uses a Cache with this key.
template <> struct std::hash<CorvinaKit::CorvinaStoreUI::CacheKey> : CorvinaKit::CorvinaStoreUI::CacheKeyHash {};

namespace CorvinaKit::CorvinaStoreUI {

static Cache<CacheKey, Measurement>& layoutCache() {
  constexpr std::size_t mostMeasurements = 10'000;
  // The Ref is made with new and never deleted, so the cache is not destroyed at exit.
  static auto& cache = *new auto(
      make<Cache<CacheKey, Measurement>>(true, mostMeasurements, [](const Measurement&) { return std::size_t(1); }));
  return *cache;
}

CGSize EpisodeInfoView::prepareForLayout(CGFloat fitting) {
  const auto width = std::max<CGFloat>(fitting, 1);  // a label reads 0 as no limit
  const CacheKey key{.style = style_,
                     .idiom = traitCollection().userInterfaceIdiom,
                     .contentSize = traitCollection().preferredContentSizeCategory,
                     .title = hashOf(titleLabel_->text().value_or("")),
                     .summary = descriptionLabel_ ? hashOf(descriptionLabel_->text().value_or("")) : 0,
                     .showsEyebrow = eyebrowView_ && !eyebrowView_->isHidden(),
                     .showsFooter = footerLabel_ && !footerLabel_->isHidden(),
                     .playState = playStatePublisher_->value().value.index(),
                     .availableWidth = width};
  if (const auto known = layoutCache().get(key)) {
    // The cached size is not enough: the line limit is set on this view's own label, which another
    // view's measurement did not touch.
    shareLines(known->titleLines);
    return known->size;
  }
  constexpr auto unlimited = std::numeric_limits<CGFloat>::max();
  const auto title = titleLabel_->isHidden() ? 0 : titleLabel_->sizeThatFits({width, unlimited}).height;
  // Rounded because a measured height need not be an exact multiple: 41 / 20.3 = 2.02 gives 2
  // lines. A hidden title has height 0, so 0 lines.
  const auto titleLines = int(std::lround(title / titleLabel_->font()->lineHeight()));
  shareLines(titleLines);
  CGSize size;
  for (const auto& line : lines(width))
    size = {std::max(size.width, line.frame.maxX()), std::max(size.height, line.frame.maxY())};
  if (size.height > 0) size.height += 1;
  layoutCache().set(key, {size, titleLines});
  return size;
}

void EpisodeInfoView::shareLines(int titleLines) {
  if (!descriptionLabel_) return;
  // With multiShow's 2 lines, a title of 2 leaves 0 and hides the description; with singleShow's
  // 4, a title of 1 leaves it 3.
  const auto left = componentsOf(style_).numberOfLines - titleLines;
  descriptionLabel_->setHidden(left <= 0 || descriptionLabel_->text().value_or("").empty());
  // 0 would mean no limit to a label, so the old number stays when nothing is left.
  if (left > 0) descriptionLabel_->setNumberOfLines(left);
}

std::vector<EpisodeInfoView::Line> EpisodeInfoView::lines(CGFloat width) const {
  std::vector<Line> lines;
  CGFloat y = 0;
  const auto add = [&](const Ref<UIView>& view, CGFloat spaceAbove) {
    if (!view || view->isHidden()) return;
    // Space counts only between visible views: the first stands at 0 whatever its spaceAbove.
    if (!lines.empty()) y = roundToViewScale(y + spaceAbove, *this);
    // No wider than its text: one that is read in the other direction begins at the leading edge, too.
    const auto size = view->sizeThatFits({width, std::numeric_limits<CGFloat>::max()});
    lines.push_back({view, {0, y, std::min(size.width, width), size.height}});
    y += size.height;
  };
  add(eyebrowView_, 0);
  add(titleLabel_, 1.5);
  add(descriptionLabel_, 2.5);
  add(footerLabel_, 3);
  return lines;
}

void EpisodeInfoView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto width = bounds().width();
  if (width <= 0) return;
  prepareForLayout(width);  // what the title leaves depends on it
  for (const auto& line : lines(width)) line.view->setFrame(leadingRect(line.frame, *this));
}

void EpisodeInfoView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
  if (&subview == eyebrowView_.get()) contentDidChange();  // it comes and goes
}

void EpisodeInfoView::contentDidChange() {
  setNeedsLayout();
  invalidateIntrinsicContentSize();  // the row may have another height now
}

CGFloat EpisodeInfoView::estimatedHeight(EpisodeInfoViewStyle of, const UITraitCollection& traits) {
  const auto [elements, numberOfLines] = componentsOf(of);
  CGFloat height = 0;
  for (const auto element : elements) {
    if (element == Element::description) continue;  // it takes what the title leaves
    const auto font = fontUseCase(element).font(traits);
    const auto line = font->lineHeight() + font->leading();
    // For chart, with lines of 25 and 16.2, the title takes 2 * 25 = 50 and the footer 17 after
    // rounding up: 67.
    height += std::ceil(element == Element::title ? line * numberOfLines : line);
    if (element == Element::header) height += 1;
  }
  return height;
}

}
