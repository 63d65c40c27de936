/*
 * Loads pictures for views and other callers, with a cache, shared fetches and a limit on
 * decoding. A request gets an identifier and a stored completion; start passes it to the Source,
 * which answers from memory, joins a fetch on its way, or asks the image store or the store's data
 * provider. Files that arrive are queued, decoded beside the main queue and cached by settle, and
 * finish then calls the completion. Forgetting a request just erases its completion, so the fetch
 * goes on and still fills the cache. Loaders made from one another share a Source but have their
 * own completions, occlusion and waiting starts.
 */
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::MercatorKit {

// The pictures themselves: those in memory, those on their way, and where others come from.
class ArtworkLoader::Source : public Object {
 public:
  // The image is null if nothing fits. With isExact false it may be shown for the moment, but the
  // right size still has to be fetched.
  struct Cached {
    Ref<UIImage> image{};
    bool isExact = false;
  };
  void init(Ref<ClientConfiguration> configuration, Ref<ImageStore> imageStore);
  Cached cached(const ArtworkLoaderConfig& config, bool closestMatch) const;
  using Viewer = std::weak_ptr<const void>;  // as long as it lives, the picture is waited for on screen
  Later<Ref<UIImage>> fetch(const ArtworkLoaderConfig& config, Viewer viewer);

 private:
  using Sizes = std::vector<std::pair<ArtworkLoaderConfig, Ref<UIImage>>>;
  // One picture on its way, however many ask for it. If the promise is gone before it was settled,
  // the weak reference is empty and the next fetch starts again.
  struct Fetch {
    Weak<Promise<Ref<UIImage>>> answer{};  // kept by whoever will settle it
    std::vector<Viewer> viewers{};
  };
  // The undecoded bytes of a picture, with what is needed to decode them and to answer.
  struct File {
    ArtworkLoaderConfig config{};
    Later<Ref<UIImage>> answer{};
    std::string data{};
  };
  void request(const ArtworkLoaderConfig& config, const Later<Ref<UIImage>>& answer);
  void decodeFiles();
  bool isWaitedFor(const File& file) const;
  void settle(const ArtworkLoaderConfig& config, const Later<Ref<UIImage>>& answer, const Ref<UIImage>& image);

  Ref<ClientConfiguration> configuration_;
  Ref<ImageStore> imageStore_;
  // All sizes of a picture lie under one key, so that cached can compare them when another size
  // will do.
  Ref<Cache<std::string, Sizes>> images_;  // by template
  // An entry lives from fetch until settle. Its viewers decide whether a file is decoded before
  // others.
  std::unordered_map<ArtworkLoaderConfig, Fetch> running_;
  std::deque<File> files_;  // that have come and aren't being decoded
  // Goes up when a file is handed over and down when its result is back; decodeFiles uses it to
  // keep to its limit.
  int decoding_ = 0;
};

void ArtworkLoader::Source::init(Ref<ClientConfiguration> configuration, Ref<ImageStore> imageStore) {
  configuration_ = std::move(configuration);
  imageStore_ = std::move(imageStore);
  // An entry costs the memory of all its sizes together, and settle never stores a null image, so
  // each one can be measured.
  images_ = make<Cache<std::string, Sizes>>(true, pictureCacheLimit, [](const Sizes& sizes) {
    std::size_t memory = 0;
    for (const auto& size : sizes) memory += memoryOf(size.second);
    return memory;
  });
}

// Looks for the same configuration first and, if closestMatch allows it, for the nearest width in
// pixels with the same crop. For 100 points at scale 2, that is 200 pixels, a known 60 at 3 (180)
// beats a 150 at 2 (300). At equal distance the one stored earlier stays.
ArtworkLoader::Source::Cached ArtworkLoader::Source::cached(const ArtworkLoaderConfig& config,
                                                            bool closestMatch) const {
  const auto width = [](const ArtworkLoaderConfig& of) { return of.size.width * of.scale; };
  Cached best;
  CGFloat leastDistance = INFINITY;
  for (const auto& [known, image] : images_->get(config.urlTemplate).value_or(Sizes())) {
    // Comes before the test of closestMatch, because an exact picture is welcome in either case.
    if (known == config) return {image, true};
    const auto distance = std::abs(width(known) - width(config));
    if (!closestMatch || known.crop != config.crop || distance >= leastDistance) continue;
    leastDistance = distance;
    best.image = image;
  }
  return best;
}

Later<Ref<UIImage>> ArtworkLoader::Source::fetch(const ArtworkLoaderConfig& config, Viewer viewer) {
  auto& fetch = running_[config];
  // Added before looking for a running fetch, so a picture first asked for off screen moves ahead
  // once a view on screen wants it too.
  fetch.viewers.push_back(std::move(viewer));
  if (const auto running = fetch.answer.lock()) return running;
  const auto answer = make<Promise<Ref<UIImage>>>();
  if (const auto known = cached(config, false); known.image) {
    // The entry was created by the lookup above and has to go again, as no settle will follow. The
    // reference to it is invalid from here on.
    running_.erase(config);
    answer->resolve(known.image);
  } else {
    // Must come before request, which may settle at once, for example without a provider, and then
    // erases this entry.
    fetch.answer = answer;
    request(config, answer);
  }
  return answer;
}

void ArtworkLoader::Source::request(const ArtworkLoaderConfig& config, const Later<Ref<UIImage>>& answer) {
  const auto url = config.url();
  // Without an image store, an address without a scheme goes on to the provider like the others.
  if (imageStore_ && (!url || !url->scheme()))  // the key of a picture in the library
    return imageStore_->asyncImage(config.urlTemplate, config.size,
                                   [self = strong(this), config, answer](const Ref<UIImage>& image, auto&&) {
                                     self->settle(config, answer, image);
                                   });
  const auto provider = configuration_->storeDataProvider();
  // Ends as a rejected promise, so whoever waits always hears of it and the entry in running_ is
  // removed.
  if (!url || !provider) return settle(config, answer, nullptr);
  answerOf(provider->loadData(*url))->then([self = strong(this), config, answer, url](const Result<std::string>& file) {
    if (!file) {
      reportFailure(file.error(), *url);
      return self->settle(config, answer, nullptr);
    }
    // Queued even if nobody waits on screen any more: the bytes are here, and the decoded picture
    // can serve from the cache later.
    self->files_.push_back({config, answer, file.value()});
    self->decodeFiles();
  });
}

// A fetch from off screen adds an empty weak pointer, which counts as expired. One living viewer
// is enough.
bool ArtworkLoader::Source::isWaitedFor(const File& file) const {
  const auto fetch = running_.find(file.config);
  return fetch != running_.end() && !std::ranges::all_of(fetch->second.viewers, &Viewer::expired);
}

// What is on screen comes first: a quick finger passes a hundred covers, and a large one takes a while.
void ArtworkLoader::Source::decodeFiles() {
  // The rest stays in files_, where a picture that comes on screen meanwhile can still overtake
  // it.
  constexpr int mostAtOnce = 8;
  while (decoding_ < mostAtOnce && !files_.empty()) {
    auto next = std::ranges::find_if(files_, [this](const File& file) { return isWaitedFor(file); });
    // With nobody waiting on screen, the file that came first is next.
    if (next == files_.end()) next = files_.begin();
    // This part works on its own file alone and leaves the Source's members to the function it
    // returns, which runs once the pixels are there.
    DispatchQueue::main().performBeside([self = strong(this), file = std::move(*next)] {
      const auto& config = file.config;
      // Decoding counts in pixels: 50 by 50 points at scale 2 are 100 by 100.
      const CGSize shown{config.size.width * config.scale, config.size.height * config.scale};
      auto pixels = CGImage::decode(std::as_bytes(std::span(file.data)), shown);
      // Pictures in the standard format lose their transparency here; other formats keep it.
      if (pixels && !pixels->isOpaque() && config.format == ArtworkFormat::standard) pixels = pixels->onWhite();
      return [self, pixels, config, answer = file.answer] {
        // The address exists, because request queues no file without one.
        if (!pixels) reportFailure(make<Error>("This is no picture that can be shown"), *config.url());
        // The place has to be free before decodeFiles is called below, or that call would find the
        // limit still reached. Without that call, files beyond the limit would wait until another
        // one arrives.
        --self->decoding_;
        self->settle(config, answer, pixels ? make<UIImage>(pixels, config.scale) : nullptr);
        self->decodeFiles();
      };
    });
    ++decoding_;
    files_.erase(next);
  }
}

void ArtworkLoader::Source::settle(const ArtworkLoaderConfig& config, const Later<Ref<UIImage>>& answer,
                                   const Ref<UIImage>& image) {
  // Erased before the promise is settled, so that a callback that asks again starts a new fetch.
  // Failures aren't remembered, which is what makes a later try possible.
  running_.erase(config);
  if (!image) return answer->reject(make<Error>("There is no picture"));
  auto sizes = images_->get(config.urlTemplate).value_or(Sizes());
  sizes.emplace_back(config, image);
  // Stored before resolve, so callbacks already find the picture in the cache.
  images_->set(config.urlTemplate, std::move(sizes));
  answer->resolve(image);
}

void ArtworkLoader::init(Ref<Source> source) {
  source_ = std::move(source);
  networkObserver_ = make<NetworkObserver>();
  // A weak reference, as the loader owns the observer and a strong one would keep both alive for
  // ever.
  networkObserver_->setDelegate(weak<NetworkObserverDelegate>(this));
}

void ArtworkLoader::init(Ref<ClientConfiguration> configuration, Ref<ImageStore> imageStore) {
  init(make<Source>(std::move(configuration), std::move(imageStore)));
}

void ArtworkLoader::init(Ref<ArtworkLoader> parent) { init(parent->source_); }

// The new loader reports its fetches to the controller, while this one stays without it. Pictures
// that either has loaded are in the cache of both.
Ref<ArtworkLoader> ArtworkLoader::withPageRenderController(Ref<PageRenderController> controller) {
  const auto loader = make<ArtworkLoader>(strong(this));
  loader->pageRenderController_ = std::move(controller);
  return loader;
}

void ArtworkLoader::setOccluded(bool occluded) {
  isOccluded_ = occluded;
  if (!occluded) startLaterOnes();
}

// While occluded, the starts go on waiting; setOccluded(false) runs them later.
void ArtworkLoader::reachabilityDidChange(bool isReachable) {
  if (isReachable && !isOccluded_) startLaterOnes();
}

void ArtworkLoader::startLaterOnes() {
  // The list is emptied first, because a start may fail and put itself back while the loop runs.
  // Such a new entry waits for the next occasion.
  for (const auto& start : std::exchange(later_, {})) start();
}

UUID ArtworkLoader::request(const ArtworkLoaderConfig& config, MCRResourceLoadReason reason, bool showsInAnotherSize,
                            Completion completion) {
  const auto identifier = UUID::random();
  // Shared so that start can use a weak pointer to it as the viewer: when the request is forgotten
  // or finished, the viewer expires by itself.
  completions_.emplace(identifier, std::make_shared<Completion>(std::move(completion)));
  const bool isOnScreen = reason == MCRResourceLoadReason::onScreen;
  // Held weakly, so a start that waits doesn't keep the loader alive. The identifier is returned
  // at once either way, and the caller can forget a request that hasn't begun.
  const auto start = weakly(this, [=](ArtworkLoader& loader) { loader.start(identifier, config, isOnScreen); });
  if (isOccluded_) {
    tryLater(start);
  } else {
    askForExactSize(showsInAnotherSize, start);
  }
  return identifier;
}

void ArtworkLoader::start(const UUID& identifier, const ArtworkLoaderConfig& config, bool isOnScreen) {
  const auto completion = completions_.find(identifier);
  // Forgotten while it waited, so nothing is fetched and no event is sent.
  if (completion == completions_.end()) return;
  const auto viewer = isOnScreen ? Source::Viewer(completion->second) : Source::Viewer();
  // Followed by a completed or failed event in finish, even if the request is forgotten in
  // between, so that the controller can match them up.
  if (pageRenderController_) pageRenderController_->handle({PageRenderEvent::Kind::resourceFetchStarted, isOnScreen});
  source_->fetch(config, viewer)
      ->then([self = strong(this), identifier, isOnScreen](const Result<Ref<UIImage>>& image) {
        self->finish(identifier, image, isOnScreen);
      });
}

void ArtworkLoader::finish(const UUID& identifier, const Result<Ref<UIImage>>& image, bool isOnScreen) {
  using Kind = PageRenderEvent::Kind;
  if (pageRenderController_)
    pageRenderController_->handle(
        {image ? Kind::resourceFetchCompleted : Kind::resourceFetchFailed, isOnScreen, image.error()});
  // Taken out before the call, so a completion runs at most once and may itself request or forget
  // pictures. For a forgotten request there is nothing to take out.
  const auto completion = completions_.extract(identifier);
  if (completion) (*completion.mapped())(image ? image.value() : nullptr, identifier, image.error());
}

// A view may have moved on to another picture by now. Its identifier then differs, and the old
// picture is dropped.
static void deliver(const Weak<ImageViewProtocol>& into, const UUID& identifier, const Ref<UIImage>& image) {
  const auto view = into.lock();
  if (view && image && view->requestIdentifier() == identifier) view->deliver(image);
}

// Shows what the cache has, then fetches the exact size if that is missing. The view is held
// weakly and keeps the identifier of its newest request, by which late pictures are recognised.
// After a failure the identifier stays, so that the retry can tell whether the view still wants
// this picture.
void ArtworkLoader::fetchArtwork(const ArtworkLoaderConfig& config, MCRResourceLoadReason reason, bool closestMatch,
                                 Ref<ImageViewProtocol> into, bool checkCacheSynchronously) {
  // Comes first, or the completion of the view's previous request would stay in the list.
  forgetFetch(*into);
  const auto cached = source_->cached(config, closestMatch);
  const bool isImmediate = cached.image && (checkCacheSynchronously || into->checkCacheSynchronously());
  if (isImmediate) into->setImage(cached.image);
  // The right picture is shown, so no request is made. Without an identifier, no late picture for
  // the view can match either.
  if (isImmediate && cached.isExact) return into->setRequestIdentifier(std::nullopt);

  const Weak<ImageViewProtocol> view = into;
  // If a size was found above it is shown or on its way, so the failure needs no second look at
  // the cache.
  const bool mayBeAnother = closestMatch && !cached.image;  // that has come meanwhile, if this one fails
  const auto finish = [=](ArtworkLoader& loader, const Ref<UIImage>& image, const UUID& finished) {
    deliver(view, finished, image || !mayBeAnother ? image : loader.source_->cached(config, true).image);
    if (image) return;
    loader.tryLater(weakly(&loader, [=](ArtworkLoader& loader) {
      const auto into = view.lock();
      // Starts from the beginning, with a new identifier, if the view hasn't been given another
      // picture since.
      if (into && into->requestIdentifier() == finished) loader.fetchArtwork(config, reason, closestMatch, into, false);
    }));
  };
  const auto identifier = request(config, reason, cached.image && !cached.isExact, weakly(this, finish));
  // Must follow the request at once, since deliver compares against it and would drop a picture
  // for a view without it.
  into->setRequestIdentifier(identifier);
  if (cached.image && !isImmediate && !cached.isExact)  // another size, until the right one comes
    DispatchQueue::main().async(weakly(this, [=](ArtworkLoader& loader) {
      // Once the request has finished, the right size may be in the view, and this one mustn't
      // replace it. An exact picture needs no such step, as fetch resolves with it from the cache.
      if (loader.completions_.contains(identifier)) deliver(view, identifier, cached.image);
    }));
}

// Returns a cached picture beside the identifier, for the caller to show at once. The request is
// made even if that picture is exact, so the completion is called in that case too. Without the
// synchronous check the second value is null.
std::pair<UUID, Ref<UIImage>> ArtworkLoader::fetchArtwork(const ArtworkLoaderConfig& config,
                                                          MCRResourceLoadReason reason, bool closestMatch,
                                                          bool checkCacheSynchronously, Completion completionHandler) {
  const auto cached = checkCacheSynchronously ? source_->cached(config, closestMatch) : Source::Cached();
  return {request(config, reason, cached.image && !cached.isExact, std::move(completionHandler)), cached.image};
}

void ArtworkLoader::forgetFetch(const ImageViewProtocol& view) {
  if (const auto identifier = view.requestIdentifier()) forgetFetch(*identifier);
}

// The fetch itself isn't stopped. Its file loses precedence in decodeFiles if no other request on
// screen wants it, and an unknown identifier changes nothing.
void ArtworkLoader::forgetFetch(const UUID& requestIdentifier) { completions_.erase(requestIdentifier); }

// Each subscription makes its own request as if on screen. A success sends the picture and then a
// completion without an error, a failure just the completion. Cancelling forgets the request,
// after which neither arrives.
Combine::AnyPublisher<Ref<UIImage>> ArtworkLoader::load(const ArtworkRequest& artwork) {
  return Combine::AnyPublisher<Ref<UIImage>>(
      [self = strong(this), config = artwork.config()](Combine::Subscriber<Ref<UIImage>> subscriber) {
        const auto identifier =
            self->request(config, MCRResourceLoadReason::onScreen, false,
                          [subscriber](const Ref<UIImage>& image, const UUID&, const Ref<Error>& error) {
                            if (image) subscriber.receiveValue(image);
                            subscriber.receiveCompletion({error});
                          });
        return Combine::AnyCancellable([self, identifier] { self->forgetFetch(identifier); });
      });
}

void StoreImageProvider::init(Ref<BaseObjectGraph> graph) { loader_ = graph->inject<ArtworkLoader>(); }

Ref<UIImage> SystemGlyph::load(const ArtworkModel& artwork) {
  const auto url = URL::parse(artwork.urlTemplate);
  return url && url->scheme() == "symbol" ? UIImage::systemNamed(url->host().value_or("")) : nullptr;
}

}
