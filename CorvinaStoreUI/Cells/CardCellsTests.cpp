/*
 * Puts cards, pills and toggles into a real window and checks what a user would see, hear or
 * touch. The fixture starts a device and its window, show sizes a cell as its shelf would, applies
 * the model and lays it out, and the tests then read frames, texts and spoken labels. Tests with
 * pointers, taps or defaults also run the main loop, because their effects are not expected at
 * once. Device and text size are shared by the whole process, so each test resets them.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Models/Highlight.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/ActionPillCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/EditorialCardCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/HighlightItemCell.h"
#include "CorvinaStoreUI/Cells/PowerSwooshCell.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Cells/ShowcaseCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/ToggleCell.h"
#include "CorvinaStoreUI/Controls/BlurIconButton.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::IsEmpty;

const std::string longTitle = "A title that is much too long for a single line of a card";

// Each test begins on a phone; one that needs another device calls start again, which replaces the
// window.
struct CardCellsTest : testing::Test {
  CardCellsTest() { start(Device::phone()); }
  ~CardCellsTest() override {
    // Hidden before the reset, so that no window of the old device is still showing when the
    // system changes under it.
    window->setHidden(true);
    resetSystem();
  }
  void start(const Device& device) {
    // There is no window yet when the constructor calls this.
    if (window) window->setHidden(true);
    resetSystem();
    // The device comes before the window, so that the window is made with the screen and traits of
    // that device.
    device.becomeCurrent();
    window = make<UIWindow>();
    window->makeKeyAndVisible();
  }
  // Cell needs a ModelType, a static shelfCell with a grid layout and an applyModel. The width is
  // free, and the height is what the grid derives from it.
  template <class Cell> Ref<Cell> show(const Ref<typename Cell::ModelType>& model, CGFloat width = 300) {
    const auto height = Cell::shelfCell({}, window->traitCollection()).grid()->cellHeight.forWidth(width);
    const auto cell = make<Cell>(CGRect{20, 60, width, height});
    // In the window before the model is applied, so that texts are measured with the traits of the
    // window.
    window->addSubview(cell);
    cell->applyModel(model);
    // Forces the layout now; otherwise the frames would still be those from before the model.
    cell->layoutIfNeeded();
    return cell;
  }

  Ref<UIWindow> window;
};

Ref<Showcase> card(const std::string& title, const std::string& subtitle) {
  const auto card = make<Showcase>();
  card->setCaption("New");
  card->setTitle(title);
  card->setSubtitle(subtitle);
  return card;
}

TEST_F(CardCellsTest, keepArtworkAsWideAsTheCardBelowTheTexts) {
  for (const auto& device : {Device::phone(), Device::mac()}) {
    // One card has a title and a subtitle, the other a title that is too long and nothing below
    // it: the two cases that CardTextLayout tells apart.
    for (const auto& [title, subtitle] : {std::pair(std::string("Soup"), "Quillfeather"), std::pair(longTitle, "")}) {
      SCOPED_TRACE(title);
      start(device);
      const auto check = [&](CardCollectionViewCell& cell) {
        const auto artwork = cell.artworkContainer()->frame();
        EXPECT_EQ(artwork.width(), cell.bounds().width());
        EXPECT_NEAR(artwork.maxY(), cell.bounds().maxY(), 1);
        // The subtitle is a C string, so its first character is zero when it is empty. The title
        // is then the lowest text and has taken the second line.
        const auto& lowest = *subtitle ? cell.subtitleLabel() : cell.titleLabel();
        EXPECT_LE(lowest->frame().maxY(), artwork.minY() + 1);
        EXPECT_EQ(cell.titleLabel()->numberOfLines(), *subtitle ? 1 : 2);
        EXPECT_THAT(cutTexts(cell), IsEmpty());
      };
      check(*show<EditorialCardCollectionViewCell>(card(title, subtitle)));
      check(*show<ShowcaseCollectionViewCell>(card(title, subtitle)));
    }
  }
}

TEST_F(CardCellsTest, areReadOutByTheirOwnTexts) {
  const auto shown = show<EditorialCardCollectionViewCell>(card("Soup", "Quillfeather"));
  // This label must lose against the block that the cell set in init. The caption is expected in
  // capitals because applyTexts changes the text itself, not just its look.
  shown->setAccessibilityLabel("Collections");
  EXPECT_EQ(shown->accessibilityLabel(), "NEW, Soup, Quillfeather");
  const auto showcase = card("Soup", "Quillfeather");
  showcase->setOverlayCaption("Second Helping");
  EXPECT_EQ(show<ShowcaseCollectionViewCell>(showcase)->accessibilityLabel(),
            "NEW, Soup, Quillfeather, Second Helping");
}

TEST_F(CardCellsTest, offerToPlayWhereThePointerIs) {
  start(Device::mac());
  const auto item = card("Soup", "Quillfeather");
  item->setPlayAction(make<Action>());
  item->setOverlayCaption(longTitle);
  const auto shown = show<ShowcaseCollectionViewCell>(item);
  // An alpha of exactly 1 is asked for, so a button that is still fading in does not count.
  const auto isOffered = [](const ArtworkContainer& container) {
    return container.playButton() && !container.playButton()->isHidden() && container.playButton()->alpha() == 1;
  };
  // Without a view the point is converted to the window: 20, 20 in a cell at 20, 60 is 40, 80
  // there.
  InputDispatcher::shared().pointerMoved(shown->convertTo(CGPoint{20, 20}, nullptr));
  RunLoop::main().run(1);
  ASSERT_TRUE(isOffered(*shown->artworkContainer()));
  const auto button = shown->artworkContainer()->playButton();
  // The caption is long enough to run under the button, so it has to end where the button begins.
  // The button is converted first, as its frame counts from another view.
  EXPECT_LE(shown->overlayingCaptionLabel()->frame().maxX(), button->convertTo(button->bounds(), shown.get()).minX());

  item->setShowsThumbnail(true);
  // The same cell gets the same model again while the pointer rests, so the button has to change
  // places without a new pointer event.
  shown->applyModel(item);
  shown->layoutIfNeeded();
  EXPECT_FALSE(isOffered(*shown->artworkContainer()));
  EXPECT_TRUE(isOffered(*shown->thumbnailArtworkContainer()));
  EXPECT_LE(shown->overlayingCaptionLabel()->frame().maxX(), shown->thumbnailArtworkContainer()->frame().minX());
}

TEST_F(CardCellsTest, makeRoomForWhatAPillShows) {
  const auto action = make<Action>();
  action->setTitle("Saved");
  const auto shown = show<ActionPillCollectionViewCell>(action);
  // Reads the frame anew at each call, and relies on the label being the second view that the pill
  // adds to its content view.
  const auto label = [&] { return shown->contentView()->subviews()[1]->frame(); };
  // Margins of 16 on both sides leave 300 - 32 = 268 for the label.
  EXPECT_EQ(label(), (CGRect{16, 12, 268, 58}));
  action->setArtwork(ArtworkModel{.urlTemplate = "symbol://bookmark"});
  action->setPresentationStyle(ActionPresentationStyle::chevron);
  shown->applyModel(action);
  shown->layoutIfNeeded();
  // Its middle is at 25 + 32 / 2 = 41, the same as that of the label before: 12 + 58 / 2.
  EXPECT_EQ(shown->artworkView()->frame(), (CGRect{16, 25, 32, 32}));
  // The artwork ends at 16 + 32 = 48, and 6 more points keep the label off it.
  EXPECT_EQ(label().minX(), 54);
  // Without the chevron the label ended at 16 + 268 = 284; now it has to give up more than 10
  // points.
  EXPECT_LT(label().maxX(), 274);
}

TEST_F(CardCellsTest, breakNoWordOfAPillOnAPhone) {
  // Set before the columns are asked for, since both the grid and the font may depend on it.
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
      UIContentSizeCategory::extraExtraExtraLarge);
  const auto action = make<Action>();
  action->setTitle("Recently Updated");
  action->setArtwork(ArtworkModel{.urlTemplate = "symbol://clock"});
  action->setPresentationStyle(ActionPresentationStyle::chevron);
  const auto columns = ActionPillCollectionViewCell::shelfCell({}, window->traitCollection()).grid()->columns;
  // The width that one column really gets in this window, in place of the 300 that show would
  // take.
  const auto column = PageSize{window->bounds().width()}.columnInfo(columns).columnWidth;
  const auto shown = show<ActionPillCollectionViewCell>(action, column);
  const auto label = as<DynamicTypeLabel>(shown->contentView()->subviews()[1]);
  // The title may wrap between its words, but a word wider than the label would have to be broken.
  EXPECT_LE(textSize("Recently", {{NSAttributedStringKey::font, label->font()}}).width, label->frame().width());
}

TEST_F(CardCellsTest, lookRightInEachForm) {
  // The first function fills a window for a form, the second checks the result under the name of
  // that form.
  showInEachForm(
      "cards",
      [](const Ref<UIWindow>& window) {
        const auto action = make<Action>();
        action->setTitle("Society & Culture");
        action->setAccessoryText("12 shows");
        const auto item = make<HighlightItem>();
        item->setTitle("Copper & Static");
        item->setSubtitles({"Lanternfold"});
        const auto who = make<Highlight>();
        who->setSocialHighlight(std::string("Wim"));
        item->setHighlight(who);
        auto y = window->safeAreaInsets().top;
        // The type travels as an argument, because a template parameter of a lambda can't be
        // written plainly at the call. Each cell starts 10 points below the one before.
        const auto add = [&]<class Cell>(std::type_identity<Cell>, const Ref<typename Cell::ModelType>& model) {
          constexpr CGFloat width = 300;
          const auto height = Cell::shelfCell({}, window->traitCollection()).grid()->cellHeight.forWidth(width);
          const auto cell = make<Cell>(CGRect{20, y, width, height});
          window->addSubview(cell);
          cell->applyModel(model);
          y = cell->frame().maxY() + 10;
        };
        add(std::type_identity<EditorialCardCollectionViewCell>(), card("Slow Evenings", "Nothing urgent"));
        add(std::type_identity<HighlightItemCell>(), item);
        add(std::type_identity<PowerSwooshCell>(), action);
      },
      [](const Ref<UIWindow>& window, const std::string& form) {
        SCOPED_TRACE(form);
        EXPECT_THAT(cutTexts(*window), IsEmpty());
        // The second cell added is the HighlightItemCell, and its title is taken to be the second
        // view in its content.
        const auto title = as<UICollectionViewCell>(window->subviews()[1])->contentView()->subviews()[1];
        EXPECT_FALSE(title->isHidden());  // whatever else has no room
      });
}

TEST_F(CardCellsTest, switchADefaultAndFollowIt) {
  const auto model = make<ToggleCellModel>("autoplay", "Go On", "Stop", "After an episode");
  const auto shown = show<ToggleCell>(model, 340);
  const auto& control = *shown->segmentedControl();
  EXPECT_EQ(control.selectedSegmentIndex(), 0);
  // Three quarters of the width lies in the second of two segments: at 200 points the tap lands at
  // 150.
  InputDispatcher::shared().tap(shown->segmentedControl().get(), CGPoint{control.bounds().width() * 0.75, 10});
  RunLoop::main().run(1);
  EXPECT_TRUE(sharedUserDefaults()->boolForKey("autoplay"));
  // Changed behind the back of the cell, which must go back to the first segment without a new
  // model.
  sharedUserDefaults()->set("autoplay", false);
  RunLoop::main().run(1);
  EXPECT_EQ(control.selectedSegmentIndex(), 0);
}

TEST_F(CardCellsTest, holdTheirTextsAtEverySize) {
  for (const auto& device : {Device::phone(), Device::mac()}) {
    for (const auto& [appearance, traits] : appearancesToPaint()) {
      SCOPED_TRACE(appearance);
      start(device);
      // Set after start, which resets the system, and before the cells are made.
      UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(traits.preferredContentSizeCategory);
      const auto action = make<Action>();
      action->setTitle("Soup");
      action->setAccessoryText("12");
      const auto item = make<HighlightItem>();
      item->setTitle("Soup");
      item->setSubtitles({"Oats"});
      // The cells lie on top of each other in the window, so each is checked by itself. The list
      // names their common base, since their types differ.
      for (const auto& cell :
           std::initializer_list<Ref<UIView>>{show<PowerSwooshCell>(action), show<HighlightItemCell>(item),
                                              show<ShowcaseCollectionViewCell>(card("Soup", "Oats"))}) {
        EXPECT_THAT(cutTexts(*cell), IsEmpty());
      }
    }
  }
}

}
}
