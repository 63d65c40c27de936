#include "AppFamily/MercatorKit/Presenters/HearkenPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"

namespace MercatorKit {

void HearkenPresenter::init(Ref<BaseObjectGraph> graph) {
  const auto provider = graph->optional<HearkenProvider>();
  ShelvesPagePresenter::init(std::move(graph), libraryURL("listen"),
                             {.page = {"listen"}, .emptyState = EmptyState::library, .hasLargeTitle = true},
                             provider ? provider->page()->value() : nullptr);
}

}
