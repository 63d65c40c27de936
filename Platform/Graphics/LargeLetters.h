// Qt keeps letters as pictures, but only small ones: a large title on a fine screen is painted from its outlines each
// time, which can take longer than all else on the page. Here these are kept, too.
#pragma once

#include <QList>
#include <QPointF>

class QColor;
class QPainter;
class QRawFont;

namespace CorvinaKit {

bool areLettersLarge(const QPainter& painter, const QRawFont& font);  // and upright, and painted over what is there
void paintLargeLetters(QPainter& painter, const QRawFont& font, const QList<quint32>& indexes,
                       const QList<QPointF>& places, const QColor& color);

}
