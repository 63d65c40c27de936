#include "Platform/UIKit/Accessibility/AccessibleElement.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Accessibility/AccessibilityContainer.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Collections/UITableView.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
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

bool isVisible(const UIView& view) {
  constexpr CGFloat leastAlpha = 0.01;
  return !view.isHidden() && view.alpha() >= leastAlpha;
}

// The element's source, and all views in it but its buttons.
template <class Action> void forEachSpeaker(const AccessibleElement& element, const Action& action) {
  action(*element.source);
  const auto isButton = [&](const Ref<UIView>& view) {
    return std::ranges::any_of(element.inner, [&](auto& each) { return each.source == Ref<UIAccessible>(view); });
  };
  const auto visit = [&](const auto& self, const UIView& view) -> void {
    for (auto& subview : view.subviews()) {
      if (!isVisible(*subview) || isButton(subview)) continue;
      action(*subview);
      self(self, *subview);
    }
  };
  if (const auto view = as<UIView>(element.source)) visit(visit, *view);
}

std::string withoutPictures(std::string_view text) {  // nor the space around them
  constexpr char32_t picture = 0xFFFC;
  auto characters = codePoints(text);
  std::erase(characters, picture);
  const auto isText = [](char32_t each) { return !isWhitespace(each); };
  const auto start = std::ranges::find_if(characters, isText);
  const auto end = std::find_if(characters.rbegin(), std::reverse_iterator(start), isText).base();
  return utf8({start, end});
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
  if (!view.isUserInteractionEnabled()) return false;
  if (dynamic_cast<const UITextView*>(&view)) return isTyped(view);
  return dynamic_cast<const UIControl*>(&view) || std::ranges::any_of(view.gestureRecognizers(), [](auto& each) {
           const auto tap = each->isEnabled() ? as<UITapGestureRecognizer>(each) : nullptr;
           return tap && tap->numberOfTapsRequired() == 1;
         });
}
bool takesTapsWithin(const AccessibleElement& element, const UIView& whole) {
  auto view = as<UIView>(element.source);
  if (!view) return true;
  while (view && view.get() != &whole && !takesTaps(*view)) view = view->superview();
  return view && view.get() != &whole;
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
  bool canBeChosen() const {  // notes and headings can't; asking whether to select it may already act
    if (table && path) return table->cellForRow(*path)->selectionStyle() != UITableViewCell::SelectionStyle::none;
    const auto receiver = collection ? collection->collectionDelegate() : nullptr;
    return path && (!receiver || receiver->shouldHighlightItemAt(*collection, *path));
  }
  void choose() const { table ? table->tapRow(*path) : collection->tapItem(*path); }

  // What others do by pulling the row.
  std::vector<UIAccessibilityCustomAction> actions() const {
    std::vector<UIAccessibilityCustomAction> result;
    if (!collection || !path) return result;
    const auto offer = [&](std::string name, Block run) {
      result.push_back({std::move(name), [run = std::move(run)] {
                          if (run) run();
                          return true;
                        }});
    };
    for (const bool leading : {true, false})
      if (const auto pulled = collection->collectionViewLayout()->swipeActions(*path, leading))
        for (auto& action : pulled->actions) offer(action.title, action.handler);
    const auto source = collection->dataSource();
    const bool isMac = collection->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
    if (!source || !(isMac || collection->isEditing()) || !source->canMoveItemAt(*path)) return result;
    for (const auto& [name, by] : {std::pair{"Move Up", -1}, {"Move Down", 1}}) {
      const IndexPath to(path->item() + by, path->section());
      if (to.item() < 0 || to.item() >= collection->numberOfItems(to.section()) || !source->canMoveItemAt(to)) continue;
      offer(systemText(name), weakly(collection.get(), [from = *path, to](UICollectionView& list) {
              if (const auto source = list.dataSource()) source->moveItem(from, to);
              list.setNeedsLayout();
            }));
    }
    return result;
  }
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
    if (each.isPressable && takesTapsWithin(each, *view)) {
      whole.inner.push_back(each);
      continue;
    }
    if (words.empty() || words.back() != each.name) words.push_back(each.name);
    whole.inner.insert(whole.inner.end(), each.inner.begin(), each.inner.end());
  }
  if (whole.name.empty()) whole.name = joined(words, ", ");
  return whole;
}

// A button over its own text says that only once.
void addUnlessSaid(Elements& to, AccessibleElement&& next) {
  const bool isSame = !to.empty() && to.back().name == next.name && to.back().place.intersects(next.place);
  if (!isSame || (to.back().isPressable && next.isPressable)) {
    to.push_back(std::move(next));
  } else if (next.isPressable) {
    to.back() = std::move(next);
  }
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
    for (auto& each : group.elements) addUnlessSaid(result.elements, std::move(each));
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
  if (!isVisible(*view)) return {};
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
  forEachSpeaker(*this, [&](const UIAccessible& speaker) {
    if (const auto value = speaker.accessibilityValue(); value && !value->empty()) values.push_back(*value);
  });
  return joined(values, ", ");
}

std::string AccessibleElement::hint() const { return source->accessibilityHint().value_or(""); }

std::vector<UIAccessibilityCustomAction> AccessibleElement::actions() const {
  std::vector<UIAccessibilityCustomAction> result;
  forEachSpeaker(*this, [&](const UIAccessible& speaker) {
    for (auto& action : speaker.accessibilityCustomActions())
      if (std::ranges::find(result, action.name, &UIAccessibilityCustomAction::name) == result.end())
        result.push_back(std::move(action));
  });
  if (const auto view = as<UIView>(source)) std::ranges::move(Row(view).actions(), std::back_inserter(result));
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

CGRect seenPart(const UIScrollView& list) {
  return list.convertToScreen(list.bounds()).inset(list.adjustedContentInset());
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
    const auto seen = seenPart(*scrollView);
    const CGPoint delta{way(place.minX(), place.maxX(), seen.minX(), seen.maxX()),
                        way(place.minY(), place.maxY(), seen.minY(), seen.maxY())};
    if (delta != CGPoint()) scrollView->scrollBy(delta);
  }
}

static void offer(const std::vector<UIAccessibilityCustomAction>& actions, const Ref<UIView>& at) {
  std::vector<Ref<UIMenuElement>> entries;
  for (auto& action : actions)
    entries.push_back(make<UIAction>(action.name, [run = action.handler](UIAction&) { run(); }));
  if (!entries.empty()) MenuPresenter::shared().open(make<UIMenu>("", entries), at, at->bounds(), at);
}

void press(const Ref<UIAccessible>& source) {
  if (source->accessibilityActivate()) return;
  reveal(source);
  const auto view = viewOf(source);
  if (!view) return;
  const bool isScale = as<UIControl>(source) && !(source->accessibilityTraits() & UIAccessibilityTraits::button);
  if (const auto values = source->accessibilityCustomActions(); isScale && !values.empty()) return offer(values, view);
  if (isTyped(*view)) return static_cast<void>(view->becomeFirstResponder());
  if (const Row row(view); row.path) return row.choose();  // in its middle may be a button
  UIApplication::shared()->update();
  InputDispatcher::shared().tap(view.get());
}

void openMenu(const AccessibleElement& element) {
  reveal(element.source);
  const auto place = placeOf(element.source);
  InputDispatcher::shared().pressed({place.midX(), place.midY()}, PointerButton::secondary);
  const auto view = viewOf(element.source);
  if (view && !MenuPresenter::shared().isOpen()) offer(element.actions(), view);
}
