/*
 * Stands between libavformat and its input: serve hooks a format context, so its openings and
 * closings pass through open and close here. Reads aren't intercepted. Instead count looks at each
 * open context and adds what came since its last look, so the totals are only as fresh as the last
 * call that counted. The byte limit starts at zero, so beginCounting must set one before
 * areEndless can tolerate any bytes.
 */
#include "Platform/Media/MediaSources.h"

#include <algorithm>
#include <string_view>
#include <utility>

extern "C" {
#include <libavformat/avformat.h>
}

namespace CorvinaKit {

namespace {

constexpr std::int64_t mostBytesOfPlaylists = 6 << 20;  // they take twelve times as much memory
constexpr int mostSources = 300;  // that a playlist may lead to, or name, before something plays

std::int64_t sourcesNamedIn(std::string_view playlist) {  // each takes 10 KB of memory
  std::int64_t count = 0;
  for (const std::string_view name : {"#EXT-X-STREAM-INF:", "#EXT-X-MEDIA:"})
    for (auto at = playlist.find(name); at != playlist.npos; at = playlist.find(name, at + name.size())) ++count;
  return count;
}

}

void MediaSources::serve(AVFormatContext& file) {
  // Kept before the hook replaces it, since open hands over to it. The context holds a bare
  // pointer to this object, which must stay in place while the file uses it.
  openAsUsual_ = file.io_open;
  file.opaque = this;
  file.io_open = [](AVFormatContext* file, auto... source) {
    return static_cast<MediaSources*>(file->opaque)->open(file, source...);
  };
  file.io_close2 = [](AVFormatContext* file, AVIOContext* source) {
    return static_cast<MediaSources*>(file->opaque)->close(source);
  };
}

// Servers must prove who they are, and many hang up while somebody pauses. Playlists don't hand this on to their parts,
// so each opening says it.
int MediaSources::open(AVFormatContext* file, AVIOContext** source, const char* url, int flags,
                       AVDictionary** options) {
  if (areEndless()) return AVERROR_EXIT;
  AVDictionary* own = nullptr;
  if (!options) options = &own;
  av_dict_set(options, "tls_verify", "1", 0);
  av_dict_set(options, "reconnect", "1", 0);
  av_dict_set_int(options, "timeout", std::chrono::microseconds(longestSilence).count(), 0);
  ++opened_;
  const int result = openAsUsual_(file, source, url, flags, options);
  av_dict_free(&own);
  if (result >= 0) open_.push_back({*source});
  return result;
}

int MediaSources::close(AVIOContext* source) {
  // The last bytes must be counted now, for avio_close frees the context.
  count();
  std::erase_if(open_, [=](const Counted& each) { return each.context == source; });
  return avio_close(source);
}

void MediaSources::beginCounting(std::int64_t mostBytes) {
  count();
  opened_ = named_ = bytes_ = bytesOfPlaylists_ = 0;
  mostBytes_ = mostBytes;
}

bool MediaSources::areEndless() {
  count();
  return std::max(opened_, named_) > mostSources || bytes_ > mostBytes_ || bytesOfPlaylists_ > mostBytesOfPlaylists;
}

void MediaSources::count() {
  constexpr std::string_view playlist = "#EXTM3U";
  for (auto& [context, counted, isPlaylist] : open_) {
    const std::string_view read(reinterpret_cast<char*>(context->buffer), context->buf_end - context->buffer);
    if (counted == 0) isPlaylist = read.starts_with(playlist);
    const auto added = context->bytes_read - std::exchange(counted, context->bytes_read);
    bytes_ += added;
    if (!isPlaylist) continue;
    bytesOfPlaylists_ += added;
    // Searches only the new tail: with 1000 new bytes in a buffer of 4096, the last 1000. If more
    // came than the buffer holds, all of it is searched.
    named_ += sourcesNamedIn(read.substr(read.size() - std::min(std::size_t(added), read.size())));
  }
}

}
