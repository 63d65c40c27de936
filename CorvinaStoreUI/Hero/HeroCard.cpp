/*
 * Builds the card that heroes share and the parts they put into it. heroCard() stacks the
 * background, then a column with the front picture or the name above the chin, and wraps both in a
 * container with rim, edge and shadow. One variant goes to all these layers, so that picture, fade
 * and tint agree. The chin gets the variant's colour as its tint, which views inside it can read
 * from the environment.
 */
#include "CorvinaStoreUI/Hero/HeroCard.h"

#include <utility>
#include <variant>

#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Hero/HeroBackground.h"
#include "CorvinaStoreUI/Hero/HeroBorder.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "CorvinaStoreUI/Hero/HeroSupplementalArtworkView.h"
#include "CorvinaStoreUI/Playback/PlayButtonWrapper.h"
#include "CorvinaStoreUI/Primitives/PriorityFlexibleHStackLayout.h"
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

// The texts and buttons, on ground into which the picture above fades.
struct HeroChinModifier {
  HeroBackgroundVariant variant;
  Environment<CellSizeKey> cellSize{};

  // The fade reaches up over the picture, and one point down over the solid colour, so that no seam shows.
  View ground() const {
    // With a cover the background is already plain colour, so there is nothing to fade.
    if (std::holds_alternative<HeroBackgroundVariant::ShowArtwork>(variant.artwork)) return {};
    constexpr CGFloat overlap = 1;
    const auto height = cellSize().height;
    const AnyGradient fade{.colors = {variant.ivoColor.opacity(0), variant.ivoColor},
                           .locations = {0, 1},
                           .interpolations = {{0.42, 0, 0.58, 1}}};
    const RoundedRectangle solid({.bottomLeft = heroCornerRadius, .bottomRight = heroCornerRadius});
    // In a cell 400 high the fade is 65 high and begins 47 above the chin. It thus ends at 18
    // inside it, and the solid part starts at 17.
    return VStack(
        HorizontalAlignment::center, -overlap,
        {Rectangle().fill(fade).frame({.height = 0.16 * height + overlap}).padding(Edge::top, overlap - 0.12 * height),
         solid.fill(variant.ivoColor)});
  }
  View body(const View& content) const {
    // The negative insets cancel the padding that follows, so the ground reaches the card's edges
    // while the texts keep their distance. The ground must therefore be attached before that
    // padding.
    return content.background(ground().padding({0, -heroInset, -heroInset, -heroInset}))
        .padding({0, heroInset, heroInset, heroInset})
        .modifier(shrinkFrame(0.44 * cellSize().height));
  }
};

struct HeroContainerModifier {  // the edge and the shadow around the whole
  std::optional<std::string> borderString{};
  Environment<ColorSchemeKey> colorScheme{};
  Environment<PixelLengthKey> pixelLength{};

  View body(const View& content) const {
    // A hairline of one pixel, light in dark mode and dark otherwise. It is laid on after the rim
    // and so runs over it.
    const auto edge = colorScheme() == ColorScheme::dark ? Color::white(1, 0.2) : Color::white(0, 0.08);
    return content.modifier(HeroBorder(borderString))
        .contentShape(heroShape())
        .overlay(heroShape().stroke(edge, {.width = pixelLength()}))
        .background(heroShape().shadow(Color::white(0, 0.3), 20, 0, 15).padding(15))  // the shape itself is hidden
        .accessibilityIgnoresInvertColors(true);
  }
};

// Stands in for the picture when there is none. It takes all the height that is left, which keeps
// the chin at the bottom.
View heroName(const std::string& name) {
  constexpr CGFloat belowBadge = 28;
  return View(Text(name))
      .font(Font::title3().bold())
      .foregroundStyle(Color::white())
      .padding({belowBadge, heroInset, heroInset, heroInset})
      .frame({.maxWidth = infinity, .maxHeight = infinity, .alignment = Alignment::topLeading})
      .accessibilityHidden(true);  // the background says it
}

}

View heroCard(const HeroBackgroundVariant& variant, const std::string& title, const View& chin,
              std::optional<std::string> badge) {
  // Whatever the background holds is replaced by the title for screen readers. The container then
  // combines it with the chin's texts, so that the card is read as one element.
  const auto background =
      View(HeroBackground{variant}).accessibilityElement(AccessibilityChildBehavior::ignore).accessibilityLabel(title);
  const auto front = VStack(HorizontalAlignment::leading, 0,
                            {variant.hasPicture() ? View(HeroSupplementalArtworkView{variant}) : heroName(title),
                             chin.tint(variant.ivoColor).modifier(HeroChinModifier{variant})});
  return ZStack(Alignment::bottomLeading, {background, front})
      .modifier(HeroContainerModifier{std::move(badge)})
      .accessibilityElement(AccessibilityChildBehavior::combine);
}

View heroButtonRow(View playButton, View other) {
  // Only the play button is marked as wanting the extra space; the other view isn't.
  return LayoutView(PriorityFlexibleHStackLayout{heroCompactSpacing},
                    {playButton.layoutValue<PriorityFlexibleLayoutWantsExtraSpace>(true), std::move(other)});
}

View heroPlayButton(std::optional<PlayButtonData> data, const Ref<BaseObjectGraph>& graph) {
  // The outsets are negative, so as padding they let the button reach beyond its place in the
  // layout: 14 above, 16 below and on the leading side, 8 towards its neighbour.
  return View(PlayButtonWrapper{std::move(data), PlayButton::Theme::onHero, graph, heroOutsets}).padding(heroOutsets);
}

ShelfCell heroShelfCell() {
  // A column 300 wide gives a card 400 high.
  return {.layout = ShelfGrid{.columns = Grid::d, .cellHeight = {.fractionOfWidth = 4.0 / 3}},
          .contextMenuPreviewParameters = &heroPreviewParameters};
}

}
