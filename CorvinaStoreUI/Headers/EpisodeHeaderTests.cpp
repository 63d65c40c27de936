// The headers of an episode, narrow and wide, on a page.
#include <gmock/gmock.h>

#include <map>
#include <memory>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderArtworkView.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderEntitlementDisplay.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderSubtitle.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using State = EpisodePlayState;
using testing::Contains;
using testing::Field;
using testing::IsEmpty;
using testing::Not;

// Each call builds a new header, so a test can alter its own freely. The id 17 has to match the
// one in play below, or the labels would not hear of the states sent there. It has artwork of the
// show but none of the episode.
Ref<EpisodeHeader> onion() {
  const auto header = make<EpisodeHeader>();
  header->setTitle("Onion, or How to Begin by Crying");
  header->setDateText("Today");
  header->setEpisodeNumber(7);
  header->setOrrinId({"17"});
  header->setSubscriptionName("Soup Plus");
  header->setEpisodeEntitlementState(ZTEpisodeEntitlementState::entitled);
  header->setShowArtwork({.artwork = testArtwork("soup-weather")});
  const auto provider = make<Action>(), play = make<Action>();
  provider->setTitle("Soup Weather");
  header->setProviderAction(provider);
  header->setPrimaryButtonAction(play);
  return header;
}

// Gives each test a reset system and a fresh page. Tests that change the device, strings or flags
// call start again afterwards, so that the page is built under the new settings.
struct EpisodeHeaderTest : testing::Test {
  EpisodeHeaderTest() {
    resetSystem();
    start();
  }
  ~EpisodeHeaderTest() override {
    // The page goes first, while the system it was built on is still as it was.
    page.reset();
    resetSystem();
  }
  void start() {
    // Destroys the old page before the new one is constructed; the assignment alone would have
    // both alive for a moment.
    page.reset();
    page = std::make_unique<ShelvesTestPage>();
  }
  void show(const Ref<EpisodeHeader>& header) {
    ModernShelf shelf;
    shelf.identifier = "header";
    shelf.itemPresentation.itemKind = ModernShelf::ItemKind::episodeHeaderHorizontal;
    shelf.items = {header};
    // The second shelf puts content below the header, as on a real page. The run loop then gets
    // time to lay out and load before the test looks.
    page->show({shelf, testShelf("more", 8, {.itemKind = ModernShelf::ItemKind::largeLockup})});
    RunLoop::main().run(1);
  }
  // Moves the state machine of episode 17 and then runs the loop, so that its followers have heard
  // of the change on return.
  void play(State state) {
    page->graph->inject<EpisodeStateController<State>>()->stateMachine(OrrinId{"17"})->transition(std::move(state));
    RunLoop::main().run(0);
  }

  std::unique_ptr<ShelvesTestPage> page;
};

TEST_F(EpisodeHeaderTest, holdsItsTextsInEachForm) {
  // Starts anew for each form, so that no layout from the previous form is carried over.
  const auto put = [&](const Ref<UIWindow>& window) {
    start();
    show(onion());
    window->setRootViewController(page->controller);
  };
  showInEachForm("episode header", put, [&](const Ref<UIWindow>&, const std::string& form) {
    EXPECT_THAT(cutTexts(*page->view->cellForItem({0, 0})), IsEmpty()) << form;
  });
}

TEST_F(EpisodeHeaderTest, aLinkWithoutATitleTakesNoRoom) {
  Device::phone().becomeCurrent();
  // Builds a page of its own for each header, so the order in which the two heights are measured
  // doesn't matter.
  const auto height = [&](const Ref<EpisodeHeader>& header) {
    start();
    show(header);
    return page->view->cellForItem({0, 0})->frame().height();
  };
  const auto unnamed = onion();
  unnamed->setProviderAction(make<Action>());
  // The link must take more than 10 points with it, so a row that merely became empty would not
  // pass.
  EXPECT_LT(height(unnamed), height(onion()) - 10);
}

TEST_F(EpisodeHeaderTest, aLongPlayButtonIsWholeBesideTheRoundOnesOfANarrowMacWindow) {
  // Replaces the button's title with a much longer one. It has to be in place before start builds
  // the page that reads it.
  Bundle::setMain(
      make<Bundle>(Bundle::Files{{"Strings.json", R"({"SMART_PLAY_BUTTON_PLAY": "Reprendre la lecture"})"}}));
  auto narrow = Device::mac();
  narrow.size.width = 540;  // beside the sidebar
  narrow.becomeCurrent();
  start();
  const auto header = onion();
  const HeaderButtonItem bookmark{HeaderButtonItem::Bookmark{OrrinId{"17"}}};
  // Three round buttons compete with the play button for the width of the row.
  header->setHeaderButtonItems({bookmark, bookmark, bookmark});
  show(header);
  // Two checks are needed: a title that is missing altogether would not be listed as cut, so it
  // must first be found on the page.
  EXPECT_THAT(accessibleElements(), Contains(Field(&AccessibleElement::name, "Reprendre la lecture")));
  EXPECT_THAT(cutTexts(*page->view->cellForItem({0, 0})), Not(Contains("Reprendre la lecture")));
}

TEST_F(EpisodeHeaderTest, theSubtitleSaysHowMuchIsLeft) {
  using Style = EpisodeHeaderSubtitleTextStyle;
  const auto label = make<EpisodeHeaderSubtitle>(Style::uppercased, page->graph);
  const auto header = onion();
  label->apply(header);
  EXPECT_EQ(label->text(), "TODAY · EPISODE 7 · SUBSCRIBER EDITION");
  // Position 600 of 1800 leaves 1200 seconds, which is 20 minutes. The new part goes between the
  // episode number and the subscription badge.
  play({State::Current{600, 1800}});
  EXPECT_EQ(label->text(), "TODAY · EPISODE 7 · 20M LEFT · SUBSCRIBER EDITION");
  EXPECT_EQ(label->accessibilityLabel(), "Today, Episode 7, 20m left, Subscriber Edition");
  // An empty header has no caption, so both texts have to go rather than stay from the episode
  // before.
  label->apply(make<EpisodeHeader>());
  EXPECT_EQ(label->text().value_or(""), "");
  EXPECT_EQ(label->accessibilityLabel().value_or(""), "");
  // The label was given another header, so a state of episode 17 must no longer reach it.
  play({State::Current{900, 1800}});  // of another episode by now
  EXPECT_EQ(label->text().value_or(""), "");
}

TEST_F(EpisodeHeaderTest, theLineBesideTheButtonSaysWhatTheSubscriptionCovers) {
  using Style = EpisodeHeaderEntitlementDisplayStyle;
  using Entitlement = ZTEpisodeEntitlementState;
  // Makes a new label for each question, so that neither text nor line count is left from an
  // earlier one.
  const auto text = [&](Style style, const Ref<EpisodeHeader>& header) {
    const auto label = make<EpisodeHeaderEntitlementDisplay>(style);
    label->apply(header);
    return label->text();
  };
  const auto header = onion();
  EXPECT_EQ(text(Style::oneLine, header), "Included with Soup Plus");
  EXPECT_EQ(text(Style::twoLines, header), "Included with\nSoup Plus");
  header->setEpisodeEntitlementState(Entitlement::notEntitled);
  EXPECT_EQ(text(Style::oneLine, header), "Only with Soup Plus");
  // The entitlement is still set, but without a name there is nothing to put into the sentence.
  // The line is a space, not empty.
  header->setSubscriptionName({});
  EXPECT_EQ(text(Style::oneLine, header), " ");
  // Having been played takes precedence over the subscription, which is looked at only for other
  // states.
  play({State::Played{}});
  EXPECT_EQ(text(Style::oneLine, header), "Played");
  play({State::Played{.date = Date::now()}});
  EXPECT_EQ(text(Style::oneLine, header), "Played Today");
  // Without an id the play state can't be looked up, although episode 17 is still marked as
  // played, so the line goes blank.
  header->setOrrinId({});
  EXPECT_EQ(text(Style::oneLine, header), " ");
}

TEST_F(EpisodeHeaderTest, theEpisodesOwnArtworkStandsOut) {
  for (const bool isModern : {false, true}) {
    FeatureFlags::set("Corvina", "modernArtworkLoading", isModern);
    // Made while the flag has the value under test. The flag is turned round right afterwards, so
    // a view that read it again later would give the wrong side.
    const auto view =
        make<EpisodeHeaderArtworkView>(EpisodeHeaderArtworkView::Sides{160, 260}, Shadow::artwork(), page->graph);
    FeatureFlags::set("Corvina", "modernArtworkLoading", !isModern);  // what was set up counts
    page->window->addSubview(view);
    // Applies the header to the same view each time and measures its fitting width, so what one
    // header leaves behind would show in the next.
    const auto side = [&](const Ref<EpisodeHeader>& header) {
      view->apply(header, header->primaryArtwork());
      return view->systemLayoutSizeFitting({}).width;
    };
    const auto header = onion();
    EXPECT_EQ(side(header), 160);
    header->setPrefersEpisodeArtwork(true);
    // A preference alone changes nothing, and neither does the artwork record without an image
    // further down. Only a real image of the episode widens the view to 260, and only with modern
    // loading.
    EXPECT_EQ(side(header), 160);
    header->setEpisodeArtwork(HeaderModel::PrimaryArtwork());
    EXPECT_EQ(side(header), 160);
    header->setEpisodeArtwork(HeaderModel::PrimaryArtwork{.artwork = testArtwork("soup-weather-5")});
    EXPECT_EQ(side(header), isModern ? 260 : 160);
    EXPECT_EQ(view->showsEpisodeArtwork(), isModern);
    // Back to a header without artwork of its own, the view must shrink again.
    EXPECT_EQ(side(onion()), 160);
  }
}

TEST_F(EpisodeHeaderTest, standsOnTheColoursOfItsArtwork) {
  Device::phone().becomeCurrent();
  start();
  show(onion());
  const auto cell = as<EpisodeHeaderCollectionViewCell>(page->view->cellForItem({0, 0}));
  const auto ofShow = cell->image();
  EXPECT_TRUE(ofShow);
  const auto withOwn = onion();
  withOwn->setPrefersEpisodeArtwork(true);
  withOwn->setEpisodeArtwork(HeaderModel::PrimaryArtwork{.artwork = testArtwork("soup-weather-5")});
  // The same cell takes three models in turn, as it would when reused. The background must be
  // replaced for the second and removed for the third, which has no artwork.
  cell->applyModel(withOwn);
  RunLoop::main().run(1);
  EXPECT_TRUE(cell->image() && cell->image() != ofShow);
  cell->applyModel(make<EpisodeHeader>());
  RunLoop::main().run(1);
  EXPECT_FALSE(cell->image());
}

}
}
