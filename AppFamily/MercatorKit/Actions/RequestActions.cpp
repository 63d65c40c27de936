/*
 * Reads actions that open addresses, sign in or send HTTP requests, and carries the requests out
 * through the store. A form starts as an HttpTemplateAction: its values are sorted by target into
 * HttpTemplateSubstitutions, makeAction checks them and builds an HttpAction, and loadOperation
 * sends that one's request and settles a promise with the answer. Methods and headers are checked
 * for characters that could break up a request, both when read from JSON and when filled in by a
 * user.
 */
#include "AppFamily/MercatorKit/Actions/RequestActions.h"

#include <algorithm>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

void ExternalUrlAction::read(ModelReader& in) {
  Action::read(in);
  in.required("url", url_);
  if (!url_.scheme()) {  // "example.com", "//example.com"
    const auto address = url_.absoluteString();
    url_ = URL::parse((address.starts_with("//") ? "https:" : "https://") + address).value_or(url_);
  }
  in("isSensitive", isSensitive_);
  in("requiresSignedInUser", requiresSignedInUser_);
}

void OpenExternalAppAction::read(ModelReader& in) {
  Action::read(in);
  in.required("bundleId", bundleId_);
  in("requiresSignedInUser", requiresSignedInUser_);
}

void OAuthAction::read(ModelReader& in) {
  Action::read(in);
  in("authorizationURL", authorizationURL_);
  in.required("oAuthOrrinId", oAuthOrrinId_);
  in("showOrrinId", showOrrinId_);
}

void ResumeOAuthAction::read(ModelReader& in) {
  Action::read(in);
  in.required("redirectURL", redirectURL_);
}

// Settles the promise on each path: at once if there is no configuration or provider, otherwise
// when the answer comes. The callback holds the promise but not the action, which may be gone by
// then.
void HttpAction::loadOperation(Later<Any> result) {
  const auto configuration = ClientConfiguration::current();
  const auto provider = configuration ? configuration->storeDataProvider() : nullptr;
  if (!provider) return result->reject(make<Error>("There is no store to ask"));
  answerOf(provider->load(request_))->then([result](const Result<JSONObject>& answer) {
    // This has to come before value(), which needs an answer that succeeded. An answer that
    // arrived but contains an error is refused here too.
    if (const auto refusal = refusalIn(answer)) return result->reject(refusal);
    result->resolve(answer.value());
  });
}

// Whatever could end its line would add headers to the request.
static bool isOneLine(const std::string& text) {
  // Covers tabs and other control characters besides CR and LF. The parameter is unsigned because
  // bytes of UTF-8 from 0x80 on would be negative in a signed char and count as less than a space.
  return std::none_of(text.begin(), text.end(), [](unsigned char character) { return character < ' '; });
}

// Leaves the method as it was if the field is missing or refused, so the caller's default stays:
// "PUT / X" with a line break after it is still read as GET.
static void readMethod(ModelReader& in, std::string& method) {
  in.with("method", [&](ModelReader& value) {
    std::string read;
    if (!value.take(read)) return;
    // Setting bit 0x20 makes capitals small: 'D' (0x44) becomes 'd' (0x64). The neighbours of the
    // letters stay outside, as '@' gives 0x60 and '[' gives 0x7B.
    const auto isLetter = [](char character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; };
    if (read.empty() || !std::ranges::all_of(read, isLetter)) return void(value.mismatch("a word"));
    method = std::move(read);
  });
}

static bool readValue(ModelReader& in, StoreRequest& value) {
  in.required("url", value.url);
  readMethod(in, value.method);
  in("body", value.body);
  in.with("headers", [&](ModelReader& headers) {
    if (!headers.json().isObject()) return void(headers.mismatch("an object"));
    for (const auto& [name, text] : headers.json().items()) {
      std::string header;
      headers(name.c_str(), header);
      // A header with a line break is dropped alone, and the others still go with the request. A
      // template is stricter and fails as a whole, see makeAction.
      if (isOneLine(name) && isOneLine(header)) value.headers[name] = header;
    }
  });
  return true;
}

void HttpAction::read(ModelReader& in) {
  Action::read(in);
  in.required("request", request_);
  in("successAction", successAction_);
  in("failureAction", failureAction_);
}

// A second value for the same key and target replaces the first, so a form may call this again as
// its user types.
void HttpTemplateSubstitutions::setParameter(std::string value, const HttpTemplateParameter& parameter) {
  switch (parameter.target) {
    case HttpTemplateParameter::Target::urlQuery:
      urlQuery[parameter.key] = std::move(value);
      break;
    case HttpTemplateParameter::Target::header:
      headers[parameter.key] = std::move(value);
      break;
    case HttpTemplateParameter::Target::jsonBody:
      jsonBody[parameter.key] = std::move(value);
      break;
  }
}

// An empty text counts as not given, so a required field that was filled in and cleared again is
// still missing.
static bool isGiven(const HttpTemplateParameter& parameter, const HttpTemplateSubstitutions& substitutions) {
  const auto isIn = [&](const std::map<std::string, std::string>& values) {
    const auto found = values.find(parameter.key);
    return found != values.end() && !found->second.empty();
  };
  switch (parameter.target) {
    case HttpTemplateParameter::Target::urlQuery:
      return isIn(substitutions.urlQuery);
    case HttpTemplateParameter::Target::header:
      return isIn(substitutions.headers);
    case HttpTemplateParameter::Target::jsonBody:
      return substitutions.jsonBody.contains(parameter.key) && substitutions.jsonBody[parameter.key] != "";
  }
  return false;
}

// Puts the values before the fragment, which would otherwise swallow them. "rate?show=1#top" with
// a note "a&b" becomes "rate?show=1&note=a%26b#top".
static std::optional<URL> addingQuery(const std::string& url, const std::map<std::string, std::string>& query) {
  // Without a '#', find gives npos, and the smaller of the two is the whole length; the substr at
  // the end is then empty.
  const auto end = std::min(url.find('#'), url.size());
  auto text = url.substr(0, end);
  char separator = text.find('?') == std::string::npos ? '?' : '&';
  for (const auto& [name, value] : query) {
    // Names and values are both encoded, so an '&', '=' or '#' in them can't start another item or
    // the fragment.
    text += separator + percentEncoded(name, "-_.~") + "=" + percentEncoded(value, "-_.~");
    separator = '&';
  }
  return URL::parse(text + url.substr(end));
}

// Leaves the template unchanged, so it can be filled in again after an error. Errors come in a
// fixed order: missing values, then headers, then the address. Values under keys that no parameter
// declares are sent along as well.
Result<Ref<HttpAction>> HttpTemplateAction::makeAction(const HttpTemplateSubstitutions& substitutions,
                                                       const ActionMetrics& metrics) const {
  for (const auto& parameter : parameters_)
    if (parameter.isRequired && !isGiven(parameter, substitutions))
      return make<Error>("The parameter " + parameter.key + " is missing");
  for (const auto& [name, value] : substitutions.headers)
    if (!isOneLine(name) || !isOneLine(value)) return make<Error>("The header " + name + " has several lines");
  const auto url = addingQuery(url_, substitutions.urlQuery);
  if (!url) return make<Error>("The template has no address");

  StoreRequest request{.url = *url, .method = method_, .headers = substitutions.headers};
  if (!substitutions.jsonBody.empty()) {
    // Keeps a Content-Type that the substitutions already brought. Without values for the body,
    // neither this header nor a body is added.
    request.headers.try_emplace("Content-Type", "application/json");
    request.body = describe(substitutions.jsonBody);
  }
  const auto action = make<HttpAction>(std::move(request));
  action->setTitle(title_);
  // The metrics come from the caller, unlike the title and the follow-up actions, which are the
  // template's own.
  action->setActionMetrics(metrics);
  action->setSuccessAction(successAction_);
  action->setFailureAction(failureAction_);
  return action;
}

static bool readValue(ModelReader& in, HttpTemplateParameter& value) {
  in.required("key", value.key);
  in("target", value.target);
  in("keyboard", value.keyboard);
  in("isRequired", value.isRequired);
  in("placeholder", asLine(value.placeholder));
  in("maximumLength", value.maximumLength);
  return true;
}

void HttpTemplateAction::read(ModelReader& in) {
  Action::read(in);
  in("message", asLines(message_));
  in.required("url", url_);
  // The same check as for a finished request, since makeAction copies the method without looking
  // at it again.
  readMethod(in, method_);
  in("parameters", parameters_);
  in("successAction", successAction_);
  in("failureAction", failureAction_);
}

}
