/*
 * Builds the caption line above an episode's title from facts that its source gives anew at each
 * call. The context decides whether a play state, or numbers and remaining time, join the date.
 * Helpers give empty text for what they can't say, and concatenate() drops it before joining the
 * rest. init() has to come before any caption is asked for, since it sets the source.
 */
#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"

#include <chrono>

#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Durations.h"
#include "Platform/Foundation/Format.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::CorvinaFoundation {

static std::string text(const std::string& key) { return Bundle::main()->localizedString(key); }

// NaN fails the comparison, so it gives no length, just like zero and negative values.
static std::optional<std::string> lengthOf(double seconds) { return seconds > 0 ? lengthText(seconds) : std::nullopt; }

static std::string timeLeftText(double seconds) {
  const auto length = lengthOf(seconds);
  // Without a length the format isn't used at all, or its words would stand there with no time.
  return length ? localizedFormatted(text("EPISODE_TIME_LEFT_FORMAT"), *length) : "";
}

static std::string numberText(const EyebrowFacts& facts) {
  // Comes before the numbers, so a trailer with a season number is still just called a trailer.
  if (facts.type == EpisodeType::trailer) return text("TRAILER_EPISODE");
  // 0 stands for a missing number, which the other overload leaves out.
  return numberText(facts.seasonNumber.value_or(0), facts.episodeNumber.value_or(0));
}

static std::string playStateText(const EpisodePlayState& state, const EyebrowFacts& facts) {
  // A function and not a value, so the length is worded only for the states that show it.
  const auto duration = [&] { return lengthOf(facts.duration.value_or(0)).value_or(""); };
  return match(
      state.value, [](const EpisodePlayState::Preparing&) { return text("EPISODE_CAPTION_NOW_PLAYING"); },
      [](const EpisodePlayState::Current& current) {
        return text(current.isPaused ? "EPISODE_CAPTION_NOW_PLAYING_PAUSED" : "EPISODE_CAPTION_NOW_PLAYING");
      },
      [&](const EpisodePlayState::Started& started) {
        // 1800 s into 3900 s leaves 2100 s, worded as 35m left. If the position has reached the
        // duration, nothing is left and the full length from the facts is shown instead.
        const auto left = timeLeftText(started.duration - started.position);
        return left.empty() ? duration() : left;
      },
      [](const EpisodePlayState::Played&) { return text("EPISODE_PLAYED_TITLE"); },
      [&](const auto&) { return duration(); });
}

void EyebrowBuilder::init(Ref<EyebrowBuilderSource> episode) { init(std::move(episode), {}); }

void EyebrowBuilder::init(Ref<EyebrowBuilderSource> episode, Options options) {
  episode_ = std::move(episode);
  options_ = std::move(options);
}

std::optional<std::string> EyebrowBuilder::caption() const { return caption(options_.context); }

std::optional<std::string> EyebrowBuilder::caption(const ListContext& context) const {
  const auto facts = episode_->eyebrowFacts();
  std::vector<std::string> elements;
  // The order of the pushes is the order in the caption: symbol, date, what the context adds,
  // badge. Missing values go in as empty text.
  if (facts.isExplicit) elements.push_back(options_.explicitSymbol.value_or(""));
  elements.push_back(facts.date.value_or(""));
  match(
      context, [](const Single&) {},
      [&](const EpisodeHeaderSubtitle& subtitle) {
        elements.push_back(numberText(facts));
        // The time comes from the context here, not from the facts or a play state.
        elements.push_back(timeLeftText(subtitle.remainingTime.value_or(0)));
      },
      [&](const auto& list) { elements.push_back(playStateText(list.playState, facts)); });
  if (options_.showsSubscriptionBadge && !options_.hostingViewHasLimitedSpace)
    elements.push_back(subscriptionBadge().value_or(""));
  return concatenate(elements, options_.uppercase);
}

std::optional<std::string> EyebrowBuilder::subscriptionBadge() const {
  if (!episode_->eyebrowFacts().isSubscriberEdition) return std::nullopt;
  return text("SUBSCRIBER_EDITION_BADGE");
}

Combine::AnyPublisher<std::optional<std::string>> EyebrowBuilder::captionPublisher() const {
  // The caption is worked out when this is called, so later changes to the episode don't reach its
  // subscribers.
  return Combine::AnyPublisher<std::optional<std::string>>::just(caption());
}

Combine::AnyPublisher<std::optional<std::string>> EyebrowBuilder::captionPublisher(
    const Combine::AnyPublisher<EpisodePlayState>& playState) const {
  // The strong reference keeps the builder alive for as long as the closure, even if the caller
  // lets go of it.
  return playState.map([self = strong(this)](const EpisodePlayState& state) {
    // Changes a copy, so caption() without arguments still words the state from the options.
    auto context = self->options_.context;
    // A context without a play state, such as Single, stays as it is and still sends one caption
    // for each state.
    match(
        context, [&](EpisodeSearchResult& list) { list.playState = state; },
        [&](Hearken& list) { list.playState = state; }, [](auto&) {});
    return self->caption(context);
  });
}

std::optional<std::string> EyebrowBuilder::concatenate(const std::vector<std::string>& captionElements,
                                                       bool uppercased) {
  auto elements = captionElements;
  // Has to come before the joining, or separators would stand side by side or at the ends.
  std::erase(elements, "");
  if (elements.empty()) return std::nullopt;
  // Done part by part before the joining, so the separators stay outside.
  for (auto& element : elements) element = isolated(element);
  const auto caption = joined(elements, eyebrowSeparatorSymbol);
  // The parameter is named like the function's family, but the qualified name makes clear that the
  // free function is called, on the whole line at once.
  return uppercased ? CorvinaKit::uppercased(caption) : caption;
}

std::optional<std::string> durationString(double seconds, const std::optional<std::string>& prefix,
                                          const std::optional<std::string>& explicitSymbol) {
  // E, Today and 3900 s give E · Today · 1h 5m. A length of 0 drops out, and with no other part
  // the result is null.
  return EyebrowBuilder::concatenate({explicitSymbol.value_or(""), prefix.value_or(""), lengthOf(seconds).value_or("")},
                                     false);
}

// Counts days since 1970 from the calendar date alone, so a difference of two counts midnights and
// not spans of 24 hours.
static int dayNumber(const DateComponents& date) {
  using namespace std::chrono;
  const year_month_day day{year(date.year), month(static_cast<unsigned>(date.month)),
                           std::chrono::day(static_cast<unsigned>(date.day))};
  return sys_days(day).time_since_epoch().count();
}

std::string friendlyDisplayString(Date date) {
  const auto day = dateComponents(date), today = dateComponents(Date::now());
  // At noon, a time 14.4 hours ago is 21:36 of the day before and so counts as 1, although less
  // than a full day has passed.
  const int daysAgo = dayNumber(today) - dayNumber(day);
  if (daysAgo == 0) return text("DATE_TODAY");
  if (daysAgo == 1) return text("DATE_YESTERDAY");
  // Stops at six, since seven days ago has the same weekday as today. Future days are negative and
  // go on to the date below.
  if (daysAgo > 0 && daysAgo < 7) return localizedDateText(date, "EEEE");
  // The year is shown only where it differs from the present one.
  return localizedDateText(date, day.year == today.year ? "MMMd" : "yMMMd");
}

std::string numberText(std::int64_t season, std::int64_t episode) {
  // Zero and negative numbers count as missing, so season 2 with episode 0 falls through to the
  // season alone.
  if (season > 0 && episode > 0)
    return formatted(text("SEASON_NUMBER_EP_NUMBER"), digitsText(season), digitsText(episode));
  if (season > 0) return formatted(text("SEASON_NUMBER_FORMAT"), digitsText(season));
  return episode > 0 ? formatted(text("EPISODE_NUMBER_FORMAT"), digitsText(episode)) : "";
}

std::string playedOnText(const std::string& dateString) {
  return localizedFormatted(text("EPISODE_PLAYED_ON_FORMAT"), dateString);
}

std::string capitalizedFirstLetter(const std::string& text) {
  // Measured in bytes, since a letter such as é takes two in UTF-8 and must not be cut in half.
  const auto firstLetter = byteRange(text, {0, 1}).length;
  return uppercased(text.substr(0, firstLetter)) + text.substr(firstLetter);
}

}
