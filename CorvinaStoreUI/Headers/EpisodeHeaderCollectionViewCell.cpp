/*
 * Builds an episode's header as a centred column and fills it from the model. The views are made
 * on the first configure, which must come before shelf attributes or a model are applied, and are
 * kept for later episodes. Applying a model starts with the artwork, because the background and
 * the show button depend on which artwork was chosen. On a low page LowPageHeader adapts the
 * layout, working with the artwork, the play button and the top constraint.
 */
#include "CorvinaStoreUI/Headers/EpisodeHeaderCollectionViewCell.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderArtworkView.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderEntitlementDisplay.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderSubtitle.h"
#include "CorvinaStoreUI/Headers/PrimaryButtonView.h"
#include "CorvinaStoreUI/Playback/SmartPlayButtonController.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Shared by init and showBackground, so the cell has the same plain colour before its first model
// and beneath each later one.
static Ref<UIColor> episodeHeaderColor() { return UIColor::tertiarySystemBackground(); }

ShelfCell EpisodeHeaderCollectionViewCell::shelfCell(const Presentation&, const UITraitCollection&) {
  // The 455 is just an estimate; the constraints made in configure settle the real height.
  return {.layout = ShelfGrid{.cellHeight = {.absolute = 455},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed, 0},
                              .usesEstimatedHeight = true,
                              .ignoresLayoutMargins = true},
          .spacingBelow = Dimension{iOSBottomInsetSpacing}};
}

void EpisodeHeaderCollectionViewCell::init(CGRect frame) {
  UberCollectionViewCell::init(frame);
  setBackground(episodeHeaderColor());
}

void EpisodeHeaderCollectionViewCell::configure(const Presentation&, const Ref<BaseObjectGraph>& objectGraph) {
  // The stack doubles as the sign that the views exist. Without this return, a second configure
  // would add a second column over the first.
  if (verticalStack_) return;
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
  makeViews(objectGraph);
  verticalStack_ = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::center);
  verticalStack_->setBaselineRelativeArrangement(true);
  // Makes the stack heed its own margins, through which applyShelfAttributes sets the page's side
  // margins.
  verticalStack_->setLayoutMarginsRelativeArrangement(true);
  addArrangedSubviews(*verticalStack_, {artworkView_, episodeHeaderSubtitle_, titleLabel_, showButton_, playButton_,
                                        episodeHeaderEntitlementDisplay_});
  applySpacing();

  const auto content = contentView();
  addConstrainedSubviews(*content, {verticalStack_});
  // Held in a variable because LowPageHeader needs it as well.
  const auto top = verticalStack_->topAnchor().constraintEqualTo(content->topAnchor(), 18);
  // The bottom is measured from the last baseline, so 20 lie between the baseline of the last line
  // and the cell's edge, descenders included.
  NSLayoutConstraint::activate({verticalStack_->leadingAnchor().constraintEqualTo(content->leadingAnchor()),
                                verticalStack_->trailingAnchor().constraintEqualTo(content->trailingAnchor()), top,
                                content->bottomAnchor().constraintEqualTo(verticalStack_->lastBaselineAnchor(), 20),
                                playButton_->widthAnchor().constraintGreaterThanOrEqualToConstant(265),
                                playButton_->heightAnchor().constraintEqualToConstant(48)});
  lowPage_ = LowPageHeader(*content, top, artworkView_, *playButton_);
}

void EpisodeHeaderCollectionViewCell::makeViews(const Ref<BaseObjectGraph>& objectGraph) {
  // An episode's own artwork gets a side of 265, equal to the play button's least width, against
  // 167 for the show's.
  artworkView_ = make<EpisodeHeaderArtworkView>(EpisodeHeaderArtworkView::Sides{.show = 167, .episode = 265},
                                                Shadow{UIColor::white(0, 0.1), 16, {0, 7}}, objectGraph);

  episodeHeaderSubtitle_ =
      make<EpisodeHeaderSubtitle>(EpisodeHeaderSubtitleTextStyle::capitalizedFirstLetter, objectGraph);
  episodeHeaderSubtitle_->setFont(Fonts::caption1Emph());
  // The subtitle, the title and the show button refuse to be squeezed in height, so a shortage
  // falls on the artwork, whose width can give way.
  episodeHeaderSubtitle_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  episodeHeaderSubtitle_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::episodeSubtitle));

  titleLabel_ =
      make<DynamicTypeLabel>(FontUseCase(IdiomSpecificFontUseCase::body(), IdiomSpecificFontUseCase::title3Emph()), 5);
  titleLabel_->setTextAlignment(NSTextAlignment::center);
  titleLabel_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  titleLabel_->setAccessibilityTraits(UIAccessibilityTraits::header);
  titleLabel_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::episodeTitle));

  showButton_ = make<PrimaryButtonView>(PrimaryButtonView::Style::roundedRect, objectGraph);
  showButton_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  showButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::showProvider));
  playButton_ = make<RoundHeaderButton>();
  playButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::playPauseButton));
  // The controller is handed the button, so the button has to be made first.
  playButtonController_ = make<SmartPlayButtonController>(playButton_, SmartPlayContext::episodePage,
                                                          SmartPlayPlatformContext::iOS, objectGraph);

  episodeHeaderEntitlementDisplay_ =
      make<EpisodeHeaderEntitlementDisplay>(EpisodeHeaderEntitlementDisplayStyle::oneLine);
  episodeHeaderEntitlementDisplay_->setFont(Fonts::caption1());
  episodeHeaderEntitlementDisplay_->setTextAlignment(NSTextAlignment::center);
}

void EpisodeHeaderCollectionViewCell::applySpacing() {  // from baseline to baseline
  const auto scaled = [traits = traitCollection()](CGFloat length) { return Dimension{length}.value(traits); };
  verticalStack_->setCustomSpacing(scaled(27), *artworkView_);
  verticalStack_->setCustomSpacing(scaled(31), *episodeHeaderSubtitle_);
  verticalStack_->setCustomSpacing(scaled(30), *titleLabel_);
  // This gap between the two buttons stays at 28, while the others grow with the text size.
  verticalStack_->setCustomSpacing(28, *showButton_);
  verticalStack_->setCustomSpacing(scaled(16), *playButton_);
}

void EpisodeHeaderCollectionViewCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UberCollectionViewCell::traitCollectionDidChange(previous);
  // Traits can change before configure has run, when there is no stack yet to space.
  if (!verticalStack_) return;
  applySpacing();
}

void EpisodeHeaderCollectionViewCell::applyShelfAttributes(const ShelfAttributes& shelfAttributes) {
  const auto margin = shelfAttributes.pageSize.margins();
  // The order is top, leading, bottom, trailing. Top and bottom stay 0, as the constraints already
  // hold the 18 above and the 20 below.
  verticalStack_->setDirectionalLayoutMargins({0, margin, 0, margin});
  lowPage_.fit(shelfAttributes.lowHeight);
  // Fitting the page can change the height the header needs, so the cell has to be measured again.
  invalidateIntrinsicContentSize();
}

void EpisodeHeaderCollectionViewCell::layoutSubviews() {
  UberCollectionViewCell::layoutSubviews();
  // Follows the superclass's layout, so that LowPageHeader hears of it only once that has been
  // done.
  lowPage_.headerDidLayOut();
}

void EpisodeHeaderCollectionViewCell::applyModel(const Ref<EpisodeHeader>& model) {
  // Has to come first: showBackground and the show button below ask the artwork view what it
  // settled on.
  artworkView_->apply(model, model->primaryArtwork());
  showBackground();
  episodeHeaderSubtitle_->apply(model);
  titleLabel_->setText(model->title());
  // When the episode's own artwork stands above, the show's moves into the button. Otherwise the
  // show's is passed as none here, which also clears what an earlier episode left.
  showButton_->applyArtwork(artworkView_->showsEpisodeArtwork() ? model->showArtwork().artwork : std::nullopt);
  showButton_->applyAction(model->providerAction());
  // Read after the action has been applied, so that the check sees this episode's title. A button
  // with a missing or empty title is hidden.
  showButton_->setHidden(showButton_->button()->title().value_or("").empty());
  playButtonController_->apply(*model);
  episodeHeaderEntitlementDisplay_->apply(model);
}

void EpisodeHeaderCollectionViewCell::showBackground() {
  // Set first so that an episode with neither key nor artwork gets the plain colour and not the
  // background of the one before.
  setBackground(episodeHeaderColor());
  const auto& [kind, key, artwork] = artworkView_->artwork();
  const auto size = artworkView_->size();
  // Builds a model from the key alone, with the size the header wants, such as 265 by 265 for an
  // episode's own artwork. It reads the key unchecked, so it may be called only when there is one.
  const auto keptByLibrary = [&] {
    return ArtworkModel{.urlTemplate = *key, .width = size.width, .height = size.height};
  };
  // A key wins over artwork when both are present.
  if (key || artwork) loadBackground(key ? keptByLibrary() : *artwork, artworkLoader_);
}

// This is the wanted size, so it stays at 167 or 265 a side even where a low page makes the
// artwork view smaller.
CGSize EpisodeHeaderCollectionViewCell::backgroundSize() const { return artworkView_->size(); }

}
