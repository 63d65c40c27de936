/*
 * Tests the heroes of shows and episodes from two sides. Choices such as picture, caption ink and
 * button title are checked on plain values. The rest goes through a test page, where a cell is
 * shown, read out, tapped or painted. The builders make a fully equipped show and episode, from
 * which the tests remove or change single parts. The fixture keeps the page between calls of
 * show(), so a test that needs a fresh cell must reset the page first.
 */
#include <gmock/gmock.h>

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "CorvinaStoreUI/Hero/HeroBackgroundVariant.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "CorvinaStoreUI/Hero/ShowHeroButtonGroup.h"
#include "CorvinaStoreUI/Playback/PlayButton.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Kind = ModernShelf::ItemKind;

// The name ends up in the URL template, by which HeroBackgroundVariant tells an episode's picture
// from the cover. Two artworks of the same name therefore count as the same picture. Without a
// text colour the list still has one entry, which is null.
ArtworkModel artwork(const std::string& name, CGSize size, Ref<UIColor> background = {}, Ref<UIColor> text = {}) {
  return {.urlTemplate = "https://catalogue.example/art/" + name + "/{w}x{h}{c}.{f}",
          .width = size.width,
          .height = size.height,
          .backgroundColor = std::move(background),
          .textColors = {std::move(text)},
          .format = ArtworkFormat::png};
}
// Cover and poster both have a background colour, so where both are given the poster wins and the
// cover isn't used for the background.
ArtworkModel cover() { return artwork("soup-weather", {600, 600}, UIColor::white(0.3, 1)); }
ArtworkModel poster() { return artwork("soup-weather-tall", {1080, 1440}, UIColor::white(0.1, 1)); }

// followState() looks for the id "soup", so a show whose state is tested must be made with it.
Ref<ShowOffer> offerOf(const std::string& show) {
  const auto offer = make<ShowOffer>();
  offer->setOrrinId({show});
  offer->setShowType(ShowType::episodic);
  return offer;
}

// The type sets the id as well, so that trailer and episode are different contents. The offer of
// the show is episodic, which makes the title of a full episode "Latest Episode".
Ref<PlayAction> play(EpisodeType type) {
  const auto offer = make<EpisodeOffer>();
  offer->setOrrinId({type == EpisodeType::trailer ? "trailer" : "episode"});
  offer->setEpisodeType(type);
  offer->setShowOffer(offerOf("soup"));
  const auto action = make<PlayAction>();
  action->setContentId(offer->orrinId());
  action->setEpisodeOffer(offer);
  return action;
}

// A show with all that a hero can display. Tests rely on its values: 4.66 from 1234 ratings is
// expected to be read as "4.7 (1.2K)".
Ref<ShowHero> showHero() {
  const auto hero = make<ShowHero>();
  hero->setIdentifier("soup");
  hero->setOrrinId({"soup"});
  hero->setTitle("Soup Weather");
  hero->setArtwork(cover());
  hero->setUberArtwork(poster());
  hero->setDescriptionText({AttributedString("A show about soup, which is to say about people.")});
  hero->setAverageRating(4.66f);
  hero->setRatingCount(1234);
  hero->setGenreName("Fiction");
  hero->setContentRating(ContentRating::explicit_);
  hero->setPlayEpisodeAction(play(EpisodeType::full));
  hero->setPlayTrailerAction(play(EpisodeType::trailer));
  hero->setClickAction(make<Action>());
  // Names the show that the hero's plus follows; without this action the hero's own id has to do.
  const auto context = make<PodcastContextAction>();
  context->setPodcastOffer(offerOf("soup"));
  hero->setContextAction(context);
  return hero;
}

// It has no artwork of its own, so it appears with the show's large picture until a test sets one.
Ref<LegacyEpisodeLockup> episodeHero() {
  const auto episode = make<LegacyEpisodeLockup>();
  episode->setIdentifier("ladle");
  episode->setOrrinId({"ladle"});
  episode->setTitle("The Ladle");
  episode->setShowTitle("Soup Weather");
  episode->setCaption("Today");
  episode->setSummary(LanguageAwareString{AttributedString("It was lent in 1987, and somebody still has it.")});
  episode->setDuration(1800);
  episode->setIcon(cover());
  episode->setShowUberArtwork(poster());
  episode->setPlayAction(play(EpisodeType::full));
  episode->setClickAction(make<Action>());
  return episode;
}

template <class Hero> Ref<Hero> bare(const std::string& identifier) {  // with next to nothing
  const auto hero = make<Hero>();
  hero->setIdentifier(identifier);
  return hero;
}

// The identifier is fixed, so a test that shows two of these shelves at once gives one of them
// another.
ModernShelf heroShelf(Kind kind, std::vector<ModernShelf::Item> items) {
  ModernShelf shelf;
  shelf.identifier = "heroes";
  shelf.itemPresentation = {.itemKind = kind, .orientation = ModernShelf::ItemPresentation::Orientation::horizontal};
  shelf.items = std::move(items);
  return shelf;
}

struct HeroTest : testing::Test {
  HeroTest() { resetSystem(); }
  ~HeroTest() override {
    // As a member the page would outlive this body, so it is taken down by hand before the system
    // beneath it is reset.
    page.reset();
    resetSystem();
  }
  Ref<UICollectionViewCell> show(const Ref<ShowHero>& hero) { return show(Kind::showHero, hero); }
  Ref<UICollectionViewCell> show(const Ref<LegacyEpisodeLockup>& hero) { return show(Kind::episodeHero, hero); }
  Ref<UICollectionViewCell> show(Kind kind, const ModernShelf::Item& item) {
    // An existing page is kept, so a second call fills it anew instead of starting over. Feature
    // flags and the like are set before a fresh page is made.
    if (!page) page.emplace();
    page->show({heroShelf(kind, {item})});
    // The cell is only looked up after the run loop has had time to bring the items in.
    RunLoop::main().run(2);
    return page->view->visibleCells().front();
  }
  // What a screen reader says, and what it offers to do.
  static std::string spoken(const Ref<UIView>& cell) { return Vellum::combinedLabel(*cell); }
  static std::vector<std::string> offered(const Ref<UIView>& cell) {
    std::vector<std::string> names;
    for (const auto& action : actions(cell)) names.push_back(action.name);
    return names;
  }
  static std::vector<UIAccessibilityCustomAction> actions(const Ref<UIView>& cell) {
    const auto elements = Vellum::accessibilityElements(*cell);
    // heroCard() combines its contents, so a hero must be one element. If there is none, the
    // expectation fails and the empty list avoids calling front() on nothing.
    EXPECT_EQ(elements.size(), 1u);
    return elements.empty() ? std::vector<UIAccessibilityCustomAction>()
                            : elements.front()->accessibilityCustomActions();
  }
  static std::string playTitle(const Ref<UIView>& in) {
    // Searches the view tree and joins the titles it finds. Without a play button the result is
    // empty, and a second button would show up as extra text.
    if (const auto button = as<PlayButton>(in)) return button->buttonState().text;
    std::string title;
    for (const auto& view : in->subviews()) title += playTitle(view);
    return title;
  }
  static void tapLastButton(const Ref<UIView>& cell) {  // the plus, or what stands in its place, as a finger hits it
    InputDispatcher::shared().tap(cell.get(), CGPoint{cell->bounds().width() - 30, cell->bounds().height() - 49});
    RunLoop::main().run(1);
  }
  Ref<ShowStateMachine> followState() {
    // Taken from the page's own graph, so that it is the state the cell sees. The page must exist
    // by now.
    return page->graph->inject<ShowStateController>()->stateMachine(OrrinId{"soup"});
  }
  // The list belongs to the page's runner, so it starts empty with each new page.
  const std::vector<Ref<Action>>& performed() const { return page->controller->runner->actions; }

  std::optional<ShelvesTestPage> page;
};

// Goes through the combinations of own picture, large picture and cover, and checks both the kind
// chosen and where the colour came from.
TEST_F(HeroTest, chooseThePictureThatStandsForThem) {
  const auto color = UIColor::white(0.1, 1);
  // The sizes lie right at the limit: 201 is just large enough for an episode's own picture, 200
  // isn't.
  const auto withColor = artwork("a", {201, 201}, color), withTextColor = artwork("b", {600, 600}, {}, color),
             colorless = artwork("c", {600, 600}), small = artwork("d", {200, 600}, color);
  struct Case {
    std::string name;
    std::optional<ArtworkModel> own, uber, icon;
    // The index within the variant, so it depends on the order in which HeroBackgroundVariant
    // lists its alternatives.
    std::size_t kind;  // cover, large picture of the show, the episode's own
    // The fallback grey that is expected; empty if the colour has to come from an artwork.
    std::optional<CGFloat> grey;
  };
  // In the sixth case, for instance, the large picture is chosen first. Then the episode's own
  // replaces it, as it is 600 wide and has another name than the cover, and since it lacks colours
  // the ground becomes 0.2. In the last case the width of 200 fails, and the cover's text colour
  // suffices for the ground.
  const Case cases[] = {{"nothing", {}, {}, {}, 0, 1.0 / 3},
                        {"a cover without colours", {}, {}, colorless, 0, 1.0 / 3},
                        {"a large picture", {}, withColor, colorless, 1, {}},
                        {"a large picture without background", {}, withTextColor, colorless, 0, 1.0 / 3},
                        {"its own picture", withColor, withColor, colorless, 2, {}},
                        {"its own picture without colours", colorless, withColor, withColor, 2, 0.2},
                        {"its own picture, but no cover", withColor, withColor, {}, 1, {}},
                        {"the cover as its own picture", withColor, {}, withColor, 0, {}},
                        {"a small picture", small, {}, withTextColor, 0, {}}};
  for (const auto& [name, own, uber, icon, kind, grey] : cases) {
    SCOPED_TRACE(name);
    const auto episode = make<LegacyEpisodeLockup>();
    episode->setDedupedEpisodeArtwork(own);
    episode->setShowUberArtwork(uber);
    episode->setIcon(icon);
    const HeroBackgroundVariant variant(*episode);
    EXPECT_EQ(variant.artwork.index(), kind);
    const auto shown = variant.ivoColor.uiColor()->cgColor();
    // Where no grey is expected the comparison is with black and must fail, which shows that the
    // colour isn't the default.
    EXPECT_EQ(shown == UIColor::white(grey.value_or(0), 1)->cgColor(), grey.has_value());
    // Shows have no such picture. For the other cases a show with the same artworks must come to
    // the same choice.
    if (own) continue;
    const auto show = make<ShowHero>();
    show->setUberArtwork(uber);
    show->setArtwork(icon);
    EXPECT_EQ(HeroBackgroundVariant(*show).artwork, variant.artwork);
  }
}

TEST_F(HeroTest, writeCaptionsThatCanBeReadOnEveryColour) {
  const auto faint = heroInk(0.4);
  // On dark blue the faintest ink has contrast enough. On the strong red below, 0.8 and 0.4 stop
  // at 1, so the red part gains little and the ink must become more opaque.
  EXPECT_EQ(heroCaptionInk(Vellum::Color::rgb(0.08, 0.13, 0.24)), faint);
  EXPECT_FALSE(heroCaptionInk(Vellum::Color::rgb(0.8, 0.03, 0.06)) == faint);
}

TEST_F(HeroTest, sayWhatTheirButtonPlays) {
  struct Case {
    std::optional<EpisodeType> type;
    std::optional<ShowType> show;
    std::optional<int> season, episode;
    std::string title;
  };
  using Type = EpisodeType;
  // A trailer is named as such whatever its numbers. Season 0 with an episode number gives just
  // "Play", a season alone is named in full, and in season 1 only the episode counts. A show
  // without a type is treated like a serial one here.
  const Case cases[] = {
      {Type::trailer, ShowType::episodic, 2, 3, "Trailer"},    {{}, ShowType::serial, 2, 3, "Play"},
      {Type::unknown, ShowType::episodic, 2, 3, "Play"},       {Type::full, ShowType::episodic, 2, 3, "Latest Episode"},
      {Type::bonus, ShowType::serial, {}, 3, "Play"},          {Type::full, ShowType::serial, 0, 3, "Play"},
      {Type::full, ShowType::serial, 2024, {}, "Season 2024"}, {Type::full, {}, 2, 1, "S2, E1"},
      {Type::full, ShowType::serial, 1, 1, "First Episode"},   {Type::full, ShowType::serial, 1, 7, "Episode 7"}};
  for (const auto& [type, show, season, episode, title] : cases) {
    const auto offer = make<EpisodeOffer>();
    offer->setEpisodeType(type);
    offer->setSeasonNumber(season);
    offer->setEpisodeNumber(episode);
    offer->setShowOffer(offerOf("soup"));
    // offerOf() has made the show episodic, so the type is overwritten even when the case has
    // none.
    offer->showOffer()->setShowType(show);
    EXPECT_EQ(playButtonTitle(*offer), title);
  }
}

// Walks through following, unfollowing and following again on one cell, to see that it keeps up
// with the state without being shown anew.
TEST_F(HeroTest, followTheirShowAndThenOfferItsMenu) {
  const auto cell = show(showHero());
  // Before following, the line has rating and genre. Afterwards "Following" takes the place of the
  // genre, and the title changes from the trailer to the latest episode.
  EXPECT_THAT(spoken(cell), AllOf(HasSubstr("★ 4.7 (1.2K) · FICTION · 🄴"), Not(HasSubstr("Following"))));
  EXPECT_THAT(offered(cell), ElementsAre("Play", "Follow Show"));
  EXPECT_EQ(playTitle(cell), "Trailer");
  tapLastButton(cell);
  EXPECT_TRUE(followState()->currentState().isSubscribed());
  EXPECT_THAT(spoken(cell), AllOf(HasSubstr("Following"), Not(HasSubstr("FICTION"))));
  EXPECT_THAT(offered(cell), ElementsAre("Play", "More Actions"));
  EXPECT_EQ(playTitle(cell), "Latest Episode");
  // Following changes the state directly and doesn't pass through the action runner.
  EXPECT_THAT(performed(), ElementsAre());

  // The change comes from outside the cell this time, as if the show had been unfollowed
  // elsewhere.
  followState()->transition({ShowState::NotFollowed()});
  RunLoop::main().run(1);
  EXPECT_THAT(offered(cell), ElementsAre("Play", "Follow Show"));
  // Runs both actions offered, play and follow. Only playing reaches the runner, hence the one
  // action counted below; the tap on the card then adds the second.
  for (const auto& action : actions(cell)) action.handler();
  RunLoop::main().run(1);
  EXPECT_TRUE(followState()->currentState().isSubscribed());
  EXPECT_EQ(performed().size(), 1u);
  InputDispatcher::shared().tap(cell.get());
  EXPECT_EQ(performed().size(), 2u);
}

TEST_F(HeroTest, lightTheirPlusByTheColourOfTheCard) {
  const auto hero = showHero();
  // A background with far more red than blue, so that its influence on the plus can be measured.
  hero->setUberArtwork(artwork("soup-weather-tall", {1080, 1440}, UIColor::rgb(0.4, 0.1, 0)));
  const auto cell = show(hero);
  const Painting painting("hero plus", page->window->bounds().size,
                          [&](CGContext& context) { page->window->paint(context); });
  // The painting is of the whole window, so the point is converted from the cell to the window.
  const auto button = cell->convertTo(CGPoint{cell->bounds().width() - 30, cell->bounds().height() - 30}, nullptr);
  CGColor brightest;
  // Scans 20 points across the button in half steps and keeps the colour with the most red, which
  // should lie on the plus and not on its ground.
  for (CGFloat x = -10; x < 10; x += 0.5) {
    const auto color = painting.color({button.x + x, button.y});
    if (color.red > brightest.red) brightest = color;
  }
  // White or grey would have equal parts; the margin demands a visible tint.
  EXPECT_GT(brightest.red, brightest.blue + 0.05);
}

TEST_F(HeroTest, doWithoutWhatTheCatalogueLeavesOut) {
  auto hero = showHero();
  // An action without an offer mustn't count as a trailer, so the button falls back to the
  // episode.
  hero->setPlayTrailerAction(make<PlayAction>());  // of nothing
  hero->setPlayEpisodeAction(as<PlayAction>(hero->playEpisodeAction())->action());  // plays and pauses
  hero->setContextAction(nullptr);
  auto cell = show(hero);
  EXPECT_EQ(playTitle(cell), "Latest Episode");
  tapLastButton(cell);
  // With the context action gone, the show is found by the hero's own id.
  EXPECT_TRUE(followState()->currentState().isSubscribed()) << "by its number";

  hero = bare<ShowHero>("feed");
  const auto feed = make<PodcastContextAction>();
  // This offer has no id, only a feed address, and following must still work.
  feed->setPodcastOffer(make<ShowOffer>());
  feed->podcastOffer()->setFeedUrl(URL::parse("https://feeds.example/soup"));
  hero->setContextAction(feed);
  cell = show(hero);
  tapLastButton(cell);
  EXPECT_THAT(spoken(cell), HasSubstr("Following")) << "by its feed";

  hero = bare<ShowHero>("bare");
  hero->setTitle("Soup Weather");
  cell = show(hero);
  // The name is drawn in front as well, but must be read only once, by the background.
  EXPECT_EQ(spoken(cell), "Soup Weather");
  const Painting painting("bare hero", page->window->bounds().size,
                          [&](CGContext& context) { page->window->paint(context); });
  // The inset keeps the card's light edge out of the search. Only the left half is scanned,
  // because the name stands on the leading side.
  const auto inside = cell->convertTo(cell->bounds().insetBy(20, 20), nullptr);
  CGFloat brightest = 0;
  for (auto x = inside.minX(); x < inside.midX(); x++)
    for (auto y = inside.minY(); y < inside.maxY(); y++) brightest = std::max(brightest, painting.color({x, y}).red);
  // Without artwork the ground is a grey of 1/3, so a value this high has to come from the white
  // letters.
  EXPECT_GT(brightest, 0.9) << "its name, since no picture has it";
}

TEST_F(HeroTest, markEpisodesForSubscribersAtTheRim) {
  const auto hides = "episodeHeroHideSubBadgeForPaidShowWhenEntitled";
  struct Case {
    ZTEpisodeEntitlementState entitlement;
    std::optional<DisplayType> show;
    bool hidesWhenEntitled, isMarked;
  };
  using State = ZTEpisodeEntitlementState;
  // The flag hides the mark only if the listener is entitled and the show is known to be paid.
  // With an unknown type, or without entitlement, the mark stays.
  const Case cases[] = {{State::none, DisplayType::paid, false, false},
                        {State::entitled, DisplayType::paid, false, true},
                        {State::entitled, DisplayType::paid, true, false},
                        {State::entitled, {}, true, true},
                        {State::notEntitled, DisplayType::paid, true, true}};
  for (const auto& [entitlement, type, hidesWhenEntitled, isMarked] : cases) {
    // Flag and page are renewed before the cell is made, so no case sees the cell of the one
    // before.
    FeatureFlags::set("Corvina", hides, hidesWhenEntitled);
    page.reset();
    const auto episode = episodeHero();
    episode->setEpisodeEntitlementState(entitlement);
    episode->setShowDisplayType(type);
    // The mark is looked for in what is read out, so this also shows that the label in the rim
    // reaches screen readers.
    EXPECT_EQ(spoken(show(episode)).find("SUBSCRIBER EDITION") != std::string::npos, isMarked);
  }
}

TEST_F(HeroTest, runTheActionOfTheTitleOnlyWhereItIsTried) {
  const auto episode = episodeHero();
  const auto titleAction = make<Action>();
  // With the flag off the title's action is ignored, and with the flag on but no such action the
  // tap has to fall back to the card's click action.
  for (const auto& [isTried, action] : {std::pair(false, titleAction), {true, titleAction}, {true, nullptr}}) {
    FeatureFlags::set("Corvina", "episodeHeroTapToPlayTest", isTried);
    // The episode is used for all cases, so this also clears the action of the one before.
    episode->setTitleAction(action);
    page.reset();
    const auto cell = show(episode);
    // A point near the leading edge, in the part of the card where the title is expected.
    InputDispatcher::shared().tap(cell.get(), CGPoint{40, cell->bounds().height() * 0.6});
    RunLoop::main().run(1);
    EXPECT_THAT(performed(), ElementsAre(isTried && action ? action : episode->clickAction()));
  }
}

// Sizes measured in the narrow window, such as that of the text in the rim, mustn't survive the
// way back to the wide one.
TEST_F(HeroTest, lookTheSameAfterTheWindowWasNarrow) {
  const auto shelves = {heroShelf(Kind::showHero, {showHero()}), heroShelf(Kind::episodeHero, {episodeHero()})};
  for (const auto& shelf : shelves) {
    page.reset();
    page.emplace();
    page->turn(Device::tablet());
    page->show({shelf});
    const auto picture = [&](const std::string& name) {
      // Layout needs time to settle after the turn, and only then is it painted. The canvas has
      // the tablet's size in each case, so that the pictures can be compared.
      RunLoop::main().run(2);
      return Painting(name, Device::tablet().size, [&](CGContext& context) { page->window->paint(context); });
    };
    const auto before = picture("hero before");
    page->turn(Device::phone());
    // Proves that the narrow window did change the look; otherwise the last comparison would say
    // nothing.
    EXPECT_FALSE(picture("hero in a narrow window") == before);
    page->turn(Device::tablet());
    EXPECT_TRUE(picture("hero after") == before);
  }
}

// Fills a cell with everything, then with almost nothing, and compares it with a cell that never
// held more.
TEST_F(HeroTest, keepNothingOfTheItemBefore) {
  const auto paid = episodeHero();
  // Gives the episode its mark, so that rim and label are among the things that must vanish.
  paid->setEpisodeEntitlementState(ZTEpisodeEntitlementState::notEntitled);
  struct Case {
    Kind kind;
    ModernShelf::Item full, other, bare;
  };
  const Case cases[] = {
      {Kind::showHero, showHero(), bare<ShowHero>("other"), bare<ShowHero>("bare")},
      {Kind::episodeHero, paid, bare<LegacyEpisodeLockup>("other"), bare<LegacyEpisodeLockup>("bare")}};
  for (const auto& [kind, full, other, bare] : cases) {
    const auto picture = [&](const std::string& name) {
      return Painting(name, page->window->bounds().size, [&](CGContext& context) { page->window->paint(context); });
    };
    page.reset();
    const auto cell = show(kind, full);
    show(kind, other);
    // The third item has to land in the first one's cell. If it didn't, nothing would have been
    // reused and the comparison below would be empty.
    ASSERT_EQ(show(kind, bare), cell);
    const auto reused = picture("hero filled again");
    // A new page brings a new cell, which shows the bare item as it looks without any past.
    page.reset();
    show(kind, bare);
    EXPECT_TRUE(reused == picture("hero as new"));
  }
}

// Shows four kinds of card at once: a show with a large picture, one with its cover on colour, a
// marked episode with the show's picture, and an episode with its own.
TEST_F(HeroTest, inEachForm) {
  const auto plain = showHero();
  plain->setIdentifier("plain");
  plain->setUberArtwork({});
  const auto paid = episodeHero(), own = episodeHero();
  paid->setEpisodeEntitlementState(ZTEpisodeEntitlementState::notEntitled);
  own->setIdentifier("own");
  own->setDedupedEpisodeArtwork(artwork("soup-weather-5", {600, 600}, UIColor::white(0.2, 1)));
  auto episodes = heroShelf(Kind::episodeHero, {paid, own});
  // Both shelves are on one page and so need different identifiers.
  episodes.identifier = "episodes";
  showInEachForm(
      "heroes",
      [&](const Ref<UIWindow>& window) {
        page.emplace();
        // The page's own window steps aside and its controller moves into the window of the form
        // under test. The view gets its frame before the shelves are shown, so that they are laid
        // out for that size from the start.
        page->window->setHidden(true);
        window->setRootViewController(page->controller);
        page->view->setFrame(page->controller->view()->bounds());
        page->show({heroShelf(Kind::showHero, {showHero(), plain}), episodes});
      },
      [](const Ref<UIWindow>& window, const std::string& form) {
        // No text may be cut off, whatever the form; its name is added to the failure.
        EXPECT_THAT(cutTexts(*window), ElementsAre()) << form;
      });
}

}
}
