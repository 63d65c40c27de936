// The one button of all that controls a video: a white sign on frosted glass, or alone. It may have a second sign,
// which it shows while it is selected; each tap changes that.
#pragma once

#include <functional>
#include <optional>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class UIImage;
class UIImageView;

namespace CorvinaStoreUI {

class VideoControlBackdrop;

enum class VideoControlButtonType {
  smallPlay,
  largePlay,
  smallPause,
  audioOn,
  audioOff,
  enterFullScreen,
  exitFullScreen
};

class VideoControlButton : public UIControl {
 public:
  void init(VideoControlButtonType type, std::optional<VideoControlButtonType> selectedType = {},
            bool isGlyphOnlyButton = false, bool isFullScreenButton = false);
  // Told after each change, also by code.
  void setSelectionHandler(std::function<void(bool isSelected)> handler) { selectionHandler_ = std::move(handler); }
  const Ref<UIImageView>& glyph() const { return glyph_; }
  const Ref<UIImageView>& selectedGlyph() const { return selectedGlyph_; }  // none without a second type
  void setSelected(bool isSelected) override;
  void showSelected(bool isSelected);  // follows what it controls: without telling the handler
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;

 private:
  Ref<UIImageView> makeGlyph(VideoControlButtonType type) const;
  void wasTapped();

  Ref<VideoControlBackdrop> backdrop_{};  // none when there is only the glyph
  Ref<UIImageView> glyph_{}, selectedGlyph_{};
  VideoControlButtonType type_{};
  std::optional<VideoControlButtonType> selectedType_{};
  std::function<void(bool isSelected)> selectionHandler_{};
  bool isFullScreenButton_ = false;
};

}

}
