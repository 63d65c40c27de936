/*
 * Holds one model view in a scroll view and keeps it as wide and high as the model needs. The view
 * is made at once but filled only when the controller's view loads, expanded; the closing
 * animation applies the model again, collapsed. Measuring serves both the layout here and the
 * presentation controller, which places the panel by it.
 */
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/KestrelEngine/Models.h"
#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

void ModelViewOverflowViewController::init(Ref<ExpressibleByJSON> model, const OverflowAction::CellMaker& modelViewType,
                                           PreflightHandler preflightHandler) {
  model_ = std::move(model);
  preflightHandler_ = std::move(preflightHandler);
  modelView_ = modelViewType(CGRect());
  // Checked right here, because overflowView() later casts by reference and relies on it.
  if (!as<AnyOverflowModelView>(modelView_)) fatalError("This cell can't be shown in an overflow");
  scrollView_ = make<UIScrollView>(CGRect{});
  scrollView_->setContentInsetAdjustmentBehavior(UIScrollView::ContentInsetAdjustmentBehavior::never);
  UIViewController::init();
  firstSizeClass_ = traitCollection().horizontalSizeClass;
}

AnyOverflowModelView& ModelViewOverflowViewController::overflowView() {
  return dynamic_cast<AnyOverflowModelView&>(*modelView_);
}
CGSize ModelViewOverflowViewController::measuredSize(CGSize fitting) {
  return overflowView().size(model_, *pageTraits(strong(this)), fitting);
}

void ModelViewOverflowViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(modelView_->backgroundColor());
  view()->addSubview(scrollView_);
  scrollView_->setAlwaysBounceVertical(true);
  overflowView().apply(model_, true, true);
  // Called after the model is applied, so the handler finds the view already filled.
  if (preflightHandler_) preflightHandler_(modelView_);
  scrollView_->addSubview(modelView_);
}

void ModelViewOverflowViewController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  const auto bounds = view()->bounds();
  scrollView_->setFrame(bounds);
  const auto measured = measuredSize(bounds.size);
  // The model view fills at least the visible height: in a view 500 high, content of 300 becomes
  // 500, and content of 3000 keeps its height and scrolls.
  const CGSize size{measured.width, std::max(bounds.height(), measured.height)};
  modelView_->setFrame({{}, size});
  scrollView_->setContentSize(size);
  if (preferredContentSize() != size) setPreferredContentSize(size);  // each report lays out again
}

void ModelViewOverflowViewController::viewWillDisappear(bool animated) {
  UIViewController::viewWillDisappear(animated);
  // Back to the beginning, which is the part a collapsed model view shows.
  scrollView_->setContentOffset({});
}

void ModelViewOverflowViewController::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIViewController::traitCollectionDidChange(previous);
  using SizeClass = UIUserInterfaceSizeClass;  // a narrow page shows all of a model by itself
  // The first change may come without previous traits; the size class noted at init then stands
  // in, so a page that turned narrow before opening still counts as a change.
  const auto before = previous ? previous->horizontalSizeClass : firstSizeClass_;
  const auto presenter = presentingViewController();
  if (before == SizeClass::regular && traitCollection().horizontalSizeClass == SizeClass::compact && presenter)
    presenter->dismiss(false);  // also what lies over it
}

void ModelViewOverflowViewController::overflowWillDismiss() { overflowView().apply(model_, false, true); }

}
