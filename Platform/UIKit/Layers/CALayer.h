#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/CGPath.h"

class CAAnimation;
class CGContext;
class UIColor;

enum class CAFilter { normal, plusLighter, plusDarker, averageColor };
using CAValue =
    std::variant<std::monostate, double, std::string, CGPoint, CGSize, CGRect, CATransform3D, Ref<UIColor>, CGPath>;

class CALayer : public Object {  // colours are resolved while painting, in the traits and tint of the view
 public:
  CGRect frame() const;
  void setFrame(CGRect);
  CGRect bounds() const;
  void setBounds(CGRect);
  CGPoint position() const;
  void setPosition(CGPoint);
  CGPoint anchorPoint() const;  // (0.5, 0.5)
  void setAnchorPoint(CGPoint);
  CATransform3D transform() const;
  void setTransform(CATransform3D);
  CGFloat zPosition() const;
  void setZPosition(CGFloat);
  CGFloat opacity() const;
  void setOpacity(CGFloat);
  bool isHidden() const;
  void setHidden(bool);
  Ref<UIColor> backgroundColor() const;  // may be none
  void setBackgroundColor(Ref<UIColor>);
  CGFloat cornerRadius() const;
  void setCornerRadius(CGFloat);
  CGCornerCurve cornerCurve() const;
  void setCornerCurve(CGCornerCurve);
  CACornerMask maskedCorners() const;  // all
  void setMaskedCorners(CACornerMask);
  bool masksToBounds() const;
  void setMasksToBounds(bool);
  CGFloat borderWidth() const;
  void setBorderWidth(CGFloat);
  Ref<UIColor> borderColor() const;
  void setBorderColor(Ref<UIColor>);
  Ref<UIColor> shadowColor() const;
  void setShadowColor(Ref<UIColor>);
  CGFloat shadowRadius() const;  // 3
  void setShadowRadius(CGFloat);
  CGSize shadowOffset() const;  // (0, -3)
  void setShadowOffset(CGSize);
  CGFloat shadowOpacity() const;  // 0
  void setShadowOpacity(CGFloat);
  std::optional<CGPath> shadowPath() const;
  void setShadowPath(std::optional<CGPath>);
  Ref<CALayer> mask() const;
  void setMask(Ref<CALayer>);
  std::optional<CAFilter> compositingFilter() const;
  void setCompositingFilter(std::optional<CAFilter>);
  bool allowsGroupBlending() const;  // true
  void setAllowsGroupBlending(bool);
  CGFloat contentsScale() const;  // only kept
  void setContentsScale(CGFloat);
  bool allowsEdgeAntialiasing() const;  // only kept
  void setAllowsEdgeAntialiasing(bool);

  void addSublayer(Ref<CALayer> layer);  // again: to the front
  void removeFromSuperlayer();
  std::vector<Ref<CALayer>> sublayers() const;
  CGRect modelBounds() const;  // the final ones, also while painting
  virtual void willPaint(CGContext& context);  // before a picture of its own begins; nothing
  virtual void draw(CGContext& context);  // a view's layer calls the view's draw
  void setNeedsDisplay();
  CAValue value(const std::string& forKeyPath) const;
  void setValue(const CAValue& value, const std::string& forKey);
  void add(Ref<CAAnimation> animation, const std::string& forKey);  // a copy; the same key replaces
  Ref<CAAnimation> animation(const std::string& forKey) const;
  std::vector<std::string> animationKeys() const;  // in order of adding
  void removeAnimation(const std::string& forKey);
  void removeAllAnimations();
  Ref<CALayer> presentation() const;  // the values on screen; none outside a window
};
