/*
 * Keeps a stack of pages, the navigation bar above them and the slide between two pages in step.
 * Pushes, pops and direct assignments go through setViewControllers(), which works out who comes
 * and goes, sends the moving calls and hands over to showTop(); that updates the bar's items and
 * lets slot_ exchange the pages. Changes asked for while slot_ is starting wait in postponed_. The
 * bar's height follows the scroll view of the top page, which in turn gets its inset from the bar.
 */
#include "Platform/UIKit/Controllers/UINavigationController.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Platform/UIKit/Controllers/BackSwipe.h"
#include "Platform/UIKit/Controllers/PageSlide.h"
#include "Platform/UIKit/Controllers/PageSlot.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/UIRefreshControl.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UINavigationControllerDelegate::navigationControllerWillShow(UINavigationController&, UIViewController&, bool) {}
Ref<UIViewControllerAnimatedTransitioning> UINavigationControllerDelegate::navigationControllerAnimationControllerFor(
    UINavigationController&, UINavigationControllerOperation, Ref<UIViewController>, Ref<UIViewController>) {
  return nullptr;
}

namespace {
constexpr double slideDuration = 0.35, barDuration = 0.2;

bool contains(const std::vector<Ref<UIViewController>>& pages, const Ref<UIViewController>& page) {
  return std::ranges::find(pages, page) != pages.end();
}

struct BarLook {  // for the page before
  CGRect frame{};
  CGFloat distance = 0;
  double opacity = 0;
  bool hasLargeTitle = false;
};

// Together with the pages, from how the bar looked to how it has been laid out for the new one.
void changeLook(UINavigationBar& bar, const BarLook& old, double newOpacity, bool isPop, CGFloat swipedShare,
                bool pagesSlide) {
  using Pages = UINavigationBar::Pages;
  const auto show = [&](CGRect frame, CGFloat distance, CGFloat startOfUpperPage) {
    bar.setScrolledDistance(distance);
    if (pagesSlide)
      bar.setPages(isPop ? Pages{newOpacity, old.opacity, startOfUpperPage, true}
                         : Pages{old.opacity, newOpacity, startOfUpperPage});
    bar.setFrame(frame);
    bar.layoutIfNeeded();
  };
  const auto frame = bar.frame();
  const auto distance = bar.scrolledDistance();
  // First the old look is put back without animation, then the new one is set, so the surrounding
  // animation runs from one to the other. The frame and distance were saved above because the
  // first step overwrites them. The upper page goes from 1 to 0 on a push, and from the swiped
  // share to 1 on a pop, such as from 0.25 after 97.5 of 390 points.
  UIView::performWithoutAnimation(
      [&] { show(old.frame, old.hasLargeTitle ? old.distance : distance, isPop ? swipedShare : 1); });
  show(frame, distance, isPop ? 1 : 0);
}
}

void UINavigationController::init(Ref<UINavigationBar> navigationBar) {
  UIViewController::init();
  bar_ = navigationBar ? std::move(navigationBar) : make<UINavigationBar>();
  // The bar belongs to this controller, so a strong reference here would keep both alive.
  bar_->setBackAction(weakly(this, [](UINavigationController& self) { self.popViewController(true); }));
}

Ref<UINavigationBar> UINavigationController::navigationBar() const { return bar_; }
std::vector<Ref<UIViewController>> UINavigationController::viewControllers() const { return stack_; }
Ref<UIViewController> UINavigationController::topViewController() const {
  return stack_.empty() ? nullptr : stack_.back();
}
Ref<UIViewController> UINavigationController::bottomViewController() const {
  return stack_.empty() ? nullptr : stack_.front();
}
Ref<UIViewController> UINavigationController::visibleViewController() const {
  auto presented = presentedViewController();
  return presented && presented->presentingViewController().get() == this ? presented : topViewController();
}
Ref<UINavigationControllerDelegate> UINavigationController::delegate() const { return delegate_.lock(); }
void UINavigationController::setDelegate(Weak<UINavigationControllerDelegate> delegate) {
  delegate_ = std::move(delegate);
}

std::vector<UIKeyCommand> UINavigationController::keyCommands() {
  auto page = topViewController();
  auto search = page ? page->navigationItem()->searchController() : nullptr;
  const auto presented = presentedViewController();
  // A tip lets touches through to the page, so the keys keep working under it; other presentations
  // take them away.
  const bool isTip = presented && presented->presentationController()->containerPassesTouches();
  if (presented && !isTip) return {};
  std::vector<UIKeyCommand> commands;
  if (const TargetAction back(this, &UINavigationController::goBack); stack_.size() > 1)
    commands = {{UIKeyCommand::inputLeftArrow, KeyModifiers::alternate, back}, {"[", KeyModifiers::command, back}};
  if (search && search->isActive())
    commands.push_back({UIKeyCommand::inputEscape, 0, {search->searchBar().get(), &UISearchBar::cancel}});
  return commands;
}
void UINavigationController::goBack() {
  if (transitionCoordinator()) return;  // who presses twice goes back once
  if (const auto tip = stack_.size() > 1 ? presentedViewController() : nullptr) tip->dismiss(true);
  popViewController(true);
}

// Changes of the stack

void UINavigationController::pushViewController(Ref<UIViewController> controller, bool animated) {
  // The call itself is put off, not the finished list, so that the stack is read when its turn
  // comes.
  if (slot_ && slot_->isStarting())
    return postponed_.push_back([=, this] { pushViewController(controller, animated); });
  auto pages = stack_;
  pages.push_back(std::move(controller));
  setViewControllers(std::move(pages), animated);
}
Ref<UIViewController> UINavigationController::popViewController(bool animated) {
  if (stack_.size() < 2) return nullptr;
  // The second last page is in the stack and isn't the last, so the result holds exactly one page
  // and front() is valid.
  auto popped = popToViewController(stack_[stack_.size() - 2], animated);
  return popped.front();
}
std::vector<Ref<UIViewController>> UINavigationController::popToViewController(Ref<UIViewController> controller,
                                                                               bool animated) {
  auto found = std::ranges::find(stack_, controller);
  if (found == stack_.end() || found + 1 == stack_.end()) return {};
  Pages popped(found + 1, stack_.end()), remaining(stack_.begin(), found + 1);
  setViewControllers(std::move(remaining), animated);
  return popped;
}
std::vector<Ref<UIViewController>> UINavigationController::popToRootViewController(bool animated) {
  return popToViewController(bottomViewController(), animated);
}

void UINavigationController::setViewControllers(std::vector<Ref<UIViewController>> controllers, bool animated) {
  if (std::set(controllers.begin(), controllers.end()).size() != controllers.size())
    fatalError("A page can't be in a navigation stack twice");
  // Callbacks below may release the last reference to this controller.
  auto self = strong(this);
  if (slot_ && slot_->isStarting())
    return postponed_.push_back([=, this] { setViewControllers(controllers, animated); });
  // The running change must end first: its closing calls come before the new ones, and they may
  // alter stack_, which is compared and copied only afterwards.
  if (slot_) slot_->finishNow();
  if (controllers == stack_) return;

  auto old = stack_;
  Pages leaving, coming;
  // From {a, b} to {a, c}, b leaves and c comes; a is in both and gets no moving calls.
  std::ranges::copy_if(old, std::back_inserter(leaving), [&](auto& page) { return !contains(controllers, page); });
  std::ranges::copy_if(controllers, std::back_inserter(coming), [&](auto& page) { return !contains(old, page); });
  for (auto& page : leaving) page->willMove(nullptr);
  for (auto& page : coming) {
    if (auto other = as<UINavigationController>(page->parent())) other->leave(page);
    addChild(page);
  }
  auto oldTop = topViewController();
  // Taken before stack_ changes, since the insets depend on who is on top. The leaving page keeps
  // them and doesn't jump while it slides out.
  if (oldTop) outgoing_ = {oldTop.get(), edgeInsetsForChild(*oldTop)};
  stack_ = std::move(controllers);
  // By the time this runs the stack may be another one, or a page may belong to another parent, so
  // each step checks again before it removes or reports.
  auto end = [=](UINavigationController& self) {
    if (self.outgoing_.first == oldTop.get()) self.outgoing_ = {};
    for (auto& page : leaving)
      if (page->parent().get() == &self && !contains(self.stack_, page)) page->removeFromParent();
    for (auto& page : coming)
      if (contains(self.stack_, page)) page->didMove(strong<UIViewController>(&self));
  };
  // A new top that was already in the stack counts as a way back: {a, b, c} to {a, b} is a pop,
  // {a, b} to {a, c} a push.
  showTop(oldTop, contains(old, topViewController()), animated, weakly(this, end));
}

void UINavigationController::showTop(const Ref<UIViewController>& oldTop, bool isPop, bool animated, Block completion) {
  auto top = topViewController();
  bool isSeen = slot_ && slot_->isOnScreen() && top != oldTop;
  auto delegate = this->delegate();
  if (isSeen && delegate && top) delegate->navigationControllerWillShow(*this, *top, animated);
  // Read before showItems(), which gives the bar the new page's items.
  const BarLook oldLook{bar_->frame(), bar_->scrolledDistance(), oldTop ? oldTop->navigationItem()->barOpacity() : 0,
                        bar_->heightOfRowsOnPage() > 0};
  showItems(isPop, animated && isSeen);
  // Without a loaded view, or with the same page on top, nothing slides and the change is over at
  // once.
  if (!slot_ || top == oldTop) return completion();

  view()->setNeedsLayout();
  auto animator = [=, this]() -> Ref<UIViewControllerAnimatedTransitioning> {
    auto operation = isPop ? UINavigationControllerOperation::pop : UINavigationControllerOperation::push;
    auto own = delegate ? delegate->navigationControllerAnimationControllerFor(*this, operation, oldTop, top) : nullptr;
    auto width = view()->bounds().width();
    // A back swipe has already moved the old page; abs() covers right to left, where it moves to
    // the left. At 0.25 the lower page starts its slide at -0.75 of its usual offset, and not from
    // the beginning.
    auto swipedShare = isPop && oldTop && width > 0 ? std::abs(oldTop->view()->transform().tx) / width : 0;
    const auto alongside = [=, bar = bar_] {
      changeLook(*bar, oldLook, top ? top->navigationItem()->barOpacity() : 0, isPop, swipedShare, !own);
    };
    transitionCoordinator()->animate(alongside, [bar = bar_] { bar->setPages(std::nullopt); });
    if (own) return own;
    if (!isPop) return make<PageSlide>(1, -BackSwipe::shareOfLowerPage, slideDuration);
    return make<PageSlide>((swipedShare - 1) * BackSwipe::shareOfLowerPage, 1, slideDuration);
  };
  slot_->show(top, {.isBelow = isPop, .isAnimated = animated, .animator = animator, .completion = completion});
  // The list is emptied before it is run, so calls that are put off again go into a new one.
  for (auto& next : std::exchange(postponed_, {})) next();
}

void UINavigationController::leave(const Ref<UIViewController>& page) {
  auto pages = stack_;
  std::erase(pages, page);
  setViewControllers(std::move(pages), false);
}

// When the top changes, this ends with one pushItem() or popItem() for the bar to animate, however
// many pages come or go. From {a, b, c} to {a} the bar is quietly set to {a, c} and then pops c;
// from {a} to {a, b, c} it is set to {a, b} and then gets c.
void UINavigationController::showItems(bool isPop, bool animated) {
  std::vector<Ref<UINavigationItem>> items;
  for (auto& page : stack_) items.push_back(page->navigationItem());
  auto shown = bar_->items();
  if (items.empty() || (!shown.empty() && shown.back() == items.back())) return bar_->setItems(items, animated);
  auto last = isPop ? shown.back() : items.back();
  auto below = items;
  isPop ? below.push_back(last) : below.pop_back();
  if (shown != below) bar_->setItems(below, false);
  isPop ? bar_->popItem(animated) : bar_->pushItem(last, animated);
}

// What is on screen

void UINavigationController::loadView() {
  UIViewController::loadView();
  slot_ = make<PageSlot>(*this);
  slot_->addGestureRecognizer(make<BackSwipe>(weak(this)));
  view()->addSubview(bar_);
}

void UINavigationController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  slot_->load(topViewController());
}

void UINavigationController::viewWillDisappear(bool animated) {
  UIViewController::viewWillDisappear(animated);
  // Otherwise the pages would get the closing calls of a running slide only after this controller
  // is out of sight.
  slot_->finishNow();
}

void UINavigationController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  auto split = splitViewController();
  bar_->setDisplayModeItem(split ? split->displayModeButtonItemFor(*this) : nullptr);
  // The scrolled distance has to be known before the bar is asked for its height, as a large title
  // shrinks with it.
  followScrollView();
  auto safeArea = view()->safeAreaInsets();
  auto bounds = view()->bounds();
  auto height = bar_->sizeThatFits(bounds.size).height;
  bar_->setFrame({0, isBarHidden_ ? -height : safeArea.top, bounds.width(), height});
  bar_->setAlpha(isBarHidden_ ? 0 : 1);

  if (auto page = slot_->page()) page->view()->safeAreaMayHaveChanged();
}

UIEdgeInsets UINavigationController::edgeInsetsForChild(const UIViewController& child) const {
  // The full height is used, not the current one, so the page's inset stays at 96 while its bar
  // shrinks to 66, and scrolling doesn't move the content twice.
  if (!isBarHidden_ && &child == topViewController().get()) return {bar_->fullHeight(), 0, 0, 0};
  return &child == outgoing_.first ? outgoing_.second : UIEdgeInsets();
}

Ref<UIScrollView> UINavigationController::contentScrollView() {
  auto top = topViewController();
  return top ? top->contentScrollView() : nullptr;
}

static CGFloat scrolledDistance(const UIScrollView& page) {  // the bar makes room for a wheel that turns
  const auto wheel = page.refreshControl();
  return page.distanceFromTop() - (wheel && wheel->isRefreshing() ? UIRefreshControl::height : 0);
}

void UINavigationController::followScrollView() {
  auto scrollView = contentScrollView(), old = followed_.lock();
  if (scrollView != old) {
    if (old) old->removeScrollObserver(*this);
    if (scrollView) scrollView->addScrollObserver(weak<UIScrollViewScrollObserver>(this));
    followed_ = scrollView;
  }
  bar_->setScrolledDistance(scrollView ? scrolledDistance(*scrollView) : 0);
  if (scrollView) scrollView->setShrinkingInset(bar_->heightOfShrinkingRows());
  if (const auto wheel = scrollView ? scrollView->refreshControl() : nullptr) {
    auto aboveLargeTitle = wheel->frame();
    // Puts the wheel above the large title, which takes its room right above the content: with 52
    // points of rows the wheel sits 52 higher than it would without them.
    aboveLargeTitle.origin.y = -UIRefreshControl::height - bar_->heightOfRowsOnPage();
    wheel->setFrame(aboveLargeTitle);
  }
}
void UINavigationController::observeScrollViewDidScroll(UIScrollView& scrollView) {
  if (&scrollView == followed_.lock().get()) bar_->setScrolledDistance(scrolledDistance(scrollView));
}
// Half a title looks broken. A page that can't be scrolled so far rests where it is, or its end would be out of reach.
void UINavigationController::observeScrollViewWillRest(UIScrollView& scrollView, CGPoint& at) {
  if (&scrollView != followed_.lock().get() || isBarHidden_) return;
  const auto inset = scrollView.adjustedContentInset();
  const auto end = scrollView.contentSize().height + inset.bottom - scrollView.bounds().height();
  // Offsets start at minus the inset, distances at 0, hence the conversion both ways. With an
  // inset of 96, a title of 52 and an end at -66, settling at -44 is out of reach and the page
  // stays.
  const auto settled = bar_->settledDistance(at.y + inset.top) - inset.top;
  if (settled <= end) at.y = settled;
}

void UINavigationController::setNavigationBarHidden(bool hidden, bool animated) {
  // Before the view is loaded the flag is enough, as the first layout reads it.
  if (std::exchange(isBarHidden_, hidden) == hidden || !isViewLoaded()) return;
  view()->setNeedsLayout();
  if (animated && view()->window()) UIView::animate(barDuration, [this] { view()->layoutIfNeeded(); });
}

}
