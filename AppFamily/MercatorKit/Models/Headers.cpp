/*
 * Reads the headers of shows, episodes, channels, heroes and rooms from documents, and the buttons
 * of a page's header. Each read() lets its base class read first and then takes its own keys;
 * nested artwork, metadata and menu items have readValue overloads of their own. Some steps use
 * members that were read just before, such as naming the episode of a play action, so the order
 * within a read() matters. Descriptions become pages only when asked for, through the actions that
 * the headers make.
 */
#include "AppFamily/MercatorKit/Models/Headers.h"

#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Episode.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/LongDescription.h"
#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::MercatorKit {

// Only the object itself is a must. Kind, key and artwork can all be missing, which is why
// EpisodeHeader::primaryArtwork() checks them again.
static bool readValue(ModelReader& in, HeaderModel::PrimaryArtwork& value) {
  if (!in.json().isObject()) return in.mismatch("an object");
  in("kind", value.kind);
  in("artworkKey", value.artworkKey);
  in("artwork", value.artwork);
  return true;
}

// Serves the four kinds that hold nothing but a text. The component is returned even when the text
// is missing; that failure is for the reader to note.
template <class Component> static HeaderModel::MetadataComponent textComponent(ModelReader& in) {
  Component component;
  in.required("text", asLine(component.text));
  return component;
}

static bool readValue(ModelReader& in, HeaderModel::MetadataComponent& value) {
  // Starts as title so that the switch has a defined value if the kind can't be read. The
  // underscore is there because explicit is a keyword.
  enum class Kind { ratings, title, updateFrequency, newEpisodeCount, genre, explicit_ } kind = Kind::title;
  in.required("kind", kind);
  switch (kind) {
    case Kind::ratings: {
      HeaderModel::Ratings ratings;
      in.inRange("rating", ratings.rating, 0.0f, 5.0f);
      // The upper bound is that of int itself, so in effect this bounds the count from below, at
      // 0.
      in.inRange("numberOfRatings", ratings.numberOfRatings, 0, std::numeric_limits<int>::max());
      in("formattedRatingCount", ratings.formattedRatingCount);
      value = std::move(ratings);
      break;
    }
    case Kind::title:
      value = textComponent<HeaderModel::Title>(in);
      break;
    case Kind::updateFrequency:
      value = textComponent<HeaderModel::UpdateFrequency>(in);
      break;
    case Kind::newEpisodeCount:
      value = textComponent<HeaderModel::NewEpisodeCount>(in);
      break;
    case Kind::genre:
      value = textComponent<HeaderModel::Genre>(in);
      break;
    case Kind::explicit_:
      value = HeaderModel::Explicit{};
      break;
  }
  return true;
}

struct MenuItem {  // what a menu belongs to
  // Must be set before reading, as readLockup() gets it; for an episode header it is
  // newModel<LegacyEpisodeLockup>.
  ModelMaker shown{};
  Ref<LegacyLockup> lockup{};
};
// Fails without a lockup, so that a context menu isn't read as valid with a null model.
static bool readValue(ModelReader& in, MenuItem& value) {
  value.lockup = readLockup(in, value.shown);
  return value.lockup != nullptr;
}

// What a document can ask for. Menus made in code are the presenters' to add.
static void readButton(ModelReader& in, HeaderButtonItem& value, ModelMaker shown) {
  enum class Kind { follow, download, bookmark, contextMenu, action, edit, done, back, upNextSettings };
  // Only a starting value for the switch: a button without a readable kind is not meant to become
  // an edit button, and readHeaderButtons() keeps just the elements that are complete.
  auto kind = Kind::edit;
  in.required("kind", kind);
  // Kept whole for isLike(), which compares it when the page is loaded again.
  value.source = in.json();
  switch (kind) {
    case Kind::follow: {
      Ref<ShowOffer> show;
      in.required("show", show);
      value.type = HeaderButtonItem::Follow{show};
      break;
    }
    case Kind::download: {
      // Only the uuid form of a download is read here, not the one that holds a lockup.
      std::string uuid;
      in.required("uuid", uuid);
      value.type = HeaderButtonItem::Download{uuid};
      break;
    }
    case Kind::bookmark: {
      // A document names the episode by its store id, though the identifier can hold a uuid as
      // well, as in episodeStateIdentifier().
      OrrinId episode;
      in.required("orrinId", episode);
      value.type = HeaderButtonItem::Bookmark{episode};
      break;
    }
    case Kind::contextMenu: {
      MenuItem item{shown};
      in.required("item", item);
      value.type = HeaderButtonItem::ContextMenu{item.lockup};
      break;
    }
    case Kind::action: {
      HeaderButtonItem::ActionButton button;
      in.required("action", button.action);
      in("asGlyph", button.asGlyph);
      value.type = std::move(button);
      break;
    }
    case Kind::edit:
      value.type = HeaderButtonItem::Edit{};
      break;
    case Kind::done:
      value.type = HeaderButtonItem::Done{};
      break;
    case Kind::back:
      value.type = HeaderButtonItem::Back{};
      break;
    case Kind::upNextSettings:
      value.type = HeaderButtonItem::UpNextSettings{};
      break;
  }
}

// Appends to the buttons that are already there. An incomplete element is left out without
// stopping the others, so one bad entry among three still leaves two buttons. The list is read
// with a limit of mostHeaderButtons.
void readHeaderButtons(ModelReader& in, std::vector<HeaderButtonItem>& buttons, ModelMaker shown) {
  const auto read = [&](ModelReader& element) {
    HeaderButtonItem button;
    readButton(element, button, shown);
    if (element.isComplete()) buttons.push_back(std::move(button));
  };
  in.with("headerButtonItems", [&](ModelReader& list) { list.forEach(read, mostHeaderButtons); });
}

// Tells whether this button can stand in for the other. Without a source, as when made in code, it
// is like no button, not even itself. The handlers are not compared, but a button that has none
// can't replace one that has. So the order matters: with equal sources and types, a button with a
// handler is like one without, but not the other way round.
bool HeaderButtonItem::isLike(const HeaderButtonItem& other) const {
  return !source.isNull() && source == other.source && type.index() == other.type.index() &&
         (handler || !other.handler);
}

HeaderModel::InterfaceStyle UberHeader::interfaceStyle() const { return interfaceStyle_; }
Ref<UIColor> UberHeader::backgroundColor() const { return backgroundColor_; }
std::optional<ArtworkModel> UberHeader::backgroundArtwork() const { return backgroundArtwork_; }
void UberHeader::setBackgroundColor(Ref<UIColor> color) { backgroundColor_ = std::move(color); }
void UberHeader::setBackgroundArtwork(std::optional<ArtworkModel> artwork) { backgroundArtwork_ = std::move(artwork); }

void UberHeader::read(ModelReader& in) {
  ShelfModel::read(in);
  in("interfaceStyle", interfaceStyle_);
  in("backgroundColor", backgroundColor_);
  in("backgroundArtwork", backgroundArtwork_);
}

// Wraps a text in the paragraph and page model that FlowPage::longDescription is given, for
// headers that have only the text.
static Ref<LongDescription> makeLongDescription(std::string title, Paragraph::Text text) {
  const auto paragraph = make<Paragraph>();
  paragraph->setIdentifier("description");
  paragraph->setStyle(Paragraph::Style::description);
  paragraph->setText(std::move(text));
  const auto description = make<LongDescription>();
  description->setTitle(std::move(title));
  description->setParagraph(paragraph);
  return description;
}

// The description text decides whether there is a page at all: without it the result is null, even
// if longDescription_ was read. With it, longDescription_ is preferred and the text is the
// fallback. Each call makes a new action.
Ref<FlowAction> ShowHeader::fullDescriptionAction() const {
  if (descriptionText_.value_or("").empty()) return nullptr;
  const auto description = longDescription_
                               ? longDescription_
                               : makeLongDescription(title_.value_or(""), Paragraph::Text::fromZeml(*descriptionText_));
  return make<FlowAction>(FlowPage::longDescription, description);
}

// Drops each line break that directly follows another, so "a\n\n\nb" becomes "a\nb". A line that
// holds a space stays, because the space parts the two breaks.
static AttributedString withoutEmptyLines(const AttributedString& text) {
  AttributedString result;
  // The last character seen, whether kept or dropped. It lives outside the loop over the runs, so
  // two breaks are also caught when they fall into different runs. Starting at 0 lets a single
  // leading break through.
  char before = 0;
  for (const auto& run : text.runs()) {
    const auto part = text.substring(run.range);
    std::string kept;
    for (const char each : part.string())
      if (std::exchange(before, each) != '\n' || each != '\n') kept += each;
    // Each run is added with its own attributes, so fonts stay with their text though the ranges
    // shift.
    result.append({std::move(kept), *run.attributes});
  }
  return result;
}

// Styles the text first and filters it afterwards, as the filter works on runs and carries their
// attributes over. A missing description is treated as an empty text.
Ref<NSAttributedString> ShowHeader::richDescription(Ref<UIFont> standardFont, Ref<UIFont> emphasizedFont) const {
  const auto text =
      attributedString(descriptionText_.value_or(""), {std::move(standardFont), std::move(emphasizedFont)});
  return make<NSAttributedString>(withoutEmptyLines(text->value()));
}

void ShowHeader::read(ModelReader& in) {
  UberHeader::read(in);
  in("title", asLine(title_));
  in("description", descriptionText_);
  in("providerTitle", asLine(providerTitle_));
  in("secondaryButtonSubtitle", asLine(secondaryButtonSubtitle_));
  in("providerIconArtwork", providerIconArtwork_);
  in("primaryArtwork", primaryArtwork_);
  in("providerAction", providerAction_);
  in("primaryButtonAction", primaryButtonAction_);
  in("secondaryButtonAction", secondaryButtonAction_);
  in("secondaryButtonOverrideAction", secondaryButtonOverrideAction_);
  in("subtitleAction", subtitleAction_);
  in("contextAction", contextAction_);
  in("legacyFollowAction", legacyFollowAction_);
  in("followAction", followAction_);
  in("offerDisplayProperties", offerDisplayProperties_);
  in("episodeToPlay", episodeToPlay_);
  // Needs both the action and episodeToPlay_, so it has to stay below the lines that read them.
  // Without an episode it passes an empty id.
  nameEpisode(in, primaryButtonAction_, episodeToPlay_ ? episodeToPlay_->orrinId() : OrrinId());
  in("upsellBanner", upsellBanner_);
  in("entitlementBadge", entitlementBadge_);
  in("showsMetadata", showsMetadata_);
  in("metadata", metadata_);
  in("longDescription", longDescription_);
}

// The episode's own artwork is used only if it is preferred and has a key or a picture. One that
// has just a kind, for example, gives way to the show's artwork.
HeaderModel::PrimaryArtwork EpisodeHeader::primaryArtwork() const {
  const bool hasOwn = episodeArtwork_ && (episodeArtwork_->artworkKey || episodeArtwork_->artwork);
  return prefersEpisodeArtwork_ && hasOwn ? *episodeArtwork_ : showArtwork_;
}

EyebrowFacts EpisodeHeader::eyebrowFacts() const { return eyebrowFactsOf(*this, dateText_); }

void EpisodeHeader::read(ModelReader& in) {
  ShelfModel::read(in);
  in("uuid", uuid_);
  in("title", asLine(title_));
  in("subscriptionName", asLine(subscriptionName_));
  in("dateText", asLine(dateText_));
  in.inRange("duration", duration_, 0.0, longestDuration);
  in("isExplicit", isExplicit_);
  in("orrinId", orrinId_);
  in("channelOrrinId", channelOrrinId_);
  in("episodeType", episodeType_);
  in("showTypeIsSerial", showTypeIsSerial_);
  in("episodeNumber", episodeNumber_);
  in("seasonNumber", seasonNumber_);
  in("episodeEntitlementState", episodeEntitlementState_);
  in("providerAction", providerAction_);
  in("primaryButtonAction", primaryButtonAction_);
  // Uses orrinId_ and the action, both read above.
  nameEpisode(in, primaryButtonAction_, orrinId_);
  // The context menus among these buttons belong to episodes, hence the maker of episode lockups.
  readHeaderButtons(in, headerButtonItems_, newModel<LegacyEpisodeLockup>);
  in("showArtwork", showArtwork_);
  in("episodeArtwork", episodeArtwork_);
  in("prefersEpisodeArtwork", prefersEpisodeArtwork_);
}

// A uuid goes before the store id. With neither there is nothing to look a state up by, so the
// result is empty and the caller must check it.
std::optional<EpisodeStateIdentifier> episodeStateIdentifier(const EpisodeHeader& episode) {
  if (const auto uuid = episode.uuid()) return *uuid;
  if (!episode.orrinId().isEmpty()) return episode.orrinId();
  return std::nullopt;
}

// Null without a description, like ShowHeader's, but there is no ready long description to prefer
// here, so the page is always made from the text.
Ref<FlowAction> ChannelHeader::fullDescriptionAction() const {
  if (channelDescription_.value_or("").empty()) return nullptr;
  return make<FlowAction>(FlowPage::longDescription,
                          makeLongDescription(title_, Paragraph::Text::fromZeml(*channelDescription_)));
}

void ChannelHeader::read(ModelReader& in) {
  UberHeader::read(in);
  // Required, unlike a show's title, so fullDescriptionAction() uses it without a fallback.
  in.required("title", asLine(title_));
  in("subtitle", asLine(subtitle_));
  in("channelDescription", channelDescription_);
  in("channelTagline", asLine(channelTagline_));
  in("offerDescription", asLine(offerDescription_));
  in("buttonCaption", asLine(buttonCaption_));
  in("blursBackground", blursBackground_);
  in("offerType", offerType_);
  in("banner", banner_);
  in("primaryArtwork", primaryArtwork_);
}

Ref<Action> ShowHero::clickAction() const { return clickAction_; }
void ShowHero::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void ShowHero::read(ModelReader& in) {
  ShelfModel::read(in);
  in("orrinId", orrinId_);
  in.required("title", asLine(title_));
  in("artwork", artwork_);
  in("uberArtwork", uberArtwork_);
  in("description", descriptionText_);
  in.inRange("averageRating", averageRating_, 0.0f, 5.0f);
  in.inRange("ratingCount", ratingCount_, 0, std::numeric_limits<int>::max());
  in("genreName", asLine(genreName_));
  in("contentRating", contentRating_);
  in("playEpisodeAction", playEpisodeAction_);
  in("playTrailerAction", playTrailerAction_);
  // A hero names no episode of its own, so an empty id is passed. The list copies the two Refs and
  // not the actions, so the call works on the same objects that the members point to.
  for (const auto& action : {playEpisodeAction_, playTrailerAction_}) nameEpisode(in, action, {});
  in("contextAction", contextAction_);
  // A context action of another kind, or one without an offer, is left as it is.
  const auto context = as<PodcastContextAction>(contextAction_);
  const auto offer = context ? context->podcastOffer() : nullptr;
  // An offer that has a number keeps it. Needs orrinId_, which is read at the top.
  if (offer && !offer->number()) offer->setOrrinId(orrinId_);  // it is of the same show
  in("clickAction", clickAction_);
}

// The picture is all that this header adds to a shelf model, so it is required.
void RoomUber::read(ModelReader& in) {
  ShelfModel::read(in);
  in.required("artwork", artwork_);
}

// The episode count arrives as finished text, so nothing is counted or formatted here; only the
// title is required.
void ShowEpisodeCountHeader::read(ModelReader& in) {
  ShelfModel::read(in);
  in.required("title", asLine(title_));
  in("artwork", artwork_);
  in("action", action_);
  in("libraryEpisodesCountText", asLine(libraryEpisodesCountText_));
}

}
