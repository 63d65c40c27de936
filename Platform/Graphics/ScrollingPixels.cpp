#include "Platform/Graphics/ScrollingPixels.h"

#include <sys/mman.h>
#include <unistd.h>

#include <QImage>
#include <cstring>
#include <numeric>

std::unique_ptr<ScrollingPixels> ScrollingPixels::holding(const QImage& picture) {
  const auto stride = std::size_t(picture.bytesPerLine()), page = std::size_t(sysconf(_SC_PAGESIZE));
  const auto rowsAtOnce = page / std::gcd(page, stride);  // so many begin and end with a page
  const auto rows = (std::size_t(picture.height()) * 5 / 4 / rowsAtOnce + 1) * rowsAtOnce, length = rows * stride;
  const int file = memfd_create("pixels", MFD_CLOEXEC);
  if (file < 0) return nullptr;
  std::unique_ptr<ScrollingPixels> pixels(new ScrollingPixels);
  auto* memory = ftruncate(file, off_t(length)) == 0
                     ? mmap(nullptr, 2 * length, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0)
                     : MAP_FAILED;
  if (memory != MAP_FAILED) {
    pixels->memory_ = static_cast<unsigned char*>(memory);
    pixels->length_ = length;
  }
  bool isMapped = memory != MAP_FAILED;
  for (const auto start : {std::size_t(0), length})
    isMapped = isMapped && mmap(pixels->memory_ + start, length, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_FIXED, file,
                                0) != MAP_FAILED;
  close(file);
  if (!isMapped) return nullptr;
  pixels->stride_ = stride;
  pixels->width_ = picture.width();
  pixels->height_ = picture.height();
  pixels->farthest_ = int(rows) - picture.height();
  std::memcpy(pixels->memory_, picture.constBits(), stride * std::size_t(picture.height()));
  return pixels;
}

ScrollingPixels::~ScrollingPixels() {
  if (memory_) munmap(memory_, 2 * length_);
}

QImage ScrollingPixels::picture() const {
  return {memory_ + start_, width_, height_, qsizetype(stride_), QImage::Format_ARGB32_Premultiplied};
}

QImage ScrollingPixels::movedDown(int rows) {
  const auto distance = stride_ * std::size_t(rows < 0 ? -rows : rows);
  start_ = (start_ + (rows < 0 ? distance : length_ - distance)) % length_;
  return picture();
}
