#include "Platform/Graphics/CGImage.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/CGContext.h"

namespace {

Ref<CGImage> halves(CGFloat side) {  // red above, white below
  auto context = make<CGContext>(CGSize{side, side}, 1, true);
  context->setFillColor({1, 0, 0});
  context->fill(CGRect(0, 0, side, side / 2));
  return context->image();
}

std::span<const std::byte> bytes(std::string_view text) { return std::as_bytes(std::span(text)); }

TEST(CGImage, IsReadFromAFileUnlessThatIsBroken) {
  auto file = halves(64)->encodePNG();
  auto image = CGImage::decode(file);
  ASSERT_TRUE(image);
  EXPECT_TRUE(std::ranges::equal(image->pixels(), halves(64)->pixels()));

  auto shortened = file;
  shortened.resize(file.size() / 2);
  EXPECT_FALSE(CGImage::decode(shortened));
  auto huge = file;
  for (int i : {16, 20}) huge[i + 2] = std::byte(0xEA), huge[i + 3] = std::byte(0x60);  // claims 60,000 × 60,000
  EXPECT_FALSE(CGImage::decode(huge));
  EXPECT_FALSE(CGImage::decode({}));
  EXPECT_FALSE(CGImage::decode(bytes("<svg xmlns='http://www.w3.org/2000/svg'/>")));
  EXPECT_FALSE(CGImage::decode(bytes("\xff\xd8\xff\xe0 no picture \xff\xd9")));
}

TEST(CGImage, BlursWithoutLosingItsEdges) {
  for (CGFloat deviation : {2.0, 12.0}) {
    auto blurred = halves(100)->blurred(deviation);
    ASSERT_EQ(blurred->width(), 100);
    auto green = [&](int y) { return int(blurred->pixels()[y * 100 + 99] >> 8 & 255); };
    EXPECT_EQ(green(0), 0);
    EXPECT_EQ(green(99), 255);
    EXPECT_NEAR(green(50), 128, 128 / deviation);
    EXPECT_NEAR(green(50 + int(deviation)), 255 * 0.84, 16);  // of a Gaussian, 84 % lie below one deviation
  }
}

TEST(CGImage, LosesAndGainsColor) {
  auto red = halves(2);
  EXPECT_EQ(red->saturated(1)->pixels()[0], 0xffff0000);
  EXPECT_EQ(red->saturated(0)->pixels()[0], 0xff363636);
  EXPECT_EQ(red->saturated(5)->pixels()[3], 0xffffffff);
}

}
