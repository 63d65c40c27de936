/*
 * Holds the output volume and keeps the mixer and the observers in step with it. A volume set by
 * the app goes to the mixer and is announced; one reported from outside is only stored and
 * announced, since sending it back could start an echo.
 */
#include "Platform/Media/AVAudioSession.h"

#include <algorithm>
#include <cmath>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Media/AudioMixer.h"

namespace CorvinaKit {

AVAudioSession& AVAudioSession::sharedInstance() {
  static auto& shared = *new AVAudioSession;
  return shared;
}

void AVAudioSession::setOutputVolume(float volume) {
  // std::clamp would let NaN through, as its comparisons with NaN are false.
  if (std::isnan(volume)) return;
  outputVolume_ = std::clamp(volume, 0.0F, 1.0F);
  AudioMixer::shared().setVolume(outputVolume_);
  announce();
}

void AVAudioSession::outputVolumeDidChange(float volume) {
  constexpr float step = 0.005F;  // the server rounds, and repeats what it was told
  // After 0.5, a report of 0.503 is ignored and one of 0.51 is taken.
  if (std::abs(volume - outputVolume_) < step) return;
  outputVolume_ = volume;
  announce();
}

void AVAudioSession::outputIsMissing() const {
  Logger("Media", "Sound").error("There is no sound server, so what plays can't be heard");
  NotificationCenter::defaultCenter().post(AVAudioSessionOutputIsMissingNotification);
}

void AVAudioSession::announce() const {
  // The volume is copied now, so each notification carries the value it was made for, even if
  // another change comes before it is delivered.
  DispatchQueue::main().async([volume = outputVolume_] {
    NotificationCenter::defaultCenter().post(AVSystemController_SystemVolumeDidChangeNotification, nullptr,
                                             {{AVSystemController_AudioVolumeNotificationParameter, volume}});
  });
}

}
