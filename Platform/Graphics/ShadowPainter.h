// Shadows of outlines, blurred once and kept: one looks the same whichever part of it is painted, and is there at once
// for whatever has such corners.
#pragma once

#include "Platform/Graphics/UIColor.h"

class QPainter;
class QPainterPath;

// In pixels; the painter's opacity counts, too.
void paintShadow(QPainter& painter, const QPainterPath& outline, CGFloat deviation, const CGColor& color);
