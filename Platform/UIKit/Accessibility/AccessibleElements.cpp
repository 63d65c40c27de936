/*
 * Turns the views on screen into the list of elements that a screen reader or the keyboard steps
 * through. readGroup() and readInside() call each other down the tree: each view gathers the
 * groups of its subviews, sorts them in reading order, drops repeats, and elementsFor() then
 * either merges what is left into one element or passes it on. The place that a group reports
 * steers the sorting one level up. Views that lie under an open menu, a presented page or a window
 * that takes all touches are left out.
 */
#include "Platform/UIKit/Accessibility/AccessibleElements.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Accessibility/AccessibilityContainer.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

using AccessibleList = std::vector<AccessibleElement>;

// The null place takes no part when places are united, so a group without any can be told apart
// later.
struct ReadingGroup {  // what one view holds
  AccessibleList elements{};
  CGRect place = CGRect::null();
  bool isBar = false;
  IndexPath item{};  // of a cell
};

void appendTo(AccessibleList& to, AccessibleList&& more) {
  std::move(more.begin(), more.end(), std::back_inserter(to));
}

std::string withoutPictures(std::string_view text) {  // nor the space around them
  constexpr std::u32string_view unheard = U"\uFFFC\u2068\u2069";  // the latter isolate what reads the other way
  auto characters = codePoints(text);
  std::erase_if(characters, [&](char32_t each) { return unheard.find(each) != unheard.npos; });
  const auto isText = [](char32_t each) { return !isWhitespace(each); };
  const auto start = std::ranges::find_if(characters, isText);
  // Searches back only as far as the first character of text; if there is none, both ends meet and
  // the result is empty.
  const auto end = std::find_if(characters.rbegin(), std::reverse_iterator(start), isText).base();
  return utf8({start, end});
}

// Speech knows no word for the sign that catalogues put beside explicit content.
std::string withWordsForSigns(const std::string& text) { return replacingAll(text, "🄴", systemText("Explicit")); }

// The label goes first, then what an empty field shows, then the text of a view that can't be
// edited. An editable text view without a label stays without a name.
std::string ownNameOf(UIView& view) {
  const auto field = dynamic_cast<UITextField*>(&view);
  const auto text = dynamic_cast<UITextView*>(&view);
  auto name = withoutPictures(view.accessibilityLabel().value_or(""));
  if (name.empty() && field) name = field->placeholder().value_or("");
  if (name.empty() && text && !text->isEditable()) name = withoutPictures(text->text().value_or(""));
  return withWordsForSigns(name);
}

// Whether the view itself does, not one around it.
bool takesTaps(const UIView& view) {
  // A view marked as plain text may have a recognizer, but isn't offered as a button.
  if (!view.isUserInteractionEnabled() || view.accessibilityTraits() & UIAccessibilityTraits::staticText) return false;
  if (dynamic_cast<const UITextView*>(&view)) return isTypedInto(view);
  return dynamic_cast<const UIControl*>(&view) || std::ranges::any_of(view.gestureRecognizers(), [](auto& each) {
           const auto tap = each->isEnabled() ? as<UITapGestureRecognizer>(each) : nullptr;
           return tap && tap->numberOfTapsRequired() == 1;
         });
}
// Whether something between the element and the whole, the whole itself left out, reacts to taps.
// A label in a button is pressed only by way of that button, so it is just text of it; a link,
// which is no view, stands for itself.
bool takesTapsWithin(const AccessibleElement& element, const UIView& whole) {
  auto view = as<UIView>(element.source);
  if (!view) return true;
  while (view && view.get() != &whole && !takesTaps(*view)) view = view->superview();
  return view && view.get() != &whole;
}

bool isReadAsHeading(const AccessibleElement& element) {
  return element.source->accessibilityTraits() & UIAccessibilityTraits::header;
}

bool isPicture(const AccessibleElement& element) {
  return !element.isPressable && !isReadAsHeading(element) &&
         element.source->accessibilityTraits() & UIAccessibilityTraits::image;
}

// Lines from the top, in each the leading one first; a bar before the page below it.
void sortByReading(std::vector<ReadingGroup>& groups, bool isRightToLeft) {
  std::stable_sort(groups.begin(), groups.end(),
                   [](auto& a, auto& b) { return a.isBar != b.isBar ? a.isBar : a.place.minY() < b.place.minY(); });
  for (auto line = groups.begin(); line != groups.end();) {
    const auto middle = line->place.midY();
    // A line takes in what begins above the middle of its first group. If that reaches from 0 to
    // 40, a group at 10 joins it and one at 25 starts the next line.
    const auto end = std::find_if(line + 1, groups.end(),
                                  [&](auto& each) { return each.isBar != line->isBar || each.place.minY() >= middle; });
    std::stable_sort(line, end, [&](auto& a, auto& b) {
      return isRightToLeft ? a.place.maxX() > b.place.maxX() : a.place.minX() < b.place.minX();
    });
    line = end;
  }
}

// Rows that stand one below the other and scroll sideways are numbered column by column.
void sortByItems(std::vector<ReadingGroup>& groups) { std::ranges::stable_sort(groups, {}, &ReadingGroup::item); }

// One element for all that a view holds: its texts are the name, its buttons stay what they are.
AccessibleElement mergedElement(const Ref<UIView>& view, std::string name, const AccessibleList& held) {
  AccessibleElement whole{.source = view, .name = std::move(name)};
  std::vector<std::string> words;
  for (auto& each : held) {
    const bool isButton = each.source->accessibilityTraits() & UIAccessibilityTraits::button;
    // Buttons and whatever takes taps by itself are kept to be found separately. All else gives
    // its words to the name, and hands up the buttons it holds.
    if (each.isPressable && (isButton || takesTapsWithin(each, *view))) {
      whole.inner.push_back(each);
      continue;
    }
    // Only neighbours are compared: "A, A, B" becomes "A, B", but "A, B, A" stays.
    if (words.empty() || words.back() != each.name) words.push_back(each.name);
    whole.inner.insert(whole.inner.end(), each.inner.begin(), each.inner.end());
  }
  if (whole.name.empty()) whole.name = joined(words, ", ");
  return whole;
}

// A button and the text that it lies over are one element.
void addUnlessRepeated(AccessibleList& to, AccessibleElement&& next) {
  const auto same =
      std::ranges::find_if(to, [&](auto& each) { return each.name == next.name && each.place.intersects(next.place); });
  // Two that can both be pressed may do different things, so both stay. Otherwise the pressable
  // one wins, in the position of the first, which keeps the reading order.
  if (same == to.end() || (same->isPressable && next.isPressable)) {
    to.push_back(std::move(next));
  } else if (next.isPressable) {
    *same = std::move(next);
  }
}

// What a picture shows is mostly written beside it.
void dropExplainedPictures(AccessibleList& elements) {
  // The name of a picture without one is found in any text, so such a picture goes as soon as
  // there is another element beside it.
  const auto isExplained = [&](const AccessibleElement& picture) {
    return std::ranges::any_of(elements, [&](auto& other) {
      return other.source != picture.source && other.name.find(picture.name) != std::string::npos;
    });
  };
  // Erases one by one, so that each test sees what is left: of two pictures with the same name the
  // second one stays. After erasing, the index already points at the next.
  for (std::size_t i = 0; i < elements.size();)
    if (isPicture(elements[i]) && isExplained(elements[i])) {
      elements.erase(elements.begin() + std::ptrdiff_t(i));
    } else {
      ++i;
    }
}

ReadingGroup readGroup(const Ref<UIView>& view);

ReadingGroup readInside(const Ref<UIView>& view) {
  const auto container = as<AccessibilityContainer>(view);
  std::vector<ReadingGroup> groups;
  if (!container || !container->hidesAccessibilityElements())
    for (auto& subview : view->subviews())
      if (auto group = readGroup(subview); !group.elements.empty()) groups.push_back(std::move(group));
  if (as<CollectionStripView>(view->superview())) {
    sortByItems(groups);
  } else {
    sortByReading(groups, view->isRightToLeft());
  }
  // What stands below a tall picture isn't read before the texts beside that.
  const auto isOnlyPictures = [](const ReadingGroup& group) { return std::ranges::all_of(group.elements, isPicture); };
  // A group with a picture from 0 to 200 and a text from 80 to 100 gets the place of the text. The
  // picture counts only if there is nothing else.
  const bool hasTexts = !std::ranges::all_of(groups, isOnlyPictures);
  ReadingGroup result;
  for (auto& group : groups) {
    if (!hasTexts || !isOnlyPictures(group)) result.place = result.place.united(group.place);
    for (auto& each : group.elements) addUnlessRepeated(result.elements, std::move(each));
  }
  dropExplainedPictures(result.elements);
  // Added after sorting and merging, so links follow the text they stand in, and two with the same
  // name both stay.
  if (container)
    for (auto& link : container->accessibilityElementsOfText())
      result.elements.push_back(
          {link, link->accessibilityLabel().value_or(""), AccessibleElement{.source = link}.placeNow(), true});
  return result;
}

// Decides whether a view is one element or only a holder of others. In the latter case what it
// holds passes through unchanged, with the places already found.
AccessibleList elementsFor(const Ref<UIView>& view, const AccessibleList& held) {
  const AccessibleRow row(view);
  const bool isTextView = as<UITextView>(view) != nullptr;
  const bool isButton = takesTaps(*view) && !isTypedInto(*view) && !isTextView;
  const bool holdsButtons = std::any_of(held.begin(), held.end(), [](auto& each) { return each.isPressable; });
  // A view that takes taps but has buttons in it doesn't become one on that ground alone: its
  // parts are found one by one.
  const bool isOne = row.exists() || view->isAccessibilityElement() || as<UILabel>(view) || isTextView ||
                     isTypedInto(*view) || (isButton && !holdsButtons);
  if (!isOne) return held;
  // The label of a row is that of its shelf, so it only counts if the row is an element by itself.
  auto whole = mergedElement(view, row.exists() && !view->isAccessibilityElement() ? "" : ownNameOf(*view), held);
  const bool isSign = as<UIControl>(view) && !view->isUserInteractionEnabled();  // which only shows a state
  const bool saysButton = !isSign && view->accessibilityTraits() & UIAccessibilityTraits::button;
  // For a row only the row decides. A label marked as a button counts even without a recognizer
  // that could be found.
  whole.isPressable = row.exists() ? row.canBeChosen() : isButton || isTypedInto(*view) || saysButton;
  // A nameless field must stay reachable for typing; anything else without a name would be an
  // empty stop, so its contents are offered instead.
  if (whole.name.empty() && !isTypedInto(*view)) return held;
  // A row that can't be chosen and has a heading in it is read part by part, so that its headings
  // can be found.
  const bool isPage = row.exists() && !whole.isPressable && std::any_of(held.begin(), held.end(), isReadAsHeading);
  if (isPage) return held;
  // A row named "Sound" with just a switch "Sound" would be read twice, so only the switch is
  // left.
  if (whole.inner.size() == 1 && whole.inner.front().name == whole.name) return whole.inner;  // a switch in a setting
  if (row.isExpanded()) whole.inner.clear();  // the arrow beside the name
  // Set last, as merging gives no place, and the sorting and the cutting off need it.
  whole.place = whole.placeNow();
  return {std::move(whole)};
}

// It lies outside, and nobody can scroll there.
bool isCutOff(const AccessibleElement& element, const UIView& by, CGRect place) {
  if (element.place.intersects(place)) return false;
  // A list on the way, the element's own view included, can bring it into sight.
  for (auto view = element.view(); view && view.get() != &by; view = view->superview())
    if (as<UIScrollView>(view)) return false;
  return true;
}

void dropCutOff(AccessibleList& elements, const UIView& by, CGRect place) {
  std::erase_if(elements, [&](auto& each) { return isCutOff(each, by, place); });
  // Buttons held by an element that stays may lie outside by themselves.
  for (auto& each : elements) dropCutOff(each.inner, by, place);
}

// Order matters: the contents are read first, then perhaps merged, then cut off, and only then is
// the place settled that the view around this one sorts by.
ReadingGroup readGroup(const Ref<UIView>& view) {
  if (!isShown(*view)) return {};
  auto group = readInside(view);
  group.elements = elementsFor(view, group.elements);
  if (group.elements.empty()) return {};
  group.isBar = as<UINavigationBar>(view) != nullptr;
  if (const auto cell = as<UICollectionReusableView>(view)) group.item = cell->layoutAttributes().indexPath;
  const auto place = view->convertToScreen(view->bounds());
  // Tells a merged view from one that merely passes on a single element of its contents.
  const bool isOne = group.elements.size() == 1 && group.elements.front().source == view;
  const auto list = as<UIScrollView>(view);
  // What a list has scrolled away still counts; only what lies outside both its bounds and its
  // whole content is dropped.
  if (list && !isOne) dropCutOff(group.elements, *view, place.united(list->convertToScreen({{}, list->contentSize()})));
  if (isOne || list) {  // not where its texts happen to stand
    group.place = place;
  } else if (view->clipsToBounds()) {
    dropCutOff(group.elements, *view, place);
    // Contents may reach beyond a clipping view; the part outside must not move the group up or
    // down in the order.
    group.place = group.place.isNull() ? place : group.place.intersection(place);
  } else if (group.place.isNull()) {
    // Happens when there are only links, which add no place of their own.
    group.place = place;
  }
  return group;
}

// Tests one point in from the lower left corner: a window that lets that touch through is taken
// not to cover those behind.
bool takesTouchesEverywhere(UIView& view) {
  return view.hitTest({view.bounds().minX() + 1, view.bounds().maxY() - 1}, nullptr) != nullptr;
}

AccessibleList elementsIn(const Ref<UIWindow>& window) {
  std::vector<Ref<UIView>> shown{window};
  for (auto controller = window->rootViewController(); controller; controller = controller->presentedViewController()) {
    const auto presentation = controller->presentationController();
    const auto container = presentation ? presentation->containerView() : nullptr;
    // A container that keeps touches to itself hides all gathered so far, the window included. One
    // that lets them pass is added only to such a container: while the window itself is still
    // read, the list stays as it is.
    if (container && !presentation->containerPassesTouches())
      shown = {container};
    else if (container && shown.front() != window)
      shown.push_back(container);
  }
  AccessibleList result;
  for (auto& view : shown) appendTo(result, readGroup(view).elements);
  return result;
}

}

std::vector<AccessibleElement> accessibleElements() {
  // An open menu takes over entirely; nothing else is offered until it closes.
  if (const auto menu = MenuPresenter::shared().panel()) return readGroup(menu).elements;
  AccessibleList result;
  // Counts on the windows coming front first: the first that takes touches everywhere ends the
  // search.
  for (auto& window : UIApplication::shared()->windows()) {
    appendTo(result, elementsIn(window));
    if (takesTouchesEverywhere(*window)) break;
  }
  return result;
}

// The view has to be the source itself; a view that only holds a single button is not pressed as
// one.
bool isPressedAsOne(const Ref<UIView>& view) {
  const auto elements = readGroup(view).elements;
  return elements.size() == 1 && elements.front().source == view && elements.front().isPressable;
}

// The first in reading order names the view; no view, or nothing found in it, gives an empty name.
std::string nameOnScreen(const Ref<UIView>& of) {
  const auto elements = of ? readGroup(of).elements : AccessibleList();
  return elements.empty() ? "" : elements.front().name;
}

}
