#include "CorvinaStoreUI/Primitives/MirroredViewContainer.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/Layers/CAReplicatorLayer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

class ReplicatorView : public UIView {
 public:
  Ref<CALayer> makeLayer() override { return make<CAReplicatorLayer>(); }
};

}

void MirroredView::init(Ref<UIView> content, Direction direction, MirrorHeight mirrorHeight) {
  UIView::init({});
  direction_ = direction;
  mirrorHeight_ = mirrorHeight;
  replicator_ = make<ReplicatorView>();
  addFillingSubview(*replicator_, std::move(content));
  addSubview(replicator_);
}

CGFloat MirroredView::heightOfContent() const {
  const auto [width, height] = bounds().size;
  const auto [kind, value] = mirrorHeight_;
  switch (kind) {
    case MirrorHeight::Kind::fractionOfWidth:
      return width * value;
    case MirrorHeight::Kind::fractionOfHeight:
      return (1 - value) * height;
    case MirrorHeight::Kind::points:
      break;
  }
  return height - value;
}

void MirroredView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto [width, height] = bounds().size;
  const auto contentHeight = heightOfContent();
  const bool isDown = direction_ == Direction::down;
  replicator_->setFrame({0, isDown ? 0 : height - contentHeight, width, contentHeight});

  const auto layer = as<CAReplicatorLayer>(replicator_->layer());
  const bool hasMirror = height > contentHeight;
  if (hasMirror) {
    const auto distance = contentHeight - 1;  // no gap shows between the two
    layer->setInstanceTransform(
        CATransform3D::scale(1, -1).concatenating(CATransform3D::translation(0, isDown ? distance : -distance)));
  }
  layer->setInstanceCount(hasMirror ? 2 : 1);
}

}
