// What the listener can do with an episode, a show or a station: in menus, below a large picture, and beside a row.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "Host/Names.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UISwipeActionsConfiguration.h"

namespace CorvinaKit {
namespace KestrelEngine {
class ExpressibleByJSON;
}
namespace MercatorKit {
class Action;
class LegacyEpisodeLockup;
class LegacyLockup;
}
}

namespace Host {

class SampleLibrary;
class SamplePlayer;

// What menus know of an item: of a large card, its show. Null: it has no menu.
Ref<LegacyLockup> itemOfMenu(const Ref<ExpressibleByJSON>& model);
using MenuElements = std::vector<Ref<UIMenuElement>>;
MenuElements menuElements(const Ref<LegacyLockup>& item, const Ref<SamplePlayer>& player, const Ref<UIView>& source);
MenuElements episodeElements(const EpisodeStateIdentifier& episode, const Ref<SamplePlayer>& player,
                             const Ref<UIView>& source);
MenuElements episodesElements(const std::vector<EpisodeStateIdentifier>& episodes, const Ref<SampleLibrary>& library);
MenuElements showElements(const std::string& show, const Ref<SamplePlayer>& player, const Ref<UIView>& source);
void openMenu(MenuElements elements, const Ref<UIView>& at);
std::optional<UISwipeActionsConfiguration> swipeActionsOf(const LegacyEpisodeLockup& episode,
                                                          const Ref<SampleLibrary>& library, bool isLeading);

Ref<Action> menuOfStations(const Ref<SampleLibrary>& library);  // makes a new one

class SampleMenu : public UIContextMenuConfiguration {
 public:
  // Without a picture of the item, what was held stands out of its page.
  void init(Ref<LegacyLockup> item, MenuElements elements, const PresentationSource& source, bool hasPicture);
  void openItem() const;

 private:
  Ref<LegacyLockup> item_;
  PresentationSource source_{nullptr};
};

}
