#include "AppFamily/MercatorKit/Buttons/PodcastOfferButtonPresenter.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Buttons/FollowButtonPresenter.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"

namespace CorvinaKit::MercatorKit {

void PodcastOfferButtonPresenter::init(OfferDisplayProperties displayProperties, Ref<Action> buttonAction,
                                       Ref<ShowStateController> showStateController) {
  title_ = displayProperties.title.value_or(localizedString("PRODUCT_FOLLOW_BUTTON_TITLE"));
  buttonAction_ = std::move(buttonAction);
  machine_ = showStateController->stateMachine(displayProperties.showOffer->identifier());
  machine_->addStateTransitionObserver(weak(this), weakly(this, &PodcastOfferButtonPresenter::updateView));
}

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
      return view->update({PodcastOfferState::Kind::notFollowing, title_});
    case FollowState::Kind::inProgress:
      return view->update({PodcastOfferState::Kind::inProgress});
    case FollowState::Kind::followed:
      return view->update({PodcastOfferState::Kind::following});
  }
}

void PodcastOfferButtonPresenter::didTap() {
  const auto view = view_.lock();
  if (view && buttonAction_) view->perform(buttonAction_, view);
}

}
