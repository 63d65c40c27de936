#include "CorvinaStoreUI/Primitives/ZTLineCountLayoutGroup.h"

#include <algorithm>
#include <limits>

#include "CorvinaStoreUI/Playback/MXLogCategoryDefaultLogger.h"
#include "CorvinaStoreUI/Primitives/LineCounts.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaStoreUI {
namespace {

constexpr std::int64_t mostLines = std::numeric_limits<int>::max();  // of a label

std::int64_t linesNeeded(const UILabel& label, CGFloat width, std::int64_t limit) {
  const auto height = label.textRect({0, 0, width, std::numeric_limits<float>::max()}, int(limit)).height();
  return linesTaken(height, label.font()->lineHeight());
}

}

void ZTLineCountLayoutGroup::init(std::uint64_t totalLineCount) { totalLineCount_ = totalLineCount; }

void ZTLineCountLayoutGroup::addLabel(Ref<UILabel> label, std::uint64_t maxLineCount, std::int64_t sharingPriority) {
  if (std::ranges::count(items_, sharingPriority, &ZTLineCountLayoutGroupItem::sharingPriority))
    MXLogCategoryDefaultLogger().error("A label with priority %d already exists", std::int32_t(sharingPriority));
  const auto item = make<ZTLineCountLayoutGroupItem>();
  item->label = std::move(label);
  item->maxLineCount = std::int64_t(maxLineCount);
  item->sharingPriority = sharingPriority;
  items_.push_back(item);
  std::ranges::stable_sort(items_, std::greater(),
                           [](const auto& item) { return std::uint64_t(item->sharingPriority); });
}

void ZTLineCountLayoutGroup::layout(CGSize size) {
  auto linesLeft = std::int64_t(std::min<std::uint64_t>(totalLineCount_, mostLines));
  auto heightLeft = size.height;
  for (const auto& item : items_) {
    auto& label = *item->label;
    const auto lineHeight = label.font()->lineHeight();
    auto lines = std::max<std::int64_t>(
        std::min<std::int64_t>({item->maxLineCount, linesLeft, linesFitting(heightLeft, lineHeight)}), 0);
    if (lines != 0) {
      const bool hasWidth = size.width >= std::numeric_limits<float>::epsilon();
      lines = linesNeeded(label, hasWidth ? size.width : label.bounds().width(), lines);
    }
    label.setNumberOfLines(int(lines));
    linesLeft = std::max<std::int64_t>(linesLeft - lines, 0);
    heightLeft -= CGFloat(lines) * lineHeight;
  }
}

}
