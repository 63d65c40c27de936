// Real files, from their first byte to what is heard.
#include "Platform/Media/MediaReader.h"

#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <bit>
#include <cmath>
#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <numbers>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Secrets.h"
#include "Platform/Foundation/Testing.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVURLAsset.h"
#include "Platform/Media/AudioMixer.h"
#include "Platform/Media/Testing.h"

namespace CorvinaKit {

using testing::ElementsAre;
using namespace std::string_literals;

namespace {

constexpr double loud = 20000 / 32768.0;  // as tone files are

struct MediaReaderTest : testing::Test {
  MediaReaderTest() { resetFoundation(); }

  double loudness() const {  // of the last tenth of a second
    const auto heard = AudioMixer::shared().justHeard(4800);
    double sum = 0;
    for (const float sample : heard) sum += double(sample) * sample;
    return std::sqrt(2 * sum / double(heard.size()));
  }
  double position(const AVPlayer& player) const { return player.currentItem()->currentTime().seconds(); }

  RunLoop& loop = RunLoop::main();
};

TEST_F(MediaReaderTest, whatPlaysIsHeardByTheClock) {
  const ToneFile tone(2);
  const auto player = make<AVPlayer>(tone.url());
  int ends = 0;
  const auto end = NotificationCenter::defaultCenter()
                       .publisher(AVPlayerItemDidPlayToEndTimeNotification)
                       .sink([&](const Notification&) { ++ends; });
  loop.run(1);
  EXPECT_EQ(loudness(), 0) << "it waits for play()";
  player->play();
  loop.run(1);
  EXPECT_NEAR(loudness(), loud, 0.01);
  const auto second = make<AVPlayer>(tone.url());
  second->play();
  loop.run(0.5);
  EXPECT_GT(loudness(), loud * 1.2) << "both at once";
  player->setMuted(true);
  second->pause();
  loop.run(0.2);
  EXPECT_EQ(loudness(), 0);
  loop.run(0.2);
  EXPECT_EQ(ends, 0);
  loop.run(0.2);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(player->rate()->value(), 0);
  EXPECT_NEAR(position(*player), 2, 1e-6);
  player->setMuted(false);
  player->seek({});
  player->play();
  loop.run(1);
  EXPECT_NEAR(loudness(), loud, 0.01) << "once more";
}

TEST_F(MediaReaderTest, isAsLoudInOneChannelAsInMany) {
  for (const int channels : {1, 2, 6}) {
    const ToneFile tone(1, 440, channels);
    const auto player = make<AVPlayer>(tone.url());
    player->play();
    loop.run(0.5);
    EXPECT_NEAR(loudness(), loud, 0.01) << channels;
  }
}

TEST_F(MediaReaderTest, theSoundFollowsTheClockWithoutALeap) {
  constexpr double frequency = 5, steepest = loud * 2 * std::numbers::pi * frequency / MediaFile::sampleRate;
  const ToneFile tone(30, frequency);
  const auto player = make<AVPlayer>(tone.url());
  player->play();
  std::vector<float> piece(960);
  float last = 0, longestStep = 0;
  const auto hear = [&](double seconds, double latency) {
    for (int i = 0; i < 100 * seconds; ++i) {
      AudioMixer::shared().mix(piece, latency);
      for (std::size_t sample = 0; sample < piece.size(); sample += 2)
        longestStep = std::max(longestStep, std::abs(piece[sample] - std::exchange(last, piece[sample])));
      loop.run(0.01);
    }
  };
  loop.run(1);
  for (int i = 0; i < 200; ++i) hear(0.01, i % 2 ? 0.02 : 0);  // servers guess at first
  hear(2, 0);
  hear(20, 0.03);  // the sound card has fallen behind
  EXPECT_LT(longestStep, 1.2 * steepest) << "no sample is left out or repeated";
  EXPECT_NEAR(last, loud * std::sin(2 * std::numbers::pi * frequency * (position(*player) + 0.03)), 0.08);
}

TEST_F(MediaReaderTest, whatCannotBePlayedSaysWhy) {
  const auto folder = std::filesystem::temp_directory_path() / "media-reader-tests";
  std::filesystem::create_directories(folder);
  const auto write = [&](const std::string& name, const std::string& contents) {
    std::ofstream(folder / name, std::ios::binary) << contents;
    return URL::file(folder / name);
  };
  const ToneFile tone(1);
  struct Case {
    URL url;
    std::string error;
  };
  for (const auto& [url, error] : {
           Case{URL::file(folder / "missing.mp4"), textFor(MediaFailure::missing)},
           Case{write("notes.mp4", "These are notes, and no video at all. "), textFor(MediaFailure::unsupported)},
           Case{write("empty.ogg", ""), textFor(MediaFailure::unsupported)},
           Case{write("list.mp4", "ffconcat version 1.0\nfile '" + tone.path() + "'\n"),
                textFor(MediaFailure::unsupported)},
           Case{*URL::parse("ftp://example.com/a.mp3"), textFor(MediaFailure::unreachable)},
           Case{*URL::parse("https://ida:secret@127.0.0.1:1/a.mp3?key=a"), textFor(MediaFailure::unreachable)},
       }) {
    const LogCapture log;
    const auto player = make<AVPlayer>(url);
    player->play();
    loop.run(1);
    EXPECT_EQ(player->currentItem()->status()->value(), 2) << url.absoluteString();
    EXPECT_EQ(player->error(), error) << url.absoluteString();
    EXPECT_EQ(position(*player), 0);
    ASSERT_EQ(log.lines().size(), 1U) << url.absoluteString();
    EXPECT_EQ(log.lines()[0].publicMessage, withoutSecrets(url) + " can't be played: " + error);
    player->replaceCurrentItem(nullptr);
    EXPECT_EQ(player->error(), std::nullopt);
  }
  std::filesystem::remove_all(folder);
}

TEST_F(MediaReaderTest, aJumpToTheEndEndsAsPlayingDoes) {
  const ToneFile tone(2);
  const auto player = make<AVPlayer>(tone.url());
  player->play();
  loop.run(0.5);
  player->seek({2, 1});
  EXPECT_EQ(position(*player), 2);
  loop.run(0.5);
  EXPECT_EQ(player->rate()->value(), 0);
  EXPECT_EQ(player->error(), std::nullopt);
  EXPECT_EQ(position(*player), 2);
}

class RecordedFile {  // plain sound in blocks of a tenth of a second, each with a time of its own
 public:
  RecordedFile(const std::string& name, double sampleRate, const std::vector<int>& tenths) {
    path_ = std::filesystem::temp_directory_path() / name;
    const auto audio = element("\xB5", bytes(std::bit_cast<std::uint64_t>(sampleRate), 8)) +
                       element("\x9F", bytes(1, 1)) + element("\x62\x64", bytes(16, 1));
    const auto track = element("\xD7", bytes(1, 1)) + element("\x73\xC5", bytes(1, 1)) + element("\x83", bytes(2, 1)) +
                       element("\x86", "A_PCM/INT/LIT") + element("\xE1", audio);
    auto contents = element("\x16\x54\xAE\x6B", element("\xAE", track));
    std::string block = bytes(0x81, 1) + bytes(0, 2) + bytes(0x80, 1);
    for (int i = 0; i < 4800; ++i) block += std::string(i / 50 % 2 ? "\x01\x40" : "\x01\xC0");
    block += '\1';  // is damaged at its end, which ends nothing
    for (const int time : tenths)
      contents += element("\x1F\x43\xB6\x75", element("\xE7", bytes(time * 100, 4)) + element("\xA3", block));
    std::ofstream(path_, std::ios::binary)
        << element("\x1A\x45\xDF\xA3", element("\x42\x82", "matroska")) << element("\x18\x53\x80\x67", contents);
  }
  RecordedFile(const RecordedFile&) = delete;
  ~RecordedFile() { std::filesystem::remove(path_); }
  URL url() const { return URL::file(path_); }

 private:
  static std::string bytes(std::uint64_t number, int count) {
    std::string bytes;
    while (count-- > 0) bytes += char(number >> (8 * count));
    return bytes;
  }
  static std::string element(const std::string& identifier, const std::string& contents) {
    return identifier + "\x01" + bytes(contents.size(), 7) + contents;
  }

  std::filesystem::path path_;
};

TEST_F(MediaReaderTest, oddTimesAndRatesDoNoHarm) {
  std::vector<int> times;
  for (int i = 0; i < 60; ++i) times.push_back(i % 30);  // another piece begins on the way, as in streams
  const RecordedFile twoPieces("two-pieces.mka", 48000, times), slow("slow.mka", 1, times);
  const auto player = make<AVPlayer>(twoPieces.url());
  player->play();
  for (const double second : {1, 4}) {
    loop.run(second - position(*player));
    EXPECT_GT(loudness(), 0.3) << second;
  }
  loop.run(3);
  EXPECT_NEAR(position(*player), 6, 0.01);
  player->replaceCurrentItem(make<AVPlayerItem>(make<AVURLAsset>(slow.url())));  // days, which would fill the memory
  player->play();
  loop.run(1);
  EXPECT_EQ(loudness(), 0);
}

class Server {  // answers one question after the other
 public:
  using Send = std::function<bool(std::string_view)>;  // false: nobody listens any more
  explicit Server(std::function<void(std::string_view question, const Send& send)> answer)
      : answer_(std::move(answer)) {
    address_.sin_family = AF_INET;
    address_.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address_;
    bind(socket_, reinterpret_cast<sockaddr*>(&address_), size);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address_), &size);
    listen(socket_, 4);
    thread_ = std::thread([this] {
      for (int visitor = 0; (visitor = accept(socket_, nullptr, nullptr)) >= 0; close(visitor)) serve(visitor);
    });
  }
  Server(const Server&) = delete;
  ~Server() {
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
  }
  URL url() const { return *URL::parse("http://127.0.0.1:" + std::to_string(ntohs(address_.sin_port)) + "/tone"); }

 private:
  void serve(int visitor) const {
    std::string question(4096, 0);
    question.resize(std::max<ssize_t>(recv(visitor, question.data(), question.size(), 0), 0));
    answer_(question, [=](std::string_view part) {
      while (!part.empty()) {
        const auto sent = send(visitor, part.data(), part.size(), MSG_NOSIGNAL);
        if (sent <= 0) return false;
        part.remove_prefix(std::size_t(sent));
      }
      return true;
    });
  }

  std::function<void(std::string_view question, const Send& send)> answer_;
  int socket_ = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address_{};
  std::thread thread_;
};

// What a server answers that hangs up after each 100 KB of a file.
std::string partOf(const std::string& contents, std::string_view question) {
  const auto range = question.find("bytes=");
  const auto start = range == question.npos ? 0 : std::stoul(std::string(question.substr(range + 6)));
  const auto size = std::to_string(contents.size());
  return "HTTP/1.1 206 Partial Content\r\nContent-Range: bytes " + std::to_string(start) + "-" +
         std::to_string(contents.size() - 1) + "/" + size +
         "\r\nContent-Length: " + std::to_string(contents.size() - start) + "\r\n\r\n" +
         contents.substr(start, 100'000);
}

constexpr double framesInASecond = 44100 / 1152.0;  // of an MP3 file

std::string silence(double seconds, bool isSmall = false) {  // as an MP3 file, in which each second takes as many bytes
  const auto frame = isSmall ? "\xFF\xFB\x10\xC4"s + std::string(100, 0) : "\xFF\xFB\x90\xC4"s + std::string(413, 0);
  std::string frames;
  for (int i = 0; i < seconds * framesInASecond; ++i) frames += frame;
  return frames;
}

double lengthOf(MediaFile& file) {  // as it is heard, in seconds
  std::size_t samples = 0;
  while (const auto sound = file.nextSound()) samples += sound->samples.size() / 2;
  return double(samples) / MediaFile::sampleRate;
}

struct WrittenFile {
  explicit WrittenFile(const std::string& contents) { std::ofstream(path, std::ios::binary) << contents; }
  WrittenFile(const WrittenFile&) = delete;
  ~WrittenFile() { std::filesystem::remove(path); }
  std::filesystem::path path = std::filesystem::temp_directory_path() / "written.mp3";
};

TEST_F(MediaReaderTest, anMp3FileEndsWhereNothingMoreComesWhateverItsHeaderSays) {
  for (const int named : {10, 40}) {
    auto header = silence(0.01);
    const int frames = int(named * framesInASecond);
    header.replace(21, 12, "Info\0\0\0\1\0\0"s + char(frames >> 8) + char(frames));
    const WrittenFile file(header + silence(20));
    const auto player = make<AVPlayer>(URL::file(file.path));
    player->play();
    loop.run(19);
    EXPECT_EQ(player->rate()->value(), 1) << named;
    loop.run(3);
    EXPECT_EQ(player->rate()->value(), 0) << named;
    EXPECT_EQ(player->error(), std::nullopt) << named;
    EXPECT_NEAR(position(*player), 20, 0.1) << named;
  }
}

TEST_F(MediaReaderTest, guessesNoLengthWhereTheRateChanges) {
  const WrittenFile steady(silence(20));
  EXPECT_NEAR(MediaFile(URL::file(steady.path), [] { return false; }).format().duration.value_or(0), 20, 0.1);
  const WrittenFile changing(silence(2, true) + silence(18));  // its size says 76 seconds
  const auto player = make<AVPlayer>(URL::file(changing.path));
  player->play();
  loop.run(1);
  EXPECT_TRUE(player->currentItem()->duration().isIndefinite);
  loop.run(21);
  EXPECT_NEAR(player->currentItem()->duration().seconds(), 20, 0.1) << "once all was read";

  const WrittenFile changingLate(silence(3) + silence(2, true));
  int pieces = 0, lastPiece = 0;
  const auto standStill = [&] {  // at the last piece that it reads
    if (++pieces == lastPiece) std::this_thread::sleep_for(std::chrono::milliseconds(400));
    return false;
  };
  for (const bool isSlow : {false, true}) {
    EXPECT_EQ(MediaFile(URL::file(changingLate.path), standStill).format().duration, std::nullopt) << isSlow;
    lastPiece = std::exchange(pieces, 0);
  }
}

TEST_F(MediaReaderTest, aSlowServerIsNotAskedForMoreThanTheBeginning) {
  const auto contents = silence(20);
  std::atomic<std::size_t> sent = 0;
  const Server server([&](auto, const Server::Send& send) {
    std::size_t piece = 30'000;  // enough to begin
    send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(contents.size()) + "\r\n\r\n");
    for (; sent < contents.size() && send(contents.substr(sent, piece)); sent += std::exchange(piece, 500))
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
  });
  MediaFile file(server.url(), [] { return false; });
  EXPECT_TRUE(file.nextSound());
  EXPECT_LT(sent, 80'000);
}

TEST_F(MediaReaderTest, jumpsToTheRightPlaceThoughTheRateChanges) {
  const auto contents = silence(5, true) + silence(15);
  const WrittenFile written(contents);
  const Server server([&](auto question, const Server::Send& send) { send(partOf(contents, question)); });
  for (const auto& [url, tolerance] :
       {std::pair(URL::file(written.path), 0.1), {server.url(), 4.0}}) {  // which nobody reads up to there
    MediaFile file(url, [] { return false; });
    file.seek(14);
    EXPECT_NEAR(lengthOf(file), 6, tolerance) << url.absoluteString();
  }
}

TEST_F(MediaReaderTest, goesOnAtTheByteWhereTheLineWasLost) {
  const auto contents = silence(5, true) + silence(15);
  const Server server([&](auto question, const Server::Send& send) { send(partOf(contents, question)); });
  MediaFile broken(server.url(), [] { return false; }), next(server.url(), [] { return false; });
  double heard = 0;
  while (heard < 8) heard += double(broken.nextSound()->samples.size() / 2) / MediaFile::sampleRate;
  next.goOn(broken, heard);
  const auto sound = next.nextSound();
  ASSERT_TRUE(sound);
  EXPECT_NEAR(sound->time, heard, 0.05);
  EXPECT_NEAR(heard + lengthOf(next), 20, 0.2);
}

TEST_F(MediaReaderTest, aServerThatHangsUpIsAskedForTheRest) {
  const ToneFile tone(3);
  std::ifstream opened(tone.path(), std::ios::binary);
  const std::string contents(std::istreambuf_iterator<char>(opened), {});
  const Server server([&](auto question, const Server::Send& send) { send(partOf(contents, question)); });
  MediaFile file(server.url(), [] { return false; });
  ASSERT_EQ(file.failure(), std::nullopt);
  EXPECT_NEAR(lengthOf(file), 3, 0.01);
  EXPECT_EQ(file.failure(), std::nullopt);
}

TEST_F(MediaReaderTest, aServerThatNamedNoLengthEndsByHangingUp) {
  const Server server([](auto, const Server::Send& send) { send("HTTP/1.0 200 OK\r\n\r\n" + silence(20)); });
  MediaFile file(server.url(), [] { return false; });
  EXPECT_NEAR(lengthOf(file), 20, 0.1);
  EXPECT_EQ(file.failure(), std::nullopt);
}

TEST_F(MediaReaderTest, aJumpLoadsNothingOfWhatItLeavesOut) {
  const auto contents = silence(100);  // in 17 parts
  std::atomic<int> questions = 0;
  const Server server([&](auto question, const Server::Send& send) {
    ++questions;
    send(partOf(contents, question));
  });
  MediaFile file(server.url(), [] { return false; });
  file.seek(90);
  const auto sound = file.nextSound();
  ASSERT_TRUE(sound);
  EXPECT_NEAR(sound->time, 90, 0.05);
  EXPECT_LT(questions, 8);
}

TEST_F(MediaReaderTest, whatNeverBeginsIsGivenUp) {
  const std::string playlist = "#EXTM3U\n#EXT-X-TARGETDURATION:1\n", parts = "#EXTINF:1,\npart.ts\n";
  const std::string cover =
      "ID3\4\0\0\x7f\x7f\x7f\x7f"
      "APIC\x7f\x7f\x7f\x70\0\0\0image/png\0\3\0"s;
  const std::string header = "HTTP/1.1 200 OK\r\nContent-Type: audio/mpegurl\r\n\r\n";  // else playlists are none
  std::string variants = "#EXTM3U\n";
  for (int i = 0; i < 3000; ++i) variants += "#EXT-X-STREAM-INF:BANDWIDTH=1\ntone\n";
  constexpr std::size_t enough = 200 << 20;
  constexpr int oftenEnough = 1000;
  struct Case {
    std::string beginning{}, rest{};  // again and again
    std::size_t mostBytes = 0;  // with those that the system takes ahead, some 40 MB
    int mostQuestions = oftenEnough;
  };
  for (const auto& [beginning, rest, mostBytes, mostQuestions] :
       {Case{playlist, parts, 60 << 20}, Case{cover, "picture", 150 << 20}, Case{variants, "", 1 << 20, 2},
        Case{"#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=1\ntone\n", "", 1 << 20}}) {  // it names itself
    std::string block;
    while (!rest.empty() && block.size() < 100'000) block += rest;
    std::atomic<std::size_t> sent = 0;
    std::atomic<int> questions = 0;
    const Server server([&](auto, const Server::Send& send) {
      if (++questions > oftenEnough || !send(header + beginning)) return;
      while (!block.empty() && sent < enough && send(block)) sent += block.size();
    });
    const MediaFile file(server.url(), [] { return false; });
    EXPECT_EQ(file.failure(), MediaFailure::unsupported);
    EXPECT_LT(sent, mostBytes) << beginning;
    EXPECT_LT(questions, mostQuestions) << beginning;
  }
}

TEST_F(MediaReaderTest, whatClaimsToBeLargeTakesNoMemory) {
  const auto path = std::filesystem::temp_directory_path() / "claims.wav";
  std::ofstream(path, std::ios::binary)
      << "RIFF\xFF\xFF\xFF\x7FWAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x80\x3E\0\0\2\0\x10\0"
         "LIST\xF0\xFF\xFF\x7FINFOINAM\0\xFF\xFF\x7F"s;  // a name of 2 GB
  const auto mostMemory = [] {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss >> 10;
  };
  const auto before = mostMemory();
  EXPECT_TRUE(MediaFile(URL::file(path), [] { return false; }).failure());
  EXPECT_LT(mostMemory() - before, 200);
  std::filesystem::remove(path);
}

struct PassingTime : RunLoopClock {
  Time now() const override { return std::chrono::steady_clock::now().time_since_epoch(); }
  void wait(std::optional<Time> until) override {
    std::unique_lock lock(mutex);
    const auto isOver = [&] { return std::exchange(isWoken, false); };
    const auto rest = until ? *until - now() : Time(std::chrono::seconds(1));
    woken.wait_for(lock, rest, isOver);
  }
  void wake() override {
    std::lock_guard lock(mutex);
    isWoken = true;
    woken.notify_all();
  }
  std::mutex mutex;
  std::condition_variable woken;
  bool isWoken = false;
};

TEST_F(MediaReaderTest, readsBesideTheLoopWhileTimePasses) {
  loop.setClock(std::make_unique<PassingTime>());
  const ToneFile tone(30);
  auto player = make<AVPlayer>(tone.url());
  player->play();
  EXPECT_TRUE(runUntil([&] { return loudness() > 0.3; }));
  player->seek({15, 1});
  EXPECT_TRUE(runUntil([&] { return position(*player) > 15.1 && loudness() > 0.3; })) << "goes on after the jump";
  player = nullptr;
  EXPECT_EQ(loudness(), 0);
  loop.run(0.05);  // its thread ends
}

TEST_F(MediaReaderTest, goesOnWhereItStoodOnceTheLineIsBack) {
  loop.setClock(std::make_unique<PassingTime>());
  const ToneFile tone(3);
  std::ifstream opened(tone.path(), std::ios::binary);
  const std::string contents(std::istreambuf_iterator<char>(opened), {});
  using Clock = std::chrono::steady_clock;
  const auto back = Clock::now() + std::chrono::seconds(11);  // longer than anybody waits for an answer
  std::atomic<int> questions = 0;
  const Server server([&](auto question, const Server::Send& send) {
    if (++questions == 1 || Clock::now() > back) send(partOf(contents, question));
  });
  const auto player = make<AVPlayer>(server.url());
  player->play();
  while (Clock::now() < back) loop.run(0.1);
  EXPECT_EQ(player->rate()->value(), 1) << "it only waits";
  EXPECT_LT(position(*player), 1.5);
  EXPECT_TRUE(runUntil([&] { return player->rate()->value() == 0; }));
  EXPECT_EQ(player->error(), std::nullopt);
  EXPECT_NEAR(position(*player), 3, 0.1);
}

}

}
