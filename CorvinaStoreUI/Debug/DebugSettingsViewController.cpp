/*
 * Shows a table whose rows are either switches kept in user defaults or actions to run. Sections
 * given to init come first; a metrics recorder or a provider of test cases may add more behind
 * them. A switch just writes its key, then the change notification reloads the table and each row
 * reads its state back. The defaults are thus the only place where a switch's state is kept, and
 * changes made elsewhere show up too.
 */
#include "CorvinaStoreUI/Debug/DebugSettingsViewController.h"

#include <map>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "CorvinaStoreUI/Debug/DebugActionsProvider.h"
#include "CorvinaStoreUI/Debug/MXEventDebugControllerGenerator.h"
#include "CorvinaStoreUI/Pages/Orientations.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UISwitch.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Observing, reading and writing all pick the store here, so a switch reads back from where it was
// written.
Ref<NSUserDefaults> debugDefaults(DebugSettingsViewController::UserDefaultsSource source) {
  return source == DebugSettingsViewController::UserDefaultsSource::standard ? NSUserDefaults::standard()
                                                                             : settingsUserDefaults();
}

}

// Only the host is compared; scheme, path and query make no difference.
bool DebugSettingsViewController::isActivation(const URL& url) { return url.host() == "debugmenu"; }

void DebugSettingsViewController::init(std::vector<Section> settings) {
  UITableViewController::init(UITableView::Style::grouped);
  settings_ = std::move(settings);
  setTitle("Debug");
  navigationItem()->setRightBarButtonItem(make<UIBarButtonItem>(
      UIBarButtonSystemItem::done, TargetAction(this, &DebugSettingsViewController::dismissFrom)));
}

void DebugSettingsViewController::dismissFrom() { dismiss(true); }

void DebugSettingsViewController::viewDidLoad() {
  UITableViewController::viewDidLoad();
  // Rows may come from either store, so both are watched.
  for (const auto source : {UserDefaultsSource::standard, UserDefaultsSource::settings})
    NotificationCenter::defaultCenter().addObserver(this, &DebugSettingsViewController::userDefaultsDidChange,
                                                    NSUserDefaultsDidChangeNotification, debugDefaults(source).get());
}
void DebugSettingsViewController::userDefaultsDidChange() {
  // Defaults may change on any thread, but the table belongs to the main one. The reload also
  // waits until the code that made the change is done, and is dropped if the controller is gone by
  // then.
  DispatchQueue::main().async(weakly(this, [](DebugSettingsViewController& self) { self.tableView()->reloadData(); }));
}

UIInterfaceOrientationMask DebugSettingsViewController::supportedInterfaceOrientations() const {
  return pageOrientations(traitCollection());
}

// Sections that depend on others.

void DebugSettingsViewController::add(Section section) {
  settings_.push_back(std::move(section));
  // Asking for the table would load the view too early. A table loaded later reads all sections
  // anyway.
  if (isViewLoaded()) tableView()->reloadData();
}

void DebugSettingsViewController::setDebugMetricsRecorder(Ref<InMemoryMetricsRecorder> recorder) {
  debugMetricsRecorder_ = std::move(recorder);
  // The recorder is kept in every build, but only internal ones offer the row that shows its
  // events.
  if (MCRBuildTypeGetCurrent() == MCRBuildTypeInternal)
    add({"Metrics", {Action{"Show Metrics Events", &DebugSettingsViewController::showMetricsEvents}}});
}
void DebugSettingsViewController::showMetricsEvents() {
  // The events are fetched at the tap, so the list includes those recorded since the recorder was
  // set.
  if (debugMetricsRecorder_) show(MXEventDebugControllerGenerator(debugMetricsRecorder_->events()).viewController());
}

void DebugSettingsViewController::setDebugActionsProvider(Weak<DebugActionsProvider> provider) {
  // The provider is needed just for this call, as the actions below hold their test cases
  // themselves.
  const auto host = provider.lock();
  if (!host || !MCRBuildTypeIsAnyOf({MCRBuildTypeDebug, MCRBuildTypeInternal})) return;
  std::map<std::string, Section> sections;  // by the identifier of the category
  for (const auto& testCase : host->debugTestCases()) {
    const auto category = testCase->category();
    // The first case of a category creates its section and sets the title; later ones join it.
    // Cases with the identifiers b, a, b give section a with one row, then b with two.
    auto& section = sections.try_emplace(category.identifier, Section{category.title}).first->second;
    section.items.push_back(Action{testCase->title(), [testCase](auto&) { testCase->run(); }});
  }
  // The map runs in the order of the identifiers, whatever order the provider lists its cases in.
  for (auto& [identifier, section] : sections) add(std::move(section));
}

// The table.

const DebugSettingsViewController::Setting& DebugSettingsViewController::setting(const IndexPath& indexPath) const {
  // Expects a path within the counts that the table is given below.
  return settings_[indexPath.section()].items[indexPath.row()];
}
NSInteger DebugSettingsViewController::numberOfSections(UITableView&) { return settings_.size(); }
NSInteger DebugSettingsViewController::numberOfRowsInSection(UITableView&, NSInteger section) {
  return settings_[section].items.size();
}
std::optional<std::string> DebugSettingsViewController::titleForHeaderInSection(UITableView&, NSInteger section) {
  return settings_[section].title;
}
std::optional<std::string> DebugSettingsViewController::titleForFooterInSection(UITableView&, NSInteger section) {
  return settings_[section].footerText;
}

// Only builds the cell; willDisplay fills it, whether new or reused. The separate identifiers keep
// a cell with a switch from coming back for an action row.
Ref<UITableViewCell> DebugSettingsViewController::cellForRowAt(UITableView& table, const IndexPath& indexPath) {
  const bool isSwitch = std::holds_alternative<BoolSetting>(setting(indexPath));
  const std::string identifier = isSwitch ? "Bool Setting Cell" : "Action Cell";
  if (const auto cell = table.dequeueReusableCell(identifier)) return cell;
  const auto cell = make<UITableViewCell>(UITableViewCell::Style::default_, identifier);
  if (!isSwitch) return cell;
  const auto control = make<UISwitch>();
  // The target isn't told a row, because the cell may serve another one by the time the switch is
  // used.
  control->addTarget({this, &DebugSettingsViewController::takeNewBoolValueFrom}, UIControl::Event::valueChanged);
  cell->setSelectionStyle(UITableViewCell::SelectionStyle::none);
  cell->setAccessoryView(control);
  return cell;
}

void DebugSettingsViewController::willDisplay(UITableView&, const Ref<UITableViewCell>& cell,
                                              const IndexPath& indexPath) {
  const auto label = cell->textLabel();
  match(
      setting(indexPath),
      [&](const Action& action) {
        label->setText(action.title);
        // Set in both cases, since a reused cell may still have the tint of its last row.
        label->setTextColor(action.tintColor ? Theme::appTintColor() : UIColor::label());
      },
      [&](const BoolSetting& setting) {
        label->setText(setting.title);
        // A missing value differs from a stored 0: the first falls back to the default, the second
        // is off even if the default is on.
        const auto stored = debugDefaults(setting.source)->number(setting.key);
        const auto control = as<UISwitch>(cell->accessoryView());
        // Each change reloads the table, where cells change their rows: nothing may slide.
        control->setOn(stored ? *stored != 0 : setting.defaultValue);
        control->setAccessibilityLabel(setting.title);
      });
}

void DebugSettingsViewController::takeNewBoolValueFrom(UISwitch* control) {
  // Finds the row that the switch stands in now. If its cell is no longer in the table there is no
  // row, and nothing is stored.
  const auto cell = nearest<UITableViewCell>(*control);
  const auto indexPath = cell ? tableView()->indexPath(*cell) : std::nullopt;
  if (!indexPath) return;
  if (const auto* changed = std::get_if<BoolSetting>(&setting(*indexPath)))
    debugDefaults(changed->source)->set(changed->key, control->isOn());
}

std::optional<IndexPath> DebugSettingsViewController::willSelectRowAt(UITableView&, const IndexPath& indexPath) {
  // Returning no path keeps rows with a switch from being selected.
  return std::holds_alternative<Action>(setting(indexPath)) ? std::optional(indexPath) : std::nullopt;
}
void DebugSettingsViewController::didSelectRowAt(UITableView& table, const IndexPath& indexPath) {
  // Runs a copy of the handler: an action may add a section, and when settings_ grows the original
  // can be moved away while it runs.
  if (const auto* action = std::get_if<Action>(&setting(indexPath))) std::function(action->onSelect)(*this);
  table.deselectRow(indexPath, true);
}

}
