// What the listener can do with an episode, a show or a channel, below a large picture of it.
#pragma once

#include <vector>

#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"

namespace MercatorKit {
class LegacyLockup;
}

namespace Host {

using namespace MercatorKit;

class SamplePlayer;

std::vector<Ref<UIMenuElement>> menuElements(const Ref<LegacyLockup>& item, const Ref<SamplePlayer>& player);

class SampleMenu : public UIContextMenuConfiguration {
 public:
  void init(Ref<LegacyLockup> item, std::vector<Ref<UIMenuElement>> elements, const PresentationSource& source);
  void openItem() const;

 private:
  Ref<LegacyLockup> item_;
  PresentationSource source_{nullptr};
};

}
