// The buttons that a page's presenter asks for, as items of its navigation bar.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIBarButtonItem;
class UINavigationItem;
class UIResponder;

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
void configure(UIBarButtonItem& item, const Ref<Action>& action, const Ref<UIResponder>& target);

// All header buttons of the item blur their backgrounds together with the bar.
void setStyledHeaderButtonsGroupName(UINavigationItem& of, const std::optional<std::string>& name);

}
