/*
 * Declares what a collection view asks in order to build the account page: the numbers of sections
 * and items, and the view for an index path. Both numbers come from the presenter at each call, so
 * no copy here can grow stale.
 */
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"

namespace CorvinaKit {

namespace MercatorKit {
class AccountPresenter;
}

namespace CorvinaStoreUI {

// Which views the account page is made of. Its delegate fills them when they are about to be seen.
class AccountCollectionViewDataSource : public Object, public UICollectionViewDataSource {
 public:
  // Static, as it needs no presenter; call it before the view asks for cells.
  static void registerViews(UICollectionView& view);
  void init(Ref<AccountPresenter> presenter);
  NSInteger numberOfSections(UICollectionView& view) override;
  NSInteger numberOfItemsInSection(UICollectionView& view, NSInteger section) override;
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView& view, const std::string& elementKind,
                                                            const IndexPath& indexPath) override;

 private:
  // Empty until init, and used without a check, so init must come before the first question of the
  // view.
  Ref<AccountPresenter> presenter_{};
};

}

}
