// The living tree of one host and the rounds that keep it in step. It knows of sizes and places, not of toolkit views.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Animation.h"
#include "Platform/Vellum/Core/Node.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::Vellum {

struct HostArea {
  CGRect bounds{}, safe{};  // content lies in the second; backgrounds and scroll views may reach into the first
  CGRect reachingOut(const CGRect& frame) const;  // on to the bounds wherever it ends with the safe area
  bool operator==(const HostArea&) const = default;
};

class NodeTree {
 public:
  using Present = std::function<void(Node& root, const std::optional<Animation>& animation)>;

  explicit NodeTree(Block needsLayout);
  ~NodeTree();
  NodeTree(const NodeTree&) = delete;

  void setRootView(View view);  // updates the old tree
  void setTraits(const UITraitCollection& traits);
  CGSize sizeThatFits(ProposedViewSize proposal);
  void layOut(const HostArea& area, const Present& present);  // all rounds
  void setShown(bool shown);  // leaving the screen is told at once, coming in the next round
  bool isShown() const { return isShown_; }
  void hostedViewChanged(const UIView& view);  // it, or a view inside it, has another size of its own
  const HostArea& area() const { return area_; }

  // What nodes report.
  void nodeChanged();
  void layoutChanged();
  void nodeDeparted(Ref<Node> node);
  int placement() const { return placement_; }  // the number of the present layout
  bool startedWithNewRoot() const { return startedWithNewRoot_; }  // the present round

 private:
  void takeCustomTraits();
  void evaluate();
  void place(const HostArea& area);
  void runCallbacks();
  std::vector<Ref<Node>> listeners() const;

  Block needsLayout_;
  Ref<Node> root_;
  View view_;
  UITraitCollection traits_;
  HostArea area_;
  std::vector<Ref<Node>> departed_;  // their callbacks wait for the end of the round
  std::optional<Transaction> pending_;  // of the last change made in one
  int placement_ = 0;
  bool isShown_ = false, viewChanged_ = true, traitsChanged_ = true, startedWithNewRoot_ = false;
  bool inRounds_ = false, again_ = false, evaluating_ = false, placing_ = false, layoutChanged_ = true;
  bool hasGivenUp_ = false;  // the last round never came to rest, so the next waits for a change
};

}
