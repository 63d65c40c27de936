// How many lines a height is, for views that share out lines: never below 0, and within what a label takes.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaStoreUI {

int linesFitting(CGFloat height, CGFloat lineHeight);  // whole ones
int linesTaken(CGFloat byTextOfHeight, CGFloat lineHeight);  // at least 1 if there is any text

}
