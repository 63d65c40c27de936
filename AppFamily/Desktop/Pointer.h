#pragma once

#include "Platform/Graphics/CGGeometry.h"

class QWindow;

namespace Desktop {

void showPointer(QWindow& on, CGPoint at);  // a beam over texts, a hand over links and what reacts to it

}
