/*
 * Checks both directions of hosting: toolkit views inside a view tree, and a HostingView that the
 * toolkit measures, updates and lays out. HostedButton wraps PlayButton as the sample toolkit
 * view, and a counter tells how often one was made. Expected sizes rest on Letters taking 10 by 20
 * for a character.
 */
#include "Platform/Vellum/Hosting/HostingView.h"

#include <gmock/gmock.h>

#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

class PlayButton : public UIView {
 public:
  int data = 0;
  CGSize own{60, 30};
  CGSize intrinsicContentSize() const override { return own; }
};
int made = 0;

struct HostedButton {
  int data = 0;
  Ref<PlayButton> makeUIView() const {
    ++made;
    auto button = make<PlayButton>();
    // At 750 the button doesn't stretch when it is offered more than its own size.
    button->setContentHuggingPriority(750, UIAxis::both);
    return button;
  }
  void updateUIView(PlayButton& button) const { button.data = data; }
};

class HostingViewTests : public testing::Test {
 protected:
  void SetUp() override {
    resetUIKit();
    made = 0;
  }
};

TEST_F(HostingViewTests, toolkitViewsAreMadeOnceAndKeptInOrder) {
  auto content = [](int data) {
    // The negative padding makes the slot 50 by 20, smaller than the button's 60 by 30.
    return VStack({Letters{"above"}, View(HostedButton{data}).padding(-5), Letters{"below"}});
  };
  TestHost host(content(1));
  // The same kind of view in the same place is updated, not made again.
  host.show(content(7));
  EXPECT_EQ(made, 1);
  auto button = as<PlayButton>(host.view->subviews().at(1));
  ASSERT_TRUE(button);
  EXPECT_EQ(button->data, 7);
  EXPECT_EQ(button->frame().size, (CGSize{60, 30}));  // its own, though its slot is smaller
  // The slot of 20, which is 30 less 5 at the top and at the bottom, lies between two gaps of 8.
  EXPECT_EQ(host.frame("below").minY() - host.frame("above").maxY(), 8 + 20 + 8);

  button->own = {90, 40};
  // Sizes are remembered, so a new one counts once the button has announced it.
  button->invalidateIntrinsicContentSize();
  host.layOut();
  EXPECT_EQ(button->frame().size, (CGSize{90, 40}));
}

TEST_F(HostingViewTests, toolkitViewsGiveWayByTheirPriorities) {
  // Of the 100 offered, a view of 60 takes all with weak hugging and stays at 60 with firm
  // hugging. One of 160 shrinks to 100 if its resistance is weak. A width of -1 stands for no size
  // of its own, so the offer is taken.
  struct Case {
    CGFloat own;
    UILayoutPriority hugging, resistance;
    CGFloat width;
  } cases[] = {
      {60, 250, 750, 100}, {60, 750, 750, 60}, {160, 250, 750, 160}, {160, 250, 250, 100}, {-1, 250, 750, 100}};
  for (auto& each : cases) {
    struct Firm {
      Case how;
      Ref<UIView> makeUIView() const {
        auto view = make<PlayButton>();
        view->own = {how.own, 10};
        view->setContentHuggingPriority(how.hugging, UIAxis::both);
        view->setContentCompressionResistancePriority(how.resistance, UIAxis::both);
        return view;
      }
    };
    EXPECT_EQ(sizeOf(Firm{each}, {100, 0}).width, each.width) << each.own << " " << each.hugging;
  }
}

TEST_F(HostingViewTests, toolkitViewsReactBeyondTheirEdges) {
  TestHost host(View(HostedButton{}).padding({-14, -16, -16, -8}).opacity(0.5), {200, 200});
  // The button lies one level deeper here, inside the view that the faded content gets.
  auto button = host.view->subviews().front()->subviews().front();
  button->setHitTestInsets({-14, -16, -16, -8});
  auto top = button->convertTo(CGPoint{30, 0}, host.view.get());
  // The insets reach 14 above the button, so a touch 13 above it hits the button and one 15 above
  // it goes to the host.
  EXPECT_EQ(host.view->hitTest({top.x, top.y - 13}, nullptr), button);
  EXPECT_EQ(host.view->hitTest({top.x, top.y - 15}, nullptr), host.view);
}

TEST_F(HostingViewTests, aHostIsMeasuredLikeAnyView) {
  auto view = make<HostingView>(Letters{"twelve chars"});
  // Twelve characters are 120 wide, which makes two lines of 60 and a height of 40.
  EXPECT_EQ(view->systemLayoutSizeFitting({60, 0}, 1000, 50), (CGSize{60, 40}));
  EXPECT_EQ(view->sizeThatFits({60, 1e9}), (CGSize{60, 40}));
}

TEST_F(HostingViewTests, aHostAnnouncesItsNewIdealSize) {
  struct Growing {
    State<bool> isLong{false};
    // Evaluating the body fills this block, which lets the test change the state from outside.
    Block* grow = nullptr;
    View body() const {
      *grow = [*this] { isLong.set(true); };
      return Letters{isLong() ? "longer" : "long"};
    }
  };
  class Listener : public UIView {
   public:
    int heard = 0;
    void subviewDidInvalidateIntrinsicContentSize(UIView&) override { ++heard; }
  };
  Block grow;
  auto listener = make<Listener>();
  auto view = make<HostingView>(Growing{.grow = &grow});
  listener->addSubview(view);
  // This question has to come first: a host whose ideal size was never asked for doesn't announce
  // a new one.
  EXPECT_EQ(view->intrinsicContentSize(), (CGSize{40, 20}));
  view->layoutIfNeeded();
  auto before = listener->heard;
  grow();
  // The announcement comes out of the layout pass, where the new ideal size is compared with the
  // remembered one.
  view->layoutIfNeeded();
  EXPECT_EQ(listener->heard, before + 1);
  EXPECT_EQ(view->intrinsicContentSize(), (CGSize{60, 20}));
}

TEST_F(HostingViewTests, aNewConfigurationOfTheSameKindKeepsItsViews) {
  UIHostingConfiguration first{HostedButton{1}};
  auto view = as<HostingView>(first.makeContentView());
  ASSERT_TRUE(view);
  view->setFrame({0, 0, 100, 100});
  view->layoutIfNeeded();
  auto button = view->subviews().front();
  // Both configurations hold a HostedButton, so the second updates the existing button; the
  // Letters further down replace it.
  EXPECT_TRUE(view->take(UIHostingConfiguration{HostedButton{2}}));
  view->layoutIfNeeded();
  EXPECT_EQ(view->subviews().front(), button);
  EXPECT_EQ(as<PlayButton>(button)->data, 2);
  EXPECT_TRUE(view->take(UIHostingConfiguration{Letters{"other"}}));
  view->layoutIfNeeded();
  EXPECT_FALSE(as<PlayButton>(view->subviews().front()));
}

TEST_F(HostingViewTests, aLayerIsAViewOfItsOwn) {
  auto bar = [](CGFloat width) {
    return LayerView<CAShapeLayer>([width](CAShapeLayer& layer) { layer.setLineWidth(width); });
  };
  TestHost host(bar(2), {50, 40});
  host.show(bar(3));
  auto view = host.view->subviews().front();
  // A bare layer view has no size of its own and fills the whole offer.
  EXPECT_EQ(view->frame(), CGRect(0, 0, 50, 40));
  EXPECT_EQ(as<CAShapeLayer>(view->layer())->lineWidth(), 3);
}

TEST_F(HostingViewTests, aControllersContentKeepsToTheSafeArea) {
  auto controller = make<HostingController>(
      View(Letters{"text"}).frame({.maxWidth = infinity, .maxHeight = infinity}).background(Color::black()));
  auto window = make<UIWindow>(CGRect(0, 0, 100, 200));
  window->setSafeAreaInsets({.top = 40, .bottom = 20});
  window->setRootViewController(controller);
  window->setHidden(false);
  window->layoutIfNeeded();
  auto subviews = controller->view()->subviews();
  ASSERT_EQ(subviews.size(), 2u);
  EXPECT_EQ(subviews[0]->frame(), CGRect(0, 0, 100, 200));  // the background goes on to the edges
  // The safe area runs from 40 to 180, and its middle is 110.
  EXPECT_EQ(subviews[1]->frame().midY(), 110);
  window->setHidden(true);
}

}
}
