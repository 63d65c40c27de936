/*
 * Lays content out at the width of the scroll view and at whatever height it wants, and shows it
 * in a UIScrollView. The size found in placed is kept for present, so placing has to come first.
 * In the layout the view takes just its own frame; only when presented does it reach on beneath
 * bars, with a content inset to make up for it.
 */
#include "Platform/Vellum/Layout/ScrollView.h"

#include <cmath>
#include <memory>
#include <utility>

#include "Platform/UIKit/UIScrollView.h"
#include "Platform/Vellum/Core/NodeTree.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Layout/LayoutModifiers.h"

namespace CorvinaKit::Vellum {

namespace {

struct ScrollElement : Element {
  View content;
  explicit ScrollElement(View content) : content(std::move(content)) {}
  struct Live : NodeOf<ScrollElement> {
    void evaluate() override { setContent(self().content); }
    // Takes its room even without content. The answers below are its own too, so hints set on the
    // content do not leak out to the layout around it.
    bool isEmpty() override { return false; }
    double priority() override { return 0; }
    double zIndex() override { return 0; }
    ViewSpacing spacing() override { return {}; }
    const std::any* layoutValue(const std::type_info&) override { return nullptr; }
    std::optional<Axis> stackOrientation() const override { return Axis::vertical; }

    CGSize measure(ProposedViewSize proposal) override {
      if (proposal.width && proposal.height) return {*proposal.width, *proposal.height};
      auto content = Node::measure({proposal.width, {}});
      return {proposal.width.value_or(content.width), proposal.height.value_or(content.height)};
    }
    // Centres the content, so if it is wider than the frame it overhangs equally on both sides.
    void placed(ProposedViewSize) override {
      ProposedViewSize wide{frame().width(), {}};
      content_ = Node::measure(wide);
      for (auto* item : items()) item->place({{frame().midX() - content_.width / 2, frame().minY()}, content_}, wide);
    }
    void present(Canvas& canvas) override {
      // Made once and kept for later calls, so the scroll position is not lost with each drawing.
      if (!scroller_) {
        scroller_ = make<UIScrollView>();
        scroller_->addSubview(holder_ = make<EffectView>());
      }
      // Goes on beneath bars at the bottom and to the edges of the host.
      auto reach = frame();
      reach.size.height += barsBelow();
      const auto place = tree_->area().reachingOut(reach);
      canvas.add(scroller_, place);
      scroller_->setContentInset({.bottom = reach.height() - frame().height()});
      CGSize size{frame().width(), content_.height};
      // Undoes the reach to the side, so the content stays at the frame's left edge.
      holder_->setFrame({{frame().minX() - place.minX(), 0}, size});
      scroller_->setContentSize(size);
      canvas.fill(*holder_, frame(), [&](Canvas& inner) { presentContent(inner); });
    }

   private:
    // Climbs to the root and moves the bottom down wherever the view ends at the bottom of an
    // insetting layout's content. A frame ending at 180 in a container ending at 200 gives 20, and
    // nested bars add up.
    CGFloat barsBelow() const {
      constexpr CGFloat tolerance = 0.5;
      auto bottom = frame().maxY();
      for (auto* node = static_cast<const Node*>(this); node->parent(); node = node->parent()) {
        auto* container = node->parent();
        auto* insetting = dynamic_cast<const LayoutElementOf<SafeAreaInsetLayout>*>(container->element().get());
        if (insetting && std::abs(node->frame().maxY() - bottom) < tolerance) bottom = container->frame().maxY();
      }
      return bottom - frame().maxY();
    }

    Ref<UIScrollView> scroller_;
    Ref<EffectView> holder_;
    CGSize content_;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

}

// Boxed, because placed puts each item at the same point.
ScrollView::ScrollView(View content) : View(std::make_shared<ScrollElement>(oneBox(std::move(content)))) {}

}
