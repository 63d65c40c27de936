/*
 * Drives menus from outside, by presses, keys and time on the run loop, and checks what opens,
 * what is chosen and in which order the delegate hears of it. Rows and actions write into one
 * shared log, which the fixture empties before each test, so the order of the entries is the order
 * of the calls. Positions are worked out by hand from a window of 400 by 600, unless a test gives
 * it another size.
 */
#include "Platform/UIKit/Controls/MenuPresenter.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;

std::vector<std::string> calls;

// The log names the title, so a test sees not only that an entry was performed but which one.
Ref<UIMenu> menuOf(std::vector<std::string> titles, std::string title = "") {
  std::vector<Ref<UIMenuElement>> actions;
  for (auto& each : titles)
    actions.push_back(make<UIAction>(each, [each](UIAction&) { calls.push_back("chose " + each); }));
  return make<UIMenu>(title, actions);
}

class Row : public UIView, public UIContextMenuInteractionDelegate {
 public:
  using UIView::init;
  void init(CGRect frame) override {
    UIView::init(frame);
    addInteraction(make<UIContextMenuInteraction>(weak(this)));
  }
  Configuration contextMenuInteraction(UIContextMenuInteraction&, CGPoint at) override {
    calls.push_back(name + " asked at " + std::to_string(int(at.x)));
    // No configuration means no menu here, and the question goes on to the view around this one.
    // The log entry above is written either way.
    if (!menu) return nullptr;
    return make<UIContextMenuConfiguration>(
        "", preview ? [this] { return preview; } : UIContextMenuConfiguration::PreviewProvider(), [this](auto&) {
          calls.push_back("menu");
          return menu;
        });
  }
  Ref<UITargetedPreview> previewForHighlightingMenu(UIContextMenuInteraction&, const Configuration&) override {
    calls.push_back("highlight");
    return highlighted;
  }
  Ref<UITargetedPreview> previewForDismissingMenu(UIContextMenuInteraction&, const Configuration&) override {
    calls.push_back("dismiss");
    return nullptr;
  }
  void willPerformPreviewAction(UIContextMenuInteraction&, const Configuration&,
                                const Ref<UIContextMenuInteractionCommitAnimating>& animator) override {
    calls.push_back(animator->previewViewController() == preview ? "commit" : "commit nothing");
    // Logged apart from the commit, so that a test can tell that the completion runs only after
    // the menu has closed.
    animator->addCompletion([] { calls.push_back("committed"); });
  }
  void willEnd(UIContextMenuInteraction&, const Configuration&,
               const Ref<UIContextMenuInteractionAnimating>&) override {
    // MenuPresenter::close() gives up its session before it calls onClose, so isOpen() is false
    // here when the open menu ends, and the longer text is logged. The short one would mean that a
    // menu is still open at this moment.
    calls.push_back(MenuPresenter::shared().isOpen() ? "end" : "end of the open menu");
  }
  std::string name = "row";
  Ref<UIMenu> menu{};
  Ref<UIViewController> preview{};
  Ref<UITargetedPreview> highlighted{};
};

class MenuPresenterTest : public testing::Test {
 protected:
  // Members are made before this body runs, so the window exists before the reset but is made key
  // and visible only after it.
  MenuPresenterTest() {
    resetUIKit();
    calls.clear();
    window_->makeKeyAndVisible();
  }
  ~MenuPresenterTest() override { resetUIKit(); }
  template <class T> Ref<T> add(CGRect frame, const Ref<UIView>& to = nullptr) {
    auto view = make<T>(frame);
    (to ? *to : *window_).addSubview(view);
    return view;
  }
  std::vector<std::string> shown() const {
    std::vector<std::string> titles;
    for (auto& element : MenuPresenter::shared().elements()) titles.push_back(element->title());
    return titles;
  }
  InputDispatcher& input_ = InputDispatcher::shared();
  MenuPresenter& menus_ = MenuPresenter::shared();
  Ref<UIWindow> window_ = make<UIWindow>(CGRect(0, 0, 400, 600));
};

// The press at x = 150 is at 50 within the inner row, which has no menu, so the outer row is asked
// at 150 and opens its own. The menu has to appear between 0.45 and 0.55 seconds of holding, and
// letting go at the same place leaves it open.
TEST_F(MenuPresenterTest, holdingAViewOpensTheNearestMenu) {
  auto outer = add<Row>({0, 0, 400, 100}), inner = add<Row>({100, 0, 100, 100}, outer);
  outer->name = "outer";
  outer->menu = menuOf({"Save", "Share"});
  input_.pressed({150, 50});
  RunLoop::main().run(0.45);
  EXPECT_FALSE(menus_.isOpen());
  RunLoop::main().run(0.1);
  input_.released({150, 50});
  EXPECT_THAT(calls, ElementsAre("row asked at 50", "outer asked at 150", "highlight", "menu"));
  EXPECT_THAT(shown(), ElementsAre("Save", "Share"));

  calls.clear();
  menus_.choose("Share");
  // The action comes last because choose() closes the menu before it performs anything.
  EXPECT_THAT(calls, ElementsAre("dismiss", "end of the open menu", "chose Share"));
  // Just the outer row is left in the window, so the panel is gone.
  EXPECT_EQ(window_->subviews().size(), 1);

  calls.clear();
  input_.pressed({300, 50}, PointerButton::secondary);
  EXPECT_TRUE(menus_.isOpen());
  RunLoop::main().turn();
  // The far corner lies outside the entries, and a press there closes the menu without choosing.
  input_.pressed({390, 590});
  input_.released({390, 590});
  EXPECT_FALSE(menus_.isOpen());
  EXPECT_EQ(calls.back(), "end of the open menu");

  window_->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::mac});
  for (const auto by : {UITouchType::indirectPointer, UITouchType::direct}) {
    input_.pressed({150, 50}, PointerButton::primary, 0, by);
    RunLoop::main().run(1);
    EXPECT_EQ(menus_.isOpen(), by == UITouchType::direct) << "a mouse holds what it drags, and has a second button";
    input_.released({150, 50});
  }
}

// The first tap finds no menu and reaches the button inside. The second one opens the control's
// menu, and the button gets touchCancel in place of touchUpInside, so its own action does not run
// as well.
TEST_F(MenuPresenterTest, aControlWithAMenuOpensItWhateverIsTappedInside) {
  class MenuControl : public UIControl {
   public:
    Ref<UIContextMenuConfiguration> contextMenuInteraction(UIContextMenuInteraction&, CGPoint) override {
      if (!menu) return nullptr;
      return make<UIContextMenuConfiguration>("", nullptr, [this](auto&) { return menu; });
    }
    Ref<UIMenu> menu{};
  };
  auto control = add<MenuControl>({0, 0, 200, 100});
  auto button = add<UIButton>({50, 0, 100, 100}, control);
  control->setShowsMenuAsPrimaryAction(true);
  auto log = [](std::string name) { return make<UIAction>("", [name](UIAction&) { calls.push_back(name); }); };
  button->addAction(log("tap"), UIControl::Event::touchUpInside);
  button->addAction(log("cancel"), UIControl::Event::touchCancel);
  input_.tap(button.get());
  control->menu = menuOf({"Unfollow"});
  input_.tap(button.get());
  EXPECT_THAT(calls, ElementsAre("tap", "cancel"));
  EXPECT_THAT(shown(), ElementsAre("Unfollow"));
  menus_.close();
  // Being disabled stops the tap but not showMenu(), which code can still call.
  control->setEnabled(false);
  input_.tap(control.get(), CGPoint{10, 10});
  EXPECT_FALSE(menus_.isOpen());
  EXPECT_TRUE(control->showMenu());
}

// One element answers within the call, before there is a panel, and the other keeps its completion
// for later. Both are asked again at the next opening, as each session starts without any answers.
TEST_F(MenuPresenterTest, deferredElementsAreMadeForEachOpening) {
  int openings = 0;
  UIDeferredMenuElement::Completion later;
  Ref<Object> sender;
  auto atOnce = UIDeferredMenuElement::uncached([&](auto completion) {
    auto title = "Opening " + std::to_string(++openings);
    completion({make<UIAction>(title, [&](UIAction& action) { sender = action.sender(); })});
  });
  auto inAWhile = UIDeferredMenuElement::uncached([&](auto completion) { later = completion; });
  auto menu =
      make<UIMenu>("", std::vector<Ref<UIMenuElement>>{atOnce, inAWhile, menuOf({"Newest", "Oldest"}, "Sort by")});
  auto button = add<UIButton>({0, 0, 100, 40});
  button->setMenu(menu);
  EXPECT_TRUE(button->showMenu());
  EXPECT_THAT(shown(), ElementsAre("Opening 1", "Newest", "Oldest"));
  later(menuOf({"Late"})->children());
  // The late entry takes the place of its deferred element, ahead of the submenu, and is not added
  // at the end.
  EXPECT_THAT(shown(), ElementsAre("Opening 1", "Late", "Newest", "Oldest"));
  EXPECT_TRUE(button->showMenu());
  // This completion belongs to the second opening. An empty answer is an answer too: the element
  // disappears and the others stay.
  later({});
  EXPECT_THAT(shown(), ElementsAre("Opening 2", "Newest", "Oldest"));
  menus_.choose("Opening 2");
  EXPECT_EQ(sender, button);
}

// The preview wants 2000 points of height in a window of 600, so it has to be scaled down as a
// whole: its sides must keep the ratio of 300 to 2000, or 0.15, and its top must stay inside the
// window.
TEST_F(MenuPresenterTest, aPreviewStandsAboveTheEntriesAndCanBeOpened) {
  auto row = add<Row>({0, 500, 400, 100});
  row->menu = menuOf({"Save", "Share", "Hide"});
  row->preview = make<UIViewController>();
  row->preview->setPreferredContentSize({300, 2000});
  input_.pressed({200, 550}, PointerButton::secondary);
  RunLoop::main().turn();
  auto view = row->preview->view();
  ASSERT_EQ(view->window(), window_);
  auto frame = view->convertTo(view->bounds(), nullptr);
  EXPECT_NEAR(frame.width() / frame.height(), 300.0 / 2000, 0.001);
  EXPECT_GE(frame.minY(), 0);
  calls.clear();
  input_.tap(view.get());
  RunLoop::main().turn();
  // The tap is reported while the menu is still open, then the menu closes, and the completion
  // follows.
  EXPECT_THAT(calls, ElementsAre("commit", "end of the open menu", "committed"));
  EXPECT_EQ(view->window(), nullptr);
  row->preview = nullptr;
}

TEST_F(MenuPresenterTest, aPreviewCoversItsRowAndNoPointerNeedsOne) {
  const auto row = add<Row>({0, 200, 400, 100});
  row->menu = menuOf({"Save"});
  row->preview = make<UIViewController>();
  row->preview->setPreferredContentSize({300, 80});
  const auto open = [&] {
    input_.pressed({200, 250}, PointerButton::secondary);
    RunLoop::main().turn();
    const auto panel = window_->subviews().back();
    return panel->subviews().front()->frame();  // the entries
  };
  // The row's middle is at 200 + 50 = 250, and the preview of 80 is centred there, so it ends at
  // 290. The entries begin 8 below that, at 298.
  EXPECT_EQ(open().minY(), 250 + 40 + 8);
  const auto preview = row->preview->view();
  EXPECT_EQ(preview->convertTo(preview->bounds(), nullptr).midY(), 250);
  menus_.close();
  window_->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::mac});
  // With the mac idiom the preview is left out, and the entries start 8 below the pointer itself,
  // at 258.
  EXPECT_EQ(open().minY(), 250 + 8);
  EXPECT_FALSE(preview->window());
  row->preview = nullptr;
}

// Each row is 280 high in a window of 320, which leaves 20 above and below it, too little for
// entries. They have to stand beside the row instead of making it smaller.
TEST_F(MenuPresenterTest, aPreviewKeepsItsSizeInALowWindow) {
  window_->setFrame({0, 0, 800, 320});
  // The rows stand at the left, in the middle and at the right. The last one ends at 780, so its
  // entries fit only on its left.
  for (const CGFloat x : {20, 300, 580}) {
    const auto row = add<Row>({x, 20, 200, 280});
    row->menu = menuOf({"Open", "Play", "Save", "Remove", "Share"});
    row->highlighted = make<UITargetedPreview>(row, UIPreviewParameters());
    input_.pressed({x + 100, 100}, PointerButton::secondary);
    RunLoop::main().turn();
    const auto entries = menus_.panel()->subviews().front()->frame(), item = menus_.panel()->subviews().back()->frame();
    // An equal frame means that the item was neither moved nor scaled.
    EXPECT_EQ(item, row->frame());
    EXPECT_TRUE(entries.intersection(item).isNull()) << x;
    EXPECT_TRUE(menus_.panel()->bounds().contains(CGPoint{entries.maxX(), entries.maxY()})) << x;
    menus_.close();
  }
}

// Without a preview controller the row itself is lifted into the panel and hidden in its old
// place. Closing must show it again, or it would be lost from the page.
TEST_F(MenuPresenterTest, anItemWithoutPreviewStandsOutItself) {
  auto row = add<Row>({50, 200, 300, 60});
  row->menu = menuOf({"Remove"});
  row->highlighted =
      make<UITargetedPreview>(row, UIPreviewParameters{.visiblePath = CGPath::rect(row->bounds().insetBy(-8, -8))});
  input_.pressed({100, 220});
  RunLoop::main().run(1);
  input_.released({100, 220});
  ASSERT_TRUE(menus_.isOpen());
  const auto entries = menus_.panel()->subviews().front(), item = menus_.panel()->subviews().back();
  // The visible path reaches 8 beyond the row on each side: 50 - 8 = 42, 200 - 8 = 192, 300 + 16 =
  // 316 and 60 + 16 = 76.
  EXPECT_EQ(item->frame(), CGRect(42, 192, 316, 76));
  EXPECT_TRUE(row->isHidden()) << "it is seen once";
  EXPECT_GE(entries->frame().minY(), item->frame().maxY());
  calls.clear();
  // A tap on the lifted item closes the menu but chooses nothing, so no "chose Remove" is logged.
  input_.tap(item.get());
  EXPECT_THAT(calls, ElementsAre("dismiss", "end of the open menu"));
  EXPECT_FALSE(row->isHidden());
}

// The page can perform "refresh" and nothing else, and it lies under a plain view that can perform
// neither command. Commands and keys must still find their way to it.
TEST_F(MenuPresenterTest, commandsAndKeysFindWhoCanPerformThem) {
  class Page : public UIView {
   public:
    bool canPerformAction(const Selector& action, Object*) override { return action.name == "refresh"; }
    void performAction(const Selector& action, Object*) override { calls.push_back(action.name); }
    void validate(UICommand& command) override { command.setTitle("Refresh Page"); }
    std::vector<UIKeyCommand> keyCommands() override {
      return {{"\r", 0, {this, &Page::accept}}, {"r", KeyModifiers::command, {this, &Page::reload}}};
    }
    void accept() { calls.push_back("accept"); }
    void reload() { calls.push_back("reload"); }
  };
  auto page = add<Page>({0, 0, 400, 600});
  add<UIView>({0, 0, 400, 600}, page);
  auto refresh = make<UICommand>("Refresh", Selector{"refresh"}), other = make<UICommand>("Other", Selector{"other"});
  UIMenuSystem::main().setCommands({refresh, other});
  // Commands are validated in a later turn of the run loop, so until then even one that nobody can
  // perform counts as enabled.
  EXPECT_TRUE(other->isEnabled());
  RunLoop::main().turn();
  EXPECT_TRUE(refresh->isEnabled());
  EXPECT_EQ(refresh->title(), "Refresh Page");
  EXPECT_FALSE(other->isEnabled());
  EXPECT_TRUE(UIMenuSystem::main().perform(*refresh));
  EXPECT_FALSE(UIMenuSystem::main().perform(*other));
  EXPECT_TRUE(input_.keyPressed({Key::enter}));
  // A repeated key is taken, so it goes nowhere else, yet the log has "accept" just once.
  EXPECT_TRUE(input_.keyPressed({.key = Key::enter, .isRepeated = true})) << "and nothing more";
  EXPECT_TRUE(input_.keyPressed({Key::text, "r", KeyModifiers::command}));
  EXPECT_FALSE(input_.keyPressed({Key::text, "r"}));
  EXPECT_THAT(calls, ElementsAre("refresh", "accept", "reload"));
}

// The run loop does not turn between opening the menu and setting the focus, so the mark has to
// appear without waiting for a later turn.
TEST_F(MenuPresenterTest, theEntryWithTheFocusIsMarkedEvenInTheTurnThatOpensTheMenu) {
  auto button = add<UIButton>({0, 0, 100, 100});
  button->setMenu(menuOf({"Play", "Share"}));
  EXPECT_TRUE(button->showMenu());
  const auto entries = accessibleElements();
  ASSERT_FALSE(entries.empty());
  const auto first = as<UIControl>(entries.front().source);
  ASSERT_TRUE(first);
  KeyboardFocus::shared().set(first);
  EXPECT_TRUE(first->isHighlighted());
}

TEST_F(MenuPresenterTest, anOpenMenuGoesByEscapeAndWithItsWindow) {
  auto button = add<UIButton>({0, 0, 100, 100});
  button->setMenu(menuOf({"Play"}));
  EXPECT_TRUE(button->showMenu());
  EXPECT_TRUE(input_.keyPressed({Key::escape}));
  EXPECT_FALSE(MenuPresenter::shared().isOpen());
  // With no menu open, Escape is not taken and stays free for others.
  EXPECT_FALSE(input_.keyPressed({Key::escape}));
  EXPECT_TRUE(button->showMenu());
  window_->setHidden(true);
  window_.reset();
  EXPECT_FALSE(MenuPresenter::shared().isOpen());
  // The test holds the last reference, so neither the closed session, which had the button as its
  // sender, nor the panel keeps it alive.
  EXPECT_EQ(button.use_count(), 1);
}

// Both a sheet over the page and another page pushed onto it make the page disappear, and the menu
// opened from its row has to go too.
TEST_F(MenuPresenterTest, anOpenMenuGoesWithItsPage) {
  const auto page = make<UIViewController>(), next = make<UIViewController>(), sheet = make<UIViewController>();
  const auto pages = make<UINavigationController>();
  pages->setViewControllers({page});
  window_->setRootViewController(pages);
  const auto row = add<Row>({0, 200, 400, 100}, page->view());
  row->menu = menuOf({"Play"});
  // True only if the menu was open before the change and closed after it, so a press that opened
  // nothing cannot pass for a menu that went away.
  const auto opensAndGoes = [&](const auto& change) {
    input_.pressed({200, 250}, PointerButton::secondary);
    const bool isOpen = menus_.isOpen();
    change();
    return isOpen && !menus_.isOpen();
  };
  EXPECT_TRUE(opensAndGoes([&] { pages->present(sheet, true); }));
  sheet->dismiss(false);
  EXPECT_TRUE(opensAndGoes([&] { pages->pushViewController(next, true); }));
}

// While the menu is open, typed text does not reach the field, although the field was made first
// responder before. Once an entry is chosen, the field gets text again without being asked to.
TEST_F(MenuPresenterTest, anOpenMenuHasAllKeys) {
  const auto field = add<UITextField>({0, 0, 200, 40});
  const auto button = add<UIButton>({0, 100, 100, 40});
  button->setMenu(menuOf({"Play", "Save"}));
  field->becomeFirstResponder();
  EXPECT_TRUE(button->showMenu());
  input_.type("a");
  EXPECT_EQ(field->text().value_or(""), "");
  // Nothing is selected at first, so a single step down lands on the first entry.
  input_.keyPressed({Key::down});
  input_.keyPressed({Key::enter});
  EXPECT_THAT(calls, ElementsAre("chose Play"));
  input_.type("a");
  EXPECT_EQ(field->text(), "a");
}

// Holding the button opens the menu and the same finger goes on to an entry, with or without the
// menu as primary action. Entries are performed on release, not while the finger passes over them.
TEST_F(MenuPresenterTest, aFingerSlidesToItsEntryFromWhereItOpenedTheMenu) {
  auto& input = InputDispatcher::shared();
  const auto button = add<UIButton>({20, 100, 60, 40});
  button->setMenu(menuOf({"Play", "Save", "Share"}));
  // The button ends at 140 and the entries start 8 below it, each 44 high, so their middles are at
  // 170, 214 and 258.
  const auto entryAt = [&](int index) { return CGPoint{60, 100 + 40 + 8 + (index + 0.5) * 44}; };
  for (bool isPrimary : {false, true}) {
    button->setShowsMenuAsPrimaryAction(isPrimary);
    RunLoop::main().run(0);
    input.pressed({50, 120});
    RunLoop::main().run(1);
    input.pointerMoved(entryAt(0));
    input.pointerMoved(entryAt(1));
    EXPECT_THAT(calls, testing::IsEmpty());
    input.released(entryAt(1));
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre("chose Save"));
    EXPECT_FALSE(MenuPresenter::shared().isOpen());
  }
  input.tap(button.get());
  RunLoop::main().run(0);
  // A new finger may slide as well: what counts is the entry where it lifts, not the one where it
  // came down.
  InputDispatcher::shared().drag(window_.get(), entryAt(0), entryAt(2));
  EXPECT_THAT(std::exchange(calls, {}), ElementsAre("chose Share"));

  input.pressed({50, 120});
  RunLoop::main().run(1);
  // The finger has hardly moved since it opened the menu, so lifting it neither chooses nor
  // closes.
  input.released({52, 121});
  EXPECT_TRUE(MenuPresenter::shared().isOpen()) << "it waits for a tap";
  // The button moves down by 200, and the entries have to follow it: the first one's middle goes
  // from 170 to 370.
  button->setFrame({20, 300, 60, 40});
  window_->resize({500, 700}, window_->traitCollection());
  RunLoop::main().run(0);
  const auto moved = entryAt(0);
  input.pressed({moved.x, moved.y + 200});
  input.released({moved.x, moved.y + 200});
  EXPECT_THAT(calls, ElementsAre("chose Play"));
}
}

}
