/*
 * Finds the direction of a text from its first letter that counts. The text is turned into code
 * points and FriBidi types, and the overload for types does the deciding, so callers who already
 * have types can skip the conversion.
 */
#include "Platform/Graphics/WritingDirection.h"

#include <fribidi/fribidi.h>

#include <vector>

#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

UIUserInterfaceLayoutDirection writingDirection(std::string_view text) {
  const auto characters = codePoints(text);
  const std::vector<FriBidiChar> all(characters.begin(), characters.end());
  std::vector<FriBidiCharType> types(all.size());
  fribidi_get_bidi_types(all.data(), FriBidiStrIndex(all.size()), types.data());
  return writingDirection(types);
}

UIUserInterfaceLayoutDirection writingDirection(std::span<const std::uint32_t> types) {
  int isolated = 0;
  for (const auto type : types) {
    if (type == FRIBIDI_TYPE_PDI && isolated > 0) --isolated;
    if (FRIBIDI_IS_ISOLATE(type)) ++isolated;
    // Digits, spaces and punctuation aren't letters to FriBidi, so a text of only these runs
    // through to unspecified.
    if (isolated == 0 && FRIBIDI_IS_LETTER(type))
      return FRIBIDI_IS_RTL(type) ? UIUserInterfaceLayoutDirection::rightToLeft
                                  : UIUserInterfaceLayoutDirection::leftToRight;
  }
  return UIUserInterfaceLayoutDirection::unspecified;
}

}
