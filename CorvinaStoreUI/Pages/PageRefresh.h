// Refreshes a page whose presenter can: when it is pulled, by the command of the menu bar, and by a key.
#pragma once

#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UICollectionView;
class UICommand;

namespace CorvinaStoreUI {

class PageRefresh : public Object {
 public:
  void init(Ref<RefreshablePresenter> presenter);  // null: the page is never refreshed
  void pageDidLoad(const Ref<UICollectionView>& page);
  void pageWillDisappear();

  bool isOffered() const { return state() != RefreshControls::none; }
  void start();  // unless it is refreshed already
  void name(UICommand& command) const;

 private:
  RefreshControls state() const;
  void show(RefreshControls state);

  Ref<RefreshablePresenter> presenter_;
  Weak<UICollectionView> page_;
  Combine::AnyCancellable states_;
};

}

}
