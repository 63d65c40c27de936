/*
 * Shows a list of titled switches and writes what is changed there back to the sample library.
 * SampleScreens gathers the settings, each with its present state and a callback, and hands them
 * to a SettingsViewController, which fills its cells from them. A change runs from the switch to
 * the cell's callback, then to the controller, which updates its own state before it calls the
 * setting's callback. A tap on a row takes the same path. The number of rows is fixed once the
 * view has loaded.
 */
#include "Host/Settings.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Navigation/PresentedControllers.h"
#include "Host/NowPlayingMark.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UISwitch.h"

namespace Host {
namespace {

const std::string settingRow = "setting";

class SettingCell : public UICollectionViewListCell {
 public:
  void init(CGRect frame) override {
    UICollectionViewListCell::init(frame);
    toggle_ = make<UISwitch>();
    toggle_->addTarget({this, &SettingCell::didChange}, UIControl::Event::valueChanged);
    addSubview(toggle_);
  }
  void show(const Setting& setting, std::function<void(bool isOn)> change) {
    auto content = defaultContentConfiguration();
    content.text = setting.title;
    // The switch is a subview of the cell and no part of the content, so the text has to leave
    // room for its width and the margin beside it.
    content.directionalLayoutMargins.trailing += directionalLayoutMargins().trailing + UISwitch::size.width;
    setContentConfiguration(content);
    toggle_->setAccessibilityLabel(setting.title);
    toggle_->setOn(setting.isOn);
    change_ = std::move(change);
  }
  void toggle() {
    toggle_->setOn(!toggle_->isOn(), true);
    // A state set in code sends no valueChanged, so the change is reported by hand.
    didChange();
  }
  void layoutSubviews() override {
    UICollectionViewListCell::layoutSubviews();
    const auto [width, height] = UISwitch::size;
    const auto x = bounds().width() - directionalLayoutMargins().trailing - width;
    toggle_->setFrame(leadingRect({x, (bounds().height() - height) / 2, width, height}, *this));
    // The content view can be put in after the switch, and would then cover it and take its
    // touches.
    bringSubviewToFront(*toggle_);
  }

 private:
  void didChange() {
    // Calls a copy, since the call may lead back to show(), which replaces change_.
    if (const auto change = change_) change(toggle_->isOn());
  }

  Ref<UISwitch> toggle_;
  std::function<void(bool isOn)> change_;
};

// Lines stand between the rows, and in a wide window they end with them.
UICollectionLayoutListConfiguration listEndingWith(NSInteger last, const NSCollectionLayoutEnvironment& environment) {
  const bool isWide = environment.traitCollection.horizontalSizeClass == UIUserInterfaceSizeClass::regular;
  UICollectionLayoutListConfiguration list(UICollectionLayoutListConfiguration::Appearance::plain);
  list.itemSeparatorHandler = [=](const IndexPath& row, UIListSeparatorConfiguration lines) {
    // The same inset on both sides in the regular width class; otherwise the trailing one stays as
    // it came in.
    if (isWide) lines.bottomSeparatorInsets.trailing = lines.bottomSeparatorInsets.leading;
    if (row.item() == last) lines.bottomSeparatorVisibility = UIListSeparatorConfiguration::Visibility::hidden;
    return lines;
  };
  return list;
}

}

void SettingsViewController::init(std::string title, std::vector<Setting> settings) {
  settings_ = std::move(settings);
  UIViewController::init();
  setTitle(std::move(title));
}

void SettingsViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  // The last row's index is taken once: two settings give 1, and none give -1, which matches no
  // row. The width class is read from the environment whenever the layout asks for its section.
  const auto layout = make<UICollectionViewCompositionalLayout>(
      [last = NSInteger(settings_.size()) - 1](NSInteger, const NSCollectionLayoutEnvironment& environment) {
        return std::optional(NSCollectionLayoutSection::list(listEndingWith(last, environment), environment));
      });
  list_ = make<UICollectionView>(view()->bounds(), layout);
  list_->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
  list_->setBackgroundColor(UIColor::systemBackground());
  list_->registerCell<SettingCell>(settingRow);
  list_->setDataSource(weak(this));
  list_->setDelegate(weak(this));
  view()->addSubview(list_);
}

void SettingsViewController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  if (const auto size = preferredContentSize(); size != CGSize()) setPreferredModalSize(*this, size);  // of the popover
}

void SettingsViewController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  const auto margin = PageSize::of(*view()).margins();
  list_->setLayoutMargins({0, margin, 0, margin});
}

Ref<UICollectionViewCell> SettingsViewController::cellForItemAt(UICollectionView& view, const IndexPath& indexPath) {
  const auto cell = as<SettingCell>(view.dequeueReusableCell(settingRow, indexPath));
  // The callback holds the controller weakly, since the controller owns the list whose cells keep
  // the callback. The index path stays right because settings are not added, removed or moved.
  cell->show(settings_[std::size_t(indexPath.item())],
             weakly(this, [indexPath](SettingsViewController& self, bool isOn) { self.change(indexPath, isOn); }));
  return cell;
}

void SettingsViewController::change(const IndexPath& indexPath, bool isOn) {
  auto& setting = settings_[std::size_t(indexPath.item())];
  // Kept first, so that a cell filled later for this row shows the new state.
  setting.isOn = isOn;
  setting.change(isOn);
}

bool SettingsViewController::shouldSelectItemAt(UICollectionView& view, const IndexPath& indexPath) {
  if (const auto cell = as<SettingCell>(view.cellForItem(indexPath))) cell->toggle();
  // The tap has done its work, so the row is not left selected.
  return false;
}

Setting SampleScreens::setting(const std::string& title, const std::string& name) const {
  // The title is a key for the localized text, the name is the key of the state in the library.
  // The callback shares the library, so it works without this object.
  return {localizedString(title), library_->isOn(name),
          [library = library_, name](bool isOn) { library->setOn(isOn, name); }};
}

Ref<UIViewController> SampleScreens::showSettingsViewController(const std::string& uuid) {
  const auto show = library_->showDetail(uuid);
  if (!show) return nullptr;
  const Setting downloads{
      localizedString("DOWNLOAD_NEW_EPISODES"), library_->downloadsNewEpisodes(show->uuid()),
      [library = library_, show](bool isOn) { library->setDownloadsNewEpisodes(isOn, show->uuid()); }};
  // The show's uuid is part of the name, so that shows keep separate choices.
  return make<SettingsViewController>(
      show->title().value_or(""),
      std::vector{downloads, setting("HIDE_PLAYED_EPISODES", "hidesPlayed." + show->uuid())});
}

Ref<UIViewController> SampleScreens::prototypeUpNextSettingsViewController() {
  const std::vector settings{setting("INCLUDE_NEW_EPISODES", "upNext.new"),
                             setting("INCLUDE_SAVED_EPISODES", "upNext.saved")};
  const auto screen = make<SettingsViewController>(localizedString("UP_NEXT"), settings);
  // For the two settings this is 60 + 44 * 2 = 148 high; viewWillAppear() passes it on.
  screen->setPreferredContentSize({320, 60 + 44 * CGFloat(settings.size())});
  return screen;
}

Ref<UIViewController> SampleScreens::stationSettingsViewController(const std::string& of) {
  const auto stations = library_->stations()->value();
  const auto isMeant = [&](const auto& each) { return each->uuid() == of || of == "newest"; };
  // Searches from the back, and "newest" fits the first station met there: of A, B, C it finds C.
  // With no stations the result is null.
  const auto station = std::ranges::find_if(stations.rbegin(), stations.rend(), isMeant);
  if (station == stations.rend()) return nullptr;
  // Taken from the station found, as the argument may be the word "newest".
  const auto uuid = (*station)->uuid();
  std::vector<Setting> shows;
  for (const auto& show : library_->showsFor(uuid))
    shows.push_back({show.title, show.isInStation, [library = library_, uuid, show = show.uuid](bool isOn) {
                       library->setInStation(isOn, show, uuid);
                     }});
  return make<SettingsViewController>((*station)->title().value_or(""), std::move(shows));
}

Ref<NowPlayingIndicatorInlineProtocol> SampleScreens::makeInlineNowPlayingIndicator() { return make<NowPlayingMark>(); }

}
