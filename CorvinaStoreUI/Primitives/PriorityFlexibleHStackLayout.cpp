/*
 * Lays subviews out in a row whose width is shared by priority. Placing first measures the least
 * width of each subview, then either takes width away from the lowest priority upwards or hands
 * out what is left from the highest downwards, and finally places them in their given order. Row
 * holds the numbers for one such pass, and its sizes must be measured before it shrinks or grows.
 */
#include "CorvinaStoreUI/Primitives/PriorityFlexibleHStackLayout.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <numeric>
#include <ranges>
#include <vector>

namespace CorvinaKit::CorvinaStoreUI {

using Vellum::LayoutSubviews;
using Vellum::ProposedViewSize;

namespace {

// The width the row answers with, and works with, when it is offered none.
constexpr CGFloat widthWithoutOffer = 10;

struct Row {
  const LayoutSubviews& subviews;
  ProposedViewSize proposal;
  CGFloat spacing, available;
  std::vector<std::size_t> byPriority{};  // the highest first, equal ones as they were given
  std::vector<CGSize> sizes{};  // as the subviews were given
  CGFloat required = 0;

  // Offering a width of 0 makes each subview answer with its least. Needs at least one subview,
  // because the number of gaps is the count less one.
  void measureLeastWidths() {
    byPriority.resize(subviews.size());
    std::iota(byPriority.begin(), byPriority.end(), 0);
    std::ranges::stable_sort(byPriority, std::greater(), [&](std::size_t index) { return subviews[index].priority(); });
    required = spacing * static_cast<CGFloat>(subviews.size() - 1);
    for (auto& subview : subviews) required += sizes.emplace_back(subview.sizeThatFits({0, proposal.height})).width;
  }

  // Example with spacing 8, widths 40 and 30 and 20 available: 78 are required, 58 too many. The
  // lower one vanishes with its gap, which leaves 40, and the other gives up the remaining 20.
  void shrink() {
    for (auto index : std::views::reverse(byPriority)) {
      const auto excess = required - available;
      if (excess <= 0) return;
      auto& width = sizes[index].width;
      if (width >= excess) {
        width -= excess;
        required -= excess;
      } else {
        // A subview without width gets no gap in placeSubviews, so its spacing is freed too.
        required -= width + spacing;
        width = 0;
      }
    }
  }

  void grow() {
    for (auto index : byPriority) {
      const auto extra = available - required;
      if (extra <= 0) return;
      const auto least = sizes[index].width;
      auto size = subviews[index].sizeThatFits({{}, proposal.height});
      // The ideal width does not fit, so the subview is asked again with what it can have. Its
      // height may differ at that width.
      if (least + extra < size.width) size = subviews[index].sizeThatFits({least + extra, proposal.height});
      required += size.width - least;
      sizes[index] = size;
    }
    // The search goes by priority, so the first match is the highest that wants the rest.
    const auto eager = std::ranges::find_if(
        byPriority, [&](std::size_t index) { return subviews[index].value<PriorityFlexibleLayoutWantsExtraSpace>(); });
    if (eager != byPriority.end()) sizes[*eager].width += std::max(0.0, available - required);
  }
};

}

// Takes the whole width offered, whatever the subviews need, and the height of the highest
// subview.
CGSize PriorityFlexibleHStackLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  CGFloat height = 0;
  for (auto& subview : subviews) height = std::max(height, subview.sizeThatFits(proposal).height);
  return {proposal.width.value_or(widthWithoutOffer), height};
}

void PriorityFlexibleHStackLayout::placeSubviews(CGRect bounds, ProposedViewSize proposal,
                                                 const LayoutSubviews& subviews) const {
  Row row{subviews, proposal, spacing, proposal.width.value_or(widthWithoutOffer)};
  // Also keeps an empty row away from the count less one in measureLeastWidths().
  if (subviews.empty() || row.available <= 0) return;
  row.measureLeastWidths();
  row.available < row.required ? row.shrink() : row.grow();
  auto x = bounds.minX();
  for (std::size_t index = 0; index < subviews.size(); ++index) {
    const auto size = row.sizes[index];
    // Centred vertically, and offered exactly the size that was worked out.
    subviews[index].place({x, bounds.minY() + (bounds.height() - size.height) / 2}, {size.width, size.height});
    if (size.width > 0) x += size.width + spacing;
  }
}

}
