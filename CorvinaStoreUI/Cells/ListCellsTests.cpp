// Rows of lists: labels, links, facts, paragraphs and text fields.
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelUI/Separator.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "CorvinaStoreUI/Cells/Accessory.h"
#include "CorvinaStoreUI/Cells/ExternalLinkCell.h"
#include "CorvinaStoreUI/Cells/InformationCell.h"
#include "CorvinaStoreUI/Cells/LabelCell.h"
#include "CorvinaStoreUI/Cells/LinkListCell.h"
#include "CorvinaStoreUI/Cells/ParagraphCell.h"
#include "CorvinaStoreUI/Cells/SubscriptionLinkCell.h"
#include "CorvinaStoreUI/Cells/TextInputCollectionViewCell.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/ExpandableTextView.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = ModernShelf::ItemKind;
using AccessoryKind = UICellAccessory::Kind;
using testing::ElementsAre;
using testing::IsEmpty;

// Long enough to wrap in a phone's width. It is a const char*, so doubling it takes
// std::string(longText) + longText; two pointers can't be added.
constexpr auto longText =
    "Somebody has to say it: the soup was never about the soup, and the weather had it coming. "
    "Each week two cooks who no longer speak to each other read out the letters that they never sent, "
    "while something simmers that neither of them will admit to having put on the stove. ";

// A test that wants the link to react to the width class passes chevronInCompactWidth in place of
// the default.
Ref<Action> link(const std::string& title, std::uint32_t style = ActionPresentationStyle::chevron) {
  const auto action = make<Action>();
  action->setTitle(title);
  action->setPresentationStyle(style);
  return action;
}
// The value can be a text or a link: callers pass a string for a plain fact and an action for a
// website.
Ref<Information> information(const std::string& title, Information::Value value) {
  const auto information = make<Information>();
  information->setTitle(title);
  information->setValue(std::move(value));
  return information;
}
// Collapsed from the start, since the cell's expand() does nothing for a paragraph that is already
// unfolded, and the test that taps "more" depends on it.
Ref<Paragraph> paragraph(const std::string& text) {
  const auto paragraph = make<Paragraph>();
  paragraph->setText({.content = {text}});
  paragraph->setCollapsed(true);
  return paragraph;
}

// Does the part of a list that matters here: it asks each row for its height and stacks the rows
// from the top. Its subviews have to be collection view cells, because layoutSubviews() uses the
// result of the cast unchecked.
class Column : public UIView {  // of rows as high as they want to be, as in a list
 public:
  // The kind is handed over before the model, so a cell already knows its form when the model
  // arrives. The height of 44 is a start; the next layout replaces it with what the cell asks for.
  template <class Cell, class Model> Ref<Cell> add(const Ref<Model>& model, Kind kind = Kind::label) {
    const auto cell = make<Cell>(CGRect(0, 0, bounds().width(), 44));
    if (const auto shelfCell = as<ShelfUIKitCell>(cell)) shelfCell->configure({.itemKind = kind}, nullptr);
    cell->applyModel(model);
    addSubview(cell);
    return cell;
  }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    CGFloat y = 60;
    for (const auto& subview : subviews()) {
      const auto cell = as<UICollectionViewCell>(subview);
      // The row gets its final width and is laid out at its old height first, because the height
      // it wants depends on how its text wraps in that width. The second setFrame() then changes
      // just the height. Rows of 44 and 100 come to stand at 60 and 104, and the next one at 204.
      cell->setFrame({0, y, bounds().width(), cell->frame().height()});
      cell->layoutIfNeeded();
      const auto height = cell->preferredLayoutAttributesFitting({.frame = cell->frame()}).frame.height();
      cell->setFrame({0, y, bounds().width(), height});
      y += height;
    }
  }
  // A notice from a view deeper inside a row is passed over, so a row has to report its own change
  // before the column measures again.
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override {
    if (subview.superview().get() == this) setNeedsLayout();  // a list, too, asks rows only when they say so
  }
};

// Gives each test a window of its own with an empty column that fills it. resetSystem() runs at
// both ends, so a test that changes the current device puts nothing back itself.
struct ListCellsTest : testing::Test {
  ListCellsTest() {
    resetSystem();
    window->makeKeyAndVisible();
    column->setFrame(window->bounds());
    window->addSubview(column);
  }
  ~ListCellsTest() override {
    window->setHidden(true);
    resetSystem();
  }
  // Keeps the order of the accessories, so a comparison with ElementsAre checks their order too.
  static std::vector<AccessoryKind> kinds(const UICollectionViewListCell& cell) {
    std::vector<AccessoryKind> kinds;
    for (const auto& accessory : cell.accessories()) kinds.push_back(accessory.kind);
    return kinds;
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<Column> column = make<Column>();
};

// showInEachForm() hands in the windows to fill, so the fixture's own is hidden first. Inside
// show, window and column are the parameter and a local, which shadow the fixture's members.
TEST_F(ListCellsTest, areWholeInEachForm) {
  window->setHidden(true);
  const auto show = [](const Ref<UIWindow>& window) {
    const auto column = make<Column>();
    column->setFrame(window->bounds());
    window->addSubview(column);
    column->add<LabelCell>(make<MercatorKit::Label>("1", "A plain label"));
    column->add<LabelCell>(make<MercatorKit::Label>("2", link("A label that leads on")));
    column->add<ExternalLinkCell>(link("Help"));
    column->add<SubscriptionLinkCell>(link("Your Subscriptions"));
    column->add<LinkListCell>(link("Top Charts"), Kind::linkList);
    column->add<InformationCell>(information("Creator", "Quillfeather"), Kind::informationInline);
    column->add<InformationCell>(information("Website", link("Open")), Kind::informationStackedInline);
    column->add<ParagraphCell>(paragraph("A short paragraph."));
  };
  // The form's name goes into the message, or a failure would not tell in which form a text was
  // cut.
  showInEachForm("ListCells", show, [](const Ref<UIWindow>& window, const std::string& form) {
    EXPECT_THAT(cutTexts(*window), IsEmpty()) << form;
  });
}

// Nothing here calls setNeedsLayout() on the column. The rows themselves have to report that their
// size is out of date when a longer model comes in, or the column would keep the old heights.
TEST_F(ListCellsTest, aRowGrowsWithItsText) {
  const auto webLink = column->add<ExternalLinkCell>(link("Help"));
  const auto text = column->add<ParagraphCell>(paragraph("Short."));
  RunLoop::main().run(0.1);
  const auto linkHeight = webLink->frame().height(), textHeight = text->frame().height();
  webLink->applyModel(link(longText));
  text->applyModel(paragraph(longText));
  RunLoop::main().run(0.1);
  EXPECT_GT(webLink->frame().height(), linkHeight);
  EXPECT_GT(text->frame().height(), textHeight);
}

TEST_F(ListCellsTest, aLongFactUnfoldsWhenItIsTapped) {
  const auto item = information("Copyright", longText);
  const auto cell = column->add<InformationCell>(item, Kind::informationStackedInline);
  RunLoop::main().run(0.1);
  const auto height = cell->frame().height();
  // Does what a shelf does on a reload: it applies the same item again, by then unfolded. This
  // also brings the long fact back into the cell after the other one has taken its place.
  cell->setReloadHandler({}, [&] { cell->applyModel(item); });
  const auto action = as<ClosureAction>(cell->selectionAction());
  const auto other = information("Creator", "Quillfeather");
  // The action was taken while the cell showed the long fact. It has to unfold the fact it was
  // made for and not the one the cell holds when it runs, hence the checks on both items.
  cell->applyModel(other);  // before the action runs
  action->closure()({});
  EXPECT_TRUE(item->isExpanded());
  EXPECT_FALSE(other->isExpanded());
  column->setNeedsLayout();
  RunLoop::main().run(0.1);
  // The 20 points keep a small difference in rounding from passing as an unfolded text.
  EXPECT_GT(cell->frame().height(), height + 20);
  // Once unfolded there is nothing left for a tap to do, so the row offers no action.
  EXPECT_FALSE(cell->selectionAction());

  cell->applyModel(other);
  RunLoop::main().run(0.1);
  EXPECT_FALSE(cell->selectionAction()) << "all of it is there";
  // The value is short, but its line break gives it a second line, and that is enough for the row
  // to offer to unfold.
  cell->applyModel(information("Languages", "English\nFrench"));
  RunLoop::main().run(0.1);
  EXPECT_TRUE(cell->selectionAction());
  const auto website = link("Open");
  cell->applyModel(information("Website", website));
  // A link as value is handed out as it is, the same object, not wrapped in a closure.
  EXPECT_EQ(cell->selectionAction(), website);
}

TEST_F(ListCellsTest, aLinkShowsWhatTheMomentNeeds) {
  const auto action = link("Shows", ActionPresentationStyle::chevronInCompactWidth);
  action->setAccessoryText("12");
  const auto cell = column->add<LinkListCell>(action, Kind::linkListLibrary);
  // The flags are set after the model was applied, so the accessories have to be worked out again
  // on each of these calls.
  cell->setItemIsDeletable(true);
  cell->setShouldDisplayMultiSelectUI(true);
  RunLoop::main().run(0.1);
  // The library kind brings the reorder handle, the text "12" the label, the compact width the
  // chevron, and the two flags the delete and multi-select controls.
  EXPECT_THAT(kinds(*cell),
              ElementsAre(AccessoryKind::reorder, AccessoryKind::label, AccessoryKind::disclosureIndicator,
                          AccessoryKind::delete_, AccessoryKind::multiselect));
  window->setTraitOverrides({.horizontalSizeClass = UIUserInterfaceSizeClass::regular});
  RunLoop::main().run(0.1);
  EXPECT_THAT(kinds(*cell), testing::Not(testing::Contains(AccessoryKind::disclosureIndicator)));

  // The run loop turns before the colour is read, because a cell takes over a new state in a later
  // update and not at once.
  const auto isPainted = [&] {
    RunLoop::main().run(0.1);
    const auto title = cell->contentConfiguration()->as<UIListContentConfiguration>()->textProperties.color;
    return title == UIColor::systemWhite();
  };
  cell->setSelected(true);
  EXPECT_TRUE(isPainted());
  // The row is still selected here; editing alone takes the colour away.
  cell->setEditing(true);
  EXPECT_FALSE(isPainted());

  bool isDeleted = false;
  // Runs the accessory's handler directly, without a tap, and expects the cell as sender. Were
  // there no delete accessory, isDeleted would stay false, so the test covers its presence as
  // well.
  cell->setDeletionUITriggered([&](const Ref<UIResponder>& sender) { isDeleted = sender == cell; });
  for (const auto& accessory : cell->accessories())
    if (accessory.kind == AccessoryKind::delete_) accessory.actionHandler();
  EXPECT_TRUE(isDeleted);
}

// The cell stands outside the column, because its separators come with the layout attributes given
// to place().
TEST_F(ListCellsTest, theLineBelowALinkReachesTheEdgeItLeadsTo) {
  const auto cell = make<LinkListCell>(CGRect(0, 100, 390, 50));
  window->addSubview(cell);
  cell->applyModel(link("Shows", ActionPresentationStyle::chevronInCompactWidth));
  cell->place({.frame = cell->frame(), .separators = UIListSeparatorConfiguration()});
  // Finds the separator by its height of 0.5. If there is none, the empty rectangle ends at 0 and
  // the first check against 390 fails.
  const auto line = [&] {
    RunLoop::main().run(0.1);
    for (const auto& view : cell->subviews())
      if (view->frame().height() == 0.5) return view->frame();
    return CGRect();
  };
  const auto leftToRight = line();
  EXPECT_EQ(leftToRight.maxX(), 390);
  EXPECT_GT(leftToRight.minX(), 0);
  // The line is mirrored with the direction: it keeps its width, but now starts at the left edge
  // and leaves its inset at the right.
  auto device = Device::phone();
  device.direction = UIUserInterfaceLayoutDirection::rightToLeft;
  device.becomeCurrent();
  const auto rightToLeft = line();
  EXPECT_EQ(rightToLeft.minX(), 0);
  EXPECT_EQ(rightToLeft.width(), leftToRight.width());
}

TEST_F(ListCellsTest, theGlyphOfALinkFollowsItsTextWhereThereIsRoom) {
  const auto cell = column->add<ExternalLinkCell>(link("Help"));
  // The space from the end of the text to the glyph; a negative value would mean that they
  // overlap.
  const auto gap = [&] {
    RunLoop::main().run(0.1);
    return cell->iconView()->frame().minX() - cell->listContent()->frame().maxX();
  };
  // In compact width the glyph keeps to the far end of the row, well away from the short title. In
  // regular width it follows the text at 10 points.
  EXPECT_GT(gap(), 100);
  window->setTraitOverrides({.horizontalSizeClass = UIUserInterfaceSizeClass::regular});
  EXPECT_NEAR(gap(), 10, 0.5);
  cell->applyModel(link(longText));
  column->setNeedsLayout();
  // A text that fills the row must not push the glyph out: the gap stays small, no text is cut,
  // and the glyph ends at least 8 points before the row does.
  EXPECT_LT(gap(), 11);
  EXPECT_THAT(cutTexts(*cell), IsEmpty());
  EXPECT_LE(cell->iconView()->frame().maxX(), cell->bounds().width() - 8);
}

TEST_F(ListCellsTest, aParagraphUnfoldsAsFarAsItsText) {
  const auto item = paragraph(std::string(longText) + longText);
  const auto cell = column->add<ParagraphCell>(item);
  const auto& text = *cell->expandableTextView();
  int reloads = 0;
  // The cell changes the paragraph and calls this; showing it again is left to the handler, as it
  // would be to a shelf.
  cell->setReloadHandler({}, [&] {
    reloads++;
    cell->applyModel(item);
    column->setNeedsLayout();
  });
  RunLoop::main().run(0.1);
  const auto folded = cell->frame().height();
  // An assertion that ends the test, since tapping a hidden button would make the checks below say
  // nothing.
  ASSERT_FALSE(text.moreButton()->isHidden());
  InputDispatcher::shared().tap(text.moreButton().get());
  RunLoop::main().run(0.1);
  EXPECT_EQ(reloads, 1);
  EXPECT_FALSE(item->isCollapsed());
  EXPECT_TRUE(text.moreButton()->isHidden());
  // The doubled text needs far more than the three lines of the folded form, so unfolding must at
  // least double the height.
  EXPECT_GT(cell->frame().height(), 2 * folded);

  // The same cell now gets a short text: it must shrink, and "more" must not come back although
  // this paragraph is collapsed.
  cell->applyModel(paragraph("Soup."));
  column->setNeedsLayout();
  RunLoop::main().run(0.1);
  EXPECT_TRUE(text.moreButton()->isHidden()) << "without more to show";
  EXPECT_LT(cell->frame().height(), folded);
}

TEST_F(ListCellsTest, aParagraphStandsOnTheBackgroundOfItsShelf) {
  const auto cell = column->add<ParagraphCell>(paragraph(std::string(longText) + longText));
  // add() has already configured the cell without a background, so this call has to replace the
  // default colour behind the text.
  cell->configure({.background = ModernShelf::Background{ModernShelf::Background::Kind::secondary}}, nullptr);
  window->setBackgroundColor(UIColor::secondarySystemBackground());
  RunLoop::main().run(0.1);
  ASSERT_FALSE(cell->expandableTextView()->moreButton()->isHidden());
  const Painting painting("paragraph on a background", window->bounds().size,
                          [&](CGContext& context) { window->paint(context); });
  const auto frame = cell->frame();
  // Taken 20 points below the cell, where just the window's background shows; the cell has to
  // match it.
  const auto color = painting.color({1, frame.maxY() + 20});
  const auto more = cell->expandableTextView()->moreButton();
  // Converting to nullptr gives window coordinates, which the painting uses. The cell's frame
  // needs no conversion, because the column starts at the window's origin.
  const auto corner = more->convertTo(CGPoint{more->bounds().maxX() - 1, 1}, nullptr);
  for (const auto place : {CGPoint{frame.maxX() - 1, frame.minY() + 1}, corner})
    EXPECT_PRED2(isNear, painting.color(place), color);
}

TEST_F(ListCellsTest, theListInAParagraphIsIndentedByTheTextSize) {
  const auto item = make<Paragraph>();
  item->setText(Paragraph::Text::fromZeml("<li>One pot</li>", Paragraph::Text::Kind::attributedWithLists));
  const auto cell = column->add<ParagraphCell>(item);
  // Reads the style at the first character, so the text has to begin with the list entry.
  const auto indentation = [&] {
    RunLoop::main().run(0.1);
    const auto text = cell->expandableTextView()->textView()->attributedText();
    return valueOf<NSParagraphStyle>(text->value().attributes(0), NSAttributedStringKey::paragraphStyle)->headIndent;
  };
  const auto usual = indentation();
  // The paragraph isn't applied again: the cell has to make its text anew when the traits change.
  window->setTraitOverrides({.preferredContentSizeCategory = UIContentSizeCategory::extraExtraExtraLarge});
  EXPECT_GT(indentation(), usual);
}

TEST_F(ListCellsTest, aTextFieldStandsBesideItsCaption) {
  const auto cell = make<TextInputCollectionViewCell>(CGRect(0, 100, 390, 48));
  window->addSubview(cell);
  const auto& caption = *cell->textLabel();
  const auto& field = *cell->textInputField();
  cell->textLabel()->setText("Name");
  cell->setMinTextLabelWidth(120);
  // "Name" is narrower than the minimum of 120, so the field starts 120 + 20 = 140 points after
  // the margin. With a margin of 16 it reaches from 156 to 374.
  for (const CGFloat margin : {0, 16, 40}) {
    cell->setLayoutMargins({0, margin, 0, margin});
    RunLoop::main().run(0.1);
    EXPECT_EQ(caption.frame().minX(), margin);
    EXPECT_EQ(field.frame().minX(), margin + 140);
    EXPECT_EQ(field.frame().maxX(), 390 - margin) << "long texts keep off the edge";
  }
  // The field centres its text, so the baseline lies half the spare height plus the ascender below
  // its top. One point of tolerance allows for rounding.
  const auto captionBaseline = caption.frame().minY() + caption.firstBaselineFromTop();
  const auto textTop = (field.bounds().height() - field.font()->lineHeight()) / 2;
  EXPECT_NEAR(captionBaseline, field.frame().minY() + textTop + field.font()->ascender(), 1);

  std::vector<std::string> heard;
  cell->setTextChangedCallback([&](const std::optional<std::string>& text) { heard.push_back(*text); });
  // The handler resets the cell that is just calling it, so the cell has to get by with its texts
  // and callbacks being cleared during the call.
  cell->setReturnPressedCallback([&](const Ref<UITextField>& pressed) {
    heard.push_back("return in " + *pressed->text());
    cell->prepareForReuse();  // its page goes on to something else
  });
  EXPECT_TRUE(cell->becomeFirstResponder());
  InputDispatcher::shared().type("Wim");
  InputDispatcher::shared().keyPressed({Key::enter});
  // Each key reports the whole text so far, not the new letter. Neither the return key nor the
  // clearing for reuse adds a change of text.
  EXPECT_THAT(heard, ElementsAre("W", "Wi", "Wim", "return in Wim"));
  EXPECT_FALSE(field.text() || caption.text());

  const auto traits = cell->traitCollection();
  const auto height = [&](bool top, bool bottom) {
    return TextInputCollectionViewCell::estimatedSize(320, top, bottom, traits).height;
  };
  // Each separator adds its thickness to the 48 points; at 0.5 each, two of them make 49.
  EXPECT_EQ(height(false, false), 48);
  EXPECT_EQ(height(true, true), 48 + 2 * Separator::thickness(traits));
}

TEST_F(ListCellsTest, aTextFieldStandsBelowACaptionThatLeavesItTooLittleRoom) {
  const auto traits = window->traitCollection();
  // The width of 350 is the cell's 390 less the two margins of 20. The result comes from the
  // frames and not from isBelow, so the test also notices when the estimate and the actual layout
  // disagree.
  const auto place = [&](const std::string& text) {
    const bool isBelow = TextInputCollectionViewCell::wantsFieldBelow({text, "Kennwort"}, 350, traits);
    const auto size = TextInputCollectionViewCell::estimatedSize(390, true, true, traits, isBelow);
    const auto cell = make<TextInputCollectionViewCell>(CGRect({0, 100}, size));
    window->addSubview(cell);
    cell->setLayoutMargins({0, 20, 0, 20});
    cell->textLabel()->setText(text);
    RunLoop::main().run(0.1);
    // At least half of the 350 points must be left for typing.
    EXPECT_GE(cell->textInputField()->frame().width(), 175);
    EXPECT_LE(cell->textInputField()->frame().maxY(), size.height);
    return cell->textInputField()->frame().midY() > cell->textLabel()->frame().maxY();
  };
  EXPECT_FALSE(place("Kontoname"));
  EXPECT_TRUE(place("Name des Benutzerkontos"));
}

TEST_F(ListCellsTest, accessoriesFitBesideTheirText) {
  const auto view = Accessory::textDisclosure("Off").makeView();
  window->addSubview(view);
  const auto size = view->sizeThatFits(window->bounds().size);
  view->setFrame({{20, 100}, size});
  // Each check compares two truth values: the chevron has to lie before the text from right to
  // left, and must not do so from left to right. Subview 0 is the text, subview 1 the chevron.
  for (const bool isRightToLeft : {false, true}) {
    view->setSemanticContentAttribute(isRightToLeft ? UIView::SemanticContentAttribute::forceRightToLeft
                                                    : UIView::SemanticContentAttribute::forceLeftToRight);
    view->setNeedsLayout();
    RunLoop::main().run(0.1);
    const auto text = view->subviews()[0]->frame(), chevron = view->subviews()[1]->frame();
    EXPECT_EQ(isRightToLeft, chevron.maxX() <= text.minX());
    EXPECT_EQ(!isRightToLeft, text.maxX() <= chevron.minX());
    EXPECT_GE(std::min(text.minX(), chevron.minX()), 0);
  }
  EXPECT_GT(Accessory{}.imageSize().height, 5);
  EXPECT_GT(Accessory{Accessory::Kind::chevron}.imageSize().height, 5);
  // "See all" is made of text here, so its image takes no room.
  EXPECT_EQ(Accessory::seeAll("All").imageSize(), CGSize());
  EXPECT_EQ(as<UIButton>(Accessory::button("Edit").makeView())->title(UIControl::State::normal), "Edit");
  // For these kinds it is enough that there is a view at all.
  for (const auto kind : {Accessory::Kind::accountButton, Accessory::Kind::searchButton, Accessory::Kind::text})
    EXPECT_TRUE(Accessory{kind}.makeView());
}

}
}
