/*
 * Keeps a small play button in the leading margin of a Mac episode row. Changes of model,
 * selection, hovering and playback all lead to updatePlayPauseButton, which works out the button's
 * look afresh from the presenter and the cell, so no caller has to pass it any state. Playback
 * changes arrive through the presenter's delegate.
 */
#include "CorvinaStoreUI/Episodes/SingleShowMacEpisodeCell.h"

#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void SingleShowMacEpisodeCell::setUpViews(const Ref<BaseObjectGraph>& objectGraph) {
  playPauseButton_ = make<GlyphButton>(CGRect(), Glyph::MacEpisodeCells::play);
  playPauseButton_->setHidden(true);
  playPauseButton_->addTarget({this, &SingleShowMacEpisodeCell::performPlayPauseAction},
                              UIControl::Event::primaryActionTriggered);
  contentView()->addSubview(playPauseButton_);
  MacEpisodeCell::setUpViews(objectGraph);
  // Follows the base's setup, which provides the presenter.
  playControlsPresenter()->setDelegate(weak<PlayControlsPresenterDelegate>(this));
}

void SingleShowMacEpisodeCell::layoutSubviews() {
  MacEpisodeCell::layoutSubviews();
  if (!playPauseButton_) return;
  constexpr CGFloat side = 15.5, spacing = 6;  // in the margin, level with the title
  // The title's frame comes from the info view's own layout, which has to be finished before the
  // frame is read.
  episodeInfoView()->layoutIfNeeded();
  const auto& title = *episodeInfoView()->titleLabel();
  const auto y = episodeInfoView()->frame().minY() + title.frame().minY() + (title.font()->lineHeight() - side) / 2;
  playPauseButton_->setFrame(leadingRect(
      {directionalLayoutMargins().leading - spacing - side, roundToViewScale(y, *this), side, side}, *contentView()));
}

void SingleShowMacEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  MacEpisodeCell::applyModel(model);
  updatePlayPauseButton();
}
void SingleShowMacEpisodeCell::playControlsPresenterDidUpdate(PlayControlsPresenter&, PlayButtonState) {
  updatePlayPauseButton();
}
void SingleShowMacEpisodeCell::setSelected(bool isSelected) {
  MacEpisodeCell::setSelected(isSelected);
  updatePlayPauseButton();
}
void SingleShowMacEpisodeCell::setHovering(bool isHovering) {
  // The base goes first, as the update reads the new state back through isHovering.
  MacEpisodeCell::setHovering(isHovering);
  updatePlayPauseButton();
}

void SingleShowMacEpisodeCell::updatePlayPauseButton() {
  // Selection and hovering may change before the views exist.
  if (!playPauseButton_ || !playControlsPresenter()) return;
  const auto state = playControlsPresenter()->playButtonState();
  // Any state but play and pause gets the document glyph, and below it the label for opening.
  playPauseButton_->setGlyph(state == PlayButtonState::play    ? Glyph::MacEpisodeCells::play
                             : state == PlayButtonState::pause ? Glyph::MacEpisodeCells::pause
                                                               : Glyph::MacEpisodeCells::document);
  playPauseButton_->setAccessibilityLabel(localizedString(state == PlayButtonState::play    ? "PLAY_BUTTON_PLAY"
                                                          : state == PlayButtonState::pause ? "PLAY_BUTTON_PAUSE"
                                                                                            : "PLAY_BUTTON_OPEN"));
  playPauseButton_->setTintColor(isSelected() ? UIColor::white() : Theme::appTintColor());
  // Without an action to perform, the button stays hidden even under the pointer.
  playPauseButton_->setHidden(!isHovering() || !playControlsPresenter()->playPauseAction());
}

}
