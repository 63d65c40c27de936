/*
 * Shows the library's picture for an artwork key, at the size the view has at the moment. A new
 * source first shows what the store has in memory, then asks for the exact size. Each request
 * takes a number from lastFetch_, and an answer with an older number is dropped. A new size, a
 * finished download of the key and a returning network all lead back to fetchImage. An init that
 * sets the providers has to come before the first source.
 */
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"

#include <utility>

#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/CGImage.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Views are often filled before layout, with bounds of 0 by 0; there is nothing to ask for until
// both sides reach one point.
bool isLargeEnough(CGSize size) { return size.width >= 1 && size.height >= 1; }

// Details would be lost anyway, so a picture of one pixel a point will do.
Ref<UIImage> blurred(const Ref<UIImage>& image, CGFloat radius, CGSize size) {
  if (!isLargeEnough(size)) return nullptr;
  // At scale 1 a point is a pixel, so the radius in points can be used on the bitmap as it is.
  const auto small = UIGraphicsImageRenderer(size, {.scale = 1}).image([&] { image->draw(CGRect({}, size)); });
  return make<UIImage>(small->cgImage()->blurred(radius), 1.0);
}

}

void LegacyCachingArtworkView::init() {
  const auto library = AppServices::shared()->libraryDataProvider;
  init(library, library);
  setStyle(ArtworkStyle::roundedRect);
}

void LegacyCachingArtworkView::init(const Ref<BaseObjectGraph>& asPartOf, std::optional<CGFloat> imageBlur) {
  // The controller is optional: without one in the graph, fetches run the same but report no
  // events.
  init(asPartOf->inject<LibraryDataProviderProtocol>(), asPartOf->inject<ImageStoreProviderProtocol>(),
       asPartOf->optional<PageRenderController>(), imageBlur);
}

void LegacyCachingArtworkView::init(Ref<LibraryDataProviderProtocol> dataProvider,
                                    Ref<ImageStoreProviderProtocol> imageStoreProvider,
                                    Ref<PageRenderController> pageRenderController, std::optional<CGFloat> imageBlur) {
  dataProvider_ = std::move(dataProvider);
  imageStoreProvider_ = std::move(imageStoreProvider);
  imageStore_ = imageStoreProvider_->imageStore();
  pageRenderController_ = std::move(pageRenderController);
  imageBlur_ = imageBlur;
  UIView::init();
}

void LegacyCachingArtworkView::setImageSource(CachingImageSource source) {
  // A row configured again with the same show keeps its picture and its running fetch.
  if (source == imageSource_) return;
  imageSource_ = std::move(source);
  // Makes answers on their way outdated: if fetch 4 is running, the counter goes to 5 and
  // finishFetch(4, ...) returns at once.
  ++lastFetch_;
  networkObserver_ = nullptr;
  setRequestIdentifier(std::nullopt);  // nor may a picture arrive that was provided for the last one
  const auto size = bounds().size;
  // Shown before any fetch, so a picture in memory appears without a gap, and otherwise the old
  // one is cleared.
  show(imageSource_.artworkKey && isLargeEnough(size) ? imageStore_->imageInMemory(*imageSource_.artworkKey, size)
                                                      : nullptr);
  if (imageSource_.artworkKey) loadImage();
}

void LegacyCachingArtworkView::configure(const Ref<LegacyLockup>& lockup) {
  const auto episode = as<LibraryEpisodeLockup>(lockup);
  setImageSource(episode ? CachingImageSource::fetch(episode->podcastUuid()) : CachingImageSource::provided());
  setAccessibilityTitle(lockup->icon() ? lockup->icon()->accessibilityTitle : std::nullopt);
  setNeedsLayout();
}

void LegacyCachingArtworkView::loadImage() {
  observeDownloads();
  fetchImage();
}

void LegacyCachingArtworkView::observeDownloads() {
  if (imageSource_.artworkKey == placeholderArtworkKey) return setImageDownloadObserver(nullptr);
  // One observer serves all keys, as its handler compares with the current one, so it is asked for
  // once. The flag is cleared with the answer, even a failed one, and the next loadImage can try
  // again.
  if (imageDownloadObserver_ || std::exchange(isObserverRequested_, true)) return;
  answerOf(dataProvider_->imageDownloadObserver())
      ->then(
          weakly(this, [](LegacyCachingArtworkView& view, const Result<Ref<ImageDownloadObserverProtocol>>& observer) {
            view.isObserverRequested_ = false;
            if (observer) return view.setImageDownloadObserver(observer.value());
            printLine("unable to fetch image download observer: " + observer.error()->description());
          }));
}

void LegacyCachingArtworkView::setImageDownloadObserver(Ref<ImageDownloadObserverProtocol> observer) {
  // The old observer may live on elsewhere, so it is told to stop calling this view before it is
  // let go.
  if (imageDownloadObserver_) imageDownloadObserver_->setHandler({});
  imageDownloadObserver_ = std::move(observer);
  if (!imageDownloadObserver_) return;
  imageDownloadObserver_->setHandler(weakly(this, [](LegacyCachingArtworkView& view, const std::string& key) {
    if (view.imageSource_.artworkKey == key) view.fetchImage();
  }));
}

void LegacyCachingArtworkView::fetchImage() {
  const auto size = bounds().size;
  if (!imageSource_.artworkKey || !isLargeEnough(size)) return;
  // The number is taken when asking, not when starting. If the size goes from 50 to 120 while the
  // first request waits, that one finds a newer number and never starts.
  askForExactSize(image() != nullptr, weakly(this, [=, number = ++lastFetch_](LegacyCachingArtworkView& self) {
                    if (number == self.lastFetch_) self.startFetch(size);
                  }));
}

void LegacyCachingArtworkView::startFetch(CGSize size) {
  if (pageRenderController_) pageRenderController_->handle({PageRenderEvent::Kind::resourceFetchStarted});
  imageStore_->asyncImage(
      *imageSource_.artworkKey, size,
      weakly(this, [number = lastFetch_](LegacyCachingArtworkView& view, const Ref<UIImage>& image) {
        view.finishFetch(number, image);
      }));
}

void LegacyCachingArtworkView::finishFetch(std::uint64_t number, const Ref<UIImage>& image) {
  // An outdated answer changes nothing and reports no event, so a start may stand without an end.
  if (number != lastFetch_) return;
  using Kind = PageRenderEvent::Kind;
  if (pageRenderController_)
    pageRenderController_->handle(
        image ? PageRenderEvent{Kind::resourceFetchCompleted}
              : PageRenderEvent{.kind = Kind::resourceFetchFailed, .error = make<Error>("There is no picture")});
  // Without a picture this clears the view, even if it showed one in another size.
  show(image);
  if (image) {
    networkObserver_ = nullptr;
  } else if (!networkObserver_) {
    // Kept over repeated failures and dropped with the first picture, so there is at most one
    // observer at a time.
    networkObserver_ = make<NetworkObserver>();
    networkObserver_->setDelegate(weak<NetworkObserverDelegate>(this));
  }
}

void LegacyCachingArtworkView::reachabilityDidChange(bool isReachable) {
  if (isReachable) fetchImage();
}

void LegacyCachingArtworkView::show(const Ref<UIImage>& image) {
  if (!image || !imageBlur_) return setImage(image);
  const auto size = bounds().size;
  // Blurring is done again just for another picture or size; otherwise the last result is reused.
  if (blurred_.of != image || blurred_.size != size) blurred_ = {image, blurred(image, *imageBlur_, size), size};
  setImage(blurred_.image);
}

void LegacyCachingArtworkView::setFrame(CGRect frame) {
  const auto old = bounds().size;
  ArtworkView::setFrame(frame);
  // Compares the size alone, so a view that is merely moved, as in scrolling, doesn't fetch.
  if (bounds().size != old) fetchImage();
}
void LegacyCachingArtworkView::setBounds(CGRect bounds) {
  const auto old = this->bounds().size;
  ArtworkView::setBounds(bounds);
  if (this->bounds().size != old) fetchImage();
}

}
