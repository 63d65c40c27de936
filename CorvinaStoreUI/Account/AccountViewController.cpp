/*
 * Shows the account page and stands between its collection view and the presenter. init()
 * registers this controller with the presenter, viewDidLoad() builds the delegate and the data
 * source around that same presenter and then starts it, and from there on the presenter calls back
 * to show loading, errors and alerts, to reload rows or to run actions. The delegate works from a
 * snapshot of the page traits, which is replaced, along with a full reload, when the margins or
 * the traits change.
 */
#include "CorvinaStoreUI/Account/AccountViewController.h"

#include <utility>

#include "AppFamily/CorvinaUI/Containers.h"
#include "AppFamily/KestrelUI/KULoadingViewController.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Account/AccountCollectionViewDataSource.h"
#include "CorvinaStoreUI/Account/AccountCollectionViewDelegate.h"
#include "CorvinaStoreUI/Cells/TextInputCollectionViewCell.h"
#include "CorvinaStoreUI/Pages/ErrorShieldView.h"
#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewTableLayout.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaKit::CorvinaStoreUI {

void AccountViewController::init(Ref<StoreDataProvider> storeDataProvider, std::optional<std::string> reasonToSignIn) {
  // Read before the provider is moved into the presenter. Without a contract, or without this URL
  // in it, the presenter gets no address.
  const auto contract = storeDataProvider->bagContract();
  const auto lostkey = contract ? contract->lostkeyURL : std::nullopt;
  presenter_ = make<AccountPresenter>(std::move(storeDataProvider),
                                      lostkey ? std::optional(lostkey->absoluteString()) : std::nullopt);
  presenter_->setReasonToSignIn(std::move(reasonToSignIn));
  const auto layout = make<UICollectionViewTableLayout>();
  layout->setSeparatorStyle(UICollectionViewTableLayout::SeparatorStyle::none);  // the rows bring their own
  StoreCollectionViewController::init(layout);
  // Weak, because this controller owns the presenter and a strong link back would keep both alive.
  presenter_->setView(weak(this));
  presenter_->setAccountView(weak(this));

  setTitle(localizedString("ACCOUNT"));
  activityIndicator_ = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
  activityIndicator_->setHidesWhenStopped(true);
  navigationItem()->setLeftBarButtonItem(make<UIBarButtonItem>(activityIndicator_));
  navigationItem()->setRightBarButtonItem(
      make<UIBarButtonItem>(UIBarButtonSystemItem::done, TargetAction(this, &AccountViewController::tappedDoneButton)));
}

void AccountViewController::viewDidLoad() {
  StoreCollectionViewController::viewDidLoad();
  delegate_ = make<AccountCollectionViewDelegate>(presenter_, pageTraits(strong(this))->snapshotPageTraitEnvironment());
  const auto view = collectionView();
  // The collection view can only dequeue kinds of views it knows, so this precedes the data
  // source.
  AccountCollectionViewDataSource::registerViews(*view);
  setCollectionViewDelegate(delegate_);
  setCollectionViewDataSource(make<AccountCollectionViewDataSource>(presenter_));
  view->setBackgroundColor(UIColor::systemGroupedBackground());
  view->setAlwaysBounceVertical(true);
  // Last, so that whatever the presenter asks for finds the delegate and the data source in place.
  presenter_->didLoad();
}

void AccountViewController::viewDidAppear(bool animated) {
  StoreCollectionViewController::viewDidAppear(animated);
  // The first row is a text field only while nobody is signed in. Otherwise the cast gives null
  // and no field takes the focus.
  if (const auto name = as<TextInputCollectionViewCell>(collectionView()->cellForItem({0, 0})))
    name->becomeFirstResponder();
}

// The margins go by the width, which the page doesn't have before its first layout.
void AccountViewController::viewWillLayoutSubviews() {
  StoreCollectionViewController::viewWillLayoutSubviews();
  // Reloads only on a difference from the snapshot. Reloading on each pass would ask for another
  // layout and so go round without end.
  if (pageTraits(strong(this))->pageMarginInsets() != delegate_->pageTraits()->pageMarginInsets()) updatePageTraits();
}
void AccountViewController::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  StoreCollectionViewController::traitCollectionDidChange(previous);
  // Traits can change before viewDidLoad() has made the delegate.
  if (delegate_) updatePageTraits();
}
void AccountViewController::updatePageTraits() {
  delegate_->setPageTraits(pageTraits(strong(this))->snapshotPageTraitEnvironment());
  // The reload may put another cell in place of the one being typed in, so its index path is noted
  // first and used to find the row again.
  const auto field = delegate_->activeTextField();
  const auto cell = field ? nearest<UICollectionViewCell>(*field) : nullptr;
  const auto row = cell ? collectionView()->indexPath(*cell) : std::nullopt;
  reloadData();
  if (!row) return;
  // Waits for a later turn of the main queue, so that the reload can bring in its cells first. If
  // the row is gone by then, nothing takes the focus.
  DispatchQueue::main().async(weakly(this, [row](AccountViewController& self) {  // whoever was typing goes on
    if (const auto cell = self.collectionView()->cellForItem(*row)) cell->becomeFirstResponder();
  }));
}

void AccountViewController::tappedDoneButton() { dismiss(true); }

// What the presenter asks for

void AccountViewController::showLoading() {
  // Covers the page only while it has no sections. A later load leaves the rows in sight and takes
  // away an overlay from before, such as an error.
  setOverlayViewController(presenter_->numberOfSections() == 0 ? make<KULoadingViewController>() : nullptr);
}
void AccountViewController::hideLoading() { setOverlayViewController(nullptr); }

void AccountViewController::show(Ref<Error> updateError) {
  const auto retry = weakly(presenter_.get(), [](AccountPresenter& presenter) { presenter.reload(true); });
  setOverlayViewController(make<OverlayViewController>(make<ErrorShieldView>(std::move(updateError), retry)));
}

void AccountViewController::perform(Ref<Action> action, Any sender) {
  runAction(std::move(action), std::move(sender), *view());
}

void AccountViewController::reloadData() {
  UIView::performWithoutAnimation([this] { collectionView()->reloadData(); });
}
void AccountViewController::reload(NSInteger section) {
  // An index outside the presenter's sections is dropped: with 2 sections, 0 and 1 are reloaded
  // and 2 does nothing.
  if (section < 0 || section >= presenter_->numberOfSections()) return;
  UIView::performWithoutAnimation([&] { collectionView()->reloadSections({section}); });
}

void AccountViewController::setAuthenticating(bool authenticating) {
  // Set before the field gives up the focus, so that whatever this sets off already reads the new
  // state.
  authenticating_ = authenticating;
  if (!authenticating) return activityIndicator_->stopAnimating();
  activityIndicator_->startAnimating();
  // There is no delegate before the view has loaded, and no active field unless someone is typing.
  if (const auto field = delegate_ ? delegate_->activeTextField() : nullptr) field->resignFirstResponder();
}

void AccountViewController::showSignInErrorText(const std::string& text) {
  const auto alert =
      make<UIAlertController>(localizedString("AUTH_SIGNIN_ALERT_TITLE"), text, UIAlertControllerStyle::alert);
  alert->addAction(make<UIAlertAction>(localizedString("ACTION_OK"), UIAlertActionStyle::default_));
  present(alert, true);
}

}
