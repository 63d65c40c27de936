/*
 * Implements the models for rows on a shelf. Models that come as JSON fill themselves in read,
 * calling their base first, so a Showcase also gets the fields of EditorialCard and Brick. Labels,
 * toggles and the error row are instead given their values through init. Values that may be a text
 * or an action share TextOrAction, from which actionIn picks the action for a click.
 */
#include "AppFamily/MercatorKit/Models/Rows.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Graphics/UIFont.h"

namespace MercatorKit {

// The JSON type selects the alternative: an object is read as an action, anything else is tried as
// text. On failure value is left unchanged.
bool readValue(ModelReader& in, TextOrAction& value) {
  if (in.json().isObject()) {
    Ref<Action> action;
    if (!in.take(action)) return false;
    value = std::move(action);
  } else {
    std::string text;
    if (!in.take(text)) return false;
    value = std::move(text);
  }
  return true;
}

// Null for a text, so callers can return the result directly as their click action.
static Ref<Action> actionIn(const TextOrAction& value) {
  const auto* action = std::get_if<Ref<Action>>(&value);
  return action ? *action : nullptr;
}

Ref<Action> Brick::clickAction() const { return clickAction_; }
void Brick::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }
// The artwork is also what the subclasses give, as far as they don't override this.
std::optional<ArtworkModel> Brick::artworkModel() const { return artwork_; }

void Brick::read(ModelReader& in) {
  ShelfModel::read(in);
  in("accessibilityLabel", accessibilityLabel_);
  in("artwork", artwork_);
  in("clickAction", clickAction_);
}

void EditorialCard::read(ModelReader& in) {
  // Supplies the label, artwork and click action; this class adds the three texts.
  Brick::read(in);
  in("caption", caption_);
  in("title", title_);
  in("subtitle", subtitle_);
}

void Showcase::read(ModelReader& in) {
  EditorialCard::read(in);
  in("overlayCaption", overlayCaption_);
  in("showsThumbnail", showsThumbnail_);
  in("thumbnailArtwork", thumbnailArtwork_);
  // Separate from the inherited click action, so playing and opening can differ.
  in("playAction", playAction_);
}

void Highlight::read(ModelReader& in) {
  ShelfModel::read(in);
  std::optional<std::string> sharedBy;
  in("socialHighlight", sharedBy);
  // Only a text that was read replaces the old value.
  if (sharedBy) socialHighlight_ = *sharedBy;
}

Ref<Highlight> HighlightItem::highlight() const { return highlight_; }
void HighlightItem::setHighlight(Ref<Highlight> highlight) { highlight_ = std::move(highlight); }
Ref<Action> HighlightItem::clickAction() const { return clickAction_; }
void HighlightItem::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void HighlightItem::read(ModelReader& in) {
  ShelfModel::read(in);
  in("kind", kind_);
  in.required("title", title_);
  in("subtitles", subtitles_);
  in("icon", icon_);
  in("highlight", highlight_);
  in("clickAction", clickAction_);
  in("playAction", playAction_);
}

// The action set on the row goes first. With a value such as "Weekly" and no own action the result
// is null; with an action as the value, that one is used.
Ref<Action> Information::clickAction() const { return clickAction_ ? clickAction_ : actionIn(value_); }
void Information::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void Information::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", title_);
  in("value", value_);
  in("isExpanded", isExpanded_);
  in("clickAction", clickAction_);
}

// Builds both fonts for the markup, body and emphasized, each with a 15 point system font as the
// second choice.
Paragraph::Text Paragraph::Text::fromZeml(const std::string& zeml, Kind kind) {
  const ZemlConfiguration fonts{Platform::preferred(Fonts::body(), UIFont::systemFont(15)),
                                Platform::preferred(Fonts::bodyEmph(), UIFont::boldSystemFont(15))};
  return {kind, {attributedString(zeml, fonts)->value()}};
}

static bool readValue(ModelReader& in, Paragraph::Text& value) {  // a text, or an object that says how to read it
  // For a bare string the kind isn't touched.
  if (in.json().string()) return in.take(value.content);
  in("kind", value.kind);
  in.required("content", value.content);
  // Plain content stays as read. For the two attributed kinds the string is parsed as markup and
  // the whole Text is replaced, with kind handed over so that it survives.
  if (value.kind != Paragraph::Text::Kind::plain) value = Paragraph::Text::fromZeml(value.content.string(), value.kind);
  return true;
}

void Paragraph::read(ModelReader& in) {
  ShelfModel::read(in);
  in.required("text", text_);
  in("style", style_);
  in("alignment", alignment_);
  in("isCollapsed", isCollapsed_);
  in("isLinkDetectionEnabled", isLinkDetectionEnabled_);
}

void LongDescription::read(ModelReader& in) {
  Model::read(in);
  in("title", title_);
  in("subtitle", subtitle_);
  // The paragraph is a model of its own, so its text is converted by the Paragraph reading above.
  in.required("paragraph", paragraph_);
}

void Ratings::read(ModelReader& in) {
  constexpr std::size_t stars = 5;
  ShelfModel::read(in);
  in.inRange("average", average_, 0.0f, float(stars));
  // The lower bound of 0 matters for the cast to unsigned below: a negative total would turn into
  // a huge cap.
  in.inRange("total", total_, 0, std::numeric_limits<int>::max());
  std::optional<std::vector<unsigned>> counts;
  in("countsPerStar", counts);
  if (counts && counts->size() == stars) {
    // Starts from an empty list, so reading again doesn't append to earlier counts.
    countsPerStar_.emplace();
    // No count may exceed the total: with a total of 4, a count of 9 is stored as 4. A total of 0
    // makes every count 0.
    for (const auto count : *counts) countsPerStar_->push_back(int(std::min(count, unsigned(total_))));
  } else if (counts) {
    // A list of, say, four counts is reported and dropped, and countsPerStar_ stays as it was.
    in.report("Wrong value", "countsPerStar should have a count for each star");
  }
}

// Changes only the state; whether expanding in place is allowed is for the caller to check.
void Review::toggleExpanded() { isExpanded_ = !isExpanded_; }
Ref<Action> Review::clickAction() const { return clickAction_; }
void Review::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void Review::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", title_);
  in("dateText", dateText_);
  in("body", body_);
  in("reviewerName", reviewerName_);
  in.inRange("rating", rating_, 0u, 5u);
  in("isExpanded", isExpanded_);
  in("mayExpandInPlace", mayExpandInPlace_);
  in("clickAction", clickAction_);
}

void ReviewActions::read(ModelReader& in) {
  ShelfModel::read(in);
  in("writeReviewAction", writeReviewAction_);
  in("supportAction", supportAction_);
}

void TapToRate::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", title_);
  // The action for the rating; the row itself keeps no chosen number of stars here.
  in("rateAction", rateAction_);
}

// A rating of 0 stands for none given. Any other rating makes the review count as filled, even
// without texts.
bool PodcastReview::isEmpty() const { return title.empty() && body.empty() && rating == 0; }

// Run this before the label is used: until then its identifier is an empty string.
void Label::init(std::string identifier, Content content) {
  identifier_ = std::move(identifier);
  content_ = std::move(content);
}
std::string Label::identifier() const { return identifier_; }
Ref<Action> Label::clickAction() const { return actionIn(content_); }

void ToggleCellModel::init(std::string defaultsKey, std::string firstTitle, std::string secondTitle,
                           std::string accessibilityTitle) {
  defaultsKey_ = std::move(defaultsKey);
  firstTitle_ = std::move(firstTitle);
  secondTitle_ = std::move(secondTitle);
  accessibilityTitle_ = std::move(accessibilityTitle);
}
// The defaults key is the identity of the row, so two toggles for the same key have the same
// identifier.
std::string ToggleCellModel::identifier() const { return defaultsKey_; }

void ErrorModel::init(std::string message, std::optional<Action> action) {
  message_ = std::move(message);
  action_ = std::move(action);
}
// The same for each error row, whatever its message; two on one shelf can't be told apart by it.
std::string ErrorModel::identifier() const { return "error"; }

// Fixed as well, since the model has nothing else to derive it from.
std::string EmptyModel::identifier() const { return "empty"; }

}
