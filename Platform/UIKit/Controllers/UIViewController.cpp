#include "Platform/UIKit/Controllers/UIViewController.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

void UIViewController::init() { UIResponder::init(); }

Ref<UIResponder> UIViewController::next() const {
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
  performAsCurrent([&] { appears ? viewWillAppear(animated) : viewWillDisappear(animated); });
  for (auto& child : childrenInView()) child->beginAppearanceTransition(appears, animated);
}

void UIViewController::endAppearanceTransition() {
  using enum UIAppearState;
  bool appears = appearState_ == appearing;
  if (!appears && appearState_ != disappearing) return;
  appearState_ = appears ? appeared : disappeared;
  performAsCurrent([&] { appears ? viewDidAppear(false) : viewDidDisappear(false); });
  for (auto& child : childrenInView()) child->endAppearanceTransition();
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

void UIViewController::rootViewWillMove(UIView* to) { beginAppearanceTransition(isShownIn(to), false); }

void UIViewController::rootViewDidMove() {
  if (appearState_ == UIAppearState::disappearing) return endAppearanceTransition();
  auto window = view_ ? view_->window() : nullptr;
  if (appearState_ == UIAppearState::appearing && window)
    window->performAfterLayout(weakly(this, &UIViewController::endAppearanceTransition));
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
UIEdgeInsets UIViewController::edgeInsetsForChild(const UIViewController&) const { return {}; }
UIEdgeInsets UIViewController::additionalSafeAreaInsets() const { return additionalSafeAreaInsets_; }
void UIViewController::setAdditionalSafeAreaInsets(UIEdgeInsets insets) {
  additionalSafeAreaInsets_ = insets;
  if (view_) view_->safeAreaMayHaveChanged();
}

// What containers and the system ask.

Ref<UIViewController> UIViewController::presentingViewController() const { return nullptr; }
Ref<UIPopoverPresentationController> UIViewController::popoverPresentationController() { return nullptr; }
bool UIViewController::isModalInPresentation() const { return isModalInPresentation_; }
void UIViewController::setModalInPresentation(bool isModal) { isModalInPresentation_ = isModal; }
CGSize UIViewController::preferredContentSize() const { return preferredContentSize_; }
void UIViewController::setPreferredContentSize(CGSize size) {
  preferredContentSize_ = size;
  if (auto container = parent()) container->preferredContentSizeDidChange(*this);
}
void UIViewController::preferredContentSizeDidChange(UIViewController&) {}
void UIViewController::setEditing(bool isEditing, bool) { isEditing_ = isEditing; }
bool UIViewController::isEditing() const { return isEditing_; }
void UIViewController::viewWillTransition(CGSize, UIViewControllerTransitionCoordinator&) {}
void UIViewController::didReceiveMemoryWarning() {}
UIInterfaceOrientationMask UIViewController::supportedInterfaceOrientations() const {
  return UIInterfaceOrientationMask::all;
}
Ref<UIViewController> UIViewController::childForStatusBarStyle() const { return nullptr; }
UIStatusBarStyle UIViewController::preferredStatusBarStyle() const { return UIStatusBarStyle::default_; }
bool UIViewController::prefersStatusBarHidden() const { return false; }
UIStatusBarAnimation UIViewController::preferredStatusBarUpdateAnimation() const { return UIStatusBarAnimation::fade; }
void UIViewController::performSizeTransition(CGSize, const UITraitCollection&, Block change) { change(); }
