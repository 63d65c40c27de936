/*
 * Checks the stored order of section and item, the comparison that follows from it, and paths too
 * short to have either.
 */
#include "Platform/Foundation/IndexPath.h"

#include <gtest/gtest.h>

#include "Platform/Foundation/Describe.h"

namespace CorvinaKit {

TEST(IndexPath, ordersBySectionAndAnswersForShortPaths) {
  IndexPath path(7, 1);
  EXPECT_EQ(describe(path), "[1, 7]");
  // The section decides before the item: 1 is below 2, although 7 is above 0.
  EXPECT_LT(path, IndexPath(0, 2));
  EXPECT_LT(path, IndexPath(8, 1));
  EXPECT_EQ(IndexPath(3).section(), NSNotFound);
  EXPECT_EQ(IndexPath().row(), NSNotFound);
  EXPECT_NE(std::hash<IndexPath>()(path), std::hash<IndexPath>()(IndexPath(1, 7)));
}

}
