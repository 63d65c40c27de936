// What there is to solve below one host, in numbers alone: views and guides are items, known by their index.
#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <vector>

#include "Platform/UIKit/Layout/Simplex.h"

namespace CorvinaKit {

struct LayoutInput {
  enum Part { x, y, width, height };
  static constexpr double givenNumbers = 1001;  // the priority of numbers that hold against all constraints
  struct Given {  // a place or length that isn't solved for, which constraints refer to
    double value = 0, priority = 0;
    bool operator==(const Given&) const = default;
  };
  struct Content {  // what an item says of its length on one axis
    double length = 0, resistance = 0, hugging = 0;
    bool operator==(const Content&) const = default;
  };
  struct Item {
    bool isPlaced = false;  // by the solver
    std::array<std::optional<Given>, 4> given{};  // by part; of what isn't placed
    std::array<std::optional<Content>, 2> content{};  // horizontally, vertically
  };
  struct Term {
    std::size_t item = 0;
    Part part = x;
    double coefficient = 0;
    bool operator==(const Term&) const = default;
  };
  struct Row {  // terms + constant ≤, = or ≥ 0
    long number = 0;  // for ever its own; in a tie the lower one holds
    unsigned version = 0;  // another one whenever the rest may have changed
    std::vector<Term> terms{};
    double constant = 0;
    Simplex::Relation relation = Simplex::Relation::equal;
    double priority = 0;
  };
  std::vector<Item> items{};
  std::vector<Row> rows{};  // by number, ascending
};

}
