/*
 * Answers what lies where by asking the data source's present snapshot at each call, so no answer
 * is cached. The data source is held weakly and locked per call. Neighbours and paths are found
 * through index and section, which hold the checks for a missing page or section.
 */
#include "CorvinaStoreUI/Shelves/CollectionConverter.h"

#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"

namespace CorvinaKit::CorvinaStoreUI {

Diffable<ModernShelf::Item> diffable(const ModernShelf::Item& item, const ModernShelf& of) {
  return {item, {of.identifierFor(item), hashOf(of.identifier, of.itemPresentation, item->version())}};
}

Ref<const ModernShelf> CollectionConverter::section(const IndexPath& at) const {
  return at.count() ? section(at.section()) : nullptr;
}

Ref<const ModernShelf> CollectionConverter::section(NSInteger index) const {
  const auto dataSource = dataSource_.lock();
  // The range check lets callers pass an index that may lie outside, such as one before the first
  // shelf.
  if (!dataSource || index < 0 || index >= dataSource->snapshot().numberOfSections()) return nullptr;
  return dataSource->snapshot().sectionIdentifier(index).value;
}

std::optional<NSInteger> CollectionConverter::index(const ModernShelf& section) const {
  const auto dataSource = dataSource_.lock();
  // Diffable compares identifiers alone, so a key with a null value finds the shelf.
  return dataSource ? dataSource->snapshot().indexOfSection({nullptr, section.identifier}) : std::nullopt;
}

std::optional<IndexPath> CollectionConverter::indexPath(const ModernShelf& section) const {
  const auto index = this->index(section);
  return index ? std::optional(IndexPath(0, *index)) : std::nullopt;
}

ModernShelf::Item CollectionConverter::item(const IndexPath& at) const {
  const auto dataSource = dataSource_.lock();
  // A path that names a section alone has no item to ask for, hence the count comes before
  // at.item().
  if (!dataSource || at.count() != 2 || at.item() < 0 || !section(at)) return nullptr;
  const auto& snapshot = dataSource->snapshot();
  return at.item() < snapshot.numberOfItems(at.section()) ? snapshot.item({at.section(), at.item()}).value : nullptr;
}

Ref<const ModernShelf> CollectionConverter::sectionBefore(const ModernShelf& section) const {
  const auto index = this->index(section);
  // For the first shelf this asks for section -1, which gives null.
  return index ? this->section(*index - 1) : nullptr;
}

Ref<const ModernShelf> CollectionConverter::sectionAfter(const ModernShelf& section) const {
  const auto index = this->index(section);
  return index ? this->section(*index + 1) : nullptr;
}

void CollectionConverter::reload(const ModernShelf::Item& item, const ModernShelf& from) const {
  const auto dataSource = dataSource_.lock();
  if (!dataSource || !item) return;
  auto snapshot = dataSource->snapshot();
  // The item is found by shelf, presentation and version, so it must still have the version that
  // the page shows.
  snapshot.reloadItems({diffable(item, from)});
  dataSource->apply(std::move(snapshot));
}

}
