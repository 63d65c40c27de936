// The way of one touch: the gesture recognisers that were there at its start, then the view that was hit.
#pragma once

#include <deque>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

class UIGestureRecognizer;
class UIView;

class TouchRoute {
 public:
  explicit TouchRoute(Ref<UITouch> touch);
  const Ref<UITouch>& touch() const { return touch_; }
  const std::vector<Ref<UIGestureRecognizer>>& recognizers() const { return recognizers_; }
  bool contains(const UIGestureRecognizer& recognizer) const;

  void show(UITouchPhase phase);  // to the recognisers; the view's turn comes with deliver
  bool deliver();  // what the view may see by now; false if something has to wait
  void cancelInView();  // it sees nothing more
  void dropDecided(std::vector<Ref<UIGestureRecognizer>>& into);  // once the touch has ended
  bool isOver() const;  // for everyone
  bool isKeptFrom(const UIGestureRecognizer& recognizer) const;  // by a control that is nearer

 private:
  bool mustWait() const;

  Ref<UITouch> touch_;
  Ref<UIView> view_;
  std::vector<Ref<UIGestureRecognizer>> recognizers_{};  // those of edges, then the nearest first; fixed while it lasts
  std::deque<UITouchPhase> forView_{};
  bool isInView_ = false;  // it has seen the start, not the end
  bool isCancelledInView_ = false;
};

}
