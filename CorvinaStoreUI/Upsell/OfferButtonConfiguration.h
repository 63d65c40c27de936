// The looks of an offer button. Each puts itself on the parts of the button, and says how large it wants to be.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Buttons/OfferButtonPresenterView.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/TextConfigurationTheme.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class CAShapeLayer;
class UIImageView;

namespace CorvinaStoreUI {

class DynamicTypeLabel;

struct OfferButtonParts {  // back to front
  Ref<CAShapeLayer> outlineShape{}, effectShape{};
  Ref<DynamicTypeLabel> label{};
  Ref<UIImageView> imageView{};
};

class OfferButtonConfiguration : public Object {  // this one shows nothing
 public:
  virtual void apply(const OfferButtonParts&) {}  // also again, after the text size has changed
  virtual void unapply(const OfferButtonParts&) {}
  virtual void layout(const OfferButtonParts&, CGRect /*bounds*/, bool /*isHighlighted*/) {}
  virtual CGSize intrinsicContentSize() const { return {}; }
};

class TextConfiguration : public OfferButtonConfiguration {  // a capsule with a title
 public:
  static TextConfigurationTheme theme(OfferButtonPresenterView::Theme theme);
  void init(std::string text, TextConfigurationTheme theme);
  void apply(const OfferButtonParts& to) override;
  void layout(const OfferButtonParts& parts, CGRect bounds, bool isHighlighted) override;
  CGSize intrinsicContentSize() const override;

 private:
  std::string text_{};
  TextConfigurationTheme theme_{};
};

class ProgressConfiguration : public OfferButtonConfiguration {  // a ring that fills
 public:
  void init(double progress) { progress_ = progress; }  // 0 to 1
  void apply(const OfferButtonParts& to) override;
  void layout(const OfferButtonParts& parts, CGRect bounds, bool isHighlighted) override;
  CGSize intrinsicContentSize() const override;

 private:
  double progress_ = 0;
};

class IndeterminateProgressConfiguration : public OfferButtonConfiguration {  // a ring that turns
 public:
  void apply(const OfferButtonParts& to) override;
  void unapply(const OfferButtonParts& from) override;
  void layout(const OfferButtonParts& parts, CGRect bounds, bool isHighlighted) override;
  CGSize intrinsicContentSize() const override;

 private:
  bool hasBeenUnapplied_ = false;
};

class RedownloadConfiguration : public OfferButtonConfiguration {  // a cloud
 public:
  void apply(const OfferButtonParts& to) override;
  void layout(const OfferButtonParts& parts, CGRect bounds, bool isHighlighted) override;
  CGSize intrinsicContentSize() const override;
};

}

}
