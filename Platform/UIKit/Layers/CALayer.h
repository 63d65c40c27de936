// The look of a rectangle: a tree of them is what the painter walks. Model values are final at once; what runs on top
// of them is seen in a Moment.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/CGPath.h"

namespace CorvinaKit {

class CAAnimation;
class CGContext;
class CGImage;
class UIColor;
class UIView;
struct AnimationBlock;
struct LayerAnimations;

enum class CAFilter { normal, plusLighter, plusDarker, averageColor };
using CAValue =
    std::variant<std::monostate, double, std::string, CGPoint, CGSize, CGRect, CATransform3D, Ref<UIColor>, CGPath>;

class CALayer : public Object {  // colours are resolved while painting, in the traits and tint of the view
 public:
  CALayer();
  ~CALayer() override;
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
  virtual std::optional<CGPath> shadowPath() const;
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
  void insertSublayerBelow(Ref<CALayer> layer, const CALayer& sibling);
  void removeFromSuperlayer();
  std::vector<Ref<CALayer>> sublayers() const;
  bool hasSublayers() const { return !sublayers_.empty(); }
  std::vector<Ref<CALayer>> sublayersByDepth() const;  // back to front
  void visitSublayersByDepth(const std::function<void(CALayer&)>& visit) const;  // `visit` mustn't add or remove layers
  Ref<CALayer> superlayer() const;
  CGAffineTransform transformToSuperlayer() const;  // from its coordinates
  bool castsShadow() const;
  bool castsShadowOfContents() const;  // not of its outline
  Ref<UIView> view() const;  // whose look it is; none of a loose layer
  bool isLoose() const { return !view_; }
  void setView(UIView* view);  // for UIView
  CGRect modelBounds() const;  // the final ones, also while painting
  virtual void willPaint(CGContext& context);  // before a picture of its own begins; nothing
  virtual bool showsWhatLiesBehind() const;  // as effects do that change the picture behind them; false
  virtual void draw(CGContext& context);  // a view's layer calls the view's draw
  virtual CGRect drawnArea() const;  // where draw paints: the bounds, or what the view says
  void setNeedsDisplay();
  std::uint64_t version() const { return version_; }  // of its own look, but for place, opacity and what lies inside
  virtual CAValue value(const std::string& forKeyPath) const;
  virtual void setValue(const CAValue& value, const std::string& forKey);
  void add(Ref<CAAnimation> animation, const std::string& forKey);  // a copy; the same key replaces
  Ref<CAAnimation> animation(const std::string& forKey) const;
  std::vector<std::string> animationKeys() const;  // in order of adding
  void removeAnimation(const std::string& forKey);
  void removeAllAnimations();
  Ref<CALayer> presentation() const;  // the values on screen; none outside a window
  Ref<CGImage> picture(const CGRect& of, CGFloat scale);  // as on screen now, without its own opacity and transform
  void fadeWhileAnimating(Ref<CGImage> oldLook = {});  // until the running block ends; none: from the present look
  void stayVisibleWhileAnimating();  // hidden in the model, on screen until the running animation block ends

  // While it lives, the layer holds the values on screen at that time in place of the model's. For the painter.
  class Moment {
   public:
    Moment(CALayer& layer, double time);
    ~Moment();
    Moment(const Moment&) = delete;
    Moment& operator=(const Moment&) = delete;

    bool isAnimating = false;  // so the next frame may look different
    bool isFading = false;  // only by its opacity
    bool isMoving = false;  // only by its place
    Ref<CGImage> oldLook{};  // of a fade that is running: the picture of the bounds at its start
    CGFloat oldLookOpacity = 0;

   private:
    void show(const std::string& keyPath, const CAValue& value);
    CALayer& layer_;
    bool isOutermost_ = true;  // inside another one the values are on screen already
    std::vector<std::pair<std::string, CAValue>> model_{};
  };

 protected:
  // Write a property, mark the layer for painting, and let the running animation block know if there is a key.
  template <class T> void change(T& property, T value) {
    if (write(property, std::move(value))) setNeedsDisplay();
  }
  template <class T> void change(const char* key, T& property, T value) {
    animate(key, property, value);
    change(property, std::move(value));
  }

 private:
  struct Look {
    CGPoint position{}, anchorPoint{0.5, 0.5};
    CGRect bounds{};
    CATransform3D transform{};
    CGFloat zPosition = 0, opacity = 1;
    bool isHidden = false, masksToBounds = false, allowsGroupBlending = true, allowsEdgeAntialiasing = false;
    Ref<UIColor> backgroundColor{}, borderColor{}, shadowColor{};
    CGFloat cornerRadius = 0, borderWidth = 0, contentsScale = 1;
    CGCornerCurve cornerCurve = CGCornerCurve::circular;
    CACornerMask maskedCorners = UIRectCorner::allCorners;
    CGFloat shadowRadius = 3, shadowOpacity = 0;
    CGSize shadowOffset{0, -3};
    std::optional<CGPath> shadowPath{};
    std::optional<CAFilter> compositingFilter{};
  };
  friend struct LayerAnimations;
  // Where the layer is, and whether, is compared from frame to frame: it looks the same by itself.
  template <class T> void place(T& property, T value) {
    if (write(property, std::move(value))) setNeedsPaint();
  }
  template <class T> void place(const char* key, T& property, T value) {
    animate(key, property, value);
    place(property, std::move(value));
  }
  template <class T> bool write(T& property, T value) {  // whether the model has changed
    if (property == value) return false;
    property = std::move(value);
    return !isInMoment_;
  }
  template <class T> void animate(const char* key, const T& from, const T& to) {
    if (!isInMoment_ && isAnimating() && !(from == to)) animateChange(key, from, to);
  }
  static void setNeedsPaint();
  static bool isAnimating();  // inside the block of a view animation
  void animateChange(const std::string& key, const CAValue& from, const CAValue& to);
  LayerAnimations& animations();  // for adding one
  const CALayer* above() const { return superlayer_ ? superlayer_ : masked_; }
  bool isBelow(const CALayer& layer) const;  // or the layer itself
  bool isVisible() const, isInWindow() const;
  void dropEndedAnimations() const;

  Look look_{};
  CGPoint frameOrigin_{};  // as it was set; the one computed from the position may differ by a rounding error
  Ref<CALayer> mask_{};
  std::vector<Ref<CALayer>> sublayers_{};
  CALayer* superlayer_ = nullptr;
  CALayer* masked_ = nullptr;  // the layer whose mask this is
  UIView* view_ = nullptr;
  std::unique_ptr<LayerAnimations> animations_{};
  bool isInMoment_ = false;
  std::uint64_t version_ = newVersion();
  static std::uint64_t newVersion();  // a number that no look of any layer has had
  std::optional<CGRect> modelBounds_{};  // while the bounds on screen are others
};

}
