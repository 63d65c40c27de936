// What people who don't see it hear of the whole interface, and press.
#include <gmock/gmock.h>

#include <filesystem>
#include <set>

#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"
#include "Host/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

using CorvinaFoundation::Device;

// Puts each element before those inside it, at any depth, which is the order in which they are
// compared as neighbours.
std::vector<AccessibleElement> inOneRow(const std::vector<AccessibleElement>& elements) {
  std::vector<AccessibleElement> all;
  for (auto& each : elements) {
    all.push_back(each);
    for (auto& inner : inOneRow(each.inner)) all.push_back(inner);
  }
  return all;
}

std::vector<std::string> pagesOfGallery() {
  std::vector<std::string> pages{"gallery"};
  for (const auto& file : std::filesystem::directory_iterator(Bundle::main()->folder() + "/Catalogue/gallery"))
    pages.push_back("gallery/" + file.path().stem().string());
  // The order of a directory is left open by the standard. Sorting keeps the runs alike, which
  // matters as Gaps counts keys across pages.
  std::ranges::sort(pages);
  return pages;
}

// Leaves out each key once, at a time every second one that was always there so far.
class Gaps {
 public:
  // Goes through the parts at any depth and erases keys not yet left out. For a, b and c in three
  // equal objects, b goes from the first, a from the second and c from the third.
  bool make(JSON& in, const std::string& place) {  // false: there is nothing new to leave out
    in.erase("pageUrl");  // other pages would take long
    const auto before = known_.size();
    // The keys are gathered first, since erasing while walking over the items would upset the
    // walk.
    std::vector<std::string> keys;
    for (const auto& [key, part] : in.items()) keys.push_back(key);
    for (const auto& key : keys) {
      const auto name = place + "." + key;
      // A known key doesn't raise the count, so only keys that were always there take turns. What
      // stays is searched in turn.
      if (known_.contains(name) || ++count_ % 2 != 0) {
        make(in[key], name);
      } else {
        in.erase(key);
        known_.insert(name);
      }
    }
    // Entries of a list share one place, so a key left out in the first counts as done for the
    // others.
    for (std::size_t index = 0; in.isArray() && index < in.size(); ++index) make(in[index], place);
    return known_.size() > before;
  }

 private:
  std::set<std::string> known_{};  // by their place
  int count_ = 0;
};

class ReadingTest : public AppOnDeviceTest {
 protected:
  // Reads a screen, scrolls and reads again until the names stay the same, which means the end.
  // The limit of 100 screens stops a page that never settles.
  void readPage() {
    const auto size = UIScreen::main()->bounds().size;
    std::vector<std::string> before;
    for (int screens = 0; screens < 100; ++screens) {
      const auto elements = inOneRow(accessibleElements());
      std::vector<std::string> names;
      for (auto& each : elements) {
        // Two neighbours with the same name would be heard as one thing said twice.
        if (!names.empty() && names.back() == each.name) twice.insert(each.name);
        names.push_back(each.name);
      }
      findNameless(*app->window(), elements);
      if (names == before) return;
      before = names;
      // Turns by less than a screen, so that a row cut off at the edge can be read whole next
      // time.
      InputDispatcher::shared().wheelTurned({size.width * 0.6, size.height / 2}, {0, size.height * 0.7});
      wait(1);
    }
  }
  int pressAll() {  // and return each time
    int pressed = 0;
    for (const auto& each : inOneRow(accessibleElements())) {
      const auto page = as<AnyModernPageViewController>(each.page());
      const auto stack = page ? page->navigationController() : nullptr;
      // Left out is what can't be pressed, what belongs to no page in a navigation stack, and what
      // lies outside the page's own view.
      if (!each.isPressable || !stack || !page->view()->contains(*each.view())) continue;
      each.press();
      wait(0.2);
      // A press may open a menu, present something or push a page. All three are undone, because
      // the remaining elements were gathered from this page.
      MenuPresenter::shared().close();
      app->window()->rootViewController()->dismiss(false);
      stack->popToViewController(page, false);
      ++pressed;
    }
    return pressed;
  }
  // Goes down to the cells and no further: a cell is one row, and a single element somewhere
  // inside it is enough. What is hidden or nearly transparent isn't expected to be heard.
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

  // Gathered over all pages, so that one failure lists every row at fault.
  std::set<std::string> nameless, twice;
};

}

TEST_P(ReadingTest, everyKindOfRowHasANameAndSaysItOnce) {
  for (const auto& page : pagesOfGallery()) {
    app->open(*URL::parse("https://catalogue.example/" + page));
    wait(2);
    readPage();
  }
  EXPECT_THAT(nameless, testing::IsEmpty());
  EXPECT_THAT(twice, testing::IsEmpty());
}

// Shows each shelf by itself under one address, with keys missing from its items, and presses what
// is there. Passing means chiefly that nothing breaks on the way.
TEST_P(ReadingTest, whateverDocumentsLeaveOutTheRestCanBePressed) {
  const auto store = as<FileStoreDataProvider>(ClientConfiguration::current()->storeDataProvider());
  const auto shown = *URL::parse("https://catalogue.example/gallery");
  Gaps gaps;
  int pressed = 0;
  for (const auto& name : pagesOfGallery()) {
    app->open(shown);
    auto page = tableIn(Bundle::main()->folder() + "/Catalogue/" + name + ".json");
    // The loop walks an object of its own, since the shelves of the page are replaced inside it.
    for (auto shelf : JSON(page["shelves"])) {
      auto rows = JSON::array();
      // An item stays only if something new was left out of it, which keeps the number of presses
      // down.
      for (auto item : JSON(shelf["items"]))
        if (gaps.make(item, stringAt(shelf, "itemKind").value_or(""))) rows.push_back(item);
      if (rows.empty()) continue;
      shelf["items"] = rows;
      page["shelves"] = JSON::array({shelf});
      store->setDocument(shown, page);
      wait(0.5);
      pressed += pressAll();
    }
  }
  // Without this the test would also pass if the pages stayed empty.
  EXPECT_GT(pressed, 100);
}

INSTANTIATE_TEST_SUITE_P(, ReadingTest,
                         testing::Values(std::pair{"phone", Device::phone()}, std::pair{"mac", Device::mac()}),
                         [](const auto& device) { return device.param.first; });

}
