/*
 * Makes a described device the current one: becomeCurrent() derives the Platform flags and the
 * traits from idiom, size and style and configures the main screen with them. Platform::current()
 * is a single shared value, replaced as a whole each time, so nothing of an earlier device stays
 * behind. Flags, loggers and user defaults are looked up here under one common name.
 */
#include "AppFamily/CorvinaFoundation/Platform.h"

#include <algorithm>
#include <map>

#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::CorvinaFoundation {

Platform& Platform::current() {
  static Platform platform{.supportsPointer = false};  // a phone, until a device becomes current
  return platform;
}

Device Device::phone() { return {.safeArea = {47, 0, 34, 0}}; }

Device Device::tablet() {
  return {.idiom = UIUserInterfaceIdiom::pad, .size = {1180, 820}, .safeArea = {24, 0, 20, 0}};
}

Device Device::mac() { return {.idiom = UIUserInterfaceIdiom::mac, .size = {1280, 800}}; }

// On its side, a phone keeps its camera free on the left and, so that pages stay in the middle, on the right.
UIEdgeInsets Device::safeAreaAsItIsHeld() const {
  constexpr CGFloat belowLowPages = 21;
  if (!isPhoneOnItsSide()) return safeArea;
  // The order is top, left, bottom, right: {47, 0, 34, 0} becomes {0, 47, 21, 47}. The limit only
  // lowers the bottom, so a phone with 0 there keeps 0.
  return {0, safeArea.top, std::min(safeArea.bottom, belowLowPages), safeArea.top};
}

void Device::becomeCurrent() const {
  constexpr CGFloat narrowestRegularTablet = 678;
  const bool isMac = idiom == UIUserInterfaceIdiom::mac;
  const bool isPhone = idiom == UIUserInterfaceIdiom::phone;
  // A mac is regular at any width and a phone at none. A tablet is compact at 677 and regular from
  // 678 on.
  const bool isRegular = isMac || (!isPhone && size.width >= narrowestRegularTablet);
  // Small is told by shape, however the phone is held: for 375 by 667, 667 is less than 750, but
  // for 390 by 844, 844 isn't less than 780.
  Platform::current() = {
      .isMac = isMac,
      .supportsPointer = !isPhone,
      .isSmallPhone = isPhone && std::max(size.width, size.height) < 2 * std::min(size.width, size.height)};

  UITraitCollection traits;
  traits.userInterfaceIdiom = idiom;
  // An unspecified style is settled as light, so the traits carry a definite one.
  traits.userInterfaceStyle = style == UIUserInterfaceStyle::unspecified ? UIUserInterfaceStyle::light : style;
  traits.horizontalSizeClass = isRegular ? UIUserInterfaceSizeClass::regular : UIUserInterfaceSizeClass::compact;
  traits.verticalSizeClass = isPhoneOnItsSide() ? UIUserInterfaceSizeClass::compact : UIUserInterfaceSizeClass::regular;
  // A direction set on the device goes before that of the current locale.
  traits.layoutDirection =
      direction.value_or(Locale::current().isRightToLeft() ? UIUserInterfaceLayoutDirection::rightToLeft
                                                           : UIUserInterfaceLayoutDirection::leftToRight);
  traits.displayScale = scale;
  // At a scale of 1.5, a width of 375 would be 562.5 pixels, so it becomes 563 / 1.5. The flags
  // and size classes above use the size before rounding.
  const CGSize wholePixels{roundedToScale(size.width, scale), roundedToScale(size.height, scale)};
  UIScreen::main()->configure(wholePixels, traits, safeAreaAsItIsHeld());
}

// Nothing is kept here, so a flag set later takes effect. The enumerator's own name is the key,
// and renaming it asks for another flag.
bool isFeatureEnabled(Corvina flag) { return FeatureFlags::isEnabled("Corvina", caseName(flag)); }

static const Logger& logger(const std::string& category) {
  // The map is never freed and its nodes don't move when others are added, so a reference handed
  // out, such as the one a LoggerTrace keeps, stays valid.
  static auto& loggers = *new std::map<std::string, Logger>;
  return loggers.try_emplace(category, "Corvina", category).first->second;
}

const Logger& Loggers::artwork() { return logger("artwork"); }

const Logger& Loggers::bouncyBarAsset() { return logger("bouncyBarAsset"); }

const Logger& Loggers::navigation() { return logger("navigation"); }

const Logger& Loggers::purchases() { return logger("purchases"); }

const Logger& Loggers::shelfSystem() { return logger("shelfSystem"); }

Ref<NSUserDefaults> sharedUserDefaults() { return NSUserDefaults::suite("Corvina"); }

Ref<NSUserDefaults> settingsUserDefaults() { return NSUserDefaults::suite("Corvina.settings"); }

}
