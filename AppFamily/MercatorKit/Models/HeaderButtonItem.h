// A button in a page's header.
#pragma once

#include <cstddef>
#include <string>
#include <variant>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIMenu;

namespace KestrelEngine {
class ExpressibleByJSON;
}

namespace MercatorKit {

class Action;
class LegacyEpisodeLockup;
class ShowOffer;

constexpr std::size_t mostHeaderButtons = 10;

struct HeaderButtonItem {
  struct TitledMenu {
    std::string title{};
    Ref<UIMenu> menu{};
  };
  struct SortMenu {
    Ref<UIMenu> menu{};
  };
  struct ActionButton {
    Ref<Action> action{};
    bool asGlyph = false;
  };
  struct ContextMenu {
    Ref<ExpressibleByJSON> model{};
  };
  struct Follow {  // a show, or the uuid of one in the library
    std::variant<Ref<ShowOffer>, std::string> data{};
  };
  struct Download {  // the uuid of a library episode, or an episode of the store
    std::variant<std::string, Ref<LegacyEpisodeLockup>> data{};
  };
  struct Bookmark {
    EpisodeStateIdentifier data{};
  };
  struct Edit {};
  struct Done {};
  struct Back {};
  struct UpNextSettings {};
  std::variant<Edit, Done, Back, UpNextSettings, Follow, Download, Bookmark, TitledMenu, SortMenu, ActionButton,
               ContextMenu>
      type{};
  Block handler{};
  JSON source{};  // of one that a document describes

  bool isLike(const HeaderButtonItem& other) const;  // in a page that is loaded again, so its button can stay
};

}

}
