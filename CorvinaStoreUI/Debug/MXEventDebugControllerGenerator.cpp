/*
 * Builds tables through which recorded metrics events can be browsed. The generator looks through
 * all events for common and timing keys, makes a MetricsEvent of each and gives them to the list
 * of events. Selecting one pushes a table of its fields in three sections, from which arrays and
 * objects open further tables. Data is handed down by value, so a table owns what it shows and
 * needs neither the generator nor the recorded list afterwards.
 */
#include "CorvinaStoreUI/Debug/MXEventDebugControllerGenerator.h"

#include <array>
#include <string>
#include <utility>

#include "CorvinaStoreUI/Debug/MetricsEvent.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Collections/UITableViewController.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// A cell may have no detail label, depending on its style, and the detail is then dropped.
Ref<UITableViewCell> metricsCell(UITableViewCell::Style style, const std::string& title,
                                 const std::string& detail = {}) {
  const auto cell = make<UITableViewCell>(style);
  cell->textLabel()->setText(title);
  if (const auto label = cell->detailTextLabel()) label->setText(detail);
  return cell;
}

// The browsing ends here, as rows are not selectable into deeper pages: a nested value is shown as
// its description, such as {"id":7}.
class ArrayViewController : public UITableViewController {
 public:
  void init(JSON array) {
    UITableViewController::init();
    array_ = std::move(array);
  }
  NSInteger numberOfRowsInSection(UITableView&, NSInteger) override { return array_.size(); }
  Ref<UITableViewCell> cellForRowAt(UITableView&, const IndexPath& indexPath) override {
    return metricsCell(UITableViewCell::Style::default_, describe(array_[indexPath.row()]));
  }

 private:
  JSON array_;
};

// Shows an event, or an object nested in one, always with three sections even if some are empty.
class EventViewController : public UITableViewController {
 public:
  void init(MetricsEvent event) {
    UITableViewController::init(UITableView::Style::grouped);
    event_ = std::move(event);
  }
  NSInteger numberOfSections(UITableView&) override { return 3; }
  std::optional<std::string> titleForHeaderInSection(UITableView&, NSInteger section) override {
    // Must keep the order of keys(section) and have as many titles as numberOfSections returns.
    return std::array{"elements", "Timing Elements", "common elements"}[section];
  }
  NSInteger numberOfRowsInSection(UITableView&, NSInteger section) override { return keys(section).size(); }
  Ref<UITableViewCell> cellForRowAt(UITableView&, const IndexPath& indexPath) override {
    const auto& key = keyAt(indexPath);
    const auto value = event_[key];
    const auto cell =
        metricsCell(UITableViewCell::Style::value1, key, value.string() ? *value.string() : value.typeName());
    // MetricsEvent turns plain values into text, so what is no string here is an array or object
    // that can be opened.
    if (!value.string()) cell->setAccessoryType(UITableViewCell::AccessoryType::disclosureIndicator);
    return cell;
  }
  void didSelectRowAt(UITableView&, const IndexPath& indexPath) override {
    const auto value = event_[keyAt(indexPath)];
    if (value.isArray()) show(make<ArrayViewController>(value));
    // Without terms, all fields of a nested object count as elements: {"id":7} puts id in the
    // first section and leaves the others empty.
    if (value.isObject()) show(make<EventViewController>(MetricsEvent(value)));
  }

 private:
  // Returns references into event_, which stay valid until init assigns another event.
  const std::vector<std::string>& keys(NSInteger section) const {
    return section == 0   ? event_.sortedElementKeys()
           : section == 1 ? event_.sortedTimingKeys()
                          : event_.sortedCommonKeys();
  }
  const std::string& keyAt(const IndexPath& indexPath) const { return keys(indexPath.section())[indexPath.row()]; }

  // MetricsEvent has no default constructor, so an empty object fills the place until init.
  MetricsEvent event_{JSON::object()};
};

class EventListViewController : public UITableViewController {
 public:
  void init(std::vector<MetricsEvent> events) {
    UITableViewController::init();
    events_ = std::move(events);
    setTitle("Events");
  }
  NSInteger numberOfRowsInSection(UITableView&, NSInteger) override { return events_.size(); }
  Ref<UITableViewCell> cellForRowAt(UITableView&, const IndexPath& indexPath) override {
    const auto& event = events_[indexPath.row()];
    return metricsCell(UITableViewCell::Style::subtitle, event.eventType(), event.pageContext());
  }
  // Does nothing when the list stands in no navigation controller.
  void didSelectRowAt(UITableView&, const IndexPath& indexPath) override {
    if (const auto stack = navigationController())
      stack->pushViewController(make<EventViewController>(events_[indexPath.row()]), true);
  }

 private:
  std::vector<MetricsEvent> events_;
};

}

MXEventDebugControllerGenerator::MXEventDebugControllerGenerator(const std::vector<JSON>& metrics) {
  TermCollector terms;
  // Has to be finished before the first event is made, as the MetricsEvent constructor groups its
  // keys at once and does not keep the terms.
  terms.collectTermsFrom(metrics);
  std::vector<MetricsEvent> events;
  for (const auto& event : metrics) events.emplace_back(event, terms);
  viewController_ = make<EventListViewController>(std::move(events));
}

}
