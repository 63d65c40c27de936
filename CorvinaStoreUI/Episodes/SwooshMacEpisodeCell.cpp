/*
 * Shows an episode on the Mac as a grid item: artwork, an ordinal in charts, text with progress
 * below it, and badges that appear over the trailing edge on hovering. Two presenters take the
 * same model, so that progress and badges can be placed and shown separately. cellLayout places
 * artwork, text and progress; layoutSubviews then adds the ordinal, which needs the title's
 * position, and the badges. configure has to come before applyModel, which uses the views
 * unchecked.
 */
#include "CorvinaStoreUI/Episodes/SwooshMacEpisodeCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat swooshArtworkSide = 94, spacing = 10, titleSpacing = 14;

// The artwork sets a minimum of 94 + 2 * 10 = 114. With controls 24 high, a text of 60 needs 104
// and gets 114, while a text of 90 gets 90 + 10 + 24 + 10 = 134.
CGFloat swooshHeightFor(CGFloat text) {
  return std::max(text + spacing + PlayControlsStackView::playImageHeight() + spacing, swooshArtworkSide + 2 * spacing);
}

}

ShelfCell SwooshMacEpisodeCell::shelfCell(const Presentation&, const UITraitCollection& traits) {
  const auto text = EpisodeInfoView::estimatedHeight(EpisodeInfoViewStyle::macEpisodeSwoosh, traits);
  // The separator starts at 94 + 14 = 108, where cellLayout puts a text without an ordinal.
  return {.layout = ShelfGrid{.columns = Grid::a,
                              .cellHeight = {.absolute = swooshHeightFor(text)},
                              .showsRowSeparators = true,
                              .rowSeparatorLeadingInset = swooshArtworkSide + titleSpacing}};
}

void SwooshMacEpisodeCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  installHoverGestureRecognizer();
}

void SwooshMacEpisodeCell::configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) {
  // Set ahead of the guard, so a cell configured again for another kind follows it while keeping
  // its views.
  isInChart_ = presentation.itemKind == ModernShelf::ItemKind::episodeChart;
  if (artworkView_) return;
  artworkView_ = makeEpisodeArtworkView<LegacyArtworkWithPlaybackStatusView>(objectGraph);
  artworkContainer_ =
      make<ArtworkContainer>(ArtworkContainer::Style::immediatePlaySmall, artworkView_, HoverStyle::episodeCell());
  ordinalLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::title3Emph(), 1);
  episodeInfoView_ = make<EpisodeInfoView>(EpisodeInfoViewStyle::macEpisodeSwoosh,
                                           EpisodeInfoViewCapabilities{.hoverable = true}, objectGraph);
  const auto& icons = PlayControlsIconsSet::large();
  progressPresenter_ = make<PlayControlsPresenter>(PlayControlsStyle::onlyProgress, icons, objectGraph);
  progressView_ = make<PlayControlsStackView>(progressPresenter_, NSDirectionalEdgeInsets());
  badgesPresenter_ = make<PlayControlsPresenter>(PlayControlsStyle::onlyBadges, icons, objectGraph);
  badgesView_ = make<PlayControlsStackView>(badgesPresenter_, NSDirectionalEdgeInsets());
  badgesGradient_ = make<GradientView>();
  // The gradient spans the whole content and would otherwise take the clicks meant for what lies
  // under it.
  badgesGradient_->setUserInteractionEnabled(false);
  // The order is the stacking: the gradient covers text, progress and ordinal, the badges lie
  // above it, and the artwork comes last so that it is not faded.
  addSubviews(*contentView(),
              {episodeInfoView_, progressView_, ordinalLabel_, badgesGradient_, badgesView_, artworkContainer_});
  // Needs all the views above, and hides the badges and their gradient from the start.
  setHovering(false);
}

void SwooshMacEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  episodeInfoView_->apply(model);
  badgesPresenter_->configure(model);
  progressPresenter_->configure(model);
  artworkView_->configure(model);
  artworkContainer_->configure(model);
  ordinalLabel_->setText(isInChart_ ? model->ordinal() : std::nullopt);
  setNeedsLayout();
}

void SwooshMacEpisodeCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  if (!artworkView_) return;
  // Qualified, because the member setHovering hides the free function of that name.
  CorvinaStoreUI::setHovering(*this, false, false);
  episodeInfoView_->prepareForReuse();
}

InteractionContext::View SwooshMacEpisodeCell::interactionContextView() const {
  return isInChart_ ? InteractionContext::View::chartRow : InteractionContext::View::episodeRow;
}
Ref<ArtworkView> SwooshMacEpisodeCell::artworkView() const { return artworkView_; }
CGSize SwooshMacEpisodeCell::preferredArtworkSize() const { return {swooshArtworkSide, swooshArtworkSide}; }
UIView::ContentMode SwooshMacEpisodeCell::contentMode(const ArtworkCrop& crop) const {
  return episodeArtworkContentMode(crop);
}

void SwooshMacEpisodeCell::setHovering(bool isHovering) {
  HoverableView::setHovering(isHovering);
  if (!artworkView_) return;
  badgesPresenter_->setHoveringOverSuperview(isHovering);
  progressPresenter_->setHoveringOverSuperview(isHovering);
  // The presenters have just been told of the hovering, which may change the badges' width, so
  // they are measured again before they are shown.
  placeBadges();
  for (const auto& view : std::initializer_list<Ref<UIView>>{badgesGradient_, badgesView_}) {
    view->setHidden(!isHovering);
    view->setAlpha(isHovering ? 1 : 0);
  }
}

std::optional<CellLayout> SwooshMacEpisodeCell::cellLayout() {
  if (!artworkView_) return std::nullopt;
  const auto area = contentView()->bounds().size;
  const auto ordinal = ordinalSize(*ordinalLabel_).width;
  // An ordinal brings its own gap. In an area 400 wide, no ordinal gives x 108 and width 292, and
  // one 20 wide gives x 142 and width 258.
  const auto x = swooshArtworkSide + titleSpacing + (ordinal > 0 ? ordinal + titleSpacing : 0);
  const auto width = std::max<CGFloat>(area.width - x, 1);
  const auto text = episodeInfoView_->prepareForLayout(width).height;
  const auto controls = PlayControlsStackView::playImageHeight();
  // In a cell 134 high with controls of 24, a text of 60 gives max(70, 100) = 100, the same as a
  // text of 90. A longer text pushes the controls down.
  const auto controlsY = std::max(spacing + text, area.height - spacing - controls);  // level with its neighbours'
  return CellLayout{{{artworkContainer_, {0, spacing, swooshArtworkSide, swooshArtworkSide}},
                     {episodeInfoView_, {x, spacing, width, text}},
                     {progressView_, {x, controlsY, width, controls}}},
                    swooshHeightFor(text)};
}

void SwooshMacEpisodeCell::layoutSubviews() {
  SelfSizingCell::layoutSubviews();
  if (!artworkView_) return;
  // The ordinal lines up with the title, whose frame is settled once the info view has laid itself
  // out.
  episodeInfoView_->layoutIfNeeded();
  const auto titleY = episodeInfoView_->frame().minY() + episodeInfoView_->titleLabel()->frame().minY();
  ordinalLabel_->setFrame(
      leadingRect({{swooshArtworkSide + titleSpacing, titleY}, ordinalSize(*ordinalLabel_)}, *contentView()));
  placeBadges();
}

// Pins the badges to the trailing edge, centred in height: in a content view of 400 by 114, badges
// 60 wide and 24 high go to x 340, y 45. Called on layout and on hovering, since either can change
// the result.
void SwooshMacEpisodeCell::placeBadges() {
  auto& content = *contentView();
  const auto size = content.bounds().size;
  const auto badges = badgesView_->systemLayoutSizeFitting({}).width;
  const auto height = PlayControlsStackView::playImageHeight();
  badgesView_->setFrame(
      leadingRect({size.width - badges, roundToViewScale((size.height - height) / 2, *this), badges, height}, content));
  badgesGradient_->setFrame(content.bounds());
  fadeTexts(*badgesGradient_, badges);
}

}
