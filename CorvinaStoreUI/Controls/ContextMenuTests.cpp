/*
 * Opens menus by simulated touches and checks that their elements are made again each time, that a
 * small overlay can be hit beyond its picture, and that previews are sized for their items.
 * Episodes serves as both episode controller and menu provider and numbers the elements it makes,
 * so a title tells how many menus have been filled so far. The fixture puts it into the object
 * graph, so injected and directly set uses share one counter.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"
#include "CorvinaStoreUI/Controls/ContextMenuOverlay.h"
#include "CorvinaStoreUI/Episodes/ContextMenuPreviewViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIWindow.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct Episodes : RecordingEpisodeController, ContextMenuConfigurationProvider {
  bool hasMenu(Model) override { return true; }
  std::vector<Ref<UIMenuElement>> menuElements(Model, const PresentationSource&, const InteractionContext&) override {
    return {make<UIAction>("Opening " + std::to_string(++openings), [](UIAction&) {})};
  }
  Ref<UIContextMenuConfiguration> menu() {
    // The counter rises inside this closure, so making a configuration does not count, just
    // filling its menu. The closure holds a bare this; the fixture keeps the object alive.
    return make<UIContextMenuConfiguration>("", nullptr, [this](const auto&) {
      return make<UIMenu>("", menuElements(nullptr, PresentationSource(Ref<UIView>()), {}));
    });
  }
  Ref<UIContextMenuConfiguration> contextMenuConfiguration(Model, std::vector<Model>, const PresentationSource&,
                                                           const InteractionContext& context, bool,
                                                           std::vector<Ref<UIAction>>) override {
    // ContextMenuButton comes through this overload, so its interaction context is checked here;
    // DynamicContextMenuButton uses the one below.
    EXPECT_EQ(context.view, InteractionContext::View::moreButton);
    return menu();
  }
  Ref<UIContextMenuConfiguration> contextMenuConfiguration(const PresentationSource&,
                                                           const InteractionContext&) override {
    return menu();
  }
  int openings = 0;
};

struct ContextMenuTest : testing::Test {
  ContextMenuTest() {
    resetSystem();
    window->setRootViewController(page);
    window->makeKeyAndVisible();
  }
  ~ContextMenuTest() override {
    window->setHidden(true);
    resetSystem();
  }

  // Gives the first element's title, or "" if no menu opened. The run loop gets time after the
  // release so that the menu can open and its deferred elements arrive, and again after closing so
  // that the next tap does not meet the old menu.
  std::string titleAfterTap(CGPoint at) {
    window->layoutIfNeeded();
    InputDispatcher::shared().pressed(at);
    InputDispatcher::shared().released(at);
    RunLoop::main().run(1);
    const auto elements = MenuPresenter::shared().elements();
    const auto title = elements.empty() ? "" : elements[0]->title();
    MenuPresenter::shared().close();
    RunLoop::main().run(1);
    return title;
  }
  // Members are initialised in this order, and graph is built from episodes, so episodes must stay
  // above it.
  Ref<Episodes> episodes = make<Episodes>();
  Ref<BaseObjectGraph> graph = testObjectGraph()->adding(Dependency::satisfying<EpisodeControllerProtocol>(episodes));
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(ContextMenuTest, isMadeAnewAtEachOpening) {
  page->view()->addSubview(
      make<ContextMenuButton>(CGRect(20, 100, 28, 28), Glyph::HeaderButtons::more, make<ShowOffer>(), graph));
  EXPECT_EQ(titleAfterTap({34, 114}), "Opening 1");
  // The same button is tapped twice; a cached menu would say "Opening 1" again.
  EXPECT_EQ(titleAfterTap({34, 114}), "Opening 2");

  const auto button = make<DynamicContextMenuButton>(CGRect(100, 100, 44, 44));
  page->view()->addSubview(button);
  // With no provider no menu is filled and the counter stays at 2, which is why the next opening
  // is the third.
  EXPECT_EQ(titleAfterTap({120, 120}), "");
  button->setConfigProvider(episodes);
  EXPECT_EQ(titleAfterTap({120, 120}), "Opening 3");
  button->setGlyph(std::nullopt);
  EXPECT_TRUE(button->button()->isHidden());
  button->setGlyph(Glyph::HeaderButtons::more);
  EXPECT_FALSE(button->button()->isHidden());
}

TEST_F(ContextMenuTest, opensBesideASmallPicture) {
  const ContextMenuOverlay overlay{
      make<CorvinaContextMenuProvider>(make<ShowOffer>(), graph), {}, [] {
        return Vellum::View(Vellum::Color(UIColor::red())).frame({.width = 20, .height = 20});
      }};
  const auto host = make<Vellum::HostingView>(Vellum::View(overlay));
  host->setFrame({50, 50, 200, 200});
  page->view()->addSubview(host);
  // The host's centre is 50 + 100 = 150. The picture covers 140 to 160 and the button 128 to 172,
  // so (170, 130) hits outside the picture, while 180 is beyond both.
  EXPECT_EQ(titleAfterTap({150 + 20, 150 - 20}), "Opening 1");
  EXPECT_EQ(titleAfterTap({150, 150}), "Opening 2");
  EXPECT_EQ(titleAfterTap({150 + 30, 150}), "");
}

TEST_F(ContextMenuTest, showsItsItemAsLargeAsThatNeeds) {
  startServicesOfTestApp();
  // The 16 is the inset of 8 on both sides. Widths are compared exactly, so an episode asks for a
  // width of 0, while heights are lower bounds that text may exceed.
  const std::pair<ContextMenuPreview, CGSize> cases[] = {
      {{EpisodePreview{make<LegacyEpisodeLockup>()}}, {0, 102 + 16}},
      {{LargeLockupPreview{make<LegacyLockup>()}}, {350 + 16, 350 + 16}},
      {{LargeLockupPreview{make<LegacyChannelLockup>(), true}}, {350 + 16, 350 + 16}},
  };
  for (const auto& [preview, smallest] : cases) {
    const auto loader = make<ArtworkLoader>(nullptr, nullptr);
    const auto shown = make<ContextMenuPreviewViewController>(preview, loader);
    MenuPresenter::shared().open(episodes->menu()->actionProvider()({}), page->view(), {}, page, {}, {shown});
    RunLoop::main().run(1);
    EXPECT_EQ(shown->preferredContentSize().width, smallest.width);
    EXPECT_GE(shown->preferredContentSize().height, smallest.height);
    EXPECT_EQ(shown->lockupView()->frame(), shown->view()->bounds().insetBy(8, 8));
    EXPECT_FALSE(loader->isOccluded());
    MenuPresenter::shared().close();
    // No run loop turn comes between, so closing must mark the loader occluded at once.
    EXPECT_TRUE(loader->isOccluded());
  }
}

}
}
