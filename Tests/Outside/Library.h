// The listener's library: follows shows, and keeps each as the store has described it.
#pragma once

#include <AppFamily/MercatorKit/Models/StationDetail.h>
#include <AppFamily/MercatorKit/Services/RecordingServices.h>
#include <AppFamily/MercatorKit/Store/StoreDataProvider.h>
#include <AppFamily/Services/ACAccountStore.h>
#include <Platform/Foundation/DispatchQueue.h>
#include <Platform/Foundation/NSUserDefaults.h>
#include <Platform/Foundation/Text.h>
#include <Platform/UIKit/Controls/UIMenu.h>

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace Podcasts {

using namespace CorvinaStoreUI;
// The app may have classes of these names, too.
using CorvinaStoreUI::Any, CorvinaStoreUI::Error, CorvinaStoreUI::JSON, CorvinaStoreUI::Object, CorvinaStoreUI::URL;

class Library : public RecordingLibrary {
 public:
  void init() {
    RecordingLibrary::init();
    account_ = ACAccountStore::changes().sink([this](const auto&) { accountDidChange(); });
    accountDidChange();
  }

  // What buttons and menus ask for.
  Later<bool> subscribe(std::optional<URL>, std::optional<OrrinId> show, std::optional<std::string>, bool,
                        bool) override {
    if (!show) return answered(false);  // a feed that isn't in the store
    const auto& number = show->stringValue;
    return keep(number, known_.try_emplace(number, JSON{{"orrinId", number}}).first->second);
  }
  Later<bool> unfollow(const std::string& number) override { return keep(number, nullptr); }
  Ref<UIMenuElement> menuOf(const OrrinId& show) {
    if (!shows_.contains(show.stringValue))
      return make<UIAction>("Follow", [=, this](UIAction&) { subscribe({}, show, {}, false, false); });
    return make<UIAction>("Unfollow", [=, this](UIAction&) { unfollow(show.stringValue); });
  }

  // The pages under library://, such as library://shows. Without shelves they say that they are empty.
  JSONObject page(const URL& url) const {
    const auto address = withoutQuery(url).absoluteString();
    const auto title = titles.find(address);
    std::string term;  // that is searched for in the library
    for (const auto& [key, value] : url.queryItems().value_or(std::vector<QueryItem>()))
      if (key == "term") term = value.value_or("");
    std::vector<JSON> items;
    for (const auto& show : shows_)
      if (hasWords(searchableText(stringAt(show, "title").value_or("")), term)) items.push_back(show);
    if (title == titles.end() || items.empty()) return {{"id", address}, {"shelves", JSON::array()}};
    const JSON shelf{{"identifier", "shows"}, {"itemKind", "largeLockup"}, {"items", items}};
    return {{"id", address}, {"title", title->second}, {"shelves", JSON::array({shelf})}};
  }
  void learn(const URL& address, const JSONObject& page) {  // how lists show its shows, and who may hear its episodes
    for (const auto& shelf : page["shelves"])
      for (const auto& item : shelf["items"]) {
        const auto number = stringAt(item, "orrinId");
        if (number && item.contains("icon")) known_[*number] = item;
        const auto offered = stringAt(item["followAction"]["podcastOffer"], "orrinId");
        if (offered) known_.try_emplace(*offered, fromHeader(*offered, item, address));
        for (const auto* episode : {&item, &item["episodeToPlay"]})
          if (const auto state = stringAt(*episode, "episodeEntitlementState"))
            entitlements_[stringAt(*episode, "orrinId").value_or("")] = *state;
      }
  }
  bool isForSubscribers(const OrrinId& episode) const {
    return stringAt(entitlements_, episode.stringValue) == "notEntitled";
  }
  const Ref<Combine::PassthroughSubject<URL>>& changes() const { return changes_; }

 private:
  static inline const std::map<std::string, std::string> titles{
      {"library://listen", "Listen Now"},   {"library://library", "Library"},
      {"library://shows", "Shows"},         {"library://recentlyUpdated", "Recently Updated"},
      {"library://search/hints", "Search"}, {"library://search/results", "Search"}};

  // A show's own page describes it in its header, in other words than lists do.
  static JSON fromHeader(const std::string& number, const JSON& header, const URL& page) {
    const JSON open{{"type", "FlowAction"}, {"page", "page"}, {"pageUrl", page.absoluteString()}};
    return {{"orrinId", number},
            {"title", header["title"]},
            {"icon", header["primaryArtwork"]["artwork"]},
            {"clickAction", open}};
  }
  static std::string listenersKey() { return "followed" + ACAccountStore::activeAccount().value_or(""); }
  static JSON followed(const std::string& key = listenersKey()) {
    return NSUserDefaults::standard()->dictionary(key).value_or(JSON::object());
  }
  void accountDidChange() {
    if (isChanged_) write();  // it is the last listener's
    auto shows = followed();
    shows.update(followed("followed"));  // before signing in
    NSUserDefaults::standard()->remove("followed");
    NSUserDefaults::standard()->set(listenersKey(), shows);
    shows_ = shows;
    for (const auto& [number, show] : shows.items()) known_[number] = show;
    for (const auto& [number, show] : known_) tell(number, shows.contains(number));
    if (!ACAccountStore::activeAccount()) known_.clear();  // the next listener may get other words
    changeStations();
  }
  // Each listener's wait for them until the app ends.
  void changeStations() {
    auto shown = stations()->value();
    const auto listener = ACAccountStore::activeAccount();
    if (!listener) stationsOf_[listener_] = std::exchange(shown, {});
    listener_ = listener.value_or("");
    for (const auto& station : stationsOf_[listener_])  // beside those made before signing in
      if (std::ranges::count(shown, station->uuid(), &StationDetail::uuid) == 0) shown.push_back(station);
    stations()->send(shown);
  }
  void tell(const std::string& number, bool isFollowed) {  // all buttons that show it
    const auto state = isFollowed ? ShowState{ShowState::InLibrary{.isFollowed = true}} : ShowState();
    showStateController()->stateMachine(OrrinId{number})->transition(state);
  }
  Later<bool> keep(const std::string& number, const JSON& show) {
    show.isNull() ? shows_.erase(number) : void(shows_[number] = show);
    if (!std::exchange(isChanged_, true)) DispatchQueue::main().async(weakly(this, &Library::write));
    tell(number, !show.isNull());
    return answered(true);
  }
  void write() {  // once for all that is followed in one turn
    isChanged_ = false;
    NSUserDefaults::standard()->set("followed" + listener_, shows_);
    for (const auto& [page, title] : titles) changes_->send(*URL::parse(page));
  }
  static Later<bool> answered(bool isDone) {
    const auto answer = make<Promise<bool>>();
    answer->resolve(isDone);
    return answer;
  }

  std::map<std::string, JSON> known_;  // by their numbers
  JSON shows_;  // that the listener follows, likewise
  bool isChanged_ = false;
  JSON entitlements_;  // to episodes, by their numbers
  std::map<std::string, std::vector<Ref<StationDetail>>> stationsOf_;
  std::string listener_;
  Combine::AnyCancellable account_;
  Ref<Combine::PassthroughSubject<URL>> changes_ = make<Combine::PassthroughSubject<URL>>();
};

}
