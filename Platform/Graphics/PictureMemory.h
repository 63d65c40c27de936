// Memory for pictures. The system hands it over in small pieces, each when it is first touched. For a large screen that
// takes longer than painting it, so here it comes in large ones, and can be used again.
#pragma once

#include <cstddef>
#include <memory>

class QImage;
class QRect;
class QSize;

namespace CorvinaKit {

class PictureMemory {
 public:
  explicit PictureMemory(const QSize& size);
  ~PictureMemory();
  PictureMemory(const PictureMemory&) = delete;
  PictureMemory& operator=(const PictureMemory&) = delete;
  bool hasRoomFor(const QSize& size) const;
  static QImage picture(const std::shared_ptr<PictureMemory>& in, const QSize& size);  // in any colours

 private:
  std::size_t length_;
  void* start_;
};

QImage newPicture(const QSize& size);  // likewise
QImage copied(const QImage& picture, const QRect& part);  // of one like that

}
