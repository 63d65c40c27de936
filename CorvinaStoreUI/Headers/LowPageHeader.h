// A header on a phone on its side, where there is little room between the bars: its artwork begins between the buttons
// of the upper one, and is as large as leaves the play button in sight, also above what plays.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class NSLayoutConstraint;
class UIView;

namespace CorvinaStoreUI {

class LowPageHeader {
 public:
  // What sets the usual size of the artwork gives way below `usualSize`.
  static constexpr float usualSize = 998;

  static CGFloat lowestEndOfPlayButton(CGFloat pageHeight);  // in the header

  LowPageHeader() = default;
  LowPageHeader(UIView& header, Ref<NSLayoutConstraint> top, const Ref<UIView>& artwork, UIView& playButton);
  void fit(CGFloat pageHeight);  // 0: on any other page
  void headerDidLayOut() const;

 private:
  Weak<UIView> artwork_{};
  Ref<NSLayoutConstraint> top_{}, playButtonInSight_{};
  CGFloat usualTop_ = 0;
  std::vector<Ref<NSLayoutConstraint>> onLowPages_{};
};

}

}
