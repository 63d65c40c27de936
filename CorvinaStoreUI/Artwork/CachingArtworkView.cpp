/*
 * Loads the picture for a request by itself, and again when the view gets another size. load()
 * replaces the subscription and remembers the request; setFrame() and setBounds() compare the size
 * before and after and may load the same request anew. init() must come first, since it fetches
 * the provider.
 */
#include "CorvinaStoreUI/Artwork/CachingArtworkView.h"

#include "AppFamily/CorvinaFoundation/EmitLifecycle.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Logger.h"

namespace CorvinaKit::CorvinaStoreUI {

void CachingArtworkView::init(const Ref<BaseObjectGraph>& asPartOf) {
  imageProvider_ = asPartOf->inject<ImageProvider>();
  pageRenderController_ = asPartOf->optional<PageRenderController>();
  UIView::init();
}

void CachingArtworkView::load(const ArtworkRequest& request) {
  subscription_ = {};
  // The same model in another size keeps its picture until the new one arrives, so resizing
  // doesn't show the placeholder.
  if (subscribedRequest_ && subscribedRequest_->model != request.model) setImage(nullptr);  // another's picture
  subscribedRequest_ = request;
  const auto images = emitPageRenderResourceEvents(imageProvider_->load(request), pageRenderController_, true);
  subscription_ =
      emitLifecycle(images, Loggers::artwork(), "CachingArtworkView")
          .sink(
              [description = request.description()](const Combine::Completion& completion) {
                if (completion.failure)
                  Loggers::artwork().error("Failure fetching artwork for request %s, error %{public}@", description,
                                           completion.failure);
              },
              weakly(this, [](CachingArtworkView& view, const Ref<UIImage>& image) { view.setImage(image); }));
}

void CachingArtworkView::unload() {
  subscription_ = {};
  // Without a request, later changes of size load nothing.
  subscribedRequest_.reset();
  setImage(nullptr);
}

void CachingArtworkView::setFrame(CGRect frame) {
  const auto old = bounds().size;
  ArtworkView::setFrame(frame);
  sizeMayHaveChanged(old);
}
void CachingArtworkView::setBounds(CGRect bounds) {
  const auto old = this->bounds().size;
  ArtworkView::setBounds(bounds);
  sizeMayHaveChanged(old);
}

void CachingArtworkView::sizeMayHaveChanged(CGSize from) {
  const auto size = bounds().size;
  // A side below one point, as in 0 by 100 before layout, starts no load.
  if (size == from || !subscribedRequest_ || !(size.width >= 1 && size.height >= 1)) return;
  // load() remembers the resized request, so a second report of the same size stops here.
  if (size != subscribedRequest_->targetSize) load(subscribedRequest_->resized(size));
}

}
