/*
 * Looks up dependencies by key and calls the provider at each request, so no result is kept here.
 */
#include "Platform/Foundation/AppDependencyManager.h"

#include <utility>

namespace CorvinaKit {

AppDependencyManager& AppDependencyManager::shared() {
  // Never destroyed, so it can still be used while other static objects go.
  static auto& manager = *new AppDependencyManager;
  return manager;
}

void AppDependencyManager::add(const std::string& key, std::function<Any()> provider) {
  providers_[key] = std::move(provider);
}

Any AppDependencyManager::dependency(const std::string& key) const {
  auto found = providers_.find(key);
  // An unknown key and an empty function, which would throw when called, both give an empty Any.
  return found == providers_.end() || !found->second ? Any() : found->second();
}

void AppDependencyManager::reset() { providers_.clear(); }

}
