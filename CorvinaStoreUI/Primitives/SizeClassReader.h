// Makes its content for the size class that belongs to the width it is laid out at.
#pragma once

#include <functional>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct SizeClassProxy {
  SizeClass sizeClass{};
  CGFloat margins = 0, width = 0;
  explicit SizeClassProxy(CGFloat width) : sizeClass(width), margins(sizeClass.margins(width)), width(width) {}
  bool operator==(const SizeClassProxy&) const = default;
};

struct SizeClassReader {  // as wide as it can be
  std::function<Vellum::View(const SizeClassProxy&)> content{};
  Vellum::State<SizeClassProxy> proxy{SizeClassProxy(300)};  // until the width is known
  Vellum::View body() const;
};

}
