/*
 * Turns modifiers called on a view into elements wrapped around it. Those that change geometry go
 * through wrap, which puts the content first, so the layouts here find it at subviews[0] and an
 * overlay, background or bar at subviews[1]. Those that only inform the surrounding layout become
 * a HintElement. Where a layout alters the proposal, sizing and placing derive it with the same
 * helper, because content placed with another offer than it was measured with could take another
 * size.
 */
#include "Platform/Vellum/Layout/LayoutModifiers.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <utility>

#include "Platform/Foundation/Logger.h"

namespace CorvinaKit::Vellum {

namespace {

using Length = std::optional<CGFloat>;

// Makes a single element of content that may be several views or none, so that a modifier acts on
// it as a whole.
struct BoxElement : Element {
  View content;
  explicit BoxElement(View content) : content(std::move(content)) {}
  struct Live : NodeOf<BoxElement> {
    void evaluate() override { setContent(self().content); }
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

// A modifier that only tells the layout around it something about its content.
struct HintElement : BoxElement {
  // Left empty, each lets the question go on to Node's own answer; an explicit 0 is an answer too.
  std::optional<double> priority{}, zIndex{};
  const std::type_info* layoutKey = nullptr;
  std::any layoutValue{};
  using BoxElement::BoxElement;
  struct Live : NodeOf<HintElement> {
    void evaluate() override { setContent(self().content); }
    double priority() override { return self().priority ? *self().priority : Node::priority(); }
    double zIndex() override { return self().zIndex ? *self().zIndex : Node::zIndex(); }
    const std::any* layoutValue(const std::type_info& key) override {
      // Compares the type_info objects, not their addresses, since one type may have several
      // across shared libraries.
      return self().layoutKey && *self().layoutKey == key ? &self().layoutValue : Node::layoutValue(key);
    }
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

template <class Set> View withHint(const View& content, Set set) {
  auto element = std::make_shared<HintElement>(content);
  set(*element);
  return View(std::move(element));
}

// Modifying an empty view gives an empty view, and the others are dropped with it. Content that
// only turns out empty in the tree is left to wrapsFirst.
template <class L> View wrap(const View& content, L layout, Children others = {}) {
  if (!content.element()) return {};
  others.insert(others.begin(), oneBox(content));
  auto element = std::make_shared<LayoutElementOf<L>>(std::move(layout), std::move(others));
  element->wrapsFirst = true;
  return View(std::move(element));
}

// One side of a frame.
struct FrameSide {
  // widthOf and heightOf fill these by position, so the order must stay.
  Length fixed{}, minimum{}, ideal{}, maximum{};

  // What the content is offered. The minimum is applied after the maximum and so wins if they
  // conflict. With 20 to 80, an offer of 100 becomes 80 and one of 5 becomes 20; without offer and
  // ideal, a side that is not fixed stays empty unless a bound is given no length to act on.
  Length offer(Length offered) const {
    if (fixed) return std::max(0.0, *fixed);
    auto length = offered ? offered : ideal;
    if (length && maximum) length = std::min(*length, *maximum);
    if (length && minimum) length = std::max(*length, *minimum);
    return length;
  }
  // What the frame itself measures. A missing minimum is the content, a missing maximum the larger
  // of content and minimum. Content of 50 in an offer of 100 gives 50 with only a minimum of 20,
  // but 100 with only an endless maximum.
  CGFloat length(Length offered, CGFloat content) const {
    if (fixed) return std::max(0.0, *fixed);
    if (!offered && ideal) return *ideal;
    if (!minimum && !maximum) return content;
    auto low = minimum.value_or(content), high = maximum.value_or(std::max(content, low));
    return std::max({0.0, low, std::min(offered.value_or(content), high)});
  }
};

FrameSide widthOf(const Frame& frame) { return {frame.width, frame.minWidth, frame.idealWidth, frame.maxWidth}; }
FrameSide heightOf(const Frame& frame) { return {frame.height, frame.minHeight, frame.idealHeight, frame.maxHeight}; }

ProposedViewSize contentOffer(const Frame& frame, ProposedViewSize proposal) {
  return {widthOf(frame).offer(proposal.width), heightOf(frame).offer(proposal.height)};
}

// An absent length stays absent. Negative insets enlarge the offer, and insets larger than the
// offer leave 0, not a negative length.
ProposedViewSize inside(const EdgeInsets& insets, ProposedViewSize proposal) {
  if (proposal.width) proposal.width = std::max(0.0, *proposal.width - insets.leading - insets.trailing);
  if (proposal.height) proposal.height = std::max(0.0, *proposal.height - insets.top - insets.bottom);
  return proposal;
}

ProposedViewSize withoutFixed(const FixedSizeLayout& layout, ProposedViewSize proposal) {
  return {layout.horizontal ? Length() : proposal.width, layout.vertical ? Length() : proposal.height};
}

// The ratio is width by height. For 2 in 100 x 80, the full height would need a width of 160, so
// the offer is not wide: fit goes by width and gives 100 x 50, fill goes by height and gives 160 x
// 80.
ProposedViewSize inRatio(const AspectRatioLayout& layout, ProposedViewSize proposal, const LayoutSubview& content) {
  auto ratio = layout.ratio.value_or(0);
  if (!layout.ratio) {
    auto ideal = content.sizeThatFits({});
    ratio = ideal.height > 0 ? ideal.width / ideal.height : 0;
  }
  // Written as a negation so that NaN is caught as well; an unusable ratio passes the proposal on
  // unchanged.
  if (!(ratio > 0) || !std::isfinite(ratio) || (!proposal.width && !proposal.height)) return proposal;
  if (!proposal.width) return {*proposal.height * ratio, proposal.height};
  if (!proposal.height) return {proposal.width, *proposal.width / ratio};
  bool isWide = *proposal.width > *proposal.height * ratio;
  bool goesByHeight = layout.contentMode == ContentMode::fit ? isWide : !isWide;
  return goesByHeight ? ProposedViewSize{*proposal.height * ratio, proposal.height}
                      : ProposedViewSize{proposal.width, *proposal.width / ratio};
}

}

View oneBox(View content) {
  if (content.element() && !content.element()->isFlow()) return content;
  return View(std::make_shared<BoxElement>(std::move(content)));
}

CGSize FrameLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  auto content = subviews[0].sizeThatFits(contentOffer(frame, proposal));
  return {widthOf(frame).length(proposal.width, content.width),
          heightOf(frame).length(proposal.height, content.height)};
}
// Puts the content's alignment point on the same point of the frame: a fraction of 0.5 in a width
// of 100 is 50.
void FrameLayout::placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  auto& alignment = frame.alignment;
  subviews[0].place({bounds.width() * alignment.x(), bounds.height() * alignment.y()}, contentOffer(frame, proposal),
                    alignment);
}

// Negative insets shrink the result, down to 0 at the least: content of 50 x 20 with -5 on each
// side gives 40 x 10.
CGSize PaddingLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  auto content = subviews[0].sizeThatFits(inside(insets, proposal));
  return {std::max(0.0, content.width + insets.leading + insets.trailing),
          std::max(0.0, content.height + insets.top + insets.bottom)};
}
void PaddingLayout::placeSubviews(CGRect, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  subviews[0].place({insets.leading, insets.top}, inside(insets, proposal));
}
// The content's own spacing holds for neighbours only while it reaches the top and bottom edges;
// side insets do not matter to that.
ViewSpacing PaddingLayout::spacing(const LayoutSubviews& subviews) const {
  return insets.top == 0 && insets.bottom == 0 ? subviews[0].spacing() : ViewSpacing{};
}

CGSize OverlayLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  return subviews[0].sizeThatFits(proposal);
}
// The second view is offered the final bounds, not the proposal, so it can fill exactly what the
// content took.
void OverlayLayout::placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  subviews[0].place({}, proposal);
  if (subviews.size() > 1)
    subviews[1].place({bounds.width() * alignment.x(), bounds.height() * alignment.y()},
                      {bounds.width(), bounds.height()}, alignment);
}
ViewSpacing OverlayLayout::spacing(const LayoutSubviews& subviews) const { return subviews[0].spacing(); }

// Reports the size as if nothing had moved, so neighbours stay where they are.
CGSize OffsetLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  return subviews[0].sizeThatFits(proposal);
}
void OffsetLayout::placeSubviews(CGRect, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  subviews[0].place({x, y}, proposal);
}

CGSize FixedSizeLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  return subviews[0].sizeThatFits(withoutFixed(*this, proposal));
}
void FixedSizeLayout::placeSubviews(CGRect, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  subviews[0].place({}, withoutFixed(*this, proposal));
}

CGSize AspectRatioLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  return subviews[0].sizeThatFits(inRatio(*this, proposal, subviews[0]));
}
void AspectRatioLayout::placeSubviews(CGRect, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  subviews[0].place({}, inRatio(*this, proposal, subviews[0]));
}

// The bar is measured first, without an offered height, and the content gets the rest: of 200 with
// a bar of 20, it is offered 180.
CGSize SafeAreaInsetLayout::sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
  if (subviews.size() < 2) return subviews[0].sizeThatFits(proposal);
  auto bar = subviews[1].sizeThatFits({proposal.width, {}});
  auto content = subviews[0].sizeThatFits(inside({.bottom = bar.height}, proposal));
  return {std::max(content.width, bar.width), content.height + bar.height};
}
void SafeAreaInsetLayout::placeSubviews(CGRect bounds, ProposedViewSize proposal,
                                        const LayoutSubviews& subviews) const {
  if (subviews.size() < 2) return subviews[0].place({}, proposal);
  auto bar = subviews[1].sizeThatFits({proposal.width, {}});
  subviews[0].place({bounds.midX(), 0}, inside({.bottom = bar.height}, proposal), Alignment::top);
  subviews[1].place({bounds.midX(), bounds.height()}, {proposal.width, {}}, Alignment::bottom);
}

// One NaN drops the whole frame, valid lengths included, and returning at the first keeps it to
// one message. NaN cannot be clamped, as its comparisons are false.
View View::frame(Frame frame) const {
  for (auto& length : {frame.width, frame.height, frame.minWidth, frame.idealWidth, frame.maxWidth, frame.minHeight,
                       frame.idealHeight, frame.maxHeight}) {
    if (!length || !std::isnan(*length)) continue;
    Logger("Vellum", "Layout").error("Contradictory frame constraints specified.");
    return *this;
  }
  return wrap(*this, FrameLayout{frame});
}

View View::padding(CGFloat length) const { return padding(EdgeInsets{length, length, length, length}); }
View View::padding(std::uint32_t edges, CGFloat length) const {
  auto side = [&](std::uint32_t edge) { return edges & edge ? length : 0; };
  return padding(EdgeInsets{side(Edge::top), side(Edge::leading), side(Edge::bottom), side(Edge::trailing)});
}
View View::padding(EdgeInsets insets) const { return wrap(*this, PaddingLayout{insets}); }
View View::offset(CGFloat x, CGFloat y) const { return wrap(*this, OffsetLayout{x, y}); }
View View::fixedSize(bool horizontal, bool vertical) const {
  return wrap(*this, FixedSizeLayout{horizontal, vertical});
}
View View::aspectRatio(std::optional<CGFloat> ratio, ContentMode contentMode) const {
  return wrap(*this, AspectRatioLayout{ratio, contentMode});
}
View View::overlay(View over, Alignment alignment) const {
  return wrap(*this, OverlayLayout{alignment}, {oneBox(std::move(over))});
}
// Stays second in the list, as the first view decides the size; the index of -1 is what draws it
// beneath.
View View::background(View under, Alignment alignment) const {
  return wrap(*this, OverlayLayout{alignment}, {oneBox(std::move(under)).zIndex(-1)});
}
View View::safeAreaInset(View atBottom) const {
  return wrap(*this, SafeAreaInsetLayout{}, {oneBox(std::move(atBottom))});
}

View View::layoutPriority(double priority) const {
  return withHint(*this, [&](HintElement& element) { element.priority = priority; });
}
View View::zIndex(double index) const {
  return withHint(*this, [&](HintElement& element) { element.zIndex = index; });
}
// Keeps the address of key, so that must outlive the element, as a type_info from typeid does.
View View::settingLayoutValue(const std::type_info& key, std::any value) const {
  return withHint(*this, [&](HintElement& element) {
    element.layoutKey = &key;
    element.layoutValue = std::move(value);
  });
}

}
