// The bar over the picture of an offer page. It holds the button that closes the page.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class GlyphButton;

class UpsellTitleBar : public UIView {
 public:
  enum class Style { compact, wide };  // a page that fills the screen; a sheet or the Mac
  using UIView::init;
  void init(CGRect frame) override;
  Style style() const { return style_; }
  void setStyle(Style style);
  bool lightContent() const { return lightContent_; }  // true: it lies over something dark
  void setLightContent(bool isLight);
  void setDismissHandler(Block handler) { dismissHandler_ = std::move(handler); }
  const Ref<GlyphButton>& closeButton() const { return closeButton_; }

  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;

 private:
  void close();

  Style style_ = Style::compact;
  bool lightContent_ = true;
  Block dismissHandler_{};
  Ref<GlyphButton> closeButton_{};
};

}
