/*
 * Keeps pixels in a ring of rows that is mapped twice in a row, so a picture can begin at any row
 * and still be read straight on. move() only shifts the start, and notes where the picture began
 * before the first move. putBack() uses that note to copy what lies beside the page to its old
 * place on screen.
 */
#include "Platform/Graphics/ScrollingPixels.h"

#include <sys/mman.h>
#include <unistd.h>

#include <QImage>
#include <QRect>
#include <QRegion>
#include <QSize>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <numeric>
#include <utility>

namespace CorvinaKit {

struct ScrollingPixels::Moved {
  QRect page{};
  std::size_t start = 0;  // of the picture, as what lies beside the page knows it
};

ScrollingPixels::ScrollingPixels() = default;

std::unique_ptr<ScrollingPixels> ScrollingPixels::forSize(QSize size) {
  std::unique_ptr<ScrollingPixels> pixels(new ScrollingPixels);
  pixels->stride_ = std::size_t(size.width()) * 4;
  pixels->width_ = size.width();
  pixels->height_ = size.height();
  const auto page = std::size_t(sysconf(_SC_PAGESIZE));
  // A stride of 3200 bytes and pages of 4096 give 32 rows, which fill 25 pages. Both mappings need
  // a length of whole pages. A height of 600 then becomes 768 rows.
  const auto rowsAtOnce = int(page / std::gcd(page, pixels->stride_));  // so many begin and end with a page
  pixels->rows_ = (size.height() * 5 / 4 / rowsAtOnce + 1) * rowsAtOnce;
  const auto length = pixels->bytesOf(pixels->rows_);

  const int file = memfd_create("pixels", MFD_CLOEXEC);
  if (file < 0) return nullptr;
  // Reserves the addresses for both copies, so that the fixed mappings below replace nothing else.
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
  std::memset(pixels->memory_, 0, 2 * length);  // else the first moves would wait for each piece of it
  return pixels;
}

ScrollingPixels::~ScrollingPixels() {
  if (memory_) munmap(memory_, 2 * length_);
}

QImage ScrollingPixels::picture() const {
  return {memory_ + start_, width_, height_, qsizetype(stride_), QImage::Format_ARGB32_Premultiplied};
}

bool ScrollingPixels::isQuickFor(const QRect& box, int down) const {
  // Within the spare rows, those that come in are none that the picture showed before.
  return box.height() == height_ && 2 * box.width() > width_ && std::abs(down) <= rows_ - height_;
}

void ScrollingPixels::move(const QRect& box, int down) {
  if (moved_ && moved_->page != box) putBack();
  if (!moved_) moved_ = std::make_unique<Moved>(box, start_);
  // Moving up starts later in the ring, moving down earlier. Adding the length first keeps the
  // unsigned difference from going below zero.
  start_ = (start_ + (down < 0 ? bytesOf(-down) : length_ - bytesOf(down))) % length_;
}

void ScrollingPixels::putBackFor(const QRect& place) {
  if (moved_ && !moved_->page.contains(place)) putBack();
}

void ScrollingPixels::putBack() {
  const auto [page, start] = *std::exchange(moved_, nullptr);
  const QImage before(memory_ + start, width_, height_, qsizetype(stride_), QImage::Format_ARGB32_Premultiplied);
  for (const auto& beside : QRegion(before.rect()) - page) {
    const auto kept = before.copy(beside);  // its two places may overlap
    for (int row = 0; row < kept.height(); ++row)
      std::memcpy(memory_ + start_ + bytesOf(beside.top() + row) + std::size_t(beside.left()) * 4,
                  kept.constScanLine(row), std::size_t(kept.width()) * 4);
  }
}

}
