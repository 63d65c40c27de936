#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Models/HMSDialogRequest.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit {

namespace MercatorKit {
class MetricsController;
}

namespace CorvinaStoreUI {

struct ShelfCell;

// A message of the store among the rows of a list. Its controller belongs to the page while the row is on it.
class HMSBannerCell : public UICollectionViewListCell,
                      public TypedShelfUIKitCell<HMSDialogRequest>,
                      public HMSUIMessageViewControllerDelegate {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<HMSDialogRequest>& request) override;  // the same one again keeps its state
  const Ref<HMSUIMessageViewController>& messageViewController() const { return messageViewController_; }
  void didMoveToWindow() override;

  void didSelectAction(UIViewController& controller, Ref<HMSDialogRequest> originalRequest,
                       std::optional<std::string> selectedActionIdentifier) override;
  void enqueueEvent(UIViewController& controller, const JSON& fields, std::optional<std::string> topic) override;

 private:
  void joinPage();
  void removeMessage();

  Ref<MetricsController> metricsController_{};
  Ref<HMSDialogRequest> hmsDialogRequest_{};
  Ref<HMSUIMessageViewController> messageViewController_{};
};

}

}
