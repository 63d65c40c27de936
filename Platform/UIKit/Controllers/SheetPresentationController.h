// Page sheets and form sheets.
#pragma once

#include <optional>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/StandardPresentationController.h"

namespace CorvinaKit {

class SheetPresentationController : public StandardPresentationController {
 public:
  UITraitCollection traitCollection() const override;  // a form sheet is compact
  Look look() const override;
  CGRect frameOfPresentedViewInContainerView() override;
  void presentationTransitionWillBegin() override;

 protected:
  virtual bool isForm() const;
  bool isWide() const;  // there is room for a sheet that floats

 private:
  CGSize formSize() const;
  std::optional<CGSize> sizeOfContent_{};  // what its constraints ask for
};

}
