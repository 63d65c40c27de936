// Shows the item that a context menu belongs to above that menu, large and with its artwork.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/ContextMenuPreview.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class ContextMenuPreviewViewController : public UIViewController {
 public:
  void init(ContextMenuPreview preview, Ref<ArtworkLoader> artworkLoader);  // the loader is its own
  const Ref<UIView>& lockupView() const { return lockupView_; }

  void loadView() override;
  void viewWillLayoutSubviews() override;
  void viewWillAppear(bool animated) override;
  void viewDidDisappear(bool animated) override;

 private:
  CGSize makeLockupView(const EpisodePreview& episode);  // they answer the size that it needs,
  CGSize makeLockupView(const LargeLockupPreview& lockup);  // width 0: whatever the menu gives it

  ContextMenuPreview preview_{};
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<UIView> lockupView_{};
};

}

}
