/*
 * Checks what the search page's cells tell a screen reader, report when a menu is opened, paint,
 * and mark in a hint. Result rows are put into a test host together with the object graph that the
 * fixture starts, since they take their services from it; tiles and hints are made directly. The
 * results share one title and the id 17, by which a test finds an episode's state or recognises a
 * result in a report.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Search/SearchHintCell.h"
#include "CorvinaStoreUI/Search/SearchLandingCell.h"
#include "CorvinaStoreUI/Search/SearchResultCell.h"
#include "CorvinaStoreUI/Search/SearchResultParts.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Gives different kinds of result the same title and id, so labels differ only by what the kind,
// the cell and the subtitles add.
template <class Lockup> Ref<Lockup> found(std::vector<std::string> subtitles = {}) {
  const auto lockup = make<Lockup>();
  lockup->setTitle("Soup Weather");
  lockup->setOrrinId({"17"});
  lockup->setSubtitles(std::move(subtitles));
  return lockup;
}

// Resets the system before the services start and again at the end, so that what one test changes
// does not reach the next.
struct SearchCellsTest : testing::Test {
  SearchCellsTest() {
    resetSystem();
    graph = startServicesOfTestApp();
  }
  ~SearchCellsTest() override { resetSystem(); }

  // Makes the row as a shelf would, with the size and graph it reads from its environment. The
  // size is the same as that of the hosts below.
  template <class Cell> Vellum::View row(const Ref<LegacyLockup>& result) const {
    return shelfCellType<Cell>()
        .makeView({}, result)
        .template environment<CellSizeKey>({375, 90})
        .template environment<ObjectGraphKey>(graph);
  }
  // A row has to be a single element. If there is none, at throws instead of reading past the end.
  static Ref<UIView> element(const Vellum::TestHost& host) {
    const auto elements = Vellum::accessibilityElements(*host.view);
    EXPECT_EQ(elements.size(), 1u);
    return elements.at(0);
  }
  Ref<BaseObjectGraph> graph{};
};

// A plain row names a show's first subtitle, the top result puts the kind before it. A channel is
// itself a button and has no further actions, while a show offers its menu and an episode Play.
TEST_F(SearchCellsTest, eachResultIsReadOutAsOneWithWhatItCanDo) {
  const auto show = found<LegacyLockup>({"Quillfeather", "Fiction"}), bareShow = found<LegacyLockup>();
  const auto channel = found<LegacyChannelLockup>({"3 shows", "Fiction"});
  const auto episode = found<LegacyEpisodeLockup>();
  // The other episode gets no play action, and so its list of actions is empty.
  episode->setPlayAction(make<Action>());
  const auto said = found<LegacyEpisodeLockup>();
  // The label has to come out without the tags and with the entity turned into "&".
  said->setTranscript(LanguageAwareString{{"It is <mark>raining</mark> &amp; cold."}});
  const std::string menu = "More Actions", play = "Play";
  struct Case {
    Vellum::View row;
    std::string label;
    bool isButton;
    std::vector<std::string> actions;
  };
  for (const auto& [row, label, isButton, actions] : {
           Case{row<SearchResultCell>(show), "Soup Weather, Quillfeather", false, {menu}},
           Case{row<SearchResultCell>(bareShow), "Soup Weather", false, {menu}},
           Case{row<TopResultCell>(show), "Soup Weather, Show · Quillfeather", false, {menu}},
           Case{row<SearchResultCell>(channel), "Soup Weather, 3 shows\nFiction", true, {}},
           Case{row<TopResultCell>(channel), "Soup Weather, Channel", true, {}},
           Case{row<SearchResultCell>(episode), "Soup Weather", false, {play}},
           Case{row<TopResultCell>(said), "Soup Weather, It is raining & cold.", false, {}},
       }) {
    const Vellum::TestHost host(row, {375, 90});
    EXPECT_EQ(element(host)->accessibilityLabel(), label);
    EXPECT_EQ(bool(element(host)->accessibilityTraits() & UIAccessibilityTraits::button), isButton) << label;
    std::vector<std::string> names;
    for (const auto& action : element(host)->accessibilityCustomActions()) names.push_back(action.name);
    EXPECT_EQ(names, actions) << label;
  }
}

// The row is already on display when the bookmark is set, so this also shows that it follows a
// later change.
TEST_F(SearchCellsTest, anEpisodeSaysWhenItIsSaved) {
  const Vellum::TestHost host(row<SearchResultCell>(found<LegacyEpisodeLockup>()), {375, 90});
  const auto states = graph->inject<EpisodeStateController<EpisodeBookmarkState>>();
  // The id that found gives its results, which leads to the same machine as the row's.
  states->stateMachine(OrrinId{"17"})->transition(EpisodeBookmarkState::bookmarked);
  RunLoop::main().run(1);
  EXPECT_EQ(element(host)->accessibilityLabel(), "Bookmarked Soup Weather");
}

// The report starts from the fields of the click action's first entry and adds the result's id.
// Its own actionType replaces "navigate", and the second entry with "b" is left out.
TEST_F(SearchCellsTest, openingAMenuIsReportedWithWhatTheResultSaysOfItself) {
  const auto show = found<LegacyLockup>();
  const auto open = make<Action>();
  open->setActionMetrics(
      {.data = {{.fields = {{"shelf", "shows"}, {"actionType", "navigate"}}}, {.fields = {{"b", 2}}}}});
  show->setClickAction(open);
  // Only the view gets this extended graph. The controller is made with the plain one, so its
  // events are found in that graph's recorder below.
  const auto page = graph->adding(Dependency::satisfying<MetricsController>(make<MetricsController>(graph)));
  const Vellum::TestHost host(
      Vellum::View(SearchResultContextMenuButton{.model = show}).environment<ObjectGraphKey>(page), {60, 60});
  InputDispatcher::shared().tap(host.view.get(), CGPoint{30, 30});
  RunLoop::main().run(1);
  const auto events = graph->inject<InMemoryMetricsRecorder>()->events();
  ASSERT_EQ(events.size(), 1u);
  const auto& fields = events[0];
  EXPECT_EQ(fields["shelf"], "shows");
  EXPECT_EQ(fields["targetId"], "17");
  EXPECT_EQ(fields["actionType"], "contextMenu");
  EXPECT_FALSE(fields.contains("b"));
}

// Filling a tile of 300 by 100 with a square picture makes it 300 by 300, and aligned to the top
// it would hang 200 points below the tile if it were not clipped.
TEST_F(SearchCellsTest, aTileKeepsToItsPlaceWhateverItsPicture) {
  const CGRect place{10, 10, 300, 100};
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto tile = make<SearchLandingCell>(place);
  window->addSubview(tile);
  const auto& artwork = tile->artworkView();
  artwork->setImageSize({600, 600});
  artwork->setAlignment(ArtworkAlignment::top, ArtworkAspectRule::aspectFill);
  artwork->setImage(UIGraphicsImageRenderer({600, 600}).image([] {
    UIColor::red()->setFill();
    UIRectFill({0, 0, 600, 600});
  }));
  window->layoutIfNeeded();
  // At 340 points high, the painting would have room for a picture that reached down to 10 + 300 =
  // 310, so an overflow would show in the inked area.
  const Painting painting("search tile", {320, 340}, [&](CGContext& context) { window->paint(context); });
  EXPECT_EQ(painting.inkedArea(), place);
  window->setHidden(true);
}

// Compares a phone on its side with the same phone upright, for example 568 by 320 with 320 by
// 568. The number of columns has to change so that the width of a tile stays within 15 percent.
TEST_F(SearchCellsTest, tilesKeepTheirSizeWhenAPhoneIsTurned) {
  const auto widthOfTile = [](CGSize size) {
    auto device = Device::phone();
    device.size = size;
    // Has to come before the traits are read, since those are the current device's.
    device.becomeCurrent();
    const auto beside = device.safeAreaAsItIsHeld();
    const auto cell = SearchLandingCell::shelfCell({}, UITraitCollection::current());
    // The insets at both sides are taken off first, as the columns share only what remains.
    return PageSize{size.width - beside.left - beside.right}.columnInfo(cell.grid()->columns).columnWidth;
  };
  for (const auto size : {CGSize{320, 568}, CGSize{375, 667}, CGSize{390, 844}, CGSize{430, 932}})
    EXPECT_NEAR(widthOfTile({size.height, size.width}) / widthOfTile(size), 1, 0.15) << size.width;
}

// Matching disregards case and accents: "CAFE" marks "Café", spelled as in the term. Text that
// does not occur, or none at all, marks nothing.
TEST_F(SearchCellsTest, aHintMarksWhatWasTyped) {
  const auto cell = make<SearchHintCell>(CGRect{0, 0, 300, 44});
  const auto hint = make<SearchAction>();
  hint->setTerm("Le Café noir");
  // Uses the same cell again each time, so marks from the text before must not linger. A piece
  // counts as marked if its run has a colour of its own.
  const auto marked = [&](std::optional<std::string> typed) {
    hint->setHighlightText(std::move(typed));
    cell->applyModel(hint);
    const auto text = cell->contentConfiguration()->as<UIListContentConfiguration>()->attributedText->value();
    std::vector<std::string> pieces;
    for (const auto& run : text.runs())
      if (run.attributes->contains(NSAttributedStringKey::foregroundColor))
        pieces.push_back(text.substring(run.range).string());
    return pieces;
  };
  EXPECT_THAT(marked("CAFE"), ElementsAre("Café"));
  EXPECT_THAT(marked("tea"), IsEmpty());
  EXPECT_THAT(marked(std::nullopt), IsEmpty());
}

}
}
