// Says why a page is empty or failed: a symbol, a title, a subtitle and a column of buttons.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIButton;
class UIImageView;

namespace MercatorKit {
class ClosureAction;
class InformationViewCoordinator;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;

class InformationView : public UIView {
 public:
  enum class Style { default_, error };  // they differ on the Mac only
  using Actions = std::optional<std::vector<Ref<ClosureAction>>>;
  using UIView::init;
  void init(CGRect) override;  // starts without a size all the same
  void init(Style style);
  void apply(const std::string& title, const std::string& subtitle, Actions actions,
             const std::optional<std::string>& symbolName);
  void apply(const InformationViewCoordinator& coordinator);

  const Ref<UIImageView>& imageView() const { return imageView_; }
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<DynamicTypeLabel>& subtitleLabel() const { return subtitleLabel_; }
  const std::vector<Ref<UIButton>>& actionButtons() const { return actionButtons_; }

  // What a view with these contents needs, without making one.
  static CGFloat height(CGFloat width, const std::string& title, const std::string& subtitle, const Actions& actions,
                        Style style, bool showImage);
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;
  void didMoveToWindow() override;
  void tintColorDidChange() override;

 private:
  void updateActionButtons();
  void actionButtonTapped(UIButton* from);
  bool hasTexts() const;

  Style style_ = Style::default_;
  Ref<UIImageView> imageView_;
  Ref<DynamicTypeLabel> titleLabel_, subtitleLabel_;
  Actions actions_;
  std::vector<Ref<UIButton>> actionButtons_;
};

}

}
