/*
 * Checks which of action, target and menu a tap runs when several are set, by taking them away one
 * after the other. It also checks that the button's title follows the item.
 */
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
struct TappedPage : Object {
  void didTap(UIBarButtonItem* item) { tapped = item; }
  UIBarButtonItem* tapped = nullptr;
};

TEST(UIBarButtonItemTest, runsItsActionElseItsTargetElseItsMenu) {
  resetUIKit();
  auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  auto page = make<TappedPage>();
  Ref<Object> sender;
  auto action = make<UIAction>("Sort", [&](UIAction& action) { sender = action.sender(); });
  auto menu = make<UIMenu>("", std::vector<Ref<UIMenuElement>>{action});

  auto item = make<UIBarButtonItem>("Share", TargetAction(page.get(), &TappedPage::didTap));
  item->setMenu(menu);
  EXPECT_EQ(item->view(), nullptr);
  auto view = item->viewForBar();
  view->setFrame({0, 0, 60, 30});
  window->addSubview(view);
  // Goes through the dispatcher, so it covers the button's link to the item too; the later taps
  // call the item directly.
  InputDispatcher::shared().tap(item->view().get());
  EXPECT_EQ(page->tapped, item.get());

  item->setPrimaryAction(action);
  // The target is still set here, so the action has to win over it.
  item->tap();
  EXPECT_EQ(sender, item);
  EXPECT_EQ(as<UIButton>(view)->title(UIControl::State::normal), "Share");
  item->setTitle(std::nullopt);
  EXPECT_EQ(as<UIButton>(view)->title(UIControl::State::normal), "Sort") << "lent by the action";

  sender = nullptr;
  // Letting the page go empties the target, which leaves the menu alone once the action is gone,
  // too.
  page = nullptr;
  item->setPrimaryAction(nullptr);
  item->tap();
  MenuPresenter::shared().choose("Sort");
  EXPECT_EQ(sender, item);

  item->setEnabled(false);
  item->tap();
  EXPECT_FALSE(MenuPresenter::shared().isOpen());
  view->removeFromSuperview();
  resetUIKit();
}
}

}
