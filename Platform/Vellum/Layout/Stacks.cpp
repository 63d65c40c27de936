/*
 * Arranges views in a row, a column or in depth, or shows the first that fits. A stack first works
 * out gaps and offers in share, and both sizing and placing call it with the same proposal, so
 * they agree without a cache. Spacers take part through their ViewSpacing: the kind none marks
 * them as last to be served and free of gaps, and a length between baselines fixes their share
 * beforehand.
 */
#include "Platform/Vellum/Layout/Stacks.h"

#include <algorithm>
#include <cstddef>
#include <utility>

namespace CorvinaKit::Vellum {

namespace {

constexpr CGFloat defaultGap = 8;

struct DepthLayout {
  Alignment alignment{};
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    CGSize size;
    for (auto& subview : subviews) {
      auto each = subview.sizeThatFits(proposal);
      size = {std::max(size.width, each.width), std::max(size.height, each.height)};
    }
    return size;
  }
  void placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    for (auto& subview : subviews)
      subview.place({bounds.width() * alignment.x(), bounds.height() * alignment.y()}, proposal, alignment);
  }
};

// Only the ideal width decides, not the height, and without an offered width the first is taken.
// Sizing and placing choose anew from the same proposal; the views not chosen are never placed.
struct FirstFittingLayout {
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    return subviews.empty() ? CGSize{} : chosen(proposal, subviews).sizeThatFits(proposal);
  }
  void placeSubviews(CGRect, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    if (!subviews.empty()) chosen(proposal, subviews).place({}, proposal);
  }

 private:
  static const LayoutSubview& chosen(ProposedViewSize proposal, const LayoutSubviews& subviews) {
    for (auto& subview : subviews)
      if (!proposal.width || subview.sizeThatFits({}).width <= *proposal.width) return subview;
    return subviews.back();
  }
};

struct SpacerElement : Element {
  CGFloat length;
  bool isBetweenBaselines;
  SpacerElement(CGFloat length, bool isBetweenBaselines) : length(length), isBetweenBaselines(isBetweenBaselines) {}
  struct Live : NodeOf<SpacerElement> {
    bool isEmpty() override { return false; }
    ViewSpacing spacing() override {
      ViewSpacing spacing{ViewSpacing::none};
      if (self().isBetweenBaselines) spacing.betweenBaselines = self().length;
      return spacing;
    }
    CGSize measure(ProposedViewSize proposal) override {
      auto length = self().length;
      // The stack offers the length already reduced by fixedLengths, so it is taken as it comes.
      if (self().isBetweenBaselines) return {0, proposal.height.value_or(length)};
      auto axis = stackOrientation();
      auto grown = [&](std::optional<CGFloat> offered) { return std::max(offered.value_or(length), length); };
      // No breadth across a stack, so a spacer does not widen it. Outside of a stack the axis is
      // empty and it grows both ways.
      return {axis == Axis::vertical ? 0 : grown(proposal.width),
              axis == Axis::horizontal ? 0 : grown(proposal.height)};
    }
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

// A length from text to text leaves out what lies between the baselines and the edges of the neighbours.
std::vector<std::optional<CGFloat>> fixedLengths(const std::vector<ViewSpacing>& spacings) {
  std::vector<std::optional<CGFloat>> lengths(spacings.size());
  for (std::size_t i = 0; i < spacings.size(); ++i) {
    if (!spacings[i].betweenBaselines) continue;
    auto length = *spacings[i].betweenBaselines;
    if (i > 0) length -= spacings[i - 1].lastBaseline;
    if (i + 1 < spacings.size()) length -= spacings[i + 1].firstBaseline;
    lengths[i] = std::max(0.0, length);
  }
  return lengths;
}

}

ProposedViewSize StackLayout::offer(ProposedViewSize proposal, std::optional<CGFloat> length) const {
  return isVertical() ? ProposedViewSize{proposal.width, length} : ProposedViewSize{length, proposal.height};
}

// An explicit spacing holds even beside spacers. Otherwise texts touch only in a column; in a row
// they get the default gap.
CGFloat StackLayout::gap(const ViewSpacing& before, const ViewSpacing& after) const {
  if (spacing) return *spacing;
  if (before.kind == ViewSpacing::none || after.kind == ViewSpacing::none) return 0;
  return isVertical() && before.kind == ViewSpacing::text && after.kind == ViewSpacing::text ? 0 : defaultGap;
}

// Finds the offer for each subview and the gap before it; gaps[0] stays 0. Offers start without a
// length, which asks for the ideal one, and that is the result if the stack itself is offered
// none.
StackLayout::Shares StackLayout::share(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  auto count = subviews.size();
  Shares shares{std::vector(count, offer(proposal, {})), std::vector<CGFloat>(count)};
  std::vector<ViewSpacing> spacings;
  for (auto& subview : subviews) spacings.push_back(subview.spacing());
  for (std::size_t i = 1; i < count; ++i) shares.gaps[i] = gap(spacings[i - 1], spacings[i]);

  const auto fixed = fixedLengths(spacings);
  for (std::size_t i = 0; i < count; ++i)
    if (fixed[i]) shares.offers[i] = offer(proposal, fixed[i]);

  auto length = along(proposal);
  // A single view has nobody to share with and gets the proposal untouched.
  if (count == 1 && !fixed[0]) shares.offers[0] = proposal;
  if (!length || count < 2) return shares;

  struct Item {
    std::size_t index = 0;
    double priority = 0;
    CGFloat least = 0, flexibility = 0;
  };
  std::vector<Item> order;
  auto rest = *length;
  for (std::size_t i = 0; i < count; ++i) {
    rest -= shares.gaps[i];
    if (fixed[i]) {
      rest -= *fixed[i];
      continue;
    }
    // Offers of 0 and infinity show how far a view can give way; the difference is its
    // flexibility.
    auto least = along(subviews[i].sizeThatFits(offer(proposal, 0)));
    auto most = along(subviews[i].sizeThatFits(offer(proposal, infinity)));
    auto isSpacer = spacings[i].kind == ViewSpacing::none;
    // Below any finite priority, so spacers get what the others leave.
    order.push_back({i, isSpacer ? -infinity : subviews[i].priority(), least, most - least});
    rest -= least;  // kept back until its turn
  }
  // Stable, so views equal in both respects are served in their given order.
  std::stable_sort(order.begin(), order.end(), [](const Item& left, const Item& right) {
    return left.priority != right.priority ? left.priority > right.priority : left.flexibility < right.flexibility;
  });
  // Each group of one priority gets its own least lengths back and shares the rest, while those of
  // later groups stay reserved. The least flexible go first: with 100 for a box of 20 and a text,
  // the box is offered 50 and takes 20, and the text is offered 80.
  for (auto next = order.begin(); next != order.end();) {
    auto end = next;
    for (; end != order.end() && end->priority == next->priority; ++end) rest += end->least;
    for (; next != end; ++next) {
      auto& share = shares.offers[next->index];
      share = offer(proposal, std::max(0.0, rest / static_cast<CGFloat>(end - next)));
      // Subtracts what was really taken, which may exceed the offer; the rest can then fall below
      // 0, and later offers are held at 0.
      rest -= along(subviews[next->index].sizeThatFits(share));
    }
  }
  return shares;
}

CGSize StackLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  auto shares = share(proposal, subviews);
  CGFloat length = 0, breadth = 0;
  for (std::size_t i = 0; i < subviews.size(); ++i) {
    auto size = subviews[i].sizeThatFits(shares.offers[i]);
    length += shares.gaps[i] + along(size);
    breadth = std::max(breadth, across(size));
  }
  // Negative spacing could otherwise make the sum negative.
  length = std::max(0.0, length);
  return isVertical() ? CGSize{breadth, length} : CGSize{length, breadth};
}

void StackLayout::placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  auto shares = share(proposal, subviews);
  CGFloat at = 0;
  for (std::size_t i = 0; i < subviews.size(); ++i) {
    at += shares.gaps[i];
    auto size = subviews[i].sizeThatFits(shares.offers[i]);
    // Alignment is a fraction of the free breadth: 100 less 40 at 0.5 puts the view at 30.
    auto side = (across(bounds.size) - across(size)) * alignment;
    subviews[i].place(isVertical() ? CGPoint{side, at} : CGPoint{at, side}, shares.offers[i]);
    at += along(size);
  }
}

// No spacing given means that gap decides between each pair.
VStack::VStack(Children children) : VStack(HorizontalAlignment::center, {}, std::move(children)) {}
VStack::VStack(HorizontalAlignment alignment, std::optional<CGFloat> spacing, Children children)
    : LayoutView(StackLayout{Axis::vertical, Alignment{.horizontal = alignment}.x(), spacing}, std::move(children)) {}

HStack::HStack(Children children) : HStack(VerticalAlignment::center, {}, std::move(children)) {}
HStack::HStack(VerticalAlignment alignment, std::optional<CGFloat> spacing, Children children)
    : LayoutView(StackLayout{Axis::horizontal, Alignment{.vertical = alignment}.y(), spacing}, std::move(children)) {}

ZStack::ZStack(Children children) : ZStack(Alignment::center, std::move(children)) {}
ZStack::ZStack(Alignment alignment, Children children) : LayoutView(DepthLayout{alignment}, std::move(children)) {}

ViewThatFits::ViewThatFits(Children children) : View(LayoutView(FirstFittingLayout{}, std::move(children))) {}

// Only a missing length becomes the default; an explicit 0 lets the spacer vanish.
Spacer::Spacer(std::optional<CGFloat> minLength)
    : View(std::make_shared<SpacerElement>(minLength.value_or(defaultGap), false)) {}

TextBaselineRelativeSpacer::TextBaselineRelativeSpacer(CGFloat length)
    : View(std::make_shared<SpacerElement>(length, true)) {}

}
