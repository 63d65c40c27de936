/*
 * Drives follow, bookmark, download and offer buttons from state machines that are looked up by
 * show or episode. Each presenter registers as an observer in init, then pushes the current state
 * to its view or delegate when one is attached and again at a transition. Taps go the other way,
 * to the library, the bookmarks controller or the view. A follow sets its pending state itself;
 * the other taps leave the state to whoever answers them. The machines are fetched in init, so it
 * has to run first.
 */
#include "AppFamily/MercatorKit/Buttons/ButtonPresenters.h"

#include "AppFamily/CorvinaFoundation/ZTDB.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIView.h"

namespace MercatorKit {

static FollowState followState(const ShowState& state) {
  using Kind = FollowState::Kind;
  // Checked first, so a running request shows as in progress whatever isSubscribed says of it.
  if (std::holds_alternative<ShowState::FollowPending>(state.value)) return {Kind::inProgress};
  if (!state.isSubscribed()) return {Kind::notFollowed};
  // std::get throws for another alternative, so this relies on isSubscribed being true for
  // InLibrary alone.
  return {Kind::followed, std::get<ShowState::InLibrary>(state.value).isPaused};
}

static EpisodeStateIdentifier identifierOf(const FollowButtonPresenter::Data& show) {
  return match<EpisodeStateIdentifier>(
      show, [](const Ref<ShowOffer>& offer) { return offer->orrinId(); }, [](const std::string& uuid) { return uuid; });
}

void FollowButtonPresenter::init(Data data, bool displaySuccessHUD, Ref<BaseObjectGraph> graph) {
  data_ = std::move(data);
  // Set before the machine is fetched, as it is the key for that. data_ is kept too, because
  // request chooses its library call by the type it holds.
  identifier_ = identifierOf(data_);
  displaySuccessHUD_ = displaySuccessHUD;
  graph_ = std::move(graph);
  machine_ = graph_->inject<ShowStateController>()->stateMachine(identifier_);
  machine_->addStateTransitionObserver(weak(this), weakly(this, &FollowButtonPresenter::notify));
}

void FollowButtonPresenter::setDelegate(Weak<FollowButtonPresenterDelegate> delegate) {
  delegate_ = std::move(delegate);
  notify();
}

// The one way to the delegate, both on attaching and at transitions. The three values are read
// afresh each time, and a delegate that is gone is skipped.
void FollowButtonPresenter::notify() const {
  if (const auto delegate = delegate_.lock()) delegate->followStateDidChange(state(), episodeLimit(), capacityLevel());
}

FollowState FollowButtonPresenter::state() const { return followState(machine_->currentState()); }

// A show that the database doesn't know gets a default limit, not an error.
ZTPodcastEpisodeLimit FollowButtonPresenter::episodeLimit() const {
  const auto known = ZTDB::shows().find(describe(identifier_));
  return known == ZTDB::shows().end() ? ZTPodcastEpisodeLimit() : known->second.episodeLimit;
}

CapacityLevel FollowButtonPresenter::capacityLevel() const { return deviceCapacityLevel(); }

// A string is followed by that uuid. An offer is subscribed to through its feed, with its rating
// reduced to whether it is explicit.
Later<bool> FollowButtonPresenter::request() const {
  const auto library = graph_->inject<LibraryActionControllerProtocol>();
  return match(
      data_, [&](const std::string& uuid) { return library->follow(uuid, displaySuccessHUD_); },
      [&](const Ref<ShowOffer>& offer) {
        return library->subscribe(offer->feedUrl(), offer->orrinId(), offer->location(),
                                  offer->contentRating() == ContentRating::explicit_, displaySuccessHUD_);
      });
}

// Marks the show as pending and lets the library's answer settle it. A show in another state than
// notFollowed is left alone, so a second tap during a request sends nothing. The click is recorded
// before the request, so failed attempts count as well.
void FollowButtonPresenter::follow(std::optional<InteractionContext> context, std::optional<PresentationSource>,
                                   std::optional<ChildAndParentLocation> location) {
  if (state().kind != State::Kind::notFollowed) return;
  if (const auto metrics = graph_->optional<MetricsController>()) {
    ClickMetricsEvent event{
        "follow", {{"actionType", "follow"}, {"targetId", describe(identifier_)}}, {pageFieldsRequest}};
    if (context) event.fields["view"] = caseName(context->view);
    if (location) event.fields["location"] = location->json();
    metrics->record({event.metricsData()});
  }
  const auto self = strong(this);  // views may replace it as soon as the state changes; the request goes on
  // Has to be read before the pending state replaces it, since a failed request puts it back.
  const auto before = machine_->currentState();
  // Comes before the request, so the button shows progress at once and a state that the library
  // sets while it works isn't overwritten by the pending one.
  machine_->transition({ShowState::FollowPending()});
  // Holds the machine and not the presenter, so the answer is still applied when the presenter is
  // gone.
  request()->then([machine = machine_, before](const Result<bool>& answer) {
    if (followState(machine->currentState()).kind != State::Kind::inProgress) return;  // the library has said it
    // An error and an answer of false are treated alike: a show that was notFollowed returns to
    // that state and can be followed again.
    const bool isFollowed = answer && answer.value();
    machine->transition(isFollowed ? ShowState{ShowState::InLibrary{.isFollowed = true}} : before);
  });
}

// Offers settings and unfollow for the same uuid. It doesn't look at the state, so the caller
// decides when the menu fits.
Ref<UIMenu> FollowButtonPresenter::menu(std::optional<InteractionContext>, std::optional<PresentationSource> source) {
  const auto uuid = describe(identifier_);
  const auto settings = make<FlowAction>(FlowPage::showSettings);
  settings->setTitle(localizedString("ACTION_SETTINGS"));
  // Encoded first, since a raw character such as a space or a slash could break the URL or change
  // its meaning.
  settings->setPageUrl(URL::parse(percentEncoded(uuid, "-_.")));
  const auto unfollow = make<LibraryPodcastUnfollowAction>();
  unfollow->setTitle(localizedString("ACTION_UNFOLLOW"));
  unfollow->setPodcastUuid(uuid);
  unfollow->setSource(source);
  unfollow->setPresentationStyle(ActionPresentationStyle::destructive);
  // Without a source the target is null, and the actions are still made.
  const Weak<UIResponder> target = source ? source->view() : nullptr;
  return make<UIMenu>(
      "", std::vector<Ref<UIMenuElement>>{settings->createUIAction(target), unfollow->createUIAction(target)});
}

void BookmarkButtonPresenter::init(Data data, Ref<BaseObjectGraph> graph) {
  data_ = std::move(data);
  bookmarks_ = graph->inject<BookmarksController>();
  machine_ = graph->inject<EpisodeStateController<EpisodeBookmarkState>>()->stateMachine(data_);
  machine_->addStateTransitionObserver(weak(this), weakly(this, &BookmarkButtonPresenter::stateDidChange));
}

void BookmarkButtonPresenter::setDelegate(Weak<BookmarkButtonPresenterDelegate> delegate) {
  delegate_ = std::move(delegate);
  if (const auto present = delegate_.lock()) present->didWireView(*this, machine_->currentState());
}

void BookmarkButtonPresenter::setView(Weak<BookmarkButtonView> view) {
  view_ = std::move(view);
  if (const auto present = view_.lock()) present->update(isBookmarked());
}

// The view hears of a change before the delegate does. After a transition to bookmarked that is
// update(true), then stateDidChange with bookmarked.
void BookmarkButtonPresenter::stateDidChange() {
  if (const auto view = view_.lock()) view->update(isBookmarked());
  if (const auto delegate = delegate_.lock()) delegate->stateDidChange(*this, machine_->currentState());
}

void BookmarkButtonPresenter::tap() { bookmarks_->setBookmarked(data_, !isBookmarked()); }

void DownloadButtonPresenter::init(Data data, Ref<BaseObjectGraph> graph) {
  identifier_ = match<std::optional<EpisodeStateIdentifier>>(
      data, [](const std::string& uuid) { return uuid; },
      [](const Ref<LegacyEpisodeLockup>& episode) { return episodeStateIdentifier(*episode); });
  library_ = graph->inject<LibraryActionControllerProtocol>();
  // A lockup may have no identifier. Then there is no machine to observe, state() returns its
  // default and tap does nothing.
  if (!identifier_) return;
  machine_ = graph->inject<EpisodeStateController<EpisodeDownloadState>>()->stateMachine(*identifier_);
  machine_->addStateTransitionObserver(weak(this), weakly(this, &DownloadButtonPresenter::stateDidChange));
}

void DownloadButtonPresenter::setDelegate(Weak<DownloadButtonPresenterDelegate> delegate) {
  delegate_ = std::move(delegate);
  if (const auto present = delegate_.lock()) present->didWireView(*this, state());
}

void DownloadButtonPresenter::setView(Weak<DownloadButtonView> view) {
  view_ = std::move(view);
  if (const auto present = view_.lock()) present->update(state());
}

void DownloadButtonPresenter::stateDidChange() {
  if (const auto view = view_.lock()) view->update(state());
  if (const auto delegate = delegate_.lock()) delegate->stateDidChange(*this, state());
}

DownloadButtonState DownloadButtonPresenter::state() const {
  using Kind = State::Kind;
  if (!machine_) return {};
  return match<State>(
      machine_->currentState().value,
      [](const EpisodeDownloadState::Downloading& running) {
        // An indeterminate download becomes waiting and its fraction is dropped; one that is half
        // done becomes running with 0.5.
        return running.isIndeterminate ? State{Kind::waiting} : State{Kind::running, running.fraction};
      },
      [](const EpisodeDownloadState::Downloaded&) { return State{Kind::downloaded}; },
      [](const auto&) { return State{Kind::notDownloaded}; });
}

void DownloadButtonPresenter::tap() {
  if (!identifier_) return;
  switch (state().kind) {
    case State::Kind::notDownloaded: {
      // A Downloadable state names the episode to fetch, and that name is preferred to the
      // identifier. machine_ is set here, because init fetches it whenever there is an identifier,
      // which was checked above.
      const auto* known = std::get_if<EpisodeDownloadState::Downloadable>(&machine_->currentState().value);
      library_->download(known ? known->episode : describe(*identifier_), true);
      break;
    }
    case State::Kind::running:
    case State::Kind::waiting:
      library_->cancelDownload(*identifier_);
      break;
    case State::Kind::downloaded:
      break;
  }
}

// A title in the display properties wins over the localized default. The offer is dereferenced for
// its id, so it must not be null.
void PodcastOfferButtonPresenter::init(OfferDisplayProperties displayProperties, Ref<Action> buttonAction,
                                       Ref<ShowStateController> showStateController) {
  title_ = displayProperties.title.value_or(localizedString("PRODUCT_FOLLOW_BUTTON_TITLE"));
  buttonAction_ = std::move(buttonAction);
  machine_ = showStateController->stateMachine(displayProperties.showOffer->orrinId());
  machine_->addStateTransitionObserver(weak(this), weakly(this, &PodcastOfferButtonPresenter::updateView));
}

// Takes the action off the earlier view first, so a tap on a replaced button no longer gets here.
// An empty view therefore just detaches, and updateView returns early.
void PodcastOfferButtonPresenter::setView(Weak<PodcastOfferButtonPresenterView> view) {
  if (const auto earlier = view_.lock()) earlier->removeAllActions(this);
  view_ = std::move(view);
  if (const auto present = view_.lock()) present->addButtonTapped({this, &PodcastOfferButtonPresenter::didTap});
  updateView();
}

void PodcastOfferButtonPresenter::updateView() {
  const auto view = view_.lock();
  if (!view) return;
  switch (followState(machine_->currentState()).kind) {
    case FollowState::Kind::notFollowed:
      // Only this state passes the title on; the two others leave it unset.
      return view->update({PodcastOfferState::Kind::notFollowing, title_});
    case FollowState::Kind::inProgress:
      return view->update({PodcastOfferState::Kind::inProgress});
    case FollowState::Kind::followed:
      return view->update({PodcastOfferState::Kind::following});
  }
}

// The view performs the action and is passed along as the second argument. Without an action, or
// once the view is gone, a tap does nothing.
void PodcastOfferButtonPresenter::didTap() {
  const auto view = view_.lock();
  if (view && buttonAction_) view->perform(buttonAction_, view);
}

}
