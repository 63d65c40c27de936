// Draws its content once more as a mirror image, above or below it.
#pragma once

#include <concepts>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

struct MirrorHeight {
  enum class Kind {
    fractionOfWidth,  // what the content takes
    fractionOfHeight,  // what the mirror image takes
    points  // the same
  };
  Kind kind = Kind::points;
  CGFloat value = 0;
};

class MirroredView : public UIView {
 public:
  enum class Direction { up, down };  // where the mirror image is
  void init(Ref<UIView> content, Direction direction, MirrorHeight mirrorHeight);
  MirrorHeight mirrorHeight() const { return mirrorHeight_; }
  void layoutSubviews() override;

 private:
  CGFloat heightOfContent() const;

  Ref<UIView> replicator_{};
  Direction direction_ = Direction::up;
  MirrorHeight mirrorHeight_{};
};

template <std::derived_from<UIView> Content> class MirroredViewContainer : public MirroredView {
 public:
  void init(Ref<Content> content, Direction direction, MirrorHeight mirrorHeight) {
    content_ = content;
    MirroredView::init(std::move(content), direction, mirrorHeight);
  }
  Ref<Content> content() const { return content_; }

 private:
  Ref<Content> content_{};
};

}
