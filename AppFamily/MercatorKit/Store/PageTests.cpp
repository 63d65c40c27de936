/*
 * Builds page documents as JSON, reads them with fromJSON and compares the resulting models, and
 * the incidents noted on the way, with what is expected. The fixture resets the family before a
 * test and passes its one context to the reads. A test that looks at the incidents of several
 * documents one by one therefore assigns a fresh context before each read. Locations name the
 * place in the document, not in the finished page.
 */
#include "AppFamily/MercatorKit/Store/Page.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/LongDescription.h"
#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/MercatorKit/Models/Review.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/Testing.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Anything but an array is wrapped as the only item, so a test can pass a single object, as the
// "showUber" shelf with a title and a description does.
JSON shelf(const std::string& identifier, const std::string& kind, JSON items) {
  if (!items.isArray()) items = JSON::array({std::move(items)});
  return {{"identifier", identifier}, {"itemKind", kind}, {"items", std::move(items)}};
}

struct PageTest : testing::Test {
  PageTest() { resetFamily(); }
  // Gives null when the document makes no page; the reasons are then in context.
  Ref<Page> read(JSON shelves, JSON others = JSON::object()) {
    others.update({{"id", "test"}, {"shelves", std::move(shelves)}});
    const auto page = fromJSON<Page>(others, context);
    return page ? page.value() : nullptr;
  }
  std::vector<std::string> locations() const {
    std::vector<std::string> locations;
    for (const auto& incident : context.incidents) locations.push_back(incident.location);
    return locations;
  }
  JSONContext context;
};

// The first item names no type and gets its class from the shelf's kind, while the second names
// LegacyEpisodeLockup and becomes that in the same shelf.
TEST_F(PageTest, readsItemsOfTheClassOfTheirKindWithTheirActions) {
  const auto page = read(
      {shelf("new", "largeLockup",
             {{{"identifier", "1"},
               {"title", "Night Trains"},
               {"icon",
                {{"urlTemplate", "https://catalogue.example/art/1/{w}x{h}{c}.{f}"}, {"backgroundColor", "#203040"}}},
               {"clickAction", {{"type", "FlowAction"}, {"page", "library"}}}},
              {{"type", "LegacyEpisodeLockup"}, {"title", "The Sleeper"}, {"duration", 1800}}})},
      {{"title", "Browse"}, {"flowPage", "topLevelPage"}});
  ASSERT_TRUE(page);
  EXPECT_THAT(context.incidents, IsEmpty());
  EXPECT_EQ(page->flowPage(), FlowPage::topLevelPage);
  const auto& items = page->shelves().at(0).items;
  ASSERT_THAT(items, SizeIs(2));
  const auto show = as<LegacyLockup>(items[0]);
  EXPECT_EQ(show->title(), "Night Trains");
  EXPECT_EQ(as<FlowAction>(show->clickAction())->page(), FlowPage::library);
  EXPECT_EQ(as<LegacyEpisodeLockup>(items[1])->duration(), 1800);
}

TEST_F(PageTest, theKindOfAShelfSaysWhetherItsLockupsAreEpisodesOrChannels) {
  // Reads a page with one shelf of one item and returns that item; at() throws if the shelf or the
  // item was dropped.
  const auto first = [&](const std::string& kind, const JSON& item) {
    return read({shelf("a", kind, {item})})->shelves().at(0).items.at(0);
  };
  EXPECT_TRUE(as<LegacyEpisodeLockup>(first("episodeSearchResult", {{"identifier", "1"}})));
  EXPECT_TRUE(as<LegacyChannelLockup>(first("channelSearchResult", {{"identifier", "1"}})));
  // This kind doesn't make an untyped item an episode; the same item with a type of its own is
  // one, as the next check shows.
  EXPECT_FALSE(as<LegacyEpisodeLockup>(first("topSearchResult", {{"identifier", "1"}})));
  EXPECT_TRUE(
      as<LegacyEpisodeLockup>(first("topSearchResult", {{"identifier", "1"}, {"type", "LegacyEpisodeLockup"}})));
  EXPECT_THAT(context.incidents, IsEmpty());
}

// The menu's item has just a number and no type, so its class has to come from what surrounds the
// button: for the page's buttons from the shelves, as Page::read arranges, and for a header's
// buttons from that header.
TEST_F(PageTest, aMenuBelongsToWhatThePageShows) {
  const auto buttons = JSON::array({{{"kind", "contextMenu"}, {"item", {{"orrinId", 7}}}}});
  const auto itemOf = [](const std::vector<HeaderButtonItem>& buttons) {
    return std::get<HeaderButtonItem::ContextMenu>(buttons.at(0).type).model;
  };
  const auto item = [&](const std::string& header, const JSON& fields) {
    return itemOf(read({shelf("a", header, {fields})}, {{"headerButtonItems", buttons}})->headerButtonItems());
  };
  EXPECT_TRUE(dynamic_cast<LegacyEpisodeLockup*>(item("episodeUber", {{"title", "The Sleeper"}}).get()));
  EXPECT_TRUE(dynamic_cast<LegacyChannelLockup*>(item("channelUber", {{"title", "Lanternfold"}}).get()));
  // Compares the exact class, so a class derived from LegacyLockup would fail here, where a cast
  // would let it through.
  EXPECT_EQ(typeid(*item("showUber", {{"title", "Night Trains"}})), typeid(LegacyLockup));
  // Now the buttons are in the shelf's item and the page has none, so it is the header's own
  // reading that must choose the episode class.
  const auto wide = read({shelf("a", "episodeHeaderHorizontal", {{{"headerButtonItems", buttons}}})});
  const auto header = as<EpisodeHeader>(wide->shelves().at(0).items.at(0));
  EXPECT_TRUE(dynamic_cast<LegacyEpisodeLockup*>(itemOf(header->headerButtonItems()).get()));
  EXPECT_THAT(context.incidents, IsEmpty());
}

// Items without an identifier get one from their content and, among equal ones, from their turn.
// In "one, two, one" the first and the last differ although they say the same. In "two, one, one"
// the same three identifiers come back in the order 1, 0, 2, so an item that moves keeps its
// identifier.
TEST_F(PageTest, tellsItemsApartByWhatTheySay) {
  const auto identifiers = [&](const JSON& items) {
    std::vector<std::string> identifiers;
    const auto page = read({shelf("a", "largeLockup", items)});
    for (const auto& item : page->shelves().at(0).items) identifiers.push_back(item->identifier());
    return identifiers;
  };
  const JSON one = {{"title", "One"}}, two = {{"title", "Two"}};
  const auto order = identifiers({one, two, one}), other = identifiers({two, one, one});
  EXPECT_THAT(other, ElementsAre(order[1], order[0], order[2]));
  EXPECT_NE(order[0], order[2]);

  // The identifier is fixed, so the subtitle is all that can make two versions differ.
  const auto version = [&](const std::string& subtitle) {
    const JSON item = {{"identifier", "1"}, {"subtitles", {subtitle}}};
    return read({shelf("a", "largeLockup", {item})})->shelves().at(0).items.at(0)->version();
  };
  // Versions ignore the content unless the context asks for it. StoreDataProvider::loadPage does
  // ask, so a page loaded again shows which of its items have changed.
  EXPECT_EQ(version("1 new episode"), version("2 new episodes"));
  context.tellsVersionsApart = true;  // as on pages that may be loaded again
  EXPECT_NE(version("1 new episode"), version("2 new episodes"));
}

// Three sizes of mistake: a wrong item costs the item, an unknown kind costs the shelf, and a
// wrong field costs the field. Each is reported a single time, at the smallest place that is
// wrong.
TEST_F(PageTest, reportsOnceAndDropsWhatDoesNotFit) {
  const auto page =
      read({shelf("a", "largeLockup", {{{"title", "stays"}}, {{"type", "Paragraph"}, {"text", "no lockup"}}}),
            shelf("b", "hologram", {{{"title", "unknown"}}}),
            shelf("c", "episode", {{{"title", "without length"}, {"duration", "an hour"}}})});
  ASSERT_TRUE(page);
  EXPECT_THAT(locations(), ElementsAre("shelves[0].items[1]", "shelves[1].itemKind", "shelves[2].items[0].duration"));
  // Shelves "a" and "c" are left, so index 1 is now "c", though its incident above says
  // shelves[2], its place in the document.
  ASSERT_THAT(page->shelves(), SizeIs(2));
  EXPECT_THAT(page->shelves()[0].items, SizeIs(1));
  EXPECT_EQ(as<LegacyEpisodeLockup>(page->shelves()[1].items.at(0))->duration(), std::nullopt);
}

// The same text comes in three forms. Markup is interpreted in the one whose kind is "attributed";
// the plain one and the bare string keep their tags and entities as characters.
TEST_F(PageTest, readsTheMarkupOfParagraphs) {
  const std::string zeml = "<b>Night</b> &amp; fog";
  const auto page =
      read({shelf("a", "paragraph",
                  {{{"text", {{"kind", "attributed"}, {"content", zeml}}}},
                   {{"text", {{"kind", "plain"}, {"content", zeml}}}},
                   {{"text", zeml}}}),
            shelf("b", "showUber", {{"title", "Night Trains"}, {"description", zeml + "<br><br><br>ö"}})});
  ASSERT_TRUE(page);
  std::vector<std::string> texts;
  for (const auto& item : page->shelves()[0].items) texts.push_back(as<Paragraph>(item)->text().content.string());
  EXPECT_THAT(texts, ElementsAre("Night & fog", zeml, zeml));
  const auto header = as<ShowHeader>(page->shelves()[1].items[0]);
  // The three breaks shrink to one here, but to two in the full description behind the action, so
  // one field gives two different texts.
  EXPECT_EQ(header->richDescription(Fonts::body(), Fonts::bodyEmph())->string(), "Night & fog\nö");
  const auto more = header->fullDescriptionAction();
  const auto& description = more->pageDataAs<LongDescription>()->paragraph()->text().content;
  EXPECT_EQ(description.string(), "Night & fog\n\nö");
  // Index 0 is the N of "Night", which stands inside the bold element and so must have the
  // emphasized font.
  EXPECT_EQ(*valueOf<Ref<UIFont>>(description.text.attributes(0), NSAttributedStringKey::font), Fonts::bodyEmph());
}

// The text has two paragraphs, an entity, a line break that means nothing in markup, and the byte
// C3 without the byte that UTF-8 requires after it. None of this counts as a mistake.
TEST_F(PageTest, showsTextsAsTheyAreMeant) {
  const std::string messy = "<p>Tom &amp;\n Jerry</p><p>caf\xC3</p>";
  const auto page = read({shelf("a", "reviews", {{{"title", messy}, {"body", messy}}}),
                          shelf("b", "showHero", {{{"title", messy}, {"description", messy}}}),
                          shelf("c", "episode", {{{"subtitles", {messy}}, {"summary", messy}}})});
  EXPECT_THAT(context.incidents, testing::IsEmpty());
  const auto review = as<Review>(page->shelves().at(0).items.at(0));
  // What is shown as a line gets a space between the paragraphs, while the review's body below
  // keeps an empty line there. The broken byte becomes U+FFFD in both.
  const std::string line = "Tom & Jerry caf\uFFFD";
  EXPECT_EQ(review->title(), line);
  EXPECT_EQ(review->body(), "Tom & Jerry\n\ncaf\uFFFD");
  const auto hero = as<ShowHero>(page->shelves().at(1).items.at(0));
  EXPECT_EQ(hero->title(), line);
  EXPECT_EQ(rowText(hero->descriptionText())->string(), line);
  const auto episode = as<LegacyEpisodeLockup>(page->shelves().at(2).items.at(0));
  EXPECT_THAT(episode->subtitles(), testing::Optional(ElementsAre(line)));
  EXPECT_EQ(rowText(episode->summary())->string(), line);
}

// Each in place of the value of "body", "rating" or another field of a review.
TEST_F(PageTest, leavesFieldsAloneThatAreNoUse) {
  // Each case gives the fields of one review and the place, relative to that review, of the single
  // incident it must cause. The ratings fail by sign, by size, by being far too large for an
  // integer and by having a fraction. In menuChildren the number 1 is reported and the action
  // after it is not. For artwork a path without a host is refused, both as a string and as a
  // template.
  const std::pair<JSON, std::string> cases[] = {
      {{{"rating", -1}}, "rating"},
      {{{"rating", 6}}, "rating"},
      {{{"rating", 1e300}}, "rating"},
      {{{"rating", 4.5}}, "rating"},
      {{{"body", {{"text", "an object"}}}}, "body"},
      {{{"isExpanded", 1}}, "isExpanded"},
      {{{"clickAction", {{"type", "FlowAction"}, {"page", "nowhere"}}}}, "clickAction.page"},
      {{{"clickAction", {{"type", "NoSuchAction"}}}}, "clickAction"},
      {{{"clickAction", {{"type", "Action"}, {"artwork", "/art/1.png"}}}}, "clickAction.artwork"},
      {{{"clickAction", {{"type", "Action"}, {"artwork", {{"urlTemplate", "art/1.png"}}}}}}, "clickAction.artwork"},
      {{{"clickAction", {{"menuChildren", {1, {{"type", "Action"}}}}}}}, "clickAction.menuChildren[0]"},
      {{{"impressionMetrics", {{"fields", JSON::object()}}}}, "impressionMetrics"},
  };
  for (const auto& [fields, field] : cases) {
    // Without this the locations would include those of the cases before.
    context = {};
    const auto page = read({shelf("a", "reviews", {fields})});
    ASSERT_TRUE(page);
    // The shelf is still there, and since Page::read drops empty ones, the review has survived the
    // loss of its field.
    EXPECT_THAT(page->shelves(), SizeIs(1));
    EXPECT_THAT(locations(), ElementsAre("shelves[0].items[0]." + field)) << fields;
  }
  // The counterpart to the artwork refused above: a full address, one without a scheme, one that
  // merely begins with www, embedded data, a symbol and a bare word all pass without an incident.
  for (const auto* picture : {"https://a.example/{w}x{h}.{f}", "//a.example/1.png", "www.a.example/1.png",
                              "data:image/png;base64,a/", "symbol://play", "lighthouse"}) {
    context = {};
    read({shelf("a", "reviews", {{{"clickAction", {{"type", "Action"}, {"artwork", picture}}}}})});
    EXPECT_THAT(context.incidents, IsEmpty()) << picture;
  }
}

TEST_F(PageTest, namesWhatButtonsLack) {
  // The offer has a length but no number, so the episode to play must be found in the item around
  // the action.
  const JSON play{{"type", "PlayAction"}, {"episodeOffer", {{"duration", 60}}}};
  // Some items can supply that number and others can't. In "b" the second episode has 7 and the
  // first has nothing; in "c" the header has 7 itself; in "d" the first header gets it from
  // episodeToPlay and the second has none.
  const auto page = read(
      {shelf("a", "tapToRate", {{{"rateAction", {{"url", "https://catalogue.example/rate"}}}}}),
       shelf("b", "episode", {{{"playAction", play}}, {{"orrinId", 7}, {"playAction", play}}}),
       shelf("c", "episodeHeaderHorizontal", {{{"orrinId", 7}, {"primaryButtonAction", play}}}),
       shelf("d", "showUber",
             {{{"episodeToPlay", {{"orrinId", 7}}}, {"primaryButtonAction", play}}, {{"primaryButtonAction", play}}}),
       shelf("e", "showHero",
             {{{"title", "Soup"},
               {"orrinId", 6},
               {"playTrailerAction", play},
               {"contextAction", {{"type", "PodcastContextAction"}, {"podcastOffer", {{"showType", "serial"}}}}}}}),
       shelf("f", "showcase", {{{"playAction", play}}}),
       shelf("g", "highlightItem", {{{"title", "Soup"}, {"playAction", play}}})});
  // These are the items with a button that lacks something; those that could supply the 7 are
  // absent. The hero is listed in spite of its orrinId 6, which does reach its podcastOffer, as
  // the last check shows.
  EXPECT_THAT(locations(), ElementsAre("shelves[0].items[0]", "shelves[1].items[0]", "shelves[3].items[1]",
                                       "shelves[4].items[0]", "shelves[5].items[0]", "shelves[6].items[0]"));
  const auto number = EpisodeStateIdentifier(OrrinId{"7"});  // the item's own does
  const auto lockup = as<LegacyEpisodeLockup>(page->shelves().at(1).items.at(1));
  const auto header = as<EpisodeHeader>(page->shelves().at(2).items.at(0));
  const auto show = as<ShowHeader>(page->shelves().at(3).items.at(0));
  // Three ways to the same episode: the lockup's own number, the header's own number, and that of
  // the show's episodeToPlay.
  for (const auto& action : {lockup->playAction(), header->primaryButtonAction(), show->primaryButtonAction()})
    EXPECT_EQ(as<PlayEpisodeActionModel>(action)->episodeIdentifier(), number);
  const auto hero = as<ShowHero>(page->shelves().at(4).items.at(0));
  EXPECT_EQ(as<PodcastContextAction>(hero->contextAction())->podcastOffer()->number(), OrrinId{"6"});
}

// The first shelf keeps one of two items called "1", the second shelf repeats the name "a", and
// "b" has no items.
TEST_F(PageTest, leavesOutRepeatedAndEmptyShelvesAndItems) {
  const auto page = read({shelf("a", "brick", {{{"identifier", "1"}}, {{"identifier", "1"}}}),
                          shelf("a", "brick", {JSON::object()}), shelf("b", "brick", JSON::array())});
  ASSERT_THAT(page->shelves(), SizeIs(1));
  EXPECT_THAT(page->shelves()[0].items, SizeIs(1));
  // One incident for the repeated item and one for the repeated shelf; the empty shelf goes
  // without a report.
  EXPECT_THAT(context.incidents, SizeIs(2));
}

// A thousand entries stand for a list without end. Reading must stop at a limit and say so once
// per list, not once for each entry left over.
TEST_F(PageTest, readsOnlyTheBeginningOfWhatIsEndless) {
  auto buttons = JSON::array(), items = JSON::array();
  for (int count = 0; count < 1000; ++count) {
    buttons.push_back({{"kind", "edit"}});
    items.push_back(JSON::object());
  }
  const auto page =
      read({shelf("a", "episodeHeaderHorizontal", {{{"identifier", "1"}, {"headerButtonItems", buttons}}})},
           {{"headerButtonItems", buttons}});
  EXPECT_THAT(page->headerButtonItems(), SizeIs(mostHeaderButtons));
  EXPECT_THAT(as<EpisodeHeader>(page->shelves().at(0).items.at(0))->headerButtonItems(), SizeIs(mostHeaderButtons));
  // The item's list comes first because Page::read reads the shelves before the page's own header
  // buttons.
  EXPECT_THAT(locations(), ElementsAre("shelves[0].items[0].headerButtonItems", "headerButtonItems"));
  // The context isn't renewed before this read, and a thousand empty heroes bring far more
  // mistakes than it takes. It ends at 101 entries, the last of which says that there are more.
  read({shelf("a", "showHero", items)});
  ASSERT_THAT(context.incidents, SizeIs(101)) << "mistakes";
  EXPECT_EQ(context.incidents.back().message, "There are more mistakes, from here on");
}

TEST_F(PageTest, isNoneWithoutIdOrShelvesAndSurvivesEndlessNesting) {
  // In turn: no id, no shelves, an id that is a number instead of text, and a document that isn't
  // an object. Each must give one incident and no page.
  for (const JSON& document : {JSON{{"shelves", JSON::array()}}, JSON{{"id", "a"}},
                               JSON{{"id", 1}, {"shelves", JSON::array()}}, JSON::array()}) {
    context = {};
    EXPECT_FALSE(fromJSON<Page>(document, context)) << document;
    EXPECT_THAT(context.incidents, SizeIs(1)) << document;
  }
  // Built from the inside out: each round puts the action so far into an array in a new object.
  // 250 rounds make 500 levels around the innermost object, and the page, its shelves, the shelf
  // and its items add four, so the whole is 505 deep and stays under the limit.
  JSON action = JSON::object();
  for (int level = 0; level < 250; ++level) {  // two each: more than 512 aren't even parsed
    JSON parent{{"menuChildren", JSON::array()}};
    // Moving spares a copy of the whole nest in every round; action is empty-handed until the next
    // line assigns the new parent.
    parent["menuChildren"].push_back(std::move(action));
    action = std::move(parent);
  }
  EXPECT_TRUE(read({shelf("a", "linkList", {std::move(action)})}));
}

}
}
