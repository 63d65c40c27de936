// What a view can read from above. A key is a struct with `Value` and either `static Value defaultValue()`, or `read`
// and `write` if it lives in the traits.
#pragma once

#include <any>
#include <concepts>
#include <memory>
#include <optional>
#include <typeinfo>
#include <utility>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/UIContentSizeCategory.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/Vellum/Core/Values.h"

namespace CorvinaKit::Vellum {

// Decides at compile time where a key lives: get, find, set and same go to the traits if it holds,
// and to the entries otherwise.
template <class K>
concept TraitKey = requires(const UITraitCollection& traits, UITraitCollection& changed, typename K::Value value) {
  K::read(traits);
  K::write(changed, value);
};

class EnvironmentValues {  // cheap to copy: two pointers to what never changes
 public:
  EnvironmentValues();
  template <class K> typename K::Value get() const;
  // A key that lives in the traits is never reported as unset, because its read() always gives a
  // value.
  template <class K> std::optional<typename K::Value> find() const;  // none: unset
  template <class K> void set(typename K::Value value);
  template <class K> static bool same(const EnvironmentValues& left, const EnvironmentValues& right);

  const UITraitCollection& traits() const { return traits_->both; }  // the host's, with the overrides on top
  const UITraitCollection& overrides() const { return traits_->overrides; }  // what the content changed
  void setHostTraits(UITraitCollection traits);
  // Takes over the other's overrides along with its host traits. That is right only if both shared
  // their traits before, which takeCustomTraits() tests with sharesTraits().
  void takeTraits(const EnvironmentValues& other) { traits_ = other.traits_; }
  bool sharesTraits(const EnvironmentValues& other) const { return traits_ == other.traits_; }
  bool isRightToLeft() const;
  bool identical(const EnvironmentValues& other) const;

 private:
  // Newer entries point to older ones, so environments that branch from one parent share the tail
  // of its list.
  struct Entry {
    const std::type_info* key = nullptr;
    std::any value{};
    std::shared_ptr<const Entry> next{};
  };
  // The third is derived from the first two. They are kept apart so that new host traits can be
  // merged with the same overrides again.
  struct Traits {
    UITraitCollection host{}, overrides{}, both{};
  };
  // The pointer is good as long as some environment still holds the entry. Its identity matters
  // too, as same() compares it.
  const std::any* value(const std::type_info& key) const;  // null: unset
  void setValue(const std::type_info& key, std::any value);
  void setTraits(UITraitCollection host, UITraitCollection overrides);

  std::shared_ptr<const Entry> entries_;  // the innermost value first
  std::shared_ptr<const Traits> traits_;
};

template <class K> std::optional<typename K::Value> EnvironmentValues::find() const {
  std::optional<typename K::Value> found;
  if constexpr (TraitKey<K>) {
    found.emplace(K::read(traits()));
  } else if (auto* set = value(typeid(K))) {
    // set() stores exactly a K::Value under typeid(K), so the cast finds the type it asks for.
    found.emplace(*std::any_cast<typename K::Value>(set));
  }
  return found;
}

template <class K> typename K::Value EnvironmentValues::get() const {
  if constexpr (TraitKey<K>) {
    return K::read(traits());
  } else {
    auto* set = value(typeid(K));
    // The default is made at each such read and not stored, so the key stays unset.
    return set ? *std::any_cast<typename K::Value>(set) : K::defaultValue();
  }
}

template <class K> void EnvironmentValues::set(typename K::Value value) {
  if constexpr (TraitKey<K>) {
    // Starts from the overrides, not from the merged traits. Otherwise every host value would be
    // frozen into the content's own, and later changes of the host would no longer come through.
    auto changed = overrides();
    K::write(changed, std::move(value));
    setTraits(traits_->host, std::move(changed));
  } else {
    setValue(typeid(K), std::any(std::move(value)));
  }
}

// Unset before and after is no change, even where the default is made anew at each read.
template <class K> bool EnvironmentValues::same(const EnvironmentValues& left, const EnvironmentValues& right) {
  if constexpr (!TraitKey<K>) {
    // The same entry on both sides, or none on either, settles it without comparing values. Two
    // different entries may still hold equal values, which the next test finds out.
    if (left.value(typeid(K)) == right.value(typeid(K))) return true;
  }
  if constexpr (std::equality_comparable<typename K::Value>) {
    return left.get<K>() == right.get<K>();
  } else {
    // Values that can't be compared count as changed, which costs an evaluation but never misses a
    // change.
    return false;
  }
}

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
// Has no read() or write(), so it lives among the entries and is true until something above sets
// it.
struct IsEnabledKey {
  using Value = bool;
  static Value defaultValue() { return true; }
};

}
