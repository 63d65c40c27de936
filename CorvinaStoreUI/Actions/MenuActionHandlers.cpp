/*
 * Brings up whatever a menu, share or overflow action offers. The four context-menu handlers share
 * one template that gathers the flow, a presenter and the sender's view, then leaves the menu
 * itself to the episode controller. The share sheet and the overflow page are built here and shown
 * through the runner. A handler that lacks something it checks for returns quietly, without an
 * alert or a log entry.
 */
#include "CorvinaStoreUI/Actions/MenuActionHandlers.h"

#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowTransitioning.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"
#include "CorvinaStoreUI/Controls/Presentation/ActivityViewController.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

// `present` is called before this returns or not at all, so the handlers' lambdas can capture the
// action by reference.
template <class Present> static void presentMenu(const ActionContext& context, const Present& present) {
  const auto flow = context.runner->flowController();
  const auto source = context.sender.as<UIView>();
  const auto presenter = context.runner->presenter();
  if (flow && source && presenter) present(*flow->episodeController(), presenter, source);
}

void run(const Ref<EpisodeContextAction>& action, const ActionContext& context) {
  if (!action->episodeOffer()) return;
  presentMenu(context, [&](EpisodeControllerProtocol& controller, const auto& presenter, const auto& source) {
    controller.presentEpisodeOfferActions(presenter, source, action->episodeOffer());
  });
}

void run(const Ref<PodcastContextAction>& action, const ActionContext& context) {
  if (!action->podcastOffer()) return;
  presentMenu(context, [&](EpisodeControllerProtocol& controller, const auto& presenter, const auto& source) {
    controller.presentShowOfferActions(presenter, source, action->podcastOffer());
  });
}

void run(const Ref<LibraryEpisodeContextAction>& action, const ActionContext& context) {
  presentMenu(context, [&](EpisodeControllerProtocol& controller, const auto& presenter, const auto& source) {
    controller.presentLibraryEpisodeActions(presenter, source, action->episodeUuid(), action->stationUuid());
  });
}

void run(const Ref<LibraryPodcastContextAction>& action, const ActionContext& context) {
  presentMenu(context, [&](EpisodeControllerProtocol& controller, const auto& presenter, const auto& source) {
    controller.presentLibraryShowActions(presenter, source, action->podcastUuid(), action->groupedEpisodeListType());
  });
}

void run(const Ref<ShareSheetAction>& action, const ActionContext& context) {
  const auto source = context.sender.as<UIView>();
  if (!source) return;
  const auto sheet = make<ActivityViewController>(action->data());
  // The style comes first, because UIKit creates the popover controller fetched below only for a
  // popover.
  sheet->setModalPresentationStyle(UIModalPresentationStyle::popover);
  const auto popover = sheet->popoverPresentationController();
  popover->setSourceView(source);
  const auto bounds = source->bounds();
  // An empty rectangle in the view's own coordinates makes the popover point at its middle: bounds
  // of 100 by 40 from the origin give (50, 20).
  popover->setSourceRect(CGRect{bounds.midX(), bounds.midY(), 0, 0});
  context.runner->show(sheet);
}

void run(const Ref<OverflowAction>& action, const ActionContext& context) {
  if (!action->model() || !action->cellType()) return;
  // Holds the model and the loader by value, so it can still be called after this handler has
  // returned. Without a loader the view keeps what it has.
  const auto loadArtwork = [model = action->model(), loader = action->artworkLoader()](const Ref<UIView>& view) {
    if (loader) loadLegacyCellArtwork(model, view, *loader);
  };
  const auto overflow = make<ModelViewOverflowViewController>(action->model(), action->cellType(), loadArtwork);
  overflow->setTransitioningDelegate(context.runner->overflowTransitioningDelegate());
  // UIKit consults the transitioning delegate for a presentation controller only under the custom
  // style, so this goes together with the delegate set above.
  overflow->setModalPresentationStyle(UIModalPresentationStyle::custom);
  context.runner->show(overflow);
}

}
