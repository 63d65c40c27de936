// A cell that shows a full item, then one that has next to nothing, looks like a new cell with the second: nothing of
// the first is left. Each kind of cell has its line in the table below.
#include <gmock/gmock.h>

#include <type_traits>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/ActionPillCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/BrickCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/CircleListCell.h"
#include "CorvinaStoreUI/Cells/EditorialCardCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/ExternalLinkCell.h"
#include "CorvinaStoreUI/Cells/HighlightCell.h"
#include "CorvinaStoreUI/Cells/HighlightItemCell.h"
#include "CorvinaStoreUI/Cells/InformationCell.h"
#include "CorvinaStoreUI/Cells/LabelCell.h"
#include "CorvinaStoreUI/Cells/LargeLockupCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/LinkListCell.h"
#include "CorvinaStoreUI/Cells/ParagraphCell.h"
#include "CorvinaStoreUI/Cells/PowerSwooshCell.h"
#include "CorvinaStoreUI/Cells/ShelvesViewVellumHelperCell.h"
#include "CorvinaStoreUI/Cells/ShowcaseCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/SubscriptionLinkCell.h"
#include "CorvinaStoreUI/Episodes/ChartEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeUpNextCollectionViewCell.h"
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/OldEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/PrototypeUpNextCells.h"
#include "CorvinaStoreUI/Episodes/SingleShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SwooshMacEpisodeCell.h"
#include "CorvinaStoreUI/Headers/ChannelUberCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/HorizontalEpisodeHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/HorizontalShowHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/RoomUberCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/ShowEpisodeCountHeaderCell.h"
#include "CorvinaStoreUI/Headers/ShowUberCollectionViewCell.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/CorvinaUIKitVellumBridge.h"
#include "CorvinaStoreUI/Reviews/ModernProductReviewCollectionViewCell.h"
#include "CorvinaStoreUI/Reviews/ProductRatingCollectionViewCell.h"
#include "CorvinaStoreUI/Reviews/ProductReviewActionsCell.h"
#include "CorvinaStoreUI/Reviews/ProductTapToRateCollectionViewCell.h"
#include "CorvinaStoreUI/Search/SearchHintCell.h"
#include "CorvinaStoreUI/Search/SearchLandingCell.h"
#include "CorvinaStoreUI/Search/SearchResultCell.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerCell.h"
#include "CorvinaStoreUI/Upsell/HMSBannerCell.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerCell.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/Testing.h"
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

const CGRect place{20, 60, 340, 400};

struct Line {
  Kind kind = Kind::largeLockup;
  Ref<UICollectionViewCell> (*makeCell)() = nullptr;
  const ShelfCellType& type;
  Item full{}, bare{};
};
template <class Cell> Line line(Kind kind, Item full, Item bare) {
  const auto makeCell = [] {
    using Host = std::conditional_t<ShelfVellumCell<Cell>, std::type_identity<ShelvesViewVellumHelperCell>,
                                    std::type_identity<Cell>>;
    return Ref<UICollectionViewCell>(make<typename Host::type>(place));
  };
  return {kind, makeCell, shelfCellType<Cell>(), std::move(full), std::move(bare)};
}

ArtworkModel cover() {
  return {.urlTemplate = "https://catalogue.example/art/soup-weather/{w}x{h}{c}.{f}",
          .width = 600,
          .height = 600,
          .style = ArtworkStyle::roundedRect,
          .format = ArtworkFormat::png};
}

Ref<Action> fullAction() {
  const auto action = make<Action>();
  action->setTitle("Go There");
  action->setAccessoryText("12");
  action->setArtwork(ArtworkModel{.urlTemplate = "symbol://bookmark"});
  action->setPresentationStyle(ActionPresentationStyle::chevron | ActionPresentationStyle::chevronInCompactWidth);
  return action;
}

Ref<LegacyLockup> fullLockup() {
  const auto lockup = make<LegacyLockup>();
  lockup->setTitle("Soup Weather");
  lockup->setOrdinal("1");
  lockup->setEyebrow("New");
  lockup->setTitleAccessibilityLabel("Soup Weather, a show");
  lockup->setSubtitles(std::vector<std::string>{"Quillfeather", "Fiction"});
  lockup->setIcon(cover());
  lockup->setExplicit(true);
  for (const auto set : {&LegacyLockup::setPlayAction, &LegacyLockup::setContextAction,
                         &LegacyLockup::setSubtitleAction, &LegacyLockup::setClickAction})
    (*lockup.*set)(fullAction());
  return lockup;
}

Ref<Information> information(Information::Value value) {
  const auto information = make<Information>();
  if (actionIn(value)) information->setTitle("Website");
  information->setExpanded(actionIn(value) != nullptr);
  information->setValue(std::move(value));
  return information;
}

Ref<Paragraph> collapsedParagraph(const std::string& text) {
  const auto paragraph = make<Paragraph>();
  paragraph->setText({.content = {text}});
  paragraph->setCollapsed(true);
  return paragraph;
}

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

Ref<Highlight> highlight(const std::string& who) {
  const auto highlight = make<Highlight>();
  highlight->setSocialHighlight(who);
  return highlight;
}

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

Ref<LegacyEpisodeLockup> scoredEpisode() {
  const auto episode = make<LibraryEpisodeLockup>();
  episode->setTitle("Soup Weather");
  episode->setUuid("17");
  episode->setHearkenReason(EpisodeHearkenReason{EpisodeHearkenReason::PrototypedUpNextScore{0.125}});
  return episode;
}

Ref<Review> review(const std::string& text) {
  const auto review = make<Review>();
  review->setTitle("Soup Weather");
  review->setReviewerName("ladle");
  review->setBody(text);
  review->setRating(4);
  return review;
}

Ref<ReviewActions> fullReviewActions() {
  const auto actions = make<ReviewActions>();
  actions->setWriteReviewAction(fullAction());
  actions->setSupportAction(fullAction());
  return actions;
}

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

Ref<EpisodeUpsellBannerModel> fullEpisodeOffer() {
  const auto offer = make<EpisodeUpsellBannerModel>();
  offer->setSubscriptionTitle("Soup Plus");
  offer->setShowSpecificUpsellCopy("More soup.");
  offer->setArtworkURL(cover().urlTemplate);
  offer->setDismissAction(fullAction());
  return offer;
}

Ref<HMSDialogRequest> message(const std::string& title, const std::vector<HMSDialogRequest::Action>& actions) {
  const auto request = make<HMSDialogRequest>();
  request->setTitle(title);
  request->setActions(actions);
  return request;
}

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
  header->setHeaderButtonItems({{HeaderButtonItem::Bookmark{OrrinId{"17"}}}});
  return header;
}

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
  header->setMetadata({HeaderModel::Ratings{4.6, 1200, "1.2K"}, HeaderModel::Title{"Comedy"}, HeaderModel::Explicit{},
                       HeaderModel::UpdateFrequency{"Weekly"}});
  header->setSecondaryButtonSubtitle("Subscribed already?");
  header->setSubtitleAction(make<OAuthAction>());
  header->setEntitlementBadge(true);
  header->setUpsellBanner(make<UpsellBanner>());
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

Ref<SearchAction> hint(const std::string& term, const std::string& typed) {
  const auto hint = make<SearchAction>();
  hint->setTerm(term);
  hint->setHighlightText(typed);
  return hint;
}

Ref<LegacyLockup> fullChannel() {
  const auto channel = make<LegacyChannelLockup>();
  channel->setTitle("Quillfeather");
  channel->setSubtitles(std::vector<std::string>{"3 shows"});
  channel->setIcon(cover());
  return channel;
}

Ref<LegacyEpisodeLockup> episodeWithTranscript(const std::string& word) {
  const auto episode = word.empty() ? make<LegacyEpisodeLockup>() : fullEpisode();
  episode->setTranscript(LanguageAwareString{{"More <mark>" + word + "</mark>."}});
  return episode;
}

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

std::vector<Line> lines() {
  const auto bareLockup = make<LegacyLockup>();
  const auto bareAction = make<Action>();
  std::string longText;
  for (int i = 0; i < 60; i++) longText += "Soup and weather. ";
  const auto bareEpisode = make<LegacyEpisodeLockup>();
  return {
      line<MultiShowEpisodeCell>(Kind::episode, fullEpisode(), bareEpisode),
      line<MultiShowEpisodeCell>(Kind::episodeMultiShow, fullEpisode(), bareEpisode),
      line<EpisodeUpNextCollectionViewCell>(Kind::episodeUpNext, fullEpisode(), bareEpisode),
      line<SingleShowEpisodeCell>(Kind::episodeSingleShow, fullEpisode(), bareEpisode),
      line<OldEpisodeCell>(Kind::episodeSearchList, fullEpisode(), bareEpisode),
      line<OldEpisodeCell>(Kind::episodeSearchGrid, fullEpisode(), bareEpisode),
      line<PrototypeUpNextMultiShowEpisodeCell>(Kind::episodeMultiShowPrototype, scoredEpisode(), bareEpisode),
      line<PrototypeUpNextEpisodeCollectionViewCell>(Kind::episodeUpNextPrototype, scoredEpisode(), bareEpisode),
      line<SwooshMacEpisodeCell>(Kind::episodeChart, fullEpisode(), bareEpisode),
      line<ChartEpisodeCell>(Kind::episodeChart, fullEpisode(), bareEpisode),
      line<LargeLockupCollectionViewCell>(Kind::largeLockup, fullLockup(), bareLockup),
      line<LargeChartLockupCollectionViewCell>(Kind::largeChartLockup, fullLockup(), bareLockup),
      line<CircleListCell>(Kind::circleList, fullLockup(), bareLockup),
      line<ExternalLinkCell>(Kind::externalLink, fullAction(), bareAction),
      line<SubscriptionLinkCell>(Kind::subscriptionLink, fullAction(), bareAction),
      line<LinkListCell>(Kind::linkList, fullAction(), bareAction),
      line<LinkListCell>(Kind::linkListLibrary, fullAction(), bareAction),
      line<InformationCell>(Kind::information, information(fullAction()), information("")),
      line<InformationCell>(Kind::informationStackedInline, information(fullAction()), information("")),
      line<LabelCell>(Kind::label, make<MercatorKit::Label>("1", fullAction()), make<MercatorKit::Label>("2", "")),
      line<ParagraphCell>(Kind::paragraph, collapsedParagraph(longText), collapsedParagraph("Soup.")),
      line<BrickCollectionViewCell>(Kind::brick, fullCard(), make<Brick>()),
      line<EditorialCardCollectionViewCell>(Kind::editorialCard, fullCard(), make<EditorialCard>()),
      line<ShowcaseCollectionViewCell>(Kind::showcase, fullCard(), make<Showcase>()),
      line<PowerSwooshCell>(Kind::powerSwoosh, fullAction(), bareAction),
      line<ActionPillCollectionViewCell>(Kind::actionPill, fullAction(), bareAction),
      line<EpisodeUpsellBannerCell>(Kind::episodeUpsellBanner, fullEpisodeOffer(), make<EpisodeUpsellBannerModel>()),
      line<HMSBannerCell>(Kind::dialogRequest, message("Soup", {{"go", "Go There"}}), message("", {})),
      line<UpsellBannerCell>(Kind::upsellBanner, fullOffer(), make<UpsellBanner>()),
      line<HighlightCell>(Kind::highlight, highlight("Wim"), highlight("")),
      line<HighlightItemCell>(Kind::highlightItem, fullHighlightItem(), make<HighlightItem>()),
      line<RoomUberCollectionViewCell>(Kind::roomUber, room(cover()), room({})),
      line<ShowEpisodeCountHeaderCell>(Kind::showEpisodeCountHeader, fullEpisodeCount(),
                                       make<ShowEpisodeCountHeader>()),
      line<EpisodeHeaderCollectionViewCell>(Kind::episodeUber, fullEpisodeHeader(), make<EpisodeHeader>()),
      line<HorizontalEpisodeHeaderCollectionViewCell>(Kind::episodeHeaderHorizontal, fullEpisodeHeader(),
                                                      make<EpisodeHeader>()),
      line<ShowUberCollectionViewCell>(Kind::showUber, fullShowHeader(), make<ShowHeader>()),
      line<HorizontalShowHeaderCollectionViewCell>(Kind::showHeaderHorizontal, fullShowHeader(), make<ShowHeader>()),
      line<ChannelUberCollectionViewCell>(Kind::channelUber, fullChannelHeader(), make<ChannelHeader>()),
      line<ProductRatingCollectionViewCell>(Kind::ratings, ratings(12), ratings(0)),
      line<ModernProductReviewCollectionViewCell>(Kind::reviews, review(longText), make<Review>()),
      line<ProductTapToRateCollectionViewCell>(Kind::tapToRate, tapToRate("Tap to Rate"), make<TapToRate>()),
      line<ProductReviewActionsCell>(Kind::reviewActions, fullReviewActions(), make<ReviewActions>()),
      line<SearchHintCell>(Kind::searchHint, hint("soup", "so"), hint("rain", "")),
      line<SearchLandingCell>(Kind::searchLanding, fullAction(), bareAction),
      line<SearchResultCell>(Kind::showSearchResult, fullLockup(), bareLockup),
      line<SearchResultCell>(Kind::channelSearchResult, fullChannel(), make<LegacyChannelLockup>()),
      line<SearchResultCell>(Kind::episodeSearchResult, fullEpisode(), bareEpisode),
      line<SearchResultCell>(Kind::episodeSearchResult, episodeWithTranscript("soup"), episodeWithTranscript("")),
      line<TopResultCell>(Kind::topSearchResult, fullEpisode(), bareLockup)};
}

void describe(const UIView& view, std::vector<std::string>& seen) {  // what people see of it
  if (view.isHidden() || view.alpha() == 0) return;
  const auto note = [&](const std::string& what) {
    seen.push_back(what + " at " + NSStringFromRect(view.convertTo(view.bounds(), nullptr)));
  };
  if (const auto* label = dynamic_cast<const UILabel*>(&view); label && !label->text().value_or("").empty())
    note("\"" + *label->text() + "\" in " +
         testing::PrintToString(label->textColor()->cgColor(label->traitCollection())));
  if (const auto* picture = dynamic_cast<const UIImageView*>(&view); picture && picture->image()) note("a picture");
  for (const auto& subview : view.subviews()) describe(*subview, seen);
}

struct ShelfCellReuseTest : testing::TestWithParam<Device (*)()> {
  ShelfCellReuseTest() {
    resetSystem();
    GetParam()().becomeCurrent();
    graph = startServicesOfTestApp();
    window = make<UIWindow>();
    window->makeKeyAndVisible();
  }
  ~ShelfCellReuseTest() override {
    window->setHidden(true);
    resetSystem();
  }

  void show(const Ref<UICollectionViewCell>& cell, const Line& line, const Item& item) {  // as a page does
    const ModernShelf::ItemPresentation presentation{.itemKind = line.kind};
    if (line.type.isDeclarative()) {
      cell->setContentConfiguration(Vellum::UIHostingConfiguration{
          line.type.makeView(presentation, item)
              .environment<CellSizeKey>(place.size)
              .modifier(withCorvinaBridge(make<CorvinaUIKitVellumBridge>(graph, cell)))});
    } else {
      const auto shelfCell = as<ShelfUIKitCell>(cell);
      shelfCell->configure(presentation, graph);
      shelfCell->applyShelfItem(item);
      shelfCell->setReloadHandler(presentation, [] {});
    }
    cell->setAccessibilityLabel("Shelf");
    window->addSubview(cell);
    loadLegacyCellArtwork(as<ExpressibleByJSON>(item), cell, *loader());
    RunLoop::main().run(1);
  }
  void endShowing(const Ref<UICollectionViewCell>& cell) {
    cancelLegacyCellArtwork(cell, *loader());
    cell->removeFromSuperview();
  }
  Painting picture(const UICollectionViewCell& cell, const std::string& state) {
    return Painting(typeName(cell) + " " + state, {380, 480}, [&](CGContext& context) { window->paint(context); });
  }
  Ref<ArtworkLoader> loader() { return graph->inject<ArtworkLoader>(); }

  std::vector<std::string> description(const Ref<UICollectionViewCell>& cell) {
    std::vector<std::string> seen;
    describe(*cell, seen);
    seen.push_back("read out as " + cell->accessibilityLabel().value_or("nothing"));
    seen.push_back("traits " + CorvinaKit::describe(cell->accessibilityTraits()));
    if (const auto shelfCell = as<ShelfUIKitCell>(cell))
      seen.push_back("menu entries " + CorvinaKit::describe(shelfCell->contextMenuActions().size()));
    else
      for (const auto& element : Vellum::accessibilityElements(*cell))
        seen.push_back("\"" + element->accessibilityLabel().value_or("") + "\" that can do " +
                       CorvinaKit::describe(element->accessibilityCustomActions().size()));
    return seen;
  }

  Ref<BaseObjectGraph> graph;
  Ref<UIWindow> window;
};

TEST_P(ShelfCellReuseTest, leavesNothingOfTheItemBefore) {
  for (const auto& line : lines()) {
    SCOPED_TRACE(CorvinaKit::describe(line.kind));
    const auto reused = line.makeCell();
    show(reused, line, line.full);
    InputDispatcher::shared().pointerMoved({place.midX(), place.minY() + 20});
    RunLoop::main().run(1);
    const auto before = description(reused);
    InputDispatcher::shared().reset();  // nobody tells the cell that the pointer leaves
    endShowing(reused);
    reused->prepareForReuse();
    show(reused, line, line.bare);
    const auto after = description(reused);
    const auto pictureAfter = picture(*reused, "reused");
    endShowing(reused);

    const auto fresh = line.makeCell();
    show(fresh, line, line.bare);
    EXPECT_EQ(after, description(fresh));
    EXPECT_TRUE(pictureAfter == picture(*fresh, "new")) << "see pictures/" << typeName(*fresh);
    EXPECT_NE(after, before);
    endShowing(fresh);
  }
}

// Who turns round while he scrolls finds the same cell, which nobody has filled again.
TEST_P(ShelfCellReuseTest, comesBackAsItLeft) {
  for (const auto& line : lines()) {
    SCOPED_TRACE(CorvinaKit::describe(line.kind));
    const auto cell = line.makeCell();
    show(cell, line, line.full);
    const auto before = description(cell);
    const auto pictureBefore = picture(*cell, "before");
    endShowing(cell);
    RunLoop::main().run(0.1);
    window->addSubview(cell);
    loadLegacyCellArtwork(as<ExpressibleByJSON>(line.full), cell, *loader());
    window->layoutIfNeeded();
    EXPECT_EQ(description(cell), before);
    EXPECT_TRUE(picture(*cell, "after") == pictureBefore) << "see pictures/" << typeName(*cell);
    endShowing(cell);
  }
}

INSTANTIATE_TEST_SUITE_P(Devices, ShelfCellReuseTest, testing::Values(&Device::phone, &Device::mac));

}
}
