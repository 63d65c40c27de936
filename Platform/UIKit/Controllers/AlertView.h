// The look of an alert: texts and fields above the actions to choose from.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIAlertAction;
class UILabel;
class UIScrollView;
class UITextField;

class AlertView : public UIView {
 public:
  static constexpr CGFloat standardWidth = 270, boxCornerRadius = 14;
  static Ref<UIFont> font(UIFontTextStyle style);  // for the current traits, no larger than there is room for
  std::function<void(UIAlertAction&)> chosen{};
  void init(const std::optional<std::string>& title, const std::optional<std::string>& message);
  void setTextFields(const std::vector<Ref<UITextField>>& fields);
  void setActions(const std::vector<Ref<UIAlertAction>>& actions, const Ref<UIAlertAction>& preferred);
  void setCancelApart(bool isApart);  // the last action, if it cancels, stands below the others
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;

 private:
  class Row;
  struct Places {  // in the box, from the top; x counts from the leading edge
    std::vector<CGRect> texts{}, fields{}, rows{};
    CGFloat height = 0;
  };
  Places places(CGFloat width) const;
  bool isCancelApart() const;
  CGFloat cancelHeight(CGFloat width) const;  // with the gap above it; 0 unless it stands apart

  Ref<UIScrollView> box_{};
  std::vector<Ref<UILabel>> texts_{};
  std::vector<Ref<UITextField>> fields_{};
  std::vector<Ref<Row>> rows_{};
  bool wantsCancelApart_ = false;
};

}
