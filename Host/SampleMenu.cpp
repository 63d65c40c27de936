#include "Host/SampleMenu.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Controls/ContextMenuPreview.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Host/SamplePlayer.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace Host {
namespace {

using namespace CorvinaStoreUI;

Ref<UIAction> element(const std::string& title, const std::string& symbol, Block perform) {
  return make<UIAction>(localizedString(title), UIImage::systemNamed(symbol),
                        [perform = std::move(perform)](UIAction&) { perform(); });
}

std::vector<Ref<UIMenuElement>> episodeElements(const EpisodeStateIdentifier& episode,
                                                const Ref<SamplePlayer>& player) {
  const auto library = player->library();
  const bool isSaved = library->episodeBookmarkStateController()->stateMachine(episode)->currentState() ==
                       EpisodeBookmarkState::bookmarked;
  std::vector<Ref<UIMenuElement>> elements = {
      element("PLAY_BUTTON_PLAY", "play", [=] { player->playAlone(episode); }),
      element(isSaved ? "EPISODE_UNSAVE" : "ACCESSIBILITY_BOOKMARK_LABEL", isSaved ? "bookmark.slash" : "bookmark",
              [=] { library->setBookmarked(episode, !isSaved); })};
  const auto download = library->episodeDownloadStateController()->stateMachine(episode)->currentState();
  if (const auto* offered = std::get_if<EpisodeDownloadState::Downloadable>(&download.value))
    elements.push_back(element("AX_DOWNLOAD_BUTTON", "arrow.down.circle",
                               [library, id = offered->episode] { library->download(id, true); }));
  return elements;
}

Ref<UIMenuElement> followElement(const OrrinId& show, const Ref<SampleLibrary>& library) {
  if (!library->showStateController()->stateMachine(show)->currentState().isSubscribed())
    return element("AX_FOLLOW_BUTTON_LABEL", "plus", [=] { library->subscribe({}, show, {}, false, true); });
  const auto unfollow = element("ACTION_UNFOLLOW", "minus.circle", [=] { library->unfollow(show.stringValue); });
  unfollow->setDestructive(true);
  return unfollow;
}

ContextMenuPreview preview(const Ref<LegacyLockup>& of) {
  if (const auto episode = as<LegacyEpisodeLockup>(of)) return {EpisodePreview{episode}};
  return {LargeLockupPreview{of, as<LegacyChannelLockup>(of) != nullptr}};
}

}

std::vector<Ref<UIMenuElement>> menuElements(const Ref<LegacyLockup>& item, const Ref<SamplePlayer>& player) {
  const auto identifier = episodeStateIdentifier(*item);
  if (!identifier || as<LegacyChannelLockup>(item)) return {};
  if (as<LegacyEpisodeLockup>(item)) return episodeElements(*identifier, player);
  return {followElement(item->orrinId(), player->library())};
}

void SampleMenu::init(Ref<LegacyLockup> item, std::vector<Ref<UIMenuElement>> elements,
                      const PresentationSource& source) {
  item_ = item;
  source_ = source;
  if (item->clickAction())
    elements.insert(elements.begin(),
                    element("PLAY_BUTTON_OPEN", "arrow.up.forward.app", weakly(this, &SampleMenu::openItem)));
  const auto makePreview = [item, source]() -> Ref<UIViewController> {
    const auto view = source.view();
    return view ? nearestFlowController(*view)->viewControllerFor({preview(item)}, {}) : nullptr;
  };
  UIContextMenuConfiguration::init("", makePreview,
                                   [elements = std::move(elements)](auto&) { return make<UIMenu>("", elements); });
}

void SampleMenu::openItem() const {
  const auto view = source_.view();
  if (const auto action = item_->clickAction(); action && view) runAction(action, view, *view);
}

}
