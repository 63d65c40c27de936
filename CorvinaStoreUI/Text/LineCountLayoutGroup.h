// Shares a number of lines among labels that stand in one cell. The more important take theirs first.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UILabel;

namespace CorvinaStoreUI {

struct LineCountLayoutGroupItem {
  Ref<UILabel> label{};
  int maxLineCount = 0, sharingPriority = 0;
};

class LineCountLayoutGroup {
 public:
  using Item = LineCountLayoutGroupItem;
  explicit LineCountLayoutGroup(int totalLineCount) : totalLineCount_(totalLineCount) {}
  void addLabel(Ref<UILabel> label, int maxLineCount, int sharingPriority);
  void layout(CGSize in) const;  // as shareLines does
  int totalLineCount() const { return totalLineCount_; }
  const std::vector<Item>& priorityOrderedItems() const { return items_; }

 private:
  int totalLineCount_ = 0;
  std::vector<Item> items_{};
};

}

}
