/*
 * Declares a refreshable page for one show of the library, whose refresh also asks for the feeds
 * to be updated.
 */
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Presenters/RefreshablePagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class LibraryShowPresenter : public RefreshablePagePresenter {
 public:
  void init(Ref<BaseObjectGraph> graph, std::string showUUID);
  void refresh() override;
};

}

}
