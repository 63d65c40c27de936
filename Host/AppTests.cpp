/*
 * Runs the whole App as a listener would, by addresses, taps, drags and keys, then checks what
 * lies on top, what plays and which links were handed on. The fixture makes a device current
 * before it makes the app, so that the app starts on that form. Elements are mostly found by their
 * accessible names. What an action sets off may come later, so the tests let the main run loop run
 * before they look. Derived fixtures change the form: one is resized while the app runs, one is
 * turned, one is a Mac.
 */
#include "Host/App.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/TabManager.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

class AppTest : public testing::Test {
 protected:
  // The handler of links is in place before the app exists, so that no link handed on during the
  // start is missed. It answers true to each request and holds the fixture by a bare pointer.
  explicit AppTest(const CorvinaFoundation::Device& device = CorvinaFoundation::Device::tablet()) {
    CorvinaStoreUI::resetSystem();
    device.becomeCurrent();
    LSApplicationWorkspace::defaultWorkspace().setHandler([this](const OpenRequest& request) {
      openedElsewhere.push_back(request.target);
      return true;
    });
    app = make<App>(Bundle::main()->folder());
    RunLoop::main().run(2);
  }
  ~AppTest() override {
    // The app closes while the system it was made with still stands, and the run loop gets to
    // finish what closing set off. Only then is the shared state reset for the next test.
    app->close();
    RunLoop::main().run(1);
    CorvinaStoreUI::resetSystem();
  }

  // Declared before app and so destroyed after it: the list still stands while the app goes.
  std::vector<std::string> openedElsewhere;
  Ref<App> app;
};

TEST_F(AppTest, opensLinksToItsCatalogueItself) {
  const auto open = [](const std::string& address) {
    // Goes by way of the shared application and not App::open, so the step from there to the
    // delegate is tested too.
    UIApplication::shared()->open(*URL::parse(address));
    RunLoop::main().run(2);
  };
  open("https://catalogue.example/episode/moss-mostly-2?i=1003002&t=90");
  const auto playing = app->player()->item()->value();
  ASSERT_TRUE(playing);
  EXPECT_EQ(playing->episode.uuid, "moss-mostly-2");
  // At least 90 and not exactly, since the episode may have played on while the run loop ran.
  EXPECT_GE(playing->position, 90);
  EXPECT_THAT(openedElsewhere, testing::IsEmpty());
  const std::string elsewhere = "https://elsewhere.example/show/moss-mostly",
                    ofTheWeb = "https://catalogue.example/account/settings";
  open(elsewhere);
  open(ofTheWeb);
  // Another host and a page of the catalogue's own host that is no episode or show both go out,
  // once each and in this order.
  EXPECT_THAT(openedElsewhere, testing::ElementsAre(elsewhere, ofTheWeb));
}

TEST_F(AppTest, pagesFollowWhatIsBought) {
  // Walks the views from the window down. A hidden view ends its branch, so a text counts only if
  // nothing above it is hidden either.
  const auto shows = [&](const std::string& text) {
    // The type is written out because the lambda calls itself, which it could not do by a name
    // whose type is still being deduced.
    const std::function<bool(const UIView&)> isIn = [&](const UIView& view) {
      const auto* label = dynamic_cast<const UILabel*>(&view);
      return !view.isHidden() && ((label && label->text() == text) ||
                                  std::ranges::any_of(view.subviews(), [&](const auto& each) { return isIn(*each); }));
    };
    return isIn(*app->window());
  };
  for (const auto& [address, product] :
       {std::pair{"show/dead-letter-county", "plan.lantern"}, {"channel/saltmarsh", "plan.saltmarsh"}}) {
    SCOPED_TRACE(address);
    app->open(*URL::parse(std::string("https://catalogue.example/") + address));
    RunLoop::main().run(3);
    EXPECT_FALSE(shows("Subscriber Edition"));
    // Bought straight from the library while the page lies open. The page is not opened again, so
    // the text can only appear if the page follows the purchase. The block may ignore an error, as
    // a failed purchase shows in the next check.
    app->library()->purchaseItem(std::string("product=") + product, std::nullopt, [](const Ref<Error>&) {});
    RunLoop::main().run(4);
    EXPECT_TRUE(shows("Subscriber Edition"));
  }
}

TEST_F(AppTest, whatWasTappedPlaysOnceItsSubscriptionIsBought) {
  // Looks only through the outermost list, while find in ResizedAppTest also goes into inner
  // elements. A failed ASSERT leaves just this lambda, and the test itself goes on.
  const auto tap = [](const std::string& name) {
    const auto elements = accessibleElements();
    const auto found = std::ranges::find(elements, name, &AccessibleElement::name);
    ASSERT_NE(found, elements.end()) << name;
    InputDispatcher::shared().pressed({found->placeNow().midX(), found->placeNow().midY()});
    InputDispatcher::shared().released({found->placeNow().midX(), found->placeNow().midY()});
    RunLoop::main().run(3);
  };
  const auto playing = [&] { return app->player()->item()->value(); };
  const auto play = [&](const char* episode) {
    app->player()->play(episode);
    RunLoop::main().run(1);
  };
  // Without a network the request ends in an alert. Like the offer that is closed further down, it
  // must leave nothing behind that would start an episode later.
  NetworkObserver::setReachable(false);
  play("tidewrack-7");
  tap("OK");  // of the alert that says why
  NetworkObserver::setReachable(true);
  play("dead-letter-county-8");
  tap("Close");
  // This is the plan that opens the show dead-letter-county in the test above, so a request still
  // waiting for it would start to play here.
  app->library()->purchaseItem("product=plan.lantern", std::nullopt, [](const Ref<Error>&) {});
  RunLoop::main().run(3);
  EXPECT_FALSE(playing()) << "nobody waits for it any more";
  play("tidewrack-7");
  // The plan bought before must not cover this episode, or there would be no offer to tap.
  tap("Subscribe");
  ASSERT_TRUE(playing());
  EXPECT_EQ(playing()->episode.uuid, "tidewrack-7");
}

TEST_F(AppTest, welcomesAListenerUntilThatIsAcknowledged) {
  const auto sheet = [&] { return app->rootViewController() != app->window()->rootViewController(); };
  // The second round builds on what the first one left: once Enter has acknowledged the sheet, the
  // same call must show nothing. Nothing may be reset in between.
  for (const bool isNew : {true, false}) {
    app->welcomeNewListener();
    RunLoop::main().run(1);
    EXPECT_EQ(sheet(), isNew);
    InputDispatcher::shared().keyPressed({Key::enter});
    RunLoop::main().run(1);
    EXPECT_FALSE(sheet());
  }
}

TEST_F(AppTest, aSheetThatLeadsToAnotherTabCloses) {
  const auto root = app->window()->rootViewController();
  const auto flow = as<CorvinaStoreUI::ParentFlowController>(nearestFlowController(*root));
  // Two different tabs in turn, so at least one of the changes leads away from the tab that was
  // current.
  for (const auto tab : {NavigationTab::Kind::browse, NavigationTab::Kind::listen}) {
    app->open("account");
    RunLoop::main().run(1);
    ASSERT_NE(app->rootViewController(), root);
    // Run from a view of the sheet and not of the tabs, so the action has to reach the tabs
    // beneath it as well as close the sheet.
    runAction(make<TabChangeAction>(tab), {}, *app->rootViewController()->view());
    RunLoop::main().run(1);
    EXPECT_EQ(app->rootViewController(), root);
    EXPECT_EQ(flow->tabManager()->currentTab(), tab);
  }
}

TEST_F(AppTest, theBarOfThePlayerTakesTheListenerElsewhere) {
  app->player()->play("moss-mostly-2");
  app->player()->presentNowPlaying(false);
  RunLoop::main().run(1);
  // The share of the episode that has been played, from 0 to 1. The bar is touched on the same
  // scale: a tap at three quarters of its width should give 0.75.
  const auto part = [&] {
    return app->player()->item()->value()->position / app->player()->item()->value()->episode.duration;
  };
  for (const auto& view : app->rootViewController()->view()->subviews())
    if (as<UIProgressView>(view)) {
      const auto width = view->bounds().width();
      // The tap lies 5 above the bar's own bounds, so the bar has to take touches slightly beside
      // it too.
      InputDispatcher::shared().tap(view.get(), CGPoint{0.75 * width, -5});
      EXPECT_NEAR(part(), 0.75, 0.01);
      InputDispatcher::shared().drag(view.get(), {0.75 * width, 2}, {0.25 * width, 2});
      EXPECT_NEAR(part(), 0.25, 0.02);
    }
}

// On a device that is turned, or in a window that is resized.
class ResizedAppTest : public AppTest {
 protected:
  // In device(device) the inner name is the parameter. The member is thus a copy of what the base
  // made current, and resize changes that copy.
  explicit ResizedAppTest(const CorvinaFoundation::Device& device = CorvinaFoundation::Device::phone())
      : AppTest(device), device(device) {}
  // The app learns of the new size only when the changed copy becomes current; the run loop then
  // lets it lay itself out.
  void resize(CGSize size) {
    device.size = size;
    device.becomeCurrent();
    RunLoop::main().run(1);
  }
  // Searches depth first and gives the first match, or null. The result points into the list
  // passed in, so a caller has to keep that list in a variable for as long as it uses the result.
  static const AccessibleElement* find(const std::vector<AccessibleElement>& in, const std::string& name) {
    for (const auto& each : in) {
      if (each.name == name) return &each;
      if (const auto* inner = find(each.inner, name)) return inner;
    }
    return nullptr;
  }
  // Stricter than find: the element has to be in sight as well as listed.
  static bool isOnScreen(const std::string& name) {
    const auto elements = accessibleElements();
    const auto* found = find(elements, name);
    return found && found->isSeen();
  }
  void tap(const std::string& name) {
    SCOPED_TRACE(name);
    const auto elements = accessibleElements();
    const auto* found = find(elements, name);
    ASSERT_TRUE(found);
    // Revealing can move the element, so its place is asked for only after the run loop has run. A
    // place taken earlier could send the tap to something else.
    found->reveal();
    RunLoop::main().run(0.5);
    const auto place = found->placeNow();
    InputDispatcher::shared().tap(app->window().get(), CGPoint{place.midX(), place.midY()});
    RunLoop::main().run(1);
  }
  // The wheel turns over the middle of the current size, at 422, 240 for 844 by 480, so what lies
  // there is what scrolls.
  void scroll(CGFloat down) {
    InputDispatcher::shared().wheelTurned({device.size.width / 2, device.size.height / 2}, {0, down});
    RunLoop::main().run(1);
  }
  // A name that is not found gives an empty rectangle of zeros. A test that needs the element has
  // to check for that, as ASSERT_GT(margin, 0) does below.
  static CGRect place(const std::string& name) {
    const auto elements = accessibleElements();
    const auto* found = find(elements, name);
    return found ? found->placeNow() : CGRect();
  }
  void openAddress(const std::string& path) {
    app->open(*URL::parse("https://catalogue.example/" + path));
    RunLoop::main().run(2);
  }

  CorvinaFoundation::Device device;
};

// What lies open stays usable, and so does what is below it.
class TurnedAppTest : public ResizedAppTest, public testing::WithParamInterface<CorvinaFoundation::Device> {
 protected:
  // GetParam is static, so it can be asked before the second base has been constructed.
  TurnedAppTest() : ResizedAppTest(GetParam()) {}
  // Width and height change places, so a second call restores the first form.
  void turn() { resize({device.size.height, device.size.width}); }
};

TEST_P(TurnedAppTest, isUsedOnWhateverLiesOpen) {
  for (const std::string show : {"moss-mostly", "soup-weather"}) {  // held upright, then on its side
    SCOPED_TRACE(show);
    app->open("account");
    RunLoop::main().run(1);
    turn();
    tap("Done");
    EXPECT_EQ(app->rootViewController(), app->window()->rootViewController());

    app->open("videos");
    RunLoop::main().run(3);
    const auto videos = app->rootViewController();
    const auto picture = accessibleElements();
    const auto* sound = find(picture, "Turn Sound On");
    ASSERT_TRUE(sound) << "one plays by itself";
    const auto [x, y] = sound->placeNow().origin;
    // 60 to the left of and above the corner of the sound button, the tap meets the picture and
    // not the button, and that opens the full screen.
    InputDispatcher::shared().tap(app->window().get(), CGPoint{x - 60, y - 60});
    RunLoop::main().run(1);
    EXPECT_NE(app->rootViewController(), videos);
    turn();
    tap("Exit Full Screen");
    // The very controller that was on top before has to be there again, not just a page like it.
    EXPECT_EQ(app->rootViewController(), videos);
    EXPECT_TRUE(isOnScreen("Turn Sound On"));

    app->open(*URL::parse("https://catalogue.example/show/" + show));
    RunLoop::main().run(3);
    tap("More Actions");
    // The turn comes while the menu is open, so what is tapped next has to be usable in the new
    // form.
    turn();
    tap("Play");
    ASSERT_TRUE(app->player()->item()->value());
    EXPECT_EQ(app->player()->item()->value()->episode.showUuid, show);

    // Browse may be in sight already or wait behind the Sidebar button, and a turn can change
    // which. Tapping only when it is out of sight works for both.
    const auto showSidebar = [&] {
      if (!isOnScreen("Browse")) tap("Sidebar");
    };
    showSidebar();
    turn();
    showSidebar();
    tap("Browse");
    const auto page = accessibleElements();
    EXPECT_TRUE(find(page, "New & Noteworthy"));
    // The fifth turn of this round. Five is odd, so the second show begins with the device the
    // other way round.
    turn();
  }
}

// Names go by index and have to follow the order of the values: 0 is the phone, anything else the
// tablet.
INSTANTIATE_TEST_SUITE_P(Devices, TurnedAppTest,
                         testing::Values(CorvinaFoundation::Device::phone(), CorvinaFoundation::Device::tablet()),
                         [](const auto& form) { return std::string(form.index == 0 ? "phone" : "tablet"); });

TEST_F(ResizedAppTest, aPageShowsWhatWasReadAtItsOwnMargins) {
  app->open("browse");
  resize({844, 480});
  scroll(900);
  const auto margin = place("Fresh Today").minX();
  ASSERT_GT(margin, 0);
  resize({667, 480});
  EXPECT_EQ(place("Fresh Today").minX(), margin) << "both keep the same side free";

  // The next line replaces only the size; the rest of what makes this a tablet stays for the
  // remainder of the test.
  device = CorvinaFoundation::Device::tablet();
  resize({600, 820});
  app->open("library");
  RunLoop::main().run(1);
  tap("Channels");
  resize({1180, 820});
  EXPECT_FALSE(isOnScreen("Back")) << "it has a row of its own in the sidebar";

  app->open("shows");
  scroll(900);
  const std::string read = "Moss, Mostly, 4 New Episodes";
  const auto top = place(read).minY();
  // 1180 comes last because top was measured at that width: after the detour by 600 the row has to
  // be back at exactly the same height.
  for (const auto width : {600, 1180}) {
    resize({CGFloat(width), 820});
    EXPECT_TRUE(isOnScreen(read) || place(read).maxY() > 68) << width;
  }
  EXPECT_EQ(place(read).minY(), top);
}

TEST_F(ResizedAppTest, onItsSideAPhoneShowsWhatIsWrittenAndWhatPlaysNext) {
  resize({844, 390});
  openAddress("gallery/actions");
  tap("Write a Review in a Sheet");
  const auto caption = place("Review:");
  // The text field lies below its caption, and the tap has to make it the first responder for the
  // keys that follow.
  InputDispatcher::shared().tap(app->window().get(), CGPoint{caption.minX() + 100, caption.maxY() + 20});
  const auto field = as<UITextView>(UIResponder::firstResponder());
  ASSERT_TRUE(field);
  for (int lines = 0; lines < 8; ++lines) InputDispatcher::shared().keyPressed({Key::enter});
  RunLoop::main().run(1);
  // Converting to null gives the place in the window, so it can be compared with that of the
  // button. The eight new lines must not make the field reach below the top of Submit.
  EXPECT_LE(field->convertTo(field->bounds(), nullptr).maxY(), place("Submit").minY());
  tap("Cancel");

  openAddress("show/moss-mostly");
  // Something has to play first, because the top of the Pause button is the line that no page's
  // own button may cross.
  tap("Latest Episode");
  const std::pair<const char*, const char*> pages[] = {
      {"show/captain-teaspoon", "Resume"},
      {"show/the-lighthouse-log", "Resume"},  // whose picture holds its name
      {"show/the-committee-for-unlikely-endings-and-other-matters-of-local-importance", "Latest Episode"},
      {"episode/the-very-long-way-home-1", "Play"}};
  for (const auto& [page, button] : pages) {
    openAddress(page);
    // The sizes begin and end with 844 by 390, so growing back is checked too and the next page
    // starts from the same form.
    for (const auto size : {CGSize{844, 390}, {844, 320}, {667, 375}, {568, 320}, {844, 390}}) {
      resize(size);
      EXPECT_LE(place(button).maxY(), place("Pause").minY()) << page << ", " << size.width << " by " << size.height;
    }
  }
}

TEST_F(ResizedAppTest, whoChoosesASuggestionByKeysGoesOnWithTheTopResult) {
  app->open("search");
  RunLoop::main().run(1);
  InputDispatcher::shared().tap(app->window().get(), CGPoint{195, 169});  // the field
  InputDispatcher::shared().type("tin");
  // The run before each key lets the suggestions arrive before Down picks one, and lets the choice
  // settle before Enter takes it.
  for (const auto key : {Key::down, Key::enter}) {
    RunLoop::main().run(1);
    InputDispatcher::shared().keyPressed({key});
  }
  RunLoop::main().run(1);
  const auto results = accessibleElements();
  const auto* top = find(results, "Tin Roof Racket, Channel");
  ASSERT_TRUE(top);
  EXPECT_EQ(top->source, KeyboardFocus::shared().element());
}

TEST_F(ResizedAppTest, theWholeButtonOnItsCornerDeletesAShow) {
  app->open("library");
  RunLoop::main().run(1);
  tap("Edit");
  // The hint of the first Delete button tells which show it belongs to; a different hint
  // afterwards means that show is gone. Another show has to be left each time, so the three
  // deletions here need a library of at least four.
  const auto deletes = [](const std::function<void(const AccessibleElement&)>& use) {
    const auto before = accessibleElements();
    const auto* button = find(before, "Delete");
    const auto show = button->hint();
    button->reveal();
    RunLoop::main().run(0.5);
    use(*button);
    RunLoop::main().run(1);
    const auto after = accessibleElements();
    return find(after, "Delete")->hint() != show;
  };
  // Shares of the button's height: on one that is 20 high and starts at 100, the taps fall at 104
  // and 116.
  for (const auto part : {0.2, 0.8})  // the upper half lies below the title of the shelf
    EXPECT_TRUE(deletes([&](const AccessibleElement& button) {
      const auto place = button.placeNow();
      InputDispatcher::shared().tap(app->window().get(), CGPoint{place.midX(), place.minY() + part * place.height()});
    })) << part;
  // This time without a point on the screen: the element's own press is called, as the
  // std::function takes a member function too.
  EXPECT_TRUE(deletes(&AccessibleElement::press));
}

TEST_F(AppTest, thePlayerTellsTheTime) {
  const std::pair<const char*, const char*> cases[] = {{"the-harbour-kitchen-1", "1:02:05 / 1:15:20"},
                                                       {"the-harbour-kitchen-3", "1:02:05"}};  // the second: no length
  for (const auto& [episode, time] : cases) {
    // 3725 seconds are 3600 + 2 * 60 + 5, hence 1:02:05. The labels are read before the run loop
    // runs again, so that playing does not move the time on.
    app->player()->play(episode, {}, 3725);
    app->player()->presentNowPlaying(false);
    std::string texts;
    for (const auto& view : app->rootViewController()->view()->subviews())
      if (const auto label = as<UILabel>(view)) texts += label->text().value_or("") + "|";
    EXPECT_THAT(texts, testing::HasSubstr(time));
    app->rootViewController()->dismiss(false);
    RunLoop::main().run(1);
  }
}

TEST_F(AppTest, whoHoldsTheLineOfThePlayerAtItsEndHearsTheNextEpisode) {
  // A reference to the player's item, whose value is asked anew at each check and so follows the
  // change of episode.
  const auto& item = app->player()->item();
  app->player()->play("the-harbour-kitchen-1");
  app->player()->presentNowPlaying(false);
  RunLoop::main().run(1);
  const auto all = accessibleElements();
  const auto line = std::ranges::find(all, "Position", &AccessibleElement::name);
  ASSERT_NE(line, all.end());
  auto& input = InputDispatcher::shared();
  const auto place = line->placeNow();
  const CGPoint end(place.maxX(), place.midY());
  input.pressed({place.minX(), end.y});
  // Passing the middle makes this a drag along the line. The pointer then stays down at the end
  // while the run loop runs, and that is what brings the next episode.
  for (const auto x : {place.midX(), end.x}) input.pointerMoved({x, end.y});
  RunLoop::main().run(1.5);
  const auto next = item->value()->episode.uuid;
  EXPECT_NE(next, "the-harbour-kitchen-1");
  // The pointer is still at the far end when it lets go. That must not count for the new episode,
  // which would jump to its end or give way to yet another one.
  input.released(end);
  RunLoop::main().run(1.5);
  EXPECT_EQ(item->value()->episode.uuid, next);
  EXPECT_LT(item->value()->position, 10);
}

// The fixed points in the test below belong to the window this device gives.
struct MacAppTest : AppTest {
  MacAppTest() : AppTest(CorvinaFoundation::Device::mac()) {}
};

TEST_F(MacAppTest, showsResultsWhileTheFieldOfTheSidebarHasATerm) {
  auto& input = InputDispatcher::shared();
  const auto press = [&](Key key) {
    input.keyPressed({key});
    RunLoop::main().run(1);
  };
  // Being in the outermost list is enough here; neither inner elements nor whether it is in sight
  // are looked at.
  const auto isOnScreen = [](const std::string& name) {
    return std::ranges::any_of(accessibleElements(), [&](const auto& each) { return each.name == name; });
  };
  const auto tap = [&](CGPoint at) {
    input.tap(app->window().get(), at);
    RunLoop::main().run(1);
  };
  const CGPoint field{100, 25}, cross{198, 25}, result{700, 240};
  // One Backspace empties the field only because the term typed below is a single letter.
  const Block waysToEmptyIt[] = {[&] { press(Key::backspace); }, [&] { tap(cross); }, [&] { press(Key::escape); }};
  for (const auto& empty : waysToEmptyIt) {
    tap(field);
    input.type("o");
    press(Key::enter);
    EXPECT_FALSE(isOnScreen("Browse Categories"));
    empty();
    EXPECT_TRUE(isOnScreen("Browse Categories"));
  }
  for (const auto* term : {"moss", "o"}) {
    // The shortcut has to select or clear the old term: typing o after moss must leave o and not
    // mosso.
    input.keyPressed({Key::text, "f", KeyModifiers::command});
    input.type(term);
    EXPECT_EQ(as<UITextField>(UIResponder::firstResponder())->text(), term) << "in place of the last one";
    press(Key::enter);
  }
  tap(result);
  // The tap on a result took the keys away from the field, so Escape must leave the term alone and
  // the categories stay away.
  press(Key::escape);  // no longer meant for the field
  EXPECT_FALSE(isOnScreen("Browse Categories"));

  tap(field);
  EXPECT_TRUE(isOnScreen("Back"));
  // Sent while the field has the focus: the page has to go back, and the field must not take the
  // key for its cursor.
  input.keyPressed({Key::left, "", KeyModifiers::alternate});  // meant for the page all the time
  RunLoop::main().run(1);
  EXPECT_FALSE(isOnScreen("Back"));
}

TEST_F(AppTest, opensTheDebugSettingsByAddressAndByGesture) {
  const auto sheet = [&] { return app->rootViewController() != app->window()->rootViewController(); };
  const auto drag = [&] {
    const auto width = app->window()->bounds().width();
    InputDispatcher::shared().drag(app->window().get(), {width - 5, 300}, {width - 200, 300}, 50);
    RunLoop::main().run(2);
  };
  // The same drag from the right edge runs twice, and only the setting differs. It is written
  // while the app runs, so the gesture has to heed it without a new start.
  drag();
  EXPECT_FALSE(sheet());
  NSUserDefaults::standard()->set("debugGestureEnabled", true);
  drag();
  EXPECT_TRUE(sheet());
  // The sheet of the gesture goes first, so that the last check can only be met by the address.
  app->rootViewController()->dismiss(false);
  RunLoop::main().run(1);
  app->open(*URL::parse("corvina://debugmenu"));
  RunLoop::main().run(2);
  EXPECT_TRUE(sheet());
}

}
}
