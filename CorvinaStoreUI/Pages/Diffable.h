#pragma once

#include <functional>
#include <string>

#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

template <class Value> struct Diffable {  // the same as long as its identifier is, whatever else has changed in it
  Value value{};
  std::string id{};
  bool operator==(const Diffable& other) const { return id == other.id; }
  std::string description() const { return id; }
};

}

template <class Value> struct std::hash<CorvinaStoreUI::Diffable<Value>> {
  std::size_t operator()(const CorvinaStoreUI::Diffable<Value>& element) const {
    return std::hash<std::string>()(element.id);
  }
};
