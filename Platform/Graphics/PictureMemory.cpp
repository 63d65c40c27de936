/*
 * Holds raw memory for pixels and lends it to pictures, each of which keeps it alive through a
 * shared pointer of its own. While a caller holds on to the memory, it can make another picture in
 * it without a new allocation, and that picture then shares the bytes with earlier ones.
 */
#include "Platform/Graphics/PictureMemory.h"

#include <sys/mman.h>

#include <QImage>
#include <cstdlib>
#include <cstring>
#include <new>

namespace CorvinaKit {

namespace {
constexpr std::size_t bytesOfPixel = 4;
std::size_t bytesOf(const QSize& size) { return std::size_t(size.width()) * std::size_t(size.height()) * bytesOfPixel; }
}

PictureMemory::PictureMemory(const QSize& size) : length_(bytesOf(size)) {
  constexpr std::size_t piece = 2 << 20;
  const bool isLarge = length_ > piece;
  // The rounded length is kept, so hasRoomFor also accepts somewhat larger pictures later.
  if (isLarge) length_ = (length_ + piece - 1) / piece * piece;
  start_ = isLarge ? std::aligned_alloc(piece, length_) : std::malloc(length_);
  if (!start_) throw std::bad_alloc();
  if (isLarge) madvise(start_, length_, MADV_HUGEPAGE);  // only a wish
}
PictureMemory::~PictureMemory() { std::free(start_); }

bool PictureMemory::hasRoomFor(const QSize& size) const { return bytesOf(size) <= length_; }

// The size must fit, which hasRoomFor tells; it isn't checked here. The shared pointer on the heap
// is deleted with the last picture made from this one.
QImage PictureMemory::picture(const std::shared_ptr<PictureMemory>& in, const QSize& size) {
  using Held = std::shared_ptr<PictureMemory>;
  return {static_cast<uchar*>(in->start_),
          size.width(),
          size.height(),
          qsizetype(size.width()) * qsizetype(bytesOfPixel),
          QImage::Format_ARGB32_Premultiplied,
          [](void* held) { delete static_cast<Held*>(held); },
          new Held(in)};
}

QImage newPicture(const QSize& size) { return PictureMemory::picture(std::make_shared<PictureMemory>(size), size); }

QImage copied(const QImage& picture, const QRect& part) {
  // An empty part would ask for no bytes at all, so it is left to Qt.
  if (part.isEmpty() || !picture.rect().contains(part)) return picture.copy(part);  // clear outside
  auto copy = newPicture(part.size());
  for (int row = 0; row < part.height(); ++row)
    std::memcpy(copy.scanLine(row), picture.constScanLine(part.top() + row) + std::size_t(part.left()) * bytesOfPixel,
                std::size_t(part.width()) * bytesOfPixel);
  return copy;
}

}
