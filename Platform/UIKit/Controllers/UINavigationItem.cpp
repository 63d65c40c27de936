/*
 * Holds what one screen contributes to a navigation bar: its titles, bar buttons, search and
 * palette settings, and large title options. Getters return the stored fields, while nearly all
 * setters pass the field and its new value to change instead of assigning it themselves. The item
 * knows its bar only through a weak pointer, and didChange uses that pointer to tell the bar to
 * update. Single-button accessors are thin wrappers over the button lists, so the lists are the
 * only state for buttons.
 */
#include "Platform/UIKit/Controllers/UINavigationItem.h"

#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationBarPalette.h"
#include "Platform/UIKit/Controllers/UISearchController.h"

namespace CorvinaKit {

namespace {
using Items = std::vector<Ref<UIBarButtonItem>>;
// An empty list gives null, because front() on an empty vector is undefined.
Ref<UIBarButtonItem> first(const Items& items) { return items.empty() ? nullptr : items.front(); }
// Null becomes an empty list, not a list holding one null, so code that walks the items meets no
// null entry from here.
Items listOf(Ref<UIBarButtonItem> item) { return item ? Items{std::move(item)} : Items(); }
}

// The lock fails when no bar was set or the bar is gone; the change then stays in the fields and
// nobody is told.
void UINavigationItem::didChange() {
  if (auto bar = bar_.lock()) bar->itemDidChange();
}
// Only stores the link: neither the old bar nor the new one is notified here. Being weak, it does
// not keep the bar alive.
void UINavigationItem::setNavigationBar(Weak<UINavigationBar> bar) { bar_ = std::move(bar); }

std::optional<std::string> UINavigationItem::title() const { return title_; }
void UINavigationItem::setTitle(std::optional<std::string> title) { change(title_, std::move(title)); }
Ref<UIView> UINavigationItem::titleView() const { return titleView_; }
void UINavigationItem::setTitleView(Ref<UIView> view) { change(titleView_, std::move(view)); }

Items UINavigationItem::leftBarButtonItems() const { return leftItems_; }
void UINavigationItem::setLeftBarButtonItems(Items items) { change(leftItems_, std::move(items)); }
Items UINavigationItem::rightBarButtonItems() const { return rightItems_; }
void UINavigationItem::setRightBarButtonItems(Items items) { change(rightItems_, std::move(items)); }
// Replaces the whole left list: with [A, B] stored, passing C leaves [C], and passing null leaves
// no left buttons.
void UINavigationItem::setLeftBarButtonItem(Ref<UIBarButtonItem> item) { setLeftBarButtonItems(listOf(item)); }
// With [A, B] stored this returns A; B can be reached only through the list getter.
Ref<UIBarButtonItem> UINavigationItem::rightBarButtonItem() const { return first(rightItems_); }
void UINavigationItem::setRightBarButtonItem(Ref<UIBarButtonItem> item) { setRightBarButtonItems(listOf(item)); }

UILargeTitleDisplayMode UINavigationItem::largeTitleDisplayMode() const { return largeTitleDisplayMode_; }
void UINavigationItem::setLargeTitleDisplayMode(UILargeTitleDisplayMode mode) { change(largeTitleDisplayMode_, mode); }
bool UINavigationItem::supportsTwoLineLargeTitles() const { return supportsTwoLineLargeTitles_; }
void UINavigationItem::setSupportsTwoLineLargeTitles(bool supports) { change(supportsTwoLineLargeTitles_, supports); }
Ref<UISearchController> UINavigationItem::searchController() const { return searchController_; }
void UINavigationItem::setSearchController(Ref<UISearchController> controller) {
  change(searchController_, std::move(controller));
}
bool UINavigationItem::hidesSearchBarWhenScrolling() const { return hidesSearchBarWhenScrolling_; }
void UINavigationItem::setHidesSearchBarWhenScrolling(bool hides) { change(hidesSearchBarWhenScrolling_, hides); }
UISearchBarPlacement UINavigationItem::preferredSearchBarPlacement() const { return searchBarPlacement_; }
void UINavigationItem::setPreferredSearchBarPlacement(UISearchBarPlacement placement) {
  // Assigned directly and not through change, so this setter does not itself call the bar.
  searchBarPlacement_ = placement;
}
Ref<UINavigationBarPalette> UINavigationItem::bottomPalette() const { return bottomPalette_; }
void UINavigationItem::setBottomPalette(Ref<UINavigationBarPalette> palette) {
  change(bottomPalette_, std::move(palette));
}
bool UINavigationItem::manualScrollEdgeAppearanceEnabled() const { return isScrollEdgeAppearanceManual_; }
void UINavigationItem::setManualScrollEdgeAppearanceEnabled(bool isEnabled) {
  change(isScrollEdgeAppearanceManual_, isEnabled);
}
double UINavigationItem::manualScrollEdgeAppearanceProgress() const { return scrollEdgeAppearanceProgress_; }
void UINavigationItem::setManualScrollEdgeAppearanceProgress(double progress) {
  change(scrollEdgeAppearanceProgress_, progress);
}
Ref<UIView> UINavigationItem::largeTitleAccessoryView() const { return largeTitleAccessoryView_; }
bool UINavigationItem::alignsLargeTitleAccessoryToBaseline() const { return alignsLargeTitleAccessoryToBaseline_; }
void UINavigationItem::setLargeTitleAccessoryView(Ref<UIView> view, bool alignToBaseline, int) {
  // Stored before the view goes through change, so anything that reacts to the new view already
  // reads the alignment that belongs to it.
  alignsLargeTitleAccessoryToBaseline_ = alignToBaseline;
  change(largeTitleAccessoryView_, std::move(view));
}

}
