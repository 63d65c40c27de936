/*
 * Keeps a Simplex in step with the layout input and reads the places from it. solve first drops
 * rows that are gone, then writes the items, whose variables the rows need, then the rows and last
 * their order. Each write compares the input with the copy of what was written before: a new
 * number goes to setConstant, other differences remove rows and add new ones. The vector it
 * returns is filled anew by the next solve.
 */
#include "Platform/UIKit/Layout/LayoutSolver.h"

#include <algorithm>
#include <utility>

namespace CorvinaKit {

const std::vector<CGRect>& LayoutSolver::solve(const LayoutInput& input) {
  const auto number = [](const Row& row) { return row.input.number; };
  // Rows are told apart by number. With equal numbers in equal order, rows_[i] already stands for
  // input.rows[i], and later changes are left to write.
  if (!std::ranges::equal(rows_, input.rows, {}, number, &LayoutInput::Row::number)) dropRowsWithout(input.rows);
  for (std::size_t i = 0; i < input.items.size(); ++i) {
    const auto& item = input.items[i];
    if (i == items_.size()) add(item);
    for (int axis = 0; axis < 2; ++axis) writeContent(items_[i], axis, item.content[axis]);
    // What isn't placed here gets its parts as equations from the input.
    for (int part = 0; part < 4 && !item.isPlaced; ++part) writeGiven(items_[i], part, item.given[part]);
  }
  for (std::size_t i = 0; i < input.rows.size(); ++i) {
    if (i < rows_.size()) {
      write(rows_[i], input.rows[i]);
    } else {
      rows_.push_back({input.rows[i], newRow(input.rows[i])});
    }
  }
  // Waits until all rows and contents are written, but comes before the first value() below, which
  // solves.
  if (std::exchange(isOrderOld_, false)) writeOrder();

  places_.clear();
  for (const auto& item : items_) {
    auto value = [&](LayoutInput::Part part) { return simplex_.value(item.variables[part]); };
    places_.push_back(
        {value(LayoutInput::x), value(LayoutInput::y), value(LayoutInput::width), value(LayoutInput::height)});
  }
  return places_;
}

double LayoutSolver::miss(std::size_t row) { return simplex_.error(rows_[row].written); }

// Afterwards the rows that are left are the first ones of the input.
void LayoutSolver::dropRowsWithout(const std::vector<LayoutInput::Row>& rows) {
  constexpr std::size_t manyRows = 4;  // from a quarter of them on, a new start is quicker than removing each
  std::vector<int> gone;
  auto next = rows.begin();
  // next moves on only at a match. With 1 2 3 written and 1 4 3 coming in, 2 and 3 both go, and
  // solve then adds 4 and 3 behind 1.
  std::erase_if(rows_, [&](const Row& row) {
    if (next != rows.end() && next->number == row.input.number) {
      ++next;
      return false;
    }
    gone.push_back(row.written);
    return true;
  });
  // With 3 of 10 gone, 12 > 10 starts anew; with 2 gone, 8 isn't more than 10 and they are removed
  // singly. A new start empties items_ too, so solve adds every item again.
  if (gone.size() * manyRows > rows_.size() + gone.size()) {
    *this = {};
  } else {
    for (int row : gone) simplex_.removeRow(row);
  }
}

void LayoutSolver::add(const LayoutInput::Item& item) {
  constexpr double noNegativeLengths = 1002;
  auto& added = items_.emplace_back();
  added.input.isPlaced = item.isPlaced;
  for (int& variable : added.variables) variable = simplex_.addVariable();
  if (!item.isPlaced) return;
  for (auto part : {LayoutInput::width, LayoutInput::height}) {
    simplex_.addRow({{added.variables[part], 1}}, 0, Simplex::Relation::atLeast, noNegativeLengths);
  }
}

// A length of 80 becomes width - 80 ≥ 0 at the priority of the resistance and width - 80 ≤ 0 at
// that of the hugging. If only the length differs, both rows stay and get a new constant.
void LayoutSolver::writeContent(Item& item, int axis, const std::optional<LayoutInput::Content>& content) {
  auto& old = item.input.content[axis];
  if (old == content) return;
  int &atLeast = item.atLeast[axis], &atMost = item.atMost[axis];
  if (old && content && old->resistance == content->resistance && old->hugging == content->hugging) {
    for (int row : {atLeast, atMost}) simplex_.setConstant(row, -content->length);
  } else {
    if (old) {
      for (int row : {atLeast, atMost}) simplex_.removeRow(row);
    }
    if (content) {
      const int variable = item.variables[axis == 0 ? LayoutInput::width : LayoutInput::height];
      atLeast = simplex_.addRow({{variable, 1}}, -content->length, Simplex::Relation::atLeast, content->resistance);
      atMost = simplex_.addRow({{variable, 1}}, -content->length, Simplex::Relation::atMost, content->hugging);
      isOrderOld_ = true;
    }
  }
  old = content;
}

// This doesn't make the order old: writeOrder names no given rows, and setOrder puts those behind
// the named ones.
void LayoutSolver::writeGiven(Item& item, int part, const std::optional<LayoutInput::Given>& given) {
  auto& old = item.input.given[part];
  if (old == given) return;
  int& row = item.given[part];
  if (old && given && old->priority == given->priority) {
    simplex_.setConstant(row, -given->value);
  } else {
    if (old) simplex_.removeRow(row);
    if (given)
      row = simplex_.addRow({{item.variables[part], 1}}, -given->value, Simplex::Relation::equal, given->priority);
  }
  old = given;
}

// The terms index items_, so the items have to be written before.
int LayoutSolver::newRow(const LayoutInput::Row& row) {
  std::vector<Simplex::Term> terms;
  terms.reserve(row.terms.size());
  for (const auto& term : row.terms) terms.push_back({items_[term.item].variables[term.part], term.coefficient});
  isOrderOld_ = true;
  return simplex_.addRow(std::move(terms), row.constant, row.relation, row.priority);
}

void LayoutSolver::write(Row& old, const LayoutInput::Row& row) {
  // The same version spares comparing the terms.
  if (std::exchange(old.input.version, row.version) == row.version) return;
  if (old.input.priority == row.priority && old.input.terms == row.terms) {
    if (std::exchange(old.input.constant, row.constant) != row.constant)
      simplex_.setConstant(old.written, row.constant);
  } else {
    simplex_.removeRow(old.written);
    old = {row, newRow(row)};
  }
}

// The same whether the rows came at once or one by one, so that both end in the same layout.
void LayoutSolver::writeOrder() {
  // Rows of the input come before contents, so of two that conflict at the same priority the
  // constraint is favoured.
  std::vector<int> order;
  for (const auto& row : rows_) order.push_back(row.written);
  for (const auto& item : items_) {
    for (int axis = 0; axis < 2; ++axis) {
      if (item.input.content[axis]) order.insert(order.end(), {item.atLeast[axis], item.atMost[axis]});
    }
  }
  simplex_.setOrder(order);
}

}
