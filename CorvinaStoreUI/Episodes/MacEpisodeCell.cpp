#include "CorvinaStoreUI/Episodes/MacEpisodeCell.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaStoreUI {

static constexpr CGFloat spaceAboveAndBelow = 16, spaceBesideControls = 5, textPart = 0.6;

void MacEpisodeCell::init(CGRect frame) {
  UICollectionViewListCell::init(frame);
  installHoverGestureRecognizer();
  const auto doubleClick = make<UITapGestureRecognizer>(TargetAction(this, &MacEpisodeCell::performPlayPauseAction));
  doubleClick->setNumberOfTapsRequired(2);
  addGestureRecognizer(doubleClick);
}

void MacEpisodeCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  if (!episodeInfoView_) setUpViews(objectGraph);
}

void MacEpisodeCell::setUpViews(const Ref<BaseObjectGraph>& objectGraph) {
  playControlsPresenter_ =
      make<PlayControlsPresenter>(PlayControlsStyle::compact, PlayControlsIconsSet::large(), objectGraph);
  playControlsView_ = make<PlayControlsStackView>(playControlsPresenter_, NSDirectionalEdgeInsets());
  episodeInfoView_ = make<EpisodeInfoView>(EpisodeInfoViewStyle::macEpisodeList,
                                           EpisodeInfoViewCapabilities{.hoverable = true}, objectGraph);
  contentView()->addSubview(episodeInfoView_);
  contentView()->addSubview(playControlsView_);
  setSelected(isSelected());
}

void MacEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  episodeInfoView_->apply(model);
  playControlsPresenter_->configure(model);
  setNeedsLayout();
}

void MacEpisodeCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  CorvinaStoreUI::setHovering(*this, false, false);
  if (episodeInfoView_) episodeInfoView_->prepareForReuse();
}

void MacEpisodeCell::performPlayPauseAction() {
  if (!playControlsPresenter_) return;
  if (const auto action = playControlsPresenter_->playPauseAction()) runAction(action, strong(this), *this);
}

// Selection and pointer

void MacEpisodeCell::setSelected(bool isSelected) {
  UICollectionViewListCell::setSelected(isSelected);
  if (!episodeInfoView_) return;
  playControlsPresenter_->setSuperviewSelected(isSelected);
  episodeInfoView_->setSuperviewSelected(isSelected);
}

void MacEpisodeCell::setHovering(bool isHovering) {
  isHovering_ = isHovering;
  if (playControlsPresenter_) playControlsPresenter_->setHoveringOverSuperview(isHovering);
  setNeedsUpdateConfiguration();
}

void MacEpisodeCell::updateConfiguration(const UICellConfigurationState& state) {
  auto background = UIBackgroundConfiguration::listPlainCell().updated(state);
  const auto margins = directionalLayoutMargins();
  background.cornerRadius = 6;
  background.backgroundInsets = {0, margins.leading + backgroundInset(), 0, margins.trailing - 20};
  if (state.isSelected) {
    background.backgroundColor = Theme::appTintColor();
  } else if (isHovering_) {
    background.backgroundColor = Theme::secondaryBackgroundColor();
  }
  setBackgroundConfiguration(background);
}

// Layout

CGFloat MacEpisodeCell::placeSubviews() {
  auto& content = *contentView();
  const auto margins = directionalLayoutMargins();
  const auto width = std::max<CGFloat>(content.bounds().width() - margins.leading - margins.trailing, 1);
  const CGRect block{margins.leading, spaceAboveAndBelow, width * textPart, content.bounds().height()};
  const auto beside = placeBesideText(block);
  const auto textWidth = std::max<CGFloat>(block.width() - beside.width, 1);
  const auto textHeight = episodeInfoView_->prepareForLayout(textWidth).height;
  episodeInfoView_->setFrame(leadingRect({block.minX() + beside.width, block.minY(), textWidth, textHeight}, content));

  const auto controlsHeight = PlayControlsStackView::playImageHeight();
  const auto controlsX = block.maxX() + spaceBesideControls;
  playControlsView_->setFrame(
      leadingRect({controlsX, roundToViewScale((content.bounds().height() - controlsHeight) / 2, *this),
                   std::max<CGFloat>(margins.leading + width - controlsX, 0), controlsHeight},
                  content));
  return std::max(textHeight, beside.height) + 2 * spaceAboveAndBelow;
}

UICollectionViewLayoutAttributes MacEpisodeCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  auto preferred = attributes;
  if (episodeInfoView_) preferred.frame.size.height = placeSubviews();
  return preferred;
}

void MacEpisodeCell::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UICollectionViewListCell::subviewDidInvalidateIntrinsicContentSize(subview);
  if (&subview != episodeInfoView_.get()) return;
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

void MacEpisodeCell::layoutMarginsDidChange() {
  UICollectionViewListCell::layoutMarginsDidChange();
  setNeedsUpdateConfiguration();
  setNeedsLayout();
}

void MacEpisodeCell::layoutSubviews() {
  UICollectionViewListCell::layoutSubviews();
  if (episodeInfoView_) placeSubviews();
}

}
