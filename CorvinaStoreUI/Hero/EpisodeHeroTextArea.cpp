/*
 * Stacks caption, title and summary over a hidden copy filled with long text. The copy sets the
 * size, so cards of equal width keep equal room however short their own texts are. Both go through
 * titleAndSummary and textStyles, which keeps their fonts and limits the same.
 */
#include "CorvinaStoreUI/Hero/EpisodeHeroTextArea.h"

#include <string>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Episodes/EpisodeCaption.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

EpisodeHeroTextArea::TextStyles EpisodeHeroTextArea::textStyles() const {
  // A cell exactly as wide as the limit already gets the large styles.
  const bool isLarge = cellSize().width >= leastWidthOfLargeHeroText;
  TextStyles styles{CUITextStyle::caption2.emph(),
                    (isLarge ? CUITextStyle::body : CUITextStyle::subhead).emph().tight(),
                    isLarge ? CUITextStyle::subhead : CUITextStyle::footnote};
  // At the smallest text size the title gives up the tight leading set above.
  if (dynamicTypeSize() == UIContentSizeCategory::extraSmall) styles.title = styles.title.standardLeading();
  return styles;
}

View EpisodeHeroTextArea::titleAndSummary(const std::optional<std::string>& title,
                                          const AttributedString& summary) const {
  const auto styles = textStyles();
  // A missing or empty text leaves its view empty, so it adds no text to the group.
  View titleText, summaryText;
  if (title && !title->empty()) titleText = View(Text(*title)).font(styles.title).foregroundStyle(Color::white());
  if (summary.length() > 0)
    summaryText = View(Text(summary))
                      .font(styles.summary)
                      .lineLimit(7)
                      .modifier(hideIfNotEnoughRoom())
                      .foregroundStyle(heroInk(0.8));
  return Group({titleText, summaryText});
}

View EpisodeHeroTextArea::body() const {
  // 200 wide letters overfill the caption's single line and stand in for a long title and summary.
  const std::string longText(200, 'M');
  const auto styles = textStyles();
  const auto room = VStack(
      {View(Text(longText)).font(styles.caption).lineLimit(1), titleAndSummary(longText, AttributedString(longText))});
  const auto caption = View(EpisodeCaption{make<CaptionGenerator>(episode, graph())})
                           .font(styles.caption)
                           .lineLimit(1)
                           .foregroundStyle(heroCaptionInk(ground()));
  const auto texts = VStack(HorizontalAlignment::leading, {},
                            {caption, titleAndSummary(episode->title(), rowText(episode->summary())->value())});
  // The hidden copy still takes part in layout; top leading alignment keeps short texts at the top
  // of the room it reserves.
  return ZStack(Alignment::topLeading, {room.hidden(), texts});
}

}
