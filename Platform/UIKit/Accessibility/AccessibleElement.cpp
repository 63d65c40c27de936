#include "Platform/UIKit/Accessibility/AccessibleElement.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Accessibility/AccessibilityContainer.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UITableView.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace {

using Elements = std::vector<AccessibleElement>;

struct Group {  // what one view holds
  Elements elements{};
  CGRect place = CGRect::null();
  bool isBar = false;
};

void append(Elements& to, Elements&& more) { std::move(more.begin(), more.end(), std::back_inserter(to)); }

std::string withoutPictures(std::string_view text) {  // they stand in a text as U+FFFC
  auto words = replacingAll(text, "\xEF\xBF\xBC", "");
  words.erase(0, words.find_first_not_of(" \n"));
  words.erase(words.find_last_not_of(" \n") + 1);
  return words;
}

std::string nameOf(UIView& view) {
  const auto field = dynamic_cast<UITextField*>(&view);
  const auto text = dynamic_cast<UITextView*>(&view);
  auto name = withoutPictures(view.accessibilityLabel().value_or(""));
  if (name.empty() && field) name = field->placeholder().value_or("");
  if (name.empty() && text && !text->isEditable()) name = withoutPictures(text->text().value_or(""));
  return name;
}

bool isTyped(const UIView& view) {
  const auto text = dynamic_cast<const UITextView*>(&view);
  return dynamic_cast<const UITextField*>(&view) || (text && text->isEditable());
}

// Not through what lies around it.
bool takesTaps(const UIView& view) {
  if (dynamic_cast<const UITextView*>(&view)) return isTyped(view);
  const auto recognizers = view.gestureRecognizers();
  return dynamic_cast<const UIControl*>(&view) || std::any_of(recognizers.begin(), recognizers.end(), [](auto& each) {
           return each->isEnabled() && as<UITapGestureRecognizer>(each);
         });
}
bool takesTaps(const AccessibleElement& element) {
  const auto view = as<UIView>(element.source);
  return !view || takesTaps(*view);
}

struct Row {  // a cell, and the list that it stands in
  Ref<UICollectionView> collection{};
  Ref<UITableView> table{};
  std::optional<IndexPath> path{};

  explicit Row(const Ref<UIView>& view) {
    const auto cell = as<UICollectionViewCell>(view);
    const auto tableCell = as<UITableViewCell>(view);
    if (cell && (collection = nearest<UICollectionView>(*view))) path = collection->indexPath(*cell);
    if (tableCell && (table = nearest<UITableView>(*view))) path = table->indexPath(*tableCell);
  }
  bool canBeChosen() const {  // notes and headings can't
    if (table && path) return table->cellForRow(*path)->selectionStyle() != UITableViewCell::SelectionStyle::none;
    const auto receiver = collection ? collection->collectionDelegate() : nullptr;
    return path && (!receiver || (receiver->shouldHighlightItemAt(*collection, *path) &&
                                  receiver->shouldSelectItemAt(*collection, *path)));
  }
  void choose() const { table ? table->tapRow(*path) : collection->tapItem(*path); }
};

bool isHeading(const AccessibleElement& element) {
  return element.source->accessibilityTraits() & UIAccessibilityTraits::header;
}

// Lines from the top, in each the leading one first; a bar before the page below it.
void sortByReading(std::vector<Group>& groups, bool isRightToLeft) {
  std::stable_sort(groups.begin(), groups.end(),
                   [](auto& a, auto& b) { return a.isBar != b.isBar ? a.isBar : a.place.minY() < b.place.minY(); });
  for (auto line = groups.begin(); line != groups.end();) {
    const auto middle = line->place.midY();
    const auto end = std::find_if(line + 1, groups.end(),
                                  [&](auto& each) { return each.isBar != line->isBar || each.place.minY() >= middle; });
    std::stable_sort(line, end, [&](auto& a, auto& b) {
      return isRightToLeft ? a.place.maxX() > b.place.maxX() : a.place.minX() < b.place.minX();
    });
    line = end;
  }
}

// One element for all that a view holds: its texts are the name, its buttons stay what they are.
AccessibleElement together(const Ref<UIView>& view, std::string name, const Elements& held) {
  AccessibleElement whole{.source = view, .name = std::move(name)};
  std::vector<std::string> words;
  for (auto& each : held) {
    if (each.isPressable && takesTaps(each)) {
      whole.inner.push_back(each);
      continue;
    }
    words.push_back(each.name);
    whole.texts.push_back(each.source);
    whole.texts.insert(whole.texts.end(), each.texts.begin(), each.texts.end());
    whole.inner.insert(whole.inner.end(), each.inner.begin(), each.inner.end());
  }
  if (whole.name.empty()) whole.name = joined(words, ", ");
  return whole;
}

Group groupIn(const Ref<UIView>& view);

Group held(const Ref<UIView>& view) {
  const auto container = as<AccessibilityContainer>(view);
  std::vector<Group> groups;
  if (!container || !container->hidesAccessibilityElements())
    for (auto& subview : view->subviews())
      if (auto group = groupIn(subview); !group.elements.empty()) groups.push_back(std::move(group));
  sortByReading(groups, view->isRightToLeft());
  Group result;
  for (auto& group : groups) {
    append(result.elements, std::move(group.elements));
    result.place = result.place.united(group.place);
  }
  if (container)
    for (auto& link : container->accessibilityElementsOfText())
      result.elements.push_back({link, link->accessibilityLabel().value_or(""), placeOf(link), true});
  return result;
}

Elements elementsOf(const Ref<UIView>& view, const Elements& held) {
  const Row row(view);
  const bool isTextView = as<UITextView>(view) != nullptr;
  const bool isButton = takesTaps(*view) && !isTyped(*view) && !isTextView;
  const bool holdsButtons = std::any_of(held.begin(), held.end(), [](auto& each) { return each.isPressable; });
  const bool isOne = row.path || view->isAccessibilityElement() || as<UILabel>(view) || isTextView || isTyped(*view) ||
                     (isButton && !holdsButtons);
  if (!isOne) return held;
  // A row bears the name of its shelf, unless it says that it speaks for itself.
  auto whole = together(view, row.path && !view->isAccessibilityElement() ? "" : nameOf(*view), held);
  whole.isPressable = row.path
                          ? row.canBeChosen()
                          : isButton || isTyped(*view) || view->accessibilityTraits() & UIAccessibilityTraits::button;
  if (whole.name.empty() && !isTyped(*view)) return held;
  const bool isPage = row.path && !whole.isPressable && std::any_of(held.begin(), held.end(), isHeading);
  if (isPage) return held;
  if (whole.inner.size() == 1 && whole.inner.front().name == whole.name) return whole.inner;  // a switch in a setting
  whole.place = placeOf(view);
  return {std::move(whole)};
}

// It lies outside, and nobody can scroll there.
bool isCutOff(const AccessibleElement& element, const UIView& by, CGRect place) {
  if (element.place.intersects(place)) return false;
  for (auto view = viewOf(element.source); view && view.get() != &by; view = view->superview())
    if (as<UIScrollView>(view)) return false;
  return true;
}

Group groupIn(const Ref<UIView>& view) {
  constexpr CGFloat leastAlpha = 0.01;
  if (view->isHidden() || view->alpha() < leastAlpha) return {};
  auto group = held(view);
  group.elements = elementsOf(view, group.elements);
  if (group.elements.empty()) return {};
  group.isBar = as<UINavigationBar>(view) != nullptr;
  const auto place = view->convertToScreen(view->bounds());
  if (as<UIScrollView>(view)) {
    group.place = place;
  } else if (view->clipsToBounds()) {
    std::erase_if(group.elements, [&](auto& each) { return isCutOff(each, *view, place); });
    group.place = group.place.isNull() ? place : group.place.intersection(place);
  } else if (group.place.isNull()) {
    group.place = place;
  }
  return group;
}

bool takesTouchesEverywhere(UIView& view) {
  return view.hitTest({view.bounds().minX() + 1, view.bounds().maxY() - 1}, nullptr) != nullptr;
}

Elements elementsIn(const Ref<UIWindow>& window) {
  std::vector<Ref<UIView>> shown{window};
  for (auto controller = window->rootViewController(); controller; controller = controller->presentedViewController()) {
    const auto presentation = controller->presentationController();
    const auto container = presentation ? presentation->containerView() : nullptr;
    if (container && !presentation->containerPassesTouches())
      shown = {container};
    else if (container && shown.front() != window)
      shown.push_back(container);
  }
  Elements result;
  for (auto& view : shown) append(result, groupIn(view).elements);
  return result;
}

}

std::string AccessibleElement::value() const {
  std::vector<std::string> values;
  const auto add = [&](const UIAccessible& from) {
    if (const auto value = from.accessibilityValue(); value && !value->empty()) values.push_back(*value);
  };
  add(*source);
  for (auto& text : texts) add(*text);
  return joined(values, ", ");
}

std::string AccessibleElement::hint() const { return source->accessibilityHint().value_or(""); }

std::vector<UIAccessibilityCustomAction> AccessibleElement::actions() const {
  auto result = source->accessibilityCustomActions();
  for (auto& text : texts) {
    auto more = text->accessibilityCustomActions();
    std::move(more.begin(), more.end(), std::back_inserter(result));
  }
  return result;
}

std::vector<AccessibleElement> accessibleElements() {
  if (const auto menu = MenuPresenter::shared().panel()) return groupIn(menu).elements;
  Elements result;
  for (auto& window : UIApplication::shared()->windows()) {
    append(result, elementsIn(window));
    if (takesTouchesEverywhere(*window)) break;
  }
  return result;
}

Ref<UIView> viewOf(const Ref<UIAccessible>& source) {
  const auto part = as<UIAccessibilityElement>(source);
  return part ? part->container() : as<UIView>(source);
}

CGRect placeOf(const Ref<UIAccessible>& source) {
  if (const auto path = source->accessibilityPath()) return path->boundingBox();
  const auto view = viewOf(source);
  return view ? view->convertToScreen(view->bounds()) : CGRect();
}

// With a margin, so that a list also makes what comes next.
void reveal(const Ref<UIAccessible>& source) {
  constexpr CGFloat widestMargin = 80;
  const auto view = viewOf(source);
  const auto way = [=](CGFloat from, CGFloat to, CGFloat least, CGFloat greatest) -> CGFloat {
    const auto margin = std::clamp<CGFloat>((greatest - least - (to - from)) / 2, 0, widestMargin);
    if (from < least + margin) return from - least - margin;
    return to > greatest - margin ? std::min(to - greatest + margin, from - least) : 0;
  };
  for (auto above = view ? view->superview() : nullptr; above; above = above->superview()) {
    const auto scrollView = as<UIScrollView>(above);
    if (!scrollView) continue;
    const auto place = placeOf(source);
    const auto seen = scrollView->convertToScreen(scrollView->bounds()).inset(scrollView->adjustedContentInset());
    const CGPoint delta{way(place.minX(), place.maxX(), seen.minX(), seen.maxX()),
                        way(place.minY(), place.maxY(), seen.minY(), seen.maxY())};
    if (delta != CGPoint()) scrollView->scrollBy(delta);
  }
}

void press(const Ref<UIAccessible>& source) {
  if (source->accessibilityActivate()) return;
  reveal(source);
  const auto view = viewOf(source);
  if (!view) return;
  if (isTyped(*view)) return static_cast<void>(view->becomeFirstResponder());
  if (const Row row(view); row.path) return row.choose();  // in its middle may be a button
  UIApplication::shared()->update();
  InputDispatcher::shared().tap(view.get());
}

void openMenu(const Ref<UIAccessible>& source) {
  reveal(source);
  const auto place = placeOf(source);
  InputDispatcher::shared().pressed({place.midX(), place.midY()}, PointerButton::secondary);
}
