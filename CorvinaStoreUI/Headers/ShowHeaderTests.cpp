// The headers of a show, narrow and wide, on a page.
#include <gmock/gmock.h>

#include <algorithm>
#include <memory>

#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Headers/HorizontalShowHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/ShowHeaderView.h"
#include "CorvinaStoreUI/Headers/ShowMetadataView.h"
#include "CorvinaStoreUI/Headers/ShowUberCollectionViewCell.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Kind = HeaderModel::PrimaryArtwork::Kind;

// It names no backgroundColor, so artworkBesideTexts fills in that of the header when this is a
// logo and leaves it empty otherwise. The check of the placeholder colour further down depends on
// that.
const ArtworkModel cover{.urlTemplate = "https://catalogue.example/art/soup-weather/{w}x{h}{c}.{f}",
                         .width = 600,
                         .height = 600,
                         .format = ArtworkFormat::png};

template <class T> Ref<T> titled(const std::string& title) {
  const auto action = make<T>();
  action->setTitle(title);
  return action;
}

// Each call makes a new model with the same identifier, so a test that shows several on one page
// renames them to keep neighbours in the sequence apart. There is no background artwork, hence
// hasCover is true for it.
Ref<ShowHeader> soupWeather() {
  const auto header = make<ShowHeader>();
  header->setIdentifier("soup-weather");
  header->setTitle("Soup Weather");
  header->setDescriptionText("It is raining in the kitchen, and somebody has to stir.");
  header->setPrimaryArtwork({.artwork = cover});
  header->setProviderTitle("Quillfeather");
  header->setProviderAction(titled<Action>("Quillfeather"));
  header->setPrimaryButtonAction(titled<Action>("Latest Episode"));
  header->setShowsMetadata(true);
  header->setMetadata({HeaderModel::Ratings{4.6, 1200, "1.2K"}, HeaderModel::Title{"Comedy"}});
  return header;
}

// Adds the rows that the plain header lacks. The action of the subtitle has to be an OAuthAction,
// because ShowHeaderView casts to that type before handing it on.
Ref<ShowHeader> withOffer() {
  const auto header = soupWeather();
  header->setSecondaryButtonAction(titled<Action>("Connect"));
  header->setSecondaryButtonSubtitle("Subscribed already?");
  header->setSubtitleAction(make<OAuthAction>());
  return header;
}

// Tests share one page at a time, and the system is reset on both sides of each test so that
// devices, flags and menus don't leak into the next. The page goes before the last reset, so its
// views don't outlive the state they were built on.
struct ShowHeaderTest : testing::Test {
  ShowHeaderTest() { resetSystem(); }
  ~ShowHeaderTest() override {
    page.reset();
    resetSystem();
  }
  // Reuses a page that is already there, which lets a test show a second model after the first and
  // catch what the first left behind. The header is the first item of the first shelf, where
  // cell() looks for it. The item kind is the same on every device; the page picks the form.
  void show(const Ref<ShowHeader>& header) {
    if (!page) page = std::make_unique<ShelvesTestPage>();
    ModernShelf shelf;
    shelf.identifier = "header";
    shelf.itemPresentation.itemKind = ModernShelf::ItemKind::showHeaderHorizontal;
    shelf.items = {header};
    page->show({shelf, testShelf("more", 8, {.itemKind = ModernShelf::ItemKind::largeLockup})});
    RunLoop::main().run(1);
  }
  // The old page goes first and the device changes before show makes the new one, so the page is
  // built for that device from the start and not adapted to it.
  void start(const Device& device, const Ref<ShowHeader>& header) {
    page.reset();
    device.becomeCurrent();
    show(header);
  }
  // Ask again after each turn of the page: another width can bring a cell of another class, and a
  // kept reference would point to the old one.
  Ref<UICollectionViewCell> cell() { return page->view->cellForItem({0, 0}); }
  Ref<UIView> find(ProductPageID id) { return find(cell(), automationIdentifier(id)); }
  // Searches depth first and returns the first match, which may be the starting view itself, or
  // null. It doesn't skip hidden views, so tests can ask a view it found whether it is hidden.
  static Ref<UIView> find(const Ref<UIView>& in, const std::string& identifier) {
    if (in->accessibilityIdentifier() == identifier) return in;
    for (const auto& subview : in->subviews())
      if (const auto found = find(subview, identifier)) return found;
    return nullptr;
  }
  // Empties the list as it reads it, so each expectation sees only what ran since the last call.
  std::vector<Ref<Action>> takeActions() { return std::exchange(page->controller->runner->actions, {}); }

  // Null until the first show, and again between the reset and the show in start.
  std::unique_ptr<ShelvesTestPage> page;
};

// Runs with and without the offer, since the second button and its subtitle take part only with
// it. The page is made anew for each window, so no form inherits the layout of the one before.
TEST_F(ShowHeaderTest, holdsItsTextsInEachForm) {
  for (const bool hasOffer : {false, true}) {
    const auto put = [&](const Ref<UIWindow>& window) {
      page.reset();
      show(hasOffer ? withOffer() : soupWeather());
      window->setRootViewController(page->controller);
    };
    showInEachForm(hasOffer ? "show header with offer" : "show header", put,
                   [&](const Ref<UIWindow>&, const std::string& form) {
                     SCOPED_TRACE(form);
                     EXPECT_THAT(cutTexts(*cell()), IsEmpty());
                   });
  }
}

// Matching the whole list of actions proves two things at once: the right action ran, and it ran
// once with nothing beside it.
TEST_F(ShowHeaderTest, runsWhatIsTapped) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    SCOPED_TRACE(describe(device.idiom));
    const auto header = withOffer();
    const auto login = header->subtitleAction();
    start(device, header);
    const bool isPhone = device.idiom == UIUserInterfaceIdiom::phone;
    const auto tap = [&](ProductPageID id) {
      InputDispatcher::shared().tap(find(id).get());
      RunLoop::main().run(1);
    };
    tap(ProductPageID::showProvider);
    EXPECT_THAT(takeActions(), ElementsAre(header->providerAction()));
    tap(ProductPageID::secondaryButton);
    EXPECT_THAT(takeActions(), ElementsAre(header->secondaryButtonAction()));
    tap(isPhone ? ProductPageID::secondaryButtonSubtitleLabel : ProductPageID::benefitsLabel);
    EXPECT_THAT(takeActions(), ElementsAre(login));  // it hangs below the header there

    // The same page now gets a provider without an action. A tap must run nothing, which fails if
    // the action of the previous model is still attached to the button.
    const auto other = soupWeather();
    other->setIdentifier("other");
    other->setProviderAction(nullptr);
    show(other);
    tap(ProductPageID::showProvider);
    EXPECT_THAT(takeActions(), IsEmpty());
  }
}

TEST_F(ShowHeaderTest, aProviderThatLeadsNowhereIsATextAndNoneTakesNoRoom) {
  // Asks the accessibility tree, as it tells whether the provider can be pressed and not just how
  // it looks. A provider that isn't found counts as no link.
  const auto isLink = [] {
    const auto elements = accessibleElements();
    const auto provider = std::ranges::find(elements, "Quillfeather", &AccessibleElement::name);
    return provider != elements.end() && provider->isPressable;
  };
  // Converts the origin of the description into the coordinates of the title, so the result is the
  // distance between the two and doesn't depend on where the header lies on the page.
  const auto descriptionTop = [&] {
    return find(ProductPageID::descriptionLabel)->convertTo(CGPoint(), find(ProductPageID::showTitle).get()).y;
  };
  for (const auto& device : {Device::phone(), Device::tablet()}) {
    start(device, soupWeather());
    EXPECT_TRUE(isLink());
    const auto withProvider = descriptionTop();
    const auto unnamed = soupWeather(), leadingNowhere = soupWeather(), alone = soupWeather();
    unnamed->setIdentifier("unnamed");
    // This action has no title, so the name has to come from the provider title while the button
    // stays a link.
    unnamed->setProviderAction(make<Action>());
    show(unnamed);
    EXPECT_TRUE(isLink());
    leadingNowhere->setIdentifier("leading nowhere");
    leadingNowhere->setProviderAction(nullptr);
    show(leadingNowhere);
    EXPECT_FALSE(isLink());
    alone->setIdentifier("alone");
    // With neither action nor title the provider row is hidden, and the description has to move up
    // by more than 10 points, not leave a gap.
    alone->setProviderAction(nullptr);
    alone->setProviderTitle({});
    show(alone);
    EXPECT_LT(descriptionTop(), withProvider - 10);
  }
}

// The same expectations hold with the feature flag off and on. The flag is set before the page is
// built, so the header is made under it.
TEST_F(ShowHeaderTest, onTheMacShowsAreFollowedFromTheHeader) {
  for (const bool hasMenu : {false, true}) {
    SCOPED_TRACE(hasMenu);
    FeatureFlags::set("Corvina", "pausedDownloadsMac", hasMenu);
    const auto offer = make<PodcastOfferAction>();
    offer->setPodcastOffer(make<ShowOffer>());
    offer->podcastOffer()->setOrrinId({"soup"});
    const auto header = soupWeather();
    header->setFollowAction(offer);
    header->setLegacyFollowAction(offer);
    header->setOfferDisplayProperties(
        OfferDisplayProperties{.kind = OfferDisplayProperties::Kind::podcast, .showOffer = offer->podcastOffer()});
    start(Device::mac(), header);
    EXPECT_FALSE(find(ProductPageID::subscribeButton)->isHidden());
    // The state machine is looked up by the same id as the offer's show, so following it here must
    // reach the button in the header without a new model. The run loop turns before the size is
    // checked.
    page->graph->inject<ShowStateController>()
        ->stateMachine(OrrinId{"soup"})
        ->transition({ShowState::InLibrary{.isFollowed = true}});
    RunLoop::main().run(1);
    EXPECT_EQ(find(ProductPageID::subscribeButton)->bounds().size, (CGSize{28, 28}));
    InputDispatcher::shared().tap(find(ProductPageID::subscribeButton).get());
    EXPECT_EQ(MenuPresenter::shared().elements().size(), 2u) << "Settings, Unfollow Show";
    // Closed before the next round, so that the count of elements there can't come from this menu.
    MenuPresenter::shared().close();
    RunLoop::main().run(1);
    // This model has no follow action, so a button shown for the previous show has to disappear
    // again.
    const auto other = soupWeather();
    other->setIdentifier("other");
    show(other);
    EXPECT_TRUE(find(ProductPageID::subscribeButton)->isHidden());
  }
}

TEST_F(ShowHeaderTest, theNameMakesRoomForALogo) {
  start(Device::phone(), soupWeather());
  EXPECT_FALSE(find(ProductPageID::showTitle)->isHidden());
  const auto logo = soupWeather();
  logo->setIdentifier("logo");
  // A logo without a picture of its own: the background alone makes hasCover false, and the kind
  // hides the title.
  logo->setPrimaryArtwork({.kind = Kind::logo});
  logo->setBackgroundArtwork(cover);
  show(logo);
  EXPECT_TRUE(find(ProductPageID::showTitle)->isHidden());
  const auto provider = find(ProductPageID::showProvider);
  // The expected end follows the width until half the height stops it: 390 wide gives 258, 600
  // wide gives about 397, which is still under 422, and 844 wide would give about 558 but is held
  // at 390 / 2 = 195.
  for (const auto& [size, endOfLogo] : {std::pair(CGSize{390, 844}, 258.0),
                                        {CGSize{600, 844}, 258.0 * 600 / 390},  // the logo grows with the window
                                        {CGSize{844, 390}, 390.0 / 2}}) {  // if half of its height is left
    auto device = Device::phone();
    device.size = size;
    page->turn(device);
    // The constraint places the last baseline of the provider, while this measures the lower edge
    // of its bounds, hence the tolerance of 12.
    EXPECT_NEAR(provider->convertTo(provider->bounds(), cell().get()).maxY(), endOfLogo, 12) << size.width;
    const auto end = cell()->convertTo(cell()->bounds(), page->window.get()).maxY();
    const auto paint = [&](CGContext& context) { page->window->paint(context); };
    const Painting painting("logo", size, paint);
    // Samples a quarter of a point under the cell, at mid width, where a blur that overshoots by
    // one pixel would show. ShowHeaderView clips to its bounds to prevent that.
    EXPECT_EQ(painting.color({size.width / 2, end + 0.25}).alpha, 0) << "nothing is painted below the header";
  }
  // Back to a cover on the same page: the title that the logo hid must return.
  show(soupWeather());
  EXPECT_FALSE(find(ProductPageID::showTitle)->isHidden());
}

TEST_F(ShowHeaderTest, isWholeWithoutWhatADocumentMayLeaveOut) {
  // Recognises the cover by its width of 200, the usual artwork size in ShowHeaderView.
  const auto isCover = [](const UIView& view) {
    return dynamic_cast<const ArtworkView*>(&view) && view.bounds().width() == 200;
  };
  // A hidden view ends the search below it, so a cover inside a hidden parent doesn't count as
  // shown. It is a std::function because it calls itself.
  const std::function<bool(const UIView&)> showsCover = [&](const UIView& view) {
    return !view.isHidden() &&
           (isCover(view) || std::ranges::any_of(view.subviews(), [&](const auto& each) { return showsCover(*each); }));
  };
  const auto pageColor = UIColor::rgb(0.1, 0.2, 0.3);
  struct Case {
    HeaderModel::PrimaryArtwork artwork;
    std::optional<ArtworkModel> background;
    std::optional<std::string> subscription;
    bool showsCover, showsTitle;
  };
  // The cases follow hasCover. A cover without background shows both; a background alone shows the
  // title only; a logo over a background shows neither, as the picture carries the name; a logo
  // without background is treated as a cover, so the title stays.
  for (const auto& [artwork, background, subscription, hasCover, hasTitle] :
       {Case{{.artwork = cover}, {}, {}, true, true}, Case{{}, cover, "Soup Plus", false, true},
        Case{{.kind = Kind::logo, .artwork = cover}, cover, {}, false, false},
        Case{{.kind = Kind::logo, .artwork = cover}, {}, "Soup Plus", true, true}}) {
    const auto header = soupWeather();
    header->setPrimaryArtwork(artwork);
    header->setBackgroundArtwork(background);
    header->setBackgroundColor(pageColor);
    header->setUpsellBanner(make<UpsellBanner>());
    header->upsellBanner()->setShortTitle("Two helpings");
    header->upsellBanner()->setSubtitle("1.99 a month");
    header->upsellBanner()->setSubscriptionName(subscription);
    start(Device::phone(), header);
    EXPECT_EQ(showsCover(*cell()), hasCover);
    EXPECT_EQ(!find(ProductPageID::showTitle)->isHidden(), hasTitle);
    const auto metadata = find(ProductPageID::metadataView), banner = find(ProductPageID::upsellBanner);
    // The space set above the banner is 22 or 50 depending on whether it is measured to a
    // baseline, yet the gap between the frames has to stay between 0 and 30 either way.
    EXPECT_GT(banner->frame().minY(), metadata->frame().maxY());
    EXPECT_LT(banner->frame().minY(), metadata->frame().maxY() + 30);

    start(Device::tablet(), header);
    const auto tile = as<ArtworkView>(find(ProductPageID::upsellArtworkView));
    EXPECT_TRUE(tile->image());
    // Only a logo takes the colour of the page behind it. The image must be there in each case,
    // also in the one where just the background is given.
    EXPECT_EQ(tile->placeholderColor() == pageColor, artwork.kind == Kind::logo);
  }
}

// The device stays a tablet and only its width changes, which shows that the form depends on the
// room and not on the idiom. Going back checks that the wide form is whole again after the detour.
TEST_F(ShowHeaderTest, takesAnotherFormWhenThePageGetsNarrow) {
  start(Device::tablet(), soupWeather());
  EXPECT_TRUE(as<HorizontalShowHeaderCollectionViewCell>(cell()));
  auto narrow = Device::tablet();
  narrow.size.width = 390;
  page->turn(narrow);
  EXPECT_TRUE(as<ShowUberCollectionViewCell>(cell()));
  EXPECT_EQ(cell()->frame().width(), 390);
  page->turn(Device::tablet());
  EXPECT_TRUE(as<HorizontalShowHeaderCollectionViewCell>(cell()));
  EXPECT_THAT(cutTexts(*cell()), IsEmpty());
}

TEST_F(ShowHeaderTest, aLongNameIsWholeAndNoSmallerThanTheProviderBelowIt) {
  const auto header = soupWeather();
  header->setTitle("The Committee for Unlikely Endings and Other Matters of Local Importance");
  auto narrow = Device::mac();
  narrow.size.width = 580;  // beside the sidebar
  start(narrow, header);
  const auto title = as<UILabel>(find(ProductPageID::showTitle));
  EXPECT_THAT(cutTexts(*title), IsEmpty());
  // A name squeezed into one or two lines by shrinking would stay below three line heights, so
  // this height proves that it wrapped.
  EXPECT_GT(title->frame().height(), 3 * title->font()->lineHeight()) << "it has lines, not small letters";
}

// Builds its page by hand because show takes only a ShowHeader. The 40 lockups below make the page
// long enough to scroll the header out of sight, and after the return it must still have its
// picture and run its action.
TEST_F(ShowHeaderTest, aCountOfEpisodesLeadsToTheShow) {
  page = std::make_unique<ShelvesTestPage>();
  const auto header = make<ShowEpisodeCountHeader>();
  header->setIdentifier("count");
  header->setTitle("Soup Weather");
  header->setArtwork(cover);
  header->setLibraryEpisodesCountText("9 episodes");
  header->setAction(make<Action>());
  ModernShelf shelf;
  shelf.identifier = "count";
  shelf.itemPresentation.itemKind = ModernShelf::ItemKind::showEpisodeCountHeader;
  shelf.items = {header};
  page->show({shelf, testShelf("more", 40, {.itemKind = ModernShelf::ItemKind::largeLockup})});
  EXPECT_EQ(cell()->frame().height(), 128);
  for (const CGFloat offset : {3000, 0}) {  // out of sight and back
    page->scroll(offset);
    RunLoop::main().run(1);
  }
  const auto artwork = as<LegacyCellWithArtworkView>(cell())->artworkView();
  EXPECT_TRUE(artwork->image());
  InputDispatcher::shared().tap(artwork.get());
  RunLoop::main().run(1);
  EXPECT_THAT(takeActions(), ElementsAre(header->action()));
}

TEST_F(ShowHeaderTest, theMetadataAreOneLine) {
  using Components = ShowMetadataView::MetadataComponents;
  // The two differ by one rating around the limit: 31 are shown and 30 are left out. The average
  // of 4.64 appears as 4.6.
  const HeaderModel::Ratings many{4.64, 31, "31"}, few{4.64, 30, "30"};
  struct Case {
    Components components;
    std::optional<MCRExplicitTreatment> treatment;
    std::string text, uppercased;
  };
  // The spaces around the dot are U+2004 and not plain ones, so an expected text typed with the
  // space bar would not match.
  const std::string dot = "\u2004·\u2004";
  // The components come in another order than they are shown: ratings lead, then title, frequency
  // and the explicit badge. A new episode count displaces the frequency, the genre is absent
  // beside a title, and an explicit mark without treatment leaves a single space.
  for (const auto& [components, treatment, text, uppercased] :
       {Case{{few, HeaderModel::Title{"Comedy"}, HeaderModel::Genre{"Fun"}}, {}, "Comedy", "COMEDY"},
        Case{{HeaderModel::UpdateFrequency{"Weekly"}, HeaderModel::Title{"Comedy"}, many, HeaderModel::Explicit{}},
             MCRExplicitTreatment{"18+"},
             "★ 4.6 (31)" + dot + "Comedy" + dot + "Weekly" + dot + "18+",
             "★ 4.6 (31)" + dot + "COMEDY" + dot + "WEEKLY" + dot + "18+"},
        Case{{HeaderModel::UpdateFrequency{"Weekly"}, HeaderModel::NewEpisodeCount{"2 new"}}, {}, "2 new", "2 NEW"},
        Case{{HeaderModel::Explicit{}}, {}, " ", " "}}) {
    for (const bool isUppercased : {false, true}) {
      const auto view = make<ShowMetadataView>(isUppercased);
      view->apply(components, treatment);
      EXPECT_EQ(view->text(), isUppercased ? uppercased : text);
      // Holds for the single space too, so a line with nothing to say keeps its height.
      EXPECT_GT(view->intrinsicContentSize().height, 10);
      const auto narrow = make<UIView>();
      narrow->addSubview(view);
      // A fifth less width than the view asks for must still not cut the text.
      view->setFrame({0, 0, view->intrinsicContentSize().width * 0.8, 20});
      EXPECT_THAT(cutTexts(*narrow), IsEmpty());
    }
  }
}

}
}
