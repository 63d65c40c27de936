/*
 * Binds what a presenter publishes to a collection view page and tells the presenter about the
 * page's comings and goings. init builds an artwork loader and a metrics controller for this page,
 * puts both in a derived graph and subscribes to the presenter while there is no view yet;
 * viewDidLoad then makes the collection controller and shows the content published so far. The
 * appearance callbacks keep isOnScreen_ and isCovered_ current, and these decide whether a new
 * page model sends events, whether the presenter hears that the page opens and whether the Mac's
 * filter button stands. A dismissal request goes to the runner remembered when the page left the
 * screen, else to the nearest one.
 */
#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowNavButton.h"
#include "CorvinaStoreUI/Navigation/TabItems.h"
#include "CorvinaStoreUI/Pages/PageLaunch.h"
#include "CorvinaStoreUI/Pages/PageRefresh.h"
#include "CorvinaStoreUI/Shelves/ShelvesDelegate.h"
#include "CorvinaStoreUI/Shelves/ShelvesViewProvider.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

void AnyModernPageViewController::init(Ref<ModernPagePresenter> presenter, Ref<BaseObjectGraph> graph) {
  presenter_ = std::move(presenter);
  highlightsProvider_ = graph->inject<HighlightsProviderProtocol>();
  pageRenderController_ = graph->optional<PageRenderController>();
  // Built from the injected loader but separate from it, so the setOccluded calls in
  // viewWillAppear and viewWillDisappear are made on this page's loader and not on the one from
  // the graph.
  artworkLoader_ = make<ArtworkLoader>(graph->inject<ArtworkLoader>())->withPageRenderController(pageRenderController_);
  metricsController_ = make<MetricsController>(graph);
  metricsController_->impressionsCalculator()->setVisible(true);
  // The gate is handed to the very controller it points to, so it gets a weak reference; a strong
  // one would let the two keep each other alive.
  metricsController_->setPageEnterGate(make<ModernMetricsPageEnterGate>(Weak<ModernMetricsSender>(metricsController_)));
  // The provider and the delegate below are built from this derived graph and so find the page's
  // own loader and metrics. Creating them before this step would give them what the outer graph
  // holds.
  graph_ = graph->adding(Dependency::satisfying<ArtworkLoader>(artworkLoader_))
               ->adding(Dependency::satisfying<MetricsController>(metricsController_));
  viewProvider_ = createViewProvider(presenter_, graph_);
  collectionDelegate_ = createCollectionDelegate(presenter_, metricsController_, graph_);
  refresh_ = make<PageRefresh>(as<RefreshablePresenter>(presenter_));
  launch_ = make<PageLaunch>(presenter_,
                             weakly(this, [](AnyModernPageViewController& self) { self.viewLog_.pageDidLoad(self); }));
  UICollectionViewController::init(make<UICollectionViewLayout>());
  // Must stay last: a subject that already has a value calls its handler during the subscription,
  // and the handlers use the members set above.
  subscribe();
}

// Most of these answer at once, long before there is a view.
void AnyModernPageViewController::subscribe() {
  observe(presenter_->pageContent(), &AnyModernPageViewController::updateUI);
  observe(presenter_->pageRender(), [](AnyModernPageViewController& self, const PageRenderEvent& event) {
    if (self.pageRenderController_) self.pageRenderController_->handle(event);
  });
  // The presenter gets the metrics controller before its page model is observed, because a model
  // that is already there can arrive within the observe call.
  if (const auto metricsPresenter = as<ModernMetricsPagePresenter>(presenter_)) {
    metricsPresenter->setMetricsController(metricsController_);
    observe(metricsPresenter->pageModel(), &AnyModernPageViewController::pageModelDidChange);
  }
  // The notification tells that a split view has collapsed or expanded. The handler reads the
  // state from the split view controller itself, so it needs nothing from the notification.
  NotificationCenter::defaultCenter().addObserver(this, &AnyModernPageViewController::splitControllerChanged,
                                                  UIViewControllerShowDetailTargetDidChangeNotification);
  observe(presenter_->headerButtonItems(),
          [](AnyModernPageViewController& self, const auto& items) { self.navigationBar_.setButtons(items); });
  collectionDelegate_->addDefaultScrollCoordinators();
  observe(collectionDelegate_->uberCellPublisher(), [](AnyModernPageViewController& self, const Ref<UberCell>& cell) {
    self.navigationBar_.follow(cell, *self.collectionDelegate_);
  });
  observe(presenter_->pageHeader(), &AnyModernPageViewController::apply);
  // Skips the first value, so what the subject delivers on subscription does not scroll the page.
  // Later values do, and the bool says whether to animate: true scrolls smoothly, false jumps.
  presenter_->scrollToTop()
      ->dropFirst(1)
      .sink(weakly(this,
                   [](AnyModernPageViewController& self, bool animated) {
                     if (const auto scrollView = self.contentScrollView()) scrollView->scrollToTop(animated);
                   }))
      .store(subscriptions_);
}

// Events have to surround setPage: disappear belongs to the old page, appear to the new one. Off
// screen, just the page is set. On screen, a presenter without search gets setPage and appear; a
// search gets disappear, emptied shelves, setPage and appear; a search in transition gets no
// disappear here and has its impressions restarted before appear.
void AnyModernPageViewController::pageModelDidChange(const Ref<PageModel>& page) {
  const auto presenter = as<SearchingPresenter>(presenter_);
  // Set before the checks for visibility, so new results that arrive while the page is off screen
  // are remembered as well.
  hasNewResults_ = presenter && presenter->showsResults();
  const auto sendsEvents = [&] {  // a covered page may change, too, but nobody sees that
    // The cast cannot give null here, since subscribe observes the page model only for a presenter
    // of this type. Calling the method from elsewhere would need a check.
    return isOnScreen_ && as<ModernMetricsPagePresenter>(presenter_)->sendsPageEventOnPageModel();
  };
  // New results in the place of others are a new page to those who count, though nothing appears or disappears.
  const auto search = sendsEvents() ? presenter : nullptr;
  const auto isTransition = search && search->isTransitioningToNewPage();
  const auto removeContent = [&] {  // what stays in sight from one to the other is seen anew
    if (collectionController_) collectionController_->apply({}, false);
  };
  // The impressions of the former results go before the new page is set. Clearing the flag keeps
  // the next page model, which may come without another search, from dropping impressions again.
  if (search && search->userHitSearch()) {
    removeContent();
    metricsController_->impressionsTracker()->removeAllImpressions();
    search->setUserHitSearch(false);
  }
  // Page transitions stay switched off across setPage and come back on below, after the new page
  // is in place. The presenter's flag is cleared at once, so one transition is handled once.
  if (isTransition) {
    search->setTransitioningToNewPage(false);
    metricsController_->setSendsPageTransitions(false);
  } else if (search) {
    metricsController_->handle(PageEvent::disappear);
  }
  if (search) removeContent();
  metricsController_->setPage(page);
  // A page off screen stops here with its model set and no event sent; viewDidAppear sends appear
  // when it comes into view.
  if (!sendsEvents()) return;
  if (isTransition) {
    // The calculator has been visible since init, so it is switched off first to make switching it
    // on a real change. The scroll coordinator gets the calculator in between, before the new
    // report starts.
    metricsController_->impressionsCalculator()->setVisible(false);
    metricsController_->setSendsPageTransitions(true);
    collectionDelegate_->setScrollCoordinatorImpressionsCalculator(metricsController_->impressionsCalculator());
    metricsController_->impressionsCalculator()->setVisible(true);  // reports anew what is in sight
  }
  metricsController_->handle(PageEvent::appear);
}

InteractionContext::Page AnyModernPageViewController::interactionContextPage() const {
  return presenter_->interactionContextPage();
}
InteractionContext::Origin AnyModernPageViewController::interactionContextOrigin() const {
  return presenter_->interactionContextOrigin();
}

std::optional<NavigationTab> AnyModernPageViewController::navigationTabIdentifier() const {
  const auto ofPage = navigationTab(interactionContextPage());
  return ofPage ? ofPage : navigationTab_;
}
void AnyModernPageViewController::setNavigationTabIdentifier(std::optional<NavigationTab> tab) {
  navigationTab_ = std::move(tab);
}
void AnyModernPageViewController::setRepresentedFlowDestinations(std::vector<FlowDestination> destinations) {
  destinations_ = std::move(destinations);
}

void AnyModernPageViewController::viewDidLoad() {
  UICollectionViewController::viewDidLoad();
  if (pageRenderController_) pageRenderController_->viewDidLoad();
  setUpPageExtensions();
  collectionView()->setBackgroundColor(UIColor::systemBackground());
  horizontalSizeClass_ = traitCollection().horizontalSizeClass;
  if (const auto split = splitViewController()) {
    // Told directly, because setSplitCollapsed passes on changes only and isSplitCollapsed_ starts
    // as true. For a collapsed split view the next line would find true equal to true and the
    // presenter would hear nothing.
    presenter_->setSplitCollapsed(split->isCollapsed());
    setSplitCollapsed(split->isCollapsed());
  }
  presenter_->viewDidLoad();
  // Needs the collection view, so it cannot be made in init. Code that can run before this point
  // has to expect a null collectionController_.
  collectionController_ =
      make<CollectionController>(graph_, viewProvider_, collectionView(), collectionDelegate_,
                                 presenter_->reorderingExtension(), presenter_->multiSelectableExtension());
  collectionController_->setInlineHeader(inlineHeader_);
  // The subscription in init may have delivered this content when there was no collection
  // controller to show it, so the current value is applied once more.
  updateUI(presenter_->pageContent()->value());
  observeEditing();
  refresh_->pageDidLoad(collectionView());
  if (const auto runnerTaker = as<ActionRunnerProvidingPresenter>(presenter_)) {
    // The search starts at the next responder and not at the page, whose own actionRunner asks the
    // presenter first and could lead straight back here.
    runnerTaker->setActionRunnerProvider(
        weakly(this, [](AnyModernPageViewController& self) { return nearestActionRunner(self.next()); }));
  }
}

void AnyModernPageViewController::viewWillAppear(bool animated) {
  // Comes before the base call, because UICollectionViewController clears the selection in its
  // viewWillAppear.
  setClearsSelectionOnViewWillAppear(presenter_->clearsSelection());
  UICollectionViewController::viewWillAppear(animated);
  if (pageRenderController_) pageRenderController_->viewWillAppear();
  // updateFilters below reads this flag, so it has to be set first or the Mac's filter button
  // would not appear.
  isOnScreen_ = true;
  if (std::holds_alternative<Content::Loading>(presenter_->pageContent()->value().value))
    collectionController_->apply({}, false);
  navigationBar_.pageWillAppear();
  runActionsOfInformation();
  const auto menuBarPresenter = as<MenuBarPresenter>(presenter_);
  const auto menuBar = graph_->optional<MenuBarProvider>();
  if (menuBarPresenter && menuBar) menuBar->setCurrentPresenter(menuBarPresenter);
  updateFilters();
  // A page that was under another one in its stack is merely uncovered and does not open again.
  // Push a detail page and come back: isCovered_ is true, is reset here, and pageWillOpen is
  // skipped. Switch tabs and come back: it is false, and pageWillOpen is called.
  if (!std::exchange(isCovered_, false)) presenter_->pageWillOpen();
  presenter_->viewWillAppear();
  artworkLoader_->setOccluded(false);
  const auto tab = navigationTabIdentifier();
  launch_->pageWillAppear(tab ? tab->stringValue() : typeName(*presenter_));
}

void AnyModernPageViewController::viewDidAppear(bool animated) {
  UICollectionViewController::viewDidAppear(animated);
  if (pageRenderController_) pageRenderController_->viewDidAppear();
  presenter_->viewDidAppear();
  metricsController_->handle(PageEvent::appear);
  viewLog_.pageWasSeen(*this, "viewDidAppear");
  // Back on screen, the responder chain can be searched again, so the runner kept for the time
  // away is dropped.
  dismissalActionRunner_ = nullptr;
  showTips();
  followLayout(*collectionView());  // asks again for a next page that failed to load
  auto& notifications = NotificationCenter::defaultCenter();
  // Observed from here until viewWillDisappear, so a page that is out of sight sends no active or
  // background events.
  notifications.addObserver(this, &AnyModernPageViewController::appEntered, ZTApplicationDidBecomeActiveNotification);
  notifications.addObserver(this, &AnyModernPageViewController::appExited, ZTApplicationDidEnterBackgroundNotification);
}

// Looks at the follow buttons whose state is still "follow" and asks their provider for a tip; a
// button without a state or a tip is passed over.
void AnyModernPageViewController::showTips() {
  constexpr CGFloat gap = 8;
  for (const auto& item : navigationItem()->rightBarButtonItems()) {
    const auto button = as<FollowNavButton>(item->customView());
    const auto state = button ? button->followState() : std::nullopt;
    if (!state || state->kind != FollowButtonState::Kind::follow) continue;
    const auto provider = button->headerButtonTipProvider();
    const auto tip = provider->tip(button->metricsController());
    if (!tip) continue;
    if (const auto popover = tip->popoverPresentationController()) {
      popover->setSourceView(button);
      // An empty rectangle centred under the button: with bounds of 40 by 30 from the origin, it
      // lies at x 20 and y 30 + 8 = 38.
      popover->setSourceRect(CGRect(button->bounds().midX(), button->bounds().maxY() + gap, 0, 0));
    }
    // The provider hears of the tip in the completion, once it is really on screen; the capture
    // keeps it alive until then.
    present(tip, true, [provider] { provider->didPresentTip(); });
  }
}

void AnyModernPageViewController::appEntered() {
  metricsController_->handle(PageEvent::active);
  viewLog_.pageWasSeen(*this, "appBecameActive");
  presenter_->appDidBecomeActive();
  followLayout(*collectionView());
}
void AnyModernPageViewController::appExited() { metricsController_->handle(PageEvent::background); }

void AnyModernPageViewController::viewWillDisappear(bool animated) {
  UICollectionViewController::viewWillDisappear(animated);
  if (pageRenderController_) pageRenderController_->viewWillDisappear();
  artworkLoader_->setOccluded(true);
  // Cleared before updateFilters, which takes the filter button out of the Mac's shared bar
  // because of it.
  isOnScreen_ = false;
  const auto stack = navigationController();
  // True when another controller is now on top of the same stack. After a tab switch, or without a
  // navigation controller, it is false, and the next appearance counts as opening.
  isCovered_ = stack && stack->topViewController().get() != this;
  updateFilters();
  presenter_->viewWillDisappear();
  navigationBar_.pageWillDisappear();
  metricsController_->handle(PageEvent::disappear);
  highlightsProvider_->clearSharedItems();
  dismissalActionRunner_ = nearestActionRunner(*this);  // the responders above are still there
  refresh_->pageWillDisappear();
  auto& notifications = NotificationCenter::defaultCenter();
  notifications.removeObserver(this, ZTApplicationDidBecomeActiveNotification);
  notifications.removeObserver(this, ZTApplicationDidEnterBackgroundNotification);
  const auto presented = presentedViewController();
  // Closes popovers such as the tips. A page also gets this call when something it presents in
  // full screen covers it, and dismissing that would undo the presentation under way.
  if (presented && presented->modalPresentationStyle() == UIModalPresentationStyle::popover) dismiss(true);
}

void AnyModernPageViewController::viewDidDisappear(bool animated) {
  UICollectionViewController::viewDidDisappear(animated);
  if (pageRenderController_) pageRenderController_->viewDidDisappear();
  const auto menuBarPresenter = as<MenuBarPresenter>(presenter_);
  const auto menuBar = graph_->optional<MenuBarProvider>();
  // The next page's viewWillAppear can run before this, so the menu bar may already have another
  // presenter. Clearing it without the comparison would take away that page's menus.
  if (menuBarPresenter && menuBar && menuBar->currentPresenter() == menuBarPresenter) menuBar->setCurrentPresenter({});
  presenter_->viewDidDisappear();
}

void AnyModernPageViewController::willMove(Ref<UIViewController> parent) {
  UICollectionViewController::willMove(parent);
  navigationBar_.pageWillMove();
}

void AnyModernPageViewController::didMove(Ref<UIViewController> parent) {
  UICollectionViewController::didMove(parent);
  // A page placed in another parent while off screen takes the runner from its new surroundings.
  // When the parent is null the old one is kept, since a removed page has no chain to search.
  if (parent && dismissalActionRunner_) dismissalActionRunner_ = nearestActionRunner(*this);
  splitControllerChanged();
  // Subscribes on the first move and not on later ones. In init a standing request would be
  // answered at once, before the page had responders above it to find a runner.
  if (!std::exchange(observesDismissal_, true))
    observe(presenter_->dismissalRequest(), &AnyModernPageViewController::dismissIfAsked);
}

// The remembered runner serves a page that has left the screen; a page in sight normally has none
// and searches its responders. If neither gives a runner, nothing is performed.
void AnyModernPageViewController::dismissIfAsked(bool isAsked) {
  if (!isAsked) return;
  const auto runner = dismissalActionRunner_ ? dismissalActionRunner_ : nearestActionRunner(*this);
  if (runner)
    runner->perform(make<DismissAction>(), strong(this), ActionRunner::Origin::interaction, view(), false,
                    metricsController_->impressionsTracker());
}

void AnyModernPageViewController::splitControllerChanged() {
  if (const auto split = splitViewController()) setSplitCollapsed(split->isCollapsed());
}
void AnyModernPageViewController::setSplitCollapsed(bool isCollapsed) {
  // Stores the new state and compares it with the old in one step, so repeated notifications with
  // the same state do not reach the presenter.
  if (std::exchange(isSplitCollapsed_, isCollapsed) != isCollapsed) presenter_->setSplitCollapsed(isCollapsed);
}

void AnyModernPageViewController::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewController::traitCollectionDidChange(previous);
  const auto traits = traitCollection();
  if (!previous || previous->userInterfaceStyle != traits.userInterfaceStyle ||
      previous->horizontalSizeClass != traits.horizontalSizeClass)
    navigationBar_.updateStyle();
  const auto expandable = as<ExpandablePagePresenter>(presenter_);
  if (!expandable) return;
  const auto old = std::exchange(horizontalSizeClass_, traits.horizontalSizeClass);
  // Going from compact to regular is reported. Going from unspecified to compact is not, because
  // that is the first class known and no change of layout.
  if (old != traits.horizontalSizeClass && old != UIUserInterfaceSizeClass::unspecified)
    expandable->sizeClassDidChange();
}

void AnyModernPageViewController::didReceiveMemoryWarning() {
  UICollectionViewController::didReceiveMemoryWarning();
  if (pageRenderController_) pageRenderController_->viewDidReceiveMemoryWarning();
  presenter_->viewDidReceiveMemoryWarning();
}

}
