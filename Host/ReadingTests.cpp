// What people who don't see it hear of the whole interface.
#include <gmock/gmock.h>

#include <filesystem>
#include <set>

#include "Host/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

using CorvinaFoundation::Device;

std::vector<AccessibleElement> inOneRow(const std::vector<AccessibleElement>& elements) {
  std::vector<AccessibleElement> all;
  for (auto& each : elements) {
    all.push_back(each);
    for (auto& inner : inOneRow(each.inner)) all.push_back(inner);
  }
  return all;
}

class ReadingTest : public AppOnDeviceTest {
 protected:
  void readPage() {
    const auto size = UIScreen::main()->bounds().size;
    std::vector<std::string> before;
    for (int screens = 0; screens < 100; ++screens) {
      const auto elements = inOneRow(accessibleElements());
      std::vector<std::string> names;
      for (auto& each : elements) {
        if (!names.empty() && names.back() == each.name) twice.insert(each.name);
        names.push_back(each.name);
      }
      findNameless(*app->window(), elements);
      if (names == before) return;
      before = names;
      InputDispatcher::shared().wheelTurned({size.width * 0.6, size.height / 2}, {0, size.height * 0.7});
      wait(1);
    }
  }
  void findNameless(const UIView& view, const std::vector<AccessibleElement>& elements) {
    for (auto& subview : view.subviews()) {
      if (subview->isHidden() || subview->alpha() < 0.01) continue;
      const auto isInside = [&](auto& each) { return subview->contains(*each.view()); };
      if (!as<UICollectionViewCell>(subview)) {
        findNameless(*subview, elements);
      } else if (std::ranges::none_of(elements, isInside)) {
        nameless.insert(subview->description());
      }
    }
  }

  std::set<std::string> nameless, twice;
};

}

TEST_P(ReadingTest, everyKindOfRowHasANameAndSaysItOnce) {
  std::vector<std::string> pages{"gallery"};
  for (const auto& file : std::filesystem::directory_iterator(Bundle::main()->folder() + "/Catalogue/gallery"))
    pages.push_back("gallery/" + file.path().stem().string());
  for (auto& page : pages) {
    app->open(*URL::parse("https://catalogue.example/" + page));
    wait(2);
    readPage();
  }
  EXPECT_THAT(nameless, testing::IsEmpty());
  EXPECT_THAT(twice, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(, ReadingTest,
                         testing::Values(std::pair{"phone", Device::phone()}, std::pair{"mac", Device::mac()}),
                         [](const auto& device) { return device.param.first; });

}
