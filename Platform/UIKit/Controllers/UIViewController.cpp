/*
 * Runs the life of a page: its view is made on first request, appearance calls go down the tree of
 * children, and questions about surroundings go up through parents and presenters. Appearance
 * starts either from the root view moving between windows or from a container that calls the begin
 * and end methods itself; appearState_ keeps the two from repeating each other. Parents own their
 * children, and children refer back weakly. Code that must not cause loading reads view_ instead
 * of view().
 */
#include "Platform/UIKit/Controllers/UIViewController.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Controllers/Presentation.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UIViewController::init() { UIResponder::init(); }

Ref<UIResponder> UIViewController::next() const {
  // A presented page passes events to its presenter, even though its view has a superview. A page
  // without a superview falls back to its parent.
  if (auto presentation = presentedBy_.lock()) return presentation->presenter();
  if (auto superview = view_ ? view_->superview() : nullptr) return superview;
  return parent();
}

UITraitCollection UIViewController::traitCollection() const {
  // The parent comes first here, unlike in next(), so a child has the traits its container gives
  // it even before its view is in place.
  if (auto container = parent()) return container->traitCollection();
  if (auto presentation = presentedBy_.lock()) return presentation->controller()->traitCollection();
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
  // The old view has to forget this controller, or it would go on referring to it after being
  // replaced.
  if (view_) view_->setViewController({});
  view_ = std::move(view);
  if (view_) view_->setViewController(weak(this));
}
void UIViewController::loadViewIfNeeded() {
  // The flag stops a loadView that asks for view() from starting over; such a call gets what has
  // been set so far, which may be null.
  if (view_ || std::exchange(isLoading_, true)) return;
  performAsCurrent([&] {
    loadView();
    // An override of loadView may leave the view unset. viewDidLoad can still count on having one.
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
// Looks at the view itself and then its direct subviews, where the first scroll view wins; deeper
// ones are not found. A view that is not loaded stays so.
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
  // Works on a copy, so callers can loop over the result while callbacks add or remove children.
  // Children whose view is not loaded or not inside this one are left out, as they are not on
  // screen with it.
  auto inView = children_;
  std::erase_if(inView, [this](auto& child) { return !child->view_ || !view_ || !view_->contains(*child->view_); });
  return inView;
}

void UIViewController::beginAppearanceTransition(bool appears, bool animated) {
  using enum UIAppearState;
  bool isShown = appearState_ == appeared || appearState_ == appearing;
  // Beginning the same direction twice does nothing, while a page that is still appearing can turn
  // round and disappear.
  if (isShown == appears) return;
  // The state changes before the callbacks, so they and the children already see the new one. The
  // parent is told before its children.
  appearState_ = appears ? appearing : disappearing;
  isAppearanceAnimated_ = animated;
  if (!appears) MenuPresenter::shared().pageWillDisappear(*this);
  performAsCurrent([&] { appears ? viewWillAppear(animated) : viewWillDisappear(animated); });
  for (auto& child : childrenInView()) child->beginAppearanceTransition(appears, animated);
}

void UIViewController::endAppearanceTransition() {
  using enum UIAppearState;
  bool appears = appearState_ == appearing;
  // Without a transition under way there is nothing to end, so late or repeated calls have no
  // effect.
  if (!appears && appearState_ != disappearing) return;
  appearState_ = appears ? appeared : disappeared;
  performAsCurrent([&] { appears ? viewDidAppear(isAppearanceAnimated_) : viewDidDisappear(isAppearanceAnimated_); });
  // A child that its container is still moving is passed over when this page has appeared; the
  // container ends that child's transition. Disappearing ends for all children in view.
  for (auto& child : childrenInView())  // one that is still coming in has appeared when it is there
    if (!appears || child->containerMoves_ == 0) child->endAppearanceTransition();
}

// A page counts as shown there if the window is visible and, when it has a parent, the parent is
// shown or appearing and its view contains the superview. Without a superview the answer is no,
// which is how removal begins a disappearance.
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
  // While a container moves the page, the container sends the appearance calls, and the view's own
  // moves must not add any.
  if (containerMoves_ == 0) beginAppearanceTransition(isShownIn(to), false);
}

void UIViewController::rootViewDidMove() {
  if (containerMoves_ > 0) return;
  // Disappearing ends at once, but appearing waits for layout, so viewDidAppear finds the frames
  // in place. If the page has left again by then, its state is disappeared and the delayed call
  // does nothing.
  if (appearState_ == UIAppearState::disappearing) return endAppearanceTransition();
  auto window = view_ ? view_->window() : nullptr;
  if (appearState_ == UIAppearState::appearing && window)
    window->performAfterLayout(weakly(this, &UIViewController::endAppearanceTransition));
}

// A count and not a flag, so that moves may overlap. Each begin needs its end, or the page would
// no longer react to its view's moves.
void UIViewController::beginContainerMove() { ++containerMoves_; }
void UIViewController::endContainerMove() { --containerMoves_; }

void UIViewController::beginTransition(Ref<UIViewControllerTransitionCoordinator> coordinator) {
  transitionCoordinators_.push_back(std::move(coordinator));
}
void UIViewController::endTransition(const UIViewControllerTransitionCoordinator& coordinator) {
  std::erase_if(transitionCoordinators_, [&](auto& each) { return each.get() == &coordinator; });
}
Ref<UIViewControllerTransitionCoordinator> UIViewController::transitionCoordinator() const {
  // The transition begun last wins. A page with none of its own uses that of the nearest ancestor
  // that has one.
  if (!transitionCoordinators_.empty()) return transitionCoordinators_.back();
  auto container = parent();
  return container ? container->transitionCoordinator() : nullptr;
}

// Tree.

Ref<UIViewController> UIViewController::parent() const { return parent_.lock(); }
std::vector<Ref<UIViewController>> UIViewController::children() const { return children_; }
// Leaves any former parent first, so a page has one parent at a time, and adding it twice to the
// same one does nothing. Sending didMove for the new parent is up to the caller.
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
  // The parent's list may hold the last reference, and erasing it would destroy this controller
  // before the lines below have run.
  auto self = strong(this);
  std::erase(container->children_, self);
  parent_.reset();
  didMove(nullptr);
}
void UIViewController::willMove(Ref<UIViewController>) {}
void UIViewController::didMove(Ref<UIViewController>) {}

namespace {
// Starts at the parent, so a container asked for its own kind answers with one further out, never
// itself.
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
  // A view that is not loaded yet is left alone, and changing the insets does not load it.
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
  // Made on first request, with the title as it is at that moment.
  if (!tabBarItem_) tabBarItem_ = make<UITabBarItem>(title_, nullptr);
  return tabBarItem_;
}
void UIViewController::setTabBarItem(Ref<UITabBarItem> item) {
  // After setting null, the next request makes a fresh item. A tab bar controller above makes that
  // request right away, because it collects the items of all its tabs again.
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
  // A button that has not been made yet needs no change, since editButtonItem() picks the right
  // kind from isEditing_.
  if (editButtonItem_)
    editButtonItem_->setSystemItem(isEditing ? UIBarButtonSystemItem::done : UIBarButtonSystemItem::edit);
}

// What containers and the system ask.

bool UIViewController::isModalInPresentation() const { return isModalInPresentation_; }
void UIViewController::setModalInPresentation(bool isModal) { isModalInPresentation_ = isModal; }
CGSize UIViewController::preferredContentSize() const { return preferredContentSize_; }
void UIViewController::setPreferredContentSize(CGSize size) {
  preferredContentSize_ = size;
  reportPreferredContentSize(*this);
}
void UIViewController::preferredContentSizeDidChange(UIViewController& child) { reportPreferredContentSize(child); }
// Goes up one parent at a time with the page that first reported, so a container higher up learns
// which one it was. Where the parents end, the presentation is told.
void UIViewController::reportPreferredContentSize(UIViewController& of) {
  if (auto container = parent()) return container->preferredContentSizeDidChange(of);
  if (auto presentation = presentedBy_.lock()) presentation->preferredContentSizeDidChange(of);
}
void UIViewController::viewWillTransition(CGSize size, UIViewControllerTransitionCoordinator& coordinator) {
  // Goes to the children and to the page presented from here, which pass it on in turn. An
  // override that does not call this one stops it for everything below.
  for (auto& child : children()) child->viewWillTransition(size, coordinator);
  if (auto presentation = presentation_) presentation->presented()->viewWillTransition(size, coordinator);
}
void UIViewController::didReceiveMemoryWarning() {
  for (auto& child : children()) child->didReceiveMemoryWarning();
  if (auto presentation = presentation_) presentation->presented()->didReceiveMemoryWarning();
}
UIInterfaceOrientationMask UIViewController::supportedInterfaceOrientations() const {
  return UIInterfaceOrientationMask::all;
}
Ref<UIViewController> UIViewController::childForStatusBarStyle() const { return nullptr; }
UIStatusBarStyle UIViewController::preferredStatusBarStyle() const { return UIStatusBarStyle::default_; }
bool UIViewController::prefersStatusBarHidden() const { return false; }
UIStatusBarAnimation UIViewController::preferredStatusBarUpdateAnimation() const { return UIStatusBarAnimation::fade; }
void UIViewController::performSizeTransition(CGSize size, const UITraitCollection& traits, Block change) {
  auto coordinator = make<UIViewControllerTransitionCoordinator>();
  // Holds this page and those presented one above another: a page with a sheet that presents a
  // second sheet makes three. The references keep them alive until the end, even if one is
  // dismissed on the way.
  std::vector<Ref<UIViewController>> chain{strong(this)};
  while (auto presentation = chain.back()->presentation_) chain.push_back(presentation->presented());
  // Every page gets the coordinator before the first callback, so transitionCoordinator() already
  // finds it there.
  for (auto& controller : chain) controller->beginTransition(coordinator);
  // The traits have to be compared before change() runs, while the old ones are still in force.
  if (traits != traitCollection())
    for (auto& controller : chain)
      if (auto presentation = controller->presentedBy_.lock())
        presentation->controller()->willTransition(traits, *coordinator);
  // One call is enough, because it reaches children and presented pages by itself.
  viewWillTransition(size, *coordinator);
  change();
  // Starts only after the change, so whatever the coordinator runs finds it already made.
  coordinator->start(0);
  coordinator->end();
  for (auto& controller : chain) controller->endTransition(*coordinator);
}

UIStatusBarAppearance UIViewController::statusBarAppearance() const { return statusBarAppearance_; }
// Climbs to the root, through parents and, where those end, through presenters. From there it goes
// down to the page that decides, and the result is kept at the root.
void UIViewController::setNeedsStatusBarAppearanceUpdate() {
  auto root = strong(this);
  while (auto above = root->parent() ? root->parent() : root->ownPresenter()) root = above;
  auto shown = root;
  // The last presentation that fills its container decides; smaller ones are passed over. A full
  // page that presents a small sheet keeps its say, while a full page presented from a small sheet
  // takes over.
  for (auto presentation = root->presentation_; presentation; presentation = presentation->presented()->presentation_)
    if (presentation->fillsContainer()) shown = presentation->presented();
  while (auto child = shown->childForStatusBarStyle()) shown = child;
  root->statusBarAppearance_ = {.style = shown->preferredStatusBarStyle(),
                                .isHidden = shown->prefersStatusBarHidden(),
                                .animation = shown->preferredStatusBarUpdateAnimation()};
}

}
