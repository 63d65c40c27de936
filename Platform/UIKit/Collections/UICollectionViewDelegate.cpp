/*
 * Holds the default behaviour of a collection view delegate, so that an implementation overrides
 * only what it cares about. Items may be highlighted, selected and focused, notices are ignored,
 * no context menu is offered, and a move ends where it was proposed.
 */
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"

namespace CorvinaKit {

// Highlighting and selecting are separate questions: an override that forbids one leaves the other
// allowed.
bool UICollectionViewDelegate::shouldHighlightItemAt(UICollectionView&, const IndexPath&) { return true; }
bool UICollectionViewDelegate::shouldSelectItemAt(UICollectionView&, const IndexPath&) { return true; }
void UICollectionViewDelegate::didSelectItemAt(UICollectionView&, const IndexPath&) {}
void UICollectionViewDelegate::didDeselectItemAt(UICollectionView&, const IndexPath&) {}
bool UICollectionViewDelegate::canFocusItemAt(UICollectionView&, const IndexPath&) { return true; }
void UICollectionViewDelegate::didMakeAhead(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath&) {}
void UICollectionViewDelegate::willDisplay(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath&) {}
void UICollectionViewDelegate::didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath&) {
}
void UICollectionViewDelegate::willDisplaySupplementaryView(UICollectionView&, const Ref<UICollectionReusableView>&,
                                                            const std::string&, const IndexPath&) {}

// Null means no menu, so an item gets one only through an override.
UICollectionViewDelegate::Menu UICollectionViewDelegate::contextMenuConfigurationForItemAt(UICollectionView&,
                                                                                           const IndexPath&, CGPoint) {
  return nullptr;
}
// Null here and for dismissing names no preview of the delegate's own.
Ref<UITargetedPreview> UICollectionViewDelegate::previewForHighlightingContextMenu(UICollectionView&, const Menu&) {
  return nullptr;
}
Ref<UITargetedPreview> UICollectionViewDelegate::previewForDismissingContextMenu(UICollectionView&, const Menu&) {
  return nullptr;
}
// The animator is ignored, so nothing is added to the transition unless an override does it.
void UICollectionViewDelegate::willPerformPreviewActionForMenu(UICollectionView&, const Menu&,
                                                               const Ref<UIContextMenuInteractionCommitAnimating>&) {}
void UICollectionViewDelegate::willEndContextMenuInteraction(UICollectionView&, const Menu&,
                                                             const Ref<UIContextMenuInteractionAnimating>&) {}
// An override can send the item elsewhere by returning another path; the proposed one is accepted
// here whatever the item's origin.
IndexPath UICollectionViewDelegate::targetIndexPathForMove(UICollectionView&, const IndexPath&,
                                                           const IndexPath& proposed) {
  return proposed;
}

}
