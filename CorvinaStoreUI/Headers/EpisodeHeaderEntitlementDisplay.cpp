/*
 * Chooses the text of the line beside the play button from the episode's play state and its
 * subscription. The base class calls show with the state: none gives a blank line, a played
 * episode gives when it was played, and other states give the subscription text. The style from
 * init selects the one-line or two-line wording, and for two lines also the number of lines.
 */
#include "CorvinaStoreUI/Headers/EpisodeHeaderEntitlementDisplay.h"

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Headers.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const std::string emptyEntitlementLine = " ";  // keeps its height, or the column would jump

// A played state need not carry a date. Without one the text is just "Played"; with today's date
// it is "Played Today".
std::string playedEpisodeText(const EpisodePlayState::Played& played) {
  return played.date ? playedOnText(friendlyDisplayString(*played.date)) : localizedString("EPISODE_PLAYED_TITLE");
}

}

void EpisodeHeaderEntitlementDisplay::init(EpisodeHeaderEntitlementDisplayStyle style) {
  // Set before the base is initialised, so that the style is already in place while that code
  // runs.
  style_ = style;
  UIView::init();
}

void EpisodeHeaderEntitlementDisplay::show(const Ref<EpisodeHeader>& episodeHeader, const EpisodePlayState* state) {
  if (!state) return setText(emptyEntitlementLine);
  const auto* played = std::get_if<EpisodePlayState::Played>(&state->value);
  const auto text = played ? playedEpisodeText(*played) : subscriptionText(episodeHeader);
  setText(text);
  const bool isOneWord = text.find_first_of(" \n") == text.npos;  // which two lines would break in a narrow window
  // "Included with\nSoup Plus" holds a break and gets two lines, while "Played" gets one. The
  // one-line style leaves the count as the label had it.
  if (style_ == EpisodeHeaderEntitlementDisplayStyle::twoLines) setNumberOfLines(isOneWord ? 1 : 2);
}

// With the feature on, the badge of the eyebrow builder replaces the wording below, and the style
// no longer affects the text.
std::string EpisodeHeaderEntitlementDisplay::subscriptionText(const Ref<EpisodeHeader>& episodeHeader) const {
  if (isFeatureEnabled(Corvina::useFirstTimeAvailable))
    return make<EyebrowBuilder>(episodeHeader)->subscriptionBadge().value_or(emptyEntitlementLine);
  const auto name = episodeHeader->subscriptionName();
  const auto entitlement = episodeHeader->episodeEntitlementState();
  // Must come before the formats below, which dereference the name.
  if (!name || entitlement == ZTEpisodeEntitlementState::none) return emptyEntitlementLine;
  const bool isOneLine = style_ == EpisodeHeaderEntitlementDisplayStyle::oneLine;
  if (entitlement == ZTEpisodeEntitlementState::entitled)
    return localizedFormattedString(isOneLine ? "EPISODE_HEADER_ENTITLED_TO_SUBSCRIPTION_ONE_LINE_FORMAT"
                                              : "EPISODE_HEADER_ENTITLED_TO_SUBSCRIPTION_TWO_LINES_FORMAT",
                                    *name);
  return localizedFormattedString(isOneLine ? "EPISODE_HEADER_UNENTITLED_TO_SUBSCRIPTION_ONE_LINE_FORMAT"
                                            : "EPISODE_HEADER_UNENTITLED_TO_SUBSCRIPTION_TWO_LINES_FORMAT",
                                  *name);
}

}
