/*
 * Lays out square covers in columns around the centre of a strip. The number of covers, the width
 * class and the referral flag choose a pattern of cover numbers, init makes one tile for each
 * number, and layoutSubviews sizes the tiles from the strip's height. The same test, isShownFor,
 * decides whether there are tiles and whether the strip has any height, so callers can ask it
 * before the view exists.
 */
#include "CorvinaStoreUI/Upsell/UpsellShowGridView.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat showGridSpacing = 8;

struct ShowGridPattern {  // the first cover is the one in the middle
  std::size_t leastCovers = 0;
  std::vector<UpsellShowGridView::Column> columns{};
};

// Within each list the patterns run from most covers to fewest, because columns takes the first
// that fits. The numbers in a pattern stay below its leastCovers, which keeps the lookup in init
// within the artworks; a new pattern must keep to both rules.
const std::vector<ShowGridPattern>& showGridPatterns(bool isWide, bool hasReferralShow) {
  static const auto& wide = *new std::vector<ShowGridPattern>{
      {7, {{6}, {4}, {1}, {0}, {2}, {3}, {5}}}, {5, {{4}, {1}, {0}, {2}, {3}}}, {3, {{1}, {0}, {2}}}, {2, {{0}, {1}}}};
  static const auto& withReferralShow = *new std::vector<ShowGridPattern>{{9, {{6, 8}, {1, 2}, {0}, {3, 4}, {5, 7}}},
                                                                          {7, {{6}, {1, 2}, {0}, {3, 4}, {5}}},
                                                                          {3, {{1}, {0}, {2}}},
                                                                          {2, {{0}, {1}}}};
  static const auto& narrow = *new std::vector<ShowGridPattern>{
      {10, {{6, 8}, {2, 4}, {0, 1}, {3, 5}, {7, 9}}}, {3, {{1}, {0}, {2}}}, {2, {{0}, {1}}}};
  return isWide ? wide : hasReferralShow ? withReferralShow : narrow;
}

}

// Covers beyond the pattern's count go unused: 8 covers on a wide page take the pattern for 7, and
// number 7 is left out. None or one gives no columns.
std::vector<UpsellShowGridView::Column> UpsellShowGridView::columns(std::size_t covers, bool isWide,
                                                                    bool hasReferralShow) {
  for (const auto& pattern : showGridPatterns(isWide, hasReferralShow))
    if (covers >= pattern.leastCovers) return pattern.columns;
  return {};
}

bool UpsellShowGridView::isShownFor(const UpsellInformation& information) {
  return !Platform::current().isSmallPhone && information.showGridArtworks().size() > 1;
}

void UpsellShowGridView::init(const UpsellInformation& information, const Ref<ArtworkLoader>& artworkLoader,
                              SizeClass sizeClass) {
  UIView::init();
  setClipsToBounds(true);
  // The height set below may be half the width inside the margins, so the margins have to be those
  // of the surrounding page: 390 points wide with 24 at each side gives (390 - 48) / 2 = 171.
  setPreservesSuperviewLayoutMargins(true);
  const bool isWide = sizeClass.isWideHorizontal();
  const auto height = !isShownFor(information) ? heightAnchor().constraintEqualToConstant(0)
                      : isMac()                ? heightAnchor().constraintEqualToConstant(56)
                      : isWide                 ? heightAnchor().constraintEqualToConstant(90)
                               : heightAnchor().constraintEqualTo(layoutMarginsGuide()->widthAnchor(), 0.5);
  // Not quite required, so that on a low window this height breaks before those of the plans and
  // the title bar.
  withPriority(height, upsellPictureHeight)->setActive(true);
  if (!isShownFor(information)) return;

  const auto fade = make<GradientView>();
  const auto background = UIColor::systemBackground();
  fade->setGradient(Gradient{.colors = {background->withAlphaComponent(0), background}});
  // Added before the tiles and therefore behind them.
  addFillingSubview(*this, fade);
  const auto& artworks = information.showGridArtworks();
  for (const auto& column : columns(artworks.size(), isWide, information.showGridArtworksHasReferralShow())) {
    auto& tiles = columns_.emplace_back();
    for (const auto number : column) tiles.push_back(makeTile(artworks[number], *artworkLoader));
  }
}

Ref<ArtworkView> UpsellShowGridView::makeTile(const ArtworkModel& artwork, ArtworkLoader& artworkLoader) {
  const auto tile = make<ArtworkView>();
  tile->setClipsToBounds(true);  // pictures of another shape
  tile->setBackgroundColor(artwork.backgroundColor ? artwork.backgroundColor : Theme::secondaryBackgroundColor());
  tile->setStyle(ArtworkStyle::roundedRect);
  tile->setBorderWidth(1);
  tile->setBorderColor(UIColor::white(0, 0.08));
  showAlignedArtwork(artwork, {200, 200}, ArtworkAlignment::bottom, ArtworkAspectRule::aspectFill, tile, artworkLoader);
  addSubview(tile);
  return tile;
}

void UpsellShowGridView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto height = bounds().height();
  // A column of two shares the height with one gap: at 171 points its covers measure (171 - 8) / 2
  // = 81.5, while a single one has the full 171. The lower limit of 0 matters when the height is
  // less than the gap.
  const auto side = [&](const auto& column) {
    return std::max((height - (column.size() - 1) * showGridSpacing) / column.size(), 0.0);
  };
  // Starting one gap below zero makes up for the gap that the loop adds after the last column.
  // Seven single covers at height 90 take 7 * 90 + 6 * 8 = 678 points.
  auto width = -showGridSpacing;
  for (const auto& column : columns_) width += side(column) + showGridSpacing;
  // Negative when the columns are wider than the view, which cuts off both ends equally: 678
  // points in 600 start at -39.
  auto x = (bounds().width() - width) / 2;
  for (const auto& column : columns_) {
    const auto length = side(column);
    for (std::size_t row = 0; row < column.size(); row++)
      column[row]->setFrame(leadingRect({x, row * (length + showGridSpacing), length, length}, *this));
    x += length + showGridSpacing;
  }
}

}
