/*
 * Tests the large lockup cells in a window on simulated devices: the room for texts, the spoken
 * label, underlining under the pointer and the deletion button. Each test builds its cells through
 * the fixture's cell(), which sizes them by their own shelfCell() as a shelf would. Frames, hover
 * and configuration updates settle on the run loop, so the tests let it run before they look or
 * tap.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Cells/LargeLockupCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::IsEmpty;

// Fills every line the view can show, with the ordinal too, which the plain cell has to leave out.
Ref<LegacyLockup> lockup(const std::string& title) {
  const auto lockup = make<LegacyLockup>();
  lockup->setTitle(title);
  lockup->setOrdinal("12");
  lockup->setSubtitles(std::vector<std::string>{"Quillfeather"});
  lockup->setExplicit(true);
  return lockup;
}

struct LargeLockupTest : testing::Test {
  LargeLockupTest() { start(Device::phone()); }
  ~LargeLockupTest() override { resetSystem(); }
  // Resets first, so a test can call it again to change the device that the constructor chose.
  void start(const Device& device) {
    resetSystem();
    device.becomeCurrent();
    startServicesOfTestApp();
  }
  template <class Cell> Ref<Cell> cell(const Ref<UIView>& in, CGPoint at, const Ref<LegacyLockup>& item) {
    constexpr CGFloat width = 160;
    // Takes the height from the estimate, so a cut text means that estimate and layout disagree.
    // At a width of 160 it is 160 for the artwork plus the height of the texts.
    const auto height = Cell::shelfCell({}, in->traitCollection()).grid()->cellHeight.forWidth(width);
    const auto cell = make<Cell>(CGRect(at, CGSize{width, height}));
    in->addSubview(cell);
    cell->applyModel(item);
    return cell;
  }
};

// Goes through each appearance on a phone and a Mac, with the plain cell and the chart cell side
// by side.
TEST_F(LargeLockupTest, hasRoomForItsTexts) {
  for (auto device : {Device::phone(), Device::mac()}) {
    for (const auto& [appearance, traits] : appearancesToPaint()) {
      SCOPED_TRACE(appearance);
      device.direction = traits.layoutDirection;
      start(device);
      // Has to follow start(), which resets the system.
      UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(traits.preferredContentSizeCategory);
      const auto window = make<UIWindow>();
      window->makeKeyAndVisible();
      // A phone gives the title one line and a Mac two, so the Mac gets a title that needs both.
      const auto item = lockup(device.idiom == UIUserInterfaceIdiom::phone ? "Soup" : "A title that takes two lines");
      const auto plain = cell<LargeLockupCollectionViewCell>(window, {10, 100}, item)->embeddedView();
      const auto inChart = cell<LargeChartLockupCollectionViewCell>(window, {180, 100}, item)->embeddedView();
      RunLoop::main().run(1);
      for (const auto& view : {plain, inChart}) {
        EXPECT_THAT(cutTexts(*view), IsEmpty());
        EXPECT_FALSE(view->titleLabel()->isHidden());
        EXPECT_FALSE(view->subtitleLabel()->isHidden());
        // Lets the subtitle end up to one point below the view.
        EXPECT_LE(view->subtitleLabel()->frame().maxY(), view->bounds().maxY() + 1);
        const auto title = view->titleLabel()->frame(), badge = view->explicitLabel()->frame();
        // The gap between title and badge is the same in both directions. From right to left, a
        // badge 12 wide ends at 12 and the title starts at 16.
        EXPECT_EQ(view->isRightToLeft() ? title.minX() - badge.maxX() : badge.minX() - title.maxX(), 4);
      }
      EXPECT_FALSE(inChart->ordinalLabel()->isHidden());
      window->setHidden(true);
    }
  }
}

TEST_F(LargeLockupTest, isReadOutByItsOwnTexts) {
  const auto view = make<UIView>();
  const auto shown = cell<LargeLockupCollectionViewCell>(view, {}, lockup("Soup"));
  // The cell's label block wins over a label set from outside.
  shown->setAccessibilityLabel("New Shows");
  // The ordinal "12" is missing because the plain style has no label for it.
  EXPECT_EQ(shown->accessibilityLabel(), "Soup, 🄴, Quillfeather");
}

// Without an action of its own the subtitle is underlined together with the title; with one, they
// are separate links.
TEST_F(LargeLockupTest, underlinesTheLinkBelowThePointer) {
  start(Device::mac());
  const auto window = make<UIWindow>();
  const auto page = make<RecordingPage>();
  window->addSubview(page);
  window->makeKeyAndVisible();
  page->setFrame(window->bounds());
  const auto item = lockup("Soup");
  const auto shown = cell<LargeLockupCollectionViewCell>(page, {100, 100}, item);
  const auto& view = *shown->embeddedView();
  const auto underlined = [](const UILabel& label) {
    const auto attributes = label.attributedText()->value().attributes(0);
    // A clear underline colour counts as no underline. The attribute has to be present, since its
    // value is read unchecked.
    return *valueOf<Ref<UIColor>>(attributes, NSAttributedStringKey::underlineColor) != UIColor::clear();
  };
  const auto pointAt = [&](UILabel& label) {
    RunLoop::main().run(0.5);
    // Points 5 in from the label's left edge, at half its height, in window coordinates. The loop
    // runs first so that the label has its frame.
    InputDispatcher::shared().pointerMoved(label.convertTo(CGPoint{5, label.bounds().midY()}, nullptr));
  };

  pointAt(*view.titleLabel());
  EXPECT_TRUE(underlined(*view.titleLabel()) && underlined(*view.subtitleLabel()));
  InputDispatcher::shared().pointerLeft();
  EXPECT_FALSE(underlined(*view.titleLabel()) || underlined(*view.subtitleLabel()));

  item->setSubtitleAction(make<Action>());
  // The view copies the action out of the lockup, so a changed lockup has to be applied again.
  shown->applyModel(item);
  pointAt(*view.subtitleLabel());
  EXPECT_TRUE(!underlined(*view.titleLabel()) && underlined(*view.subtitleLabel()));
  InputDispatcher::shared().tap(view.subtitleLabel().get());
  // The tap runs the subtitle's own action, and it arrives at the runner of the page around the
  // cell.
  EXPECT_EQ(page->runner->actions.back(), item->subtitleAction());
  window->setHidden(true);
}

// Follows the button through its three states: deletable but not editing, both, and no longer
// editing.
TEST_F(LargeLockupTest, isRemovedByAButtonThatReachesBeyondItsCorner) {
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto shown = cell<LargeLockupCollectionViewCell>(window, {100, 100}, lockup("Soup"));
  int removals = 0;
  shown->setDeletionUITriggered([&](const Ref<UIResponder>& sender) {
    removals++;
    EXPECT_EQ(sender, shown->deletionButton());
  });
  const auto tapBesideCorner = [&] {
    RunLoop::main().run(0.5);
    // This point is outside the cell, so the base's hit test finds nothing and a hit can come only
    // from the overhanging button.
    const auto hit = shown->hitTest({-5, -5}, nullptr);
    if (hit) InputDispatcher::shared().tap(hit.get());
    return hit != nullptr;
  };
  shown->setItemIsDeletable(true);
  EXPECT_FALSE(tapBesideCorner());
  shown->setEditing(true);
  EXPECT_TRUE(tapBesideCorner());
  EXPECT_EQ(removals, 1);
  EXPECT_EQ(shown->deletionButton()->accessibilityLabel(), "Delete");
  EXPECT_EQ(shown->deletionButton()->accessibilityHint(), "Soup");
  shown->setEditing(false);
  EXPECT_FALSE(tapBesideCorner()) << "by a button that nobody sees";
  window->setHidden(true);
}

}
}
