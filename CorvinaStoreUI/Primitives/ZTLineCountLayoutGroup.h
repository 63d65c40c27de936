// Shares a number of lines among labels that stand in one box.
#pragma once

#include <cstdint>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UILabel;

namespace CorvinaStoreUI {

class ZTLineCountLayoutGroupItem : public Object {
 public:
  Ref<UILabel> label{};
  std::int64_t maxLineCount = 0, sharingPriority = 0;
};

class ZTLineCountLayoutGroup : public Object {
 public:
  void init(std::uint64_t totalLineCount);
  void addLabel(Ref<UILabel> label, std::uint64_t maxLineCount, std::int64_t sharingPriority);
  void layout(CGSize size = {0, 10000});  // as shareLines does
  std::uint64_t totalLineCount() const { return totalLineCount_; }
  // Those to be served first come first. Priorities are compared unsigned: a negative one is the highest.
  const std::vector<Ref<ZTLineCountLayoutGroupItem>>& priorityOrderedItems() const { return items_; }

 private:
  std::uint64_t totalLineCount_ = 0;
  std::vector<Ref<ZTLineCountLayoutGroupItem>> items_{};
};

}

}
