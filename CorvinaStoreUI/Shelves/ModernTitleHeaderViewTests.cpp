/*
 * Checks shelf headers from outside: by tapping their titles, reading their labels and buttons,
 * measuring their fitting heights and comparing paintings. The fixture puts one header on a
 * recording page in a visible window, and a tap that triggers an action shows up in the page's
 * runner. Several tests apply one header after another to the same view, since leftovers of an
 * earlier shelf appear only that way. The last two tests do without the fixture, and the final one
 * lays out a column of examples in each form of the device.
 */
#include "CorvinaStoreUI/Shelves/ModernTitleHeaderView.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButton.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = HeaderAction::Kind;
using Separator = ModernTitleHeaderView::SeparatorOptions;

// Each call makes a new object, so a test that expects a certain action to run has to keep the Ref
// it got, as allShows does.
Ref<Action> action(const std::string& title) {
  const auto action = make<Action>();
  action->setTitle(title);
  return action;
}

// The braced parts stay in the string as they are, since this is a template and not a finished
// address; only the show's name is filled in.
ArtworkModel artworkOf(const std::string& show) {
  return {.urlTemplate = "https://catalogue.example/art/" + show + "/{w}x{h}{c}.{f}", .width = 600, .height = 600};
}

struct Column : UIView {  // as the shelves of a page: each header as high as it wants to be
  void init(std::vector<Ref<ModernTitleHeaderView>> headers) {
    UIView::init();
    headers_ = std::move(headers);
    for (const auto& header : headers_) addSubview(header);
    // Insets go top, left, bottom, right: 20 points at either side, none above or below.
    setLayoutMargins({0, 20, 0, 20});
  }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    CGFloat y = 40;
    for (const auto& header : headers_) {
      // The width is required (1000) while the height of 0 is only a weak wish (50), so the result
      // is the least height that the header's constraints allow at this width. The headers are
      // stacked from 40 down: were the first 60 high, the second would begin at 100.
      const auto height = header->systemLayoutSizeFitting({bounds().width(), 0}, 1000, 50).height;
      header->setFrame({0, y, bounds().width(), height});
      y += height;
    }
  }
  std::vector<Ref<ModernTitleHeaderView>> headers_;
};

struct ModernTitleHeaderViewTest : testing::Test {
  ModernTitleHeaderViewTest() {
    // Member initializers run before this body, so window and page exist already; the graph and
    // the header are made after the reset.
    resetSystem();
    graph = testObjectGraph();
    window->addSubview(page);
    window->makeKeyAndVisible();
    page->setFrame(window->bounds());
    header = add(100);
  }
  ~ModernTitleHeaderViewTest() override {
    // A visible window outlasts the test's own interest in it, so it is taken off the screen
    // before the system is reset for the next test.
    window->setHidden(true);
    resetSystem();
  }
  Ref<ModernTitleHeaderView> add(CGFloat y) {
    auto view = make<ModernTitleHeaderView>();
    page->addSubview(view);
    view->setFrame({0, y, 390, 80});
    return view;
  }
  // The first run of the loop lets pending work such as layout finish before the tap, the second
  // lets the tap take effect. The label is fetched from the current header, so this also works
  // after a test has replaced it.
  void tapTitle() {
    RunLoop::main().run(0.1);
    InputDispatcher::shared().tap(header->accessibilityTitleLabel().get(), CGPoint{10, 10});
    RunLoop::main().run(0.1);
  }

  Ref<BaseObjectGraph> graph;
  Ref<UIWindow> window = make<UIWindow>();
  // The tests never clear its runner, so the recorded actions add up over a test.
  Ref<RecordingPage> page = make<RecordingPage>();
  Ref<ModernTitleHeaderView> header;
};

TEST_F(ModernTitleHeaderViewTest, aReusedHeaderKeepsNothingOfTheLastShelf) {
  const auto allShows = action("all shows");
  header->apply(Header{.title = "Shows", .action = HeaderAction{Kind::titleLink, allShows}}, graph);
  tapTitle();
  EXPECT_THAT(page->runner->actions, testing::ElementsAre(allShows));
  EXPECT_TRUE(header->accessibilityHeaderButton()->isHidden());

  header->apply(Header{.title = "New", .action = HeaderAction{Kind::button, action("See All")}}, graph);
  tapTitle();
  // Still the one action from the first shelf: a tap on the new title must not run the old link.
  EXPECT_EQ(page->runner->actions.size(), 1u);
  EXPECT_FALSE(header->accessibilityHeaderButton()->isHidden());
  EXPECT_EQ(header->accessibilityHeaderButton()->title(UIControl::State::normal), "See All");

  header->apply(std::nullopt, graph);
  EXPECT_TRUE(header->accessibilityHeaderButton()->isHidden());
  EXPECT_EQ(header->accessibilityTitleLabel()->text(), "");
}

TEST_F(ModernTitleHeaderViewTest, hiddenButtonsAndTheirLinksStayAway) {
  header->setForceHideButton(true);
  header->apply(Header{.title = "Shows", .action = HeaderAction{Kind::titleLink, action("all")}}, graph);
  tapTitle();
  EXPECT_TRUE(page->runner->actions.empty());
  header->apply(Header{.title = "Shows", .action = HeaderAction{Kind::button, action("See All")}}, graph);
  EXPECT_TRUE(header->accessibilityHeaderButton()->isHidden());
  // The header still reports its action although the forced hiding keeps the button away.
  EXPECT_TRUE(header->accessibilityHasContextAction());
}

TEST_F(ModernTitleHeaderViewTest, aLinkOfAShelfWithoutTitleIsReadOut) {
  // The first pair is spelled out because the loop deduces its element type from it; the second
  // then needs only braces. An action without a title is read out as "See All", and ElementsAre
  // demands that the link is the only accessible element.
  for (const auto& [link, name] : {std::pair(action("Top Charts"), "Top Charts"), {make<Action>(), "See All"}}) {
    header->apply(Header{.action = HeaderAction{Kind::titleLink, link}}, graph);
    window->layoutIfNeeded();
    EXPECT_THAT(accessibleElements(), testing::ElementsAre(testing::Field(&AccessibleElement::name, name)));
  }
}

// Fills a header while the device runs right to left, squeezes it to a width of 120 once the
// device has changed back, and then expects it to look like a header that has known only the
// present form.
TEST_F(ModernTitleHeaderViewTest, keepsNothingOfAFormThatHasEnded) {
  const Header link{.title = "New & Noteworthy", .action = HeaderAction{Kind::titleLink, action("all")}};
  auto device = Device::phone();
  device.direction = UIUserInterfaceLayoutDirection::rightToLeft;
  device.becomeCurrent();
  header->removeFromSuperview();
  header = make<ModernTitleHeaderView>();
  header->apply(link, graph);  // out of sight
  Device::phone().becomeCurrent();

  // Measures at full width before painting, so both headers are compared at the height each of
  // them asks for. The whole window is painted, which is why the old header has to leave the page
  // before the new one is added.
  const auto look = [&](const std::string& name) {
    const auto height = header->systemLayoutSizeFitting({390, 0}, 1000, 50).height;
    header->setFrame({0, 100, 390, height});
    page->layoutIfNeeded();
    return Painting("title header " + name, {390, 300}, [&](CGContext& context) { window->paint(context); });
  };
  page->addSubview(header);
  header->setFrame({0, 100, 120, 80});  // in several lines
  page->layoutIfNeeded();
  const auto old = look("that was narrow");
  header->removeFromSuperview();
  header = add(100);
  header->apply(link, graph);
  EXPECT_EQ(old, look("that is new"));
}

TEST(ModernTitleHeaderView, isAsHighWithoutATitle) {
  resetSystem();
  const auto graph = testObjectGraph();
  const auto header = make<ModernTitleHeaderView>(CGRect());
  const auto height = [&](std::optional<std::string> title) {
    header->apply(Header{.title = title, .action = HeaderAction{Kind::button, action("See All")}}, graph);
    return header->systemLayoutSizeFitting({390, 0}, 1000, 50).height;
  };
  const auto usual = height("New");
  EXPECT_EQ(height(std::nullopt), usual);
  // Two heights of zero would be equal as well; this rules them out.
  EXPECT_GT(usual, 40);
}

TEST(ModernTitleHeaderView, showsEveryStyleInEachForm) {
  resetSystem();
  const auto graph = testObjectGraph();
  const auto seeAll = HeaderAction{Kind::button, action("See All")};
  const auto menu = make<MenuAction>();
  menu->setMenuChildren({action("Unplayed"), action("All")});
  using Style = TitleHeaderStyle;
  struct Example {
    // Only a reference, so the style has to outlive the examples; the presets return references to
    // styles, not temporaries.
    const Style& style;
    Header header;
    Separator separator = Separator::none;
  };
  const std::vector<Example> examples{
      {Style::medium(),
       {.title = "New & Noteworthy", .subtitle = "This week’s arrivals", .action = seeAll},
       Separator::marginToEdge},
      {Style::medium(),
       {.title = "For Soup", .subtitle = "Bring a spoon", .action = seeAll, .artwork = artworkOf("soup-weather")}},
      {Style::mediumEyebrow(),
       {.title = "The Lighthouse Log",
        .subtitle = "More from",
        .displaySubtitleAsEyebrow = true,
        .action = HeaderAction{Kind::titleLink, action("show")},
        .artwork = artworkOf("the-lighthouse-log")},
       Separator::marginToMargin},
      {Style::mediumSpacious(), {.title = "Episodes", .titleContextAction = menu, .action = seeAll}},
      {Style::mediumExtraSpacious(), {.title = "A rather long title that needs more than a single line on a phone"}},
      {Style::large(), {.title = "Latest Episodes", .subtitle = "Updated today"}}};
  std::vector<Ref<ModernTitleHeaderView>> headers;
  showInEachForm(
      "title headers",
      [&](const Ref<UIWindow>& window) {
        // This list is shared with the checks below. Emptying it leaves only the views of the
        // present form, in the order of the examples.
        headers.clear();
        for (const auto& [style, header, separator] : examples) {
          const auto view = make<ModernTitleHeaderView>();
          view->setStyle(style);
          view->setSeparatorOptions(separator);
          view->apply(header, graph);
          headers.push_back(view);
        }
        const auto stack = make<Column>(headers);
        stack->setFrame(window->bounds());
        // Lets the column follow the window if its size changes after this setup.
        stack->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
        window->addSubview(stack);
      },
      [&](const Ref<UIWindow>& window, const std::string& form) {
        SCOPED_TRACE(form);
        EXPECT_THAT(cutTexts(*window), testing::IsEmpty());
        for (const auto& header : headers) {
          const auto& button = header->accessibilityHeaderButton();
          // Brings both baselines into the header's coordinates, since title and button may sit in
          // different stacks. A text whose top is at 12 there, with its baseline 15 further down,
          // gives 27.
          const auto baseline = [&](const UIView& text) {
            return text.convertTo(CGPoint{0, text.firstBaselineFromTop()}, header.get()).y;
          };
          if (button->isHidden()) continue;
          EXPECT_NEAR(baseline(*button), baseline(*header->accessibilityTitleLabel()), 0.5);
        }
        // The estimate counts one line for each text, so it is compared with the first example,
        // whose title is short. It uses the view's own traits, so both go by the same text size,
        // and the largest text is left out of the comparison.
        const auto& withoutLongTitle = *headers[0];
        const auto estimate = ModernTitleHeaderView::roughHeightEstimate(examples[0].header, examples[0].style,
                                                                         withoutLongTitle.traitCollection());
        if (!form.ends_with("largest text")) {
          EXPECT_NEAR(withoutLongTitle.bounds().height(), estimate, 2);
        }
      });
  // There is no fixture here whose destructor would do this.
  resetSystem();
}

}
}
