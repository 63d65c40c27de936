#include "Platform/Media/AVAudioSession.h"

#include <algorithm>
#include <cmath>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NotificationCenter.h"

AVAudioSession& AVAudioSession::sharedInstance() {
  static auto& shared = *new AVAudioSession;
  return shared;
}

void AVAudioSession::setOutputVolume(float volume) {
  if (std::isnan(volume)) return;
  outputVolume_ = std::clamp(volume, 0.0F, 1.0F);
  DispatchQueue::main().async([volume = outputVolume_] {
    NotificationCenter::defaultCenter().post(AVSystemController_SystemVolumeDidChangeNotification, nullptr,
                                             {{AVSystemController_AudioVolumeNotificationParameter, volume}});
  });
}
