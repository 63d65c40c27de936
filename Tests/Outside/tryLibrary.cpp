// Follows a show and saves an episode that only their own pages have described, looks for them in the library, and
// leaves this to somebody else. What isn't in the store can't be followed.
#include <Platform/Foundation/RunLoop.h>

#include <cstdio>
#include <set>

#include "Library.h"

using namespace Podcasts;

// Feeds a Library two made-up pages, keeps some of their items and checks the lists, then lets a
// listener come, leave and return. learn() has to come before subscribe() and setBookmarked(),
// since these keep the words that it has gathered. They only queue the writing, so nothing reaches
// the settings until the run loop runs. Each new Library then reads them as the app would at its
// start.
int main() {
  // The header has no number of its own: 7 comes from the offer in its followAction. For 70 only
  // the entitlement is learned.
  const JSON header{{"title", "Tides"},
                    {"followAction", {{"podcastOffer", {{"orrinId", 7}}}}},
                    {"episodeToPlay", {{"orrinId", 70}, {"episodeEntitlementState", "notEntitled"}}}};
  const JSON episode{
      {"title", "Ebb"}, {"orrinId", "71"}, {"showArtwork", JSON()}, {"episodeEntitlementState", "notEntitled"}};
  const JSON shelf{{"items", JSON::array({header, episode})}};
  const auto library = make<Library>();
  library->learn(*URL::parse("https://catalogue.example/show/tides"), {{"shelves", JSON::array({shelf})}});
  // The hero brings its number 5. The plain header has none and gets 9 from the page's button,
  // because it has primaryArtwork.
  const JSON hero{{"title", "Storm"}, {"orrinId", "5"}, {"artwork", JSON()}},
      plainHeader{{"title", "Neap"}, {"primaryArtwork", JSON()}},
      button{{"kind", "follow"}, {"show", {{"orrinId", "9"}}}};
  library->learn(*URL::parse("https://catalogue.example/show/neap"),
                 {{"headerButtonItems", JSON::array({button})},
                  {"shelves", JSON::array({JSON{{"items", JSON::array({hero, plainHeader})}}})}});
  if (!library->isForSubscribers(OrrinId{"70"})) return std::puts("Subscribers' episodes play for everybody"), 1;
  std::multiset<std::string> changed;
  const auto changes = library->changes()->sink([&](const URL& page) { changed.insert(page.absoluteString()); });
  library->subscribe({}, OrrinId{"7"}, {}, false, false);
  // Without a number this is rejected, and 8 is gone again before the write, so each list below
  // has one item.
  library->subscribe(URL::parse("https://feeds.example/unknown"), {}, {}, false, false);
  if (!library->menuOf(OrrinId()).empty()) return std::puts("A show without a number can be followed"), 1;
  library->subscribe({}, OrrinId{"8"}, {}, false, false);
  library->unfollow("8");
  library->setBookmarked(OrrinId{"71"}, true);
  RunLoop::main().run(0);
  for (const auto& [address, title] :
       std::map<std::string, std::string>{{"library://shows", "Tides"},
                                          {"library://search/results?term=tide", "Tides"},
                                          {"library://episodes/bookmarks", "Ebb"}}) {
    const auto page = *URL::parse(address);
    const auto restarted = make<Library>();
    const auto found = restarted->page(page);
    const auto& items = found["shelves"][0]["items"];
    // All changes of one turn lead to one write, which names the lists without a query, so the
    // term is cut off here.
    const bool isLoadedAgainOnce = changed.count(withoutQuery(page).absoluteString()) == 1;
    const bool isRefused = restarted->isForSubscribers(OrrinId{"71"});
    if (isLoadedAgainOnce && isRefused && items.size() == 1 && stringAt(items[0], "title") == title) continue;
    std::printf("%s doesn't show what is kept, or subscribers' episodes play for everybody\n", address.c_str());
    return 1;
  }
  // What was kept while nobody was signed in moves to this listener, Tides included.
  ACAccountStore::setActiveAccount("ida");
  library->createStation("Ida's");
  for (const auto* show : {"5", "9"}) library->subscribe({}, OrrinId{show}, {}, false, false);
  ACAccountStore::setActiveAccount(std::nullopt);
  RunLoop::main().run(0);
  const auto left =
      library->page(*URL::parse("library://shows"))["shelves"].size() + library->stations()->value().size();
  if (left > 0) return std::puts("What a listener has stays for the next one"), 1;
  ACAccountStore::setActiveAccount("Ida");
  const auto page = library->page(*URL::parse("library://shows"));
  std::string shows;
  for (const auto& show : page["shelves"][0]["items"]) shows += stringAt(show, "title").value_or("?") + " ";
  // Sorted by number: 5, 7, 9. Ebb is an episode and not on this page. "Ida" finds what "ida" has
  // left, since names are compared in lower case.
  if (shows != "Storm Tides Neap " || library->stations()->value().size() != 1)
    return std::puts("What a listener has is lost"), 1;
}
