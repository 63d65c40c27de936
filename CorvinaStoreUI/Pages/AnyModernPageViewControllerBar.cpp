// The navigation bar of a page: title, buttons, and the look that it has above an uber header.
#include <algorithm>

#include "CorvinaStoreUI/Controls/FadableNavigationBar.h"
#include "CorvinaStoreUI/Headers/HeaderButtonItems.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "CorvinaStoreUI/Headers/UberNavigationTitleView.h"
#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Shelves/CollectionDelegate.h"
#include "CorvinaStoreUI/Shelves/ModernUberScrollCoordinator.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/UIRefreshControl.h"

namespace CorvinaStoreUI {
namespace {

constexpr CGFloat heightAboveThatStaysLoaded = 10000;  // the bar fades with the header, also when it is out of sight

// Goes between two buttons and takes no width itself. The autoresizing mask is off because it
// would turn the empty frame into constraints, and their height of 0 would contradict the height
// of 1 set here.
Ref<UIBarButtonItem> spacer() {
  const auto view = make<UIView>(CGRect{});
  view->setTranslatesAutoresizingMaskIntoConstraints(false);
  NSLayoutConstraint::activate(
      {view->widthAnchor().constraintEqualToConstant(0), view->heightAnchor().constraintEqualToConstant(1)});
  return make<UIBarButtonItem>(view);
}

}

// Sorts the header into a title or a custom view and a large title mode, hands these on, and then
// lets updateNavigationBarStyle() pick the look of the bar.
void AnyModernPageViewController::apply(const PageHeader& header) {
  // Starts from blank, so that the view of an earlier header doesn't survive a change to a plain
  // title.
  titleAndView_ = {};
  auto mode = UILargeTitleDisplayMode::never;
  // Generic because the two sizes of large title are different types with the same fields.
  const auto applyLargeTitle = [&](const auto& title) {
    titleAndView_.title = title.title;
    if (title.accessory) navigationItem()->setLargeTitleAccessoryView(title.accessory, false, 0);
    mode = UILargeTitleDisplayMode::always;
  };
  match(
      header.value, [&](const PageHeader::PlainTitle& plain) { titleAndView_.title = plain.title; },
      [&](const PageHeader::Uber& uber) { titleAndView_.title = uber.title; },
      [&](const PageHeader::LargeTitle& large) { applyLargeTitle(large); },
      [&](const PageHeader::LargeTitleMedium& large) { applyLargeTitle(large); },
      [&](const PageHeader::CustomView& custom) { titleAndView_.view = custom.view; }, [](const PageHeader::None&) {});
  setTitle(titleAndView_.title);
  // Comes before updateNavigationBarStyle(), which may still raise the mode to always if the hint
  // asks for a large title.
  navigationItem()->setLargeTitleDisplayMode(mode);
  updateNavigationBarStyle();
  setInlineHeader({.large = !std::holds_alternative<PageHeader::LargeTitleMedium>(header.value)});
}

void AnyModernPageViewController::setInlineHeader(CollectionController::InlineHeader header) {
  // Stops at an equal header, because the controller gives the layout a new configuration for each
  // one that it gets.
  if (inlineHeader_ == header) return;
  inlineHeader_ = std::move(header);
  if (collectionController_) collectionController_->setInlineHeader(inlineHeader_);
}

// Replaces the page's own buttons and leaves those of others in place. Items A, B become B,
// spacer, A, since the list is walked from its end.
void AnyModernPageViewController::setHeaderButtonItems(const std::vector<HeaderButtonItem>& items) {
  std::vector<Ref<UIBarButtonItem>> buttons;  // the bar wants the outermost first
  for (auto item = items.rbegin(); item != items.rend(); ++item) {
    const auto button = makeBarButtonItem(*item, strong(this), graph_);
    if (!button) continue;
    buttons.push_back(button);
    if (std::next(item) != items.rend()) buttons.push_back(spacer());
  }
  const auto isOwn = [&](const auto& item) { return std::ranges::find(headerButtons_, item) != headerButtons_.end(); };
  auto shown = navigationItem()->rightBarButtonItems();  // whoever shows the page may have added one that closes it
  // Needs the previous set in headerButtons_, so that field may change only after this. Otherwise
  // the old buttons would stay in the bar beside the new ones.
  std::erase_if(shown, isOwn);
  shown.insert(shown.begin(), buttons.begin(), buttons.end());
  headerButtons_ = std::move(buttons);
  navigationItem()->setRightBarButtonItems(std::move(shown));
  joinBlurGroupOfBar();
  // The coordinator styles the navigation item as a whole, which now has other buttons, so it gets
  // an update at once and not only with the next change.
  if (std::holds_alternative<PageHeader::Uber>(presenter_->pageHeader()->value().value)) updateUberHeader();
}

// Gives the buttons the backdrop group of the bar that they sit in. A page outside a navigation
// controller has no such bar, and the name is then cleared.
void AnyModernPageViewController::joinBlurGroupOfBar() {
  const auto controller = navigationController();
  setStyledHeaderButtonsGroupName(*navigationItem(),
                                  controller ? controller->navigationBar()->backdropGroupName() : std::nullopt);
}

// An uber header of the presenter decides first. Only without one does the hint count, and a page
// that isn't on screen leaves the bar alone, because the pages of a navigation controller share
// it.
void AnyModernPageViewController::updateNavigationBarStyle() {
  if (!isOnScreen_) return;
  const auto header = presenter_->pageHeader()->value();
  if (const auto* uber = std::get_if<PageHeader::Uber>(&header.value)) {
    const auto isCompact = traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::compact;
    // Matters for the adaptive style alone: it becomes standard in compact width and horizontal
    // otherwise. A header that names one of the fixed styles keeps it in both widths.
    const auto adapted = isCompact ? UberStyle::standard : UberStyle::horizontal;
    return applyUberBarStyle(uber->style == UberStyle::adaptive ? adapted : uber->style);
  }
  if (pageHeaderHint_ == FlowDestinationPageHeader::uber) return applyUberBarStyle(UberStyle::standard);
  if (pageHeaderHint_ == FlowDestinationPageHeader::largeTitle)
    navigationItem()->setLargeTitleDisplayMode(UILargeTitleDisplayMode::always);
  applyStandardBarStyle();
}

// Takes back what an uber header does to the bar and the item. Opacity and tint belong to the
// shared bar, so they would otherwise carry over from an uber page to this one.
void AnyModernPageViewController::applyStandardBarStyle() {
  const auto controller = navigationController();
  if (!controller) return;
  const auto bar = controller->navigationBar();
  const auto item = navigationItem();
  item->setManualScrollEdgeAppearanceEnabled(false);
  bar->setTitleOpacity(1);
  // The title view itself stays on the item, so it has to let the standard title through again.
  if (const auto titleView = as<UberNavigationTitleView>(item->titleView())) titleView->setHidesStandardTitle(false);
  bar->setTintColor(Theme::appTintColor());
  if (uberScrollCoordinator_) uberScrollCoordinator_->setActive(false);
}

// Installs a fresh title view with each call. The coordinator is woken and updated last, so that
// it works on the item that already has this view.
void AnyModernPageViewController::applyUberBarStyle(UberStyle style) {
  if (!navigationController()) return;
  navigationItem()->setManualScrollEdgeAppearanceEnabled(true);
  const auto titleView = make<UberNavigationTitleView>(CGRect{});
  titleView->setCustomBackButtonVisible(style != UberStyle::horizontal, false);
  navigationItem()->setTitleView(titleView);
  if (uberScrollCoordinator_) uberScrollCoordinator_->setActive(true);
  updateUberHeader();
}

// Does nothing until follow() has made a coordinator, and nothing off screen, so callers needn't
// check either.
void AnyModernPageViewController::updateUberHeader() {
  if (isOnScreen_ && uberScrollCoordinator_) uberScrollCoordinator_->update(*collectionView(), navigationItem());
}

// Ties the bar to an uber cell through a new scroll coordinator. The cell that is already followed
// returns early, which keeps its coordinator and the state in it.
void AnyModernPageViewController::follow(const Ref<UberCell>& cell) {
  if (!cell || (uberScrollCoordinator_ && uberScrollCoordinator_->cell() == cell)) return;
  // A negative inset makes the rect larger: the top edge moves up by 10000 points, so the cell
  // still counts as visible after it has scrolled away.
  collectionView()->setVisibleRectEdgeInsets({.top = -heightAboveThatStaysLoaded});
  // An earlier coordinator must leave the delegate first, or two of them would react to the same
  // scrolling.
  collectionDelegate_->removeAll<ModernUberScrollCoordinator>();
  const auto controller = navigationController();
  // Outside a navigation controller the bar that willMove() remembered takes its place, if it
  // still exists.
  const auto bar = controller ? as<FadableNavigationBar>(controller->navigationBar()) : navigationBar_.lock();
  if (!bar) return;
  // The page keeps the coordinator, so the callback refers to the page weakly. A strong reference
  // would close a cycle.
  uberScrollCoordinator_ = make<ModernUberScrollCoordinator>(
      cell, bar, collectionView(), weakly(this, [](AnyModernPageViewController& self, UIStatusBarStyle style) {
        self.statusBarStyle_ = style;
        self.setNeedsStatusBarAppearanceUpdate();
      }));
  collectionDelegate_->add(uberScrollCoordinator_);
  if (const auto refreshControl = collectionView()->refreshControl())
    refreshControl->setOverrideUserInterfaceStyle(cell->interfaceStyle());
  navigationItem()->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
}

// UIKit calls this before the parent changes, so a page that is about to leave can still reach its
// bar here and remember it for follow().
void AnyModernPageViewController::willMove(Ref<UIViewController> parent) {
  UICollectionViewController::willMove(parent);
  const auto controller = navigationController();
  navigationBar_ = controller ? as<FadableNavigationBar>(controller->navigationBar()) : nullptr;
}

// A presenter that handles navigation decides for itself. Otherwise the page scrolls only if it
// isn't at the top yet.
bool AnyModernPageViewController::shouldScrollToTop(bool isAtTop) {
  const auto handler = as<NavigationHandlingController>(presenter_);
  return handler ? handler->shouldScrollToTop(isAtTop) : !isAtTop;
}

void AnyModernPageViewController::handleNavigationPop(bool willScrollToTop) {
  if (const auto handler = as<NavigationHandlingController>(presenter_))
    return handler->handleNavigationPop(willScrollToTop);
  // The first item is looked up because an empty page has nothing to scroll to, and a scroll to
  // the top that is already coming makes this one needless.
  if (willScrollToTop || !collectionController_ || !collectionController_->converter().item(IndexPath(0, 0))) return;
  collectionView()->scrollToItem(IndexPath(0, 0), UICollectionView::ScrollPosition::none, true);
}

}
