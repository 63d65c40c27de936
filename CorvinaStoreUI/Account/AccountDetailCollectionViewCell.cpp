/*
 * Measures and lays out one row of the account page: an image, a title with a subtitle below, a
 * detail text and an accessory at the far end, and dividers. apply stores the row and fills the
 * subviews, then asks for a layout, which reads the stored row again to place them. estimatedSize
 * answers for the height without a cell, so the rules it shares with layoutSubviews, such as
 * spacing, baselines and numbers of lines, come from the helpers at the top and must change for
 * both together.
 */
#include "CorvinaStoreUI/Account/AccountDetailCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelUI/Separator.h"
#include "AppFamily/KestrelUI/TextMeasurable.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Shelves/DividerView.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Used in estimatedSize and in layoutSubviews alike; the texts wrap at the same width in both just
// as long as the two subtract the same spaces.
constexpr CGFloat spaceAfterAccountImage = 16, spaceBeforeAccountAccessory = 16;

FontUseCase accountTitleFont() { return IdiomSpecificFontUseCase::bodyTextStyle(); }
FontUseCase accountSubtitleFont() { return IdiomSpecificFontUseCase::footnoteTextStyle(); }

// Each is the distance of a baseline to what stands above or below it.
CGFloat accountTitleBaseline(const UITraitCollection& traits) {
  return Dimension{30, accountTitleFont()}.value(traits);
}
CGFloat belowAccountTitle(const UITraitCollection& traits) { return Dimension{18, accountTitleFont()}.value(traits); }
CGFloat accountSubtitleBaseline(const UITraitCollection& traits) {
  return Dimension{20, accountSubtitleFont()}.value(traits);
}
CGFloat belowAccountSubtitle(const UITraitCollection& traits) {
  return Dimension{20, UIFontTextStyle::subheadline}.value(traits);
}

// Shared by measuring and layout. At accessibility sizes the title may take 3 lines in any case;
// otherwise it has 1 line above a subtitle and 2 without one, and an empty subtitle counts as
// none.
int accountTitleLines(const AccountRow& row, const UITraitCollection& traits) {
  if (isAccessibilityCategory(traits.preferredContentSizeCategory)) return 3;
  return row.subtitle.value_or("").empty() ? 2 : 1;
}

}

CGSize AccountDetailCollectionViewCell::estimatedSize(CGSize fitting, const UIEdgeInsets& layoutMargins,
                                                      const AccountRow& row, const UITraitCollection& traits) {
  const auto image = row.image ? row.image->size() : CGSize();
  // What is left for the texts. In a width of 390 with margins of 16, an image 40 wide and an
  // accessory 8 wide, that is 390 - 32 - 56 - 24 = 278.
  auto width = fitting.width - layoutMargins.left - layoutMargins.right;
  if (row.image) width -= image.width + spaceAfterAccountImage;
  if (row.accessory) width -= row.accessory->imageSize().width + spaceBeforeAccountAccessory;
  // The distance from the first baseline to the last, which is 0 for a single line: a height of 20
  // less 15 above the baseline and 5 below. A second line of 20 makes it 20. A missing text adds
  // nothing.
  const auto fromFirstToLastBaseline = [&](const std::optional<std::string>& text, const FontUseCase& font, int lines) {
    if (!text) return 0.0;
    const auto measured = measure(*text, font.font(traits), {width, fitting.height}, lines, traits);
    return measured.height - measured.firstBaseline - measured.descent;
  };
  auto texts = layoutMargins.top + accountTitleBaseline(traits) +
               fromFirstToLastBaseline(row.title, accountTitleFont(), accountTitleLines(row, traits));
  // Below the title comes either the baseline of the subtitle and the room under it, or just the
  // room under the title.
  texts += row.subtitle ? accountSubtitleBaseline(traits) + belowAccountSubtitle(traits) : belowAccountTitle(traits);
  // Every row has a divider at the bottom, and the first has one at the top as well.
  const auto dividers = (row.isFirst ? 2 : 1) * Separator::thickness(traits);
  const auto height = std::max(texts, image.height) + dividers + layoutMargins.top + layoutMargins.bottom;
  return {fitting.width, roundedToScaleOf(height, traits, FloatingPointRoundingRule::up)};
}

// Creates the subviews that every row may need; apply hides or empties those a row doesn't use.
// The accessory is missing here, as its view depends on the row. Margins start at zero and are set
// from outside before the cell is shown.
void AccountDetailCollectionViewCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  setLayoutMargins({});
  setBackgroundColor(UIColor::secondarySystemGroupedBackground());
  setBackgroundConfiguration(UIBackgroundConfiguration::listPlainCell());  // over it while a finger is down
  imageView_ = make<ArtworkView>(CGRect{});
  imageView_->setContentMode(ContentMode::scaleAspectFit);
  imageView_->setStyle(ArtworkStyle::round);
  titleLabel_ = make<DynamicTypeLabel>(accountTitleFont(), 2);
  subtitleLabel_ = make<DynamicTypeLabel>(accountSubtitleFont(), 1);
  detailLabel_ = make<DynamicTypeLabel>(accountTitleFont(), 1);
  for (const auto& label : {subtitleLabel_, detailLabel_}) label->setTextColor(UIColor::secondaryLabel());
  topDivider_ = make<DividerView>(CGRect{});
  bottomDivider_ = make<DividerView>(CGRect{});
  addSubviews(*contentView(), {imageView_, titleLabel_, subtitleLabel_, detailLabel_, topDivider_, bottomDivider_});
}

void AccountDetailCollectionViewCell::apply(const AccountRow& row) {
  // Compared before row_ is overwritten, or the two would always be equal.
  const bool hasOtherAccessory = row_.accessory != row.accessory;
  row_ = row;
  imageView_->setImage(row.image);
  imageView_->setHidden(!row.image);
  titleLabel_->setText(row.title);
  using TitleColor = AccountRow::TitleColor;
  // A tinted title gets the plain label colour here, and the next line lets it follow the tint
  // instead.
  titleLabel_->setTextColor(row.titleColor == TitleColor::secondary ? UIColor::secondaryLabel() : UIColor::label());
  titleLabel_->setTextColorFollowsTintColor(row.titleColor == TitleColor::tint);
  subtitleLabel_->setText(row.subtitle);
  detailLabel_->setText(row.detail);
  topDivider_->setHidden(!row.isFirst);
  // An equal accessory keeps its view, so filling a cell again with a similar row doesn't rebuild
  // it. Otherwise the old view leaves the cell before the new one enters, if there is one.
  if (hasOtherAccessory) {
    if (accessoryView_) accessoryView_->removeFromSuperview();
    accessoryView_ = row.accessory ? row.accessory->makeView() : nullptr;
    if (accessoryView_) contentView()->addSubview(accessoryView_);
  }
  // Positions depend on the image, accessory and texts of the row, so the old frames no longer
  // fit.
  setNeedsLayout();
}

void AccountDetailCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  const auto traits = traitCollection();
  const auto margins = directionalLayoutMargins();
  const auto area = bounds().inset(layoutMargins());
  // Takes x from the leading edge; leadingRect turns it into a frame for the direction of this
  // view. The code below can thus reckon from start to end without asking for the direction.
  const auto place = [&](UIView& view, CGFloat x, CGFloat y, CGSize size) {
    view.setFrame(leadingRect({{x, y}, size}, *this));
  };
  // Both ends move inwards as image and accessory take their places, and the texts share what lies
  // between.
  auto start = margins.leading, end = bounds().width() - margins.trailing;
  if (row_.image) {
    const auto size = row_.image->size();
    place(*imageView_, start, area.midY() - size.height / 2, size);
    start += size.width + spaceAfterAccountImage;
  }
  if (accessoryView_) {
    const auto size = accessoryView_->sizeThatFits(area.size);
    place(*accessoryView_, end - size.width, bounds().midY() - size.height / 2, size);
    end -= size.width + spaceBeforeAccountAccessory;
  }

  const auto fitting = [&](const UIView& view, CGFloat width) {
    const auto size = view.sizeThatFits({width, area.height()});
    // Limits the width to the room offered, even if the view asks for more. In a very narrow cell
    // the room may be negative, and the width is then 0.
    return CGSize{std::min(size.width, std::max<CGFloat>(width, 0)), size.height};
  };
  const int lines = accountTitleLines(row_, traits);
  // Set before the title is measured below, since the number of lines and the way of breaking
  // decide its size.
  titleLabel_->setNumberOfLines(lines);
  titleLabel_->setLineBreakMode(lines == 1 ? NSLineBreakMode::byTruncatingTail : NSLineBreakMode::byWordWrapping);
  const auto title = fitting(*titleLabel_, end - start), subtitle = fitting(*subtitleLabel_, end - start);
  // Places the title by its baseline, not its top: with the area at 10, a distance of 30 and a
  // first baseline 15 below the label's top, the label starts at 25.
  const auto top = area.minY() + accountTitleBaseline(traits) - titleLabel_->firstBaselineFromTop();
  place(*titleLabel_, start, top, title);
  // Reads where the last line of the title lies, so the title must have its frame by now. A title
  // of several lines pushes the subtitle down.
  const auto subtitleBaseline = titleLabel_->lastBaselineMaxY() + accountSubtitleBaseline(traits);
  place(*subtitleLabel_, start, subtitleBaseline - subtitleLabel_->firstBaselineFromTop(), subtitle);
  // The detail comes last and gets what the wider of the two texts leaves over, so it is the first
  // to shrink when room is short.
  const auto textEnd = start + std::max(title.width, subtitle.width) + spaceBeforeAccountAccessory;
  const auto detail = fitting(*detailLabel_, end - textEnd);
  // Ends at the trailing side and shares the top of the title; as both use the same font, their
  // first baselines meet.
  place(*detailLabel_, end - detail.width, top, detail);
  placeDividers();
}

void AccountDetailCollectionViewCell::placeDividers() {
  const auto traits = traitCollection();
  topDivider_->setFrame(Separator{Separator::Position::top}.frame(bounds(), traits));
  // The divider of the last row spans the whole width, while the others start at the leading
  // margin: with a margin of 16 and a width of 390, the line is 374 wide.
  const auto start = row_.isLast ? 0 : directionalLayoutMargins().leading;
  const auto below = Separator{Separator::Position::bottom}.frame(bounds(), traits);
  bottomDivider_->setFrame(leadingRect({{start, below.minY()}, {below.width() - start, below.height()}}, *this));
}

}
