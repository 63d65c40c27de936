/*
 * Carries a search term and a chosen scope both ways between a search bar and the subjects of a
 * SearchExtension. What the user does arrives in the delegate methods or scopeBarDidChange and
 * goes through update or select into a subject; the subscriptions made in init and offerScopes
 * bring the values back to the controls through the two show methods. Both senders compare with
 * the current value first, which ends the loop when a control echoes what it was just given.
 */
#include "CorvinaStoreUI/Search/SearchExtensionHelper.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/Bars/MultiViewHostingPalette.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit::CorvinaStoreUI {

static bool hasNewResults() { return isFeatureEnabled(Corvina::newSearchResults); }
static bool isFieldInSidebar() { return isMac(); }
static bool hasScopesInPalette() { return hasNewResults() || isFieldInSidebar(); }

void SearchExtensionHelper::init(Ref<SearchExtension> searchExtension, UINavigationItem& navigationItem) {
  extension_ = std::move(searchExtension);
  searchController_ = make<UISearchController>();
  scopeBar_ = make<UISegmentedControl>(CGRect{});
  navigationItem.setPreferredSearchBarPlacement(UISearchBarPlacement::stacked);
  if (!isFieldInSidebar()) navigationItem.setSearchController(searchController_);
  navigationItem.setHidesSearchBarWhenScrolling(extension_->hidesWhenScrolling());
  searchController_->setObscuresBackgroundDuringPresentation(false);
  if (hasNewResults()) searchController_->setScopeBarActivation(UISearchController::ScopeBarActivation::manual);
  searchController_->searchBar()->setDelegate(weak(this));
  scopeBar_->addTarget({this, &SearchExtensionHelper::scopeBarDidChange}, UIControl::Event::valueChanged);

  if (extension_->scopes().size() > 1) offerScopes(navigationItem);
  extension_->term()
      ->sink(weakly(this, [](SearchExtensionHelper& self, const std::optional<Term>& term) { self.show(term); }))
      .store(subscriptions_);
  // The first value is dropped, so the scope control stays as set up until the flag is sent again.
  // As removeDuplicates comes after that, the next value passes even if it equals the dropped one.
  extension_->hidesScopeControl()
      ->dropFirst(1)
      .removeDuplicates()
      .sink(weakly(this, &SearchExtensionHelper::showScopeControl))
      .store(subscriptions_);
  // Nothing is dropped here: the current value sets a first placeholder, even with fewer than two
  // scopes, when offerScopes is not called.
  extension_->usesScopePlaceholder()
      ->removeDuplicates()
      .sink(weakly(this, [](SearchExtensionHelper& self, bool) { self.showPlaceholder(); }))
      .store(subscriptions_);
}

void SearchExtensionHelper::offerScopes(UINavigationItem& navigationItem) {
  std::vector<std::string> titles;
  for (const auto& scope : extension_->scopes()) titles.push_back(scope.title);
  const auto searchBar = searchController_->searchBar();
  if (hasScopesInPalette()) {
    // Segments follow the order of scopes(), so that a segment index is also a scope index, as
    // select and show assume.
    for (int i = 0; i < int(titles.size()); i++) scopeBar_->insertSegment(titles[i], i, false);
    palette_ = hostingPalette(navigationItem);
    palette_->add(scopeBar_, {.preferredHeight = 36,
                              .insets = {.bottom = 12},
                              .edgesForLayoutMargins = UIRectEdge::left | UIRectEdge::right});
  } else {
    searchBar->setScopeButtonTitles(titles);
  }
  if (!extension_->scope()->value()) select(searchBar->selectedScopeButtonIndex());
  extension_->scope()
      ->sink(weakly(this, [](SearchExtensionHelper& self, const std::optional<Scope>& scope) { self.show(scope); }))
      .store(subscriptions_);
}

bool SearchExtensionHelper::searchBarShouldBeginEditing(UISearchBar& searchBar) {
  update(searchBar.text(), Term::Kind::beginEditing);
  return true;
}
void SearchExtensionHelper::searchBarTextDidEndEditing(UISearchBar& searchBar) {
  // Text left in the field keeps the search open, as after a submit, where show itself takes the
  // focus away.
  if (!searchBar.text().empty()) return;
  update("", Term::Kind::cancelled);
  searchController_->setActive(false);
}
void SearchExtensionHelper::searchBarTextDidChange(UISearchBar&, const std::string& text) {
  update(text, Term::Kind::changed);
}
void SearchExtensionHelper::searchBarSelectedScopeButtonIndexDidChange(UISearchBar&, int index) { select(index); }
void SearchExtensionHelper::searchBarSearchButtonClicked(UISearchBar& searchBar) {
  update(searchBar.text(), Term::Kind::submitted);
}
void SearchExtensionHelper::searchBarCancelButtonClicked(UISearchBar&) { update("", Term::Kind::cancelled); }

void SearchExtensionHelper::update(const std::string& text, Term::Kind kind) {
  const Term term{text, text, kind};
  // The kind counts in the comparison: "sea" submitted right after "sea" changed is sent, while a
  // second identical term is not.
  if (extension_->term()->value() != term) extension_->term()->send(term);
}

void SearchExtensionHelper::select(int scope) {
  const auto& scopes = extension_->scopes();
  // An index outside the list, such as the -1 of a segmented control without a selection, becomes
  // no scope.
  const auto chosen = scope >= 0 && scope < int(scopes.size()) ? std::optional(scopes[scope]) : std::nullopt;
  if (extension_->scope()->value() != chosen) extension_->scope()->send(chosen);
}
void SearchExtensionHelper::scopeBarDidChange() { select(scopeBar_->selectedSegmentIndex()); }

void SearchExtensionHelper::show(const std::optional<Term>& term) {
  const auto searchBar = searchController_->searchBar();
  const auto text = term ? term->text : "";
  if (searchBar->text() != text) searchBar->setText(text);
  if (!term) return searchController_->setActive(false);
  if (term->kind == Term::Kind::cancelled) return;
  const auto field = searchBar->searchTextField();
  const auto isEditing = field->isFirstResponder();
  if (term->kind == Term::Kind::submitted) {
    if (isEditing) field->resignFirstResponder();
  } else if (!isEditing) {
    // beginEditing comes from searchBarShouldBeginEditing, which asks before the field has focus,
    // so focus may be taken here; should that call the delegate again, update drops the repeated
    // term.
    field->becomeFirstResponder();
    if (term->kind == Term::Kind::beginEditing) field->setSelectedRange(field->fullRange());
  }
}

void SearchExtensionHelper::show(const std::optional<Scope>& scope) {
  const auto searchBar = searchController_->searchBar();
  const auto& scopes = extension_->scopes();
  const auto found = scope ? std::find(scopes.begin(), scopes.end(), *scope) : scopes.end();
  // No scope, or one that is not in the list, shows as the first segment or button; the subject
  // keeps its value.
  const auto index = found == scopes.end() ? 0 : int(found - scopes.begin());
  if (hasScopesInPalette()) {
    scopeBar_->setSelectedSegmentIndex(index);
  } else {
    searchBar->setSelectedScopeButtonIndex(index);
  }
  showPlaceholder();
}

void SearchExtensionHelper::showScopeControl(bool isHidden) {
  if (!hasScopesInPalette()) return searchController_->searchBar()->setShowsScopeBar(!isHidden, true);
  if (!palette_) return;
  if (isHidden) {
    palette_->remove(scopeBar_);
  } else {
    palette_->show(scopeBar_);
  }
}

void SearchExtensionHelper::showPlaceholder() {
  const auto scope = extension_->scope()->value();
  std::optional<std::string> text;
  // With new results and the flag off, a fixed library text wins over the scope. Otherwise a scope
  // gives its placeholderText with new results and its title without them; no scope means no
  // placeholder.
  if (hasNewResults() && !extension_->usesScopePlaceholder()->value()) {
    text = localizedString("SEARCH_SOURCE_LIBRARY");
  } else if (scope) {
    text = hasNewResults() ? scope->placeholderText() : scope->title;
  }
  searchController_->searchBar()->setPlaceholder(text);
}

}
