/*
 * Keeps track of which traits are current, and merges and compares trait collections. Each running
 * block has a record on the stack that links to the one around it; a thread-local pointer names
 * the innermost, and outside of blocks the shared base applies. Traits may be given up front or
 * fetched from a source at the first look. Merging and comparing go through one list of built-in
 * traits, with custom traits handled separately.
 */
#include "Platform/Graphics/UITraitCollection.h"

#include <utility>

namespace CorvinaKit {

namespace {

UITraitCollection& base() {
  // Allocated once and never destroyed, so references that current() hands out outside of blocks
  // stay valid; setBase assigns to this object in place.
  static auto& shared = *new UITraitCollection{.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                                               .userInterfaceStyle = UIUserInterfaceStyle::light,
                                               .layoutDirection = UIUserInterfaceLayoutDirection::leftToRight,
                                               .displayScale = 2};
  return shared;
}

struct Current {  // inside one block
  Current* outer = nullptr;
  Ref<const UITraitCollection> traits{};  // none until somebody looks
  const UITraitCollection::Source* source = nullptr;
  bool usesTint = false;
};
thread_local Current* innermost = nullptr;

// The record is a parameter, so it lives exactly as long as the block runs. The link outwards is
// set before the block and undone after it, which makes blocks nest.
bool perform(Current current, const std::function<void()>& block) {  // whether it has used the tint
  current.outer = std::exchange(innermost, &current);
  block();
  innermost = current.outer;
  return current.usesTint;
}

// Calls visit(trait, member, unspecified value) for everything but custom traits.
template <class Visit> void forEachTrait(Visit visit) {
  using Traits = UITraitCollection;
  visit(UITrait::userInterfaceIdiom, &Traits::userInterfaceIdiom, UIUserInterfaceIdiom::unspecified);
  visit(UITrait::userInterfaceStyle, &Traits::userInterfaceStyle, UIUserInterfaceStyle::unspecified);
  visit(UITrait::horizontalSizeClass, &Traits::horizontalSizeClass, UIUserInterfaceSizeClass::unspecified);
  visit(UITrait::verticalSizeClass, &Traits::verticalSizeClass, UIUserInterfaceSizeClass::unspecified);
  visit(UITrait::layoutDirection, &Traits::layoutDirection, UIUserInterfaceLayoutDirection::unspecified);
  visit(UITrait::preferredContentSizeCategory, &Traits::preferredContentSizeCategory,
        UIContentSizeCategory::unspecified);
  visit(UITrait::displayScale, &Traits::displayScale, 0.0);
}

// A trait that only one side sets has its default on the other.
bool haveSameCustomTraits(const UITraitCollection& one, const UITraitCollection& other) {
  for (auto& [identifier, trait] : one.customTraits) {
    auto found = other.customTraits.find(identifier);
    if (trait.value != (found == other.customTraits.end() ? trait.defaultValue : found->second.value)) return false;
  }
  return true;
}

}

UITraitCollection UITraitCollection::applying(const UITraitCollection& overrides) const {
  auto result = *this;
  forEachTrait([&](std::uint32_t, auto member, auto unspecified) {
    // An unspecified override leaves the present value alone, so it can't be used to clear a
    // trait.
    if (overrides.*member != unspecified) result.*member = overrides.*member;
  });
  for (auto& [identifier, trait] : overrides.customTraits) result.customTraits[identifier] = trait;
  if (overrides.tintColor) result.tintColor = overrides.tintColor;
  return result;
}

bool UITraitCollection::containsTraits(const UITraitCollection& in) const {
  bool all = true;
  forEachTrait([&](std::uint32_t, auto member, auto unspecified) {
    all = all && (in.*member == unspecified || in.*member == this->*member);
  });
  for (auto& [identifier, trait] : in.customTraits) {
    auto found = customTraits.find(identifier);
    // Unlike in differences(), a missing custom trait doesn't count as its default here: it has to
    // be set, and equal.
    all = all && found != customTraits.end() && found->second == trait;
  }
  return all;
}

// Returns one bit for each built-in trait that differs and a single bit for all custom ones. The
// tint color isn't compared, so collections that differ only in it are equal.
std::uint32_t UITraitCollection::differences(const UITraitCollection& other) const {
  std::uint32_t result = 0;
  forEachTrait([&](std::uint32_t trait, auto member, auto) {
    if (this->*member != other.*member) result |= trait;
  });
  if (!haveSameCustomTraits(*this, other) || !haveSameCustomTraits(other, *this)) result |= UITrait::custom;
  return result;
}

bool UITraitCollection::operator==(const UITraitCollection& other) const { return differences(other) == 0; }

const UITraitCollection& UITraitCollection::current() {
  auto* now = innermost;
  if (!now) return base();
  if (!now->traits) {
    // Without this step a source that calls current() would come back to this record, still
    // without traits, and recurse forever. The result is kept, so the source is asked once per
    // block.
    innermost = now->outer;  // what is current around the block may play a part
    now->traits = (*now->source)();
    innermost = now;
  }
  return *now->traits;
}
void UITraitCollection::setBase(const UITraitCollection& traits) { base() = traits; }

void UITraitCollection::performAsCurrent(const UITraitCollection& traits, const std::function<void()>& block) {
  auto own = traits;  // the owner may change its own meanwhile
  // The reference points at the local copy without owning it. The block's record is already gone
  // when didUseTint() runs, so the use of the tint is passed on to the block around; the lazy
  // variant returns it to its caller instead.
  if (perform({.traits = {Ref<void>(), &own}}, block)) didUseTint();
}
bool UITraitCollection::performAsCurrentLazily(const Source& source, const std::function<void()>& block) {
  return perform({.source = &source}, block);
}
void UITraitCollection::didUseTint() {
  if (innermost) innermost->usesTint = true;
}

}
