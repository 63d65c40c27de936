// What the window hands on to the desktop's other programs, and what it takes from them.
#include <gmock/gmock.h>

#include <QtTest/qtesttouch.h>
#include <QAccessible>
#include <QClipboard>
#include <QGuiApplication>
#include <QInputMethodEvent>
#include <QLoggingCategory>
#include <QMouseEvent>
#include <QScreen>
#include <QWheelEvent>
#include <QWindow>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Desktop/Clipboard.h"
#include "AppFamily/Desktop/ScreenReader.h"
#include "AppFamily/Desktop/TextInput.h"
#include "AppFamily/Desktop/Window.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Testing.h"
#include "Platform/Graphics/QtRuntime.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;

namespace Desktop {
namespace {

// Filled by hear() and emptied by news(). It is static because hear() is a plain function with no
// object in which to keep it.
std::vector<std::string>& heard() {
  static std::vector<std::string> events;
  return events;
}

// Turns an event into a word and a text, such as "new Play", for the tests to compare. Kinds that
// are not in the table, and events without an element, are dropped, so a test's expectations say
// nothing about them.
void hear(QAccessibleEvent& event) {
  const std::map<QAccessible::Event, std::string> names = {
      {QAccessible::ObjectCreated, "new"},  {QAccessible::ObjectDestroyed, "gone"},
      {QAccessible::NameChanged, "called"}, {QAccessible::Focus, "focus"},
      {QAccessible::ObjectShow, "said"},    {QAccessible::TextInserted, "typed"},
      {QAccessible::TextRemoved, "removed"}};
  const auto name = names.find(event.type());
  auto* element = event.accessibleInterface();
  if (name == names.end() || !element) return;
  const bool isGone = event.type() == QAccessible::ObjectDestroyed;
  // An element that is going must still be found among its parent's children while the event is
  // delivered. The parent is asked for with this kind of event alone.
  EXPECT_TRUE(!isGone || element->parent()->indexOfChild(element) >= 0);
  auto text = element->text(QAccessible::Name);
  // Insertions are told by what was inserted, "typed moss"; removals keep the element's name,
  // "removed Search".
  if (event.type() == QAccessible::TextInserted) text = static_cast<QAccessibleTextInsertEvent&>(event).textInserted();
  heard().push_back(name->second + " " + text.toStdString());
}
// Gives the main loop half a second to deliver what is pending, then takes the list and leaves an
// empty one. A call therefore returns what came since the last call, and a call whose result is
// ignored clears what the setup caused.
std::vector<std::string> news() {
  RunLoop::main().run(0.5);
  return std::exchange(heard(), {});
}

// Gives each test a visible window of 400 by 600 with one page and a text field called "Search"
// between y 200 and 230. The field turns up in the expected events and takes its place among the
// root's children, so a test that counts on indices has to reckon with it or remove it.
class DesktopTest : public testing::Test {
 protected:
  DesktopTest() {
    resetUIKit();
    startQt();
    // Made here and not beside the other members, because a QWindow needs the application that
    // startQt() sets up.
    surface = std::make_unique<QWindow>();
    window->setRootViewController(page);
    window->makeKeyAndVisible();
    field = make<UITextField>(CGRect(0, 200, 200, 30));
    field->setAccessibilityLabel("Search");
    page->view()->addSubview(field);
  }
  ~DesktopTest() override {
    window->setHidden(true);
    resetFamily();
  }

  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 400, 600));
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UITextField> field;
  std::unique_ptr<QWindow> surface;
};

}

TEST_F(DesktopTest, screenReadersHearWhatChangesAndPressWhatTheyFind) {
  ScreenReader reader(*surface, hear);
  // The reader compares nothing by itself: it follows after a paint, so changes are heard once
  // news() has let the loop run.
  UIApplication::shared()->setPaintHandler([&] { reader.follow(); });
  const auto label = make<UILabel>(CGRect(0, 50, 100, 20));
  label->setText("Loading");
  page->view()->addSubview(label);
  EXPECT_THAT(news(), ElementsAre());  // nobody listens
  QAccessible::setActive(true);
  // What was on the page before anybody listened arrives as new. The order within one round is
  // left open here and below.
  EXPECT_THAT(news(), testing::UnorderedElementsAre("new Loading", "new Search"));

  label->setText("Two episodes");
  int presses = 0;
  const auto button = make<UIButton>(CGRect(0, 100, 100, 30));
  button->setTitle("Play", UIControl::State::normal);
  button->addAction(make<UIAction>("", [&](UIAction&) { ++presses; }), UIControl::Event::touchUpInside);
  page->view()->addSubview(button);
  EXPECT_THAT(news(), testing::UnorderedElementsAre("new Play", "called Two episodes"));

  // The field was added first and yet is child 2. The children go from top to bottom, by y 50, 100
  // and 200, not in the order in which they were added.
  auto* root = reader.root();
  ASSERT_EQ(root->childCount(), 3);
  EXPECT_EQ(root->child(1)->role(), QAccessible::Button);
  EXPECT_EQ(root->indexOfChild(root->child(1)), 1);
  root->child(1)->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
  EXPECT_EQ(presses, 1);
  // A press through the action interface also takes the focus to what was pressed.
  EXPECT_THAT(news(), ElementsAre("focus Play"));

  InputDispatcher::shared().keyPressed({Key::tab});
  EXPECT_THAT(news(), ElementsAre("focus Search"));
  EXPECT_EQ(root->focusChild(), root->child(2));
  InputDispatcher::shared().type("moss");
  EXPECT_THAT(news(), ElementsAre("typed moss"));
  field->setSecureTextEntry(true);
  // The four letters of "moss" are still in the field, but a reader gets a dot for each of them.
  EXPECT_EQ(root->child(2)->textInterface()->text(0, 4), "••••");

  button->removeFromSuperview();
  UIAccessibility::post(UIAccessibility::Notification::announcement, std::string("Saved"));
  // Becoming secret counts as an exchange of the text: the old one is removed and the dots are
  // typed. All this comes in the same round as the button's end and the announcement.
  EXPECT_THAT(news(), testing::UnorderedElementsAre("said Saved", "gone Play", "removed Search", "typed ••••"));
  // Qt keeps this for the whole process, so each test that turns it on turns it off again. The
  // test above expects silence until it does so itself.
  QAccessible::setActive(false);
}

// A press that renames the focused button would be heard twice if the new name and the
// announcement both came through. The button is reported as replaced instead, with the focus on
// its successor, and the announcement of the same words is left out.
TEST_F(DesktopTest, whatAPressDidIsReadOutOnce) {
  ScreenReader reader(*surface, hear);
  UIApplication::shared()->setPaintHandler([&] { reader.follow(); });
  QAccessible::setActive(true);
  const auto button = make<UIButton>(CGRect(0, 100, 100, 30));
  button->setTitle("Follow", UIControl::State::normal);
  button->addAction(make<UIAction>("",
                                   [&](UIAction&) {
                                     button->setTitle("Following", UIControl::State::normal);
                                     UIAccessibility::post(UIAccessibility::Notification::announcement,
                                                           std::string("Following"));
                                   }),
                    UIControl::Event::touchUpInside);
  page->view()->addSubview(button);
  news();
  KeyboardFocus::shared().set(button);
  EXPECT_THAT(news(), ElementsAre("focus Follow"));
  InputDispatcher::shared().keyPressed({Key::enter});
  EXPECT_THAT(news(), ElementsAre("gone Follow", "new Following", "focus Following"));
  button->setTitle("Follow", UIControl::State::normal);
  // Without a press before it, the same change of title is a mere new name and the element stays.
  EXPECT_THAT(news(), ElementsAre("called Follow")) << "it changed by itself";
  button->setAccessibilityCustomActions({{"Save", [&] {
                                            button->setTitle("Saved", UIControl::State::normal);
                                            return true;
                                          }}});
  // A custom action is called by its name and counts as a press: the new title again comes as a
  // new element with the focus.
  reader.root()->child(0)->actionInterface()->doAction("Save");
  EXPECT_THAT(news(), ElementsAre("gone Follow", "new Saved", "focus Saved"));
  button->setSelected(true);
  // Being selected is told in words, as the description of the button.
  EXPECT_EQ(reader.root()->child(0)->text(QAccessible::Description), "Selected");
  QAccessible::setActive(false);
}

// A row is a plain list item until its list is edited, then a check box whose tick follows the
// selection.
TEST_F(DesktopTest, rowsAreTickedWhileTheirListIsEdited) {
  const UICollectionView::CellRegistration<UICollectionViewListCell, std::string> rows{
      [](UICollectionViewListCell& cell, const IndexPath&, const std::string& item) {
        auto content = cell.defaultContentConfiguration();
        content.text = item;
        cell.setContentConfiguration(content);
        // Shown while editing, this accessory is what makes the row something to tick.
        cell.setAccessories({{UICellAccessory::Kind::multiselect, UICellAccessory::DisplayedState::whenEditing}});
      }};
  const auto list = make<UICollectionView>(
      CGRect(0, 300, 400, 300),
      make<UICollectionViewCompositionalLayout>([](NSInteger, const NSCollectionLayoutEnvironment& environment) {
        using List = UICollectionLayoutListConfiguration;
        return NSCollectionLayoutSection::list(List(List::Appearance::plain), environment);
      }));
  using Source = UICollectionViewDiffableDataSource<std::string, std::string>;
  const auto source = make<Source>(list, [&](UICollectionView& view, const IndexPath& at, const std::string& item) {
    return view.dequeueConfiguredReusableCell(rows, at, item);
  });
  Source::Snapshot items;
  items.appendSections({"library"});
  items.appendItems({"Shows"});
  source->apply(items, false);
  list->setAllowsMultipleSelectionDuringEditing(true);
  // At y 200 the field would come before the list at y 300, and child 0 would not be the row.
  field->removeFromSuperview();
  page->view()->addSubview(list);
  ScreenReader reader(*surface, hear);
  // No paint handler is set in this test, so the reader is told by hand.
  reader.follow();
  QAccessible::setActive(true);
  news();
  const auto* row = reader.root()->child(0);
  EXPECT_EQ(row->role(), QAccessible::ListItem);
  list->setEditing(true);
  // The first tap selects the row and the second takes that back. The same interface is asked both
  // times, so its role and state must be worked out at the time of asking. A ticked row must not
  // call itself selected as well.
  for (const bool isTicked : {true, false}) {
    list->tapItem({0, 0});
    EXPECT_EQ(row->role(), QAccessible::CheckBox);
    EXPECT_EQ(row->state().checked, isTicked);
    EXPECT_FALSE(row->state().selected) << "or both are said";
  }
  QAccessible::setActive(false);
}

// An element that is reported as gone may still be asked for by its id, and its parents with it,
// up to the root. That holds while its view is on the page and ends when the view is removed.
TEST_F(DesktopTest, whatHadTheFocusCanStillBeAskedForItsParents) {
  QLoggingCategory::setFilterRules("qt.accessibility.cache=true");  // and Qt for all that it logs as they come and go
  // Qt now describes elements in its log as they come and go, which asks them for their properties
  // at awkward moments. The lines themselves are thrown away; the former handler is put back at
  // the end.
  const auto log = qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {});
  ScreenReader reader(*surface, hear);
  UIApplication::shared()->setPaintHandler([&] { reader.follow(); });
  QAccessible::setActive(true);
  const auto row = make<UIView>(CGRect(0, 100, 300, 60));
  // The row is an element of its own although it contains two buttons, which makes it their parent
  // in the tree.
  row->setAccessibilityElement(true);
  row->setAccessibilityLabel("Onion");
  const auto more = make<UIButton>(CGRect(200, 0, 100, 60));
  more->setTitle("More", UIControl::State::normal);
  more->setMenu(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{make<UIAction>("Play", nullptr)}));
  more->setShowsMenuAsPrimaryAction(true);
  const auto save = make<UIButton>(CGRect(100, 0, 100, 60));
  save->setTitle("Save", UIControl::State::normal);
  row->addSubview(save);
  row->addSubview(more);
  page->view()->addSubview(row);
  news();
  KeyboardFocus::shared().set(more);
  news();
  // The id is kept and not the pointer, because an id can be looked up after the element has ended
  // and then gives null.
  const auto before = QAccessible::uniqueId(reader.root()->focusChild());
  InputDispatcher::shared().keyPressed({Key::enter});
  // Enter opens the button's menu, which takes the focus to its first entry. Other events may come
  // along, so these two need only be among them.
  EXPECT_THAT(news(), testing::IsSupersetOf({"gone More", "focus Play"}));
  UIAccessibility::post(UIAccessibility::Notification::announcement, std::string("Saved"));
  news();
  auto* old = QAccessible::accessibleInterface(before);
  ASSERT_TRUE(old && old->parent());
  EXPECT_EQ(old->parent()->text(QAccessible::Name), "Onion");
  // The row has two buttons, but its interface now counts a single child.
  EXPECT_EQ(old->parent()->childCount(), 1);
  EXPECT_FALSE(old->parent()->state().focused);
  EXPECT_EQ(old->parent()->parent(), reader.root());
  MenuPresenter::shared().close();
  news();
  row->removeFromSuperview();
  news();
  // With the row off the page nothing holds the old element any longer, so its id leads nowhere.
  EXPECT_FALSE(QAccessible::accessibleInterface(before));
  QAccessible::setActive(false);
  qInstallMessageHandler(log);
  QLoggingCategory::setFilterRules("");
}

// Follows a navigation controller through pushes, a menu and a pop, and listens for announcements
// alone. A new page is introduced by its first heading or, if it has none, by its title.
TEST_F(DesktopTest, aPageIsIntroducedOnceByItsFirstHeading) {
  ScreenReader reader(*surface, hear);
  UIApplication::shared()->setPaintHandler([&] { reader.follow(); });
  QAccessible::setActive(true);
  const auto pages = make<UINavigationController>();
  pages->setViewControllers({make<UIViewController>()}, false);
  window->setRootViewController(pages);
  // Runs the loop as news() does but drops whatever isn't an announcement, since pages that come
  // and go cause many other events.
  const auto titles = [] {
    auto all = news();
    std::erase_if(all, [](auto& each) { return !each.starts_with("said"); });
    return all;
  };
  // The first page has neither a title nor a heading, so there is nothing to say.
  EXPECT_THAT(titles(), ElementsAre());
  const auto show = make<UIViewController>();
  // Of the headings at y 100 and 200 only the upper one introduces the page.
  for (const auto& [title, y] : {std::pair{"Soup Weather", 100}, {"Episodes", 200}}) {
    const auto heading = make<UILabel>(CGRect(0, y, 200, 30));
    heading->setText(title);
    heading->setAccessibilityTraits(UIAccessibilityTraits::header);
    show->view()->addSubview(heading);
  }
  pages->pushViewController(show, false);
  EXPECT_THAT(titles(), ElementsAre("said Soup Weather"));
  const auto menu = make<UIMenu>("", std::vector<Ref<UIMenuElement>>{make<UIAction>("Share", nullptr)});
  MenuPresenter::shared().open(menu, show->view(), {}, nullptr);
  // A menu that opens or closes over the page is not a new page, so the heading isn't repeated.
  EXPECT_THAT(titles(), ElementsAre());
  MenuPresenter::shared().close();
  EXPECT_THAT(titles(), ElementsAre());
  const auto next = make<UIViewController>();
  next->setTitle("Onion");
  pages->pushViewController(next, false);
  // Posted in the same round as the push, so title and announcement have to be joined into one
  // text.
  UIAccessibility::post(UIAccessibility::Notification::announcement, std::string("Nothing Here"));
  EXPECT_THAT(titles(), ElementsAre("said Onion, Nothing Here")) << "at once, or the second cuts off the first";
  pages->popViewController(false);
  // Coming back to a page introduces it again, although it was introduced before.
  EXPECT_THAT(titles(), ElementsAre("said Soup Weather"));
  QAccessible::setActive(false);
}

// Opens a real Window and sends Qt events to its surface, so that they take the whole way from Qt
// to the views. The constructor returns once the window is exposed and the application active; a
// test can send at once.
class DesktopWindow {  // with the events of real devices
 public:
  explicit DesktopWindow(const CorvinaFoundation::Device& device, bool isMaximized = false) {
    const auto before = QGuiApplication::allWindows();
    window_ = make<Window>(device, isMaximized);
    // The new surface is found as the one that wasn't in the list before. It belongs to the
    // window, so the pointer is good for as long as window_ is.
    for (auto* each : QGuiApplication::allWindows())
      if (!before.contains(each)) surface_ = each;
    isMaximized ? surface_->showMaximized() : surface_->show();
    EXPECT_TRUE(runUntil(
        [&] { return surface_->isExposed() && QGuiApplication::applicationState() == Qt::ApplicationActive; }));
  }
  QWindow* get() const { return surface_; }
  Window& window() const { return *window_; }
  // Takes the event by value, because Qt wants one that it can change, and callers pass
  // temporaries.
  template <class Event> void send(Event event) const { QCoreApplication::sendEvent(surface_, &event); }

 private:
  Ref<Window> window_;
  QWindow* surface_ = nullptr;
};

// The buttons add "1" and "2" to a text when they are tapped, so that it shows which finger acted
// and how often.
TEST_F(DesktopTest, oneFingerActsWhileOthersRest) {
  const DesktopWindow desktop(CorvinaFoundation::Device::tablet());
  std::string tapped;
  for (const int y : {100, 200}) {
    const auto button = make<UIButton>(CGRect(0, y, 100, 50));
    button->addAction(make<UIAction>("", [&, y](UIAction&) { tapped += std::to_string(y / 100); }),
                      UIControl::Event::touchUpInside);
    page->view()->addSubview(button);
  }
  const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
  // With the last argument false nothing is sent until commit(), so that several fingers can be
  // put into one event.
  auto fingers = QTest::touchEvent(desktop.get(), screen.get(), false);
  const QPoint first(50, 120), second(50, 220);
  fingers.press(0, first).commit();
  fingers.release(0, first).commit();
  EXPECT_EQ(std::exchange(tapped, ""), "1") << "once, not again by a mouse that stands for the finger";

  fingers.press(0, first).commit();
  desktop.send(QTouchEvent(QEvent::TouchCancel, screen.get()));
  EXPECT_EQ(tapped, "") << "the desktop has taken it";

  // Finger 1 rests on the first button while finger 2 taps the second. The tap counts, and lifting
  // finger 1 afterwards no longer presses anything.
  fingers.press(1, first).commit();
  fingers.stationary(1).press(2, second).commit();
  fingers.stationary(1).release(2, second).commit();
  fingers.release(1, first).commit();
  EXPECT_EQ(std::exchange(tapped, ""), "2") << "the thumb only holds the device";

  // Here the first finger moves from y 120 to 150 before the other lands. It is in use and no
  // longer resting, so the tap of finger 4 is ignored and finger 3 still presses its button.
  fingers.press(3, first).commit();
  fingers.move(3, first + QPoint(0, 30)).commit();
  fingers.stationary(3).press(4, second).commit();
  fingers.stationary(3).release(4, second).commit();
  fingers.release(3, first).commit();
  EXPECT_EQ(tapped, "1") << "a finger that moves keeps what it does";
}

TEST_F(DesktopTest, wheelsAndTouchpadsMoveAPageAsFarAsTheyTurn) {
  const DesktopWindow desktop(CorvinaFoundation::Device::tablet());
  const auto list = make<UIScrollView>(CGRect(0, 0, 400, 600));
  list->setContentSize({400, 5000});
  page->view()->addSubview(list);
  // Sends one step and returns how far the list moved by it. A negative turn goes down the page
  // and so gives a positive distance.
  const auto turn = [&](QPoint pixels, QPoint angle, Qt::ScrollPhase phase) {
    const auto before = list->contentOffset().y;
    const QPointF at(50, 50);
    desktop.send(QWheelEvent(at, at, pixels, angle, Qt::NoButton, Qt::NoModifier, phase, false));
    return list->contentOffset().y - before;
  };
  // A wheel gives angles alone, and half the angle is the way: 120 makes 60.
  EXPECT_EQ(turn({}, {0, -120}, Qt::NoScrollPhase), 60) << "a click of the wheel";
  EXPECT_EQ(turn({}, {}, Qt::ScrollBegin), 0);
  // Where pixels are given they decide: 3, not the 18 that half the angle would make.
  EXPECT_EQ(turn({0, -3}, {0, -36}, Qt::ScrollUpdate), 3);
  // At 12 units of angle to the pixel, as in the step before, 6 are half a pixel. Taken as a
  // wheel's angle they would move the page by 3, on top of what the next step brings.
  EXPECT_EQ(turn({}, {0, -6}, Qt::ScrollUpdate), 0) << "half a pixel, which the next step has, too";
}

// In a window for a phone the mouse touches directly and doesn't hover; in one for a tablet it is
// a pointer.
TEST_F(DesktopTest, theMouseIsAFingerWhereTheWindowStandsForAPhone) {
  struct Touched : UIView {
    void touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent*) override { type = touches[0]->type(); }
    std::optional<UITouchType> type;
  };
  const auto touched = make<Touched>(CGRect(0, 0, 300, 100));
  const auto hover = make<UIHoverGestureRecognizer>();
  touched->addGestureRecognizer(hover);
  page->view()->addSubview(touched);
  // The phone comes first, while the recognizer has not yet seen any hovering.
  for (const auto& device : {CorvinaFoundation::Device::phone(), CorvinaFoundation::Device::tablet()}) {
    const bool isPhone = device.idiom == UIUserInterfaceIdiom::phone;
    const DesktopWindow desktop(device);
    const auto send = [&](QEvent::Type type, Qt::MouseButton button, Qt::MouseButtons held) {
      desktop.send(QMouseEvent(type, QPointF(50, 50), QPointF(50, 50), button, held, Qt::NoModifier));
    };
    send(QEvent::MouseMove, Qt::NoButton, Qt::NoButton);
    EXPECT_EQ(hover->state() == UIGestureRecognizer::State::possible, isPhone);
    send(QEvent::MouseButtonPress, Qt::LeftButton, Qt::LeftButton);
    EXPECT_EQ(touched->type, isPhone ? UITouchType::direct : UITouchType::indirectPointer);
    // Ends the touch, so that the next window starts without a button held.
    send(QEvent::MouseButtonRelease, Qt::LeftButton, Qt::NoButton);
  }
}

// Qt's timestamps are turned into the run loop's time, unless they can't belong to the same clock.
TEST_F(DesktopTest, aTouchHasTheTimeAtWhichItWasMade) {
  struct Touched : UIView {
    void touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent*) override { time = touches[0]->timestamp(); }
    double time = 0;
  };
  const DesktopWindow desktop(CorvinaFoundation::Device::phone());
  const auto touched = make<Touched>(CGRect(0, 0, 300, 100));
  page->view()->addSubview(touched);
  const auto now = RunLoop::main().now();
  const auto timeOfTouch = [&](double timestamp) {
    QMouseEvent press(QEvent::MouseButtonPress, {50, 50}, {50, 50}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    // Only the low 32 bits of the milliseconds are kept, so the number starts again at 0 after
    // 2^32 ms, about 49.7 days. The window has to find the full time from what is left.
    press.setTimestamp(std::uint32_t(std::uint64_t(timestamp * 1000)));  // as long as those of X11 and Wayland
    QCoreApplication::sendEvent(desktop.get(), &press);
    return touched->time;
  };
  EXPECT_NEAR(timeOfTouch(now - 1.5), now - 1.5, 0.01);
  // 5000 seconds ago is too long to be believed, so the touch gets a time no earlier than now.
  EXPECT_GE(timeOfTouch(now - 5000), now) << "by the clock of another machine";
}

TEST_F(DesktopTest, looksForNewsWhenTheMachineHasSleptOrItsDateWasSet) {
  const DesktopWindow desktop(CorvinaFoundation::Device::phone());
  int returns = 0;
  const auto returning =
      NotificationCenter::defaultCenter().publisher(UIApplicationDidBecomeActiveNotification).sink([&](const auto&) {
        ++returns;
      });
  const auto today = Date::now();
  int jumps = 0;
  // Once the date is put eight hours back and once eight hours ahead, as the jump may go either
  // way. The window must report one return for each and set the date right again, to within a
  // minute of where it began.
  for (const double hours : {-8, 8}) {
    RunLoop::main().run(0.01);
    EXPECT_EQ(returns, jumps) << "only then";
    ++jumps;
    RunLoop::main().setDate({today.secondsSince1970 + hours * 60 * 60});
    EXPECT_TRUE(runUntil([&] { return returns == jumps; })) << hours;
    EXPECT_NEAR(Date::now().secondsSince1970, today.secondsSince1970, 60) << hours;
  }
}

TEST_F(DesktopTest, aHeldKeyWritesOnButPressesOnce) {
  const DesktopWindow desktop(CorvinaFoundation::Device::tablet());
  // Plays a key that goes down at 1000, repeats at 1500 and 2000 and is let go at 2010. That makes
  // three presses for Qt but one for the person.
  const auto hold = [&](int key, const QString& text) {
    std::uint64_t time = 1000;
    const auto send = [&](QEvent::Type type, bool isRepeated) {
      QKeyEvent event(type, key, Qt::NoModifier, text, isRepeated);
      event.setTimestamp(time);
      QCoreApplication::sendEvent(desktop.get(), &event);
    };
    send(QEvent::KeyPress, false);
    // A repetition is a release and a press with the same time. The first is marked as repeated,
    // the second isn't and can be told only by those equal times.
    for (const bool isMarked : {true, false}) {  // X tells it by the time alone if Qt reads it in parts
      time += 500;
      send(QEvent::KeyRelease, isMarked);
      send(QEvent::KeyPress, isMarked);
    }
    time += 10;
    send(QEvent::KeyRelease, false);
  };
  const auto notes = make<UITextView>(CGRect(0, 300, 200, 200));
  notes->setEditable(true);
  page->view()->addSubview(notes);
  notes->becomeFirstResponder();
  hold(Qt::Key_Return, "\r");
  // One line for the first press and one for each of the two repetitions.
  EXPECT_EQ(notes->text(), "\n\n\n");
  // Gives up the keyboard, so that the keys below go to the focused button and not into the notes.
  notes->resignFirstResponder();

  int presses = 0;
  const auto button = make<UIButton>(CGRect(0, 100, 100, 30));
  button->addAction(make<UIAction>("", [&](UIAction&) { ++presses; }), UIControl::Event::touchUpInside);
  page->view()->addSubview(button);
  KeyboardFocus::shared().set(button);
  hold(Qt::Key_Return, "\r");
  hold(Qt::Key_Space, " ");
  // Return and space press the button once each, however long they are held.
  EXPECT_EQ(presses, 2);
}

TEST_F(DesktopTest, aWindowIsNeverLargerThanItsScreen) {
  auto device = CorvinaFoundation::Device::phone();
  // The first size may fit on the screen, the second is meant to be too large. Each side is
  // limited by itself, and by the room that the desktop leaves free, not by the full screen.
  for (const CGSize size : {CGSize{844, 390}, CGSize{5000, 4000}}) {
    device.size = size;
    const auto shown = make<Window>(device);
    const auto free = QGuiApplication::primaryScreen()->availableGeometry().size();
    const auto bounds = UIScreen::main()->bounds();
    EXPECT_EQ(bounds.width(), std::min<CGFloat>(size.width, free.width()));
    EXPECT_EQ(bounds.height(), std::min<CGFloat>(size.height, free.height()));
  }
}

TEST_F(DesktopTest, opensAgainAsItWasLeft) {
  const DesktopWindow desktop(CorvinaFoundation::Device::phone());
  auto& surface = *desktop.get();
  // Taken before the window is maximised: this size has to outlast all that follows.
  const auto normal = desktop.window().normalSize();
  surface.setWindowStates(Qt::WindowMaximized);
  EXPECT_TRUE(runUntil([&] { return desktop.window().isMaximized(); }));
  // run() must leave an open window as it is and bring back a closed one maximised. Full screen
  // isn't kept: what was maximised before it opens maximised again.
  for (const std::string left : {"open", "closed", "closed in full screen"}) {
    if (left == "closed in full screen") surface.setWindowStates(Qt::WindowFullScreen);
    if (left != "open") surface.close();
    // Queued before run(), so it is carried out inside the loop and ends it; otherwise run() would
    // not return.
    DispatchQueue::main().async([] { RunLoop::main().stop(); });
    desktop.window().run();
    EXPECT_EQ(surface.windowStates(), Qt::WindowMaximized) << left;
    EXPECT_TRUE(desktop.window().isMaximized());
    EXPECT_EQ(desktop.window().normalSize(), normal);
  }
}

TEST_F(DesktopTest, getsItsOwnSizeThoughItOpenedMaximised) {
  auto device = CorvinaFoundation::Device::phone();
  device.size = {400, 500};
  const DesktopWindow desktop(device, true);
  EXPECT_TRUE(desktop.window().isMaximized());
  desktop.get()->setWindowStates(Qt::WindowNoState);
  // Stands for a desktop that still reports a huge size when the window is no longer maximised.
  // That size must not be taken for the window's own, which stays 400 by 500.
  desktop.get()->resize(5000, 4000);  // some desktops make it smaller only after that
  QCoreApplication::processEvents(QEventLoop::X11ExcludeTimers);  // the desktop's answer, before timers that are due
  EXPECT_TRUE(runUntil([&] { return !desktop.window().isMaximized(); }));
  EXPECT_EQ(desktop.window().normalSize(), device.size);
}

TEST_F(DesktopTest, opensAgainAndClosesWithItsHost) {
  const auto shown = make<Window>(CorvinaFoundation::Device::phone());
  std::vector<std::string> log;
  // Queues a block and then runs the window, so the block is carried out inside that run. "closed"
  // is logged when the run returns, which puts inner runs before outer ones.
  const auto run = [&](Block inside) {
    DispatchQueue::main().async(std::move(inside));
    shown->run();
    log.push_back("closed");
  };
  const auto quit = [] {
    QEvent event(QEvent::Quit);
    QCoreApplication::sendEvent(qGuiApp, &event);
  };
  run(quit);
  // The inner run is of the same window. One quit has to end both, so "closed" is logged twice.
  run([&] { run(quit); });  // somebody asks for it twice
  // A second window runs inside the first. The quit ends it first, "other closed", and then the
  // outer run, "closed".
  run([&] {
    const auto other = make<Window>(CorvinaFoundation::Device::phone());
    DispatchQueue::main().async(quit);
    other->run();
    log.push_back("other closed");
  });
  EXPECT_THAT(log, ElementsAre("closed", "closed", "closed", "other closed", "closed"));
  resetFamily();
}

TEST_F(DesktopTest, inputMethodsWriteWhereTheCaretIs) {
  Block commitAll;
  // TextInput calls this when the input method is to finish what is undecided. The block is read
  // at the time of the call, so the test can set the answer later.
  TextInput input([&] { commitAll(); });
  const auto send = [&](const QString& undecided, const QString& decided) {
    QInputMethodEvent event(undecided, {});
    event.setCommitString(decided);
    EXPECT_TRUE(input.handle(event));
  };
  // Asks as Qt does before it turns an input method on.
  const auto isWanted = [&] {
    QInputMethodQueryEvent question(Qt::ImEnabled | Qt::ImCursorRectangle);
    input.handle(question);
    return question.value(Qt::ImEnabled).toBool();
  };
  EXPECT_FALSE(isWanted());
  field->setText("ab");
  field->becomeFirstResponder();
  field->setSelectedRange({1, 0});
  EXPECT_TRUE(isWanted());
  // Undecided text isn't part of the field's text yet. Once decided it goes in at the caret: after
  // "a" and before "b".
  send("´", "");
  EXPECT_EQ(field->text(), "ab");
  send("", "é");
  EXPECT_EQ(field->text(), "aéb");
  MenuPresenter::shared().open(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{make<UIAction>("Copy", nullptr)}),
                               field, {}, nullptr);
  send("", "c");
  EXPECT_EQ(field->text(), "aéb") << "nobody writes behind a menu";
  MenuPresenter::shared().close();
  const auto other = make<UITextField>(CGRect(0, 300, 200, 30));
  page->view()->addSubview(other);
  // Answers as an input method does: asked to finish, it sends the decided text at once, within
  // the call.
  commitAll = [&] { send("", "本"); };
  send("ほん", "");
  InputDispatcher::shared().tap(other.get());
  // The tap moves to another field, so the undecided text must be written into the old one first,
  // behind the "é" where its caret was.
  EXPECT_EQ(field->text(), "aé本b") << "a click takes nothing away";
  send("", "本");  // some methods write it once more, as soon as they hear that they are to begin anew
  EXPECT_EQ(other->text().value_or(""), "");
  send("ほん", "");
  other->resignFirstResponder();
  // Giving up the keyboard finishes the undecided text, just as a tap elsewhere does.
  EXPECT_EQ(other->text(), "本");
  field->setSecureTextEntry(true);
  field->becomeFirstResponder();
  EXPECT_TRUE(isWanted()) << "by a keyboard on the screen";
  QInputMethodQueryEvent question(Qt::ImHints | Qt::ImSurroundingText);
  input.handle(question);
  EXPECT_TRUE(question.value(Qt::ImHints).toInt() & Qt::ImhHiddenText);
  // The question is left without a value, so the input method never gets to see the secret's text.
  EXPECT_FALSE(question.value(Qt::ImSurroundingText).isValid());
}

TEST_F(DesktopTest, copiedAndMarkedTextsReachOtherPrograms) {
  auto* clipboard = QGuiApplication::clipboard();
  const Clipboard link;
  field->setText("one two");
  field->becomeFirstResponder();
  field->setSelectedRange({0, 3});
  InputDispatcher::shared().keyPressed({Key::text, "c", KeyModifiers::command});
  EXPECT_EQ(clipboard->text(), "one");
  clipboard->setText("two\nlines");
  InputDispatcher::shared().keyPressed({Key::text, "v", KeyModifiers::command});
  // The clipboard's text takes the place of "one". The field has a single line, so the line break
  // becomes a space.
  EXPECT_EQ(field->text(), "two lines two");
  field->setSelectedRange({0, 3});
  EXPECT_EQ(Clipboard::markedText(), "two");
  field->setSecureTextEntry(true);
  EXPECT_EQ(Clipboard::markedText(), std::nullopt);
  field->setSecureTextEntry(false);
  // Not all desktops have a selection besides the clipboard; where there is none the rest can't be
  // tried.
  if (!clipboard->supportsSelection()) return;
  link.offerSelection();
  EXPECT_EQ(clipboard->text(QClipboard::Selection), "two");
  // The point lies in the field, near its right edge and behind the text. The caret goes to the
  // end, and the marked "two" is added there.
  link.pasteSelection({190, 215});
  EXPECT_EQ(field->text(), "two lines twotwo");
}

}

}
