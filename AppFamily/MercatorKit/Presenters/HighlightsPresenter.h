// What others have shared with the listener.
#pragma once

#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class HighlightsPresenter : public ShelvesPagePresenter {
 public:
  // Hides the base class's init and calls it with the address filled in, so callers supply only
  // the graph.
  void init(Ref<BaseObjectGraph> graph);
};

}

}
