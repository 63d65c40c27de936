// What declarative views read in place of being handed it: Environment<ObjectGraphKey> graph{}. The toolkit side fills
// it in where it hosts them.
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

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
