// Reads shelves. Each kind of item has a class of its own, so that no cell meets an item that it can't show.
#include <unordered_map>
#include <unordered_set>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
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
#include "AppFamily/MercatorKit/Models/Showcase.h"
#include "AppFamily/MercatorKit/Models/TapToRate.h"
#include "AppFamily/MercatorKit/Models/TextOrAction.h"
#include "AppFamily/MercatorKit/Models/ToggleCellModel.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::MercatorKit {

using Item = ModernShelf::Item;
using ItemKind = ModernShelf::ItemKind;
using ReadItem = Item (*)(ModelReader& in);

// The result of take isn't looked at. If it leaves the Ref null, null goes back to readItems,
// which drops the item and goes on with the next one.
template <class T> static Item model(ModelReader& in) {
  Ref<T> item;
  in.take(item);
  return item;
}

// newModel tells readLockup which class to make, so that one function fills the plain, the channel
// and the episode lockups.
template <class T> static Item lockup(ModelReader& in) { return readLockup(in, newModel<T>); }

// These are no models: a document can show them, but no menu or artwork is made for them.
static Item toggle(ModelReader& in) {
  std::string defaultsKey, first, second, accessibility;
  // All fields are read before isComplete is asked, so the order of these calls doesn't matter.
  // accessibilityTitle may be missing and then stays empty. A defaultsKey of "autoplay" gives the
  // cell the key "catalogue.autoplay".
  in.required("defaultsKey", defaultsKey);
  in.required("firstTitle", asLine(first));
  in.required("secondTitle", asLine(second));
  in("accessibilityTitle", asLine(accessibility));
  // With a prefix, so that no document reaches the app's own settings.
  return in.isComplete() ? make<ToggleCellModel>("catalogue." + defaultsKey, first, second, accessibility) : nullptr;
}

static Item label(ModelReader& in) {
  std::string identifier;
  TextOrAction content;
  in.required("identifier", identifier);
  in.required("content", content);
  return in.isComplete() ? make<Label>(identifier, content) : nullptr;
}

static Item errorMessage(ModelReader& in) {
  std::string message;
  in.required("message", asLines(message));
  return in.isComplete() ? make<ErrorModel>(message) : nullptr;
}

// Takes nothing from the element, so there is no content that could make it fail.
static Item empty(ModelReader&) { return make<EmptyModel>(); }

static bool readValue(ModelReader& in, HMSDialogRequest::Action& value) {
  in.required("identifier", value.identifier);
  in.required("title", asLine(value.title));
  in("deepLink", value.deepLink);
  return true;
}

static Item dialogRequest(ModelReader& in) {
  const auto request = make<HMSDialogRequest>();
  std::string identifier, title, message;
  auto style = HMSDialogRequest::Style::banner;
  std::vector<HMSDialogRequest::Action> actions;
  in.required("identifier", identifier);
  in("style", style);
  in("title", asLine(title));
  in.required("message", asLines(message));
  in("actions", actions);
  request->setIdentifier(identifier);
  request->setStyle(style);
  request->setTitle(title);
  request->setMessage(message);
  request->setActions(actions);
  return in.isComplete() ? request : nullptr;
}

// Picks one function for a whole shelf, so the kind is looked at once and not for each item. There
// is no default, so that a compiler with the usual warnings can point out a new kind that has no
// case.
static ReadItem readerFor(ItemKind kind) {
  using enum ItemKind;
  switch (kind) {
    case episodeChart:
    case episode:
    case episodeUpNext:
    case episodeUpNextPrototype:
    case episodeMultiShow:
    case episodeMultiShowPrototype:
    case episodeSearchList:
    case episodeSearchGrid:
    case episodeHero:
    case episodeSingleShow:
      return model<LegacyEpisodeLockup>;
    case externalLink:
    case linkList:
    case linkListBody:
    case linkListLibrary:
    case powerSwoosh:
    case searchLanding:
    case searchLandingCompact:
    case subscriptionLink:
    case actionPill:
      return model<Action>;
    case highlight:
      return model<Highlight>;
    case highlightItem:
      return model<HighlightItem>;
    case information:
    case informationInline:
    case informationStackedInline:
      return model<Information>;
    case paragraph:
      return model<Paragraph>;
    case searchHint:
      return model<SearchAction>;
    case circleLockup:
    case largeLockup:
    case largeChartLockup:
    case largeCircleLockup:
    case circleChartLockup:
    case circleList:
    case topSearchResult:
    case showSearchResult:
      return lockup<LegacyLockup>;
    case channelLockup:
    case channelChartLockup:
    case channelSearchResult:
      return lockup<LegacyChannelLockup>;
    case episodeSearchResult:
      return lockup<LegacyEpisodeLockup>;
    case showHero:
      return model<ShowHero>;
    case editorialCard:
      return model<EditorialCard>;
    case showcase:
      return model<Showcase>;
    case brick:
      return model<Brick>;
    case roomUber:
      return model<RoomUber>;
    case showUber:
    case showHeaderHorizontal:
      return model<ShowHeader>;
    case episodeUber:
    case episodeHeaderHorizontal:
      return model<EpisodeHeader>;
    case channelUber:
      return model<ChannelHeader>;
    case loading:
      return empty;
    case ratings:
      return model<Ratings>;
    case reviews:
    case reviewsList:
      return model<Review>;
    case tapToRate:
      return model<TapToRate>;
    case reviewActions:
      return model<ReviewActions>;
    case upsellBanner:
      return model<UpsellBanner>;
    case toggle:
      // using enum brings the enumerators into this function, where they hide functions of the
      // same name. The namespace is needed here, and for dialogRequest and label below, to reach
      // the function.
      return MercatorKit::toggle;
    case showEpisodeCountHeader:
      return model<ShowEpisodeCountHeader>;
    case episodeUpsellBanner:
      return model<EpisodeUpsellBannerModel>;
    case dialogRequest:
      return MercatorKit::dialogRequest;
    case labelWithoutTopSeparator:
    case ItemKind::label:
      return MercatorKit::label;
    case error:
      return errorMessage;
  }
  // For a value that no case names. readItems calls what it gets without a check, so this must not
  // be null.
  return empty;
}

// Works down through the JSON and folds each part into the hash so far, so order counts: [1, 2]
// folds in 1 and then 2, [2, 1] the other way round. Different values can still share a hash, so
// an identifier needs something more, such as the count in readItems.
static std::size_t hashOfContent(const JSON& value) {  // many times as fast as that of its text
  if (const auto* text = value.string()) return hashOf(*text);
  auto hash = hashOf(value.size(), value.number(), value.boolean());
  for (const auto& [key, part] : value.items()) hash = hashOf(hash, key, hashOfContent(part));
  if (value.isArray())
    for (const auto& element : value) hash = hashOf(hash, hashOfContent(element));
  return hash;
}

// Without an identifier of their own, items go by what they say, so that a list in another order is another one.
static std::vector<Item> readItems(ModelReader& in, ItemKind kind) {
  constexpr std::size_t mostItems = 10'000;  // longer lists have further pages
  std::vector<Item> items;
  std::unordered_set<std::string> identifiers;
  // How often each hash was met. Two equal items with the hash 77 become "#77-0" and "#77-1", so
  // both stay in the list, while a repeated identifier from the document drops the later item.
  std::unordered_map<std::size_t, int> unnamed;
  const auto read = readerFor(kind);
  const auto add = [&](ModelReader& element) {
    auto item = read(element);
    if (!item) return;
    // Null for an item that isn't a ShelfModel. Such an item gets no identifier or version here
    // and goes by the identifier it has.
    const auto model = as<ShelfModel>(item);
    const bool isUnnamed = model && item->identifier().empty();
    // The hash is of the JSON and not of the item made from it, and is worked out just where it is
    // used, since it walks the whole element. The 0 is never read.
    const auto hash = isUnnamed || (model && in.context().tellsVersionsApart) ? hashOfContent(element.json()) : 0;
    if (isUnnamed) model->setIdentifier("#" + std::to_string(hash) + "-" + std::to_string(unnamed[hash]++));
    // Lets two readings of an item with the same identifier be told apart when its content has
    // changed.
    if (model && in.context().tellsVersionsApart) model->setVersion(hash);
    // Comes after setIdentifier: before it, all unnamed items would share the empty identifier and
    // just the first would stay.
    if (identifiers.insert(item->identifier()).second) {
      items.push_back(std::move(item));
    } else {
      element.report("Repeated item", "An item before it has the same identifier");
    }
  };
  in.forEach(add, mostItems);
  return items;
}

static bool readValue(ModelReader& in, HeaderAction& value) {
  in("kind", value.kind);
  in.required("action", value.action);
  return true;
}

static bool readValue(ModelReader& in, Header& value) {
  if (!in.json().isObject()) return in.mismatch("an object");
  in("title", asLine(value.title));
  in("subtitle", asLine(value.subtitle));
  in("displaySubtitleAsEyebrow", value.displaySubtitleAsEyebrow);
  in("titleContextAction", value.titleContextAction);
  in("action", value.action);
  in("artwork", value.artwork);
  return true;
}

static bool readValue(ModelReader& in, ModernShelf::Background& value) {  // a name, or a colour that is faded
  // "#1c2b3a" goes on to the colour below, while a text without # in front is taken as the name of
  // a kind. A value that is no text also goes on, and take decides about it there.
  if (in.json().string() && !in.json().string()->starts_with('#')) return in.take(value.kind);
  value.kind = ModernShelf::Background::Kind::hexColorFaded;
  return in.take(value.hexColor);
}

// identifier and itemKind come first, since no item can be read without its kind. If either is
// missing, the shelf is given up before anything else is read. An item that can't be read costs
// just itself, not the shelf.
bool readValue(ModelReader& in, ModernShelf& value) {
  constexpr int mostRows = 10;
  in.required("identifier", value.identifier);
  in.required("itemKind", value.itemPresentation.itemKind);
  if (!in.isComplete()) return false;
  in("header", value.header);
  in("orientation", value.itemPresentation.orientation);
  in("background", value.itemPresentation.background);
  in.inRange("rows", value.itemPresentation.rows, 1, mostRows);
  in("impressionMetrics", value.impressionMetrics);
  // Uses the itemKind read above, so this has to stay below it, wherever the two stand in the
  // document.
  in.with("items", [&](ModelReader& items) { value.items = readItems(items, value.itemPresentation.itemKind); });
  return true;
}

}
