/*
 * Presents the root page of the library, whose list of links the user can cut down to the wanted
 * ones. editing_ switches between the full list and the chosen links, links_ holds the choice as
 * last read from the tab menu, and selection_ reports the taps that alter it. init makes the
 * subjects and must run first.
 */
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Navigation/TabMenu.h"
#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

// While it is edited, the links to the lists of the library are all there, those that will be shown are selected, and
// they can be moved.
class ModernLibraryPresenter : public ShelvesPagePresenter, public EditablePresenter {
 public:
  void init(Ref<BaseObjectGraph> graph);
  const Subject<bool>& editing() const override { return editing_; }
  // While the list is edited the selection stands for the links to be shown, so clearing it would
  // lose the marks.
  bool clearsSelection() const override { return !editing_->value(); }
  std::optional<DeletableExtension<ModernShelf>> deletableExtension() override;
  Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension() override { return selection_; }
  std::optional<ReorderingExtension<ModernShelf>> reorderingExtension() override;

 protected:
  std::vector<ModernShelf> visibleShelves() const override;

 private:
  bool isShown(const ModernShelf::Item& link) const;
  void setShown(const ModernShelf::Item& link, bool isShown);
  void selectShownLinks();
  void showButtons(const Ref<PageModel>& page, bool isEditing);

  Subject<bool> editing_;
  Ref<MultiSelectableExtension<ModernShelf>> selection_;
  Ref<TabMenuProvider> menu_;
  // Replaced whenever the menu publishes a library section, and changed in place by setShown.
  std::vector<TabMenu::Item> links_;
  std::vector<Combine::AnyCancellable> subscriptions_;
};

}

}
