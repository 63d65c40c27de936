/*
 * Gives pictures of more than 2 MiB memory in whole, aligned pieces of that size, and leaves
 * smaller ones, or a failed allocation, to QImage. The memory isn't cleared, so a caller has to
 * paint each pixel, as copied does row by row.
 */
#include "Platform/Graphics/NewPicture.h"

#include <sys/mman.h>

#include <QImage>
#include <cstddef>
#include <cstdlib>
#include <cstring>

namespace CorvinaKit {

namespace {
constexpr std::size_t bytesOfPixel = 4;
}

QImage newPicture(const QSize& size) {
  constexpr auto format = QImage::Format_ARGB32_Premultiplied;
  constexpr std::size_t piece = 2 << 20;
  const auto stride = std::size_t(size.width()) * bytesOfPixel;
  // Rounded up: 1000 by 1000 pixels are 4000000 bytes, which makes 2 pieces.
  const auto pieces = (stride * std::size_t(size.height()) + piece - 1) / piece;
  void* memory = pieces > 1 ? std::aligned_alloc(piece, pieces * piece) : nullptr;
  if (!memory) return {size, format};
  madvise(memory, pieces * piece, MADV_HUGEPAGE);  // only a wish
  // QImage calls std::free when the last picture that shares this memory goes.
  return {static_cast<uchar*>(memory), size.width(), size.height(), qsizetype(stride), format, std::free, memory};
}

QImage copied(const QImage& picture, const QRect& part) {
  if (!picture.rect().contains(part)) return picture.copy(part);  // clear outside
  auto copy = newPicture(part.size());
  for (int row = 0; row < part.height(); ++row)
    std::memcpy(copy.scanLine(row), picture.constScanLine(part.top() + row) + std::size_t(part.left()) * bytesOfPixel,
                std::size_t(part.width()) * bytesOfPixel);
  return copy;
}

}
