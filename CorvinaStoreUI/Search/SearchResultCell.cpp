/*
 * Builds rows for what a search found, from a lockup whose dynamic type decides the look. Both
 * body methods try an episode first, then a channel, and treat the rest as a show; the row then
 * gets an accessory at its end through readAsOne and its space and margins through paddedRow. The
 * two cells differ in the second line of channels and shows and, on the Mac, in their layout.
 */
#include "CorvinaStoreUI/Search/SearchResultCell.h"

#include <string>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Playback/CompactPlayButton.h"
#include "CorvinaStoreUI/Primitives/IdiomAwareValue.h"
#include "CorvinaStoreUI/Search/EyebrowSearchResultView.h"
#include "CorvinaStoreUI/Search/SearchResultParts.h"
#include "CorvinaStoreUI/Search/StandardSearchResultView.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;
using Placement = ShelfCellListSeparatorMode::Placement;

namespace {

// 68 for the picture and 11 above and below make 90, the second cell height.
constexpr IdiomAwareValue<CGFloat> searchResultSpacerMinHeight{14, 11}, searchResultCellHeight{118, 90};

std::string firstSubtitle(const LegacyLockup& lockup) { return firstLine(lockup.subtitles()).value_or(""); }

View readAsOne(View result, View accessory) {
  // The spacer pushes the accessory to the far edge; combining makes assistive technology read the
  // row as one element.
  return HStack({std::move(result), Spacer(), std::move(accessory)})
      .accessibilityElement(AccessibilityChildBehavior::combine);
}

View showRow(const Ref<LegacyLockup>& show, std::string secondary) {
  return readAsOne(StandardSearchResultView{show->icon(), show->title().value_or(""), std::move(secondary)},
                   SearchResultContextMenuButton{.model = show});
}

// The chevron is a mere symbol, so the row itself is given the button trait.
View channelRow(const LegacyLockup& channel, std::string secondary) {
  return readAsOne(ChannelSearchResultView{channel.icon(), channel.title().value_or(""), std::move(secondary)},
                   SearchResultListChevronView())
      .accessibilityAddTraits(UIAccessibilityTraits::button);
}

// A type rather than a function, because the object graph comes from the environment, which is
// read in body.
struct SearchEpisodeCell {
  Environment<ObjectGraphKey> objectGraph{};
  Ref<LegacyEpisodeLockup> model{};
  View body() const {
    const auto& graph = objectGraph();
    // Both branches are wrapped in View, as the conditional needs one type for its two results.
    const View result =
        model->transcript()
            ? View(TranscriptSearchResultView{graph, make<EpisodeCaptionGenerator>(graph, model), model})
            : View(EyebrowSearchResultView(graph, model));
    return readAsOne(result, CompactPlayButton(model, CompactPlayButton::Standalone{}, graph));
  }
};

View paddedRow(View row, CGFloat margin) {
  const auto space = Spacer().frame({.minHeight = searchResultSpacerMinHeight.value()});
  return VStack({space, std::move(row), space}).padding(Edge::horizontal, margin);
}
CGFloat marginOfWidth(CGFloat width) { return SizeClass(width).margins(width); }

ShelfList resultList() { return {.separatorMode = {.placement = Placement::custom(true, false)}}; }

}

SearchResultCell::SearchResultCell(const ModernShelf::ItemPresentation&, Ref<LegacyLockup> model)
    : model_(std::move(model)) {}

View SearchResultCell::body() const {
  const auto row = [&]() -> View {
    if (const auto episode = as<LegacyEpisodeLockup>(model_)) return SearchEpisodeCell{.model = episode};
    // A channel joins its subtitle lines, while a show gives just the first.
    if (as<LegacyChannelLockup>(model_)) return channelRow(*model_, joinedLines(model_->subtitles()).value_or(""));
    return showRow(model_, firstSubtitle(*model_));
  };
  return paddedRow(row(), marginOfWidth(cellSize_().width));
}

ShelfCell SearchResultCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = resultList()};
}
InteractionContext::View SearchResultCell::interactionContextView(const ModernShelf::ItemPresentation&,
                                                                  const Ref<LegacyLockup>& model) {
  return as<LegacyEpisodeLockup>(model) ? InteractionContext::View::episodeRow : InteractionContext::View::other;
}

// Hides the body of SearchResultCell, which is not virtual: through the base type the plain row
// would be built.
View TopResultCell::body() const {
  const auto row = [&]() -> View {
    if (const auto episode = as<LegacyEpisodeLockup>(model_)) return SearchEpisodeCell{.model = episode};
    if (as<LegacyChannelLockup>(model_)) return channelRow(*model_, localizedString("SEARCH_CHANNEL_SUBTITLE"));
    const auto caption =
        EyebrowBuilder::concatenate({localizedString("SEARCH_SHOW_SUBTITLE"), firstSubtitle(*model_)}, false);
    return showRow(model_, caption.value_or(""));
  };
  return paddedRow(row(), isMac() ? 0 : marginOfWidth(cellSize_().width));  // a grid lies within the margins already
}

ShelfCell TopResultCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection& traits) {
  // Has to agree with isMac() in body, which leaves out the margin for the grid and adds it for
  // the list.
  if (!isMac(traits)) return {.layout = resultList()};
  return {.layout = ShelfGrid{.cellHeight = {.absolute = searchResultCellHeight.value()},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::gutter},
                              .usesEstimatedHeight = true}};
}

}
