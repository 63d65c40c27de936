/*
 * Reads a page from its document: the plain fields, then the shelves, then the header buttons,
 * whose menus get a class that depends on the shelves. Shelves that repeat an identifier or hold
 * no items go last.
 */
#include "AppFamily/MercatorKit/Store/Page.h"

#include <unordered_set>

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"

namespace CorvinaKit::MercatorKit {

PageMetrics Page::pageMetrics() const { return pageMetrics_; }

static ModelMaker shownOn(const std::vector<ModernShelf>& shelves) {  // as the header says
  using enum ModernShelf::ItemKind;
  for (const auto& shelf : shelves) {
    const auto kind = shelf.itemPresentation.itemKind;
    if (kind == episodeUber || kind == episodeHeaderHorizontal) return newModel<LegacyEpisodeLockup>;
    if (kind == channelUber) return newModel<LegacyChannelLockup>;
  }
  return newModel<LegacyLockup>;
}

void Page::read(ModelReader& in) {
  Model::read(in);
  in.required("id", id_);
  in("title", asLine(title_));
  in("flowPage", flowPage_);
  in("uberStyle", uberStyle_);
  in("nextPageUrl", nextPageUrl_);
  in("pageMetrics", pageMetrics_);
  in.required("shelves", shelves_);
  // Comes before the dropping below, so a header shelf that is dropped still decides the class of
  // the menus.
  readHeaderButtons(in, headerButtonItems_, shownOn(shelves_));

  std::unordered_set<std::string> identifiers;
  std::erase_if(shelves_, [&](const ModernShelf& shelf) {
    // An empty shelf takes its identifier too, so a filled one of the same name after it is
    // reported and dropped.
    const bool isNew = identifiers.insert(shelf.identifier).second;
    if (!isNew) in.report("Repeated shelf", "Two shelves are called " + shelf.identifier);
    return !isNew || shelf.items.empty();
  });
}

}
