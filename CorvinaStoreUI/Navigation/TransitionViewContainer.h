// The place of a view that can move elsewhere and come back, such as a video that goes full screen. It keeps the view
// at its own size while it is there.
#pragma once

#include <concepts>
#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

template <std::derived_from<UIView> Hosted> class TransitionViewContainer : public UIView {
 public:
  using UIView::init;
  void init(Ref<Hosted> view) {
    UIView::init();
    view_ = std::move(view);
  }
  const Ref<Hosted>& view() const { return view_; }
  void setView(Ref<Hosted> view) { view_ = std::move(view); }
  bool isHostingView() const { return view_ && view_->superview().get() == this; }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    if (isHostingView()) view_->setFrame(bounds());
  }

 private:
  Ref<Hosted> view_;
};

}
