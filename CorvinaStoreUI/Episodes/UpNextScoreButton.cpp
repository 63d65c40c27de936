/*
 * Shows an episode's score on a button and opens a sheet that explains it. apply() decides whether
 * there is a score and keeps the show's uuid, which explain() needs after a tap; place() and
 * widthTaken() share one sum, so text laid out beside the button can leave exactly its room.
 */
#include "CorvinaStoreUI/Episodes/UpNextScoreButton.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Episodes/UpNextScoreExplanation.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/Vellum/Hosting/HostingController.h"

namespace CorvinaKit::CorvinaStoreUI {

void UpNextScoreButton::init(CGFloat side, CGFloat cornerRadius, CGFloat titleSize) {
  side_ = side;
  UIButton::init();
  setBackgroundColor(UIColor::dynamic(UIColor::white(0xF5 / 255.0, 1), UIColor::white(0x08 / 255.0, 1)));
  setCornerRadius(cornerRadius);
  setTitleColor(UIColor::tintColor(), State::normal);
  titleLabel()->setFont(UIFont::systemFont(titleSize));
  titleLabel()->setAdjustsFontSizeToFitWidth(true);
  addTarget({this, &UpNextScoreButton::explain}, Event::primaryActionTriggered);
}

void UpNextScoreButton::apply(const LegacyEpisodeLockup& episode) {
  // The uuid of the show comes from a library episode, so a score on another kind of lockup stays
  // hidden.
  const auto* inLibrary = dynamic_cast<const LibraryEpisodeLockup*>(&episode);
  const auto& reason = episode.hearkenReason();
  const auto* score = reason ? std::get_if<EpisodeHearkenReason::PrototypedUpNextScore>(&reason->value) : nullptr;
  const bool hasScore = inLibrary && score;
  podcastUuid_ = hasScore ? std::optional(inLibrary->podcastUuid()) : std::nullopt;
  setHidden(!hasScore);
  setTitle(hasScore ? std::optional(twoDecimals(score->score)) : std::nullopt, State::normal);
}

void UpNextScoreButton::place(UIView& in, CGFloat margin) {
  constexpr CGFloat spaceAbove = 6;
  setFrame(leadingRect({in.bounds().width() - widthTaken(margin), spaceAbove, side_, side_}, in));
}
CGFloat UpNextScoreButton::widthTaken(CGFloat margin) const {
  // With a side of 30 and no margin, 37 is taken. A margin of 20 still gives 37, and one of 30
  // gives 47, which leaves the button 13 inside the margin.
  constexpr CGFloat spaceBeside = 7, widthInMargin = 13;
  return side_ + std::max(spaceBeside, margin - widthInMargin);
}

void UpNextScoreButton::explain() {
  if (!podcastUuid_) return;
  const auto sheet = make<Vellum::HostingController>(upNextScoreExplanation(*podcastUuid_));
  sheet->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  sheet->setPreferredContentSize({540, 620});  // or it is as wide as its longest text on one line
  PresentationSource(strong(this)).present(sheet);
}

}
