/*
 * Defines the header styles as shared constants, each built at its first call and handed out by
 * reference. The six medium styles come from one function and differ only in the space above the
 * title (30, 42 or 62) and in the space between title and subtitle. `large` is written out because
 * its fonts and symbol configuration differ as well. Distances are paired with a font use case.
 */
#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Shelves/ModernTitleHeaderView.h"
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;
using Spacing = IdiomAwareValue<CGFloat>;

constexpr Spacing subtitleSpace{19, 22}, eyebrowSpace{20, 25};  // the former on the Mac and elsewhere

// Takes whatever font UIKit gives its extra prominent inset grouped list headers, so the title
// follows the system instead of a size stated here.
FontUseCase extraProminentHeader() {
  return UseCase{UIListContentConfiguration::extraProminentInsetGroupedHeader().textProperties.font};
}

// The parameter hides the constant of the same name: called with 42 and `eyebrowSpace`, the gap
// under the title is 20 on the Mac and 25 elsewhere.
TitleHeaderStyle makeMedium(CGFloat topSpace, const Spacing& subtitleSpace) {
  return {.topSpace = {topSpace, UseCase::title2Emph()},
          .titleUseCase = extraProminentHeader(),
          .subtitleUseCase = UseCase::subhead(),
          .buttonUseCase = UseCase::subhead(),
          .buttonSymbolConfiguration = UIImageSymbolConfiguration::withFont(Fonts::subhead()),
          .titleSubtitleSpace = {subtitleSpace, UseCase::subhead()},
          .bottomSpace = {16, UseCase::subhead()}};
}

}

const TitleHeaderStyle& TitleHeaderStyle::medium() {
  // Never deleted, so that references stay valid even while other statics are destroyed at exit.
  static const auto& style = *new auto(makeMedium(30, subtitleSpace));
  return style;
}
const TitleHeaderStyle& TitleHeaderStyle::mediumSpacious() {
  static const auto& style = *new auto(makeMedium(42, subtitleSpace));
  return style;
}
const TitleHeaderStyle& TitleHeaderStyle::mediumExtraSpacious() {
  static const auto& style = *new auto(makeMedium(62, subtitleSpace));
  return style;
}
const TitleHeaderStyle& TitleHeaderStyle::mediumEyebrow() {
  static const auto& style = *new auto(makeMedium(30, eyebrowSpace));
  return style;
}
const TitleHeaderStyle& TitleHeaderStyle::mediumSpaciousEyebrow() {
  static const auto& style = *new auto(makeMedium(42, eyebrowSpace));
  return style;
}
const TitleHeaderStyle& TitleHeaderStyle::mediumExtraSpaciousEyebrow() {
  static const auto& style = *new auto(makeMedium(62, eyebrowSpace));
  return style;
}

const TitleHeaderStyle& TitleHeaderStyle::large() {
  // The space above hangs on the title's own font, while the button's symbol has a fixed 15
  // points.
  static const auto& style = *new TitleHeaderStyle{.topSpace = {64, UseCase::headerEmph()},
                                                   .titleUseCase = UseCase::headerEmph(),
                                                   .subtitleUseCase = UseCase::subheadIdiom(),
                                                   .buttonUseCase = UseCase::subheadIdiom(),
                                                   .buttonSymbolConfiguration = {.pointSize = 15,
                                                                                 .weight = UIFontWeight::regular,
                                                                                 .scale = UIImageSymbolScale::large},
                                                   .titleSubtitleSpace = {subtitleSpace, UseCase::subheadIdiom()},
                                                   .bottomSpace = {16, UseCase::headerEmph()}};
  return style;
}

}
