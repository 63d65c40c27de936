/*
 * Hands the sound just played to a delegate at a steady rate while the tap is both enabled and
 * started. The setters change one flag each and leave the timer to updateTimer.
 */
#include "AppFamily/Services/QVCProcessAudioTap.h"

#include <algorithm>

#include "Platform/Foundation/Timer.h"
#include "Platform/Media/AudioMixer.h"

namespace CorvinaKit::Services {

static constexpr int sampleRate = 48000;

QVCProcessAudioTap::~QVCProcessAudioTap() {
  if (timer_) timer_->invalidate();
}

void QVCProcessAudioTap::init(int refreshRate, Weak<QVCProcessAudioTapDelegate> delegate) {
  // Within this range neither division by the rate fails, and each delivery asks for at least one
  // sample.
  refreshRate_ = std::clamp(refreshRate, 1, sampleRate);
  delegate_ = std::move(delegate);
}

void QVCProcessAudioTap::setEnabled(bool enabled) {
  isEnabled_ = enabled;
  updateTimer();
}

void QVCProcessAudioTap::start() {
  isStarted_ = true;
  updateTimer();
}

void QVCProcessAudioTap::stop() {
  isStarted_ = false;
  updateTimer();
}

void QVCProcessAudioTap::updateTimer() {
  const bool isRunning = isEnabled_ && isStarted_;
  // Starting twice keeps the running timer and its rhythm.
  if (isRunning == (timer_ != nullptr)) return;
  if (timer_) timer_->invalidate();
  timer_ = isRunning ? Timer::scheduled(1.0 / refreshRate_, true, weakly(this, &QVCProcessAudioTap::deliver)) : nullptr;
}

void QVCProcessAudioTap::deliver() {
  const auto delegate = delegate_.lock();
  if (!delegate) return;
  // At 15 deliveries a second each has 48000 / 15 = 3200 samples.
  delegate->didReceiveAudioSamples(AudioMixer::shared().justHeard(std::size_t(sampleRate / refreshRate_)));
}

}
