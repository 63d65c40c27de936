// Nodes that own a picture which they paint themselves.
#pragma once

#include <functional>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Node.h"
#include "Platform/Vellum/Drawing/Picture.h"

class CGContext;

namespace Vellum {

class PaintingNode : public LeafNode {
 public:
  void present(Canvas& canvas) override { presentAt(canvas, frame()); }

 protected:
  void presentAt(Canvas& canvas, const CGRect& frame);
  void paint(DrawingView::Drawing drawing);  // from now on, in the traits of the environment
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
