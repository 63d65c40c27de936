/*
 * Supplies the bar measurements and color themes from which a playback status view is built. Each
 * theme is created at its first use and then shared by reference, and three of the four go through
 * one helper that fixes their font and checkmark.
 */
#include "CorvinaStoreUI/Playback/PlaybackStatusOptions.h"

#include "AppFamily/CorvinaUI/Glyph.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {

// Hidden leaves the switch and gets zeros throughout, so layout sums that include a bar still work
// without one. A regular bar may be 60 to 86 wide, a flexible one 50 to 86, and a compact one is
// 60 at either limit.
PlaybackStatusBarMetrics metrics(PlaybackStatusBarStyle of) {
  switch (of) {
    case PlaybackStatusBarStyle::hidden:
      break;
    case PlaybackStatusBarStyle::regular:
    case PlaybackStatusBarStyle::legacyEpisodeCell:
      return {5, 2.5, 86, 60};
    case PlaybackStatusBarStyle::flexibleHorizontalLayout:
      return {5, 2.5, 86, 50};
    case PlaybackStatusBarStyle::compactHorizontalLayout:
      return {3, 1.5, 60, 60};
  }
  return {};
}

// The host's picture, if it has one.
static Ref<UIImage> lineItemCheckmark() {
  const auto image = UIImage::named("LineItemCheckmark");
  // Template rendering drops the picture's own colors, so the view's tint color shows in it.
  return (image ? image : Glyph::PlayControls::playedCheckmark.image())
      ->withRenderingMode(UIImageRenderingMode::alwaysTemplate);
}

const PlaybackStatusTheme& PlaybackStatusTheme::standard() {
  // The object is never deleted, so the returned reference stays valid even during static
  // destruction at exit.
  static const auto& theme = *new PlaybackStatusTheme{.progressColor = Theme::subtitleColor(),
                                                      .trackColor = Theme::faintTextColor(),
                                                      .textColor = Theme::secondaryTextColor(),
                                                      .playedIndicatorsColor = Theme::secondaryTextColor(),
                                                      .episodePlayedIcon = lineItemCheckmark()};
  return theme;
}

// Takes only the colors that differ between the themes. The initializer is positional and must
// follow the field order of PlaybackStatusTheme.
static PlaybackStatusTheme playControls(Ref<UIColor> progress, Ref<UIColor> track, const Ref<UIColor>& text,
                                        const Ref<UIColor>& played) {
  return {
      progress, track, text, IdiomSpecificFontUseCase::subhead(), played, Glyph::PlayControls::playedCheckmark.image()};
}

const PlaybackStatusTheme& PlaybackStatusTheme::tinted() {
  static const auto& theme = *new auto(
      playControls(Theme::appTintColor(), UIColor::systemFill(), Theme::appTintColor(), UIColor::secondaryLabel()));
  return theme;
}
const PlaybackStatusTheme& PlaybackStatusTheme::muted() {
  static const auto& theme = *new auto(playControls(UIColor::secondarySystemFill(), UIColor::tertiarySystemFill(),
                                                    UIColor::secondaryLabel(), UIColor::secondaryLabel()));
  return theme;
}
const PlaybackStatusTheme& PlaybackStatusTheme::selected() {
  static const auto& theme = *new auto(
      playControls(UIColor::systemWhite(), UIColor::white(1, 0.2), UIColor::systemWhite(), UIColor::systemWhite()));
  return theme;
}

}
