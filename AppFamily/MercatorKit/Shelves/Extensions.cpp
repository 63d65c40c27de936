/*
 * Picks the search placeholder for a scope and creates the observable state of a search: term,
 * scope and two display flags.
 */
#include "AppFamily/MercatorKit/Shelves/Extensions.h"

#include "AppFamily/MercatorKit/Base/Text.h"

namespace CorvinaKit::MercatorKit {

std::string SearchExtensionScope::placeholderText() const {
  return isLibrary ? localizedString("SEARCH_SOURCE_LIBRARY") : localizedString("SEARCH_SOURCE_STORE");
}

void SearchExtension::init(std::vector<SearchExtensionScope> scopes) {
  using namespace Combine;
  term_ = make<CurrentValueSubject<std::optional<SearchExtensionTerm>>>(std::nullopt);
  // The first scope starts selected, or none if the list is empty; it must be read before scopes
  // is moved from below.
  scope_ = make<CurrentValueSubject<std::optional<SearchExtensionScope>>>(
      scopes.empty() ? std::nullopt : std::optional(scopes.front()));
  hidesScopeControl_ = make<CurrentValueSubject<bool>>(true);
  usesScopePlaceholder_ = make<CurrentValueSubject<bool>>(true);
  scopes_ = std::move(scopes);
}

}
