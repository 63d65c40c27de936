/*
 * Loads pictures for artwork requests and keeps them in memory. A request becomes a loader config
 * through its model; the multiplexing provider answers from the shared cache if it can, then asks
 * the model's own fetchImage, and otherwise the store. Whatever arrives is cached under the whole
 * request, so another size or crop is a separate entry. MemoryImageStore is a separate, simpler
 * store that finds pictures by string key.
 */
#include "AppFamily/CorvinaUI/ImageProvider.h"

#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaUI {

using Subscriber = Combine::Subscriber<Ref<UIImage>>;

ArtworkRequest ArtworkRequest::resized(CGSize to) const {
  auto copy = *this;
  copy.targetSize = to;
  return copy;
}

ArtworkLoaderConfig ArtworkRequest::config() const {
  const auto mode = contentMode == Vellum::ContentMode::fill ? UIView::ContentMode::scaleAspectFill
                                                             : UIView::ContentMode::scaleAspectFit;
  auto config = model.config(targetSize, mode, {}, cropCodeOverride);
  // A scale of zero or less means none was chosen, and the screen's scale from the model's config
  // stays.
  if (displayScale > 0) config.scale = displayScale;
  return config;
}

std::string ArtworkRequest::description() const {
  return model.urlTemplate + " at " + describe(targetSize.width) + "x" + describe(targetSize.height);
}

std::size_t memoryOf(const Ref<UIImage>& image) {
  const auto pixels = image ? image->cgImage() : nullptr;
  // Counts the bytes of the decoded pixels; a null image or one without pixels costs nothing.
  return pixels ? pixels->pixels().size_bytes() : 0;
}

// Calls back at once, before returning, unless a picture in another size is already showing; then
// the request waits a tenth of a second.
void askForExactSize(bool showsInAnother, Block ask) {
  constexpr TimeInterval untilItStays = 0.1;
  if (!showsInAnother) return ask();
  DispatchQueue::main().asyncAfter(untilItStays, std::move(ask));
}

Ref<AssetCaches> AssetCaches::shared() {
  // Allocated and deliberately not destroyed, so the caches stay usable while other statics are
  // torn down at exit.
  static auto& shared = *new auto(make<AssetCaches>());
  return shared;
}

void AssetCaches::init() { images_ = make<Cache<ArtworkRequest, Ref<UIImage>>>(true, pictureCacheLimit, memoryOf); }

Ref<UIImage> AssetCaches::asset(const ArtworkRequest& at) const { return images_->get(at).value_or(nullptr); }

void AssetCaches::setAsset(Ref<UIImage> image, const ArtworkRequest& at) { images_->set(at, std::move(image)); }

void StoreLibraryMultiplexingImageProvider::init(Ref<ImageProvider> store, Ref<AssetCaches> caches) {
  store_ = std::move(store);
  caches_ = std::move(caches);
}

static Combine::AnyPublisher<Ref<UIImage>> fetchedImage(const ArtworkRequest& artwork) {
  // The fetch starts when someone subscribes, not when the publisher is made.
  return Combine::AnyPublisher<Ref<UIImage>>([artwork](Subscriber subscriber) {
    artwork.model.fetchImage(artwork.targetSize, [subscriber](Ref<UIImage> image) {
      if (image) subscriber.receiveValue(image);
      // A null picture is reported as a failure without a value; a real one is sent first and then
      // completes.
      subscriber.receiveCompletion({image ? nullptr : make<Error>("There is no picture")});
    });
    // fetchImage offers no way to stop it, so there is nothing to cancel here.
    return Combine::AnyCancellable();
  });
}

Combine::AnyPublisher<Ref<UIImage>> StoreLibraryMultiplexingImageProvider::load(const ArtworkRequest& artwork) {
  // Store and caches are captured by value, so a publisher still works after its provider is gone.
  // The cache is looked up on subscription and thus sees pictures that arrived after load().
  return Combine::AnyPublisher<Ref<UIImage>>([artwork, store = store_, caches = caches_](Subscriber subscriber) {
    if (const auto kept = caches->asset(artwork)) {
      subscriber.receiveValue(kept);
      subscriber.receiveCompletion({});
      return Combine::AnyCancellable();
    }
    const auto source = artwork.model.fetchImage ? fetchedImage(artwork) : store->load(artwork);
    return source.sink(subscriber.receiveCompletion, [=](const Ref<UIImage>& image) {
      // Stored before it is passed on, so a subscriber that asks again from its callback already
      // finds it.
      caches->setAsset(image, artwork);
      subscriber.receiveValue(image);
    });
  });
}

void MemoryImageStore::setImage(Ref<UIImage> image, std::string forKey) { images_[forKey] = std::move(image); }

// The size is ignored; the picture comes back as it was stored.
Ref<UIImage> MemoryImageStore::imageInMemory(std::string forKey, CGSize) {
  const auto found = images_.find(forKey);
  return found == images_.end() ? nullptr : found->second;
}

void MemoryImageStore::asyncImage(std::string forKey, CGSize size, Completion completion) {
  // The lookup happens now but the answer comes in a later turn of the main queue, even for a
  // missing picture, so callers can rely on the completion not running inside this call.
  DispatchQueue::main().async(
      [image = imageInMemory(forKey, size), forKey, completion = std::move(completion)] { completion(image, forKey); });
}

}

std::size_t std::hash<CorvinaKit::CorvinaUI::ArtworkRequest>::operator()(
    const CorvinaKit::CorvinaUI::ArtworkRequest& request) const {
  // The model's hash leaves out fetchImage, so requests differing in that alone collide and are
  // told apart by equality.
  return CorvinaKit::hashOf(std::hash<CorvinaKit::CorvinaUI::ArtworkModel>()(request.model), request.targetSize,
                            request.contentMode, request.displayScale,
                            request.cropCodeOverride ? request.cropCodeOverride->code : "");
}
