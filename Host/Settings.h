// The screens that the interface asks its host for: settings, each a list of switches.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "Host/Names.h"
#include "Host/SampleLibrary.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace Host {

struct Setting {
  std::string title{};
  // The state at the start; the controller keeps its own copy up to date afterwards.
  bool isOn = false;
  // Has to be filled, as it is called unchecked and an empty std::function throws
  // std::bad_function_call.
  std::function<void(bool isOn)> change{};
};

// Serves as data source and delegate of its own list, which has a single section whose item index
// is the index into settings_.
class SettingsViewController : public UIViewController,
                               public UICollectionViewDataSource,
                               public UICollectionViewDelegate {
 public:
  void init(std::string title, std::vector<Setting> settings);
  void viewDidLoad() override;
  void viewWillAppear(bool animated) override;
  void viewWillLayoutSubviews() override;
  NSInteger numberOfSections(UICollectionView&) override { return 1; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return NSInteger(settings_.size()); }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  // The list layout asks for neither headers nor footers, so there is no view to give.
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView&, const std::string&,
                                                            const IndexPath&) override {
    return nullptr;
  }
  bool shouldSelectItemAt(UICollectionView& view, const IndexPath& indexPath) override;  // a row is its switch

 private:
  // Called through the cell's callback once the switch has its new state.
  void change(const IndexPath& indexPath, bool isOn);

  // Cells are filled from these, so they have to follow the switches.
  std::vector<Setting> settings_;
  // Null until viewDidLoad() makes it.
  Ref<UICollectionView> list_;
};

class SampleScreens : public Object, public LibraryViewControllerProviderProtocol {
 public:
  // Comes before the settings screens are asked for, as they use the library unchecked.
  void init(Ref<SampleLibrary> library) { library_ = std::move(library); }
  // Null when the library has no details for the uuid.
  Ref<UIViewController> showSettingsViewController(const std::string& uuid) override;
  Ref<UIViewController> prototypeUpNextSettingsViewController() override;
  Ref<UIViewController> stationSettingsViewController(const std::string& uuid) override;  // or that of the "newest"
  Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() override;

 private:
  Setting setting(const std::string& title, const std::string& name) const;

  Ref<SampleLibrary> library_;
};

}
