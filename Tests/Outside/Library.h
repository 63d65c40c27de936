// The listener's library: follows shows, saves episodes, and keeps each as the store has described it.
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
    return keep(show->stringValue, described(show->stringValue));
  }
  Later<bool> unfollow(const std::string& number) override { return keep(number, nullptr); }
  void setBookmarked(const EpisodeStateIdentifier& episode, bool isSaved) override {
    const auto* number = std::get_if<OrrinId>(&episode);
    if (!number) return;  // an episode that isn't in the store
    auto item = described(number->stringValue);
    item["isEpisode"] = true;
    keep(number->stringValue, isSaved ? item : JSON());
  }
  std::vector<Ref<UIMenuElement>> menuOf(const OrrinId& show) {
    if (show.isEmpty()) return {};  // it isn't in the store
    if (!kept_.contains(show.stringValue))
      return {make<UIAction>("Follow", [=, this](UIAction&) { subscribe({}, show, {}, false, false); })};
    return {make<UIAction>("Unfollow", [=, this](UIAction&) { unfollow(show.stringValue); })};
  }

  // The pages under library://, such as library://shows. Without shelves they say that they are empty.
  JSONObject page(const URL& url) const {
    const auto address = withoutQuery(url).absoluteString();
    const auto title = titles.find(address);
    std::string term;  // that is searched for in the library
    for (const auto& [key, value] : url.queryItems().value_or(std::vector<QueryItem>()))
      if (key == "term") term = value.value_or("");
    auto shelves = JSON::array();
    if (title == titles.end()) return {{"id", address}, {"shelves", shelves}};
    const auto add = [&](const char* itemKind, bool isOfEpisodes) {
      std::vector<JSON> items;
      for (const auto& item : kept_)
        if (item.contains("isEpisode") == isOfEpisodes &&
            hasWords(searchableText(stringAt(item, "title").value_or("")), term))
          items.push_back(item);
      if (!items.empty()) shelves.push_back({{"identifier", itemKind}, {"itemKind", itemKind}, {"items", items}});
    };
    if (address != saved) add("largeLockup", false);
    if (address == saved || address == "library://library") add("episodeMultiShow", true);
    return {{"id", address}, {"title", title->second}, {"shelves", shelves}};
  }
  void learn(const URL& address, const JSONObject& page) {  // how lists show its shows, and who may hear its episodes
    std::optional<std::string> show;  // that the page's button follows
    for (const auto& button : page["headerButtonItems"])
      if (button.contains("show")) show = numberOf(button["show"]);
    for (const auto& shelf : page["shelves"])
      for (const auto& item : shelf["items"]) {
        const auto number = numberOf(item);
        if (number && item.contains("icon")) known_[*number] = item;
        auto headed = numberOf(item["followAction"]["podcastOffer"]);
        if (!headed && item.contains("primaryArtwork")) headed = show;
        if (item.contains("showArtwork") || item.contains("artwork")) headed = number;  // an episode, or a hero
        if (headed) known_.try_emplace(*headed, fromHeader(*headed, item, address));
        for (const auto* episode : {&item, &item["episodeToPlay"]})
          if (const auto own = numberOf(*episode))
            entitlements_[*own] = stringAt(*episode, "episodeEntitlementState").value_or("none");
      }
  }
  bool isForSubscribers(const OrrinId& episode) const {
    return stringAt(entitlements_, episode.stringValue) == "notEntitled";
  }
  const Ref<Combine::PassthroughSubject<URL>>& changes() const { return changes_; }

 private:
  static constexpr auto saved = "library://episodes/bookmarks";  // all are unplayed: nobody keeps what was played
  static inline const std::map<std::string, std::string> titles{{"library://listen", "Listen Now"},
                                                                {"library://library", "Library"},
                                                                {"library://shows", "Shows"},
                                                                {"library://recentlyUpdated", "Recently Updated"},
                                                                {"library://search/hints", "Search"},
                                                                {"library://search/results", "Search"},
                                                                {saved, "Saved"}};

  static std::optional<std::string> numberOf(const JSON& item) {  // which may be a text, too
    const auto& number = item["orrinId"];
    return number.isNull() ? std::nullopt : std::optional(describe(number));
  }
  // Heroes, and the header of its own page, describe a show or an episode in other words than lists do.
  static JSON fromHeader(const std::string& number, const JSON& header, const URL& page) {
    const JSON open{{"type", "FlowAction"}, {"page", "page"}, {"pageUrl", page.absoluteString()}};
    auto icon = header["artwork"];
    for (const auto* artwork : {"showArtwork", "primaryArtwork"})
      if (header.contains(artwork)) icon = header[artwork]["artwork"];
    return {{"orrinId", number},
            {"title", header["title"]},
            {"icon", icon},
            {"clickAction", header.contains("clickAction") ? header["clickAction"] : open},
            {"playAction", header["primaryButtonAction"]},
            {"episodeEntitlementState", header["episodeEntitlementState"]}};
  }
  JSON& described(const std::string& number) {
    return known_.try_emplace(number, JSON{{"orrinId", number}}).first->second;
  }
  static std::string listener() { return lowercasedName(ACAccountStore::activeAccount().value_or("")); }
  static std::string listenersKey() { return "followed" + listener(); }
  static JSON followed(const std::string& key = listenersKey()) {
    return NSUserDefaults::standard()->dictionary(key).value_or(JSON::object());
  }
  void accountDidChange() {
    if (isChanged_) write();  // it is the last listener's
    auto shows = followed();
    shows.update(followed("followed"));  // before signing in
    NSUserDefaults::standard()->remove("followed");
    NSUserDefaults::standard()->set(listenersKey(), shows);
    kept_ = shows;
    for (const auto& [number, item] : shows.items()) {
      known_[number] = item;
      if (const auto state = stringAt(item, "episodeEntitlementState")) entitlements_[number] = *state;
    }
    for (const auto& [number, show] : known_) tell(number, shows.contains(number));
    if (!ACAccountStore::activeAccount()) known_.clear();  // the next listener may get other words
    changeStations();
  }
  // Each listener's wait for them until the app ends.
  void changeStations() {
    auto shown = stations()->value();
    if (!ACAccountStore::activeAccount()) stationsOf_[listener_] = std::exchange(shown, {});
    listener_ = listener();
    for (const auto& station : stationsOf_[listener_])  // beside those made before signing in
      if (std::ranges::count(shown, station->uuid(), &StationDetail::uuid) == 0) shown.push_back(station);
    stations()->send(shown);
  }
  void tell(const std::string& number, bool isFollowed) {  // all buttons that show it, or an episode that is saved
    const auto state = isFollowed ? ShowState{ShowState::InLibrary{.isFollowed = true}} : ShowState();
    showStateController()->stateMachine(OrrinId{number})->transition(state);
    const auto bookmark = isFollowed ? EpisodeBookmarkState::bookmarked : EpisodeBookmarkState::notBookmarked;
    episodeBookmarkStateController()->stateMachine(OrrinId{number})->transition(bookmark);
  }
  Later<bool> keep(const std::string& number, const JSON& item) {
    item.isNull() ? kept_.erase(number) : void(kept_[number] = item);
    if (!std::exchange(isChanged_, true)) DispatchQueue::main().async(weakly(this, &Library::write));
    tell(number, !item.isNull());
    return answered(true);
  }
  void write() {  // once for all that is followed in one turn
    isChanged_ = false;
    NSUserDefaults::standard()->set("followed" + listener_, kept_);
    for (const auto& [page, title] : titles) changes_->send(*URL::parse(page));
  }
  static Later<bool> answered(bool isDone) {
    const auto answer = make<Promise<bool>>();
    answer->resolve(isDone);
    return answer;
  }

  std::map<std::string, JSON> known_;  // by their numbers
  JSON kept_;  // the shows that the listener follows and the episodes that are saved, likewise
  bool isChanged_ = false;
  JSON entitlements_;  // to episodes, by their numbers
  std::map<std::string, std::vector<Ref<StationDetail>>> stationsOf_;
  std::string listener_;
  Combine::AnyCancellable account_;
  Ref<Combine::PassthroughSubject<URL>> changes_ = make<Combine::PassthroughSubject<URL>>();
};

}
