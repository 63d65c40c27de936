// The texts and pictures of the app and the interface, and where the links of its catalogue lead.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/Testing.h"
#include "Host/Names.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIImage.h"

namespace Host {
namespace {

// The other two paths are derived from resources, so it has to stay first: declarators are
// initialised from left to right.
const std::filesystem::path resources = HOST_RESOURCES, host = resources.parent_path(),
                            catalogue = resources / "Catalogue";

std::vector<std::filesystem::path> filesIn(const std::filesystem::path& folder, const std::string& extension) {
  std::vector<std::filesystem::path> files;
  // A recursive_directory_iterator throws on a folder that doesn't exist, so a missing one counts
  // as empty here. The extension is compared with its dot, as in ".json".
  if (!std::filesystem::exists(folder)) return files;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
    if (file.path().extension() == extension) files.push_back(file.path());
  return files;
}

class ResourcesTest : public testing::Test {
 protected:
  ResourcesTest() {
    resetFamily();
    Bundle::setMain(make<Bundle>(resources));
  }
  ~ResourcesTest() override { Bundle::setMain(outer_); }

 private:
  // Initialised before the constructor's body runs, so it holds the bundle that was main before
  // setMain replaced it, and the destructor can put that one back for other tests.
  const Ref<Bundle> outer_ = Bundle::main();
};

// Descends to any depth. The set drops duplicates, so a link that many documents share is checked
// once.
void collectTexts(const JSON& value, std::set<std::string>& texts) {
  if (const auto* text = value.string()) texts.insert(*text);
  for (const auto& member : value) collectTexts(member, texts);
}

}

TEST_F(ResourcesTest, hasATextForEachKeyInTheCode) {
  const auto toolkitTexts = Bundle::fallback()->table("Strings.json");
  // A key has an underscore, though not in front, and otherwise only capitals and digits: SEE_ALL
  // passes, DELETE doesn't. The search for the underscore comes first, so front() is not called on
  // an empty text.
  const auto isKey = [](std::string_view text) {
    return text.find('_') != text.npos && text.front() != '_' &&
           text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_") == text.npos && !text.starts_with("XDG_") &&
           !text.starts_with("QT_");  // of the environment
  };
  std::set<std::string> keys;
  for (const std::string folder : {"Platform", "AppFamily", "CorvinaStoreUI", "Host"})
    for (const auto& file : filesIn(host.parent_path() / folder, ".cpp")) {
      if (file.string().ends_with("Tests.cpp")) continue;
      std::ifstream code(file);
      // Splitting at quotation marks gives the code and the quoted texts in turn:
      // systemText("Done") becomes systemText( and then Done. So before is what stands directly in
      // front of a text.
      for (std::string before, text; std::getline(code, text, '"'); before = text) {
        if (before.ends_with("systemText(")) {
          // The toolkit's table maps such a text to itself; an entry that is absent or differs
          // fails.
          EXPECT_EQ(stringAt(toolkitTexts, text), text) << "for translators";
        }
        if (isKey(text) && folder != "Platform") keys.insert(text);
      }
    }
  // Without this, a wrong folder would yield no files and the loop below would pass with nothing
  // checked.
  EXPECT_FALSE(keys.empty());
  for (const auto& key : keys)  // some are only the beginning of two
    EXPECT_TRUE(localizedString(key) != key || localizedString(key + "_TITLE") != key + "_TITLE") << key;
}

TEST_F(ResourcesTest, hasThePicturesThatItNames) {
  for (const auto& bundle : {Bundle::main(), Bundle::fallback()}) {
    const auto names = bundle->table("Images.json");
    EXPECT_FALSE(names.empty());
    for (const auto& [name, image] : names.items()) EXPECT_TRUE(UIImage::named(name, bundle)) << name;
  }
}

TEST_F(ResourcesTest, linksLeadToDocumentsAndPictures) {
  std::set<std::string> texts;
  for (const auto& file : filesIn(catalogue, ".json")) collectTexts(tableIn(file), texts);
  const std::string store = "https://catalogue.example/";
  const std::set<std::string> missing{"missing", "account/subscriptions",  // on purpose
                                      "messages/welcome/close", "videos"};  // what the app does itself
  std::size_t count = 0;
  for (const auto& text : texts) {
    if (!text.starts_with(store)) continue;
    auto path = text.substr(store.size(), text.find('?') - store.size());
    const bool isPicture = path.starts_with("art/");
    // The last part of a picture's address is no part of its file: art/abc/cover is looked up as
    // art/abc.png.
    if (isPicture) path = path.substr(0, path.rfind('/'));
    const bool isWritten = path.starts_with("reviews/mine/");  // by the listener
    const bool exists = std::filesystem::exists(catalogue / (path + (isPicture ? ".png" : ".json")));
    EXPECT_TRUE(exists || isWritten || missing.contains(path)) << text;
    count += exists;
  }
  // Makes sure that plenty of links were really resolved, which the loop alone wouldn't show if
  // the texts had not been found.
  EXPECT_GT(count, 400u);
}

TEST_F(ResourcesTest, theGalleryHasAShelfForEachKindOfItem) {
  const auto provider = make<FileStoreDataProvider>(catalogue);
  std::vector<std::string> pages{"gallery"};  // headers have pages of their own
  for (const auto& file : std::filesystem::directory_iterator(catalogue / "gallery"))
    pages.push_back("gallery/" + file.path().stem().string());
  std::set<ModernShelf::ItemKind> kinds;
  for (const auto& name : pages)
    provider->loadPage(URL::parse("https://catalogue.example/" + name).value())->then([&](const auto& page) {
      // Leaves only this callback when a page fails; the other pages still add their kinds.
      ASSERT_TRUE(page);
      for (const auto& shelf : page.value()->shelves()) kinds.insert(shelf.itemPresentation.itemKind);
    });
  // The callbacks fill kinds by reference, so the loop has to run before the kinds are compared.
  RunLoop::main().run(0);
  for (const auto kind : allCases<ModernShelf::ItemKind>()) EXPECT_TRUE(kinds.contains(kind)) << caseName(kind);
}

TEST_F(ResourcesTest, suggestedSearchesFindSomething) {
  const auto provider = make<FileStoreDataProvider>(catalogue);
  // Turns the asynchronous load into a plain call: the main loop runs until the callback has set
  // loaded.
  const auto load = [&](const std::string& part) {
    Ref<Page> loaded;
    provider->loadPage(URL::parse("https://catalogue.example/search/" + part).value())
        ->then([&](const Result<Ref<Page>>& page) { loaded = page.value(); });
    RunLoop::main().run(0);
    return loaded;
  };
  const auto hints = load("hints")->shelves().at(0).items;
  // Takes the hints at 0, 4, 8 and so on.
  for (std::size_t index = 0; index < hints.size(); index += 4) {  // shows, people and genres; all would take long
    const auto term = as<SearchAction>(hints[index])->term();
    EXPECT_FALSE(load("results?term=" + percentEncoded(term, ""))->shelves().empty()) << term;
  }
  EXPECT_FALSE(load("results?term=soup%20people")->shelves().empty()) << "words of a show's text";
}

// The test of the tools reads all pages.
TEST_F(ResourcesTest, documentsThatAreNoPagesAreSound) {
  // One context gathers the incidents of all these files, so a model that could be made but left
  // an incident behind still fails below.
  JSONContext context;
  for (const auto& file : filesIn(catalogue / "upsell", ".json"))
    EXPECT_TRUE(fromJSON<EpisodeUpsellBannerModel>(tableIn(file), context)) << file;
  EXPECT_TRUE(context.incidents.empty());
  const auto provider = make<FileStoreDataProvider>(catalogue);
  EXPECT_TRUE(provider->bagContract().value().lostkeyURL);
  std::vector<bool> trials;
  for (const auto channel : {"9001", "9002", "9003"})
    provider->subscriptionOffers({channel})->then([&](const Result<std::vector<ChannelSubscriptionOffer>>& offers) {
      for (const auto& offer : offers.value()) trials.push_back(offer.isFreeTrial);
    });
  RunLoop::main().run(0);
  // The three channels together have exactly two offers, and the one with a free trial must arrive
  // first.
  EXPECT_EQ(trials, (std::vector{true, false}));
}

}
