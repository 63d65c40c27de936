/*
 * Checks bundles against real files in a temporary folder, and with them several small services of
 * the same library. The main bundle, the fallback, the locale, the workspace, the flags and the
 * dependency manager are shared by the whole process. Tests that change them therefore put them
 * back or reset them before they end. Bundles read their information and texts when they are made,
 * so the tests write those files first.
 */
#include "Platform/Foundation/Bundle.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "Platform/Foundation/AppDependencyManager.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/Format.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/UUID.h"

namespace CorvinaKit {

namespace {
class BundleTest : public testing::Test {
 protected:
  BundleTest() { std::filesystem::create_directories(folder / "Inner"); }
  ~BundleTest() override { std::filesystem::remove_all(folder); }
  void write(const std::string& name, std::string_view text) { std::ofstream(folder / name) << text; }

  // The random part keeps runs at the same time apart. As a member it is set before the
  // constructor's body makes the folders.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("bundle-" + UUID::random().uuidString());
};
}

TEST_F(BundleTest, givesTextsAndResources) {
  write("Info.json", R"({"identifier": "com.example.host", "localized": {"CFBundleDisplayName": "Host"}})");
  // "BAD" is neither a text nor an object of forms, so a lookup returns the key itself.
  write("Strings.json", R"({"PLAY": "Play", "COUNT": {"one": "%lld episode", "other": "%lld episodes"}, "BAD": 7})");
  write("wave.svg", "<svg/>");
  write("Inner/secret.svg", "<svg/>");
  auto bundle = make<Bundle>(folder);
  EXPECT_EQ(bundle->bundleIdentifier(), "com.example.host");
  EXPECT_EQ(bundle->displayName(), "Host");
  // The bundle made here was not set as the main one, which has no display name.
  EXPECT_EQ(Bundle::main()->displayName(), std::nullopt);
  EXPECT_EQ(bundle->localizedString("PLAY"), "Play");
  EXPECT_EQ(formatted(bundle->localizedString("COUNT"), 1), "1 episode");
  EXPECT_EQ(formatted(bundle->localizedString("COUNT"), 2), "2 episodes");
  EXPECT_EQ(bundle->localizedString("BAD"), "BAD");
  EXPECT_EQ(bundle->localizedString("MISSING", "fallback"), "fallback");
  EXPECT_EQ(contentsOf(bundle->url("wave", "svg").value()).value(), "<svg/>");
  // Refused in turn: an empty name, two names that begin with a dot, two with a slash in them, a
  // folder instead of a regular file, and a file that doesn't exist.
  const std::pair<std::string, std::string> refused[] = {
      {"", "svg"},   {".", ""},      {"..", ""}, {"Inner/secret", "svg"}, {"wave", "/../Info.json"},
      {"Inner", ""}, {"none", "svg"}};
  for (const auto& [name, extension] : refused) EXPECT_EQ(bundle->url(name, extension), std::nullopt) << name;
}

TEST_F(BundleTest, speaksTheLanguageOfItsTexts) {
  // Writes both tables before making the bundle, which reads them just once, and makes it the main
  // one that the current locale follows.
  const auto speak = [&](const std::string& language, const std::string& texts) {
    write("Info.json", "{\"language\": \"" + language + "\"}");
    write("Strings.json", texts);
    Bundle::setMain(make<Bundle>(folder));
  };
  const auto counted = [](int count) { return localizedFormatted(Bundle::main()->localizedString("COUNT"), count); };
  // Arabic tells these counts apart: 1 is "one", 2 "two", 10 "few", 11 "many" and 100 "other".
  // Only the form for "few" holds a placeholder here, so 10 appears in Arabic digits after "3–10",
  // and the five results joined give the expected string.
  speak("ar_EG", R"({"COUNT": {"one": "1", "two": "2", "few": "3–10 %lld", "many": "11–99", "other": "100"}})");
  EXPECT_EQ(counted(1) + counted(2) + counted(10) + counted(11) + counted(100), "123–10 ١٠11–99100");
  // Arabic has a form for zero, which the table lacks, so the text for "other" is taken.
  EXPECT_EQ(counted(0), "100") << "without a form of its own";
  EXPECT_TRUE(Locale::current().isRightToLeft());
  speak("ja", R"({"COUNT": {"other": "新着%lld件"}})");
  EXPECT_EQ(counted(1), "新着1件");
  // A locale that is set outright wins over the bundle's: the text stays Japanese while 1874 is
  // grouped in the German way.
  Locale::setCurrent({"de"});
  EXPECT_EQ(counted(1874), "新着1.874件");
  // Clearing it lets the main bundle decide again, and with that gone as well the language is the
  // default "en".
  Locale::setCurrent({});
  Bundle::setMain(nullptr);
  EXPECT_EQ(Locale::current().language(), "en");
}

TEST_F(BundleTest, findsTheSameInFilesThatAreCompiledIn) {
  // The explicit length of 3 matters, because the data starts with a zero byte that would end a C
  // string.
  const Bundle::Files files = {{"Strings.json", R"({"PLAY": "Play"})"}, {"dot.png", {"\x00\"\xFF", 3}}};
  for (const auto& [name, bytes] : files) write(std::string(name), bytes);
  for (const auto& bundle : {make<Bundle>(files), make<Bundle>(folder)}) {
    EXPECT_EQ(bundle->localizedString("PLAY"), "Play");
    EXPECT_EQ(bundle->contents("dot.png"), files.at("dot.png"));
    // A missing file has no contents but an empty table, and this holds for both kinds of bundle.
    EXPECT_EQ(bundle->contents("Images.json"), std::nullopt);
    EXPECT_EQ(bundle->table("Images.json"), JSON::object());
  }
}

TEST_F(BundleTest, brokenTablesAreEmptyAndLogged) {
  write("Info.json", "{\"identifier\": ");
  write("Strings.json", "[]");
  LogCapture capture;
  auto bundle = make<Bundle>(folder);
  // One line for the JSON that breaks off and one for the array, which is valid JSON but not an
  // object.
  EXPECT_EQ(capture.lines().size(), 2u);
  make<Bundle>(folder / "nowhere");
  // The tables are read after the folder is checked, so this being the last line also shows that
  // missing tables aren't logged.
  EXPECT_EQ(capture.lines().back().publicMessage,
            "There is no folder " + (folder / "nowhere").string() + " for texts and pictures");
  EXPECT_EQ(bundle->bundleIdentifier(), "");
  EXPECT_EQ(bundle->localizedString("PLAY"), "PLAY");
  // Neither a folder nor a web address can be read as a file.
  EXPECT_FALSE(contentsOf(URL::file(folder)));
  EXPECT_FALSE(contentsOf(URL::parse("https://example.com/a").value()));
}

TEST_F(BundleTest, translatesTheToolkitsOwnWords) {
  write("Strings.json", R"({"Done": "Fertig"})");
  // Kept and put back at the end, as other tests rely on the main bundle.
  const auto before = Bundle::main();
  Bundle::setMain(make<Bundle>(folder));
  EXPECT_EQ(systemText("Done"), "Fertig");
  EXPECT_EQ(systemText("Edit"), "Edit");
  Bundle::setMain(before);
}

TEST_F(BundleTest, takesTextsThatItLacksFromTheFallback) {
  write("Strings.json", R"({"PLAY": "Start"})");
  write("Inner/Strings.json", R"({"PLAY": "Play", "STOP": "Stop"})");
  // Made before the fallback is set, which works because the fallback is looked up with each text
  // and not when the bundle is made.
  const auto bundle = make<Bundle>(folder);
  const auto before = Bundle::fallback();
  Bundle::setFallback(make<Bundle>(folder / "Inner"));
  EXPECT_EQ(bundle->localizedString("PLAY"), "Start");
  // The text of the fallback goes before the value given by the caller, which is used just when
  // both tables lack the key.
  EXPECT_EQ(bundle->localizedString("STOP", "otherwise"), "Stop");
  EXPECT_EQ(bundle->localizedString("MISSING", "otherwise"), "otherwise");
  Bundle::setFallback(before);
}

// Holds as long as tests that ran earlier in this process put the main bundle back.
TEST(Bundle, theMainOneIsEmptyUntilTheHostSetsIt) {
  EXPECT_EQ(Bundle::main()->localizedString("PLAY"), "PLAY");
  EXPECT_EQ(Bundle::main()->url("wave", "svg"), std::nullopt);
}

TEST(LSApplicationWorkspace, asksTheHandlerAndAnswersLater) {
  auto& workspace = LSApplicationWorkspace::defaultWorkspace();
  workspace.setHandler([](const OpenRequest& request) { return request.target != "com.example.none"; });
  std::vector<std::string> answers;
  auto note = [&](bool success, Ref<Error> error) { answers.push_back(describe(success) + " " + describe(error)); };
  workspace.openApplication("com.example.host", note);
  workspace.openApplication("com.example.none", note);
  workspace.openURL(URL::parse("https://example.com").value());
  // The answers are queued on the main loop, so none may arrive before it runs, not even the
  // refusal.
  EXPECT_TRUE(answers.empty());
  RunLoop::main().run(0);
  EXPECT_EQ(answers, (std::vector<std::string>{"true nil", "false Can't open the application com.example.none"}));
  // The address was opened without a callback, which is why there are two answers, but it is still
  // recorded as a request.
  EXPECT_EQ(workspace.requests().back(), (OpenRequest{OpenRequest::Kind::url, "https://example.com"}));
  workspace.reset();
  EXPECT_TRUE(workspace.requests().empty());
}

// Schemes are compared without regard to case. Web, mail and telephone addresses pass, while
// files, network shares and a bare path don't.
TEST(MayBeOpened, noAddressThatCouldRunAProgram) {
  for (const auto& [address, may] : {std::pair("HTTPS://example.com/a", true),
                                     {"mailto:ida@example.com", true},
                                     {"tel:+15550104477", true},
                                     {"file:///usr/bin/xeyes", false},
                                     {"smb://example.com/a.desktop", false},
                                     {"/usr/bin/xeyes", false}})
    EXPECT_EQ(mayBeOpened(URL::parse(address).value()), may) << address;
}

TEST(LSApplicationWorkspace, mailsTakeNoFilesOfTheListeners) {
  auto& workspace = LSApplicationWorkspace::defaultWorkspace();
  // Parameters that name an attachment are dropped, also when written as "%61ttach", which decodes
  // to "attach", or after "&amp;". Subject and cc remain. An "&" before the "?" belongs to the
  // recipient and becomes "%26", so it can't start a parameter, and the part from "#" on is cut.
  // Other schemes stay as they are.
  for (const auto& [address, opened] :
       {std::pair("mailto:a@b.example?attach=/etc/passwd", "mailto:a@b.example"),
        {"mailto:r&d@b.example&attach=/etc/passwd#?attach=/etc/passwd", "mailto:r%26d@b.example%26attach=/etc/passwd"},
        {"MailTo:a@b.example?%61ttach=/etc/passwd&Subject=1%2B1%20%26%20more&amp;attachment=~/.ssh&cc=c@d.example",
         "MailTo:a@b.example?Subject=1%2B1%20%26%20more&cc=c@d.example"},
        {"https://b.example/?attach=1", "https://b.example/?attach=1"}}) {
    workspace.openURL(URL::parse(address).value());
    EXPECT_EQ(workspace.requests().back().target, opened);
  }
  workspace.reset();
}

TEST(FeatureFlags, areOffUntilSet) {
  EXPECT_FALSE(FeatureFlags::isEnabled("Corvina", "newPlayButton"));
  FeatureFlags::set("Corvina", "newPlayButton", true);
  EXPECT_TRUE(FeatureFlags::isEnabled("Corvina", "newPlayButton"));
  // Flags are shared by the process, so a reset also keeps this one from reaching later tests.
  FeatureFlags::reset();
  EXPECT_FALSE(FeatureFlags::isEnabled("Corvina", "newPlayButton"));
}

TEST(AppDependencyManager, asksTheProviderEachTime) {
  auto& manager = AppDependencyManager::shared();
  int asked = 0;
  manager.add("player", [&] { return Any(++asked); });
  manager.dependency("player");
  // The count is 2 because the unused lookup before has already called the provider once; a kept
  // value would give 1.
  EXPECT_EQ(manager.dependency("player").as<int>(), 2);
  EXPECT_TRUE(manager.dependency("library").isEmpty());
  // The provider refers to the local counter, so it must be gone before the test returns.
  manager.reset();
  EXPECT_TRUE(manager.dependency("player").isEmpty());
}

}
