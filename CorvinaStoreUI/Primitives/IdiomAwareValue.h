// A constant of the interface: one value for every idiom, or one for the Mac and one for phone and tablet.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaUI {
bool isMac();
}

namespace CorvinaKit::CorvinaStoreUI {

enum class GridSpecType : std::uint8_t;

template <std::equality_comparable T> class IdiomAwareValue {
 public:
  template <class U = T>
  requires(!std::same_as<std::remove_cvref_t<U>, IdiomAwareValue> &&
           std::convertible_to<U, T>) constexpr IdiomAwareValue(U&& value)
      : mac_(std::forward<U>(value)), ios_(mac_) {}
  constexpr IdiomAwareValue(const IdiomAwareValue& mac, const IdiomAwareValue& ios)
      : mac_(mac.mac_), ios_(ios.ios_), isSpecific_(true) {}

  // Asks anew each time: constants are made before the host has said what it runs on.
  const T& value() const { return CorvinaUI::isMac() ? mac_ : ios_; }
  constexpr const T& macValue() const { return mac_; }
  constexpr const T& iosValue() const { return ios_; }
  GridSpecType gridType() const requires std::same_as<T, GridSpecType> { return value(); }

  constexpr bool isSpecific() const { return isSpecific_; }
  bool operator==(const IdiomAwareValue&) const = default;  // one value never equals a pair

 private:
  T mac_, ios_;
  bool isSpecific_ = false;
};

}

template <class T>
requires requires(const T& value) { std::hash<T>()(value); }
struct std::hash<CorvinaKit::CorvinaStoreUI::IdiomAwareValue<T>> {
  std::size_t operator()(const CorvinaKit::CorvinaStoreUI::IdiomAwareValue<T>& value) const {
    const std::hash<T> hash;
    const auto mac = hash(value.macValue());
    return value.isSpecific() ? 1 + 31 * (mac + 31 * hash(value.iosValue())) : mac;
  }
};
