// Where the changes happen while a page with an uber header scrolls, in fractions of the header's height.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UINavigationItem;
enum class UIStatusBarStyle;

namespace MercatorKit {
enum class UberStyle;
}

namespace CorvinaStoreUI {

class FadableNavigationBar;
class UberCell;

struct UberScrollConfiguration {
  using Range = ClosedRange<CGFloat>;
  enum class BarButtonsVisibility { always, infer };  // the latter: with the title
  using StatusBarStyleHandler = std::function<void(UIStatusBarStyle)>;

  Range navigationBarBackgroundOpacityRange{}, navigationTitleOpacityRange{}, backgroundOpacityRange{};
  CGFloat statusBarModeThreshold = 0, buttonModeThreshold = 0;
  Range tintColorRange{};  // from white to the tint of the app
  BarButtonsVisibility buttonsVisibility = BarButtonsVisibility::always;

  static const UberScrollConfiguration &standard(), &episodeHeader(), &room(), &horizontalHeader();
  // What developers set for a style: read from the user defaults, where it stands, and the title of its form.
  static std::optional<UberScrollConfiguration> debugOverride(UberStyle style);
  static std::string debugSettingsKey(UberStyle style);
  static std::string debugSetting(UberStyle style);

  // Of a page that ends in the middle of a change, greatestOffset is where that is complete.
  void apply(CGFloat offset, CGFloat greatestOffset, CGFloat uberHeight, UberCell& cell,
             FadableNavigationBar& navigationBar, const Ref<UINavigationItem>& navigationItem,
             const StatusBarStyleHandler& statusBarStyleHandler) const;
};

}

}
