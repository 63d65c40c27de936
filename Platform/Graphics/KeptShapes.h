// Filled outlines and their shadows as pictures that are kept: one looks the same whichever part of it is painted, and
// is there at once for whatever has such corners.
#pragma once

#include "Platform/Graphics/UIColor.h"

class QPainter;
class QPainterPath;

// In pixels; the painter's opacity counts, too. With a deviation it is blurred.
void paintKeptShape(QPainter& painter, const QPainterPath& outline, const CGColor& color, CGFloat deviation = 0);
bool isWorthKeeping(const QPainterPath& outline);  // else it is painted faster anew
