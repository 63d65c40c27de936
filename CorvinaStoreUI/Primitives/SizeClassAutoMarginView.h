#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaStoreUI {

class SizeClassAutoMarginView : public UIView {  // its side margins are those of a page of its width
 public:
  void layoutSubviews() override;

 private:
  CGFloat totalWidth_ = 0;  // new margins ask for layout again
};

}
