/*
 * Builds the rows for episodes found by a search: artwork beside a small line of state icons and
 * caption, with the title below and, in the second view, a piece of the transcript. The icons and
 * the spoken states come from state machines found through the object graph, the caption from a
 * generator. The first view keeps these as observed objects and is read out as one element with a
 * label of its own; the second looks up its machines whenever its body is built.
 */
#include "CorvinaStoreUI/Search/EyebrowSearchResultView.h"

#include <optional>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Episodes/EpisodeStateIcons.h"
#include "CorvinaStoreUI/Search/SearchResultParts.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Drawing/Text.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

// The state type picks the controller, so the same call gives the bookmark machine or the download
// machine of an episode.
template <class State>
Ref<EpisodeStateMachine<State>> stateMachineIn(BaseObjectGraph& graph, const LegacyEpisodeLockup& episode) {
  return stateMachineFor(*graph.inject<EpisodeStateController<State>>(), episode);
}

// A missing caption becomes an empty text, so the line with its icons stays. The spacer pushes
// both to the leading edge, and the styles on the stack hold for icons and text alike.
View eyebrowLine(EpisodeLibraryStateView icons, const std::optional<std::string>& caption) {
  const auto text = Text(uppercased(caption.value_or(""))).lineLimit(1);
  return HStack(VerticalAlignment::center, 2, {std::move(icons), text, Spacer()})
      .font(CUITextStyle::caption2.emph())
      .foregroundStyle(Color::secondary())
      .imageScale(UIImageSymbolScale::small);
}

View subheadLine(Text text, int lines) { return text.font(CUITextStyle::subhead).lineLimit(lines); }

// Turns the markup into runs and copies their text with a colour as the one attribute. "It is
// <mark>raining</mark> &amp; cold." becomes "It is ", "raining" and " & cold.", of which the
// middle one gets the stronger colour. The font given for reading the markup is dropped, so the
// caller's style decides.
AttributedString highlighted(const LanguageAwareString& transcript) {
  const auto marked =
      attributedString(transcript.string(), {.font = UIFont::systemFont(15), .isOnOneLine = true})->value();
  AttributedString text;
  for (const auto& run : marked.runs()) {
    const bool isMarked = run.attributes->contains(markedAttribute);
    text.append({marked.substring(run.range).string(),
                 {{NSAttributedStringKey::foregroundColor, isMarked ? UIColor::label() : UIColor::secondaryLabel()}}});
  }
  return text;
}

}

// Both references are followed here and must not be null. The graph itself is not kept.
EyebrowSearchResultView::EyebrowSearchResultView(const Ref<BaseObjectGraph>& objectGraph,
                                                 const Ref<LegacyEpisodeLockup>& model)
    : captionGenerator_(make<EpisodeCaptionGenerator>(objectGraph, model)),
      model_(model),
      bookmarkStateMachine_(stateMachineIn<EpisodeBookmarkState>(*objectGraph, *model)),
      downloadStateMachine_(stateMachineIn<EpisodeDownloadState>(*objectGraph, *model)) {}

View EyebrowSearchResultView::body() const {
  const auto texts =
      VStack(HorizontalAlignment::leading, 2,
             {eyebrowLine({bookmarkStateMachine_(), downloadStateMachine_()}, captionGenerator_->caption()),
              subheadLine(Text(model_->title().value_or("")), 2).fixedSize(false, true)});
  // The label takes the place of one combined from the texts, which would lack the show's title.
  return HStack({SearchResultArtwork{.artwork = model_->icon()}, Spacer().frame({.width = 10}), texts})
      .accessibilityElement(AccessibilityChildBehavior::combine)
      .accessibilityLabel(accessibilityLabel());
}

// Puts together what is known, in the order in which it is spoken, and skips what is missing. A
// bookmarked episode with nothing but a title gives "Bookmarked Soup Weather".
std::string EyebrowSearchResultView::accessibilityLabel() const {
  // The machine may be null, which counts as not saved; the same goes for the download below.
  const bool isSaved =
      bookmarkStateMachine_() && bookmarkStateMachine_->currentState() == EpisodeBookmarkState::bookmarked;
  const bool isDownloaded = downloadStateMachine_() && downloadStateMachine_->currentState().isDownloadedEpisode();
  std::vector<std::string> parts;
  for (const auto& part : {model_->showTitle(), captionGenerator_->caption(),
                           isSaved ? std::optional(systemText("Bookmarked")) : std::nullopt,
                           isDownloaded ? std::optional(systemText("Downloaded")) : std::nullopt, model_->title()})
    if (part) parts.push_back(*part);
  return joined(parts, " ");
}

View TranscriptSearchResultView::body() const {
  const auto& transcript = model->transcript();
  // The title gets one line here instead of two, which leaves two for the transcript. Without a
  // transcript its text is empty.
  const auto texts = VStack(HorizontalAlignment::leading, std::nullopt,
                            {eyebrowLine({stateMachineIn<EpisodeBookmarkState>(*objectGraph, *model),
                                          stateMachineIn<EpisodeDownloadState>(*objectGraph, *model)},
                                         captionGenerator->caption()),
                             Spacer().frame({.height = 2}), subheadLine(Text(model->title().value_or("")), 1),
                             subheadLine(Text(transcript ? highlighted(*transcript) : AttributedString()), 2)
                                 .foregroundStyle(Color::secondary())
                                 .fixedSize(false, true)});
  return HStack(VerticalAlignment::center, 10, {SearchResultArtwork{.artwork = model->icon()}, texts});
}

}
