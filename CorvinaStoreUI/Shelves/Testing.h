// A page of shelves for tests: view provider, delegate and collection controller as a page has them, in a window.
#pragma once

#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Pages/CollectionController.h"
#include "CorvinaStoreUI/Shelves/ShelvesDelegate.h"
#include "CorvinaStoreUI/Shelves/ShelvesViewProvider.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

// Puts a collection of shelves into a visible window and lets a test drive it. Construction places
// the collection's view in the page controller's view, shows the window and sizes the view; after
// that, `show` applies shelves, `scroll` moves them and `turn` changes device. Each of these ends
// in a layout pass, so a test can read frames straight afterwards. The destructor hides the
// window, and the free functions below make content to pass to `show`.
struct ShelvesTestPage {
  explicit ShelvesTestPage(Ref<ModernPagePresenter> pagePresenter = make<ModernPagePresenter>())
      : presenter(std::move(pagePresenter)) {
    delegate->addDefaultScrollCoordinators();
    metrics->impressionsCalculator()->setVisible(true);
    controller->view()->addSubview(view);
    view->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
    window->setRootViewController(controller);
    window->makeKeyAndVisible();
    // The mask only carries later changes of size over, so the view first has to take the bounds
    // that its parent has now that the window is up.
    view->setFrame(controller->view()->bounds());
  }
  ~ShelvesTestPage() { window->setHidden(true); }

  void show(const std::vector<ModernShelf>& shelves) {
    collection->apply(shelves, false);
    window->layoutIfNeeded();
  }
  void scroll(CGFloat to) {
    view->setContentOffset({0, to});
    window->layoutIfNeeded();
  }
  void turn(const Device& device) {
    // The device changes before the frame does, so that the layout for the new size already sees
    // the new device.
    device.becomeCurrent();
    window->setFrame({{}, device.size});
    window->layoutIfNeeded();
  }

  // Members are made in this order, and each uses only those above it: the graph comes before the
  // metrics, provider and delegate, and `collection` comes last because it takes four of the
  // others.
  Ref<ModernPagePresenter> presenter;
  Ref<BaseObjectGraph> graph = startServicesOfTestApp();
  Ref<MetricsController> metrics = make<MetricsController>(graph);
  Ref<ShelvesViewProvider> provider = createViewProvider(presenter, graph);
  Ref<ShelvesDelegate> delegate = createCollectionDelegate(presenter, metrics, graph);
  Ref<UIWindow> window = make<UIWindow>();
  Ref<RecordingPageController> controller = make<RecordingPageController>();
  Ref<UICollectionView> view = make<UICollectionView>();
  Ref<CollectionController> collection = make<CollectionController>(graph, provider, view, delegate);
};

inline ArtworkModel testArtwork(const std::string& name) {  // of the sample catalogue
  return {.urlTemplate = "https://catalogue.example/art/" + name + "/{w}x{h}{c}.{f}",
          .width = 600,
          .height = 600,
          .format = ArtworkFormat::png};
}

// One string serves as identifier, title and metrics id, so a test can find the lockup by any of
// them; without an action it gets a null one.
inline Ref<LegacyLockup> testLockup(const std::string& identifier, Ref<Action> clickAction = {}) {
  const auto lockup = make<LegacyLockup>();
  lockup->setIdentifier(identifier);
  lockup->setTitle(identifier);
  lockup->setOrrinId({identifier});
  lockup->setImpressionMetrics(ImpressionMetrics{.id = {identifier}});
  lockup->setClickAction(std::move(clickAction));
  return lockup;
}

// Its items are "<identifier> 0" and on.
inline ModernShelf testShelf(const std::string& identifier, int items,
                             ModernShelf::ItemPresentation presentation = {}) {
  ModernShelf shelf;
  shelf.identifier = identifier;
  shelf.impressionMetrics = ImpressionMetrics{.id = {identifier}};
  shelf.itemPresentation = presentation;
  // For "a" and 2 the items are "a 0" and "a 1"; a count of zero leaves the shelf empty.
  for (int i = 0; i < items; i++) shelf.items.push_back(testLockup(identifier + " " + std::to_string(i)));
  return shelf;
}

}
