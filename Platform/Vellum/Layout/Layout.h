// A layout is a struct with sizeThatFits and placeSubviews, as in LayoutProtocol; both take a Cache& last if it has a
// Cache.
#pragma once

#include <concepts>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Node.h"
#include "Platform/Vellum/Core/Values.h"
#include "Platform/Vellum/Core/View.h"

namespace Vellum {

class LayoutSubview {
 public:
  CGSize sizeThatFits(ProposedViewSize proposal) const;
  double priority() const;
  ViewSpacing spacing() const;
  template <class K> typename K::Value value() const;
  void place(CGPoint at, ProposedViewSize proposal, Alignment anchor = Alignment::topLeading) const;
  bool operator==(const LayoutSubview&) const = default;

 private:
  Node* node_ = nullptr;
  Node* container_ = nullptr;
};
using LayoutSubviews = std::vector<LayoutSubview>;

template <class L>
concept LayoutProtocol = requires(const L& layout, CGRect bounds, ProposedViewSize proposal,
                                  const LayoutSubviews& subviews) {
  { layout.sizeThatFits(proposal, subviews) } -> std::same_as<CGSize>;
  layout.placeSubviews(bounds, proposal, subviews);
}
|| requires(const L& layout, CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews,
            typename L::Cache& cache) {
  { layout.sizeThatFits(proposal, subviews, cache) } -> std::same_as<CGSize>;
  layout.placeSubviews(bounds, proposal, subviews, cache);
};

struct LayoutView : View {
  template <LayoutProtocol L> LayoutView(L layout, Children children);
};

}
