/*
 * Builds content from the room it is given. A reader takes the whole offer, and when it is placed
 * it reads its geometry, calls the content function and places the result. Named coordinate spaces
 * are nodes that add a name to their content; the reader finds them by walking up its parents and
 * records its frame relative to each name, for GeometryProxy::frame() to look up.
 */
#include "Platform/Vellum/Layout/GeometryReader.h"

#include <optional>
#include <utility>

#include "Platform/Vellum/Layout/LayoutModifiers.h"

namespace CorvinaKit::Vellum {

namespace {

constexpr CGFloat lengthWithoutOffer = 10;

struct SpaceElement : Element {
  View content;
  std::string name;
  SpaceElement(View content, std::string name) : content(std::move(content)), name(std::move(name)) {}
  struct Live : NodeOf<SpaceElement> {
    void evaluate() override { setContent(self().content); }
    const std::string& name() const { return self().name; }
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct ReaderElement : Element {
  std::function<View(const GeometryProxy&)> content;
  explicit ReaderElement(std::function<View(const GeometryProxy&)> content) : content(std::move(content)) {}
  struct Live : NodeOf<ReaderElement> {
    // These answers can't depend on the content, which doesn't exist before the reader is first
    // placed.
    bool isEmpty() override { return false; }
    double priority() override { return 0; }
    double zIndex() override { return 0; }
    ViewSpacing spacing() override { return {}; }
    const std::any* layoutValue(const std::type_info&) override { return nullptr; }

   protected:
    bool takesOffer() const override { return true; }
    CGSize measure(ProposedViewSize proposal) override {
      return {proposal.width.value_or(lengthWithoutOffer), proposal.height.value_or(lengthWithoutOffer)};
    }
    void placed(ProposedViewSize) override {
      auto geometry = readGeometry();
      // Placing again with the same element and geometry keeps the content; a new element may
      // bring another function.
      if (madeFor_ != element_ || seen_ != geometry) {
        madeFor_ = element_;
        seen_ = geometry;
        UITraitCollection::performAsCurrent(environment_.traits(),
                                            [&] { setContent(oneBox(self().content(geometry))); });
        // The loop below must measure the new content, so old sizes are dropped and the children
        // brought up to date first.
        forgetSizes();
        reconcile();
      }
      ProposedViewSize whole{frame().width(), frame().height()};
      for (auto* item : items()) {
        auto size = item->sizeThatFits(whole);
        // Content starts at the leading edge: in a reader from 0 to 300, an item 100 wide goes to
        // 200 when the direction is right to left.
        auto x = environment_.isRightToLeft() ? frame().maxX() - size.width : frame().minX();
        item->place({{x, frame().minY()}, size}, whole);
      }
    }

   private:
    GeometryProxy readGeometry() const {
      GeometryProxy geometry{frame().size, frame(), {}};
      // The walk goes from the inside out and emplace keeps an existing entry, so the nearest
      // space of a name wins.
      for (auto* node = parent_; node; node = node->parent())
        if (auto* space = dynamic_cast<const SpaceElement::Live*>(node))
          geometry.frames.emplace(space->name(), frame().offsetBy(-node->frame().minX(), -node->frame().minY()));
      return geometry;
    }

    ElementRef madeFor_;
    std::optional<GeometryProxy> seen_;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

}

CGRect GeometryProxy::frame(const CoordinateSpace& in) const {
  if (in.name.empty()) return {{}, size};
  auto found = frames.find(in.name);
  // A name that no parent carries falls back to the frame in the host.
  return found == frames.end() ? frameInHost : found->second;
}

View View::coordinateSpace(std::string name) const {
  return View(std::make_shared<SpaceElement>(*this, std::move(name)));
}

GeometryReader::GeometryReader(std::function<View(const GeometryProxy&)> content)
    : View(std::make_shared<ReaderElement>(std::move(content))) {}

}
