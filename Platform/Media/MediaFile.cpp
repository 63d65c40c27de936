#include "Platform/Media/MediaFile.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <deque>
#include <numbers>
#include <string_view>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Media/MediaSources.h"
#include "Platform/Media/PixelBuffers.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/display.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace CorvinaKit {

namespace {

constexpr auto longestOpening = std::chrono::seconds(60);  // a slow line brings the cover of an episode first
constexpr std::int64_t mostPixels = 4096 * 2304;
constexpr double longestSide = 1 << 14;  // of a picture in a shape that nothing sensible has
constexpr int mostSamples = 10 * MediaFile::sampleRate;  // of one piece of sound
constexpr double latestTime = 1e9;  // in seconds
constexpr double widestPixel = 16;  // of its height
constexpr std::size_t mostBytesWaiting = 64 << 20;  // of one stream, until the other has come as far
constexpr std::int64_t mostBytesOfOpening = 64 << 20;  // before the streams are known; a cover may be among them
constexpr std::size_t largestBlock = 64 << 20;  // of memory, whatever a small file claims to become
constexpr int mostStreams = 16;  // of one file; each may take such a block
constexpr char knownFormats[] = "matroska,mov,ogg,mp3,wav,flac,aac,hls,mpegts";

struct Deleter {
  void operator()(AVFormatContext* context) const { avformat_close_input(&context); }
  void operator()(AVCodecContext* context) const { avcodec_free_context(&context); }
  void operator()(AVPacket* packet) const { av_packet_free(&packet); }
  void operator()(AVFrame* frame) const { av_frame_free(&frame); }
  void operator()(SwrContext* context) const { swr_free(&context); }
  void operator()(SwsContext* context) const { sws_freeContext(context); }
};
template <class T> using Owned = std::unique_ptr<T, Deleter>;

struct Source {
  std::string address{};
  const char* protocols = nullptr;  // that it may lead to
};

std::optional<Source> sourceAt(const URL& url) {
  const auto scheme = url.scheme();
  if (scheme == "file") return Source{"file:" + url.path(), "file"};
  if (scheme == "http" || scheme == "https") return Source{url.absoluteString(), "http,https,tcp,tls,crypto"};
  return std::nullopt;
}

void turnClockwise(const std::uint32_t* from, int width, int height, std::uint32_t* to) {
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) to[x * height + height - 1 - y] = from[y * width + x];
}

const std::uint8_t* displayMatrix(const AVStream& stream) {
#if LIBAVFORMAT_VERSION_INT < AV_VERSION_INT(60, 15, 100)
  return av_stream_get_side_data(&stream, AV_PKT_DATA_DISPLAYMATRIX, nullptr);
#else
  const auto& codec = *stream.codecpar;
  const auto* found =
      av_packet_side_data_get(codec.coded_side_data, codec.nb_coded_side_data, AV_PKT_DATA_DISPLAYMATRIX);
  return found ? found->data : nullptr;
#endif
}

int clockwiseTurns(const AVStream& stream) {  // that a camera asks for
  const auto* matrix = displayMatrix(stream);
  const double degrees = matrix ? av_display_rotation_get(reinterpret_cast<const std::int32_t*>(matrix)) : 0;
  return std::isfinite(degrees) ? (int(std::lround(-degrees / 90)) % 4 + 4) % 4 : 0;
}

}

std::string textFor(MediaFailure failure) {
  switch (failure) {
    case MediaFailure::missing:
      return systemText("This can’t be found any more.");
    case MediaFailure::unreachable:
      return systemText("The connection was lost.");
    case MediaFailure::unsupported:
      return systemText("This kind of file can’t be played.");
    case MediaFailure::damaged:
      return systemText("The file is damaged.");
  }
  return {};
}

struct MediaFile::Stream {
  Owned<AVCodecContext> codec{};
  std::deque<Owned<AVPacket>> waiting{};
  std::size_t bytesWaiting = 0;
  Owned<AVFrame> frame{av_frame_alloc()}, earlier{av_frame_alloc()};
  bool isDecoded = false;  // the frame, ahead of being asked for
  int index = -1;
  double secondsPerTick = 0;

  void add(Owned<AVPacket> packet) {
    bytesWaiting += packet->size;
    waiting.push_back(std::move(packet));
  }
  Owned<AVPacket> take() {
    auto packet = std::move(waiting.front());
    waiting.pop_front();
    bytesWaiting -= packet->size;
    return packet;
  }
  void clear() {
    waiting.clear();
    bytesWaiting = 0;
    isDecoded = false;
    avcodec_flush_buffers(codec.get());
  }
};

// An MP3 file says nowhere exactly how long it is, nor which time lies where: both are reckoned by what packets take.
struct MediaFile::Mp3 {
  static constexpr int manyPackets = 200;  // some five seconds

  Contents& contents;
  Stream& sound;
  int packetsRead = 0;  // since it was moved
  double bytesRead = 0, secondsRead = 0;  // likewise
  std::int64_t firstByte = -1, nextByte = -1;  // of the first packet, and after the last; none: not known
  bool isSteady = true;  // each packet had as many bytes as the average one, but for one that evens them out

  void add(const AVPacket& packet);
  bool changesRate();
  std::int64_t reckonedDuration();
  bool jump(double seconds, std::optional<std::int64_t> toByte = {});
  void seek(double seconds);
  void goOn(const Mp3& broken, double seconds);
};

struct MediaFile::Contents {
  struct SoundKind {
    int format = -1, rate = 0, channels = 0;
    bool operator==(const SoundKind&) const = default;
  };

  ~Contents() { close(); }

  std::function<bool()> isUnwanted;
  std::chrono::steady_clock::time_point giveUpAt;
  MediaSources sources;
  AVIOContext* main = nullptr;  // the source of the file itself
  Owned<AVFormatContext> file;
  bool isWeb = false, isAtEnd = false;
  std::optional<MediaFailure> failure;
  MediaFormat format;
  double start = 0;  // the time of the file at which it begins
  double shift = 0;  // of its times, after it was moved to a byte
  double soughtTime = 0, soundEnd = 0;
  std::optional<Stream> pictures, sound;
  std::optional<Mp3> mp3;  // if it is one
  int turns = 0;
  std::shared_ptr<PixelBuffers> buffers = std::make_shared<PixelBuffers>();
  Owned<SwsContext> scaler;
  Owned<SwrContext> resampler;
  SoundKind soundKind;  // that it takes

  void beginWaiting(std::chrono::seconds atMost = MediaSources::longestSilence, std::int64_t mostBytes = INT64_MAX) {
    giveUpAt = std::chrono::steady_clock::now() + atMost;
    sources.beginCounting(mostBytes);
  }
  bool isOverdue() const { return isUnwanted() || std::chrono::steady_clock::now() > giveUpAt; }
  static int isInterrupted(void* contents) {
    auto& self = *static_cast<Contents*>(contents);
    return self.isOverdue() || self.sources.areEndless();
  }
  MediaFailure failureFor(int error) {
    if (isWeb && isOverdue()) return MediaFailure::unreachable;  // what came until then only looks damaged
    // The last one is what an address says that has run out: to ask again is in vain.
    for (const int refusal : {AVERROR(ENOENT), AVERROR_HTTP_NOT_FOUND, AVERROR_HTTP_FORBIDDEN})
      if (error == refusal) return MediaFailure::missing;
    const bool isAboutContents =
        error == AVERROR_INVALIDDATA || error == AVERROR(EINVAL) || error == AVERROR_EOF || sources.areEndless();
    if (isWeb && !isAboutContents) return MediaFailure::unreachable;
    return pictures || sound ? MediaFailure::damaged : MediaFailure::unsupported;
  }

  std::optional<MediaFailure> open(const URL& url);
  void close();
  int findStreams();
  void choose(AVMediaType type, std::optional<Stream>& stream);
  void describe();
  bool readPacket();  // false: there is none
  Owned<AVPacket> nextPacket(Stream& stream);
  bool decode(Stream& stream);
  double time(const Stream& stream, const AVFrame& frame) const;
  void prepareScaler(const AVFrame& frame, int width, int height);
  MediaPicture picture(const AVFrame& frame, CGSize shownPixels);
  void prepareResampler(const AVFrame& frame);
  MediaSound resampled(const AVFrame& frame);
  bool isDurationNamed() const { return file->duration_estimation_method != AVFMT_DURATION_FROM_BITRATE; }
  bool jump(double seconds, std::optional<std::int64_t> toByte = {});
};

std::optional<MediaFailure> MediaFile::Contents::open(const URL& url) {
  av_log_set_level(AV_LOG_QUIET);  // it would write addresses with their keys
  av_max_alloc(largestBlock);
  const auto source = sourceAt(url);
  if (!source) return MediaFailure::unsupported;
  isWeb = url.scheme() != "file";
  file.reset(avformat_alloc_context());
  file->interrupt_callback = {isInterrupted, this};
  sources.serve(*file);
  av_opt_set(file.get(), "protocol_whitelist", source->protocols, 0);
  av_opt_set(file.get(), "format_whitelist", knownFormats, 0);
  beginWaiting(longestOpening, mostBytesOfOpening);
  file->url = av_strdup(source->address.c_str());  // which is asked for here and set anew below
  const int reached = file->io_open(file.get(), &main, file->url, AVIO_FLAG_READ, nullptr);
  av_freep(&file->url);
  if (reached < 0) return failureFor(reached);
  file->pb = main;
  const AVInputFormat* kind = nullptr;
  if (const int known = av_probe_input_buffer2(main, &kind, source->address.c_str(), nullptr, 0, 0); known < 0)
    return failureFor(known);
  if (std::string_view(kind->name) != "hls") file->max_streams = mostStreams;
  AVDictionary* options = nullptr;
  av_dict_set(&options, "http_persistent", "0", 0);  // until it plays, so that each question is counted
  auto* opening = file.release();  // which a failure frees
  const int opened = avformat_open_input(&opening, source->address.c_str(), kind, &options);
  av_dict_free(&options);
  file.reset(opening);
  if (opened < 0) return failureFor(opened);
  if (const int found = findStreams(); found < 0) return failureFor(found);
  av_opt_set_int(file.get(), "http_persistent", 1, AV_OPT_SEARCH_CHILDREN);
  choose(AVMEDIA_TYPE_VIDEO, pictures);
  choose(AVMEDIA_TYPE_AUDIO, sound);
  if (!pictures && !sound) return MediaFailure::unsupported;
  if (sound && std::string_view(kind->name) == "mp3") mp3.emplace(Mp3{*this, *sound});
  describe();
  return std::nullopt;
}

void MediaFile::Contents::close() {
  file.reset();
  if (main) sources.close(std::exchange(main, nullptr));
}

int MediaFile::Contents::findStreams() {  // for which it decodes their first pictures
  std::vector<AVDictionary*> limits(file->nb_streams);
  for (auto*& each : limits) av_dict_set_int(&each, "max_pixels", mostPixels, 0);
  const int found = avformat_find_stream_info(file.get(), limits.data());
  for (auto*& each : limits) av_dict_free(&each);
  return found;
}

void MediaFile::Contents::choose(AVMediaType type, std::optional<Stream>& stream) {
  const AVCodec* decoder = nullptr;
  const int index = av_find_best_stream(file.get(), type, -1, -1, &decoder, 0);
  if (index < 0 || !decoder) return;
  const auto& found = *file->streams[index];
  if (found.disposition & AV_DISPOSITION_ATTACHED_PIC) return;  // the cover of an episode
  Owned<AVCodecContext> codec(avcodec_alloc_context3(decoder));
  if (avcodec_parameters_to_context(codec.get(), found.codecpar) < 0) return;
  codec->thread_count = 1;  // more are no faster here, and each video would start nine
  codec->max_pixels = mostPixels;
  codec->pkt_timebase = found.time_base;
  if (avcodec_open2(codec.get(), decoder, nullptr) < 0) return;
  stream.emplace();
  stream->codec = std::move(codec);
  stream->index = index;
  stream->secondsPerTick = av_q2d(found.time_base);
}

void MediaFile::Contents::describe() {
  if (file->duration > 0 && !(mp3 && mp3->changesRate())) format.duration = double(file->duration) / AV_TIME_BASE;
  // Servers put advertisements into MP3 files, whose header then names less than they hold.
  format.isDurationExact = format.duration && isDurationNamed() && !mp3;
  if (file->start_time != AV_NOPTS_VALUE) start = double(file->start_time) / AV_TIME_BASE;
  format.hasSound = sound.has_value();
  if (!pictures) return;
  auto* stream = file->streams[pictures->index];
  const double ratio = av_q2d(av_guess_sample_aspect_ratio(file.get(), stream, nullptr));
  format.pictureSize = {stream->codecpar->width * (ratio > 0 ? std::clamp(ratio, 1 / widestPixel, widestPixel) : 1),
                        double(stream->codecpar->height)};
  turns = clockwiseTurns(*stream);
  if (turns % 2) std::swap(format.pictureSize.width, format.pictureSize.height);
}

bool MediaFile::Contents::readPacket() {
  if (isAtEnd || failure) return false;
  Owned<AVPacket> packet(av_packet_alloc());
  beginWaiting();
  int result = 0;
  do result = av_read_frame(file.get(), packet.get());
  while (result == AVERROR(EAGAIN) && !isInterrupted(this));
  // A server that named no length says by hanging up that this was all.
  const bool isAllThatCame = result == AVERROR(EIO) && file->pb && avio_size(file->pb) < 0;
  if (result == AVERROR_EOF || isAllThatCame) {
    isAtEnd = true;
  } else if (result < 0 && isUnwanted()) {
    return false;
  } else if (result < 0) {
    failure = failureFor(result);
  } else {
    if (mp3 && packet->stream_index == sound->index) mp3->add(*packet);
    for (auto* each : {&pictures, &sound})
      if (*each && (*each)->index == packet->stream_index) {
        (*each)->add(std::move(packet));
        if ((*each)->bytesWaiting > mostBytesWaiting) failure = MediaFailure::damaged;
        break;
      }
  }
  return !isAtEnd && !failure;
}

Owned<AVPacket> MediaFile::Contents::nextPacket(Stream& stream) {
  while (stream.waiting.empty())
    if (!readPacket()) return nullptr;
  return stream.take();
}

bool MediaFile::Contents::decode(Stream& stream) {
  if (std::exchange(stream.isDecoded, false)) return true;
  for (;;) {
    const int result = avcodec_receive_frame(stream.codec.get(), stream.frame.get());
    if (result >= 0 || result == AVERROR_EOF) return result >= 0;
    const auto packet = nextPacket(stream);
    if (!packet && isUnwanted()) return false;
    avcodec_send_packet(stream.codec.get(), packet.get());  // what is broken is left out, and ends nothing
  }
}

double MediaFile::Contents::time(const Stream& stream, const AVFrame& frame) const {
  if (frame.best_effort_timestamp == AV_NOPTS_VALUE) return std::max(soughtTime, soundEnd);
  return std::clamp(double(frame.best_effort_timestamp) * stream.secondsPerTick - start + shift, -latestTime,
                    latestTime);
}

void MediaFile::Contents::prepareScaler(const AVFrame& frame, int width, int height) {
  scaler.reset(sws_getCachedContext(scaler.release(), frame.width, frame.height, AVPixelFormat(frame.format), width,
                                    height, AV_PIX_FMT_RGB32, SWS_BILINEAR, nullptr, nullptr, nullptr));
  if (!scaler) return;
  const int colors =
      frame.colorspace == AVCOL_SPC_UNSPECIFIED && frame.height >= 720 ? int(AVCOL_SPC_BT709) : int(frame.colorspace);
  constexpr int one = 1 << 16;
  sws_setColorspaceDetails(scaler.get(), sws_getCoefficients(colors), frame.color_range == AVCOL_RANGE_JPEG,
                           sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, one, one);
}

MediaPicture MediaFile::Contents::picture(const AVFrame& frame, CGSize shownPixels) {
  if (shownPixels.width < 1 || shownPixels.height < 1) shownPixels = format.pictureSize;
  const double excess = std::sqrt(shownPixels.width * shownPixels.height / mostPixels);
  const auto length = [&](double pixels) {
    return int(std::lround(std::clamp(pixels / std::max(excess, 1.0), 1.0, longestSide)));
  };
  int width = length(shownPixels.width), height = length(shownPixels.height);
  if (turns % 2) std::swap(width, height);
  prepareScaler(frame, width, height);
  MediaPicture picture{.time = time(*pictures, frame)};
  if (!scaler) return picture;
  const auto count = std::size_t(width) * height + 64;  // the scaler may write past the end of a row
  auto pixels = buffers->take(count);
  std::uint8_t* const rows[4] = {reinterpret_cast<std::uint8_t*>(pixels.get())};  // it reads all four planes
  const int rowLengths[4] = {width * 4};
  sws_scale(scaler.get(), frame.data, frame.linesize, 0, frame.height, rows, rowLengths);
  for (int turn = 0; turn < turns; ++turn) {
    auto turned = buffers->take(count);
    turnClockwise(pixels.get(), width, height, turned.get());
    pixels = std::move(turned);
    std::swap(width, height);
  }
  picture.image = CGImage::opaque(width, height, std::move(pixels));
  return picture;
}

void MediaFile::Contents::prepareResampler(const AVFrame& frame) {  // the kind of sound may change on the way
  const SoundKind kind{frame.format, frame.sample_rate, frame.ch_layout.nb_channels};
  if (kind == std::exchange(soundKind, kind)) return;
  AVChannelLayout stereo{}, layout = frame.ch_layout;
  av_channel_layout_default(&stereo, 2);
  if (layout.order == AV_CHANNEL_ORDER_UNSPEC) av_channel_layout_default(&layout, kind.channels);
  SwrContext* made = nullptr;
  swr_alloc_set_opts2(&made, &stereo, AV_SAMPLE_FMT_FLT, sampleRate, &layout, AVSampleFormat(frame.format),
                      frame.sample_rate, 0, nullptr);
  resampler.reset(made);
  if (!made) return;
  // A voice is as loud in one channel as in two, and many channels don't add up to more than there can be.
  av_opt_set_double(made, "rematrix_maxval", 1, 0);
  if (kind.channels == 1) av_opt_set_double(made, "rematrix_volume", std::numbers::sqrt2, 0);
  if (swr_init(made) < 0) resampler.reset();
}

MediaSound MediaFile::Contents::resampled(const AVFrame& frame) {
  MediaSound result{.time = time(*sound, frame)};
  prepareResampler(frame);
  const int most = resampler ? swr_get_out_samples(resampler.get(), frame.nb_samples) : 0;
  if (most > 0 && most <= mostSamples) {  // else it is meant to fill the memory
    result.samples.resize(std::size_t(most) * 2);
    auto* to = reinterpret_cast<std::uint8_t*>(result.samples.data());
    const int count = swr_convert(resampler.get(), &to, most, const_cast<const std::uint8_t**>(frame.extended_data),
                                  frame.nb_samples);
    result.samples.resize(std::size_t(std::max(count, 0)) * 2);
  }
  soundEnd = result.time + double(result.samples.size() / 2) / sampleRate;
  return result;
}

bool MediaFile::Contents::jump(double seconds, std::optional<std::int64_t> toByte) {
  auto* source = file->pb;
  if (source) source->error = source->eof_reached = 0;  // of what was given up
  beginWaiting();
  const auto time = std::int64_t((std::max(seconds, 0.0) + start) * AV_TIME_BASE);
  const int result = toByte ? av_seek_frame(file.get(), -1, *toByte, AVSEEK_FLAG_BYTE)
                            : avformat_seek_file(file.get(), -1, INT64_MIN, time, time, 0);
  if (result < 0) {  // a live stream, or a slow one
    if (source) source->error = source->eof_reached = 0;  // it goes on where it is
    return false;
  }
  soughtTime = seconds;
  soundEnd = 0;
  isAtEnd = false;
  shift = 0;
  for (auto* stream : {&pictures, &sound})
    if (*stream) (*stream)->clear();
  return true;
}

void MediaFile::Mp3::add(const AVPacket& packet) {
  const double seconds = double(packet.duration) * sound.secondsPerTick;
  isSteady = isSteady && std::abs(packet.size - double(sound.codec->bit_rate) / 8 * seconds) <= 1;
  if (firstByte < 0) firstByte = packet.pos;
  nextByte = packet.pos + packet.size;
  ++packetsRead;
  bytesRead += packet.size;
  secondsRead += seconds;
}

// Whether its size says nothing about its length: it may name none, and take little for a silent beginning. From a slow
// server nobody waits for that.
bool MediaFile::Mp3::changesRate() {
  if (contents.isDurationNamed()) return false;
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
  const auto isKnown = [&] { return !isSteady || packetsRead >= manyPackets; };
  while (!isKnown() && (!contents.isWeb || std::chrono::steady_clock::now() < end) && contents.readPacket()) {}
  return !isSteady;
}

// In its ticks, if nothing names it: by what a second takes here.
std::int64_t MediaFile::Mp3::reckonedDuration() {
  constexpr int enoughPackets = 50;
  while (packetsRead < (isSteady ? enoughPackets : manyPackets) && contents.readPacket()) {}
  const auto size = avio_size(contents.file->pb) - firstByte;
  if (isSteady || contents.isDurationNamed() || size <= 0 || bytesRead <= 0)
    return contents.file->streams[sound.index]->duration;
  return std::int64_t(double(size) / bytesRead * secondsRead / sound.secondsPerTick);
}

bool MediaFile::Mp3::jump(double seconds, std::optional<std::int64_t> toByte) {
  nextByte = toByte.value_or(-1);
  if (!contents.jump(seconds, toByte)) return false;
  packetsRead = 0;
  bytesRead = secondsRead = 0;
  return true;
}

// A jump reads all up to its end. From the web that would take minutes: there the place is reckoned, and what lies
// there may show that it was the wrong one.
void MediaFile::Mp3::seek(double seconds) {
  if (!contents.isWeb) return void(jump(seconds));
  constexpr int mostJumps = 3;
  contents.file->flags |= AVFMT_FLAG_FAST_SEEK;
  for (int jumps = 0; jumps < mostJumps; ++jumps) {
    const auto duration = contents.file->streams[sound.index]->duration = reckonedDuration();
    if (!jump(seconds) || reckonedDuration() == duration) return;
  }
}

void MediaFile::Mp3::goOn(const Mp3& broken, double seconds) {
  firstByte = broken.firstByte;  // by which lengths are reckoned
  if (!jump(seconds, broken.nextByte)) return;
  while (sound.waiting.empty() && contents.readPacket()) {}
  const auto first = sound.waiting.empty() ? AV_NOPTS_VALUE : sound.waiting.front()->pts;
  if (first != AV_NOPTS_VALUE) contents.shift = seconds + contents.start - double(first) * sound.secondsPerTick;
}

MediaFile::MediaFile(const URL& url, std::function<bool()> isUnwanted) : contents_(std::make_unique<Contents>()) {
  contents_->isUnwanted = std::move(isUnwanted);
  contents_->failure = contents_->open(url);
  if (contents_->failure) contents_->close();
}

MediaFile::~MediaFile() = default;

std::optional<MediaFailure> MediaFile::failure() const { return contents_->failure; }

const MediaFormat& MediaFile::format() const { return contents_->format; }

void MediaFile::seek(double seconds) {
  auto& self = *contents_;
  if (self.mp3) self.mp3->nextByte = -1;
  if (!self.file || self.failure) return;
  self.mp3 ? self.mp3->seek(seconds) : void(self.jump(seconds));
}

void MediaFile::goOn(const MediaFile& broken, double seconds) {
  auto& self = *contents_;
  const auto& before = broken.contents_->mp3;
  const bool isExact = !self.failure && self.mp3 && before && before->nextByte > 0;
  isExact ? self.mp3->goOn(*before, seconds) : seek(seconds);
  const bool hasArrived = self.failure || self.soughtTime == seconds || self.isUnwanted();
  if (!hasArrived && self.file->duration > 0) self.failure = MediaFailure::unreachable;  // else it would begin anew
}

std::optional<MediaPicture> MediaFile::nextPicture(CGSize shownPixels) {
  auto& self = *contents_;
  if (!self.pictures || !self.decode(*self.pictures)) return std::nullopt;
  auto& stream = *self.pictures;
  // After a jump: the last one that isn't later.
  while (self.time(stream, *stream.frame) < self.soughtTime) {
    std::swap(stream.earlier, stream.frame);
    const bool isLast = !self.decode(stream);
    if (!isLast && self.time(stream, *stream.frame) <= self.soughtTime) continue;
    stream.isDecoded = !isLast;
    return self.picture(*stream.earlier, shownPixels);
  }
  return self.picture(*stream.frame, shownPixels);
}

std::optional<MediaSound> MediaFile::nextSound() {
  auto& self = *contents_;
  while (self.sound && self.decode(*self.sound)) {
    auto sound = self.resampled(*self.sound->frame);
    if (!sound.samples.empty() && self.soundEnd > self.soughtTime) return sound;
  }
  return std::nullopt;
}

}
