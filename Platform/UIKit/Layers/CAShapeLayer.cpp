/*
 * Draws an optional path with a fill and a stroke, and tells how far that drawing reaches. Setters
 * go through change(), and the path and both stroke ends can also be reached by key, with other
 * keys left to CALayer.
 */
#include "Platform/UIKit/Layers/CAShapeLayer.h"

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

CAShapeLayer::CAShapeLayer() : fillColor_(UIColor::black()) {}

std::optional<CGPath> CAShapeLayer::path() const { return path_; }
void CAShapeLayer::setPath(std::optional<CGPath> path) { change(path_, std::move(path)); }
void CAShapeLayer::setFillColor(Ref<UIColor> color) { change(fillColor_, std::move(color)); }
void CAShapeLayer::setStrokeColor(Ref<UIColor> color) { change(strokeColor_, std::move(color)); }
CGFloat CAShapeLayer::lineWidth() const { return stroke_.width; }
void CAShapeLayer::setLineWidth(CGFloat width) { change(stroke_.width, width); }
void CAShapeLayer::setLineCap(CGStroke::End cap) { change(stroke_.cap, cap); }
void CAShapeLayer::setLineJoin(CGStroke::Join join) { change(stroke_.join, join); }
// The key passed here is the one that value() and setValue() answer to, so the three have to
// agree.
void CAShapeLayer::setStrokeStart(CGFloat start) { change("strokeStart", strokeStart_, start); }
void CAShapeLayer::setStrokeEnd(CGFloat end) { change("strokeEnd", strokeEnd_, end); }

void CAShapeLayer::draw(CGContext& context) {
  if (!path_) return;
  // The fill takes the whole path and comes first, so the stroke lies on top; only the stroke is
  // trimmed.
  if (fillColor_) {
    context.setFillColor(fillColor_->cgColor());
    context.fill(*path_);
  }
  if (strokeColor_) context.stroke(path_->trimmed(strokeStart_, strokeEnd_), strokeColor_->cgColor(), stroke_);
}

CGRect CAShapeLayer::drawnArea() const {
  if (!path_) return bounds();
  // Half the line lies outside the path, and a mitred corner may reach further by the miter limit:
  // a width of 4 with a limit of 10 gives 20.
  auto reach = strokeColor_ ? stroke_.width * (stroke_.join == CGStroke::Join::miter ? stroke_.miterLimit : 1) / 2 : 0;
  return path_->boundingBox().insetBy(-reach, -reach);
}

CAValue CAShapeLayer::value(const std::string& forKeyPath) const {
  if (forKeyPath == "path") return path_ ? CAValue(*path_) : CAValue();
  if (forKeyPath == "strokeStart") return strokeStart_;
  if (forKeyPath == "strokeEnd") return strokeEnd_;
  return CALayer::value(forKeyPath);
}

void CAShapeLayer::setValue(const CAValue& value, const std::string& forKey) {
  auto* number = std::get_if<double>(&value);
  if (forKey == "path") {
    auto* path = std::get_if<CGPath>(&value);
    // A value that isn't a path clears the path, while the stroke ends fall back to 0 and 1, the
    // whole length.
    setPath(path ? std::optional(*path) : std::nullopt);
  } else if (forKey == "strokeStart") {
    setStrokeStart(number ? *number : 0);
  } else if (forKey == "strokeEnd") {
    setStrokeEnd(number ? *number : 1);
  } else {
    CALayer::setValue(value, forKey);
  }
}

}
