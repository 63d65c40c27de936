/*
 * Draws a follow button whose look depends wholly on followState_. The presenter reports to
 * followStateDidChange, which stores the reduced state and redraws if something visible changed;
 * the size follows from the same state. A tap goes back to the presenter, and once the show is
 * followed the button opens the presenter's menu instead. The background is separate: it depends
 * on highlighting alone.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/ExpandableFollowButton.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Half of the height is the corner radius, 14, so a button 28 wide is an exact circle.
constexpr CGFloat capsuleHeight = 28, spinnerLength = 14;

}

void ExpandableFollowButton::init(CGRect frame) {
  UIButton::init(frame);
  setHasFingerReach(true);
  setMaximumContentSizeCategory(UIContentSizeCategory::extraLarge);  // that the capsule has room for
  backgroundView_ = make<UIView>();
  // Like the spinner and the badge below, it takes no touches, which would otherwise miss the
  // button.
  backgroundView_->setUserInteractionEnabled(false);
  backgroundView_->setCornerRadius(capsuleHeight / 2);
  constrainFullSizeSubview(*this, backgroundView_);

  loadingIndicator_ = make<UIActivityIndicatorView>(CGRect{});
  pauseBadge_ = make<UIImageView>(Glyph::HeaderButtons::pause.image());
  for (const auto& part : {Ref<UIView>(loadingIndicator_), Ref<UIView>(pauseBadge_)})
    part->setUserInteractionEnabled(false);
  addConstrainedSubviews(*this, {loadingIndicator_, pauseBadge_});
  // The badge hangs over the bottom trailing corner: on the 28-point circle it starts 18 points
  // from the leading edge and 16 from the top.
  NSLayoutConstraint::activate({loadingIndicator_->centerXAnchor().constraintEqualTo(centerXAnchor()),
                                loadingIndicator_->centerYAnchor().constraintEqualTo(centerYAnchor()),
                                loadingIndicator_->widthAnchor().constraintEqualToConstant(spinnerLength),
                                loadingIndicator_->heightAnchor().constraintEqualToConstant(spinnerLength),
                                pauseBadge_->leadingAnchor().constraintEqualTo(trailingAnchor(), -10),
                                pauseBadge_->topAnchor().constraintEqualTo(bottomAnchor(), -12)});
  addTarget({this, &ExpandableFollowButton::didTapButton}, Event::touchUpInside);
  updateBackgroundColor();
  updateAppearance();
}

void ExpandableFollowButton::setPresenter(Ref<FollowButtonPresenter> presenter) {
  // The old presenter is detached first, or it could go on reporting a different show to this
  // button.
  if (presenter_) presenter_->setDelegate({});
  presenter_ = std::move(presenter);
  if (presenter_) presenter_->setDelegate(weak(this));  // which reports the present state
}

void ExpandableFollowButton::followStateDidChange(FollowState state, ZTPodcastEpisodeLimit episodeLimit,
                                                  CapacityLevel capacityLevel) {
  const auto next = FollowButtonState::from(state, episodeLimit, capacityLevel);
  // The exchange stores the new state and compares it with the old one. Storing comes first
  // because updateAppearance reads the field.
  if (!next.changesNothingAfter(std::exchange(followState_, next))) updateAppearance();
}

// Rebuilds the configuration from scratch, so nothing of the former state survives: while loading,
// for example, there is neither title nor image, only the spinner.
void ExpandableFollowButton::updateAppearance() {
  const auto kind = followState_.kind;
  const auto glyph = followState_.glyph();
  auto configuration = Configuration::plain();
  configuration.image = glyph ? glyph->image() : nullptr;
  configuration.baseForegroundColor = UIColor::tintColor();
  configuration.imagePadding = 4;
  if (kind == Kind::follow) {
    configuration.title = localizedString("PRODUCT_FOLLOW_BUTTON_TITLE");
  } else {
    configuration.contentInsets = {};  // the circle has no room for them
  }
  setConfiguration(std::move(configuration));
  setHidden(kind == Kind::hidden);
  setUserInteractionEnabled(kind != Kind::hidden && kind != Kind::loading);
  setShowsMenuAsPrimaryAction(followState_.isFollowed());
  setContextMenuInteractionEnabled(followState_.isFollowed());
  kind == Kind::loading ? loadingIndicator_->startAnimating() : loadingIndicator_->stopAnimating();
  pauseBadge_->setHidden(!followState_.isPaused());
  // The width depends on the kind, so layout has to ask for it again.
  invalidateIntrinsicContentSize();
}

void ExpandableFollowButton::updateBackgroundColor() {
  backgroundView_->setBackgroundColor(isHighlighted() ? Theme::appTintColor()->withAlphaComponent(0.1)
                                                      : Theme::tintedPlatterColor());
}
void ExpandableFollowButton::setHighlighted(bool isHighlighted) {
  UIButton::setHighlighted(isHighlighted);
  updateBackgroundColor();
}

// Only the title needs a width of its own: if it measures 90, the size is 90 by 28, and in the
// other states it is 28 by 28.
CGSize ExpandableFollowButton::intrinsicContentSize() const {
  return {followState_.kind == Kind::follow ? UIButton::intrinsicContentSize().width : capsuleHeight, capsuleHeight};
}

void ExpandableFollowButton::didTapButton() {
  // The local reference keeps the presenter alive during the call, even if the button is given
  // another one meanwhile.
  if (const auto presenter = presenter_) presenter->follow();
}

Ref<UIContextMenuConfiguration> ExpandableFollowButton::contextMenuInteraction(UIContextMenuInteraction&, CGPoint) {
  return followMenu(strong(this), presenter_);
}

}
