/*
 * Draws the generator's caption as small uppercase text.
 */
#include "CorvinaStoreUI/Episodes/EpisodeCaption.h"

#include "Platform/Vellum/Drawing/Image.h"
#include "Platform/Vellum/Drawing/Text.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

View EpisodeCaption::body() const {
  const auto& generator = *captionGenerator();
  // Nothing is drawn without a caption, unless the episode was played: then the checkmark stands
  // alone.
  if (!generator.played() && !generator.caption()) return {};
  const Text caption(generator.caption().value_or(""));
  const auto text = generator.played() ? Text(Image::systemName("checkmark")) + Text(" ") + caption : caption;
  return text.textCase(TextCase::uppercase).imageScale(UIImageSymbolScale::small);
}

}
