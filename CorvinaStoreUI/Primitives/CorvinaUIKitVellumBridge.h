// Gives declarative content what it can't find by itself: the object graph of its page, and answers of the responders
// around it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit {

class UIResponder;

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class MetricsController;
}

namespace CorvinaStoreUI {

class CorvinaUIKitVellumBridge : public Object {
 public:
  void init(Ref<BaseObjectGraph> graph, Weak<UIResponder> responder = {});
  const Ref<BaseObjectGraph>& graph() const { return graph_; }
  Ref<UIResponder> responder() const { return responder_.lock(); }  // where every search begins
  void setResponder(Weak<UIResponder> responder);  // a host may exist only after its content

 private:
  Ref<BaseObjectGraph> graph_;
  Weak<UIResponder> responder_;
};

Vellum::ViewFunction withCorvinaBridge(Ref<CorvinaUIKitVellumBridge> bridge);

// Also makes the controller report the sheet as a page of its own, at once. So call it where the sheet is presented,
// not in a body: each call lets another page event through.
Vellum::ViewFunction withCorvinaBridgeForConfirmationSheet(Ref<CorvinaUIKitVellumBridge> bridge,
                                                           Ref<MetricsController> metricsController);

}

}
