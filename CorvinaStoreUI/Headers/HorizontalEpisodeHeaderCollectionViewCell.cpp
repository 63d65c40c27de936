/*
 * Lays out an episode's artwork beside a column of texts and a row of buttons, and fills them from
 * a model. The views are made at the first configure, because several of them need the object
 * graph, and applyModel relies on them being there. Spacing follows the fonts, so it is set once
 * after arranging and again whenever the traits change. On the Mac there is also a stack of round
 * buttons; its pointer stays null elsewhere, and that null switches off both the filling of that
 * stack and the choice between row and column.
 */
#include "CorvinaStoreUI/Headers/HorizontalEpisodeHeaderCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Cells/SeparatorView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderArtworkView.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderEntitlementDisplay.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderSubtitle.h"
#include "CorvinaStoreUI/Headers/HeaderButtonItems.h"
#include "CorvinaStoreUI/Headers/HorizontalHeaderViews.h"
#include "CorvinaStoreUI/Playback/SmartPlayButtonController.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

// One below 750, UIKit's default compression resistance, so this minimum width gives way before a
// view with the default resistance is squeezed.
static constexpr UILayoutPriority preferredButtonWidth = 749;  // the text beside the button needs its room first
static constexpr CGFloat betweenButtons = 10, betweenPlayButtonAndText = 14;  // on the Mac

ShelfCell HorizontalEpisodeHeaderCollectionViewCell::shelfCell(const Presentation&, const UITraitCollection&) {
  return {.layout = ShelfGrid{.cellHeight = {.absolute = 279},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed, 0},
                              .usesEstimatedHeight = true},
          .spacingBelow = Dimension{EpisodeHeaderCollectionViewCell::iOSBottomInsetSpacing}};
}

void HorizontalEpisodeHeaderCollectionViewCell::configure(const Presentation&,
                                                          const Ref<BaseObjectGraph>& objectGraph) {
  // A reused cell is configured again, but its views exist by then. Without this return a second
  // set of views would be added on top of the first. The graph of the first call is therefore the
  // one that stays in use.
  if (objectGraph_) return;
  objectGraph_ = objectGraph;
  makeViews();
  // Has to follow makeViews, since it puts those views into stacks and constraints.
  arrangeViews();
}

void HorizontalEpisodeHeaderCollectionViewCell::makeViews() {
  artworkView_ =
      make<EpisodeHeaderArtworkView>(EpisodeHeaderArtworkView::Sides{.show = isMac() ? 230.0 : 234.0, .episode = 300},
                                     Shadow{UIColor::white(0, 0.15), 12, {0, 10}}, objectGraph_);

  episodeHeaderSubtitle_ = make<EpisodeHeaderSubtitle>(EpisodeHeaderSubtitleTextStyle::uppercased, objectGraph_);
  episodeHeaderSubtitle_->setFont(isMac() ? Fonts::subheadEmph() : Fonts::footnoteEmph());
  episodeHeaderSubtitle_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::episodeSubtitle));
  episodeTitle_ = makeHorizontalHeaderTitle();
  episodeTitle_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::episodeTitle));
  showSubtitleButton_ = makeHorizontalHeaderLink();
  showSubtitleButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::showProvider));

  primaryButton_ = makeHorizontalHeaderButton(MacButton::Symbol::play);
  primaryButton_->setUsesBoundsForBaselineGuide(true);
  // Hugging is one step weaker (748) than the wish for a minimum width (749). With a stronger
  // hugging, a short title would pull the button in to its own width and the minimum would have no
  // effect.
  primaryButton_->setContentHuggingPriority(preferredButtonWidth - 1, UIAxis::horizontal);
  primaryButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::playPauseButton));
  primaryButtonController_ = make<SmartPlayButtonController>(primaryButton_, SmartPlayContext::episodePage,
                                                             SmartPlayPlatformContext::iOS, objectGraph_);

  episodeHeaderEntitlementDisplay_ =
      make<EpisodeHeaderEntitlementDisplay>(EpisodeHeaderEntitlementDisplayStyle::twoLines);
  episodeHeaderEntitlementDisplay_->setFont(Fonts::subhead());
  episodeHeaderEntitlementDisplay_->setNumberOfLines(2);
  episodeHeaderEntitlementDisplay_->setAdjustsFontSizeToFitWidth(true);
}

void HorizontalEpisodeHeaderCollectionViewCell::arrangeViews() {
  using Axis = UIStackView::Axis;
  using Alignment = UIStackView::Alignment;
  const auto playRow = make<UIStackView>(Axis::horizontal, Alignment::center, isMac() ? betweenPlayButtonAndText : 12);
  addArrangedSubviews(*playRow, {primaryButton_, episodeHeaderEntitlementDisplay_});
  // The play row is nested in an outer stack, so that the outer one can turn vertical while the
  // play button and its text stay side by side.
  buttonStackView_ = make<UIStackView>(Axis::horizontal, Alignment::center, betweenButtons);
  buttonStackView_->addArrangedSubview(playRow);
  if (isMac()) {
    roundButtons_ = make<UIStackView>(Axis::horizontal, Alignment::center, betweenButtons);
    roundButtons_->setHidden(true);  // until there are some
    buttonStackView_->addArrangedSubview(roundButtons_);
  }

  const auto topSpacer = make<UIView>(), bottomSpacer = make<UIView>();  // the texts stand in the middle between them
  verticalStack_ = make<UIStackView>(Axis::vertical, Alignment::leading);
  // Custom spacings in this stack count from the last baseline of one text to the first baseline
  // of the next, which is what applySpacing expects.
  verticalStack_->setBaselineRelativeArrangement(true);
  addArrangedSubviews(*verticalStack_, {topSpacer, episodeHeaderSubtitle_, episodeTitle_, showSubtitleButton_,
                                        bottomSpacer, buttonStackView_});
  applySpacing();

  horizontalStack_ = make<UIStackView>(Axis::horizontal, Alignment::top, 40);
  horizontalStack_->setLayoutMarginsRelativeArrangement(true);
  // The 33 points at the bottom keep the texts and artwork clear of the separator, which is pinned
  // to the bottom of the content and not to this stack.
  horizontalStack_->setLayoutMargins({0, 0, 33, 0});
  addArrangedSubviews(*horizontalStack_, {artworkView_, verticalStack_});

  const auto content = contentView();
  const auto separator = make<SeparatorView>();
  content->setLayoutMargins({8, 0, 8, 0});
  addConstrainedSubviews(*content, {horizontalStack_, separator});
  const auto guide = content->layoutMarginsGuide();
  // Both constraints at highestBreakable give way when the cell has a height that does not suit
  // them. The column is at least as high as the artwork, and the two spacers share what the texts
  // leave over. The artwork takes at most 0.4 of the row: in a row 500 wide it gets 200. The
  // column aligns its views to the leading edge, so the button stack is pinned to the trailing
  // edge too; its width is then the room there is, not the room its buttons take, and
  // preferredLayoutAttributesFitting measures just that.
  NSLayoutConstraint::activate(
      {horizontalStack_->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       horizontalStack_->trailingAnchor().constraintEqualTo(guide->trailingAnchor()),
       horizontalStack_->topAnchor().constraintEqualTo(guide->topAnchor()),
       withPriority(horizontalStack_->bottomAnchor().constraintEqualTo(guide->bottomAnchor()), highestBreakable),
       separator->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       separator->trailingAnchor().constraintEqualTo(guide->trailingAnchor()),
       separator->bottomAnchor().constraintEqualTo(content->bottomAnchor(), -1),
       withPriority(primaryButton_->widthAnchor().constraintGreaterThanOrEqualToConstant(isMac() ? 175 : 200),
                    preferredButtonWidth),
       episodeHeaderSubtitle_->topAnchor().constraintGreaterThanOrEqualTo(verticalStack_->topAnchor()),
       buttonStackView_->topAnchor().constraintGreaterThanOrEqualTo(showSubtitleButton_->bottomAnchor(), 8),
       artworkView_->widthAnchor().constraintLessThanOrEqualTo(horizontalStack_->widthAnchor(),
                                                               widestHorizontalHeaderArtwork),
       verticalStack_->heightAnchor().constraintGreaterThanOrEqualTo(artworkView_->heightAnchor()),
       buttonStackView_->trailingAnchor().constraintEqualTo(verticalStack_->trailingAnchor()),
       withPriority(topSpacer->heightAnchor().constraintEqualTo(bottomSpacer->heightAnchor()), highestBreakable)});
}

void HorizontalEpisodeHeaderCollectionViewCell::applySpacing() {  // from baseline to baseline
  const auto traits = traitCollection();
  verticalStack_->setCustomSpacing(Dimension{{28, 32}}.value(traits), *episodeHeaderSubtitle_);
  // The link's baseline lies one line of the title below the title's last baseline, so it reads as
  // the title's next line. With a line height of 34, the distance is 34, however many lines the
  // title has.
  verticalStack_->setCustomSpacing(episodeTitle_->fontUseCase()->font(traits)->lineHeight(), *episodeTitle_);
}

void HorizontalEpisodeHeaderCollectionViewCell::traitCollectionDidChange(
    const std::optional<UITraitCollection>& previous) {
  UberCollectionViewCell::traitCollectionDidChange(previous);
  // Traits can change before the first configure, when there is no stack yet; arrangeViews applies
  // the spacing itself later.
  if (verticalStack_) applySpacing();
}

// In a narrow window of the Mac, the round buttons stand below the one that plays, whose title may be long.
UICollectionViewLayoutAttributes HorizontalEpisodeHeaderCollectionViewCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  if (roundButtons_) {
    // The width read below is only right after a layout pass with the current bounds.
    layoutIfNeeded();
    auto needed = primaryButton_->intrinsicContentSize().width + betweenPlayButtonAndText +
                  episodeHeaderEntitlementDisplay_->intrinsicContentSize().width;
    // Each round button brings one gap, because the first is set off from the play row and the
    // others from each other. With a play button of 175, a text of 100 and two round buttons of
    // 30, the sum is 175 + 14 + 100 + 2 * (30 + 10) = 369. A stack 380 wide stays a row; one 360
    // wide becomes a column.
    needed += CGFloat(headerButtons_.size()) * (GlyphButton::navBarSize.width + betweenButtons);
    const bool hasRoom = needed <= buttonStackView_->bounds().width();
    buttonStackView_->setAxis(hasRoom ? UIStackView::Axis::horizontal : UIStackView::Axis::vertical);
    buttonStackView_->setAlignment(hasRoom ? UIStackView::Alignment::center : UIStackView::Alignment::leading);
  }
  // Comes last, so that the base class works with the axis just chosen.
  return UberCollectionViewCell::preferredLayoutAttributesFitting(attributes);
}

void HorizontalEpisodeHeaderCollectionViewCell::applyModel(const Ref<EpisodeHeader>& model) {
  artworkView_->apply(model, model->showArtwork());
  episodeHeaderSubtitle_->apply(model);
  episodeTitle_->setText(model->title());
  const auto provider = model->providerAction();
  // Without a provider both title and action are empty, and setLink hides the link. Passing them
  // on regardless clears what a reused cell showed before.
  setLink(*showSubtitleButton_, provider ? provider->title() : std::nullopt, provider);
  primaryButtonController_->apply(*model);
  episodeHeaderEntitlementDisplay_->apply(model);
  showHeaderButtons(model->headerButtonItems());
}

bool HorizontalEpisodeHeaderCollectionViewCell::hasButton(const HeaderButtonItem& item) const {
  // Only the kind of button is compared, not its content. Outside the Mac the list stays empty, so
  // the answer is false there.
  return std::ranges::any_of(headerButtons_, [&](const auto& own) { return own.type.index() == item.type.index(); });
}

void HorizontalEpisodeHeaderCollectionViewCell::showHeaderButtons(const std::vector<HeaderButtonItem>& items) {
  // Returning early when the items are like those on show keeps the existing buttons, instead of
  // replacing them at each update of the model.
  if (!roundButtons_ || std::ranges::equal(headerButtons_, items, &HeaderButtonItem::isLike)) return;
  headerButtons_.clear();
  std::vector<Ref<UIView>> row;
  for (const auto& item : items) {
    const auto button = makeStandaloneButton(item, objectGraph_);
    // An item for which no button can be made is left out of headerButtons_ too, so that hasButton
    // and the width calculation count just the buttons in the row.
    if (!button) continue;
    button->setTranslatesAutoresizingMaskIntoConstraints(false);
    NSLayoutConstraint::activate(sizeConstraints(*button, GlyphButton::navBarSize));
    row.push_back(button);
    headerButtons_.push_back(item);
  }
  // A hidden view takes no room or gap in a stack. This has to come before the next line, which
  // moves the row away.
  roundButtons_->setHidden(row.empty());
  roundButtons_->setArrangedSubviews(std::move(row));
}

}
