/*
 * Turns the bookmark state of one episode into on and off for a view, and a tap into a request for
 * the opposite. The state itself stays in the episode's state machine, so init has to run before a
 * setter or tap reads it.
 */
#include "AppFamily/MercatorKit/Buttons/BookmarkButtonPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"

namespace CorvinaKit::MercatorKit {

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

void BookmarkButtonPresenter::stateDidChange() {
  if (const auto view = view_.lock()) view->update(isBookmarked());
  if (const auto delegate = delegate_.lock()) delegate->stateDidChange(*this, machine_->currentState());
}

// The view isn't touched here. It changes when the machine reports a transition, so two taps
// before that ask for the same value.
void BookmarkButtonPresenter::tap() { bookmarks_->setBookmarked(data_, !isBookmarked()); }

}
