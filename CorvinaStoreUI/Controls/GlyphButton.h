// A small round button with a symbol, alone or before a short title.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/StyledHeaderButton.h"
#include "CorvinaStoreUI/Text/ButtonWithTouchInsets.h"
#include "Platform/UIKit/Controls/UIPointerInteraction.h"

namespace CorvinaKit {

class UIImageView;
class UILabel;
class UIStackView;
class UIVisualEffectView;

namespace CorvinaStoreUI {

class GlyphButton : public ButtonWithTouchInsets, public StyledHeaderButton, public UIPointerInteractionDelegate {
 public:
  using Style = GlyphButtonStyle;
  enum class Layout { glyphOnly, glyphAndTitle };
  enum class AutolayoutMode { navBar, noConstraints };  // sizes itself; is sized, and shows no title
  enum class FadeUpdateStyle { scale, rotateAndScale };
  static constexpr CGSize navBarSize{28, 28};

  void init(CGRect frame, Glyph glyph, Glyph::Color color = {}, Style style = Style::default_,
            Layout layout = Layout::glyphOnly, AutolayoutMode autolayoutMode = AutolayoutMode::noConstraints);
  const Glyph& glyph() const { return glyph_; }
  void setGlyph(Glyph glyph);
  const Glyph::Color& color() const { return color_; }
  void setColor(Glyph::Color color);
  const std::optional<std::string>& customTitle() const { return customTitle_; }
  void setCustomTitle(std::optional<std::string> title);
  const std::optional<std::string>& badgeSymbolName() const { return badgeSymbolName_; }
  void setBadgeSymbolName(std::optional<std::string> name);  // over the lower right edge; wins over the active look
  bool isActive() const { return isActive_; }
  void setActive(bool isActive);  // the glyph is cut out of a disc in the tint
  const Ref<UIView>& customOverlay() const { return customOverlay_; }
  void setCustomOverlay(Ref<UIView> overlay);  // stands there in place of the glyph
  bool customOverlayHidesBackground() const { return customOverlayHidesBackground_; }  // true
  void setCustomOverlayHidesBackground(bool hides);
  // Fades out, changes and fades in. Of several changes during the fading out only the last is made.
  void updateWithFade(FadeUpdateStyle fadeOutStyle, Block change);
  const Ref<UIImageView>& glyphView() const { return glyphView_; }
  NSLayoutYAxisAnchor firstGlyphBaselineAnchor() const;

  void setBlurEffect(Ref<UIVisualEffect> effect) override;
  Style style() const override { return style_; }
  void setStyle(Style style) override;
  Ref<UIColor> platterFillColor() const override { return platterFillColor_; }
  void setPlatterFillColor(Ref<UIColor> color) override;
  std::optional<std::string> vevGroupName() const override;
  void setVevGroupName(std::optional<std::string> name) override;

  void setHighlighted(bool isHighlighted) override;
  void tintColorDidChange() override;
  void layoutSubviews() override;
  std::optional<UIPointerStyle> styleFor(UIPointerInteraction& interaction, const UIPointerRegion& region) override;
  void willEnter(UIPointerInteraction& interaction, const UIPointerRegion& region) override;
  void willExit(UIPointerInteraction& interaction, const UIPointerRegion& region) override;

 private:
  void updateBackground();
  void updateFillColor();
  void updateMasks();
  void updateGlyphImage();
  void buildTitle();
  void constrainForBar();
  void completeFadeOut();
  void clipTitle(bool clips);
  void showContent(CGFloat alpha, const CGAffineTransform& transform);

  Glyph glyph_;
  Glyph::Color color_;
  Style style_ = Style::default_;
  Ref<UIColor> platterFillColor_;
  std::optional<std::string> customTitle_, badgeSymbolName_;
  bool isActive_ = false, isUnderPointer_ = false, customOverlayHidesBackground_ = true;
  Ref<UIView> customOverlay_;
  Ref<UIVisualEffectView> blurView_;
  Ref<UIView> fillView_;
  Ref<UIImageView> badgeView_, glyphView_;
  Ref<UIStackView> stack_;  // with a title only
  Ref<UILabel> titleView_;
  Block fadeUpdate_;  // waits for the end of the fading out
  bool isFadingOut_ = false;
};

}

}
