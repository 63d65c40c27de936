/*
 * Drives the Mac controls and the filter button through their public calls and through simulated
 * pointer input, then checks sizes, colours, selection and the number of reported changes. The
 * tests begin with resetSystem(), as the current device and InputDispatcher::shared() outlive a
 * single test. Where key status or touches matter, the control sits in a UIWindow that is made key
 * first and hidden at the end.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Controls/FilterButton.h"
#include "CorvinaStoreUI/Controls/Mac/MacButton.h"
#include "CorvinaStoreUI/Controls/Mac/MacSegmentedControl.h"
#include "CorvinaStoreUI/Controls/Mac/MacSubscribeButton.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(MacControls, aButtonTakesTheSizeAndColoursOfItsStyle) {
  resetSystem();
  using enum MacButton::Style;
  const auto button = make<MacButton>(round, MacButton::Symbol::play, MacButton::Fill::keyColor);
  // The title is there to be ignored: a round button measures 28 by 28 however long its title is,
  // and whatever size it is offered.
  button->setTitle("A title that is much too long", UIControl::State::normal);
  EXPECT_EQ(button->sizeThatFits({1000, 1000}), (CGSize{28, 28}));
  const auto white = button->imageView()->tintColor();
  button->setStyle(standard, MacButton::Symbol::play, MacButton::Fill::lightKeyColor);
  EXPECT_EQ(button->intrinsicContentSize().height, 29);
  // The glyph is still play, so the new tint can only come from the change of style and fill.
  EXPECT_NE(button->imageView()->tintColor(), white);
  button->setStyle(tall, MacButton::Symbol::none, MacButton::Fill::lightKeyColor);
  EXPECT_EQ(button->intrinsicContentSize().height, 48);
}

TEST(MacControls, theFollowButtonShrinksToACheckMark) {
  resetSystem();
  const auto button = make<MacSubscribeButton>();
  int changes = 0;
  button->setVisibilityChangeHandler([&] { ++changes; });
  button->update({PodcastOfferState::Kind::notFollowing, "Get"});
  EXPECT_GT(button->intrinsicContentSize().width, 40);
  EXPECT_TRUE(button->isUserInteractionEnabled());
  // This state carries no title. The button keeps the look of the update before it, so "Get"
  // stays, and only touches are turned off.
  button->update({PodcastOfferState::Kind::inProgress});
  EXPECT_EQ(button->addableTitle(), "Get");
  EXPECT_FALSE(button->isUserInteractionEnabled());
  button->update({PodcastOfferState::Kind::following});
  // configure was not called, so there is no menu for the followed button to open.
  EXPECT_FALSE(button->isUserInteractionEnabled()) << "a tap would do nothing";
  EXPECT_EQ(button->addableTitle(), std::nullopt);
  EXPECT_EQ(button->actionButton()->accessibilityLabel(), "Following");
  EXPECT_EQ(button->intrinsicContentSize(), (CGSize{28, 28}));
  // Each of the three updates reports once, even the one in progress that left the title alone.
  EXPECT_EQ(changes, 3);
}

TEST(MacControls, aFilterLightsUpUnderThePointer) {
  resetSystem();
  Device::mac().becomeCurrent();
  const auto window = make<UIWindow>();
  const auto button = make<FilterButton>(FilterButton::defaultConfiguration());
  button->setTitle("All Episodes", UIControl::State::normal);
  button->setFrame({20, 20, 120, 28});
  window->addSubview(button);
  window->makeKeyAndVisible();
  auto& input = InputDispatcher::shared();
  // Reads the configuration anew at each call, so the checks below follow the present state: 0 at
  // rest, 0.05 under the pointer, 0.1 while pressed and 1 when selected.
  const auto shade = [&] { return button->configuration()->background.backgroundColor->cgColor().alpha; };
  EXPECT_EQ(shade(), 0);
  input.pointerMoved({30, 30});
  EXPECT_EQ(shade(), 0.05);
  input.pressed({30, 30});
  EXPECT_EQ(shade(), 0.1);
  input.released({30, 30});
  EXPECT_EQ(shade(), 0.05);
  input.pointerMoved({300, 300});
  EXPECT_EQ(shade(), 0);
  button->setSelected(true);
  EXPECT_EQ(shade(), 1);
  // The button is still selected here, so this shows that being disabled wins over being selected.
  button->setEnabled(false);
  EXPECT_EQ(shade(), 0);

  const TextAttributes bold{{NSAttributedStringKey::font, Fonts::bodyEmph()}};
  button->setConfiguration(FilterButton::defaultConfiguration());
  // With a title, this installs it in a copy of the current configuration and then measures. With
  // null it only measures, so the last title stays and the text size is the one thing that differs
  // between the two calls.
  const auto width = [&](const Ref<NSAttributedString>& title) {
    if (title) {
      auto look = *button->configuration();
      look.attributedTitle = title;
      button->setConfiguration(look);
    }
    return button->intrinsicContentSize().width;
  };
  const auto usual = width(make<NSAttributedString>(AttributedString("Unplayed", bold)));
  window->setTraitOverrides({.preferredContentSizeCategory = UIContentSizeCategory::extraExtraLarge});
  EXPECT_GT(width(nullptr), 1.1 * usual) << "its title follows the text size";
  window->setHidden(true);
  resetSystem();
}

TEST(MacControls, segmentsFadeWhileAnotherWindowIsUsed) {
  resetSystem();
  Device::mac().becomeCurrent();
  const auto window = make<UIWindow>(CGRect(0, 0, 200, 60)), other = make<UIWindow>();
  const auto control = make<MacSegmentedControl>(MacSegmentedControl::Style::chrome,
                                                 std::vector<MacSegmentedControl::Item>{{"Day"}, {"Week"}, {"Month"}});
  control->setSelectedSegmentIndex(1);
  control->setFrame({{20, 20}, control->intrinsicContentSize()});
  window->addSubview(control);
  // Layout is finished before painting, so that two pictures differ by the state of the segments
  // and not by layout that was still pending.
  const auto look = [&] {
    window->layoutIfNeeded();
    return Painting("segments", window->bounds().size, [&](CGContext& context) { window->paint(context); });
  };
  window->makeKeyAndVisible();
  const auto inUse = look();
  // Nothing is called on the control itself: the first window loses key status to the other one,
  // and the control has to notice that by its notifications.
  other->makeKeyAndVisible();
  EXPECT_FALSE(look() == inUse);
  window->makeKeyAndVisible();
  EXPECT_TRUE(look() == inUse);
  for (const auto& each : {window, other}) each->setHidden(true);
  resetSystem();
}

TEST(MacControls, segmentsAreChosenAndGivenUp) {
  resetSystem();
  const auto window = make<UIWindow>();
  const auto control = make<MacSegmentedControl>(MacSegmentedControl::Style::chrome,
                                                 std::vector<MacSegmentedControl::Item>{{"Day"}, {"Week"}, {"Month"}});
  int changes = 0;
  control->addAction(make<UIAction>("", [&](UIAction&) { ++changes; }), UIControl::Event::valueChanged);
  control->setFrame({{20, 20}, control->intrinsicContentSize()});
  window->addSubview(control);
  window->makeKeyAndVisible();
  window->layoutIfNeeded();
  const auto tap = [&](CGFloat x) { InputDispatcher::shared().tap(control.get(), CGPoint{x, 10}); };
  tap(10);
  EXPECT_EQ(control->selectedSegmentIndex(), 0);
  // These are window coordinates: 20 is the control's left edge, so the press lands 12 points
  // inside its right edge, on the last segment. A cancelled touch never reaches endTracking, so
  // the selection stays at 0.
  InputDispatcher::shared().pressed({20 + control->bounds().width() - 12, 30});
  InputDispatcher::shared().cancelled();
  EXPECT_EQ(control->selectedSegmentIndex(), 0);
  // Without deselection, a tap on the selected segment selects it again and still sends
  // valueChanged.
  tap(10);
  EXPECT_EQ(control->selectedSegmentIndex(), 0);
  control->setAllowsDeselection(true);
  tap(10);
  EXPECT_EQ(control->selectedSegmentIndex(), std::nullopt);
  // The three taps count: one selects, one repeats the selection and one gives it up. The
  // cancelled press adds nothing.
  EXPECT_EQ(changes, 3);
  window->setHidden(true);
}

}
}
