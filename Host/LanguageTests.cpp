// The app in other languages, each with texts as a translator delivers them.
#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Host/Names.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/UIScreen.h"

namespace Host {
namespace {

// One case of the suite. The name becomes both the language in Info.json and the end of the test's
// name, so it has to be unique and hold only letters, digits and underscores: "ar_EG", not
// "ar-EG".
struct Language {
  std::string name{};
  UIUserInterfaceLayoutDirection direction = UIUserInterfaceLayoutDirection::leftToRight;
  std::string texts{};
  std::vector<std::string> found{};  // by a screen reader, on the page of a show
};

// The plural forms are tested by the counts 1 and 1874. In Arabic 1874 takes "many", since its
// last two digits, 74, lie between 11 and 99; German takes "other", and Japanese has no other
// form.
const Language languages[] = {
    {.name = "de",
     .texts = R"({
       "TAB_LIBRARY": "Mediathek", "Back": "Zurück", "EPISODE_PLAYED_TITLE": "Gehört", "SMART_PLAY_BUTTON_RESUME": "Weiter",
       "EPISODE_TIME_LEFT_FORMAT": "Noch %@", "RATING_MAX_CAPTION": "von %lld",
       "RATING_COUNT_FORMAT": {"one": "%lld Bewertung", "other": "%lld Bewertungen"},
       "ACCESSIBILITY_STAR_COUNT_FORMAT": {"one": "%llu Stern", "other": "%llu Sterne"}})",
     .found = {"Mediathek", "Zurück", "Weiter", "4,7, von 5, 1.874 Bewertungen", "Noch 20 Min.", "35 Min.", "1 Stern"}},
    {.name = "ar_EG",  // where it is written alone, versions of ICU differ in the digits
     .direction = UIUserInterfaceLayoutDirection::rightToLeft,
     .texts = R"({
       "TAB_LIBRARY": "المكتبة", "Back": "رجوع", "EPISODE_PLAYED_TITLE": "تم الاستماع", "SMART_PLAY_BUTTON_RESUME": "متابعة",
       "EPISODE_TIME_LEFT_FORMAT": "متبقٍ %@", "RATING_MAX_CAPTION": "من %lld",
       "RATING_COUNT_FORMAT": {"zero": "لا تقييمات", "one": "تقييم واحد", "two": "تقييمان", "few": "%lld تقييمات",
                               "many": "%lld تقييمًا", "other": "%lld تقييم"},
       "ACCESSIBILITY_STAR_COUNT_FORMAT": {"zero": "بلا نجوم", "one": "نجمة واحدة", "two": "نجمتان", "few": "%llu نجوم",
                                           "many": "%llu نجمة", "other": "%llu نجمة"}})",
     .found = {"المكتبة", "رجوع", "متابعة", "٤٫٧, من ٥, ١٬٨٧٤ تقييمًا", "متبقٍ ٢٠ د", "٣٥ د", "نجمة واحدة"}},
    {.name = "ja",
     .texts = R"({
       "TAB_LIBRARY": "ライブラリ", "Back": "戻る", "EPISODE_PLAYED_TITLE": "再生済み", "SMART_PLAY_BUTTON_RESUME": "再開",
       "EPISODE_TIME_LEFT_FORMAT": "残り%@", "RATING_MAX_CAPTION": "%lld点満点",
       "RATING_COUNT_FORMAT": {"other": "%lld件の評価"}, "ACCESSIBILITY_STAR_COUNT_FORMAT": {"other": "星%llu個"}})",
     .found = {"ライブラリ", "戻る", "再開", "4.7, 5点満点, 1,874件の評価", "残り20 分", "35 分", "星1個"}}};

class LanguageTest : public testing::TestWithParam<Language> {
 protected:
  LanguageTest() {
    CorvinaStoreUI::resetSystem();
    // The folder has to be read before the next line replaces the main bundle, for the app still
    // takes its resources from there.
    const auto resources = Bundle::main()->folder();
    Bundle::setMain(make<Bundle>(Bundle::Files{{"Info.json", info_}, {"Strings.json", GetParam().texts}}));
    auto device = CorvinaFoundation::Device::phone();
    device.size.height = 3000;  // the whole page
    device.becomeCurrent();
    app = make<App>(resources);
    RunLoop::main().run(2);
  }
  // The app is closed and the run loop turns once more before the last reference goes, and the
  // system is reset only after that. The usual phone comes back at the end, or later tests would
  // run on the tall one.
  ~LanguageTest() override {
    app->close();
    RunLoop::main().run(1);
    app = nullptr;
    CorvinaStoreUI::resetSystem();
    CorvinaFoundation::Device::phone().becomeCurrent();
  }

  Ref<App> app;

 private:
  // Although declared last, it is initialised before the constructor's body runs, which puts it
  // into the bundle.
  const std::string info_ = "{\"language\": \"" + GetParam().name + "\"}";
};

}

TEST_P(LanguageTest, aPageIsWholeInIt) {
  app->open(*URL::parse("https://catalogue.example/show/the-lighthouse-log"));
  RunLoop::main().run(3);
  EXPECT_EQ(UIScreen::main()->traitCollection().layoutDirection, GetParam().direction);
  std::string page;
  // A std::function, because the lambda has to call itself for the inner elements. The commas on
  // both sides make a text match only from comma to comma: "35 Min." isn't found in "Noch 35
  // Min.", while a name with commas of its own still matches as a whole.
  const std::function<void(const std::vector<AccessibleElement>&)> read = [&](const auto& elements) {
    for (const auto& element : elements) {
      page += ", " + element.name + ", ";
      read(element.inner);
    }
  };
  read(accessibleElements());
  for (const auto& text : GetParam().found) EXPECT_THAT(page, testing::HasSubstr(", " + text + ", "));
}

INSTANTIATE_TEST_SUITE_P(Languages, LanguageTest, testing::ValuesIn(languages),
                         [](const auto& language) { return language.param.name; });

}
