#pragma once

class QImage;
class QRect;
class QSize;

// A part of a picture, made smaller: each pixel is the mean of those that it stands for. Qt would hand this to several
// threads, and wait for them.
QImage reducedPicture(const QImage& picture, const QRect& part, const QSize& size);
