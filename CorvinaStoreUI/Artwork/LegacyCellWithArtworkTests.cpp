// Long lists that are scrolled while their pictures come late, in the wrong order, or not at all.
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"

#include <gmock/gmock.h>

#include <random>

#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Models/Brick.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Artwork/ArtworkCollectionViewCell.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Dimension = NSCollectionLayoutDimension;

// A picture of one colour, which tells whose it is.
std::string pictureFile(int item, CGFloat side) {
  // The item number is split over two channels: red takes its high byte, green its low byte, and
  // blue stays full. Item 300 is 0x012C, so red is 1/255 and green 44/255. One byte alone would
  // repeat after 256 items, and the lists here are longer than that.
  const auto context = make<CGContext>(CGSize{side, side}, 1, true);
  context->setFillColor({(item >> 8 & 255) / 255.0, (item & 255) / 255.0, 1});
  context->fill(CGRect(0, 0, side, side));
  const auto file = context->image()->encodePNG();
  return {reinterpret_cast<const char*>(file.data()), file.size()};
}
// Undoes the colouring of pictureFile from the first pixel. The shift drops blue and the mask
// drops alpha, which leaves red above green: 0xFF012CFF gives 0x012C, which is 300.
int itemShownBy(const UIImage& image) { return int(image.cgImage()->pixels()[0] >> 8 & 0xffff); }

// Every request for data is parked in waiting with the number of its item, and a test decides when
// and in which order the answers go out. Requests by load are never answered.
class SlowCatalogue : public Object, public StoreDataProvider {  // answers when it is told to
 public:
  Later<JSONObject> load(StoreRequest) override { return make<Promise<JSONObject>>(); }
  Later<std::string> loadData(URL url) override {
    auto answer = make<Promise<std::string>>();
    // The host of the URL is the item's number, as List::init writes it, so the catalogue knows
    // whose picture is wanted without a table.
    waiting.push_back({std::stoi(*url.host()), answer});
    return answer;
  }
  Combine::AnyPublisher<URL> changes() override { return Combine::PassthroughSubject<URL>(); }
  std::optional<MCRBagContract> bagContract() override { return {}; }
  void answerOne(std::size_t which) {
    // A copy, since the entry is erased before the answer goes out. A request that arises while
    // the promise settles then finds the list in a settled state.
    const auto [item, answer] = waiting.at(which);
    waiting.erase(waiting.begin() + std::ptrdiff_t(which));
    // Multiples of 7, and so item 0 too, fail. The tests count on this when they work out which
    // rows must have a picture.
    if (item % 7 == 0) return answer->reject(make<Error>("missing"));
    answer->resolve(file(item));
  }
  std::vector<std::pair<int, Later<std::string>>> waiting;
  std::function<std::string(int item)> file = [](int item) { return pictureFile(item, 10); };
};

class List : public Object, public UICollectionViewDataSource, public UICollectionViewDelegate {
 public:
  // Makes bricks whose pictures come in two ways. Items 0, 5, 10 and so on carry a fetchImage of
  // their own, whose completion waits in own_; the others have just a URL, which leads to the
  // catalogue.
  void init(Ref<ArtworkLoader> loader, int count) {
    loader_ = std::move(loader);
    for (int i = 0; i < count; i++) {
      const auto brick = make<Brick>();
      const bool bringsItself = i % 5 == 0;
      brick->setArtwork(
          ArtworkModel{.urlTemplate = "https://" + std::to_string(i) + "/{w}x{h}", .width = 1, .height = 1});
      if (bringsItself) {
        auto artwork = *brick->artwork();
        artwork.fetchImage = [this, i](CGSize, std::function<void(Ref<UIImage>)> completion) {
          own_.emplace_back(i, std::move(completion));
        };
        brick->setArtwork(artwork);
      }
      items_.push_back(brick);
    }
  }
  void answerOwnPictures() {
    // The list is emptied before any completion runs, so a picture that is asked for meanwhile is
    // kept for the next call and does not disturb this loop.
    for (const auto& [item, completion] : std::exchange(own_, {})) {
      const auto file = pictureFile(item, 10);
      completion(UIImage::withData(std::as_bytes(std::span(file))));
    }
  }

  NSInteger numberOfSections(UICollectionView&) override { return 1; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return NSInteger(items_.size()); }
  // The registration does nothing with the cell, and the 0 is a dummy value. Pictures therefore
  // come only through the three delegate methods below, which are what the tests are about.
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    return view.dequeueConfiguredReusableCell(cells_, path, 0);
  }
  // A cell made before its row is visible starts its picture here; willDisplay asks again once the
  // row is shown, and didEndDisplaying gives the request up.
  void didMakeAhead(UICollectionView&, const Ref<UICollectionViewCell>& cell, const IndexPath& path) override {
    prefetchLegacyCellArtwork(items_[std::size_t(path.item())], cell, *loader_);
  }
  void willDisplay(UICollectionView&, const Ref<UICollectionViewCell>& cell, const IndexPath& path) override {
    loadLegacyCellArtwork(items_[std::size_t(path.item())], cell, *loader_);
  }
  void didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>& cell, const IndexPath&) override {
    cancelLegacyCellArtwork(cell, *loader_);
  }

 private:
  UICollectionView::CellRegistration<ArtworkCollectionViewCell, int> cells_{
      [](ArtworkCollectionViewCell&, const IndexPath&, int) {}};
  Ref<ArtworkLoader> loader_;
  std::vector<Ref<Brick>> items_;
  std::vector<std::pair<int, std::function<void(Ref<UIImage>)>>> own_;
};

struct ArtworkInLists : testing::Test {
  ArtworkInLists() { resetSystem(); }
  ~ArtworkInLists() override {
    window->setHidden(true);
    catalogue->waiting.clear();  // they hold whoever asked
    resetSystem();
  }
  // Must be called first in each test, as list and view are null until then. Rows are 100 points
  // high and as wide as the view, so an offset of 1200 puts item 12 at the top.
  void show(int count) {
    const auto configuration = make<ClientConfiguration>(nullptr, nullptr, nullptr);
    configuration->setStoreDataProvider(catalogue);
    list = make<List>(make<ArtworkLoader>(configuration, nullptr), count);
    NSCollectionLayoutItem row;
    row.layoutSize = {Dimension::fractionalWidth(1), Dimension::absolute(100)};
    view = make<UICollectionView>(window->bounds(), make<UICollectionViewCompositionalLayout>(
                                                        [row](NSInteger, const NSCollectionLayoutEnvironment&) {
                                                          return NSCollectionLayoutSection(row);
                                                        }));
    view->setDataSource(list);
    view->setDelegate(list);
    window->addSubview(view);
    window->makeKeyAndVisible();
  }

  Ref<SlowCatalogue> catalogue = make<SlowCatalogue>();
  Ref<List> list;
  Ref<UIWindow> window = make<UIWindow>();
  Ref<UICollectionView> view;
};

// Cells are reused while answers arrive in random order, so a late picture could land in a cell
// that now belongs to another row. An empty cell is fine at any step, a wrong picture never.
TEST_F(ArtworkInLists, isNeverThatOfAnotherItem) {
  show(300);
  // A fixed seed makes each run draw the same numbers, so a failure can be repeated.
  std::mt19937 random(7);
  for (int step = 0; step < 400; step++) {
    // Each third step jumps to the top of any of the first 290 rows; the others stay within the
    // first 29 and may cut a row. A draw of 125 gives 12500 or 1250.
    view->setContentOffset({0, CGFloat(random() % 290) * 100 * (step % 3 ? 0.1 : 1)});
    RunLoop::main().run(0.01);
    // Between 0 and 11 answers a step, so some requests outlive several jumps and their cells are
    // reused in the meantime.
    for (auto answers = random() % 12; answers > 0 && !catalogue->waiting.empty(); answers--)
      catalogue->answerOne(random() % catalogue->waiting.size());
    if (step % 9 == 0) list->answerOwnPictures();
    RunLoop::main().run(0.01);
    for (const auto& path : view->indexPathsForVisibleItems()) {
      const auto cell = as<ArtworkCollectionViewCell>(view->cellForItem(path));
      const auto image = cell->artworkView()->image();
      ASSERT_TRUE(!image || itemShownBy(*image) == path.item()) << path.item();
    }
  }
  while (!catalogue->waiting.empty()) catalogue->answerOne(catalogue->waiting.size() - 1);
  // With all requests answered, the newest first, the rows in sight must have reached their final
  // state, which the loop below checks exactly.
  list->answerOwnPictures();
  RunLoop::main().run(1);
  int pictures = 0;
  for (const auto& path : view->indexPathsForVisibleItems()) {
    const auto image = as<ArtworkCollectionViewCell>(view->cellForItem(path))->artworkView()->image();
    // Items that bring their own picture have one even when they are multiples of 7, like 35; of
    // the rest, just the multiples of 7 stay empty.
    EXPECT_EQ(bool(image), path.item() % 5 == 0 || path.item() % 7 != 0) << path.item();
    pictures += bool(image);
  }
  // Guards against a pass in which hardly any row was looked at or filled.
  EXPECT_GT(pictures, 5);
}

// Pictures must be there in the first layout that shows their row, which works only if they were
// asked for while the row was still out of sight.
TEST_F(ArtworkInLists, isThereWhenItsRowComesIntoSight) {
  show(100);
  const auto answerAll = [&] {
    while (!catalogue->waiting.empty()) catalogue->answerOne(0);
    RunLoop::main().run(0.01);
  };
  const auto checkSeen = [&](int firstItem) {
    for (const auto& path : view->indexPathsForVisibleItems()) {
      // Own pictures are never answered in this test, so multiples of 5 are left out along with
      // the failing multiples of 7.
      const bool hasPicture = path.item() % 5 != 0 && path.item() % 7 != 0;
      const auto cell = as<ArtworkCollectionViewCell>(view->cellForItem(path));
      EXPECT_TRUE(path.item() < firstItem || !hasPicture || cell->artworkView()->image()) << path.item();
    }
  };
  for (int step = 0; step < 400; step++) {
    // Of every 60 steps 40 go down and 20 back up: 600 points forward, 300 back. The 400 steps end
    // at 2400 points, far from the end of the 100 rows.
    const bool turnsRound = step % 60 >= 40;
    view->scrollBy({0, turnsRound ? -15.0 : 15.0});
    // Lays out at once, without a turn of the run loop in which a picture could still arrive.
    window->layoutIfNeeded();
    constexpr int firstScreen = 12;
    // Checked before answerAll, so what is seen came in an earlier step. The first 12 rows are
    // excused, as they had no time ahead of their display.
    checkSeen(firstScreen);
    answerAll();
  }

  // While the page rests, those of the next two screens come.
  for (int turn = 0; turn < 200; turn++) answerAll();
  // Fifteen rows further in one jump, with nothing answered in between: each picture seen now was
  // brought while the page rested.
  view->setContentOffset({0, view->contentOffset().y + 1500});
  window->layoutIfNeeded();
  checkSeen(0);
}

// Scrolls through ten thousand rows and measures how much pixel memory is still held at the end.
TEST_F(ArtworkInLists, takesTheMemoryOfTheLatestOnes) {
  // Encoded once and handed out for every item. Which item it belongs to does not matter here,
  // only its size.
  catalogue->file = [large = pictureFile(1, 300)](int) { return large; };
  show(10'000);
  // Weak, so that the test itself keeps no picture alive and counts just what others still hold.
  std::vector<Weak<CGImage>> seen;
  for (int row = 0; row < 9'990; row += 80) {
    view->setContentOffset({0, row * 100.0});
    RunLoop::main().run(0.01);
    while (!catalogue->waiting.empty()) catalogue->answerOne(0);
    RunLoop::main().run(0.01);
    for (const auto& path : view->indexPathsForVisibleItems())
      if (const auto image = as<ArtworkCollectionViewCell>(view->cellForItem(path))->artworkView()->image())
        seen.push_back(image->cgImage());
  }
  // An image may have been seen more than once; the set lets each living one count a single time.
  std::set<Ref<CGImage>> alive;
  std::size_t memory = 0;
  for (const auto& each : seen)
    if (const auto image = each.lock(); image && alive.insert(image).second) memory += image->pixels().size_bytes();
  EXPECT_GT(seen.size(), 700u);
  EXPECT_EQ((*alive.begin())->width(), 200);  // 100 points on this screen
  // A picture of 200 by 200 pixels takes 160,000 bytes. Ten of them are allowed above the limit,
  // for those that views hold on their own.
  EXPECT_LE(memory, pictureCacheLimit + 10 * 200 * 200 * 4);
}

}
}
