// A toolkit view in a view is a struct with makeUIView(), which runs once for each place, and updateUIView(view), which
// runs after that and at every evaluation, and perhaps `std::optional<CGSize> sizeThatFits(proposal, view)`.
#pragma once

#include <functional>
#include <utility>

#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::Vellum {

template <class L> struct LayerView : View {  // a view on a layer of class L; takes no touches, isn't mirrored
  explicit LayerView(std::function<void(L&)> update) : View(Hosted{std::move(update)}) {}

 private:
  struct Holder : UIView {
    Ref<CALayer> makeLayer() override { return make<L>(); }
  };
  struct Hosted {
    std::function<void(L&)> update;
    Ref<UIView> makeUIView() const {
      auto view = make<Holder>();
      view->setUserInteractionEnabled(false);
      return view;
    }
    void updateUIView(UIView& view) const { update(static_cast<L&>(*view.layer())); }
  };
};

}
