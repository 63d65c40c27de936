#include "Platform/Foundation/UUID.h"

#include <unistd.h>

#include <string_view>

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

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

}

std::size_t std::hash<CorvinaKit::UUID>::operator()(const CorvinaKit::UUID& uuid) const {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(uuid.bytes.data()), uuid.bytes.size()});
}
