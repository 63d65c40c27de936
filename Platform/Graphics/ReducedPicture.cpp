/*
 * Shrinks a part of a picture by taking the mean of a block of pixels for each pixel of the
 * result. For each row of the result, sumRows first adds up the columns of the source rows it
 * covers, and then neighbouring columns are joined into blocks. The source needs 4 bytes per
 * pixel, and the new size must not exceed the part, or a block would be empty and its count zero.
 */
#include "Platform/Graphics/ReducedPicture.h"

#include <QImage>
#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace {

constexpr int channels = 4;

// Of each column, so that many bytes are added at once.
void sumRows(const QImage& picture, const QRect& part, std::vector<std::uint32_t>& sums) {
  // 257 * 255 is 65535, the most that 16 bits hold; one more row could overflow.
  constexpr int mostRows = 257;  // whose bytes add up to 16 bits
  const auto count = sums.size();
  std::vector<std::uint16_t> some(count);
  std::ranges::fill(sums, 0);
  for (int row = part.top(); row <= part.bottom();) {
    std::ranges::fill(some, 0);
    for (const int end = std::min(row + mostRows, part.bottom() + 1); row < end; ++row) {
      const auto* from = picture.constScanLine(row) + part.left() * channels;
      for (std::size_t i = 0; i < count; ++i) some[i] = std::uint16_t(some[i] + from[i]);
    }
    for (std::size_t i = 0; i < count; ++i) sums[i] += some[i];
  }
}

}

QImage reducedPicture(const QImage& picture, const QRect& part, const QSize& size) {
  QImage result(size, QImage::Format_ARGB32_Premultiplied);
  // Neighbouring blocks share their bounds, so no pixel is left out or counted twice: 10 pixels
  // become 3 by the bounds 0, 3, 6 and 10. The product needs 64 bits for large sizes.
  const auto start = [](int index, int count, int length) { return int(std::int64_t(index) * length / count); };
  std::vector<std::uint32_t> columns(std::size_t(part.width()) * channels);
  for (int y = 0; y < size.height(); ++y) {
    const int top = start(y, size.height(), part.height()), bottom = start(y + 1, size.height(), part.height());
    sumRows(picture, {part.left(), part.top() + top, part.width(), bottom - top}, columns);
    auto* to = result.scanLine(y);
    for (int x = 0; x < size.width(); ++x) {
      const int left = start(x, size.width(), part.width()), right = start(x + 1, size.width(), part.width());
      std::array<std::uint64_t, channels> sums{};
      const auto* from = columns.data() + std::size_t(left) * channels;
      for (int i = left; i < right; ++i)
        for (auto& sum : sums) sum += *from++;
      const std::uint64_t count = std::uint64_t(bottom - top) * std::uint64_t(right - left);
      // Half the count is added to round to the nearest: a sum of 7 over 2 pixels gives 4.
      for (const auto sum : sums) *to++ = std::uint8_t((sum + count / 2) / count);
    }
  }
  return result;
}
