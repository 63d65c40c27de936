// The states of a page: its shelves, or what stands in their place.
#include "AppFamily/CorvinaUI/Containers.h"
#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/KestrelUI/KULoadingViewController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"
#include "CorvinaStoreUI/Pages/ErrorShieldView.h"
#include "CorvinaStoreUI/Pages/InformationView.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

// In seconds. An answer that comes sooner replaces the old shelves without a loading view in
// between.
static constexpr TimeInterval delayBeforeLoadingShows = 0.5;

// Moves the page to a new state: ends what the previous one left pending, puts up shelves or an
// overlay, then describes the result for automation.
void AnyModernPageViewController::updateUI(const Content& content) {
  // Any newer state overrules a loading view that still waits for its time. Without this it would
  // come up over shelves that have just arrived.
  if (delayedLoading_) std::exchange(delayedLoading_, nullptr)->cancel();
  // The flag is cleared as it is read, so one set of results is spoken once. This stands before
  // the check for a controller and so doesn't depend on one.
  if (std::exchange(hasNewResults_, false)) sayWhatWasFound(content);
  if (!collectionController_) return;
  // Delayed loading counts as content because the old shelves stay in sight meanwhile.
  const auto showsContent = std::holds_alternative<Content::Loaded>(content.value) ||
                            std::holds_alternative<Content::DelayedLoading>(content.value);
  // Holds what the previous state showed. From loaded through delayed loading to loaded it is true
  // and the change may animate; from loading to loaded it is false, and the shelves just appear.
  const auto replacesContent = std::exchange(showedContent_, showsContent);
  auto allowsScrolling = true;
  match(
      content.value,
      [&](const Content::Failed& failed) {
        cover(make<OverlayViewController>(make<ErrorShieldView>(failed.error, failed.retry)));
      },
      [&](const Content::Information& information) {
        information_ = information.coordinator;
        // Needs information_ from the line before, and gives the coordinator its runner before the
        // view is built from it.
        runActionsOfInformation();
        const auto informationView = make<InformationView>(InformationView::Style::error);
        informationView->apply(*information.coordinator);
        cover(make<OverlayViewController>(make<VerticallyCenteredView>(informationView)));
        allowsScrolling = information.coordinator->allowsScrolling();
      },
      [&](const Content::Loaded& loaded) {
        // The completion captures the render controller itself and not the page, so it doesn't
        // keep the page alive.
        collectionController_->apply(loaded.sections, replacesContent && presenter_->animatesContentChanges(),
                                     [controller = pageRenderController_, contentTypes = loaded.contentTypes] {
                                       if (controller) controller->viewDidUpdate(contentTypes);
                                     });
        setOverlayViewController(nullptr);
      },
      [&](const Content::Loading&) {  // until somebody comes, the page below keeps its place for what is loading
        setOverlayViewController(make<KULoadingViewController>());
        if (isOnScreen_) collectionController_->apply({}, false);
      },
      [&](const Content::DelayedLoading&) {
        // Leaves shelves and overlay as they are for now. The work item refers to the page weakly,
        // so a page that goes away in that half second isn't held by the queue.
        delayedLoading_ = make<DispatchWorkItem>(weakly(this, [](AnyModernPageViewController& self) {
          self.collectionController_->apply({}, true);
          self.setOverlayViewController(make<KULoadingViewController>());
        }));
        DispatchQueue::main().asyncAfter(delayBeforeLoadingShows, delayedLoading_);
      });

  const auto tab = navigationTabIdentifier();
  // Comes after the state has been applied, so that the number of sections is read from the
  // changed collection view.
  setAutomationSemantics(*collectionView(),
                         AutomationSemantics::page(tab ? tab->description() : presenter_->description())
                             .attribute("viewState", content.automationState())
                             .attribute("sections", collectionView()->numberOfSections()));
  collectionView()->setScrollEnabled(allowsScrolling);
}

// Who doesn't see the page hears its first result. If there is none, the page says that itself.
void AnyModernPageViewController::sayWhatWasFound(const Content& content) const {
  const auto* loaded = std::get_if<Content::Loaded>(&content.value);
  if (!loaded) return;
  // Takes the first shelf that begins with a LegacyLockup. Empty shelves and those that begin with
  // another kind of item are passed over, and if none is left nothing is announced.
  for (const auto& shelf : loaded->sections)
    if (const auto first = shelf.items.empty() ? nullptr : as<LegacyLockup>(shelf.items.front()))
      return announce(shelf.header ? shelf.header->title.value_or("") : "", first->title());
}

// For states that have no shelves. These are emptied without animation, as the overlay stands in
// their place.
void AnyModernPageViewController::cover(Ref<UIViewController> overlay) {
  setOverlayViewController(std::move(overlay));
  collectionController_->apply({}, false);
}

void AnyModernPageViewController::runActionsOfInformation() {
  // The coordinator is held weakly, so this does nothing once it is gone.
  if (const auto information = information_.lock()) information->setActionRunner(nearestActionRunner(*this));
}

// The old overlay is taken out as the new one comes in, so there is one at most. Null just removes
// it.
void AnyModernPageViewController::setOverlayViewController(Ref<UIViewController> controller) {
  ViewControllerContainment::replace(overlayViewController_, std::move(controller), *this);
}

void AnyModernPageViewController::apply(const PageHeader& header) {
  navigationBar_.apply(header);
  setInlineHeader({.large = !std::holds_alternative<PageHeader::LargeTitleMedium>(header.value)});
}

void AnyModernPageViewController::setInlineHeader(CollectionController::InlineHeader header) {
  if (inlineHeader_ == header) return;
  inlineHeader_ = std::move(header);
  if (collectionController_) collectionController_->setInlineHeader(inlineHeader_);
}

}
