// The pages of the store, and those of the library: their documents say how they look, the database what stands there.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "Host/Database.h"
#include "Host/LibraryLists.h"
#include "Host/Names.h"
#include "Platform/Foundation/Object.h"

namespace Host {

class SampleLibrary;

JSON menuOfStation(const JSON& station);  // an action: its settings, and its end
std::string settingThatHides(const std::string& item);  // what somebody shared, or a message
std::string settingThatOwns(const std::string& product);  // a subscription

class SampleCatalogue : public FileStoreDataProvider, public ImageStore {
 public:
  void init(std::filesystem::path folder, Ref<Database> database);
  void setLibrary(Weak<SampleLibrary> library) { library_ = std::move(library); }  // answers what isn't only read
  void listsDidChange(const std::string& column);  // the pages whose lists depend on it are loaded again; "": all
  void offersDidChange(const std::string& product);  // the pages that offer it are loaded again
  bool isOn(const std::string& setting) const;
  bool isOpen(const std::string& episode) const;  // by its number in the store; others need a subscription
  // With what a listener begins or goes on: a serial from its first episode, other shows with their newest. What isn't
  // open comes last.
  std::optional<std::string> episodeToPlay(const std::string& ofShow) const;
  // The episodes that a listener hears next in a list: those behind this one that haven't been heard to the end.
  std::vector<std::string> episodesAfter(const std::string& uuid, const EpisodeListType& in);
  Later<JSONObject> load(StoreRequest request) override;
  Ref<UIImage> imageInMemory(std::string forKey, CGSize size) override;  // the cover of a show
  void asyncImage(std::string forKey, CGSize size, Completion completion) override;

 protected:
  Result<JSONObject> document(const URL& url) override;

 private:
  Result<JSONObject> libraryDocument(const URL& url);
  JSON makePage(const URL& url);
  JSON makeStationPage(const std::string& uuid);
  LibraryList inOrder(LibraryList list, const std::string& path) const;
  void fill(JSON& page, const URL& url);
  JSON withoutHidden(const JSON& shelf);
  JSON writtenReview(const std::string& show) const;  // what the listener has sent of one
  bool keep(const StoreRequest& request);  // what it sends, if it does
  bool keepReview(const std::string& show, const JSON& sent);
  void showOwnRatings(JSON& page) const;
  bool isOwned(const std::string& product, const URL& shownOn);
  bool offersWhatIsOwned(const JSON& offer, const URL& page);
  std::string productFor(const std::string& episode) const;
  void showToSubscriber(JSON& page, const URL& url);
  JSON nextInShowOf(const std::string& episode, const URL& shownOn);
  void continueShows(JSON& page, const URL& url);

  Ref<Database> database_;
  Weak<SampleLibrary> library_;
  Ref<Cache<std::string, Ref<UIImage>>> covers_;
  std::unordered_set<URL> shown_;  // since the start
  std::unordered_map<std::string, std::unordered_set<URL>> offering_;  // by product: what has been shown with its offer
  struct Continued {
    std::string episode{};
    std::unordered_set<URL> pages{};
  };
  std::unordered_map<std::string, Continued> continued_;  // by show: what plays it on the pages that have been shown
};

}
