#include "Platform/UIKit/Controllers/UIViewController.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

void UIViewController::init() { UIResponder::init(); }

Ref<UIResponder> UIViewController::next() const {
  if (auto presenting = presenting_.lock()) return presenting;
  if (auto superview = view_ ? view_->superview() : nullptr) return superview;
  return parent();
}

UITraitCollection UIViewController::traitCollection() const {
  if (auto container = parent()) return container->traitCollection();
  if (auto superview = view_ ? view_->superview() : nullptr) return superview->traitCollection();
  return UITraitCollection::current();
}

// View.

Ref<UIView> UIViewController::view() {
  loadViewIfNeeded();
  return view_;
}
bool UIViewController::isViewLoaded() const { return view_ != nullptr; }
void UIViewController::setView(Ref<UIView> view) {
  if (view_) view_->setViewController({});
  view_ = std::move(view);
  if (view_) view_->setViewController(weak(this));
}
void UIViewController::loadViewIfNeeded() {
  if (view_ || std::exchange(isLoading_, true)) return;
  performAsCurrent([&] {
    loadView();
    if (!view_) setView(make<UIView>());
    viewDidLoad();
  });
  isLoading_ = false;
}
void UIViewController::loadView() {
  if (!view_) setView(make<UIView>());
}
void UIViewController::viewDidLoad() {}
void UIViewController::viewWillLayoutSubviews() {}
void UIViewController::viewDidLayoutSubviews() {}
Ref<UIScrollView> UIViewController::contentScrollView() {
  if (!view_) return nullptr;
  if (auto scrollView = as<UIScrollView>(view_)) return scrollView;
  for (auto& subview : view_->subviews())
    if (auto scrollView = as<UIScrollView>(subview)) return scrollView;
  return nullptr;
}

// Appearance.

void UIViewController::viewWillAppear(bool) {}
void UIViewController::viewDidAppear(bool) {}
void UIViewController::viewWillDisappear(bool) {}
void UIViewController::viewDidDisappear(bool) {}
UIAppearState UIViewController::appearState() const { return appearState_; }

std::vector<Ref<UIViewController>> UIViewController::childrenInView() const {
  auto inView = children_;
  std::erase_if(inView, [this](auto& child) { return !child->view_ || !view_ || !view_->contains(*child->view_); });
  return inView;
}

void UIViewController::beginAppearanceTransition(bool appears, bool animated) {
  using enum UIAppearState;
  bool isShown = appearState_ == appeared || appearState_ == appearing;
  if (isShown == appears) return;
  appearState_ = appears ? appearing : disappearing;
  isAppearanceAnimated_ = animated;
  performAsCurrent([&] { appears ? viewWillAppear(animated) : viewWillDisappear(animated); });
  for (auto& child : childrenInView()) child->beginAppearanceTransition(appears, animated);
}

void UIViewController::endAppearanceTransition() {
  using enum UIAppearState;
  bool appears = appearState_ == appearing;
  if (!appears && appearState_ != disappearing) return;
  appearState_ = appears ? appeared : disappeared;
  performAsCurrent([&] { appears ? viewDidAppear(isAppearanceAnimated_) : viewDidDisappear(isAppearanceAnimated_); });
  for (auto& child : childrenInView())  // one that is still coming in has appeared when it is there
    if (!appears || child->containerMoves_ == 0) child->endAppearanceTransition();
}

bool UIViewController::isShownIn(const UIView* superview) const {
  auto window = superview ? superview->window() : nullptr;
  if (!window || window->isHidden()) return false;
  auto container = parent();
  if (!container) return true;
  bool isParentShown =
      container->appearState_ == UIAppearState::appeared || container->appearState_ == UIAppearState::appearing;
  return isParentShown && container->view_ && container->view_->contains(*superview);
}

void UIViewController::rootViewWillMove(UIView* to) {
  if (containerMoves_ == 0) beginAppearanceTransition(isShownIn(to), false);
}

void UIViewController::rootViewDidMove() {
  if (containerMoves_ > 0) return;
  if (appearState_ == UIAppearState::disappearing) return endAppearanceTransition();
  auto window = view_ ? view_->window() : nullptr;
  if (appearState_ == UIAppearState::appearing && window)
    window->performAfterLayout(weakly(this, &UIViewController::endAppearanceTransition));
}

void UIViewController::beginContainerMove() { ++containerMoves_; }
void UIViewController::endContainerMove() { --containerMoves_; }

Ref<UIViewControllerTransitionCoordinator> UIViewController::exchangeTransitionCoordinator(
    Ref<UIViewControllerTransitionCoordinator> coordinator) {
  return std::exchange(transitionCoordinator_, std::move(coordinator));
}
Ref<UIViewControllerTransitionCoordinator> UIViewController::transitionCoordinator() const {
  auto container = parent();
  return transitionCoordinator_ || !container ? transitionCoordinator_ : container->transitionCoordinator();
}

// Tree.

Ref<UIViewController> UIViewController::parent() const { return parent_.lock(); }
std::vector<Ref<UIViewController>> UIViewController::children() const { return children_; }
void UIViewController::addChild(Ref<UIViewController> child) {
  if (!child || child->parent().get() == this) return;
  child->removeFromParent();
  child->willMove(strong(this));
  child->parent_ = weak(this);
  children_.push_back(child);
}
void UIViewController::removeFromParent() {
  auto container = parent();
  if (!container) return;
  auto self = strong(this);
  std::erase(container->children_, self);
  parent_.reset();
  didMove(nullptr);
}
void UIViewController::willMove(Ref<UIViewController>) {}
void UIViewController::didMove(Ref<UIViewController>) {}

namespace {
template <class T> Ref<T> nearestAncestor(const UIViewController& controller) {
  for (auto ancestor = controller.parent(); ancestor; ancestor = ancestor->parent())
    if (auto found = as<T>(ancestor)) return found;
  return nullptr;
}
}
Ref<UINavigationController> UIViewController::navigationController() const {
  return nearestAncestor<UINavigationController>(*this);
}
Ref<UITabBarController> UIViewController::tabBarController() const {
  return nearestAncestor<UITabBarController>(*this);
}
Ref<UISplitViewController> UIViewController::splitViewController() const {
  return nearestAncestor<UISplitViewController>(*this);
}

UIEdgeInsets UIViewController::edgeInsetsForChild(const UIViewController&) const { return {}; }
UIEdgeInsets UIViewController::additionalSafeAreaInsets() const { return additionalSafeAreaInsets_; }
void UIViewController::setAdditionalSafeAreaInsets(UIEdgeInsets insets) {
  additionalSafeAreaInsets_ = insets;
  if (view_) view_->safeAreaMayHaveChanged();
}

// Bars.

std::optional<std::string> UIViewController::title() const { return title_; }
void UIViewController::setTitle(std::optional<std::string> title) {
  title_ = title;
  navigationItem()->setTitle(std::move(title));
}
Ref<UINavigationItem> UIViewController::navigationItem() {
  if (!navigationItem_) navigationItem_ = make<UINavigationItem>();
  return navigationItem_;
}
Ref<UITabBarItem> UIViewController::tabBarItem() {
  if (!tabBarItem_) tabBarItem_ = make<UITabBarItem>(title_, nullptr);
  return tabBarItem_;
}
void UIViewController::setTabBarItem(Ref<UITabBarItem> item) {
  tabBarItem_ = std::move(item);
  if (auto tabs = as<UITabBarController>(parent())) tabs->tabBarItemDidChange();
}
Ref<UIBarButtonItem> UIViewController::editButtonItem() {
  if (!editButtonItem_)
    editButtonItem_ = make<UIBarButtonItem>(isEditing_ ? UIBarButtonSystemItem::done : UIBarButtonSystemItem::edit,
                                            TargetAction(this, &UIViewController::toggleEditing));
  return editButtonItem_;
}
void UIViewController::toggleEditing() { setEditing(!isEditing_, true); }
bool UIViewController::isEditing() const { return isEditing_; }
void UIViewController::setEditing(bool isEditing, bool) {
  isEditing_ = isEditing;
  if (editButtonItem_)
    editButtonItem_->setSystemItem(isEditing ? UIBarButtonSystemItem::done : UIBarButtonSystemItem::edit);
}

// What containers and the system ask.

Ref<UIViewController> UIViewController::presentedViewController() const {
  auto container = parent();
  return presented_ || !container ? presented_ : container->presentedViewController();
}
Ref<UIViewController> UIViewController::presentingViewController() const {
  auto presenting = presenting_.lock();
  auto container = parent();
  return presenting || !container ? presenting : container->presentingViewController();
}
Ref<UIPopoverPresentationController> UIViewController::popoverPresentationController() { return nullptr; }
bool UIViewController::isModalInPresentation() const { return isModalInPresentation_; }
void UIViewController::setModalInPresentation(bool isModal) { isModalInPresentation_ = isModal; }
CGSize UIViewController::preferredContentSize() const { return preferredContentSize_; }
void UIViewController::setPreferredContentSize(CGSize size) {
  preferredContentSize_ = size;
  if (auto container = parent()) container->preferredContentSizeDidChange(*this);
}
void UIViewController::preferredContentSizeDidChange(UIViewController& child) {
  if (auto container = parent()) container->preferredContentSizeDidChange(child);
}
void UIViewController::viewWillTransition(CGSize size, UIViewControllerTransitionCoordinator& coordinator) {
  for (auto& child : children()) child->viewWillTransition(size, coordinator);
}
void UIViewController::didReceiveMemoryWarning() {
  for (auto& child : children()) child->didReceiveMemoryWarning();
}
UIInterfaceOrientationMask UIViewController::supportedInterfaceOrientations() const {
  return UIInterfaceOrientationMask::all;
}
Ref<UIViewController> UIViewController::childForStatusBarStyle() const { return nullptr; }
UIStatusBarStyle UIViewController::preferredStatusBarStyle() const { return UIStatusBarStyle::default_; }
bool UIViewController::prefersStatusBarHidden() const { return false; }
UIStatusBarAnimation UIViewController::preferredStatusBarUpdateAnimation() const { return UIStatusBarAnimation::fade; }
void UIViewController::performSizeTransition(CGSize size, const UITraitCollection&, Block change) {
  auto coordinator = make<UIViewControllerTransitionCoordinator>();
  auto outer = exchangeTransitionCoordinator(coordinator);
  viewWillTransition(size, *coordinator);
  change();
  coordinator->start(0);
  coordinator->end();
  exchangeTransitionCoordinator(outer);
}
