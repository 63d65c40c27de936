/*
 * Masks a blur with a vertical gradient whose stops are given in points. Gradient layers want
 * their stops as fractions of the height, so the fractions are worked out again at each layout.
 */
#include "CorvinaStoreUI/Headers/FadedBlurView.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/UIVisualEffect.h"

namespace CorvinaKit::CorvinaStoreUI {

void FadedBlurView::init(CGFloat blurRadius, std::vector<Ref<UIColor>> colors,
                         std::vector<CGFloat> maskGradientInPoints) {
  UIVisualEffectView::init(UIBlurEffect::withRadius(blurRadius));
  maskGradientInPoints_ = std::move(maskGradientInPoints);
  maskLayer_ = make<CAGradientLayer>();
  // The last, opaque colour belongs to the location 1 added in layoutSubviews. The caller passes
  // as many colours as points, so the two lists stay equally long.
  colors.push_back(UIColor::black());
  maskLayer_->setColors(std::move(colors));
  layer()->setMask(maskLayer_);
}

void FadedBlurView::layoutSubviews() {
  UIVisualEffectView::layoutSubviews();
  const auto height = bounds().height();
  std::vector<CGFloat> locations;
  // In a view 200 high, a point of 40 becomes 0.2. Points at or beyond the bottom become 1, which
  // also avoids dividing by a height of zero.
  for (const auto point : maskGradientInPoints_) locations.push_back(height > point ? point / height : 1);
  locations.push_back(1);
  maskLayer_->setLocations(std::move(locations));
  maskLayer_->setFrame(bounds());
}

}
