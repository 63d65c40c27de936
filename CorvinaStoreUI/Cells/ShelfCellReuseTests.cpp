// A cell that shows a full item, then one that has next to nothing, looks like a new cell with the second: nothing of
// the first is left. Each kind of item has its line in the table below.
#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Models/Brick.h"
#include "AppFamily/MercatorKit/Models/EditorialCard.h"
#include "AppFamily/MercatorKit/Models/EmptyModel.h"
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"
#include "AppFamily/MercatorKit/Models/ErrorModel.h"
#include "AppFamily/MercatorKit/Models/HMSDialogRequest.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Highlight.h"
#include "AppFamily/MercatorKit/Models/HighlightItem.h"
#include "AppFamily/MercatorKit/Models/Information.h"
#include "AppFamily/MercatorKit/Models/Label.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/MercatorKit/Models/Ratings.h"
#include "AppFamily/MercatorKit/Models/Review.h"
#include "AppFamily/MercatorKit/Models/ReviewActions.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Models/Showcase.h"
#include "AppFamily/MercatorKit/Models/TapToRate.h"
#include "AppFamily/MercatorKit/Models/ToggleCellModel.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/CorvinaUIKitVellumBridge.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "CorvinaStoreUI/Shelves/ShelfCellTypes.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Hosting/UIHostingConfiguration.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Item = ModernShelf::Item;
using Kind = ModernShelf::ItemKind;
using Orientation = ModernShelf::ItemPresentation::Orientation;

// Reaches from 20 to 360 across and from 60 to 460 down, so the cell lies within the 380 by 480
// that picture() paints, with 20 to spare on the right and below.
const CGRect place{20, 60, 340, 400};

// One row of the table. Both items go through the same cell, so each must be a model that the cell
// type of this presentation takes.
struct Line {
  ModernShelf::ItemPresentation presentation{};
  Item full{}, bare{};
};

// The collection view is made anew on each call, so the dequeued cell can't be one that showed
// something earlier. No page lays the cell out here, which is why it gets its frame by hand.
Ref<UICollectionViewCell> makeCell(const ModernShelf::ItemPresentation& of) {
  const auto page = make<UICollectionView>();
  cellType(of).registerOn(*page, "cell");
  const auto cell = page->dequeueReusableCell("cell", IndexPath(0, 0));
  cell->setFrame(place);
  return cell;
}

// Serves as the catalogue artwork of the full items. Its address is a template with a size, crop
// and format to fill in, unlike the symbol that fullAction() uses.
ArtworkModel cover() {
  return {.urlTemplate = "https://catalogue.example/art/soup-weather/{w}x{h}{c}.{f}",
          .width = 600,
          .height = 600,
          .style = ArtworkStyle::roundedRect,
          .format = ArtworkFormat::png};
}

// Fills what the many kinds that show a plain Action may display. Both chevron styles are set at
// once, so a cell that looks at only one of them still has something to take away for the bare
// action.
Ref<Action> fullAction() {
  const auto action = make<Action>();
  action->setTitle("Go There");
  action->setAccessoryText("12");
  action->setArtwork(ArtworkModel{.urlTemplate = "symbol://bookmark"});
  action->setPresentationStyle(ActionPresentationStyle::chevron | ActionPresentationStyle::chevronInCompactWidth);
  return action;
}

// The spoken title differs from the visible one, so a label for accessibility that stays behind
// can be told from a title that does.
Ref<LegacyLockup> fullLockup() {
  const auto lockup = make<LegacyLockup>();
  lockup->setTitle("Soup Weather");
  lockup->setOrdinal("1");
  lockup->setEyebrow("New");
  lockup->setTitleAccessibilityLabel("Soup Weather, a show");
  lockup->setSubtitles(std::vector<std::string>{"Quillfeather", "Fiction"});
  lockup->setIcon(cover());
  lockup->setExplicit(true);
  // The setters are called through member pointers, and fullAction() runs again in each turn, so
  // no two of them share an action.
  for (const auto set : {&LegacyLockup::setPlayAction, &LegacyLockup::setContextAction,
                         &LegacyLockup::setSubtitleAction, &LegacyLockup::setClickAction})
    (*lockup.*set)(fullAction());
  return lockup;
}

// The kind of value decides the rest: with an action the item gets a title and is expanded, with a
// text such as the bare "" it has no title and stays closed.
Ref<Information> information(Information::Value value) {
  const auto information = make<Information>();
  if (actionIn(value)) information->setTitle("Website");
  information->setExpanded(actionIn(value) != nullptr);
  // Must come last, because the lines above still look into the value that is moved away here.
  information->setValue(std::move(value));
  return information;
}

// The full and the bare paragraph are both collapsed. Only the length of the text differs, so
// whatever a cell adds for a text that is too long has to go again for a short one.
Ref<Paragraph> collapsedParagraph(const std::string& text) {
  const auto paragraph = make<Paragraph>();
  paragraph->setText({.content = {text}});
  paragraph->setCollapsed(true);
  return paragraph;
}

// The bare items of these three kinds are each of their own type, while the full one is this
// Showcase for all of them.
Ref<Showcase> fullCard() {  // serves as a brick, a card and a showcase
  const auto card = make<Showcase>();
  card->setAccessibilityLabel("Soup Weather, a show");
  card->setArtwork(cover());
  card->setCaption("New");
  card->setTitle("Soup Weather");
  card->setSubtitle("Quillfeather");
  card->setOverlayCaption("Second Helping");
  card->setShowsThumbnail(true);
  card->setThumbnailArtwork(cover());
  card->setPlayAction(fullAction());
  return card;
}

// An empty name makes the bare item, so the setter is called for both and the cell has to cope
// with a text that is there but empty.
Ref<Highlight> highlight(const std::string& who) {
  const auto highlight = make<Highlight>();
  highlight->setSocialHighlight(who);
  return highlight;
}

// Carries a second model inside. The bare HighlightItem has no highlight, so a cell that merely
// skips a missing one would go on showing the name.
Ref<HighlightItem> fullHighlightItem() {
  const auto item = make<HighlightItem>();
  item->setKind(HighlightItem::Kind::channel);
  item->setTitle("Soup Weather");
  item->setSubtitles({"Quillfeather", "Fiction"});
  item->setIcon(cover());
  item->setPlayAction(fullAction());
  item->setHighlight(highlight("Wim"));
  return item;
}

// Has both an icon and a deduped artwork, so there is a picture whichever of the two a cell
// prefers. The ordinal has three digits, against one in fullLockup(), and so needs more room in a
// chart.
Ref<LegacyEpisodeLockup> fullEpisode() {
  const auto episode = make<LegacyEpisodeLockup>();
  episode->setTitle("Soup Weather");
  episode->setOrdinal("100");
  episode->setCaption("Today");
  episode->setDuration(1140);
  episode->setExplicit(true);
  episode->setSummary(LanguageAwareString{{"It is raining in the kitchen."}});
  episode->setIcon(cover());
  episode->setDedupedEpisodeArtwork(cover());
  episode->setOrrinId({"17"});
  episode->setPlayAction(fullAction());
  return episode;
}

// For the prototype kinds, whose full item carries a score. 0.125 is an eighth, which floating
// point holds exactly, so a text made from it doesn't hang on rounding. The bare episode in the
// same line has no such reason at all.
Ref<LegacyEpisodeLockup> scoredEpisode() {
  const auto episode = make<LibraryEpisodeLockup>();
  episode->setTitle("Soup Weather");
  episode->setUuid("17");
  episode->setHearkenReason(EpisodeHearkenReason{EpisodeHearkenReason::PrototypedUpNextScore{0.125}});
  return episode;
}

// The body is the only part that varies. The bare review isn't made here, since it must lack the
// title, name and rating too.
Ref<Review> review(const std::string& text) {
  const auto review = make<Review>();
  review->setTitle("Soup Weather");
  review->setReviewerName("ladle");
  review->setBody(text);
  review->setRating(4);
  return review;
}

// Both actions are set here and neither in the bare item, so a cell has to take away two controls
// and not just swap their texts.
Ref<ReviewActions> fullReviewActions() {
  const auto actions = make<ReviewActions>();
  actions->setWriteReviewAction(fullAction());
  actions->setSupportAction(fullAction());
  return actions;
}

// Sets nothing but the total, so 12 and 0 are the whole difference between the full and the bare
// item.
Ref<Ratings> ratings(int total) {
  const auto ratings = make<Ratings>();
  ratings->setTotal(total);
  return ratings;
}

Ref<TapToRate> tapToRate(const std::string& title) {
  const auto item = make<TapToRate>();
  item->setTitle(title);
  return item;
}

// Also used inside fullChannelHeader(), so what is added here changes the line of channelUber as
// well as that of upsellBanner.
Ref<UpsellBanner> fullOffer() {
  const auto offer = make<UpsellBanner>();
  offer->setShortTitle("Soup Plus");
  offer->setSubtitle("Try it for a week");
  offer->setCta("Try");
  offer->setWordmarkArtwork(cover());
  offer->setArtwork(cover());
  offer->setArtworkShowsPlus(true);
  for (const auto set :
       {&UpsellBanner::setAction, &UpsellBanner::setSubtitleAction, &UpsellBanner::setChannelLinkAction})
    (*offer.*set)(fullAction());
  return offer;
}

// This model takes an address as text, so only the template of cover() is passed on, without its
// size, style or format.
Ref<EpisodeUpsellBannerModel> fullEpisodeOffer() {
  const auto offer = make<EpisodeUpsellBannerModel>();
  offer->setSubscriptionTitle("Soup Plus");
  offer->setShowSpecificUpsellCopy("More soup.");
  offer->setArtworkURL(cover().urlTemplate);
  offer->setDismissAction(fullAction());
  return offer;
}

// The bare message passes an empty title and no actions, so the buttons of the full one must
// disappear and not only lose their titles.
Ref<HMSDialogRequest> message(const std::string& title, const std::vector<HMSDialogRequest::Action>& actions) {
  const auto request = make<HMSDialogRequest>();
  request->setTitle(title);
  request->setActions(actions);
  return request;
}

// The bare item passes {}, an ArtworkModel with nothing filled in. The setter is thus called both
// times, and the cell must treat artwork without an address like none.
Ref<RoomUber> room(const ArtworkModel& artwork) {
  const auto room = make<RoomUber>();
  room->setArtwork(artwork);
  return room;
}

Ref<ShowEpisodeCountHeader> fullEpisodeCount() {
  const auto header = make<ShowEpisodeCountHeader>();
  header->setTitle("Soup Weather");
  header->setArtwork(cover());
  header->setLibraryEpisodesCountText("9 episodes");
  return header;
}

// Here the show's artwork is wrapped in a PrimaryArtwork that has no library key, only artwork to
// fetch.
Ref<EpisodeHeader> fullEpisodeHeader() {
  const auto header = make<EpisodeHeader>();
  header->setTitle("Onion");
  header->setDateText("Today");
  header->setOrrinId({"17"});
  header->setSubscriptionName("Lantern Plus");
  header->setEpisodeEntitlementState(ZTEpisodeEntitlementState::entitled);
  header->setProviderAction(fullAction());
  header->setPrimaryButtonAction(fullAction());
  header->setShowArtwork({.artwork = cover()});
  // The button bookmarks the episode of this header, so it carries the same id, "17".
  header->setHeaderButtonItems({{HeaderButtonItem::Bookmark{OrrinId{"17"}}}});
  return header;
}

// Used for the uber and for the horizontal header, so it fills the parts of both. What one of them
// doesn't show is simply ignored there.
Ref<ShowHeader> fullShowHeader() {
  const auto header = make<ShowHeader>();
  header->setIdentifier("soup-weather");
  header->setTitle("Soup Weather");
  header->setDescriptionText("It is raining in the kitchen.");
  header->setBackgroundColor(UIColor::white());
  header->setBackgroundArtwork(cover());
  header->setPrimaryArtwork({.artwork = cover()});
  header->setProviderIconArtwork(cover());
  header->setShowsMetadata(true);
  // One entry of each of four sorts. The rating takes its count twice, as the number 1200 and as
  // the text "1.2K".
  header->setMetadata({HeaderModel::Ratings{4.6, 1200, "1.2K"}, HeaderModel::Title{"Comedy"}, HeaderModel::Explicit{},
                       HeaderModel::UpdateFrequency{"Weekly"}});
  header->setSecondaryButtonSubtitle("Subscribed already?");
  header->setSubtitleAction(make<OAuthAction>());
  header->setEntitlementBadge(true);
  header->setUpsellBanner(make<UpsellBanner>());
  // One offer serves both follow actions and the display properties, so a cell comes to the same
  // ShowOffer whichever of them it reads.
  const auto offer = make<PodcastOfferAction>();
  offer->setPodcastOffer(make<ShowOffer>());
  header->setFollowAction(offer);
  header->setLegacyFollowAction(offer);
  header->setOfferDisplayProperties(
      OfferDisplayProperties{.kind = OfferDisplayProperties::Kind::podcast, .showOffer = offer->podcastOffer()});
  for (const auto set : {&ShowHeader::setProviderAction, &ShowHeader::setPrimaryButtonAction,
                         &ShowHeader::setSecondaryButtonAction, &ShowHeader::setContextAction})
    (*header.*set)(fullAction());
  return header;
}

// Rating, genre and content rating are fields of their own here, where fullShowHeader() gives them
// as a list of metadata.
Ref<ShowHero> fullShowHero() {
  const auto hero = make<ShowHero>();
  hero->setTitle("Soup Weather");
  hero->setArtwork(cover());
  hero->setUberArtwork(cover());
  hero->setDescriptionText({{"It is raining in the kitchen."}});
  hero->setAverageRating(4.6f);
  hero->setRatingCount(1200);
  hero->setGenreName("Comedy");
  hero->setContentRating(ContentRating::explicit_);
  for (const auto set : {&ShowHero::setPlayEpisodeAction, &ShowHero::setContextAction, &ShowHero::setClickAction})
    (*hero.*set)(fullAction());
  return hero;
}

// The second argument is the part of the term that was typed, "so" of "soup". The bare hint still
// has a term, "rain", but an empty typed part, so it checks that no highlighting stays from the
// hint before.
Ref<SearchAction> hint(const std::string& term, const std::string& typed) {
  const auto hint = make<SearchAction>();
  hint->setTerm(term);
  hint->setHighlightText(typed);
  return hint;
}

// Made as a channel but returned as a plain lockup, since the table also sets it against
// bareLockup.
Ref<LegacyLockup> fullChannel() {
  const auto channel = make<LegacyChannelLockup>();
  channel->setTitle("Quillfeather");
  channel->setSubtitles(std::vector<std::string>{"3 shows"});
  channel->setIcon(cover());
  return channel;
}

// An empty word gives an episode with nothing but the transcript "More <mark></mark>.", so the
// cell meets a mark with no text in it. With "soup" the episode is full and the mark holds that
// word.
Ref<LegacyEpisodeLockup> episodeWithTranscript(const std::string& word) {
  const auto episode = word.empty() ? make<LegacyEpisodeLockup>() : fullEpisode();
  episode->setTranscript(LanguageAwareString{{"More <mark>" + word + "</mark>."}});
  return episode;
}

// Its artwork is marked as a logo, and its banner is a filled one, where the banner in
// fullShowHeader() is empty.
Ref<ChannelHeader> fullChannelHeader() {
  const auto header = make<ChannelHeader>();
  header->setTitle("Lanternfold");
  header->setChannelTagline("Stories for the hours after ten.");
  header->setSubtitle("5 shows");
  header->setBackgroundColor(UIColor::white());
  header->setBackgroundArtwork(cover());
  header->setPrimaryArtwork({.kind = HeaderModel::PrimaryArtwork::Kind::logo, .artwork = cover()});
  header->setButtonCaption("Subscribed already?");
  header->setOfferType(ChannelOfferType::paid);
  header->setBanner(fullOffer());
  return header;
}

// Builds all items anew on each call, so nothing that a test does to them reaches the next test.
std::vector<Line> lines() {
  // This and the other two bare items are shared by many lines and shown again and again, so the
  // table counts on cells leaving their models as they are.
  const auto bareLockup = make<LegacyLockup>();
  const auto bareAction = make<Action>();
  std::string longText;
  // Repeats 18 characters 60 times, which makes 1080: long enough against "Soup." for a collapsed
  // paragraph and for a review.
  for (int i = 0; i < 60; i++) longText += "Soup and weather. ";
  const auto bareEpisode = make<LegacyEpisodeLockup>();
  // An entry names the presentation, then the full item, then the bare one. A kind may have more
  // than one line: episodeChart has a second for the horizontal orientation, episodeSearchResult a
  // second for transcripts. A new kind needs a line here, or haveALineAbove fails.
  return {{{Kind::episodeChart}, fullEpisode(), bareEpisode},
          {{Kind::episodeChart, Orientation::horizontal}, fullEpisode(), bareEpisode},
          {{Kind::episode}, fullEpisode(), bareEpisode},
          {{Kind::episodeUpNext}, fullEpisode(), bareEpisode},
          {{Kind::episodeUpNextPrototype}, scoredEpisode(), bareEpisode},
          {{Kind::episodeMultiShow}, fullEpisode(), bareEpisode},
          {{Kind::episodeMultiShowPrototype}, scoredEpisode(), bareEpisode},
          {{Kind::episodeSearchList}, fullEpisode(), bareEpisode},
          {{Kind::episodeSearchGrid}, fullEpisode(), bareEpisode},
          {{Kind::episodeHero}, fullEpisode(), bareEpisode},
          {{Kind::episodeSingleShow}, fullEpisode(), bareEpisode},
          {{Kind::externalLink}, fullAction(), bareAction},
          {{Kind::highlight}, highlight("Wim"), highlight("")},
          {{Kind::highlightItem}, fullHighlightItem(), make<HighlightItem>()},
          {{Kind::circleLockup}, fullLockup(), bareLockup},
          {{Kind::information}, information(fullAction()), information("")},
          {{Kind::informationInline}, information(fullAction()), information("")},
          {{Kind::informationStackedInline}, information(fullAction()), information("")},
          {{Kind::linkList}, fullAction(), bareAction},
          {{Kind::linkListBody}, fullAction(), bareAction},
          {{Kind::linkListLibrary}, fullAction(), bareAction},
          {{Kind::paragraph}, collapsedParagraph(longText), collapsedParagraph("Soup.")},
          {{Kind::powerSwoosh}, fullAction(), bareAction},
          {{Kind::searchHint}, hint("soup", "so"), hint("rain", "")},
          {{Kind::searchLanding}, fullAction(), bareAction},
          {{Kind::searchLandingCompact}, fullAction(), bareAction},
          {{Kind::largeLockup}, fullLockup(), bareLockup},
          {{Kind::showHero}, fullShowHero(), make<ShowHero>()},
          {{Kind::subscriptionLink}, fullAction(), bareAction},
          {{Kind::editorialCard}, fullCard(), make<EditorialCard>()},
          {{Kind::showcase}, fullCard(), make<Showcase>()},
          {{Kind::brick}, fullCard(), make<Brick>()},
          {{Kind::actionPill}, fullAction(), bareAction},
          {{Kind::largeChartLockup}, fullLockup(), bareLockup},
          {{Kind::roomUber}, room(cover()), room({})},
          {{Kind::showUber}, fullShowHeader(), make<ShowHeader>()},
          {{Kind::episodeUber}, fullEpisodeHeader(), make<EpisodeHeader>()},
          {{Kind::loading}, make<EmptyModel>(), make<EmptyModel>()},
          {{Kind::ratings}, ratings(12), ratings(0)},
          {{Kind::reviews}, review(longText), make<Review>()},
          {{Kind::reviewsList}, review(longText), make<Review>()},
          {{Kind::tapToRate}, tapToRate("Tap to Rate"), make<TapToRate>()},
          {{Kind::reviewActions}, fullReviewActions(), make<ReviewActions>()},
          {{Kind::showHeaderHorizontal}, fullShowHeader(), make<ShowHeader>()},
          {{Kind::episodeHeaderHorizontal}, fullEpisodeHeader(), make<EpisodeHeader>()},
          {{Kind::largeCircleLockup}, fullLockup(), bareLockup},
          {{Kind::channelLockup}, fullChannel(), bareLockup},
          {{Kind::circleChartLockup}, fullLockup(), bareLockup},
          {{Kind::channelChartLockup}, fullChannel(), bareLockup},
          {{Kind::circleList}, fullLockup(), bareLockup},
          {{Kind::channelUber}, fullChannelHeader(), make<ChannelHeader>()},
          {{Kind::upsellBanner}, fullOffer(), make<UpsellBanner>()},
          {{Kind::toggle}, make<ToggleCellModel>("soup", "Hot", "Cold", "Soup"), make<ToggleCellModel>("", "", "", "")},
          {{Kind::showEpisodeCountHeader}, fullEpisodeCount(), make<ShowEpisodeCountHeader>()},
          {{Kind::episodeUpsellBanner}, fullEpisodeOffer(), make<EpisodeUpsellBannerModel>()},
          {{Kind::dialogRequest}, message("Soup", {{"go", "Go There"}}), message("", {})},
          {{Kind::labelWithoutTopSeparator},
           make<MercatorKit::Label>("1", fullAction()),
           make<MercatorKit::Label>("2", "")},
          {{Kind::label}, make<MercatorKit::Label>("1", fullAction()), make<MercatorKit::Label>("2", "")},
          {{Kind::error}, make<ErrorModel>("Cold", ErrorModel::Action{"Try Again", [] {}}), make<ErrorModel>("")},
          {{Kind::topSearchResult}, fullEpisode(), bareLockup},
          {{Kind::showSearchResult}, fullLockup(), bareLockup},
          {{Kind::channelSearchResult}, fullChannel(), make<LegacyChannelLockup>()},
          {{Kind::episodeSearchResult}, fullEpisode(), bareEpisode},
          {{Kind::episodeSearchResult}, episodeWithTranscript("soup"), episodeWithTranscript("")}};
}

// Walks down the views and adds a line for each visible text and picture. The order is that of the
// subviews, so two cells only give equal lists if their views are also stacked alike.
void describe(const UIView& view, std::vector<std::string>& seen) {  // what people see of it
  // Returns before the subviews are visited, so what lies in a hidden or fully transparent view
  // doesn't count. A cell may therefore keep an old text in a label that it hides.
  if (view.isHidden() || view.alpha() == 0) return;
  const auto note = [&](const std::string& what) {
    // With nullptr the place is that in the window, so a view counts as moved if one of the views
    // around it has moved. The cell must be in the window when it is described.
    seen.push_back(what + " at " + NSStringFromRect(view.convertTo(view.bounds(), nullptr)));
  };
  // The colour is resolved for the traits of the label first, so a dynamic colour is compared by
  // what it comes to on this device.
  if (const auto* label = dynamic_cast<const UILabel*>(&view); label && !label->text().value_or("").empty())
    note("\"" + *label->text() + "\" in " +
         testing::PrintToString(label->textColor()->cgColor(label->traitCollection())));
  // Says only that there is a picture and where. Whether it is the right one shows in the
  // comparison of the paintings.
  if (const auto* picture = dynamic_cast<const UIImageView*>(&view); picture && picture->image()) note("a picture");
  for (const auto& subview : view.subviews()) describe(*subview, seen);
}

// Runs on a device given as a function, so that a Device is made only when a test starts:
// GetParam() yields the function and the second pair of brackets calls it.
struct ShelfCellReuseTest : testing::TestWithParam<Device (*)()> {
  ShelfCellReuseTest() {
    resetSystem();
    // Comes after the reset and before services and window are made, so that these find the device
    // already in place.
    GetParam()().becomeCurrent();
    graph = startServicesOfTestApp();
    window = make<UIWindow>();
    window->makeKeyAndVisible();
  }
  // Goes back in the opposite order: the window is hidden first, and only then is the system
  // reset.
  ~ShelfCellReuseTest() override {
    window->setHidden(true);
    resetSystem();
  }

  // Fills a cell and puts it on screen. The type of the cell decides how: a declarative one gets a
  // view as its content, one of the toolkit is handed the item. Everything after that is the same
  // for both.
  void show(const Ref<UICollectionViewCell>& cell, const Line& line, const Item& item) {  // as a page does
    const auto& presentation = line.presentation;
    const auto& type = cellType(presentation);
    if (type.isDeclarative()) {
      // The view learns its size from the environment, and it is the size that makeCell() gave to
      // the frame. Each showing gets a new bridge, tied to this cell.
      cell->setContentConfiguration(Vellum::UIHostingConfiguration{
          type.makeView(presentation, item)
              .environment<CellSizeKey>(place.size)
              .modifier(withCorvinaBridge(make<CorvinaUIKitVellumBridge>(graph, cell)))});
    } else {
      // Presentation and services go in before the item, so the cell has them when it fills
      // itself. The reload handler does nothing, because there is no page to reload.
      const auto shelfCell = as<ShelfUIKitCell>(cell);
      shelfCell->configure(presentation, graph);
      shelfCell->applyShelfItem(item);
      shelfCell->setReloadHandler(presentation, [] {});
    }
    cell->setAccessibilityLabel("Shelf");
    window->addSubview(cell);
    // Asked for only once the cell is filled and in the window. The loader is the one from the
    // graph, which endShowing() must also use to cancel.
    loadLegacyCellArtwork(as<ExpressibleByJSON>(item), cell, *loader());
    // Gives layout and late artwork time to finish, so that a description taken right after show()
    // is of a cell at rest.
    RunLoop::main().run(1);
  }
  // Takes the cell off screen without preparing it for reuse. One test does that itself
  // afterwards, the other must not, since its cell comes back as it is.
  void endShowing(const Ref<UICollectionViewCell>& cell) {
    cancelLegacyCellArtwork(cell, *loader());
    cell->removeFromSuperview();
  }
  // Paints the whole window and not just the cell, so a shadow or anything else outside the bounds
  // is compared too. It needs the cell on screen, so it has to be called before endShowing().
  Painting picture(const UICollectionViewCell& cell, const std::string& state) {
    return Painting(typeName(cell) + " " + state, {380, 480}, [&](CGContext& context) { window->paint(context); });
  }
  Ref<ArtworkLoader> loader() { return graph->inject<ArtworkLoader>(); }

  // Adds to the visible parts what assistive technology is told, since a label or trait can stay
  // behind without a trace in the picture.
  std::vector<std::string> description(const Ref<UICollectionViewCell>& cell) {
    std::vector<std::string> seen;
    describe(*cell, seen);
    seen.push_back("read out as " + cell->accessibilityLabel().value_or("nothing"));
    seen.push_back("traits " + CorvinaKit::describe(cell->accessibilityTraits()));
    // Cells of the toolkit are asked for their menu. Declarative ones have no such method, so
    // their accessibility elements are listed instead. Entries and actions go in by their number,
    // not by their titles.
    if (const auto shelfCell = as<ShelfUIKitCell>(cell))
      seen.push_back("menu entries " + CorvinaKit::describe(shelfCell->contextMenuActions().size()));
    else
      for (const auto& element : Vellum::accessibilityElements(*cell))
        seen.push_back("\"" + element->accessibilityLabel().value_or("") + "\" that can do " +
                       CorvinaKit::describe(element->accessibilityCustomActions().size()));
    return seen;
  }

  // Declared before the window, so its reference is released after the window's, as members are
  // destroyed in reverse order.
  Ref<BaseObjectGraph> graph;
  Ref<UIWindow> window;
};

// Guards the table and not the cells, so it needs neither device nor window and runs once. It
// expects instead of asserting, so a single run names all the kinds that are missing.
TEST(ShelfCells, haveALineAbove) {
  const auto all = lines();
  for (const auto kind : allCases<Kind>())
    EXPECT_TRUE(std::ranges::any_of(all, [&](const Line& line) { return line.presentation.itemKind == kind; }))
        << "Each kind of item has a line in this file; none has " << caseName(kind);
}

// Shows the full item and then the bare one in the same cell, and the bare one again in a new
// cell. The second and third showing must agree in description and in painting.
TEST_P(ShelfCellReuseTest, leavesNothingOfTheItemBefore) {
  for (const auto& line : lines()) {
    // The lines share one test, so a failure needs the kind in its message to be found.
    SCOPED_TRACE(CorvinaKit::describe(line.presentation.itemKind));
    const auto reused = makeCell(line.presentation);
    show(reused, line, line.full);
    // Puts the pointer over the cell near its top: 20 + 170 across and 60 + 20 down, so at (190,
    // 80). A cell that changes under the pointer thus goes into reuse in its changed state.
    InputDispatcher::shared().pointerMoved({place.midX(), place.minY() + 20});
    RunLoop::main().run(1);
    const auto before = description(reused);
    InputDispatcher::shared().reset();  // nobody tells the cell that the pointer leaves
    endShowing(reused);
    // Called by hand, since no collection view recycles the cell here. It comes between the two
    // showings, once the cell has left the window.
    reused->prepareForReuse();
    show(reused, line, line.bare);
    // Description and painting are both taken now, as they need the cell in the window, which it
    // leaves below.
    const auto after = description(reused);
    const auto pictureAfter = picture(*reused, "reused");
    endShowing(reused);

    // Made and shown only after the reused cell is gone, so the window holds one cell at a time
    // and both stand in the same place.
    const auto fresh = makeCell(line.presentation);
    show(fresh, line, line.bare);
    EXPECT_EQ(after, description(fresh));
    EXPECT_TRUE(pictureAfter == picture(*fresh, "new")) << "see pictures/" << typeName(*fresh);
    // Shows that the line can prove something: if full and bare looked alike, a leftover could go
    // unnoticed. Both items of the loading line are an EmptyModel, so there the two descriptions
    // must be equal.
    EXPECT_EQ(after != before, line.presentation.itemKind != Kind::loading);  // which has nothing to tell
    endShowing(fresh);
  }
}

// Who turns round while he scrolls finds the same cell, which nobody has filled again.
TEST_P(ShelfCellReuseTest, comesBackAsItLeft) {
  for (const auto& line : lines()) {
    SCOPED_TRACE(CorvinaKit::describe(line.presentation.itemKind));
    // Only the full item is needed here. The cell isn't prepared for reuse and gets no item again,
    // so it must keep by itself all that it showed.
    const auto cell = makeCell(line.presentation);
    show(cell, line, line.full);
    const auto before = description(cell);
    const auto pictureBefore = picture(*cell, "before");
    endShowing(cell);
    RunLoop::main().run(1);  // a whole turn of a spinner
    window->addSubview(cell);
    // endShowing() cancelled the loading, so the artwork has to be asked for again, as for a cell
    // that scrolls back in.
    loadLegacyCellArtwork(as<ExpressibleByJSON>(line.full), cell, *loader());
    // Lays out at once, and the run loop isn't run again before the comparison. The cell must
    // therefore look right from the first moment, without waiting for artwork or an animation.
    window->layoutIfNeeded();
    EXPECT_EQ(description(cell), before);
    EXPECT_TRUE(picture(*cell, "after") == pictureBefore) << "see pictures/" << typeName(*cell);
    endShowing(cell);
  }
}

// Both tests of the fixture run once for each device, so the whole table is gone through four
// times.
INSTANTIATE_TEST_SUITE_P(Devices, ShelfCellReuseTest, testing::Values(&Device::phone, &Device::mac));

}
}
