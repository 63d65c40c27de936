/*
 * Gives a data source's optional questions their default answers, with no supplementary views, no
 * moving and nothing to expand, so that an implementation overrides only what it supports.
 */
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"

#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit {

Ref<UICollectionReusableView> UICollectionViewDataSource::viewForSupplementaryElement(UICollectionView&,
                                                                                      const std::string&,
                                                                                      const IndexPath&) {
  return nullptr;
}
bool UICollectionViewDataSource::canMoveItemAt(const IndexPath&) { return false; }
void UICollectionViewDataSource::moveItem(const IndexPath&, const IndexPath&) {}
// No value differs from false, which would call the item closed.
std::optional<bool> UICollectionViewDataSource::isExpanded(const IndexPath&) { return std::nullopt; }
void UICollectionViewDataSource::setExpanded(const IndexPath&, bool) {}

}
