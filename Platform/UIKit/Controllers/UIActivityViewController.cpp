/*
 * Lists what can be done with some items and does what is picked: copy them, write a mail, or just
 * note the activity in a log. offeredTypes is worked out afresh for the row count, for each cell
 * and for a tap, so the three agree on which row means what. A tap goes to perform, which first
 * asks each provider for its item for that activity and then passes the results on, as text where
 * they are copied or mailed.
 */
#include "Platform/UIKit/Controllers/UIActivityViewController.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"

namespace CorvinaKit {

namespace {
// Each type in receivedActivities needs an entry, since cellForRowAt reads the one it finds
// without checking for a miss.
constexpr std::pair<UIActivityType, const char*> titles[] = {
    {UIActivityType::copyToPasteboard, "Copy"},
    {UIActivityType::message, "Message"},
    {UIActivityType::mail, "Mail"},
    {UIActivityType::nearbyTransfer, "Send to a Device Nearby"},
    {UIActivityType::addToReadingList, "Add to Reading List"},
    {UIActivityType::assignToContact, "Assign to Contact"},
    {UIActivityType::postToPhotoSite, "Post to Photo Site"},
    {UIActivityType::print, "Print"},
    {UIActivityType::saveToCameraRoll, "Save Image"},
};

std::vector<ActivityLog::Entry>& logEntries() {
  // Never destroyed, so the list can still be used while other statics are torn down at exit.
  static auto& entries = *new std::vector<ActivityLog::Entry>;
  return entries;
}

// The others find no receiver here.
constexpr auto receivedActivities = {UIActivityType::copyToPasteboard, UIActivityType::mail};

// Anything but a URL or a string gives an empty text, which the list version below leaves out.
std::string textOf(const Any& item) {
  if (auto url = item.as<URL>()) return url->absoluteString();
  return item.as<std::string>().value_or("");
}

// One line per item that has text: a URL, "A show" and "" give two lines, with no blank one at the
// end.
std::string textOf(const std::vector<Any>& items) {
  std::vector<std::string> lines;
  for (auto& item : items)
    if (auto text = textOf(item); !text.empty()) lines.push_back(std::move(text));
  return joined(lines, "\n");
}

// The subject is the first item if that is a string, and the body repeats it; if a URL comes
// first, the subject stays empty. Line breaks become CR LF, the form that mailto links use.
void writeMail(const std::vector<Any>& items) {
  const auto subject = items.empty() ? std::nullopt : items.front().as<std::string>();
  const auto body = replacingAll(textOf(items), "\n", "\r\n");
  const auto letter =
      URL::parse("mailto:?subject=" + percentEncoded(subject.value_or(""), "") + "&body=" + percentEncoded(body, ""));
  if (letter) LSApplicationWorkspace::defaultWorkspace().openURL(*letter);
}
}

void UIActivityItemProvider::init(Any placeholderItem) { placeholderItem_ = std::move(placeholderItem); }
Any UIActivityItemProvider::item() { return placeholderItem_; }
std::optional<UIActivityType> UIActivityItemProvider::activityType() const { return activityType_; }
// The type is set only while item() runs, so an override can choose by it; at other times
// activityType() is empty.
Any UIActivityItemProvider::itemFor(UIActivityType type) {
  activityType_ = type;
  auto answer = item();
  activityType_.reset();
  return answer;
}

const std::vector<ActivityLog::Entry>& ActivityLog::performed() { return logEntries(); }
void ActivityLog::add(Entry entry) {
  constexpr std::size_t kept = 100;
  // The log holds at most 100 entries: the 101st pushes out the oldest.
  if (logEntries().size() == kept) logEntries().erase(logEntries().begin());
  logEntries().push_back(std::move(entry));
}
void ActivityLog::reset() { logEntries().clear(); }

void UIActivityViewController::init(std::vector<Any> activityItems) {
  UITableViewController::init(UITableView::Style::plain);
  items_ = std::move(activityItems);
}
void UIActivityViewController::setExcludedActivityTypes(std::vector<UIActivityType> types) {
  excludedActivityTypes_ = std::move(types);
  // Exclusions shift the rows, so a table already shown must be read again; one not yet loaded
  // will ask later anyway.
  if (isViewLoaded()) tableView()->reloadData();
}
std::optional<std::string> UIActivityViewController::titleForActivity(UIActivityType) { return std::nullopt; }

// Takes any type, also one that the list does not offer; whatever is neither copy nor mail ends up
// in the log. The items are returned as they were handed over, with providers replaced by their
// answers.
std::vector<Any> UIActivityViewController::perform(UIActivityType type) {
  std::vector<Any> given;
  for (auto& item : items_) {
    auto provider = item.as<UIActivityItemProvider>();
    given.push_back(provider ? provider->itemFor(type) : item);
  }
  if (type == UIActivityType::copyToPasteboard) {
    // Items without text leave the pasteboard as it was.
    if (const auto text = textOf(given); !text.empty()) UIPasteboard::general().setString(text);
  } else if (type == UIActivityType::mail) {
    writeMail(given);
  } else {
    ActivityLog::add({type, given});
  }
  return given;
}

// The list.

std::vector<UIActivityType> UIActivityViewController::offeredTypes() const {
  std::vector<UIActivityType> types = receivedActivities;
  // The order stays: copy is row 0 and mail row 1, but with copy excluded mail moves up to row 0.
  std::erase_if(types, [&](auto type) {
    return std::ranges::find(excludedActivityTypes_, type) != excludedActivityTypes_.end();
  });
  return types;
}

void UIActivityViewController::viewDidLoad() {
  UITableViewController::viewDidLoad();
  constexpr CGFloat width = 320, height = 480;
  auto table = tableView();
  table->setBackgroundColor(UIColor::systemBackground());
  table->setFrame({0, 0, width, height});
  // The rows have to be laid out at the final width before contentSize gives their height; the 480
  // serves only for measuring.
  table->layoutIfNeeded();
  setPreferredContentSize({width, table->contentSize().height});
}
NSInteger UIActivityViewController::numberOfRowsInSection(UITableView&, NSInteger) {
  return static_cast<NSInteger>(offeredTypes().size());
}
Ref<UITableViewCell> UIActivityViewController::cellForRowAt(UITableView&, const IndexPath& indexPath) {
  auto type = offeredTypes()[static_cast<std::size_t>(indexPath.row())];
  auto own = std::find_if(std::begin(titles), std::end(titles), [&](auto& each) { return each.first == type; });
  auto cell = make<UITableViewCell>(UITableViewCell::Style::default_, "");
  // A title from a subclass wins over the built-in one.
  cell->textLabel()->setText(titleForActivity(type).value_or(systemText(own->second)));
  return cell;
}
void UIActivityViewController::didSelectRowAt(UITableView&, const IndexPath& indexPath) {
  perform(offeredTypes()[static_cast<std::size_t>(indexPath.row())]);
  dismiss(true);
}

}
