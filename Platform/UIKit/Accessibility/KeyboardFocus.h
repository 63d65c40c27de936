// Where keys go while no text is typed: Tab and arrows take it from element to element, Return and Space press it.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Accessibility/FocusHistory.h"
#include "Platform/UIKit/Accessibility/FocusPath.h"

namespace CorvinaKit {

enum class Key;
struct AccessibleElement;
struct KeyPress;
struct UIAccessibilityCustomAction;
struct UIAccessible;
class FocusRing;
class UIScrollView;
class UIView;

class KeyboardFocus {
 public:
  static KeyboardFocus& shared();
  Ref<UIAccessible> element() const;  // none until Tab is pressed, and after each touch
  void set(const Ref<UIAccessible>& element);
  // As screen readers do.
  void press(const Ref<UIAccessible>&element), openMenu(const Ref<UIAccessible>&element);
  void perform(const UIAccessibilityCustomAction& action, const Ref<UIAccessible>& element);
  bool awaitsAnswer() const { return focus_.awaitsAnswer; }  // it was pressed, and nobody has heard what that did
  void takeAnswer() { focus_.awaitsAnswer = false; }
  bool handle(const KeyPress& press);  // whether the key did something
  bool goToRowsBeside(const Ref<UIAccessible>& field);  // to what is offered or found there; false: nothing is
  // Who scrolls by keys takes it along: to what is nearest on screen, or to the first (-1) or last (1) there. Else it
  // stays where it was until a key is for it.
  void comeAlong(const UIScrollView& list, int end);
  void sent(const Ref<UIScrollView>& list);  // by a key: the next one goes on from where it ends
  void drop(const Weak<UIView>& clicked = {});  // when somebody uses the pointer instead
  void follow();  // at the end of each update: the ring stands around the element, wherever that is
  void reset();  // for tests

 private:
  struct Focus {  // and all that ends with it
    bool isThere = false;
    FocusPath path{};
    FocusHistory history{};
    bool awaitsAnswer = false;
    bool isNext = false;  // Home or End came near it, but has nothing in sight: the next key leads there
    bool isOnlyInMenu = false;  // the pointer opened the menu, and nothing else had the focus
    bool startedByClick = false;  // on a row; as long as one is selected, that shows where the focus is
  };

  // Keys
  bool use(const KeyPress& key);
  void endScrolling();
  bool startsAtSelectedRow(Key key);
  bool returnsToSight(Key key);
  bool step(int by);
  Ref<UIAccessible> endTyping() const;  // answers where the keyboard was
  bool go(CGPoint way);  // one step along an axis
  bool press();
  bool openMenu();

  // Where it is
  void take(const Ref<UIAccessible>& element);
  bool isTyping() const;  // there; whoever does goes on with it, however the page is scrolled
  bool isOutOfSight() const;  // for the page has been scrolled, or something lies over it there
  bool comeIntoSight();  // where the page comes to rest; answers whether something else has the focus now
  void findAgain();
  void showRing();  // in a menu, the entry is marked instead
  void end();

  Focus focus_{};
  FocusPath clicked_{};  // the row
  Weak<UIScrollView> sentList_{};
  bool isPressing_ = false, isLooking_ = false;
  bool hasPressed_ = false;  // the last Return or Space was for it, and so is all that comes while it is held
  Ref<FocusRing> ring_{};
};

}
