// The listener's library: follows shows, saves episodes, and keeps each as the store has described it.
#pragma once

#include <AppFamily/MercatorKit/Services/RecordingServices.h>
#include <AppFamily/MercatorKit/Store/StoreDataProvider.h>
#include <AppFamily/Services/ACAccountStore.h>
#include <Platform/Foundation/DispatchQueue.h>
#include <Platform/Foundation/NSUserDefaults.h>
#include <Platform/Foundation/Text.h>
#include <Platform/UIKit/Controls/UIMenu.h>

#include <map>
#include <set>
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
    departure_ = ACAccountStore::departures().sink([this](const auto& listener) {
      stationsOf_[lowercasedName(listener)] = stations()->value();
      stations()->send({});
    });
    accountDidChange();
  }

  // What buttons and menus ask for.
  Later<bool> subscribe(std::optional<URL>, std::optional<OrrinId> show, std::optional<std::string>, bool,
                        bool) override {
    return keep(show.value_or(OrrinId()), true);
  }
  Later<bool> unfollow(const std::string& number) override { return keep({number}, false); }
  void setBookmarked(const EpisodeStateIdentifier& episode, bool isSaved) override {
    if (const auto* number = std::get_if<OrrinId>(&episode)) keep(*number, isSaved, true);
  }
  std::vector<Ref<UIMenuElement>> menuOf(const OrrinId& show) {
    if (show.isEmpty()) return {};  // it isn't in the store
    const bool isFollowed = kept_.contains(show.stringValue);
    return {make<UIAction>(isFollowed ? "Unfollow" : "Follow", [=, this](UIAction&) { keep(show, !isFollowed); })};
  }

  // The pages under library://, such as library://shows. Without shelves they say that they are empty.
  JSONObject page(const URL& url) const {
    const auto list = url.host().value_or("") + url.path();
    std::string term;  // that is searched for in the library
    for (const auto& [key, value] : url.queryItems().value_or(std::vector<QueryItem>()))
      if (key == "term") term = value.value_or("");
    auto shelves = JSON::array();
    const auto add = [&](const char* itemKind, bool isOfEpisodes) {
      std::vector<JSON> items;
      for (const auto& item : kept_)
        if (item.contains("isEpisode") == isOfEpisodes &&
            hasWords(searchableText(stringAt(item, "title").value_or("")), term))
          items.push_back(item);
      if (!items.empty()) shelves.push_back({{"identifier", itemKind}, {"itemKind", itemKind}, {"items", items}});
    };
    if (lists.contains(list) && list != saved) add("largeLockup", false);
    if (list == saved || list == "library") add("episodeMultiShow", true);
    return {{"id", list}, {"shelves", shelves}};
  }
  void learn(const URL& address, const JSONObject& page) {  // how lists show its shows, and who may hear its episodes
    std::string show;  // that the page's button follows
    for (const auto& button : page["headerButtonItems"])
      if (button.contains("show")) show = numberOf(button["show"]);
    for (const auto& shelf : page["shelves"])
      for (const auto& item : shelf["items"]) {
        for (const auto* episode : {&item, &item["episodeToPlay"]})
          entitlements_[numberOf(*episode)] = (*episode)["episodeEntitlementState"];
        auto number = numberOf(item);
        if (number.empty()) number = numberOf(item["followAction"]["podcastOffer"]);
        if (number.empty() && item.contains("primaryArtwork")) number = show;
        if (number.empty()) continue;
        known_.try_emplace(number, asInLists(item, address));
        if (item.contains("icon")) known_[number] = item;
      }
  }
  bool isForSubscribers(const OrrinId& episode) const {
    return !episode.isEmpty() && stringAt(entitlements_, episode.stringValue) == "notEntitled";
  }
  const Ref<Combine::PassthroughSubject<URL>>& changes() const { return changes_; }

 private:
  static constexpr auto saved = "episodes/bookmarks";  // all are unplayed: nobody keeps what was played
  static inline const std::set<std::string> lists{"listen",       "library",        "shows", "recentlyUpdated",
                                                  "search/hints", "search/results", saved};

  static std::string numberOf(const JSON& item) {  // empty for what isn't in the store
    return item["orrinId"].isNull() ? "" : describe(item["orrinId"]);
  }
  // Heroes, and the header of its own page, describe a show or an episode in other words than lists do.
  static JSON asInLists(const JSON& item, const URL& page) {
    const JSON open{{"type", "FlowAction"}, {"page", "page"}, {"pageUrl", page.absoluteString()}};
    const auto& cover = item[item.contains("showArtwork") ? "showArtwork" : "primaryArtwork"]["artwork"];
    return {{"title", item["title"]},
            {"icon", cover.isNull() ? item["artwork"] : cover},
            {"clickAction", item.contains("clickAction") ? item["clickAction"] : open},
            {"playAction", item["primaryButtonAction"]},
            {"episodeEntitlementState", item["episodeEntitlementState"]}};
  }

  void accountDidChange() {
    write();  // the library of the one before
    const auto listener = lowercasedName(ACAccountStore::activeAccount().value_or(""));
    auto theirs = std::exchange(stationsOf_[listener], {});
    for (const auto& station : stations()->value()) theirs.push_back(station);  // made before signing in
    stations()->send(theirs);
    const auto settings = NSUserDefaults::standard();
    const auto before = settings->dictionary("followed").value_or(JSON::object());  // signing in
    settings->remove("followed");
    settingsKey_ = "followed" + listener;
    kept_ = settings->dictionary(settingsKey_).value_or(JSON::object());
    kept_.update(before);
    settings->set(settingsKey_, kept_);
    for (const auto& [number, item] : kept_.items()) {
      known_[number] = item;
      entitlements_[number] = item["episodeEntitlementState"];
    }
    for (const auto& [number, item] : known_) tell(number, kept_.contains(number));
    if (!ACAccountStore::activeAccount()) known_.clear();  // the next listener may get other words
    episodePlayStateController()->refreshStates();  // nobody sees what the one before has heard
  }
  Later<bool> keep(const OrrinId& number, bool isKept, bool isEpisode = false) {
    const auto answer = make<Promise<bool>>();
    if (number.isEmpty()) {
      answer->reject(make<Error>("What has no number in the store isn't kept"));
      return answer;
    }
    answer->resolve(true);
    auto item = known_[number.stringValue];
    for (const auto* key : {"identifier", "orrinId"}) item[key] = number.stringValue;
    if (isEpisode) item["isEpisode"] = true;
    kept_.erase(number.stringValue);
    if (isKept) kept_[number.stringValue] = item;
    if (!std::exchange(isChanged_, true)) DispatchQueue::main().async(weakly(this, &Library::write));
    tell(number.stringValue, isKept);
    return answer;
  }
  void write() {  // once for all that changes in one turn
    if (!std::exchange(isChanged_, false)) return;
    NSUserDefaults::standard()->set(settingsKey_, kept_);
    for (const auto& list : lists) changes_->send(*URL::parse("library://" + list));
  }
  void tell(const std::string& number, bool isFollowed) {  // all buttons that show it, or an episode that is saved
    const auto state = isFollowed ? ShowState{ShowState::InLibrary{.isFollowed = true}} : ShowState();
    showStateController()->stateMachine(OrrinId{number})->transition(state);
    const auto bookmark = isFollowed ? EpisodeBookmarkState::bookmarked : EpisodeBookmarkState::notBookmarked;
    episodeBookmarkStateController()->stateMachine(OrrinId{number})->transition(bookmark);
  }

  std::map<std::string, JSON> known_;  // by their numbers
  JSON kept_;  // the shows that the listener follows and the episodes that are saved, likewise
  JSON entitlements_;  // to episodes, likewise
  std::string settingsKey_;
  bool isChanged_ = false;  // and the settings don't have it yet
  std::map<std::string, std::vector<Ref<StationDetail>>> stationsOf_;  // who has left, until the app ends
  Combine::AnyCancellable account_, departure_;
  Ref<Combine::PassthroughSubject<URL>> changes_ = make<Combine::PassthroughSubject<URL>>();
};

}
