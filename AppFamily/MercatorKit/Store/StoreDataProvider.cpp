/*
 * Loads documents through load and turns them into pages and offers, handed over as promises. The
 * helpers before that judge raw answers: httpAnswer decides by status whether there is content to
 * read, parseDocument makes an object of the text and mends it if need be, and refusalIn finds an
 * error inside the document.
 */
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"

#include <algorithm>
#include <charconv>

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "Platform/Foundation/Secrets.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

// A server that shortens texts may leave half an emoji, "\ud83d".
static std::string withoutHalfCharacters(std::string text) {
  enum class Half { none, first, second };
  const auto halfAt = [&](std::size_t at) {
    unsigned unit = 0;
    if (text.compare(at, 2, "\\u") == 0)
      std::from_chars(text.data() + at + 2, text.data() + std::min(at + 6, text.size()), unit, 16);
    // The shift leaves the upper six bits: D800 to DBFF give 36 in hexadecimal, DC00 to DFFF give
    // 37. So d83d is a first half. Fewer than four digits can't reach either value, which also
    // means that a first half has all its six characters and looking at the place after it stays
    // within the text.
    return unit >> 10 == 0xD800 >> 10 ? Half::first : unit >> 10 == 0xDC00 >> 10 ? Half::second : Half::none;
  };
  for (auto at = text.find('\\'); at < text.size(); at = text.find('\\', at)) {
    const auto half = halfAt(at);
    const bool isWhole = half == Half::first && halfAt(at + 6) == Half::second;
    if (half != Half::none && !isWhole) text.replace(at, 6, "\\ufffd");
    at += isWhole ? 12 : 2;
  }
  return text;
}

static std::string repaired(std::string_view text) {
  auto sound = utf8(codePoints(text));
  // JSON forbids raw control characters inside strings, and between its tokens a space does as
  // well as a line break.
  std::ranges::replace_if(
      sound, [](unsigned char c) { return c < ' '; }, ' ');  // such as a text's own lines
  return withoutHalfCharacters(std::move(sound));
}

Result<JSONObject> parseDocument(std::string text, const std::optional<URL>& from) {
  if (text.size() > largestDocument) return make<JSONError>("The document is too large");
  auto json = parseJSON(text);
  // Judged by the text as it came, before the repair: what parses at once needs no further look.
  const bool isLegible = json || isUTF8(text);
  if (!json) json = parseJSON(repaired(text));
  if (!json && !isLegible) return make<JSONError>("The document isn't UTF-8");
  if (!isLegible && from)
    MCRLog(withoutSecrets(*from) + ": Characters are lost, since this isn't UTF-8", LogType::error);
  if (json && !json.value().isObject()) return make<JSONError>("The document is no object");
  return json;
}

URL withoutQuery(const URL& url) {
  const auto& text = url.absoluteString();
  const auto end = text.find('?');
  return end == text.npos ? url : URL::parse(text.substr(0, end)).value_or(url);
}

Ref<Error> refusalIn(const Result<JSONObject>& answer) {
  if (!answer) return answer.error();
  static const auto& nothing = *new std::vector<JSON>{nullptr, false, 0, "", JSON::object(), JSON::array()};
  const auto& reason = answer.value()["error"];
  if (std::ranges::count(nothing, reason) > 0) return nullptr;
  if (const auto* text = reason.string()) return make<LocalizedError>(*text);
  return make<Error>("The store gives no reason in words");  // what it gives may repeat what was sent, a password too
}

// A 422 to a POST with a reason in its document comes back as content, for the caller to find the
// refusal; a 503 with the same document is a failure; a 404 to a GET gives just the status.
Result<std::string> httpAnswer(int status, std::string content, const StoreRequest& to) {
  constexpr int signedOut = 401;
  if (status == signedOut) return make<SignedOutError>();
  const bool isSent = to.method != "GET", isTaken = status / 100 == 2;
  // An empty answer is no JSON, so for something sent and accepted an empty object takes its
  // place.
  if (isTaken) return isSent && content.empty() ? "{}" : std::move(content);
  const auto document = parseDocument(content);
  const auto refusal = isSent && document ? refusalIn(document) : nullptr;
  if (!refusal) return make<Error>("The server answers " + std::to_string(status));
  if (status / 100 == 5) return refusal;  // an outage: it says nothing of what was sent, such as a password
  return content;
}

std::optional<std::string> SignedOutError::errorDescription() const { return localizedString("ERROR_SIGNED_OUT"); }

Later<JSONObject> StoreDataProvider::send(const JSON& body, URL to) {
  return load(
      {.url = std::move(to), .method = "POST", .headers = {{"Content-Type", "application/json"}}, .body = body.dump()});
}

Later<Ref<Page>> StoreDataProvider::loadPage(URL url, bool isRefresh) {
  const auto page = make<Promise<Ref<Page>>>();
  load({.url = url, .isRefresh = isRefresh})->then([page, url](const Result<JSONObject>& document) {
    if (!document) {
      reportFailure(document.error(), url);
      return page->reject(document.error());
    }
    JSONContext context{.tellsVersionsApart = true};  // pages are loaded again when something has changed
    page->settle(fromJSON<Page>(document.value(), context));
    // Must follow fromJSON, which fills the context; a page that was read in spite of mistakes has
    // its incidents reported too.
    reportIncidents(context.incidents, url);
  });
  return page;
}

static bool readValue(ModelReader& in, ChannelSubscriptionOffer& value) {
  in("isFreeTrial", value.isFreeTrial);
  return in.json().isObject() || in.mismatch("an object");
}

Later<std::vector<ChannelSubscriptionOffer>> StoreDataProvider::subscriptionOffers(OrrinId channel) {
  using Offers = std::vector<ChannelSubscriptionOffer>;
  const auto offers = make<Promise<Offers>>();
  // Encoded, so that a slash or question mark in the identifier can't change the path.
  const auto url = URL::parse(MCRConstants::PodcastStoreUrl + "offers/" + percentEncoded(channel.stringValue, "-_"));
  load({.url = url.value_or(URL())})->then([offers, url](const Result<JSONObject>& document) {
    if (!document) return offers->reject(document.error());
    JSONContext context;
    Offers read;
    ModelReader(document.value(), context)("offers", read);
    reportIncidents(context.incidents, url);
    // Once a document has come, mistakes in it are reported but don't reject: the caller gets the
    // offers that could be read, perhaps none.
    offers->resolve(std::move(read));
  });
  return offers;
}

std::string StoreDataProvider::explicitSymbol() {
  return bagContract().value_or(MCRBagContract()).explicitContentBadgeTreatment.stringCharacter;
}

}
