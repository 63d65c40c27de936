/*
 * Connects a view tree to a root view controller, a scene and the application. init() registers
 * the window while it is still hidden; setHidden() or makeKeyAndVisible() shows it later and tells
 * the application and the root controller. Blocks given to performAfterLayout() wait in
 * afterLayout_ until didLayOut() runs them. Traits come from the scene until the first resize()
 * stores its own.
 */
#include "Platform/UIKit/UIWindow.h"

#include <utility>

#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit {

void UIWindow::init(CGRect frame) {
  setWindow(this);
  safeAreaInsets_ = UIScreen::main()->safeAreaInsets();
  UIView::init(frame == CGRect() ? UIScreen::main()->bounds() : frame);
  // Set on the layer directly, so setHidden() with its appearance calls does not run here.
  layer()->setHidden(true);
  UIApplication::shared()->add(weak(this));
}

UIWindow::~UIWindow() {
  for (auto& view : subviews()) view->removeFromSuperview();
}

Ref<UIResponder> UIWindow::next() const { return windowScene(); }
std::vector<UIKeyCommand> UIWindow::keyCommands() {
  // Follows the chain of presented controllers to its end. If the root presents B and B presents
  // C, Escape goes to the presentation controller of C; with nothing presented, or no root at all,
  // there is no command.
  auto top = rootViewController_;
  while (auto above = top ? top->presentedViewController() : nullptr) top = above;
  if (top == rootViewController_) return {};
  return {{UIKeyCommand::inputEscape,
           0,
           {top->presentationController().get(), &UIPresentationController::escapeKeyPressed}}};
}

Ref<UIViewController> UIWindow::rootViewController() const { return rootViewController_; }
void UIWindow::setRootViewController(Ref<UIViewController> controller) {
  if (controller == rootViewController_) return;
  // isViewLoaded() is asked first, because view() on its own could load the view too early.
  const auto other = controller && controller->isViewLoaded() ? controller->view()->window() : nullptr;
  if (other && other->rootViewController_ == controller) other->setRootViewController(nullptr);  // it moves here
  // Exchanged before the old controller is dismissed, so code that runs during its dismissal
  // already finds the new root.
  auto old = std::exchange(rootViewController_, controller);
  if (old) old->dismiss(false);  // closes what it presents
  if (old && old->isViewLoaded()) old->view()->removeFromSuperview();
  if (!controller) return;
  Ref<UIView> view;
  performAsCurrent([&] { view = controller->view(); });
  view->setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  view->setFrame(bounds());
  // Index 0 puts the root's view beneath subviews the window already has.
  insertSubviewAt(view, 0);
}

Ref<UIWindowScene> UIWindow::windowScene() const {
  auto scene = windowScene_.lock();
  return scene ? scene : UIWindowScene::main();
}
void UIWindow::setWindowScene(Ref<UIWindowScene> scene) {
  windowScene_ = scene;
  inheritedTraitsDidChange();
}
CGFloat UIWindow::windowLevel() const { return windowLevel_; }
void UIWindow::setWindowLevel(CGFloat level) {
  windowLevel_ = level;
  setNeedsDisplay();
}

bool UIWindow::isKeyWindow() const { return UIApplication::shared()->keyWindow().get() == this; }
bool UIWindow::canBecomeKeyWindow() const { return true; }
void UIWindow::makeKeyAndVisible() {
  setHidden(false);
  // Repeated here because setHidden() returns early for a window that is already visible.
  UIApplication::shared()->setShown(*this, true);
  if (canBecomeKeyWindow()) UIApplication::shared()->setKeyWindow(as<UIWindow>(strong<UIView>(this)));
}

void UIWindow::setHidden(bool isHidden) {
  if (isHidden == this->isHidden()) return;
  auto self = strong<UIView>(this);
  // A copy, so that begin and end reach the same controller even if a callback replaces the root.
  auto root = rootViewController_;
  if (!isHidden) UIView::setHidden(false);
  if (root) root->beginAppearanceTransition(!isHidden, false);
  if (isHidden) UIView::setHidden(true);
  UIApplication::shared()->setShown(*this, !isHidden);
  if (!root) return;
  if (isHidden) {
    root->endAppearanceTransition();
  } else {
    // The appearance ends only after a layout, whereas a disappearance ends at once.
    performAfterLayout([root] { root->endAppearanceTransition(); });
    root->setNeedsStatusBarAppearanceUpdate();
  }
}

void UIWindow::performAfterLayout(Block block) {
  afterLayout_.push_back(std::move(block));
  UIApplication::setNeedsUpdate();
}
void UIWindow::didLayOut() {
  // The list is emptied before the blocks run, so a block may queue another one; that one waits
  // for the next layout.
  for (auto& block : std::exchange(afterLayout_, {})) block();
}

void UIWindow::resize(CGSize size, const UITraitCollection& traits) {
  InputDispatcher::shared().cancelled();  // a finger may be moving what is about to get another place
  // Refers to this call's arguments, so it must run before resize() returns. The traits are stored
  // first, so that the layout at the end already uses them.
  auto change = [&] {
    traits_ = traits;
    setFrame({frame().origin, size});
    inheritedTraitsDidChange();
    layoutIfNeeded();
  };
  if (rootViewController_) {
    rootViewController_->performSizeTransition(size, traits, change);
  } else {
    change();
  }
}
UITraitCollection UIWindow::traitsFromOutside() const { return traits_ ? *traits_ : windowScene()->traitCollection(); }

UIEdgeInsets UIWindow::safeAreaInsets() const { return safeAreaInsets_; }
void UIWindow::setSafeAreaInsets(UIEdgeInsets insets) {
  safeAreaInsets_ = insets;
  safeAreaMayHaveChanged();
}

}
