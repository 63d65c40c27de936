// What this library adds to every declarative view: view.modifier(withSizing(…)).
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Layout/GeometryReader.h"

namespace CorvinaKit::CorvinaStoreUI {

// Offers the content that height, and becomes as high as it then is.
Vellum::ViewFunction shrinkFrame(CGFloat maxHeight);
// Gets room after all others, and isn't shown at all where it can't do with what is left. Texts can with one line.
Vellum::ViewFunction hideIfNotEnoughRoom();

// The callback runs at first and after each change.
Vellum::ViewFunction withFrame(Vellum::CoordinateSpace coordinateSpace, std::function<void(CGRect)> callback);
Vellum::ViewFunction withSizing(std::function<void(CGSize)> callback);

Vellum::ViewFunction hidden(bool isHidden);  // by opacity alone, so it can fade

Vellum::Animation uikitDefault(double duration);  // the curve that toolkit views are animated with

}
