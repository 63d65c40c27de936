#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Style = ArtworkContainer::Style;

struct ArtworkRow : UIView, HoverableLegacyCellWithArtworkContainer {  // artwork at the left end
  void init(Style style, bool hasPlayAction) {
    UIView::init(CGRect(100, 100, 200, 50));
    container = make<ArtworkContainer>(style, make<ArtworkView>());
    container->setFrame({0, 0, 50, 50});
    addSubview(container);
    const auto lockup = make<LegacyLockup>();
    if (hasPlayAction) lockup->setPlayAction(make<Action>());
    container->configure(lockup);
    installHoverGestureRecognizer();
  }
  Ref<ArtworkContainer> artworkContainer() const override { return container; }
  bool looksHovered() const { return container->artworkView()->artworkHoverStyle() == container->artworkHoverStyle(); }

  Ref<ArtworkContainer> container;
};

TEST(HoverableLegacyCellWithArtworkContainerTest, showsOnItsArtworkWhereThePointerIs) {
  struct Case {
    Style style;
    bool hasPlayAction, changesOverText, changesOverArtwork;
  };
  for (const auto& [style, hasPlayAction, changesOverText, changesOverArtwork] :
       {Case{Style::general, true, true, true}, Case{Style::general, false, false, false},
        Case{Style::immediatePlayLarge, true, false, true}, Case{Style::showcase, false, true, true}}) {
    resetSystem();
    Device::mac().becomeCurrent();
    startServicesOfTestApp();
    const auto window = make<UIWindow>();
    window->makeKeyAndVisible();
    const auto row = make<ArtworkRow>(style, hasPlayAction);
    window->addSubview(row);
    auto& input = InputDispatcher::shared();
    input.pointerMoved({250, 120});
    EXPECT_TRUE(row->container->isHovering());
    EXPECT_EQ(row->looksHovered(), changesOverText);
    input.pointerMoved({120, 120});
    EXPECT_EQ(row->looksHovered(), changesOverArtwork);
    setHovering(*row, false, false);
    EXPECT_FALSE(row->looksHovered() || row->container->isHovering());
    window->setHidden(true);
  }
  resetSystem();
}

}
}
