// An overflow for tests, as high as they want it.
#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Models/Review.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// Stands in for real overflow content: it takes the width it is offered, answers with a preset
// height, and keeps the isExpanded of each apply() in order, so that a test can read back the
// sequence.
struct TestModelView : UICollectionViewCell, AnyOverflowModelView {
  CGSize size(const Ref<ExpressibleByJSON>&, const PageTraitEnvironment&, CGSize fitting) override {
    return {fitting.width, height};
  }
  void apply(const Ref<ExpressibleByJSON>&, bool isExpanded, bool) override {
    setBackgroundColor(UIColor::secondarySystemBackground());
    expansions.push_back(isExpanded);
  }
  CGFloat height = 0;
  std::vector<bool> expansions{};
};

inline Ref<ModelViewOverflowViewController> makeTestOverflow(CGFloat height) {
  // The closure keeps its own copy of the height, so it may run after this function has returned.
  const auto makeView = [height](CGRect frame) {
    const auto view = make<TestModelView>(frame);
    view->height = height;
    return view;
  };
  return make<ModelViewOverflowViewController>(make<Review>(), makeView, nullptr);
}

}
