/*
 * Holds one set of fonts, colours and line limits for each of Mac, pad and phone, and picks one by
 * the interface idiom. The sets are built together on the first call and never freed, so callers
 * may keep a reference or pointer to them.
 */
#include "CorvinaStoreUI/Episodes/EpisodeUpNextDimensions.h"

#include <cmath>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

// Pad and phone share one of these; they differ only in their line limits.
struct UpNextFonts {
  FontUseCase reason, title, unplayedTitle, text;
};

// titleLines counts towards the cell's height, mostLines only caps a text. With 2 and 3 there are
// 5 lines in all: a one-line title leaves 2 for the summary, a three-line title none, as the
// summary has the lowest priority.
EpisodeUpNextDimensions dimensions(const UpNextFonts& fonts, int titleLines, int mostLines) {
  const auto secondary = UIColor::secondaryLabel();
  return {.reason = {100, fonts.reason, secondary, 1, 1},
          .title = {90, fonts.title, UIColor::label(), titleLines, mostLines},
          .summary = {1, fonts.text, secondary, 1, mostLines},
          .showLinkInfo = {95, fonts.text, Theme::appTintColor(), 1, 1},
          .unplayedTitle = fonts.unplayedTitle};
}

}

const EpisodeUpNextDimensions& EpisodeUpNextDimensions::dimensionsFor(const UITraitCollection& traits) {
  static const auto& touchFonts =
      *new UpNextFonts{UseCase::caption2Emph(), UseCase::body(), UseCase::bodyEmph(), UseCase::subhead()};
  static const auto& macFonts =
      *new UpNextFonts{UseCase::subheadEmph(), UseCase::title3(), UseCase::title3Emph(), UseCase::callout()};
  static const auto& mac = *new auto(dimensions(macFonts, 2, 3));
  static const auto& phone = *new auto(dimensions(touchFonts, 1, 2));
  static const auto& pad = *new auto(dimensions(touchFonts, 2, 3));
  switch (traits.userInterfaceIdiom) {
    case UIUserInterfaceIdiom::mac:
      return mac;
    case UIUserInterfaceIdiom::pad:
      return pad;
    case UIUserInterfaceIdiom::phone:
      return phone;
    // Logs and goes on with the phone's set, so a caller always gets a valid one.
    default:
      MCRLog("Unsupported user interface idiom " + CorvinaKit::describe(traits.userInterfaceIdiom) +
                 ". We shouldn't be using any of this on any platform other than the supported ones.",
             LogType::error);
      return phone;
  }
}

CGFloat EpisodeUpNextDimensions::lastLabelDescent() const {
  const auto font = showLinkInfo.useCase.font();
  return std::abs(font->descender()) + std::abs(font->leading());
}

}
