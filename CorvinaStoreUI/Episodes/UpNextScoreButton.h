// Shows the score of a show at the top of a cell; a tap explains it.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit {

namespace MercatorKit {
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class UpNextScoreButton : public UIButton {
 public:
  void init(CGFloat side, CGFloat cornerRadius, CGFloat titleSize);
  void apply(const LegacyEpisodeLockup& episode);  // hidden without a score
  void place(UIView& in, CGFloat margin = 0);  // a little way into the margin, if there is one
  CGFloat widthTaken(CGFloat margin) const;  // from the trailing edge

 private:
  void explain();

  CGFloat side_ = 0;
  std::optional<std::string> podcastUuid_{};
};

}

}
