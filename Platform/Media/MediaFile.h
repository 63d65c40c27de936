// A media file or a stream of the web that is opened, moved to a time and decoded piece by piece. It knows no clock,
// and each call may take as long as its source does: a thread of its own calls it.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class CGImage;
class URL;

enum class MediaFailure { missing, unreachable, unsupported, damaged };
std::string textFor(MediaFailure failure);  // for people

struct MediaFormat {
  std::optional<double> duration{};  // in seconds; none: unknown, such as that of a live stream
  bool isDurationExact = false;  // not only guessed from the size of the file
  CGSize pictureSize{};  // as it is meant to be shown; none: only sound
  bool hasSound = false;
};

struct MediaPicture {
  double time = 0;
  Ref<CGImage> image{};
};

struct MediaSound {
  double time = 0;
  std::vector<float> samples{};  // left, right, left, …
};

class MediaFile {
 public:
  static constexpr int sampleRate = 48'000;
  // What a file refers to is taken from where it lies itself: a file leads only to files, the web only to the web.
  // `isUnwanted` ends a call that waits for its source.
  MediaFile(const URL& url, std::function<bool()> isUnwanted);
  ~MediaFile();
  std::optional<MediaFailure> failure() const;  // after which nothing more comes
  const MediaFormat& format() const;
  void seek(double seconds);
  void goOn(const MediaFile& broken, double seconds);  // where one of the same source has lost it
  std::optional<MediaPicture> nextPicture(CGSize shownPixels);  // scaled to this size if there is one; none: the end
  std::optional<MediaSound> nextSound();

 private:
  struct Stream;
  struct Mp3;
  struct Contents;
  std::unique_ptr<Contents> contents_;
};

}
