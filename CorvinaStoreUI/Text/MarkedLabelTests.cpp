#include "CorvinaStoreUI/Text/MarkedLabel.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

using testing::ElementsAre;

const std::string english =
    "We meet at <mark timestamp=\"12.5\">the old observatory, where the stars are counted</mark> and at "
    "<mark timestamp=\"90\">the harbour</mark>. Then we sail.";
const std::string hebrew =
    "אנחנו נפגשים <mark timestamp=\"12.5\">במצפה הכוכבים הישן, שם סופרים את הכוכבים כל לילה</mark> וגם "
    "<mark timestamp=\"90\">בנמל</mark>. ואז אנחנו מפליגים.";

struct MarkedLabelTest : testing::Test {
  MarkedLabelTest() { resetSystem(); }
  ~MarkedLabelTest() override { window->setHidden(true); }

  void show(CGFloat width = 300) {
    label = make<MarkedLabel>(IdiomSpecificFontUseCase::episodeSummary(), 3, NSLineBreakMode::byTruncatingTail);
    label->setFrame({20, 20, width, 120});
    label->setMarkTriggered([&](UIView&, const MarkAttributes& mark) { triggered.push_back(mark.at("timestamp")); });
    window->addSubview(label);
    window->makeKeyAndVisible();
    setZeml(english);
  }
  void setZeml(const std::string& zeml) {
    label->setAttributedText(attributedString(zeml, {.font = IdiomSpecificFontUseCase::episodeSummary().font()}));
    window->layoutIfNeeded();
  }
  std::vector<Ref<UIControl>> buttons() const {
    std::vector<Ref<UIControl>> buttons;
    for (const auto& view : label->subviews())
      if (auto button = as<UIControl>(view)) buttons.insert(buttons.begin(), button);
    return buttons;
  }
  void tapAll() {
    triggered.clear();
    for (const auto& button : buttons()) InputDispatcher::shared().tap(button.get());
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<MarkedLabel> label;
  std::vector<std::string> triggered;
};

TEST_F(MarkedLabelTest, EachPartOfAMarkLeadsToItsTime) {
  show();
  tapAll();
  EXPECT_THAT(triggered, ElementsAre("12.5", "12.5", "90"));
  const auto before = buttons();
  label->setFrame({20, 20, 299, 120});
  window->layoutIfNeeded();
  EXPECT_EQ(buttons(), before);  // a press in progress goes on

  label->setNumberOfLines(1);  // what is cut off can't be tapped
  window->layoutIfNeeded();
  tapAll();
  EXPECT_THAT(triggered, ElementsAre("12.5"));
  label->setNumberOfLines(3);
  setZeml(hebrew);
  tapAll();
  EXPECT_THAT(triggered, ElementsAre("12.5", "12.5", "90"));

  label->setText("short");
  window->layoutIfNeeded();
  EXPECT_TRUE(buttons().empty());
}

TEST_F(MarkedLabelTest, OnlyTimesOfAKnownEpisodeCanBeTapped) {
  for (const auto& [time, isValid] :
       std::map<std::string, bool>{{"12.5", true}, {"abc", false}, {" 1", false}, {"", false}})
    EXPECT_EQ(MarkedLabel::timestampMarkHandler({{"timestamp", time}}, OrrinId{"42"}), isValid) << time;
  EXPECT_FALSE(MarkedLabel::timestampMarkHandler({{"timestamp", "12.5"}}, std::nullopt));
  EXPECT_FALSE(MarkedLabel::timestampMarkHandler({}, OrrinId{"42"}));

  show();
  const auto visible = buttons().at(0)->backgroundColor();
  label->setMarkInteractionValidation([](const MarkAttributes& mark) { return mark.at("timestamp") == "90"; });
  tapAll();
  EXPECT_THAT(triggered, ElementsAre("90"));
  EXPECT_EQ(buttons().at(0)->backgroundColor(), UIColor::clear());
  EXPECT_EQ(buttons().at(2)->backgroundColor(), visible);
}

TEST_F(MarkedLabelTest, OnTheMacMarksAreSeenWhenThePointerIsNear) {
  Device::mac().becomeCurrent();
  window = make<UIWindow>();
  show();
  const auto button = buttons().at(0);
  EXPECT_EQ(button->backgroundColor(), UIColor::clear());
  label->setActive(true);
  const auto active = button->backgroundColor();
  EXPECT_NE(active, UIColor::clear());
  const auto middle = button->convertToScreen(button->bounds());
  InputDispatcher::shared().pointerMoved({middle.midX(), middle.midY()});
  const auto hovered = button->backgroundColor();
  EXPECT_NE(hovered, active);
  InputDispatcher::shared().pressed({middle.midX(), middle.midY()});
  EXPECT_NE(button->backgroundColor(), hovered);
  InputDispatcher::shared().released({middle.midX(), middle.midY()});
  window->layoutIfNeeded();
  EXPECT_EQ(buttons().at(0), button);
}

TEST_F(MarkedLabelTest, LooksRightInEachForm) {
  showInEachForm(
      "marked text",
      [&](const Ref<UIWindow>& window) {
        this->window = window;
        show(340);
        setZeml(hebrew);
        label->setFrame({20, 160, 340, 120});
        show(340);
        label->setActive(true);
        if (!isMac())
          buttons().at(1)->setHighlighted(true);
        else {
          const auto frame = buttons().at(1)->convertToScreen(buttons().at(1)->bounds());
          InputDispatcher::shared().pointerMoved({frame.midX(), frame.midY()});
        }
      },
      [&](const Ref<UIWindow>&, const std::string& form) {
        EXPECT_GE(buttons().size(), 2) << form;
        const auto textView = as<UIScrollView>(label->subviews().back());
        EXPECT_EQ(textView->contentOffset(), CGPoint()) << form;  // also under the status bar
      });
}

}
}
