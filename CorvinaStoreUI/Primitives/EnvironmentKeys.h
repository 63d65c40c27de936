// Services that declarative views read from their environment: Environment<ObjectGraphKey> graph{}. The toolkit's views
// set them where they host such content.
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class ActionRunner;
class MetricsController;
}

namespace CorvinaStoreUI {

class NearestActionRunnerAction : public Object {  // finds the runner anew each time
 public:
  void init(std::function<Ref<ActionRunner>()> handler);
  Ref<ActionRunner> runner() const;  // may be null

 private:
  std::function<Ref<ActionRunner>()> handler_;
};

struct ObjectGraphKey {  // unset: an empty one
  using Value = Ref<BaseObjectGraph>;
  static Value defaultValue();
};

struct MetricsControllerKey {
  using Value = Ref<MetricsController>;
  static Value defaultValue() { return nullptr; }
};
struct NearestActionRunnerKey {  // unset: finds none
  using Value = Ref<NearestActionRunnerAction>;
  static Value defaultValue();
};
struct CellSizeKey {
  using Value = CGSize;
  static Value defaultValue() { return {10, 10}; }
};

}

}
