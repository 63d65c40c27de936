#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const GridSpec& standardGridSpec() {
  static const auto& spec = *new StandardGridSpec;
  return spec;
}

class ControllerTraits : public Object, public PageTraitEnvironment {
 public:
  void init(const Ref<UIViewController>& controller) { controller_ = controller; }
  UITraitCollection traitCollection() const override {
    const auto controller = controller_.lock();
    return controller ? controller->traitCollection() : UITraitCollection::current();
  }
  CGSize pageContainerSize() const override {
    const auto controller = controller_.lock();
    return controller ? controller->view()->bounds().size : CGSize();
  }
  UIEdgeInsets pageMarginInsets() const override {
    const auto margin = standardGridSpec().basePageMargin(pageContainerSize());
    return {0, margin, 0, margin};
  }

 private:
  Weak<UIViewController> controller_{};
};

}

const GridSpec& PageTraitEnvironment::gridSpec() const { return standardGridSpec(); }

Ref<PageTraitEnvironment> PageTraitEnvironment::snapshotPageTraitEnvironment() const {
  return transitionPageTraitEnvironment(pageContainerSize());
}
Ref<PageTraitEnvironment> PageTraitEnvironment::transitionPageTraitEnvironment(CGSize newSize) const {
  return make<SnapshotPageTraitEnvironment>(traitCollection(), newSize, pageMarginInsets(), gridSpec());
}

CGFloat PageTraitEnvironment::pageColumnMargin(ModelViewLayoutAxis axis, GridSpecType gridType) const {
  return gridSpec().pageColumnMargin(pageContainerSize(), traitCollection(), axis, gridType);
}
CGFloat PageTraitEnvironment::pageColumnWidth(ModelViewLayoutAxis axis, GridSpecType gridType) const {
  return gridSpec().pageColumnWidth(pageContainerSize(), traitCollection(), axis, gridType);
}
int PageTraitEnvironment::lockupGridColumnCount(GridSpecType gridType) const {
  return gridSpec().lockupGridColumnCount(pageContainerSize(), gridType);
}

CGFloat PageTraitEnvironment::featuredPageColumnMargin() const {
  if (!isLargeTablet(traitCollection()))
    return pageColumnMargin(ModelViewLayoutAxis::horizontal, GridSpecType::storeContent);
  const auto size = pageContainerSize();
  return size.height >= size.width && size.width <= 768 ? 30 : pageMarginInsets().left;
}
CGFloat PageTraitEnvironment::featuredPageRowMargin() const {
  return isLargeTablet(traitCollection()) ? featuredPageColumnMargin() : 30;
}
UIEdgeInsets PageTraitEnvironment::featuredPageCardLayoutMargins() const {
  auto margins = pageMarginInsets();
  if (traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::pad) {
    margins.left /= 2;
    margins.right /= 2;
  }
  return margins;
}

void SnapshotPageTraitEnvironment::init(UITraitCollection traits, CGSize containerSize, UIEdgeInsets pageMarginInsets,
                                        const GridSpec& gridSpec) {
  traits_ = std::move(traits);
  containerSize_ = containerSize;
  pageMarginInsets_ = pageMarginInsets;
  gridSpec_ = &gridSpec;
}

Ref<PageTraitEnvironment> pageTraits(const Ref<UIViewController>& controller) {
  if (const auto own = as<PageTraitEnvironment>(controller)) return own;
  return make<ControllerTraits>(controller);
}

CGFloat presentedArticleWidth(UIViewController& over) {
  constexpr CGFloat sidebar = 335;
  const auto traits = over.traitCollection();
  const auto window = over.view()->bounds().width();
  const auto screen = over.view()->screen();
  const bool isLarge = traits.horizontalSizeClass == UIUserInterfaceSizeClass::regular &&
                       (traits.userInterfaceIdiom == UIUserInterfaceIdiom::pad || isMac());
  if (!isLarge || !screen) return window;

  const auto reference = screen->referenceBounds().size;
  const auto width = reference.height, height = reference.width;  // as held in landscape
  const auto page = pageTraits(strong(&over));
  const auto margins = page->pageMarginInsets();
  const auto available = width - margins.left - margins.right - page->featuredPageColumnMargin();
  auto article = available - sidebar;
  if (height >= width && width <= 768) article = sidebar;
  if (height < width && width >= 1366) article = available / 2;
  return std::clamp(article, 0.0, window);  // the window may be smaller than its screen
}

}
