// A stack of catalogue pages under a restless user: whatever comes when, nothing is left behind, and the page in front
// shows what its presenter has published last.
#include <gmock/gmock.h>

#include <random>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Presenters/ModernLibraryPresenter.h"
#include "AppFamily/MercatorKit/Presenters/SearchPresenter.h"
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Controls/Bars/MXShadowlessNavigationBar.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Pages/ModernPageViewController.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"

namespace CorvinaStoreUI {
namespace {

class RandomPages {
 public:
  explicit RandomPages(unsigned seed) : random_(seed) {
    stack_->setViewControllers({page()}, false);
    window_->setRootViewController(stack_);
    window_->makeKeyAndVisible();
  }
  ~RandomPages() { window_->setHidden(true); }

  void step() {
    const auto shown = as<AnyModernPageViewController>(stack_->topViewController());
    const auto& content = shown->anyPresenter()->pageContent();
    using Content = PageContent<ModernShelf>;
    switch (below(13)) {
      case 0:
        return stack_->pushViewController(page(), below(2));
      case 1:
        stack_->popViewController(below(2));
        return;
      case 2:
        return content->send({Content::Loading{}});
      case 3:
        return content->send({Content::DelayedLoading{}});
      case 4:
        return content->send(
            {Content::Failed{make<Error>("lost"), [this] { stack_->popToRootViewController(false); }}});
      case 5:
        return content->send(
            {Content::Loaded{{testShelf("a", below(30), {.itemKind = ModernShelf::ItemKind::episode})}}});
      case 6:
        return shown->setEditing(!shown->isEditing(), below(2));
      case 7:
        if (const auto refreshable = as<RefreshablePresenter>(shown->anyPresenter())) refreshable->refresh();
        return;
      case 8: {
        const Device devices[] = {Device::phone(), Device::tablet(), Device::mac()};
        devices[below(3)].becomeCurrent();
        return window_->setFrame({{}, {320.0 + below(1000), 500.0 + below(500)}});
      }
      case 9:
        return shown->collectionView()->setContentOffset({0, 1.0 * below(2000)});
      case 10:
        return stack_->setViewControllers({page(), shown}, below(2));
      default:
        return InputDispatcher::shared().tap(window_.get(), CGPoint{1.0 * below(400), 1.0 * below(800)});
    }
  }

  void check() {
    RunLoop::main().run(3);
    const auto shown = as<AnyModernPageViewController>(stack_->topViewController());
    const auto content = shown->anyPresenter()->pageContent()->value();
    const auto* loaded = std::get_if<PageContent<ModernShelf>::Loaded>(&content.value);
    EXPECT_EQ(shown->overlayViewController() == nullptr, loaded != nullptr) << content.automationState();
    if (loaded && !loaded->sections.empty() && !loaded->sections[0].items.empty()) {
      EXPECT_EQ(shown->collectionController()->converter().section(0)->identifier, loaded->sections[0].identifier);
    }
    EXPECT_LE(shown->children().size(), 1);
  }

 private:
  int below(int limit) { return std::uniform_int_distribution<int>(0, limit - 1)(random_); }
  Ref<UIViewController> page() {
    const auto graph = graph_;
    if (below(3) == 0) return make<ModernPageViewController<SearchPresenter>>(make<SearchPresenter>(graph), graph);
    if (below(2))
      return make<ModernPageViewController<ModernLibraryPresenter>>(make<ModernLibraryPresenter>(graph), graph);
    const char* documents[] = {"browse", "charts", "room/slow-evenings", "missing"};
    const auto url = URL::parse("https://catalogue.example/" + std::string(documents[below(4)])).value();
    return make<ModernPageViewController<StorePagePresenter>>(make<StorePagePresenter>(graph, url), graph);
  }

  std::mt19937 random_;
  Ref<BaseObjectGraph> graph_ = startServicesOfTestApp();
  Ref<UINavigationController> stack_ = make<UINavigationController>(make<MXShadowlessNavigationBar>(CGRect{}));
  Ref<UIWindow> window_ = make<UIWindow>();
};

TEST(RandomPagesTest, staysRightWhateverComesWhen) {
  for (unsigned seed = 0; seed < 12; seed++) {
    SCOPED_TRACE(seed);
    resetSystem();
    RandomPages pages(seed);
    for (int round = 0; round < 12; round++) {
      for (int i = 0; i < 5; i++) pages.step();
      pages.check();
    }
  }
  resetSystem();
}

}
}
