/*
 * Puts a tree of nodes into a toolkit view. Changes to the tree, the custom traits or the tint ask
 * for a layout pass, and layoutSubviews() then hands the current traits to the tree, lays it out
 * and has the stage present it. The measuring methods read the traits as well, because they may be
 * called before any layout.
 */
#include "Platform/Vellum/Hosting/HostingView.h"

#include <utility>

#include "Platform/Vellum/Core/NodeTree.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Hosting/UIHostingConfiguration.h"

namespace CorvinaKit::Vellum {

namespace {

// Zero, negative and huge lengths count as no offer: {60, 1e9} offers a width of 60 and leaves the
// height free.
std::optional<CGFloat> offered(CGFloat length) {
  constexpr CGFloat asGoodAsUnlimited = 100'000;
  return length > 0 && length < asGoodAsUnlimited ? std::optional(length) : std::nullopt;
}

}

HostingView::HostingView() = default;
HostingView::~HostingView() = default;

void HostingView::init(View rootView) {
  // Stage and tree exist before UIView::init() runs, so an override called from there would find
  // them.
  stage_ = make<PictureStage>();
  tree_ = std::make_unique<NodeTree>(weakly(this, [](HostingView& view) { view.setNeedsLayout(); }));
  tree_->setRootView(std::move(rootView));
  UIView::init();
  registerForTraitChanges(UITrait::custom, weakly(this, [](HostingView& view) { view.setNeedsLayout(); }));
}

void HostingView::setRootView(View rootView) {
  tree_->setRootView(std::move(rootView));
  // Nobody has to be told of a new size unless the ideal size was asked for since the last
  // announcement from layout.
  if (idealSize_) invalidateIntrinsicContentSize();
}

void HostingView::setKeepsToSafeArea(bool keeps) {
  keepsToSafeArea_ = keeps;
  setNeedsLayout();
}

bool HostingView::take(const UIContentConfiguration& configuration) {
  auto hosted = configuration.as<UIHostingConfiguration>();
  if (hosted) setRootView(hosted->content);
  return hosted.has_value();
}

void HostingView::didMoveToWindow() {
  UIView::didMoveToWindow();
  tree_->setShown(window() != nullptr);
}

void HostingView::tintColorDidChange() {
  UIView::tintColorDidChange();
  setNeedsLayout();
}

void HostingView::layoutSubviews() {
  UIView::layoutSubviews();
  auto self = strong(this);  // a callback may let go of it
  readTraits();
  auto safe = keepsToSafeArea_ ? bounds().inset(safeAreaInsets()) : bounds();
  tree_->layOut({bounds(), safe}, [this](Node& root, const std::optional<Animation>& animation) {
    stage_->present(root, *this, animation);
  });
  if (idealSize_ && *idealSize_ != tree_->sizeThatFits({})) {
    // Cleared first, so that later layouts stay silent until intrinsicContentSize() is asked for
    // again.
    idealSize_.reset();
    invalidateIntrinsicContentSize();
  }
}

CGSize HostingView::sizeThatFits(CGSize size) const {
  readTraits();
  return tree_->sizeThatFits({offered(size.width), offered(size.height)});
}

CGSize HostingView::intrinsicContentSize() const {
  readTraits();
  idealSize_ = tree_->sizeThatFits({});
  return *idealSize_;
}

void HostingView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  // The tree forgets its old sizes before the superclass is told, so measuring in response gives
  // new ones.
  tree_->hostedViewChanged(subview);
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
}

void HostingView::readTraits() const {
  performAsCurrent([this] { tree_->setTraits(UITraitCollection::current()); });
}

}
