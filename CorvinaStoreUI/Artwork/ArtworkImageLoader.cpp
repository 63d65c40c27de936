#include "CorvinaStoreUI/Artwork/ArtworkImageLoader.h"

#include "AppFamily/CorvinaFoundation/EmitLifecycle.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Vellum/Core/Animation.h"

namespace CorvinaStoreUI {

void ArtworkImageLoader::load(const ArtworkConfiguration& configuration, CGFloat displayScale,
                              const Ref<BaseObjectGraph>& objectGraph) {
  if (currentRequest_ && configuration == configuration_) return;
  cancelCurrentRequest();
  if (configuration_ && configuration_->model != configuration.model) image_.set(nullptr);
  configuration_ = configuration;
  if (!configuration.model) return;
  isStarting_ = true;
  currentRequest_ = std::visit([&](const auto& artwork) { return request(artwork, displayScale, *objectGraph); },
                               *configuration.model);
  isStarting_ = false;
}

void ArtworkImageLoader::cancelCurrentRequest() {
  currentRequest_ = {};
  ++number_;
}

ArtworkImageLoader::Request ArtworkImageLoader::request(const ArtworkKey& artwork, CGFloat,
                                                        BaseObjectGraph& objectGraph) {
  const auto store = objectGraph.inject<ImageStore>();
  const auto size = configuration_->fittingImageSize;
  finish(number_, store->imageInMemory(artwork.key, size));
  askForExactSize(image() != nullptr, weakly(this, [=, key = artwork.key, number = number_](ArtworkImageLoader& self) {
                    if (number != self.number_) return;
                    store->asyncImage(key, size,
                                      weakly(&self, [number](ArtworkImageLoader& loader, const Ref<UIImage>& image) {
                                        loader.finish(number, image);
                                      }));
                  }));
  return Request([] {});  // its answer is ignored once there is another one
}

ArtworkImageLoader::Request ArtworkImageLoader::request(const ArtworkModel& artwork, CGFloat displayScale,
                                                        BaseObjectGraph& objectGraph) {
  if (!isFeatureEnabled(Corvina::modernArtworkLoading) && !artwork.fetchImage)
    return requestFromLoader(artwork, displayScale, objectGraph);
  const auto images = objectGraph.inject<ImageProvider>()->load({.model = artwork,
                                                                 .targetSize = configuration_->fittingImageSize,
                                                                 .contentMode = configuration_->contentMode,
                                                                 .displayScale = displayScale,
                                                                 .cropCodeOverride = configuration_->cropCodeOverride});
  const auto reported = emitPageRenderResourceEvents(images, objectGraph.optional<PageRenderController>(), true);
  return emitLifecycle(reported, Loggers::artwork(), "Artwork.Loader")
      .sink(
          [](const Combine::Completion& completion) {
            if (completion.failure) Loggers::artwork().error("Failed to load artwork, error: %@", completion.failure);
          },
          weakly(this, [number = number_](ArtworkImageLoader& loader, const Ref<UIImage>& image) {
            loader.finish(number, image);
          }));
}

ArtworkImageLoader::Request ArtworkImageLoader::requestFromLoader(const ArtworkModel& artwork, CGFloat displayScale,
                                                                  BaseObjectGraph& objectGraph) {
  const auto loader = objectGraph.inject<ArtworkLoader>();
  const auto rule = configuration_->contentMode == Vellum::ContentMode::fill ? ArtworkAspectRule::aspectFill
                                                                             : ArtworkAspectRule::aspectFit;
  const ArtworkLoaderConfig config{.urlTemplate = artwork.urlTemplate,
                                   .size = fitting(artwork.size(), configuration_->fittingImageSize, rule),
                                   .scale = displayScale,
                                   .format = artwork.format,
                                   .crop = configuration_->cropCodeOverride.value_or(artwork.crop)};
  const auto [identifier, kept] = loader->fetchArtwork(
      config, MCRResourceLoadReason::onScreen, true, true,
      weakly(this,
             [number = number_](ArtworkImageLoader& self, const Ref<UIImage>& image) { self.finish(number, image); }));
  finish(number_, kept);
  return Request([loader, identifier = identifier] { loader->forgetFetch(identifier); });
}

void ArtworkImageLoader::finish(std::uint64_t number, const Ref<UIImage>& image) {
  if (number != number_ || !image || image == this->image()) return;
  const auto show = [&] { image_.set(image); };
  if (this->image() || isStarting_) return show();  // only the first picture fades in, unless it had been kept
  Vellum::withAnimation(Vellum::Animation::timingCurve(0.25, 0.1, 0.25, 1, 0.15), show);
}

}
