// What a page of shelves is made of.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class MetricsController;
class ModernPagePresenter;
}

namespace CorvinaStoreUI {

class CollectionDelegate;
class CollectionViewProvider;

// Takes the presenter as a plain reference, which by itself keeps nothing alive.
Ref<CollectionViewProvider> createViewProvider(ModernPagePresenter& presenter, const Ref<BaseObjectGraph>& graph);
// Takes the presenter as a counted reference, unlike createViewProvider(), so the caller has to
// own it through a Ref already.
Ref<CollectionDelegate> createCollectionDelegate(const Ref<ModernPagePresenter>& presenter,
                                                 const Ref<MetricsController>& metricsController,
                                                 const Ref<BaseObjectGraph>& graph);

}
