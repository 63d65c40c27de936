/*
 * A capsule button that shows an icon, a progress bar and a title for the data it is given, and
 * runs the action its presenter supplies. New data goes to the present presenter if that can take
 * it over, or else to a new one. What is shown comes from one PlayButtonAppearance:
 * setButtonState() stores it and update() moves the parts to it, animated when the button is in a
 * window. In return the button tells the presenter whether the waveform bars are on screen.
 */
#include "CorvinaStoreUI/Playback/PlayButton.h"

#include <algorithm>
#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Playback/PlayButtonParts.h"
#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat minimumHeight = 28, iconLeading = 2, iconWidth = 26, waveformSide = 16;
constexpr CGFloat barHeight = 5, barWidth = 25, barGap = 5, hiddenBarWidth = 7, hiddenBarLeading = 23;
constexpr CGFloat titleLeading = 28, titleTrailing = 11, titleMargin = 5;

}

void PlayButton::init(std::optional<Data> data, Theme theme, Ref<BaseObjectGraph> graph) {
  theme_ = theme;
  graph_ = std::move(graph);
  // The parts and the state exist before the base init, because layoutSubviews() and the colour
  // callbacks use them without a check and the base init may lead to them.
  symbolSwapView_ = make<SwapView>();
  progressView_ = make<SimpleProgressView>();
  buttonState_ = PlayButtonAppearance::unknown();
  UIButton::init(CGRect(0, 0, 100, 50));
  setMaximumContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);
  for (const auto& view : {Ref<UIView>(symbolSwapView_), Ref<UIView>(progressView_)}) {
    // Touches pass through the parts to the button itself.
    view->setUserInteractionEnabled(false);
    addSubview(view);
  }
  registerForTraitChanges(UITrait::preferredContentSizeCategory, weakly(this, &PlayButton::updateAll));
  // The bar's colours on a hero are worked out from resolved components, so they do not follow a
  // change of appearance by themselves.
  registerForTraitChanges(UITrait::affectingColorAppearance, weakly(this, &PlayButton::updateColors));
  heightAnchor().constraintGreaterThanOrEqualToConstant(minimumHeight)->setActive(true);
  addTarget({this, &PlayButton::trigger}, Event::primaryActionTriggered);
  setHoverStyle(UIHoverStyle{UIHoverStyle::Effect::lift, {.kind = UIShape::Kind::capsule}});
  updateAll();
  setData(std::move(data));
}

// What it plays

void PlayButton::setData(std::optional<Data> data) {
  data_ = std::move(data);
  setHidden(!data_);
  performWithoutAnimation([&] {
    if (data_ && presenter_ && presenter_->upgradeDataIfPossible(*data_)) return;
    setPresenter(data_ ? make<PlayButtonPresenter>(*data_, graph_) : nullptr);
  });
}

void PlayButton::setPresenter(Ref<PlayButtonPresenter> presenter) {
  // The old presenter is disconnected first, so that it can no longer send its state to a button
  // that now shows something else.
  if (presenter_) presenter_->setView({});
  presenter_ = std::move(presenter);
  if (!presenter_) return setButtonState(PlayButtonAppearance::unknown());
  presenter_->setView(weak(this));
  // If the new presenter reports an equal state, setButtonState() returns early and would not tell
  // it about the bars.
  updateWaveformStatus();  // the icon may be that of the episode before
}

void PlayButton::trigger() {
  if (!presenter_) return;
  make<UIImpactFeedbackGenerator>(UIImpactFeedbackGenerator::Style::light)->impactOccurred();
  runAction(presenter_->triggerAction(), strong(this), *this);
}

// What it shows

void PlayButton::setButtonState(PlayButtonAppearance state) {
  if (state == buttonState_) return;
  // The new state is stored before update() runs, because the methods it calls read buttonState_;
  // the old one is passed along for comparison.
  update(std::exchange(buttonState_, std::move(state)));
}

void PlayButton::updateAll() {
  performWithoutAnimation([this] {
    updateIcon();
    updateProgress();
    updateTitle();
    updateColors();
  });
}

// The icon and the title dissolve, while the bar comes out from under the icon.
void PlayButton::update(const PlayButtonAppearance& previous) {
  const auto changeIcon = [this, isNew = previous.icon != buttonState_.icon] {
    if (isNew) updateIcon();
  };
  // Out of a window or with animations off, the same three steps run directly.
  if (!window() || !areAnimationsEnabled()) {
    changeIcon();
    updateProgress();
    return updateTitle();
  }
  const bool barComesIn = !previous.showingProgress && buttonState_.showingProgress;
  animate(0.5, 0, barComesIn ? 0.5 : 0.7, barComesIn ? 0.5 : 0.2,
          UIViewAnimationOptions::allowUserInteraction | UIViewAnimationOptions::overrideInheritedOptions, [&] {
            // The inner durations override the outer 0.5 s, which nested animations would
            // otherwise take on: the icon dissolves in 0.1 s, and an arriving bar needs 0.15 s
            // after a wait of 0.02 s.
            transition(strong(this), 0.1,
                       UIViewAnimationOptions::allowUserInteraction |
                           UIViewAnimationOptions::overrideInheritedDuration |
                           UIViewAnimationOptions::transitionCrossDissolve,
                       changeIcon);
            if (barComesIn) {
              animate(0.15, 0.02,
                      UIViewAnimationOptions::allowUserInteraction | UIViewAnimationOptions::beginFromCurrentState |
                          UIViewAnimationOptions::overrideInheritedDuration |
                          UIViewAnimationOptions::overrideInheritedOptions,
                      [this] { updateProgress(); });
            } else {
              updateProgress();
            }
            updateTitle();
            // Laying out inside the block makes the new frames part of the animation; left to the
            // next pass, they would jump. The row is included because a new title can change the
            // button's width and move its neighbours.
            layoutIfNeeded();
            if (const auto row = superview()) row->layoutIfNeeded();
          });
}

void PlayButton::updateIcon() {
  if (const auto* symbol = std::get_if<PlayButtonSymbol>(&buttonState_.icon)) {
    symbolSwapView_->setView(make<UIImageView>(CorvinaStoreUI::image(*symbol, traitCollection())));
    // The waveform view is kept for later use, so it has to be told that it is hidden.
    if (waveformView_) waveformView_->setMode(WaveformPlayIndicator::PlayMode::hidden);
  } else {
    const auto& bars = std::get<PlayButtonBars>(buttonState_.icon);
    makeWaveformViewIfNeeded();
    // One waveform view serves all the bar states, so going from buffering to playing changes its
    // mode without swapping the view for itself.
    if (symbolSwapView_->view() != waveformView_) symbolSwapView_->setView(waveformView_);
    // Buffering wins over remote playing when both are set.
    waveformView_->setMode(bars.isBuffering         ? WaveformPlayIndicator::PlayMode::buffering
                           : bars.isPlayingRemotely ? WaveformPlayIndicator::PlayMode::playingRemote
                                                    : WaveformPlayIndicator::PlayMode::playing);
  }
  updateWaveformStatus();
}

void PlayButton::updateWaveformStatus() {
  using Status = PlayButtonPresenter::WaveformViewStatus;
  if (!presenter_) return;
  const bool showsBars = std::holds_alternative<PlayButtonBars>(buttonState_.icon);
  presenter_->setWaveformStatus(showsBars ? Status::onScreen : Status::offScreen);
}

void PlayButton::makeWaveformViewIfNeeded() {
  if (waveformView_) return;
  waveformView_ = make<WaveformPlayIndicator>(presenter_ ? presenter_->waveformSettings()
                                                         : ZTVRUWaveformSettings::currentSettings());
  waveformView_->setFrame({0, 0, waveformSide, waveformSide});
  // The callback looks up the presenter when it runs, so the view can outlast a change of
  // presenter. The weak reference keeps the subscription from holding the button.
  visibility_ = waveformView_->isVisible.publisher().receiveOnMain().sink(weakly(this, [](PlayButton& self) {
    if (self.presenter_) self.presenter_->updateWaveformTask();
  }));
}

void PlayButton::updateProgress() {
  progressView_->setProgress(buttonState_.progress);
  progressView_->setAlpha(buttonState_.showingProgress ? 1 : 0);
  // Placed here and not left to the layout pass, so that the bar's move belongs to the animation
  // this may be called from.
  placeParts();
}

CGFloat PlayButton::scaled(CGFloat length) const { return UIFontMetrics{}.scaledValue(length, traitCollection()); }

// At the standard text size the icon spans 2 to 28. A hidden bar waits at 23 with a width of 7,
// partly under the icon, and a shown one spans 28 to 53. With a height of 28 and a bar of 5, its
// top is at 11.5 before rounding to the screen's scale.
void PlayButton::placeParts() {
  const auto height = bounds().height(), bar = scaled(barHeight);
  const bool showsBar = buttonState_.showingProgress;
  symbolSwapView_->setFrame(leadingRect({scaled(iconLeading), 0, scaled(iconWidth), height}, *this));
  progressView_->setFrame(
      leadingRect({scaled(showsBar ? titleLeading : hiddenBarLeading), roundToViewScale((height - bar) / 2, *this),
                   showsBar ? barWidth : scaled(hiddenBarWidth), bar},
                  *this));
}

void PlayButton::layoutSubviews() {
  UIButton::layoutSubviews();
  placeParts();
}

// The host of the row measures again: "Play" may have become "12 min".
void PlayButton::updateTitle() {
  auto configuration = Configuration::gray();
  configuration.cornerStyle = Configuration::CornerStyle::capsule;
  configuration.baseBackgroundColor = theme_ == Theme::onHero
                                          ? UIColor::white(1, 0.95)
                                          : UIColor::dynamic(UIColor::systemGray6(), UIColor::systemGray5());
  // Must match placeParts(): with the bar the title starts at 28 + 25 + 5 = 58, which is 5 after
  // the bar's end. The bar's width is left unscaled in both places.
  const auto barRoom = buttonState_.showingProgress ? barWidth + scaled(barGap) : 0;
  const auto margin = scaled(titleMargin);
  configuration.contentInsets = {margin, scaled(titleLeading) + barRoom, margin, scaled(titleTrailing)};
  configuration.title = buttonState_.text;
  // Font and colour are read when the transformer runs, so it picks up the state of that moment.
  // If there is no bold variant, the plain font is used.
  configuration.titleTextAttributesTransformer = weakly(this, [](PlayButton& self, Configuration::TitleStyle& style) {
    const auto font = UIFontDescriptor::preferred(UIFontTextStyle::footnote, self.traitCollection());
    style.font = UIFont::withDescriptor(font.withSymbolicTraits(UIFontSymbolicTraits::bold).value_or(font));
    style.color = self.contentColor();
  });
  setConfiguration(std::move(configuration));
  if (const auto row = superview()) row->invalidateIntrinsicContentSize();
}

// Colours

void PlayButton::setTheme(Theme theme) {
  // The theme affects the background in the configuration as well as the bar's colours, so
  // updating the colours alone would not do.
  if (std::exchange(theme_, theme) != theme) updateAll();
}

// Being disabled comes before being highlighted.
Ref<UIColor> PlayButton::contentColor() const {
  if (!isEnabled()) return UIColor::secondaryLabel();
  return isHighlighted() ? tintColor()->withAlphaComponent(0.5) : tintColor();
}

void PlayButton::updateColors() {
  const auto color = contentColor();
  symbolSwapView_->setTintColor(color);
  if (theme_ == Theme::standard) {
    progressView_->setProgressTintColor(color);
    progressView_->setTrackTintColor(nullptr);
    return;
  }
  // Keeps the hue but mutes the rest. A saturation of 0.9 and a brightness of 1 become 0.3 and 0.7
  // for the progress, and 0.1 and 1 for the track, so the track stays the lighter of the two.
  const auto [hue, saturation, brightness, alpha] = color->cgColor(traitCollection()).hsb();
  progressView_->setProgressTintColor(UIColor::hsb(hue, std::min(saturation, 0.3), std::min(brightness, 0.7), alpha));
  progressView_->setTrackTintColor(UIColor::hsb(hue, std::min(saturation, 0.1), std::max(brightness, 0.85), alpha));
}

void PlayButton::stateDidChange() {
  UIButton::stateDidChange();
  updateColors();
}
void PlayButton::tintColorDidChange() {
  UIButton::tintColorDidChange();
  updateColors();
}

CGSize PlayButton::intrinsicContentSize() const {
  const auto size = UIButton::intrinsicContentSize();
  // The same minimum as the height constraint from init(), for those who ask for the size without
  // constraints.
  return {size.width, std::max(size.height, minimumHeight)};
}

std::optional<std::string> PlayButton::accessibilityLabel() const { return buttonState_.accessibilityLabel; }

}
