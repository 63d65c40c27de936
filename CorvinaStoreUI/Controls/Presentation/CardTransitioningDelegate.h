// Shows a controller as a card over a dimmed background.
#pragma once

#include <variant>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit::CorvinaStoreUI {

struct CardConfiguration {
  struct Window {};  // dims all of it
  struct PresentingController {};  // only the controller that asked for the card
  std::variant<PresentingController, Window, CGRect> dimmingArea{};
  bool isModal = false;  // else a tap beside it closes it
  CGSize offset{};
  CGSize initialSize{550, 450};  // where the controller prefers none
  enum class Position { center, top } position = Position::center;
  CACornerMask cornerMask = UIRectCorner::allCorners;
};

class CardTransitioningDelegate : public Object, public UIViewControllerTransitioningDelegate {
 public:
  void init(CardConfiguration configuration = {}) { configuration_ = configuration; }
  const CardConfiguration& configuration() const { return configuration_; }
  Ref<UIPresentationController> presentationControllerForPresented(Ref<UIViewController> presented,
                                                                   Ref<UIViewController> presenting,
                                                                   Ref<UIViewController> source) override;
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForPresented(Ref<UIViewController> presented,
                                                                             Ref<UIViewController> presenting,
                                                                             Ref<UIViewController> source) override;
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForDismissed(Ref<UIViewController> dismissed) override;

 private:
  CardConfiguration configuration_;
};

struct TransitioningDelegateProvider {  // one for each context that shows cards, null for the others
  static Ref<CardTransitioningDelegate> delegateForContext(FlowPresentationContext context);
};

}
