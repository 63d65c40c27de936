/*
 * Declares a shelves page whose content comes entirely from the long description given to init, so
 * it needs no address.
 */
#pragma once

#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class LongDescription;

class LongDescriptionPresenter : public ShelvesPagePresenter {
 public:
  void init(Ref<BaseObjectGraph> graph, Ref<LongDescription> longDescription);
};

}

}
