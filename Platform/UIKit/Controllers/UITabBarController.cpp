/*
 * Keeps a list of tabs and shows either the selected one or a transient page in its place, with a
 * bar below. Changes to the tabs, the selection or the transient page end in update(), which hands
 * the index to the bar and the page to the slot. Taps arrive in tapTab, the one path that asks and
 * tells the delegate; the setters leave it out. The slot exists from loadView on, and until then
 * changes are only stored.
 */
#include "Platform/UIKit/Controllers/UITabBarController.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Controllers/PageSlot.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"

namespace CorvinaKit {

bool UITabBarControllerDelegate::tabBarControllerShouldSelect(UITabBarController&, UIViewController&) { return true; }
void UITabBarControllerDelegate::tabBarControllerDidSelect(UITabBarController&, UIViewController&) {}

void UITabBarController::init() {
  UIViewController::init();
  bar_ = make<UITabBar>();
  // The controller owns the bar and the bar owns this handler, so a strong reference here would
  // keep both alive for good.
  bar_->setTapHandler(weakly(this, &UITabBarController::tapTab));
}

std::vector<Ref<UIViewController>> UITabBarController::viewControllers() const { return tabs_; }
void UITabBarController::setViewControllers(std::vector<Ref<UIViewController>> controllers, bool) {
  // Has to be read before the list is exchanged, because the index refers to the old one.
  auto selected = selectedViewController();
  auto old = std::exchange(tabs_, std::move(controllers));
  auto isNew = [&](auto& tab) { return std::ranges::find(old, tab) == old.end(); };
  std::vector<Ref<UIViewController>> leaving, coming;
  std::ranges::copy_if(tabs_, std::back_inserter(coming), isNew);
  std::ranges::copy_if(old, std::back_inserter(leaving),
                       [&](auto& tab) { return std::ranges::find(tabs_, tab) == tabs_.end(); });
  // addChild sends willMove and removeFromParent sends didMove; the other half of each pair is
  // sent from here. Leaving tabs stay children until update() has changed the page.
  for (auto& tab : leaving) tab->willMove(nullptr);
  for (auto& tab : coming) addChild(tab);
  auto found = std::ranges::find(tabs_, selected);
  // The selection follows the controller, not the position. With A selected in A, B, C, a new list
  // C, A gives 1, B, C gives 0 as A is gone, and an empty list gives NSNotFound.
  selectedIndex_ = tabs_.empty() ? NSNotFound : found == tabs_.end() ? 0 : found - tabs_.begin();
  tabBarItemDidChange();
  update();
  for (auto& tab : leaving) tab->removeFromParent();
  for (auto& tab : coming) tab->didMove(strong<UIViewController>(this));
}

void UITabBarController::tabBarItemDidChange() {
  std::vector<Ref<UITabBarItem>> items;
  for (auto& tab : tabs_) items.push_back(tab->tabBarItem());
  bar_->setItems(std::move(items));
}

NSInteger UITabBarController::selectedIndex() const { return selectedIndex_; }
void UITabBarController::setSelectedIndex(NSInteger index) {
  if (index < 0 || index >= static_cast<NSInteger>(tabs_.size()) || index == selectedIndex_) return;
  selectedIndex_ = index;
  update();
}
Ref<UIViewController> UITabBarController::selectedViewController() const {
  return selectedIndex_ == NSNotFound ? nullptr : tabs_[static_cast<std::size_t>(selectedIndex_)];
}
void UITabBarController::setSelectedViewController(Ref<UIViewController> controller) {
  // For a controller that is not a tab this gives the size of the list, which setSelectedIndex
  // turns away.
  setSelectedIndex(std::ranges::find(tabs_, controller) - tabs_.begin());
}

Ref<UIViewController> UITabBarController::transientViewController() const { return transient_; }
void UITabBarController::setTransientViewController(Ref<UIViewController> controller, bool) {
  if (controller == transient_) return;
  auto old = transient_;
  if (old) old->willMove(nullptr);
  if (controller) addChild(controller);
  transient_ = controller;
  // The page changes while the old and the new one are both children; only then is the old one
  // removed.
  update();
  if (old) old->removeFromParent();
  if (controller) controller->didMove(strong<UIViewController>(this));
}

void UITabBarController::tapTab(NSInteger index) {
  if (index < 0 || index >= static_cast<NSInteger>(tabs_.size())) return;
  // The delegate may drop the controller or change its tabs, so both this and the tab are held
  // until the end.
  auto self = strong(this);
  auto tab = tabs_[static_cast<std::size_t>(index)];
  auto delegate = this->delegate();
  if (delegate && !delegate->tabBarControllerShouldSelect(*this, *tab)) return;
  // Selects first and drops the transient page second, so the slot goes straight from that page to
  // the chosen tab. The other order would bring up the previously selected tab in between.
  setSelectedViewController(tab);
  setTransientViewController(nullptr, false);
  if (delegate) delegate->tabBarControllerDidSelect(*this, *tab);
}

Ref<UITabBar> UITabBarController::tabBar() const { return bar_; }
Ref<UITabBarControllerDelegate> UITabBarController::delegate() const { return delegate_.lock(); }
void UITabBarController::setDelegate(Weak<UITabBarControllerDelegate> delegate) { delegate_ = std::move(delegate); }

// What is on screen

Ref<UIViewController> UITabBarController::shownController() const {
  return transient_ ? transient_ : selectedViewController();
}
void UITabBarController::update() {
  bar_->setSelectedIndex(selectedIndex_);
  // Comparing first keeps a page from being shown again when only something beneath a transient
  // page changed.
  if (slot_ && slot_->page() != shownController()) slot_->show(shownController());
}

void UITabBarController::loadView() {
  UIViewController::loadView();
  slot_ = make<PageSlot>(*this);
  view()->addSubview(bar_);
}
void UITabBarController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  // Whatever was chosen before there was a slot reaches it here.
  slot_->load(shownController());
}
void UITabBarController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  const auto [width, height] = view()->bounds().size;
  const auto barHeight = bar_->heightOfButtons() + view()->safeAreaInsets().bottom;
  const auto top = roundToViewScale(height - barHeight, *view());  // what stands on the bar ends there, too
  // The height is what remains below the rounded top, so rounding leaves no gap at the bottom. A
  // view 844 high with a bottom inset of 34 has its bar 83 high, from 761 down.
  bar_->setFrame({0, top, width, height - top});
}
Ref<UIScrollView> UITabBarController::contentScrollView() {
  auto shown = shownController();
  return shown ? shown->contentScrollView() : nullptr;
}
UIEdgeInsets UITabBarController::edgeInsetsForChild(const UIViewController&) const {
  // Counts only the buttons, without the view's own bottom inset. A hidden bar takes no room.
  return {0, 0, bar_->isHidden() ? 0 : bar_->heightOfButtons(), 0};
}

}
