/*
 * Stores what views inherit in two shared, unchanging parts: a linked list of entries by key, and
 * the traits of the host merged with those the content overrides. A setter never alters either
 * part but builds a new one and points to it, so copies made earlier keep their values. The trait
 * keys below translate between single values and fields of the traits.
 */
#include "Platform/Vellum/Core/EnvironmentValues.h"

namespace CorvinaKit::Vellum {

namespace {

// Equal traits still differ for content that paints in the tint.
bool sameLook(const UITraitCollection& left, const UITraitCollection& right) {
  return left == right && left.tintColor == right.tintColor;
}

}

EnvironmentValues::EnvironmentValues() {
  // One empty set of traits serves all new values, so constructing them allocates nothing after
  // the first time. It is never deleted, so it can be used even while the program shuts down.
  static auto& none = *new auto(std::make_shared<const Traits>());
  traits_ = none;
}

void EnvironmentValues::setHostTraits(UITraitCollection traits) { setTraits(std::move(traits), overrides()); }

bool EnvironmentValues::isRightToLeft() const {
  return traits().layoutDirection == UIUserInterfaceLayoutDirection::rightToLeft;
}

// Entries are compared by pointer only: setting an equal value anew counts as different. Traits
// may also match by content.
bool EnvironmentValues::identical(const EnvironmentValues& other) const {
  return entries_ == other.entries_ && (traits_ == other.traits_ || (sameLook(traits_->host, other.traits_->host) &&
                                                                     sameLook(overrides(), other.overrides())));
}

const std::any* EnvironmentValues::value(const std::type_info& key) const {
  for (auto* entry = entries_.get(); entry; entry = entry->next.get())
    if (*entry->key == key) return &entry->value;
  return nullptr;
}

void EnvironmentValues::setValue(const std::type_info& key, std::any value) {
  // An older entry for the same key stays in the list but is hidden. After setting 1 and then 2,
  // value() meets 2 first, while a copy made in between still finds 1.
  entries_ = std::make_shared<const Entry>(Entry{&key, std::move(value), entries_});
}

void EnvironmentValues::setTraits(UITraitCollection host, UITraitCollection overrides) {
  // Must come before the moves below, which empty both arguments.
  auto both = host.applying(overrides);
  if (overrides.tintColor) both.tintColor = overrides.tintColor;
  traits_ = std::make_shared<const Traits>(Traits{std::move(host), std::move(overrides), std::move(both)});
}

ColorScheme ColorSchemeKey::read(const UITraitCollection& traits) {
  // Every style other than dark, an unset one included, reads as light.
  return traits.userInterfaceStyle == UIUserInterfaceStyle::dark ? ColorScheme::dark : ColorScheme::light;
}
void ColorSchemeKey::write(UITraitCollection& traits, ColorScheme value) {
  traits.userInterfaceStyle = value == ColorScheme::dark ? UIUserInterfaceStyle::dark : UIUserInterfaceStyle::light;
}

UIContentSizeCategory DynamicTypeSizeKey::read(const UITraitCollection& traits) {
  return traits.preferredContentSizeCategory;
}
void DynamicTypeSizeKey::write(UITraitCollection& traits, UIContentSizeCategory value) {
  traits.preferredContentSizeCategory = value;
}

UIUserInterfaceLayoutDirection LayoutDirectionKey::read(const UITraitCollection& traits) {
  return traits.layoutDirection;
}
void LayoutDirectionKey::write(UITraitCollection& traits, UIUserInterfaceLayoutDirection value) {
  traits.layoutDirection = value;
}

CGFloat DisplayScaleKey::read(const UITraitCollection& traits) {
  if (traits.displayScale > 0) return traits.displayScale;
  auto screen = UITraitCollection::current().displayScale;
  // Falls back to 1 if the screen has no scale either, so the result is above zero and
  // PixelLengthKey can divide by it.
  return screen > 0 ? screen : 1;
}
void DisplayScaleKey::write(UITraitCollection& traits, CGFloat value) { traits.displayScale = value; }

CGFloat PixelLengthKey::read(const UITraitCollection& traits) { return 1 / DisplayScaleKey::read(traits); }
void PixelLengthKey::write(UITraitCollection& traits, CGFloat value) {
  // A length of 0.5 is kept as scale 2. Zero or less becomes scale 0, which DisplayScaleKey reads
  // as unset.
  traits.displayScale = value > 0 ? 1 / value : 0;
}

}
