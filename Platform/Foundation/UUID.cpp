#include "Platform/Foundation/UUID.h"

#include <unistd.h>

#include <random>
#include <string_view>

#include "Platform/Foundation/Object.h"

namespace {
std::mt19937_64& randomSource() {
  static auto& source = *new std::mt19937_64(std::random_device()());
  return source;
}
}

UUID UUID::random() {
  UUID uuid;  // a std::random_device takes a hundred times as long, for it asks what the processor can do
  if (getentropy(uuid.bytes.data(), uuid.bytes.size()) != 0) fatalError("The system has no random numbers");
  uuid.bytes[6] = (uuid.bytes[6] & 0x0F) | 0x40;  // version 4, the random one
  uuid.bytes[8] = (uuid.bytes[8] & 0x3F) | 0x80;
  return uuid;
}

std::string UUID::uuidString() const {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string text;
  for (std::size_t at = 0; at < bytes.size(); ++at) {
    if (at == 4 || at == 6 || at == 8 || at == 10) text += '-';
    text += {digits[bytes[at] >> 4], digits[bytes[at] & 0xF]};
  }
  return text;
}

std::size_t std::hash<UUID>::operator()(const UUID& uuid) const {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(uuid.bytes.data()), uuid.bytes.size()});
}

std::size_t randomIndex(std::size_t count) {
  return count == 0 ? 0 : std::uniform_int_distribution<std::size_t>(0, count - 1)(randomSource());
}

void seedRandom(std::uint64_t seed) { randomSource().seed(seed); }
