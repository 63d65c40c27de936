/*
 * Loads links through LoadingPageViewController with test services and checks the one action that
 * comes out. The helper load puts the page into a recording container, sees the overlay come up,
 * lets the run loop deliver the result and returns what the container's runner received. The last
 * test has no loading page: it checks that a StoreCollectionViewController clears its selection
 * when the app becomes active.
 */
#include "CorvinaStoreUI/Pages/LoadingPageViewController.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelUI/KULoadingViewController.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Pages/ErrorViewController.h"
#include "CorvinaStoreUI/Pages/StoreCollectionViewController.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewTableLayout.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct LoadingPageViewControllerTest : testing::Test {
  LoadingPageViewControllerTest() { resetSystem(); }
  ~LoadingPageViewControllerTest() override { window->setHidden(true); }

  // And what the page asks for in the end.
  Ref<Action> load(const std::string& path, const std::function<void(const URL& url)>& meanwhile = {}) {
    const auto provider = testObjectGraph()->inject<StoreDataProviderProtocol>();
    const auto url = URL::parse("https://catalogue.example/" + path).value();
    const auto page = make<LoadingPageViewController>(make<LoadingPagePresenter>(provider, url, false));
    const auto container = make<RecordingPageController>();
    container->addChild(page);
    window->setRootViewController(container);
    window->makeKeyAndVisible();
    // Asking for the page's view loads it, and viewDidLoad starts the presenter, so loading begins
    // here and not when the child was added.
    container->view()->addSubview(page->view());
    EXPECT_EQ(page->children().size(), 1);
    EXPECT_TRUE(as<KULoadingViewController>(page->overlayViewController()));
    // Runs while the overlay is still up, before the run loop gets a chance to deliver the result.
    if (meanwhile) meanwhile(url);
    RunLoop::main().run(1);
    EXPECT_TRUE(page->children().empty());
    EXPECT_EQ(container->runner->actions.size(), 1);
    // Null instead of an access past the end, so that the caller's ASSERT_TRUE reports a load that
    // asked for nothing.
    return container->runner->actions.empty() ? nullptr : container->runner->actions[0];
  }
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(LoadingPageViewControllerTest, opensThePageInItsPlaceOrAnError) {
  // The second load puts a new container into the same window. Each container has its own runner,
  // so the count of one action starts afresh.
  const auto page = as<FlowAction>(load("room/slow-evenings")), error = as<FlowAction>(load("nowhere"));
  ASSERT_TRUE(page && error);
  EXPECT_EQ(page->page(), FlowPage::room);
  EXPECT_TRUE(as<ErrorViewController>(error->pageDataAs<UIViewController>()));
  for (const auto& action : {page, error})
    EXPECT_EQ(action->presentationContext(), FlowPresentationContext::replaceTopView);
}

TEST_F(LoadingPageViewControllerTest, showsNothingThatCameForTheLastListener) {
  ACAccountStore::setActiveAccount("ida");
  const auto opened = as<FlowAction>(load("room/slow-evenings", [](const URL& url) {
    const auto store = as<FileStoreDataProvider>(ClientConfiguration::current()->storeDataProvider());
    // The failure is set before the session ends, so that a request made because of that end
    // already meets it. The room asked for under the former account must not be opened.
    store->setFailure(url, make<SignedOutError>());
    ACAccountStore::sessionDidEnd();
  }));
  ASSERT_TRUE(opened);
  EXPECT_TRUE(as<ErrorViewController>(opened->pageDataAs<UIViewController>()));
}

TEST_F(LoadingPageViewControllerTest, aPlainStorePageForgetsItsSelectionWheneverTheAppComesBack) {
  struct Rows : Object, UICollectionViewDataSource {
    NSInteger numberOfSections(UICollectionView&) override { return 1; }
    NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return 2; }
    Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& indexPath) override {
      // The view can dequeue an identifier only once it has been registered, so this comes first.
      view.registerCell<UICollectionViewCell>("row");
      return view.dequeueReusableCell("row", indexPath);
    }
  };
  struct Page : StoreCollectionViewController {
    void init() {
      StoreCollectionViewController::init(make<UICollectionViewTableLayout>());
      setCollectionViewDataSource(make<Rows>());
    }
  };
  const auto page = make<Page>();
  // Set before the window has loaded the page's view; the overlay must fill the page all the same.
  page->setOverlayViewController(make<KULoadingViewController>());
  window->setRootViewController(page);
  window->makeKeyAndVisible();
  EXPECT_EQ(page->overlayViewController()->view()->frame(), page->view()->bounds());
  for (int times = 0; times < 2; times++) {
    RunLoop::main().run(0);
    page->collectionView()->selectItem(IndexPath(0, 0), false, UICollectionView::ScrollPosition::none);
    NotificationCenter::defaultCenter().post(UIApplicationDidBecomeActiveNotification);
    EXPECT_TRUE(page->collectionView()->indexPathsForSelectedItems().empty());
    // Taking the page off the window and putting it back makes the second round check that it
    // still listens after having been away.
    const auto cover = make<UIViewController>();
    window->setRootViewController(cover);
    window->setRootViewController(page);
  }
}

}
}
