/*
 * Loads the picture for one configuration at a time and publishes it through image_. load decides
 * whether a new request is needed, start picks the kind of request by the model, and late answers
 * arrive in finish, which shows the picture or arranges another try. Each answer carries the
 * number_ it was asked under; cancelling raises number_, so answers to older requests are dropped.
 * The object graph is held weakly and locked for each start, and without it nothing is requested.
 */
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

namespace CorvinaKit::CorvinaStoreUI {

void ArtworkImageLoader::load(const ArtworkConfiguration& configuration, CGFloat displayScale,
                              const Ref<BaseObjectGraph>& objectGraph) {
  // A request stays set after its answer, so asking again for an equal configuration does nothing.
  // A cancelled or failed one gets past this line.
  if (currentRequest_ && !hasFailed_ && configuration == configuration_) return;
  cancelCurrentRequest();
  // Has to come before configuration_ is overwritten. If only the size changes, say from 80 to
  // 160, the models are equal and the old picture stays up meanwhile.
  if (configuration_ && configuration_->model != configuration.model) image_.set(nullptr);
  configuration_ = configuration;
  displayScale_ = displayScale;
  objectGraph_ = objectGraph;
  if (configuration.model) start();
}

void ArtworkImageLoader::start() {
  const auto objectGraph = objectGraph_.lock();
  if (!objectGraph) return;
  hasFailed_ = false;
  // Pictures that are shown before request returns are at hand already, and show leaves out the
  // fade while this is set.
  isStarting_ = true;
  currentRequest_ =
      std::visit([&](const auto& artwork) { return request(artwork, *objectGraph); }, *configuration_->model);
  isStarting_ = false;
}

void ArtworkImageLoader::cancelCurrentRequest() {
  currentRequest_ = {};
  // Dropping the request isn't enough for a library picture, whose request does nothing on
  // cancelling; the new number is what turns its answer away.
  ++number_;
}

ArtworkImageLoader::Request ArtworkImageLoader::request(const ArtworkKey& artwork, BaseObjectGraph& objectGraph) {
  const auto store = objectGraph.inject<ImageStore>();
  const auto size = configuration_->fittingImageSize;
  show(store->imageInMemory(artwork.key, size));
  askForExactSize(image() != nullptr, weakly(this, [=, key = artwork.key, number = number_](ArtworkImageLoader& self) {
                    // Checked before the store is asked, so a superseded request costs no loading;
                    // finish checks again when the image arrives.
                    if (number != self.number_) return;
                    store->asyncImage(key, size,
                                      weakly(&self, [number](ArtworkImageLoader& loader, const Ref<UIImage>& image) {
                                        loader.finish(number, image);
                                      }));
                  }));
  // It must still be a set request, because load tests currentRequest_ to see whether anything was
  // asked for.
  return Request([] {});  // its answer is ignored once there is another one
}

ArtworkImageLoader::Request ArtworkImageLoader::request(const ArtworkModel& artwork, BaseObjectGraph& objectGraph) {
  // A model with its own fetchImage goes to the image provider even when the feature is off.
  if (!isFeatureEnabled(Corvina::modernArtworkLoading) && !artwork.fetchImage)
    return requestFromLoader(artwork, objectGraph);
  const auto images = objectGraph.inject<ImageProvider>()->load({.model = artwork,
                                                                 .targetSize = configuration_->fittingImageSize,
                                                                 .contentMode = configuration_->contentMode,
                                                                 .displayScale = displayScale_,
                                                                 .cropCodeOverride = configuration_->cropCodeOverride});
  const auto reported = emitPageRenderResourceEvents(images, objectGraph.optional<PageRenderController>(), true);
  const auto finish = weakly(this, [number = number_](ArtworkImageLoader& loader, const Ref<UIImage>& image) {
    loader.finish(number, image);
  });
  // A failure comes as a completion without an image, so it is passed on as null, which finish
  // takes for failure. A normal completion needs nothing more.
  const auto end = [finish](const Combine::Completion& completion) {
    if (!completion.failure) return;
    Loggers::artwork().error("Failed to load artwork, error: %{public}@", completion.failure);
    finish(Ref<UIImage>());
  };
  return emitLifecycle(reported, Loggers::artwork(), "Artwork.Loader").sink(end, finish);
}

ArtworkImageLoader::Request ArtworkImageLoader::requestFromLoader(const ArtworkModel& artwork,
                                                                  BaseObjectGraph& objectGraph) {
  const auto loader = objectGraph.inject<ArtworkLoader>();
  const auto rule = configuration_->contentMode == Vellum::ContentMode::fill ? ArtworkAspectRule::aspectFill
                                                                             : ArtworkAspectRule::aspectFit;
  const ArtworkLoaderConfig config{.urlTemplate = artwork.urlTemplate,
                                   .size = fitting(artwork.size(), configuration_->fittingImageSize, rule),
                                   .scale = displayScale_,
                                   .format = artwork.format,
                                   .crop = configuration_->cropCodeOverride.value_or(artwork.crop)};
  const auto [identifier, kept] = loader->fetchArtwork(
      config, MCRResourceLoadReason::onScreen, true, true,
      weakly(this,
             [number = number_](ArtworkImageLoader& self, const Ref<UIImage>& image) { self.finish(number, image); }));
  // Runs while isStarting_ is still set, so a kept picture appears without a fade; null is ignored
  // by show.
  show(kept);
  return Request([loader, identifier = identifier] { loader->forgetFetch(identifier); });
}

void ArtworkImageLoader::finish(std::uint64_t number, const Ref<UIImage>& image) {
  if (number != number_) return;
  if (image) return show(image);
  hasFailed_ = true;
  const auto objectGraph = objectGraph_.lock();
  // The retry keeps the same number, as start doesn't raise it. A new load or a cancel in the
  // meantime does, and then the retry lapses.
  if (const auto loader = objectGraph ? objectGraph->optional<ArtworkLoader>() : nullptr)
    loader->tryLater(weakly(this, [number](ArtworkImageLoader& self) {
      if (number == self.number_ && self.hasFailed_) self.start();
    }));
}

void ArtworkImageLoader::show(const Ref<UIImage>& image) {
  // A null image never clears the current picture; load does that itself when the model changes.
  if (!image || image == this->image()) return;
  const auto change = [&] { image_.set(image); };
  if (this->image() || isStarting_) return change();  // only the first picture fades in, unless it had been kept
  Vellum::withAnimation(Vellum::Animation::timingCurve(0.25, 0.1, 0.25, 1, 0.15), change);
}

}
