// The measures that a page gives its content.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/GridSpec.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UITraitEnvironment.h"

namespace CorvinaKit {

class UIViewController;

namespace CorvinaStoreUI {

class PageTraitEnvironment : public virtual UITraitEnvironment {
 public:
  virtual CGSize pageContainerSize() const = 0;
  virtual UIEdgeInsets pageMarginInsets() const = 0;
  virtual const GridSpec& gridSpec() const;  // StandardGridSpec
  // Copies that don't change any more: of the present measures, and of those for a size that the page is about to take.
  Ref<PageTraitEnvironment> snapshotPageTraitEnvironment() const;
  Ref<PageTraitEnvironment> transitionPageTraitEnvironment(CGSize newSize) const;  // with the present margins

  CGFloat pageColumnMargin(ModelViewLayoutAxis axis, GridSpecType gridType) const;
  CGFloat pageColumnWidth(ModelViewLayoutAxis axis, GridSpecType gridType) const;
  int lockupGridColumnCount(GridSpecType gridType) const;

  UIEdgeInsets featuredPageMarginInsets() const { return pageMarginInsets(); }
  CGFloat featuredPageColumnMargin() const, featuredPageRowMargin() const;
  UIEdgeInsets featuredPageCardLayoutMargins() const;
};

class SnapshotPageTraitEnvironment : public Object, public PageTraitEnvironment {
 public:
  void init(UITraitCollection traits, CGSize containerSize, UIEdgeInsets pageMarginInsets, const GridSpec& gridSpec);
  UITraitCollection traitCollection() const override { return traits_; }
  CGSize pageContainerSize() const override { return containerSize_; }
  UIEdgeInsets pageMarginInsets() const override { return pageMarginInsets_; }
  const GridSpec& gridSpec() const override { return *gridSpec_; }

 private:
  UITraitCollection traits_{};
  CGSize containerSize_{};
  UIEdgeInsets pageMarginInsets_{};
  const GridSpec* gridSpec_ = nullptr;  // lives as long as the process
};

// Those of any controller, always as they are now. One that adopts PageTraitEnvironment answers for itself.
Ref<PageTraitEnvironment> pageTraits(const Ref<UIViewController>& controller);
CGFloat presentedArticleWidth(UIViewController& over);  // of a text that is presented over the page

}

}
