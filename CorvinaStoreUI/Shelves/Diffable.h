// Values with an identifier, as the snapshots of a page compare them.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaStoreUI {

class DiffableIdentifier {  // copies share their text and its hash: long pages hold many of them
 public:
  DiffableIdentifier() = default;
  // The same text in another context is another identifier.
  DiffableIdentifier(std::string text, std::size_t context = 0) {
    const auto hash = hashOf(text, context);
    content_ = std::make_shared<const Content>(Content{std::move(text), hash});
  }
  const std::string& text() const {
    static const auto& none = *new std::string;
    return content_ ? content_->text : none;
  }
  std::size_t hash() const { return content_ ? content_->hash : 0; }
  bool operator==(const DiffableIdentifier& other) const {
    return content_ == other.content_ || (hash() == other.hash() && text() == other.text());
  }

 private:
  struct Content {
    std::string text;
    std::size_t hash;
  };
  std::shared_ptr<const Content> content_;
};

template <class Value> struct Diffable {  // the same as long as its identifier is, whatever else has changed in it
  Value value{};
  DiffableIdentifier id{};
  bool operator==(const Diffable& other) const { return id == other.id; }
  std::string description() const { return id.text(); }
};

}

template <class Value> struct std::hash<CorvinaKit::CorvinaStoreUI::Diffable<Value>> {
  std::size_t operator()(const CorvinaKit::CorvinaStoreUI::Diffable<Value>& element) const { return element.id.hash(); }
};
