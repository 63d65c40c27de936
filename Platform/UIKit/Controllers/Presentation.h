// One controller shown over another, from `present` until it is gone again.
#pragma once

#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/TransitionRun.h"

namespace CorvinaKit {

class UIPresentationController;

Ref<UIViewController> pageShownBy(const Ref<UIViewController>& container);  // the container itself if it shows none

class Presentation : public Object {  // belongs to the presenter
 public:
  void init(Ref<UIViewController> presented, const Ref<UIViewController>& presenter);
  ~Presentation() override;
  const Ref<UIViewController>& presented() const;
  Ref<UIViewController> presenter() const;
  const Ref<UIPresentationController>& controller() const;
  const Ref<UIView>& containerView() const;  // null before and after
  bool fillsContainer() const;  // nothing is seen of what lies behind
  bool isClosing() const;

  void open(const Ref<UIViewController>& source, bool isAnimated, Block completion);
  void close(bool isAnimated, Block completion);  // waits while it is opening or closing
  void afterTransition(Block block);  // once the one that is running has ended, well or not
  void preferredContentSizeDidChange(UIViewController& child);

 private:
  enum class State { opening, open, closing, closed };
  using Animator = Ref<UIViewControllerAnimatedTransitioning>;

  Ref<UIPresentationController> makeController(const Ref<UIViewController>& source) const;
  void willOpen(bool addsView);
  void willClose();
  void tidyUp(bool isFinished);
  void didEnd(bool isFinished, const Block& completion);
  void run(TransitionRun::Plan plan, const Animator& animator, Block completion);
  void finishTransition();
  void takeFocus(), giveFocusBack();

  Ref<UIViewController> presented_{};
  Weak<UIViewController> presenter_{};
  Ref<UIPresentationController> controller_{};
  Ref<UIView> container_{};
  Weak<UIResponder> focus_{};  // had it when the closing began
  Ref<TransitionRun> run_{};
  std::vector<Block> waiting_{};
  State state_ = State::opening;
  bool hasBegun_ = false;
};

}
