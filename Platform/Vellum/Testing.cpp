/*
 * Puts a root view into a shown window and reads back the labels and places of what accessibility
 * finds there. The constructor, resize and show each end in a layout, so texts and frames can be
 * asked right after them; after another change to the view, layOut comes first. sizeOf does
 * without a window and measures in a host made for that one question.
 */
#include "Platform/Vellum/Testing.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/Text.h"
#include "Platform/Vellum/Drawing/Color.h"
#include "Platform/Vellum/Drawing/Picture.h"

namespace CorvinaKit::Vellum {

TestHost::TestHost(View root, CGSize size, UITraitCollection traits)
    : window(make<UIWindow>(CGRect({}, size))), view(make<HostingView>(std::move(root))) {
  window->setTraitOverrides(std::move(traits));
  window->addSubview(view);
  window->setHidden(false);
  resize(size);
}

TestHost::~TestHost() { window->setHidden(true); }

void TestHost::layOut() { view->layoutIfNeeded(); }

void TestHost::resize(CGSize size) {
  view->setFrame({{}, size});
  layOut();
}

void TestHost::show(View root) {
  view->setRootView(std::move(root));
  layOut();
}

std::string TestHost::texts() const {
  std::vector<std::string> texts;
  for (auto& element : accessibilityElements(*view)) texts.push_back(element->accessibilityLabel().value_or(""));
  return joined(texts, "|");
}

std::vector<CGRect> TestHost::frames() const {
  std::vector<CGRect> frames;
  for (auto& element : accessibilityElements(*view))
    frames.push_back(element->convertTo(element->bounds(), view.get()));
  return frames;
}

// The whole label has to match; among equal ones the first counts.
CGRect TestHost::frame(const std::string& text) const {
  for (auto& element : accessibilityElements(*view))
    if (element->accessibilityLabel() == text) return element->convertTo(element->bounds(), view.get());
  return CGRect::null();
}

CGSize sizeOf(const View& view, CGSize offer) { return make<HostingView>(view)->sizeThatFits(offer); }

Ref<UIView> Letters::makeUIView() const {
  auto view = make<UIView>();
  view->setAccessibilityElement(true);
  return view;
}

void Letters::updateUIView(UIView& view) const { view.setAccessibilityLabel(text); }

std::optional<CGSize> Letters::sizeThatFits(ProposedViewSize proposal, UIView&) const {
  auto whole = 10.0 * static_cast<CGFloat>(text.size());
  if (!proposal.width || *proposal.width >= whole) return CGSize{whole, 20};
  // Twelve characters offered a width of 55: 120 don't fit, so they wrap at 50 into 3 lines,
  // 50x60. If the height is 45 too, 2 lines remain, 50x40. At least 10 keeps the division from
  // zero.
  auto width = std::max(10.0, std::floor(*proposal.width / 10) * 10), lines = std::ceil(whole / width);
  if (proposal.height) lines = std::min(lines, std::max(1.0, std::floor((*proposal.height + 0.5) / 20)));
  // An offer narrower than one character, say 4, wraps at 10 but answers 4.
  return CGSize{std::min(width, *proposal.width), 20 * lines};
}

View box(CGFloat width, CGFloat height) { return Color::clear().frame({.width = width, .height = height}); }

}
