// A small round button with a symbol, alone or before a short title.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/DynamicTypeButton.h"
#include "CorvinaStoreUI/Controls/StyledHeaderButton.h"

class UIImageView;
class UILabel;
class UIStackView;
class UIVisualEffectView;

namespace CorvinaStoreUI {

class GlyphButton : public DynamicTypeButton, public StyledHeaderButton {
 public:
  using Style = GlyphButtonStyle;
  enum class Layout { glyphOnly, glyphAndTitle };
  enum class AutolayoutMode { navBar, noConstraints };  // sizes itself; is sized, and shows no title
  static constexpr CGSize navBarSize{28, 28};

  void init(CGRect frame, Glyph glyph, Glyph::Color color = {}, Style style = Style::default_,
            Layout layout = Layout::glyphOnly, AutolayoutMode autolayoutMode = AutolayoutMode::noConstraints);
  const Glyph& glyph() const { return glyph_; }
  void setGlyph(Glyph glyph);
  const Glyph::Color& color() const { return color_; }
  void setColor(Glyph::Color color);
  const std::optional<std::string>& customTitle() const { return customTitle_; }
  void setCustomTitle(std::optional<std::string> title);
  const Ref<UIImageView>& glyphView() const { return glyphView_; }

  void setBlurEffect(Ref<UIVisualEffect> effect) override;
  Style style() const override { return style_; }
  void setStyle(Style style) override;
  Ref<UIColor> platterFillColor() const override { return platterFillColor_; }
  void setPlatterFillColor(Ref<UIColor> color) override;
  std::optional<std::string> vevGroupName() const override;
  void setVevGroupName(std::optional<std::string> name) override;

  void layoutSubviews() override;

 protected:
  void stateDidChange() override;

 private:
  void updateBackground();
  void updateGlyphImage();
  void buildTitle();
  void constrainForBar();

  Glyph glyph_;
  Glyph::Color color_;
  Style style_ = Style::default_;
  Ref<UIColor> platterFillColor_;
  std::optional<std::string> customTitle_;
  Ref<UIVisualEffectView> blurView_;
  Ref<UIView> fillView_;
  Ref<UIImageView> glyphView_;
  Ref<UIStackView> stack_;  // with a title only
  Ref<UILabel> titleView_;
};

}
