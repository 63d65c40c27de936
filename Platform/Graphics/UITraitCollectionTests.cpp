/*
 * Covers comparing and merging trait collections, and the nesting of the blocks that make them
 * current. The later tests rely on the base that applies outside of blocks having the light style,
 * and count how often a source is asked.
 */
#include "Platform/Graphics/UITraitCollection.h"

#include <gmock/gmock.h>

#include <thread>

namespace CorvinaKit {

namespace {

struct CompactTrait {
  static constexpr const char* identifier = "compact";
  static constexpr bool defaultValue = false;
};

TEST(UITraitCollection, containsWhatTheOtherSets) {
  UITraitCollection empty, dark{.userInterfaceStyle = UIUserInterfaceStyle::dark};
  auto darkPhone = dark.applying({.userInterfaceIdiom = UIUserInterfaceIdiom::phone});
  EXPECT_TRUE(empty.containsTraits(empty));
  EXPECT_TRUE(darkPhone.containsTraits(empty));
  EXPECT_TRUE(darkPhone.containsTraits(dark));
  EXPECT_FALSE(dark.containsTraits(darkPhone));
  EXPECT_FALSE(empty.containsTraits(dark));
  // An unspecified value against a set one is a difference too, though containsTraits() accepts an
  // unspecified value in its argument.
  EXPECT_EQ(dark.differences(darkPhone), UITrait::userInterfaceIdiom);
}

TEST(UITraitCollection, takesAnUnsetCustomTraitAsItsDefault) {
  UITraitCollection unset, same, other;
  same.setValue<CompactTrait>(false);
  other.setValue<CompactTrait>(true);
  EXPECT_EQ(unset, same);
  EXPECT_EQ(same, unset);
  EXPECT_EQ(other.differences(unset), UITrait::custom);
  EXPECT_EQ(same.differences(other), UITrait::custom);
  // A custom trait that is explicitly set to its default still overrides: false replaces true.
  EXPECT_FALSE(other.applying(same).value<CompactTrait>());
}

TEST(UITraitCollection, isCurrentWhileABlockRuns) {
  auto style = [] { return UITraitCollection::current().userInterfaceStyle; };
  UITraitCollection::performAsCurrent({.userInterfaceStyle = UIUserInterfaceStyle::dark}, [&] {
    // The inner traits replace the outer ones and aren't merged with them, so the dark style
    // doesn't show through.
    UITraitCollection::performAsCurrent({}, [&] { EXPECT_EQ(style(), UIUserInterfaceStyle::unspecified); });
    EXPECT_EQ(style(), UIUserInterfaceStyle::dark);
    // What is current belongs to a thread, so a new one starts with the base even while this block
    // runs.
    std::thread([&] { EXPECT_EQ(style(), UIUserInterfaceStyle::light); }).join();
  });
  EXPECT_EQ(style(), UIUserInterfaceStyle::light);
}

TEST(UITraitCollection, isAskedForOnceABlockLooks) {
  int asked = 0;
  const auto find = [&] {
    asked++;
    auto traits = UITraitCollection::current();  // those around the block
    traits.displayScale *= 2;
    return std::make_shared<UITraitCollection>(traits);
  };
  const auto scale = [] { return UITraitCollection::current().displayScale; };
  UITraitCollection::performAsCurrent({.displayScale = 3}, [&] {
    UITraitCollection::performAsCurrentLazily(find, [] {});
    EXPECT_EQ(asked, 0);
    UITraitCollection::performAsCurrentLazily(find, [&] {
      // The inner source looks at the traits around it and so makes the outer source run first: 3
      // becomes 6, then 12. The outer result is kept, so the next check gets 6 without a third
      // call.
      UITraitCollection::performAsCurrentLazily(find, [&] { EXPECT_EQ(scale(), 12); });
      EXPECT_EQ(scale(), 6);
    });
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(scale(), 3);
  });
}

}

}
