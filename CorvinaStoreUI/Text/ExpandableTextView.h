// A paragraph that starts with a few lines. A button at the end of the last one asks its owner for the rest.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeButton;
class DynamicTypeTextView;
struct FontUseCase;

class ExpandableTextView : public UIView, public UITextViewDelegate {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  static FontUseCase defaultFontUseCase();
  // As high as the text is, or its first lines. Of any text that is shown here, at the system's text size.
  static CGSize measuredSize(const Ref<NSAttributedString>& text, bool isCollapsed, int collapsedNumberOfLines,
                             const UIEdgeInsets& insets, CGFloat width);
  static CGFloat heightOf(const Paragraph::Text& text, int numberOfLines, CGFloat width);  // 0 lines: all

  const Ref<DynamicTypeTextView>& textView() const { return textView_; }
  const Ref<DynamicTypeButton>& moreButton() const { return moreButton_; }
  // The view should have its final size by then: that decides whether there is more to show.
  virtual void setText(const std::optional<Paragraph::Text>& text, bool isCollapsed, bool linkDetectionEnabled,
                       std::optional<NSTextAlignment> alignment = {});
  bool isCollapsed() const { return isCollapsed_; }
  // True if not all text fits; the button shows only while the text is collapsed.
  bool hasMoreButton() const { return hasMoreButton_; }
  int collapsedNumberOfLines() const { return collapsedNumberOfLines_; }  // 3
  void setCollapsedNumberOfLines(int number) { collapsedNumberOfLines_ = number; }
  void setMoreTapHandler(Block handler) { moreTapHandler_ = std::move(handler); }
  void setColorBehind(Ref<UIColor> color);  // the text, which fades into it before the button; that of pages

  bool textViewShouldInteractWithURL(UITextView& view, const URL& url, NSRange in,
                                     UITextItemInteraction interaction) override;
  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override;
  void tintColorDidChange() override;
  CGFloat firstBaselineFromTop() const override;
  CGFloat lastBaselineFromBottom() const override;
  Ref<UIView> viewForFirstBaselineLayout() override;
  Ref<UIView> viewForLastBaselineLayout() override;

 private:
  void applyCollapsedState();
  void moreFrom();

  Ref<DynamicTypeTextView> textView_{};
  Ref<DynamicTypeButton> moreButton_{};
  bool shouldMoreBeRTL_ = false, hasMoreButton_ = true, isCollapsed_ = true;
  int collapsedNumberOfLines_ = 3;
  Block moreTapHandler_{};
};

}
