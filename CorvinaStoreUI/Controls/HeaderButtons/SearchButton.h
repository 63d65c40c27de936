// A round button that opens the search page.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButton.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

class SearchButton : public HeaderButton {
 public:
  using HeaderButton::init;
  void init(CGRect frame) override;
  // Auto Layout and sizeToFit get the same answer whatever space is offered, so the button stays
  // round.
  CGSize intrinsicContentSize() const override { return size; }
  CGSize sizeThatFits(CGSize) const override { return size; }

 private:
  // Width and height must stay equal: init derives the corner radius from the width alone.
  static constexpr CGSize size{36, 36};
  void goToSearch();
};

}
