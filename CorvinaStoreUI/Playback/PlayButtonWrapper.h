// The play button in declarative views. Its frame may reach beyond the button, so that touches beside it arrive.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PlayButton.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class LeadingTopBottomWrapper : public UIView {  // larger than its button by the insets, which are negative
 public:
  void init(Ref<PlayButton> button);
  const Ref<PlayButton>& view() const { return button_; }
  void setHitTestDirectionalInsets(NSDirectionalEdgeInsets insets) override;
  bool pointInside(CGPoint point, UIEvent* event) const override;  // only where the button takes it
  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;

 private:
  Ref<PlayButton> button_{};
};

struct PlayButtonWrapper {
  std::optional<PlayButton::Data> data{};
  PlayButton::Theme theme = PlayButton::Theme::standard;
  Ref<BaseObjectGraph> graph{};
  std::optional<NSDirectionalEdgeInsets> hitTestInsets{};
  Ref<LeadingTopBottomWrapper> makeUIView() const;
  void updateUIView(LeadingTopBottomWrapper& wrapper) const;
};

}
