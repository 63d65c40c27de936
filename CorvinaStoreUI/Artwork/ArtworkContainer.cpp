/*
 * Wraps an artwork view and lays a play and a context button over it while the pointer is there.
 * The configure methods and setPlayAction store the actions and choose the episode whose play
 * state is followed; changes of either end in updateButtons. Buttons are made on the first hover,
 * or when an accessibility action needs them, and afterwards only change their alpha. The
 * container's init has to come first, since hovering and layout rely on the artwork view and style
 * it stores.
 */
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/HighlightItem.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Controls/BlurIconButton.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {

using Style = ArtworkContainer::Style;

namespace {

constexpr CGFloat buttonMargin = 10;

// The default covers the three styles whose play button fills the artwork.
const HoverStyle& hoverStyleOf(Style style) {
  switch (style) {
    case Style::general:
      return HoverStyle::shadowWithGradient();
    case Style::immediateDrillIn:
      return HoverStyle::lightGradient();
    case Style::showcase:
      return HoverStyle::artworkHighlight();
    default:
      return HoverStyle::highlightGradient();
  }
}

bool playsFromAnywhere(Style style) {  // the button covers the artwork
  return style == Style::immediatePlayLarge || style == Style::immediatePlaySmall || style == Style::immediatePlayMini;
}

// Callers also use a null result as the test for whether the style has a play button at all on
// this platform.
Ref<UIImage> playGlyph(Style style, bool isPlaying) {  // none: there is no such button
  if (!Platform::current().supportsPointer || style == Style::immediateDrillIn) return nullptr;
  if (playsFromAnywhere(style)) return UIImage::named(isPlaying ? "hover-largePause" : "hover-largePlay");
  return UIImage::named(isPlaying ? "hover-smallPause" : "hover-smallPlay");
}

std::string playButtonLabel(const EpisodePlayState& state) {
  return localizedString(state.isEpisodePlaying() ? "PLAY_BUTTON_PAUSE" : "AX_PLAY_BUTTON_PLAY");
}

std::optional<CGSize> playGlyphSize(Style style) {  // none: its own
  switch (style) {
    case Style::immediatePlaySmall:
      return CGSize{45, 45};
    case Style::immediatePlayMini:
      return CGSize{30, 30};
    case Style::showcase:
      return CGSize{34, 34};
    default:
      return {};
  }
}

// In bounds of 200 by 100 at the origin, a 30 by 30 button gets the origin {10, 60} on the left
// and {160, 60} on the right.
CGRect bottomCorner(const CGRect& bounds, CGSize size, bool isLeft) {
  const auto x = isLeft ? bounds.minX() + buttonMargin : bounds.maxX() - buttonMargin - size.width;
  return {{x, bounds.maxY() - buttonMargin - size.height}, size};
}

Ref<GradientView> makeLegibilityGradientView() {
  const auto view = make<GradientView>();
  view->setGradient(Gradient{.colors = {UIColor::white(0, 0), UIColor::white(0, 0.4)}});
  view->setCornerRadius(CardCorners::picture);
  view->layer()->setMaskedCorners(UIRectCorner::bottomLeft | UIRectCorner::bottomRight);
  view->setUserInteractionEnabled(false);
  view->setHidden(true);
  return view;
}

}

void ArtworkContainer::init(Style style, Ref<ArtworkView> artworkView, std::optional<HoverStyle> hoverStyle) {
  style_ = style;
  artworkView_ = std::move(artworkView);
  hoverStyle_ = hoverStyle.value_or(hoverStyleOf(style));
  // The general style rests on its own shadow whatever the artwork view has. Other styles take
  // over the view's shadow, and without one defaultStyle_ stays empty and the artwork view is left
  // as it came.
  if (style == Style::general) {
    defaultStyle_ = HoverStyle::shadowOnly();
  } else if (artworkView_->shadow()) {
    defaultStyle_ = HoverStyle{.shadow = artworkView_->shadow()};
  }
  UIView::init();
  addSubview(artworkView_);
  if (style == Style::showcase) addSubview(legibilityGradientView_ = makeLegibilityGradientView());
  if (defaultStyle_ && Platform::current().supportsPointer) artworkView_->setArtworkHoverStyle(defaultStyle_);
}

void ArtworkContainer::configure(const Ref<LegacyLockup>& lockup) {
  setActions(lockup->playAction(), lockup->contextAction());
  // Other lockups have no play state to follow; passing none also drops the state of an episode
  // shown here before.
  follow(as<LegacyEpisodeLockup>(lockup) ? episodeStateIdentifier(*lockup) : std::nullopt);
}

void ArtworkContainer::configure(const Ref<HighlightItem>& highlightItem) {
  setPlayAction(highlightItem->playAction());
}

void ArtworkContainer::setPlayAction(Ref<Action> action) {
  setActions(std::move(action), nullptr);
  follow(std::nullopt);
}

void ArtworkContainer::setActions(Ref<Action> play, Ref<Action> context) {
  playAction_ = std::move(play);
  contextAction_ = std::move(context);
  updateButtons();
}

void ArtworkContainer::follow(const std::optional<EpisodeStateIdentifier>& episode) {
  playbackStatusPresenter_ = followPlayState(episode, weak(this));
  // With no presenter, the state of the previous episode would stay in playState_, so the default
  // one replaces it and the buttons are brought up to date.
  if (!playbackStatusPresenter_) playStateDidChange({});
}

void ArtworkContainer::playStateDidChange(const EpisodePlayState& state) {
  playState_ = state;
  updateButtons();
}

void ArtworkContainer::updateButtons() {
  // Before the first hover there may be no buttons. Actions and state are stored all the same, and
  // setUpHoverButtons calls this again once it has made them.
  if (playButton_) {
    playButton_->setImage(playGlyph(style_, playState_.isEpisodePlaying()));
    playButton_->setAccessibilityLabel(playButtonLabel(playState_));
    playButton_->setHidden(!playAction_);
  }
  if (contextButton_) contextButton_->setHidden(!contextAction_);
}

void ArtworkContainer::playButtonTapped(UIView& tappedView) {
  // Pausing goes straight to the episode controller and leaves playAction_ alone; the action runs
  // only while the episode isn't playing.
  if (playState_.isEpisodePlaying()) return AppServices::shared()->episodeController->pause();
  runAction(playAction_, strong(&tappedView), *this);
}

void ArtworkContainer::updateHover(bool isHovering, bool animated) {
  if (isHovering == isHovering_) return;
  isHovering_ = isHovering;
  if (const auto withStatus = as<LegacyArtworkWithPlaybackStatusView>(artworkView_))
    withStatus->setProgressHidden(isHovering);
  if (isHovering && animated) {
    // Making and placing the buttons is kept apart from the alpha change below, which stays
    // outside this block so that the caller's animation can still fade them in.
    UIView::performWithoutAnimation([this] {  // or new buttons fly in from a corner
      setUpHoverButtons();
      layoutIfNeeded();
    });
  } else if (isHovering) {
    setUpHoverButtons();
  }
  // Leaving only makes the buttons transparent. They stay as subviews, and the next hover finds
  // them again.
  for (const auto& button : {playButton_, contextButton_})
    if (button) button->setAlpha(isHovering ? 1 : 0);
}

bool ArtworkContainer::hasContextButton() const {
  return Platform::current().supportsPointer && (style_ == Style::general || style_ == Style::immediatePlayLarge);
}

void ArtworkContainer::setUpHoverButtons() {
  const auto add = [this](Ref<UIImage> image, std::optional<CGSize> size, ButtonHandler handler) {
    const auto button = make<BlurIconButton>(std::move(image), size);
    button->setAlpha(0);  // fades in with the rest of the hover
    button->setHandler(std::move(handler));
    addSubview(button);
    return button;
  };
  // The glyph for play serves here to learn whether there is a button and to give it a first
  // image; updateButtons at the end swaps in pause if need be. The check for an existing button
  // makes repeated calls add nothing.
  if (const auto glyph = playGlyph(style_, false); glyph && !playButton_)
    playButton_ = add(glyph, playGlyphSize(style_), weakly(this, &ArtworkContainer::playButtonTapped));
  if (hasContextButton() && !contextButton_)
    contextButton_ =
        add(UIImage::named("hover-smallMore"), {}, weakly(this, [](ArtworkContainer& self, UIView& tapped) {
              if (self.contextAction_) runAction(self.contextAction_, strong(&tapped), tapped);
            }));
  updateButtons();
}

std::vector<UIAccessibilityCustomAction> ArtworkContainer::accessibilityCustomActions() const {
  std::vector<UIAccessibilityCustomAction> actions;
  // Takes a method that finds the button rather than the button itself, because there may be none
  // until the action is used. Finding it can create it, hence the const_cast in this const method.
  // The action reports failure if no button can be had.
  const auto offer = [&](const std::string& name, Ref<BlurIconButton> (ArtworkContainer::*button)()) {
    actions.push_back({name, weakly(const_cast<ArtworkContainer*>(this), [button](auto& self) {
                         const auto found = (self.*button)();
                         return found && found->accessibilityActivate();
                       })});
  };
  if (playAction_ && playGlyph(style_, false))
    offer(playButtonLabel(playState_), &ArtworkContainer::accessibilityPlayButton);
  if (contextAction_ && hasContextButton())
    offer(localizedString("AX_CONTEXT_MENU_BUTTON_LABEL"), &ArtworkContainer::accessibilityContextButton);
  return actions;
}

Ref<BlurIconButton> ArtworkContainer::accessibilityPlayButton() {
  setUpHoverButtons();
  return playButton_;
}
Ref<BlurIconButton> ArtworkContainer::accessibilityContextButton() {
  setUpHoverButtons();
  return contextButton_;
}

// Showcase puts a 34 by 34 button 16 points from the right and bottom edges: in a 200 by 200 area
// it spans 150 to 184 both ways. Small glyphs go to the left corner, or to the right one in
// right-to-left layouts, where the context button takes the opposite corner. A style without a
// glyph gets an empty frame.
CGRect ArtworkContainer::playButtonFrame(const CGRect& in) const {
  if (playsFromAnywhere(style_)) return in;
  if (style_ == Style::showcase) return {in.maxX() - 50, in.maxY() - 50, 34, 34};
  const auto glyph = playGlyph(style_, false);
  return glyph ? bottomCorner(in, glyph->size(), !isRightToLeft()) : CGRect();
}

void ArtworkContainer::layoutSubviews() {
  UIView::layoutSubviews();
  artworkView_->setFrame(bounds());
  if (legibilityGradientView_)
    legibilityGradientView_->setFrame({bounds().minX(), bounds().maxY() - 100, bounds().width(), 100});
  if (playButton_) playButton_->setFrame(playButtonFrame(bounds()));
  if (contextButton_) contextButton_->setFrame(bottomCorner(bounds(), contextButton_->imageSize(), isRightToLeft()));
}

}
