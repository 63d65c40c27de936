/*
 * Maps each element of an episode's text to a pair of fonts, and each row style to its elements
 * and line limit, by switches that keep no state.
 */
#include "CorvinaStoreUI/Episodes/EpisodeInfoViewStyle.h"

namespace CorvinaKit::CorvinaStoreUI {

using UseCase = IdiomSpecificFontUseCase;

FontUseCase fontUseCase(EpisodeInfoViewElement element) {
  switch (element) {
    case EpisodeInfoViewElement::header:
      return {UseCase::subheadEmph(), UseCase::caption2Emph()};
    case EpisodeInfoViewElement::title:
      return {UseCase::title3(), UseCase::body()};
    case EpisodeInfoViewElement::description:
      return {UseCase::callout(), UseCase::subhead()};
    case EpisodeInfoViewElement::footer:
      break;
  }
  // Reached by the footer, and also by a value outside the enum, so there is a result on each
  // path.
  return {UseCase::callout(), UseCase::footnote()};
}
FontUseCase unplayedEpisodeTitleFontUseCase() { return {UseCase::title3Emph(), UseCase::bodyEmph()}; }

EpisodeInfoViewComponents componentsOf(EpisodeInfoViewStyle style) {
  using enum EpisodeInfoViewElement;
  switch (style) {
    case EpisodeInfoViewStyle::chart:
      return {{title, footer}, 2};
    case EpisodeInfoViewStyle::multiShow:
    case EpisodeInfoViewStyle::compactCard:
      return {{header, title, description}, 2};
    case EpisodeInfoViewStyle::macEpisodeSwoosh:
      return {{header, title, description}, 3};
    case EpisodeInfoViewStyle::singleShow:
    case EpisodeInfoViewStyle::macEpisodeList:
      return {{header, title, description}, 4};
    case EpisodeInfoViewStyle::card:
      break;
  }
  // For card: the highest limit, 7 lines for title and description together, so a title of 2
  // leaves 5.
  return {{header, title, description}, 7};
}

}
