/*
 * Shows a primary column beside or over a secondary page, or a single compact page when the width
 * class isn't regular. The setters and togglePrimary change stored state and then call
 * showColumns, which places the slots and exchanges the pages that no longer fit. What should be
 * visible is worked out from that state by displayMode, mainPage and sidePage, and is not stored
 * as such. Layout compares the result again, because a new width alone can change the mode. main_
 * is null until the view is loaded, and changes made before then show up when the view appears.
 */
#include "Platform/UIKit/Controllers/UISplitViewController.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/PageSlide.h"
#include "Platform/UIKit/Controllers/PageSlot.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat widthForBoth = 1024, dividerReach = 4;
constexpr double columnSlideDuration = 0.3, dimmed = 0.15;
std::size_t indexOf(UISplitViewController::Column column) { return static_cast<std::size_t>(column); }
}

void UISplitViewController::init() {
  UIViewController::init();
  // The controller owns the item and the item its action, so the action must not own the
  // controller in turn.
  auto toggle = weakly(this, &UISplitViewController::togglePrimary);
  displayModeItem_ = make<UIBarButtonItem>(systemText("Sidebar"), UIImage::systemNamed("sidebar.leading"),
                                           make<UIAction>("", [toggle](UIAction&) { toggle(); }), nullptr);
}

// Columns

Ref<UIViewController>& UISplitViewController::child(Column column) { return children_[indexOf(column)]; }
// Gives back the controller that was set, while child gives the one actually shown, which for the
// primary column may be a navigation controller around it.
Ref<UIViewController> UISplitViewController::viewController(Column column) const { return columns_[indexOf(column)]; }

void UISplitViewController::setViewController(Ref<UIViewController> controller, Column column) {
  if (controller == viewController(column)) return;
  columns_[indexOf(column)] = controller;
  // A primary controller that isn't a navigation controller gets one around it.
  if (controller && column == Column::primary && !as<UINavigationController>(controller)) {
    auto stack = make<UINavigationController>();
    stack->setViewControllers({controller});
    controller = stack;
  }
  // The order matters: the new child must be stored and added before showColumns, which looks it
  // up, and the old one is removed only after its page has been replaced.
  auto old = std::exchange(child(column), controller);
  if (old) old->willMove(nullptr);
  if (controller) addChild(controller);
  showColumns();
  if (old) old->removeFromParent();
  if (controller) controller->didMove(strong<UIViewController>(this));
}

Ref<UIViewController> UISplitViewController::mainPage() const {
  return children_[indexOf(isCollapsed_ ? Column::compact : Column::secondary)];
}
Ref<UIViewController> UISplitViewController::sidePage() const {
  auto mode = displayMode();
  bool isShown = mode == DisplayMode::oneBesideSecondary || mode == DisplayMode::oneOverSecondary;
  // Null means that no primary column is on screen, be it hidden, collapsed or not set.
  return isShown && !isCollapsed_ ? children_[indexOf(Column::primary)] : nullptr;
}

bool UISplitViewController::isCollapsed() const { return isCollapsed_; }
bool UISplitViewController::wantsCollapsed() const {
  // An unspecified size class collapses the columns as well.
  return traitCollection().horizontalSizeClass != UIUserInterfaceSizeClass::regular;
}

bool UISplitViewController::isPrimaryBeside(CGFloat width) const {
  // On the Mac the primary column stands beside the page at any width, elsewhere from 1024 points.
  return width >= widthForBoth || traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
}
UISplitViewController::DisplayMode UISplitViewController::displayMode() const {
  if (isCollapsed_) return DisplayMode::secondaryOnly;
  // Before the view is loaded the width counts as 0, so only the Mac has the column beside.
  if (isPrimaryBeside(main_ ? main_->superview()->bounds().width() : 0)) return DisplayMode::oneBesideSecondary;
  return isPrimaryOver_ ? DisplayMode::oneOverSecondary : DisplayMode::secondaryOnly;
}

Ref<UIBarButtonItem> UISplitViewController::displayModeButtonItem() const {
  // There is nothing to toggle when the columns are collapsed or already side by side.
  return isCollapsed_ || displayMode() == DisplayMode::oneBesideSecondary ? nullptr : displayModeItem_;
}
// Walks up from the given controller and offers the item only if the secondary column is met on
// the way, so a stack in another column gets none.
Ref<UIBarButtonItem> UISplitViewController::displayModeButtonItemFor(const UIViewController& stack) const {
  auto secondary = viewController(Column::secondary);
  auto ancestor = strong(&const_cast<UIViewController&>(stack));
  while (ancestor && ancestor != secondary) ancestor = ancestor->parent();
  return ancestor ? displayModeButtonItem() : nullptr;
}

void UISplitViewController::togglePrimary() {
  isPrimaryOver_ = !isPrimaryOver_;
  showColumns(true);
}
void UISplitViewController::hide(Column column) {
  // A column standing beside the page stays; only one lying over it can be hidden.
  if (column == Column::primary && displayMode() == DisplayMode::oneOverSecondary) togglePrimary();
}

void UISplitViewController::hidePrimary() { hide(Column::primary); }
std::vector<UIKeyCommand> UISplitViewController::keyCommands() {
  // Escape is claimed only while the column covers the page.
  if (displayMode() != DisplayMode::oneOverSecondary) return {};
  return {{UIKeyCommand::inputEscape, 0, {this, &UISplitViewController::hidePrimary}}};
}

// What is on screen

void UISplitViewController::loadView() {
  UIViewController::loadView();
  main_ = make<PageSlot>(*this);
  // The closer is added between the two slots: it dims the main page and catches taps on it, but
  // lies below the primary column.
  primaryCloser_ = make<UIControl>();
  primaryCloser_->setBackgroundColor(UIColor::black());
  primaryCloser_->setAlpha(0);
  primaryCloser_->addTarget({this, &UISplitViewController::hidePrimary}, UIControl::Event::touchUpInside);
  view()->addSubview(primaryCloser_);
  side_ = make<PageSlot>(*this);
  // placeColumns alone sets the slots' frames, so they must not resize along with their parent.
  for (auto& slot : {main_, side_}) slot->setAutoresizingMask(UIView::AutoresizingMask::none);
  divider_ = make<UIView>();
  divider_->setBackgroundColor(UIColor::separator());
  // The line is as thin as a hairline; four more points on each side make it possible to grab.
  divider_->setHitTestInsets({0, -dividerReach, 0, -dividerReach});
  divider_->addGestureRecognizer(make<UIPanGestureRecognizer>(TargetAction(this, &UISplitViewController::dragDivider)));
  view()->addSubview(divider_);
}

void UISplitViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  // Trait changes are ignored until the view is loaded, so the first state is taken here.
  isCollapsed_ = wantsCollapsed();
}

void UISplitViewController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  // The slots get their frames before their pages are loaded into them.
  placeColumns();
  main_->load(mainPage());
  side_->load(sidePage());
}

void UISplitViewController::viewWillDisappear(bool animated) {
  UIViewController::viewWillDisappear(animated);
  side_->finishNow();
}

void UISplitViewController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  // Going from 1100 to 800 points can keep the size class regular, so no trait change exchanges
  // the side page; this check does.
  if (side_->page() != sidePage() && main_->isOnScreen()) showColumns();
  placeColumns();
}

void UISplitViewController::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIViewController::traitCollectionDidChange(previous);
  // Other trait changes don't concern the columns.
  if (!isViewLoaded() || isCollapsed_ == wantsCollapsed()) return;
  isCollapsed_ = !isCollapsed_;
  // A column opened over the page is not open again after the columns have collapsed and returned.
  isPrimaryOver_ = false;
  showColumns();
  // Posted last, so that observers already find the new columns.
  NotificationCenter::defaultCenter().post(UIViewControllerShowDetailTargetDidChangeNotification, strong(this));
}

void UISplitViewController::showColumns(bool animated) {
  if (!main_) return;
  const auto place = [this] { placeColumns(); };
  animated ? UIView::animate(columnSlideDuration, place) : place();
  // The main page changes without animation even when the side column slides.
  if (main_->page() != mainPage()) main_->show(mainPage());
  auto slide = [] { return make<PageSlide>(-1, -1, columnSlideDuration); };
  if (side_->page() != sidePage()) side_->show(sidePage(), {.isAnimated = animated, .animator = slide});
  // The layout pass calls showColumns again only if the side page is still not the wanted one, so
  // this doesn't go round in circles.
  view()->setNeedsLayout();
}

void UISplitViewController::placeColumns() {
  auto bounds = view()->bounds();
  auto width = primaryColumnWidth();
  // The mode depends on isPrimaryOver_, so it is read before that is overwritten.
  const auto mode = displayMode();
  const bool isOver = mode == DisplayMode::oneOverSecondary;
  isPrimaryOver_ = isOver;  // one that has come to stand beside the page doesn't cover it later
  // Without a primary child the main page takes the full width. With one of 320 in 1100 points it
  // starts at 320 and is 780 wide.
  bool isBeside = mode == DisplayMode::oneBesideSecondary && children_[indexOf(Column::primary)];
  auto start = isBeside ? width : 0, thickness = hairline(*view());
  main_->setFrame(leadingRect({start, 0, std::max<CGFloat>(bounds.width() - start, 0), bounds.height()}, *view()));
  side_->setFrame(leadingRect({0, 0, width, bounds.height()}, *view()));
  // An empty side slot still lies over the page and would take its touches.
  side_->setUserInteractionEnabled(sidePage() != nullptr);
  if (const auto column = child(Column::primary); column && column->isViewLoaded()) {
    // A column over the page needs an opaque background, or the page would show through; beside
    // it, none is set unless the style is sidebar.
    const auto plain = isBeside ? nullptr : UIColor::systemBackground();
    column->view()->setBackgroundColor(
        primaryBackgroundStyle_ == BackgroundStyle::sidebar ? UIColor::secondarySystemBackground() : plain);
  }
  main_->setCovered(isOver);
  primaryCloser_->setFrame(bounds);
  primaryCloser_->setAlpha(isOver ? dimmed : 0);
  // The line lies within the column, at its trailing edge.
  divider_->setFrame(leadingRect({width - thickness, 0, thickness, bounds.height()}, *view()));
  divider_->setHidden(!sidePage());
  divider_->setUserInteractionEnabled(traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac);
}

void UISplitViewController::viewWillTransition(CGSize size, UIViewControllerTransitionCoordinator& coordinator) {
  auto primary = primaryColumnWidth();
  // Uses the coming width, not the present one. At 1200 points with a primary column of 320 the
  // secondary one hears of 880, while the compact page hears of the full 1200.
  auto rest = isPrimaryBeside(size.width) && child(Column::primary) ? std::max(size.width - primary, 0.0) : size.width;
  for (auto [column, width] : {std::pair(Column::primary, primary), std::pair(Column::secondary, rest),
                               std::pair(Column::compact, size.width)})
    if (auto controller = child(column)) controller->viewWillTransition({width, size.height}, coordinator);
}

// Width of the primary column

double UISplitViewController::primaryColumnWidth() const {
  // The minimum is applied last and wins if it is greater than the maximum. A preferred 1000 with
  // a maximum of 400 gives 400.
  return std::max(std::min(preferredWidth_, maximumWidth_), minimumWidth_);
}
void UISplitViewController::dragDivider(UIPanGestureRecognizer* pan) {
  // Turns the finger's place into a distance from the leading edge: from right to left, x = 580 in
  // 900 points becomes 320.
  auto place = leadingRect({pan->location(view().get()), {}}, *view());
  // Limited before it is stored, so dragging past a limit isn't remembered as the preferred width.
  setPreferredPrimaryColumnWidth(std::max(std::min<double>(place.minX(), maximumWidth_), minimumWidth_));
}

template <class T> void UISplitViewController::change(T& property, T value) {
  // The new value is stored before the columns are placed, and an equal one causes no work.
  if (std::exchange(property, value) != value) showColumns();
}
void UISplitViewController::setMinimumPrimaryColumnWidth(double width) { change(minimumWidth_, width); }
void UISplitViewController::setMaximumPrimaryColumnWidth(double width) { change(maximumWidth_, width); }
void UISplitViewController::setPreferredPrimaryColumnWidth(double width) { change(preferredWidth_, width); }
void UISplitViewController::setPrimaryBackgroundStyle(BackgroundStyle style) { change(primaryBackgroundStyle_, style); }

}
