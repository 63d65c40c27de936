/*
 * Takes the pixels of a big picture from memory aligned to 2 MiB, which the system can back with
 * huge pages, and copies parts of pictures into such memory row by row. Pictures below 1 MiB, or
 * for which no such memory is to be had, are left to QImage.
 */
#include "Platform/Graphics/LargePicture.h"

#include <sys/mman.h>

#include <QImage>
#include <QRect>
#include <QSize>
#include <cstddef>
#include <cstdlib>
#include <cstring>

namespace CorvinaKit {

namespace {
constexpr std::size_t largePiece = 2 << 20, pixel = 4;
}

QImage newPicture(const QSize& size) {
  const auto bytes = std::size_t(size.width()) * std::size_t(size.height()) * pixel;
  // aligned_alloc wants a multiple of the alignment: 1920 by 1080 pixels are 8294400 bytes and
  // become 4 pieces.
  const auto whole = (bytes + largePiece - 1) / largePiece * largePiece;
  auto* memory = bytes < largePiece / 2 ? nullptr : std::aligned_alloc(largePiece, whole);
  if (!memory) return {size, QImage::Format_ARGB32_Premultiplied};
  madvise(memory, whole, MADV_HUGEPAGE);  // where the system has none, all goes on as ever
  return {static_cast<uchar*>(memory),         size.width(), size.height(), qsizetype(size.width()) * qsizetype(pixel),
          QImage::Format_ARGB32_Premultiplied, std::free,    memory};
}

QImage copyOf(const QImage& picture, const QRect& part) {
  // The copy below counts on 4 bytes per pixel and on a part that lies inside.
  if (!picture.rect().contains(part) || picture.format() != QImage::Format_ARGB32_Premultiplied)
    return picture.copy(part);
  auto copy = newPicture(part.size());
  for (int row = 0; row < part.height(); ++row)
    std::memcpy(copy.scanLine(row), picture.constScanLine(part.top() + row) + std::size_t(part.left()) * pixel,
                std::size_t(part.width()) * pixel);
  return copy;
}

}
