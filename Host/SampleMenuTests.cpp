/*
 * Runs the host app on simulated devices, opens context menus by pointer input and checks what the
 * menus show and what their entries change. The helpers find a reachable item in the view tree and
 * press it, and MenuPresenter then gives the open menu, whose entries the tests choose by title.
 * Input and animation need the main run loop, so an action is followed by a stretch of run()
 * before its result is read. The app is made after resetSystem() and the choice of a device, and
 * closed before the next reset, since device, menus and input are shared by the whole process.
 */
#include "Host/SampleMenu.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"
#include "CorvinaStoreUI/Episodes/ContextMenuPreviewViewController.h"
#include "CorvinaStoreUI/Episodes/EpisodeView.h"
#include "CorvinaStoreUI/Playback/PlayButton.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controllers/UIActivityViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

// Searches depth first and stops at the first cell of a branch: a cell that can't be reached gives
// null, and cells nested in it aren't tried. Reachable means that a hit at its centre lands in the
// cell or a view within it, so a cell that lies under something else is passed over.
Ref<UIView> firstItem(const Ref<UIView>& in, UIWindow& window) {
  if (as<UICollectionViewCell>(in)) {
    // hitTest() on the window takes window coordinates, so the bounds of the cell are converted
    // first.
    const auto frame = in->convertTo(in->bounds(), &window);
    const auto hit = window.hitTest({frame.midX(), frame.midY()}, nullptr);
    return hit && in->contains(*hit) ? in : nullptr;
  }
  for (const auto& each : in->subviews())
    if (const auto found = firstItem(each, window)) return found;
  return nullptr;
}

Ref<UIView> picture(const Ref<UIView>& in) {  // of the episode, above its menu
  if (as<EpisodeView>(in)) return in;
  for (const auto& each : in->subviews())
    if (const auto found = picture(each)) return found;
  return nullptr;
}

bool hasPreview(const Ref<UIView>& in) {  // a picture of the item, in place of what was held
  // The next responder of a controller's root view is the controller, which is how a plain walk
  // over views can recognise the preview.
  return as<ContextMenuPreviewViewController>(in->next()) || std::ranges::any_of(in->subviews(), hasPreview);
}

void openMenu(const UIView& of, const Device& device) {
  const auto place = of.convertToScreen({of.bounds().midX(), of.bounds().midY(), 0, 0}).origin;
  const bool isMac = device.idiom == UIUserInterfaceIdiom::mac;
  InputDispatcher::shared().pressed(place, isMac ? PointerButton::secondary : PointerButton::primary);
  RunLoop::main().run(0.7);
  InputDispatcher::shared().released(place);
  RunLoop::main().run(2);
}

// Paints a sheet for each device: a column for each page, a row for each appearance, every screen
// at half size. With a screen 400 wide, column 1 starts at 1 * (200 + 10) = 210.
TEST(SampleMenu, showsItsItemLarge) {
  constexpr CGFloat reduction = 0.5, gap = 10;
  const std::pair<const char*, Device> devices[] = {
      {"phone", Device::phone()}, {"tablet", Device::tablet()}, {"mac", Device::mac()}};
  for (const auto& [name, device] : devices) {
    resetSystem();
    device.becomeCurrent();
    const auto app = make<App>(Bundle::main()->folder());
    const CGSize size{device.size.width * reduction, device.size.height * reduction};
    const auto paint = [&, device = device](CGContext&) {
      int column = 0;
      for (const auto* page : {"shows", "bookmarks", "channels"}) {
        int row = 0;
        // A failed ASSERT returns from this lambda alone, so the test still goes on to close the
        // app.
        ASSERT_TRUE(app->open(page));
        for (const auto& [_, traits] : appearancesToPaint()) {
          auto shown = device;
          shown.style = traits.userInterfaceStyle;
          shown.direction = traits.layoutDirection;
          UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
              traits.preferredContentSizeCategory);
          shown.becomeCurrent();
          RunLoop::main().run(3);
          // Looked up anew for each appearance, because text size and direction lay the page out
          // again and the earlier cell may have moved or gone.
          const auto item = firstItem(app->window(), *app->window());
          ASSERT_TRUE(item);
          openMenu(*item, device);
          EXPECT_TRUE(MenuPresenter::shared().isOpen());
          const auto context = make<CGContext>(shown.size, 1, true);
          UIScreen::main()->paint(*context);
          make<UIImage>(context->image(), 1)
              ->draw(CGRect({column * (size.width + gap), row++ * (size.height + gap)}, size));
          MenuPresenter::shared().close();
        }
        column++;
      }
    };
    Painting(std::string("menus on ") + name, {3 * (size.width + gap), 4 * (size.height + gap)}, paint, true);
    app->close();
    RunLoop::main().run(1);
  }
  resetSystem();
}

// Follows the entries through to the library and the player. The steps build on each other: what
// is removed from a list changes which item comes first, and the menu is opened on the first item
// each time.
TEST(SampleMenu, doesWhatItSays) {
  resetSystem();
  const auto device = Device::phone();
  device.becomeCurrent();
  const auto app = make<App>(Bundle::main()->folder());
  app->open("bookmarks");
  RunLoop::main().run(3);
  auto& menus = MenuPresenter::shared();
  const auto open = [&] { openMenu(*firstItem(app->window(), *app->window()), device); };
  const auto numberOfRows = [&] {
    // The count is read from the list that directly holds the first reachable cell, so at least
    // one cell must be in sight when this is called.
    return as<UICollectionView>(firstItem(app->window(), *app->window())->superview())->numberOfItems(0);
  };
  // The starting count is taken once, the current one at every turn: with 5 rows the body runs at
  // 5 and at 4 and ends at 3.
  for (const auto rows = numberOfRows(); numberOfRows() > rows - 2;) {  // one after the other leaves the list
    open();
    menus.choose("Remove from Saved");
    EXPECT_FALSE(menus.isOpen());
    RunLoop::main().run(1);
  }
  app->open("downloadedEpisodes");
  RunLoop::main().run(3);
  const auto rows = numberOfRows();
  // The order matters. Removing the first download brings a document to the top, opening it leaves
  // it there, removing it brings up an episode that can play. Nothing may play before any of the
  // four choices, so neither removing nor opening a document starts the player.
  for (const auto* choice : {"Remove Download", "Open Document", "Remove Download", "Play"}) {
    EXPECT_FALSE(app->player()->item()->value());
    open();
    menus.choose(choice);
    EXPECT_FALSE(menus.isOpen());
    RunLoop::main().run(1);
  }
  EXPECT_EQ(numberOfRows(), rows - 2);
  for (const auto* choice : {"Pause", "Resume"}) {
    open();
    menus.choose(choice);
    ASSERT_TRUE(app->player()->item()->value());
    // Pause must leave isPaused true and Resume false. The std::string makes this a comparison of
    // the text and not of two pointers.
    EXPECT_EQ(app->player()->item()->value()->isPaused, choice == std::string("Pause"));
  }

  app->open("highlights");
  RunLoop::main().run(3);
  const auto shared = numberOfRows();
  open();
  menus.choose("Remove");
  RunLoop::main().run(1);
  EXPECT_EQ(numberOfRows(), shared - 1);

  app->open("downloadedEpisodes");
  RunLoop::main().run(3);
  const auto episode = firstItem(app->window(), *app->window());
  open();
  // A tap on the picture above the menu opens the item itself, so afterwards the menu is gone and
  // the first item is a different cell on another page.
  InputDispatcher::shared().tap(picture(app->window()).get());
  RunLoop::main().run(2);
  EXPECT_FALSE(menus.isOpen());
  const auto onItsPage = firstItem(app->window(), *app->window());
  EXPECT_TRUE(onItsPage);
  EXPECT_NE(onItsPage, episode);

  app->open("bookmarks");
  RunLoop::main().run(3);
  open();
  menus.choose("Share");
  RunLoop::main().run(1);
  EXPECT_TRUE(as<UIActivityViewController>(app->rootViewController()));
  app->close();
  RunLoop::main().run(1);
  resetSystem();
}

// One of the two selected episodes is downloaded and the other isn't, so the menu offers Download.
// Once both are there it offers Remove Download, and removing from the saved ones takes both rows
// away.
TEST(SampleMenu, offersForSeveralEpisodesWhatAnyOfThemLacks) {
  resetSystem();
  const auto device = Device::mac();
  device.becomeCurrent();
  const auto app = make<App>(Bundle::main()->folder());
  app->open("bookmarks");
  RunLoop::main().run(3);
  auto& menus = MenuPresenter::shared();
  const auto list = as<UICollectionView>(firstItem(app->window(), *app->window())->superview());
  const auto rows = list->numberOfItems(0);
  // Opens the menu over the second selected row and leaves it open, so that the choose() after it
  // acts on this very menu.
  const auto titles = [&] {
    openMenu(*list->cellForItem({1, 0}), device);
    std::vector<std::string> found;
    for (const auto& element : menus.elements()) found.push_back(element->title());
    return found;
  };
  using Titles = std::vector<std::string>;
  list->selectItem({0, 0}, false, UICollectionView::ScrollPosition::none);  // downloaded
  list->selectItem({1, 0}, false, UICollectionView::ScrollPosition::none);
  EXPECT_EQ(titles(), (Titles{"Remove from Saved", "Download"}));
  menus.choose("Download");
  RunLoop::main().run(60);
  EXPECT_EQ(titles(), (Titles{"Remove from Saved", "Remove Download"}));
  menus.choose("Remove from Saved");
  RunLoop::main().run(1);
  EXPECT_EQ(list->numberOfItems(0), rows - 2);
  app->close();
  RunLoop::main().run(1);
  resetSystem();
}

Ref<UIView> heroIn(const Ref<UIView>& view) {  // the first card with a large play button that can be reached
  const auto button = as<PlayButton>(view);
  if (button && button->theme() == PlayButton::Theme::onHero) {
    const auto frame = button->convertToScreen(button->bounds());
    // The button must end more than 100 points above the bottom of the screen: at a height of 800,
    // an end at 690 will do and one at 700 won't. The loop then climbs to the cell around it;
    // without one, the search goes on in the subviews.
    for (Ref<UIView> card = button; card && frame.maxY() < UIScreen::main()->bounds().height() - 100;
         card = card->superview())
      if (as<UICollectionViewCell>(card)) return card;
  }
  for (const auto& each : view->subviews())
    if (const auto hero = heroIn(each)) return hero;
  return nullptr;
}

// Compares an ordinary item, which gets a preview with its menu, with a large card, which stays in
// place.
TEST(SampleMenu, opensFromTheLargeCardsOfAShow) {
  resetSystem();
  const auto device = Device::phone();
  device.becomeCurrent();
  const auto app = make<App>(Bundle::main()->folder());
  app->open("browse");
  RunLoop::main().run(3);
  auto& input = InputDispatcher::shared();
  auto& menus = MenuPresenter::shared();
  openMenu(*firstItem(app->window(), *app->window()), device);
  EXPECT_EQ(menus.elements().size(), 5u) << "Open, Play, Share, Settings, Unfollow Show";
  EXPECT_TRUE(hasPreview(app->window()));
  menus.close();
  RunLoop::main().run(1);
  Ref<UIView> hero;
  // Scrolls by 50 at a time until a large card can be reached, and gives up after 60 turns so that
  // a missing card fails the test.
  for (int steps = 0; !hero && steps < 60; ++steps) {
    input.wheelTurned({200, 400}, {0, 50});
    RunLoop::main().run(0.2);
    hero = heroIn(app->window());
  }
  ASSERT_TRUE(hero);
  const CGPoint lastButton{hero->bounds().width() - 30, hero->bounds().height() - 30};
  // The same spot first follows the show and then opens a menu. The second round shows that
  // Unfollow Show brings the first behaviour back.
  for (int times = 0; times < 2; ++times) {
    input.tap(hero.get(), lastButton);  // follows the show
    RunLoop::main().run(2);
    EXPECT_FALSE(menus.isOpen());
    input.tap(hero.get(), lastButton);
    RunLoop::main().run(1);
    ASSERT_TRUE(menus.isOpen());
    menus.choose("Unfollow Show");
    RunLoop::main().run(1);
  }
  openMenu(*hero, device);
  EXPECT_FALSE(hasPreview(app->window())) << "the card itself stands out";
  menus.choose("Open");
  RunLoop::main().run(2);
  // Either is enough: the old card has left the window, or no large card can be reached any more.
  EXPECT_FALSE(hero->window() && heroIn(app->window()));
  app->close();
  RunLoop::main().run(1);
  resetSystem();
}

void collectButtons(const Ref<UIView>& in, std::vector<Ref<ContextMenuButton>>& buttons) {
  if (const auto button = as<ContextMenuButton>(in)) buttons.push_back(button);
  for (const auto& each : in->subviews()) collectButtons(each, buttons);
}

// The page must hold exactly one menu button on every device, whatever its layout, and each of the
// four entries must have an image.
TEST(SampleMenu, standsOnceOnThePageOfAnEpisode) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    resetSystem();
    device.becomeCurrent();
    const auto app = make<App>(Bundle::main()->folder());
    app->open(*URL::parse("https://catalogue.example/episode/soup-weather-3"));
    RunLoop::main().run(3);
    std::vector<Ref<ContextMenuButton>> buttons;
    collectButtons(app->window(), buttons);
    ASSERT_EQ(buttons.size(), 1u);
    InputDispatcher::shared().tap(buttons[0].get());
    RunLoop::main().run(1);
    const auto elements = MenuPresenter::shared().elements();
    EXPECT_EQ(elements.size(), 4u);
    for (const auto& element : elements) EXPECT_TRUE(element->image()) << element->title();
    MenuPresenter::shared().close();
    app->close();
    RunLoop::main().run(1);
  }
  resetSystem();
}

}
}
