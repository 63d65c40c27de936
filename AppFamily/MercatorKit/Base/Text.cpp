/*
 * Makes localized texts for errors, durations and rows, and defines the paragraph style by which
 * list items are recognized.
 */
#include "AppFamily/MercatorKit/Base/Text.h"

#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Durations.h"

namespace CorvinaKit::MercatorKit {

std::string localizedString(const std::string& key) { return Bundle::main()->localizedString(key); }

std::string explanation(const Error& of) {
  // Used only when the error brings no description of its own.
  const auto* known = NetworkObserver::isReachable() ? "ERROR_MESSAGE" : "ERROR_OFFLINE_TITLE";
  return of.errorDescription().value_or(localizedString(known));
}

std::optional<std::string> Localization::duration(double seconds, bool abbreviated) {
  // Written this way round because NaN fails every comparison: a test for seconds below 0 would
  // let it through.
  if (!(seconds >= 0)) return std::nullopt;
  // Narrow is the shorter width: 3900 seconds are "1h 5m" with it and "1 hr, 5 min" without.
  return lengthText(seconds, abbreviated ? UnitWidth::narrow : UnitWidth::abbreviated);
}

std::optional<std::string> Localization::timeRemaining(double seconds, bool includeTimeRemainingPhrase,
                                                       bool abbreviated) {
  const auto time = duration(seconds, abbreviated);
  if (!time || !includeTimeRemainingPhrase) return time;
  return localizedFormatted(localizedString("EPISODE_TIME_LEFT_FORMAT"), *time);
}

Ref<NSAttributedString> rowText(const std::optional<LanguageAwareString>& zeml) {
  return LanguageAwareString{{zeml ? withoutMarkup(zeml->string()) : ""}}.attributedString();
}

bool isListItem(const NSParagraphStyle& style) { return style.firstLineHeadIndent == 0 && style.headIndent > 0; }

NSParagraphStyle listItemParagraphStyle(CGFloat indentation) {
  // firstLineHeadIndent stays at 0, which isListItem relies on. With an indentation of 0 the style
  // isn't recognized as a list item's.
  NSParagraphStyle style;
  style.headIndent = indentation;
  return style;
}

}
