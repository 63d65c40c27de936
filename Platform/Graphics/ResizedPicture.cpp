/*
 * Scales pictures in integer arithmetic on the thread that calls. To make one smaller, the columns
 * are added up over a band of rows, and neighbouring columns then join into means. To make one
 * larger, the constructor of EnlargedRows stretches each source row to the full width once, and
 * write() blends two such rows for each row asked for. Both mixPixels treat every byte alike,
 * whatever its channel.
 */
#include "Platform/Graphics/ResizedPicture.h"

#include <QImage>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace CorvinaKit {

namespace {

constexpr int channels = 4;

// Of each column, so that many bytes are added at once.
void sumRows(const QImage& picture, const QRect& part, std::vector<std::uint32_t>& sums) {
  // 257 rows of 255 make 65535, the most that a 16-bit sum holds. A part of 600 rows is taken in
  // runs of 257, 257 and 86, and each run goes into the 32-bit sums before the next starts from
  // zero.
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

using Sample = EnlargedRows::Sample;
std::uint32_t partsOf256(double share) { return std::uint32_t(std::lround(std::clamp(share, 0.0, 1.0) * 256)); }
// Maps the middle of each new pixel to a place among the old ones. From 2 pixels to 4, the places
// are 0, 0.25, 0.75 and 1: clamping repeats the edge pixels, and keeps the second index inside the
// row.
std::vector<Sample> samplesAlong(int length, int count) {
  std::vector<Sample> samples;
  for (int i = 0; i < length; ++i) {
    const auto at = std::clamp((i + 0.5) * count / length - 0.5, 0.0, count - 1.0);
    const int first = int(at);
    samples.push_back({first, std::min(first + 1, count - 1), at - first});
  }
  return samples;
}

std::uint32_t mixed(std::uint32_t first, std::uint32_t second, std::uint32_t ofSecond) {  // two channels at once
  constexpr std::uint32_t everyOther = 0x00ff00ff, half = 0x00800080;
  const auto mix = [&](std::uint32_t a, std::uint32_t b) {
    // Each channel has 16 bits to itself. The weights add up to 256, so the most is 255 * 256 +
    // 128 = 65408, and nothing carries into the neighbour. 10 and 20 with 64 parts of the second
    // give 3328, which is 13 after the shift.
    return (a & everyOther) * (256 - ofSecond) + (b & everyOther) * ofSecond + half;
  };
  return (mix(first, second) >> 8 & everyOther) | (mix(first >> 8, second >> 8) & ~everyOther);
}

const std::uint32_t* rowOf(const QImage& picture, int row) {
  return reinterpret_cast<const std::uint32_t*>(picture.constScanLine(row));
}
std::uint32_t* rowOf(QImage& picture, int row) { return reinterpret_cast<std::uint32_t*>(picture.scanLine(row)); }

}

QImage reducedPicture(const QImage& picture, const QRect& part, const QSize& size) {
  QImage result(size, QImage::Format_ARGB32_Premultiplied);
  // The end of one range is the start of the next, so no pixel is left out or counted twice: 10
  // pixels for 4 give the starts 0, 2, 5, 7 and the end 10. The size must not exceed the part
  // either way, else a range is empty and its count zero.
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
      for (const auto sum : sums) *to++ = std::uint8_t((sum + count / 2) / count);
    }
  }
  return result;
}

// Copies what it needs, so the picture may go once this is done. Its pixels must have 32 bits.
EnlargedRows::EnlargedRows(const QImage& picture, const QSize& size)
    : width_(std::size_t(size.width())), wide_(width_ * std::size_t(picture.height())) {
  const auto across = samplesAlong(size.width(), picture.width());
  auto* to = wide_.data();
  for (int y = 0; y < picture.height(); ++y) {
    const auto* from = rowOf(picture, y);
    for (const auto& [left, right, ofRight] : across) *to++ = mixed(from[left], from[right], partsOf256(ofRight));
  }
  down_ = samplesAlong(size.height(), picture.height());
}

void EnlargedRows::write(int row, std::uint32_t* to) const {
  const auto& [above, below, ofBelow] = down_[std::size_t(row)];
  const auto* rows = wide_.data();
  mixPixels(to, rows + std::size_t(above) * width_, rows + std::size_t(below) * width_, width_, ofBelow);
}

QImage enlargedPicture(const QImage& picture, const QSize& size) {
  const EnlargedRows rows(picture, size);
  QImage result(size, picture.format());
  for (int row = 0; row < size.height(); ++row) rows.write(row, rowOf(result, row));
  return result;
}

void mixPixels(std::uint32_t* result, const std::uint32_t* first, const std::uint32_t* second, std::size_t count,
               double share) {
  const auto ofSecond = std::uint16_t(partsOf256(share));
  const std::uint16_t ofFirst = 256 - ofSecond;
  const auto* a = reinterpret_cast<const std::uint8_t*>(first);
  const auto* b = reinterpret_cast<const std::uint8_t*>(second);
  auto* mixed = reinterpret_cast<std::uint8_t*>(result);
#pragma GCC ivdep  // each byte only depends on those at its own place, which may be the same
  for (std::size_t i = 0; i < count * sizeof(std::uint32_t); ++i)
    mixed[i] = std::uint8_t(std::uint16_t(a[i] * ofFirst + b[i] * ofSecond + 128) >> 8);
}

void mixPixels(std::uint32_t* result, const std::uint32_t* first, const std::uint32_t* second,
               const std::uint32_t* shares, std::size_t count) {
  const auto* a = reinterpret_cast<const std::uint8_t*>(first);
  const auto* b = reinterpret_cast<const std::uint8_t*>(second);
  const auto* ofSecond = reinterpret_cast<const std::uint8_t*>(shares);
  auto* mixed = reinterpret_cast<std::uint8_t*>(result);
#pragma GCC ivdep
  for (std::size_t i = 0; i < count * sizeof(std::uint32_t); ++i) {
    // Divides by 255 without a division, rounding to the nearest: 100 and 200 with a share of 51
    // give 30728 here, and 120 in the next line. The largest sum, 65153, still fits after its
    // upper byte is added.
    const auto sum = std::uint16_t(a[i] * (255 - ofSecond[i]) + b[i] * ofSecond[i] + 128);
    mixed[i] = std::uint8_t(std::uint16_t(sum + (sum >> 8)) >> 8);
  }
}

}
