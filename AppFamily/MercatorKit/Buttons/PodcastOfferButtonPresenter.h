// Follows the state machine of its show. The view is told when it is set and at every change.
#pragma once

#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/MercatorKit/Buttons/OfferButtonPresenterView.h"
#include "AppFamily/MercatorKit/Models/OfferDisplayProperties.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Action;

struct PodcastOfferState {
  enum class Kind { notFollowing, following, inProgress } kind = Kind::notFollowing;
  std::string title{};  // while not following
};
class PodcastOfferButtonPresenterView : public virtual OfferButtonPresenterView {
 public:
  virtual void update(PodcastOfferState state) = 0;
};
class PodcastOfferButtonPresenter : public Object {
 public:
  void init(OfferDisplayProperties displayProperties, Ref<Action> buttonAction,
            Ref<ShowStateController> showStateController);
  void setView(Weak<PodcastOfferButtonPresenterView> view);

 private:
  void updateView();
  void didTap();

  std::string title_;
  Ref<Action> buttonAction_;
  Ref<ShowStateMachine> machine_;
  Weak<PodcastOfferButtonPresenterView> view_;
};

}
