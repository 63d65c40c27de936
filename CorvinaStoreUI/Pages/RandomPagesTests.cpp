// A stack of pages under a restless user, over a catalogue and a library that change: whatever comes when, nothing is
// left behind, and the page in front shows what its presenter has published last.
#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/HMSDialogRequest.h"
#include "AppFamily/MercatorKit/Presenters/ModernEpisodesPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernLibraryPresenter.h"
#include "AppFamily/MercatorKit/Presenters/SearchPresenter.h"
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Controls/Bars/MXShadowlessNavigationBar.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Pages/ModernPageViewController.h"
#include "CorvinaStoreUI/Shelves/RandomShelvesTesting.h"
#include "CorvinaStoreUI/Shelves/ShelfSnapshot.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Drives one navigation stack from a seed: step() does one random thing to it, check() lets it
// settle and compares what is shown with what was published. All choices are drawn from random_,
// so adding, removing or reordering a draw changes what every seed does.
class RandomPages {
 public:
  // The device is set up by turn() before the first page is made, and two documents are in the
  // catalogue before a page can ask for them. The stack gets a page here because shown() counts on
  // there being one on top.
  explicit RandomPages(unsigned seed) : random_(seed), isMac_(below(3) == 0) {
    turn();
    for (const auto* address : {"random/a", "random/b"}) changeDocument(address);
    stack_->setViewControllers({page()}, false);
    window_->setRootViewController(stack_);
    window_->makeKeyAndVisible();
  }
  ~RandomPages() { window_->setHidden(true); }

  void step() {
    const auto shown = this->shown();
    const auto& content = shown->anyPresenter()->pageContent();
    using Content = PageContent<ModernShelf>;
    // Of the 18 numbers, 12 and 13 both scroll and 15 to 17 fall to the default, so a tap comes up
    // 3 times in 18 and most other actions once.
    switch (below(18)) {
      case 0:
        return stack_->pushViewController(page(), below(2));
      case 1:
        stack_->popViewController(below(2));
        return;
      case 2:
        // Slips a new page in beneath the shown one and drops the rest: a stack of A, B, C becomes
        // new, C.
        return stack_->setViewControllers({page(), shown}, below(2));
      case 3:
        // Sent straight into the presenter's content, as if it had begun to load, without asking
        // it to load anything.
        return content->send({below(2) ? Content{Content::Loading{}} : Content{Content::DelayedLoading{}}});
      case 4:
        // The error's action changes the stack from within the failed page, which may itself be
        // removed by it.
        return content->send(
            {Content::Failed{make<Error>("lost"), [this] { stack_->popToRootViewController(false); }}});
      case 5:
        return changeDocument(anyAddress());
      case 6:
        return catalogue_->setFailure(url(anyAddress()), below(2) ? make<Error>("lost") : nullptr);
      case 7:
        return catalogue_->setDelay(below(2) * 0.7);
      case 8:
        if (const auto refreshable = as<RefreshablePresenter>(shown->anyPresenter())) refreshable->refresh();
        return;
      case 9:
        // Draws index 0 or 1, so a filterable presenter has to offer at least two filters.
        if (const auto filterable = as<FilterablePresenter>(shown->anyPresenter()))
          filterable->selectedFilter()->send(filterable->filters()->value().at(below(2)));
        return;
      case 10:
        return shown->setEditing(!shown->isEditing(), below(2));
      case 11:
        return turn();
      case 12:
      case 13:
        // The offset may lie far beyond the end of a short page.
        return shown->collectionView()->setContentOffset({0, 1.0 * below(2000)});
      case 14:
        if (const auto page = as<SearchPerforming>(shown)) {
          const auto search = make<SearchAction>();
          search->setTerm(below(2) ? "night" : "the");
          page->perform(search, {});
        }
        return;
      default:
        // The range is fixed while turn() changes the window's size, so in a small window, say 320
        // wide, a tap at 390 lands outside.
        return InputDispatcher::shared().tap(window_.get(), CGPoint{1.0 * below(400), 1.0 * below(800)});
    }
  }

  // Compares the settled page with its presenter. Expectations don't stop the function, so one
  // call may report several differences.
  void check() {
    // Lets delayed work arrive first; 3 is well above the 0.7 that step() may set as the
    // catalogue's delay.
    RunLoop::main().run(3);
    const auto shown = this->shown();
    const auto content = shown->anyPresenter()->pageContent()->value();
    const auto* loaded = std::get_if<PageContent<ModernShelf>::Loaded>(&content.value);
    // An overlay and loaded content exclude each other: exactly one of them is there.
    EXPECT_EQ(shown->overlayViewController() == nullptr, loaded != nullptr) << content.automationState();
    const auto children = shown->children();
    // Message controllers aside, a page has at most one child, so an overlay that was replaced
    // must be gone.
    EXPECT_LE(std::ranges::count_if(children, [](const auto& child) { return !as<HMSUIMessageViewController>(child); }),
              1);

    const auto& converter = shown->collectionController()->converter();
    // Builds the expected list by the rules of the page: empty shelves are left out and the first
    // of several with the same identifier stays. Shelves a, empty b, a, c are expected as a, c.
    // Content that isn't loaded leaves the list empty, so no shelf may be seen either.
    std::vector<std::string> published, seen;
    for (const auto& shelf : loaded ? loaded->sections : std::vector<ModernShelf>())
      if (!shelf.items.empty() && !std::ranges::count(published, shelf.identifier))
        published.push_back(shelf.identifier);
    // The converter ends the loop by returning null past the last section. Clearfix shelves are
    // skipped because no presenter publishes them.
    for (NSInteger index = 0; const auto shelf = converter.section(index); index++)
      if (!isClearfix(*shelf)) seen.push_back(shelf->identifier);
    EXPECT_EQ(seen, published);
    expectShowsWhatIsThere(*shown->collectionView(), converter, *shown->metricsController());

    // The pages are held weakly, so those still alive should be just the ones on the stack. A
    // higher count means that something keeps a popped page alive.
    std::erase_if(pages_, [](const auto& page) { return page.expired(); });
    EXPECT_EQ(pages_.size(), stack_->viewControllers().size());
  }

 private:
  int below(int limit) { return random_.below(limit); }
  Ref<AnyModernPageViewController> shown() const {
    return as<AnyModernPageViewController>(stack_->topViewController());
  }

  // A Mac stays a Mac for the whole run, while other devices may switch between phone and tablet.
  // The size is 320 to 1319 by 500 to 999, and the window follows it.
  void turn() {
    auto device = isMac_ ? Device::mac() : below(2) ? Device::phone() : Device::tablet();
    device.size = {320.0 + below(1000), 500.0 + below(500)};
    device.becomeCurrent();
    window_->setFrame({{}, device.size});
  }

  static URL url(const std::string& address) {
    return URL::parse((address.starts_with("episodes") ? "library://" : "https://catalogue.example/") + address)
        .value();
  }
  std::string anyAddress() {
    const char* addresses[] = {"random/a", "random/b", "random/more", "episodes/latest",
                               "browse",   "gallery",  "missing"};
    return addresses[below(7)];
  }
  // About half the documents name random/more as their next page. It may get such a link itself,
  // and then paging has no end.
  void changeDocument(const std::string& address) {
    auto document = random_.page(address);
    if (below(2)) document["nextPageUrl"] = url("random/more").absoluteString();
    catalogue_->setDocument(url(address), document);
  }

  Ref<UIViewController> page() {
    // Notes each page in pages_ for the count in check(). The lambda's name hides the global make,
    // hence the qualified calls around it.
    const auto make = [this]<class Presenter>(const Ref<Presenter>& presenter) -> Ref<UIViewController> {
      const auto page = CorvinaKit::make<ModernPageViewController<Presenter>>(presenter, graph_);
      pages_.push_back(page);
      return page;
    };
    switch (below(6)) {
      case 0:
        return make(CorvinaKit::make<SearchPresenter>(graph_));
      case 1:
        return make(CorvinaKit::make<ModernLibraryPresenter>(graph_));
      case 2:
        return make(
            CorvinaKit::make<ModernEpisodesPresenter>(EpisodeListType{EpisodeListType::Kind::latest}, true, graph_));
      // Cases 3 to 5 come here, so half of the pages are store pages.
      default:
        return make(CorvinaKit::make<StorePagePresenter>(graph_, url(anyAddress())));
    }
  }

  // The order of these members matters, as they are initialised from top to bottom: isMac_ draws
  // from random_, and catalogue_ is taken from graph_.
  RandomShelves random_;
  bool isMac_;
  Ref<BaseObjectGraph> graph_ = startServicesOfTestApp();
  Ref<FileStoreDataProvider> catalogue_ = graph_->inject<FileStoreDataProvider>();
  Ref<UINavigationController> stack_ = make<UINavigationController>(make<MXShadowlessNavigationBar>(CGRect{}));
  Ref<UIWindow> window_ = make<UIWindow>();
  std::vector<Weak<UIViewController>> pages_;  // all that there have been
};

TEST(RandomPagesTest, staysRightWhateverComesWhen) {
  static unsigned seed = 0;  // --gtest_repeat goes on with others
  // Takes 12 seeds of 12 rounds with 5 steps each, 720 steps in all: seeds 0 to 11 first, 12 to 23
  // on the next repeat. Both loops stop at the first failure, and the traces name its seed and
  // round.
  for (const auto end = seed + 12; seed < end && !testing::Test::HasFailure(); seed++) {
    SCOPED_TRACE(seed);
    resetSystem();
    RandomPages pages(seed);
    for (int round = 0; round < 12 && !testing::Test::HasFailure(); round++) {
      SCOPED_TRACE(round);
      for (int i = 0; i < 5; i++) pages.step();
      pages.check();
    }
  }
  resetSystem();
}

}
}
