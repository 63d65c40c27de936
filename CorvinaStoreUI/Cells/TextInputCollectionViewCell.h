// A row of a form: a caption and a text field, which stands below it where the caption leaves too little room.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

class UITextField;

namespace CorvinaStoreUI {

class DynamicTypeLabel;

class TextInputCollectionViewCell : public UICollectionViewCell {
 public:
  using TextChangedCallback = std::function<void(const std::optional<std::string>& text)>;
  using ReturnPressedCallback = std::function<void(const Ref<UITextField>& field)>;
  static CGSize estimatedSize(CGFloat width, bool showsTopDivider, bool showsBottomDivider,
                              const UITraitCollection& traits, bool isFieldBelow = false);
  // Whether less than half of the width is left beside the widest caption. A row that is as high as this needs places
  // its field by itself.
  static bool wantsFieldBelow(const std::vector<std::string>& captions, CGFloat width, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  const Ref<DynamicTypeLabel>& textLabel() const { return textLabel_; }
  const Ref<UITextField>& textInputField() const { return textInputField_; }
  std::optional<CGFloat> minTextLabelWidth() const { return minTextLabelWidth_; }
  void setMinTextLabelWidth(std::optional<CGFloat> width);  // lines up the fields of several rows
  void setTextChangedCallback(TextChangedCallback callback) { textChangedCallback_ = std::move(callback); }
  void setReturnPressedCallback(ReturnPressedCallback callback) { returnPressedCallback_ = std::move(callback); }

  // Hairlines between the layout margins, or else as far from the sides as the insets say.
  bool showTopDivider() const { return topDivider_.isShown(); }
  void setShowTopDivider(bool isShown) { show(topDivider_, isShown); }
  bool showBottomDivider() const { return bottomDivider_.isShown(); }
  void setShowBottomDivider(bool isShown) { show(bottomDivider_, isShown); }
  void setTopDividerInsets(std::optional<UIEdgeInsets> insets) { inset(topDivider_, insets); }
  void setBottomDividerInsets(std::optional<UIEdgeInsets> insets) { inset(bottomDivider_, insets); }

  void prepareForReuse() override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  bool canBecomeFirstResponder() const override, canResignFirstResponder() const override;  // the field's
  bool becomeFirstResponder() override, resignFirstResponder() override;

 private:
  struct Divider {
    Ref<UIView> line{};
    std::optional<UIEdgeInsets> insets{};
    bool isShown() const { return !line->isHidden(); }
  };
  void show(Divider& divider, bool isShown);
  void inset(Divider& divider, std::optional<UIEdgeInsets> insets);
  void placeDivider(const Divider& divider, bool isTop);
  void textFieldValueChanged();
  void textFieldEditingDidEndOnExit();

  Ref<DynamicTypeLabel> textLabel_{};
  Ref<UITextField> textInputField_{};
  std::optional<CGFloat> minTextLabelWidth_{};
  TextChangedCallback textChangedCallback_{};
  ReturnPressedCallback returnPressedCallback_{};
  Divider topDivider_{}, bottomDivider_{};
};

}

}
