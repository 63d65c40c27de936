// Pages of any shelves, treated roughly; after each change every cell in sight shows its own item, and the impressions
// that the page knows are those of what is in sight.
#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "CorvinaStoreUI/Shelves/RandomShelvesTesting.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundView.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Orientation = ModernShelf::ItemPresentation::Orientation;

// shelves_ is the test's own copy of what the page should show: update() edits it and hands it
// over whole. Call check() after each step(). Choices in both come from random_, so one draw more
// or less, even in check(), changes all that a seed does afterwards.
class ShelvesUnderTest {
 public:
  ShelvesUnderTest(unsigned seed, const Device& device) : random_(seed), device_(device) {
    for (int i = 0; i < 8; i++) shelves_.push_back(shelf());
    page.show(shelves_);
  }

  void step() {
    // Of eight draws, 5 to 7 scroll the page up or down and two update it; turning, scrolling
    // sideways and reloading an item get one each.
    switch (below(8)) {
      case 0:
        return turn();
      case 1:
      case 2:
        return update();
      case 3:
        return scrollSideways();
      case 4:
        if (const auto path = itemInSight())
          page.collection->converter().reload(page.collection->converter().item(*path),
                                              *page.collection->converter().section(*path));
        return;
      default:
        // At least 1, even where the shelves are shorter than the view: 700 of content in 800
        // gives -100, hence 1. Thus clamp() gets bounds in order and below() a limit above zero.
        const auto longest = std::max(page.view->contentSize().height - page.view->bounds().height(), 1.0);
        // Two times in three a move by -400 to 499, held within the page; otherwise a jump to some
        // whole offset before the end.
        page.scroll(below(3) ? std::clamp(page.view->contentOffset().y + below(900) - 400, 0.0, longest)
                             : below(int(longest)));
    }
  }

  void check() {
    RunLoop::main().run(1);  // what goes has gone
    expectShowsWhatIsThere(*page.view, page.collection->converter(), *page.metrics);
    for (const auto& view : page.view->subviews())
      if (const auto background = as<ShelfBackgroundView>(view)) {
        // Compared with the shelf that now stands at the view's index path, by its own
        // presentation, not the adjusted one. Where no shelf stands, the view must have no
        // background.
        const auto shelf = page.collection->converter().section(background->layoutAttributes().indexPath);
        EXPECT_EQ(background->background(), shelf ? shelf->itemPresentation.background : std::nullopt);
      }
    if (below(4) == 0) checkLayout();
  }

  // Updates leave shelves as they are that haven't changed. They lie where they would if all were laid out anew.
  void checkLayout() {
    const auto layout = page.view->collectionViewLayout();
    // From -1e6 to 9e6 both ways, so that shelves out of sight are compared too.
    const auto elements = [&] { return layout->layoutAttributesForElements({-1e6, -1e6, 1e7, 1e7}); };
    // Must be taken before the layout is invalidated, as elements() asks the live layout each
    // time.
    const auto kept = elements();
    layout->invalidateLayout();
    page.window->layoutIfNeeded();
    const auto anew = elements();
    // The loop pairs elements by position; with unequal counts this leaves the method before an
    // index can run past the end.
    ASSERT_EQ(kept.size(), anew.size());
    for (std::size_t i = 0; i < kept.size(); i++) {
      EXPECT_EQ(kept[i].representedElementKind, anew[i].representedElementKind);
      EXPECT_EQ(kept[i].separators, anew[i].separators);
      EXPECT_NEAR(kept[i].frame.minY(), anew[i].frame.minY(), 1e-6);
      EXPECT_NEAR(kept[i].frame.height(), anew[i].frame.height(), 1e-6);
    }
  }

  ShelvesTestPage page;

 private:
  int below(std::size_t limit) { return random_.below(int(limit)); }

  // Goes through the page's own parsing. The local page hides the member of that name. If parsing
  // drops the shelf, another is drawn until one stays.
  ModernShelf shelf() {
    JSONContext context;
    const auto page = fromJSON<Page>({{"id", "page"}, {"shelves", JSON::array({random_.shelf()})}}, context);
    const auto& shelves = page.value()->shelves();
    return shelves.empty() ? shelf() : shelves.front();  // some kinds want more than there is
  }

  void update() {
    // One to three passes, as below(3) gives 0 to 2. An item goes only if another remains, so no
    // shelf is emptied here.
    for (int i = below(3); i >= 0 && !shelves_.empty(); i--) {
      auto& items = shelves_[below(shelves_.size())].items;
      if (items.size() > 1) items.erase(items.begin() + below(items.size()));
      if (below(3) == 0) std::ranges::shuffle(items, random_.generator());
    }
    if (below(4) == 0 && !shelves_.empty()) changeKind(shelves_[below(shelves_.size())]);
    if (below(8) == 0 && !shelves_.empty()) shelves_.push_back(shelves_[below(shelves_.size())]);  // repeated
    // Leaves at least three shelves, so that below() still has something to choose from.
    if (below(2) && shelves_.size() > 3) shelves_.erase(shelves_.begin() + below(shelves_.size()));
    // The limit is one more than the size, so the new shelf may also land behind the last.
    if (below(2)) shelves_.insert(shelves_.begin() + below(shelves_.size() + 1), shelf());
    if (below(4) == 0) std::ranges::shuffle(shelves_, random_.generator());
    page.collection->apply(shelves_, below(2));
  }

  void changeKind(ModernShelf& shelf) {  // to another that shows the same items
    using enum ModernShelf::ItemKind;
    auto& presentation = shelf.itemPresentation;
    // Kept from before the change, so that both tests below go by the kind the shelf came with.
    const auto kind = presentation.itemKind;
    presentation.orientation = below(2) ? Orientation::horizontal : Orientation::vertical;
    // Relies on the order of the enum: the kinds from 0 to episodeSingleShow are exchanged freely,
    // so one put in among them must be able to show the same items.
    if (kind <= episodeSingleShow) presentation.itemKind = ModernShelf::ItemKind(below(int(episodeSingleShow) + 1));
    if (kind == largeLockup || kind == circleList) presentation.itemKind = below(2) ? largeLockup : circleList;
  }

  void turn() {
    // Starts from the first device rather than the last turn, so only the size differs: 320 to
    // 1319 wide, 400 to 999 high.
    auto device = device_;
    device.size = {320.0 + below(1000), 400.0 + below(600)};
    page.turn(device);
  }

  std::optional<IndexPath> itemInSight() {
    const auto paths = page.view->indexPathsForVisibleItems();
    return paths.empty() ? std::nullopt : std::optional(paths[below(paths.size())]);
  }

  void scrollSideways() {
    const auto path = itemInSight();
    if (!path) return;
    // Any item of a shelf that is in sight, though the item itself may not be. The shelf has at
    // least the one found, so the limit isn't zero.
    const IndexPath target(below(page.view->numberOfItems(path->section())), path->section());
    if (page.view->collectionViewLayout()->strip(path->section()))
      page.view->scrollToItem(target, UICollectionView::ScrollPosition::left, below(2));
  }

  RandomShelves random_;
  Device device_;
  std::vector<ModernShelf> shelves_{};
};

TEST(ShelvesRandomTest, everyCellShowsItsOwnItemAndNothingElseCountsAsSeen) {
  static unsigned seed = 0;  // --gtest_repeat goes on with others
  for (const auto end = seed + 20; seed < end && !testing::Test::HasFailure(); seed++) {
    resetSystem();
    SCOPED_TRACE(seed);
    // Six seeds go through the combinations: 0 is a Mac set right to left, 1 a tablet, 2 a Mac, 3
    // a tablet set right to left.
    auto device = seed % 2 ? Device::tablet() : Device::mac();
    if (seed % 3 == 0) device.direction = UIUserInterfaceLayoutDirection::rightToLeft;
    // Comes before the page is built, which isn't handed the device; ShelvesUnderTest keeps its
    // copy only for turn().
    device.becomeCurrent();
    ShelvesUnderTest shelves(seed, device);
    for (int step = 0; step < 60 && !testing::Test::HasFailure(); step++) {
      SCOPED_TRACE(step);
      shelves.step();
      shelves.check();
    }
  }
}

}
}
