// A key is a struct with `Value` and either `static Value defaultValue()`, or `read` and `write` if it lives in the
// traits.
#pragma once

#include <any>
#include <memory>
#include <optional>
#include <typeinfo>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/UIContentSizeCategory.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/Vellum/Core/Values.h"

namespace Vellum {

template <class K>
concept TraitKey = requires(const UITraitCollection& traits, UITraitCollection& changed, typename K::Value value) {
  K::read(traits);
  K::write(changed, value);
};

class EnvironmentValues {  // cheap to copy: two pointers to what never changes
 public:
  template <class K> typename K::Value get() const;
  template <class K> std::optional<typename K::Value> find() const;  // none: unset
  template <class K> void set(typename K::Value value);
  const UITraitCollection& traits() const;  // the host's, with the overrides on top
  const UITraitCollection& overrides() const;  // what the content changed
  void setHostTraits(UITraitCollection traits);
  bool identical(const EnvironmentValues& other) const;

 private:
  struct Entry {
    const std::type_info* key = nullptr;
    std::any value{};
    std::shared_ptr<const Entry> next{};
  };
  struct Traits {
    UITraitCollection host{}, overrides{}, both{};
  };
  std::shared_ptr<const Entry> entries_;  // the innermost value first
  std::shared_ptr<const Traits> traits_;
};

struct ColorSchemeKey {
  using Value = ColorScheme;
  static Value read(const UITraitCollection& traits);
  static void write(UITraitCollection& traits, Value value);
};
struct DynamicTypeSizeKey {
  using Value = UIContentSizeCategory;
  static Value read(const UITraitCollection& traits);
  static void write(UITraitCollection& traits, Value value);
};
struct LayoutDirectionKey {
  using Value = UIUserInterfaceLayoutDirection;
  static Value read(const UITraitCollection& traits);
  static void write(UITraitCollection& traits, Value value);
};
struct DisplayScaleKey {  // the screen's where unset
  using Value = CGFloat;
  static Value read(const UITraitCollection& traits);
  static void write(UITraitCollection& traits, Value value);
};
struct PixelLengthKey {  // 1 / scale
  using Value = CGFloat;
  static Value read(const UITraitCollection& traits);
  static void write(UITraitCollection& traits, Value value);
};
struct IsEnabledKey {
  using Value = bool;
  static Value defaultValue() { return true; }
};

}
