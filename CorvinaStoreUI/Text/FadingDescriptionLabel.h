// The description in a page header: three lines, of which the last fades out before a "more" button if there is more.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UILabel;

namespace CorvinaStoreUI {

class CornerFadeView;
class DynamicTypeButton;

class FadingDescriptionLabel : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  // For text and font, which follow the text size.
  const Ref<UILabel>& descriptionLabel() const { return descriptionLabel_; }
  const Ref<DynamicTypeButton>& moreButton() const { return moreButton_; }  // whoever shows the description reacts

  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  CGSize intrinsicContentSize() const override;
  Ref<UIView> viewForFirstBaselineLayout() override;
  Ref<UIView> viewForLastBaselineLayout() override;

 private:
  static constexpr CGFloat fadeLength = 100, safetyPadding = 4;
  bool isMoreAtLeft(CGFloat moreWidth) const;
  void placeMoreButton();
  CGSize cutoutSize() const;

  Ref<DynamicTypeButton> moreButton_{};
  Ref<UILabel> descriptionLabel_{};
  Ref<CornerFadeView> descriptionMask_{};
};

}

}
