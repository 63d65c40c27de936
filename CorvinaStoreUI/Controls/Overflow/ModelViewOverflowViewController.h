// Shows one model of a page in full, over the page: a long review.
#pragma once

#include <functional>

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {

class PageTraitEnvironment;

class AnyOverflowModelView {  // adopted by cells that can also stand alone
 public:
  virtual ~AnyOverflowModelView() = default;
  virtual CGSize size(const Ref<ExpressibleByJSON>& model, const PageTraitEnvironment& page, CGSize fitting) = 0;
  virtual void apply(const Ref<ExpressibleByJSON>& model, bool isExpanded, bool isInOverflow) = 0;
};

class ModelViewOverflowDismissalDelegate {
 public:
  virtual ~ModelViewOverflowDismissalDelegate() = default;
  virtual void overflowWillDismiss() = 0;  // within the animation
};

class ModelViewOverflowViewController : public UIViewController, public ModelViewOverflowDismissalDelegate {
 public:
  using PreflightHandler = std::function<void(const Ref<UIView>& modelView)>;
  void init(Ref<ExpressibleByJSON> model, const OverflowAction::CellMaker& modelViewType,
            PreflightHandler preflightHandler);  // once the view shows the model: for its artwork
  const Ref<UIView>& modelView() const { return modelView_; }
  CGSize measuredSize(CGSize fitting);  // of the model view
  void dismissAnimated() { dismiss(true); }

  Ref<UIScrollView> contentScrollView() override { return scrollView_; }
  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;
  void viewWillDisappear(bool animated) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void overflowWillDismiss() override;

 private:
  AnyOverflowModelView& overflowView();

  Ref<ExpressibleByJSON> model_{};
  Ref<UIScrollView> scrollView_{};
  Ref<UIView> modelView_{};
  PreflightHandler preflightHandler_{};
  UIUserInterfaceSizeClass firstSizeClass_{};  // when it was asked for; by the time it opens there may be another
};

}
