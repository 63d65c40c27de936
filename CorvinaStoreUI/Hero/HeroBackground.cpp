/*
 * Draws the bottom layer of a hero, one way for each kind of picture that the variant can hold.
 * The two large kinds go through withArtwork(), which lays the picture over a rounded shape in the
 * variant's colour. A cover gets the colour alone, because HeroSupplementalArtworkView draws the
 * cover itself further in front. Sizes follow the cell size of the environment. Each way ends in
 * the debugging modifier, which leaves the view as it is unless its feature is on.
 */
#include "CorvinaStoreUI/Hero/HeroBackground.h"

#include <algorithm>
#include <variant>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Artwork/Artwork.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

View heroColorSwatch(const Ref<UIColor>& color) {
  // A missing colour gets a split square in faint white, so that it can be told from a colour that
  // was sent.
  return View(Image::systemName(color ? "square.fill" : "square.split.diagonal"))
      .font(Font::system(18))
      .foregroundStyle(color ? Color(color) : Color::white(1, 0.2));
}

struct HeroIvoColorDebugView {  // for those who judge which colours the catalogue sends
  std::optional<ArtworkModel> artwork{};
  View body(const View& content) const {
    if (!artwork || !isFeatureEnabled(Corvina::heroIvoColorDebugger)) return content;
    // From top to bottom: the background colour, then the text colours in the order of the
    // artwork.
    Children swatches{heroColorSwatch(artwork->backgroundColor)};
    for (const auto& color : artwork->textColors) swatches.push_back(heroColorSwatch(color));
    return content.overlay(VStack(HorizontalAlignment::center, 0, std::move(swatches)).offset(0, 28),
                           Alignment::topTrailing);
  }
};

}

View HeroBackground::withArtwork(const ArtworkModel& artwork, CGSize fittingImageSize, CGFloat rise) const {
  // The offset comes before frame and clip, so the picture moves within its window and not
  // together with it. The window ends one corner radius above the card's lower edge, where the
  // colour beneath takes over. The maximum keeps the height from going negative in a cell that has
  // no size yet.
  const auto picture = View(Artwork({.model = artwork, .fittingImageSize = fittingImageSize}))
                           .offset(0, -rise)
                           .frame({.width = cellSize().width,
                                   .height = std::max<CGFloat>(cellSize().height - heroCornerRadius, 0),
                                   .alignment = Alignment::top})
                           .clipShape(heroShape());
  // The fill stays one point inside the outline, so that it doesn't show as a line around the
  // picture.
  return ZStack(Alignment::top, {heroShape().fill(variant.ivoColor).padding(1), picture})
      .modifier(HeroIvoColorDebugView{artwork});
}

View HeroBackground::body() const {
  const auto [width, height] = cellSize();
  constexpr CGFloat enlargement = 1.44;  // of a picture that was made for wider places
  return match(
      variant.artwork,
      [&](const HeroBackgroundVariant::EpisodeArtwork& episode) {
        return withArtwork(episode.artwork, {width, width}, 0);
      },
      [&](const HeroBackgroundVariant::ShowUberArtwork& show) {
        // In a cell of 300 by 400 the picture is asked to fit 432 by 576 and is moved up by 40.
        return withArtwork(show.artwork, {enlargement * width, enlargement * height}, height / 10);
      },
      [&](const HeroBackgroundVariant::ShowArtwork& show) {
        return variant.ivoColor.clipShape(heroShape()).modifier(HeroIvoColorDebugView{show.artwork});
      });
}

}
