#include "CorvinaStoreUI/Pages/ModernPageViewController.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Controls/MXShadowlessNavigationBar.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

using testing::IsEmpty;

struct ModernPageViewControllerTest : testing::Test {
  ModernPageViewControllerTest() { resetSystem(); }
};

TEST_F(ModernPageViewControllerTest, showsPagesOfTheCatalogueInEachForm) {
  for (const auto* name : {"browse", "charts"}) {
    const auto show = [&](const Ref<UIWindow>& window) {
      const auto graph = testObjectGraph();
      const auto presenter =
          make<StorePagePresenter>(graph, URL::parse("https://catalogue.example/" + std::string(name)).value());
      const auto page = make<ModernPageViewController<StorePagePresenter>>(presenter, graph);
      const auto stack = make<UINavigationController>(make<MXShadowlessNavigationBar>(CGRect{}));
      stack->navigationBar()->setPrefersLargeTitles(true);
      stack->setViewControllers({page}, false);
      window->setRootViewController(stack);
    };
    showInEachForm("page " + std::string(name), show, [](const Ref<UIWindow>& window, const std::string& form) {
      SCOPED_TRACE(form);
      EXPECT_THAT(cutTexts(*window), IsEmpty());
    });
  }
}

}
}
