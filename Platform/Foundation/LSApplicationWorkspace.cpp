#include "Platform/Foundation/LSApplicationWorkspace.h"

#include <algorithm>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

bool mayBeOpened(const URL& url) {
  constexpr std::string_view schemes[] = {"http", "https", "mailto", "tel"};
  return std::ranges::count(schemes, lowercasedName(url.scheme().value_or(""))) > 0;
}

LSApplicationWorkspace& LSApplicationWorkspace::defaultWorkspace() {
  static auto& workspace = *new LSApplicationWorkspace;
  return workspace;
}

void LSApplicationWorkspace::openURL(const URL& url) { open({OpenRequest::Kind::url, url.absoluteString()}); }

void LSApplicationWorkspace::openSensitiveURL(const URL& url) {
  open({OpenRequest::Kind::sensitiveURL, url.absoluteString()});
}

void LSApplicationWorkspace::openApplication(const std::string& bundleIdentifier,
                                             std::function<void(bool success, Ref<Error> error)> completion) {
  auto error = open({OpenRequest::Kind::application, bundleIdentifier})
                   ? nullptr
                   : make<Error>("Can't open the application " + bundleIdentifier);
  if (!completion) return;
  DispatchQueue::main().async([completion = std::move(completion), error] { completion(!error, error); });
}

void LSApplicationWorkspace::setHandler(Handler handler) { handler_ = std::move(handler); }

void LSApplicationWorkspace::reset() { *this = {}; }

bool LSApplicationWorkspace::open(OpenRequest request) {
  requests_.push_back(request);
  auto handler = handler_;  // it may set another one
  return !handler || handler(request);
}

}
