/*
 * Keeps at most 100 documents in a queue, the latest at the back. Storing replaces what the same
 * address had, lookup compares the whole address, and removal ignores the query. The registered
 * cleanup handler and account changes empty it all.
 */
#include "AppFamily/MercatorKit/Store/StoreDataCache.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"

namespace CorvinaKit::MercatorKit {

void StoreDataCache::init() {
  const auto clear = weakly(this, [](StoreDataCache& cache) { cache.documents_.clear(); });
  cleanup_ = MCRRebootstrapCoordinator::sharedCoordinator().registerCleanupHandler(clear);
  accountSubscription_ = ACAccountStore::changes().sink([clear](const auto&) { clear(); });
}

// The pointer leads into documents_ and holds only until that changes, so both callers copy what
// they need at once.
const StoreDataCache::Document* StoreDataCache::find(const URL& url) const {
  const auto found = std::ranges::find(documents_, url, &Document::url);
  return found == documents_.end() ? nullptr : &*found;
}

std::optional<JSONObject> StoreDataCache::document(const URL& url) const {
  const auto* found = find(url);
  return found ? std::optional(found->content) : std::nullopt;
}

std::optional<Date> StoreDataCache::date(const URL& url) const {
  const auto* found = find(url);
  return found ? std::optional(found->date) : std::nullopt;
}

void StoreDataCache::setDocument(const URL& url, JSONObject document) {
  constexpr std::size_t mostDocuments = 100;
  std::erase_if(documents_, [&](const Document& present) { return present.url == url; });
  documents_.push_back({url, withoutQuery(url), std::move(document), Date::now()});
  // Removes what was stored longest ago, however often it has been read since, because lookups
  // don't change the order.
  if (documents_.size() > mostDocuments) documents_.pop_front();
}

void StoreDataCache::removeDocuments(const URL& url) {
  std::erase_if(documents_, [page = withoutQuery(url)](const Document& present) { return present.page == page; });
}

}
