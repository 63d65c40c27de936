/*
 * Fetches the cover of a show from the catalogue when memory has none, and keeps it in the image
 * store it derives from.
 */
#include "Host/CatalogueImages.h"

#include <span>
#include <utility>

#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "Platform/Graphics/UIImage.h"

namespace Host {

void CatalogueImages::init(Ref<FileStoreDataProvider> catalogue) { catalogue_ = std::move(catalogue); }

void CatalogueImages::asyncImage(std::string forKey, CGSize size, Completion completion) {
  const auto url = URL::parse("https://catalogue.example/art/" + forKey + "/cover");
  // A key that makes no address goes to the base as well.
  if (!url || imageInMemory(forKey, size)) return MemoryImageStore::asyncImage(forKey, size, std::move(completion));
  catalogue_->loadData(*url)->then(
      [images = strong(this), forKey, size, completion = std::move(completion)](const Result<std::string>& file) {
        // Asked again, since another request may have stored the cover while this one loaded.
        if (file && !images->imageInMemory(forKey, size))
          if (auto image = UIImage::withData(std::as_bytes(std::span(file.value()))))
            images->setImage(std::move(image), forKey);
        // Completes after a failure too, then with whatever memory holds.
        completion(images->imageInMemory(forKey, size), forKey);
      });
}

}
