#include "Platform/Media/MediaReader.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <limits>
#include <mutex>
#include <thread>
#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

namespace {

constexpr double endless = std::numeric_limits<double>::infinity();
constexpr double soundAhead = 1, soundKept = 0.25;  // seconds; what was just heard may be asked for
constexpr std::ptrdiff_t picturesAhead = 4;
constexpr double longestStep = 2;  // a longer way is jumped, under a clock that is turned by hand
constexpr double steadiness = 0.04;  // runs of sound that lie closer than this follow each other
constexpr double newBeginning = 1;  // times that go back further begin anew, where a stream changes its source

struct SoundRun {
  std::int64_t start = 0;  // in samples
  std::vector<float> samples{};
  std::int64_t end() const { return start + std::int64_t(samples.size() / 2); }
};

}

// All fields but the file are guarded by the mutex. Only one thread works at a time, and it alone uses the file.
struct MediaReader::State {
  enum class Step { picture, sound, none };

  URL url{};
  Block didChange{};
  bool isByHand = false;
  std::atomic<bool> isUnwanted{false};
  std::atomic<bool> isJumpWanted{false};  // which ends what the file is being asked for
  std::unique_ptr<MediaFile> file{};

  std::mutex mutex;
  std::condition_variable isNeeded;
  std::optional<MediaFormat> format{};
  std::optional<MediaFailure> failure{};
  MediaCourse course{};
  std::optional<double> soughtTime{};
  double start = 0;  // where reading began
  CGSize shownPixels{};
  std::deque<MediaPicture> pictures{};
  std::deque<SoundRun> sound{};
  bool areAllPicturesRead = false, isAllSoundRead = false;
  bool isAwaited = false;  // to have read as far ahead as it does
  int vainReturns = 0;  // it was opened again, but couldn't begin where it stood

  double position() const { return std::max(course.positionAt(RunLoop::main().now()), 0.0); }
  double picturesEnd() const { return pictures.empty() ? 0 : pictures.back().time; }
  double soundEnd() const { return sound.empty() ? 0 : double(sound.back().end()) / MediaFile::sampleRate; }
  double end() const { return std::max({start, picturesEnd(), soundEnd()}); }  // once all is read
  double readUntil() const;
  void forgetWhatIsOver(double position);
  Step nextStep(double position) const;

  std::unique_ptr<MediaFile> openFile();
  void open();
  void openAgain(std::unique_lock<std::mutex>& lock);
  void jump(std::unique_lock<std::mutex>& lock);
  void read(Step step, std::unique_lock<std::mutex>& lock);
  void append(MediaSound&& read);
  bool work(std::unique_lock<std::mutex>& lock);  // false: there is nothing to do
  void workUntilUnwanted();
  void rest(std::unique_lock<std::mutex>& lock);
  void catchUp(std::unique_lock<std::mutex>& lock);
  void tell() const { RunLoop::main().perform(didChange); }
};

double MediaReader::State::readUntil() const {
  if (soughtTime) return 0;
  return std::min(areAllPicturesRead ? endless : picturesEnd(), isAllSoundRead ? endless : soundEnd());
}

void MediaReader::State::forgetWhatIsOver(double position) {
  constexpr double hair = 1e-6;  // by which the run loop, in whole nanoseconds, may be early for a picture
  while (pictures.size() > 1 && pictures[1].time <= position + hair) pictures.pop_front();
  const auto kept = std::int64_t((position - soundKept) * MediaFile::sampleRate);
  while (sound.size() > 1 && sound.front().end() < kept) sound.pop_front();
}

MediaReader::State::Step MediaReader::State::nextStep(double position) const {
  const auto later = std::ranges::count_if(pictures, [&](const auto& each) { return each.time > position; });
  const bool needsPicture = !areAllPicturesRead && later < picturesAhead;
  const bool needsSound = !isAllSoundRead && soundEnd() < position + soundAhead;
  if (needsPicture && (!needsSound || picturesEnd() <= soundEnd())) return Step::picture;
  return needsSound ? Step::sound : Step::none;
}

std::unique_ptr<MediaFile> MediaReader::State::openFile() {
  const auto isOpen = std::make_shared<bool>(false);  // a jump can wait for it
  auto file = std::make_unique<MediaFile>(url, [=, this] { return isUnwanted || (*isOpen && isJumpWanted); });
  *isOpen = true;
  return file;
}

void MediaReader::State::open() {
  file = openFile();
  std::lock_guard lock(mutex);
  failure = file->failure();
  format = file->format();
  areAllPicturesRead = failure || !(format->pictureSize.width > 0);
  isAllSoundRead = failure || !format->hasSound;
}

// The line is gone. What has been read plays on, then it waits, and goes on where it stood.
void MediaReader::State::openAgain(std::unique_lock<std::mutex>& lock) {
  constexpr std::chrono::seconds longestPause(10);
  std::unique_ptr<MediaFile> again;
  for (std::chrono::seconds pause(1); !again; pause = std::min(2 * pause, longestPause)) {
    isNeeded.wait_for(lock, pause, [this] { return isUnwanted.load(); });
    lock.unlock();
    again = openFile();
    lock.lock();
    if (isUnwanted || again->failure() == MediaFailure::missing) break;
    if (again->failure()) again = nullptr;
  }
  std::swap(file, again);
  if (soughtTime) return;
  const double next = std::max(start, readUntil());
  lock.unlock();
  file->goOn(*again, next);
  lock.lock();
  if (file->failure()) ++vainReturns;
}

void MediaReader::State::jump(std::unique_lock<std::mutex>& lock) {
  const double target = start = *std::exchange(soughtTime, std::nullopt);
  isJumpWanted = false;
  pictures.clear();
  sound.clear();
  areAllPicturesRead = !(format->pictureSize.width > 0);
  isAllSoundRead = !format->hasSound;
  lock.unlock();
  file->seek(target);
  lock.lock();
}

void MediaReader::State::append(MediaSound&& read) {
  const double gap = sound.empty() ? endless : read.time - soundEnd();
  if (gap <= -steadiness && gap >= -newBeginning) {  // nothing is heard twice
    const auto doubled = std::min(std::lround(-gap * MediaFile::sampleRate) * 2, std::ssize(read.samples));
    read.samples.erase(read.samples.begin(), read.samples.begin() + doubled);
  }
  if (read.samples.empty()) return;
  const auto start = gap < steadiness ? sound.back().end() : std::lround(read.time * MediaFile::sampleRate);
  sound.push_back({start, std::move(read.samples)});
}

void MediaReader::State::read(Step step, std::unique_lock<std::mutex>& lock) {
  const auto size = shownPixels;
  lock.unlock();
  auto picture = step == Step::picture ? file->nextPicture(size) : std::nullopt;
  auto run = step == Step::sound ? file->nextSound() : std::nullopt;
  lock.lock();
  if (soughtTime) return;  // meanwhile
  constexpr int mostVainReturns = 3;  // else a server that can't begin anywhere would be asked for good
  if (picture || run) vainReturns = 0;
  if (file->failure() == MediaFailure::unreachable && !isByHand && vainReturns < mostVainReturns)
    return openAgain(lock);
  failure = file->failure();
  const double repeated = picture ? picturesEnd() - picture->time : -1;  // after it was opened again
  if (picture && (pictures.empty() || repeated < 0 || repeated > newBeginning)) pictures.push_back(std::move(*picture));
  if (run) append(std::move(*run));
  if (step == Step::picture && !picture) areAllPicturesRead = true;
  if (step == Step::sound && !run) isAllSoundRead = true;
}

bool MediaReader::State::work(std::unique_lock<std::mutex>& lock) {
  if (soughtTime) {
    jump(lock);
    return true;
  }
  const double now = position();
  forgetWhatIsOver(now);
  const auto step = nextStep(now);
  if (step != Step::none) read(step, lock);
  return step != Step::none;
}

void MediaReader::State::workUntilUnwanted() {
  open();
  std::unique_lock lock(mutex);
  tell();
  while (!isUnwanted) {
    if (work(lock)) continue;
    if (std::exchange(isAwaited, false)) tell();
    rest(lock);
  }
  file.reset();
}

void MediaReader::State::rest(std::unique_lock<std::mutex>& lock) {
  const bool isAtEnd = areAllPicturesRead && isAllSoundRead;
  if (!(course.rate > 0) || isAtEnd) return isNeeded.wait(lock);
  double rest = soundAhead / 4;
  if (!areAllPicturesRead && pictures.size() > 1) rest = std::min(rest, (pictures[1].time - position()) / course.rate);
  isNeeded.wait_for(lock, std::chrono::duration<double>(std::max(rest, 0.002)));
}

void MediaReader::State::catchUp(std::unique_lock<std::mutex>& lock) {
  if (!isByHand || !file) return;
  if (position() > readUntil() + longestStep) soughtTime = position();
  while (work(lock)) {}
}

void MediaReader::init(URL url, Block didChange) {
  state_ = std::make_shared<State>();
  state_->url = std::move(url);
  state_->didChange = std::move(didChange);
  state_->isByHand = RunLoop::main().isTurnedByHand();
  if (!state_->isByHand) return std::thread([state = state_] { state->workUntilUnwanted(); }).detach();
  RunLoop::main().perform([state = std::weak_ptr(state_)] {
    const auto opened = state.lock();
    if (!opened) return;
    opened->open();
    opened->tell();
  });
}

MediaReader::~MediaReader() {
  {
    std::lock_guard lock(state_->mutex);
    state_->isUnwanted = true;
  }
  state_->isNeeded.notify_all();
}

void MediaReader::setChangeHandler(Block didChange) {
  std::lock_guard lock(state_->mutex);
  std::swap(state_->didChange, didChange);
}

std::optional<MediaFormat> MediaReader::format() const {
  std::lock_guard lock(state_->mutex);
  return state_->format;
}

std::optional<MediaFailure> MediaReader::failure() const {
  std::lock_guard lock(state_->mutex);
  return state_->failure;
}

void MediaReader::follow(const MediaCourse& course) {
  {
    std::lock_guard lock(state_->mutex);
    state_->course = course;
  }
  state_->isNeeded.notify_all();
}

void MediaReader::seek(double seconds) {
  {
    std::lock_guard lock(state_->mutex);
    state_->soughtTime = seconds;
    state_->isJumpWanted = true;
  }
  state_->isNeeded.notify_all();
}

bool MediaReader::isWaiting() const {
  std::unique_lock lock(state_->mutex);
  state_->catchUp(lock);
  const bool isWaiting = !state_->format || state_->readUntil() <= state_->position();
  if (isWaiting) state_->isAwaited = true;
  return isWaiting;
}

double MediaReader::readUntil() const {
  std::unique_lock lock(state_->mutex);
  state_->catchUp(lock);
  return state_->readUntil();
}

std::optional<double> MediaReader::end() const {
  std::unique_lock lock(state_->mutex);
  state_->catchUp(lock);
  const auto& self = *state_;
  if (self.soughtTime || !self.areAllPicturesRead || !self.isAllSoundRead) return std::nullopt;
  return self.end();
}

Ref<CGImage> MediaReader::picture(CGSize shownPixels) {
  auto& self = *state_;
  std::unique_lock lock(self.mutex);
  const bool isOtherSize = std::exchange(self.shownPixels, shownPixels) != shownPixels;
  if (isOtherSize && (self.isByHand || self.course.rate == 0)) {  // while it plays, the next ones follow soon
    self.soughtTime = self.position();
    self.isAwaited = true;
    self.isNeeded.notify_all();
  }
  self.catchUp(lock);
  self.forgetWhatIsOver(self.position());
  return self.pictures.empty() ? nullptr : self.pictures.front().image;
}

double MediaReader::nextPictureTime(double after) const {
  std::unique_lock lock(state_->mutex);
  state_->catchUp(lock);
  const auto next = std::ranges::find_if(state_->pictures, [&](const auto& each) { return each.time > after; });
  return next == state_->pictures.end() ? endless : next->time;
}

double MediaReader::positionAt(double time) const {
  std::lock_guard lock(state_->mutex);
  return state_->course.rate == 1 ? state_->course.positionAt(time) : std::nan("");
}

void MediaReader::addSound(std::span<float> to, double from) const {
  std::unique_lock lock(state_->mutex);
  state_->catchUp(lock);
  const auto first = std::lround(from * MediaFile::sampleRate), last = first + std::int64_t(to.size() / 2);
  for (const auto& run : state_->sound)
    for (auto at = std::max(run.start, first); at < std::min(run.end(), last); ++at)
      for (const int channel : {0, 1}) to[(at - first) * 2 + channel] += run.samples[(at - run.start) * 2 + channel];
}

}
