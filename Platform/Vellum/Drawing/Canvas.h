// Puts the pictures of one host where they belong: in drawing order, moving, coming and going in the animation of the
// round.
#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Animation.h"

namespace CorvinaKit {

class UIView;

namespace Vellum {

class Node;

class PictureStage : public Object {  // of one host; knows the pictures that are still leaving
 public:
  void present(Node& root, UIView& host, const std::optional<Animation>& animation);
  bool isLeaving(const UIView& picture) const;
  void dismiss(const Ref<UIView>& picture, const std::optional<Animation>& animation);
  void takeBack(const UIView& picture);  // it is wanted again

 private:
  struct Leaving {
    Ref<UIView> picture{};
    CGFloat alpha = 1;
    CGAffineTransform transform{};
    bool tookTouches = true;
  };
  std::vector<Leaving> leaving_;
  bool hasPresented_ = false;
};

class Canvas {  // the content of one container
 public:
  using Paint = std::function<void(Canvas&)>;
  Canvas(PictureStage& stage, UIView& container, CGPoint origin, CGFloat scale, std::optional<Animation> animation);

  void add(const Ref<UIView>& picture, const CGRect& frame);  // where it is in the host
  void add(const Ref<UIView>& picture, const CGRect& frame, UIView& container, const Paint& content);
  void fill(UIView& container, const CGRect& frame, const Paint& content);  // one that is in place already
  void addLayer(double zIndex, const Paint& content);  // of the innermost addInLayers
  void addInLayers(const Paint& content);  // the lower ones first, whatever their order
  void finish();

  const std::optional<Animation>& animation() const { return animation_; }
  void animated(std::optional<Animation> animation, const Paint& content);  // in place of the round's animation
  void coming(const AnyTransition& transition, const Paint& content);  // and going, in place of fading

 private:
  struct Arrival {
    Ref<UIView> picture{};
    AnyTransition transition{};
    std::optional<Animation> animation{};
  };
  struct Layer {
    double zIndex = 0;
    std::size_t begin = 0, end = 0;  // of its pictures
  };
  void arrange();

  PictureStage& stage_;
  UIView& container_;
  CGPoint origin_;
  CGFloat scale_;
  std::optional<Animation> animation_, leavingAnimation_;
  AnyTransition transition_ = AnyTransition::opacity();
  std::vector<Ref<UIView>> pictures_;
  std::vector<Layer> layers_;
  std::vector<Arrival> arrivals_;
};

// The changes at once, what is seen of them in the animation.
void perform(const std::optional<Animation>& animation, const Block& changes, Block completion = {});

}

}
