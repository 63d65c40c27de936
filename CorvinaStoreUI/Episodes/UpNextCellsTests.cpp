// What to hear next, in its shelf: as it looks on each device, and where a tap leads.
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/PrototypeUpNextCells.h"
#include "CorvinaStoreUI/Episodes/Testing.h"
#include "CorvinaStoreUI/Episodes/UpNextScoreButton.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = ModernShelf::ItemKind;
using Orientation = ModernShelf::ItemPresentation::Orientation;
using Play = EpisodePlayState;
using Link = ShowLinkInfo::Kind;

struct UpNextCellsTest : EpisodeRowsTest {
  // The old page goes before the new one is built; assignment alone would destroy it afterwards.
  // The library is then taken from the page's own graph, so links and play states set here reach
  // the cells on that page.
  void open() {
    page.reset();
    page = std::make_unique<ShelvesTestPage>();
    use(page->graph);
    link(Link::showTitle);
    play("new", {Play::NotStarted{}});
    play("current", {Play::Current{400, 1140}});
    play("started", {Play::Started{400, 1140}});
  }
  // Takes effect on cells that already show an episode too, which the tests use to change the link
  // under a living cell.
  void link(Link kind, int count = 0) const {
    const auto show = make<PodcastDetail>();
    show->setTitle("Jiggly Frogs");
    library->linkEpisodesTo({kind, count, show});
  }
  // The title is created inside a new header, and the same string becomes the identifier, so
  // shelves of different kinds on one page differ in both.
  static ModernShelf shelf(Kind kind, Orientation orientation, std::vector<ModernShelf::Item> episodes) {
    ModernShelf shelf;
    shelf.identifier = shelf.header.emplace().title.emplace(CorvinaKit::describe(kind));
    shelf.itemPresentation = {.itemKind = kind, .orientation = orientation};
    shelf.items = std::move(episodes);
    return shelf;
  }
  std::unique_ptr<ShelvesTestPage> page;
};

// Shows three shelves in each form and checks the first cell of the first shelf from top to
// bottom, then the first cell of the second shelf for text running under its score button.
TEST_F(UpNextCellsTest, keepTheirTextsBelowTheArtwork) {
  // Makes new lockups at each call, so the three shelves share none. The uuids match the play
  // states set in open().
  const auto episodes = [] {
    std::vector<ModernShelf::Item> episodes;
    for (const auto& episode : {testEpisode(longTitle, longSummary, "current"),
                                testEpisode("Hands", longSummary, "new"), testEpisode("Feet", "", "started")}) {
      episode->setIdentifier(episode->uuid());
      // Checked before the episode is added, so sizes 0 and 1 bring a score and size 2 does not:
      // the third episode stands without one, and also without a summary.
      if (episodes.size() < 2)
        episode->setHearkenReason(EpisodeHearkenReason{EpisodeHearkenReason::PrototypedUpNextScore{12.75}});
      episodes.push_back(episode);
    }
    return episodes;
  };
  const auto show = [&](const Ref<UIWindow>& window) {
    open();
    window->setRootViewController(page->controller);
    page->show({shelf(Kind::episodeUpNext, Orientation::horizontal, episodes()),
                shelf(Kind::episodeMultiShowPrototype, Orientation::vertical, episodes()),
                shelf(Kind::episodeUpNextPrototype, Orientation::horizontal, episodes())});
  };
  showInEachForm("up next", show, [&](const Ref<UIWindow>&, const std::string& form) {
    SCOPED_TRACE(form);
    // The item comes first in the path, then the section: (0, 0) is in the first shelf and (0, 1)
    // below in the second.
    const auto cell = as<EpisodeUpNextCollectionViewCell>(page->view->cellForItem(IndexPath(0, 0)));
    auto baseline = cell->artworkContainer()->frame().maxY();
    // Each shown label must start below the last baseline of the one before, not below its frame.
    // If a label ends at 200 with its baseline 5 higher, the next may start at 197, though the
    // frames overlap.
    for (const auto& label :
         {cell->reasonLabel(), cell->titleLabel(), cell->summaryLabel(), cell->showLinkInfoLabel()}) {
      // A hidden label leaves the baseline as it was, so the next is measured against the last one
      // shown.
      if (label->isHidden()) continue;
      EXPECT_GT(label->frame().minY(), baseline);
      baseline = label->frame().maxY() - label->lastBaselineFromBottom();
    }
    EXPECT_FALSE(cell->showLinkInfoLabel()->isHidden());
    EXPECT_NEAR(baseline, cell->bounds().maxY(), 2);  // only descenders hang below
    EXPECT_FALSE(cell->clipsToBounds() || cell->contentView()->clipsToBounds());  // and are seen there
    const auto row = as<PrototypeUpNextMultiShowEpisodeCell>(page->view->cellForItem(IndexPath(0, 1)));
    EXPECT_TRUE(row->episodeInfoView()->frame().intersection(row->infoButton()->frame()).isEmpty());
  });
}

// Follows the link through its whole life: where a tap on it leads, where the pointer finds it,
// how it is worded, and when the cell lets go of it.
TEST_F(UpNextCellsTest, leadToTheirShowOnlyByTheirLink) {
  open();
  const auto openEpisode = make<Action>();
  const auto episode = testEpisode("Hands", "Typing.", "1"), other = testEpisode("Feet", "Walking.", "2");
  for (const auto& each : {episode, other}) {
    each->setIdentifier(each->uuid());
    each->setClickAction(openEpisode);
  }
  page->show({shelf(Kind::episodeUpNext, Orientation::horizontal, {episode, other})});
  RunLoop::main().run(1);
  const auto cell = as<EpisodeUpNextCollectionViewCell>(page->view->cellForItem(IndexPath(0, 0)));
  // Returns an action just when exactly one ran. None or several give null, so a tap that runs two
  // things fails as well.
  const auto tap = [&](const Ref<UIView>& view) {
    auto& actions = page->controller->runner->actions;
    actions.clear();
    InputDispatcher::shared().tap(view.get(), CGPoint{10, view->bounds().midY()});
    RunLoop::main().run(1);
    return actions.size() == 1 ? actions.front() : nullptr;
  };
  // The list names its type because a label and an artwork container share no type that could be
  // deduced.
  for (const auto& view : std::initializer_list<Ref<UIView>>{cell->titleLabel(), cell->artworkContainer()})
    EXPECT_EQ(tap(view), openEpisode);
  const auto text = cell->showLinkInfoLabel();
  const auto pointer = make<UIPointerInteraction>(Weak<UIPointerInteractionDelegate>(cell));
  EXPECT_TRUE(cell->regionFor(*pointer, {5, text->bounds().midY()}, {}));
  EXPECT_FALSE(cell->regionFor(*pointer, {text->bounds().maxX() - 5, text->bounds().midY()}, {}));  // beside the words
  const auto toShow = as<FlowAction>(tap(text));
  ASSERT_TRUE(toShow);
  EXPECT_EQ(toShow->page(), FlowPage::podcast);

  struct Case {
    Link kind;
    int count;
    const char* text;
  };
  // A count of newer or more episodes is told up to 20 and dropped at 21, whereas new episodes
  // still show 500. A plain link to the show ignores its count.
  for (const auto& [kind, count, text] :
       {Case{Link::showTitle, 1, "Jiggly Frogs"}, Case{Link::show, 1, "More Episodes"},
        Case{Link::newerEpisodes, 20, "20 Newer Episodes"}, Case{Link::newerEpisodes, 21, "Newer Episodes"},
        Case{Link::moreEpisodes, 20, "20 More Episodes"}, Case{Link::moreEpisodes, 21, "More Episodes"},
        Case{Link::newEpisodes, 500, "500 New Episodes"}}) {
    link(kind, count);
    // Read with no turn of the run loop after link(), so the new text must reach the cell at once.
    EXPECT_EQ(cell->showLinkInfoLabel()->text(), text);
  }
  cell->applyModel(make<LegacyEpisodeLockup>());  // which lets go of the link, but not for others
  link(Link::showTitle);
  EXPECT_EQ(cell->showLinkInfoLabel()->text(), std::nullopt);
  // A second cell shows that the link still lives for others after the first has dropped it.
  const auto neighbour = make<EpisodeUpNextCollectionViewCell>(CGRect());
  neighbour->configure({}, graph);
  neighbour->applyModel(episode);
  link(Link::show);
  EXPECT_EQ(neighbour->showLinkInfoLabel()->text(), "More Episodes");
}

// One cell shows two episodes in turn, and the answer for the first comes last. If the cell still
// listened to it, the text would end as "first".
TEST_F(UpNextCellsTest, aLateAnswerLeadsNobodyToAnotherShow) {
  struct SlowLibrary : RecordingLibrary {
    Later<Subject<std::optional<ShowLinkInfo>>> showLinkInfo(const std::string& uuid) override {
      // A second question about the same uuid gets the promise already stored, because emplace
      // keeps an existing entry.
      return answers.emplace(uuid, make<Promise<Subject<std::optional<ShowLinkInfo>>>>()).first->second;
    }
    std::map<std::string, Later<Subject<std::optional<ShowLinkInfo>>>> answers;
  };
  const auto slow = make<SlowLibrary>();
  // The cell below gets no graph, so the slow library has to reach it through the shared services,
  // which are replaced before the cell is made.
  auto services = *AppServices::shared();
  services.libraryDataProvider = slow;
  AppServices::setShared(services);
  const auto cell = make<EpisodeUpNextCollectionViewCell>(CGRect());
  for (const auto* uuid : {"first", "second"}) cell->applyModel(testEpisode(uuid, "", uuid));
  for (const auto* uuid : {"second", "first"}) {
    const auto show = make<PodcastDetail>();
    show->setTitle(uuid);
    // The promise is there because applyModel has asked for this uuid.
    slow->answers[uuid]->resolve(make<Combine::CurrentValueSubject<std::optional<ShowLinkInfo>>>(
        ShowLinkInfo{.kind = Link::showTitle, .podcast = show}));
    RunLoop::main().run(0);
  }
  EXPECT_EQ(cell->showLinkInfoLabel()->text(), "second");
}

TEST_F(UpNextCellsTest, leadElsewhereByTitleAndArtworkOnTheMac) {
  // The device changes before open(), so that the page is built for the Mac.
  Device::mac().becomeCurrent();
  open();
  const auto episode = testEpisode("Hands", "Typing.", "1");
  const auto title = make<Action>(), artwork = make<Action>();
  episode->setTitleAction(title);
  episode->setSubtitleAction(artwork);
  page->show({shelf(Kind::episodeUpNext, Orientation::horizontal, {episode})});
  RunLoop::main().run(1);
  const auto cell = as<EpisodeUpNextCollectionViewCell>(page->view->cellForItem(IndexPath(0, 0)));
  for (const auto& view : std::initializer_list<Ref<UIView>>{cell->titleLabel(), cell->summaryLabel(),
                                                             cell->artworkContainer(), cell->showLinkInfoLabel()})
    InputDispatcher::shared().tap(view.get(), CGPoint{10, view->bounds().midY()});
  // Nothing is cleared between the taps, so the actions stand in the order of the views above.
  const auto& actions = page->controller->runner->actions;
  ASSERT_EQ(actions.size(), 4);
  // The first three are compared by identity. The last is made for the link, so the test can check
  // just its type.
  EXPECT_THAT(std::vector(actions.begin(), actions.begin() + 3), testing::ElementsAre(title, title, artwork));
  EXPECT_TRUE(as<FlowAction>(actions.back()));
  // This episode has no title action, so a tap on its title falls back to the click action.
  const auto other = testEpisode("Feet", "Walking.", "2");
  other->setClickAction(make<Action>());
  cell->applyModel(other);
  InputDispatcher::shared().tap(cell->titleLabel().get());
  EXPECT_EQ(actions.back(), other->clickAction());
}

}
}
