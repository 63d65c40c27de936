// Artwork from the library's image store, by key. Without a key it shows what its owner puts into it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"

namespace CorvinaKit {

namespace CorvinaUI {
class ImageStore;
class PageRenderController;
}

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {
class ImageDownloadObserverProtocol;
class ImageStoreProviderProtocol;
class LegacyLockup;
class LibraryDataProviderProtocol;
}

namespace CorvinaStoreUI {

struct CachingImageSource {
  static CachingImageSource fetch(std::string artworkKey) {
    return artworkKey.empty() ? provided() : CachingImageSource{std::move(artworkKey)};
  }
  static CachingImageSource provided() { return {}; }
  std::optional<std::string> artworkKey{};  // none: provided by the owner
  bool operator==(const CachingImageSource&) const = default;
};
inline const std::string placeholderArtworkKey = "ZTLibraryDefaultImageKey";

class LegacyCachingArtworkView : public ArtworkView,
                                 public AutomationSupportSubcomponentProvider,
                                 public NetworkObserverDelegate {
 public:
  void init();  // from the library of the app, as a rounded rectangle
  void init(const Ref<BaseObjectGraph>& asPartOf, std::optional<CGFloat> imageBlur = {});
  void init(Ref<LibraryDataProviderProtocol> dataProvider, Ref<ImageStoreProviderProtocol> imageStoreProvider,
            Ref<PageRenderController> pageRenderController = {}, std::optional<CGFloat> imageBlur = {});
  const CachingImageSource& imageSource() const { return imageSource_; }
  virtual void setImageSource(CachingImageSource source);  // another one: the old picture goes
  virtual void configure(const Ref<LegacyLockup>& lockup);  // a library episode has its show's artwork
  void loadImage();
  void reachabilityDidChange(bool isReachable) override;
  void setFrame(CGRect frame) override;
  void setBounds(CGRect bounds) override;

 protected:
  const Ref<LibraryDataProviderProtocol>& dataProvider() const { return dataProvider_; }
  const Ref<ImageStoreProviderProtocol>& imageStoreProvider() const { return imageStoreProvider_; }

 private:
  void observeDownloads();
  void setImageDownloadObserver(Ref<ImageDownloadObserverProtocol> observer);
  void fetchImage();
  void startFetch(CGSize size);
  void finishFetch(std::uint64_t number, const Ref<UIImage>& image);
  void show(const Ref<UIImage>& image);

  CachingImageSource imageSource_{};
  Ref<LibraryDataProviderProtocol> dataProvider_{};
  Ref<ImageStoreProviderProtocol> imageStoreProvider_{};
  Ref<ImageStore> imageStore_{};
  Ref<PageRenderController> pageRenderController_{};
  std::optional<CGFloat> imageBlur_{};  // in points
  struct {
    Ref<UIImage> of{}, image{};
    CGSize size{};
  } blurred_{};  // the last one, which is often shown again
  Ref<ImageDownloadObserverProtocol> imageDownloadObserver_{};
  bool isObserverRequested_ = false;
  Ref<NetworkObserver> networkObserver_{};  // while there is no picture
  std::uint64_t lastFetch_ = 0;
};

}

}
