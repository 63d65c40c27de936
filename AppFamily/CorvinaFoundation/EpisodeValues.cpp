/*
 * Reads identifiers as numbers and describes list types as text, with the identifier they depend
 * on at the end.
 */
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"

#include <charconv>

#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaFoundation {

std::optional<std::int64_t> OrrinId::longValue() const {
  std::int64_t number = 0;
  const char* end = stringValue.data() + stringValue.size();
  const auto [rest, error] = std::from_chars(stringValue.data(), end, number);
  // Parsing stops at the first character that doesn't fit: 12a gives 12 with rest before end, and
  // is refused.
  return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

std::string EpisodeListType::description() const {
  const auto name = caseName(kind);
  const auto& uuid = kind == Kind::stationShow ? stationShowUuid : podcastUuid;
  // Compares by order of declaration, so a kind's place in the enum decides whether it shows an
  // identifier.
  return kind < Kind::showDownloaded ? name : name + "/" + uuid;
}

}
