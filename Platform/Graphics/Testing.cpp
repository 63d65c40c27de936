/*
 * Helps tests to paint, and to look at what came out. A Painting runs the given function with its
 * context as the current one, takes the image and writes it to a file. Its methods then take and
 * return points, while difference() counts in pixels.
 */
#include "Platform/Graphics/Testing.h"

#include <QThreadPool>
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat scale = 2;
}

Painting::Painting(const std::string& name, CGSize size, const std::function<void(CGContext&)>& draw, bool isOpaque) {
  auto context = make<CGContext>(size, scale, isOpaque);
  {
    // Current only within this block, so it is no longer so when the image is taken.
    CurrentContext current(*context);
    draw(*context);
  }
  image_ = context->image();
  writePicture(*image_, name);
}

CGColor Painting::color(CGPoint at) const {
  auto x = int(at.x * scale), y = int(at.y * scale);
  if (x < 0 || y < 0 || x >= image_->width() || y >= image_->height()) return {0, 0, 0, 0};
  auto pixel = image_->pixels()[y * image_->width() + x];
  auto alpha = pixel >> 24;
  // The pixels hold colours multiplied by their alpha, so this divides them by it: 0x80400000 has
  // a red of 64 / 128 = 0.5. Clear pixels give 0 instead of dividing by zero.
  auto part = [&](int shift) { return alpha ? CGFloat(pixel >> shift & 0xFF) / alpha : 0; };
  return {part(16), part(8), part(0), alpha / 255.0};
}

CGRect Painting::inkedArea() const {
  const int width = image_->width(), height = image_->height();
  const auto pixels = image_->pixels();
  int left = width, top = height, right = 0, bottom = 0;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Only pixels that are at least half opaque count as ink, which leaves out faint edges.
      if (pixels[std::size_t(y * width + x)] >> 24 < 128) continue;
      left = std::min(left, x);
      top = std::min(top, y);
      // One beyond the last pixel: ink in the columns 4 to 9 gives 4 and 10, hence 2 and a width
      // of 3 in points. So right is 0 only if there was no ink.
      right = std::max(right, x + 1);
      bottom = std::max(bottom, y + 1);
    }
  }
  if (right == 0) return CGRect::null();
  return {left / scale, top / scale, (right - left) / scale, (bottom - top) / scale};
}

bool Painting::operator==(const Painting& other) const {
  return std::ranges::equal(image_->pixels(), other.image_->pixels());
}

PictureDifference difference(const CGImage& a, const CGImage& b) {
  constexpr int leastVisible = 8;  // letters that are painted in parts differ by less at their edges
  PictureDifference result;
  const auto pixels = a.pixels(), others = b.pixels();
  if (std::ranges::equal(pixels, others)) return result;  // as nearly always, and much faster
  for (std::size_t i = 0; i < std::min(pixels.size(), others.size()); ++i) {
    const auto one = pixels[i], other = others[i];
    if (one == other) continue;
    int furthest = 0;
    for (const int shift : {0, 8, 16, 24})
      furthest = std::max(furthest, std::abs(int(one >> shift & 255) - int(other >> shift & 255)));
    result.greatest = std::max(result.greatest, furthest);
    const auto x = int(i) % a.width(), y = int(i) / a.width();
    if (furthest >= leastVisible) result.where = result.where.united(CGRect(x, y, 1, 1));
  }
  return result;
}

// Goes to a folder in the working directory, and replaces a picture of the same name.
void writePicture(const CGImage& image, const std::string& name) {
  std::filesystem::create_directories("pictures");
  const auto file = image.encodePNG();
  std::ofstream("pictures/" + name + ".png", std::ios::binary)
      .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
}

void endSideWork() { QThreadPool::globalInstance()->waitForDone(); }

bool isNear(const CGColor& color, const CGColor& expected) {
  auto near = [](CGFloat a, CGFloat b) { return std::abs(a - b) < 0.03; };
  // Where nothing is expected, the other channels don't matter: divided by a tiny alpha, they
  // could be anything.
  bool isClear = color.alpha < 0.03 && expected.alpha == 0;
  return isClear || (near(color.red, expected.red) && near(color.green, expected.green) &&
                     near(color.blue, expected.blue) && near(color.alpha, expected.alpha));
}

// GoogleTest finds this by its name and shows colours with it when a check fails.
void PrintTo(const CGColor& color, std::ostream* stream) {
  *stream << "(" << color.red << ", " << color.green << ", " << color.blue << ", " << color.alpha << ")";
}

}
