/*
 * Checks how a graph finds its objects by type, that adding leaves the old graph alone, that
 * graphs and services don't keep each other alive, and that a missing dependency ends the program
 * with a message.
 */
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"

#include <gtest/gtest.h>

namespace CorvinaKit::KestrelEngine {
namespace {

struct Speaking {
  virtual ~Speaking() = default;
};
class Bird : public Object, public Speaking {};
// A service that keeps the graph it was made with, as needed to show whether a cycle of references
// arises.
class Nest : public Object {
 public:
  void init(Ref<BaseObjectGraph> graph) { graph_ = std::move(graph); }

 private:
  Ref<BaseObjectGraph> graph_;
};

TEST(BaseObjectGraph, findsAnObjectOnlyUnderTheTypeItWasRegisteredFor) {
  const auto first = make<Bird>(), second = make<Bird>();
  const auto graph = make<BaseObjectGraph>("Birds", std::vector{Dependency::satisfying<Speaking>(first)});
  EXPECT_EQ(graph->inject<Speaking>(), first);
  // The object is a Bird, but was registered as Speaking alone.
  EXPECT_EQ(graph->optional<Bird>(), nullptr);

  const auto larger =
      graph->adding(Dependency::satisfying<Speaking>(second))
          ->addingAllDependenciesOf(*make<BaseObjectGraph>("Others", std::vector{Dependency::satisfying<Bird>(first)}));
  EXPECT_EQ(larger->name(), "Birds");
  EXPECT_EQ(larger->inject<Speaking>(), second) << "the later of two";
  EXPECT_EQ(larger->inject<Bird>(), first);
  EXPECT_EQ(graph->inject<Speaking>(), first) << "the old graph doesn't change";
}

TEST(BaseObjectGraph, isFreedWithTheServicesThatWereMadeWithIt) {
  Weak<BaseObjectGraph> small, large;
  Weak<Nest> nest;
  {
    const auto graph = make<BaseObjectGraph>("Birds");
    const auto service = make<Nest>(graph);
    // Only the new graph holds the service, while the service holds the old one. If adding()
    // changed the graph in place, the two would keep each other alive.
    const auto complete = graph->adding(Dependency::satisfying<Nest>(service));
    small = graph, large = complete, nest = service;
  }
  EXPECT_TRUE(small.expired() && large.expired() && nest.expired());
}

TEST(BaseObjectGraphDeathTest, namesWhatIsMissing) {
  const auto graph = make<BaseObjectGraph>("BaseFlowGraph");
  EXPECT_DEATH(graph->inject<BaseObjectGraph>(), "BaseFlowGraph has no KestrelEngine.BaseObjectGraph");
}

}
}
