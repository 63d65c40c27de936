/*
 * Runs an offer page: a picture header above, texts and buttons below, and the ways in which the
 * page closes. The lower part is made once, in viewDidLoad; the header is made in the first layout
 * pass with a width and replaced whenever the width changes. Artwork waits for
 * viewDidLayoutSubviews, when the header's size is settled, with needsArtwork_ carrying the
 * request from one step to the other. Metrics follow the page as it appears and disappears.
 */
#include "CorvinaStoreUI/Upsell/UpsellViewController.h"

#include <algorithm>
#include <set>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaFoundation/PurchaseControllerProtocol.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Upsell/UpsellClickEvent.h"
#include "CorvinaStoreUI/Upsell/UpsellDismissingActionRunner.h"
#include "CorvinaStoreUI/Upsell/UpsellHeaders.h"
#include "CorvinaStoreUI/Upsell/UpsellInfoContainerView.h"
#include "CorvinaStoreUI/Upsell/UpsellShowGridView.h"
#include "CorvinaStoreUI/Upsell/UpsellTitleBar.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIContentSizeCategory.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

// The parameter is moved from at once, so everything after that reads the member. A page for a
// confirmation sheet doesn't watch purchases and isn't closed by them.
void UpsellViewController::init(Ref<UpsellInformation> information, const Ref<BaseObjectGraph>& asPartOf) {
  upsellInformation_ = std::move(information);
  artworkLoader_ = asPartOf->inject<ArtworkLoader>();
  metricsController_ = make<MetricsController>(asPartOf);
  metricsController_->impressionsCalculator()->setVisible(true);
  metricsController_->setPageEnterGate(make<ModernMetricsPageEnterGate>(metricsController_));
  metricsController_->setPage(upsellInformation_);
  UIViewController::init();
  if (!upsellInformation_->isForConfirmationSheet()) observePurchases(asPartOf);
}

void UpsellViewController::observePurchases(const Ref<BaseObjectGraph>& graph) {
  // Closes the page through its presenter, because a dismissal sent to the page itself would
  // remove just what is presented on top of it. Purchases of other products are logged and
  // otherwise ignored.
  const auto close = [](UpsellViewController& page, const std::set<std::string>& products) {
    const auto offered = page.upsellInformation_->productId().value_or("");
    Loggers::purchases().log(LogType::default_, "Got purchase list %s and we're displaying product %s",
                             joined({products.begin(), products.end()}, ","), offered);
    if (!products.contains(offered)) return;
    Loggers::purchases().log(LogType::default_, "A purchase was made for the product we are upselling, dismissing");
    // With whatever the purchase has put on top.
    if (const auto presenter = page.presentingViewController()) presenter->dismiss(true);
  };
  // Delivered on the main thread, since the closure touches the interface, and bound weakly, so
  // that the subscription doesn't keep a closed page alive.
  purchases_ =
      graph->inject<PurchaseControllerProtocol>()->recentlyEntitledProducts().receiveOnMain().sink(weakly(this, close));
}

// The search starts at the next responder, not at the page, which is itself the one answering
// here. The runner holds the page weakly.
Ref<ActionRunner> UpsellViewController::actionRunner() {
  return make<UpsellDismissingActionRunner>(nearestActionRunner(next()), weak(this));
}

// The click is reported before the dismissal, while the page still has its place in the responder
// chain. Without a runner the page closes all the same. A purchase closes the page by another path
// and sends no such event.
void UpsellViewController::close() {
  if (const auto runner = nearestActionRunner(*this))
    runner->send({upsellClickEvent("upsellDismissClickEvent", *upsellInformation_).metricsData()}, strong(this),
                 nullptr);
  dismiss(true);
}

void UpsellViewController::viewDidAppear(bool animated) {
  UIViewController::viewDidAppear(animated);
  metricsController_->handle(PageEvent::appear);
}
void UpsellViewController::viewWillDisappear(bool animated) {
  UIViewController::viewWillDisappear(animated);
  metricsController_->handle(PageEvent::disappear);
}

// Layout. The texts and buttons below take the height that they need, and the picture above has the rest.

CGSize UpsellViewController::formSheetContentSize() const {
  const auto height = upsellInformation_->hasSeveralSubscriptionPlans() ? 697 : 622;
  // The extra 50 points equal the difference between the header heights for a form sheet, 410 and
  // 360, so the covers take nothing from the lower part. With several plans and covers the height
  // is 697 + 50 = 747.
  return {540.0, height + (UpsellShowGridView::isShownFor(*upsellInformation_) ? 50.0 : 0)};
}

// A sheet is compact while the page that presents it is regular. In a narrow split view both are
// compact, and a page that fills a wide window is regular itself; neither counts, nor does a page
// without a presenter.
bool UpsellViewController::isFormSheet() const {
  using SizeClass = UIUserInterfaceSizeClass;
  const auto traits = traitCollection();
  const auto presenter = presentingViewController();
  return traits.userInterfaceIdiom == UIUserInterfaceIdiom::pad && traits.horizontalSizeClass == SizeClass::compact &&
         presenter && presenter->traitCollection().horizontalSizeClass == SizeClass::regular;
}

void UpsellViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  const auto root = view();
  // The margins are fixed here because the lower part is aligned to them. The header ignores them
  // and spans the full width.
  root->setPreservesSuperviewLayoutMargins(false);
  root->setLayoutMargins({0, 24, 0, 24});
  root->setBackgroundColor(Theme::backgroundColor());
  if (traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::pad)
    setPreferredContentSize(formSheetContentSize());
  infoContainerView_ = make<UpsellInfoContainerView>(upsellInformation_);
  addConstrainedSubviews(*root, {infoContainerView_});
  const auto margins = root->layoutMarginsGuide();
  // No top constraint yet: installArtworkHeader ties the top to the header's bottom.
  NSLayoutConstraint::activate({infoContainerView_->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
                                infoContainerView_->trailingAnchor().constraintEqualTo(margins->trailingAnchor()),
                                infoContainerView_->bottomAnchor().constraintEqualTo(root->bottomAnchor())});
}

void UpsellViewController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  const auto [width, height] = view()->bounds().size;
  // Without a width no size class can be chosen, so the header waits for a later pass.
  if (width <= 0) return;
  const SizeClass sizeClass(width);
  constexpr CGFloat leastForLargeText = 420;  // lower, it would push the buttons out of the page
  // Evaluated on every pass, so the limit goes away again when the window grows: a height of 400
  // caps the text size, 420 doesn't.
  infoContainerView_->setMaximumContentSizeCategory(height < leastForLargeText ? UIContentSizeCategory::large
                                                                               : UIContentSizeCategory::unspecified);
  infoContainerView_->follow(sizeClass);
  const auto old = std::exchange(previousSize_, {width, height});
  // From 390 x 844 to 390 x 600 the header stays and just gets its artwork anew; turning to 844 x
  // 390 replaces it, as the choice of header depends on the width.
  if (old.width != width) installArtworkHeader(sizeClass);
  // Adds to the flag instead of assigning it, so a request from installArtworkHeader or an earlier
  // pass isn't lost.
  needsArtwork_ |= old != previousSize_;
}

void UpsellViewController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  // Cleared before the work starts, so a layout pass set off by the artwork doesn't apply it
  // again.
  if (!std::exchange(needsArtwork_, false)) return;
  // The header's own subviews must have their frames before artwork is applied to them.
  artworkHeader_->layoutIfNeeded();
  artworkHeader_->applyArtwork(isFormSheet());
}

// The order is a ranking: editorial artwork wins over a logo, and the size of the page counts only
// when there is neither. Of the last three, width is tested before the small phone.
Ref<UpsellArtwork> UpsellViewController::makeArtworkHeader(SizeClass sizeClass) const {
  const auto header = [&]<class Header>() -> Ref<UpsellArtwork> {
    return make<Header>(upsellInformation_, artworkLoader_, sizeClass);
  };
  if (upsellInformation_->backgroundArtworkIsFromEditorial()) return header.operator()<UpsellEditorialHeader>();
  if (upsellInformation_->logoArtwork()) return header.operator()<UpsellLogoFallbackHeader>();
  if (sizeClass.isWideHorizontal()) return header.operator()<UpsellSquareFallbackHeader>();
  if (Platform::current().isSmallPhone) return header.operator()<UpsellSquareFallbackCompactHeader>();
  return header.operator()<UpsellFallbackCompactHeader>();
}

void UpsellViewController::installArtworkHeader(SizeClass sizeClass) {
  // Removal also drops the constraints that tied the old header to the page and to the lower part;
  // otherwise two headers would compete for the same top edge.
  if (artworkHeader_) artworkHeader_->removeFromSuperview();
  artworkHeader_ = makeArtworkHeader(sizeClass);
  // Each header brings its own title bar, so the handler has to be set again every time.
  artworkHeader_->titleBar()->setDismissHandler(weakly(this, &UpsellViewController::close));
  const auto root = view();
  addConstrainedSubviews(*root, {artworkHeader_});
  // Keeps the close button reachable on a low page: the header may shrink, but not below its bar,
  // and this outranks the heights of picture and plans.
  const auto barIsInside =
      artworkHeader_->bottomAnchor().constraintGreaterThanOrEqualTo(artworkHeader_->titleBar()->bottomAnchor());
  auto constraints = headerHeight();
  constraints.insert(
      constraints.end(),
      {artworkHeader_->leadingAnchor().constraintEqualTo(root->leadingAnchor()),
       artworkHeader_->trailingAnchor().constraintEqualTo(root->trailingAnchor()),
       artworkHeader_->topAnchor().constraintEqualTo(root->topAnchor()), withPriority(barIsInside, upsellBarHeight),
       artworkHeader_->bottomAnchor().constraintEqualTo(infoContainerView_->topAnchor())});
  NSLayoutConstraint::activate(constraints);
  needsArtwork_ = true;
}

// Needs artworkHeader_ to be the new header already, as it tests its type and uses its anchor.
// Priorities below required let the picture shrink when the lower part needs the room.
std::vector<Ref<NSLayoutConstraint>> UpsellViewController::headerHeight() {
  const auto height = artworkHeader_->heightAnchor();
  const auto equals = [&](CGFloat length) {
    return std::vector{withPriority(height.constraintEqualToConstant(length), upsellPictureHeight)};
  };
  const bool hasCovers = UpsellShowGridView::isShownFor(*upsellInformation_);
  if (isMac(traitCollection())) return equals(hasCovers ? 275 : 252);
  // Tested before the type of header, so a compact fallback header in a sheet gets a fixed height
  // as well.
  if (isFormSheet()) return equals(hasCovers ? 410 : 360);
  if (as<UpsellFallbackCompactHeader>(artworkHeader_)) return {};  // a square
  // The limit has the higher priority and wins over the share: a page 844 high gives about 456
  // points, one 1024 high would give 553 and stops at 500.
  return {withPriority(height.constraintEqualTo(view()->heightAnchor(), 0.54), upsellPictureHeight - 1),
          withPriority(height.constraintLessThanOrEqualToConstant(500), upsellPictureHeight)};
}

}
