/*
 * Shows an episode with square artwork beside its text and play controls beneath the text, either
 * as a list row or as a grid item of fixed height. One test on the presentation picks between the
 * two, for the shelf's layout and for the cell alike. configure makes the views, and applyModel
 * and rowLayout use them unchecked, so it has to run first. The grid's estimate and the measured
 * layout end in the same height formula.
 */
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"

#include <algorithm>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = ModernShelf::ItemKind;
using Orientation = ModernShelf::ItemPresentation::Orientation;

constexpr CGFloat artworkSide = 90, spaceAroundArtwork = 16, spacing = 10;
constexpr CGFloat spaceAboveControls = 3, spaceBelowControls = 11;

// Takes the taller of the artwork with its space, 90 + 2 * 16 = 122, and the column of text and
// controls. With controls 24 high, a text of 60 needs 16 + 60 + 3 + 24 + 11 = 114 and gets 122,
// while a text of 80 gets 134.
CGFloat heightFor(CGFloat text) {
  return std::max(
      artworkSide + 2 * spaceAroundArtwork,
      spaceAroundArtwork + text + spaceAboveControls + PlayControlsStackView::playImageHeight() + spaceBelowControls);
}

// Both multi-show kinds are rows when vertical, and anything else is a grid item. The prototype
// kind is supported just as a vertical row: in another orientation it is logged and still laid out
// in the grid.
bool isMultiShowRow(const ModernShelf::ItemPresentation& presentation) {
  const auto kind = presentation.itemKind;
  const bool mayBeRow = kind == Kind::episodeMultiShow || kind == Kind::episodeMultiShowPrototype;
  if (mayBeRow && presentation.orientation == Orientation::vertical) return true;
  if (kind != Kind::episode && kind != Kind::episodeMultiShow)
    MCRLog("We are using MultiShowEpisodeCell for an unsupported presentation " + CorvinaKit::describe(kind),
           LogType::error);
  return false;
}

}

ShelfCell MultiShowEpisodeCell::shelfCell(const Presentation& of, const UITraitCollection& traits) {
  // A row gives no height here, as rowLayout measures it. Prototype rows go without swipe actions.
  if (isMultiShowRow(of)) return {.layout = ShelfList{.offersSwipeActions = of.itemKind == Kind::episodeMultiShow}};
  const auto text = EpisodeInfoView::estimatedHeight(EpisodeInfoViewStyle::multiShow, traits);
  return {.layout = ShelfGrid{.columns = Grid::a,
                              .cellHeight = {.absolute = heightFor(text)},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed},
                              .showsRowSeparators = true}};
}

void MultiShowEpisodeCell::configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) {
  if (artworkView_) return;  // a cell stays with its kind of shelf
  isListRow_ = isMultiShowRow(presentation);
  setUpViews(objectGraph);
}

void MultiShowEpisodeCell::setUpViews(const Ref<BaseObjectGraph>& objectGraph) {
  artworkView_ = makeEpisodeArtworkView<LegacyCachingArtworkView>(objectGraph);
  contentView()->addSubview(artworkView_);
  addViews(make<EpisodeInfoView>(EpisodeInfoViewStyle::multiShow, EpisodeInfoViewCapabilities(), objectGraph),
           makePlayControlsPresenter(objectGraph), {-3, -10, -40, -40});
  artworkView_->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::artwork));
  episodeInfoView()->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::episodeInfo));
  playControlsView()->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::playControls));
  setAccessories({{.kind = UICellAccessory::Kind::reorder, .displayed = UICellAccessory::DisplayedState::whenEditing}});
  setBackgroundConfiguration(isListRow_ ? UIBackgroundConfiguration::listPlainCell()
                                        : UIBackgroundConfiguration::clear());
}

void MultiShowEpisodeCell::applyShelfAttributes(const ShelfAttributes& shelfAttributes) {
  // The padding matters to grid items alone, since rowLayout takes a row's space from its layout
  // margins.
  extraTrailingPadding_ = isListRow_ || shelfAttributes.sizeClass.index >= 2 ? 0 : 10;
  setNeedsLayout();
}

void MultiShowEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  EpisodeRowCell::applyModel(model);
  artworkView_->configure(model);
}

// Artwork

Ref<ArtworkView> MultiShowEpisodeCell::artworkView() const { return artworkView_; }
CGSize MultiShowEpisodeCell::preferredArtworkSize() const { return {artworkSide, artworkSide}; }
UIView::ContentMode MultiShowEpisodeCell::contentMode(const ArtworkCrop& crop) const {
  return episodeArtworkContentMode(crop);
}

// Layout

CellLayout MultiShowEpisodeCell::rowLayout() {
  const auto margins =
      isListRow_ ? directionalLayoutMargins() : NSDirectionalEdgeInsets{0, 0, 0, extraTrailingPadding_};
  const auto x = margins.leading + artworkSide + spacing, y = spaceAroundArtwork;
  // This reaches to the content's trailing edge, so spaceBesideText must count the trailing margin
  // in. With content 390 wide and margins of 16, x is 116, room 274 and width 258. A subclass that
  // takes 60 leaves the text 214, and one that takes 0 still stops at 258.
  const auto room = contentView()->bounds().width() - x;
  const auto width = std::max<CGFloat>(room - margins.trailing, 1);
  const auto textWidth = std::clamp<CGFloat>(room - spaceBesideText(), 1, width);
  const auto text = episodeInfoView()->prepareForLayout(textWidth).height;
  const auto controls = PlayControlsStackView::playImageHeight();
  // With controls 24 high, a text of 60 gives max(82, 79) = 82 and a text of 80 gives max(82, 99)
  // = 99.
  const auto controlsY =  // level with the foot of the artwork, unless the text needs more
      std::max(y + artworkSide - controls, y + text + spaceAboveControls);
  return {{{artworkView_, {margins.leading, y, artworkSide, artworkSide}},
           {episodeInfoView(), {x, y, textWidth, text}},
           {playControlsView(), {x, controlsY, width, controls}}},
          heightFor(text)};
}

}
