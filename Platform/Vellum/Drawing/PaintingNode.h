// Nodes that own a picture which they paint themselves.
#pragma once

#include <optional>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Node.h"
#include "Platform/Vellum/Drawing/Picture.h"

namespace CorvinaKit::Vellum {

class PaintingNode : public LeafNode {
 public:
  void present(Canvas& canvas) override { presentAt(canvas, frame()); }

 protected:
  void presentAt(Canvas& canvas, const CGRect& frame);
  // From now on, in the traits of the environment; blended with what is behind it.
  void paint(DrawingView::Drawing drawing, std::optional<CGBlendMode> mode = {}, DrawingView::Area area = {});
  void paintNothing() { view_ = nullptr; }
  const Ref<DrawingView>& view();  // made when it is first needed

 private:
  Ref<DrawingView> view_;
};

class FillingNode : public PaintingNode {  // takes what it is offered
 protected:
  CGSize measure(ProposedViewSize proposal) override;
};

}
