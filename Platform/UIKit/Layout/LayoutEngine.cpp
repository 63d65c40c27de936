#include "Platform/UIKit/Layout/LayoutEngine.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/LayoutPass.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIView.h"

namespace {
using Relation = Simplex::Relation;
constexpr double noNegativeLengths = 1002, givenNumbers = 1001, required = 1000;
constexpr double belowConstraints = 1e-6;  // at equal priority they hold against what views say of themselves
constexpr int mostRounds = 5, mostEchoes = 50;
constexpr CGFloat noDifference = 0.001;
constexpr std::array axes{UIAxis::horizontal, UIAxis::vertical};
enum Part { x, y, width, height };

// By the model, without transforms.
CGRect placeOf(const UIView& view) {
  auto size = view.layer()->bounds().size;
  auto center = view.center();
  return {center.x - size.width / 2, center.y - size.height / 2, size.width, size.height};
}

Ref<UIView> baselineView(Ref<UIView> view, bool isFirst) {
  constexpr int deepest = 100;
  for (int depth = 0; depth < deepest; ++depth) {
    auto next = isFirst ? view->viewForFirstBaselineLayout() : view->viewForLastBaselineLayout();
    if (!next || next == view) break;
    view = std::move(next);
  }
  return view;
}

CGFloat scaleOf(const UIView& view) { return std::max<CGFloat>(view.traitCollection().displayScale, 1); }
CGFloat toNextPixel(CGFloat length, CGFloat scale) {
  return std::max<CGFloat>(0, std::ceil(length * scale - noDifference)) / scale;
}
}

// Hosts. A view placed by hand solves for what lies in it, unless a constraint reaches in from outside.

UIView& LayoutEngine::hostOf(UIView& view) {
  auto* host = &view;
  while (auto superview = host->superview()) {
    auto* layout = host->existingViewLayout();
    if (host->translatesAutoresizingMaskIntoConstraints() && !(layout && layout->crossing > 0)) break;
    host = superview.get();
  }
  return *host;
}

LayoutEngine& LayoutEngine::solving(UIView& view) {
  auto& host = hostOf(view);
  auto& engine = host.viewLayout().engine;
  if (!engine) engine = std::make_unique<LayoutEngine>(host);
  return *engine;
}

LayoutEngine* LayoutEngine::existing(UIView& view) {
  auto* layout = hostOf(view).existingViewLayout();
  return layout ? layout->engine.get() : nullptr;
}

// Changes.

void LayoutEngine::mustSolve() {
  isOld_ = true;
  echoes_ = 0;
}

void LayoutEngine::startAnew() {
  isBuilt_ = false;
  mustSolve();
}

void LayoutEngine::add(NSLayoutConstraint& constraint) {
  if (isSolving_) startAnew();
  mustSolve();
  if (isBuilt_) rows_.push_back({strong(&constraint)});
  mark(constraint);
}

void LayoutEngine::remove(const NSLayoutConstraint& constraint) {
  if (isSolving_) startAnew();
  mustSolve();
  loggedMisses_.erase(&constraint);
  mark(constraint);
  if (!isBuilt_) return;
  auto row = std::ranges::find(rows_, &constraint, [](const Row& row) { return row.constraint.get(); });
  if (row == rows_.end()) return;
  if (row->number >= 0) removedRows_.push_back(row->number);
  rows_.erase(row);
}

void LayoutEngine::update(const NSLayoutConstraint& constraint) {
  mustSolve();
  mark(constraint);
  if (!isBuilt_) return;
  auto row = std::ranges::find(rows_, &constraint, [](const Row& row) { return row.constraint.get(); });
  if (row != rows_.end()) row->isOld = true;
}

void LayoutEngine::mark(const NSLayoutConstraint& constraint) {
  auto item = constraint.first().item.lock();
  auto view = item ? item->hostingView() : nullptr;
  if (!view || !host_.contains(*view)) return;
  auto superview = view->superview();
  LayoutPass::mark(view.get() == &host_ || !superview ? *view : *superview, host_);
}

void LayoutEngine::contentDidChange(const UIView& view) {
  bool isKnown = !isBuilt_;
  for (auto* each = &view; each && each != &host_; each = each->superview().get()) {
    auto index = indices_.find(each);
    if (index == indices_.end() || !isBuilt_) continue;
    items_[index->second].isContentOld = isKnown = true;
  }
  if (!isKnown) return;
  mustSolve();
  if (auto superview = view.superview()) LayoutPass::mark(*superview, host_);
}

void LayoutEngine::frameDidChange(UIView& view) {
  auto index = indices_.find(&view);
  if (!isBuilt_ || index == indices_.end()) return;
  const auto& item = items_[index->second];
  if (item.isPlaced) {
    // Baselines and readable widths may go by the present size, and may swing to and fro with it for ever.
    isOld_ = isOld_ || (isAnyRowRead_ && echoes_ < mostEchoes);
    return;
  }
  auto numbers = given(item);
  bool isHost = &view == &host_, isSame = true;
  for (int part = isHost ? width : x; part <= height; ++part) {
    isSame = isSame && item.given[part].value == numbers[part];
  }
  if (isSame) return;
  mustSolve();
  auto superview = view.superview();
  if (!isHost && superview) LayoutPass::mark(*superview, host_);
}

void LayoutEngine::environmentDidChange() {
  for (auto& row : rows_) row.isOld = true;
  mustSolve();
}

// Solving.

void LayoutEngine::solve(const UIView* placing) {
  if (isSolving_) return;
  LayoutPass::updateConstraints(host_);
  if (!isOld_) return;
  isSolving_ = true;
  for (int round = 0; round < mostRounds && solveOnce(); ++round) {}
  isSolving_ = false;
  ++solution_;
  ++echoes_;
  if (wish_ || !isBuilt_) return;
  logMisses();
  markMoved(placing);
}

// True if the answer, or a question to a view, has changed what there is to solve.
bool LayoutEngine::solveOnce() {
  constexpr std::size_t manyRows = 4;  // from a quarter of them on, a new start is quicker than removing each
  if (removedRows_.size() * manyRows > rows_.size()) startAnew();
  if (isBuilt_) {
    for (int row : removedRows_) simplex_.removeRow(row);
  }
  removedRows_.clear();
  bool isNew = !isBuilt_;
  if (isNew) build();
  isOld_ = false;
  if (wish_ && isNew) items_.front().isContentOld = true;
  readContents();
  if (isBuilt_) readGiven();
  if (isBuilt_) writeRows();
  if (isBuilt_ && std::exchange(isOrderOld_, false)) writeOrder();
  return !isBuilt_ || wrapContents() || isOld_;
}

void LayoutEngine::build() {
  simplex_ = {};
  removedRows_.clear();
  items_.clear();
  indices_.clear();
  subviews_.clear();
  rows_.clear();
  isAnyRowRead_ = false;
  isBuilt_ = true;
  addItem(host_, nullptr, false);
  collect(host_);
  std::ranges::sort(rows_, {}, [](const Row& row) { return row.constraint->activation(); });
}

void LayoutEngine::collect(UIView& view) {
  auto subviews = view.subviews();
  std::size_t first = items_.size();
  for (const auto& subview : subviews) {
    if (!subview->translatesAutoresizingMaskIntoConstraints()) addItem(*subview, nullptr, true);
  }
  if (auto* layout = view.existingViewLayout()) {
    for (const auto& guide : layout->guides) addItem(view, guide.get(), true);
    for (const auto& constraint : layout->constraints) rows_.push_back({constraint});
  }
  if (items_.size() > first) subviews_[&view] = {first, items_.size() - first};
  for (const auto& subview : subviews) {
    if (&hostOf(*subview) != subview.get()) collect(*subview);
  }
}

std::size_t LayoutEngine::addItem(UIView& view, UILayoutGuide* guide, bool isPlaced) {
  auto& item = items_.emplace_back();
  item.view = &view;
  item.guide = guide;
  item.isPlaced = isPlaced;
  item.isContentOld = isPlaced && !guide;
  if (!guide) item.insets = view.alignmentRectInsets();
  for (int& variable : item.variables) variable = simplex_.addVariable();
  if (isPlaced) {
    for (auto part : {width, height}) {
      simplex_.addRow({{item.variables[part], 1}}, 0, Relation::atLeast, noNegativeLengths);
    }
  }
  const Object* object = &view;
  if (guide) object = guide;
  return indices_[object] = items_.size() - 1;
}

std::size_t LayoutEngine::itemOf(UIView& view) {
  auto index = indices_.find(&view);
  if (index != indices_.end()) return index->second;
  auto added = addItem(view, nullptr, false);
  readGiven(items_[added]);
  return added;
}

// What is read from the views. Each question may change the tree; then everything starts anew.

void LayoutEngine::readContents() {
  for (std::size_t i = 0; i < items_.size(); ++i) {
    if (!std::exchange(items_[i].isContentOld, false)) continue;
    auto& view = *items_[i].view;
    auto size = i == 0 ? wish_->content : view.intrinsicContentSize();
    auto insets = view.alignmentRectInsets();
    if (!isBuilt_) return;
    auto& item = items_[i];
    if (std::exchange(item.insets, insets) != insets) environmentDidChange();
    item.intrinsic = size;
    item.wrapped = {-1, -1};
    writeContent(item, 0, size.width);
    writeContent(item, 1, size.height);
  }
}

void LayoutEngine::writeContent(Item& item, int axis, CGFloat length) {
  auto& content = item.content[axis];
  bool isNone = !(length >= 0);
  double resistance = item.view->contentCompressionResistancePriority(axes[axis]) - belowConstraints;
  double hugging = item.view->contentHuggingPriority(axes[axis]) - belowConstraints;
  if (content.atLeast >= 0 && !isNone && resistance == content.resistance && hugging == content.hugging) {
    if (std::exchange(content.length, length) == length) return;
    simplex_.setConstant(content.atLeast, -length);
    simplex_.setConstant(content.atMost, -length);
    return;
  }
  if (content.atLeast >= 0) {
    simplex_.removeRow(content.atLeast);
    simplex_.removeRow(content.atMost);
  }
  content = {};
  if (isNone) return;
  int variable = item.variables[axis == 0 ? width : height];
  content = {simplex_.addRow({{variable, 1}}, -length, Relation::atLeast, resistance),
             simplex_.addRow({{variable, 1}}, -length, Relation::atMost, hugging), length, resistance, hugging};
  isOrderOld_ = true;
}

// Whatever has become narrower than its content may need more height.
bool LayoutEngine::wrapContents() {
  bool hasChanged = false;
  for (std::size_t i = wish_ ? 0 : 1; i < items_.size(); ++i) {
    const auto& content = items_[i].content;
    if (content[0].atLeast < 0 || content[1].atLeast < 0) continue;
    auto intrinsic = items_[i].intrinsic;
    CGFloat length = intrinsic.height, available = simplex_.value(items_[i].variables[width]);
    if (available < intrinsic.width - noDifference) {
      if (std::abs(items_[i].wrapped.width - available) > noDifference) {
        auto insets = items_[i].insets;
        CGSize space{available + insets.left + insets.right, std::numeric_limits<CGFloat>::max()};
        auto needed = items_[i].view->sizeThatFits(space).height - insets.top - insets.bottom;
        if (!isBuilt_) return true;
        items_[i].wrapped = {available, needed};
      }
      length = items_[i].wrapped.height;
    }
    if (!(std::abs(length - content[1].length) > noDifference)) continue;
    writeContent(items_[i], 1, length);
    hasChanged = true;
  }
  return hasChanged;
}

void LayoutEngine::readGiven() {
  for (auto& item : items_) {
    if (!item.isPlaced) readGiven(item);
  }
}

void LayoutEngine::readGiven(Item& item) {
  bool isHost = &item == &items_.front();
  auto numbers = given(item);
  for (int part = isHost ? width : x; part <= height; ++part) {
    give(item, part, numbers[part], isHost && wish_ ? wish_->priorities[part - width] : givenNumbers);
  }
}

std::array<double, 4> LayoutEngine::given(const Item& item) const {
  auto frame = placeOf(*item.view);
  if (&item == &items_.front() && wish_) frame.size = wish_->size;
  const auto& insets = item.insets;
  return {frame.minX() + insets.left, frame.minY() + insets.top, frame.width() - insets.left - insets.right,
          frame.height() - insets.top - insets.bottom};
}

void LayoutEngine::give(Item& item, int part, double value, double priority) {
  auto& given = item.given[part];
  if (given.row >= 0 && given.priority == priority) {
    if (std::exchange(given.value, value) != value) simplex_.setConstant(given.row, -value);
    return;
  }
  if (given.row >= 0) simplex_.removeRow(given.row);
  given = {simplex_.addRow({{item.variables[part], 1}}, -value, Relation::equal, priority), value, priority};
}

// Constraints.

void LayoutEngine::writeRows() {
  for (std::size_t i = 0; i < rows_.size() && isBuilt_; ++i) {
    if (rows_[i].isOld || rows_[i].expression.isRead) writeRow(i);
  }
}

void LayoutEngine::writeRow(std::size_t index) {
  auto constraint = rows_[index].constraint;
  auto keeper = constraint->keeper();
  if (!keeper) return;
  auto expression = express(*constraint, *keeper);
  if (!isBuilt_) return;
  auto& row = rows_[index];
  row.isOld = false;
  bool isSame = row.number >= 0 && row.strength == constraint->strength() && row.expression.terms == expression.terms;
  if (isSame) {
    if (row.expression.constant != expression.constant) simplex_.setConstant(row.number, expression.constant);
  } else {
    if (row.number >= 0) simplex_.removeRow(row.number);
    isOrderOld_ = true;
    row.strength = constraint->strength();
    row.number = simplex_.addRow(expression.terms, expression.constant, Relation(constraint->relation()), row.strength);
  }
  isAnyRowRead_ = isAnyRowRead_ || expression.isRead;
  row.expression = std::move(expression);
}

// The same whether the rows came at once or one by one, so that both end in the same layout.
void LayoutEngine::writeOrder() {
  std::vector<int> order;
  for (const auto& row : rows_) {
    if (row.number >= 0) order.push_back(row.number);
  }
  for (const auto& item : items_) {
    for (const auto& content : item.content) {
      if (content.atLeast >= 0) order.insert(order.end(), {content.atLeast, content.atMost});
    }
  }
  simplex_.setOrder(order);
}

LayoutEngine::Expression LayoutEngine::express(const NSLayoutConstraint& constraint, UIView& keeper) {
  auto isDirected = [](NSLayoutAttribute attribute) {
    using enum NSLayoutAttribute;
    return attribute == leading || attribute == trailing || attribute == leadingMargin || attribute == trailingMargin;
  };
  const auto &first = constraint.first(), &second = constraint.second();
  auto view = constraint.directingView();
  bool isMirrored = (isDirected(first.attribute) || isDirected(second.attribute)) && view && view->isRightToLeft();
  Expression expression;
  expression.constant = -constraint.constant();
  add(first, 1, isMirrored, keeper, expression);
  add(second, -constraint.multiplier(), isMirrored, keeper, expression);
  return expression;
}

// Read from right to left, places grow the other way; lengths stay as they are.
void LayoutEngine::add(const NSLayoutOperand& operand, double factor, bool isMirrored, UIView& keeper,
                       Expression& expression) {
  auto item = operand.item.lock(), endItem = operand.endItem.lock();
  if (!item) return;
  using enum NSLayoutAttribute;
  auto addDirected = [&](Ref<UILayoutItem> item, NSLayoutAttribute attribute, double factor) {
    if (attribute == leadingMargin || attribute == trailingMargin) {
      if (auto view = as<UIView>(item)) item = view->layoutMarginsGuide();
      attribute = attribute == leadingMargin ? leading : trailing;
    }
    if (attribute == leading) attribute = isMirrored ? right : left;
    if (attribute == trailing) attribute = isMirrored ? left : right;
    addPlace(item, attribute, factor, keeper, expression);
  };
  bool isLength = operand.attribute == NSLayoutAttribute::width || operand.attribute == NSLayoutAttribute::height;
  double direction = isMirrored && !isLength ? -factor : factor;
  addDirected(item, operand.attribute, endItem ? -direction : direction);
  if (endItem) addDirected(endItem, operand.endAttribute, direction);
}

// In the coordinates of the keeper.
void LayoutEngine::addPlace(const Ref<UILayoutItem>& item, NSLayoutAttribute attribute, double factor, UIView& keeper,
                            Expression& expression) {
  using enum NSLayoutAttribute;
  auto guide = as<UILayoutGuide>(item);
  auto view = item->hostingView();
  if (!view) return;
  if (attribute == firstBaseline || attribute == lastBaseline) {
    bool isFirst = attribute == firstBaseline;
    attribute = isFirst ? top : bottom;
    if (!guide) {
      view = baselineView(view, isFirst);
      expression.isRead = true;
      CGFloat fromBottom = view->lastBaselineFromBottom();
      auto insets = view->alignmentRectInsets();
      if (fromBottom > 0) {
        expression.constant +=
            factor * (isFirst ? view->firstBaselineFromTop() - insets.top : insets.bottom - fromBottom);
      }
    }
  }

  bool isVertical =
      attribute == top || attribute == bottom || attribute == centerY || attribute == NSLayoutAttribute::height;
  bool isLength = attribute == NSLayoutAttribute::width || attribute == NSLayoutAttribute::height;
  bool isFar = attribute == right || attribute == bottom, isMiddle = attribute == centerX || attribute == centerY;
  double ofPlace = isLength ? 0 : factor, ofLength = isLength || isFar ? factor : isMiddle ? factor / 2 : 0;
  auto place = isVertical ? Part::y : Part::x, length = isVertical ? Part::height : Part::width;
  auto near = isVertical ? &UIEdgeInsets::top : &UIEdgeInsets::left;
  auto far = isVertical ? &UIEdgeInsets::bottom : &UIEdgeInsets::right;
  auto addTerm = [&](int variable, double coefficient) {
    if (coefficient != 0) expression.terms.push_back({variable, coefficient});
  };

  auto* above = view.get();  // from here on the places of the superviews add up
  auto placed = guide ? indices_.find(guide.get()) : indices_.end();
  if (placed != indices_.end()) {
    addTerm(items_[placed->second].variables[place], ofPlace);
    addTerm(items_[placed->second].variables[length], ofLength);
  } else {
    const auto& named = items_[itemOf(*view)];
    addTerm(named.variables[length], ofLength);
    if (guide) {
      auto insets = guide->insets();
      expression.isRead = true;
      expression.constant +=
          ofPlace * insets.*near + ofLength * (named.insets.*near + named.insets.*far - insets.*near - insets.*far);
    } else if (above == &keeper) {
      expression.constant += ofPlace * named.insets.*near;
    } else {
      addTerm(named.variables[place], ofPlace);
      above = view->superview().get();
    }
  }
  for (; above && above != &keeper && ofPlace != 0; above = above->superview().get()) {
    const auto& item = items_[itemOf(*above)];
    addTerm(item.variables[place], ofPlace);
    expression.constant -= ofPlace * item.insets.*near;
  }
}

// Results.

CGRect LayoutEngine::frameOf(const Item& item, CGFloat scale) {
  auto value = [&](Part part) { return simplex_.value(item.variables[part]); };
  const auto& insets = item.insets;
  return {roundedToScale(value(x) - insets.left, scale), roundedToScale(value(y) - insets.top, scale),
          toNextPixel(value(width) + insets.left + insets.right, scale),
          toNextPixel(value(height) + insets.top + insets.bottom, scale)};
}

void LayoutEngine::place(UIView& parent) {
  solve(&parent);
  auto range = subviews_.find(&parent);
  if (range == subviews_.end() || !isBuilt_) return;
  parent.viewLayout().placedSolution = solution_;
  auto scale = scaleOf(host_);
  std::vector<std::pair<Ref<UIView>, CGRect>> frames;
  for (std::size_t i = 0; i < range->second.count; ++i) {
    const auto& item = items_[range->second.first + i];
    auto frame = frameOf(item, scale);
    if (item.guide) {
      item.guide->setLayoutFrame(frame);
    } else if (frame != placeOf(*item.view)) {
      frames.emplace_back(strong(item.view), frame);
    }
  }
  for (const auto& [view, frame] : frames) {
    auto bounds = view->layer()->bounds();
    if (bounds.size != frame.size) view->setBounds({bounds.origin, frame.size});
    view->setCenter({frame.midX(), frame.midY()});
  }
}

void LayoutEngine::placeAgain(UIView& parent) {
  for (int round = 0; round < mostRounds; ++round) {
    solve(&parent);
    if (!isBuilt_ || !subviews_.contains(&parent) || parent.viewLayout().placedSolution == solution_) return;
    place(parent);
  }
}

// Whoever has to move a view or guide is asked for a layout, unless that is going on.
void LayoutEngine::markMoved(const UIView* placing) {
  auto scale = scaleOf(host_);
  for (const auto& item : items_) {
    if (!item.isPlaced) continue;
    auto parent = item.guide ? strong(item.view) : item.view->superview();
    if (!parent || parent.get() == placing || parent->isLayingOut()) continue;
    auto present = item.guide ? item.guide->layoutFrame() : placeOf(*item.view);
    if (frameOf(item, scale) != present) parent->setNeedsLayout();
  }
}

void LayoutEngine::logMisses() {
  constexpr double worthALine = 0.5;
  auto size = host_.layer()->bounds().size;
  if (size.width <= 0 || size.height <= 0) return;
  auto isHidden = [&](UIView* view) {
    for (; view; view = view == &host_ ? nullptr : view->superview().get()) {
      if (view->isHidden()) return true;
    }
    return false;
  };
  for (auto& row : rows_) {
    if (row.strength < required || row.number < 0) continue;
    auto* constraint = row.constraint.get();
    if (simplex_.error(row.number) <= worthALine) {
      loggedMisses_.erase(constraint);
      continue;
    }
    auto item = constraint->first().item.lock();
    if (!item || isHidden(item->hostingView().get()) || !loggedMisses_.insert(constraint).second) continue;
    Logger().error("A required constraint can't hold: %{public}@", constraint->description());
  }
}

CGSize LayoutEngine::fittingSize(CGSize target, UILayoutPriority horizontal, UILayoutPriority vertical) {
  auto present = host_.layer()->bounds().size;
  if (isSolving_) return present;
  // A view may take its own content size from this very function.
  CGSize content{UIView::noIntrinsicMetric, UIView::noIntrinsicMetric};
  if (!std::exchange(isAskingHost_, true)) {
    content = host_.intrinsicContentSize();
    isAskingHost_ = false;
  }
  auto priority = [](UILayoutPriority priority) { return priority >= required ? givenNumbers : double(priority); };
  wish_ = {target, content, {priority(horizontal), priority(vertical)}};
  if (isBuilt_) items_.front().isContentOld = true;
  isOld_ = true;
  solve(nullptr);
  CGSize size = isBuilt_ ? frameOf(items_.front(), scaleOf(host_)).size : present;
  wish_.reset();
  isOld_ = true;
  return size;
}
