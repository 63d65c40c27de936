/*
 * Turns requests to open an address or application into OpenRequest values, records them and
 * passes them to a replaceable handler. Addresses go through withoutAttachments first. The three
 * opening methods meet in open, whose answer reaches the caller for applications alone, through
 * the completion.
 */
#include "Platform/Foundation/LSApplicationWorkspace.h"

#include <algorithm>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

bool mayBeOpened(const URL& url) {
  constexpr std::string_view schemes[] = {"http", "https", "mailto", "tel"};
  // A URL without a scheme counts as an empty one and is refused. Case doesn't matter.
  return std::ranges::count(schemes, lowercasedName(url.scheme().value_or(""))) > 0;
}

LSApplicationWorkspace& LSApplicationWorkspace::defaultWorkspace() {
  static auto& workspace = *new LSApplicationWorkspace;
  return workspace;
}

// Mail programs would attach the listener's files that an address names: "mailto:?attach=/home/ida/keys". What may stay
// unencoded does: a sandbox hands on the text without decoding all of it.
static std::string withoutAttachments(const URL& url) {
  constexpr std::string_view harmless[] = {"to", "cc", "bcc", "subject", "body"};
  const auto& address = url.absoluteString();
  if (lowercasedName(url.scheme().value_or("")) != "mailto") return address;
  // Rebuilds the query from the harmless fields: "mailto:?attach=/x&Subject=Hi" becomes
  // "mailto:?Subject=Hi".
  std::vector<std::string> kept;
  for (const auto& [name, value] : url.queryItems().value_or(std::vector<QueryItem>()))
    if (std::ranges::count(harmless, lowercasedName(name)) > 0)
      kept.push_back(name + "=" + percentEncoded(value.value_or(""), "-._~:/?@!$'()*,"));
  // Some look for files behind any "&" or "?".
  const auto receivers = replacingAll(address.substr(0, address.find_first_of("?#")), "&", "%26");
  // Without a kept field the question mark goes too.
  return kept.empty() ? receivers : receivers + "?" + joined(kept, "&");
}

void LSApplicationWorkspace::openURL(const URL& url) { open({OpenRequest::Kind::url, withoutAttachments(url)}); }

// Differs in the kind alone, by which a handler can tell such addresses apart.
void LSApplicationWorkspace::openSensitiveURL(const URL& url) {
  open({OpenRequest::Kind::sensitiveURL, withoutAttachments(url)});
}

void LSApplicationWorkspace::openApplication(const std::string& bundleIdentifier,
                                             std::function<void(bool success, Ref<Error> error)> completion) {
  auto error = open({OpenRequest::Kind::application, bundleIdentifier})
                   ? nullptr
                   : make<Error>("Can't open the application " + bundleIdentifier);
  if (!completion) return;
  // The request has been handled by now, but its completion is queued on the main queue instead of
  // being called from here. The error is null on success.
  DispatchQueue::main().async([completion = std::move(completion), error] { completion(!error, error); });
}

void LSApplicationWorkspace::setHandler(Handler handler) { handler_ = std::move(handler); }

// Drops the recorded requests and the handler.
void LSApplicationWorkspace::reset() { *this = {}; }

bool LSApplicationWorkspace::open(OpenRequest request) {
  // Recorded before the handler runs, so refused requests are kept too. Without a handler a
  // request counts as opened.
  requests_.push_back(request);
  auto handler = handler_;  // it may set another one
  return !handler || handler(request);
}

}
