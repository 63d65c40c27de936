/*
 * Hosts several views in one palette and lets a CycleView decide which of them is in sight. add
 * records a configuration for each view, and after each show or remove the palette takes the
 * height configured for the view that is then current.
 */
#include "CorvinaStoreUI/Controls/Bars/MultiViewHostingPalette.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Primitives/CycleView.h"
#include "CorvinaStoreUI/Primitives/SizeClassAutoMarginView.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"

namespace CorvinaKit::CorvinaStoreUI {

void MultiViewHostingPalette::init() {
  const auto content = make<SizeClassAutoMarginView>(CGRect{});
  UINavigationBarPalette::init(content);
  setDisplaysWhenSearchActive(true);
  cycleView_ = make<CycleView>();
  cycleView_->setPreservesSuperviewLayoutMargins(true);
  constrainFullSizeSubview(*content, cycleView_);
}

void MultiViewHostingPalette::add(const Ref<UIView>& view, const Configuration& configuration) {
  view->setPreservesSuperviewLayoutMargins(true);
  configurations_[view.get()] = configuration;
  cycleView_->host(view, configuration.insets, configuration.edgesForLayoutMargins);
}

void MultiViewHostingPalette::show(const Ref<UIView>& view) {
  // animateHeight looks the view up with at(), which throws without an entry, so an unknown view
  // gets the default configuration first.
  if (!configurations_.contains(view.get())) add(view, {});
  cycleView_->show(view);
  animateHeight();
}

void MultiViewHostingPalette::remove(const Ref<UIView>& view) {
  // The configuration stays, so the view can be shown again at its old height.
  cycleView_->hide(view);
  animateHeight();
}

void MultiViewHostingPalette::animateHeight() {
  // Asks for the current view because removing one may bring back another or leave none.
  const auto shown = cycleView_->currentView();
  const auto height = shown ? configurations_.at(shown.get()).fullHeight() : 0;
  UIView::animate(0.3, [&] { setPreferredHeight(height); });
}

Ref<MultiViewHostingPalette> hostingPalette(UINavigationItem& of) {
  auto palette = as<MultiViewHostingPalette>(of.bottomPalette());
  if (!palette) of.setBottomPalette(palette = make<MultiViewHostingPalette>());
  return palette;
}

}
