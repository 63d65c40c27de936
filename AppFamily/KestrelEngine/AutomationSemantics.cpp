/*
 * Describes parts of the interface as lists of keys and values, which the factories begin with a
 * "type". Parts that lie within another name it by its parentId.
 */
#include "AppFamily/KestrelEngine/AutomationSemantics.h"

namespace CorvinaKit::KestrelEngine {

AutomationSemantics AutomationSemantics::page(std::string name, JSON id) {
  return {{{"type", "page"}, {"name", std::move(name)}, {"id", std::move(id)}}};
}

AutomationSemantics AutomationSemantics::shelf(std::string name, JSON id, std::string parentId) {
  return {{{"type", "shelf"}, {"name", std::move(name)}, {"id", std::move(id)}, {"parentId", std::move(parentId)}}};
}

AutomationSemantics AutomationSemantics::shelfItem(std::string itemKind, std::string id, std::string parentId) {
  return {{{"type", "shelfItem"},
           {"itemKind", std::move(itemKind)},
           {"id", std::move(id)},
           {"parentId", std::move(parentId)}}};
}

AutomationSemantics AutomationSemantics::tabBar(std::string tabName) {
  return {{{"type", "tabBar"}, {"tabName", std::move(tabName)}}};
}

AutomationSemantics AutomationSemantics::tabContainer() { return {{{"type", "tabContainer"}}}; }

// Leaves this object as it is and returns a longer copy, so calls can be chained. A key that is
// there already isn't replaced: the new pair goes behind the old one.
AutomationSemantics AutomationSemantics::attribute(std::string key, JSON value) const {
  auto copy = *this;
  copy.attributes.emplace_back(std::move(key), std::move(value));
  return copy;
}

}
