// Says what the app is busy with, and dims the screen behind it, until whoever is busy takes it away.
#pragma once

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDController.h"

namespace CorvinaKit {

class UIActivityIndicatorView;
class UILabel;

namespace CorvinaStoreUI {

class ShadowView;

class HUDLoadingController : public HUDController, public LoadingActionController {
 public:
  void init(LoadingConfiguration configuration);
  LoadingAction::ViewToken viewToken();
  void hide() override { hideAfter(0); }
  void update(LoadingConfiguration configuration) override;  // with a delay it goes by itself
  void viewDidLoad() override;

 protected:
  void setShown(bool isShown) override;

 private:
  void showConfiguration();

  LoadingConfiguration configuration_;
  Ref<ShadowView> shadowView_;
  Ref<UIActivityIndicatorView> indicator_;
  Ref<UILabel> label_;
};

}

}
