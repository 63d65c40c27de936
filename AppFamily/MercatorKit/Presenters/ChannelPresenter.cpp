/*
 * Opens a shelves page at the given channel's store URL; the channel is dereferenced at once, so
 * it can't be null.
 */
#include "AppFamily/MercatorKit/Presenters/ChannelPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"

namespace CorvinaKit::MercatorKit {

void ChannelPresenter::init(Ref<BaseObjectGraph> graph, Ref<ChannelDetail> channelDetail) {
  ShelvesPagePresenter::init(std::move(graph), channelDetail->storeUrl(), {.page = {"channel"}});
}

}
