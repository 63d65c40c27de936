/*
 * Chooses the units for the time left on a play button and whether it shows progress, or gives
 * nothing unless that time is finite and above zero.
 */
#include "AppFamily/CorvinaFoundation/PlayButtonTimeFormatHelper.h"

#include <cmath>

namespace CorvinaKit::CorvinaFoundation {

std::optional<PlayButtonTimeFormatHelper> PlayButtonTimeFormatHelper::make(std::optional<double> timeLeft,
                                                                           std::optional<double> duration) {
  if (!timeLeft || !std::isfinite(*timeLeft) || *timeLeft <= 0) return std::nullopt;
  const bool hasPlayed = duration && *timeLeft < *duration;
  // Below this limit the units stay empty. 300 s get hours and minutes if nothing has been played,
  // but not once playing has begun.
  const double longestInSeconds = hasPlayed ? 600 : 60;
  PlayButtonTimeFormatHelper helper{.showsProgressBar = hasPlayed, .timeLeft = *timeLeft};
  if (*timeLeft >= longestInSeconds) helper.units = {DurationUnit::hour, DurationUnit::minute};
  return helper;
}

}
