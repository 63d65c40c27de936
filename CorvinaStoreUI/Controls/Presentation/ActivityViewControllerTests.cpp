/*
 * Sends one sheet with a text, a link with a short form and a link without one to three receivers,
 * and compares what each is given, in order.
 */
#include "CorvinaStoreUI/Controls/Presentation/ActivityViewController.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(ActivityViewController, givesEachReceiverWhatItCanUse) {
  resetSystem();
  const auto link = *URL::parse("https://catalogue.example/show/7"), shortLink = *URL::parse("https://cat.example/7");
  const auto sheet = make<ActivityViewController>(
      ShareSheetData{.items = {{"Night Trains"}, {ShareItem::Link{link, shortLink}}, {ShareItem::Link{link}}}});
  const auto given = [&](UIActivityType type) {
    std::vector<std::string> texts;
    for (const auto& item : sheet->perform(type)) {
      const auto url = item.as<URL>();
      // An item that is neither a link nor a text becomes "?", so it fails the comparison instead
      // of dropping out of it.
      texts.push_back(url ? url->absoluteString() : item.as<std::string>().value_or("?"));
    }
    return texts;
  };
  const auto full = link.absoluteString();
  using testing::ElementsAre;
  // The last link has no short form, so even here its full URL is expected.
  EXPECT_THAT(given(UIActivityType::message), ElementsAre("Night Trains", shortLink.absoluteString(), full));
  EXPECT_THAT(given(UIActivityType::mail), ElementsAre("Night Trains", full, full));
  EXPECT_THAT(given(UIActivityType::copyToPasteboard), ElementsAre("", full, full));
  // The emptied text leaves no blank line behind: the two links are all that is copied.
  EXPECT_EQ(UIPasteboard::general().string(), full + "\n" + full);
  EXPECT_EQ(UIApplication::shared()->windows().size(), 1u) << "which says so";
  RunLoop::main().run(5);
  EXPECT_EQ(sheet->titleForActivity(UIActivityType::copyToPasteboard), "Copy Link");
}

}
}
