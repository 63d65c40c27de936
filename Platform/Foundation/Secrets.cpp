#include "Platform/Foundation/Secrets.h"

#include <string_view>

#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

std::string withoutSecrets(const URL& address) {
  const auto& whole = address.absoluteString();
  auto text = whole.substr(0, whole.find_first_of("?#"));
  const auto mark = text.find("://");
  if (mark == text.npos) return text;
  const auto start = mark + 3;
  const auto server = std::string_view(text).substr(start, text.find('/', start) - start);
  return text.erase(start, server.rfind('@') + 1);
}

}
