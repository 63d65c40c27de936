/*
 * Holds small services that pages draw on: a preloaded page, tips and a banner for episodes.
 * HearkenProvider keeps its page in a subject and empties it when data or account change,
 * numbering its loads so that only the latest counts. The tip for the header button is offered
 * until its presentation is noted in the user defaults. The banner is fetched for each
 * subscription, and failures reach the subscriber as a missing banner.
 */
#include "AppFamily/MercatorKit/Services/PageServices.h"

#include <cmath>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/MediaLibraryStorageController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::MercatorKit {

// Parsed from a fixed text, so the value can be taken without a check.
static URL hearkenURL() { return *URL::parse("library://listen"); }

void HearkenProvider::init(Ref<BaseObjectGraph> graph, HearkenPlatformContext) {
  provider_ = graph->inject<StoreDataProviderProtocol>();
  page_ = make<Combine::CurrentValueSubject<Ref<Page>>>(nullptr);
  changeSubscription_ = provider_->changes().sink(weakly(this, [](HearkenProvider& provider, const URL& url) {
    if (withoutQuery(url) == hearkenURL()) provider.didChange();
  }));
  accountSubscription_ = ACAccountStore::changes().receiveOnMain().sink(weakly(this, &HearkenProvider::didChange));
}

// Nothing is fetched until somebody has asked once. After that the old page is withdrawn first, so
// that nobody sees another account's page while the new one loads.
void HearkenProvider::didChange() {
  if (loadNumber_ == 0) return;
  page_->send(nullptr);
  loadPageContent();
}

void HearkenProvider::loadPageContent() {
  // If a change comes while load 1 is under way, load 2 starts, and the answer to 1 is ignored
  // even if it comes last.
  const auto receive = [number = ++loadNumber_](HearkenProvider& provider, const Result<Ref<Page>>& page) {
    if (page && number == provider.loadNumber_)
      provider.page_->send(page.value());  // else its presenter loads it, and shows what went wrong
  };
  const auto page = provider_->loadPage(hearkenURL());
  // Set before the handler is attached, so that pageUnderWay_ already refers to this load should
  // the answer be there at once.
  pageUnderWay_ = page;
  page->then(weakly(this, receive));
}

void PopoverTipViewController::init(std::string text) {
  UIViewController::init();
  text_ = std::move(text);
  // The style has to be set first: UIKit gives a popover controller only to a view controller that
  // is presented as a popover.
  setModalPresentationStyle(UIModalPresentationStyle::popover);
  popoverPresentationController()->setPassesTouches(true);
}

void PopoverTipViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  // The text wraps at 260, and the margins are added on both sides: a label of 200 by 40 gives a
  // popover of 232 by 72.
  constexpr CGFloat margin = 16, greatestWidth = 260;
  view()->setBackgroundColor(UIColor::systemBackground());
  const auto label = make<UILabel>();
  label->setText(text_);
  label->setFont(Fonts::subhead());
  // 0 means as many lines as the text needs; with the default of 1 it would be cut off.
  label->setNumberOfLines(0);
  constrainFullSizeSubview(*view(), label, false, {margin, margin, margin, margin});
  const auto size = label->sizeThatFits({greatestWidth, INFINITY});
  setPreferredContentSize({size.width + 2 * margin, size.height + 2 * margin});
}

static const std::string tipPresentedKey = "headerButtonTipPresented";

// Asking doesn't use the tip up. It is offered again until didPresentTip has been called, so a tip
// that was made but not shown isn't lost.
Ref<PopoverTipViewController> HeaderButtonTipProvider::tip(Ref<MetricsController>) {
  if (sharedUserDefaults()->boolForKey(tipPresentedKey)) return nullptr;
  const auto tip = make<PopoverTipViewController>(localizedString("FOLLOW_TIP"));
  tip->setDismissesOnButtonTap(true);
  return tip;
}

void HeaderButtonTipProvider::didPresentTip() { sharedUserDefaults()->set(tipPresentedKey, true); }

void RemoveDownloadsTipProvider::handleRemoveOlderDownloadsAction(const HMSDialogRequest::Action& action, Any) {
  // Done for every action, with or without a link, and before the app opens anything else.
  MediaLibraryStorageController::ignoreStorageCleanupPrompt();
  if (action.deepLink) UIApplication::shared()->open(*action.deepLink);
}

void EpisodeUpsellBannerProvider::init(Ref<LibraryActionControllerProtocol>, Ref<StoreDataProvider> storeDataProvider,
                                       Ref<EpisodeStateController<EpisodePlayState>>, std::optional<OrrinId>,
                                       PresentationType presentationType) {
  provider_ = std::move(storeDataProvider);
  presentationType_ = presentationType;
}

using Banner = Ref<EpisodeUpsellBannerModel>;

// A failed load and an unreadable document both give null, so a page simply has no banner. Only
// the unreadable one leaves incidents to report.
static Banner readBanner(const Result<JSONObject>& document, const URL& url) {
  if (!document) return nullptr;
  JSONContext context;
  const auto banner = fromJSON<EpisodeUpsellBannerModel>(document.value(), context);
  reportIncidents(context.incidents, url);
  return banner ? banner.value() : nullptr;
}

// The banner depends on the show alone; the first number isn't used. The publisher holds the
// provider itself, so it works on after this object has gone.
Combine::AnyPublisher<Banner> EpisodeUpsellBannerProvider::episodeUpsellBannerModelPublisher(std::int64_t,
                                                                                             std::int64_t showId) {
  const auto url = URL::parse(MCRConstants::PodcastStoreUrl + "upsell/" + std::to_string(showId));
  return Combine::AnyPublisher<Banner>([provider = provider_, url = *url](Combine::Subscriber<Banner> subscriber) {
    provider->load({.url = url})->then([subscriber, url](const Result<JSONObject>& document) {
      // One value, perhaps null, and then the end: the subscriber sees no failure and needn't wait
      // for more.
      subscriber.receiveValue(readBanner(document, url));
      subscriber.receiveCompletion({});
    });
    return Combine::AnyCancellable();
  });
}

PresentedEpisodeUpsellBannersProvider& PresentedEpisodeUpsellBannersProvider::shared() {
  // A static reference, so every caller gets the same object and what one of them notes there is
  // seen by the others.
  static auto& shared = sharedValue(PresentedEpisodeUpsellBannersProvider());
  return shared;
}

}
