/*
 * Reads the actions that move between pages, and describes flows to the metrics. A FlowAction
 * names a page and may carry data for it, whose type follows from the shape of the JSON and, for
 * text, from the page. Its metricsId is the target of a click, and the id of a location if no
 * impression metrics supply one. The remaining actions add their fields to those of Action or
 * FlowAction.
 */
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

// Gives the kind of list behind a page, or nothing if the page is not one of these lists.
std::optional<EpisodeListType> episodeListType(FlowPage page) {
  using Kind = EpisodeListType::Kind;
  switch (page) {
    case FlowPage::downloadedEpisodes:
      return EpisodeListType{Kind::downloaded};
    case FlowPage::latestEpisodes:
      return EpisodeListType{Kind::latest};
    case FlowPage::bookmarks:
      return EpisodeListType{Kind::bookmarks};
    case FlowPage::unplayedEpisodes:
      return EpisodeListType{Kind::unplayed};
    case FlowPage::playedEpisodes:
      return EpisodeListType{Kind::played};
    case FlowPage::savedEpisodes:
      return EpisodeListType{Kind::saved};
    // Also catches pages that are added later, so a new list of episodes needs a case of its own
    // above.
    default:
      return std::nullopt;
  }
}

void FlowAction::init(FlowPage page, Any pageData) {
  page_ = page;
  pageData_ = std::move(pageData);
  // The style of a flow made in code. The station factory below replaces it.
  presentationStyle_ = ActionPresentationStyle::tintedTitle | ActionPresentationStyle::chevronInCompactWidth;
}

Ref<FlowAction> FlowAction::station(Ref<StationDetail> station, FlowPresentationContext presentationContext,
                                    bool showChevron) {
  const auto action = make<FlowAction>(FlowPage::station, station);
  action->setTitle(station->title());
  action->setPageUrl(URL::parse("library://station/" + percentEncoded(station->uuid(), "-_.")));
  action->setPresentationContext(presentationContext);
  // Replaces the whole style set by init, so whether there is a chevron depends on showChevron
  // alone.
  action->setPresentationStyle(ActionPresentationStyle::tintedTitle |
                               (showChevron ? ActionPresentationStyle::chevron : ActionPresentationStyle::none));
  return action;
}

// Items of the library have no identifier that the store gave them, but each has an address.
std::string FlowAction::metricsId() const {
  if (!uniqueId_.empty()) return uniqueId_;
  // The last resort is the name of the page, such as "station", which flows to the same page have
  // in common.
  return pageUrl_ ? pageUrl_->absoluteString() : caseName(page_);
}

LocationFields FlowAction::locationFields(int position, const Any&, InteractionContext::View view) const {
  auto location = impressionMetrics_ ? LocationFields::from(*impressionMetrics_) : std::nullopt;
  // Without usable impression metrics, the location consists of the identifier plus the two fields
  // below.
  if (!location) location = LocationFields{{{"id", metricsId()}}};
  // Written last, so the actual position and view replace fields of these names in the impression
  // metrics.
  location->fields["locationPosition"] = position;
  location->fields["view"] = caseName(view);
  return *std::move(location);
}

MetricsData FlowAction::generateMetricsData(Ref<UIView>, bool enableImpressionsSnapshot, const Any&,
                                            const std::optional<ChildAndParentLocation>& location) {
  ClickMetricsEvent event{"flow",
                          {{"actionType", "navigate"}, {"targetType", caseName(page_)}, {"targetId", metricsId()}},
                          {pageFieldsRequest}};
  if (location) event.fields["location"] = location->json();
  // No snapshot is taken here: the event just asks for the impressions by name.
  if (enableImpressionsSnapshot) event.includingFields.insert(impressionsRequest);
  return event.metricsData();
}

std::string FlowAction::description() const { return Action::description() + " to " + caseName(page_); }

// Text becomes a filter or stays text, an array becomes a list of channels, and an object becomes
// the model that its type names. The result is empty if the value cannot be read.
static Any readPageData(ModelReader& in, FlowPage page) {
  if (in.json().string()) {
    std::string text;
    if (!in.take(text)) return {};
    // The page decides here: "unplayed" is a filter for seeAllEpisodes and plain text for other
    // pages.
    return page == FlowPage::seeAllEpisodes ? Any(EpisodeUserFilter{text}) : Any(text);
  }
  if (in.json().isArray()) {
    std::vector<Ref<LegacyChannelLockup>> channels;
    // An element that is no channel is reported and left out, and the others are kept.
    in.take(channels);
    return channels;
  }
  Ref<Model> model;
  // Without a type there is no telling which model to make. The mismatch is reported, and the null
  // model that is returned counts as no page data.
  if (!stringAt(in.json(), "type")) {
    in.mismatch("a text, a list of channels, or an object with a type");
  } else {
    in.take(model);
  }
  return model;
}

void FlowAction::read(ModelReader& in) {
  Action::read(in);
  // Must be read before pageData, whose meaning depends on it.
  in("page", page_);
  in("pageUrl", pageUrl_);
  in.with("pageData", [&](ModelReader& value) { pageData_ = readPageData(value, page_); });
  in("presentationContext", presentationContext_);
  in("animationBehavior", animationBehavior_);
  in("origin", origin_);
  in("destinationPageHeader", destinationPageHeader_);
  in("referrerUrl", referrerUrl_);
}

void StationEpisodeDetailsFlowAction::read(ModelReader& in) {
  // A station's episode page is a full flow, so page, pageData and the other fields of a flow
  // apply here too.
  FlowAction::read(in);
  in.required("stationUuid", stationUuid_);
}

void StationShowEpisodesFlowAction::read(ModelReader& in) {
  FlowAction::read(in);
  in.required("stationUuid", stationUuid_);
  in.required("stationShowUuid", stationShowUuid_);
  in.required("podcastUuid", podcastUuid_);
  in("podcastTitle", asLine(podcastTitle_));
}

void PopoverAction::read(ModelReader& in) {
  Action::read(in);
  // The popover wraps a whole flow, which brings its own page and page data.
  in.required("flowAction", flowAction_);
}

// This action, DismissAction and PopToRootAction read the same fields. What tells them apart is
// their type.
void NavigateBackAction::read(ModelReader& in) {
  Action::read(in);
  in("animationBehavior", animationBehavior_);
}

void DismissAction::read(ModelReader& in) {
  Action::read(in);
  in("animationBehavior", animationBehavior_);
}

void PopToRootAction::read(ModelReader& in) {
  Action::read(in);
  in("animationBehavior", animationBehavior_);
}

void TabChangeAction::init(NavigationTab navigationTab, std::vector<Ref<Action>> actions, bool userInitiated) {
  navigationTab_ = std::move(navigationTab);
  actions_ = std::move(actions);
  userInitiated_ = userInitiated;
  presentationStyle_ = ActionPresentationStyle::none;
}

// Lets a tab be read from a plain value instead of an object: the value goes straight into kind.
static bool readValue(ModelReader& in, NavigationTab& value) {  // its name
  return in.take(value.kind);
}

void TabChangeAction::read(ModelReader& in) {
  Action::read(in);
  in.required("navigationTab", navigationTab_);
  in("actions", actions_);
  in("popToRoot", popToRoot_);
  in("preserveTransientView", preserveTransientView_);
  in("userInitiated", userInitiated_);
}

void SearchAction::read(ModelReader& in) {
  Action::read(in);
  in.required("term", asLine(term_));
  in("highlightText", asLine(highlightText_));
  in("position", position_);
}

void ShowLibraryPodcastAction::read(ModelReader& in) {
  Action::read(in);
  // The key is spelled with capitals here, unlike "podcastUuid" above. It has to match the JSON
  // exactly.
  in.required("podcastUUID", podcastUUID_);
}

}
