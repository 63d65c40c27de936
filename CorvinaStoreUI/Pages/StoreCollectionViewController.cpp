/*
 * A collection view page whose delegate, data source and overlay can be set before its view
 * exists. The setters keep them in members and apply delegate and data source at once if there is
 * a collection view; otherwise viewDidLoad() does it. It also decides on the large title and the
 * orientations, and clears the selection when the app becomes active while the page is on screen.
 */
#include "CorvinaStoreUI/Pages/StoreCollectionViewController.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Containers.h"
#include "CorvinaStoreUI/Pages/Orientations.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"

namespace CorvinaKit::CorvinaStoreUI {

void StoreCollectionViewController::init(Ref<UICollectionViewLayout> layout) {
  UICollectionViewController::init(std::move(layout));
  navigationItem()->setSupportsTwoLineLargeTitles(true);
  // Applies the initial preference, which no setter has announced.
  updateLargeTitle();
}

void StoreCollectionViewController::setPrefersLargeTitle(bool prefers) {
  prefersLargeTitle_ = prefers;
  updateLargeTitle();
}
void StoreCollectionViewController::updateLargeTitle() {
  // Names always or never outright, because UIKit's automatic mode would take over the choice of
  // the page before.
  navigationItem()->setLargeTitleDisplayMode(prefersLargeTitle_ ? UILargeTitleDisplayMode::always
                                                                : UILargeTitleDisplayMode::never);
}

void StoreCollectionViewController::setCollectionViewDelegate(Ref<UICollectionViewDelegate> delegate) {
  // Stored in any case: the member is what viewDidLoad() reads, and it holds the delegate for as
  // long as the controller needs it.
  collectionViewDelegate_ = std::move(delegate);
  if (collectionView()) collectionView()->setDelegate(collectionViewDelegate_);
}
void StoreCollectionViewController::setCollectionViewDataSource(Ref<UICollectionViewDataSource> dataSource) {
  collectionViewDataSource_ = std::move(dataSource);
  if (collectionView()) collectionView()->setDataSource(collectionViewDataSource_);
}

void StoreCollectionViewController::setOverlayViewController(Ref<UIViewController> controller) {
  ViewControllerContainment::replace(overlayViewController_, std::move(controller), *this);
}

void StoreCollectionViewController::viewDidLoad() {
  UICollectionViewController::viewDidLoad();
  if (collectionViewDelegate_) collectionView()->setDelegate(collectionViewDelegate_);
  if (collectionViewDataSource_) collectionView()->setDataSource(collectionViewDataSource_);
  // Comes after the base class has loaded the collection view, so an overlay set earlier finds a
  // view to go into.
  ViewControllerContainment::add(overlayViewController_, *this);
}

void StoreCollectionViewController::viewDidAppear(bool animated) {
  UICollectionViewController::viewDidAppear(animated);
  // Paired with the removal in viewWillDisappear(), so that covered pages don't react and a page
  // that appears again isn't registered twice.
  NotificationCenter::defaultCenter().addObserver(this, &StoreCollectionViewController::applicationDidBecomeActive,
                                                  ZTApplicationDidBecomeActiveNotification);
}
void StoreCollectionViewController::viewWillDisappear(bool animated) {
  UICollectionViewController::viewWillDisappear(animated);
  NotificationCenter::defaultCenter().removeObserver(this, ZTApplicationDidBecomeActiveNotification);
}
// Runs only between appearing and disappearing, when the collection view is loaded, so it isn't
// checked for null.
void StoreCollectionViewController::applicationDidBecomeActive() { collectionView()->deselectAllItems(true); }

UIInterfaceOrientationMask StoreCollectionViewController::supportedInterfaceOrientations() const {
  return pageOrientations(traitCollection());
}

}
