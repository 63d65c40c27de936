// The pixels of a picture of which most moves up and down, as a page does that scrolls. They don't move in memory: the
// picture begins elsewhere in it, and behind the last row comes the first one again.
#pragma once

#include <cstddef>
#include <memory>

class QImage;
class QRect;

class ScrollingPixels {
 public:
  static std::unique_ptr<ScrollingPixels> of(const QImage& picture);  // null if the system has no room for them
  ~ScrollingPixels();
  ScrollingPixels(const ScrollingPixels&) = delete;
  ScrollingPixels& operator=(const ScrollingPixels&) = delete;

  QImage picture() const;
  bool isQuickFor(const QRect& box, int down) const;  // since more of the picture moves than stays
  void move(const QRect& box, int down);  // the rows that come in look like anything

 private:
  ScrollingPixels() = default;
  std::size_t bytesOf(int rows) const { return std::size_t(rows) * stride_; }

  unsigned char* memory_ = nullptr;  // all of it twice, one after the other
  std::size_t length_ = 0, start_ = 0, stride_ = 0;
  int width_ = 0, height_ = 0, rows_ = 0;
};
