/*
 * Turns flow actions and test URLs into a FlowDestination, a value that holds one place and the
 * data it needs, and answers how that place is to be shown. fromFlowAction picks the alternative
 * by the action's page and fills it from the page URL, the page data or the sender; if something
 * needed is absent, the reason is logged and the result is empty. The const methods then only read
 * the variant: inferredPresentationContext and isSheet feed FlowPresentationHints::contextFor,
 * while isShownBy relies on isSamePage to tell whether a controller shows the place already.
 * Nothing here opens a page.
 */
#include "CorvinaStoreUI/Navigation/FlowDestination.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/LongDescription.h"
#include "AppFamily/MercatorKit/Models/Podcast.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Tab = NavigationTab::Kind;
using ListKind = EpisodeListType::Kind;

// Returns nullopt itself, so that a case can log its reason and give up in one return statement.
std::nullopt_t missing(std::string_view message) {
  MCRLog(message, LogType::debug);
  return std::nullopt;
}

// A controller counts as in use if it has a parent, is presented, or has its view in a window.
// isViewLoaded comes before view() because asking UIKit for the view would load it.
bool isInUse(UIViewController& controller) {
  return controller.parent() || controller.presentingViewController() ||
         (controller.isViewLoaded() && controller.view()->window());
}

// The store's number of what is to be reviewed, which only the first "id" of the address gives.
std::optional<std::string> reviewedId(const URL& url) {
  // An address without a query is treated like one with an empty query, so both end in no id.
  const auto items = url.queryItems().value_or(std::vector<QueryItem>());
  const auto found = std::ranges::find(items, "id", &QueryItem::name);
  // The search stops at the first "id" even if that has no value: "?id&id=2" gives none, not "2".
  return found == items.end() ? std::nullopt : found->value;
}

// Equal URLs settle it, whichever page objects are loaded. Without the second condition, two pages
// that both lack a URL would count as the same; they must share the page object instead.
bool isSameStorePage(const FlowDestination::Page& a, const FlowDestination::Page& b) {
  return a.url == b.url && (a.url || a.page == b.page);
}

}

// Chooses by action.page() alone; the sender only supplies data. Cases that call pageDataAs with
// the sender accept data from either side, while those that read pageData() accept it from the
// action alone. Each check comes before the value is dereferenced, and the first one that fails
// decides which message is logged.
std::optional<FlowDestination> FlowDestination::fromFlowAction(const FlowAction& action, const Any& sender) {
  const auto& url = action.pageUrl();
  // Actions carry a show's or an episode's uuid as their page URL, so the whole address is the
  // uuid. It is empty without a URL, which is why cases that need it test url first.
  const auto uuid = url ? url->absoluteString() : "";
  const auto name = caseName(action.page());
  // A lambda, so that the page data is looked up only in the cases for store pages. Either part of
  // the result may be absent, and nothing is logged for that.
  const auto storePage = [&] { return Page{action.pageDataAs<MercatorKit::Page>(sender), url}; };
  const auto showList = [&](ListKind kind) -> std::optional<FlowDestination> {
    if (!url) return missing("Missing podcast uuid");
    return FlowDestination{Episodes{{kind, uuid}}};
  };

  switch (action.page()) {
    case FlowPage::listen:
      return FlowDestination{Listen{}};
    case FlowPage::library:
      return FlowDestination{Library{}};
    case FlowPage::libraryTab:
      return FlowDestination{LibraryTab{}};
    case FlowPage::shows:
      return FlowDestination{Shows{}};
    case FlowPage::downloadedShows:
      return FlowDestination{DownloadedShows{}};
    case FlowPage::recentlyAdded:
      return FlowDestination{RecentlyAdded{}};
    case FlowPage::recentlyUpdated:
      return FlowDestination{RecentlyUpdated{}};
    case FlowPage::downloadingEpisodes:
      return FlowDestination{DownloadingEpisodes{}};
    case FlowPage::sharedWithYou:
      return FlowDestination{SharedWithYou{}};
    case FlowPage::highlights:
      return FlowDestination{Highlights{}};
    case FlowPage::channels:
      return FlowDestination{Channels{}};
    case FlowPage::prototypeUpNextSettings:
      return FlowDestination{PrototypeUpNextSettings{}};
    case FlowPage::account:
      return FlowDestination{Account{}};
    case FlowPage::migration:
      return FlowDestination{Migration{}};
    case FlowPage::search:
      return FlowDestination{SearchResults{url}};
    case FlowPage::finance:
      return FlowDestination{Finance{url}};
    case FlowPage::financeSubscriptions:
      return FlowDestination{FinanceSubscriptions{url}};
    case FlowPage::notificationSettings:
      // The uuid is optional here: without a URL the settings open with no show to emphasize.
      return FlowDestination{NotificationSettings{url ? std::optional(uuid) : std::nullopt}};

    case FlowPage::page:
    case FlowPage::room:
      return FlowDestination{storePage()};
    case FlowPage::topLevelPage:
      return FlowDestination{TopLevelPage{storePage()}};
    case FlowPage::modernTopCharts:
      return FlowDestination{ModernTopCharts{storePage()}};
    case FlowPage::unknown:
      if (!url) return missing("Missing URL for " + name);
      return FlowDestination{Unknown{*url, action.origin()}};
    case FlowPage::viewController: {
      const auto controller = action.pageDataAs<UIViewController>(sender);
      // A controller that is already in use is refused with the same message as an absent one,
      // since UIKit can't show one controller in two places.
      if (!controller || isInUse(*controller)) return missing("Missing view controller to present for " + name);
      return FlowDestination{ViewController{controller}};
    }

    case FlowPage::downloadedEpisodes:
    case FlowPage::latestEpisodes:
    case FlowPage::bookmarks:
    case FlowPage::unplayedEpisodes:
    case FlowPage::playedEpisodes:
    case FlowPage::savedEpisodes:
      // The result of episodeListType is dereferenced unchecked, so a page added to this group
      // must have a list type there.
      return FlowDestination{Episodes{*episodeListType(action.page())}};
    case FlowPage::showEpisodes:
      return showList(ListKind::showEpisodes);
    case FlowPage::showDownloadedEpisodes:
      return showList(ListKind::showDownloaded);
    case FlowPage::showUnplayedEpisodes:
      return showList(ListKind::showUnplayed);
    case FlowPage::seeAllEpisodes: {
      if (!url) return missing("Missing podcast uuid");
      // Read from the action only: a filter that comes as the sender still ends in "Missing
      // filter".
      const auto filter = action.pageData().as<EpisodeUserFilter>();
      if (!filter) return missing("Missing filter");
      return FlowDestination{SeeAllEpisodes{uuid, *filter}};
    }
    case FlowPage::episodeDetails:
      if (!url) return missing("Missing episode uuid");
      return FlowDestination{EpisodeDetails{uuid}};
    case FlowPage::stationEpisodeDetails: {
      // Only this subclass carries the station's uuid. It is tested before the URL, so a plain
      // action without a URL is reported for its class.
      const auto ofStation = dynamic_cast<const StationEpisodeDetailsFlowAction*>(&action);
      if (!ofStation) return missing("Station Show episode details requires StationEpisodeDetailsFlowAction");
      if (!url) return missing("Missing episode uuid");
      return FlowDestination{EpisodeDetails{uuid, ofStation->stationUuid()}};
    }

    case FlowPage::podcast:
      // Loaded detail wins over the uuid. With both, the result is Podcast; with only a URL it is
      // PodcastUUID, which leaves the show to be looked up; with neither, none.
      if (const auto detail = action.pageDataAs<PodcastDetail>(sender)) return FlowDestination{Podcast{detail}};
      if (!url) return missing("Missing sidepacked data");
      return FlowDestination{PodcastUUID{uuid}};
    case FlowPage::showSettings:
      if (!url) return missing("Missing podcast uuid");
      return FlowDestination{ShowSettings{uuid}};
    case FlowPage::channel: {
      const auto detail = action.pageDataAs<ChannelDetail>(sender);
      if (!detail) return missing("Missing sidepacked data");
      return FlowDestination{Channel{detail}};
    }
    case FlowPage::station: {
      // A station needs both its URL and its detail, unlike a podcast, where one of them is
      // enough.
      if (!url) return missing("Missing URL for " + name);
      const auto detail = action.pageDataAs<StationDetail>(sender);
      if (!detail) return missing("Missing Sidepacked data for " + name);
      return FlowDestination{Station{*url, detail}};
    }
    case FlowPage::stationSettings: {
      const auto detail = action.pageDataAs<StationDetail>(sender);
      if (!detail) return missing("Missing Sidepacked data for " + name);
      // Only the uuid is kept from the detail, so the destination doesn't hold on to the model.
      return FlowDestination{StationSettings{detail->uuid()}};
    }
    case FlowPage::stationShowEpisodes: {
      const auto ofStation = dynamic_cast<const StationShowEpisodesFlowAction*>(&action);
      if (!ofStation) return missing("Station Show episodes requires StationShowEpisodesFlowAction");
      return FlowDestination{StationShowEpisodes{ofStation->stationUuid(), ofStation->stationShowUuid(),
                                                 ofStation->podcastTitle(), ofStation->podcastUuid()}};
    }

    case FlowPage::writeReview:
      if (!url) return missing("Missing URL for " + name);
      return FlowDestination{WriteReview{*url}};
    case FlowPage::writeReviewMac: {
      if (!url) return missing("Missing URL for " + name);
      const auto id = reviewedId(*url);
      if (!id) return missing("Unable to find orrin id for " + name);
      // The title comes from the action's own data and may be absent, which gives an empty title
      // and no line in the log.
      return FlowDestination{WriteReviewMac{OrrinId{*id}, action.pageDataAs<std::string>().value_or("")}};
    }
    case FlowPage::reviews: {
      const auto page = action.pageDataAs<ReviewsPage>(sender);
      if (!page) return missing("Missing reviews page data for " + name);
      return FlowDestination{Reviews{page}};
    }
    case FlowPage::longDescription: {
      const auto description = action.pageDataAs<MercatorKit::LongDescription>(sender);
      if (!description) return missing("Missing longDescription data");
      return FlowDestination{LongDescription{description}};
    }

    case FlowPage::upsell: {
      const auto information = action.pageDataAs<UpsellInformation>(sender);
      if (!information) return missing("Missing upsellInformation data");
      return FlowDestination{Upsell{information}};
    }
    case FlowPage::singleSubscriptionConfirmation: {
      // Unlike the upsell above, the confirmation sheets take their data from the action and never
      // from the sender.
      const auto information = action.pageData().as<UpsellInformation>();
      if (!information) return missing("Could not get channel data for single subscription confirmation sheet");
      return FlowDestination{SingleSubscriptionConfirmation{information}};
    }
    case FlowPage::multipleSubscriptionConfirmation: {
      const auto channels = action.pageData().as<std::vector<Ref<LegacyChannelLockup>>>();
      // Only an absent list is refused; an empty one still makes a destination.
      if (!channels) return missing("Could not get channel data for multiple subscription confirmation sheet");
      return FlowDestination{MultipleSubscriptionConfirmation{*channels}};
    }
  }
  // Each case returns, so only a page value that has no case gets here. It leads to Listen and
  // logs nothing.
  return FlowDestination{Listen{}};
}

std::optional<FlowDestination> FlowDestination::fromTestUrl(const URL& url) {
  if (url.scheme() != "corvina-qpt") return FlowDestination{Unknown{url}};
  if (url.host() == "library") {
    if (url.lastPathComponent() == "bookmarks") return FlowDestination{Episodes{{ListKind::bookmarks}}};
    if (url.lastPathComponent() == "shows") return FlowDestination{Shows{}};
  }
  // The path goes in as an argument rather than in the format text, which keeps it out of the
  // public part of the log message; the tests check this.
  Loggers::navigation().error("Unknown test path %@", url.path());
  return std::nullopt;
}

// Gives the tab that stands for this place, or none. TopLevelPage and ModernTopCharts need their
// own lambdas although they derive from Page: for them the generic last lambda is an exact match
// and would win over the conversion to the base, giving no tab.
std::optional<NavigationTab> FlowDestination::navigationTab() const {
  using Result = std::optional<NavigationTab>;
  return match<Result>(
      value, [](const SearchResults&) { return Tab::search; }, [](const Page&) { return Tab::browse; },
      [](const TopLevelPage&) { return Tab::browse; }, [](const ModernTopCharts&) { return Tab::charts; },
      [](const Episodes& episodes) -> Result {
        // Only these three lists have a tab of their own. The lists of a single show, for example,
        // give none.
        switch (episodes.type.kind) {
          case ListKind::downloaded:
            return Tab::downloadedEpisodes;
          case ListKind::bookmarks:
            return Tab::bookmarks;
          case ListKind::latest:
            return Tab::latestEpisodes;
          default:
            return std::nullopt;
        }
      },
      [](const Station& station) { return NavigationTab(Tab::station, station.sidepack); },
      [](const StationTab&) { return Tab::station; }, [](const Listen&) { return Tab::listen; },
      [](const Library&) { return Tab::library; }, [](const LibraryTab&) { return Tab::library; },
      [](const RecentlyAdded&) { return Tab::shows; }, [](const Shows&) { return Tab::shows; },
      [](const Channels&) { return Tab::channels; }, [](const RecentlyUpdated&) { return Tab::recentlyUpdated; },
      [](const auto&) { return std::nullopt; });
}

// The choice when the hints say infer; places not named here are pushed. That includes sheets such
// as WriteReview, whose push contextFor then turns into a form sheet, so this result shouldn't be
// used for them without that step.
FlowPresentationContext FlowDestination::inferredPresentationContext(const UITraitCollection& traits) const {
  using Context = FlowPresentationContext;
  return match(
      value, [](const SearchResults&) { return Context::select; }, [](const Video&) { return Context::presentModal; },
      [](const ViewController&) { return Context::presentModal; }, [](const Debug&) { return Context::presentModal; },
      [](const DownloadingEpisodes&) { return Context::presentModal; },
      [&](const StationSettings&) {
        return isMac(traits) ? Context::presentModalFormSheet : Context::presentModalPageSheet;
      },
      [](const Finance&) { return Context::presentModalPageSheet; },
      [](const FinanceSubscriptions&) { return Context::presentModalPageSheet; },
      [](const Account&) { return Context::presentModalPageSheet; }, [](const auto&) { return Context::push; });
}

// Read by contextFor to keep these places out of a stack. Account isn't among them: it is a page
// sheet by default, but an explicit push is respected.
bool FlowDestination::isSheet() const {
  return match(
      value, [](const WriteReview&) { return true; }, [](const WriteReviewMac&) { return true; },
      [](const Upsell&) { return true; }, [](const SingleSubscriptionConfirmation&) { return true; },
      [](const MultipleSubscriptionConfirmation&) { return true; }, [](const Migration&) { return true; },
      [](const Welcome&) { return true; }, [](const auto&) { return false; });
}

// Places without a rule here, such as Library, never count as the same, not even as themselves.
// For EpisodeDetails only the episode's uuid counts, not the station's, and two Account places
// match whatever their reasons to sign in. A Podcast must have its sidepack, which is dereferenced
// here; fromFlowAction makes none without it.
bool FlowDestination::isSamePage(const FlowDestination& as) const {
  // Has to come first: std::get below throws if the other value holds a different alternative. It
  // also keeps a Page and a TopLevelPage with the same URL apart.
  if (value.index() != as.value.index()) return false;
  return match(
      value, [&](const Page& page) { return isSameStorePage(page, std::get<Page>(as.value)); },
      [&](const TopLevelPage& page) { return isSameStorePage(page, std::get<TopLevelPage>(as.value)); },
      [&](const EpisodeDetails& episode) { return episode.uuid == std::get<EpisodeDetails>(as.value).uuid; },
      [&](const Podcast& show) { return show.sidepack->uuid() == std::get<Podcast>(as.value).sidepack->uuid(); },
      [](const Account&) { return true; }, [](const auto&) { return false; });
}

// In a stack only the top page is asked, so a place further down doesn't count as shown. A page
// may represent several destinations, and one match is enough. Controllers that don't tell their
// destinations never match.
bool FlowDestination::isShownBy(const Ref<UIViewController>& controller) const {
  const auto stack = as<UINavigationController>(controller);
  const auto page = as<FlowDestinationIdentifiableViewController>(stack ? stack->topViewController() : controller);
  return page && std::ranges::any_of(page->representedFlowDestinations(),
                                     [this](auto& shown) { return shown.isSamePage(*this); });
}

// Takes the type name of the alternative held and reads none of its fields, so no URL or uuid gets
// into the text.
std::string FlowDestination::description() const {
  return std::visit([](const auto& place) { return typeName<std::decay_t<decltype(place)>>(); }, value);
}

}
