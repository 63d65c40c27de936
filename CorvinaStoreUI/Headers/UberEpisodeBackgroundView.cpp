/*
 * Shows the artwork enlarged and blurred beneath a gradient that suits the light or dark style.
 * init builds the image view and the blur once, and applyAppearance then sets what depends on the
 * style, again whenever that changes. setImage replaces the picture alone, so it needs init to
 * have run but no new appearance.
 */
#include "CorvinaStoreUI/Headers/UberEpisodeBackgroundView.h"

#include <utility>

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const Gradient& lightEpisodeGradient() {
  // Made at the first call and never deleted, so references to it stay valid until the process
  // ends.
  static const auto& gradient = *new Gradient{
      .colors = {colorFromHex("#F0F0F0", 0), colorFromHex("#F0F0F0")}, .locations = {{0, 1}}, .endPoint = {0.5, 0.75}};
  return gradient;
}

const Gradient& darkEpisodeGradient() {
  // Colours and locations pair up by index, seven of each: the third colour, with 0.47, stands at
  // 0.36.
  static const auto& gradient =
      *new Gradient{.colors = {colorFromHex("#2E2E31", 0), colorFromHex("#262628", 0.25), colorFromHex("#202021", 0.47),
                               colorFromHex("#111112", 0.85), colorFromHex("#0C0C0C", 0.93), colorFromHex("#0F0F0F"),
                               colorFromHex("#0F0F0F")},
                    .locations = {{0, 0.23, 0.36, 0.56, 0.64, 0.75, 1}}};
  return gradient;
}

}

void UberEpisodeBackgroundView::init() {
  UberBackgroundViewProtocol::init({}, lightEpisodeGradient());
  backgroundImageView_ = make<UIImageView>();
  backgroundImageView_->setContentMode(ContentMode::scaleAspectFill);
  backgroundImageView_->setAlpha(0.76);
  showBelowGradients(backgroundImageView_);
  blurView_ = make<UIVisualEffectView>();
  addFillingSubview(*backgroundImageView_, blurView_);
  // Comes last because it writes to blurView_, which must exist by then.
  applyAppearance();
}

void UberEpisodeBackgroundView::setImage(Ref<UIImage> image, bool) { backgroundImageView_->setImage(std::move(image)); }

void UberEpisodeBackgroundView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UberBackgroundViewProtocol::traitCollectionDidChange(previous);
  // Without previous traits there is nothing to compare, so the appearance is applied. Changes to
  // other traits leave it alone.
  if (!previous || previous->userInterfaceStyle != traitCollection().userInterfaceStyle) applyAppearance();
}

void UberEpisodeBackgroundView::applyAppearance() {
  const auto style = traitCollection().userInterfaceStyle;
  // Dark keeps the artwork's saturation at 1, light doubles it.
  const auto saturation = style == UIUserInterfaceStyle::dark ? 1.0 : 2.0;
  blurView_->setEffect(
      UIVisualEffect::combining({UIBlurEffect::withRadius(100), UIColorEffect::saturating(saturation)}));
  gradientOverlayView()->setGradient(style == UIUserInterfaceStyle::light ? lightEpisodeGradient()
                                                                          : darkEpisodeGradient());
}

}
