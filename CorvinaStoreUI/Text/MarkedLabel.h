// A text in which some places can be tapped, such as the times in a transcript. Behind each lies a button.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/LabelTextView.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaFoundation {
struct OrrinId;
}

namespace CorvinaStoreUI {

class DynamicTypeTextView;

class MarkedLabel : public UIView, public DynamicLabelTextViewContainer {
 public:
  using MarkValidation = std::function<bool(const MarkAttributes& mark)>;
  using MarkHandler = std::function<void(UIView& button, const MarkAttributes& mark)>;
  void init(const FontUseCase& fontUseCase, int numberOfLines, NSLineBreakMode lineBreakMode);
  bool active() const { return isActive_; }
  void setActive(bool isActive);  // shows where the marks are; on the Mac they are invisible otherwise
  void setMarkInteractionValidation(MarkValidation validation);  // which marks can be tapped; all without it
  void setMarkTriggered(MarkHandler handler);
  static bool timestampMarkHandler(const MarkAttributes& mark,
                                   const std::optional<OrrinId>& episode);  // a time in a known episode

  Ref<DynamicLabelTextView> dynamicLabelTextView() const override;
  void setText(std::optional<std::string> text) override;  // without marks
  void setAttributedText(Ref<NSAttributedString> text) override;  // marks are runs with markedAttribute
  void setTextColor(Ref<UIColor> color) override;  // of attributed texts that are set from now on

  void layoutSubviews() override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;
  CGSize sizeThatFits(CGSize size) const override;

 private:
  struct Mark {
    NSRange range{};
    MarkAttributes attributes{};
  };
  class MarkButton;
  Ref<MarkButton> makeButton();
  bool canBeTapped(const Mark& mark) const;
  void buttonTriggered(MarkButton* button);
  void updateTextColor(const MarkButton& button);

  Ref<DynamicTypeTextView> textView_{};
  Ref<UIColor> textColor_{};
  std::vector<Mark> marks_{};
  std::vector<Ref<MarkButton>> buttons_{};
  MarkValidation validation_{};
  MarkHandler handler_{};
  bool isActive_ = false;
};

}
