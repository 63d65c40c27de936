/*
 * Turns a scroll offset into the look of the bar, its buttons, the status bar and the header cell.
 * A configuration gives ranges as fractions of the header's height; apply scales them, asks
 * progress how far each change has come, and hands out the results. It keeps nothing between
 * calls, so scrolling back undoes the changes by the same sums. The presets are shared constants,
 * and debugOverride builds a configuration from stored numbers instead.
 */
#include "CorvinaStoreUI/Headers/UberScrollConfiguration.h"

#include <algorithm>
#include <cctype>
#include <limits>

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Controls/FadableNavigationBar.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/StyledHeaderButton.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "CorvinaStoreUI/Headers/UberNavigationTitleView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIVisualEffect.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// A range without extent is a step at its place, also of a header without height. The range from 0 to 0 is always
// complete.
CGFloat progress(const UberScrollConfiguration::Range& range, CGFloat offset, CGFloat lastOffset, CGFloat uberHeight) {
  if (range.lowerBound == 0 && range.upperBound == 0) return 1;
  // Both ends are capped at lastOffset, so a range that lies partly beyond it is squeezed and one
  // wholly beyond it becomes a step there.
  const auto start = std::min(range.lowerBound * uberHeight, lastOffset),
             end = std::min(range.upperBound * uberHeight, lastOffset);
  // With a height of 400, 0.6 to 0.8 is 240 to 320, and offset 260 gives 0.25. The test for end >
  // start also keeps the division from having a zero divisor; a step gives 0 before its place and
  // 1 from it on.
  return end > start ? std::clamp((offset - start) / (end - start), 0.0, 1.0) : offset >= start;
}

}

const UberScrollConfiguration& UberScrollConfiguration::standard() {
  static const auto& configuration =
      *new UberScrollConfiguration{{0.6, 0.8}, {0.6, 0.8}, {0.7, 0.95}, 0.6, 0.6, {0.6, 0.8}};
  return configuration;
}
const UberScrollConfiguration& UberScrollConfiguration::episodeHeader() {
  static const auto& configuration =
      *new UberScrollConfiguration{{0.5, 0.65}, {0.6, 0.75}, {0.85, 0.95}, 0.5, 0.6, {0.5, 0.7}};
  return configuration;
}
const UberScrollConfiguration& UberScrollConfiguration::room() {
  static const auto& configuration =
      *new UberScrollConfiguration{{0.5, 0.7}, {0.7, 0.85}, {0.6, 0.9}, 0.7, 0.7, {0.5, 0.7}};
  return configuration;
}
// Thresholds and tint at 0 count as complete at any offset, so the buttons are filled and tinted
// from the start. The cell's fade is a step at the full height, and the buttons fade in with the
// title between 0.4 and 0.5.
const UberScrollConfiguration& UberScrollConfiguration::horizontalHeader() {
  static const auto& configuration =
      *new UberScrollConfiguration{{0.01, 0.1}, {0.4, 0.5}, {1, 1}, 0, 0, {0, 0}, BarButtonsVisibility::infer};
  return configuration;
}

std::optional<UberScrollConfiguration> UberScrollConfiguration::debugOverride(UberStyle style) {
  const auto stored = NSUserDefaults::standard()->dictionary(debugSettingsKey(style));
  if (!stored) return {};
  // Each number falls back by itself, so a dictionary with a single key still gives a full
  // configuration. With no dictionary at all the result is empty.
  const auto read = [&](const char* key, CGFloat otherwise) { return numberAt(*stored, key).value_or(otherwise); };
  return UberScrollConfiguration{
      .navigationBarBackgroundOpacityRange = {read("navigationBarBackgroundOpacityStart", 0.1),
                                              read("navigationBarBackgroundOpacityEnd", 0.3)},
      .navigationTitleOpacityRange = {read("navigationTitleOpacityStart", 0.1), read("navigationTitleOpacityEnd", 0.3)},
      .backgroundOpacityRange = {read("backgroundOpacityStart", 1), read("backgroundOpacityEnd", 1)},
      .statusBarModeThreshold = read("statusBarModeThresholdStart", 0.1),
      .buttonModeThreshold = read("buttonModeThresholdStart", 0.1),
      .tintColorRange = {read("tintColorStart", 1), read("tintColorEnd", 1)}};
}

std::string UberScrollConfiguration::debugSettingsKey(UberStyle style) { return caseName(style) + "ConfigBaseKey"; }

std::string UberScrollConfiguration::debugSetting(UberStyle style) {
  std::string title;
  bool startsWord = true;
  // A space goes before each capital and the first letter is raised: "roomConfigBaseKey" becomes
  // "Room Config Base Key". The casts matter because the character functions do not accept
  // negative values.
  for (const char letter : debugSettingsKey(style)) {
    if (std::isupper(static_cast<unsigned char>(letter))) title += ' ';
    title += startsWord ? char(std::toupper(static_cast<unsigned char>(letter))) : letter;
    startsWord = false;
  }
  return title;
}

void UberScrollConfiguration::apply(CGFloat offset, CGFloat greatestOffset, CGFloat uberHeight, UberCell& cell,
                                    FadableNavigationBar& navigationBar, const Ref<UINavigationItem>& navigationItem,
                                    const StatusBarStyleHandler& statusBarStyleHandler) const {
  // What a short page begins is complete at its end. The header only goes if it has begun to go by itself.
  const auto lastOffset = [&](const Range& first) {
    constexpr CGFloat rounding = 0.5;
    // At height 400 a range from 0.6 begins at 240. If the page ends at 300, the change must be
    // complete at 299.5; if it ends at 200, infinity leaves the range uncapped and the change
    // never starts.
    const bool begins = greatestOffset > first.lowerBound * uberHeight;
    return begins ? greatestOffset - rounding : std::numeric_limits<CGFloat>::infinity();
  };
  // Everything measured with this shares the cap of the bar's background, so on a short page
  // title, tint and modes finish together with it, even those whose own range starts later.
  const auto at = [&, last = lastOffset(navigationBarBackgroundOpacityRange)](const Range& range) {
    return progress(range, offset, last, uberHeight);
  };
  const auto background = at(navigationBarBackgroundOpacityRange), title = at(navigationTitleOpacityRange);
  // A range with equal ends yields just 0 or 1, which makes the comparison a plain yes or no.
  const bool isOverArtwork = at({buttonModeThreshold, buttonModeThreshold}) == 0;
  const auto tint = interpolated(UIColor::white(), Theme::appTintColor(), at(tintColorRange));

  navigationBar.setNavBarTintColor(tint);
  navigationBar.setTitleOpacity(title);
  // Holds only until the bar's background begins to appear, and only over a dark cell.
  navigationBar.setOverrideBackButtonStyle(background == 0 && cell.interfaceStyle() == UIUserInterfaceStyle::dark);
  navigationBar.setBackgroundOpacity(background, navigationItem);
  // Uses a cap from its own range: with 0.7 to 0.95 of 400, a page that ends at 250 completes the
  // bar but leaves the cell unfaded, since 280 is out of reach.
  cell.setFadeOut(progress(backgroundOpacityRange, offset, lastOffset(backgroundOpacityRange), uberHeight));
  if (statusBarStyleHandler)
    statusBarStyleHandler(at({statusBarModeThreshold, statusBarModeThreshold}) == 0 ? UIStatusBarStyle::lightContent
                                                                                    : UIStatusBarStyle::default_);
  // One effect serves all the buttons of this call; past the threshold there is none.
  const auto blur = isOverArtwork ? make<UIBlurEffect>(UIBlurEffectStyle::systemUltraThinMaterialDark) : nullptr;
  for (const auto& item : navigationBar.barButtonItems(navigationItem)) {
    const auto button = as<StyledHeaderButton>(item->customView());
    if (!button) continue;
    button->setStyle(isOverArtwork ? GlyphButtonStyle::blurryBackground : GlyphButtonStyle::filledBackground);
    button->setBlurEffect(blur);
    item->customView()->setTintColor(isOverArtwork ? UIColor::white() : Theme::appTintColor());  // as its disc needs it
  }
  // The item may be null, and its title view may be of another kind; both skip this part.
  if (const auto titleView = navigationItem ? as<UberNavigationTitleView>(navigationItem->titleView()) : nullptr) {
    titleView->setHidesStandardTitle(title == 0);
    // Asking for animation at each scroll step is fine, since the title view ignores a value it
    // already has.
    titleView->setCustomBackButtonVisible(isOverArtwork, true);
  }
  navigationBar.setBarButtonItemsOpacity(buttonsVisibility == BarButtonsVisibility::always ? 1 : title);
}

}
