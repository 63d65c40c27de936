// Follows a show that only its own page has described, and looks for it in the library. What isn't in the store can't
// be followed.
#include <cstdio>

#include "Library.h"

using namespace Podcasts;

int main() {
  const JSON header{{"title", "Tides"}, {"followAction", {{"podcastOffer", {{"orrinId", "7"}}}}}};
  const JSON shelf{{"items", JSON::array({header})}};
  const auto library = make<Library>();
  library->learn(*URL::parse("https://catalogue.example/show/tides"), {{"shelves", JSON::array({shelf})}});
  library->subscribe({}, OrrinId{"7"}, {}, false, false);
  library->subscribe(URL::parse("https://feeds.example/unknown"), {}, {}, false, false);
  for (const auto* page : {"library://shows", "library://search/results?term=tide"}) {
    const auto found = library->page(*URL::parse(page));
    const auto& shows = found["shelves"][0]["items"];
    if (shows.size() == 1 && stringAt(shows[0], "title") == "Tides") continue;
    std::printf("%s doesn't show what is followed\n", page);
    return 1;
  }
}
