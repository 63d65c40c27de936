// What stands at the trailing end of a row or a title.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIView;

namespace CorvinaStoreUI {

struct Accessory {
  enum class Kind { seeAll, button, text, textDisclosure, accountButton, searchButton, disclosureIndicator, chevron };
  static Accessory seeAll(std::optional<std::string> title) { return {Kind::seeAll, std::move(title)}; }
  static Accessory button(std::optional<std::string> title) { return {Kind::button, std::move(title)}; }
  static Accessory textDisclosure(std::string text) { return {Kind::textDisclosure, std::move(text)}; }

  Kind kind = Kind::disclosureIndicator;
  std::optional<std::string> text{};  // of the first four
  Ref<UIView> makeView() const;
  CGSize imageSize() const;  // of the last two: the room that they need; zero for the others
  bool operator==(const Accessory&) const = default;
};

}

}
