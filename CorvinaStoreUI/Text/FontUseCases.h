// What a text is for, and by that its font: no view names a font by family and size. A use case has a recipe for the
// Mac and one for phone and tablet, which say how the font follows the text size.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <variant>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/IdiomAwareValue.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::CorvinaStoreUI {

struct FontUseCase;

struct IdiomSpecificPreferredFont {
  UIFontTextStyle textStyle = UIFontTextStyle::body;
  std::uint32_t traits = UIFontSymbolicTraits::none;
  bool operator==(const IdiomSpecificPreferredFont&) const = default;
};
struct IdiomSpecificPreferredFontDerivative {  // as large as the text style, but not of it
  UIFontTextStyle textStyle = UIFontTextStyle::body;
  UIFontWeight weight = UIFontWeight::regular;
  bool operator==(const IdiomSpecificPreferredFontDerivative&) const = default;
};
struct IdiomSpecificSystemFont {
  std::string identifier{};  // stands for the sizes, which can't be compared
  std::function<CGFloat(UIContentSizeCategory)> pointSizeProvider{};
  UIFontWeight weight = UIFontWeight::regular;
  bool operator==(const IdiomSpecificSystemFont& other) const;
};

struct IdiomSpecificFontUseCase {
  std::variant<IdiomSpecificPreferredFont, IdiomSpecificPreferredFontDerivative, IdiomSpecificSystemFont, Ref<UIFont>>
      recipe{};  // a font made from a text style follows the text size, too
  UIFontDescriptor fontDescriptor(const UITraitCollection& compatibleWith) const;
  bool operator==(const IdiomSpecificFontUseCase&) const = default;

  // The fonts of the app family.
  static FontUseCase title1(), title1Emph(), title2Emph(), title3(), title3Emph(), headline();
  static FontUseCase body(), bodyEmph(), bodyShort(), callout(), calloutEmph();
  static FontUseCase subhead(), subheadEmph(), subheadShort(), footnote(), footnoteEmph();
  static FontUseCase caption1(), caption2(), caption2Emph(), largeTitle(), largeTitleEmph();
  // Those designed for the Mac.
  static FontUseCase oldHeadline(), oldHeadlineEmph(), subheadIdiom(), subheadEmphIdiom();
  static FontUseCase caption(), captionEmph(), footnoteEmphIdiom(), headerEmph(), titleEmph();
  static FontUseCase label(), labelEmph();
  // Those of particular views.
  static FontUseCase informationTitleBase(), informationTitleDerivative(), bodyTextStyle();
  static FontUseCase footnoteTextStyle(), corvinaActionTitle(), accessoryTitle(), headerButton();
  static FontUseCase largeLockupTitle(), largeLockupSubtitle(), largeLockupHeavySubtitle();
  static FontUseCase episodeCaption(), episodeTitle(), episodeSummary(), previewFootnote();
  static FontUseCase episodeSubhead(), episodeTitleEmph(), episodeDuration(), playbackStatus();
  static FontUseCase editorialCaption(), editorialTitle(), editorialSubtitle(), editorialOverlayCaption();
  static FontUseCase paragraph(), productLockupSubtitle(), productRatingShelfRating();
  static FontUseCase reviewTitle(), reviewDate(), reviewUsername(), tapToRateTitle(), highlightItem();
  static FontUseCase productRatingCount(), productRatingOutOf(), offerButton(), inAppPurchase();
  static FontUseCase migrationTitle(), migrationMessage(), actionPill(), actionPillEmph();
  static FontUseCase videoPlaybackTime(), informationTitle(), informationSubtitle();
};

}

template <> struct std::hash<CorvinaKit::CorvinaStoreUI::IdiomSpecificFontUseCase> {
  std::size_t operator()(const CorvinaKit::CorvinaStoreUI::IdiomSpecificFontUseCase& useCase) const;
};

namespace CorvinaKit::CorvinaStoreUI {

struct FontUseCase : IdiomAwareValue<IdiomSpecificFontUseCase> {
  using IdiomAwareValue::IdiomAwareValue;
  // Without a text size in the traits: at that of the system. Worked out once for each.
  UIFontDescriptor fontDescriptor(const UITraitCollection& compatibleWith = {}) const;
  Ref<UIFont> font(const UITraitCollection& compatibleWith = {}) const;
};

}

template <>
struct std::hash<CorvinaKit::CorvinaStoreUI::FontUseCase>
    : std::hash<CorvinaKit::CorvinaStoreUI::IdiomAwareValue<CorvinaKit::CorvinaStoreUI::IdiomSpecificFontUseCase>> {};
