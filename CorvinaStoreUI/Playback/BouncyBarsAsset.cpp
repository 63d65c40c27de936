/*
 * Reads an archive of layers and turns the keyframes of one bar into matching tracks for height,
 * width and corner radius. Both ways to initialize end in take, which fills the bundle that later
 * lookups search. A lookup goes from a published layer to one of its sublayers and on to that
 * sublayer's first animation; if a step finds nothing, the result is empty.
 */
#include "CorvinaStoreUI/Playback/BouncyBarsAsset.h"

#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// These are the keys under which the layers are published in the archive, so they must match it
// letter for letter.
const char* nameOf(BouncyBarsAsset::Variant variant) {
  switch (variant) {
    case BouncyBarsAsset::Variant::variantA:
      return "VariantA";
    case BouncyBarsAsset::Variant::variantB:
      return "VariantB";
    case BouncyBarsAsset::Variant::variantC:
      break;
  }
  return "VariantC";
}

// The copy keeps the timing of its source, so tracks made from one animation stay in step.
Ref<CAKeyframeAnimation> copyOf(const CAKeyframeAnimation& animation, std::vector<CAValue> values) {
  const auto copy = std::static_pointer_cast<CAKeyframeAnimation>(animation.copy());
  copy->setValues(std::move(values));
  return copy;
}

}

bool BouncyBarsAsset::init() {
  // The bytes are fetched once and kept for the life of the process, while each init decodes them
  // anew. A missing file ends the program; one that can't be decoded only gives false.
  static const auto& archive = *new auto(frameworkBundle()->contents("BouncyBars.caar"));
  if (!archive) fatalError("The framework lacks its animation BouncyBars");
  return take(PelletBundle::read(*archive));
}

bool BouncyBarsAsset::init(const URL& url) { return take(PelletBundle::load(url)); }

bool BouncyBarsAsset::take(const Result<PelletBundle>& loaded) {
  if (!loaded) {
    Loggers::bouncyBarAsset().log(LogType::default_, "Unable to decode pellet asset for BouncyBars %s",
                                  loaded.error()->localizedDescription());
    return false;
  }
  pelletBundle_ = loaded.value();
  return true;
}

// The index is the bar's place among the sublayers. An unknown variant leaves the list empty, so
// the range check covers that case too.
Ref<CAKeyframeAnimation> BouncyBarsAsset::keyframeAnimation(Variant variant, int barIndex) const {
  const auto found = pelletBundle_.publishedObjects.find(nameOf(variant));
  const auto layer = found == pelletBundle_.publishedObjects.end() ? nullptr : found->second.as<CALayer>();
  const auto bars = layer ? layer->sublayers() : std::vector<Ref<CALayer>>();
  if (barIndex < 0 || std::size_t(barIndex) >= bars.size()) return nullptr;
  const auto& bar = bars[std::size_t(barIndex)];
  const auto keys = bar->animationKeys();
  return keys.empty() ? nullptr : as<CAKeyframeAnimation>(bar->animation(keys.front()));
}

std::optional<BouncyBarsAsset::Animations> BouncyBarsAsset::cannedAnimations(Variant variant, int barIndex) const {
  const auto animation = keyframeAnimation(variant, barIndex);
  std::vector<CAValue> heights, widths, corners;
  for (const auto& value : animation ? animation->values() : std::vector<CAValue>()) {
    const auto* percent = std::get_if<double>(&value);
    if (!percent) {
      // One value that isn't a number rejects the whole animation. Clearing the heights is enough,
      // as only they are checked below.
      heights.clear();
      break;
    }
    // The file holds percentages of the full height. With the default sizes, 50 gives a height of
    // 8, a width of 2.25 and a corner of 1.125, so the ends stay round.
    const auto width = barWidth + *percent / 100 * maxWidthExpansion;
    heights.push_back(*percent / 100 * displayHeight);
    widths.push_back(width);
    corners.push_back(width / 2);
  }
  if (heights.empty()) {
    Loggers::bouncyBarAsset().log(LogType::default_, "BouncyBars asset does not have expected layers / animations");
    return std::nullopt;
  }
  Animations result{copyOf(*animation, std::move(heights)), copyOf(*animation, std::move(widths)),
                    copyOf(*animation, std::move(corners))};
  // The height track keeps the key path it has in the file.
  result.width->setKeyPath("bounds.size.width");
  result.corner->setKeyPath("cornerRadius");
  return result;
}

}
