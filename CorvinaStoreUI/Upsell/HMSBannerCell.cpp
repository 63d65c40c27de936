/*
 * Shows a message request in a list row through a view controller of its own, and serves that
 * controller as delegate for actions and metrics events. applyModel replaces the controller when
 * another request comes, and joinPage ties it to the page's controller or releases it as the row
 * enters or leaves a window. configure has to come before the first event, since events without a
 * metrics controller are dropped.
 */
#include "CorvinaStoreUI/Upsell/HMSBannerCell.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell HMSBannerCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{{ShelfCellListSeparatorMode::Placement::custom(false, false)}},
          .spacingBelow = Dimension{10, UIFontTextStyle::body}};
}

void HMSBannerCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  // The first object graph stays in use; later calls on a reused cell change nothing.
  if (!metricsController_) metricsController_ = make<MetricsController>(objectGraph);
}

void HMSBannerCell::applyModel(const Ref<HMSDialogRequest>& request) {
  const auto old = std::exchange(hmsDialogRequest_, request);
  // The message stays for the same object, or for another with the same identifier. Without
  // identifiers two requests can't be matched, so a different object then brings a new message.
  if (old == request || (old && !request->identifier().empty() && old->identifier() == request->identifier())) return;
  removeMessage();
  messageViewController_ = make<HMSUIMessageViewController>(request);
  messageViewController_->setImageTintColor(UIColor::secondaryLabel());
  messageViewController_->setDelegate(weak(this));
  // Does nothing while the cell is in no window; didMoveToWindow makes up for it.
  joinPage();
  const auto message = messageViewController_->view();
  message->setInsetsLayoutMarginsFromSafeArea(false);
  message->setLayoutMargins({8, 0, 8, 0});  // in line with the rest of the page
  constrainFullSizeSubview(*contentView(), message, true);
}

void HMSBannerCell::joinPage() {
  const auto page = window() ? nearest<UIViewController>(*this) : nullptr;
  // Makes repeated calls harmless. Outside a window page is null, so a controller with a parent
  // goes on to be removed, and one without is left as it is.
  if (!messageViewController_ || messageViewController_->parent() == page) return;
  if (!page) return messageViewController_->removeFromParent();
  page->addChild(messageViewController_);
  messageViewController_->didMove(page);
}

void HMSBannerCell::didMoveToWindow() {
  UICollectionViewListCell::didMoveToWindow();
  joinPage();
}

void HMSBannerCell::removeMessage() {
  // The member is emptied first, so code called during the removal no longer finds the old
  // controller.
  const auto old = std::exchange(messageViewController_, nullptr);
  if (!old) return;
  old->willMove(nullptr);
  old->view()->removeFromSuperview();
  old->removeFromParent();
}

void HMSBannerCell::didSelectAction(UIViewController& controller, Ref<HMSDialogRequest> originalRequest,
                                    std::optional<std::string> selectedActionIdentifier) {
  const auto action = originalRequest->locateAction(selectedActionIdentifier.value_or(""));
  if (!action) return;
  // This request is handled here and returns, so a deep link of its action isn't opened.
  if (originalRequest->identifier() == "removeOlderDownloads")
    return RemoveDownloadsTipProvider::handleRemoveOlderDownloadsAction(*action, strong(&controller));
  if (action->deepLink) UIApplication::shared()->open(*action->deepLink);
}

void HMSBannerCell::enqueueEvent(UIViewController&, const JSON& fields, std::optional<std::string> topic) {
  if (!metricsController_) return;
  MetricsData data{
      .topic = topic.value_or(defaultEventTopic), .fields = fields, .includingFields = {pageFieldsRequest}};
  const auto type = stringAt(fields, "eventType");
  if (type == "impressions") {
    // Replaces the page fields set above instead of adding to them; types other than these two
    // keep them.
    data.includingFields = MetricsEventType::impressions.includingFields;
  } else if (type == "click") {
    data = ClickMetricsEvent{"click", fields, {pageFieldsRequest}}.metricsData();
    // emplace adds a field only where it is missing, so a target that the message names itself is
    // kept.
    data.fields.emplace("targetType", "banner");
    data.fields.emplace("targetId", "");
  }
  metricsController_->record({std::move(data)}, strong(this));
}

}
