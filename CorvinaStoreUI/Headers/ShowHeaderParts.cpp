/*
 * Turns the parts of a show's model that need a decision, such as which artwork stands for it and
 * which action its second button runs, into values or into the state of views passed in. The
 * functions keep no state of their own, so a header can call them again for each new model.
 */
#include "CorvinaStoreUI/Headers/ShowHeaderParts.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Controls/IntermediateButton.h"
#include "CorvinaStoreUI/Headers/ShowMetadataView.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"

namespace CorvinaKit::CorvinaStoreUI {

// Without a background this is true whatever the artwork, even a logo or none; with one, it takes
// a picture or key that isn't a logo.
bool hasCover(const ShowHeader& header) {
  const auto artwork = header.primaryArtwork();
  const bool isLogo = artwork.kind == HeaderModel::PrimaryArtwork::Kind::logo;
  return !header.backgroundArtwork() || (!isLogo && (artwork.artwork || artwork.artworkKey));
}

HeaderModel::PrimaryArtwork artworkBesideTexts(const ShowHeader& header) {
  auto shown = header.primaryArtwork();
  // A key alone counts as artwork, so the background steps in only when both are absent.
  if (!shown.artwork && !shown.artworkKey) shown.artwork = header.backgroundArtwork();
  const bool isLogo = shown.kind == HeaderModel::PrimaryArtwork::Kind::logo;
  if (isLogo && shown.artwork && !shown.artwork->backgroundColor)  // it's drawn for that of its page
    shown.artwork->backgroundColor = header.backgroundColor();
  return shown;
}

void showDescription(const ShowHeader& of, UIFontTextStyle style, FadingDescriptionLabel& in) {
  in.descriptionLabel()->setAttributedText(
      of.richDescription(UIFont::preferredFont(style), Fonts::preferred(style, UIFontSymbolicTraits::bold)));
  setAction(*in.moreButton(), of.fullDescriptionAction(), false);
  in.setNeedsLayout();
}

void showSecondaryAction(const ShowHeader& of, IntermediateButton& in) {
  const auto named = of.secondaryButtonAction();
  const auto replacement = of.secondaryButtonOverrideAction();
  // An override replaces only an action that exists, and the title still comes from the one it
  // replaces.
  in.setAction(named && replacement ? replacement : named);
  in.contentButton()->setTitle(named ? named->title() : std::nullopt, UIControl::State::normal);
}

void showMetadata(const ShowHeader& of, const BaseObjectGraph& objectGraph, ShowMetadataView& in) {
  const auto contract = objectGraph.inject<StoreDataProviderProtocol>()->bagContract();
  in.apply(of.metadata(), contract ? std::optional(contract->explicitContentBadgeTreatment) : std::nullopt);
}

}
