// The text and the chevron at the end of rows that lead on.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIImage;
class UIImageView;

namespace CorvinaStoreUI {

class DynamicTypeLabel;

class DisclosureView : public UIView {
 public:
  using UIView::init;
  void init(std::optional<std::string> text);
  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize size) const override;
  CGFloat firstBaselineFromTop() const override;

 private:
  Ref<DynamicTypeLabel> label_{};
  Ref<UIImageView> chevron_{};
};

Ref<UIImage> disclosureIndicatorImage();
Ref<UIImageView> makeDisclosureIndicator();
Ref<DynamicTypeLabel> makeAccessoryLabel(const std::optional<std::string>& text);  // one line beside the content

}

}
