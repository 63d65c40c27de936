/*
 * Builds a view for the previewed item, an episode or a large lockup, and derives from it the size
 * that the controller asks for. The kind of preview picks the makeLockupView() that creates the
 * view, starts loading its artwork and answers its size. Later layout passes fit the view inside
 * the padding, and the artwork loader is told when the preview comes into sight and when it is
 * gone.
 */
#include "CorvinaStoreUI/Episodes/ContextMenuPreviewViewController.h"

#include <utility>

#include "AppFamily/CorvinaUI/ContextMenuPreviewView.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/LargeLockupView.h"
#include "CorvinaStoreUI/Episodes/EpisodeView.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

static constexpr CGFloat lockupWidth = 350, padding = ContextActionPreviewPaddingInset;

void ContextMenuPreviewViewController::init(ContextMenuPreview preview, Ref<ArtworkLoader> artworkLoader) {
  // Both members are in place before the base class is initialised, as loadView() depends on them.
  preview_ = std::move(preview);
  artworkLoader_ = std::move(artworkLoader);
  UIViewController::init();
}

void ContextMenuPreviewViewController::loadView() {
  UIViewController::loadView();
  view()->setBackgroundColor(UIColor::systemBackground());
  // Has to come before addSubview(), because makeLockupView() is what sets lockupView_.
  const auto size = match(preview_.value, [this](const auto& shown) { return makeLockupView(shown); });
  view()->addSubview(lockupView_);
  // A length of 0 means that no wish is expressed and must stay 0; adding the padding would turn
  // it into a tiny but real size. A width of 350 becomes 350 + 2 * padding.
  const auto padded = [](CGFloat length) { return length > 0 ? length + 2 * padding : 0; };
  setPreferredContentSize({padded(size.width), padded(size.height)});
}

CGSize ContextMenuPreviewViewController::makeLockupView(const EpisodePreview& episode) {
  const auto view = make<EpisodeView>(EpisodeView::Style::preview);
  view->apply(episode.lockup);
  loadLegacyCellArtwork(episode.lockup, view, *artworkLoader_);
  lockupView_ = view;
  return {0, EpisodeView::estimatedHeight(EpisodeView::Style::preview, traitCollection())};
}

CGSize ContextMenuPreviewViewController::makeLockupView(const LargeLockupPreview& lockup) {
  const LargeLockupView::Style style{.isCircle = lockup.isCircle};
  const auto view = make<LargeLockupView>(style);
  view->apply(lockup.lockup, lockupWidth);
  loadLegacyCellArtwork(lockup.lockup, view, *artworkLoader_);
  lockupView_ = view;
  const auto height = LargeLockupView::estimatedHeight(style, traitCollection());
  // Part of the height grows with the width: an absolute 80 and a fraction of 1 give 80 + 350 =
  // 430.
  return {lockupWidth, height.absolute + lockupWidth * height.fractionOfWidth};
}

void ContextMenuPreviewViewController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  // Takes off the same padding that loadView() added to the preferred size, so the lockup gets the
  // size it was measured for.
  lockupView_->setFrame(view()->bounds().insetBy(padding, padding));
}

void ContextMenuPreviewViewController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  artworkLoader_->setOccluded(false);
}

void ContextMenuPreviewViewController::viewDidDisappear(bool animated) {
  UIViewController::viewDidDisappear(animated);
  artworkLoader_->setOccluded(true);
}

}
