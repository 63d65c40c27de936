/*
 * Builds the hero card of a show from its background, its title and a chin that holds the text
 * above the buttons. The cell's body looks up one state machine and hands it to both the text area
 * and the button group, so the caption and the buttons change together when the show is followed.
 * The caption then fades from the rating, genre and explicit sign to the word for following.
 */
#include "CorvinaStoreUI/Hero/ShowHeroCell.h"

#include <cstddef>
#include <optional>
#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Hero/HeroCard.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "CorvinaStoreUI/Hero/ShowHeroButtonGroup.h"
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

// Empty when the average or the count is missing, when the average is not above zero, or when
// there are too few ratings: 30 give nothing, 31 are enough. The average keeps exactly one
// decimal, so 4 is written as 4.0.
std::string showHeroRating(const ShowHero& show) {
  constexpr int fewestRatings = 31;  // less say nothing
  const auto rating = show.averageRating().value_or(0);
  const auto count = show.ratingCount().value_or(0);
  if (rating <= 0 || count < fewestRatings) return {};
  const auto average = decimalText(rating, {.minimumFractionDigits = 1, .maximumFractionDigits = 1});
  return localizedFormatted("★ %@ (%@)", average.value_or(""), compactText(count));
}

struct ShowHeroTextArea {  // the description, and below it "Following" or what is known of the show
  Ref<ShowHero> model{};
  ObservedObject<ShowStateMachine> stateMachine{};
  Environment<CellSizeKey> cellSize{};
  Environment<ObjectGraphKey> objectGraph{};
  // The tint around the card, from which the caption's ink is derived so that it suits the colour
  // beneath.
  Environment<TintKey> ground{};

  View metadata() const {
    const bool isExplicit = model->contentRating() == ContentRating::explicit_;
    const auto line =
        EyebrowBuilder::concatenate({showHeroRating(*model), uppercased(model->genreName().value_or("")),
                                     isExplicit ? objectGraph()->inject<StoreDataProvider>()->explicitSymbol() : ""},
                                    false);
    // Without a line the view is empty, but caption() still stacks it with the text for followers.
    return line ? Text(*line) : View();
  }
  View caption(bool isFollowed) const {  // one line over the other, so that they fade into each other
    const auto following = Text(localizedString("HEARKEN_FOLLOWED")).textCase(TextCase::uppercase);
    return ZStack(Alignment::bottomLeading,
                  {following.modifier(hidden(!isFollowed)), metadata().modifier(hidden(isFollowed))})
        .frame({.maxWidth = infinity, .alignment = Alignment::bottomLeading})
        .font(CUITextStyle::caption2.emph())
        .foregroundStyle(heroCaptionInk(ground()))
        .lineLimit(1);
  }
  View body() const {
    const bool isFollowed = stateMachine->currentState().isSubscribed();
    const bool hasCaption = isFollowed || model->averageRating() || model->ratingCount() || model->genreName();
    // The caption takes one line from the description: three lines and a caption, or four lines
    // without one. Either way the text area holds at most four lines, though the caption's are
    // smaller or larger by their own font.
    const auto description =
        Text(rowText(model->descriptionText())->value())
            .frame({.maxWidth = infinity, .alignment = Alignment::bottomLeading})
            .font(cellSize().width >= leastWidthOfLargeHeroText ? CUITextStyle::subhead : CUITextStyle::footnote)
            .foregroundStyle(heroInk(0.8))
            .lineLimit(hasCaption ? 3 : 4);
    return VStack(HorizontalAlignment::center, 4, {description, hasCaption ? caption(isFollowed) : View()})
        .frame({.maxWidth = infinity, .alignment = Alignment::bottomLeading})
        .animation(Animation::default_().speed(2), isFollowed);
  }
};

}

View ShowHeroCell::body() const {
  // Takes the identifier from the same function that the follow button uses. If the two were
  // derived differently, following could change one state while the card watched another.
  const auto stateMachine =
      objectGraph_()->inject<ShowStateController>()->stateMachine(offerToFollow(*model_)->identifier());
  const auto chin =
      VStack(HorizontalAlignment::leading, heroSpacing,
             {View(ShowHeroTextArea{model_, stateMachine}).accessibilityElement(AccessibilityChildBehavior::combine),
              ShowHeroButtonGroup{model_, stateMachine}})
          .accessibilityElement(AccessibilityChildBehavior::combine);
  return heroCard(HeroBackgroundVariant(*model_), model_->title(), chin);
}

// Neither argument matters here: the same shelf cell serves for every item and trait collection.
ShelfCell ShowHeroCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return heroShelfCell();
}

}
