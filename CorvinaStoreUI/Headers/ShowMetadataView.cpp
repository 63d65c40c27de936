/*
 * Turns a show's metadata components into one line of attributed text for the label. Setup, new
 * components and a change of traits all end in showMetadata, which rebuilds the line from the
 * stored components, so they have to be stored before it runs. The parts stand in a fixed order,
 * whatever the order of the components.
 */
#include "CorvinaStoreUI/Headers/ShowMetadataView.h"

#include <string>

#include "AppFamily/CorvinaUI/Colors.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {

// With 30 ratings neither the stars nor the count show; with 31 both may.
constexpr int fewestRatingsThatCount = 31;

// Where the font has no bold form, the result is the plain font again and not an error.
static Ref<UIFont> boldVariant(const UIFont& of) {
  const auto& plain = of.fontDescriptor();
  const auto bold = plain.withSymbolicTraits(plain.symbolicTraits | UIFontSymbolicTraits::bold);
  return UIFont::withDescriptor(bold.value_or(plain));
}

void ShowMetadataView::init(bool uppercased) {
  uppercased_ = uppercased;
  DynamicTypeLabel::init(IdiomSpecificFontUseCase::footnote(), 1, NSLineBreakMode::byTruncatingTail);
  setAdjustsFontSizeToFitWidth(true);
  setMinimumScaleFactor(0.75);
  setTextColor(UIColor::secondaryLabel());
  layer()->setAllowsGroupBlending(false);
  showMetadata();
}

void ShowMetadataView::apply(const MetadataComponents& components,
                             const std::optional<MCRExplicitTreatment>& explicitTreatment) {
  components_ = components;
  explicitTreatment_ = explicitTreatment;
  showMetadata();
}

void ShowMetadataView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  DynamicTypeLabel::traitCollectionDidChange(previous);
  showMetadata();
}

void ShowMetadataView::showMetadata() {
  layer()->setCompositingFilter(suggestedTextBlendModeFilter(traitCollection()));
  setAttributedText(make<NSAttributedString>(attributedMetadata()));
}

AttributedString ShowMetadataView::attributedMetadata() const {
  AttributedString stars;
  std::string count, title, newEpisodes, frequency, explicitSign;
  for (const auto& component : components_)
    match(
        component,
        [&](const HeaderModel::Ratings& ratings) {
          // This leaves just the lambda for this component; the loop goes on with the others.
          if (ratings.numberOfRatings < fewestRatingsThatCount) return;
          AttributedString rating(decimalText(ratings.rating, {.maximumFractionDigits = 1}).value_or(""));
          if (!uppercased_) rating.addAttribute(NSAttributedStringKey::font, boldVariant(*font()), rating.fullRange());
          stars = "★ " + rating + " ";
          if (!ratings.formattedRatingCount.empty()) count = "(" + ratings.formattedRatingCount + ")";
        },
        [&](const HeaderModel::Title& part) { title = part.text; },
        [&](const HeaderModel::NewEpisodeCount& part) { newEpisodes = part.text; },
        [&](const HeaderModel::UpdateFrequency& part) { frequency = part.text; },
        [&](const HeaderModel::Explicit&) {
          if (explicitTreatment_) explicitSign = explicitTreatment_->stringCharacter;
        },
        [](const HeaderModel::Genre&) {});

  // Of the two texts about episodes one is shown, and new episodes win: with "2 new" and "Weekly"
  // the line has "2 new". Empty parts are erased before joining, or separators would stand side by
  // side.
  std::vector<std::string> parts{count, title, newEpisodes.empty() ? frequency : newEpisodes, explicitSign};
  std::erase(parts, "");
  for (auto& part : parts) part = isolated(part);
  const auto text = joined(parts, "\u2004·\u2004");
  // The rating is joined on afterwards and so escapes the uppercasing.
  const auto line = stars + (uppercased_ ? uppercased(text) : text);
  return line.length() > 0 ? line : " ";  // the line keeps its height
}

}
