// The pixels of a picture that moves up and down as a whole by beginning elsewhere in memory: behind the last row comes
// the first one again.
#pragma once

#include <cstddef>
#include <memory>

class QImage;

class ScrollingPixels {
 public:
  // Null if the system has no room for it.
  static std::unique_ptr<ScrollingPixels> holding(const QImage& picture);
  ~ScrollingPixels();
  ScrollingPixels(const ScrollingPixels&) = delete;
  ScrollingPixels& operator=(const ScrollingPixels&) = delete;

  int farthest() const { return farthest_; }  // rows at once
  QImage movedDown(int rows);  // what comes in is left over from what has gone

 private:
  ScrollingPixels() = default;
  QImage picture() const;

  unsigned char* memory_ = nullptr;  // all of it twice, one after the other
  std::size_t length_ = 0, start_ = 0, stride_ = 0;
  int width_ = 0, height_ = 0, farthest_ = 0;
};
