/*
 * A button that shows a glyph, on a backdrop or bare, and may cross-fade to a second glyph while
 * selected. A tap flips the selection through setSelected, which updates the look by showSelected
 * and then calls the handler. Code that merely mirrors a state calls showSelected, which leaves
 * the handler out. Image, spoken name and size come from one table, keyed by type.
 */
#include "CorvinaStoreUI/Video/VideoControlButton.h"

#include <algorithm>

#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "CorvinaStoreUI/Video/VideoControlBackdrop.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using ControlType = VideoControlButtonType;

struct VideoControlLook {
  const char* image = "";
  const char* name = "";  // what a tap does
  CGSize size{}, fullScreenSize{};
};

VideoControlLook lookOf(ControlType type) {
  constexpr CGSize small{31, 31}, large{60, 60}, wide{45, 25}, wideFullScreen{60, 47};
  switch (type) {
    case ControlType::smallPlay:
      return {"SmallPlayGlyph", "Play", small, small};
    case ControlType::largePlay:
      return {"LargePlayGlyph", "Play", large, large};
    case ControlType::smallPause:
      return {"SmallPauseGlyph", "Pause", small, small};
    case ControlType::audioOn:
      return {"AudioControlOn", "Turn Sound Off", wide, wideFullScreen};
    case ControlType::audioOff:
      return {"AudioControlOff", "Turn Sound On", wide, wideFullScreen};
    case ControlType::enterFullScreen:
      return {"EnterFullScreen", "Enter Full Screen", wide, wideFullScreen};
    case ControlType::exitFullScreen:
      return {"ExitFullScreen", "Exit Full Screen", wide, wideFullScreen};
  }
  // A type without a case above gets empty texts and zero sizes.
  return {};
}

}

Ref<UIImageView> VideoControlButton::makeGlyph(ControlType type) const {
  constexpr CGFloat brightness = 0.75;
  auto glyph = make<UIImageView>(frameworkImage(lookOf(type).image));
  applyVideoGlow(*glyph, brightness);
  return glyph;
}

void VideoControlButton::init(ControlType type, std::optional<ControlType> selectedType, bool isGlyphOnlyButton,
                              bool isFullScreenButton) {
  constexpr CGFloat reach = -10;
  type_ = type;
  selectedType_ = selectedType;
  isFullScreenButton_ = isFullScreenButton;
  UIControl::init();
  // Negative insets enlarge the touch area by 10 points on each side: a 45 by 25 button reacts
  // within 65 by 45.
  setHitTestInsets({reach, reach, reach, reach});
  if (!isGlyphOnlyButton) {
    backdrop_ = make<VideoControlBackdrop>();
    backdrop_->setUserInteractionEnabled(false);
    addSubview(backdrop_);
  }
  const auto host = backdrop_ ? backdrop_->contentView() : strong<UIView>(this);
  if (selectedType) {
    selectedGlyph_ = makeGlyph(*selectedType);
    // The button starts unselected, so the second glyph starts invisible.
    selectedGlyph_->setAlpha(0);
    host->addSubview(selectedGlyph_);
  }
  glyph_ = makeGlyph(type);
  host->addSubview(glyph_);
  addTarget({this, &VideoControlButton::wasTapped}, Event::touchUpInside);
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
  // Worked out whenever it is asked for, so it follows the selection: smallPause with smallPlay as
  // its selected type reads "Pause", then "Play" once selected.
  setAccessibilityLabelBlock(weakly(this, [](VideoControlButton& self) -> std::optional<std::string> {
    return systemText(lookOf(self.isSelected() ? self.selectedType_.value_or(self.type_) : self.type_).name);
  }));
}

void VideoControlButton::wasTapped() { setSelected(!isSelected()); }

void VideoControlButton::setSelected(bool isSelected) {
  // The handler may drop the last other reference to this button, so it is held until the call
  // returns. The handler is copied for the same reason: it may be replaced while it runs.
  const auto self = strong(this);
  showSelected(isSelected);
  if (const auto handler = selectionHandler_) handler(isSelected);
}

void VideoControlButton::showSelected(bool isSelected) {
  constexpr double fading = 0.2;
  if (isSelected == this->isSelected()) return;
  // The base method is called directly, because this class's own setSelected would run the
  // handler.
  UIControl::setSelected(isSelected);
  if (!selectedGlyph_) return;
  UIView::animate(fading, [=, this] {
    selectedGlyph_->setAlpha(isSelected ? 1 : 0);
    glyph_->setAlpha(isSelected ? 0 : 1);
  });
}

CGSize VideoControlButton::sizeThatFits(CGSize) const {
  const auto look = lookOf(type_);
  // A bare button is as large as its glyph; one with a backdrop takes its size from the table, by
  // type_ alone, so selecting it doesn't resize it.
  if (!backdrop_) return glyph_->image()->size();
  return isFullScreenButton_ ? look.fullScreenSize : look.size;
}

void VideoControlButton::layoutSubviews() {
  UIControl::layoutSubviews();
  const auto area = bounds();
  if (backdrop_) {
    backdrop_->setFrame(area);
    // Square buttons become circles: 60 by 60 gets a radius of 30. A 60 by 47 one gets rounded
    // corners instead.
    if (area.width() == area.height()) {
      backdrop_->setCornerRadius(area.width() / 2);
    } else {
      roundVideoPanel(*backdrop_, area.height());
    }
  }
  const auto sizeOf = [&](const Ref<UIImageView>& view) { return view ? view->sizeThatFits(area.size) : CGSize(); };
  const auto size = sizeOf(glyph_), selectedSize = sizeOf(selectedGlyph_);
  // Both glyphs share the left edge that centres the wider one, so what they have in common
  // doesn't jump sideways in the cross-fade. With widths of 20 and 26 in 60 points, both start at
  // x = 17.
  const auto x = (area.width() - std::max(size.width, selectedSize.width)) / 2;
  glyph_->setFrame({x, (area.height() - size.height) / 2, size.width, size.height});
  if (selectedGlyph_)
    selectedGlyph_->setFrame({x, (area.height() - selectedSize.height) / 2, selectedSize.width, selectedSize.height});
}

}
