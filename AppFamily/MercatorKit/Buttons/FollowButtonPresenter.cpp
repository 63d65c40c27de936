#include "AppFamily/MercatorKit/Buttons/FollowButtonPresenter.h"

#include <string>
#include <variant>
#include <vector>

#include "AppFamily/CorvinaFoundation/DeviceCapacity.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/Following.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::MercatorKit {

FollowState followState(const ShowState& state) {
  using Kind = FollowState::Kind;
  if (std::holds_alternative<ShowState::FollowPending>(state.value)) return {Kind::inProgress};
  if (!state.isSubscribed()) return {Kind::notFollowed};
  return {Kind::followed, std::get<ShowState::InLibrary>(state.value).isPaused};
}

static EpisodeStateIdentifier identifierOf(const FollowButtonPresenter::Data& show) {
  return match<EpisodeStateIdentifier>(
      show, [](const Ref<ShowOffer>& offer) { return offer->identifier(); },
      [](const std::string& uuid) { return uuid; });
}

void FollowButtonPresenter::init(Data data, bool displaySuccessHUD, Ref<BaseObjectGraph> graph) {
  data_ = std::move(data);
  identifier_ = identifierOf(data_);
  displaySuccessHUD_ = displaySuccessHUD;
  graph_ = std::move(graph);
  machine_ = graph_->inject<ShowStateController>()->stateMachine(identifier_);
  machine_->addStateTransitionObserver(weak(this), weakly(this, &FollowButtonPresenter::notify));
  capacityUpdates_ = deviceCapacityLevel()->dropFirst().sink(weakly(this, &FollowButtonPresenter::notify));
}

void FollowButtonPresenter::setDelegate(Weak<FollowButtonPresenterDelegate> delegate) {
  delegate_ = std::move(delegate);
  notify();
}

void FollowButtonPresenter::notify() const {
  if (const auto delegate = delegate_.lock()) delegate->followStateDidChange(state(), episodeLimit(), capacityLevel());
}

FollowState FollowButtonPresenter::state() const { return followState(machine_->currentState()); }

ZTPodcastEpisodeLimit FollowButtonPresenter::episodeLimit() const {
  const auto* show = std::get_if<ShowState::InLibrary>(&machine_->currentState().value);
  return show ? show->episodeLimit : ZTPodcastEpisodeLimit();
}

CapacityLevel FollowButtonPresenter::capacityLevel() const { return deviceCapacityLevel()->value(); }

Later<bool> FollowButtonPresenter::request() const {
  const auto library = graph_->inject<LibraryActionControllerProtocol>();
  return match(
      data_, [&](const std::string& uuid) { return library->follow(uuid, displaySuccessHUD_); },
      [&](const Ref<ShowOffer>& offer) { return MercatorKit::follow(*offer, *library, displaySuccessHUD_); });
}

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
  const auto before = machine_->currentState();
  machine_->transition({ShowState::FollowPending()});
  answerOf(request())->then([machine = machine_, before](const Result<bool>& answer) {
    if (!answer) MCRLog("Couldn't follow: " + answer.error()->localizedDescription(), LogType::error);
    if (followState(machine->currentState()).kind != State::Kind::inProgress) return;  // the library has said it
    const bool isFollowed = answer && answer.value();
    machine->transition(isFollowed ? ShowState{ShowState::InLibrary{.isFollowed = true}} : before);
  });
}

Ref<UIMenu> FollowButtonPresenter::menu(std::optional<InteractionContext>, std::optional<PresentationSource> source) {
  const auto uuid = describe(identifier_);
  const auto settings = make<FlowAction>(FlowPage::showSettings);
  settings->setTitle(localizedString("ACTION_SETTINGS"));
  settings->setPageUrl(URL::parse(percentEncoded(uuid, "-_.")));
  const auto unfollow = make<LibraryPodcastUnfollowAction>();
  unfollow->setTitle(localizedString("ACTION_UNFOLLOW"));
  unfollow->setPodcastUuid(uuid);
  unfollow->setSource(source);
  unfollow->setPresentationStyle(ActionPresentationStyle::destructive);
  const Weak<UIResponder> target = source ? source->view() : nullptr;
  return make<UIMenu>(
      "", std::vector<Ref<UIMenuElement>>{settings->createUIAction(target), unfollow->createUIAction(target)});
}

}
