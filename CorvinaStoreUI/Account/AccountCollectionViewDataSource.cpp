/*
 * Chooses the views of the account page by asking the presenter for the kind of each section.
 * Cells and section views are dequeued under the names of their types, the same names
 * registerViews uses, so it has to run on the collection view before the first request. The views
 * are handed out without content, which the delegate adds later.
 */
#include "CorvinaStoreUI/Account/AccountCollectionViewDataSource.h"

#include <utility>

#include "AppFamily/MercatorKit/Presenters/AccountPresenter.h"
#include "CorvinaStoreUI/Account/AccountDetailCollectionViewCell.h"
#include "CorvinaStoreUI/Account/AccountSectionSupplementaryView.h"
#include "CorvinaStoreUI/Cells/TextInputCollectionViewCell.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

void AccountCollectionViewDataSource::registerViews(UICollectionView& view) {
  view.registerCell<TextInputCollectionViewCell>(typeName<TextInputCollectionViewCell>());
  view.registerCell<AccountDetailCollectionViewCell>(typeName<AccountDetailCollectionViewCell>());
  // Headers and footers share one class, and the kind keeps their registrations apart.
  for (const auto& kind : {UICollectionElementKindSectionHeader, UICollectionElementKindSectionFooter})
    view.registerSupplementaryView<AccountSectionSupplementaryView>(kind, typeName<AccountSectionSupplementaryView>());
}

void AccountCollectionViewDataSource::init(Ref<AccountPresenter> presenter) { presenter_ = std::move(presenter); }

NSInteger AccountCollectionViewDataSource::numberOfSections(UICollectionView&) {
  return presenter_->numberOfSections();
}
NSInteger AccountCollectionViewDataSource::numberOfItemsInSection(UICollectionView&, NSInteger section) {
  return presenter_->numberOfItems(section);
}

Ref<UICollectionViewCell> AccountCollectionViewDataSource::cellForItemAt(UICollectionView& view,
                                                                         const IndexPath& indexPath) {
  const auto kind = presenter_->sectionKind(indexPath.section());
  // Sections of credentials get cells to type in; every other kind shares the detail cell, whose
  // look depends on the row applied to it.
  const bool isField = std::holds_alternative<AccountSectionKind::Credentials>(kind.value);
  return view.dequeueReusableCell(
      isField ? typeName<TextInputCollectionViewCell>() : typeName<AccountDetailCollectionViewCell>(), indexPath);
}

Ref<UICollectionReusableView> AccountCollectionViewDataSource::viewForSupplementaryElement(
    UICollectionView& view, const std::string& elementKind, const IndexPath& indexPath) {
  const bool isOfSection =
      elementKind == UICollectionElementKindSectionHeader || elementKind == UICollectionElementKindSectionFooter;
  // An element that belongs to no section, or has an empty index path, gets a bare view of zero
  // size. The test comes before the dequeue because the registration covers section headers and
  // footers alone.
  if (!isOfSection || indexPath.count() == 0) return make<UICollectionViewTableHeaderFooterView>(CGRect{});
  return view.dequeueReusableSupplementaryView(elementKind, typeName<AccountSectionSupplementaryView>(), indexPath);
}

}
