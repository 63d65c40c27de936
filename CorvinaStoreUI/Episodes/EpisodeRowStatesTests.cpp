// Rows of episodes in every state: as it changes while they are seen, and as they are used again for another episode.
// Whatever a row has shown before, it looks like a new one.
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Episodes/ChartEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeView.h"
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/MultiShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/OldEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/PrototypeUpNextCells.h"
#include "CorvinaStoreUI/Episodes/SingleShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SingleShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SwooshMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/Testing.h"
#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = ModernShelf::ItemKind;
using Play = EpisodePlayState;
using Download = EpisodeDownloadState;

constexpr CGFloat scale = 1;

using AddRows = void (*)(const EpisodeRowsTest& test, Rows& rows, const Ref<LegacyEpisodeLockup>& episode);

// The kind goes to Rows as well as to the cell, because reuse() configures the cell with it again.
// Two of the cell classes serve two kinds each, and both kinds are tried.
void addRowsOfLists(const EpisodeRowsTest& test, Rows& rows, const Ref<LegacyEpisodeLockup>& episode) {
  rows.add(Kind::episode, test.cell<MultiShowEpisodeCell>(Kind::episode, episode));
  rows.add(Kind::episodeMultiShow, test.cell<MultiShowEpisodeCell>(Kind::episodeMultiShow, episode));
  rows.add(Kind::episodeSingleShow, test.cell<SingleShowEpisodeCell>(Kind::episodeSingleShow, episode));
  rows.add(Kind::episodeChart, test.cell<ChartEpisodeCell>(Kind::episodeChart, episode));
  rows.add(Kind::episodeSearchList, test.cell<OldEpisodeCell>(Kind::episodeSearchList, episode));
  rows.add(Kind::episodeSearchGrid, test.cell<OldEpisodeCell>(Kind::episodeSearchGrid, episode));
}
void addUpNext(const EpisodeRowsTest& test, Rows& rows, const Ref<LegacyEpisodeLockup>& episode) {
  constexpr auto kind = Kind::episodeUpNextPrototype, rowKind = Kind::episodeMultiShowPrototype;
  rows.add(Kind::episodeUpNext, test.cell<EpisodeUpNextCollectionViewCell>(Kind::episodeUpNext, episode));
  rows.add(kind, test.cell<PrototypeUpNextEpisodeCollectionViewCell>(kind, episode));
  rows.add(rowKind, test.cell<PrototypeUpNextMultiShowEpisodeCell>(rowKind, episode));
}
void addRowsOfTheMac(const EpisodeRowsTest& test, Rows& rows, const Ref<LegacyEpisodeLockup>& episode) {
  rows.add(Kind::episodeSingleShow, test.cell<SingleShowMacEpisodeCell>(Kind::episodeSingleShow, episode));
  rows.add(Kind::episodeMultiShow, test.cell<MultiShowMacEpisodeCell>(Kind::episodeMultiShow, episode));
  rows.add(Kind::episode, test.cell<SwooshMacEpisodeCell>(Kind::episode, episode));
  rows.add(Kind::episodeChart, test.cell<SwooshMacEpisodeCell>(Kind::episodeChart, episode));
}

struct Form {
  std::string name{};
  Device device{};
  CGSize size{};
  AddRows addRows = nullptr;
  bool hasNewFeatures = false;
};
// googletest finds this by its name and the namespace of Form; without it a failure would show the
// bytes of the struct instead of its name.
void PrintTo(const Form& form, std::ostream* stream) { *stream << form.name; }

struct RowState {
  std::string name{};
  Play play{};
  Download download{};
  EpisodeBookmarkState bookmark{};
};
// The order counts: episodes() takes states[3], the one that is playing, by its index, and the
// first test walks them from first to last. What a state leaves out has its default, so "new" has
// neither a download nor a bookmark.
const std::vector<RowState> states = {
    {"unknown"},
    {"new", {Play::NotStarted{}}},
    {"loading", {Play::Preparing{}}},
    {"playing", {Play::Current{400, 1140}}, {Download::Downloading{0.4}}},
    {"paused", {Play::Current{400, 1140, true}}, {Download::Downloaded{}}},
    {"started", {Play::Started{400, 1140}}, {Download::Downloaded{}}, EpisodeBookmarkState::bookmarked},
    {"played", {Play::Played{}}, {}, EpisodeBookmarkState::bookmarked},
};

struct EpisodeRowStatesTest : EpisodeRowsTest, testing::WithParamInterface<Form> {
  EpisodeRowStatesTest() {
    auto device = GetParam().device;
    device.size = GetParam().size;
    device.becomeCurrent();
    // Set in both cases, not just when true, so that a form without them does not inherit the
    // flags of the one before.
    for (const auto* flag : {"newPlayButton", "episodeArtwork"})
      FeatureFlags::set("Corvina", flag, GetParam().hasNewFeatures);
    start();
    const auto show = make<PodcastDetail>();
    show->setTitle("Soup Weather");
    library->linkEpisodesTo({ShowLinkInfo::Kind::showTitle, 0, show});
    window = make<UIWindow>();
    window->setBackgroundColor(UIColor::white());  // over the picture before
    window->makeKeyAndVisible();
    // One context serves all pictures of a test, each painted over the last.
    context = make<CGContext>(window->bounds().size, scale, true);
  }
  // picture() paints the whole screen, so a window left visible could show up in the next test.
  ~EpisodeRowStatesTest() override { window->setHidden(true); }

  // Changes just the state machines found by uuid, not the lockup. Rows that show an episode with
  // this uuid have to notice by themselves.
  void enter(const RowState& state, const std::string& uuid) const {
    play(uuid, state.play);
    library->episodeDownloadStateController()->stateMachine(uuid)->transition(state.download);
    library->episodeBookmarkStateController()->stateMachine(uuid)->transition(state.bookmark);
  }
  // One in each state, and some that differ in what is known of them.
  std::vector<Ref<LegacyEpisodeLockup>> episodes() const {
    std::vector<Ref<LegacyEpisodeLockup>> episodes;
    // The name is both title and uuid. enter() with the same name therefore reaches the state of
    // this episode, and the title names it in a failure.
    const auto add = [&](const std::string& name, const std::function<void(LibraryEpisodeLockup&)>& change) {
      const auto play = make<LibraryPlayAction>();
      play->setEpisodeUuid(name);
      episodes.push_back(testEpisode(name, longSummary, name));
      episodes.back()->setPlayAction(play);
      // Not checked at run time: testEpisode() has to return a LibraryEpisodeLockup.
      change(static_cast<LibraryEpisodeLockup&>(*episodes.back()));
    };
    for (const auto& state : states) {
      enter(state, state.name);
      add(state.name, [](LibraryEpisodeLockup&) {});
    }
    // 1200 of 1140 is 60 past the end, so a row that reckons the time left must cope with less
    // than none.
    enter({"beyond its end", {Play::Started{1200, 1140}}}, "beyond its end");
    add("beyond its end", [](LibraryEpisodeLockup&) {});
    enter(states[3], "without caption");
    add("without caption", [](LibraryEpisodeLockup& episode) {
      episode.setCaption(std::nullopt);
      episode.setSummary(std::nullopt);
    });
    add("found", [](LibraryEpisodeLockup& episode) {
      episode.setTranscript(LanguageAwareString{{"And <mark timestamp=\"12\">down</mark> again."}});
      episode.setSecondSummary(LanguageAwareString{{"Found in the <mark>transcript</mark>"}});
      episode.setOrdinal("1000");
      episode.setHearkenReason(EpisodeHearkenReason{EpisodeHearkenReason::PrototypedUpNextScore{0.5}});
    });
    // Makes a plain LegacyEpisodeLockup, which the cast in add() would not fit. It is already in
    // the list when it is returned, so the setters called afterwards change the listed episode.
    // The title is needed, as the tests dereference it to name a failure.
    const auto inStore = [&](const std::string& title) {
      const auto episode = make<LegacyEpisodeLockup>();
      episode->setTitle(title);
      episodes.push_back(episode);
      return episode;
    };
    inStore("unavailable")->setDisabled(true);  // nothing else is known, not even what would identify it
    const auto restricted = inStore("restricted " + longTitle);
    restricted->setOrrinId({"17"});
    restricted->setExplicit(true);
    restricted->setDuration(60);
    restricted->setEpisodeEntitlementState(ZTEpisodeEntitlementState::notEntitled);
    restricted->setMediaType(EpisodeMediaType::document);
    restricted->setIcon(cover("soup-weather"));
    restricted->setDedupedEpisodeArtwork(cover("soup-weather-5"));
    return episodes;
  }
  static ArtworkModel cover(const std::string& name) {
    return {.urlTemplate = "https://catalogue.example/art/" + name + "/{w}x{h}{c}.{f}",
            .width = 600,
            .height = 600,
            .style = ArtworkStyle::roundedRect,
            .format = ArtworkFormat::png};
  }

  // Leaves the rows in the window; the caller has to remove them before other rows are painted.
  Ref<Rows> rowsOf(const Ref<LegacyEpisodeLockup>& episode) {
    const auto rows = make<Rows>(window->bounds());
    GetParam().addRows(*this, *rows, episode);
    window->addSubview(rows);
    rows->layoutIfNeeded();  // pictures are fetched in the size in which they are shown
    for (const auto& row : rows->rows) loadLegacyCellArtwork(episode, row.cell, *loader());
    return rows;
  }
  void reuse(Rows& rows, const Ref<LegacyEpisodeLockup>& episode) {
    rows.fitAgain(nullptr);
    for (const auto& row : rows.rows) {
      const auto found = as<OldEpisodeCell>(row.cell);
      // Left hovered on purpose: new rows have no pointer over them, so whatever hovering changed
      // must be gone again after reuse. In an OldEpisodeCell it is the view inside that takes the
      // hover.
      if (const auto hovered = as<HoverableView>(found ? Ref<UIView>(found->episodeView()) : row.cell))
        setHovering(*hovered, true, false);
      // Cancelled before the new load below, so that a picture of the old episode does not arrive
      // in the row of the new one.
      cancelLegacyCellArtwork(row.cell, *loader());
      row.cell->prepareForReuse();
      const auto shelfCell = as<ShelfUIKitCell>(row.cell);
      shelfCell->configure({.itemKind = row.kind}, graph);
      shelfCell->applyShelfItem(episode);
      loadLegacyCellArtwork(episode, row.cell, *loader());
    }
  }
  Ref<ArtworkLoader> loader() const { return graph->inject<ArtworkLoader>(); }

  // Stops at an indicator and otherwise searches the views below. picture() does this each time,
  // so the bars count on neither side of a comparison.
  static void hideBars(const UIView& view) {  // of play buttons: they never stand still
    for (const auto& subview : view.subviews())
      as<WaveformPlayIndicator>(subview) ? subview->setHidden(true) : hideBars(*subview);
  }
  Ref<CGImage> picture() const {
    // Lets fetches and animations come to rest. The bars are hidden only afterwards, as an
    // indicator may appear in the meantime.
    RunLoop::main().run(2);
    hideBars(*window);
    UIScreen::main()->paint(*context);
    return context->image();
  }
  Ref<CGImage> pictureOfNewRows(const Ref<LegacyEpisodeLockup>& episode) {
    const auto rows = rowsOf(episode);
    const auto result = picture();
    rows->removeFromSuperview();
    return result;
  }
  void leaveForTheEyes(const std::vector<Ref<CGImage>>& pictures, const std::string& name) const {
    // The first picture sets the size for all, so there has to be one, and the others have to be
    // as large. A picture of 390 by 960 is drawn 195 by 480, and two side by side take 390.
    const CGSize size{pictures[0]->width() / 2.0, pictures[0]->height() / 2.0};  // pixel for pixel
    const auto draw = [&](CGContext&) {
      CGFloat x = 0;
      for (const auto& picture : pictures)
        make<UIImage>(picture, scale)->draw({{std::exchange(x, x + size.width), 0}, size});
    };
    Painting(name + " " + GetParam().name, {size.width * CGFloat(pictures.size()), size.height}, draw, true);
  }
  void expectSame(const Ref<CGImage>& seen, const Ref<CGImage>& expected, const std::string& what) const {
    // Each pixel has to match. If not, the seen picture is drawn on the left and the expected one
    // on the right, and the test goes on to find other differences.
    if (std::ranges::equal(seen->pixels(), expected->pixels())) return;
    leaveForTheEyes({seen, expected}, what);
    ADD_FAILURE() << what << ": what is seen differs from new rows";
  }

  Ref<UIWindow> window;
  Ref<CGContext> context;
};

TEST_P(EpisodeRowStatesTest, goThroughEachStateWhileTheyAreSeen) {
  const auto withoutCaption = testEpisode(longTitle, longSummary, "2");
  withoutCaption->setCaption(std::nullopt);  // found ones get a line more while they play
  for (const auto& episode : {testEpisode("Hands", longSummary, "1"), withoutCaption}) {
    const auto rows = rowsOf(episode);
    // One step more than there are states: with 7, i = 7 gives 7 % 7 = 0, so the rows return from
    // played to unknown.
    for (std::size_t i = 0; i <= states.size(); i++) {
      const auto& state = states[i % states.size()];  // in the end it is unknown again
      enter(state, episode->uuid());
      const auto seen = picture();
      if (state.play.isPending()) continue;  // they keep the time that they tell; new ones know none yet
      // The old rows have to leave before new ones are painted in the same window, and come back
      // so that the very same views meet the next state.
      rows->removeFromSuperview();
      expectSame(seen, pictureOfNewRows(episode), "now " + state.name);
      window->addSubview(rows);
    }
    rows->removeFromSuperview();
  }
}

TEST_P(EpisodeRowStatesTest, areUsedAgainFromEachStateToEachOther) {
  const auto episodes = this->episodes();
  std::vector<Ref<CGImage>> expected;
  // Made before any reuse, each from rows of its own, so that nothing shown earlier can have
  // changed what is expected.
  for (const auto& episode : episodes) expected.push_back(pictureOfNewRows(episode));
  leaveForTheEyes(expected, "episode states");
  const auto rows = rowsOf(episodes[0]);
  std::size_t shown = 0;
  const auto show = [&](std::size_t next) {
    reuse(*rows, episodes[next]);
    expectSame(picture(), expected[next],
               *episodes[next]->title() + " after " + *episodes[std::exchange(shown, next)]->title());
  };
  for (std::size_t i = 0; i < episodes.size(); i++) {  // each follows each other once
    for (auto j = i + 1; j < episodes.size(); j++) {
      show(i);
      show(j);
    }
  }
  // The one pair still open is from the last to the first. With three episodes the loops show 0 1
  // 0 2 1 2, which has the steps 01, 10, 02, 21 and 12 but not 20.
  show(0);
}

TEST_P(EpisodeRowStatesTest, takeANewTextSizeWhileTheyAreSeen) {
  auto& textSize = UIContentSizeCategoryPreference::system();
  for (const auto& episode : episodes()) {
    // Set back in each round, since the one before left the larger size.
    textSize.setPreferredContentSizeCategory(UIContentSizeCategory::large);
    const auto rows = rowsOf(episode);
    // The rows first settle at the old size, so that the change meets finished rows rather than
    // ones still loading.
    RunLoop::main().run(2);
    textSize.setPreferredContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);
    const auto seen = picture();
    rows->removeFromSuperview();
    expectSame(seen, pictureOfNewRows(episode), "large " + *episode->title());
  }
}

constexpr CGSize forLists{390, 960}, forUpNext{260, 820};
// Each form runs all three tests. The mac gets the rows of the phone's lists as well as its own.
INSTANTIATE_TEST_SUITE_P(Forms, EpisodeRowStatesTest,
                         testing::Values(Form{"phone", Device::phone(), forLists, addRowsOfLists},
                                         Form{"phone new", Device::phone(), forLists, addRowsOfLists, true},
                                         Form{"mac", Device::mac(), forLists, addRowsOfLists},
                                         Form{"up next phone", Device::phone(), forUpNext, addUpNext},
                                         Form{"up next mac", Device::mac(), forUpNext, addUpNext},
                                         Form{"lists of the mac", Device::mac(), {750, 700}, addRowsOfTheMac}));

}
}
