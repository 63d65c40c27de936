/*
 * Keeps a named list of dependencies that grows only by copying: each addition makes a new graph
 * with the same name, and the old one stays valid for whoever holds it.
 */
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"

namespace CorvinaKit::KestrelEngine {

void BaseObjectGraph::init(std::string name, std::vector<Dependency> dependencies) {
  name_ = std::move(name);
  dependencies_ = std::move(dependencies);
}

Ref<BaseObjectGraph> BaseObjectGraph::adding(Dependency dependency) const {
  return addingAllDependencies({std::move(dependency)});
}

Ref<BaseObjectGraph> BaseObjectGraph::addingAllDependencies(const std::vector<Dependency>& dependencies) const {
  // The added ones go last, where they take precedence over earlier ones of the same type.
  auto all = dependencies_;
  all.insert(all.end(), dependencies.begin(), dependencies.end());
  return make<BaseObjectGraph>(name_, std::move(all));
}

Ref<BaseObjectGraph> BaseObjectGraph::addingAllDependenciesOf(const BaseObjectGraph& graph) const {
  return addingAllDependencies(graph.dependencies());
}

}
