// Pictures as large as a screen. The system hands out their memory in few large pieces: in thousands of small ones it
// takes longer than painting.
#pragma once

class QImage;
class QRect;
class QSize;

namespace CorvinaKit {

QImage newPicture(const QSize& size);  // in any colours
QImage copyOf(const QImage& picture, const QRect& part);

}
