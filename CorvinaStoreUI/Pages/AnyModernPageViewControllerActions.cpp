// What can be done with a page: run the actions in it, edit, refresh and filter it.
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "CorvinaStoreUI/Actions/PageActionRunner.h"
#include "CorvinaStoreUI/Controls/FadableNavigationBar.h"
#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"
#include "CorvinaStoreUI/Pages/FilterablePresenterHelper.h"
#include "CorvinaStoreUI/Pages/PageExtensionInternal.h"
#include "CorvinaStoreUI/Pages/PageRefresh.h"
#include "CorvinaStoreUI/Pages/PerformanceTestCase.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"

namespace CorvinaKit::CorvinaStoreUI {

// Makes a new runner on each call that wraps the presenter's runner or, without one, the nearest
// above the page. The search begins at next() because the page is itself a provider and would
// otherwise find itself.
Ref<ActionRunner> AnyModernPageViewController::actionRunner() {
  const auto provider = as<ActionRunnerProvider>(presenter_);
  auto parent = provider ? provider->actionRunner() : nullptr;
  if (!parent) parent = nearestActionRunner(next());

  const auto page = metricsController_->page();
  const auto fields = page ? page->pageMetrics().pageFields : std::nullopt;
  // False if there is no page yet or it has no fields. The value is fixed in the runner, so one
  // obtained before the page model changes keeps the old answer.
  const auto isShared = fields && std::as_const(*fields)["sharedContent"].boolean();
  return make<PageActionRunner>(std::move(parent), metricsController_->impressionsTracker(), isShared,
                                weakly(this, &AnyModernPageViewController::createLocationFields));
}

// Goes from the view to its cell, the cell's index path and the section there. A cell at section
// 2, item 5 gives item fields with index 5 and parent fields with index 2. If a step finds
// nothing, the index falls back to 0 and there is no parent location. Before the page has loaded
// there is no result at all.
std::optional<ChildAndParentLocation> AnyModernPageViewController::createLocationFields(
    const Ref<NativeClickMetricsItem>& item, const Ref<UIView>& view, const Any& sender) const {
  if (!collectionController_) return std::nullopt;
  const auto cell = view ? nearest<UICollectionViewCell>(*view) : nullptr;
  const auto indexPath = cell ? collectionView()->indexPath(*cell) : std::nullopt;
  const auto section = indexPath ? collectionController_->converter().section(*indexPath) : nullptr;
  const auto viewKind = view ? interactionContext(*view).view : InteractionContext::View::other;
  return ChildAndParentLocation{
      item->locationFields(indexPath ? int(indexPath->item()) : 0, sender, viewKind),
      section ? section->generateParentLocationFields(int(indexPath->section())) : std::nullopt};
}

void AnyModernPageViewController::perform(const PerformanceTestCase& testCase,
                                          const Ref<PerformanceTestRunner>& runner) {
  constexpr TimeInterval timeToSettle = 3;
  // Gives the page three seconds to come to rest before measuring. The strong reference keeps it
  // alive that long, even if it is closed meanwhile.
  DispatchQueue::main().asyncAfter(timeToSettle, [page = strong(this), testCase, runner] {
    if (!page->collectionView()) return runner->fail(testCase, "Collection view missing");
    performTest(page->collectionView(), testCase, *runner);
  });
}

// Called from viewDidLoad, so an editing state that was set earlier reaches the collection view
// now. Removing duplicates matters because setEditing sends its value back to this same subject.
void AnyModernPageViewController::observeEditing() {
  const auto editable = as<EditablePresenter>(presenter_);
  if (!editable) return;
  editable->editing()
      ->removeDuplicates()
      .sink(weakly(this, [](AnyModernPageViewController& self, bool isEditing) { self.setEditing(isEditing, true); }))
      .store(subscriptions_);
}

void AnyModernPageViewController::setEditing(bool editing, bool animated) {
  UICollectionViewController::setEditing(editing, animated);
  const auto edit = [&] {
    if (collectionView()) collectionView()->setEditing(editing);  // else as soon as it is loaded
  };
  if (animated) {
    edit();
  } else {
    // The collection view's setEditing has no parameter for animation, so it is suppressed around
    // the call.
    UIView::performWithoutAnimation(edit);
  }
  const auto editable = as<EditablePresenter>(presenter_);
  // Sends differences only, which ends the circle. If the user stops editing while the subject
  // holds true, false is sent and comes back through observeEditing; the second call finds the
  // values equal and sends nothing.
  if (editable && editable->editing()->value() != editing) editable->editing()->send(editing);
}

std::vector<UIKeyCommand> AnyModernPageViewController::keyCommands() {
  if (!refresh_->isOffered()) return UICollectionViewController::keyCommands();
  return {{"r", KeyModifiers::command, {refresh_.get(), &PageRefresh::start}}};
}

bool AnyModernPageViewController::canPerformAction(const Selector& action, Object* sender) {
  // The same isOffered decides here, in keyCommands and in validate, so the menu item and the key
  // agree. If it says no, the base class answers.
  if (action == MenuSelectors::refreshCommand && refresh_->isOffered()) return true;
  return UICollectionViewController::canPerformAction(action, sender);
}
void AnyModernPageViewController::performAction(const Selector& action, Object* sender) {
  if (action == MenuSelectors::refreshCommand) return refresh_->start();
  UICollectionViewController::performAction(action, sender);
}
void AnyModernPageViewController::validate(UICommand& command) {
  if (command.action() == MenuSelectors::refreshCommand && refresh_->isOffered()) return refresh_->name(command);
  UICollectionViewController::validate(command);
}

void AnyModernPageViewController::setUpPageExtensions() {
  for (const auto& extension : presenter_->pageExtensions())
    extensionHelpers_.push_back(makeExtensionHelper(extension, *this));
  // The handler disregards the delivered value and reads the presenter again, so viewWillAppear
  // and viewWillDisappear can call it as well.
  if (const auto filterable = as<FilterablePresenter>(presenter_))
    observe(filterable->isFilterVisible(), &AnyModernPageViewController::updateFilters);
}

// The Mac's button stands in a bar that other pages share: it comes and goes with the page.
void AnyModernPageViewController::updateFilters() {
  const auto filterable = as<FilterablePresenter>(presenter_);
  if (!filterable || !isViewLoaded()) return;
  const auto areVisible = filterable->isFilterVisible()->value();
  if (!CorvinaUI::isMac(traitCollection())) {
    // The navigation item belongs to this page alone, so the helper can stay when the page leaves
    // and being on screen plays no part.
    if (!filterHelper_) filterHelper_ = make<NavigationItemFilterablePresenterHelper>(filterable, *navigationItem());
    return areVisible ? filterHelper_->show() : filterHelper_->hide();
  }
  const auto controller = navigationController();
  const auto bar = controller ? as<FadableNavigationBar>(controller->navigationBar()) : nullptr;
  if (!bar) return;
  const auto showsButton = areVisible && isOnScreen_;
  // Nothing to do if the button already stands as wanted. On appearing, true meets a null helper
  // and one is made; a second call changes nothing; on leaving, false meets a helper, which is
  // released, and the buttons are removed.
  if (showsButton == (filterHelper_ != nullptr)) return;
  filterHelper_ = showsButton ? make<FadableNavigationBarFilterablePresenterHelper>(filterable, bar) : nullptr;
  if (!showsButton) removeFilterButtons(*bar);
}

bool AnyModernPageViewController::shouldScrollToTop(bool isAtTop) {
  const auto handler = as<NavigationHandlingController>(presenter_);
  // Without a presenter that decides, the page scrolls unless it is at the top already.
  return handler ? handler->shouldScrollToTop(isAtTop) : !isAtTop;
}

void AnyModernPageViewController::handleNavigationPop(bool willScrollToTop) {
  if (const auto handler = as<NavigationHandlingController>(presenter_))
    return handler->handleNavigationPop(willScrollToTop);
  // Does nothing if a scroll to the top follows anyway. The look at the first item guards an empty
  // page, since a collection view must not be asked to scroll to an item it does not have.
  if (willScrollToTop || !collectionController_ || !collectionController_->converter().item(IndexPath(0, 0))) return;
  collectionView()->scrollToItem(IndexPath(0, 0), UICollectionView::ScrollPosition::none, true);
}

}
