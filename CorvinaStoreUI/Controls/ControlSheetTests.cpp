/*
 * Describes small controls, each in a named state, and then paints, presses, restyles and removes
 * them in a window. The functions that return a Row hold recipes, not views; allExhibits gathers
 * them for one test that paints them all together, and eachExhibit flattens them into the
 * parameters of ControlsTest. A Stage has to exist before a recipe runs, because it sets the
 * device and text size and supplies the graph. The flags of an exhibit tell the tests which
 * expectations to skip or reverse. Device and text size belong to the whole process, so the tests
 * finish with resetSystem.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "AppFamily/MercatorKit/Models/OfferDisplayProperties.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"
#include "CorvinaStoreUI/Controls/FilterButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/BookmarkNavButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/ExpandableFollowButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowNavButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/SearchButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Controls/Mac/MacButton.h"
#include "CorvinaStoreUI/Controls/Mac/MacSegmentedControl.h"
#include "CorvinaStoreUI/Controls/Mac/MacSubscribeButton.h"
#include "CorvinaStoreUI/Headers/HeaderButtonItems.h"
#include "CorvinaStoreUI/Headers/PrimaryButtonView.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Playback/DownloadButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Reviews/StarRatingControl.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using State = UIControl::State;
using Graph = Ref<BaseObjectGraph>;

// A control in one of the states that it has by itself.
struct Exhibit {
  std::string name{};
  // Runs anew for each use, so that no two tests share a view and the control is built under the
  // device and text size of that moment.
  std::function<Ref<UIView>(const Graph& graph)> make{};
  // Bits from the constants below; with 0 a control is tried on the phone and held to all the
  // expectations.
  std::uint32_t exceptions = 0;
};
// Separate bits, so that an exhibit can carry several: onTheMac | showsNoPress is 1 | 4 = 5.
// Beyond waiving the reach, onTheMac makes the fixture choose the Mac as its device.
constexpr std::uint32_t onTheMac = 1,  // alone, where no finger has to hit it
    sizedByOwner = 2,  // who uses it says how far it reaches
    showsNoPress = 4, takesNoTouch = 8;  // busy or disabled
using Row = std::vector<Exhibit>;

// Goes depth first and stops at a control, so controls nested inside another control are not
// visited. A view that is itself a control is the only one run gets.
void forEachControl(const Ref<UIView>& in, const std::function<void(UIControl&)>& run) {
  if (const auto control = as<UIControl>(in)) return run(*control);
  for (const auto& view : in->subviews()) forEachControl(view, run);
}
// Wraps the recipe instead of changing a view, because there is no view yet. The old flags are
// kept: a selected filter with 5 becomes 5 | 8 = 13.
Exhibit disabled(const Exhibit& exhibit) {
  // Holds a copy of the exhibit, since the recipe is run long after the argument has gone.
  const auto make = [exhibit](const Graph& graph) {
    const auto view = exhibit.make(graph);
    forEachControl(view, [](UIControl& control) { control.setEnabled(false); });
    return view;
  };
  return {exhibit.name + ", disabled", make, exhibit.exceptions | takesNoTouch};
}

Row glyphButtons() {
  using enum GlyphButtonStyle;
  // The optional change is applied last, to a button that is otherwise complete.
  const auto glyph = [](const std::string& name, GlyphButtonStyle style,
                        const std::function<void(GlyphButton&)>& change = {}) {
    // Inside its own body this lambda's name hides the function template, which is why the call
    // there is written CorvinaKit::make. The same holds for the other recipes called make.
    const auto make = [=](const Graph&) {
      const auto button =
          CorvinaKit::make<GlyphButton>(CGRect{}, Glyph::HeaderButtons::bookmarked, Glyph::Color(), style,
                                        GlyphButton::Layout::glyphAndTitle, GlyphButton::AutolayoutMode::navBar);
      // A glyph has no text to read out, and the test of what controls say asks for a label that
      // isn't empty.
      button->setAccessibilityLabel("Save");
      if (change) change(*button);
      return button;
    };
    return Exhibit{"glyph button, " + name, make, sizedByOwner};
  };
  const auto active = [](GlyphButton& button) { button.setActive(true); };
  return {glyph("plain", default_),
          glyph("on blur", blurryBackground),
          glyph("on fill", filledBackground),
          glyph("under the pointer", filledBackground,
                [](GlyphButton& button) { button.willEnter(*make<UIPointerInteraction>(weak(&button)), {}); }),
          glyph("active on blur", blurryBackground, active),
          glyph("active on fill", filledBackground, active),
          glyph("with badge", filledBackground,
                [](GlyphButton& button) { button.setBadgeSymbolName("pause.circle.fill"); }),
          glyph("with title", filledBackground, [](GlyphButton& button) { button.setCustomTitle("Save"); })};
}

Row followButtons() {
  using Kind = FollowButtonState::Kind;
  using Downloads = FollowButtonState::AutoDownload;
  // Adds sizedByOwner to whatever is passed, so the busy button ends up with 8 | 2 = 10.
  const auto follow = [](const std::string& name, FollowButtonState state, std::uint32_t exceptions = 0) {
    const auto make = [state](const Graph& graph) {
      const auto button = CorvinaKit::make<FollowNavButton>("show", graph);
      button->setFollowState(state);
      return button;
    };
    return Exhibit{"follow button, " + name, make, exceptions | sizedByOwner};
  };
  return {follow("at first", {Kind::follow}), follow("busy", {Kind::loading}, takesNoTouch),
          follow("downloading", {Kind::followed, Downloads::on}), follow("paused", {Kind::followed, Downloads::paused}),
          follow("not downloading", {Kind::followed, Downloads::off})};
}

Row wideFollowButtons() {
  using Kind = FollowState::Kind;
  // Unlike the narrow follow buttons these are not marked sizedByOwner, so their reach is tested.
  const auto follow = [](const std::string& name, FollowState state, std::uint32_t exceptions = 0) {
    const auto make = [state](const Graph&) {
      const auto button = CorvinaKit::make<ExpandableFollowButton>();
      // Hands the state over directly; no presenter is attached that could replace it later.
      button->followStateDidChange(state, {}, CapacityLevel::enough);
      return button;
    };
    return Exhibit{"wide follow button, " + name, make, exceptions};
  };
  return {follow("at first", {Kind::notFollowed}), follow("busy", {Kind::inProgress}, takesNoTouch),
          follow("followed", {Kind::followed}), follow("paused", {Kind::followed, true})};
}

Row barButtons() {
  // Takes a function and not a finished item, so that actions and offers are created when the
  // exhibit is made, with a Stage up, and not while the list of test parameters is put together.
  const auto item = [](const std::string& name, const std::function<HeaderButtonItem()>& item) {
    return Exhibit{"in a bar: " + name,
                   [item](const Graph& graph) { return makeBarButtonItem(item(), nullptr, graph)->viewForBar(); }};
  };
  using Item = HeaderButtonItem;
  return {item("back", [] { return Item{Item::Back()}; }),
          item("settings", [] { return Item{Item::UpNextSettings()}; }),
          item("follow", [] { return Item{Item::Follow{"show"}}; }),
          item("download", [] { return Item{Item::Download{"episode"}}; }),
          item("bookmark", [] { return Item{Item::Bookmark{OrrinId{"42"}}}; }),
          item("action",
               [] {
                 return Item{Item::ActionButton{make<FlowAction>(FlowPage::search), true}};
               }),
          item("menu", [] { return Item{Item::ContextMenu{make<ShowOffer>()}}; })};
}

Row standaloneButtons() {
  const auto item = [](const std::string& name, const std::function<HeaderButtonItem()>& item) {
    return Exhibit{"in a header: " + name,
                   [item](const Graph& graph) {
                     const auto button = makeStandaloneButton(item(), graph);
                     // Otherwise the constraints derived from the button's frame would compete
                     // with the size constraints on the next line.
                     button->setTranslatesAutoresizingMaskIntoConstraints(false);
                     NSLayoutConstraint::activate(sizeConstraints(*button, GlyphButton::navBarSize));
                     return button;
                   },
                   onTheMac};
  };
  using Item = HeaderButtonItem;
  // The last two entries bypass the helper and carry no flags, so they are tried on the phone and
  // must have the full reach, while the first three are tried on the Mac.
  return {item("download", [] { return Item{Item::Download{"episode"}}; }),
          item("bookmark", [] { return Item{Item::Bookmark{OrrinId{"42"}}}; }),
          item("menu", [] { return Item{Item::ContextMenu{make<ShowOffer>()}}; }),
          {"more, in a row", [](const Graph&) { return make<DynamicContextMenuButton>(CGRect{}); }},
          {"search", [](const Graph&) { return make<SearchButton>(); }}};
}

Row downloadButtons() {
  // A waiting button is marked as taking no touch, but a running one is not. It is therefore
  // pressed and compared like the others, and its picture has to hold still while its state stays
  // the same.
  const auto download = [](const std::string& name, DownloadButtonState state, std::uint32_t exceptions = 0) {
    const auto make = [state](const Graph&) {
      const CircularProgressStyle ring{.lineWidth = 2.5, .stopGlyphSize = CGSize{7, 7}, .stopGlyphCornerRadius = 1.5};
      // The last field of the style depends on the state, so a button made here suits the one
      // state it is given and should not be moved on to another.
      const auto button = CorvinaKit::make<DownloadButton>(
          DownloadButtonStyle{Glyph::HeaderButtons::download, ring, Glyph::HeaderButtons::downloaded,
                              state.kind == DownloadButtonState::Kind::downloaded},
          GlyphButton::AutolayoutMode::navBar);
      button->setStyle(GlyphButtonStyle::filledBackground);
      button->setAccessibilityLabel("Download");
      button->update(state);
      return button;
    };
    return Exhibit{"download button, " + name, make, exceptions | sizedByOwner};
  };
  using Kind = DownloadButtonState::Kind;
  // Needs the graph and has no download state, so it is described by hand with the same
  // sizedByOwner flag.
  const auto bookmarked = [](const Graph& graph) {
    const auto button = make<BookmarkNavButton>(OrrinId{"42"}, graph, GlyphButton::AutolayoutMode::navBar);
    button->update(true);
    return button;
  };
  return {download("at first", {}), download("waiting", {Kind::waiting}, takesNoTouch),
          download("running", {Kind::running, 0.4}), download("done", {Kind::downloaded}),
          Exhibit{"bookmark button, saved", bookmarked, sizedByOwner}};
}

// Button has to be named by the caller: a lambda passed as make is not a std::function yet, so the
// type can't be deduced from it.
template <class Button>
Exhibit textButton(const std::string& name, const std::function<Ref<Button>()>& make, std::uint32_t exceptions = 0) {
  return {name,
          [=](const Graph&) {
            const auto button = make();
            button->contentButton()->setTitle("Play", State::normal);
            // Gives the button just enough height for the reach test, which probes 21.5 points
            // from the middle while the edge lies at 44 / 2 = 22.
            button->heightAnchor().constraintEqualToConstant(44)->setActive(true);
            // The flag also chooses the state: takesNoTouch leaves 8, which converts to true and
            // shows the progress, and without it the result is 0.
            button->setProgressVisible(exceptions & takesNoTouch);
            return button;
          },
          exceptions};
}
Row textButtons() {
  // Returns a recipe for textButton, not a button. The idle and the busy exhibit differ in
  // rounding too, so both shapes are covered.
  const auto vibrant = [](bool isRounded) {
    return [isRounded] {
      return make<VEVButtonContainer>(VEVButtonStyle{.glyph = Glyph{"play.fill", 13}, .rounded = isRounded});
    };
  };
  const auto round = [] {
    const auto button = make<RoundHeaderButton>(CGRect{});
    button->setImage(Glyph{"play.fill", 17, UIFontWeight::medium}.image(), State::normal);
    return button;
  };
  return {textButton<VEVButtonContainer>("vibrant button", vibrant(false)),
          textButton<VEVButtonContainer>("vibrant button, busy", vibrant(true), takesNoTouch),
          textButton<RoundHeaderButton>("round header button", round),
          textButton<RoundHeaderButton>("round header button, busy", round, takesNoTouch)};
}

Row filterButtons() {
  const auto filter = [](const std::string& title, bool isSelected) {
    return Exhibit{"filter " + title,
                   [=](const Graph&) {
                     const auto button = make<FilterButton>(FilterButton::defaultConfiguration());
                     button->setTitle(title, State::normal);
                     // With a menu as its primary action a tap opens the menu, even an empty one.
                     // That is why the tests that release a touch close the MenuPresenter
                     // afterwards.
                     button->setMenu(make<UIMenu>("", std::vector<Ref<UIMenuElement>>()));
                     button->setShowsMenuAsPrimaryAction(true);
                     button->setSelected(isSelected);
                     return button;
                   },
                   onTheMac | (isSelected ? showsNoPress : 0)};
  };
  return {filter("All Episodes", false), filter("Downloaded", true), disabled(filter("Unplayed", true))};
}

// Called once for each fill. With the clear fill a press must leave no visible trace, so those
// buttons get showsNoPress.
Row macButtons(MacButton::Fill fill) {
  using enum MacButton::Style;
  Row row;
  for (const auto style : {standard, rounded, round, text, textButton, sheet}) {
    const auto make = [=](const Graph&) {
      // Three styles show a symbol and the other three rely on their title alone.
      const auto glyph =
          style == standard || style == rounded || style == round ? MacButton::Symbol::play : MacButton::Symbol::none;
      const auto button = CorvinaKit::make<MacButton>(style, glyph, fill);
      button->setAccessibilityLabel("Play");
      // The round style has room for its symbol only; the accessibility label above still gives it
      // a name.
      if (style != round) button->setTitle("Play", State::normal);
      return button;
    };
    // Fill and style go into the name as numbers, which keeps the rows of different fills apart in
    // the test output.
    row.push_back({"Mac button " + std::to_string(int(fill)) + "/" + std::to_string(int(style)), make,
                   onTheMac | (fill == MacButton::Fill::clear ? showsNoPress : 0)});
  }
  // The first button has the standard style. The disabled copy is complete before push_back
  // starts, so growing the vector can't disturb it.
  row.push_back(disabled(row.front()));
  return row;
}

Row macFollowButtons() {
  // The button that offers to follow can be tapped, while the followed one is marked takesNoTouch
  // and is left out of the touch tests.
  const auto follow = [](const std::string& name, const PodcastOfferState& state, std::uint32_t exceptions = 0) {
    const auto make = [state](const Graph&) {
      const auto button = CorvinaKit::make<MacSubscribeButton>();
      button->update(state);
      return button;
    };
    return Exhibit{"Mac follow button, " + name, make, exceptions};
  };
  const auto tall = [] {
    return make<MacButton>(MacButton::Style::tall, MacButton::Symbol::none, MacButton::Fill::keyColor);
  };
  return {textButton<MacButton>("tall Mac button", tall),
          textButton<MacButton>("tall Mac button, busy", tall, takesNoTouch),
          follow("at first", {PodcastOfferState::Kind::notFollowing, "Follow"}),
          follow("followed", {PodcastOfferState::Kind::following}, takesNoTouch)};
}

Row segmentedControls() {
  Row row;
  for (const auto style :
       {MacSegmentedControl::Style::chrome, MacSegmentedControl::Style::content, MacSegmentedControl::Style::clear}) {
    const auto make = [=](const Graph&) {
      std::vector<MacSegmentedControl::Item> items{{"Day"}, {"Week"}, {"Month"}};
      // This style is shown with pictures, and the other two with text alone.
      if (style == MacSegmentedControl::Style::content)
        items = {{"Back", Glyph::HeaderButtons::back.image()},
                 {"Save", Glyph::HeaderButtons::bookmark.image()},
                 {"More", Glyph::HeaderButtons::more.image()}};
      const auto control = CorvinaKit::make<MacSegmentedControl>(style, items);
      control->setSelectedSegmentIndex(0);
      return control;
    };
    const bool isClear = style == MacSegmentedControl::Style::clear;
    // As with the Mac buttons, the clear style must not change its look under a press.
    row.push_back({"segments " + std::to_string(int(style)), make, onTheMac | (isClear ? showsNoPress : 0)});
  }
  return row;
}

// Makes a new action for each caller, so that no two exhibits share one.
Ref<Action> toTheShow() {
  const auto action = make<FlowAction>(FlowPage::search);
  action->setTitle("The Night Shift");
  return action;
}
Row links() {
  const auto link = [](const Graph&) {
    const auto button = make<ChevronButton>(CGRect{});
    button->setFontUseCase(IdiomSpecificFontUseCase::subhead());
    button->setAction(toTheShow());
    button->setTintColor(Theme::appTintColor());
    return button;
  };
  const auto legacy = [](const Graph&) {
    const auto view = make<LegacyPrimaryButtonView>();
    // A plain colour makes the icon's area visible, as no picture is given to it.
    view->icon()->setBackgroundColor(Theme::corvinaPurpleColor());
    view->button()->setAction(toTheShow());
    return view;
  };
  return {{"link", link}, {"link to a provider", legacy}};
}
Row providerLinks() {
  const auto provider = [](const std::string& name, PrimaryButtonView::Style style) {
    return Exhibit{name, [style](const Graph& graph) {
                     const auto view = make<PrimaryButtonView>(style, graph);
                     view->applyArtwork(ArtworkModel{.urlTemplate = "https://catalogue.example/art/1/{w}x{h}{c}.{f}",
                                                     .backgroundColor = Theme::corvinaPurpleColor()});
                     view->applyAction(toTheShow());
                     return view;
                   }};
  };
  return {provider("link with a round picture", PrimaryButtonView::Style::round),
          provider("link with a square picture", PrimaryButtonView::Style::roundedRect)};
}

Row stars() {
  const auto stars = [](const Graph&) { return make<StarRatingControl>(2u); };
  return {{"stars", stars}};
}

// A control that is missing here is not tested at all. Each Row becomes one line of the painted
// sheet, from top to bottom in this order.
std::vector<Row> allExhibits() {
  using enum MacButton::Fill;
  return {glyphButtons(),       followButtons(),
          wideFollowButtons(),  barButtons(),
          standaloneButtons(),  downloadButtons(),
          textButtons(),        filterButtons(),
          macButtons(keyColor), macButtons(lightKeyColor),
          macButtons(clear),    macFollowButtons(),
          segmentedControls(),  links(),
          providerLinks(),      stars()};
}

// A window with a page that runs what it is asked to.
struct Stage {
  // The order matters: first what an earlier test left behind is cleared, then device and text
  // size are set, and only then are services and window created, so that they start out with the
  // right traits.
  explicit Stage(const Device& device, UIContentSizeCategory textSize = UIContentSizeCategory::large) {
    resetSystem();
    change(device, textSize);
    graph = startServicesOfTestApp();
    window = make<UIWindow>();
    window->setBackgroundColor(Theme::backgroundColor());
    window->setTintColor(Theme::appTintColor());
    window->setRootViewController(make<UIViewController>());
    constrainFullSizeSubview(*window->rootViewController()->view(), page);
    window->makeKeyAndVisible();
  }
  // Takes the window off the screen, so that it does not linger beside the window of the next
  // Stage.
  ~Stage() { window->setHidden(true); }
  // Static because it touches nothing but settings of the process. It serves the constructor
  // before there is a window, and a test that changes the system under a window already on show.
  static void change(const Device& device, UIContentSizeCategory textSize) {
    UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(textSize);
    device.becomeCurrent();
  }

  // The recipe runs with this page as the current one, so controls that look for the current page
  // while being built find it.
  Ref<UIView> show(const Exhibit& exhibit) const {
    Ref<UIView> view;
    page->performAsCurrent([&] { view = exhibit.make(graph); });
    put(view);
    return view;
  }
  // Fixes the middle and leaves the size to the view. The constraints go when the view leaves its
  // superview, so a removed view can be put back by calling this again.
  void put(const Ref<UIView>& view) const {
    addConstrainedSubviews(*page, {view});
    NSLayoutConstraint::activate({view->centerXAnchor().constraintEqualTo(page->centerXAnchor()),
                                  view->centerYAnchor().constraintEqualTo(page->centerYAnchor())});
    // Lets work that the insertion has scheduled finish, so that it can't show up as a difference
    // between two later pictures.
    RunLoop::main().run(1);
  }
  // The point is in screen coordinates and has to be taken while the view is in the window.
  CGPoint middleOf(const Ref<UIView>& view) const {
    const auto frame = view->convertToScreen(view->bounds());
    return {frame.midX(), frame.midY()};
  }
  // One labelled element anywhere in the tree is enough. Hidden subviews are passed over with all
  // they contain, and an absent label counts as an empty one.
  static bool speaks(const Ref<UIView>& view) {
    return (view->isAccessibilityElement() && !view->accessibilityLabel().value_or("").empty()) ||
           std::ranges::any_of(view->subviews(), [](const auto& each) { return !each->isHidden() && speaks(each); });
  }
  Painting look() const {
    // Pending layout is settled first, or the picture could still show the previous arrangement.
    window->layoutIfNeeded();
    return Painting("control", window->bounds().size, [&](CGContext& context) { window->paint(context); });
  }

  Graph graph;
  // Created before the constructor's body runs, which already needs it to fill the view of the
  // root controller.
  Ref<RecordingPage> page = make<RecordingPage>();
  Ref<UIWindow> window;
};

TEST(ControlSheet, showsEveryControlInEachState) {
  for (const auto& [name, traits] : appearancesToPaint()) {
    SCOPED_TRACE(name);
    auto device = Device::tablet();
    // The largest text makes the rows taller, so that sheet gets 1000 points of height instead of
    // 720.
    device.size = {1130, name == "largest text" ? 1000.0 : 720.0};
    device.style = traits.userInterfaceStyle;
    device.direction = traits.layoutDirection;
    const Stage stage(device, traits.preferredContentSizeCategory);
    const auto columns = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::top, 24);
    stage.page->performAsCurrent([&] {
      // The first column shows the controls at rest and the second the same list, made afresh, as
      // pressed.
      for (const bool isPressed : {false, true}) {
        const auto rows = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::leading, 12);
        for (const auto& exhibits : allExhibits()) {
          const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, 12);
          for (const auto& exhibit : exhibits) {
            const auto view = exhibit.make(stage.graph);
            // Sets the highlight directly, because a real touch could press only one control at a
            // time. Disabled and busy ones are highlighted too.
            if (isPressed) forEachControl(view, [](UIControl& control) { control.setHighlighted(true); });
            row->addArrangedSubview(view);
          }
          rows->addArrangedSubview(row);
        }
        columns->addArrangedSubview(rows);
      }
    });
    stage.put(columns);
    // ElementsAre without arguments matches nothing but an empty list, so a single reported text
    // fails this appearance.
    EXPECT_THAT(cutTexts(*stage.window), testing::ElementsAre());
    Painting("controls " + name, device.size, [&](CGContext& context) { stage.window->paint(context); });
  }
  resetSystem();
}

struct ControlsTest : testing::TestWithParam<Exhibit> {
  // Runs after the test's body, and so after its Stage has been destroyed.
  ~ControlsTest() override { resetSystem(); }
  // True if any of the given bits is set: flags of 10 asked for onTheMac | sizedByOwner |
  // takesNoTouch give 10 & 11 = 10.
  bool is(std::uint32_t exception) const { return GetParam().exceptions & exception; }
  Device device() const {
    auto device = is(onTheMac) ? Device::mac() : Device::phone();
    // Leaves 50 points above and below the middle, more than the 21.5 that are probed. Without a
    // safe area nothing shifts or trims the page.
    device.size = {240, 100};
    device.safeArea = {};
    return device;
  }
};

TEST_P(ControlsTest, answerTheFingerAndForgetACancelledTouch) {
  if (is(takesNoTouch)) return;
  const Stage stage(device());
  const auto view = stage.show(GetParam());
  const auto before = stage.look();
  InputDispatcher::shared().pressed(stage.middleOf(view));
  // Checks both ways: a control without showsNoPress has to change, and one with it has to stay
  // the same.
  EXPECT_EQ(stage.look() == before, is(showsNoPress));
  InputDispatcher::shared().cancelled();
  // Compared before the run loop gets a turn, so the pressed look may not fade out slowly. The
  // second comparison catches changes that arrive late.
  EXPECT_TRUE(stage.look() == before);
  RunLoop::main().run(1);
  EXPECT_TRUE(stage.look() == before);
  EXPECT_TRUE(stage.page->runner->actions.empty());
}

TEST_P(ControlsTest, areBigEnoughToHitAndSayWhatTheyAre) {
  const Stage stage(device());
  const auto view = stage.show(GetParam());
  const auto middle = stage.middleOf(view);
  const auto hit = [&](CGFloat dx, CGFloat dy) {
    const auto found = stage.window->hitTest({middle.x + dx, middle.y + dy}, nullptr);
    // The page behind the control can be hit as well, so a hit counts only if it lands in the
    // control or something inside it.
    return found && view->contains(*found) ? found : nullptr;
  };
  // Four probes, left, right, above and below, ask for a span of 43 points each way, half a point
  // short of the edges of a 44 point target.
  if (!is(onTheMac | sizedByOwner | takesNoTouch))
    for (const auto beside : {-21.5, 21.5}) {
      EXPECT_TRUE(hit(beside, 0));
      EXPECT_TRUE(hit(0, beside));
    }
  EXPECT_TRUE(stage.speaks(view));
}

TEST_P(ControlsTest, lookAsIfMadeJustNowAfterEachChange) {
  if (is(takesNoTouch)) return;  // its spinner has turned on meanwhile
  const auto usual = device();
  auto dark = usual, rightToLeft = usual;
  dark.style = UIUserInterfaceStyle::dark;
  rightToLeft.direction = UIUserInterfaceLayoutDirection::rightToLeft;
  // Defaults equal the usual text size and tint, so each entry below alters one thing.
  struct Change {
    std::string name;
    Device device;
    UIContentSizeCategory textSize = UIContentSizeCategory::large;
    Ref<UIColor> tint = Theme::appTintColor();
  };
  for (const auto& [name, device, textSize, tint] :
       {Change{"dark", dark}, Change{"right to left", rightToLeft},
        Change{"largest text", usual, UIContentSizeCategory::accessibilityExtraExtraExtraLarge},
        Change{"red", usual, UIContentSizeCategory::large, UIColor::red()}}) {
    SCOPED_TRACE(name);
    // The names from the structured binding are captured through initialisers, since not all
    // compilers capture such names implicitly.
    const auto changed = [&, tint = tint, &device = device, textSize = textSize] {
      const Stage stage(usual);
      stage.show(GetParam());
      // Comes after the control is on show, so it has to restyle itself; in made the same settings
      // are in force before it is built.
      Stage::change(device, textSize);
      stage.window->setTintColor(tint);
      RunLoop::main().run(1);
      return stage.look();
    };
    const auto made = [&, tint = tint, &device = device, textSize = textSize] {
      const Stage stage(device, textSize);
      stage.window->setTintColor(tint);
      stage.show(GetParam());
      return stage.look();
    };
    // Each call sets up and tears down its own Stage, so it makes no difference which of the two
    // runs first.
    EXPECT_TRUE(changed() == made());
  }
}

TEST_P(ControlsTest, mayLeaveInTheMiddleOfATouchOrOfTheirAction) {
  if (is(takesNoTouch)) return;
  const Stage stage(device());
  auto view = stage.show(GetParam());
  const auto before = stage.look();
  // Taken once, because in the first round the view is out of the window when the finger is
  // lifted.
  const auto middle = stage.middleOf(view);
  // In the first round the view is still away at the release. In the second it is back under the
  // finger, yet the old touch must not count as a tap.
  for (const bool isBackInTime : {false, true}) {
    InputDispatcher::shared().pressed(middle);
    view->removeFromSuperview();
    if (isBackInTime) stage.put(view);
    InputDispatcher::shared().released(middle);
    RunLoop::main().run(1);
    if (!isBackInTime) stage.put(view);
    EXPECT_TRUE(stage.page->runner->actions.empty());
    MenuPresenter::shared().close();
    RunLoop::main().run(1);
    EXPECT_TRUE(stage.look() == before);
  }

  // Drops the test's own reference from inside the control's action, so the control may be
  // destroyed while it is still sending the event.
  const auto leave = make<UIAction>("", [&](UIAction&) {
    // More than one of the events below may arrive for a single tap, and by the second the view is
    // already null.
    if (view) view->removeFromSuperview();
    view = nullptr;
  });
  forEachControl(view, [&](UIControl& control) {
    control.addAction(leave,
                      UIControl::Event::touchUpInside | UIControl::Event::valueChanged | UIControl::Event::touchCancel);
  });
  InputDispatcher::shared().pressed(middle);
  InputDispatcher::shared().released(middle);
  RunLoop::main().run(1);
  // Null only if the action has run, which proves that the tap reached the control.
  EXPECT_FALSE(view);
  MenuPresenter::shared().close();
  RunLoop::main().run(1);
}

struct SlowLibrary : RecordingLibrary {  // whose answers never come
  Later<bool> follow(const std::string& uuid, bool) override {
    record(uuid);
    // Nothing keeps the promise to fulfil it, so the button that asked stays busy for the rest of
    // the test.
    return make<Promise<bool>>();
  }
};

TEST(Controls, areBusyAfterATapAndTakeNoSecondOne) {
  // These buttons run an action through the page, while the two follow buttons call the library.
  // The count at the end therefore adds up both.
  const auto running = [](const auto& button) {
    const auto action = make<ChannelOfferAction>();
    action->setTitle("Subscribe");
    button->setAction(action);
    button->heightAnchor().constraintEqualToConstant(44)->setActive(true);
    return button;
  };
  const std::function<Ref<UIView>(const Graph&)> controls[] = {
      [](const Graph& graph) { return make<FollowNavButton>("show", graph); },
      [](const Graph& graph) {
        const auto button = make<ExpandableFollowButton>();
        button->setPresenter(make<FollowButtonPresenter>("show", false, graph));
        return button;
      },
      [&](const Graph&) { return running(make<VEVButtonContainer>(VEVButtonStyle())); },
      [&](const Graph&) { return running(make<RoundHeaderButton>(CGRect{})); },
      [&](const Graph&) {
        return running(
            make<MacButton>(MacButton::Style::standard, MacButton::Symbol::none, MacButton::Fill::lightKeyColor));
      }};
  for (int number = 0; const auto& make : controls) {
    SCOPED_TRACE(number++);
    const Stage stage(Device{.size = {240, 100}});
    const auto library = CorvinaKit::make<SlowLibrary>();
    // The graph is extended for this control alone, so that a request to follow ends up in the
    // slow library.
    const auto view = make(stage.graph->adding(Dependency::satisfying<LibraryActionControllerProtocol>(library)));
    stage.put(view);
    const auto before = stage.look();
    for (int taps = 0; taps < 2; ++taps) {
      InputDispatcher::shared().tap(view.get());
      RunLoop::main().run(1);
      // The look must differ from the idle one after both taps, so the second may not end the busy
      // state.
      EXPECT_FALSE(stage.look() == before);
      // Stays at 1 in both rounds: 1 + 0 for a follow button and 0 + 1 for a button with an
      // action. A second tap that got through would make it 2.
      EXPECT_EQ(library->calls().size() + stage.page->runner->actions.size(), 1u);
    }
  }
  resetSystem();
}

std::vector<Exhibit> eachExhibit() {
  std::vector<Exhibit> all;
  for (const auto& row : allExhibits()) all.insert(all.end(), row.begin(), row.end());
  return all;
}
// Found by googletest through the namespace of Exhibit; a failure then shows the exhibit's name
// instead of its bytes.
void PrintTo(const Exhibit& exhibit, std::ostream* stream) { *stream << exhibit.name; }
// Runs each TEST_P once per exhibit. Building the list makes no views, so it needs no Stage.
INSTANTIATE_TEST_SUITE_P(Each, ControlsTest, testing::ValuesIn(eachExhibit()));

}
}
