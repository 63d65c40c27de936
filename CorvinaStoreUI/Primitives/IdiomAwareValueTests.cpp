#include "CorvinaStoreUI/Primitives/IdiomAwareValue.h"

#include <gtest/gtest.h>

#include <optional>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Primitives/GridSpecType.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct IdiomAwareValueTest : testing::Test {
  void SetUp() override { resetFamily(); }
  void TearDown() override { resetFamily(); }
};

TEST_F(IdiomAwareValueTest, followsTheProcess) {
  const IdiomAwareValue<double> spacing{12, 17}, everywhere = 7;
  const IdiomAwareValue<GridSpecType> grid{GridSpecType::gridA, GridSpecType::gridB};
  EXPECT_EQ(spacing.value(), 17);
  EXPECT_EQ(grid.gridType(), GridSpecType::gridB);
  Device::mac().becomeCurrent();
  EXPECT_EQ(spacing.value(), 12);
  EXPECT_EQ(grid.gridType(), GridSpecType::gridA);
  EXPECT_EQ(everywhere.value(), 7);
}

TEST_F(IdiomAwareValueTest, isComposedOfHalves) {
  using Value = IdiomAwareValue<int>;
  EXPECT_EQ(Value(Value(1, 2), Value(3, 4)), Value(1, 4));
  EXPECT_EQ(Value(Value(1, 2), 4), Value(1, 4));
  EXPECT_EQ(Value(1, Value(3, 4)), Value(1, 4));
  EXPECT_EQ(IdiomAwareValue<std::optional<int>>(std::nullopt, 4).macValue(), std::nullopt);
}

TEST_F(IdiomAwareValueTest, oneValueIsNoPair) {
  const IdiomAwareValue<int> one = 7, pair{7, 7};
  EXPECT_NE(one, pair);
  EXPECT_NE(std::hash<IdiomAwareValue<int>>()(one), std::hash<IdiomAwareValue<int>>()(pair));
}

}
}
