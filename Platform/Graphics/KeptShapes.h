// Keeps filled outlines and their shadows as pictures, so that they are painted once for all views with such corners,
// and look the same whichever part of them is repainted.
#pragma once

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/UIColor.h"

class QPainter;
class QPainterPath;

namespace CorvinaKit {

// All places are in pixels; the painter's opacity counts, too. With a deviation the shape is blurred.
void paintKeptShape(QPainter& painter, const QPainterPath& outline, const CGColor& color, const CGRect& visible,
                    CGFloat deviation = 0);
bool isWorthKeeping(const QPainterPath& outline);  // false: painting it anew is faster

}
