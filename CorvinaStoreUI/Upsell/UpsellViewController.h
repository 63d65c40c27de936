// The page that offers a channel's subscription, or says that one was found. It closes once the offer is bought.
#pragma once

#include <vector>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class ArtworkLoader;
class MetricsController;
class UpsellInformation;
}

namespace CorvinaStoreUI {

class UpsellArtwork;
class UpsellInfoContainerView;

class UpsellViewController : public UIViewController, public ActionRunnerProvider, public PrefersActionRedirection {
 public:
  void init(Ref<UpsellInformation> information, const Ref<BaseObjectGraph>& asPartOf);
  const Ref<UpsellArtwork>& artworkHeader() const { return artworkHeader_; }  // none before the first layout
  // Its plans view is null when the offer confirms a subscription that was found, so check it
  // before use.
  const Ref<UpsellInfoContainerView>& infoContainerView() const { return infoContainerView_; }
  Ref<ActionRunner> actionRunner() override;  // closes the page before most actions

  void viewDidLoad() override;
  void viewDidAppear(bool animated) override;
  void viewWillDisappear(bool animated) override;
  void viewWillLayoutSubviews() override;
  void viewDidLayoutSubviews() override;

 private:
  // Closes the page once the offer's own product is entitled. With the product id "lantern", an
  // announcement of {"another"} leaves the page open, while {"another", "lantern"} closes it, even
  // with another controller presented on top.
  void observePurchases(const Ref<BaseObjectGraph>& graph);
  CGSize formSheetContentSize() const;
  bool isFormSheet() const;
  // Const, so it can only hand a header back. Putting it into artworkHeader_ has to happen outside
  // this method.
  Ref<UpsellArtwork> makeArtworkHeader(SizeClass sizeClass) const;
  void installArtworkHeader(SizeClass sizeClass);
  std::vector<Ref<NSLayoutConstraint>> headerHeight();
  void close();

  Ref<UpsellInformation> upsellInformation_{};
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<MetricsController> metricsController_{};
  // Held for as long as the page lives. An AnyCancellable cancels when it is destroyed, so the
  // subscription to purchases ends with the page.
  Combine::AnyCancellable purchases_{};
  Ref<UpsellArtwork> artworkHeader_{};
  Ref<UpsellInfoContainerView> infoContainerView_{};
  CGSize previousSize_{};
  bool needsArtwork_ = false;
};

}

}
