/*
 * Does the work due at the end of a turn of the main run loop: lays out the shown windows, lets
 * input and keyboard focus follow, and paints. setNeedsUpdate() and setNeedsPaint() only set flags
 * shared by the process and ask for a turn; update() then does the work once, however many changes
 * there were. The class also keeps the windows, weakly in allWindows_ and, while shown, strongly
 * in shownWindows_, and decides which one is key.
 */
#include "Platform/UIKit/UIApplication.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/CADisplayLink.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CATransaction.h"
#include "Platform/UIKit/Layers/LayerAnimations.h"
#include "Platform/UIKit/Layout/LayoutPass.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
bool needsUpdate = false, needsPaint = false;
std::uint64_t countOfLayerChanges = 0;
}

UIApplication::UIApplication() = default;
UIApplication::~UIApplication() = default;

void UIApplication::init() {
  UIResponder::init();
  // Bound weakly, so the run loop doesn't keep the application alive.
  RunLoop::main().addTurnEndHandler(weakly(this, &UIApplication::update));
}

Ref<UIApplication> UIApplication::shared() {
  static auto& shared = *new auto(make<UIApplication>());
  return shared;
}

Ref<UIResponder> UIApplication::next() const { return as<UIResponder>(delegate()); }
Ref<Object> UIApplication::delegate() const { return delegate_.lock(); }
void UIApplication::setDelegate(Weak<Object> delegate) { delegate_ = std::move(delegate); }
Ref<UIWindow> UIApplication::delegateWindow() const {
  auto provider = as<UIWindowProviding>(delegate());
  return provider ? provider->window() : nullptr;
}

void UIApplication::open(const URL& url) { LSApplicationWorkspace::defaultWorkspace().openURL(url); }

// The end of a turn.

void UIApplication::setNeedsUpdate() {
  if (std::exchange(needsUpdate, true)) return;
  // Makes the application if there is none yet: its init() adds the handler that does the work of
  // the requested turn.
  shared();
  RunLoop::main().requestTurn();
}
void UIApplication::setNeedsPaint() {
  // Counted even if a painting is already due, so paintVersion() differs after each change.
  ++countOfLayerChanges;
  if (std::exchange(needsPaint, true)) return;
  setNeedsUpdate();
}
std::uint64_t UIApplication::paintVersion() { return countOfLayerChanges; }
void UIApplication::setPaintHandler(Block handler) { paintHandler_ = std::move(handler); }

void UIApplication::update() {
  const bool hasChanged = std::exchange(needsUpdate, true);  // what the passes mark, they lay out themselves
  for (auto& window : windows()) LayoutPass::run(*window);
  if (hasChanged) InputDispatcher::shared().contentDidChange();
  if (hasChanged) KeyboardFocus::shared().follow();
  // From here on a mark asks for a new turn again. During the passes the set flag kept
  // setNeedsUpdate() from doing so; windows still marked after them get their turn through the
  // loop below.
  needsUpdate = false;
  for (auto& window : windows())
    if (LayoutPass::isMarked(*window)) setNeedsUpdate();
  CATransaction::closeTurn();
  paintIfNeeded();
}

// What changes is painted at once. What moves by itself goes on with the next frame, or with every second one if it
// only moves for ever, such as the mark of an episode that plays: that may take hours. In the background nobody sees
// it.
void UIApplication::paintIfNeeded() {
  using Motion = LayerAnimations::Motion;
  const double now = CACurrentMediaTime(), frame = CADisplayLink::frameDuration;
  auto motion = LayerAnimations::visibleMotionAt(now);
  if (UIWindowScene::main()->activationState() == UIScene::ActivationState::background) motion = Motion::none;
  // A turn up to half a frame early counts as the frame, so a timer that fires slightly too soon
  // doesn't skip it.
  const bool isFrameDue = motion != Motion::none && now > nextFrame_ - frame / 2;
  // The request is cleared before painting, so a change made while painting asks for another one.
  // Without a paint handler it stays set.
  if (!paintHandler_ || !(std::exchange(needsPaint, false) || isFrameDue)) return;
  // The copy lives on if the handler is replaced or reset while it runs.
  auto paint = paintHandler_;
  paint();
  if (motion == Motion::none) return;
  const double next = now + (motion == Motion::endless ? 2 * frame : frame);
  // A painting for a change may fall between two frames; then the planned frame stands, unless the
  // new one is earlier. So if a motion that ends starts while the next frame is two frames off,
  // that frame is brought forward.
  if (!isFrameDue && nextFrame_ <= next) return;  // it comes already
  nextFrame_ = next;
  // The block is empty because only the turn it causes matters: at its end update() paints.
  RunLoop::main().perform([] {}, next - now);
}

// Windows.

void UIApplication::add(Weak<UIWindow> window) {
  // Dropping dead entries here keeps the list from growing as windows come and go.
  std::erase_if(allWindows_, [](auto& each) { return each.expired(); });
  allWindows_.push_back(std::move(window));
}
std::vector<Ref<UIWindow>> UIApplication::allWindows() const {
  std::vector<Ref<UIWindow>> living;
  for (auto& each : allWindows_)
    if (auto window = each.lock()) living.push_back(std::move(window));
  return living;
}

std::vector<Ref<UIWindow>> UIApplication::windows() const {
  // Reversed, so the window shown last comes first, and the stable sort keeps that order within a
  // level. If C on level 1, then A and B on level 0 were shown, the result is C, B, A.
  std::vector<Ref<UIWindow>> topFirst(shownWindows_.rbegin(), shownWindows_.rend());
  std::stable_sort(topFirst.begin(), topFirst.end(),
                   [](auto& a, auto& b) { return a->windowLevel() > b->windowLevel(); });
  return topFirst;
}

void UIApplication::setShown(UIWindow& window, bool isShown) {
  // Keeps the window alive through this method, even if shownWindows_ held the last reference.
  auto self = strong(&window);
  // Removed in both cases, so showing a window again brings it to the front of its level without a
  // duplicate.
  std::erase(shownWindows_, self);
  if (isShown) shownWindows_.push_back(self);
  setNeedsPaint();
  setNeedsUpdate();
  // Only hiding the key window goes further: the topmost remaining window that can become key
  // takes over, or none does.
  if (isShown || keyWindow() != self) return;
  auto others = windows();
  auto next = std::find_if(others.begin(), others.end(), [](auto& each) { return each->canBecomeKeyWindow(); });
  setKeyWindow(next == others.end() ? nullptr : *next);
}

Ref<UIWindow> UIApplication::keyWindow() const { return keyWindow_.lock(); }
void UIApplication::setKeyWindow(Ref<UIWindow> window) {
  auto old = keyWindow();
  if (old == window) return;
  keyWindow_ = window;
  auto& center = NotificationCenter::defaultCenter();
  if (old) center.post(UIWindowDidResignKeyNotification, old);
  // An observer of the first notification may have made another window key; then this one must not
  // be announced.
  if (window && keyWindow() == window) center.post(UIWindowDidBecomeKeyNotification, window);
}

void UIApplication::reset() {
  // windows() returns a copy, so hiding may change shownWindows_ during the loop.
  for (auto& window : windows()) window->setHidden(true);
  keyWindow_.reset();
  delegate_.reset();
  paintHandler_ = {};
  // After the hiding, which can set these flags again. The count of layer changes goes on, so no
  // paintVersion() comes twice.
  needsUpdate = needsPaint = false;
  nextFrame_ = 0;
}

}
