// Every place that the listener can be taken to, with what it needs to be shown.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/ContextMenuPreview.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

class UIViewController;
struct UITraitCollection;

namespace MercatorKit {
class ChannelDetail;
class LegacyChannelLockup;
class LongDescription;
class Page;
class PodcastDetail;
class ReviewsPage;
class StationDetail;
class UpsellInformation;
}

namespace CorvinaStoreUI {

struct FlowDestination {
  struct Unknown {  // a page whose kind shows only once it has been loaded
    URL url{};
    FlowOrigin origin = FlowOrigin::inapp;
  };
  struct SearchResults {
    std::optional<URL> url{};
  };
  struct Video {
    URL url{};
    std::optional<ArtworkModel> preview{};
  };
  struct Page {  // of the store, loaded already or to be loaded
    Ref<MercatorKit::Page> page{};
    std::optional<URL> url{};
  };
  struct TopLevelPage : Page {};  // at the root of a tab
  struct ModernTopCharts : Page {};
  struct ViewController {  // made elsewhere, shown as it is
    Ref<UIViewController> controller{};
  };
  struct SeeAllEpisodes {  // of one show
    std::string uuid{};
    EpisodeUserFilter filter{};
  };
  struct Episodes {
    EpisodeListType type{};
  };
  struct EpisodeDetails {
    std::string uuid{};
    std::optional<std::string> stationUuid{};
  };
  struct Channel {
    Ref<ChannelDetail> channelDetail{};
  };
  struct ShowSettings {
    std::string uuid{};
  };
  struct NotificationSettings {
    std::optional<std::string> podcastUuidToEmphasize{};
  };
  struct Station {
    URL url{};
    Ref<StationDetail> sidepack{};
  };
  struct StationSettings {
    std::string uuid{};
  };
  struct StationShowEpisodes {  // of one show in a station
    std::string stationUuid{}, stationShowUuid{};
    std::optional<std::string> title{};
    std::string podcastUuid{};
  };
  struct Podcast {
    Ref<PodcastDetail> sidepack{};
  };
  struct PodcastUUID {
    std::string uuid{};
  };
  struct WriteReview {
    URL url{};
  };
  struct WriteReviewMac {
    OrrinId orrinId{};
    std::string showTitle{};  // may be empty
  };
  struct Reviews {
    Ref<ReviewsPage> page{};
  };
  struct Upsell {
    Ref<UpsellInformation> upsellInformation{};
  };
  struct LongDescription {
    Ref<MercatorKit::LongDescription> longDescription{};
  };
  struct Finance {
    std::optional<URL> url{};
  };
  struct FinanceSubscriptions {
    std::optional<URL> url{};
  };
  struct SingleSubscriptionConfirmation {
    Ref<UpsellInformation> upsellInformation{};
  };
  struct MultipleSubscriptionConfirmation {
    std::vector<Ref<LegacyChannelLockup>> channelLockups{};
  };
  struct Debug {};
  struct Listen {};
  struct Library {};
  struct LibraryTab {};
  struct SharedWithYou {};
  struct Highlights {};
  struct Channels {};
  struct PrototypeUpNextSettings {};
  struct DownloadingEpisodes {};
  struct RecentlyAdded {};
  struct RecentlyUpdated {};
  struct Shows {};
  struct DownloadedShows {};
  struct StationTab {};
  struct Migration {};
  struct Welcome {};
  struct Account {
    std::optional<std::string> reasonToSignIn{};
  };

  std::variant<Listen, Unknown, SearchResults, Video, Page, TopLevelPage, ModernTopCharts, ViewController,
               SeeAllEpisodes, Episodes, EpisodeDetails, Channel, ShowSettings, NotificationSettings, Station,
               StationSettings, StationShowEpisodes, Podcast, PodcastUUID, WriteReview, WriteReviewMac, Reviews, Upsell,
               LongDescription, Finance, FinanceSubscriptions, ContextMenuPreview, SingleSubscriptionConfirmation,
               MultipleSubscriptionConfirmation, Debug, Library, LibraryTab, SharedWithYou, Highlights, Channels,
               PrototypeUpNextSettings, DownloadingEpisodes, RecentlyAdded, RecentlyUpdated, Shows, DownloadedShows,
               StationTab, Migration, Welcome, Account>
      value{};

  // None, with a line in the log, when the action lacks what its page needs. The sender may bring the page data.
  static std::optional<FlowDestination> fromFlowAction(const FlowAction& action, const Any& sender);
  static std::optional<FlowDestination> fromTestUrl(const URL& url);  // of the performance tests

  std::optional<NavigationTab> navigationTab() const;
  FlowPresentationContext inferredPresentationContext(const UITraitCollection& traits) const;
  bool isSheet() const;  // closes itself, so it can't be a page of a stack
  bool isSamePage(const FlowDestination& as) const;
  bool isShownBy(const Ref<UIViewController>& controller) const;  // or by the top page of its stack
  std::string description() const;  // names the place, with none of what it carries
};

enum class LibraryContentType { podcastDetail, hearken };  // for hosts

}

}
