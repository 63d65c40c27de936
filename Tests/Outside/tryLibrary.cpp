// Follows a show that only its own page has described, looks for it in the library, and leaves this to somebody else.
#include <cstdio>

#include "Library.h"

using namespace Podcasts;

int main() {
  const JSON header{{"title", "Tides"}, {"followAction", {{"podcastOffer", {{"orrinId", "7"}}}}}};
  const JSON shelf{{"items", JSON::array({header})}};
  const auto library = make<Library>();
  library->learn(*URL::parse("https://catalogue.example/show/tides"), {{"shelves", JSON::array({shelf})}});
  library->subscribe({}, OrrinId{"7"}, {}, false, false);
  for (const auto* page : {"library://shows", "library://search/results?term=tide"}) {
    const auto found = library->page(*URL::parse(page));
    if (stringAt(found["shelves"][0]["items"][0], "title") == "Tides") continue;
    std::printf("%s lacks what is followed\n", page);
    return 1;
  }
  ACAccountStore::setActiveAccount("ida");
  library->createStation("Ida's");
  ACAccountStore::setActiveAccount(std::nullopt);
  const auto left =
      library->page(*URL::parse("library://shows"))["shelves"].size() + library->stations()->value().size();
  if (left > 0) return std::puts("What a listener has stays for the next one"), 1;
}
