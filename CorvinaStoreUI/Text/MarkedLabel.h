// A text of a few lines, some pieces of which can be tapped: the moments that a transcript names, for instance.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "CorvinaStoreUI/Text/LabelTextView.h"
#include "CorvinaStoreUI/Text/Mark.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class TextLayout;

namespace CorvinaFoundation {
struct OrrinId;
}

namespace CorvinaStoreUI {

class DynamicTypeTextView;
class MarkButton;

class MarkedLabel : public UIView, public DynamicLabelTextViewContainer {
 public:
  using MarkValidation = std::function<bool(const MarkAttributes&)>;
  using MarkHandler = std::function<void(UIView& button, const MarkAttributes&)>;
  void init(const FontUseCase& useCase, int numberOfLines, NSLineBreakMode lineBreakMode);
  bool active() const { return active_; }  // the row is under the pointer: on the Mac its marks show
  void setActive(bool active);
  void setMarkInteractionValidation(MarkValidation validation);  // which marks can be tapped; none: all
  void setMarkTriggered(MarkHandler handler) { markTriggered_ = std::move(handler); }
  // A mark with a time, in an episode that the store knows.
  static bool timestampMarkHandler(const MarkAttributes& attributes, const std::optional<OrrinId>& episode);

  void setTextColor(Ref<UIColor> color) override;  // of the next attributed text, where that names none
  void setText(std::optional<std::string> text) override;
  void setAttributedText(Ref<NSAttributedString> text) override;  // marks are runs with MercatorKit::markedAttribute
  Ref<DynamicLabelTextView> dynamicLabelTextView() const override;

  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;

 private:
  void setMarks(std::vector<Mark> marks);
  bool isInteractive(const MarkAttributes& attributes) const;
  void placeButtons(const Mark& mark, const TextLayout& layout, std::vector<Ref<MarkButton>>& placed);
  Ref<MarkButton> makeButton(const Mark& mark);
  void markButtonStyleDidChange(MarkButton& button);
  void buttonTriggered(MarkButton* button);

  bool active_ = false;
  MarkValidation markInteractionValidation_{};
  MarkHandler markTriggered_{};
  Ref<DynamicTypeTextView> textView_{};
  Ref<UIColor> labelTextColor_{};
  std::vector<Mark> marks_{};
  std::vector<Ref<MarkButton>> markButtons_{};
};

}

}
