// Reuses the memory of pictures that no image holds any more: new memory costs more than all else about a frame.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace CorvinaKit {

// Lends out pixel memory of one size at a time, whose deleter brings it back here and keeps the
// pool alive until then.
class PixelBuffers : public std::enable_shared_from_this<PixelBuffers> {
 public:
  std::shared_ptr<std::uint32_t[]> take(std::size_t count) {
    std::unique_lock lock(mutex_);
    // After a change from 100 to 200 the free ones go now; a buffer of 100 still lent out fails
    // the check in giveBack() and is deleted there.
    if (count != std::exchange(count_, count)) free_.clear();
    Buffer buffer;
    if (!free_.empty()) {
      buffer = std::move(free_.back());
      free_.pop_back();
    }
    lock.unlock();
    // Not filled, and a reused one still holds its old picture.
    if (!buffer) buffer.reset(new std::uint32_t[count]);
    return {buffer.release(),
            [pool = shared_from_this(), count](std::uint32_t* pixels) { pool->giveBack(Buffer(pixels), count); }};
  }

 private:
  using Buffer = std::unique_ptr<std::uint32_t[]>;
  static constexpr std::size_t mostFree = 6;
  void giveBack(Buffer buffer, std::size_t count) {
    std::lock_guard lock(mutex_);
    if (count == count_ && free_.size() < mostFree) free_.push_back(std::move(buffer));
  }

  std::mutex mutex_;
  std::size_t count_ = 0;
  std::vector<Buffer> free_;
};

}
