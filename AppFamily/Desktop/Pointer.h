// What lies under the pointer, and how the pointer shows it.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

class QWindow;

namespace CorvinaKit {

class UIView;

namespace Desktop {

Ref<UIView> viewAt(CGPoint place);  // on screen
void showPointer(QWindow& on, CGPoint at);  // a beam over texts, a hand over links and what reacts to it

}

}
