// Memory for pictures. The system hands it over in small pieces, each when it is first touched. For a large screen that
// takes longer than painting it, so here it comes in large ones.
#pragma once

class QImage;
class QRect;
class QSize;

namespace CorvinaKit {

QImage newPicture(const QSize& size);  // in any colours
QImage copied(const QImage& picture, const QRect& part);  // of one like that

}
