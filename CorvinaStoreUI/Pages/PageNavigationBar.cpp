/*
 * Keeps the navigation bar in step with the page's header: its title, its buttons and either the
 * standard or the uber style. A new header sets the title and then the style, while the header's
 * cell, once there is one, brings a scroll coordinator that works on the bar from then on. Styling
 * waits until the page is on screen and is caught up when it appears; on disappearing, the page
 * gives the shared bar back. The bar is remembered before a move, so it can be reached without a
 * navigation controller.
 */
#include "CorvinaStoreUI/Pages/PageNavigationBar.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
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
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/UIRefreshControl.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat heightAboveThatStaysLoaded = 10000;  // the bar fades with the header, also when it is out of sight

// The frame is empty, so the size comes from the constraints alone. With the autoresizing mask
// translated, the frame's height of 0 would conflict with the 1 asked for here.
Ref<UIBarButtonItem> spacer() {
  const auto view = make<UIView>(CGRect{});
  view->setTranslatesAutoresizingMaskIntoConstraints(false);
  NSLayoutConstraint::activate(
      {view->widthAnchor().constraintEqualToConstant(0), view->heightAnchor().constraintEqualToConstant(1)});
  return make<UIBarButtonItem>(view);
}

// The remembered bar counts only while the page has no navigation controller. The result is null
// if that bar is gone, or if the controller's bar isn't a fadable one.
Ref<FadableNavigationBar> barAbove(const UIViewController& page, const Weak<FadableNavigationBar>& before) {
  const auto controller = page.navigationController();
  return controller ? as<FadableNavigationBar>(controller->navigationBar()) : before.lock();
}

}

void PageNavigationBar::apply(const PageHeader& header) {
  std::optional<std::string> shownTitle;
  auto mode = UILargeTitleDisplayMode::never;
  // Until it has loaded, a tab's page is called as the tab.
  const auto name = [this](const auto& title) { return title ? title : page_.tabBarItem()->title(); };
  const auto applyLargeTitle = [&](const auto& title) {
    shownTitle = name(title.title);
    if (title.accessory) page_.navigationItem()->setLargeTitleAccessoryView(title.accessory, false, 0);
    mode = UILargeTitleDisplayMode::always;
  };
  match(
      header.value, [&](const PageHeader::PlainTitle& plain) { shownTitle = name(plain.title); },
      [&](const PageHeader::Uber& uber) { shownTitle = uber.title; },
      [&](const PageHeader::LargeTitle& large) { applyLargeTitle(large); },
      [&](const PageHeader::LargeTitleMedium& large) { applyLargeTitle(large); }, [](const auto&) {});
  page_.setTitle(shownTitle);
  page_.navigationItem()->setLargeTitleDisplayMode(mode);
  // Has to come after the display mode is set, since a hint for a large title may turn it back to
  // always.
  updateStyle();
}

void PageNavigationBar::setButtons(std::vector<HeaderButtonItem> items) {
  if (std::ranges::equal(items_, items, &HeaderButtonItem::isLike)) return;  // somebody may be pressing one
  items_ = std::move(items);
  showButtons();
}

void PageNavigationBar::showButtons() {
  auto items = items_;
  // A button that the header's cell shows itself is left out of the bar. Once the cell is gone,
  // the bar gets them all.
  if (const auto header = header_.lock()) std::erase_if(items, [&](auto& item) { return header->hasButton(item); });
  std::vector<Ref<UIBarButtonItem>> buttons;  // the bar wants the outermost first
  // Items A, B, C become C, spacer, B, spacer, A if each of them yields a button.
  for (auto item = items.rbegin(); item != items.rend(); ++item) {
    const auto button = makeBarButtonItem(*item, strong(&page_), page_.graph());
    if (!button) continue;
    buttons.push_back(button);
    if (std::next(item) != items.rend()) buttons.push_back(spacer());
  }
  const auto isOwn = [&](const auto& item) { return std::ranges::find(buttons_, item) != buttons_.end(); };
  // Whoever shows the page may have added one that closes it.
  auto shown = page_.navigationItem()->rightBarButtonItems();
  // buttons_ still holds what the previous run added, so just those are removed. Were it replaced
  // earlier, the old buttons would stay in the bar beside the new ones.
  std::erase_if(shown, isOwn);
  shown.insert(shown.begin(), buttons.begin(), buttons.end());
  buttons_ = std::move(buttons);
  page_.navigationItem()->setRightBarButtonItems(std::move(shown));
  joinBlurGroup();
  if (std::holds_alternative<PageHeader::Uber>(page_.anyPresenter()->pageHeader()->value().value)) updateUberHeader();
}

void PageNavigationBar::joinBlurGroup() {
  const auto controller = page_.navigationController();
  setStyledHeaderButtonsGroupName(*page_.navigationItem(),
                                  controller ? controller->navigationBar()->backdropGroupName() : std::nullopt);
}

// An uber header decides first; with any other header, the hint given for the page does.
void PageNavigationBar::updateStyle() {
  if (!page_.isOnScreen()) return;
  const auto header = page_.anyPresenter()->pageHeader()->value();
  if (const auto* uber = std::get_if<PageHeader::Uber>(&header.value)) {
    // Matters only for an adaptive style: standard with compact traits, horizontal otherwise. Any
    // other style is taken as it is.
    const auto adapted = isCompact(page_.traitCollection()) ? UberStyle::standard : UberStyle::horizontal;
    return applyUberStyle(uber->style == UberStyle::adaptive ? adapted : uber->style);
  }
  if (page_.pageHeaderHint() == FlowDestinationPageHeader::uber) return applyUberStyle(UberStyle::standard);
  if (page_.pageHeaderHint() == FlowDestinationPageHeader::largeTitle)
    page_.navigationItem()->setLargeTitleDisplayMode(UILargeTitleDisplayMode::always);
  applyStandardStyle();
}

// Takes back what the uber style changed. The title view and the coordinator are kept, the latter
// merely inactive, so that applyUberStyle can switch it on again.
void PageNavigationBar::applyStandardStyle() {
  const auto controller = page_.navigationController();
  if (!controller) return;
  const auto bar = controller->navigationBar();
  const auto item = page_.navigationItem();
  item->setManualScrollEdgeAppearanceEnabled(false);
  bar->setTitleOpacity(1);
  if (const auto titleView = as<UberNavigationTitleView>(item->titleView())) titleView->setHidesStandardTitle(false);
  bar->setTintColor(Theme::appTintColor());
  if (uberScrollCoordinator_) uberScrollCoordinator_->setActive(false);
}

void PageNavigationBar::applyUberStyle(UberStyle style) {
  if (!page_.navigationController()) return;
  const auto item = page_.navigationItem();
  item->setManualScrollEdgeAppearanceEnabled(true);
  // Each call makes a new title view, so the button's state is carried over from the old one.
  // Without a coordinator or an old view, the button starts visible for every style but
  // horizontal.
  const auto before = uberScrollCoordinator_ ? as<UberNavigationTitleView>(item->titleView()) : nullptr;
  const auto titleView = make<UberNavigationTitleView>(CGRect{});
  // Where the page is scrolled to decides about the button. It only moves if that changes.
  titleView->setCustomBackButtonVisible(before ? before->isCustomBackButtonVisible() : style != UberStyle::horizontal,
                                        false);
  item->setTitleView(titleView);
  if (uberScrollCoordinator_) uberScrollCoordinator_->setActive(true);
  updateUberHeader();
}

void PageNavigationBar::updateUberHeader() {
  if (page_.isOnScreen() && uberScrollCoordinator_)
    uberScrollCoordinator_->update(*page_.collectionView(), page_.navigationItem());
}

// Without a cell nothing changes, and the coordinator of the last one stays. If no bar can be
// found, none is made, and a later call with the same cell tries again.
void PageNavigationBar::follow(const Ref<UberCell>& cell, CollectionDelegate& delegate) {
  if (cell && cell != header_.lock()) {
    // Set before showButtons, which asks this cell which buttons it already has.
    header_ = cell;
    showButtons();
  }
  if (!cell || (uberScrollCoordinator_ && uberScrollCoordinator_->cell() == cell)) return;
  // A negative inset enlarges the visible rect, here by 10000 points upwards, so the cell isn't
  // dropped when it scrolls out at the top.
  page_.collectionView()->setVisibleRectEdgeInsets({.top = -heightAboveThatStaysLoaded});
  delegate.removeAll<ModernUberScrollCoordinator>();
  const auto bar = barAbove(page_, bar_);
  if (!bar) return;
  const bool ownsBar = page_.isOnScreen();  // or the page above does
  // Off screen it gets no collection view and starts inactive, so it leaves the bar to the page
  // that is showing. updateStyle activates it later, when this page is on screen with an uber
  // style.
  uberScrollCoordinator_ = make<ModernUberScrollCoordinator>(
      cell, bar, ownsBar ? page_.collectionView() : nullptr,
      weakly(&page_, [this](AnyModernPageViewController& page, UIStatusBarStyle style) {
        statusBarStyle_ = style;
        page.setNeedsStatusBarAppearanceUpdate();
      }));
  uberScrollCoordinator_->setActive(ownsBar);
  delegate.add(uberScrollCoordinator_);
  if (const auto refreshControl = page_.collectionView()->refreshControl())
    refreshControl->setOverrideUserInterfaceStyle(cell->interfaceStyle());
  // A hint may have asked for a large title before the cell came.
  page_.navigationItem()->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
}

// Must run while the page still has its navigation controller, as without one the remembered bar
// is cleared.
void PageNavigationBar::pageWillMove() {
  const auto controller = page_.navigationController();
  bar_ = controller ? as<FadableNavigationBar>(controller->navigationBar()) : nullptr;
}

// Makes up for the calls of updateStyle that did nothing off screen. The blur group is joined
// again because the page may have come under another bar.
void PageNavigationBar::pageWillAppear() {
  updateStyle();
  joinBlurGroup();
}
void PageNavigationBar::pageWillDisappear() {
  if (!uberScrollCoordinator_) return;
  // Switched off before the bar is reset, so that it doesn't go on styling a bar that the next
  // page uses.
  uberScrollCoordinator_->setActive(false);
  // What was white over the header wouldn't be seen above a page that doesn't style the bar itself.
  if (const auto bar = barAbove(page_, bar_)) {
    bar->setTitleOpacity(1);
    bar->setNavBarTintColor(Theme::appTintColor());
  }
}

}
