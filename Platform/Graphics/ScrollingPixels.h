// The pixels of a picture of which most moves up and down, as a page does that scrolls. They don't move in memory: the
// picture begins elsewhere in it, and behind the last row comes the first one again. What lies beside the page moves
// along, and is only put back once somebody looks at it.
#pragma once

#include <cstddef>
#include <memory>

class QImage;
class QRect;
class QSize;

namespace CorvinaKit {

class ScrollingPixels {
 public:
  // Takes a while. Null if the system has no room for them.
  static std::unique_ptr<ScrollingPixels> forSize(QSize size);
  ~ScrollingPixels();
  ScrollingPixels(const ScrollingPixels&) = delete;
  ScrollingPixels& operator=(const ScrollingPixels&) = delete;

  QImage picture() const;  // in any colours at first
  bool isQuickFor(const QRect& box, int down) const;  // it is as high as the picture, and most of it
  void move(const QRect& box, int down);  // the rows that come in look like anything
  void putBackFor(const QRect& place);  // before anything is painted or read there

 private:
  struct Moved;
  ScrollingPixels();
  std::size_t bytesOf(int rows) const { return std::size_t(rows) * stride_; }
  void putBack();

  unsigned char* memory_ = nullptr;  // all of it twice, one after the other
  std::size_t length_ = 0, start_ = 0, stride_ = 0;
  int width_ = 0, height_ = 0, rows_ = 0;
  std::unique_ptr<Moved> moved_;
};

}
