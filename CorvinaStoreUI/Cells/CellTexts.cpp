#include "CorvinaStoreUI/Cells/CellTexts.h"

#include "Platform/Foundation/Text.h"

namespace CorvinaStoreUI {

std::optional<std::string> joinedLines(const std::optional<std::vector<std::string>>& lines) {
  return lines ? std::optional(joined(*lines, "\n")) : std::nullopt;
}

std::optional<std::string> spokenTexts(const std::vector<std::optional<std::string>>& texts) {
  std::vector<std::string> spoken;
  for (const auto& text : texts)
    if (text && !text->empty()) spoken.push_back(*text);
  return spoken.empty() ? std::nullopt : std::optional(joined(spoken, ", "));
}

}
