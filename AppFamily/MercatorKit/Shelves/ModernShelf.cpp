/*
 * Answers questions about a shelf from its stored description: background colour, compact form,
 * item identifiers, page header and metrics location. The item kind decides most of the layout
 * answers, through switches whose default means "nothing special", so a new kind falls there
 * unless it is added.
 */
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::MercatorKit {

using ItemKind = ModernShelf::ItemKind;

Ref<UIColor> ModernShelf::Background::color() const {
  constexpr CGFloat faded = 0.15;
  switch (kind) {
    case Kind::system:
      return UIColor::systemBackground();
    case Kind::secondary:
      return UIColor::secondarySystemBackground();
    case Kind::tertiary:
      return UIColor::tertiarySystemBackground();
    // Without a hexColor a default HexColor is used; either way it is laid at 15 percent over the
    // system background.
    case Kind::hexColorFaded:
      // Opaque, as it lies in strips: where two meet there is no line, and the margins hide what scrolls under them.
      return UIColor::systemBackground()->blended(hexColor.value_or(HexColor()).color()->withAlphaComponent(faded));
    // A gradient has no single colour, so callers must be ready for null.
    case Kind::featuredGradient:
      break;
  }
  return nullptr;
}

std::optional<ModernShelf::ItemPresentation> ModernShelf::ItemPresentation::compactHorizontalPresentation() const {
  auto compact = *this;
  switch (itemKind) {
    case ItemKind::searchLanding:  // the tiles are too flat there for a title of two lines
      compact.itemKind = ItemKind::searchLandingCompact;
      // Returns early to keep the orientation; the two header kinds below also turn vertical, so
      // showHeaderHorizontal becomes a vertical showUber with the same rows and background.
      return compact;
    case ItemKind::showHeaderHorizontal:
      compact.itemKind = ItemKind::showUber;
      break;
    case ItemKind::episodeHeaderHorizontal:
      compact.itemKind = ItemKind::episodeUber;
      break;
    default:
      return std::nullopt;
  }
  compact.orientation = Orientation::vertical;
  return compact;
}

// The shelf's prefix keeps an item apart when it appears in two shelves: "7" in shelf "a" gives
// "a-7".
std::string ModernShelf::identifierFor(const Item& item) const { return identifier + "-" + item->identifier(); }

bool ModernShelf::showsPageHeader() const {
  // Lists the horizontal headers as well as their compact forms, so the answer stays the same when
  // a presentation is swapped for its compact one.
  switch (itemPresentation.itemKind) {
    case ItemKind::roomUber:
    case ItemKind::showUber:
    case ItemKind::episodeUber:
    case ItemKind::showHeaderHorizontal:
    case ItemKind::episodeHeaderHorizontal:
    case ItemKind::channelUber:
      return true;
    default:
      return false;
  }
}

std::optional<std::string> ModernShelf::accessibilityLabel() const { return header ? header->title : std::nullopt; }

std::optional<LocationFields> ModernShelf::generateParentLocationFields(int locationPosition) const {
  // A shelf without impression metrics yields no location, and the position is then dropped.
  auto location = impressionMetrics ? LocationFields::from(*impressionMetrics) : std::nullopt;
  if (location) location->fields["locationPosition"] = locationPosition;
  return location;
}

}

std::size_t std::hash<CorvinaKit::MercatorKit::ModernShelf::ItemPresentation>::operator()(
    const CorvinaKit::MercatorKit::ModernShelf::ItemPresentation& presentation) const {
  const auto& background = presentation.background;
  // Only the background's kind is hashed, with -1 for none. Presentations that differ just in
  // hexColor share a hash, which a hash table allows.
  return CorvinaKit::hashOf(int(presentation.itemKind), int(presentation.orientation), presentation.rows,
                            background ? int(background->kind) : -1);
}
