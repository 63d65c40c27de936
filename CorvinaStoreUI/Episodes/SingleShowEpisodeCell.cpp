#include "CorvinaStoreUI/Episodes/SingleShowEpisodeCell.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Artwork/CachingArtworkView.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Headers/Shadow.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"

namespace CorvinaStoreUI {
namespace {

constexpr CGFloat artworkSide = 90, spaceBesideArtwork = 10, spaceAboveArtwork = 4;
constexpr CGFloat spaceAbove = 20, spaceBelow = 8, spaceAboveControls = 6;

}

void SingleShowEpisodeCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  if (artworkView_) return;
  artworkView_ = make<CachingArtworkView>(objectGraph);
  artworkView_->setStyle(ArtworkStyle::roundedRect);
  artworkView_->setShadow(Shadow::artwork());
  playControlsPresenter_ = makePlayControlsPresenter(objectGraph);
  playControlsView_ =
      make<PlayControlsStackView>(playControlsPresenter_, NSDirectionalEdgeInsets{-spaceAboveControls, -40, -40, -40});
  episodeInfoView_ =
      make<EpisodeInfoView>(EpisodeInfoViewStyle::singleShow, EpisodeInfoViewCapabilities(), objectGraph);
  for (const auto& view : std::initializer_list<Ref<UIView>>{artworkView_, episodeInfoView_, playControlsView_})
    contentView()->addSubview(view);
}

void SingleShowEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  playControlsPresenter_->configure(model);
  episodeInfoView_->apply(model);
  const auto& artwork = model->dedupedEpisodeArtwork();  // none where it is the show's
  artworkView_->setHidden(!artwork || !isFeatureEnabled(Corvina::episodeArtwork));
  if (!artworkView_->isHidden())
    artworkView_->load(
        {.model = *artwork, .targetSize = {artworkSide, artworkSide}, .contentMode = Vellum::ContentMode::fill});
  setNeedsLayout();
}

void SingleShowEpisodeCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  if (!artworkView_) return;
  episodeInfoView_->prepareForReuse();
  artworkView_->setImage(nullptr);
}

CGFloat SingleShowEpisodeCell::placeSubviews() {
  auto& content = *contentView();
  const auto margins = directionalLayoutMargins();
  const auto width = std::max<CGFloat>(content.bounds().width() - margins.leading - margins.trailing, 1);
  auto textWidth = width;
  CGFloat height = 0;
  if (!artworkView_->isHidden()) {
    textWidth = std::max<CGFloat>(width - artworkSide - spaceBesideArtwork, 1);
    artworkView_->setFrame(leadingRect(
        {margins.leading + textWidth + spaceBesideArtwork, spaceAbove + spaceAboveArtwork, artworkSide, artworkSide},
        content));
    height = spaceAboveArtwork + artworkSide;
  }
  const auto textHeight = episodeInfoView_->prepareForLayout(textWidth).height;
  episodeInfoView_->setFrame(leadingRect({margins.leading, spaceAbove, textWidth, textHeight}, content));

  const auto controlsY = spaceAbove + std::max(height, textHeight) + spaceAboveControls;
  const auto controlsHeight = PlayControlsStackView::playImageHeight();
  playControlsView_->setFrame(leadingRect({margins.leading, controlsY, width, controlsHeight}, content));
  return controlsY + controlsHeight + spaceBelow;
}

UICollectionViewLayoutAttributes SingleShowEpisodeCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  auto preferred = attributes;
  if (artworkView_) preferred.frame.size.height = placeSubviews();
  return preferred;
}

void SingleShowEpisodeCell::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UICollectionViewListCell::subviewDidInvalidateIntrinsicContentSize(subview);
  if (&subview != episodeInfoView_.get()) return;
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

void SingleShowEpisodeCell::layoutMarginsDidChange() {
  UICollectionViewListCell::layoutMarginsDidChange();
  setNeedsLayout();
}

void SingleShowEpisodeCell::layoutSubviews() {
  UICollectionViewListCell::layoutSubviews();
  if (artworkView_) placeSubviews();
}

}
