#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"

namespace CorvinaKit {

namespace CorvinaUI {
class PageRenderController;
}

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

// Artwork that loads its own picture, and loads it anew for each new size.
class CachingArtworkView : public ArtworkView {
 public:
  void init(const Ref<BaseObjectGraph>& asPartOf);
  void load(const ArtworkRequest& request);  // ends the load before
  void unload();  // neither shows nor awaits a picture
  const std::optional<ArtworkRequest>& subscribedRequest() const { return subscribedRequest_; }
  void setFrame(CGRect frame) override;
  void setBounds(CGRect bounds) override;

 private:
  void sizeMayHaveChanged(CGSize from);

  Ref<ImageProvider> imageProvider_{};
  Ref<PageRenderController> pageRenderController_{};
  std::optional<ArtworkRequest> subscribedRequest_{};
  Combine::AnyCancellable subscription_{};
};

}

}
