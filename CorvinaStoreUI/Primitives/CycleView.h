// Hosts several views and shows one of them. The next one slides in from below, an earlier one from above; the first
// one to appear and the last one to go fade.
#pragma once

#include <cstdint>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class CycleView : public UIView {
 public:
  void init();
  // Hidden at first. `edgesForLayoutMargins` (UIRectEdge) are held against the margins, the others against the bounds.
  void host(const Ref<UIView>& view, const NSDirectionalEdgeInsets& insets, std::uint32_t edgesForLayoutMargins);
  void show(const Ref<UIView>& view, Block completion = {});
  Ref<UIView> hide(const Ref<UIView>& view, Block completion = {});  // the one that takes its place, if any
  std::vector<Ref<UIView>> hostedViews() const;
  Ref<UIView> currentView() const { return currentView_; }

 private:
  struct Hosted {
    Ref<UIView> view{};
    NSDirectionalEdgeInsets insets{};
    std::uint32_t edgesForLayoutMargins = UIRectEdge::none;
    bool isHidden = true;
    std::vector<Ref<NSLayoutConstraint>> constraints{};  // active since it was placed last
  };
  enum class Place { above, inside, below };
  Hosted* hosted(const Ref<UIView>& view);
  void put(Hosted& hosted, Place place);
  void slide(Hosted& from, Hosted& to, Block completion);
  Block removal(const Hosted& hosted, Block completion);  // unless it has been placed anew by then

  std::vector<Hosted> hosted_{};
  Ref<UIView> currentView_{};
};

}
