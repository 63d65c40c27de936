#include "Platform/Graphics/Testing.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"

namespace {
constexpr CGFloat scale = 2;
}

Painting::Painting(const std::string& name, CGSize size, const std::function<void(CGContext&)>& draw, bool isOpaque) {
  auto context = make<CGContext>(size, scale, isOpaque);
  {
    CurrentContext current(*context);
    draw(*context);
  }
  image_ = context->image();
  std::filesystem::create_directories("pictures");
  auto file = image_->encodePNG();
  std::ofstream("pictures/" + name + ".png", std::ios::binary)
      .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
}

CGColor Painting::color(CGPoint at) const {
  auto x = int(at.x * scale), y = int(at.y * scale);
  if (x < 0 || y < 0 || x >= image_->width() || y >= image_->height()) return {0, 0, 0, 0};
  auto pixel = image_->pixels()[y * image_->width() + x];
  auto alpha = pixel >> 24;
  auto part = [&](int shift) { return alpha ? CGFloat(pixel >> shift & 0xFF) / alpha : 0; };
  return {part(16), part(8), part(0), alpha / 255.0};
}

CGRect Painting::inkedArea() const {
  int left = image_->width(), top = image_->height(), right = 0, bottom = 0;
  for (int y = 0; y < image_->height(); ++y) {
    for (int x = 0; x < image_->width(); ++x) {
      if (image_->pixels()[y * image_->width() + x] >> 24 < 128) continue;
      left = std::min(left, x);
      top = std::min(top, y);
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

bool isNear(const CGColor& color, const CGColor& expected) {
  auto near = [](CGFloat a, CGFloat b) { return std::abs(a - b) < 0.03; };
  bool isClear = color.alpha < 0.03 && expected.alpha == 0;
  return isClear || (near(color.red, expected.red) && near(color.green, expected.green) &&
                     near(color.blue, expected.blue) && near(color.alpha, expected.alpha));
}

void PrintTo(const CGColor& color, std::ostream* stream) {
  *stream << "(" << color.red << ", " << color.green << ", " << color.blue << ", " << color.alpha << ")";
}
