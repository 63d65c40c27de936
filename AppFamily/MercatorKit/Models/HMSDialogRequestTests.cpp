/*
 * Checks what the message controller tells its delegate when it appears twice and its button is
 * pressed once. The delegate writes each call into one list of strings, so the test compares the
 * order of the calls as well as their content.
 */
#include "AppFamily/MercatorKit/Models/HMSDialogRequest.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;

// Selections are noted as request and action, such as "offer accept", with a dash for a missing
// identifier; events as their JSON.
struct RecordingDelegate : Object, HMSUIMessageViewControllerDelegate {
  void didSelectAction(UIViewController&, Ref<HMSDialogRequest> request,
                       std::optional<std::string> identifier) override {
    calls.push_back(request->identifier() + " " + identifier.value_or("-"));
  }
  void enqueueEvent(UIViewController&, const JSON& fields, std::optional<std::string>) override {
    calls.push_back(fields.dump());
  }
  std::vector<std::string> calls;
};

// Searches depth first and returns null when there is no button in the tree.
Ref<UIButton> buttonIn(const Ref<UIView>& view) {
  if (const auto button = as<UIButton>(view)) return button;
  for (const auto& subview : view->subviews())
    if (const auto button = buttonIn(subview)) return button;
  return nullptr;
}

TEST(HMSUIMessageViewControllerTest, reportsItsFirstAppearanceAndEachClick) {
  resetFamily();
  const auto request = make<HMSDialogRequest>();
  request->setIdentifier("offer");
  request->setTitle("Three months free");
  request->setMessage("Hear every show of Northern Light without a break.");
  request->setActions({{"accept", "Try It Free"}});
  const auto delegate = make<RecordingDelegate>();
  const auto controller = make<HMSUIMessageViewController>(request);
  // The controller gets a weak reference, so the local variable must keep the delegate alive.
  controller->setDelegate(weak<HMSUIMessageViewControllerDelegate>(delegate.get()));
  controller->view()->setFrame({0, 0, 320, 140});
  controller->view()->layoutIfNeeded();
  // The second round must add no further dialog event.
  for (int time = 0; time < 2; ++time) {
    controller->beginAppearanceTransition(true, false);
    controller->endAppearanceTransition();
    controller->beginAppearanceTransition(false, false);
    controller->endAppearanceTransition();
  }
  // Both event bits go out in one call, and the list below expects a single click from them.
  buttonIn(controller->view())->sendActions(UIControl::Event::touchUpInside | UIControl::Event::primaryActionTriggered);
  EXPECT_THAT(delegate->calls,
              ElementsAre(R"({"eventType":"dialog"})", R"({"eventType":"click","targetId":"accept"})", "offer accept"));
  EXPECT_GT(controller->view()->systemLayoutSizeFitting({320, 0}, 1000).height, 60);
}

}
}
