#include "Platform/Graphics/ReducedPicture.h"

#include <QImage>
#include <cstdint>

QImage reducedPicture(const QImage& picture, const QRect& part, const QSize& size) {
  QImage result(size, QImage::Format_ARGB32_Premultiplied);
  const auto start = [](int index, int count, int length) { return int(std::int64_t(index) * length / count); };
  for (int y = 0; y < size.height(); ++y) {
    const int top = part.top() + start(y, size.height(), part.height());
    const int bottom = part.top() + start(y + 1, size.height(), part.height());
    auto* to = reinterpret_cast<std::uint32_t*>(result.scanLine(y));
    for (int x = 0; x < size.width(); ++x) {
      const int left = part.left() + start(x, size.width(), part.width());
      const int right = part.left() + start(x + 1, size.width(), part.width());
      std::uint64_t even = 0, odd = 0;  // the sums of two channels each, 32 bits apart
      for (int row = top; row < bottom; ++row) {
        const auto* from = reinterpret_cast<const std::uint32_t*>(picture.constScanLine(row));
        for (int column = left; column < right; ++column) {
          const std::uint64_t pixel = from[column];
          even += (pixel & 0xff) | (pixel & 0xff0000) << 16;
          odd += (pixel >> 8 & 0xff) | (pixel >> 8 & 0xff0000) << 16;
        }
      }
      const std::uint64_t count = std::uint64_t(bottom - top) * std::uint64_t(right - left), half = count / 2;
      const auto mean = [&](std::uint64_t sum) { return std::uint32_t((sum + half) / count); };
      to[x] = mean(even & 0xffffffff) | mean(odd & 0xffffffff) << 8 | mean(even >> 32) << 16 | mean(odd >> 32) << 24;
    }
  }
  return result;
}
