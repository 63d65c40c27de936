// A toolkit view in a view is a struct with makeUIView() and updateUIView(view), and perhaps sizeThatFits(proposal,
// view).
#pragma once

#include <functional>

#include "Platform/Vellum/Core/View.h"

namespace Vellum {

template <class L> struct LayerView : View {  // a view on a layer of class L; takes no touches, isn't mirrored
  explicit LayerView(std::function<void(L&)> update);
};

}
