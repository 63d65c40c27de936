/*
 * Presents the interface to screen readers through Qt's accessibility classes. Qt gets the
 * window's root from a factory, and the root answers from a tree whose elements mirror what is
 * accessible on screen. A request to follow schedules an update, which compares the present
 * elements with the known ones, drops what has gone, reuses or creates the rest, and then tells Qt
 * of changes, announcements and focus. Elements hold their views weakly and are deleted through
 * Qt's registry, so one that had the focus lately can outlast its view.
 */
#include "AppFamily/Desktop/ScreenReader.h"

#include <QAccessible>
#include <QAccessibleObject>
#include <QGuiApplication>
#include <QWindow>
#include <algorithm>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/TextEditor.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::Desktop {

namespace {

QString spoken(const std::string& text) { return QString::fromStdString(text); }

// Read-only editors count as none, so their text gets neither the text interfaces nor the role of
// editable text.
TextEditor* editorOf(const Ref<UIAccessible>& source) {
  const auto input = as<UIKeyInput>(source);
  const auto editor = input ? input->editor() : nullptr;
  return editor && !editor->isReadOnly ? editor : nullptr;
}

}

// One thing on screen. Qt owns it, and may still ask for its name and parent when its view has gone.
class ScreenReader::Element : public QAccessibleInterface,
                              public QAccessibleActionInterface,
                              public QAccessibleTextInterface,
                              public QAccessibleValueInterface,
                              public QAccessibleEditableTextInterface {
 public:
  struct Report {  // what was last told of it
    QString name{}, value{}, typed{};
    int caret = 0;
    QAccessible::State state{};
  };

  // Registering hands the element over to Qt, which is why the tree deletes it by its id and not
  // with delete.
  explicit Element(const Tree& tree) : tree_(tree), id_(QAccessible::registerAccessibleInterface(this)) {}
  QAccessible::Id id() const { return id_; }
  Ref<UIAccessible> source() const { return source_.lock(); }
  void show(const AccessibleElement& element, QAccessibleInterface* parent, std::vector<Element*> children);
  void announce(const std::string& text, QAccessibleInterface* parent);
  void keepOnly(const std::vector<Element*>& children);  // of its own
  Report report() const;
  // Empty until the first tellChanges, which then tells of a new element instead of comparing.
  std::optional<Report> told{};

  // True even when the view has gone, as name and parent can still be given. The loss shows in the
  // invalid flag of state().
  bool isValid() const override { return true; }
  QObject* object() const override { return nullptr; }
  QWindow* window() const override;
  QAccessibleInterface* childAt(int x, int y) const override;
  QAccessibleInterface* parent() const override { return parent_; }
  QAccessibleInterface* child(int at) const override;
  int childCount() const override { return int(children_.size()); }
  int indexOfChild(const QAccessibleInterface* child) const override;
  QString text(QAccessible::Text kind) const override;
  void setText(QAccessible::Text, const QString& text) override { replaceText(0, characterCount(), text); }
  QRect rect() const override;
  QAccessible::Role role() const override;
  QAccessible::State state() const override;
  void* interface_cast(QAccessible::InterfaceType type) override;

  QStringList actionNames() const override;
  void doAction(const QString& name) override;
  QStringList keyBindingsForAction(const QString&) const override { return {}; }

  void selection(int, int* start, int* end) const override;
  int selectionCount() const override;
  void addSelection(int start, int end) override { setSelection(0, start, end); }
  // Collapses the selection onto the caret and leaves the text as it is.
  void removeSelection(int) override { setCursorPosition(cursorPosition()); }
  void setSelection(int, int start, int end) override;
  int cursorPosition() const override;
  void setCursorPosition(int at) override { setSelection(0, at, at); }
  QString text(int start, int end) const override { return typed().mid(start, end - start); }
  // Told in whole percent to fit the range of 0 to 100 below: a share of 0.256 becomes 26.
  QVariant currentValue() const override { return scale() ? qRound(100 * scale()->share()) : 0; }
  void setCurrentValue(const QVariant& percent) override {
    if (scale()) scale()->setShare(std::clamp(percent.toDouble() / 100, 0., 1.));
  }
  QVariant maximumValue() const override { return 100; }
  QVariant minimumValue() const override { return 0; }
  QVariant minimumStepSize() const override { return scale() ? 100 * scale()->stepOfKeys() : 1; }

  int characterCount() const override { return int(typed().size()); }
  QRect characterRect(int) const override { return rect(); }
  int offsetAtPoint(const QPoint&) const override { return 0; }
  void scrollToSubstring(int, int) override {}
  QString attributes(int, int* start, int* end) const override;
  void deleteText(int start, int end) override { replaceText(start, end, {}); }
  void insertText(int at, const QString& text) override { replaceText(at, at, text); }
  void replaceText(int start, int end, const QString& text) override;

 private:
  TextEditor* editor() const { return editorOf(source()); }
  Ref<AdjustableControl> scale() const { return as<AdjustableControl>(source()); }
  QString typed() const;
  std::optional<bool> isTicked() const;  // or switched on; none: it never is
  AccessibleElement element() const;

  const Tree& tree_;
  Weak<UIAccessible> source_{};
  std::string name_{};
  bool isPressable_ = false, isAnnouncement_ = false;
  QAccessibleInterface* parent_ = nullptr;
  std::vector<Element*> children_{};
  QAccessible::Id id_;  // the last field: Qt asks for the others if it logs what it registers
};

class ScreenReader::Tree : public QAccessible::ActivationObserver {
 public:
  Tree(QWindow& window, Teller tell);
  ~Tree() override;
  void accessibilityActiveChanged(bool isActive) override;

  QWindow& window() const { return window_; }
  const std::vector<Element*>& top() const { return top_; }
  bool isNew() const { return isNew_; }
  Element* focused() const;
  bool isFocused(const Element& element) const { return focused() == &element; }
  void follow();
  void update();

 private:
  using Elements = std::map<const UIAccessible*, Element*>;
  Element* take(const AccessibleElement& element, QAccessibleInterface* parent, Elements& now);
  void dropGone(const std::map<const UIAccessible*, const AccessibleElement*>& there);
  bool isAskedFor(const Element& gone) const;
  bool isAnswer(const Element& pressed, const AccessibleElement& now);
  void tellChanges(Element& element) const;
  void tellTyped(Element& element, const QString& before, const QString& now) const;
  void tellFocus();
  std::vector<std::string> takeTitlesOfNewPages(const std::vector<AccessibleElement>& elements);
  void say(const std::string& text);
  void tell(QAccessibleEvent&& event) const { tell_(event); }

  QWindow& window_;
  Teller tell_;
  // isHeard_ starts with Qt's present state, as the observer hears only of later changes.
  // isWaiting_ is true while an update is scheduled, isNew_ until the first one begins.
  bool isHeard_ = QAccessible::isActive(), isWaiting_ = false, isNew_ = true;
  Elements known_{};
  std::vector<Element*> top_{};
  std::vector<Element*> gone_{};  // some are still asked for
  // Has no source and so no key in known_, which is why it is added to top_ and deleted
  // separately.
  Element* announcement_ = nullptr;
  const Element *focus_ = nullptr, *lastFocus_ = nullptr, *focusBefore_ = nullptr;  // as told; the first may be none
  std::vector<Weak<UIViewController>> introducedPages_{};
  std::vector<std::string> toSay_{};
  Ref<Object> announcements_{};
  // Scheduled updates hold this weakly, so one that comes due after the tree has gone does
  // nothing.
  Ref<Object> life_ = make<Object>();
};

// The window.
class ScreenReader::Root : public QAccessibleObject {
 public:
  explicit Root(Tree& tree) : QAccessibleObject(&tree.window()), tree_(tree) {}
  QAccessibleInterface* parent() const override { return QAccessible::queryAccessibleInterface(qApp); }
  QAccessibleInterface* child(int at) const override {
    return at >= 0 && at < childCount() ? tree_.top()[std::size_t(at)] : nullptr;
  }
  int childCount() const override {
    // Fills the tree for a question that comes before any scheduled update, or the window would
    // seem to be empty. child() passes here too, before it reads top().
    if (tree_.isNew()) tree_.update();  // the first question
    return int(tree_.top().size());
  }
  int indexOfChild(const QAccessibleInterface* child) const override {
    const auto found = std::ranges::find(tree_.top(), child);
    return found == tree_.top().end() ? -1 : int(found - tree_.top().begin());
  }
  QAccessibleInterface* childAt(int x, int y) const override {
    for (auto* each : tree_.top())
      if (each->rect().contains(x, y)) return each;
    return nullptr;
  }
  QAccessibleInterface* focusChild() const override { return tree_.focused(); }
  QWindow* window() const override { return &tree_.window(); }
  QString text(QAccessible::Text kind) const override {
    return kind == QAccessible::Name ? tree_.window().title() : QString();
  }
  QRect rect() const override { return tree_.window().geometry(); }
  QAccessible::Role role() const override { return QAccessible::Window; }
  QAccessible::State state() const override {
    QAccessible::State state;
    state.active = tree_.window().isActive();
    state.focusable = true;
    return state;
  }

 private:
  Tree& tree_;
};

// Element

void ScreenReader::Element::show(const AccessibleElement& element, QAccessibleInterface* parent,
                                 std::vector<Element*> children) {
  // Name, parent and children are kept here and not asked of the source, so they can still be
  // given when it has gone.
  source_ = element.source;
  name_ = element.name;
  isPressable_ = element.isPressable;
  parent_ = parent;
  children_ = std::move(children);
}

// Leaves the source empty. The flag is what gives it the role of a notification and keeps state()
// from calling it invalid.
void ScreenReader::Element::announce(const std::string& text, QAccessibleInterface* parent) {
  name_ = text;
  parent_ = parent;
  isAnnouncement_ = true;
}

void ScreenReader::Element::keepOnly(const std::vector<Element*>& children) {
  std::erase_if(children_, [&](auto* each) { return std::ranges::find(children, each) == children.end(); });
}

// Puts together an element from the current source and the sources of the children, so value(),
// hint() and actions() work on what is there now. Children whose views have gone are left out.
AccessibleElement ScreenReader::Element::element() const {
  AccessibleElement element{.source = source(), .name = name_};
  for (auto* child : children_)
    if (auto button = child->source()) element.inner.push_back({.source = std::move(button), .name = child->name_});
  return element;
}

// The description is kept as the value, so tellChanges answers a different value with
// DescriptionChanged.
ScreenReader::Element::Report ScreenReader::Element::report() const {
  return {text(QAccessible::Name), text(QAccessible::Description), typed(), cursorPosition(), state()};
}

QWindow* ScreenReader::Element::window() const { return &tree_.window(); }

QAccessibleInterface* ScreenReader::Element::childAt(int x, int y) const {
  const auto found = std::ranges::find_if(children_, [&](auto* each) { return each->rect().contains(x, y); });
  return found == children_.end() ? nullptr : *found;
}
QAccessibleInterface* ScreenReader::Element::child(int at) const {
  return at >= 0 && at < childCount() ? children_[std::size_t(at)] : nullptr;
}
int ScreenReader::Element::indexOfChild(const QAccessibleInterface* child) const {
  const auto found = std::ranges::find(children_, child);
  return found == children_.end() ? -1 : int(found - children_.begin());
}

QString ScreenReader::Element::text(QAccessible::Text kind) const {
  if (kind == QAccessible::Name) return spoken(name_);
  const auto source = this->source();
  // A switch gets no description, as its checked state already tells whether it is on.
  if (!source || kind != QAccessible::Description || as<UISwitch>(source)) return {};
  // Only numbers are heard as a value.
  QStringList words{spoken(element().value()), spoken(element().hint())};
  if (source->accessibilityTraits() & UIAccessibilityTraits::selected) words << spoken(systemText("Selected"));
  // Drops empty parts before joining: the value "3" without a hint, but selected, gives "3,
  // Selected" and not "3, , Selected".
  words.removeAll(QString());
  return words.join(", ");
}

QRect ScreenReader::Element::rect() const {
  const auto source = this->source();
  if (!source) return {};
  const auto place = AccessibleElement{.source = source}.placeNow();
  // Qt wants global coordinates, so the origin is mapped from the window. The size is taken over
  // as it is.
  return {tree_.window().mapToGlobal(QPoint(qRound(place.minX()), qRound(place.minY()))),
          QSize(qRound(place.width()), qRound(place.height()))};
}

std::optional<bool> ScreenReader::Element::isTicked() const {
  const auto toggle = as<UISwitch>(source());
  return toggle ? toggle->isOn() : AccessibleRow(as<UIView>(source())).isTicked();
}

// The first match wins, so the order matters: a row with a tick is a check box even if it is a
// cell, and a header with buttons inside is a heading and not a list item. A source that is no
// view counts as a link.
QAccessible::Role ScreenReader::Element::role() const {
  if (isAnnouncement_) return QAccessible::Notification;
  const auto source = this->source();
  if (!source) return QAccessible::NoRole;
  const auto traits = source->accessibilityTraits();
  if (editorOf(source)) return QAccessible::EditableText;
  // Asks whether there is a tick at all, not whether it is set: an optional that holds false is
  // true here.
  if (isTicked()) return QAccessible::CheckBox;
  if (scale()) return QAccessible::Slider;
  if (!as<UIView>(source)) return QAccessible::Link;
  if (traits & UIAccessibilityTraits::header) return QAccessible::Heading;
  if (!children_.empty() || as<UICollectionViewCell>(source)) return QAccessible::ListItem;
  return isPressable_ ? QAccessible::Button : QAccessible::StaticText;
}

QAccessible::State ScreenReader::Element::state() const {
  QAccessible::State state;
  const auto source = this->source();
  if (!source) {
    // An announcement never has a source and is still valid. Any other element without one has
    // lost its view.
    state.invalid = !isAnnouncement_;
    return state;
  }
  const auto control = as<UIControl>(source);
  const auto cell = as<UICollectionViewCell>(source);
  const auto isTicked = this->isTicked();
  const auto* editor = editorOf(source);
  state.focusable = isPressable_;
  state.focused = tree_.isFocused(*this);
  state.disabled = control && !control->isEnabled();
  // A cell with a tick, set or not, tells its choice as checked, so its own selection is left out
  // here. The selected trait counts in either case.
  state.selected =
      (cell && cell->isSelected() && !isTicked) || source->accessibilityTraits() & UIAccessibilityTraits::selected;
  state.selectable = state.selected || (cell && isPressable_);
  const auto isExpanded = AccessibleRow(cell).isExpanded();
  state.expandable = isExpanded.has_value();
  state.expanded = isExpanded.value_or(false);
  // What can't expand is neither expanded nor collapsed: without a value this gives false, and
  // only an explicit false gives true.
  state.collapsed = !isExpanded.value_or(true);
  state.checkable = isTicked.has_value();
  state.checked = isTicked.value_or(false);
  state.editable = state.selectableText = editor != nullptr;
  state.passwordEdit = editor && editor->isSecret;
  state.offscreen = !AccessibleElement{.source = source}.placeNow().intersects(UIScreen::main()->bounds());
  return state;
}

// Each base lies at its own address within the object, and Qt casts the void pointer straight to
// the interface it asked for. So the cast to that base has to happen here. Values are offered only
// for an adjustable control, and text only while there is an editor that can be written to.
void* ScreenReader::Element::interface_cast(QAccessible::InterfaceType type) {
  if (type == QAccessible::ActionInterface) return static_cast<QAccessibleActionInterface*>(this);
  if (type == QAccessible::ValueInterface && scale()) return static_cast<QAccessibleValueInterface*>(this);
  if (!editor()) return nullptr;
  if (type == QAccessible::TextInterface) return static_cast<QAccessibleTextInterface*>(this);
  if (type == QAccessible::EditableTextInterface) return static_cast<QAccessibleEditableTextInterface*>(this);
  return nullptr;
}

QStringList ScreenReader::Element::actionNames() const {
  QStringList names;
  if (!source()) return names;
  if (isPressable_) names << pressAction() << showMenuAction() << setFocusAction();
  for (const auto& each : element().actions()) names << spoken(each.name);
  return names;
}

void ScreenReader::Element::doAction(const QString& name) {
  const auto source = this->source();
  if (!source) return;
  if (name == pressAction()) return KeyboardFocus::shared().press(source);
  if (name == setFocusAction()) return KeyboardFocus::shared().set(source);
  if (name == showMenuAction()) return KeyboardFocus::shared().openMenu(source);
  // Actions are put together anew and found by their spoken name. One that is no longer offered
  // does nothing, and of two with the same name the first is performed.
  for (const auto& each : element().actions())
    if (spoken(each.name) == name) return KeyboardFocus::shared().perform(each, source);
}

// Typed text

QString ScreenReader::Element::typed() const {
  const auto* editor = this->editor();
  if (!editor) return {};
  const auto text = spoken(editor->text());
  // A secret text is given as bullets, one for each QChar, so lengths stay right while the letters
  // aren't revealed. report() reads this as well, so the events about typing carry bullets too.
  return editor->isSecret ? QString(text.size(), QChar(0x2022)) : text;
}
void ScreenReader::Element::selection(int, int* start, int* end) const {
  const auto* editor = this->editor();
  const auto range = editor ? editor->selectedRange() : NSRange();
  *start = int(range.location);
  *end = int(range.end());
}
int ScreenReader::Element::selectionCount() const {
  const auto* editor = this->editor();
  // Gives 0 or 1. A bare caret is a range of length 0 and no selection.
  return editor && editor->selectedRange().length > 0;
}
void ScreenReader::Element::setSelection(int, int start, int end) {
  // Qt gives a start and an end, the editor takes a start and a length: 3 to 7 becomes 3 and 4.
  // Equal ends, as from setCursorPosition, just place the caret.
  if (auto* editor = this->editor()) editor->select({start, end - start});
}
int ScreenReader::Element::cursorPosition() const {
  const auto* editor = this->editor();
  return editor ? int(editor->caret()) : 0;
}
QString ScreenReader::Element::attributes(int, int* start, int* end) const {
  *start = 0;
  *end = characterCount();
  return {};
}
void ScreenReader::Element::replaceText(int start, int end, const QString& text) {
  if (auto* editor = this->editor()) editor->replace({start, end - start}, text.toStdString());
}

// Tree

ScreenReader::Tree::Tree(QWindow& window, Teller tell) : window_(window), tell_(std::move(tell)) {
  // Without a teller of the caller's own, events go to Qt.
  if (!tell_) tell_ = [](QAccessibleEvent& event) { QAccessible::updateAccessibility(&event); };
  QAccessible::installActivationObserver(this);
  announcements_ =
      NotificationCenter::defaultCenter().addObserver(UIAccessibilityDidPostNotification, [this](const Notification&) {
        // Needs the announcement to be in the list before its notification goes out, as back()
        // must not be called on an empty list.
        const auto& last = UIAccessibility::posted().back();
        // What is announced while nobody listens is dropped, so a reader that starts later doesn't
        // hear old announcements.
        if (!isHeard_ || last.notification != UIAccessibility::Notification::announcement) return;
        toSay_.push_back(last.text);
        follow();
      });
}
// Both observers go first, so neither can call into the tree while its elements are being deleted.
// The elements in gone_ have left known_, so the two loops don't delete one twice.
ScreenReader::Tree::~Tree() {
  QAccessible::removeActivationObserver(this);
  NotificationCenter::defaultCenter().removeObserver(announcements_.get());
  for (auto& [source, element] : known_) QAccessible::deleteAccessibleInterface(element->id());
  for (auto* element : gone_) QAccessible::deleteAccessibleInterface(element->id());
  if (announcement_) QAccessible::deleteAccessibleInterface(announcement_->id());
}

void ScreenReader::Tree::accessibilityActiveChanged(bool isActive) {
  // Set before follow(), which does nothing when the reader was switched off and schedules an
  // update when it was switched on.
  isHeard_ = isActive;
  follow();
}

// The keyboard focus goes before the first responder. The result is null if neither is set, or if
// the one found isn't in the tree as last updated.
ScreenReader::Element* ScreenReader::Tree::focused() const {
  auto source = KeyboardFocus::shared().element();
  if (!source) source = as<UIAccessible>(UIResponder::firstResponder());
  const auto found = known_.find(source.get());
  return found == known_.end() ? nullptr : found->second;
}

void ScreenReader::Tree::follow() {
  constexpr double pause = 0.05;
  // Sets isWaiting_ and tests its old value in one step, so many calls within the pause lead to
  // one update. isHeard_ has to be tested first, or isWaiting_ would be set with no update coming
  // to clear it.
  if (!isHeard_ || std::exchange(isWaiting_, true)) return;
  RunLoop::main().perform(
      [this, life = Weak<Object>(life_)] {
        if (!life.expired()) update();
      },
      pause);
}

// Not on a page that another one takes the place of just now.
static bool isStaying(const Ref<UIAccessible>& element) {
  const auto page = AccessibleElement{.source = element}.page();
  const auto pages = page ? as<UINavigationController>(page->parent()) : nullptr;
  // What has no page, or a page outside a navigation controller, counts as staying.
  return !pages || pages->topViewController() == page;
}

void ScreenReader::Tree::update() {
  // Cleared first: if Qt asks for the root's children while being told something below,
  // childCount() must not start a second update, and a follow() from in here has to schedule a new
  // one.
  isWaiting_ = isNew_ = false;
  const auto elements = accessibleElements();
  // Points into elements, which therefore must not change until dropGone is through.
  std::map<const UIAccessible*, const AccessibleElement*> there;
  // A lambda can't call itself by name, so it gets itself as an argument to go down into the inner
  // elements.
  const auto collect = [&](const auto& self, const std::vector<AccessibleElement>& from) -> void {
    for (auto& each : from) {
      there[each.source.get()] = &each;
      self(self, each.inner);
    }
  };
  collect(collect, elements);
  dropGone(there);
  auto* root = QAccessible::queryAccessibleInterface(&window_);
  Elements now;
  std::vector<Element*> top;
  for (auto& each : elements) top.push_back(take(each, root, now));
  // The last announcement stays in the tree, after everything else, until say() replaces it.
  if (announcement_) top.push_back(announcement_);
  top_ = std::move(top);
  known_ = std::move(now);
  // The tree is now up to date, but with nobody listening the reports in told are left as they
  // are. The next update that is heard then tells the difference.
  if (!isHeard_) return;
  for (auto& [source, element] : known_) tellChanges(*element);
  // All at once, as whatever is said next cuts off what is being read.
  auto words = takeTitlesOfNewPages(elements);
  std::ranges::move(std::exchange(toSay_, {}), std::back_inserter(words));
  // A button "Settings" may open a page of that title and still have the focus while its own page
  // is no longer on top. The title is then kept, though it equals the name of the focused element.
  if (const auto* focus = focused(); focus && isStaying(focus->source()))
    std::erase(words, focus->text(QAccessible::Name).toStdString());  // which is read as well
  if (!words.empty()) say(joined(words, ", "));
  tellFocus();
}

// Qt asks for the parent of what goes, and for its place there. So the old tree has to stand until all is told.
void ScreenReader::Tree::dropGone(const std::map<const UIAccessible*, const AccessibleElement*>& there) {
  std::vector<Element*> gone;
  for (auto& [source, element] : known_) {
    const auto found = there.find(source);
    // An element goes if its source is no longer there, if another object now has the same
    // address, or if it is the answer to a press. In the last two cases take() finds no known
    // element for the address and makes a new one. isAnswer comes last because it uses up the
    // answer.
    if (found == there.end() || element->source() != found->second->source || isAnswer(*element, *found->second))
      gone.push_back(element);
  }
  if (isHeard_)
    for (auto* element : gone) tell(QAccessibleEvent(element, QAccessible::ObjectDestroyed));
  std::erase_if(known_, [&](auto& each) { return std::ranges::find(gone, each.second) != gone.end(); });
  gone_.insert(gone_.end(), gone.begin(), gone.end());
  // gone_ also holds what earlier updates kept, so each is judged again. Those still asked for
  // move to the front, and the others are deleted and cut off.
  const auto over = std::ranges::partition(gone_, [this](auto* element) { return isAskedFor(*element); });
  for (auto* element : over) QAccessible::deleteAccessibleInterface(element->id());
  gone_.erase(over.begin(), over.end());
  // A kept element may list children that were just deleted, or that live on in the new tree. Only
  // those kept along with it remain.
  for (auto* element : gone_) element->keepOnly(gone_);
}

// Who hears of a new focus wants to know what is around both it and the one before, and has time for that much later.
bool ScreenReader::Tree::isAskedFor(const Element& gone) const {
  for (const QAccessibleInterface* each : {lastFocus_, focusBefore_})
    for (; each; each = each->parent())
      if (each == &gone) return true;
  return false;
}

// A button that is called something else once it was pressed, or has another value. Readers don't hear of that from
// each version of Qt. As another element that gets the focus it is read out, once.
bool ScreenReader::Tree::isAnswer(const Element& pressed, const AccessibleElement& now) {
  auto& focus = KeyboardFocus::shared();
  if (!pressed.told || !focus.awaitsAnswer() || focus.element() != now.source) return false;
  const auto report = pressed.report();
  // The pressed element still has its old name, so the new one comes from now, while report()
  // already reads the value from the view as it is. If neither differs, the answer isn't taken and
  // a later update can still bring it.
  if (pressed.told->name == spoken(now.name) && pressed.told->value == report.value) return false;
  focus.takeAnswer();
  return true;
}

ScreenReader::Element* ScreenReader::Tree::take(const AccessibleElement& each, QAccessibleInterface* parent,
                                                Elements& now) {
  const auto old = known_.find(each.source.get());
  // An element is reused as long as its source stays, so its id and what was told of it carry
  // over.
  auto* element = old == known_.end() ? new Element(*this) : old->second;
  now[each.source.get()] = element;
  // Children get this element as their parent, so it has to exist before them, while show() needs
  // the finished list of children and comes after.
  std::vector<Element*> children;
  for (auto& inner : each.inner) children.push_back(take(inner, element, now));
  element->show(each, parent, std::move(children));
  return element;
}

void ScreenReader::Tree::tellChanges(Element& element) const {
  const auto now = element.report();
  if (!element.told) {
    element.told = now;
    return tell(QAccessibleEvent(&element, QAccessible::ObjectCreated));
  }
  // The new report is stored before any event goes out, so each difference is told once.
  const auto before = *std::exchange(element.told, now);
  if (before.name != now.name) tell(QAccessibleEvent(&element, QAccessible::NameChanged));
  const bool movesByItself = element.role() == QAccessible::Slider;  // who moves it is told where it is
  if (before.value != now.value && !movesByItself) tell(QAccessibleEvent(&element, QAccessible::DescriptionChanged));
  if (before.typed != now.typed) tellTyped(element, before.typed, now.typed);
  if (before.caret != now.caret) tell(QAccessibleTextCursorEvent(&element, now.caret));
  // A flag set here means that this state has changed, not that it is on. The new value is in
  // state().
  QAccessible::State changed;
  changed.selected = before.state.selected != now.state.selected;
  changed.checked = before.state.checked != now.state.checked;
  changed.disabled = before.state.disabled != now.state.disabled;
  changed.expanded = before.state.expanded != now.state.expanded;
  if (changed != QAccessible::State()) tell(QAccessibleStateChangeEvent(&element, changed));
}

// Only the letters that differ, or all are said again.
void ScreenReader::Tree::tellTyped(Element& element, const QString& before, const QString& now) const {
  // Finds where the texts begin to differ, then how much of their ends is the same. From "cat" to
  // "cart" start is 2 and same is 1, so nothing is removed and "r" is inserted at 2.
  const auto [old, changed] = std::ranges::mismatch(before, now);
  const auto start = int(old - before.begin());
  // Keeps the common end from running into the common start. From "aa" to "aaa" start is 2 and
  // this is 0, so one "a" is inserted at 2. Without the limit both letters would be counted twice.
  const auto shorter = std::min(before.size(), now.size()) - start;
  int same = 0;
  while (same < shorter && before.at(before.size() - 1 - same) == now.at(now.size() - 1 - same)) ++same;
  const auto removed = before.mid(start, before.size() - start - same);
  const auto added = now.mid(start, now.size() - start - same);
  // The removal goes first, as the insertion at the same start refers to the text without the
  // removed letters.
  if (!removed.isEmpty()) tell(QAccessibleTextRemoveEvent(&element, start, removed));
  if (!added.isEmpty()) tell(QAccessibleTextInsertEvent(&element, start, added));
}

void ScreenReader::Tree::tellFocus() {
  auto* element = focused();
  // focus_ also changes to none, so an element that loses the focus and gets it back is told
  // again. lastFocus_ isn't touched then and keeps the last element that really had it.
  if (std::exchange(focus_, element) == element || !element) return;
  focusBefore_ = std::exchange(lastFocus_, element);
  tell(QAccessibleEvent(element, QAccessible::Focus));
}

// A page that comes is introduced once: by its title, which its bar may show a moment later, else by its first heading.
std::vector<std::string> ScreenReader::Tree::takeTitlesOfNewPages(const std::vector<AccessibleElement>& elements) {
  std::vector<std::string> titles;
  // Pages that have gone or are in no window are forgotten, so one that comes back is introduced
  // again.
  std::erase_if(introducedPages_, [](auto& each) {
    const auto page = each.lock();
    return !page || !page->view()->window();
  });
  for (auto& each : elements) {
    // Only a header among the outermost elements brings in its page. Further headers of the same
    // page are skipped, as it is in introducedPages_ by then.
    if (!(each.source->accessibilityTraits() & UIAccessibilityTraits::header)) continue;
    const auto page = each.page();
    const auto isIt = [&](auto& introduced) { return introduced.lock() == page; };
    if (!page || std::ranges::any_of(introducedPages_, isIt)) continue;
    introducedPages_.push_back(page);
    const auto title = page->title().value_or("");
    titles.push_back(title.empty() ? each.name : title);
  }
  return titles;
}

// There is no event for what is only said. What appears as a notification is read out: each time another one, as screen
// readers remember what something is called.
void ScreenReader::Tree::say(const std::string& text) {
  if (announcement_) {
    tell(QAccessibleEvent(announcement_, QAccessible::ObjectDestroyed));
    // Told as destroyed while still in top_, so Qt can find its place, and taken out before it is
    // deleted, or the root would hand out a pointer to nothing.
    std::erase(top_, announcement_);
    QAccessible::deleteAccessibleInterface(announcement_->id());
  }
  announcement_ = new Element(*this);
  // Has its place and its parent before Qt is told that it shows, as Qt may ask for both.
  top_.push_back(announcement_);
  announcement_->announce(text, QAccessible::queryAccessibleInterface(&window_));
  tell(QAccessibleEvent(announcement_, QAccessible::ObjectShow));
}

// ScreenReader

ScreenReader::Tree* ScreenReader::current = nullptr;

// Qt's factories are plain functions and carry no data, so the tree comes through current. Null
// for any other object leaves it to the other factories.
QAccessibleInterface* ScreenReader::makeRoot(const QString&, QObject* object) {
  return current && object == &current->window() ? new Root(*current) : nullptr;
}

// The tree comes first, as makeRoot needs current to be set before it can answer for the window. A
// later ScreenReader takes the place of an earlier one in current.
ScreenReader::ScreenReader(QWindow& window, Teller tell) : tree_(std::make_unique<Tree>(window, std::move(tell))) {
  current = tree_.get();
  QAccessible::installFactory(makeRoot);
}
// This runs before tree_ is destroyed, so no new root can be made for a tree that is going.
ScreenReader::~ScreenReader() {
  QAccessible::removeFactory(makeRoot);
  current = nullptr;
}

QAccessibleInterface* ScreenReader::root() const { return QAccessible::queryAccessibleInterface(&tree_->window()); }
void ScreenReader::follow() { tree_->follow(); }

}
