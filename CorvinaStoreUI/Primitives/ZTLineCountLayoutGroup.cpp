/*
 * Keeps labels in the order of their priority and, on layout, hands them to shareLines with their
 * own limits, the total and linesNeeded as the measure. Counts come in as 64-bit numbers and are
 * cut to the range of int on the way.
 */
#include "CorvinaStoreUI/Primitives/ZTLineCountLayoutGroup.h"

#include <algorithm>
#include <limits>

#include "CorvinaStoreUI/Primitives/LineCounts.h"
#include "CorvinaStoreUI/Primitives/MXLogCategoryDefaultLogger.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr auto mostLines = std::numeric_limits<int>::max();  // of a label; any higher number means no limit

int linesNeeded(const UILabel& label, CGFloat width, int limit) {
  // The height is practically unbounded, so that only the width and the limit decide the result.
  const auto height = label.textRect({0, 0, width, std::numeric_limits<float>::max()}, limit).height();
  return linesTaken(height, label.font()->lineHeight());
}

}

void ZTLineCountLayoutGroup::init(std::uint64_t totalLineCount) { totalLineCount_ = totalLineCount; }

void ZTLineCountLayoutGroup::addLabel(Ref<UILabel> label, std::uint64_t maxLineCount, std::int64_t sharingPriority) {
  if (std::ranges::count(items_, sharingPriority, &ZTLineCountLayoutGroupItem::sharingPriority))
    MXLogCategoryDefaultLogger().error("A label with priority %d already exists", std::int32_t(sharingPriority));
  const auto item = make<ZTLineCountLayoutGroupItem>();
  item->label = std::move(label);
  // Cut before the cast: the highest unsigned number would otherwise turn into -1.
  item->maxLineCount = std::int64_t(std::min<std::uint64_t>(maxLineCount, mostLines));
  item->sharingPriority = sharingPriority;
  items_.push_back(item);
  // The sort is stable, so labels of equal priority, which are logged but still added, keep the
  // order in which they came.
  std::ranges::stable_sort(items_, std::greater(),
                           [](const auto& item) { return std::uint64_t(item->sharingPriority); });
}

void ZTLineCountLayoutGroup::layout(CGSize size) {
  std::vector<LineShare> shares;
  for (const auto& item : items_)
    shares.push_back({item->label, int(std::clamp<std::int64_t>(item->maxLineCount, 0, mostLines))});
  shareLines(shares, int(std::min<std::uint64_t>(totalLineCount_, mostLines)), size, linesNeeded);
}

}
