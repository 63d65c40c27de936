#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UICollectionViewController.h"

namespace CorvinaKit {

class UICollectionViewDataSource;
class UICollectionViewDelegate;

namespace CorvinaStoreUI {

// The base of store pages that aren't made of shelves. Deselects everything when the app comes back.
class StoreCollectionViewController : public UICollectionViewController {
 public:
  void init(Ref<UICollectionViewLayout> layout);
  const Ref<UIViewController>& overlayViewController() const { return overlayViewController_; }  // covers the page
  void setOverlayViewController(Ref<UIViewController> controller);
  bool prefersLargeTitle() const { return prefersLargeTitle_; }
  void setPrefersLargeTitle(bool prefers);

  void viewDidLoad() override;
  void viewDidAppear(bool animated) override;
  void viewWillDisappear(bool animated) override;
  UIInterfaceOrientationMask supportedInterfaceOrientations() const override;

 protected:
  // Makes them those of the collection view, which doesn't own them.
  void setCollectionViewDelegate(Ref<UICollectionViewDelegate> delegate);
  void setCollectionViewDataSource(Ref<UICollectionViewDataSource> dataSource);

 private:
  void updateLargeTitle();
  void applicationDidBecomeActive();

  Ref<UIViewController> overlayViewController_;
  bool prefersLargeTitle_ = false;
  Ref<UICollectionViewDelegate> collectionViewDelegate_;
  Ref<UICollectionViewDataSource> collectionViewDataSource_;
};

}

}
