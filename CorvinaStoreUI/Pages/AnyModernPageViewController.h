// A page of the store or the library: shelves under a navigation bar, as its presenter publishes them.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Pages/CollectionController.h"
#include "CorvinaStoreUI/Pages/PageNavigationBar.h"
#include "CorvinaStoreUI/Pages/PageViewLog.h"
#include "CorvinaStoreUI/Pages/PerformanceTestable.h"
#include "CorvinaStoreUI/Pages/SelfDismissingView.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UICollectionViewController.h"

namespace CorvinaKit {

class DispatchWorkItem;

namespace MercatorKit {
class ArtworkLoader;
class HighlightsProviderProtocol;
class InformationViewCoordinator;
class MetricsController;
}

namespace CorvinaStoreUI {

class CollectionDelegate;
class CollectionViewProvider;
class FilterablePresenterHelper;
class PageLaunch;
class PageRefresh;

// Call init once before anything else: the methods use presenter_, metricsController_ and refresh_
// without checking them. UIKit's callbacks drive the rest, and the collection controller exists
// from viewDidLoad on.
class AnyModernPageViewController : public UICollectionViewController,
                                    public AccountFollowing,
                                    public ActionRunnerProvider,
                                    public FlowDestinationIdentifiableViewController,
                                    public InteractionContextPageProviding,
                                    public NavigationHandlingController,
                                    public NavigationTabIdentifiable,
                                    public PageHeaderConfiguring,
                                    public PerformanceTestable,
                                    public SelfDismissingView {
 public:
  // Neither argument may be null, as both are used at once. Handlers of the subscriptions can run
  // before this returns.
  void init(Ref<ModernPagePresenter> presenter, Ref<BaseObjectGraph> graph);
  const Ref<ModernPagePresenter>& anyPresenter() const { return presenter_; }
  const Ref<MetricsController>& metricsController() const { return metricsController_; }
  const Ref<BaseObjectGraph>& graph() const { return graph_; }  // with the page's own metrics and artwork loader
  const Ref<CollectionController>& collectionController() const { return collectionController_; }  // from load on
  const Ref<UIViewController>& overlayViewController() const { return overlayViewController_; }

  // What others know it by.
  InteractionContext::Page interactionContextPage() const override;
  InteractionContext::Origin interactionContextOrigin() const override;
  std::optional<NavigationTab> navigationTabIdentifier() const override;  // the presenter's, else the one that was set
  void setNavigationTabIdentifier(std::optional<NavigationTab> tab) override;
  FlowDestinationPageHeader pageHeaderHint() const override { return pageHeaderHint_; }
  void setPageHeaderHint(FlowDestinationPageHeader header) override { pageHeaderHint_ = header; }
  const std::vector<FlowDestination>& representedFlowDestinations() const override { return destinations_; }
  void setRepresentedFlowDestinations(std::vector<FlowDestination> destinations) override;
  bool followsAccount() const override { return presenter_->followsAccount(); }
  Ref<ActionRunner> dismissalActionRunner() const override { return dismissalActionRunner_; }
  void setDismissalActionRunner(Ref<ActionRunner> runner) override { dismissalActionRunner_ = std::move(runner); }
  bool isOnScreen() const { return isOnScreen_; }

  // Actions that start in the page.
  Ref<ActionRunner> actionRunner() override;
  std::optional<ChildAndParentLocation> createLocationFields(const Ref<NativeClickMetricsItem>& item,
                                                             const Ref<UIView>& view, const Any& sender) const;
  bool shouldScrollToTop(bool isAtTop) override;  // this and the next ask the presenter, if it wants to decide
  void handleNavigationPop(bool willScrollToTop) override;
  void perform(const PerformanceTestCase& testCase, const Ref<PerformanceTestRunner>& runner) override;  // soon

  void viewDidLoad() override;
  void viewWillAppear(bool animated) override;
  void viewDidAppear(bool animated) override;
  void viewWillDisappear(bool animated) override;
  void viewDidDisappear(bool animated) override;
  void willMove(Ref<UIViewController> parent) override;
  void didMove(Ref<UIViewController> parent) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void didReceiveMemoryWarning() override;
  void setEditing(bool editing, bool animated) override;
  UIStatusBarStyle preferredStatusBarStyle() const override { return navigationBar_.statusBarStyle(); }
  bool canPerformAction(const Selector& action, Object* sender) override;
  std::vector<UIKeyCommand> keyCommands() override;  // Control with R refreshes
  void performAction(const Selector& action, Object* sender) override;
  void validate(UICommand& command) override;

 private:
  using Content = PageContent<ModernShelf>;

  // Holds the page weakly, so a subject that outlives the page does not keep it alive. The handler
  // may run during the call if the subject has a value, so what it uses must be ready. Equal
  // values in a row are passed on too; observeEditing subscribes by itself because it has to
  // filter them.
  template <class T, class Handler> void observe(const Combine::Subject<T>& subject, Handler handler) {
    subject->sink(weakly(this, std::move(handler))).store(subscriptions_);
  }
  void subscribe();
  void pageModelDidChange(const Ref<PageModel>& page);

  // Coming and going.
  void showTips();  // beside the buttons that follow a show
  // Called for the application's state while the page is on screen; viewDidAppear adds the
  // observers and viewWillDisappear removes them.
  void appEntered(), appExited();
  void splitControllerChanged();
  void setSplitCollapsed(bool isCollapsed);
  void dismissIfAsked(bool isAsked);

  // What is shown: the shelves, or something that covers them.
  void updateUI(const Content& content);
  void sayWhatWasFound(const Content& content) const;
  void cover(Ref<UIViewController> overlay);
  // With the runner that is nearest now, since the page may have moved to another stack.
  void runActionsOfInformation();
  void setOverlayViewController(Ref<UIViewController> controller);

  void apply(const PageHeader& header);
  void setInlineHeader(CollectionController::InlineHeader header);

  // Editing, filtering.
  void observeEditing();
  void setUpPageExtensions();
  void updateFilters();

  Ref<ModernPagePresenter> presenter_;
  Ref<BaseObjectGraph> graph_;
  // This and the artwork loader are also registered in graph_. Replacing just the field would
  // leave the shelves with the old object and the page with the new one.
  Ref<MetricsController> metricsController_;
  Ref<ArtworkLoader> artworkLoader_;
  Ref<PageRenderController> pageRenderController_;  // may be null
  Ref<HighlightsProviderProtocol> highlightsProvider_;
  Ref<CollectionViewProvider> viewProvider_;
  Ref<CollectionDelegate> collectionDelegate_;
  Ref<CollectionController> collectionController_;
  // Destroying an entry cancels its subscription, so clearing this list would cut the page off
  // from its presenter.
  std::vector<Combine::AnyCancellable> subscriptions_;

  // A fallback: a tab that follows from the presenter's page goes before it.
  std::optional<NavigationTab> navigationTab_;
  std::vector<FlowDestination> destinations_;
  FlowDestinationPageHeader pageHeaderHint_ = FlowDestinationPageHeader::standard;

  // isOnScreen_ holds from viewWillAppear to viewWillDisappear, thus a little longer than the page
  // is fully visible at the start. isCovered_ is set on leaving and used up by the next
  // appearance. isSplitCollapsed_ starts as true, so a first report of a collapsed split view
  // counts as no change. observesDismissal_ turns true on the first didMove and stays so.
  bool isOnScreen_ = false, isCovered_ = false, isSplitCollapsed_ = true, observesDismissal_ = false;
  // The class last seen, kept to notice a change. It is unspecified until viewDidLoad, and a
  // change from unspecified is not reported. After loading it is updated for expandable presenters
  // alone.
  UIUserInterfaceSizeClass horizontalSizeClass_ = UIUserInterfaceSizeClass::unspecified;
  // Taken on viewWillDisappear, while the responders above can still be reached, and dropped in
  // viewDidAppear. It lets a page that is no longer in the hierarchy still be dismissed; others
  // may set it as well.
  Ref<ActionRunner> dismissalActionRunner_;
  PageViewLog viewLog_;
  Ref<PageLaunch> launch_;
  Ref<PageRefresh> refresh_;

  bool hasNewResults_ = false;  // of a search; the content follows
  bool showedContent_ = false;  // or nothing new yet: what comes next may animate
  Ref<UIViewController> overlayViewController_;
  Weak<InformationViewCoordinator> information_;  // that was shown last
  Ref<DispatchWorkItem> delayedLoading_;

  // Gets the page while that is still under construction. The members declared after this one do
  // not exist yet, so the constructor may keep the reference but must not touch them.
  PageNavigationBar navigationBar_{*this};
  // Kept here because page headers are observed from init on, when there is no collection
  // controller to take them; viewDidLoad hands it over.
  CollectionController::InlineHeader inlineHeader_;

  std::vector<Ref<Object>> extensionHelpers_;  // kept alive
  // On the Mac its presence means that the page's button stands in the shared bar, and null means
  // that it does not. Elsewhere it is made once, then shown and hidden.
  Ref<FilterablePresenterHelper> filterHelper_;
};

}

}
