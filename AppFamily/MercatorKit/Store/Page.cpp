#include "AppFamily/MercatorKit/Store/Page.h"

#include <unordered_set>

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

PageMetrics Page::pageMetrics() const { return pageMetrics_; }

void Page::read(ModelReader& in) {
  Model::read(in);
  in.required("id", id_);
  in("title", asLine(title_));
  in("flowPage", flowPage_);
  in("uberStyle", uberStyle_);
  in.atMost(mostHeaderButtons, "headerButtonItems", headerButtonItems_);
  in("nextPageUrl", nextPageUrl_);
  in("pageMetrics", pageMetrics_);
  in.required("shelves", shelves_);

  std::unordered_set<std::string> identifiers;
  std::erase_if(shelves_, [&](const ModernShelf& shelf) {
    const bool isNew = identifiers.insert(shelf.identifier).second;
    if (!isNew) in.report("Repeated shelf", "Two shelves are called " + shelf.identifier);
    return !isNew || shelf.items.empty();
  });
}

}
