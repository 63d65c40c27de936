/*
 * Shows a review as a card that folds a long text, in a shelf or in an overflow. A shelf calls
 * configure and applyModel, an overflow calls size and apply, and both ways end in
 * updateBodyNumberOfLines, which sets how much of the body may show. cellLayout then places the
 * labels by their baselines and decides whether "more" is needed. The tap action and the
 * accessibility traits read that decision from more_, so they are right only after a layout.
 * Whether a review is unfolded is kept in the model, which lets it survive a reload of the cell.
 */
#include "CorvinaStoreUI/Reviews/ModernProductReviewCollectionViewCell.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FadeInDynamicTypeButton.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Foundation/Locale.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

// The top is 0 because the texts are placed by baselines that already count from the edge of the
// card.
constexpr UIEdgeInsets reviewCardInsets{0, 20, 20, 20};

struct ReviewCardBaselines {  // from the top of the card; that of the text is its first one
  CGFloat title = 0, date = 0, username = 0, body = 0;
};
// Each distance scales with the font of its own text and is added to the ones above. Unscaled, the
// date stands at 27, the username at 27 + 22 = 49 and the body at 49 + 30 = 79; the title shares
// the 27 but follows its own font, so the two may part when scaled.
ReviewCardBaselines reviewCardBaselines(const UITraitCollection& traits) {
  const auto space = [&](CGFloat length, const FontUseCase& font) { return Dimension{length, font}.value(traits); };
  const auto date = space(27, UseCase::reviewDate());
  const auto username = date + space(22, UseCase::reviewUsername());
  return {space(27, UseCase::reviewTitle()), date, username, username + space(30, UseCase::paragraph())};
}
CGFloat spaceBelowReview(const UITraitCollection& traits) { return Dimension{20, UseCase::paragraph()}.value(traits); }

int collapsedReviewLines(const UITraitCollection& traits) { return isMac(traits) ? 4 : 7; }
CGFloat collapsedReviewHeight(const UITraitCollection& traits) {
  const auto font = UseCase::paragraph().font(traits);
  // The baseline of the body already accounts for the first line, so seven lines add six line
  // distances and the four on a Mac add three.
  const auto belowTheFirstLine = (font->lineHeight() + font->leading()) * (collapsedReviewLines(traits) - 1);
  return std::ceil(reviewCardBaselines(traits).body + belowTheFirstLine + spaceBelowReview(traits));
}

// Returns null for a model of another kind, after logging it; callers must check before they use
// it.
Ref<Review> reviewIn(const Ref<ExpressibleByJSON>& model) {
  auto review = as<Review>(model);
  if (!review)
    MCRLog("Model-ModelView mismatch: " + typeName<ModernProductReviewCollectionViewCell>() + " expects " +
               typeName<Review>() + ", received " + describe(model),
           LogType::fault);
  return review;
}

}

ShelfCell ModernProductReviewCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation& of,
                                                           const UITraitCollection& traits) {
  const bool isList = of.itemKind == ModernShelf::ItemKind::reviewsList;
  // The collapsed height is just an estimate here, since cellLayout gives the real one: an
  // unfolded review is taller, and a short one in a list is lower.
  return {.layout = ShelfGrid{.columns = isList ? Grid::staticNumberOfColumns(1) : Grid::a,
                              .cellHeight = {.absolute = collapsedReviewHeight(traits)},
                              .usesEstimatedHeight = true,
                              .growsSideways = true}};
}

void ModernProductReviewCollectionViewCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  title_ = make<DynamicTypeLabel>(UseCase::reviewTitle(), 1);
  rating_ = make<ReviewRatingView>(CGRect{});
  rating_->setStarSize(StarSize::xSmall);
  date_ = make<DynamicTypeLabel>(UseCase::reviewDate(), 1);
  username_ = make<DynamicTypeLabel>(UseCase::reviewUsername(), 1);
  for (const auto& label : {date_, username_}) label->setTextColor(UIColor::lightGray());
  // Starts without a limit of lines; updateBodyNumberOfLines sets one as soon as a model is
  // applied.
  body_ = make<DynamicTypeLabel>(UseCase::paragraph(), 0);
  if (Locale::current().language() == "zh") body_->setTextAlignment(NSTextAlignment::justified);
  more_ = make<FadeInDynamicTypeButton>(UseCase::paragraph(), nullptr);
  more_->setTitle(localizedString("ACTION_MORE"), UIControl::State::normal);
  more_->setUserInteractionEnabled(false);
  addSubviews(*contentView(), {title_, rating_, date_, username_, body_, more_});

  contentView()->setCornerRadius(isMac(traitCollection()) ? CardCorners::reviewOnMac : CardCorners::review);
  contentView()->setClipsToBounds(true);  // while it unfolds
  showGround();
  setAccessibilityElement(true);
  // The label is put together when it is asked for, so it speaks of the review shown then and
  // needs no update in applyModel.
  setAccessibilityLabelBlock(weakly(this, &ModernProductReviewCollectionViewCell::spokenReview));
}

// A card differs from what it lies on.
void ModernProductReviewCollectionViewCell::showGround() {
  const auto& below = presentation_.background;
  const bool liesOnSecondary = below && below->kind == ModernShelf::Background::Kind::secondary;
  const auto color = liesOnSecondary ? UIColor::tertiarySystemBackground() : UIColor::secondarySystemBackground();
  contentView()->setBackgroundColor(color);
  // The button lies over the end of the last line, so it needs the colour of the card to cover the
  // text beneath it.
  more_->setBackgroundColor(color);
}

std::uint32_t ModernProductReviewCollectionViewCell::accessibilityTraits() const {
  // A review that is shown whole has nothing to open and is read as plain text.
  return more_->isHidden() ? UIAccessibilityTraits::staticText : UIAccessibilityTraits::button;
}
std::optional<std::string> ModernProductReviewCollectionViewCell::spokenReview() const {
  if (!review_) return std::nullopt;
  return spokenTexts({review_->title(), spokenStarCount(review_->rating()), review_->dateText(),
                      review_->reviewerName(), review_->body()});
}

// In a shelf

void ModernProductReviewCollectionViewCell::configure(const ModernShelf::ItemPresentation& presentation,
                                                      const Ref<BaseObjectGraph>& objectGraph) {
  presentation_ = presentation;
  dependencyGraph_ = objectGraph;
  showGround();
}

void ModernProductReviewCollectionViewCell::applyModel(const Ref<Review>& model) {
  // Has to be set before updateBodyNumberOfLines runs below, which asks the review whether it is
  // unfolded.
  review_ = model;
  title_->setText(model->title());
  date_->setText(model->dateText());
  username_->setText(model->reviewerName());
  body_->setText(model->body());
  rating_->setRating(model->rating());
  updateBodyNumberOfLines();
}

void ModernProductReviewCollectionViewCell::setReloadHandler(const ModernShelf::ItemPresentation&, Block handler) {
  reload_ = std::move(handler);
}

Ref<Action> ModernProductReviewCollectionViewCell::selectionAction() {
  // The cases go from the general to the narrow: nothing to act on, nothing cut off, a wide page,
  // a narrow page. A null result means that the cell has no action of its own.
  if (!review_ || !reload_) return nullptr;
  // With the whole text in view the tap is still taken, by an action that does nothing. This also
  // holds after unfolding, as "more" is hidden then.
  if (more_->isHidden()) return make<ClosureAction>(std::nullopt, [](const Any&) {});
  if (!isCompact(traitCollection())) {
    // The overflow gets a new cell from this function rather than the one in the shelf, and can't
    // be made without an object graph.
    const auto makeCell = [](CGRect frame) { return make<ModernProductReviewCollectionViewCell>(frame); };
    return dependencyGraph_ ? make<OverflowAction>(review_, makeCell, dependencyGraph_) : nullptr;
  }
  // Only a review in the list that permits it is meant to unfold in place. One that stays folded
  // but has no click action to hand over to unfolds as well, so that the tap isn't lost.
  const bool staysFolded = presentation_.itemKind != ModernShelf::ItemKind::reviewsList || !review_->mayExpandInPlace();
  if (staysFolded && review_->clickAction()) return nullptr;  // which leads to all of them
  // The cell may show something else by the time this runs.
  return make<ClosureAction>(std::nullopt, [review = review_, reload = reload_](const Any&) {
    // The state must change before the reload, because the reload applies the model again and
    // reads the number of lines from it.
    review->toggleExpanded();
    reload();
  });
}

void ModernProductReviewCollectionViewCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  setHidden(false);  // as it is while an overflow stands for it
}

// In an overflow

CGSize ModernProductReviewCollectionViewCell::size(const Ref<ExpressibleByJSON>& model,
                                                   const PageTraitEnvironment& page, CGSize fitting) {
  const auto review = reviewIn(model);
  if (!review) return {};
  const auto traits = page.traitCollection();
  const auto margins = page.pageMarginInsets();
  const auto textWidth = std::max<CGFloat>(fitting.width - reviewCardInsets.left - reviewCardInsets.right, 0);
  const auto text = textHeight(review->body().value_or(""), textWidth, UseCase::paragraph().font());
  const auto step = spaceBelowReview(traits);
  // The text and the margins are rounded to whole steps, so the height changes in steps and not by
  // single points. With a step of 20, a text of 134 and margins of 20 in all, 154 / 20 = 7.7
  // becomes 8 steps, or 160; with the unscaled 79 above and 20 below that makes 259.
  return {fitting.width, reviewCardBaselines(traits).body + reviewCardInsets.bottom +
                             step * std::round((text + margins.top + margins.bottom) / step)};
}

void ModernProductReviewCollectionViewCell::apply(const Ref<ExpressibleByJSON>& model, bool, bool isInOverflow) {
  // Set before the model is applied, since the number of lines depends on it.
  isInOverflow_ = isInOverflow;
  if (isInOverflow) contentView()->setCornerRadius(0);  // the panel has its own
  if (const auto review = reviewIn(model)) applyModel(review);
}

// Layout

void ModernProductReviewCollectionViewCell::updateBodyNumberOfLines() {
  // An unfolded review counts as such only in a compact width; where the page gets wider it folds
  // again, and its tap opens the overflow instead.
  const bool showsAll = isInOverflow_ || (isCompact(traitCollection()) && review_ && review_->isExpanded());
  body_->setNumberOfLines(showsAll ? 0 : collapsedReviewLines(traitCollection()));
  setNeedsLayout();
}

void ModernProductReviewCollectionViewCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewCell::traitCollectionDidChange(previous);
  // A change of traits can alter both the width class and the number of lines in a folded text, so
  // both are worked out again.
  updateBodyNumberOfLines();
}

CGFloat ModernProductReviewCollectionViewCell::bodyHeight(CGFloat width, int numberOfLines) const {
  return textHeight(body_->text().value_or(""), width, body_->font(), numberOfLines);
}

std::optional<CellLayout> ModernProductReviewCollectionViewCell::cellLayout() {
  constexpr CGFloat spacing = 8;
  const auto left = reviewCardInsets.left, right = contentView()->bounds().width() - reviewCardInsets.right;
  const auto width = std::max<CGFloat>(right - left, 0);
  const auto baselines = reviewCardBaselines(traitCollection());
  const auto place = [&](UIView& view, CGFloat start, CGFloat baseline, CGSize size) {
    // Only the x of leadingRect is used, which is why the height passed in is 0; the baseline
    // settles the vertical place.
    placeByBaseline(view, {leadingRect({start, 0, size.width, 0}, *contentView()).minX(), baseline}, size);
  };
  // The date and the stars are whole, what stands beside them is cut.
  const auto fitting = [](const UIView& view, CGFloat width) {
    const auto size = view.sizeThatFits({width, 0});
    // What is left of the width can be negative in a narrow card. The inner max keeps the upper
    // bound from falling below 0, which std::clamp requires.
    return CGSize{std::clamp<CGFloat>(size.width, 0, std::max<CGFloat>(width, 0)), size.height};
  };
  // Measured first, because the title and the username get what these leave. In a card 340 wide
  // the texts have 300; a date of 80 starts at 240, and the title gets 300 - 80 - 8 = 212 and ends
  // by 232.
  const auto date = fitting(*date_, width), stars = fitting(*rating_, width);
  place(*date_, right - date.width, baselines.date, date);
  place(*title_, left, baselines.title, fitting(*title_, width - date.width - spacing));
  // The stars have no baseline of their own, so their lower edge stands on that of the username.
  rating_->setFrame(leadingRect({{left, baselines.username - stars.height}, stars}, *contentView()));
  const auto username = fitting(*username_, width - stars.width - spacing);
  place(*username_, right - username.width, baselines.username, username);

  const auto height = bodyHeight(width, body_->numberOfLines());
  place(*body_, left, baselines.body, {width, height});
  // If the limited text is as high as the unlimited one, nothing was cut. A limit of 0 makes both
  // equal, so "more" is hidden in an unfolded review and in an overflow.
  more_->setHidden(height >= bodyHeight(width, 0));
  using FadeIn = FadeInDynamicTypeButton::FadeInPosition;
  const auto more = more_->sizeThatFits({});
  const LanguageAwareString text{
      {body_->text().value_or(""), TextAttributes{{NSAttributedStringKey::font, body_->font()}}}};
  // The side depends on where the text itself ends and not just on the direction of the interface,
  // as a review may be written in another language.
  const bool isMoreAtLeft =
      endsAtLeft({text, body_->numberOfLines(), width, more.width}, effectiveUserInterfaceLayoutDirection());
  more_->setFadeInPosition(isMoreAtLeft ? FadeIn::right : FadeIn::left);
  // Needs the body in its final place, since its last baseline is read here. The x is a real left
  // or right edge, so it goes past the mirroring that place does.
  placeByBaseline(*more_, {isMoreAtLeft ? left : right - more.width, body_->lastBaselineMaxY()}, more);
  const bool isCard = presentation_.orientation == ModernShelf::ItemPresentation::Orientation::horizontal;
  // Cards in a row share one height however short their text is. A body without a limit is left
  // out, as it has to take the height it needs.
  if (isCard && body_->numberOfLines() > 0) return CellLayout{.height = collapsedReviewHeight(traitCollection())};
  // The baseline less the ascender is the top of the body. With a baseline of 79, an ascender of
  // 15 and a text of 60 that gives 64 + 60 + 20 = 144.
  return CellLayout{.height = std::ceil(baselines.body - body_->font()->ascender() + height + reviewCardInsets.bottom)};
}

}
