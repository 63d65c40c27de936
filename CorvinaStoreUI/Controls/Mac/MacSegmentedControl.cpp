/*
 * Builds a row of ControlSegment views and keeps no selection of its own: selected, highlighted
 * and inactive are flags in the segments' states, and are read back from there. A touch moves the
 * highlight while it lasts; endTracking turns its last position into a selection and sends
 * valueChanged. Key window notifications and a move to another window refresh the inactive flag.
 */
#include "CorvinaStoreUI/Controls/Mac/MacSegmentedControl.h"

#include <algorithm>
#include <cmath>

#include "CorvinaStoreUI/Controls/Mac/ControlSegment.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr CGFloat overlap = 1, leastHeight = 22;

void MacSegmentedControl::init(Style style, const std::vector<Item>& items) {
  UIControl::init();
  using Position = ControlSegment::Position;
  for (const auto& item : items) {
    // Items are told apart by address, so the loop must go by reference. The front is tested
    // first, which makes a single item left.
    const auto position = &item == &items.front()  ? Position::left
                          : &item == &items.back() ? Position::right
                                                   : Position::middle;
    segments_.push_back(make<ControlSegment>(style, position, item));
    addSubview(segments_.back());
  }
  // No window is named, since the control may have none yet or move to another; updateWindowState
  // asks for the current one each time.
  for (const auto& name : {UIWindowDidBecomeKeyNotification, UIWindowDidResignKeyNotification})
    NotificationCenter::defaultCenter().addObserver(this, &MacSegmentedControl::updateWindowState, name);
}

std::optional<int> MacSegmentedControl::selectedSegmentIndex() const {
  const auto found = std::ranges::find_if(segments_, [](const auto& each) { return each->controlState().isSelected; });
  if (found == segments_.end()) return {};
  return static_cast<int>(found - segments_.begin());
}

void MacSegmentedControl::setSelectedSegmentIndex(std::optional<int> index) {
  mark(&ControlSegmentState::isSelected, index);
}

void MacSegmentedControl::mark(bool ControlSegmentState::*what, std::optional<int> index) {
  for (int each = 0; const auto& segment : segments_) {
    auto state = segment->controlState();
    // An empty index equals no number, so it clears the flag on every segment. Index 1 of three
    // gives false, true, false.
    state.*what = each++ == index;
    segment->setControlState(state);
  }
  // Segments overlap: the selected one covers its neighbours, and a pressed one covers that.
  const auto bringToFront = [&](const auto& isWanted) {
    for (const auto& segment : segments_)
      if (isWanted(segment->controlState())) bringSubviewToFront(*segment);
  };
  // Raising all of them in turn first restores the plain left-to-right stacking, so a segment that
  // lost its flag doesn't stay on top.
  bringToFront([](const auto&) { return true; });
  bringToFront([](const auto& state) { return state.isSelected; });
  bringToFront([](const auto& state) { return state.isHighlighted; });
}

void MacSegmentedControl::updateWindowState() {
  const auto window = this->window();
  for (const auto& segment : segments_) {
    auto state = segment->controlState();
    state.isInactive = window && !window->isKeyWindow();
    segment->setControlState(state);
  }
}
void MacSegmentedControl::didMoveToWindow() {
  UIControl::didMoveToWindow();
  updateWindowState();
}

// Touches

std::optional<int> MacSegmentedControl::segmentAt(CGPoint point) const {
  // In the strip where two segments overlap, the earlier one wins.
  const auto found = std::ranges::find_if(segments_, [&](const auto& each) { return each->frame().contains(point); });
  if (found == segments_.end()) return {};
  return static_cast<int>(found - segments_.begin());
}

bool MacSegmentedControl::beginTracking(UITouch& touch, UIEvent* event) {
  highlight(segmentAt(touch.location(this)));
  return UIControl::beginTracking(touch, event);
}
bool MacSegmentedControl::continueTracking(UITouch& touch, UIEvent* event) {
  highlight(segmentAt(touch.location(this)));
  return UIControl::continueTracking(touch, event);
}
void MacSegmentedControl::cancelTracking(UIEvent* event) {
  UIControl::cancelTracking(event);
  highlight({});
}
void MacSegmentedControl::endTracking(UITouch* touch, UIEvent* event) {
  UIControl::endTracking(touch, event);
  // Comes before the early return, so a touch released outside the segments leaves none of them
  // lit.
  highlight({});
  const auto index = touch ? segmentAt(touch->location(this)) : std::nullopt;
  if (!index) return;
  // With deselection allowed and 0 selected, a tap on 0 passes nullopt and clears the row;
  // otherwise the index is set again.
  setSelectedSegmentIndex(allowsDeselection_ && index == selectedSegmentIndex() ? std::nullopt : index);
  sendActions(Event::valueChanged);
}

// Layout

void MacSegmentedControl::layoutSubviews() {
  UIControl::layoutSubviews();
  CGFloat x = 0;
  for (const auto& segment : segments_) {
    const auto width = segment->hasTitle() ? segment->sizeThatFits(bounds().size).width
                                           : std::ceil(bounds().width() / static_cast<CGFloat>(segments_.size()));
    segment->setFrame(leadingRect({x, 0, width, bounds().height()}, *this));
    // Neighbours share one point: widths of 40 and 50 put the first three segments at 0, 39 and
    // 88.
    x += width - overlap;
  }
}

CGSize MacSegmentedControl::sizeThatFits(CGSize size) const {
  CGSize fitting;
  for (const auto& segment : segments_) {
    const auto each = segment->sizeThatFits(size);
    fitting = {fitting.width + each.width, std::max({fitting.height, leastHeight, each.height})};
  }
  return fitting;
}
CGSize MacSegmentedControl::intrinsicContentSize() const {
  constexpr CGFloat unbounded = 10000;
  return sizeThatFits({unbounded, unbounded});
}

}
