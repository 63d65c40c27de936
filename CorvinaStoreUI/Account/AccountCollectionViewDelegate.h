/*
 * Declares the delegate that stands between the account presenter and the collection view.
 * Questions about selection and height are answered on the spot from the presenter and the page
 * traits, and the two willDisplay methods fill views just before they appear. Both references have
 * to be set through init first, as they are used without a check.
 */
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Account/AccountDetailCollectionViewCell.h"
#include "CorvinaStoreUI/Account/AccountSectionSupplementaryView.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"
#include "Platform/UIKit/Collections/UICollectionViewTableLayout.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit {

namespace MercatorKit {
class AccountPresenter;
}

namespace CorvinaStoreUI {

class PageTraitEnvironment;
class TextInputCollectionViewCell;

// Fills the rows, headers and footers of the account page and knows their heights. It keeps nothing: whatever changes
// in the presenter is there after a reload.
class AccountCollectionViewDelegate : public Object,
                                      public UICollectionViewDelegate,
                                      public UICollectionViewDelegateTableLayout,
                                      public UITextFieldDelegate {
 public:
  void init(Ref<AccountPresenter> presenter, Ref<PageTraitEnvironment> pageTraits);
  const Ref<PageTraitEnvironment>& pageTraits() const { return pageTraits_; }
  // Replaces the traits for later questions and displays; views already filled keep the margins
  // they were given until they are displayed again.
  void setPageTraits(Ref<PageTraitEnvironment> pageTraits) { pageTraits_ = std::move(pageTraits); }
  Ref<UITextField> activeTextField() const { return activeTextField_.lock(); }  // none: nobody types

  bool shouldHighlightItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  bool shouldSelectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  void didSelectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  void willDisplay(UICollectionView& view, const Ref<UICollectionViewCell>& cell, const IndexPath& indexPath) override;
  void willDisplaySupplementaryView(UICollectionView& view, const Ref<UICollectionReusableView>& supplementaryView,
                                    const std::string& elementKind, const IndexPath& indexPath) override;

  CGFloat heightForHeaderViewInTableLayout(UICollectionView& view) override;
  // Depends on the footer height of the last section, so a change to heightForFooterInSection
  // moves the end of the list too.
  CGFloat heightForFooterViewInTableLayout(UICollectionView& view) override;
  CGFloat heightForHeaderInSection(UICollectionView& view, NSInteger section) override;
  CGFloat heightForFooterInSection(UICollectionView& view, NSInteger section) override;
  // Has to agree with what willDisplay puts into the cell, and therefore works from the same row
  // or the same titles.
  CGFloat heightForRowAt(UICollectionView& view, const IndexPath& indexPath) override;

  void textFieldDidBeginEditing(UITextField& field) override;
  void textFieldDidEndEditing(UITextField& field) override;

 private:
  // Built anew on each call from the presenter, for measuring as well as for showing.
  AccountRow row(const IndexPath& at) const;
  AccountSectionSupplementaryView::DisplayType footerType(NSInteger section) const;
  // Works on the cell at indexPath and also widens the caption of the other credentials row, if
  // that one is on view.
  void configureField(UICollectionView& view, TextInputCollectionViewCell& cell, const IndexPath& indexPath);

  Ref<AccountPresenter> presenter_{};
  Ref<PageTraitEnvironment> pageTraits_{};
  // Weak, so the delegate doesn't keep a field alive; one that is gone reads as nobody typing.
  Weak<UITextField> activeTextField_{};
};

}

}
