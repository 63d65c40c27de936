/*
 * Finds values that miss the rows, terms + constant compared with 0, as little as possible, lower
 * levels first, by the simplex method. Each row has a gap worth -(terms + constant), numbered in
 * variables_ like the coordinates. Basic variables are written as a value plus terms of resting
 * ones, which are 0. addRow only queues; value and error call solve, which inserts waiting rows,
 * ranks priorities and exchanges variables until no step lowers the cost. The basis is kept
 * between calls, and flags tell what has become old.
 */
#include "Platform/UIKit/Layout/Simplex.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <tuple>
#include <utility>

namespace CorvinaKit {

namespace {
// Below these sizes a number counts as rounding: a coefficient is dropped, a pivot isn't divided
// by, a price makes no step worthwhile and a distance is no way at all. noPivot is the larger of
// the first two because dividing by a tiny number magnifies its error.
constexpr double noCoefficient = 1e-11, noPivot = 1e-8, noPrice = 1e-9, noDistance = 1e-8;
constexpr int exchangesUntilRebuild = 300, stepsOnTheSpot = 10;

// Whatever comes in, sums of it stay exact enough to be compared.
double bounded(double number) { return std::isnan(number) ? 0 : std::clamp(number, -1e7, 1e7); }

double coefficientOf(int variable, const std::vector<Simplex::Term>& terms) {
  for (const auto& term : terms) {
    if (term.variable == variable) return term.coefficient;
  }
  return 0;
}

// The first level that counts decides.
bool isNegative(const std::vector<double>& cost) {
  // Levels compare like digits: {0, -0.5, 7} is negative, since the 7 comes later.
  auto first = std::ranges::find_if(cost, [](double level) { return std::abs(level) > noPrice; });
  return first != cost.end() && *first < 0;
}
}

// scratch_ and marks_ run parallel to variables_ and grow with it. A reused number may carry an
// old mark, which matches none of the later ones, as lastMark_ only grows.
int Simplex::create() {
  if (unused_.empty()) {
    variables_.emplace_back();
    scratch_.push_back(0);
    marks_.push_back(0);
    return int(variables_.size()) - 1;
  }
  int variable = unused_.back();
  unused_.pop_back();
  variables_[variable] = {};
  return variable;
}

// Without a row it costs nothing, and it stays at 0 until a row settles it.
int Simplex::addVariable() {
  int variable = create();
  variables_[variable].state = State::resting;
  return variable;
}

// The number returned is that of the gap and names the row in later calls. The ranks become old
// even if the priority is known, since the level written here is only a 0 to start with.
int Simplex::addRow(std::vector<Term> terms, double constant, Relation relation, double priority) {
  for (auto& term : terms) term.coefficient = bounded(term.coefficient);
  int gap = create();
  variables_[gap].state = State::waiting;
  variables_[gap].row = Row{std::move(terms), bounded(constant), relation, priority, 0, ++lastPlace_};
  waiting_.push_back(gap);
  ++priorities_[priority];
  ranksAreOld_ = true;
  return gap;
}

void Simplex::removeRow(int row) {
  // Set before the exchange below, which then skips its work on prices.
  pricesAreOld_ = true;
  auto& gap = variables_[row];
  if (gap.state == State::waiting) std::erase(waiting_, row);
  if (gap.state == State::resting) {
    // It must become basic before it can go: in the place of a gap, so that coordinates stay determined, and of the one
    // that this moves least.
    auto users = uses(row);
    auto distance = [&](const Term& use) {
      const auto& user = variables_[use.variable];
      double size = std::abs(use.coefficient);
      // false sorts first: usable pivots, then gaps, then the shortest move. A gap of 6 with the
      // coefficient 2 moves by 3 and is taken before one of 4 with the coefficient 1.
      return std::tuple(size < noPivot, !user.row, std::abs(user.value) / size, use.variable);
    };
    auto nearest = std::ranges::min_element(users, {}, distance);
    if (nearest != users.end()) exchange(nearest->variable, row, users);
  }
  // Levels count the distinct priorities, so they shift only when the last row of one goes.
  auto count = priorities_.find(gap.row->priority);
  if (--count->second == 0) {
    priorities_.erase(count);
    ranksAreOld_ = true;
  }
  variables_[row] = {};
  unused_.push_back(row);
}

// A basic gap falls by the change. A resting one stays 0 and its users move instead: if width -
// 100 ≥ 0 holds exactly, width is 100 - gap, and a constant going from -100 to -120 adds -1 · -20,
// which makes it 120. A waiting row needs neither, as insertRow reads the constant later.
void Simplex::setConstant(int row, double constant) {
  auto& gap = variables_[row];
  double change = bounded(constant) - gap.row->constant;
  if (change == 0) return;
  gap.row->constant += change;
  if (gap.state == State::basic) gap.value -= change;
  if (gap.state == State::resting) {
    for (const auto& use : uses(row)) variables_[use.variable].value += use.coefficient * change;
  }
  // Prices depend on the basis and the sides, not on values, so they stay valid unless followSides
  // finds a gap that has crossed.
  valuesChanged_ = true;
}

void Simplex::setOrder(const std::vector<int>& rows) {
  lastPlace_ = 0;
  std::vector<std::pair<double, int>> others;
  long named = ++lastMark_;
  for (int row : rows) {
    marks_[row] = named;
    variables_[row].row->place = ++lastPlace_;
  }
  // The others follow in the order they had. Their old places can still be read, since only named
  // rows have been renumbered so far.
  for (int i = 0; i < int(variables_.size()); ++i) {
    if (variables_[i].row && marks_[i] != named) others.emplace_back(variables_[i].row->place, i);
  }
  std::ranges::sort(others);
  for (auto& [place, row] : others) variables_[row].row->place = ++lastPlace_;
  pricesAreOld_ = true;
}

double Simplex::value(int variable) {
  solve();
  return variables_[variable].value;
}

double Simplex::error(int row) {
  solve();
  const auto& gap = variables_[row];
  // For width - 100 ≥ 0 and a width of 80 the gap is 20, on the side that costs; at 120 it is -20,
  // which is no miss.
  return gap.row->costs(gap.value < 0 ? -1 : 1) ? std::abs(gap.value) : 0;
}

void Simplex::solve() {
  // The order counts: inserting puts rows into the basis, ranking sets the levels by which the
  // price table is laid out, and the prices need both.
  if (!waiting_.empty()) insertWaitingRows();
  if (ranksAreOld_) rankRows();
  if (!valuesChanged_ && !pricesAreOld_) return;
  if (followSides() || pricesAreOld_) {
    writePrices();
    int onTheSpot = 0;
    // The limit ends the loop even if rounding goes on offering steps.
    for (std::size_t steps = 0; steps < 20 * variables_.size() + 1000; ++steps) {
      // Steps that only change the basis can go round in circles; always taking the lowest variable ends that.
      bool lowestFirst = onTheSpot > stepsOnTheSpot;
      auto step = nextStep(lowestFirst);
      if (step.variable < 0) break;
      onTheSpot = take(step, lowestFirst) ? 0 : onTheSpot + 1;
      // A larger tableau goes longer without a rebuild: with 1000 variables it comes after more
      // than 500 exchanges.
      if (exchanges_ > std::max<int>(exchangesUntilRebuild, int(variables_.size()) / 2)) {
        rebuild();
        // insertRow has set every gap back to its starting side, so sides and prices are found
        // again.
        followSides();
        writePrices();
      }
    }
  }
  valuesChanged_ = false;
}

// What is likely to hold in the end comes first, since what it settles needs no steps later: given numbers and
// contents, then what ties views together, the important first. Last come mere bounds, such as that no length is below
// 0.
void Simplex::insertWaitingRows() {
  pricesAreOld_ = true;
  auto rows = std::exchange(waiting_, {});
  // The sort is stable: rows that rank the same go in as they were added.
  std::ranges::stable_sort(rows, {}, [&](int row) {
    const auto& own = *variables_[row].row;
    return std::tuple(own.terms.size() != 1, own.relation != Relation::equal, own.constant == 0, -own.priority);
  });
  for (int row : rows) insertRow(row);
}

// Writes the gap in terms of resting variables by putting in the terms of the basic ones. If a
// coordinate among them is still free, the row settles it and the gap rests at 0; otherwise the
// gap stays basic, and its value follows from the rest.
void Simplex::insertRow(int row) {
  auto& gap = variables_[row];
  std::vector<int> parts;
  long added = ++lastMark_;
  auto add = [&](int variable, double coefficient) {
    // A sum in scratch_ can cancel to 0, so the mark tells whether a variable is listed already.
    if (marks_[variable] != added) parts.push_back(variable);
    marks_[variable] = added;
    scratch_[variable] += coefficient;
  };
  gap.value = -gap.row->constant;
  for (const auto& term : gap.row->terms) {
    const auto& variable = variables_[term.variable];
    if (variable.state != State::basic) {
      add(term.variable, -term.coefficient);
      continue;
    }
    gap.value -= term.coefficient * variable.value;
    for (const auto& part : variable.terms) add(part.variable, -term.coefficient * part.coefficient);
  }

  gap.state = State::basic;
  gap.side = gap.row->relation == Relation::atMost ? -1 : 1;  // what just holds counts as about to be missed
  gap.terms.clear();
  int coordinate = -1;
  auto suitability = [&](int variable) {
    // In a rebuild, coordinates that were basic before are preferred, so that the old basis
    // returns. Otherwise the largest coefficient wins, since it makes the best pivot.
    return std::pair(!variables_[variable].wasResting, std::abs(scratch_[variable]));
  };
  for (int part : parts) {
    if (std::abs(scratch_[part]) < noCoefficient) continue;
    gap.terms.push_back({part, scratch_[part]});
    variables_[part].users.push_back(row);
    // Only coordinates qualify here; trading one gap for another depends on cost and is left to
    // take.
    if (variables_[part].row || std::abs(scratch_[part]) < noPivot) continue;
    if (coordinate < 0 || suitability(part) > suitability(coordinate)) coordinate = part;
  }
  // scratch_ has to be all 0 between uses, as both this method and exchange start from that.
  for (int part : parts) scratch_[part] = 0;
  if (coordinate >= 0) exchange(row, coordinate, uses(coordinate));
}

// Rounding errors add up from one exchange to the next, so the same basis is found again from the rows themselves.
void Simplex::rebuild() {
  pricesAreOld_ = true;
  std::vector<int> holding, missed;
  for (int i = 0; i < int(variables_.size()); ++i) {
    auto& variable = variables_[i];
    if (variable.state != State::basic && variable.state != State::resting) continue;
    bool isResting = variable.state == State::resting;
    if (variable.row) (isResting ? holding : missed).push_back(i);
    variable.wasResting = isResting;
    variable.state = variable.row ? State::waiting : State::resting;
    variable.value = 0;
    variable.terms.clear();
    variable.users.clear();
  }
  // These go first so that they take up the coordinates again and the others stay basic. In the
  // other order a different basis could come out.
  for (int row : holding) insertRow(row);
  for (int row : missed) insertRow(row);
  for (auto& variable : variables_) variable.wasResting = false;
  exchanges_ = 0;
}

void Simplex::rankRows() {
  // Places weigh 1 / place. 1000 and 1001 differ by about 1e-6, but 100000 and 100001 by 1e-10,
  // which is below noPrice.
  if (lastPlace_ > 2 * double(variables_.size()) + 1000) setOrder({});  // places stay apart only while they are small
  for (auto& variable : variables_) {
    if (!variable.row) continue;
    variable.row->level = std::distance(priorities_.begin(), priorities_.find(variable.row->priority));
  }
  // The extra level at the end holds the weights by place, which decide between rows that tie on
  // all priorities.
  levels_ = priorities_.size() + 1;
  ranksAreOld_ = false;
  pricesAreOld_ = true;
}

bool Simplex::followSides() {
  bool crossed = false;
  for (auto& variable : variables_) {
    // A side turns only when the value is at least noDistance beyond 0, so rounding doesn't flip
    // it back and forth.
    if (variable.state != State::basic || !variable.row || variable.value * variable.side > -noDistance) continue;
    variable.side = -variable.side;
    crossed = true;
  }
  return crossed;
}

void Simplex::writePrices() {
  // For each variable there are levels_ numbers: by how much the cost of the basic gaps rises if
  // that variable grows by 1.
  prices_.assign(variables_.size() * levels_, 0);
  for (int variable : priced_) variables_[variable].isPriced = false;
  priced_.clear();
  pricesAreOld_ = false;
  for (const auto& variable : variables_) {
    if (variable.state != State::basic || !variable.row || !variable.row->costs(variable.side)) continue;
    addPrices(*variable.row, variable.terms, variable.side);
  }
}

void Simplex::listPriced(int variable) {
  // nextStep looks only at listed variables. A resting gap without a price can't pay, since
  // opening it lowers nothing.
  if (std::exchange(variables_[variable].isPriced, true)) return;
  priced_.push_back(variable);
}

void Simplex::addPrices(const Row& row, const std::vector<Term>& terms, double slope) {
  for (const auto& term : terms) {
    double* price = &prices_[term.variable * levels_];
    listPriced(term.variable);
    price[row.level] += slope * term.coefficient;
    // Place 1 weighs 1 and place 2 only 0.5, so of two otherwise equal rows the second gives way.
    price[levels_ - 1] += slope * term.coefficient / row.place;
  }
}

// What each point of the way costs on a level.
double Simplex::rate(Step step, std::size_t level) const {
  // Prices leave out what a resting gap would cost by itself, so that is added here, in the
  // directions that cost.
  double rate = step.direction * prices_[step.variable * levels_ + level];
  const auto& row = *variables_[step.variable].row;
  if (!row.costs(step.direction)) return rate;
  if (level == row.level) return rate + 1;
  return level == levels_ - 1 ? rate + 1 / row.place : rate;
}

// The gap that is worth opening most, in the direction in which that lowers the cost; of equal ones the last, since the
// earlier row holds in the end. None: this is the optimum.
Simplex::Step Simplex::nextStep(bool lowestFirst) const {
  Step best;
  std::tuple<std::size_t, double, int> bestRank;
  for (int variable : priced_) {
    if (variables_[variable].state != State::resting || !variables_[variable].row) continue;
    for (int direction : {1, -1}) {
      Step step{variable, direction};
      std::size_t level = 0;
      double cost = 0;
      while (level < levels_ && std::abs(cost = rate(step, level)) <= noPrice) ++level;
      if (level == levels_ || cost > 0) continue;
      // A gain on a lower level beats any on a higher one; within a level the steepest wins. With
      // lowestFirst only the number counts, which together with the same choice in take is Bland's
      // rule against cycling.
      auto rank = lowestFirst ? std::tuple(std::size_t{}, 0.0, variable) : std::tuple(level, cost, -variable);
      if (best.variable >= 0 && bestRank <= rank) continue;
      best = step;
      bestRank = rank;
    }
  }
  return best;
}

// The gaps that a step closes, the nearest first.
std::vector<Simplex::Closing> Simplex::closings(Step step, const std::vector<Term>& users) const {
  std::vector<Closing> closings;
  for (const auto& use : users) {
    const auto& gap = variables_[use.variable];
    double speed = step.direction * use.coefficient;
    // Left out are coordinates, which may take any value, gaps that move away from 0 and those too
    // slow to divide by.
    if (!gap.row || speed * gap.side >= 0 || std::abs(speed) < noPivot) continue;
    // A gap of 6 on side 1 with a speed of -2 closes after 3. One that is past 0 by a rounding
    // error gets the distance 0, not a negative one.
    closings.push_back({std::max(0.0, gap.value * gap.side) / std::abs(speed), std::abs(speed), use.variable});
  }
  std::ranges::sort(closings, {},
                    [](const Closing& closing) { return std::tuple(closing.distance, -closing.speed, closing.gap); });
  return closings;
}

// Opens a gap until another closes behind which it no longer pays; that one rests instead. True if it got anywhere.
bool Simplex::take(Step step, bool lowestFirst) {
  // Serves closings and exchange alike: sides may turn in between, but the terms stay as they are
  // until the exchange.
  const auto users = uses(step.variable);
  const auto closings = this->closings(step, users);
  const Closing* last = nullptr;
  if (lowestFirst && !closings.empty() && closings.front().distance < noDistance) {
    for (const auto& closing : closings) {
      if (closing.distance < noDistance && (!last || closing.gap < last->gap)) last = &closing;
    }
  } else {
    std::vector<double> cost(levels_);
    for (std::size_t level = 0; level < levels_; ++level) cost[level] = rate(step, level);
    for (const auto& closing : closings) {
      auto& gap = variables_[closing.gap];
      // Each closing raises the rate by its speed, twice if the row costs on both sides. From a
      // rate of -3, two such rows with speed 1 lead to -1 and then to 1, so the first gap is
      // passed and the second one stops the step.
      double turn = closing.speed * (gap.row->costs(1) + gap.row->costs(-1));
      cost[gap.row->level] += turn;
      cost.back() += turn / gap.row->place;
      last = &closing;
      if (!isNegative(cost)) break;
      // A passed gap ends up on its other side, so the prices take in the difference of its two
      // slopes.
      double slope = gap.slope();
      gap.side = -gap.side;
      addPrices(*gap.row, gap.terms, gap.slope() - slope);
      last = nullptr;
    }
  }
  auto& opened = variables_[step.variable];
  if (!last) {  // only rounding errors make an endless way look worthwhile
    // Without a price, nextStep doesn't offer this variable again right away.
    std::fill_n(&prices_[step.variable * levels_], levels_, 0);
    return true;
  }

  // What a gap costs by itself belongs to the prices only while it is basic.
  const auto& closed = variables_[last->gap];
  double closedSlope = closed.slope();
  opened.side = step.direction;
  // Entered as a price of the variable itself; exchange then spreads it over the terms that the
  // opened gap gets.
  addPrices(*opened.row, {{step.variable, 1}}, opened.slope());
  exchange(last->gap, step.variable, users);
  addPrices(*closed.row, {{last->gap, 1}}, -closedSlope);
  // A step without length changes only the basis, and solve counts those.
  return last->distance >= noDistance;
}

// The basic variables made of a resting one, with its coefficients.
std::vector<Simplex::Term> Simplex::uses(int resting) {
  std::vector<Term> uses;
  auto& users = variables_[resting].users;
  long listed = ++lastMark_;
  // users may name a variable twice or one that has lost the term, since exchange adds to the list
  // but doesn't take out terms that cancel. Such entries are cleared here, so callers should go by
  // the result, not by users.
  std::erase_if(users, [&](int user) {
    if (marks_[user] == listed || variables_[user].state != State::basic) return true;
    marks_[user] = listed;
    double coefficient = coefficientOf(resting, variables_[user].terms);
    if (coefficient != 0) uses.push_back({user, coefficient});
    return coefficient == 0;
  });
  return uses;
}

// Solves the row of a basic variable for a resting one and puts the result in everywhere.
void Simplex::exchange(int leaving, int entering, const std::vector<Term>& uses) {
  ++exchanges_;
  auto& out = variables_[leaving];
  auto& in = variables_[entering];
  // From gap = 100 - width, with the pivot -1, comes width = 100 - gap: the value is -100 / -1 and
  // the coefficient 1 / -1. uses must have been listed before, as the users of entering are
  // cleared here.
  double pivot = coefficientOf(entering, out.terms);
  in.terms = std::move(out.terms);
  for (auto& term : in.terms) {
    term = term.variable == entering ? Term{leaving, 1 / pivot} : Term{term.variable, -term.coefficient / pivot};
  }
  in.value = -out.value / pivot;
  in.state = State::basic;
  in.users.clear();
  out.state = State::resting;
  out.value = 0;
  out.terms.clear();
  out.users.clear();

  // With the new terms in scratch_, each user can merge them in one pass without searching.
  for (const auto& term : in.terms) {
    scratch_[term.variable] = term.coefficient;
    variables_[term.variable].users.push_back(entering);
  }
  for (const auto& use : uses) {
    if (use.variable == leaving) continue;
    auto& user = variables_[use.variable];
    long met = ++lastMark_;
    auto kept = user.terms.begin();
    for (auto term : user.terms) {
      if (term.variable == entering) continue;
      if (scratch_[term.variable] != 0) {
        // Marked even if the sum cancels and the term is dropped, or the loop below would add it
        // again.
        marks_[term.variable] = met;
        term.coefficient += use.coefficient * scratch_[term.variable];
        if (std::abs(term.coefficient) < noCoefficient) continue;
      }
      *kept++ = term;
    }
    user.terms.erase(kept, user.terms.end());
    for (const auto& term : in.terms) {
      double coefficient = use.coefficient * term.coefficient;
      if (marks_[term.variable] == met || std::abs(coefficient) < noCoefficient) continue;
      user.terms.push_back({term.variable, coefficient});
      variables_[term.variable].users.push_back(use.variable);
    }
    // entering was 0 while it rested, so its whole new value is the change.
    user.value += use.coefficient * in.value;
  }
  for (const auto& term : in.terms) scratch_[term.variable] = 0;

  if (pricesAreOld_) return;
  // The prices follow the same substitution: what entering cost goes to the variables it is now
  // made of, and being basic it keeps none.
  for (const auto& term : in.terms) {
    for (std::size_t level = 0; level < levels_; ++level) {
      prices_[term.variable * levels_ + level] += prices_[entering * levels_ + level] * term.coefficient;
    }
    listPriced(term.variable);
  }
  std::fill_n(&prices_[entering * levels_], levels_, 0);
}

}
