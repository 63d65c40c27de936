/*
 * Builds the Mac rows of episode lists from an info view and play controls. The views are made at
 * the first configure, so whatever can arrive earlier, such as selection, hovering or a double
 * click, first checks that they exist. Selection and hovering are passed on to the views and also
 * decide the background, which updateConfiguration sets anew whenever selection, hovering or
 * margins change.
 */
#include "CorvinaStoreUI/Episodes/MacEpisodeCell.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeCellDoubleClickGestureRecognizer.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

// The text ends at 0.6 of the width between the margins, and the controls begin 5 points after it.
static constexpr CGFloat spaceBesideControls = 5, textPart = 0.6;

ShelfCell MacEpisodeCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.offersSwipeActions = true}};
}

void MacEpisodeCell::init(CGRect frame) {
  UICollectionViewListCell::init(frame);
  installHoverGestureRecognizer();
  addGestureRecognizer(
      make<EpisodeCellDoubleClickGestureRecognizer>(TargetAction(this, &MacEpisodeCell::performPlayPauseAction)));
}

void MacEpisodeCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  // Cells are configured again when they are reused, while their views are made once and keep the
  // graph they were first given.
  if (!episodeInfoView()) setUpViews(objectGraph);
}

void MacEpisodeCell::setUpViews(const Ref<BaseObjectGraph>& objectGraph) {
  addViews(make<EpisodeInfoView>(EpisodeInfoViewStyle::macEpisodeList, EpisodeInfoViewCapabilities{.hoverable = true},
                                 objectGraph),
           make<PlayControlsPresenter>(PlayControlsStyle::compact, PlayControlsIconsSet::large(), objectGraph), {});
  // The cell may have been selected before it had views to tell, so its state is handed to them
  // now.
  setSelected(isSelected());
  separatorLayoutGuide()
      ->leadingAnchor()
      .constraintEqualTo(layoutMarginsGuide()->leadingAnchor(), textInset())
      ->setActive(true);
}

void MacEpisodeCell::prepareForReuse() {
  EpisodeRowCell::prepareForReuse();
  // Otherwise a row reused for another episode could keep the highlight of the pointer.
  CorvinaStoreUI::setHovering(*this, false, false);
}

void MacEpisodeCell::performPlayPauseAction() {
  if (!playControlsPresenter()) return;
  // An episode without an action to play makes the double click do nothing.
  if (const auto action = playControlsPresenter()->playPauseAction()) runAction(action, strong(this), *this);
}

// Selection and pointer

void MacEpisodeCell::setSelected(bool isSelected) {
  UICollectionViewListCell::setSelected(isSelected);
  if (!episodeInfoView()) return;
  playControlsPresenter()->setSuperviewSelected(isSelected);
  episodeInfoView()->setSuperviewSelected(isSelected);
}

void MacEpisodeCell::setHovering(bool isHovering) {
  HoverableView::setHovering(isHovering);
  if (playControlsPresenter()) playControlsPresenter()->setHoveringOverSuperview(isHovering);
  // Hovering is read by updateConfiguration from the row itself and is no part of the state passed
  // in, so the update has to be asked for.
  setNeedsUpdateConfiguration();
}

void MacEpisodeCell::updateConfiguration(const UICellConfigurationState& state) {
  auto background = UIBackgroundConfiguration::listPlainCell().updated(state);
  const auto margin = directionalLayoutMargins().leading;
  background.cornerRadius = 6;
  // With margins of 40 and an overhang of 20, the background begins and ends 20 points from the
  // edges of the row, and so 20 beyond its content. The trailing side uses the leading margin as
  // well.
  background.backgroundInsets = {0, margin - backgroundOverhang(), 0, margin - 20};
  // Selection comes before hovering: a selected row keeps the tint below the pointer. With
  // neither, the colour of the plain list cell stays.
  if (state.isSelected) {
    background.backgroundColor = Theme::appTintColor();
  } else if (isHovering()) {
    background.backgroundColor = Theme::secondaryBackgroundColor();
  }
  setBackgroundConfiguration(background);
}

// Layout

CellLayout MacEpisodeCell::rowLayout() {
  const auto area = contentView()->bounds().size;
  const auto margins = directionalLayoutMargins();
  const auto width = std::max<CGFloat>(area.width - margins.leading - margins.trailing, 1);
  // For a row of 800 with margins of 40 and no text inset: 720 between the margins, 432 for the
  // text, controls from 477 and 283 wide. The lower limit holds when a window leaves nothing.
  const auto textWidth = std::max<CGFloat>(width * textPart - textInset(), 1);
  // The height holds for this width only, so the same width must go into the frame below.
  const auto text = episodeInfoView()->prepareForLayout(textWidth).height;
  const auto controls = PlayControlsStackView::playImageHeight();
  const auto controlsX = margins.leading + width * textPart + spaceBesideControls;
  const auto controlsY = roundToViewScale((area.height - controls) / 2, *this);
  const auto controlsWidth = std::max<CGFloat>(margins.leading + width - controlsX, 0);
  // The text alone sets the height of the row, with 16 above and below; the controls are centred
  // in whatever height the row has.
  return {{{episodeInfoView(), {margins.leading + textInset(), spaceAboveAndBelow, textWidth, text}},
           {playControlsView(), {controlsX, controlsY, controlsWidth, controls}}},
          text + 2 * spaceAboveAndBelow};
}

void MacEpisodeCell::layoutMarginsDidChange() {
  EpisodeRowCell::layoutMarginsDidChange();
  // The insets of the background are derived from the margins and would otherwise keep their old
  // values.
  setNeedsUpdateConfiguration();
}

}
