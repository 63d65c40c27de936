/*
 * Keeps the set of enabled feature flags as "domain/name" texts, filled from the environment on
 * first use and changed in place afterwards.
 */
#include "Platform/Foundation/FeatureFlags.h"

#include <cstdlib>
#include <set>
#include <sstream>
#include <string>

namespace CorvinaKit {

namespace {
std::set<std::string> flagsOfEnvironment() {
  std::set<std::string> flags;
  auto listed = std::getenv("FEATURE_FLAGS");
  std::istringstream stream(listed ? listed : "");
  // Names aren't trimmed, so "a/b, c/d" holds " c/d" with its space, which a lookup for "c/d"
  // doesn't find.
  for (std::string flag; std::getline(stream, flag, ',');) flags.insert(flag);
  return flags;
}

std::set<std::string>& enabledFlags() {
  // Never destroyed, so that lookups still work while other statics are torn down.
  static auto& flags = *new auto(flagsOfEnvironment());
  return flags;
}

std::string key(std::string_view domain, std::string_view name) { return std::string(domain).append("/").append(name); }
}

bool FeatureFlags::isEnabled(std::string_view domain, std::string_view name) {
  return enabledFlags().contains(key(domain, name));
}

void FeatureFlags::set(std::string_view domain, std::string_view name, bool enabled) {
  if (enabled) {
    enabledFlags().insert(key(domain, name));
  } else {
    enabledFlags().erase(key(domain, name));
  }
}

// Reads the environment again, which drops the changes made by set.
void FeatureFlags::reset() { enabledFlags() = flagsOfEnvironment(); }

}
