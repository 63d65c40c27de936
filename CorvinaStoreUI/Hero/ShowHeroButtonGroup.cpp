/*
 * Lays out the button row of a show's hero: a play button beside one slot that holds either a
 * follow button or a context menu. The body reads the subscription state from the state machine
 * once and passes it down, so both halves of the row agree on it. That state decides which episode
 * the play button offers, and the title comes from the same offer. The functions at the end are
 * also meant for callers elsewhere: ShowHeroCell finds the state machine with offerToFollow(), so
 * the state it watches belongs to the show that the button follows.
 */
#include "CorvinaStoreUI/Hero/ShowHeroButtonGroup.h"

#include <functional>
#include <optional>

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Buttons/FollowButtonPresenter.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "CorvinaStoreUI/Controls/ContextMenuOverlay.h"
#include "CorvinaStoreUI/Hero/HeroCard.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "CorvinaStoreUI/Primitives/InteractionContextAction.h"
#include "CorvinaStoreUI/Primitives/ShelfImpressionMetricsKey.h"
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

// Captures the state handle by copy, because the callback is kept by the view long after the
// reference passed in here has ended. Setting it inside withAnimation makes the change fade
// instead of jump.
std::function<void(bool isInside)> fadingTo(const State<bool>& isHovered) {
  return [isHovered](bool isInside) { withAnimation(Animation::default_(), [&] { isHovered.set(isInside); }); };
}

struct ShowHeroFollowButtonStyle {
  State<bool> isHovered{false};

  View makeBody(const ButtonStyleConfiguration& configuration) const {
    // Pressed is tested first, so a button that is pressed under the pointer gets 0.5 and not
    // 0.75. The sign's ink follows: 0.7 * 0.5 = 0.35 pressed, 0.7 * 0.75 = 0.525 hovered.
    const auto strength = configuration.isPressed ? 0.5 : isHovered() ? 0.75 : 1;
    // Used below as a negative inset, which grows the touch circle outwards without changing what
    // is drawn: 28 points of frame and 8 on either side make 44.
    const auto reach = isMac() ? 0.0 : 8.0;  // to the 44 points that a finger needs
    // Cut out alone: the sign, too, would only be lit by the disc, and not by the card.
    const auto disc = Color::clear().background(ShapeStyle(Material::thin).opacity(strength)).clipShape(Circle());
    return configuration.label.padding({7, 12, 7, 12})
        .font(Font::system(14).bold())
        .foregroundStyle(heroInk(0.7 * strength))
        .background(disc)
        .colorScheme(ColorScheme::dark)
        .contentShape(Circle().inset(-reach))
        .onHover(fadingTo(isHovered));
  }
};

struct ShowHeroFollowButton {
  Ref<ShowHero> model{};
  Ref<FollowButtonPresenter> presenter{};
  ObservedObject<ShowStateMachine> stateMachine{};
  Environment<InteractionContextKey> interactionContext{};
  Environment<ShelfImpressionMetricsKey> shelfImpressionMetrics{};

  // The hero's own metrics give the child and the surrounding shelf's give the parent. If either
  // is missing or yields no fields, no location is sent at all, rather than half of one.
  std::optional<ChildAndParentLocation> location() const {
    const auto &own = model->impressionMetrics(), &shelf = shelfImpressionMetrics();
    const auto child = own ? LocationFields::from(*own) : std::nullopt;
    const auto parent = shelf ? LocationFields::from(*shelf) : std::nullopt;
    if (!child || !parent) return {};
    return ChildAndParentLocation{*child, parent};
  }
  void follow() const {  // nothing while the show is followed, or about to be
    presenter->follow(interactionContext()->context(), {}, location());
  }
  View body() const {
    const bool isPending = std::holds_alternative<ShowState::FollowPending>(stateMachine->currentState().value);
    // The type size is fixed, so that the spinner keeps to the small disc whatever text size the
    // user has set.
    const auto spinner =
        View(ProgressView()).tint(Color::white(1, 0.6)).scaleEffect(0.8).dynamicTypeSize(UIContentSizeCategory::medium);
    const auto label = View(Image::systemName("plus"))
                           .modifier(hidden(isPending))
                           .overlay(isPending ? spinner : View())
                           .animation(Animation::default_().speed(2), isPending);
    const auto name = localizedString("AX_FOLLOW_BUTTON_LABEL");
    // Copies the whole view, since the button and the accessibility action both keep this callback
    // after body() has returned, when a captured this could dangle.
    const auto follow = [self = *this] { self.follow(); };
    return Button(follow, label)
        .frame({.width = 28, .height = 28})
        .buttonStyle(ShowHeroFollowButtonStyle{})
        .accessibilityLabel(name)
        .accessibilityAddTraits(UIAccessibilityTraits::button)
        .accessibilityAction(name, follow);
  }
};

struct ShowHeroContextMenuButton {
  Ref<ShowHero> model{};
  State<bool> isHovered{false};
  Environment<ObjectGraphKey> objectGraph{};

  View body() const {
    // Captures the hover value and not the state, so the glyph changes only when body() runs
    // again. The hovered 0.525 is 0.7 * 0.75, the same ink that the follow button has under the
    // pointer.
    const auto glyph = [isHovered = isHovered()] {
      return View(Image::systemName("ellipsis"))
          .foregroundStyle(heroInk(isHovered ? 0.525 : 0.7))
          .font(Font::title3().bold())
          .imageScale(UIImageSymbolScale::medium)
          .accessibilityHidden(true);  // the menu's button speaks
    };
    return View(ContextMenuOverlay{make<CorvinaContextMenuProvider>(model, objectGraph()), {}, glyph})
        .onHover(fadingTo(isHovered));
  }
};

}

// Followers get the episode and others the trailer, each falling back on whichever exists. With
// both present, a followed show plays the episode and an unfollowed one the trailer; with only a
// trailer, followers get it too.
Ref<Action> ShowHeroButtonGroup::playAction(bool isFollowed) const {
  // An action without an episode offer counts as missing. playButton() relies on this when it
  // dereferences the offer of the chosen action without a check.
  const auto playable = [](const Ref<Action>& action) { return episodeOfferIn(action) ? action : nullptr; };
  const auto episode = playable(model->playEpisodeAction()), trailer = playable(model->playTrailerAction());
  return !trailer || (isFollowed && episode) ? episode : trailer;
}

View ShowHeroButtonGroup::playButton(bool isFollowed) const {
  const auto action = playAction(isFollowed);
  // The spacer stands in for the button, since the row expects two views even when nothing can be
  // played.
  if (!action) return Spacer(0);
  return heroPlayButton(PlayButtonData::from(action, playButtonTitle(*episodeOfferIn(action))), objectGraph());
}

View ShowHeroButtonGroup::followOrMenuButton(bool isFollowed) const {
  const auto offer = offerToFollow(*model);
  // An identifier equal to a default-constructed one names no show, so there is nothing to follow
  // and the slot stays empty.
  if (offer->identifier() == EpisodeStateIdentifier()) return Spacer(0);
  const auto presenter = make<FollowButtonPresenter>(offer, false, objectGraph());
  // Both buttons stay in the stack and only their visibility changes, which lets them fade into
  // each other. Accessibility has to switch along with it, or a screen reader would find two
  // buttons in one place.
  return ZStack({View(ShowHeroFollowButton{model, presenter, stateMachine})
                     .modifier(hidden(isFollowed))
                     .accessibilityHidden(isFollowed),
                 View(ShowHeroContextMenuButton{model}).modifier(hidden(!isFollowed)).accessibilityHidden(!isFollowed)})
      .animation(Animation::default_().speed(2), isFollowed);
}

View ShowHeroButtonGroup::body() const {
  const bool isFollowed = stateMachine->currentState().isSubscribed();
  return heroButtonRow(playButton(isFollowed), followOrMenuButton(isFollowed))
      .frame({.maxWidth = infinity, .alignment = Alignment::bottom});
}

// Never returns null. The fallback is a new object on each call with only the id set, so compare
// offers by identifier() and not by pointer.
Ref<ShowOffer> offerToFollow(const ShowHero& show) {
  const auto context = as<PodcastContextAction>(show.contextAction());
  if (context && context->podcastOffer()) return context->podcastOffer();
  const auto offer = make<ShowOffer>();
  offer->setOrrinId(show.orrinId());
  return offer;
}

// The order of the tests matters: a trailer is named as such even in an episodic show, and an
// episodic show never gets as far as the numbers. A missing type counts as unknown and gets the
// plain play title.
std::string playButtonTitle(const EpisodeOffer& offer) {
  const auto type = offer.episodeType().value_or(EpisodeType::unknown);
  if (type == EpisodeType::trailer) return localizedString("TRAILER_EPISODE");
  if (type == EpisodeType::unknown) return localizedString("PLAY_BUTTON_PLAY");
  const auto show = offer.showOffer();
  if (show && show->showType() == ShowType::episodic) return localizedString("PLAY_ACTION_LATEST_EPISODE_SHORTER");
  // Missing numbers count as 0. Season 0 gives the plain title, season 1 with episode 1 the
  // first-episode title, season 1 with episode 5 numberText(0, 5), and season 2 with episode 3
  // numberText(2, 3). Season 1 without an episode number ends in numberText(1, 0).
  const auto season = offer.seasonNumber().value_or(0), episode = offer.episodeNumber().value_or(0);
  if (season < 1) return localizedString("PLAY_BUTTON_PLAY");
  if (season == 1 && episode == 1) return localizedString("PLAY_ACTION_FIRST_EPISODE");
  return season == 1 && episode > 1 ? numberText(0, episode) : numberText(season, episode);
}

}
