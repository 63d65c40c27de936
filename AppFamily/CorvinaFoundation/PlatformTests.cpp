/*
 * Checks devices, feature flags and caches through the state that the process shares, such as the
 * main screen and the current traits. Each device made current replaces the last, so the order of
 * the checks matters.
 */
#include "AppFamily/CorvinaFoundation/Platform.h"

#include <gtest/gtest.h>

#include <tuple>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::CorvinaFoundation {
namespace {

TEST(Device, tellsPlatformAndScreen) {
  resetFamily();
  EXPECT_FALSE(Platform::current().isMac || Platform::current().supportsPointer || Platform::current().isSmallPhone);
  // Takes the device by value, so only the copy gets the new width.
  const auto sizeClass = [](Device device, CGFloat width) {
    device.size.width = width;
    device.becomeCurrent();
    return UITraitCollection::current().horizontalSizeClass;
  };
  // The two widths on either side of the limit for tablets. A phone stays compact and a mac
  // regular, whatever the width.
  EXPECT_EQ(sizeClass(Device::tablet(), 677), UIUserInterfaceSizeClass::compact);
  EXPECT_EQ(sizeClass(Device::tablet(), 678), UIUserInterfaceSizeClass::regular);
  EXPECT_EQ(sizeClass(Device::phone(), 844), UIUserInterfaceSizeClass::compact);
  EXPECT_EQ(sizeClass(Device::mac(), 500), UIUserInterfaceSizeClass::regular);
  // Rests on the last call above, which left a mac 500 points wide as the current device. So do
  // the two checks after it.
  EXPECT_TRUE(Platform::current().isMac && Platform::current().supportsPointer);
  EXPECT_EQ(Platform::preferred(1, 2), 2);
  EXPECT_EQ(UIScreen::main()->bounds().width(), 500);

  // Upright phones and tablets keep their insets. On its side, the phone has its top inset on both
  // sides and at most 21 at the bottom, and is compact in height.
  for (const auto& [device, size, safeArea, isLow] :
       {std::tuple(Device::phone(), CGSize{390, 844}, UIEdgeInsets{47, 0, 34, 0}, false),
        {Device::phone(), CGSize{844, 390}, UIEdgeInsets{0, 47, 21, 47}, true},
        {Device::tablet(), CGSize{1180, 820}, UIEdgeInsets{24, 0, 20, 0}, false}}) {
    auto held = device;
    held.size = size;
    held.becomeCurrent();
    EXPECT_EQ(UIScreen::main()->safeAreaInsets(), safeArea) << size.width;
    EXPECT_EQ(UITraitCollection::current().verticalSizeClass == UIUserInterfaceSizeClass::compact, isLow) << size.width;
  }

  auto small = Device::phone();
  // 667 is less than twice 375, which makes this phone a small one.
  small.size = {375, 667};
  small.becomeCurrent();
  EXPECT_TRUE(Platform::current().isSmallPhone);

  small.scale = 1.5;  // no screen has half a pixel
  small.becomeCurrent();
  // 375 * 1.5 = 562.5 and 667 * 1.5 = 1000.5 pixels are rounded up, then turned back into points.
  EXPECT_EQ(UIScreen::main()->bounds().size, CGSize(563 / 1.5, 1001 / 1.5));
}

TEST(Corvina, asksForFlagsAnew) {
  resetFamily();
  // Asked once before the flag is set, so an answer kept from this call would fail the check
  // below.
  EXPECT_FALSE(isFeatureEnabled(Corvina::newPlayButton));
  FeatureFlags::set("Corvina", "newPlayButton", true);
  EXPECT_TRUE(isFeatureEnabled(Corvina::newPlayButton));
}

TEST(Cache, isEmptiedInTheBackgroundIfItWasMadeSo) {
  const auto kept = make<Cache<int, int>>(), emptied = make<Cache<int, int>>(true);
  int calls = 0;
  // Each cache is asked twice for the same key. The second time it has the 7, so the closure runs
  // once for each, twice in all.
  for (const auto& cache : {kept, emptied, kept, emptied}) EXPECT_EQ(cache->get(1, [&] { return ++calls, 7; }), 7);
  EXPECT_EQ(calls, 2);
  NotificationCenter::defaultCenter().post(ZTApplicationDidEnterBackgroundNotification);
  EXPECT_EQ(kept->get(1), 7);
  EXPECT_EQ(emptied->get(1), std::nullopt);
}

TEST(Cache, keepsWhatWasUsedLast) {
  // The limit is 10 and each value counts as its own size.
  const auto cache = make<Cache<int, int>>(false, 10, [](int size) { return std::size_t(size); });
  cache->set(1, 4);
  cache->set(2, 4);
  // Makes 1 more recently used than 2. Adding 5 then brings the total to 13, so 2 goes and 9
  // remains.
  cache->get(1);
  cache->set(3, 5);
  EXPECT_EQ(cache->get(2), std::nullopt);
  EXPECT_EQ(cache->get(1), 4);
  // 5 + 5 just fits. Were the old 4 still counted, the total would be 14 and 3, by now the least
  // recently used, would go.
  cache->set(1, 5);  // in place of the 4
  EXPECT_EQ(cache->get(3), 5);
  cache->set(4, 50);  // the latest stays, however large
  EXPECT_EQ(cache->get(4), 50);
  EXPECT_EQ(cache->get(1), std::nullopt);
}

}
}
