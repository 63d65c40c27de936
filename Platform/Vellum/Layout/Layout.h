// A layout is a struct with sizeThatFits and placeSubviews, as in LayoutProtocol; both take a Cache& last if it has a
// Cache. It may also have `ViewSpacing spacing(const LayoutSubviews&) const` and
// `std::optional<Axis> stackOrientation() const`.
#pragma once

#include <any>
#include <concepts>
#include <memory>
#include <optional>
#include <typeinfo>
#include <utility>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Node.h"
#include "Platform/Vellum/Core/Values.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::Vellum {

// Two plain pointers, so copies are cheap and keep nothing alive: a handle must not outlive its
// node or container. Equality compares the pointers, not what the nodes hold.
class LayoutSubview {
 public:
  LayoutSubview(Node& node, Node& container) : node_(&node), container_(&container) {}
  CGSize sizeThatFits(ProposedViewSize proposal) const { return node_->sizeThatFits(proposal); }
  double priority() const { return node_->priority(); }
  ViewSpacing spacing() const { return node_->spacing(); }
  // The key type itself is looked up, through its type_info. What is stored under it must be
  // exactly a K::Value, because any_cast matches types without converting.
  template <class K> typename K::Value value() const {
    auto* value = node_->layoutValue(typeid(K));
    return value ? *std::any_cast<typename K::Value>(value) : K::defaultValue();
  }
  void place(CGPoint at, ProposedViewSize proposal, Alignment anchor = Alignment::topLeading) const;
  bool operator==(const LayoutSubview&) const = default;

 private:
  Node* node_;
  Node* container_;
};
using LayoutSubviews = std::vector<LayoutSubview>;
LayoutSubviews subviewsOf(Node& container);

// The layout is const in both forms, so both methods must be const, and what sizeThatFits wants to
// hand to placeSubviews has to travel in the Cache.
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

// Hides the layout's type behind virtual calls. The cache goes by as std::any, whose content only
// the LayoutElementOf for that layout can name.
struct LayoutElement : Element {
  Children contents;
  bool wrapsFirst = false;  // a modifier: nothing without its first view
  Ref<Node> makeNode() const override;
  virtual std::any makeCache() const = 0;  // empty: it has none
  virtual CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews, std::any& cache) const = 0;
  virtual void placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews,
                             std::any& cache) const = 0;
  // An empty result means that the layout has nothing of its own to say, which differs from
  // answering with a default ViewSpacing.
  virtual std::optional<ViewSpacing> spacing(const LayoutSubviews&) const { return {}; }
  virtual std::optional<Axis> stackOrientation() const { return {}; }
};

template <class L> struct LayoutElementOf final : LayoutElement {
  L layout;
  LayoutElementOf(L layout, Children views) : layout(std::move(layout)) { contents = std::move(views); }

  // Gives the any its exact type, which the casts below rely on. std::any also demands that a
  // Cache can be copied.
  std::any makeCache() const override {
    if constexpr (requires { typename L::Cache; }) return typename L::Cache{};
    return {};
  }
  // The cache must come from makeCache of the same element type, as the cast yields null for other
  // content.
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews, std::any& cache) const override {
    if constexpr (requires { typename L::Cache; }) {
      return layout.sizeThatFits(proposal, subviews, *std::any_cast<typename L::Cache>(&cache));
    } else {
      return layout.sizeThatFits(proposal, subviews);
    }
  }
  void placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews,
                     std::any& cache) const override {
    if constexpr (requires { typename L::Cache; }) {
      layout.placeSubviews(bounds, proposal, subviews, *std::any_cast<typename L::Cache>(&cache));
    } else {
      layout.placeSubviews(bounds, proposal, subviews);
    }
  }
  std::optional<ViewSpacing> spacing(const LayoutSubviews& subviews) const override {
    // Tested against a const layout at compile time: a spacing method that is not const counts as
    // absent, without an error.
    if constexpr (requires { layout.spacing(subviews); }) return layout.spacing(subviews);
    return {};
  }
  std::optional<Axis> stackOrientation() const override {
    if constexpr (requires { layout.stackOrientation(); }) return layout.stackOrientation();
    return {};
  }
};

// Adds no members to View, so storing one as a plain View loses nothing.
struct LayoutView : View {
  template <LayoutProtocol L>
  LayoutView(L layout, Children children)
      : View(std::make_shared<LayoutElementOf<L>>(std::move(layout), std::move(children))) {}
};

}
