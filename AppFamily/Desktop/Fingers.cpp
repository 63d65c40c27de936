/*
 * Turns touch events into the single stream of press, move, release and cancel that
 * InputDispatcher takes. One finger is followed at a time, and moves and releases of the others
 * are dropped.
 */
#include "AppFamily/Desktop/Fingers.h"

#include <QTouchEvent>

#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::Desktop {

void Fingers::follow(const QTouchEvent& event) {
  auto& input = InputDispatcher::shared();
  const auto leave = [&] {
    followed_.reset();
    input.pointerLeft();
  };
  if (event.type() == QEvent::TouchCancel) {  // the desktop's own gesture, or a palm beside a pen
    input.cancelled();
    return leave();
  }
  for (const auto& point : event.points()) {
    const CGPoint place{point.position().x(), point.position().y()};
    const bool isFollowed = followed_ && followed_->number == point.id();
    // A second finger takes over as long as the followed one hasn't moved. The dispatcher then
    // gets a new press without a release of the old one.
    if (point.state() == QEventPoint::Pressed && !(followed_ && followed_->hasMoved)) {
      followed_ = {point.id(), place};
      input.pressed(place);
    } else if (point.state() == QEventPoint::Updated && isFollowed) {
      followed_->hasMoved |= UITapGestureRecognizer::hasMoved(followed_->start, place);
      input.pointerMoved(place);
    } else if (point.state() == QEventPoint::Released && isFollowed) {
      input.released(place);
      leave();
    }
  }
}

}
