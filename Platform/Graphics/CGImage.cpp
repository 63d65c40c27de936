/*
 * Decodes PNG and JPEG files into 32-bit pixels and derives further pictures from them: blurred,
 * recolored, laid on white or scaled for display. decode() turns files away by their bytes and
 * header before it reads pixels, and init() brings pictures into one of two formats, premultiplied
 * or opaque, on which the pixel loops rely. Smaller copies are made on demand, kept in Pictures
 * and guarded by its mutex. The full picture is read without that lock, so it must not change once
 * an image has been handed out.
 */
#include "Platform/Graphics/CGImage.h"

#include <QBuffer>
#include <QImage>
#include <QImageReader>
#include <QtEndian>
#include <algorithm>
#include <array>
#include <cmath>
#include <mutex>

#include "Platform/Graphics/ResizedPicture.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

namespace {

constexpr qint64 mostPixels = 40'000'000;  // 160 MB; files may claim any size

constexpr double longestShape = 20;  // of what is shown: most of a longer strip would be kept, but never seen

constexpr auto opaqueFormat = QImage::Format_RGB32;  // the same pixels, but painted without being looked at

using Channels = std::uint32_t __attribute__((vector_size(16)));

// Gives each channel 32 bits of its own, so that a whole row can be summed without one channel
// running over into the next. The order is blue, green, red, alpha.
Channels unpacked(std::uint32_t pixel) {
  return Channels{pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255, pixel >> 24};
}
std::uint32_t packed(Channels channels) {
  return channels[0] | channels[1] << 8 | channels[2] << 16 | channels[3] << 24;
}

// Three passes with these widths come close to a Gaussian.
std::array<int, 3> boxWidths(double deviation) {
  auto squares = 12 * deviation * deviation;
  int narrow = static_cast<int>(std::sqrt(squares / 3 + 1));
  if (narrow % 2 == 0) --narrow;
  auto narrowPasses = std::lround((squares - 3.0 * narrow * narrow - 12.0 * narrow - 9) / (-4.0 * narrow - 4));
  std::array<int, 3> widths;
  for (int i = 0; i < 3; ++i) widths[i] = i < narrowPasses ? narrow : narrow + 2;
  return widths;
}

// Slides a window along the line, so the cost does not depend on its width. The line must not be
// empty and the width must be odd, since the window spans `reach` pixels on both sides of the
// middle one. Beyond the ends the outermost pixel is repeated, which keeps borders from fading.
void averageNeighbours(const std::vector<Channels>& line, std::vector<Channels>& result, int width) {
  int last = static_cast<int>(line.size()) - 1, reach = width / 2;
  std::uint32_t reciprocal = 65536 / width;
  Channels sum{};
  // Holds the window of the first pixel except for its rightmost neighbour, which the loop below
  // adds before it writes.
  for (int i = -reach; i < reach; ++i) sum += line[std::clamp(i, 0, last)];
  for (int i = 0; i <= last; ++i) {
    sum += line[std::min(i + reach, last)];
    // Multiplies by a 16-bit fraction instead of dividing. The sum is at most 255 times the width,
    // so the product stays below 2^24 and fits; adding 32768 rounds to the nearest.
    result[i] = (sum * reciprocal + 32768) >> 16;
    sum -= line[std::max(i - reach, 0)];
  }
}

// Blurs along the rows and turns them into columns: twice blurs both ways and leaves the picture upright.
QImage blurredAndTurned(const QImage& image, double deviation) {
  QImage result(image.height(), image.width(), QImage::Format_ARGB32_Premultiplied);
  auto* target = reinterpret_cast<std::uint32_t*>(result.bits());
  std::vector<Channels> line(image.width()), next(image.width());
  auto widths = boxWidths(deviation);
  for (int y = 0; y < image.height(); ++y) {
    auto* source = reinterpret_cast<const std::uint32_t*>(image.constScanLine(y));
    std::transform(source, source + image.width(), line.begin(), unpacked);
    for (int width : widths) {
      if (width == 1) continue;
      averageNeighbours(line, next, width);
      line.swap(next);
    }
    // Counts on rows without gaps, which 32-bit pixels give.
    for (int x = 0; x < image.width(); ++x) target[x * image.height() + y] = packed(line[x]);
  }
  return result;
}

// A small file could hold up all others: each scan of a progressive photograph goes through the whole picture, and for
// each text beside the picture the library walks through all before it.
bool takesForever(std::span<const std::byte> photograph) {
  constexpr int mostScans = 50, mostTexts = 500;
  const auto byte = [&](std::size_t at) { return std::to_integer<int>(photograph[at]); };
  int scans = 0, texts = 0;
  // Starts behind the two bytes that open the file and goes on by at least one byte a turn, so it
  // comes to an end whatever lengths are claimed.
  for (std::size_t at = 2; at + 3 < photograph.size() && scans <= mostScans && texts <= mostTexts;) {
    const int marker = byte(at) == 0xff ? byte(at + 1) : 0;
    if (marker == 0xd9) break;
    // These markers stand alone. Reading a length after them would leap over data, and scans
    // behind them would go uncounted.
    const bool hasLength = marker > 1 && marker != 0xff && !(marker >= 0xd0 && marker <= 0xd7);
    scans += marker == 0xda;
    texts += marker == 0xfe || (marker >= 0xe0 && marker <= 0xef);
    // The length counts its own two bytes but not the marker's. Bytes that are no marker, such as
    // the pixels of a scan, are passed one at a time.
    at += hasLength ? 2 + (byte(at + 2) << 8 | byte(at + 3)) : 1;
  }
  return scans > mostScans || texts > mostTexts;
}

// Texts beside the pixels are packed, and would be unpacked before the size is known: a small file with a hundred of
// them would fill the memory.
QByteArray withoutTexts(std::span<const std::byte> png) {
  const QByteArrayView file(png.data(), qsizetype(png.size()));
  constexpr qsizetype signature = 8, frame = 12;  // a length, a name and a checksum
  auto result = file.first(std::min(signature, file.size())).toByteArray();
  for (auto rest = file.sliced(result.size()); !rest.isEmpty();) {
    const auto length = rest.size() < frame ? 0 : qFromBigEndian<quint32>(rest.data());
    // A part that claims more than is left is cut to what there is, and a rest too short for a
    // frame is kept as it stands, so damaged files reach the decoder still damaged.
    const auto part = rest.first(std::min(frame + qsizetype(length), rest.size()));
    const auto name = part.size() < frame ? QByteArrayView() : part.sliced(4, 4);
    if (name != "tEXt" && name != "zTXt" && name != "iTXt") result += part;
    rest = rest.sliced(part.size());
  }
  return result;
}

bool startsWith(std::span<const std::byte> file, std::initializer_list<int> signature) {
  return file.size() >= signature.size() && std::equal(signature.begin(), signature.end(), file.begin(),
                                                       [](int a, std::byte b) { return std::byte(a) == b; });
}

}

// What copies of the full picture have been made so far. The mutex guards `halved` and `scaled`:
// entry i of the first is the full picture halved i + 1 times, and the second is the latest exact
// size asked for. The pointers keep a halved picture in place when the vector grows, since
// references to it are used after the lock is released.
struct CGImage::Pictures {
  QImage full;
  std::mutex mutex;
  std::vector<std::unique_ptr<const QImage>> halved;
  QImage scaled;
};

Ref<CGImage> CGImage::decode(std::span<const std::byte> file, CGSize shownPixels) {
  bool isPNG = startsWith(file, {0x89, 'P', 'N', 'G'});
  if (!isPNG && !startsWith(file, {0xff, 0xd8, 0xff})) return nullptr;
  auto bytes = isPNG ? withoutTexts(file)
                     : QByteArray::fromRawData(reinterpret_cast<const char*>(file.data()), qsizetype(file.size()));
  if (!isPNG && bytes.lastIndexOf("\xff\xd9") < 0) return nullptr;  // cut off: the rest would come out grey
  if (!isPNG && takesForever(file)) return nullptr;
  QBuffer buffer(&bytes);
  QImageReader reader(&buffer, isPNG ? "png" : "jpeg");
  reader.setAutoTransform(true);
  auto size = reader.size();
  // Multiplied in 64 bits, because two sides that each fit an int may have a product that does
  // not.
  if (size.isEmpty() || qint64(size.width()) * size.height() > mostPixels) return nullptr;
  // The size in the header is that of the stored picture, before the reader turns it, so the
  // wanted size is turned the other way to match.
  if (reader.transformation() & QImageIOHandler::TransformationRotate90)
    std::swap(shownPixels.width, shownPixels.height);
  // The larger ratio makes the picture cover what is shown, and the limit of 1 keeps it from being
  // enlarged. For 4000 × 3000 shown at 400 × 400 the ratio is 0.133, which gives 534 × 400.
  const auto scale = std::min(std::max(shownPixels.width / size.width(), shownPixels.height / size.height()), 1.0);
  const auto length = std::max(size.width(), size.height()) * scale;
  if (length > longestShape * std::max(shownPixels.width, shownPixels.height)) return nullptr;
  if (scale > 0 && scale < 1)
    reader.setScaledSize({int(std::ceil(size.width() * scale)), int(std::ceil(size.height() * scale))});
  QImage image;
  if (!reader.read(&image)) return nullptr;
  auto picture = make<CGImage>(image);
  const bool isOpaque = std::ranges::all_of(picture->pixels(), [](std::uint32_t pixel) { return pixel >> 24 == 255; });
  // Relabels the pixels without converting them, which works as both formats have 32 bits. It has
  // to happen here, while nobody else holds the picture.
  if (isOpaque) picture->pictures_->full.reinterpretAsFormat(opaqueFormat);
  return picture;
}

Ref<CGImage> CGImage::opaque(int width, int height, std::shared_ptr<const std::uint32_t[]> pixels) {
  using Pixels = std::shared_ptr<const std::uint32_t[]>;
  // The picture gets a shared pointer of its own on the heap, and its clean-up function deletes
  // that pointer. The pixels thus live as long as the last QImage that uses them.
  auto* held = new Pixels(std::move(pixels));
  return make<CGImage>(QImage(
      reinterpret_cast<const uchar*>(held->get()), width, height, width * 4, opaqueFormat,
      [](void* held) { delete static_cast<Pixels*>(held); }, held));
}

std::vector<std::byte> CGImage::encodePNG() const {
  QByteArray file;
  QBuffer buffer(&file);
  buffer.open(QIODevice::WriteOnly);
  qImage().save(&buffer, "png");
  auto* bytes = reinterpret_cast<const std::byte*>(file.constData());
  return {bytes, bytes + file.size()};
}

int CGImage::width() const { return qImage().width(); }
int CGImage::height() const { return qImage().height(); }
// The span covers all rows in one piece, as 32-bit rows have no padding. It points into this image
// and must not outlive it.
std::span<const std::uint32_t> CGImage::pixels() const {
  return {reinterpret_cast<const std::uint32_t*>(qImage().constBits()), std::size_t(width()) * height()};
}

CGColor CGImage::averageColor() const {
  double alpha = 0, red = 0, green = 0, blue = 0;
  for (const auto pixel : pixels()) {
    alpha += pixel >> 24;
    red += pixel >> 16 & 255;
    green += pixel >> 8 & 255;
    blue += pixel & 255;
  }
  if (alpha == 0) return {0, 0, 0, 0};
  // Colors are stored multiplied by alpha, so dividing their sum by that of alpha weighs each
  // pixel by how visible it is. One pixel 0x80800000 among clear ones still averages to full red,
  // just with little alpha.
  return {red / alpha, green / alpha, blue / alpha, alpha / 255 / double(pixels().size())};
}

bool CGImage::isOpaque() const { return qImage().format() == opaqueFormat; }

Ref<CGImage> CGImage::onWhite() const {
  const auto from = pixels();
  const std::shared_ptr<std::uint32_t[]> to(new std::uint32_t[from.size()]);
  std::ranges::transform(from, to.get(),
                         [](std::uint32_t pixel) { return pixel + (255 - (pixel >> 24)) * 0x01010101; });
  return opaque(width(), height(), to);
}

// Blurs a shrunken picture and enlarges it again, so a wide blur costs less than a narrow one.
// Beyond a deviation of 3 the sides shrink until it is about 3: at 12, a side of 100 becomes 25. A
// deviation that is zero, negative or NaN leaves the picture as it is.
Ref<CGImage> CGImage::blurred(CGFloat deviation) const {
  auto& image = qImage();
  if (!(deviation > 0) || image.isNull()) return make<CGImage>(image);
  deviation = std::min(deviation, 1000.0);
  auto shrunk = [&](int length) {
    return deviation > 3 ? std::max(1, int(std::lround(length * 3 / deviation))) : length;
  };
  const QSize size(shrunk(width()), shrunk(height()));
  const bool isMuchSmaller = 2 * size.width() <= width() && 2 * size.height() <= height();
  const auto small = isMuchSmaller ? reducedPicture(image, image.rect(), size)
                                   : image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  auto across = blurredAndTurned(small, deviation * small.width() / width());
  // The picture lies on its side here, so its rows are the former columns and take the deviation
  // for the height.
  auto both = blurredAndTurned(across, deviation * small.height() / height());
  return make<CGImage>(both.scaled(width(), height(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}

Ref<CGImage> CGImage::saturated(CGFloat amount) const {
  auto image = qImage().copy();
  auto* pixels = reinterpret_cast<std::uint32_t*>(image.bits());
  std::transform(pixels, pixels + this->pixels().size(), pixels, [&](std::uint32_t pixel) {
    auto alpha = pixel >> 24;
    double red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
    auto grey = 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    auto channel = [&](double value) {
      // Moves the value away from grey or towards it: 0 gives grey, 1 no change. The upper limit
      // is alpha rather than 255, or the color would no longer be validly premultiplied.
      return std::uint32_t(std::clamp(grey + (value - grey) * amount + 0.5, 0.0, double(alpha)));
    };
    return alpha << 24 | channel(red) << 16 | channel(green) << 8 | channel(blue);
  });
  return make<CGImage>(image);
}

void CGImage::init(const QImage& image) {
  pictures_ = std::make_shared<Pictures>();
  pictures_->full = image.convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : opaqueFormat);
  // A ratio kept from elsewhere would make Qt treat the picture as smaller than its pixels.
  pictures_->full.setDevicePixelRatio(1);
}

const QImage& CGImage::qImage() const { return pictures_->full; }

// Halves until another step would leave less than is shown in one direction. For 800 × 600 shown
// at 100 × 100 it goes through 400 × 300 to 200 × 150 and stops, since 150 is less than 200. Steps
// made earlier are used again.
const QImage& CGImage::qImage(CGSize shownPixels) const {
  std::lock_guard lock(pictures_->mutex);
  const auto* image = &pictures_->full;
  for (std::size_t i = 0; image->width() >= 2 * shownPixels.width && image->height() >= 2 * shownPixels.height; ++i) {
    // Without this a shown size of zero would go on halving down to nothing.
    if (image->width() < 2 || image->height() < 2) break;
    auto& halved = pictures_->halved;
    if (i == halved.size()) {
      halved.push_back(std::make_unique<const QImage>(
          image->scaled(image->width() / 2, image->height() / 2, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)));
    }
    image = halved[i].get();
  }
  return *image;
}

QImage CGImage::scaled(int width, int height) const {
  const QSize size(width, height);
  if (qImage().size() == size) return qImage();
  // Has to come before the lock below, as it takes the same mutex, which cannot be locked twice by
  // one thread.
  const auto& source = qImage(CGSize{CGFloat(width), CGFloat(height)});
  std::lock_guard lock(pictures_->mutex);
  auto& scaled = pictures_->scaled;
  if (scaled.size() != size) scaled = source.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  return scaled;
}

}
