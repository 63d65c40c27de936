/*
 * Draws letters as ready pictures, kept by font, glyph, scale, colour and place within a pixel. A
 * caller has to ask areLettersLarge first, since paintLargeLetters scales the outlines by m11
 * alone and so relies on equal, positive scales. Each place is mapped to pixels, its picture is
 * looked up or painted, and then drawn with the transform reset.
 */
#include "Platform/Graphics/LargeLetters.h"

#include <QColor>
#include <QHash>
#include <QPainter>
#include <QPainterPath>
#include <QRawFont>
#include <QTransform>
#include <cmath>

#include "Platform/Graphics/KeptPictures.h"

namespace CorvinaKit {

namespace {

constexpr int parts = 64;  // of a pixel, at which letters stand along the line

struct Letter {
  QRawFont font{};
  quint32 index = 0;
  double scale = 1;
  int part = 0;
  QRgb color = 0;
  bool operator==(const Letter&) const = default;
};
struct HashOfLetter {
  std::size_t operator()(const Letter& letter) const {
    return qHashMulti(0, letter.font, letter.index, letter.scale, letter.part, letter.color);
  }
};

KeptPicture painted(const Letter& letter) {
  auto outline = letter.font.pathForGlyph(letter.index);
  outline.setFillRule(Qt::WindingFill);  // parts of a letter may overlap
  outline = QTransform::fromScale(letter.scale, letter.scale).map(outline).translated(double(letter.part) / parts, 0);
  // toAlignedRect rounds outwards already; one more pixel on each side leaves room for soft edges.
  // A glyph without an outline, such as a space, still gets a picture of 2 by 2 pixels.
  const auto box = outline.boundingRect().toAlignedRect().adjusted(-1, -1, 1, 1);
  QImage picture(box.size(), QImage::Format_ARGB32_Premultiplied);
  picture.fill(0);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.translate(-box.topLeft());
  painter.fillPath(outline, QColor(letter.color));
  return {picture, box.topLeft()};
}

}

bool areLettersLarge(const QPainter& painter, const QRawFont& font) {
  constexpr double largestOfQt = 64;
  const auto& toPixels = painter.transform();
  return toPixels.type() <= QTransform::TxScale && toPixels.m11() > 0 && toPixels.m11() == toPixels.m22() &&
         font.pixelSize() * toPixels.m11() >= largestOfQt &&
         painter.compositionMode() == QPainter::CompositionMode_SourceOver;
}

void paintLargeLetters(QPainter& painter, const QRawFont& font, const QList<quint32>& indexes,
                       const QList<QPointF>& places, const QColor& color) {
  static auto& kept = *new KeptPictures<Letter, HashOfLetter>(4'000'000);
  const auto toPixels = painter.transform();
  painter.save();
  painter.resetTransform();
  // The alpha goes into the opacity because color.rgb() leaves it out of the key, so one picture
  // serves any transparency.
  painter.setOpacity(painter.opacity() * color.alphaF());
  for (qsizetype i = 0; i < indexes.size(); ++i) {
    const auto place = toPixels.map(places[i]);
    // The remainder is made positive, since % keeps the sign: a place at -0.25 gives x = -16 and
    // part = 48, and (-16 - 48) / 64 is pixel -1.
    const int x = int(std::lround(place.x() * parts)), part = (x % parts + parts) % parts;
    const Letter letter{font, indexes[i], toPixels.m11(), part, color.rgb()};
    const auto& found = kept.find(letter, [&] { return painted(letter); });
    painter.drawImage(QPoint((x - part) / parts, int(std::lround(place.y()))) + found.start, found.picture);
  }
  painter.restore();
}

}
