// Makes a collection view's views, and keeps those that went out of sight until another place needs one.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UICollectionReusableView;

class ReusePool {
 public:
  using Maker = std::function<Ref<UICollectionReusableView>(CGRect)>;
  struct Name {
    std::string elementKind{}, reuseIdentifier{};  // cells have no kind
    auto operator<=>(const Name&) const = default;
  };
  void add(const Name& name, Maker maker);
  bool contains(const Name& name) const;
  std::pair<Ref<UICollectionReusableView>, bool> take(const Name& name, CGRect frame);  // true: it has been used before
  bool hasFree(const Name& name) const;
  static Name nameOf(const UICollectionReusableView& view);
  void put(const Ref<UICollectionReusableView>& view);

 private:
  struct Entry {
    Maker maker{};
    std::vector<Ref<UICollectionReusableView>> waiting{};
  };
  std::map<Name, Entry> entries_{};
};

}
