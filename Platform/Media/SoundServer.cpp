/*
 * Plays the samples that the mix fills in through a PulseAudio stream and keeps the volume in step
 * with the server's. play() connects a context; once that is ready it opens the stream, whose
 * callbacks then ask for samples. Callbacks on the loop's thread and calls from outside share one
 * Connection, guarded by the lock of the loop. When context or stream fails, both are given up
 * and, while something is to play, made anew after a second. What the listener hears goes through
 * the main run loop.
 */
#include "Platform/Media/SoundServer.h"

#include <pulse/pulseaudio.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Media/MediaFile.h"

namespace CorvinaKit {

namespace {

constexpr pa_sample_spec format{PA_SAMPLE_FLOAT32NE, MediaFile::sampleRate, 2};
// Two channels of four bytes each: at 44100 frames a second this would be 352800, of which
// wantedLatency takes 21168.
constexpr std::uint32_t bytesInASecond = MediaFile::sampleRate * 2 * sizeof(float);
constexpr double wantedLatency = 0.06;
constexpr double firstLatency = 0.02;  // until the server has told it
constexpr auto untilNextTry = PA_USEC_PER_SEC;

}

// The callbacks of the server run on its own thread, which then holds the lock of its loop.
struct SoundServer::Connection {
  // For calls from outside only: callbacks already run with the lock held, and PulseAudio forbids
  // taking it on the loop's own thread.
  class Lock {
   public:
    explicit Lock(const Connection& connection) : loop_(connection.loop) { pa_threaded_mainloop_lock(loop_); }
    Lock(const Lock&) = delete;
    ~Lock() { pa_threaded_mainloop_unlock(loop_); }

   private:
    pa_threaded_mainloop* loop_;
  };

  std::string name{};
  Mix mix{};
  Listener listener{};
  pa_threaded_mainloop* loop = nullptr;
  pa_context* context = nullptr;
  pa_stream* stream = nullptr;
  pa_time_event* nextTry = nullptr;
  std::optional<float> volume{};  // none: the one that the server remembers
  // isPlaying is what the program wants, not what the stream does; it may change while the stream
  // is still on its way. isMissed keeps isMissing from being told again at each failed try.
  bool isPlaying = false, isMissed = false;

  void connect();
  void disconnect();
  void tryAgainLater();
  void contextDidChange();
  void openStream();
  void streamDidChange();
  void write(std::size_t byteCount);
  void askForVolume();
  bool isStreamReady() const { return stream && pa_stream_get_state(stream) == PA_STREAM_READY; }
  bool isAlive() const {  // connected, or about to be; somebody may also have closed the stream alone
    return context && PA_CONTEXT_IS_GOOD(pa_context_get_state(context)) &&
           !(stream && !PA_STREAM_IS_GOOD(pa_stream_get_state(stream)));
  }
  // Needs a stream that is ready, which callers check first.
  void setPaused(bool isPaused) { finish(pa_stream_cork(stream, isPaused, nullptr, nullptr)); }
  // Nobody waits for the operation, so the reference to it is given back at once; it still runs to
  // its end. It is null if the request failed.
  static void finish(pa_operation* operation) {
    if (operation) pa_operation_unref(operation);
  }
};

void SoundServer::Connection::connect() {
  context = pa_context_new(pa_threaded_mainloop_get_api(loop), name.c_str());
  pa_context_set_state_callback(
      context, [](pa_context*, void* self) { static_cast<Connection*>(self)->contextDidChange(); }, this);
  pa_context_set_subscribe_callback(
      context,
      [](pa_context*, pa_subscription_event_type_t, std::uint32_t index, void* data) {
        auto& self = *static_cast<Connection*>(data);
        // Events come for the streams of all programs; only the one with our index matters.
        if (self.isStreamReady() && index == pa_stream_get_index(self.stream)) self.askForVolume();
      },
      this);
  pa_context_connect(context, nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);
}

// Also does for a connection that was half made or never made. The callbacks go first, else
// disconnecting would call contextDidChange(), which would report a missing server and plan
// another try.
void SoundServer::Connection::disconnect() {
  if (stream) {
    pa_stream_set_write_callback(stream, nullptr, nullptr);
    pa_stream_set_state_callback(stream, nullptr, nullptr);
    pa_stream_unref(std::exchange(stream, nullptr));
  }
  if (context) {
    pa_context_set_state_callback(context, nullptr, nullptr);
    pa_context_disconnect(context);
    pa_context_unref(std::exchange(context, nullptr));
  }
}

// What plays is heard again as soon as there is a server, or one that takes a stream.
void SoundServer::Connection::tryAgainLater() {
  // One timer at a time: context and stream may both fail and both ask for it.
  if (!isPlaying || nextTry) return;
  const auto retry = [](pa_mainloop_api* api, pa_time_event* event, const timeval*, void* data) {
    auto& self = *static_cast<Connection*>(data);
    api->time_free(event);
    self.nextTry = nullptr;
    // Within that second play() may have connected already, or pause() may have made it needless.
    if (!self.isPlaying || self.isAlive()) return;
    self.disconnect();
    self.connect();
  };
  timeval at{};
  pa_timeval_add(pa_gettimeofday(&at), untilNextTry);
  auto* api = pa_threaded_mainloop_get_api(loop);
  nextTry = api->time_new(api, &at, retry, this);
}

void SoundServer::Connection::contextDidChange() {
  // Also reached while connecting: the states on the way to ready count as alive and fall through
  // to the check below.
  if (!isAlive()) {
    if (!std::exchange(isMissed, true)) RunLoop::main().perform(listener.isMissing);
    return tryAgainLater();
  }
  if (pa_context_get_state(context) != PA_CONTEXT_READY) return;
  isMissed = false;
  // Without the subscription a volume changed in the desktop's mixer would go unnoticed.
  finish(pa_context_subscribe(context, PA_SUBSCRIPTION_MASK_SINK_INPUT, nullptr, nullptr));
  openStream();
}

void SoundServer::Connection::openStream() {
  stream = pa_stream_new(context, name.c_str(), &format, nullptr);
  if (!stream) return;
  pa_stream_set_write_callback(
      stream, [](pa_stream*, std::size_t byteCount, void* self) { static_cast<Connection*>(self)->write(byteCount); },
      this);
  pa_stream_set_state_callback(
      stream, [](pa_stream*, void* self) { static_cast<Connection*>(self)->streamDidChange(); }, this);
  constexpr auto usual = std::uint32_t(-1);
  // Only the second field, the length that the server aims to keep filled, is set; the largest
  // value leaves the others to the server.
  const pa_buffer_attr buffer{usual, std::uint32_t(wantedLatency * bytesInASecond), usual, usual, usual};
  const int flags = PA_STREAM_ADJUST_LATENCY | PA_STREAM_INTERPOLATE_TIMING | PA_STREAM_AUTO_TIMING_UPDATE |
                    (isPlaying ? 0 : PA_STREAM_START_CORKED);
  pa_cvolume wanted;
  // Without a volume of our own, null is passed below and the server picks the one it has stored.
  // A volume of 0.5 becomes half of PA_VOLUME_NORM.
  if (volume) pa_cvolume_set(&wanted, format.channels, pa_volume_t(*volume * PA_VOLUME_NORM));
  pa_stream_connect_playback(stream, nullptr, &buffer, pa_stream_flags_t(flags), volume ? &wanted : nullptr, nullptr);
}

void SoundServer::Connection::streamDidChange() {
  if (!isAlive()) return tryAgainLater();
  if (!isStreamReady()) return;
  setPaused(!isPlaying);  // which may have changed on the way
  askForVolume();
}

// Runs on the loop's thread when the server asks, and on the caller's when play() fills the
// buffer; the lock is held both times, so a slow mix holds up the loop.
void SoundServer::Connection::write(std::size_t byteCount) {
  if (!isPlaying) return;  // it would be heard first when it goes on
  pa_usec_t microseconds = 0;
  int isNegative = 0;
  // The latency is unknown until the first timing data has come from the server.
  const bool isKnown = pa_stream_get_latency(stream, &microseconds, &isNegative) == 0 && !isNegative;
  double latency = isKnown ? double(microseconds) / 1e6 : firstLatency;
  while (byteCount > 0) {
    void* data = nullptr;
    std::size_t size = byteCount;
    if (pa_stream_begin_write(stream, &data, &size) < 0 || !data) return;
    // The server may offer less room than asked for, which is why this loops, or more, which must
    // not be filled.
    size = std::min(size, byteCount);
    mix({static_cast<float*>(data), size / sizeof(float)}, latency);
    pa_stream_write(stream, data, size, nullptr, 0, PA_SEEK_RELATIVE);
    // The next piece is heard after this one: if 0.02 seconds were ahead and this piece lasts
    // 0.01, the mix is told 0.03.
    latency += double(size) / bytesInASecond;
    byteCount -= size;
  }
}

void SoundServer::Connection::askForVolume() {
  const auto answer = [](pa_context*, const pa_sink_input_info* info, int, void* data) {
    // The answer comes as a list, whose end is a call without info.
    if (!info) return;
    auto& self = *static_cast<Connection*>(data);
    // The louder channel counts, and anything amplified above the norm is told as 1.
    self.volume = std::min(float(pa_cvolume_max(&info->volume)) / PA_VOLUME_NORM, 1.0F);
    // Takes copies, as the connection may be gone by the time the run loop gets there.
    RunLoop::main().perform([tell = self.listener.volumeDidChange, volume = *self.volume] { tell(volume); });
  };
  finish(pa_context_get_sink_input_info(context, pa_stream_get_index(stream), answer, this));
}

SoundServer::SoundServer(const std::string& name, Mix mix, Listener listener)
    : connection_(new Connection{.name = name, .mix = std::move(mix), .listener = std::move(listener)}) {
  // Only the loop starts here; no server is looked for before the first play().
  connection_->loop = pa_threaded_mainloop_new();
  pa_threaded_mainloop_start(connection_->loop);
}

SoundServer::~SoundServer() {
  // Has to come first, and without the lock: it waits for the thread to end, after which no
  // callback can run into what is taken apart below. The loop goes last, since context and stream
  // live on it.
  pa_threaded_mainloop_stop(connection_->loop);
  connection_->disconnect();
  pa_threaded_mainloop_free(connection_->loop);
}

void SoundServer::play() {
  auto& connection = *connection_;
  const Connection::Lock lock(connection);
  const bool wasPlaying = std::exchange(connection.isPlaying, true);
  // A new stream starts by itself, as isPlaying is set by now. One still connecting needs nothing
  // either: streamDidChange() looks at isPlaying when it is ready.
  if (!connection.isAlive()) {
    connection.disconnect();
    connection.connect();
  } else if (connection.isStreamReady() && !wasPlaying) {
    // Requests that came during the pause were turned away by write(), so the room is filled here,
    // before the stream runs on.
    connection.write(pa_stream_writable_size(connection.stream));
    connection.setPaused(false);
  }
}

void SoundServer::pause() {
  auto& connection = *connection_;
  const Connection::Lock lock(connection);
  connection.isPlaying = false;
  if (!connection.isStreamReady()) return;
  connection.setPaused(true);
  connection.finish(pa_stream_flush(connection.stream, nullptr, nullptr));  // what is left would be heard later
}

void SoundServer::setVolume(float volume) {
  auto& connection = *connection_;
  const Connection::Lock lock(connection);
  // Kept even if there is no stream, for openStream() to pass on.
  connection.volume = volume;
  if (!connection.isStreamReady()) return;
  pa_cvolume wanted;
  pa_cvolume_set(&wanted, format.channels, pa_volume_t(volume * PA_VOLUME_NORM));
  connection.finish(pa_context_set_sink_input_volume(connection.context, pa_stream_get_index(connection.stream),
                                                     &wanted, nullptr, nullptr));
}

}
