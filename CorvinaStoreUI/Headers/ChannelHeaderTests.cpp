// The headers of a channel, narrow and wide, on a page.
#include <gmock/gmock.h>

#include <memory>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/LongDescription.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Headers/ChannelUberCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/HorizontalPaidChannelHeaderView.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The tests compare actions by identity, so a title is enough to tell where each belongs.
Ref<Action> offerAction(const std::string& title) {
  const auto action = make<Action>();
  action->setTitle(title);
  return action;
}

// Fills in every text whatever the offer, so what a header shows or leaves out follows from the
// offer type and not from a gap in the data.
Ref<ChannelHeader> saltmarsh(ChannelOfferType offer) {
  const auto banner = make<UpsellBanner>();
  banner->setShortTitle("Saltmarsh Plus");
  banner->setBenefitsText("Every episode, early.");
  banner->setAction(offerAction("Try It Free"));
  banner->setSubtitleAction(offerAction("Log In"));
  const auto header = make<ChannelHeader>();
  header->setIdentifier("saltmarsh");
  header->setTitle("Saltmarsh Stories");
  header->setChannelTagline("Sound recorded where it happened.");
  header->setSubtitle("5 shows");
  header->setChannelDescription("We go outside.");
  header->setOfferDescription("2.99 a month");
  header->setButtonCaption("Subscribed already?");
  header->setOfferType(offer);
  header->setBanner(banner);
  return header;
}

// Maps each shown text to its label. A hidden or fully transparent view ends the search for its
// whole subtree, and labels with no text or an empty one are passed over. If two labels share a
// text, the later one wins.
void collectShownTexts(const Ref<UIView>& in, std::map<std::string, Ref<UIView>>& texts) {
  if (in->isHidden() || in->alpha() == 0) return;
  if (const auto label = as<UILabel>(in); label && !label->text().value_or("").empty()) texts[*label->text()] = label;
  for (const auto& subview : in->subviews()) collectShownTexts(subview, texts);
}

struct ChannelHeaderTest : testing::Test {
  ChannelHeaderTest() { resetSystem(); }
  ~ChannelHeaderTest() override {
    // The page goes while the system it was built on still stands.
    page.reset();
    resetSystem();
  }
  // Builds a new page each time, so changes made to the same header object between two calls are
  // read afresh. A second shelf follows the header, as on a real page.
  void start(const Ref<ChannelHeader>& header) {
    page.reset();
    page = std::make_unique<ShelvesTestPage>();
    ModernShelf shelf;
    shelf.identifier = "header";
    shelf.itemPresentation.itemKind = ModernShelf::ItemKind::channelUber;
    shelf.items = {header};
    page->show({shelf, testShelf("more", 8, {.itemKind = ModernShelf::ItemKind::largeLockup})});
    RunLoop::main().run(1);
  }
  // Looked up at each call, so after a turn the tests see the cell that is there now.
  Ref<ChannelUberCollectionViewCell> cell() {
    return as<ChannelUberCollectionViewCell>(page->view->cellForItem({0, 0}));
  }
  // The form is told by the class of the inner view, which the cell swaps.
  bool isWide() { return as<HorizontalPaidChannelHeaderView>(cell()->innerView()) != nullptr; }
  std::map<std::string, Ref<UIView>> texts() {
    std::map<std::string, Ref<UIView>> texts;
    collectShownTexts(cell()->contentView(), texts);
    return texts;
  }
  // The text must be shown exactly as given, since it is looked up among the labels. Taking the
  // actions out of the runner leaves it empty, so each tap reports just its own.
  std::vector<Ref<Action>> tap(const std::string& text) {
    InputDispatcher::shared().tap(texts()[text].get());
    RunLoop::main().run(1);
    return std::exchange(page->controller->runner->actions, {});
  }

  std::unique_ptr<ShelvesTestPage> page;
};

TEST_F(ChannelHeaderTest, holdsItsTextsInEachForm) {
  for (const auto& [name, offer] : {std::pair{"paid", ChannelOfferType::paid}, {"hybrid", ChannelOfferType::hybrid}})
    showInEachForm(
        "channel header " + std::string(name),
        [&, offer = offer](const Ref<UIWindow>& window) {
          start(saltmarsh(offer));
          window->setRootViewController(page->controller);
        },
        [&](const Ref<UIWindow>&, const std::string& form) { EXPECT_THAT(cutTexts(*cell()), IsEmpty()) << form; });
}

TEST_F(ChannelHeaderTest, showsWhatItsOfferNeeds) {
  Device::phone().becomeCurrent();
  // Starts a page for each pair of text and offer: seven texts and four offers make 28.
  const auto isShown = [&](ChannelOfferType offer, const std::string& text) {
    start(saltmarsh(offer));
    return texts().contains(text);
  };
  struct Case {
    std::string text;
    std::set<ChannelOfferType> offers;
  };
  using enum ChannelOfferType;
  for (const auto& [text, offers] :
       {Case{"Saltmarsh Stories", {free, paid, hybrid, subscribed}},  // in place of a logo
        Case{"5 shows", {free, paid, hybrid, subscribed}}, Case{"Every episode, early.", {paid}},
        Case{"Try It Free", {paid}}, Case{"Subscribed already?", {paid}}, Case{"Saltmarsh Plus", {hybrid}},
        Case{"Subscriber Edition", {subscribed}}})
    for (const auto offer : {free, paid, hybrid, subscribed})
      EXPECT_EQ(isShown(offer, text), offers.contains(offer)) << text << " " << int(offer);
}

// Changes one banner step by step and starts the page again after each change, to see which of its
// actions a tap picks on each device.
TEST_F(ChannelHeaderTest, runsWhatIsTapped) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    SCOPED_TRACE(describe(device.idiom));
    device.becomeCurrent();
    const auto header = saltmarsh(ChannelOfferType::paid);
    const auto banner = header->banner();
    std::string text;
    // Eighty times fifteen characters make 1200, enough for the wide form to cut the description
    // and offer MORE.
    for (int i = 0; i < 80; i++) text += "We go outside. ";
    header->setChannelDescription(text);
    start(header);
    EXPECT_THAT(tap("Try It Free"), ElementsAre(banner->action()));
    EXPECT_THAT(tap("Subscribed already?"), ElementsAre(banner->subtitleAction()));
    if (isWide()) {
      const auto more = tap("MORE");
      ASSERT_EQ(more.size(), 1u);
      EXPECT_EQ(as<FlowAction>(more[0])->page(), FlowPage::longDescription);
    }

    // With an app name the button is worded for connecting, but runs the plain action until the
    // banner has one for entitlements, which then takes its place.
    banner->setAppName("Reader");
    banner->setSubtitleAction(nullptr);
    start(header);
    EXPECT_THAT(tap("Connect to Reader"), ElementsAre(banner->action()));
    // The caption is still shown without its action, but a tap on it runs nothing.
    EXPECT_THAT(tap("Subscribed already?"), IsEmpty());
    banner->setEntitlementsAction(offerAction("Connect"));
    start(header);
    EXPECT_THAT(tap("Connect to Reader"), ElementsAre(banner->entitlementsAction()));
  }
}

// The width alone does not decide: on the same tablet a hybrid offer stays in the narrow form
// while a paid one takes the wide form.
TEST_F(ChannelHeaderTest, takesAnotherFormWhenThePageGetsNarrow) {
  Device::tablet().becomeCurrent();
  start(saltmarsh(ChannelOfferType::hybrid));
  EXPECT_FALSE(isWide());
  start(saltmarsh(ChannelOfferType::paid));
  EXPECT_TRUE(isWide());
  const auto height = cell()->frame().height();
  auto narrow = Device::tablet();
  // Just the width changes, so the device is still a tablet and the form must follow the page, not
  // the idiom.
  narrow.size.width = 390;
  page->turn(narrow);
  EXPECT_FALSE(isWide());
  // The wide view has to leave when the narrow one comes, or both would lie in the cell.
  EXPECT_EQ(cell()->contentView()->subviews().size(), 1u);
  EXPECT_EQ(cell()->frame().width(), 390);
  EXPECT_NE(cell()->frame().height(), height);
  page->turn(Device::tablet());
  EXPECT_TRUE(isWide());
  // Turning back must give the first height again, so no size of the narrow form may linger.
  EXPECT_EQ(cell()->frame().height(), height);
}

}
}
