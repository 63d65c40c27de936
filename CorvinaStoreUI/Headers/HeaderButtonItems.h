// The buttons that a page's presenter asks for, in its navigation bar or beside the title of its header.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIBarButtonItem;
class UINavigationItem;
class UIResponder;
class UIView;

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
struct HeaderButtonItem;
}

namespace CorvinaStoreUI {

// Null for one that can't be shown. The target runs the actions.
Ref<UIBarButtonItem> makeBarButtonItem(const HeaderButtonItem& item, const Ref<UIResponder>& target,
                                       const Ref<BaseObjectGraph>& objectGraph);
// A StyledHeaderButton to be placed by its header: follow, download, bookmark or context menu. Null for all others.
Ref<UIView> makeStandaloneButton(const HeaderButtonItem& item, const Ref<BaseObjectGraph>& objectGraph);
void configure(UIBarButtonItem& item, const Ref<Action>& action, const Ref<UIResponder>& target);

// All header buttons of the item blur their backgrounds together with the bar.
void setStyledHeaderButtonsGroupName(UINavigationItem& of, const std::optional<std::string>& name);

}

}
