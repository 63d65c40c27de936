/*
 * Keeps a scene's activation state and turns its changes into notifications, first for the scene
 * and then for the application. In the responder chain a scene leads to the application. The main
 * window scene is made at first use, lives as long as the process, and takes its traits from the
 * screen.
 */
#include "Platform/UIKit/UIScene.h"

#include <utility>

#include "Platform/Foundation/NSUserActivity.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/UUID.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UIScene::init() {
  UIResponder::init();
  persistentIdentifier_ = UUID::random().uuidString();
}

Ref<UIResponder> UIScene::next() const { return UIApplication::shared(); }
Ref<NSUserActivity> UIScene::userActivity() const { return userActivity_; }
void UIScene::setUserActivity(Ref<NSUserActivity> activity) { userActivity_ = std::move(activity); }
std::string UIScene::persistentIdentifier() const { return persistentIdentifier_; }

UIScene::ActivationState UIScene::activationState() const { return activationState_; }
void UIScene::setActivationState(ActivationState state) {
  // Stored before anything is posted, so observers read the new state. Setting the same state
  // again posts nothing.
  auto old = std::exchange(activationState_, state);
  if (old == state) return;
  auto& center = NotificationCenter::defaultCenter();
  auto self = strong(this);
  auto application = UIApplication::shared();
  if (state == ActivationState::background) {
    InputDispatcher::shared().cancelled();  // the finger that is still down is somebody else's now
    center.post(UISceneDidEnterBackgroundNotification, self);
    center.post(UIApplicationDidEnterBackgroundNotification, application);
  } else if (old == ActivationState::background) {
    center.post(UISceneWillEnterForegroundNotification, self);
    center.post(UIApplicationWillEnterForegroundNotification, application);
  }
  // Going straight from the background to active therefore posts three notifications, this one
  // last. A change from active to a state other than background posts none.
  if (state == ActivationState::foregroundActive) center.post(UIApplicationDidBecomeActiveNotification, application);
}

Ref<UIWindowScene> UIWindowScene::main() {
  static auto& shared = *new auto(make<UIWindowScene>());
  return shared;
}

UITraitCollection UIWindowScene::traitCollection() const { return UIScreen::main()->traitCollection(); }

}
