/*
 * Checks how play actions become toggles, which number names an episode, what the metrics record
 * and which shared addresses lead to a time. The actions are built by hand or read from small JSON
 * documents, without a player.
 */
#include "AppFamily/MercatorKit/Actions/PlayActions.h"

#include <gtest/gtest.h>

#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {
namespace {

Ref<EpisodeOffer> offer(const std::string& id, EpisodeMediaType mediaType = EpisodeMediaType::audio) {
  const auto offer = make<EpisodeOffer>();
  offer->setOrrinId({id});
  offer->setMediaType(mediaType);
  return offer;
}

TEST(PlayActionsTest, becomePlayPauseActionsButForDocuments) {
  const auto play = make<PlayAction>();
  play->setContentId({"1"});
  // One entry of data is needed here, as markAsSharedContent has nowhere to write without it.
  play->setActionMetrics({{{.fields = {{"eventType", "click"}}}}});
  play->markAsSharedContent();
  EXPECT_EQ(play->episodeIdentifier(), EpisodeStateIdentifier(OrrinId{"1"}));
  // The content number stays 1, so the next line shows that the offer's number goes first.
  play->setEpisodeOffer(offer("2"));
  EXPECT_EQ(play->episodeIdentifier(), EpisodeStateIdentifier(OrrinId{"2"}));
  const auto toggle = as<PlayPauseAction>(play->action());
  ASSERT_TRUE(toggle);
  EXPECT_EQ(toggle->episodeOffer(), play->episodeOffer());
  EXPECT_EQ(toggle->actionMetrics().data.at(0).fields, (JSON{{"eventType", "click"}, {"sharedContent", true}}));

  // The same action turns from a toggle into a plain action just by its offer's media type.
  play->setEpisodeOffer(offer("3", EpisodeMediaType::document));
  EXPECT_EQ(play->action(), play);
  EXPECT_EQ(play->episodeIdentifier(), std::nullopt);
}

TEST(PlayActionsTest, eitherNumberNamesTheEpisode) {
  // The number is given once beside the offer and once inside it. Null stands for a field that is
  // left out, and both ways have to end with 7 in both places.
  const std::pair<JSON, JSON> documents[] = {{"7", JSON::object()}, {nullptr, {{"orrinId", "7"}}}};
  for (const auto& [contentId, offer] : documents) {
    JSON document{{"type", "PlayAction"}, {"episodeOffer", offer}};
    if (!contentId.isNull()) document["contentId"] = contentId;
    JSONContext context;
    const auto play = fromJSON<PlayAction>(document, context).value();
    EXPECT_EQ(play->contentId(), OrrinId{"7"});
    EXPECT_EQ(play->episodeOffer()->orrinId(), OrrinId{"7"});
  }
}

TEST(PlayActionsTest, nameTheStateThatTheUserSaw) {
  const auto play = make<LibraryPlayAction>();
  play->setEpisodeUuid("a");
  play->setForcePlay(false);
  const auto toggle = as<LibraryPlayPauseAction>(play->action());
  ASSERT_TRUE(toggle);
  EXPECT_EQ(toggle->forcePlay(), false);
  toggle->updateMetrics(true);  // without metrics nothing to change
  // Two entries, of which the first alone may get the action type.
  toggle->setActionMetrics({{{}, {}}});
  toggle->updateMetrics(true);
  EXPECT_EQ(toggle->actionMetrics().data.at(0).fields, (JSON{{"actionType", "pause"}}));
  EXPECT_TRUE(toggle->actionMetrics().data.at(1).fields.empty());
}

TEST(PlayActionsTest, readTheTimeFromASharedAddress) {
  // The dash stands for no action. The second case shows that order doesn't matter and that the
  // last "i" wins; the others lack a part, have a time that is negative, no number or too long, or
  // an episode that is no number.
  const struct {
    std::string query, expected;
  } cases[] = {
      {"?i=42&t=90", "42 at 90.0"},
      {"?t=1.5&i=42&i=43", "43 at 1.5"},
      {"?i=42", "-"},
      {"?t=90", "-"},
      {"?i=42&t=-1", "-"},
      {"?i=42&t=nan", "-"},
      {"?i=42&t=1e300", "-"},
      {"?i=x&t=90", "-"},
      {"", "-"},
  };
  for (const auto& [query, expected] : cases) {
    const auto action =
        SeekToTimestampAndPlayAction::fromShareURL(*URL::parse("https://catalogue.example/show" + query));
    EXPECT_EQ(action ? describe(action->episodeId()) + " at " + describe(action->timestamp()) : "-", expected) << query;
  }
}

}
}
