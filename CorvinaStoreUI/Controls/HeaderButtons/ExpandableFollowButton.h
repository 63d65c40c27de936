// The follow button of wide headers: a capsule with a title, which shrinks to a round menu button once it is done.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Buttons/FollowButtonPresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowButtonState.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit {

// Used here only inside Ref members; the .cpp includes the definitions.
class UIActivityIndicatorView;
class UIImageView;

namespace CorvinaStoreUI {

// A button that is also its presenter's delegate. It owns the presenter and is known to it only
// weakly, so the two don't keep each other alive.
class ExpandableFollowButton : public UIButton, public FollowButtonPresenterDelegate {
 public:
  using UIButton::init;
  void init(CGRect frame) override;  // hidden until it has a presenter
  const Ref<FollowButtonPresenter>& presenter() const { return presenter_; }
  void setPresenter(Ref<FollowButtonPresenter> presenter);
  const FollowButtonState& followState() const { return followState_; }

  void followStateDidChange(FollowState state, ZTPodcastEpisodeLimit episodeLimit,
                            CapacityLevel capacityLevel) override;
  void setHighlighted(bool isHighlighted) override;
  CGSize intrinsicContentSize() const override;
  // Ignores the proposed size, so that sizing by hand and by constraints give the same result.
  CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
  Ref<UIContextMenuConfiguration> contextMenuInteraction(UIContextMenuInteraction& interaction,
                                                         CGPoint configurationForMenuAtLocation) override;
  // Taken from the state and not from the title, which is there only before the show is followed.
  std::optional<std::string> accessibilityLabel() const override { return followState_.accessibilityLabel(); }

 private:
  using Kind = FollowButtonState::Kind;
  void updateAppearance();
  void updateBackgroundColor();
  void didTapButton();

  Ref<FollowButtonPresenter> presenter_{};
  // Starts as hidden, so the button stays out of sight until the first report.
  FollowButtonState followState_{};
  // These three views are made by init, and redrawing uses them without a check.
  Ref<UIView> backgroundView_{};
  Ref<UIActivityIndicatorView> loadingIndicator_{};
  Ref<UIImageView> pauseBadge_{};
};

}

}
