/*
 * Builds a page in memory from a long description, with its title and at most one shelf for the
 * paragraph, and hands it to ShelvesPagePresenter as ready content with no address.
 */
#include "AppFamily/MercatorKit/Presenters/LongDescriptionPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/LongDescription.h"
#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/MercatorKit/Store/Page.h"

namespace CorvinaKit::MercatorKit {

void LongDescriptionPresenter::init(Ref<BaseObjectGraph> graph, Ref<LongDescription> longDescription) {
  ModernShelf shelf;
  shelf.identifier = "description";
  shelf.itemPresentation.itemKind = ModernShelf::ItemKind::paragraph;
  if (longDescription->paragraph()) shelf.items = {longDescription->paragraph()};
  const auto page = make<Page>();
  page->setId("longDescription");
  page->setTitle(longDescription->title());
  // Without a paragraph the page gets no shelf at all, not one with nothing in it.
  if (!shelf.items.empty()) page->setShelves({std::move(shelf)});
  ShelvesPagePresenter::init(std::move(graph), std::nullopt,
                             {.page = {"longDescription"}, .hidesHeaderSeparators = true}, page);
}

}
