/*
 * Solves the constraints below one host view and gives the views and guides their frames. Changes
 * only mark the answer as old and ask for a layout; the solving waits until a parent is placed or
 * a fitting size is wanted. The reader turns views and constraints into input, the solver returns
 * places, and place() rounds them to pixels and applies those of one parent. Callbacks may change
 * constraints at nearly any step, so the system is held by shared pointers and the rounds are
 * limited.
 */
#include "Platform/UIKit/Layout/LayoutEngine.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/LayoutPass.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
constexpr double required = 1000;
constexpr int mostRounds = 5, mostEchoes = 50;

CGFloat scaleOf(const UIView& view) { return std::max<CGFloat>(view.traitCollection().displayScale, 1); }
CGFloat toNextPixel(CGFloat length, CGFloat scale) {
  constexpr CGFloat noDifference = 0.001;
  // Lengths round up so that content isn't cut, apart from a tiny excess: at a scale of 2, 20.1
  // becomes 20.5 but 20.0002 stays 20.
  return std::max<CGFloat>(0, std::ceil(length * scale - noDifference)) / scale;
}
CGRect frameAt(CGRect place, const UIEdgeInsets& insets, CGFloat scale) {
  return {roundedToScale(place.minX() - insets.left, scale), roundedToScale(place.minY() - insets.top, scale),
          toNextPixel(place.width() + insets.left + insets.right, scale),
          toNextPixel(place.height() + insets.top + insets.bottom, scale)};
}
}

// Hosts. A view placed by hand solves for what lies in it, unless a constraint reaches in from outside.

UIView& LayoutEngine::hostOf(UIView& view) {
  auto* host = &view;
  while (auto superview = host->superview()) {
    auto* layout = host->existingViewLayout();
    // The climb ends at a view placed by hand that no constraint crosses, or else at the topmost
    // view.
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

// Unlike solving(), this doesn't create an engine and may return null.
LayoutEngine* LayoutEngine::existing(UIView& view) {
  auto* layout = hostOf(view).existingViewLayout();
  return layout ? layout->engine.get() : nullptr;
}

// Changes. If views come or go while others are asked for something, the answers are out of date.

void LayoutEngine::mustSolve() {
  isOld_ = true;
  // A real change allows the full number of echoes again; see frameDidChange().
  echoes_ = 0;
}

void LayoutEngine::startAnew() {
  // solveOnce() keeps its own reference, so the system it is working with outlives this. The
  // answer marked as old then brings another round, which reads a new system from the host.
  system_.reset();
  mustSolve();
}

void LayoutEngine::add(NSLayoutConstraint& constraint) {
  if (isSolving_) startAnew();
  if (system_) system_->reader.add(constraint);
  mustSolve();
  mark(constraint);
}

void LayoutEngine::remove(const NSLayoutConstraint& constraint) {
  if (isSolving_) startAnew();
  if (system_) system_->reader.remove(constraint);
  // Constraints are remembered by address, and a later one could get the same address.
  loggedMisses_.erase(&constraint);
  mustSolve();
  mark(constraint);
}

void LayoutEngine::update(const NSLayoutConstraint& constraint) {
  if (system_) system_->reader.constraintDidChange(constraint);
  mustSolve();
  mark(constraint);
}

void LayoutEngine::mark(const NSLayoutConstraint& constraint) {
  auto item = constraint.first().item.lock();
  auto view = item ? item->hostingView() : nullptr;
  if (!view || !host_.contains(*view)) return;
  auto superview = view->superview();
  // The superview is what places a view, so it is the one to lay out; the host has nobody above it
  // in this engine.
  LayoutPass::mark(view.get() == &host_ || !superview ? *view : *superview, host_);
}

void LayoutEngine::contentDidChange(const UIView& view) {
  // Without a system there is nothing to compare with, so the change counts. Otherwise the reader
  // is asked about the view and its ancestors below the host.
  bool isKnown = !system_;
  for (auto* each = &view; each && each != &host_ && system_; each = each->superview().get()) {
    if (system_->reader.contentDidChange(*each)) isKnown = true;
  }
  if (!isKnown) return;
  mustSolve();
  if (auto superview = view.superview()) LayoutPass::mark(*superview, host_);
}

void LayoutEngine::frameDidChange(UIView& view) {
  if (!system_) return;
  // A view placed by the engine usually changes its frame because of the answer itself, which
  // needs no new solving unless the reader asks for places.
  if (system_->reader.isPlaced(view)) {
    // Baselines and readable widths may go by the present size, and may swing to and fro with it for ever.
    isOld_ = isOld_ || (system_->reader.asksForPlaces() && echoes_ < mostEchoes);
    return;
  }
  if (!system_->reader.hasNewFrame(view)) return;
  mustSolve();
  auto superview = view.superview();
  if (&view != &host_ && superview) LayoutPass::mark(*superview, host_);
}

void LayoutEngine::environmentDidChange() {
  if (system_) system_->reader.constraintsDidChange();
  mustSolve();
}

// Solving.

void LayoutEngine::solve(const UIView* placing) {
  if (isSolving_) return;
  // Comes before the look at isOld_, because updating may add or change constraints.
  LayoutPass::updateConstraints(host_);
  if (!isOld_) return;
  isSolving_ = true;
  for (int round = 0; round < mostRounds && solveOnce(); ++round) {}
  // The number lets placeAgain() tell whether a parent was placed by this answer or an earlier
  // one.
  ++solution_;
  ++echoes_;
  mustLogMisses_ = !wish_;
  if (const auto system = system_; system && !wish_) markMoved(*system, placing);
  isSolving_ = false;
}

// True if the answer, or a question to a view, has changed what there is to solve.
bool LayoutEngine::solveOnce() {
  if (!system_) system_ = std::make_shared<System>(host_);
  const auto system = system_;
  auto& [reader, solver, places] = *system;
  // Cleared before the views are asked, so that a change they make on the way is noticed at the
  // end.
  isOld_ = false;
  places = solver.solve(reader.read(wish_));
  // The first places may change what has to be solved, which takes a second solving in the same
  // round.
  const bool isWrapped = reader.readWrapped(places, wish_.has_value());
  if (isWrapped) places = solver.solve(reader.input());
  return isWrapped || isOld_;
}

void LayoutEngine::place(UIView& parent) {
  const auto keep = strong(&host_), keepParent = strong(&parent);  // whatever callbacks do
  solve(&parent);
  const auto system = system_;
  if (!system || system->places.empty()) return;
  const auto range = system->reader.itemsIn(parent);
  if (range.first == range.end) return;
  parent.viewLayout().placedSolution = solution_;
  const auto scale = scaleOf(host_);
  // Collected before anything is applied, because setting bounds or a centre may run callbacks
  // that change the views and the engine.
  std::vector<std::pair<Ref<UIView>, CGRect>> frames;
  for (auto i = range.first; i < range.end; ++i) {
    const auto& item = system->reader.items()[i];
    const auto frame = frameAt(system->places[i], item.insets, scale);
    if (item.isGuide) {
      if (const auto guide = item.guide.lock()) guide->setLayoutFrame(frame);
    } else if (const auto view = item.view.lock(); view && frame != LayoutReader::placeOf(*view)) {
      frames.emplace_back(view, frame);
    }
  }
  for (const auto& [view, frame] : frames) {
    if (!parent.contains(*view)) continue;  // a callback has taken it out
    const auto bounds = view->layer()->bounds();
    // Bounds and centre are set instead of the frame, which in UIKit depends on the transform. The
    // bounds keep their origin, the scroll position.
    if (bounds.size != frame.size) view->setBounds({bounds.origin, frame.size});
    view->setCenter({frame.midX(), frame.midY()});
  }
  // Margins may go by the present size: then there is a better answer to come.
  if (!isOld_ && std::exchange(mustLogMisses_, false)) logMisses(*system);
}

void LayoutEngine::placeAgain(UIView& parent) {
  const auto keep = strong(&host_);
  // Placing may itself make the answer old, so this goes on until the parent has the latest one,
  // for at most five rounds.
  for (int round = 0; round < mostRounds; ++round) {
    solve(&parent);
    const auto range = system_ ? system_->reader.itemsIn(parent) : LayoutReader::Range();
    if (range.first == range.end || parent.viewLayout().placedSolution == solution_) return;
    place(parent);
  }
}

// Whoever has to move a view or guide is asked for a layout, unless that is going on.
void LayoutEngine::markMoved(const System& system, const UIView* placing) {
  const auto scale = scaleOf(host_);
  const auto& items = system.reader.items();
  for (std::size_t i = 0; i < items.size(); ++i) {
    const auto& item = items[i];
    const auto view = item.isPlaced ? item.view.lock() : nullptr;
    const auto guide = item.isGuide ? item.guide.lock() : nullptr;
    // Skips views the engine doesn't place and guides that are gone.
    if (!view || item.isGuide != bool(guide)) continue;
    const auto present = guide ? guide->layoutFrame() : LayoutReader::placeOf(*view);
    if (frameAt(system.places[i], item.insets, scale) == present) continue;
    const auto parent = guide ? view : view->superview();
    // The parent being placed gets its frames right after this, and one in the middle of its
    // layout isn't asked again.
    if (parent && parent.get() != placing && !parent->isLayingOut()) parent->setNeedsLayout();
  }
}

void LayoutEngine::logMisses(System& system) {
  constexpr double worthALine = 0.5;
  const auto size = host_.layer()->bounds().size;
  if (size.width <= 0 || size.height <= 0) return;
  const auto isHidden = [&](Ref<UIView> view) {
    for (; view; view = view.get() == &host_ ? nullptr : view->superview()) {
      if (view->isHidden()) return true;
    }
    return false;
  };
  const auto& rows = system.reader.input().rows;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    if (rows[i].priority < required) continue;
    const bool isMissed = system.solver.miss(i) > worthALine;
    // A constraint that holds matters only if it was logged before: it is then forgotten, so that
    // a later miss is logged again.
    if (!isMissed && loggedMisses_.empty()) continue;
    const auto constraint = system.reader.constraint(i);
    if (!isMissed) {
      loggedMisses_.erase(constraint.get());
      continue;
    }
    const auto item = constraint->first().item.lock();
    // Hidden items are passed over before the insert, so they can still be logged once they show.
    // The insert lets a lasting miss through only once.
    if (!item || isHidden(item->hostingView()) || !loggedMisses_.insert(constraint.get()).second) continue;
    Logger().error("A required constraint can't hold: %{public}@", constraint->description());
  }
}

CGSize LayoutEngine::fittingSize(CGSize target, UILayoutPriority horizontal, UILayoutPriority vertical) {
  const auto keep = strong(&host_);
  const auto present = host_.layer()->bounds().size;
  if (isSolving_) return present;
  LayoutPass::updateConstraints(host_);
  // A view may take its own content size from this very function.
  CGSize content{UIView::noIntrinsicMetric, UIView::noIntrinsicMetric};
  // The flag keeps the host from being asked again from within its own answer; the inner call goes
  // on without a content size.
  if (!std::exchange(isAskingHost_, true)) {
    content = host_.intrinsicContentSize();
    isAskingHost_ = false;
  }
  const auto priority = [](UILayoutPriority priority) {
    return priority >= required ? LayoutInput::givenNumbers : double(priority);
  };
  wish_ = {target, content, {priority(horizontal), priority(vertical)}};
  // The wish changes the input, so the answer has to be solved anew, and again afterwards: places
  // found for a wish must not be applied to views.
  isOld_ = true;
  solve(nullptr);
  CGSize size = present;
  // The first item is the host itself.
  if (system_) size = frameAt(system_->places.front(), system_->reader.items().front().insets, scaleOf(host_)).size;
  wish_.reset();
  isOld_ = true;
  return size;
}

}
