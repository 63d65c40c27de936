/*
 * Checks the simplex solver by how far its answers miss the rows given to it, since several
 * answers may be equally good. A seeded generator makes rows, System hands them to a solver and
 * keeps its own copy, and misses() adds up from that copy how far each priority falls short. The
 * sums are held against a table of least misses, or against a new solver given the rows that
 * remain after many changes. Two smaller tests fix the answer for ties and for numbers that are
 * not finite.
 */
#include "Platform/UIKit/Layout/Simplex.h"

#include <gmock/gmock.h>

#include <array>
#include <cmath>
#include <limits>
#include <random>
#include <vector>

namespace CorvinaKit {

namespace {
using Relation = Simplex::Relation;
constexpr std::array priorities{1000.0, 750.0, 250.0};

// Asks that the sum of the terms plus the constant be equal to zero, at least zero or at most
// zero, so x = 10 is the term x with the constant -10. The priority is an index into priorities,
// not a strength.
struct Row {
  std::vector<Simplex::Term> terms{};
  double constant = 0;
  Relation relation = Relation::equal;
  int priority = 0;
};

struct Random {
  std::minstd_rand numbers;
  int below(int limit) { return int(numbers() % limit); }
  double constant() { return below(201) - 100; }
  // Draws one to three terms with coefficients from -2 to 2 in halves; zero can come up, and so
  // can the same variable twice. The table of misses depends on the order of these draws.
  Row row(int variables) {
    Row row;
    for (int count = 1 + below(3); count > 0; --count) {
      int variable = below(variables);
      row.terms.push_back({variable, (below(9) - 4) / 2.0});
    }
    row.constant = constant();
    row.relation = Relation(below(3) - 1);
    row.priority = below(3);
    return row;
  }
};

using Misses = std::array<double, 3>;

struct System {
  Simplex simplex{};
  std::vector<int> variables{};
  struct Added {
    int number = 0;
    Row row{};
  };
  std::vector<Added> rows{};

  explicit System(int count) {
    for (int i = 0; i < count; ++i) variables.push_back(simplex.addVariable());
  }
  // The stored row keeps its variables as 0, 1, 2 and only the copy gets the solver's numbers, so
  // the same row can be added to another System.
  void add(Row row) {
    auto terms = row.terms;
    for (auto& term : terms) term.variable = variables[term.variable];
    rows.push_back({simplex.addRow(terms, row.constant, row.relation, priorities[row.priority]), row});
  }
  // By the values themselves, and by what the simplex says of its rows.
  Misses misses() {
    Misses misses{};
    for (const auto& [number, row] : rows) {
      double sum = row.constant;
      for (const auto& term : row.terms) sum += term.coefficient * simplex.value(variables[term.variable]);
      // The relation counts as -1, 0 or 1. With 1 a sum of -4 misses by 4 and a sum of 4 by
      // nothing; with -1 it is the other way round.
      double miss = row.relation == Relation::equal ? std::abs(sum) : std::max(0.0, -int(row.relation) * sum);
      EXPECT_NEAR(simplex.error(number), miss, 1e-6);
      misses[row.priority] += miss;
    }
    return misses;
  }
};

void expectSame(const Misses& misses, const Misses& expected) {
  for (std::size_t i = 0; i < misses.size(); ++i) EXPECT_NEAR(misses[i], expected[i], 2e-3) << priorities[i];
}
}

// The least possible misses of these systems, as a linear programming library finds them for one priority after
// another.
TEST(SimplexTests, missesAsLittleAsPossible) {
  struct Case {
    unsigned seed = 0;
    Misses misses{};
  };
  for (const auto& [seed, misses] : std::vector<Case>{
           {1, {0.000, 0.000, 291.071}},      {2, {2.000, 256.936, 580.759}},    {3, {204.500, 109.667, 192.042}},
           {4, {93.000, 0.000, 435.000}},     {5, {0.000, 0.000, 94.929}},       {6, {0.000, 199.667, 219.042}},
           {7, {33.000, 0.000, 2353.500}},    {10, {91.000, 253.833, 252.500}},  {11, {78.000, 179.444, 809.972}},
           {12, {0.000, 907.667, 1274.167}},  {13, {130.521, 761.823, 484.292}}, {14, {0.000, 0.000, 0.000}},
           {15, {101.000, 670.750, 378.833}}, {17, {175.000, 395.000, 349.250}}, {19, {0.000, 10.333, 731.000}},
           {20, {0.000, 242.786, 155.643}},   {22, {1.500, 114.000, 624.500}},   {23, {119.667, 62.250, 802.250}},
           {24, {42.000, 0.000, 1430.000}},   {26, {89.000, 433.583, 283.111}},  {28, {0.000, 33.000, 0.333}},
           {29, {50.500, 793.667, 48.104}},   {31, {201.667, 421.667, 348.000}}, {32, {0.000, 147.000, 60.000}},
           {33, {0.000, 0.000, 263.667}},     {35, {0.000, 234.167, 165.667}},   {37, {0.000, 71.000, 48.786}},
           {38, {0.000, 93.500, 1511.458}},   {40, {0.000, 0.000, 159.250}}}) {
    SCOPED_TRACE(seed);
    Random random{std::minstd_rand(seed)};
    int variables = 2 + random.below(9), rows = variables + random.below(3 * variables);
    System system(variables);
    for (int i = 0; i < rows; ++i) system.add(random.row(variables));
    expectSame(system.misses(), misses);
  }
}

TEST(SimplexTests, staysAsGoodAsNewThroughThousandsOfChanges) {
  constexpr int variables = 30;
  Random random{std::minstd_rand(7)};
  System system(variables);
  for (int step = 0; step < 6000; ++step) {
    int kind = random.below(4);
    // Once grown, the system stays between 19 and 90 rows: below 20 a row is added whatever was
    // drawn, and at 90 a draw of 0 changes a constant instead.
    if (system.rows.size() < 20 || (kind == 0 && system.rows.size() < 90)) {
      system.add(random.row(variables));
    } else if (kind == 1) {
      auto removed = system.rows.begin() + random.below(int(system.rows.size()));
      system.simplex.removeRow(removed->number);
      system.rows.erase(removed);
    } else {
      auto& changed = system.rows[random.below(int(system.rows.size()))];
      changed.row.constant = random.constant();
      system.simplex.setConstant(changed.number, changed.row.constant);
    }
    // Reads after every third step only, so changes also pile up between two answers.
    if (step % 3 == 0) system.simplex.value(system.variables[0]);
    if (step % 100 != 0) continue;
    SCOPED_TRACE(step);
    System fresh(variables);
    for (const auto& added : system.rows) fresh.add(added.row);
    expectSame(system.misses(), fresh.misses());
  }
}

TEST(SimplexTests, orderSettlesTies) {
  Simplex simplex;
  int x = simplex.addVariable();
  int ten = simplex.addRow({{x, 1}}, -10, Relation::equal, 500);
  int twenty = simplex.addRow({{x, 1}}, -20, Relation::equal, 500);
  EXPECT_NEAR(simplex.value(x), 10, 1e-9);
  // Any x from 10 to 20 misses the two rows by 10 in all, so only their order decides, and the
  // first one named is met.
  simplex.setOrder({twenty, ten});
  EXPECT_NEAR(simplex.value(x), 20, 1e-9);
  EXPECT_NEAR(simplex.error(ten), 10, 1e-9);
  simplex.addRow({{x, 1}}, -30, Relation::equal, 500.001);
  EXPECT_NEAR(simplex.value(x), 30, 1e-9);
}

TEST(SimplexTests, survivesNumbersThatAreNone) {
  Simplex simplex;
  int x = simplex.addVariable(), y = simplex.addVariable();
  constexpr double infinite = std::numeric_limits<double>::infinity(), none = std::nan("");
  simplex.addRow({{x, 1}}, infinite, Relation::atLeast, 1000);
  int row = simplex.addRow({{x, 1}, {y, none}}, none, Relation::equal, 1000);
  simplex.addRow({{y, 1}, {x, -1}}, -5, Relation::equal, 1000);
  // With a finite constant the row holds x at 7, as if the term without a number were absent, and
  // y follows at 7 + 5.
  simplex.setConstant(row, -7);
  EXPECT_NEAR(simplex.value(x), 7, 1e-6);
  EXPECT_NEAR(simplex.value(y), 12, 1e-6);
}

}
