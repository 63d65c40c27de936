// A view whose side margins are those of a page of its width.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class SizeClassAutoMarginView : public UIView {
 public:
  void layoutSubviews() override;

 private:
  CGFloat totalWidth_ = 0;  // new margins ask for layout again
};

}
