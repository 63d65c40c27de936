// What a view keeps for its constraints, and what it tells the layout engine about itself.
#pragma once

#include <memory>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"

namespace CorvinaKit {

class LayoutEngine;
class UILayoutGuide;
class UIView;

struct ViewLayout {
  ViewLayout();
  ~ViewLayout();

  std::unique_ptr<LayoutEngine> engine{};  // while the view is a host
  std::vector<Ref<NSLayoutConstraint>>
      constraints{};  // active ones whose items have this view as the nearest in common
  std::vector<NSLayoutConstraint*> naming{};  // active ones with an item that is this view or a guide of it
  std::vector<Ref<UILayoutGuide>> guides{};
  Ref<UILayoutGuide> marginsGuide{}, safeAreaGuide{}, readableGuide{};
  int crossing = 0;  // constraints that reach from inside the view to the outside
  unsigned placedSolution = 0;  // of the engine, by which its subviews have been placed

  // Told by UIView.
  static void willLeaveSuperview(UIView& view);  // deactivates the constraints between its subtree and the rest
  static void didEnterSuperview(UIView& view);
  static void placementDidChange(UIView& view);  // by hand or by constraints
  static void frameDidChange(UIView& view);  // of a hand-placed view or a host
  static void contentDidChange(UIView& view);  // its intrinsic size, priorities or alignment insets
  static void marginsDidChange(UIView& view);  // or safe area, or reading direction

  // Told by constraints.
  static void countCrossing(UIView& view, int change);

  // Asked by UIView and the layout pass.
  static void placeSubviews(UIView& parent);  // those placed by constraints; solves first if anything changed
  static void placeAgain(UIView& parent);  // after its layoutSubviews: what changed in there, without a new round
  static CGSize fittingSize(UIView& view, CGSize target, UILayoutPriority horizontal, UILayoutPriority vertical);
};

}
