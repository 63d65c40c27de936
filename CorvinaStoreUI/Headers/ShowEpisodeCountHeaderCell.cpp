/*
 * Lays out a show's artwork with its title and episode count beside it, and runs the model's
 * action when the artwork is tapped. The views are built in the first configure, not in an init,
 * so configure must come before applyModel. The model is kept for the tap, and the overrides at
 * the end describe the artwork to code that loads it.
 */
#include "CorvinaStoreUI/Headers/ShowEpisodeCountHeaderCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr CGSize episodeCountArtworkSize{90, 90};
constexpr CGFloat aboveEpisodeCountArtwork = 14, belowEpisodeCountArtwork = 24;

ShelfCell ShowEpisodeCountHeaderCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  // This comes to 14 + 90 + 24 = 128, only an estimate, since tall texts may make the cell higher.
  constexpr auto height = aboveEpisodeCountArtwork + episodeCountArtworkSize.height + belowEpisodeCountArtwork;
  return {.layout = ShelfGrid{.cellHeight = {.absolute = height},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed, 0},
                              .usesEstimatedHeight = true}};
}

void ShowEpisodeCountHeaderCell::configure(const ModernShelf::ItemPresentation&,
                                           const Ref<BaseObjectGraph>& objectGraph) {
  // Cells are reused and configured again; without this check each pass would add another set of
  // views and constraints. The artwork view therefore keeps the object graph of the first call.
  if (artworkView_) return;
  artworkView_ = make<LegacyCachingArtworkView>(objectGraph);
  artworkView_->setStyle(artworkViewStyle());
  artworkView_->setShadow(Shadow::artwork());
  artworkView_->addGestureRecognizer(
      make<UITapGestureRecognizer>(TargetAction(this, &ShowEpisodeCountHeaderCell::artworkTapped)));

  using UseCase = IdiomSpecificFontUseCase;
  title_ = make<DynamicTypeLabel>(UseCase::title2Emph(), 2);
  episodesCount_ = make<DynamicTypeLabel>(FontUseCase(UseCase::body(), UseCase::subhead()), 1);
  episodesCount_->setTextColor(UIColor::secondaryLabel());
  texts_ = make<UIStackView>(UIStackView::Axis::vertical);
  // Spacing now counts from baseline to baseline, so the 24 set in applySpacing includes the
  // height of the text.
  texts_->setBaselineRelativeArrangement(true);
  addArrangedSubviews(*texts_, {title_, episodesCount_});
  // Needs texts_, so it can only follow the creation of the stack.
  applySpacing();

  const auto content = contentView();
  addConstrainedSubviews(*content, {artworkView_, texts_});
  NSLayoutConstraint::activate(sizeConstraints(*artworkView_, episodeCountArtworkSize));
  // The bottoms are minimums, so the taller of artwork and texts decides the height. Centring has
  // priority 750 and gives way first. The artwork's centre lies at 14 + 45 = 59: texts 80 high run
  // from 19 to 99, but texts 130 high would start at -6, so they are held at 0 and the cell grows
  // to 130.
  NSLayoutConstraint::activate(
      {artworkView_->leadingAnchor().constraintEqualTo(content->leadingAnchor()),
       artworkView_->topAnchor().constraintEqualTo(content->topAnchor(), aboveEpisodeCountArtwork),
       content->bottomAnchor().constraintGreaterThanOrEqualTo(artworkView_->bottomAnchor(), belowEpisodeCountArtwork),
       texts_->leadingAnchor().constraintEqualTo(artworkView_->trailingAnchor(), isMac() ? 20 : 16),
       texts_->trailingAnchor().constraintEqualTo(content->trailingAnchor()),
       texts_->topAnchor().constraintGreaterThanOrEqualTo(content->topAnchor()),
       content->bottomAnchor().constraintGreaterThanOrEqualTo(texts_->bottomAnchor()),
       withPriority(texts_->centerYAnchor().constraintEqualTo(artworkView_->centerYAnchor()), 750)});
}

// The distance is worked out from the current traits, so it has to be set again whenever they
// change.
void ShowEpisodeCountHeaderCell::applySpacing() { texts_->setSpacing(Dimension{24}.value(traitCollection())); }

void ShowEpisodeCountHeaderCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewCell::traitCollectionDidChange(previous);
  // Traits can change before the first configure, when there is no stack yet.
  if (texts_) applySpacing();
}

void ShowEpisodeCountHeaderCell::applyModel(const Ref<ShowEpisodeCountHeader>& model) {
  model_ = model;
  // The labels are used unchecked, which relies on configure having built them.
  title_->setText(model->title());
  artworkView_->setAccessibilityLabel(model->title());  // it leads to the show
  episodesCount_->setText(model->libraryEpisodesCountText().value_or(" "));  // an empty line keeps the title in place
}

void ShowEpisodeCountHeaderCell::artworkTapped() {
  // A tap before the first applyModel finds no model and does nothing.
  if (model_) runAction(model_->action(), Ref<Object>(artworkView_), *this);
}

Ref<ArtworkView> ShowEpisodeCountHeaderCell::artworkView() const { return artworkView_; }
CGSize ShowEpisodeCountHeaderCell::preferredArtworkSize() const { return episodeCountArtworkSize; }

UIView::ContentMode ShowEpisodeCountHeaderCell::contentMode(const ArtworkCrop& crop) const {
  // A bounding-box picture may be smaller than the square, so it stands on the bottom edge; other
  // crops choose their own mode.
  return crop == ArtworkCrop::boundingBox ? ContentMode::bottom : crop.preferredContentMode();
}

std::optional<ArtworkModel> ShowEpisodeCountHeaderCell::artworkModel(const Ref<ExpressibleByJSON>& item) const {
  // An item of another type casts to null and gives no artwork instead of being misread.
  const auto header = as<ShowEpisodeCountHeader>(item);
  return header ? std::optional(header->artwork()) : std::nullopt;
}

}
