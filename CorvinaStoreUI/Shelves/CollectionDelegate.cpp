/*
 * Queues a scroll event for the view's delegate on the main queue, after the work now running
 * there.
 */
#include "CorvinaStoreUI/Shelves/CollectionDelegate.h"

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

void followLayout(UICollectionView& view) {
  DispatchQueue::main().async(weakly(&view, [](UICollectionView& view) {
    if (const auto delegate = view.delegate()) delegate->scrollViewDidScroll(view);
  }));
}

}
