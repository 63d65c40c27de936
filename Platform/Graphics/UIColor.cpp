/*
 * Describes colours by recipes and turns them into components only when asked, for the traits of
 * that moment. A recipe may refer to other colours, so resolving one can go through several.
 * Except for those made from a provider function, colours pass through a table that returns the
 * same object for the same recipe as long as somebody holds it, so they can be compared by
 * pointer. The named greys are pairs for light and dark that are made at first use and then kept.
 */
#include "Platform/Graphics/UIColor.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <unordered_map>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIRaisedTrait.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit {

namespace {

constexpr CGColor defaultTint{0.1, 0.4, 0.9, 1};

// Lays one colour over another, with components not multiplied by alpha. Black at 0.25 over solid
// white leaves a rest of 0.75 and gives a solid grey of 0.75. Two fully clear colours would divide
// by zero, so they return early.
CGColor composited(const CGColor& below, const CGColor& above) {
  auto rest = below.alpha * (1 - above.alpha), alpha = above.alpha + rest;
  if (alpha <= 0) return {0, 0, 0, 0};
  auto mixed = [&](CGFloat lower, CGFloat upper) { return (upper * above.alpha + lower * rest) / alpha; };
  return {mixed(below.red, above.red), mixed(below.green, above.green), mixed(below.blue, above.blue), alpha};
}

struct Greys {
  CGFloat light = 0, lightAlpha = 1, dark = 0, darkAlpha = 1;
};

// The greys are the template argument, so each set has a static of its own. It holds the colour
// for good, since the table alone would let it go.
template <Greys greys> Ref<UIColor> named() {
  static auto& color = *new auto(UIColor::dynamic(UIColor::white(greys.light, greys.lightAlpha),  //
                                                  UIColor::white(greys.dark, greys.darkAlpha)));
  return color;
}

struct Background {
  CGFloat light = 0, dark = 0, darkAbove = 0;  // the last on sheets and others above the page
};

// The light half is fixed, while the dark half is a provider that looks at UIRaisedTrait each time
// it is resolved. Provider colours aren't shared by the table, so it is the static here that makes
// each background a single object.
template <Background greys> Ref<UIColor> background() {
  static auto& color = *new auto([] {
    const auto flat = UIColor::white(greys.dark, 1), raised = UIColor::white(greys.darkAbove, 1);
    const auto dark = [=](const UITraitCollection& traits) { return traits.value<UIRaisedTrait>() ? raised : flat; };
    return UIColor::dynamic(UIColor::white(greys.light, 1), UIColor::dynamic(dark));
  }());
  return color;
}

}

CGColor CGColor::hsb(CGFloat hue, CGFloat saturation, CGFloat brightness, CGFloat alpha) {
  auto component = [&](CGFloat shift) {
    // Hue counts in turns and wraps: 1.25 is the same as 0.25, and -0.25 the same as 0.75. For a
    // hue of 1/3 at full saturation the places are 1, 5 and 3, which give 0, 1 and 0: pure green.
    auto place = std::fmod(shift + (hue - std::floor(hue)) * 6, 6);
    return brightness * (1 - saturation * std::clamp(std::min(place, 4 - place), 0.0, 1.0));
  };
  return {component(5), component(3), component(1), alpha};
}

CGColor::HSB CGColor::hsb() const {
  auto greatest = std::max({red, green, blue}), range = greatest - std::min({red, green, blue});
  HSB result{.brightness = greatest, .alpha = alpha};
  // Greys and black have no hue, and the divisions below would be by zero, so hue and saturation
  // keep their defaults.
  if (range <= 0 || greatest <= 0) return result;
  result.saturation = range / greatest;
  // The greatest component picks the third of the circle, and the other two the place in it. For
  // 1, 0, 0.5 this gives -0.5, which wraps to 5.5 sixths, a hue of about 0.92.
  auto sixths = greatest == red     ? (green - blue) / range
                : greatest == green ? 2 + (blue - red) / range
                                    : 4 + (red - green) / range;
  result.hue = (sixths < 0 ? sixths + 6 : sixths) / 6;
  return result;
}

// All colours that somebody holds, by the hash of their recipe.
class UIColor::Table {
 public:
  // The lock covers both search and insertion, so two threads that ask for one recipe get the same
  // object.
  Ref<UIColor> colorFor(Recipe recipe) {
    auto hash = hashOf(recipe);
    std::lock_guard lock(mutex_);
    auto [first, last] = colors_.equal_range(hash);
    for (auto entry = first; entry != last; ++entry) {
      // Different recipes can share a hash, so the recipe itself is compared. Locking also keeps
      // the colour alive from here until it is returned.
      if (auto color = entry->second.lock(); color && color->recipe_ == recipe) return color;
    }
    // Entries of colours that are gone stay until the table is full. The limit then becomes twice
    // what is left, so 300 survivors allow 600 entries, and sweeps stay rare as the table grows.
    if (colors_.size() >= sweepSize_) {
      std::erase_if(colors_, [](auto& entry) { return entry.second.expired(); });
      sweepSize_ = std::max<std::size_t>(2 * colors_.size(), 256);
    }
    auto color = std::make_shared<UIColor>();
    color->recipe_ = std::move(recipe);
    colors_.emplace(hash, color);
    return color;
  }

 private:
  static std::size_t hashOf(const Recipe& recipe) {
    // Starts from the kind of recipe, so that an alpha change and a blend differ even before their
    // parts are added.
    std::size_t hash = recipe.index();
    auto add = [&](const auto&... parts) {
      ((hash = hash * 31 + std::hash<std::decay_t<decltype(parts)>>()(parts)), ...);
    };
    // Colours inside a recipe are hashed by pointer, which works because equal ones are mostly the
    // same object. A provider adds nothing, as functions can't be hashed.
    match(
        recipe, [&](const CGColor& fixed) { add(fixed.red, fixed.green, fixed.blue, fixed.alpha); },
        [](const Provided&) {}, [&](const ByAppearance& both) { add(both.standard, both.dark); },
        [&](const WithAlpha& changed) { add(changed.color, changed.alpha); },
        [&](const Blended& both) { add(both.below, both.above); }, [](const Tint&) {});
    return hash;
  }

  std::mutex mutex_;
  // Weak, so that the table doesn't keep colours alive.
  std::unordered_multimap<std::size_t, Weak<UIColor>> colors_;
  std::size_t sweepSize_ = 256;
};

Ref<UIColor> UIColor::interned(Recipe recipe) {
  // Never destroyed, so colours can still be made while the program ends.
  static auto& table = *new Table;
  return table.colorFor(std::move(recipe));
}

Ref<UIColor> UIColor::white(CGFloat white, CGFloat alpha) { return fixed({white, white, white, alpha}); }
Ref<UIColor> UIColor::rgb(CGFloat red, CGFloat green, CGFloat blue, CGFloat alpha) {
  return fixed({red, green, blue, alpha});
}
Ref<UIColor> UIColor::hsb(CGFloat hue, CGFloat saturation, CGFloat brightness, CGFloat alpha) {
  return fixed(CGColor::hsb(hue, saturation, brightness, alpha));
}
Ref<UIColor> UIColor::fixed(CGColor color) { return interned(color); }

// Functions can't be compared, so each call makes a new object and goes round the table.
Ref<UIColor> UIColor::dynamic(std::function<Ref<UIColor>(const UITraitCollection&)> provider) {
  auto color = std::make_shared<UIColor>();
  color->recipe_ = Provided{std::move(provider)};
  return color;
}

Ref<UIColor> UIColor::dynamic(Ref<UIColor> standard, Ref<UIColor> dark) {
  // Two equal halves need no choice, and the colour itself is returned.
  return standard == dark ? standard : interned(ByAppearance{std::move(standard), std::move(dark)});
}

CGColor UIColor::cgColor() const { return cgColor(UITraitCollection::current()); }

CGColor UIColor::cgColor(const UITraitCollection& traits) const {
  // A missing colour, also one that a provider returns as null, counts as fully clear.
  auto resolve = [&](const Ref<UIColor>& color) { return color ? color->cgColor(traits) : CGColor{0, 0, 0, 0}; };
  return match<CGColor>(
      recipe_, [](const CGColor& fixed) { return fixed; },
      [&](const Provided& provided) { return resolve(provided.provider(traits)); },
      [&](const ByAppearance& both) {
        return resolve(traits.userInterfaceStyle == UIUserInterfaceStyle::dark ? both.dark : both.standard);
      },
      [&](const WithAlpha& changed) {
        auto color = resolve(changed.color);
        // Replaces the alpha instead of multiplying it: 0.3 on a colour of 0.5 gives 0.3.
        color.alpha = changed.alpha;
        return color;
      },
      [&](const Blended& both) { return composited(resolve(both.below), resolve(both.above)); },
      [&](const Tint&) {
        // Comes before the test for a tint, so that falling back on the default counts as a use as
        // well.
        UITraitCollection::didUseTint();
        if (!traits.tintColor) return defaultTint;
        auto outside = traits;  // a tint that is made from the tint would ask for itself
        outside.tintColor = nullptr;
        // With the tint taken out, a tint colour inside this one ends at defaultTint.
        return traits.tintColor->cgColor(outside);
      });
}

// The result no longer follows the traits.
Ref<UIColor> UIColor::resolvedColor(const UITraitCollection& traits) const { return fixed(cgColor(traits)); }

// A fixed colour stays fixed, and a changed alpha is replaced in the recipe rather than wrapped
// again, so repeated calls don't build a chain. Other colours are wrapped, to be resolved later.
Ref<UIColor> UIColor::withAlphaComponent(CGFloat alpha) const {
  if (auto* color = std::get_if<CGColor>(&recipe_)) return rgb(color->red, color->green, color->blue, alpha);
  if (auto* changed = std::get_if<WithAlpha>(&recipe_)) return interned(WithAlpha{changed->color, alpha});
  return interned(WithAlpha{strong(const_cast<UIColor*>(this)), alpha});
}

// The argument lies on top and this colour below. Two fixed colours are mixed at once; if either
// depends on traits, the mixing waits until the blend is resolved.
Ref<UIColor> UIColor::blended(const Ref<UIColor>& over) const {
  auto self = strong(const_cast<UIColor*>(this));
  if (!over) return self;
  const auto *below = std::get_if<CGColor>(&recipe_), *above = std::get_if<CGColor>(&std::as_const(over->recipe_));
  return below && above ? fixed(composited(*below, *above)) : interned(Blended{self, over});
}

void UIColor::setFill() const {
  // Takes the current traits now, so a later change of appearance doesn't reach a fill already
  // set. Without a context nothing happens.
  if (auto* context = UIGraphicsGetCurrentContext()) context->setFillColor(cgColor());
}

// Both halves are the same here, so dynamic returns the one fixed colour.
Ref<UIColor> UIColor::clear() { return named<Greys{0, 0, 0, 0}>(); }
Ref<UIColor> UIColor::white() { return named<Greys{1, 1, 1, 1}>(); }
Ref<UIColor> UIColor::black() { return named<Greys{0, 1, 0, 1}>(); }
Ref<UIColor> UIColor::lightGray() { return named<Greys{0.67, 1, 0.67, 1}>(); }
// The values are grey and alpha for light, then for dark: black text turns white. The weaker
// labels keep these greys and lower the alpha, so they take on some of what lies behind them.
Ref<UIColor> UIColor::label() { return named<Greys{0, 1, 1, 1}>(); }
Ref<UIColor> UIColor::secondaryLabel() { return named<Greys{0, 0.6, 1, 0.6}>(); }
Ref<UIColor> UIColor::tertiaryLabel() { return named<Greys{0, 0.32, 1, 0.32}>(); }
Ref<UIColor> UIColor::quaternaryLabel() { return named<Greys{0, 0.2, 1, 0.2}>(); }
Ref<UIColor> UIColor::separator() { return named<Greys{0, 0.2, 1, 0.22}>(); }
// White in light; in dark, black on the page and 0.11 on what is raised above it. Each further
// level starts in dark where the one before stands when raised.
Ref<UIColor> UIColor::systemBackground() { return background<Background{1, 0, 0.11}>(); }
Ref<UIColor> UIColor::secondarySystemBackground() { return background<Background{0.95, 0.11, 0.17}>(); }
Ref<UIColor> UIColor::tertiarySystemBackground() { return background<Background{1, 0.17, 0.23}>(); }
Ref<UIColor> UIColor::systemGroupedBackground() { return background<Background{0.95, 0, 0.11}>(); }
Ref<UIColor> UIColor::secondarySystemGroupedBackground() { return background<Background{1, 0.11, 0.17}>(); }
Ref<UIColor> UIColor::tableSelectionColor() { return named<Greys{0, 0.1, 1, 0.15}>(); }
// Partly clear greys in both appearances, fainter from one level to the next, here from 0.22 down
// to 0.09 in light.
Ref<UIColor> UIColor::systemFill() { return named<Greys{0.4, 0.22, 0.5, 0.38}>(); }
Ref<UIColor> UIColor::secondarySystemFill() { return named<Greys{0.4, 0.17, 0.5, 0.32}>(); }
Ref<UIColor> UIColor::tertiarySystemFill() { return named<Greys{0.4, 0.13, 0.5, 0.26}>(); }
Ref<UIColor> UIColor::quaternarySystemFill() { return named<Greys{0.4, 0.09, 0.5, 0.2}>(); }
Ref<UIColor> UIColor::systemGray() { return named<Greys{0.55, 1, 0.6, 1}>(); }
Ref<UIColor> UIColor::systemGray2() { return named<Greys{0.67, 1, 0.42, 1}>(); }
Ref<UIColor> UIColor::systemGray3() { return named<Greys{0.78, 1, 0.3, 1}>(); }
Ref<UIColor> UIColor::systemGray5() { return named<Greys{0.9, 1, 0.18, 1}>(); }
Ref<UIColor> UIColor::systemGray6() { return named<Greys{0.95, 1, 0.12, 1}>(); }
Ref<UIColor> UIColor::systemMidGray() { return named<Greys{0.5, 1, 0.5, 1}>(); }
// The very same object as white, so the two are equal by pointer.
Ref<UIColor> UIColor::systemWhite() { return white(); }
Ref<UIColor> UIColor::externalSystemWhite() { return white(); }

// Not kept in a static: it comes from the table while somebody holds it and is made again
// otherwise.
Ref<UIColor> UIColor::red() { return rgb(1, 0, 0); }
Ref<UIColor> UIColor::systemRed() { return dynamic(rgb(0.9, 0.2, 0.18), rgb(1, 0.32, 0.3)); }
// Has no components of its own, so one shared object can show a different tint wherever it is
// resolved.
Ref<UIColor> UIColor::tintColor() { return interned(Tint{}); }

}
