/*
 * Writes a log entry for a page that was seen and remembers its identity in last_. When content
 * loads later, that identity decides whether the page has turned into another one and is noted
 * again.
 */
#include "CorvinaStoreUI/Pages/PageViewLog.h"

#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

void PageViewLog::pageWasSeen(const AnyModernPageViewController& page, const std::string& reason) {
  const auto identity = page.interactionContextPage();
  const auto tab = page.navigationTabIdentifier();
  identity.log(tab ? reason + " " + tab->description() : reason, page.interactionContextOrigin());
  last_ = identity;
}

// Does nothing until pageWasSeen() has run once, so content that loads before the page is first
// seen makes no entry.
void PageViewLog::pageDidLoad(const AnyModernPageViewController& page) {
  if (last_ && last_ != page.interactionContextPage()) pageWasSeen(page, "LoadedContent");
}

}
