/*
 * Checks the header background from scrolling to loading. Some tests drive a bare cell or
 * background view by hand; others show a shelf page on a chosen device and turn it. The device is
 * shared by the whole process, so the fixture resets the system before and after each test. Tests
 * of loading run the main loop for a second so that delayed fetches can finish.
 */
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Headers/FadedBlurView.h"
#include "CorvinaStoreUI/Headers/RoomUberCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/UberBackgroundView.h"
#include "CorvinaStoreUI/Headers/UberEpisodeBackgroundView.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIRefreshControl.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGColor red{1, 0, 0}, blue{0, 0, 1};

// At a scale of 1, points and pixels are the same, so the sizes in the tests are the picture's
// own.
Ref<UIImage> picture(CGSize size, CGColor color = red) {
  const auto context = make<CGContext>(size, 1, true);
  context->setFillColor(color);
  context->fill({{}, size});
  return make<UIImage>(context->image(), 1.0);
}

// A shelf with a single room header, the shortest way to get a real uber cell on a page.
ModernShelf room(const ArtworkModel& artwork, const std::string& identifier = "room") {
  const auto item = make<RoomUber>();
  item->setIdentifier(identifier);
  item->setArtwork(artwork);
  ModernShelf shelf;
  shelf.identifier = "header";
  shelf.itemPresentation.itemKind = ModernShelf::ItemKind::roomUber;
  shelf.items = {item};
  return shelf;
}

// The base class doesn't animate its background, so the fade needs a cell that asks for it.
struct FadingCell : UberCollectionViewCell {
  bool animateBackground() const override { return true; }
};

struct UberCollectionViewCellTest : testing::Test {
  UberCollectionViewCellTest() { resetSystem(); }
  ~UberCollectionViewCellTest() override { resetSystem(); }
};

TEST_F(UberCollectionViewCellTest, theBackgroundReachesUnderTheBarsAndStretches) {
  Device::phone().becomeCurrent();
  ShelvesTestPage page;
  page.show(
      {room(testArtwork("soup-weather")), testShelf("more", 40, {.itemKind = ModernShelf::ItemKind::largeLockup})});
  const auto cell = as<UberCollectionViewCell>(page.view->cellForItem({0, 0}));
  ASSERT_TRUE(cell);
  EXPECT_EQ(cell->frame(), (CGRect{0, 0, 390, 112}));
  const auto& background = *cell->uberBackgroundView();
  constexpr CGFloat bars = 47;
  // Here scrolled counts from the position at rest, whose content offset is -47; a value of -50
  // therefore sets -97. The cell is told by hand and then laid out, since offsetChanged just marks
  // it as needing layout.
  const auto check = [&](CGFloat scrolled, CGRect place, CGFloat zoomFactor) {
    SCOPED_TRACE(scrolled);
    page.view->setContentOffset({0, scrolled - bars});
    cell->offsetChanged(*page.view);
    cell->layoutIfNeeded();
    EXPECT_EQ(background.frame(), place);
    EXPECT_EQ(background.offset(), scrolled);
    EXPECT_NEAR(background.zoomFactor(), zoomFactor, 1e-9);
  };
  const CGRect atRest{0, -bars, 390, 112 + bars};
  check(0, atRest, 1);
  // Scrolled up, the frame in the cell stays the same and the background's offset alone changes.
  check(100, atRest, 1);
  // The background begins at -97 and is 209 high instead of 159, so its lower edge is still at
  // 112.
  check(-50, {0, -bars - 50, 390, 112 + bars + 50}, (112 + bars + 50) / (112 + bars));

  const auto refresh = make<UIRefreshControl>(CGRect{});
  page.view->setRefreshControl(refresh);
  // Refreshing enlarges the inset at the top, so an offset that still fits bars of 47 shows that
  // this part was taken off.
  refresh->beginRefreshing();
  cell->offsetChanged(*page.view);
  EXPECT_EQ(background.offset(), page.view->contentOffset().y + bars);  // the wheel is no bar
}

TEST_F(UberCollectionViewCellTest, writesAsItsPictureNeedsItWhereTheDocumentHasNoColour) {
  using Style = UIUserInterfaceStyle;
  const auto cell = make<UberCollectionViewCell>(CGRect{0, 0, 390, 300});
  const auto loader = startServicesOfTestApp()->inject<ArtworkLoader>();
  const auto header = make<ChannelHeader>();
  // A channel header without colour or style leaves the cell unspecified until a picture comes.
  cell->applyBackground(*header, *loader);
  EXPECT_EQ(cell->interfaceStyle(), Style::unspecified);
  // Stands in for the loader's delivery, which ends in the same call.
  cell->setImage(picture({10, 10}, {0, 0, 0.3}));
  EXPECT_EQ(cell->interfaceStyle(), Style::dark);
  const auto& background = *cell->uberBackgroundView();
  // The fallback colour is resolved with the background view's own traits, so this fails if the
  // style reaches just the content view.
  EXPECT_TRUE(isDark(UIColor::fixed(background.backgroundColor()->cgColor(background.traitCollection()))));
  header->setBackgroundColor(UIColor::white());
  // Now the white background decides, and the same dark picture must not change the style back.
  cell->applyBackground(*header, *loader);
  cell->setImage(picture({10, 10}, {0, 0, 0.3}));
  EXPECT_EQ(cell->interfaceStyle(), Style::light);
}

TEST_F(UberCollectionViewCellTest, fadesOutBelowItsOwnButtonsTouches) {
  const auto cell = make<UberCollectionViewCell>(CGRect{0, 0, 390, 300});
  const auto button = make<UIView>(CGRect{100, 100, 50, 50});
  cell->contentView()->addSubview(button);
  cell->setFadeOut(0.5);
  // The fading view has to lie above the content to cover it, and yet the hit test below must find
  // the button.
  EXPECT_EQ(cell->subviews().back(), cell->fadeOutView());
  EXPECT_EQ(cell->hitTest({120, 120}, nullptr), button);
}

TEST_F(UberCollectionViewCellTest, onlyTheFirstPictureFadesIn) {
  const auto cell = make<FadingCell>(CGRect{0, 0, 390, 300});
  const auto window = make<UIWindow>();
  window->addSubview(cell);
  window->makeKeyAndVisible();
  // Lets the animation run for some time, then paints the window and takes the colour at one point
  // well inside the picture.
  const auto colorAfter = [&](double seconds) {
    RunLoop::main().run(seconds);
    return Painting("uber", {390, 300}, [&](CGContext& context) { window->paint(context); }).color({195, 130});
  };
  cell->setBackground(UIColor::fixed(blue));
  cell->setImage(picture({40, 40}));
  // The fade takes 0.25 seconds, so after 0.12 the red picture and the blue below it both show.
  const auto between = colorAfter(0.12);
  EXPECT_GT(between.red, 0.2);
  EXPECT_GT(between.blue, 0.2);
  // By now 0.32 seconds have passed and the fade is over.
  EXPECT_PRED2(isNear, colorAfter(0.2), red);
  cell->setImage(picture({40, 40}, blue));
  // No time is given, so a second picture that faded in would still show the first one's red.
  EXPECT_PRED2(isNear, colorAfter(0), blue);
  // Red comes in between, so the blue seen next can only be the background colour and not the
  // previous picture.
  cell->setImage(picture({40, 40}));
  cell->setImage(nullptr);
  EXPECT_PRED2(isNear, colorAfter(0), blue);  // the colour is still there
  window->setHidden(true);
}

TEST_F(UberCollectionViewCellTest, showsNothingOfAnEarlierHeader) {
  ShelvesTestPage page;
  const auto cell = make<UberCollectionViewCell>(CGRect{0, 0, 390, 300});
  const auto loader = page.graph->inject<ArtworkLoader>();
  const auto header = make<ShowHeader>();
  header->setBackgroundColor(UIColor::white());
  header->setBackgroundArtwork(testArtwork("soup-weather"));
  cell->applyBackground(*header, *loader);
  EXPECT_EQ(cell->interfaceStyle(), UIUserInterfaceStyle::light);
  // White is clamped to 0.95, just under this bound.
  EXPECT_LT(cell->uberBackgroundView()->backgroundColor()->cgColor().red, 0.96);  // so that white texts show

  // The second header has neither colour nor picture, so whatever is left of the first would show.
  cell->applyBackground(*make<ShowHeader>(), *loader);  // while the picture is on its way
  RunLoop::main().run(1);
  EXPECT_FALSE(cell->image());
  EXPECT_EQ(cell->interfaceStyle(), UIUserInterfaceStyle::unspecified);
  EXPECT_EQ(cell->uberBackgroundView()->backgroundColor()->cgColor(), headerFallbackColor()->cgColor());

  // Cross-check for the missing picture above: the same wait is long enough for it to load when it
  // is wanted.
  cell->applyBackground(*header, *loader);
  RunLoop::main().run(1);
  EXPECT_TRUE(cell->image());
}

TEST_F(UberCollectionViewCellTest, thePictureIsAsWideAsItsDeviceWantsAndLagsBehind) {
  struct Case {
    Device device;
    CGSize picture;
    CGRect place;
  };
  // On a phone the view's 390 is wider than the 375 wanted, so it sets the width. The portrait
  // picture becomes 600 * 390 / 300 = 780 high, and the landscape and empty ones square. On a
  // tablet 540 is wanted, which overhangs the view by 75 on each side.
  for (const auto& [device, size, place] :
       {Case{Device::phone(), {300, 600}, {0, 0, 390, 780}}, Case{Device::phone(), {600, 300}, {0, 0, 390, 390}},
        Case{Device::phone(), {}, {0, 0, 390, 390}}, Case{Device::tablet(), {300, 300}, {-75, 0, 540, 540}}}) {
    device.becomeCurrent();
    const auto view = make<UberBackgroundView>(UberStyle::standard, CGRect{0, 0, 390, 500});
    // An image without pixels is still an image, so a view is made for it; null would make none.
    view->setImage(size == CGSize() ? make<UIImage>(Ref<CGImage>(), 1.0) : picture(size), false);
    view->layoutIfNeeded();
    const auto& shown = *as<UberBackgroundImageView>(view->backgroundImageView())->backgroundImageView();
    EXPECT_EQ(shown.frame(), place);
    // The size asked for depends on the device alone, and so is 375 even where 390 is shown.
    EXPECT_EQ(view->preferredArtworkSize().width, place.width() == 390 ? 375 : place.width());
    view->setZoomFactor(1.5);
    view->setOffset(-80);
    view->layoutIfNeeded();
    // Zooming stretches just the height, here from 780 to 1170 in the first case.
    EXPECT_EQ(shown.frame().height(), place.height() * 1.5);
    // The wanted width is read anew at each layout. Neither view changes its size here, so both
    // have to be marked by hand.
    Device::mac().becomeCurrent();
    view->setNeedsLayout();
    view->backgroundImageView()->setNeedsLayout();
    view->layoutIfNeeded();
    EXPECT_EQ(shown.frame().width(), 540) << "in a window that has become wide";
  }

  Device::phone().becomeCurrent();
  const auto narrow = make<UberBackgroundView>(UberStyle::standard, CGRect{0, 0, 320, 500});
  // Set before the picture, whose view takes the flag over when it is made. Without it the width
  // would be 375.
  narrow->setHoldsName(true);
  narrow->setImage(picture({300, 300}), false);
  narrow->layoutIfNeeded();
  EXPECT_EQ(as<UberBackgroundImageView>(narrow->backgroundImageView())->backgroundImageView()->frame(),
            CGRect(0, 0, 320, 320))
      << "or the name in it would be cut";

  auto low = Device::mac();
  low.size = {600, 650};
  low.becomeCurrent();
  narrow->setFrame({0, 0, 600, 500});
  narrow->layoutIfNeeded();
  // The picture may fill the width as long as the name can end at 450 or lower, since 450 / 0.75 =
  // 600.
  EXPECT_EQ(as<UberBackgroundImageView>(narrow->backgroundImageView())->backgroundImageView()->frame().width(), 600)
      << "from edge to edge";
}

TEST_F(UberCollectionViewCellTest, aPictureIsAskedForAnewInTheSizeOfTheTurnedPage) {
  auto upright = Device::tablet();
  std::swap(upright.size.width, upright.size.height);
  upright.becomeCurrent();
  ShelvesTestPage page;
  page.show({room(testArtwork("soup-weather"))});
  RunLoop::main().run(1);
  // Looks the cell up each time, so the test doesn't depend on the page keeping the same one when
  // it turns.
  const auto picture = [&] { return as<RoomUberCollectionViewCell>(page.view->cellForItem({0, 0}))->image(); };
  const auto before = picture();
  ASSERT_TRUE(before);
  page.turn(Device::tablet());
  // Has to be longer than the 0.2 seconds a changed size must last before the picture is fetched
  // again.
  RunLoop::main().run(1);
  // Compares the image objects, not their looks: another object means another delivery.
  EXPECT_NE(picture(), before);
}

TEST_F(UberCollectionViewCellTest, aRoomIsAsHighAsTheWidthAllows) {
  Device::tablet().becomeCurrent();
  ShelvesTestPage page;
  page.show(
      {room(testArtwork("soup-weather")), testShelf("more", 4, {.itemKind = ModernShelf::ItemKind::largeLockup})});
  const auto cell = [&] { return as<RoomUberCollectionViewCell>(page.view->cellForItem({0, 0})); };
  EXPECT_EQ(cell()->frame().height(), 310);
  auto narrow = Device::tablet();
  narrow.size.width = 390;
  page.turn(narrow);
  EXPECT_EQ(cell()->frame(), (CGRect{0, 0, 390, 112}));
  // Turning back shows that the height follows the width both ways and that the low one isn't
  // kept.
  page.turn(Device::tablet());
  EXPECT_EQ(cell()->frame(), (CGRect{0, 0, 1180, 310}));
}

TEST_F(UberCollectionViewCellTest, aBlurFadesInOverTheSameDistanceAtAnyHeight) {
  const auto blur = make<FadedBlurView>(50.0, std::vector{UIColor::clear(), UIColor::black()}, std::vector{0.0, 54.0});
  const auto mask = as<CAGradientLayer>(blur->layer()->mask());
  ASSERT_TRUE(mask);
  // Two colours go in and three stops come out; the last one holds the end colour down to the
  // lower edge.
  EXPECT_EQ(mask->colors().size(), 3u);
  // The fade ends 54 points down, as a share of the height: 54 / 300 = 0.18 and 54 / 540 = 0.1. At
  // 40 the share would exceed 1 and is cut to it, and a height of 0 must not lead to a division by
  // zero.
  for (const auto& [height, locations] : std::map<CGFloat, std::vector<CGFloat>>{
           {300, {0, 0.18, 1}}, {540, {0, 0.1, 1}}, {40, {0, 1, 1}}, {0, {1, 1, 1}}}) {
    blur->setFrame({0, 0, 200, height});
    blur->setNeedsLayout();
    blur->layoutIfNeeded();
    EXPECT_EQ(mask->locations(), locations);
    EXPECT_EQ(mask->frame(), blur->bounds());
  }
}

}
}
