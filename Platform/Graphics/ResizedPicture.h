// Pictures made smaller and larger. Qt would hand them to several threads, and wait for these.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class QImage;
class QRect;
class QSize;

namespace CorvinaKit {

// A part of a picture, made smaller: each pixel is the mean of those that it stands for.
QImage reducedPicture(const QImage& picture, const QRect& part, const QSize& size);
QImage enlargedPicture(const QImage& picture, const QSize& size);  // each pixel is a mix of the four around its place

// The same, for who needs a few rows at a time.
class EnlargedRows {
 public:
  struct Sample {  // lies between two pixels
    int first = 0, second = 0;
    double ofSecond = 0;
  };
  EnlargedRows(const QImage& picture, const QSize& size);
  void write(int row, std::uint32_t* to) const;

 private:
  std::size_t width_;
  std::vector<std::uint32_t> wide_;  // the rows of the picture, enlarged
  std::vector<Sample> down_{};
};

// The share is that of the second pixels, from 0 to 1.
void mixPixels(std::uint32_t* result, const std::uint32_t* first, const std::uint32_t* second, std::size_t count,
               double share);
// Likewise, with a share for each byte, from 0 to 255.
void mixPixels(std::uint32_t* result, const std::uint32_t* first, const std::uint32_t* second,
               const std::uint32_t* shares, std::size_t count);

}
