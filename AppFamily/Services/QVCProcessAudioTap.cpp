#include "AppFamily/Services/QVCProcessAudioTap.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "Platform/Foundation/Timer.h"

namespace Services {

static constexpr int sampleRate = 48000;

QVCProcessAudioTap::~QVCProcessAudioTap() {
  if (timer_) timer_->invalidate();
}

void QVCProcessAudioTap::init(int refreshRate, Weak<QVCProcessAudioTapDelegate> delegate) {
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
  if (isRunning == (timer_ != nullptr)) return;
  if (timer_) timer_->invalidate();
  timer_ = isRunning ? Timer::scheduled(1.0 / refreshRate_, true, weakly(this, &QVCProcessAudioTap::deliver)) : nullptr;
}

void QVCProcessAudioTap::deliver() {
  const auto delegate = delegate_.lock();
  if (!delegate) return;
  std::vector<float> samples(sampleRate / refreshRate_);
  for (auto& sample : samples) {
    const double seconds = double(position_++) / sampleRate;
    double sum = 0;
    for (const double frequency : {110.0, 440.0, 1760.0, 5000.0})  // each swells and fades at a pace of its own
      sum += std::sin(2 * std::numbers::pi * frequency * seconds) * (1 + std::sin(seconds * std::sqrt(frequency) / 5));
    sample = float(sum / 8);
  }
  delegate->didReceiveAudioSamples(samples);
}

}
