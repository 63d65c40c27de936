/*
 * Turns JSON text into a layer tree and a dictionary of named objects, passing on the error of
 * whichever step fails first.
 */
#include "CorvinaStoreUI/Playback/PelletBundle.h"

#include "Platform/Foundation/JSON.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layers/CALayerArchive.h"

namespace CorvinaKit::CorvinaStoreUI {

Result<PelletBundle> PelletBundle::load(const URL& url) {
  const auto archive = contentsOf(url);
  return archive ? read(archive.value()) : archive.error();
}

Result<PelletBundle> PelletBundle::read(std::string_view text) {
  using Dictionary = std::map<std::string, Any>;
  const auto json = parseJSON(text);
  if (!json) return json.error();
  const auto archive = unarchiveLayers(json.value());
  if (!archive) return archive.error();

  const auto root = archive.value().as<Dictionary>();
  // Both keys are checked before at(), which would throw for a missing one.
  if (!root || !root->contains("rootLayer") || !root->contains("publishedObjects")) return make<UnexpectedFormat>();
  const auto layer = root->at("rootLayer").as<CALayer>();
  const auto objects = root->at("publishedObjects").as<Dictionary>();
  // The keys may be there with values of another type, which counts as the wrong format too.
  if (!layer || !objects) return make<UnexpectedFormat>();
  return PelletBundle{*objects, layer};
}

}
