/*
 * Keeps the state of a search and brings the bar's text, focus and looks in line whenever it
 * changes.
 */
#include "Platform/UIKit/Controllers/UISearchController.h"

#include <utility>

#include "Platform/UIKit/Controllers/UISearchBar.h"

namespace CorvinaKit {

void UISearchController::init() {
  searchBar_ = make<UISearchBar>();
  searchBar_->setSearchController(weak(this));
}
Ref<UISearchBar> UISearchController::searchBar() const { return searchBar_; }

bool UISearchController::isActive() const { return isActive_; }
void UISearchController::setActive(bool isActive) {
  // The flag changes before the focus does, because a focused field calls setActive(true) again.
  if (std::exchange(isActive_, isActive) == isActive) return;
  // Delegates called below may let go of the controller.
  auto self = strong(this);
  if (isActive) {
    searchBar_->searchTextField()->becomeFirstResponder();
  } else {
    // Clearing comes first, so that a delegate told of the end of editing already finds the text
    // empty.
    searchBar_->setText("");
    searchBar_->searchTextField()->resignFirstResponder();
  }
  searchBar_->searchControllerDidChange(true);
}

bool UISearchController::obscuresBackgroundDuringPresentation() const { return obscuresBackground_; }
void UISearchController::setObscuresBackgroundDuringPresentation(bool obscures) { obscuresBackground_ = obscures; }
UISearchController::ScopeBarActivation UISearchController::scopeBarActivation() const { return scopeBarActivation_; }
void UISearchController::setScopeBarActivation(ScopeBarActivation activation) {
  scopeBarActivation_ = activation;
  searchBar_->searchControllerDidChange(false);
}

}
