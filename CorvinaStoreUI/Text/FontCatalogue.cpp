/*
 * Defines the named fonts of the store's texts, each put together from a few helpers. A name
 * stands for a font of the app family, for a system font with a size in points, for a text style,
 * or for a pair of other use cases. Pairs may contain pairs and names may return other names, so a
 * change to a basic one such as caption or subheadIdiom reaches all that are built on it.
 */
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using TextStyle = UIFontTextStyle;
using Weight = UIFontWeight;
constexpr auto bold = UIFontSymbolicTraits::bold, tight = UIFontSymbolicTraits::tightLeading;

// Each font function given as template argument has its own static. The value is never freed, so
// it remains valid while other statics are destroyed at exit.
template <auto font> FontUseCase fontOfFamily() {  // asked for once, so that a use case stays equal to itself
  static const auto& kept = *new auto(font());
  return IdiomSpecificFontUseCase{kept};
}

// The traits are bits and can be joined, as in bold | tight. Without them the style keeps its
// usual weight and leading.
FontUseCase preferred(TextStyle textStyle, std::uint32_t traits = UIFontSymbolicTraits::none) {
  return IdiomSpecificFontUseCase{IdiomSpecificPreferredFont{textStyle, traits}};
}

// Sets an exact weight for the style, where preferred can only ask for the bold trait.
FontUseCase derivative(TextStyle textStyle, Weight weight) {
  return IdiomSpecificFontUseCase{IdiomSpecificPreferredFontDerivative{textStyle, weight}};
}

// The size is a function of the text size category, so it is worked out when a font is needed and
// not when the use case is made.
FontUseCase system(const char* identifier, std::function<CGFloat(UIContentSizeCategory)> size, Weight weight) {
  return IdiomSpecificFontUseCase{IdiomSpecificSystemFont{identifier, std::move(size), weight}};
}

// Designed for the Mac, where it grows as the texts beside it do. On phone and tablet it keeps its size.
FontUseCase system(const char* identifier, CGFloat size, Weight weight) {
  // A lambda converts to std::function but not to CGFloat, so this calls the overload above and
  // not itself. The size is captured by value because the function outlives this call. On a phone
  // 18 stays 18 in every category; on the Mac it follows the metrics of the body style.
  return system(
      identifier,
      [size](UIContentSizeCategory category) {
        return isMac() ? UIFontMetrics{TextStyle::body}.scaledValue(size, {.preferredContentSizeCategory = category})
                       : size;
      },
      weight);
}

// One step, from 16 to 22 at the accessibility categories, and nothing in between. It doesn't ask
// for the platform, so it holds on the Mac as well.
CGFloat offerButtonSize(UIContentSizeCategory category) { return isAccessibilityCategory(category) ? 22 : 16; }

}

// From here to largeTitleEmph the fonts come from the app family, so their sizes and weights are
// changed in Fonts and not here.
FontUseCase IdiomSpecificFontUseCase::title1() { return fontOfFamily<Fonts::title1>(); }
FontUseCase IdiomSpecificFontUseCase::title1Emph() { return fontOfFamily<Fonts::title1Emph>(); }
FontUseCase IdiomSpecificFontUseCase::title2Emph() { return fontOfFamily<Fonts::title2Emph>(); }
FontUseCase IdiomSpecificFontUseCase::title3() { return fontOfFamily<Fonts::title3>(); }
FontUseCase IdiomSpecificFontUseCase::title3Emph() { return fontOfFamily<Fonts::title3Emph>(); }
FontUseCase IdiomSpecificFontUseCase::headline() { return fontOfFamily<Fonts::headline>(); }
FontUseCase IdiomSpecificFontUseCase::body() { return fontOfFamily<Fonts::body>(); }
FontUseCase IdiomSpecificFontUseCase::bodyEmph() { return fontOfFamily<Fonts::bodyEmph>(); }
FontUseCase IdiomSpecificFontUseCase::bodyShort() { return fontOfFamily<Fonts::bodyShort>(); }
FontUseCase IdiomSpecificFontUseCase::callout() { return fontOfFamily<Fonts::callout>(); }
FontUseCase IdiomSpecificFontUseCase::calloutEmph() { return fontOfFamily<Fonts::calloutEmph>(); }
FontUseCase IdiomSpecificFontUseCase::subhead() { return fontOfFamily<Fonts::subhead>(); }
FontUseCase IdiomSpecificFontUseCase::subheadEmph() { return fontOfFamily<Fonts::subheadEmph>(); }
FontUseCase IdiomSpecificFontUseCase::subheadShort() { return fontOfFamily<Fonts::subheadShort>(); }
FontUseCase IdiomSpecificFontUseCase::footnote() { return fontOfFamily<Fonts::footnote>(); }
FontUseCase IdiomSpecificFontUseCase::footnoteEmph() { return fontOfFamily<Fonts::footnoteEmph>(); }
FontUseCase IdiomSpecificFontUseCase::caption1() { return fontOfFamily<Fonts::caption1>(); }
FontUseCase IdiomSpecificFontUseCase::caption2() { return fontOfFamily<Fonts::caption2>(); }
FontUseCase IdiomSpecificFontUseCase::caption2Emph() { return fontOfFamily<Fonts::caption2Emph>(); }
FontUseCase IdiomSpecificFontUseCase::largeTitle() { return fontOfFamily<Fonts::largeTitle>(); }
FontUseCase IdiomSpecificFontUseCase::largeTitleEmph() { return fontOfFamily<Fonts::largeTitleEmph>(); }

// In the pairs the first font is as a rule one in points, designed for the Mac, and the second
// follows a text style. Both have the same type, so the compiler wouldn't notice if they were
// swapped.
FontUseCase IdiomSpecificFontUseCase::oldHeadline() {
  return {system("oldHeadline", 18, Weight::regular), preferred(TextStyle::headline)};
}
FontUseCase IdiomSpecificFontUseCase::oldHeadlineEmph() {
  return {system("oldHeadlineEmph", 18, Weight::bold), preferred(TextStyle::headline, bold)};
}
// Not the same as subhead above, which is a single font of the family; this one pairs 15 points
// with the subheadline style. The same goes for subheadEmphIdiom and footnoteEmphIdiom beside
// their namesakes.
FontUseCase IdiomSpecificFontUseCase::subheadIdiom() {
  return {system("subhead", 15, Weight::regular), preferred(TextStyle::subheadline)};
}
FontUseCase IdiomSpecificFontUseCase::subheadEmphIdiom() {
  return {system("subheadEmph", 15, Weight::semibold), preferred(TextStyle::subheadline, bold)};
}
// The small text of many pairs below, from episodeSummary to reviewUsername, so a change of its 12
// points shows in all of them.
FontUseCase IdiomSpecificFontUseCase::caption() {
  return {system("caption", 12, Weight::regular), preferred(TextStyle::caption1)};
}
FontUseCase IdiomSpecificFontUseCase::captionEmph() {
  return {system("captionEmph", 12, Weight::semibold), preferred(TextStyle::caption1, bold)};
}
FontUseCase IdiomSpecificFontUseCase::footnoteEmphIdiom() {
  return {system("footnoteEmph", 11, Weight::medium), preferred(TextStyle::footnote, bold)};
}
// These four have no second font: on phone and tablet they keep their points whatever text size is
// chosen.
FontUseCase IdiomSpecificFontUseCase::headerEmph() { return system("headerEmph", 34, Weight::bold); }
FontUseCase IdiomSpecificFontUseCase::titleEmph() { return system("titleEmph", 24, Weight::semibold); }
FontUseCase IdiomSpecificFontUseCase::label() { return system("label", 14, Weight::regular); }
FontUseCase IdiomSpecificFontUseCase::labelEmph() { return system("labelEmph", 14, Weight::semibold); }

FontUseCase IdiomSpecificFontUseCase::informationTitleBase() { return oldHeadlineEmph(); }
// A pair whose first part is itself the pair of oldHeadlineEmph. informationTitle contains this
// one in turn, so a change here shows there too.
FontUseCase IdiomSpecificFontUseCase::informationTitleDerivative() {
  return {informationTitleBase(), derivative(TextStyle::title2, Weight::bold)};
}
// A style without traits, which FontSource asks of the platform directly.
FontUseCase IdiomSpecificFontUseCase::bodyTextStyle() { return preferred(TextStyle::body); }
FontUseCase IdiomSpecificFontUseCase::footnoteTextStyle() { return preferred(TextStyle::footnote); }
FontUseCase IdiomSpecificFontUseCase::corvinaActionTitle() {
  return {system("corvinaActionTitle", 14, Weight::regular), preferred(TextStyle::title2)};
}
// The same use case under a second name, so the two change together.
FontUseCase IdiomSpecificFontUseCase::accessoryTitle() { return corvinaActionTitle(); }
// Only the first part comes from subheadIdiom; its subheadline style is not what the second part
// uses here, but body.
FontUseCase IdiomSpecificFontUseCase::headerButton() { return {subheadIdiom(), preferred(TextStyle::body)}; }
// The tight trait asks for less space between lines. Here it applies to the second font only, as
// the system font takes no traits.
FontUseCase IdiomSpecificFontUseCase::largeLockupTitle() {
  return {system("largeLockupTitle", 12, Weight::regular), preferred(TextStyle::subheadline, tight)};
}
FontUseCase IdiomSpecificFontUseCase::largeLockupSubtitle() {
  return {system("largeLockupSubtitle", 12, Weight::regular), preferred(TextStyle::subheadline, tight)};
}
// Heavy at 13 points beside bold in the larger body style, to stand out from largeLockupSubtitle
// with 12 points and the subheadline style.
FontUseCase IdiomSpecificFontUseCase::largeLockupHeavySubtitle() {
  return {system("largeLockupSubtitle", 13, Weight::heavy), preferred(TextStyle::body, bold | tight)};
}
// This and the next four join a font in points with one of the family, so half of each is decided
// in Fonts.
FontUseCase IdiomSpecificFontUseCase::episodeCaption() { return {footnoteEmphIdiom(), caption2Emph()}; }
FontUseCase IdiomSpecificFontUseCase::episodeTitle() { return {subheadIdiom(), bodyShort()}; }
FontUseCase IdiomSpecificFontUseCase::episodeSummary() { return {caption(), subheadShort()}; }
FontUseCase IdiomSpecificFontUseCase::previewFootnote() { return {caption(), footnote()}; }
FontUseCase IdiomSpecificFontUseCase::episodeSubhead() { return {caption(), subhead()}; }
FontUseCase IdiomSpecificFontUseCase::episodeTitleEmph() {
  return {subheadEmphIdiom(), preferred(TextStyle::body, bold | tight)};
}
FontUseCase IdiomSpecificFontUseCase::episodeDuration() { return episodeCaption(); }
FontUseCase IdiomSpecificFontUseCase::playbackStatus() {
  return {footnoteEmphIdiom(), preferred(TextStyle::subheadline)};
}
// Shares its first font with episodeCaption, but takes caption2 from the platform with the bold
// trait and not from the family.
FontUseCase IdiomSpecificFontUseCase::editorialCaption() {
  return {footnoteEmphIdiom(), preferred(TextStyle::caption2, bold)};
}
// Has the same recipe as editorialSubtitle, but written out twice: a change to one doesn't reach
// the other.
FontUseCase IdiomSpecificFontUseCase::editorialTitle() { return {oldHeadline(), preferred(TextStyle::title2, tight)}; }
FontUseCase IdiomSpecificFontUseCase::editorialSubtitle() {
  return {oldHeadline(), preferred(TextStyle::title2, tight)};
}
// Here the first part is a font of the family too, so no size in points appears.
FontUseCase IdiomSpecificFontUseCase::editorialOverlayCaption() {
  return {callout(), preferred(TextStyle::footnote, tight)};
}
FontUseCase IdiomSpecificFontUseCase::paragraph() {
  return {system("paragraph", 15, Weight::regular), preferred(TextStyle::body)};
}
// Also the second part of informationSubtitle, which changes along with it.
FontUseCase IdiomSpecificFontUseCase::productLockupSubtitle() {
  return {system("productLockupSubtitle", 11, Weight::regular), preferred(TextStyle::subheadline)};
}
// At 60 points on phone and tablet in every category, so the room for it there needn't allow for
// growth.
FontUseCase IdiomSpecificFontUseCase::productRatingShelfRating() {
  return system("productRatingShelfRating", 60, Weight::bold);
}
FontUseCase IdiomSpecificFontUseCase::reviewTitle() {
  return {labelEmph(), preferred(TextStyle::subheadline, bold | tight)};
}
FontUseCase IdiomSpecificFontUseCase::reviewDate() { return {caption(), preferred(TextStyle::subheadline)}; }
FontUseCase IdiomSpecificFontUseCase::reviewUsername() { return {caption(), preferred(TextStyle::subheadline)}; }
FontUseCase IdiomSpecificFontUseCase::tapToRateTitle() { return {label(), preferred(TextStyle::body)}; }
FontUseCase IdiomSpecificFontUseCase::highlightItem() { return {label(), preferred(TextStyle::body)}; }
// Both parts are in points, 14 and 15, so on phone and tablet neither follows the text size.
// productRatingOutOf is built alike with heavier weights.
FontUseCase IdiomSpecificFontUseCase::productRatingCount() {
  return {label(), system("productRatingCount", 15, Weight::regular)};
}
FontUseCase IdiomSpecificFontUseCase::productRatingOutOf() {
  return {labelEmph(), system("productRatingOutOf", 15, Weight::bold)};
}
// Passes the function itself and not a number, so the size comes from its two steps alone, without
// the scaling by body metrics on the Mac.
FontUseCase IdiomSpecificFontUseCase::offerButton() { return system("offerButton", offerButtonSize, Weight::bold); }
FontUseCase IdiomSpecificFontUseCase::inAppPurchase() { return system("inAppPurchase", 8, Weight::regular); }
// The first font is shared with informationTitle, while the second is a larger style made bold by
// trait.
FontUseCase IdiomSpecificFontUseCase::migrationTitle() {
  return {oldHeadlineEmph(), preferred(TextStyle::title1, bold)};
}
FontUseCase IdiomSpecificFontUseCase::migrationMessage() { return {subheadIdiom(), preferred(TextStyle::subheadline)}; }
// Equal to migrationMessage in both parts; actionPillEmph is its bold counterpart.
FontUseCase IdiomSpecificFontUseCase::actionPill() { return {subheadIdiom(), preferred(TextStyle::subheadline)}; }
FontUseCase IdiomSpecificFontUseCase::actionPillEmph() {
  return {subheadEmphIdiom(), preferred(TextStyle::subheadline, bold)};
}
FontUseCase IdiomSpecificFontUseCase::videoPlaybackTime() { return preferred(TextStyle::footnote); }
// The second part is a pair that starts with oldHeadlineEmph as well, so only its title2 font in
// bold adds something new.
FontUseCase IdiomSpecificFontUseCase::informationTitle() { return {oldHeadlineEmph(), informationTitleDerivative()}; }
// The second part is again a pair, with 11 points and the subheadline style.
FontUseCase IdiomSpecificFontUseCase::informationSubtitle() { return {subheadIdiom(), productLockupSubtitle()}; }

}
