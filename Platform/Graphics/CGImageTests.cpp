/*
 * Checks which files are read or refused, and what blurring and saturation do to pixels. Most
 * pictures come from halves(), whose one edge between red and white makes the expected values easy
 * to work out. Files are written by Qt or encodePNG() and then damaged, lengthened or shortened,
 * so that a refusal can be put down to that one change.
 */
#include "Platform/Graphics/CGImage.h"

#include <gmock/gmock.h>

#include <QBuffer>
#include <QImage>
#include <QImageWriter>
#include <cmath>
#include <numbers>

#include "Platform/Graphics/CGContext.h"

namespace CorvinaKit {

namespace {

Ref<CGImage> halves(CGFloat side) {  // red above, white below
  auto context = make<CGContext>(CGSize{side, side}, 1, true);
  context->setFillColor({1, 0, 0});
  context->fill(CGRect(0, 0, side, side / 2));
  return context->image();
}

// Copies nothing, so the text has to outlive the span.
std::span<const std::byte> bytes(std::string_view text) { return std::as_bytes(std::span(text)); }

TEST(CGImage, isReadFromAFileUnlessThatIsBroken) {
  auto file = halves(64)->encodePNG();
  auto image = CGImage::decode(file);
  ASSERT_TRUE(image);
  EXPECT_TRUE(std::ranges::equal(image->pixels(), halves(64)->pixels()));
  EXPECT_EQ(CGImage::decode(file, {20, 8})->height(), 20);  // still covers what is shown
  EXPECT_EQ(CGImage::decode(file, {20, 100})->height(), 64);
  const auto strip = make<CGContext>(CGSize{10, 400}, 1, true)->image()->encodePNG();
  EXPECT_TRUE(CGImage::decode(strip));
  EXPECT_TRUE(CGImage::decode(strip, {20, 20}));
  EXPECT_FALSE(CGImage::decode(strip, {10, 10})) << "nearly all of it would be kept for nothing";

  auto shortened = file;
  shortened.resize(file.size() / 2);
  EXPECT_FALSE(CGImage::decode(shortened));
  constexpr std::string_view huge(  // its header claims 60,000 × 60,000 pixels
      "\xff\xd8\xff\xc0\0\x11\x8\xea\x60\xea\x60\x3\x1\x22\0\x2\x11\1\x3\x11\1\xff\xd9", 23);
  EXPECT_FALSE(CGImage::decode(bytes(huge)));
  EXPECT_FALSE(CGImage::decode({}));
  EXPECT_FALSE(CGImage::decode(bytes("<svg xmlns='http://www.w3.org/2000/svg'/>")));
  // Begins and ends as a photograph should, so it gets past the checks of the bytes and has to
  // fail in the reader.
  EXPECT_FALSE(CGImage::decode(bytes("\xff\xd8\xff\xe0 no picture \xff\xd9")));
}

TEST(CGImage, isReadWithoutTheTextsInItsFile) {  // which are packed, and may be as large as the memory
  auto picture = halves(64)->qImage();
  picture.setText("short", "text");
  picture.setText("long", QString(1000, QChar('x')));
  QByteArray file;
  QBuffer buffer(&file);
  buffer.open(QIODevice::WriteOnly);
  picture.save(&buffer, "png");
  // Makes sure that the texts really are in the file; otherwise the test would pass without
  // proving anything.
  ASSERT_EQ(QImage::fromData(file).textKeys().size(), 2);
  const auto image = CGImage::decode(bytes({file.constData(), std::size_t(file.size())}));
  ASSERT_TRUE(image);
  EXPECT_TRUE(image->qImage().textKeys().isEmpty());
  EXPECT_TRUE(std::ranges::equal(image->pixels(), halves(64)->pixels()));
}

TEST(CGImage, isReadFromPhotographsUnlessTheyAreCutOff) {
  QByteArray file;
  QBuffer buffer(&file);
  buffer.open(QIODevice::WriteOnly);
  halves(64)->qImage().save(&buffer, "jpeg", 95);
  auto decode = [&](qsizetype size) {
    return CGImage::decode(std::as_bytes(std::span(file.constData(), std::size_t(size))));
  };
  auto image = decode(file.size());
  ASSERT_TRUE(image);
  EXPECT_EQ(image->height(), 64);
  // The limits are loose because JPEG does not keep colors exactly.
  EXPECT_GT(image->pixels()[0] >> 16 & 255, 240u);
  EXPECT_LT(image->pixels()[0] & 255, 15u);
  // Takes the end marker away, along with some of the pixels.
  EXPECT_FALSE(decode(file.size() - 20));

  // One that sharpens bit by bit, again and again.
  buffer.seek(0);
  QImageWriter writer(&buffer, "jpeg");
  writer.setProgressiveScanWrite(true);
  writer.write(halves(64)->qImage());
  // The new file is written over the old one and may be shorter, so what is left of the old one is
  // cut away.
  file.truncate(buffer.pos());
  // The last scan from its marker on, without the two bytes that end the file.
  const auto scan = file.mid(file.lastIndexOf("\xff\xda")).chopped(2);
  // The smallest possible comment: its length of 2 counts just the length itself.
  const QByteArray comment("\xff\xfe\0\2", 4);
  struct Case {
    int repetitions = 0;
    QByteArray part{};
    bool isRead = false;
  };
  for (const auto& [repetitions, part, isRead] :
       {Case{5, scan, true}, Case{5, "\xff\x01" + scan, true}, Case{200, scan, false},
        Case{200, "\xff\x01" + scan, false}, Case{300, comment, true}, Case{100'000, comment, false}}) {
    auto repeated = file;
    // Comments go right behind the opening marker, scans right before the closing one, so the file
    // stays well formed.
    repeated.insert(part == comment ? 2 : file.size() - 2, part.repeated(repetitions));
    EXPECT_EQ(CGImage::decode(bytes({repeated.constData(), std::size_t(repeated.size())})) != nullptr, isRead)
        << repetitions << " parts of " << part.size() << " bytes";
  }
}

TEST(CGImage, blursWithoutLosingItsEdges) {
  // One deviation below the size at which blurring first shrinks the picture, and one above it.
  for (CGFloat deviation : {2.0, 12.0}) {
    auto blurred = halves(100)->blurred(deviation);
    ASSERT_EQ(blurred->width(), 100);
    auto green = [&](int y) { return int(blurred->pixels()[y * 100 + 99] >> 8 & 255); };
    EXPECT_EQ(green(0), 0);
    EXPECT_EQ(green(99), 255);
    for (int y : {45, 50, 52, 60}) {
      // Measured from the middle of the pixel to the edge at 50, in deviations. A sharp edge under
      // a Gaussian becomes its integral: for row 52 and a deviation of 2 the distance is 1.25,
      // which gives about 228.
      auto distance = (y + 0.5 - 50) / deviation;
      EXPECT_NEAR(green(y), 255 * (1 + std::erf(distance / std::numbers::sqrt2)) / 2, 8);
    }
  }
}

TEST(CGImage, losesAndGainsColor) {
  auto red = halves(2);
  EXPECT_EQ(red->saturated(1)->pixels()[0], 0xffff0000);
  // Red weighs 0.2126, and that part of 255 is 54, or 0x36, in all three colors.
  EXPECT_EQ(red->saturated(0)->pixels()[0], 0xff363636);
  // White is its own grey, so no amount can move it.
  EXPECT_EQ(red->saturated(5)->pixels()[3], 0xffffffff);
}

}

}
