/*
 * Moves a row of bars between the looks of the play modes. setMode() records the mode at once,
 * then either starts a transition from makeTransition() or, while an exclusive group owns the
 * bars, queues one on that group's completions. Buffering begins with such a transition, whose end
 * starts a repeating pulse, and each pulse runs as an exclusive group. While playing, the heights
 * come from the waveform at each layout. Callbacks that need the indicator hold it weakly, so a
 * running animation doesn't keep it alive.
 */
#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <utility>

#include "CorvinaStoreUI/Playback/AnimationGroup.h"
#include "CorvinaStoreUI/Playback/BouncyBarsAsset.h"
#include "Platform/Foundation/Task.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat barRatio = 0.5, pulseHeight = 0.7;  // of a bar's share of the width; of the height
constexpr double fadeDelay = 0.03, pulseDelay = 0.1;  // from bar to bar
constexpr const char *heightKey = "cannedHeightAnimation", *widthKey = "cannedWidthAnimation",
                     *cornerKey = "cannedCornerAnimation";

Ref<UIViewPropertyAnimator> animator(double duration, CGPoint control1, CGPoint control2, Block animations) {
  const auto animator = make<UIViewPropertyAnimator>(duration, UICubicTimingParameters{control1, control2});
  animator->addAnimations(std::move(animations));
  return animator;
}

}

void WaveformPlayIndicator::init(Ref<ZTVRUWaveformSettings> settings) {
  settings_ = std::move(settings);
  waveform_ = ZTVRUWaveformData::zero();
  const auto tint = UIColor::tintColor();
  colorPalette_ = {tint, tint, tint, tint};
  UIView::init();
  // Each bar lies between two neighbouring stops, so six stops make five bars. They start
  // transparent because the first mode is hidden.
  for (std::size_t i = 1; i < settings_->stops.size(); i++) {
    const auto bar = make<UIView>();
    bar->setBackgroundColor(tint);
    bar->setAlpha(0);
    bars_.push_back(bar);
    addSubview(bar);
  }
}

// Places and colours

CGFloat WaveformPlayIndicator::barWidth() const {
  // With five bars in a width of 16, each has a share of 3.2 and is 1.6 wide.
  return bars_.empty() ? 0 : bounds().width() / CGFloat(bars_.size()) * barRatio;
}

void WaveformPlayIndicator::layoutBars() {
  const auto width = barWidth(), place = width / barRatio;
  for (std::size_t i = 0; i < bars_.size(); i++) {
    // fmin returns the other operand for NaN, so a NaN amplitude counts as 1, like one that is too
    // loud. Outside playing it is 0.
    const auto amplitude = mode_ == PlayMode::playing ? std::fmin(waveform_->amplitude(i), 1.0f) : 0;
    bars_[i]->setCenter({place * (CGFloat(i) + 0.5), bounds().midY()});
    bars_[i]->setCornerRadius(width / 2, CGCornerCurve::continuous);
    // The width is the least height, which makes a quiet or negative amplitude a round dot.
    bars_[i]->setBounds({0, 0, width, std::max(width, amplitude * bounds().height())});
  }
}

void WaveformPlayIndicator::layoutSubviews() {
  UIView::layoutSubviews();
  // A layout in the middle of an exclusive group would overwrite the bounds that it is animating.
  if ((mode_ == PlayMode::playing || mode_ == PlayMode::playingRemote) && !exclusiveAnimation_) layoutBars();
}

void WaveformPlayIndicator::didMoveToWindow() {
  UIView::didMoveToWindow();
  const bool wasVisible = isVisible.get();
  isVisible.set(window() != nullptr);
  // Places the bars on entering a window, whatever the mode, since layoutSubviews() skips some
  // modes.
  if (!wasVisible && isVisible.get()) layoutBars();
}

void WaveformPlayIndicator::setBarColor(const Ref<UIColor>& color) {
  for (const auto& bar : bars_) bar->setBackgroundColor(color);
}

void WaveformPlayIndicator::tintColorDidChange() {
  UIView::tintColorDidChange();
  if (mode_ == PlayMode::playing) setBarColor(tintColor());
}

void WaveformPlayIndicator::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  // Buffering is left out, as each pulse sets its colours itself.
  if (mode_ == PlayMode::paused) setBarColor(colorPalette_.pausedColor);
  if (mode_ == PlayMode::playing || mode_ == PlayMode::playingRemote) setBarColor(colorPalette_.playingColor);
}

// From mode to mode

void WaveformPlayIndicator::setMode(PlayMode mode) {
  const auto previous = std::exchange(mode_, mode);
  if (previous == mode) return;
  // Without this startPulsing() would refuse to begin again when buffering returns. A group that
  // is already running goes on.
  pulseTask_ = nullptr;
  // These were added to the layers by key and repeat practically without end, so they must be
  // taken off by hand.
  if (previous == PlayMode::playingRemote)
    for (const auto& bar : bars_)
      for (const auto* key : {heightKey, widthKey, cornerKey}) bar->layer()->removeAnimation(key);
  // Hiding doesn't wait for a running group. Clearing areBarsShown_ makes the next visible mode
  // fade the bars in again.
  if (mode == PlayMode::hidden) {
    areBarsShown_ = false;
    performWithoutAnimation([this] {
      for (const auto& bar : bars_) bar->setAlpha(0);
      layoutBars();
    });
  }
  if (!exclusiveAnimation_) return makeTransition()->start();
  // One waiting transition is enough, because makeTransition() reads mode_ when it runs: hidden,
  // playingRemote and playing set during one pulse lead to a single transition to playing.
  if (std::exchange(isTransitionWaiting_, true)) return;  // it will go to the mode of that time
  exclusiveAnimation_->completions.push_back(weakly(this, [](WaveformPlayIndicator& self) {
    self.isTransitionWaiting_ = false;
    self.runExclusively(self.makeTransition());
  }));
}

// Builds the way to the current mode but leaves starting it to the caller. For hidden the group is
// empty, as setMode() has already done the work.
Ref<AnimationGroup> WaveformPlayIndicator::makeTransition() {
  const auto group = make<AnimationGroup>();
  const auto add = [&](double duration, CGPoint control1, CGPoint control2, auto animations) {
    group->animators.push_back({animator(duration, control1, control2, weakly(this, animations))});
  };
  constexpr CGPoint quick1{0.5, 1}, quick2{0.89, 1};
  if (mode_ == PlayMode::hidden) return group;
  if (!std::exchange(areBarsShown_, true)) {
    // Bars that were hidden go to their places unseen, so that they fade in there instead of
    // travelling.
    performWithoutAnimation([this] { layoutBars(); });
    addFadeIn(*group);
  }
  switch (mode_) {
    case PlayMode::paused:
      add(0.9, {0.33, 1}, {0.67, 1}, [](WaveformPlayIndicator& self) {
        self.layoutBars();
        self.setBarColor(self.colorPalette_.pausedColor);
      });
      break;
    case PlayMode::buffering:
      add(0.25, quick1, quick2, [](WaveformPlayIndicator& self) {
        self.layoutBars();
        self.setBarColor(self.colorPalette_.pulseColorMin);
      });
      // Pulsing waits until the bars have shrunk to dots. The mode may have changed by then, so
      // startPulsing() checks it again.
      group->animators.back().propertyAnimator->addCompletion(
          weakly(this, [](WaveformPlayIndicator& self) { self.startPulsing(); }));
      break;
    case PlayMode::playingRemote:
      add(0.15, quick1, quick2, [](WaveformPlayIndicator& self) {
        self.layoutBars();
        self.setBarColor(self.colorPalette_.playingColor);
        self.startCannedAnimations();
      });
      break;
    default:
      // Playing changes just the colour here. The heights follow at the next layout.
      add(0.15, quick1, quick2, [](WaveformPlayIndicator& self) { self.setBarColor(self.colorPalette_.playingColor); });
  }
  return group;
}

// From the middle outwards.
void WaveformPlayIndicator::addFadeIn(AnimationGroup& to) const {
  const auto count = bars_.size();
  for (std::size_t i = 0; i < count; i++) {
    // For five bars the steps are 2, 1, 0, 1, 2, so the delays are 0.06, 0.03, 0, 0.03 and 0.06.
    // For four they are 1, 0, 0, 1.
    const auto stepsFromMiddle = (count - 1) / 2 - std::min(i, count - 1 - i);
    to.animators.push_back({animator(0.5, {0.32, 0}, {0.67, 0}, [bar = bars_[i]] { bar->setAlpha(1); }),
                            double(stepsFromMiddle) * fadeDelay});
  }
}

void WaveformPlayIndicator::runExclusively(const Ref<AnimationGroup>& group) {
  exclusiveAnimation_ = group;
  // This must be the first completion: a waiting transition sets exclusiveAnimation_ to its own
  // group, which a later reset would wipe out.
  group->completions.insert(group->completions.begin(),
                            weakly(this, [](WaveformPlayIndicator& self) { self.exclusiveAnimation_ = nullptr; }));
  group->start();
}

void WaveformPlayIndicator::startCannedAnimations() {
  if (!cannedAnimationAsset_) cannedAnimationAsset_ = make<BouncyBarsAsset>();
  // The asset is null if its file can't be loaded. The bars then stay dots, and the next call
  // tries again.
  if (!cannedAnimationAsset_) return;
  static std::random_device random;
  // Drawn once for all bars, so that they move as parts of the same variant.
  const auto variant = BouncyBarsAsset::Variant(random() % 3);
  for (std::size_t i = 0; i < bars_.size(); i++) {
    const auto animations = cannedAnimationAsset_->cannedAnimations(variant, int(i));
    if (!animations) continue;
    const auto layer = bars_[i]->layer();
    layer->add(animations->height, heightKey);
    layer->add(animations->width, widthKey);
    layer->add(animations->corner, cornerKey);
  }
}

// Buffering

void WaveformPlayIndicator::startPulsing() {
  if (mode_ != PlayMode::buffering || pulseTask_) return;
  pulseTask_ = Task::repeat(weakly(this, [](WaveformPlayIndicator& self) {
    self.pulse();
    // Five bars give 1.6. The last one starts at 0.4 and takes 0.25 up and 0.25 down, so it rests
    // from 0.9 on.
    return double(self.bars_.size()) * pulseDelay + 1.1;
  }));
}

void WaveformPlayIndicator::pulse() {
  const auto group = make<AnimationGroup>();
  const auto move = [](const Ref<UIView>& bar, CGFloat height, const Ref<UIColor>& color) {
    return animator(0.25, {0.11, 0}, {0.5, 0}, [bar, height, color] {
      bar->setBackgroundColor(color);
      bar->setBounds({0, 0, bar->bounds().width(), height});
    });
  };
  for (std::size_t i = 0; i < bars_.size(); i++) {
    const auto up = move(bars_[i], bounds().height() * pulseHeight, colorPalette_.pulseColorMax);
    // The way down is started by the end of the way up, and not if that was stopped elsewhere.
    up->addCompletion([down = move(bars_[i], barWidth(), colorPalette_.pulseColorMin)](UIViewAnimatingPosition end) {
      if (end == UIViewAnimatingPosition::end) down->startAnimation();
    });
    group->animators.push_back({up, double(i) * pulseDelay});
  }
  runExclusively(group);
}

}
