/*
 * Adds a score button to two Up Next cells. In both, the button is made in init, is given the
 * model after the base has applied it, and is placed after the base's layout has run.
 */
#include "CorvinaStoreUI/Episodes/PrototypeUpNextCells.h"

#include "CorvinaStoreUI/Episodes/UpNextScoreButton.h"

namespace CorvinaKit::CorvinaStoreUI {

void PrototypeUpNextMultiShowEpisodeCell::init(CGRect frame) {
  // Made before the base's init because spaceBesideText, which the base's rowLayout calls, uses it
  // unchecked.
  infoButton_ = make<UpNextScoreButton>(35, 17, 10);
  MultiShowEpisodeCell::init(frame);
  contentView()->addSubview(infoButton_);
}
void PrototypeUpNextMultiShowEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  MultiShowEpisodeCell::applyModel(model);
  infoButton_->apply(*model);
}
void PrototypeUpNextMultiShowEpisodeCell::layoutSubviews() {
  MultiShowEpisodeCell::layoutSubviews();
  infoButton_->place(*contentView(), directionalLayoutMargins().trailing);
}
// The trailing margin goes in because the base measures this space from the content's edge, not
// from the margin.
CGFloat PrototypeUpNextMultiShowEpisodeCell::spaceBesideText() const {
  return infoButton_->widthTaken(directionalLayoutMargins().trailing);
}

void PrototypeUpNextEpisodeCollectionViewCell::init(CGRect frame) {
  EpisodeUpNextCollectionViewCell::init(frame);
  infoButton_ = make<UpNextScoreButton>(45, 22.5, 15);
  contentView()->addSubview(infoButton_);
}
void PrototypeUpNextEpisodeCollectionViewCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  EpisodeUpNextCollectionViewCell::applyModel(model);
  infoButton_->apply(*model);
}
void PrototypeUpNextEpisodeCollectionViewCell::layoutSubviews() {
  EpisodeUpNextCollectionViewCell::layoutSubviews();
  infoButton_->place(*contentView());
}

}
