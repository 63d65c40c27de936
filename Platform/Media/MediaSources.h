// All that a media file is read from: one source, or the many of a playlist. It counts what comes, since tags and
// playlists go on for as long as their senders like, and are kept whole.
#pragma once

#include <chrono>
#include <cstdint>
#include <vector>

struct AVDictionary;
struct AVFormatContext;
struct AVIOContext;

namespace CorvinaKit {

class MediaSources {
 public:
  static constexpr auto longestSilence = std::chrono::seconds(10);  // of each

  void serve(AVFormatContext& file);  // which opens and closes them here from now on
  int close(AVIOContext* source);
  void beginCounting(std::int64_t mostBytes);
  bool areEndless();

 private:
  struct Counted {
    AVIOContext* context = nullptr;
    std::int64_t counted = 0;
    bool isPlaylist = false;
  };
  int open(AVFormatContext* file, AVIOContext** source, const char* url, int flags, AVDictionary** options);
  void count();

  int (*openAsUsual_)(AVFormatContext*, AVIOContext**, const char*, int, AVDictionary**) = nullptr;
  std::vector<Counted> open_;
  std::int64_t opened_ = 0, named_ = 0, bytes_ = 0, bytesOfPlaylists_ = 0, mostBytes_ = 0;
};

}
