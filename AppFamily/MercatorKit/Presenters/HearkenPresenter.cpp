/*
 * Runs a shelves page on which episodes begun there stay in their rows when new data arrives.
 * Answers to requestPage() go through keepPlaces() before the handler sees them, unless the page
 * has just been opened anew or refreshed. keepPlaces() asks isBegun() about each row on show, and
 * that call also fills begun_. pageWillOpen() empties the set and reloads, so the rows settle into
 * their new order.
 */
#include "AppFamily/MercatorKit/Presenters/HearkenPresenter.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <utility>
#include <vector>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/Page.h"

namespace CorvinaKit::MercatorKit {

void HearkenPresenter::init(Ref<BaseObjectGraph> graph) {
  // Fetched first, since the graph is moved away in the next statement.
  const auto provider = graph->optional<HearkenProvider>();
  ShelvesPagePresenter::init(std::move(graph), libraryURL("listen"),
                             {.page = {"listen"}, .emptyState = EmptyState::library, .hasLargeTitle = true},
                             provider ? provider->page()->value() : nullptr);
}

void HearkenPresenter::pageWillOpen() {
  // With nothing recorded as begun, no row is being held in place and the page can stay as it is.
  if (std::exchange(begun_, {}).empty()) return;
  // Set before load(), so that the request takes the new page as it comes.
  isOpening_ = true;
  load();
}

// Besides answering, this records: an episode that is current now stays begun after another takes
// over, until it is played or the set is emptied. Items that aren't episodes never count.
bool HearkenPresenter::isBegun(const ModernShelf::Item& item) {
  const auto library = graph()->optional<LibraryDataProviderProtocol>();
  const auto episode = library ? as<LegacyEpisodeLockup>(item) : nullptr;
  const auto states = episode ? stateMachineFor(*library->episodePlayStateController(), *episode) : nullptr;
  if (!states) return false;
  const auto state = states->currentState();
  if (state.current()) begun_.insert(item->identifier());
  return begun_.contains(item->identifier()) && !state.isEpisodePlayed();
}

// Puts begun items back at the index they have on screen. With A, B, C on show, B begun and C, D,
// B arriving, B is taken out and put back at index 1, giving C, B, D.
void HearkenPresenter::keepPlaces(Page& in) {
  auto changed = in.shelves();
  for (std::size_t row = 0; row < shelves().size(); ++row) {
    const auto& shown = shelves()[row];
    auto shelf = std::ranges::find(changed, shown.identifier, &ModernShelf::identifier);
    std::vector<std::pair<std::size_t, ModernShelf::Item>> begun;
    for (std::size_t place = 0; place < shown.items.size(); ++place) {
      auto item = shown.items[place];
      if (!isBegun(item)) continue;
      if (shelf != changed.end()) {
        const auto moved = std::ranges::find(shelf->items, item->identifier(), &ModernShelfItem::identifier);
        if (moved != shelf->items.end()) {
          // The arriving copy is preferred, so the row keeps its place but gets the new data.
          item = *moved;
          shelf->items.erase(moved);
        }
      }
      begun.emplace_back(place, item);
    }
    if (begun.empty()) continue;
    if (shelf == changed.end()) {  // nothing else was in it
      // A shelf that was at row 4 goes to the end if only 2 are left. The insertion invalidates
      // the old iterator, hence the assignment.
      shelf = changed.insert(changed.begin() + std::ptrdiff_t(std::min(row, changed.size())), shown);
      shelf->items.clear();
    }
    // Places rise, so a later insertion never shifts an earlier one. A place past the end becomes
    // the end.
    for (const auto& [place, item] : begun)
      shelf->items.insert(shelf->items.begin() + std::ptrdiff_t(std::min(place, shelf->items.size())), item);
  }
  // What was begun here is in sight already: a shelf for it alone would push its row away from under the finger.
  if (!shelves().empty())
    std::erase_if(changed, [this](const ModernShelf& shelf) {
      // The check for items matters: all_of is true of an empty shelf, which would otherwise be
      // dropped too.
      return std::ranges::find(shelves(), shelf.identifier, &ModernShelf::identifier) == shelves().end() &&
             !shelf.items.empty() &&
             std::ranges::all_of(shelf.items, std::bind_front(&HearkenPresenter::isBegun, this));
    });
  in.setShelves(std::move(changed));
}

void HearkenPresenter::requestPage(const StoreRequest& request, std::function<void(const Result<Ref<Page>>&)> handler) {
  // The exchange has to come first; after a true isRefresh it would be skipped and leave the flag
  // set for a later request.
  const bool isOpened = std::exchange(isOpening_, false) || request.isRefresh;
  const auto answer = [isOpened, handler = std::move(handler)](HearkenPresenter& presenter,
                                                               const Result<Ref<Page>>& page) {
    if (page && !isOpened) presenter.keepPlaces(*page.value());
    handler(page);
  };
  // What the provider has just asked for isn't asked for again.
  const auto provider = graph()->optional<HearkenProvider>();
  const bool isFirst = request.url == libraryURL("listen") && !request.isRefresh;
  if (const auto page = provider && isFirst ? provider->pageUnderWay() : nullptr) {
    page->then(weakly(this, answer));
  } else {
    ShelvesPagePresenter::requestPage(request, weakly(this, answer));
  }
}

}
