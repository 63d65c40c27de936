// Follows the state machine of its show, and how much room there is for downloads. The delegate is told when it is set
// and at every change.
#pragma once

#include <optional>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIMenu;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

struct FollowState {  // FollowButtonPresenter::State
  enum class Kind { notFollowed, inProgress, followed } kind = Kind::notFollowed;
  bool isPaused = false;
  bool operator==(const FollowState&) const = default;
};
FollowState followState(const ShowState& state);
class FollowButtonPresenterDelegate {
 public:
  virtual ~FollowButtonPresenterDelegate() = default;
  virtual void followStateDidChange(FollowState state, ZTPodcastEpisodeLimit episodeLimit,
                                    CapacityLevel capacityLevel) = 0;
};
class FollowButtonPresenter : public Object {
 public:
  using State = FollowState;
  using Data = decltype(HeaderButtonItem::Follow::data);
  void init(Data data, bool displaySuccessHUD, Ref<BaseObjectGraph> graph);
  void setDelegate(Weak<FollowButtonPresenterDelegate> delegate);  // which then hears of the present state
  State state() const;
  ZTPodcastEpisodeLimit episodeLimit() const;
  CapacityLevel capacityLevel() const;
  void follow(std::optional<InteractionContext> context = {}, std::optional<PresentationSource> source = {},
              std::optional<ChildAndParentLocation> location = {});  // outlives the presenter
  Ref<UIMenu> menu(std::optional<InteractionContext> context = {}, std::optional<PresentationSource> source = {});

 private:
  void notify() const;
  Later<bool> request() const;

  Data data_;
  EpisodeStateIdentifier identifier_;
  bool displaySuccessHUD_ = false;
  Ref<BaseObjectGraph> graph_;
  Ref<ShowStateMachine> machine_;
  Combine::AnyCancellable capacityUpdates_;
  Weak<FollowButtonPresenterDelegate> delegate_;
};

}

}
