/*
 * Fills a card from a Showcase and places a caption and a thumbnail over its artwork. configure
 * brings the artwork loader and has to come before applyModel, or no artwork is requested.
 * applyModel decides which parts are visible and who holds the play action, and layoutSubviews
 * reads that state back to share out the room. prepareForReuse lets go of the artwork of both
 * views.
 */
#include "CorvinaStoreUI/Cells/ShowcaseCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The thumbnail is laid out with sides of 58 but requested with sides of 58 * 3 = 174.
constexpr CGFloat thumbnailSide = 58, thumbnailFetchScale = 3;

// A width of 335 gives a height of 224, and on the Mac 680 gives 390. Called with 1 it yields the
// bare ratio, which shelfCell uses as its fraction of the width.
CGFloat artworkHeight(CGFloat width) { return isMac() ? width * 39 / 68 : width * 224 / 335; }
CGFloat overlayMargin() { return isMac() ? 12 : 16; }

}

ShelfCell ShowcaseCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection& traits) {
  return cardInShelf({.fractionOfWidth = artworkHeight(1), .absolute = textHeight(traits, true)});
}

void ShowcaseCollectionViewCell::init(CGRect frame) {
  init(frame, ArtworkContainer::Style::showcase);
  captionLabel()->setTextColor(UIColor::secondaryLabel());
  overlayingCaptionLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::editorialOverlayCaption(), 2);
  overlayingCaptionLabel_->setTextColor(UIColor::white());
  thumbnailArtworkContainer_ =
      make<ArtworkContainer>(ArtworkContainer::Style::immediatePlayMini, ArtworkView::makeBorderedThumbnail());
  contentView()->addSubview(overlayingCaptionLabel_);
  contentView()->addSubview(thumbnailArtworkContainer_);
  // The texts are read when the block runs, so a new model needs no new block.
  setAccessibilityLabelBlock([this] {
    return spokenTexts(
        {captionLabel()->text(), titleLabel()->text(), subtitleLabel()->text(), overlayingCaptionLabel_->text()});
  });
}

void ShowcaseCollectionViewCell::configure(const ModernShelf::ItemPresentation&,
                                           const Ref<BaseObjectGraph>& objectGraph) {
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
}

void ShowcaseCollectionViewCell::applyModel(const Ref<Showcase>& model) {
  applyTexts(*model);
  overlayingCaptionLabel_->setText(model->overlayCaption());
  artworkContainer()->legibilityGradientView()->setHidden(!model->overlayCaption());

  // At most one container gets the play action, and off the Mac neither does. The other is set to
  // null, so that a reused cell does not keep the action of its former model.
  const auto playAction = isMac() ? model->playAction() : nullptr;
  const bool showsThumbnail = model->showsThumbnail();
  artworkContainer()->setPlayAction(showsThumbnail ? nullptr : playAction);
  thumbnailArtworkContainer_->setPlayAction(showsThumbnail ? playAction : nullptr);
  thumbnailArtworkContainer_->setHidden(!showsThumbnail);

  // The requested size comes from the bounds at this moment, so the cell needs its width before
  // the model is applied. Layout moves the frames later but requests nothing.
  const auto width = bounds().width();
  showArtwork(model->artwork(), artworkContainer()->artworkView(), {width, artworkHeight(width)});
  constexpr auto side = thumbnailSide * thumbnailFetchScale;
  showArtwork(model->thumbnailArtwork(), thumbnailArtworkContainer_->artworkView(), {side, side});
}

void ShowcaseCollectionViewCell::showArtwork(const std::optional<ArtworkModel>& artwork, const Ref<ArtworkView>& in,
                                             CGSize size) {
  if (!artwork || !artworkLoader_) return;
  const auto mode = tileContentMode(artwork->crop);
  in->setContentMode(mode);
  // The qualified name reaches the free function; without it the member of the same name would be
  // found.
  CorvinaStoreUI::showArtwork(*artwork, size, mode, in, artworkLoader_, false);
}

void ShowcaseCollectionViewCell::prepareForReuse() {
  CardCollectionViewCell::prepareForReuse();
  // Both views are handed over, since showArtwork leaves a view untouched when the next model has
  // no artwork for it.
  forgetArtwork(*artworkContainer()->artworkView(), artworkLoader_);
  forgetArtwork(*thumbnailArtworkContainer_->artworkView(), artworkLoader_);
}

void ShowcaseCollectionViewCell::setHovering(bool isHovering) {
  CardCollectionViewCell::setHovering(isHovering);
  thumbnailArtworkContainer_->updateHover(isHovering, true);
}

void ShowcaseCollectionViewCell::layoutSubviews() {
  CardCollectionViewCell::layoutSubviews();
  layoutTexts(true);
  const auto area = bounds();
  const auto height = artworkHeight(area.width());
  // The artwork sits at the lower edge and the texts get what is left above. In bounds of 335 by
  // 324 it starts at 324 - 224 = 100.
  const CGRect artwork{area.minX(), area.maxY() - height, area.width(), height};
  artworkContainer()->setFrame(artwork);
  layoutOverlay(artwork);
}

// Shares the width between caption and thumbnail. With artwork 335 wide, a margin of 16 and no
// play action, the caption starts at 16 with a width of 303. A thumbnail then takes 261 to 319 and
// leaves the caption 303 - 58 - 16 = 229. From right to left the thumbnail stands at 16 and the
// caption starts at 90.
void ShowcaseCollectionViewCell::layoutOverlay(const CGRect& artwork) {
  const auto margin = overlayMargin(), bottom = artwork.maxY() - margin;
  const auto playButton = artworkContainer()->playButtonFrame(artwork);
  const auto right = artworkContainer()->playAction() ? playButton.minX() : artwork.maxX() - margin;
  CGRect caption{artwork.minX() + margin, 0, std::max<CGFloat>(right - artwork.minX() - margin, 0), 0};
  if (!thumbnailArtworkContainer_->isHidden()) {
    const auto x = isRightToLeft() ? caption.minX() : caption.maxX() - thumbnailSide;
    thumbnailArtworkContainer_->setFrame({x, bottom - thumbnailSide, thumbnailSide, thumbnailSide});
    caption.size.width = std::max<CGFloat>(caption.width() - thumbnailSide - margin, 0);
    if (isRightToLeft()) caption.origin.x += thumbnailSide + margin;
  }
  // The height depends on the final width, so it is measured only now. The caption then grows
  // upwards from the bottom margin.
  caption.size.height = overlayingCaptionLabel_->sizeThatFits(caption.size).height;
  caption.origin.y = bottom - caption.height();
  overlayingCaptionLabel_->setFrame(caption);
}

}
