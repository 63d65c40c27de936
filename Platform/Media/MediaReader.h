// Reads a media file ahead of where it plays: at most a second of sound and four pictures. It does so on a thread of
// its own, or, under a clock that is turned by hand, in the call that asks: then nothing is ever late.
#pragma once

#include <memory>
#include <optional>
#include <span>

#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Media/MediaFile.h"

namespace CorvinaKit {

struct MediaCourse {  // how something plays on: from a position at a time of the run loop
  double position = 0, time = 0, rate = 0;  // in seconds
  double positionAt(double now) const { return position + (now - time) * rate; }
};

class MediaReader : public Object {
 public:
  ~MediaReader() override;  // on any thread; one that waits for its source ends by itself
  void init(URL url, Block didChange);  // opened, failed, or read what was missing; on a later turn
  void setChangeHandler(Block didChange);
  std::optional<MediaFormat> format() const;  // none before it is open
  std::optional<MediaFailure> failure() const;

  void follow(const MediaCourse& course);
  void seek(double seconds);
  bool isWaiting() const;  // for what comes at this moment
  double readUntil() const;  // how far it can play without waiting
  std::optional<double> end() const;  // known once it has read to the end
  Ref<CGImage> picture(CGSize shownPixels);  // of this moment; it gets that size as soon as it can
  double nextPictureTime(double after) const;  // infinite when there is none yet

  // For the mixer, on any thread.
  double positionAt(double time) const;  // not a number unless it plays at its own speed
  void addSound(std::span<float> to, double from) const;  // left, right, left, …; nothing where none was read

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}
