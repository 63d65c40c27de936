#include "Platform/Graphics/ScrollingPixels.h"

#include <sys/mman.h>
#include <unistd.h>

#include <QImage>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <numeric>

std::unique_ptr<ScrollingPixels> ScrollingPixels::of(const QImage& picture) {
  std::unique_ptr<ScrollingPixels> pixels(new ScrollingPixels);
  pixels->stride_ = std::size_t(picture.bytesPerLine());
  pixels->width_ = picture.width();
  pixels->height_ = picture.height();
  const auto page = std::size_t(sysconf(_SC_PAGESIZE));
  const auto rowsAtOnce = int(page / std::gcd(page, pixels->stride_));  // so many begin and end with a page
  pixels->rows_ = (picture.height() * 5 / 4 / rowsAtOnce + 1) * rowsAtOnce;
  const auto length = pixels->bytesOf(pixels->rows_);

  const int file = memfd_create("pixels", MFD_CLOEXEC);
  if (file < 0) return nullptr;
  auto* memory = ftruncate(file, off_t(length)) == 0
                     ? mmap(nullptr, 2 * length, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0)
                     : MAP_FAILED;
  bool isMapped = memory != MAP_FAILED;
  if (isMapped) {
    pixels->memory_ = static_cast<unsigned char*>(memory);
    pixels->length_ = length;
  }
  for (const auto start : {std::size_t(0), length})
    isMapped = isMapped && mmap(pixels->memory_ + start, length, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_FIXED, file,
                                0) != MAP_FAILED;
  close(file);
  if (!isMapped) return nullptr;
  std::memcpy(pixels->memory_, picture.constBits(), pixels->bytesOf(picture.height()));
  return pixels;
}

ScrollingPixels::~ScrollingPixels() {
  if (memory_) munmap(memory_, 2 * length_);
}

QImage ScrollingPixels::picture() const {
  return {memory_ + start_, width_, height_, qsizetype(stride_), QImage::Format_ARGB32_Premultiplied};
}

bool ScrollingPixels::isQuickFor(const QRect& box, int down) const {
  const int distance = std::abs(down);
  return distance <= rows_ - height_ &&
         2 * std::int64_t(box.width()) * (box.height() - distance) > std::int64_t(width_) * height_;
}

void ScrollingPixels::move(const QRect& box, int down) {
  const auto* before = memory_ + start_;
  start_ = (start_ + (down < 0 ? bytesOf(-down) : length_ - bytesOf(down))) % length_;
  auto* now = memory_ + start_;
  const auto keep = [&](int row, int from, int to) {  // what lies beside the box has moved, too
    constexpr std::size_t pixel = 4;
    if (to > from)
      std::memmove(now + bytesOf(row) + std::size_t(from) * pixel, before + bytesOf(row) + std::size_t(from) * pixel,
                   std::size_t(to - from) * pixel);
  };
  for (int i = 0; i < height_; ++i) {
    const int row = down > 0 ? i : height_ - 1 - i;  // none is overwritten before it is read
    const bool isInside = row >= box.top() && row <= box.bottom();
    keep(row, 0, isInside ? box.left() : width_);
    if (isInside) keep(row, box.right() + 1, width_);
  }
}
