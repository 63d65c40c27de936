// Answers where the items of an input lie. It goes on from its last answer: only what has changed is solved again.
#pragma once

#include <array>
#include <cstddef>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Layout/LayoutInput.h"
#include "Platform/UIKit/Layout/Simplex.h"

namespace CorvinaKit {

class LayoutSolver {
 public:
  // One place for each item, seen from what it lies in. Items may be added from one input to the next, not taken out.
  const std::vector<CGRect>& solve(const LayoutInput& input);
  double miss(std::size_t row);  // of the last input: by how much it doesn't hold

 private:
  struct Item {
    std::array<int, 4> variables{};
    LayoutInput::Item input{};  // as it was last written
    std::array<int, 4> given{};  // rows of the tableau, as are the next two
    std::array<int, 2> atLeast{}, atMost{};
  };
  struct Row {
    LayoutInput::Row input{};
    int written = 0;
  };
  void dropRowsWithout(const std::vector<LayoutInput::Row>& rows);
  void add(const LayoutInput::Item& item);
  void writeContent(Item& item, int axis, const std::optional<LayoutInput::Content>& content);
  void writeGiven(Item& item, int part, const std::optional<LayoutInput::Given>& given);
  int newRow(const LayoutInput::Row& row);
  void write(Row& old, const LayoutInput::Row& row);
  void writeOrder();

  Simplex simplex_{};
  std::vector<Item> items_{};
  std::vector<Row> rows_{};
  std::vector<CGRect> places_{};
  bool isOrderOld_ = false;
};

}
