// What a developer can switch and try in the running app. The host may add actions of its own.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/UITableViewController.h"

namespace CorvinaKit {

class NSUserDefaults;
class UISwitch;
class URL;

namespace MercatorKit {
class InMemoryMetricsRecorder;
}

namespace CorvinaStoreUI {

class DebugActionsProvider;

// A table screen that is filled from the list given to init. The recorder and the provider are set
// apart from that list and bring further sections with them.
class DebugSettingsViewController : public UITableViewController {
 public:
  // onSelect gets the screen as its argument, so an action needs no captured reference to it and
  // does not keep it alive.
  struct Action {
    std::string title{};
    std::function<void(DebugSettingsViewController&)> onSelect{};
    bool tintColor = false;
  };
  // Names the store a switch belongs to. The storage tip flag is kept in settings, and a row for
  // it with standard would switch an entry that showStorageTip never writes.
  enum class UserDefaultsSource { standard, settings };
  struct BoolSetting {
    std::string title{}, key{};
    bool defaultValue = false;
    UserDefaultsSource source = UserDefaultsSource::standard;
  };
  using Setting = std::variant<Action, BoolSetting>;
  // An aggregate filled by position: a title and items alone leave footerText empty.
  struct Section {
    std::string title{};
    std::vector<Setting> items{};
    std::optional<std::string> footerText{};
  };

  static bool isActivation(const URL& url);  // it asks for this screen
  // Reads the build type at each call, so that must be set before the list is made.
  static std::vector<Section> makeDefaultSettings();  // most of them only in debug and internal builds
  void init(std::vector<Section> settings);
  void setDebugMetricsRecorder(Ref<InMemoryMetricsRecorder> recorder);  // adds a section in internal builds
  // The weak reference does not keep the provider alive, so the host has to own it. Three cases in
  // two categories, sync and player, give two sections.
  void setDebugActionsProvider(Weak<DebugActionsProvider> provider);  // one for each category, likewise in debug builds

  void viewDidLoad() override;
  UIInterfaceOrientationMask supportedInterfaceOrientations() const override;
  NSInteger numberOfSections(UITableView& table) override;
  NSInteger numberOfRowsInSection(UITableView& table, NSInteger section) override;
  std::optional<std::string> titleForHeaderInSection(UITableView& table, NSInteger section) override;
  std::optional<std::string> titleForFooterInSection(UITableView& table, NSInteger section) override;
  Ref<UITableViewCell> cellForRowAt(UITableView& table, const IndexPath& indexPath) override;
  void willDisplay(UITableView& table, const Ref<UITableViewCell>& cell, const IndexPath& indexPath) override;
  std::optional<IndexPath> willSelectRowAt(UITableView& table, const IndexPath& indexPath) override;
  void didSelectRowAt(UITableView& table, const IndexPath& indexPath) override;

 private:
  const Setting& setting(const IndexPath& indexPath) const;
  void add(Section section);
  void showMetricsEvents();
  void takeNewBoolValueFrom(UISwitch* control);
  void userDefaultsDidChange();
  void dismissFrom();

  std::vector<Section> settings_;
  Ref<InMemoryMetricsRecorder> debugMetricsRecorder_;
};

}

}
