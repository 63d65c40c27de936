// Follows the show of a header laid out for the Mac. Once it is followed, it says so and opens a menu.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Buttons/PodcastOfferButtonPresenter.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIMenu;

namespace CorvinaStoreUI {

class MacButton;

class MacSubscribeButton : public UIView, public PodcastOfferButtonPresenterView {
 public:
  void init();
  // For shows only. The menu is for a show that is followed.
  void configure(const OfferDisplayProperties& displayProperties, const Ref<Action>& buttonAction,
                 Ref<UIMenu> menu = {});
  const Ref<MacButton>& actionButton() const { return actionButton_; }
  const std::optional<std::string>& addableTitle() const { return addableTitle_; }  // none once it is followed
  void setVisibilityChangeHandler(Block handler) { visibilityChangeHandler_ = std::move(handler); }  // at each report

  void update(PodcastOfferState state) override;
  void addButtonTapped(TargetAction action) override;
  void removeAllActions(const Object* target) override;
  void perform(Ref<Action> action, Any sender) override;
  // Shows have neither downloads nor prices, and a failure leaves the button as it was.
  void showLoading() override {}
  void hideLoading() override {}
  void show(Ref<Error>) override {}
  void show(const std::string&, Theme) override {}
  void showProgress(double) override {}
  void showRedownload() override {}

  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
  CGSize intrinsicContentSize() const override;
  bool pointInside(CGPoint point, UIEvent* event) const override;

 private:
  Ref<PodcastOfferButtonPresenter> presenter_{};
  Ref<MacButton> actionButton_{};
  Block visibilityChangeHandler_{};
  std::optional<std::string> addableTitle_{};
};

}

}
