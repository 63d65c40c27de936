// Follows the state machine of its episode. Delegate and view are told when they are set and at every change.
#pragma once

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class BookmarkButtonPresenter;
class BookmarksController;

class BookmarkButtonPresenterDelegate {
 public:
  virtual ~BookmarkButtonPresenterDelegate() = default;
  // Called from setDelegate with the state at that moment, so a delegate can draw its first state
  // without waiting for a transition.
  virtual void didWireView(BookmarkButtonPresenter& presenter, EpisodeBookmarkState initialState) = 0;
  virtual void stateDidChange(BookmarkButtonPresenter& presenter, EpisodeBookmarkState state) = 0;
};
class BookmarkButtonView {
 public:
  virtual ~BookmarkButtonView() = default;
  virtual void update(bool isBookmarked) = 0;
};
class BookmarkButtonPresenter : public Object {
 public:
  using Data = EpisodeStateIdentifier;
  // Comes before all other calls, because it fetches the machine and the controller that they use.
  void init(Data data, Ref<BaseObjectGraph> graph);
  void setDelegate(Weak<BookmarkButtonPresenterDelegate> delegate);
  void setView(Weak<BookmarkButtonView> view);
  // Read from the machine at each call and not cached, so it can't lag behind. Whatever isn't
  // bookmarked counts as off.
  bool isBookmarked() const { return machine_->currentState() == EpisodeBookmarkState::bookmarked; }
  void tap();

 private:
  void stateDidChange();

  Data data_;
  Ref<BookmarksController> bookmarks_;
  Ref<EpisodeStateMachine<EpisodeBookmarkState>> machine_;
  // Weak, so the presenter doesn't keep its listeners alive. Each use locks first and skips one
  // that is gone.
  Weak<BookmarkButtonPresenterDelegate> delegate_;
  Weak<BookmarkButtonView> view_;
};

}

}
