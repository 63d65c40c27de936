// Gets, buys or loads what it offers, and shows how far that has come. A presenter tells it what to show.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Buttons/OfferButtonPresenterView.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Upsell/OfferButtonConfiguration.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit::CorvinaStoreUI {

class OfferButton : public UIControl, public OfferButtonPresenterView {
 public:
  using UIControl::init;
  void init(CGRect frame) override;
  // What is laid out anew together with the button; without one, its superview.
  void setLayoutDelegate(Weak<UIView> delegate) { layoutDelegate_ = std::move(delegate); }

  void show(const std::string& text, Theme theme) override;
  void showProgress(double fraction) override;
  void showRedownload() override;
  void showLoading() override;
  void hideLoading() override {}  // nothing to do: the next look that the presenter asks for ends it
  void show(Ref<Error> updateError) override;
  void addButtonTapped(TargetAction action) override;
  void removeAllActions(const Object* target) override;
  void perform(Ref<Action> action, Any sender) override;

  void setHighlighted(bool isHighlighted) override;
  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
  CGSize intrinsicContentSize() const override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void didMoveToWindow() override;

 private:
  void install(Ref<OfferButtonConfiguration> configuration);
  void resetParts();

  OfferButtonParts parts_{};
  Ref<OfferButtonConfiguration> configuration_{};
  Weak<UIView> layoutDelegate_{};
};

}
