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
  switch (fribidi_get_par_direction(types.data(), FriBidiStrIndex(types.size()))) {
    case FRIBIDI_PAR_LTR:
      return UIUserInterfaceLayoutDirection::leftToRight;
    case FRIBIDI_PAR_RTL:
      return UIUserInterfaceLayoutDirection::rightToLeft;
    default:
      return UIUserInterfaceLayoutDirection::unspecified;
  }
}

}
