/*
 * Keeps the library's files in one bundle built on first use, registers it as the fallback at
 * program start, and finds images in it. A missing image stops the program in frameworkImage but
 * gives null in BundleImage.
 */
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<Bundle> frameworkBundle() {
  // Allocated and never freed, so the reference stays good while other statics are destroyed at
  // exit.
  static const auto& bundle = *new auto(make<Bundle>(Bundle::Files{
#include "resources.inc"  // of CorvinaStoreUI/Resources
  }));
  return bundle;
}

// The host's bundle goes first, and needs only what it wants to look or read otherwise.
extern "C" const bool CorvinaStoreUIBringsItsBundle = (Bundle::setFallback(frameworkBundle()), true);

Ref<UIImage> frameworkImage(const std::string& name) {
  auto image = UIImage::named(name, frameworkBundle());
  if (!image) fatalError("The framework lacks its image " + name);
  return image;
}

Ref<UIImage> BundleImage::image(const ArtworkModel& fromResourceURL) {
  const auto url = URL::parse(fromResourceURL.urlTemplate);
  const auto name = url ? url->host() : std::nullopt;
  return name && url->scheme() == "resource" ? UIImage::named(*name, frameworkBundle()) : nullptr;
}

}
