// One change of screen: announces who comes and goes, lets an animator or an interaction move the views, and when that
// reports its end tidies up and announces who has come and gone.
#pragma once

#include <functional>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit {

class TransitionRun : public Object {
 public:
  struct Plan {
    std::vector<Weak<UIViewController>> within{};  // have the coordinator meanwhile, and with them all below
    Ref<UIViewController> leaving{}, coming{};  // who is told; either may be null
    std::function<UIViewControllerContextTransitioning::Parts()> parts{};  // asked after telling
    bool isAnimated = false;
    std::function<Ref<UIViewControllerAnimatedTransitioning>()> animator{};  // likewise, if animated
    Ref<UIViewControllerInteractiveTransitioning> interaction{};  // moves the views in the animator's place
    bool canBeCancelled = false;  // else any report of the end counts as success
    Block willStart{};  // the coordinator exists, nobody has been told yet
    std::function<void(bool finished)> tidyUp{};  // puts the views where they belong
    std::function<void(bool finished)> completion{};  // everybody has been told
  };
  void init(Plan plan);
  void start();  // returns when all is done, unless somebody moves the views
  void finishNow();
  bool isStarting() const { return isStarting_; }

 private:
  void complete(bool finished);
  void end();
  static void layOut(const Ref<UIViewController>& controller);
  void tell(const Ref<UIViewController>& controller, bool appears) const;

  Plan plan_{};
  Ref<UIViewControllerTransitionCoordinator> coordinator_{};
  Weak<UIViewControllerContextTransitioning> context_{};  // belongs to whoever moves the views
  bool isAnimated_ = false, isStarting_ = false, isComplete_ = false, isFinished_ = false;
};

}
