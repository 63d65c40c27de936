/*
 * Shows the library page and lets the listener choose and order its links. Shelves come from the
 * page, while order and visibility come from the tab menu by way of links_; visibleShelves()
 * brings the two together. During editing the hidden links appear as well, the shown ones are
 * selected, and each selection or move is saved to the menu. init() creates the editing state, the
 * selection and the menu that the other methods rely on.
 */
#include "AppFamily/MercatorKit/Presenters/ModernLibraryPresenter.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/MediaLibraryStorageController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/NSUserDefaults.h"

namespace CorvinaKit::MercatorKit {

void ModernLibraryPresenter::init(Ref<BaseObjectGraph> graph) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL("library"),
                             {.page = {"library"},
                              .origin = libraryOrigin,
                              .emptyState = EmptyState::library,
                              .hasLargeTitle = true,
                              .hidesHeaderSeparators = true});
  editing_ = make<Combine::CurrentValueSubject<bool>>(false);
  selection_ = make<MultiSelectableExtension<ModernShelf>>();
  selection_->isSelectable = [](const ModernShelf::Item&, const ModernShelf& shelf) {
    return shelf.itemPresentation.itemKind == ModernShelf::ItemKind::linkListLibrary;
  };
  // True only during editing; reorderingExtension() uses the same test, so links can't be moved
  // outside it either.
  selection_->claims =
      weakly(this, [](ModernLibraryPresenter& presenter, const ModernShelf::Item& item, const ModernShelf& shelf) {
        return presenter.editing_->value() && presenter.selection_->isSelectable(item, shelf);
      });
  selection_->isSelected = weakly(
      this, [](ModernLibraryPresenter& presenter, const ModernShelf::Item& link) { return presenter.isShown(link); });
  selection_->didSelect = weakly(
      this, [](ModernLibraryPresenter& presenter, const ModernShelf::Item& link) { presenter.setShown(link, true); });
  selection_->didDeselect = weakly(
      this, [](ModernLibraryPresenter& presenter, const ModernShelf::Item& link) { presenter.setShown(link, false); });

  menu_ = make<TabMenuProvider>(this->graph(), NSUserDefaults::standard(),
                                MediaLibraryStorageController::shouldShowStorageTip(), InterfaceMode::tabBar);
  // Before the page has a model there is nothing to publish.
  const auto publish = [](ModernLibraryPresenter& presenter) {
    if (presenter.pageModel()->value()) presenter.publishContent();
  };
  subscriptions_.push_back(menu_->sections().sink(
      weakly(this, [publish](ModernLibraryPresenter& presenter, const std::vector<TabMenu::Section>& sections) {
        for (const auto& section : sections)
          if (section.group == TabMenu::Group::library) presenter.links_ = section.items;
        // During editing links_ is brought up to date without publishing; the subscription to
        // editing_ publishes when editing ends.
        if (!presenter.editing_->value()) publish(presenter);
      })));
  // dropFirst() skips the initial false, so subscribing alone doesn't publish.
  subscriptions_.push_back(
      editing_->removeDuplicates().dropFirst().sink(weakly(this, [publish](ModernLibraryPresenter& presenter) {
        publish(presenter);
        DispatchQueue::main().async(  // once the page is in that state, too
            weakly(&presenter, &ModernLibraryPresenter::selectShownLinks));
      })));
  // Runs when either side changes, so a page that arrives in the middle of editing gets the "Done"
  // button too.
  subscriptions_.push_back(
      pageModel()->combineLatest(*editing_).sink(weakly(this, [](ModernLibraryPresenter& presenter, const auto& state) {
        presenter.showButtons(state.first, state.second);
      })));
}

// The page's button for editing starts it and, as "Done", ends it.
void ModernLibraryPresenter::showButtons(const Ref<PageModel>& page, bool isEditing) {
  const auto library = as<Page>(page);
  if (!library) return;
  // Starts from the page's own items each time and changes a copy, so the edit button returns when
  // editing ends.
  auto buttons = library->headerButtonItems();
  for (auto& button : buttons) {
    if (!std::holds_alternative<HeaderButtonItem::Edit>(button.type)) continue;
    if (isEditing) button.type = HeaderButtonItem::Done{};
    // Sends the opposite of the state the button was built for.
    button.handler =
        weakly(this, [isEditing](ModernLibraryPresenter& presenter) { presenter.editing_->send(!isEditing); });
  }
  headerButtonItems()->send(std::move(buttons));
}

std::optional<DeletableExtension<ModernShelf>> ModernLibraryPresenter::deletableExtension() {
  return unfollowing(*graph());
}

std::optional<ReorderingExtension<ModernShelf>> ModernLibraryPresenter::reorderingExtension() {
  const auto identifier = [](const ModernShelf::Item& link) { return link->identifier(); };
  const auto arrange = [identifier](ModernLibraryPresenter& presenter, const ModernShelf&,
                                    const std::vector<ModernShelf::Item>& links) {
    auto items = presenter.links_;
    // Items are ranked by their index in the new order; those not in it share the last rank and
    // keep their order. With A, B, C, D and a new order of C, A, the ranks are 1, 2, 0, 2 and the
    // result is C, A, B, D.
    std::ranges::stable_sort(items, {}, [&](const TabMenu::Item& item) {
      return std::ranges::find(links, item.tab.stringValue(), identifier) - links.begin();
    });
    presenter.menu_->save(items);
  };
  return {{.canReorder = selection_->claims, .didReorder = weakly(this, arrange)}};
}

// A link is identified as its tab: "downloadedEpisodes".
bool ModernLibraryPresenter::isShown(const ModernShelf::Item& link) const {
  // Only a matching menu item marked as not shown hides a link; a link the menu doesn't know
  // counts as shown.
  return std::none_of(links_.begin(), links_.end(), [&](const TabMenu::Item& item) {
    return !item.isShown && item.tab.stringValue() == link->identifier();
  });
}

void ModernLibraryPresenter::setShown(const ModernShelf::Item& link, bool isShown) {
  for (auto& item : links_)
    if (item.tab.stringValue() == link->identifier()) item.isShown = isShown;
  // Hands over a copy, because the subscription to the menu's sections assigns links_ and could do
  // so during the call.
  menu_->save(std::vector(links_));
}

void ModernLibraryPresenter::selectShownLinks() {
  // Editing may have ended before this queued call runs, and selectItem may not have been set.
  if (!editing_->value() || !selection_->selectItem) return;
  // Index paths have to count in the shelves as displayed, so they come from here and not from
  // shelves().
  const auto sections = visibleShelves();
  for (std::size_t section = 0; section < sections.size(); ++section)
    for (std::size_t item = 0; item < sections[section].items.size(); ++item) {
      const auto& link = sections[section].items[item];
      if (selection_->isSelectable(link, sections[section]) && isShown(link))
        selection_->selectItem(IndexPath(NSInteger(item), NSInteger(section)));
    }
}

std::vector<ModernShelf> ModernLibraryPresenter::visibleShelves() const {
  // A link unknown to the menu gets the size of links_ as its place and so sorts last.
  const auto place = [this](const ModernShelf::Item& link) {
    return std::ranges::find(links_, link->identifier(), [](const auto& item) { return item.tab.stringValue(); }) -
           links_.begin();
  };
  // editing_ is still null while the base class's init runs, hence the first test.
  const auto isEditing = editing_ && editing_->value();
  auto visible = shelves();
  for (auto& shelf : visible) {
    if (shelf.itemPresentation.itemKind != ModernShelf::ItemKind::linkListLibrary) continue;
    std::ranges::stable_sort(shelf.items, {}, place);
    // During editing hidden links stay in the list so that they can be selected again.
    if (!isEditing) std::erase_if(shelf.items, [&](const ModernShelf::Item& link) { return !isShown(link); });
  }
  // Comes after the hidden links are removed, so a shelf whose links are all hidden goes as well.
  if (!isEditing) std::erase_if(visible, [](const ModernShelf& shelf) { return shelf.items.empty(); });
  return visible;
}

}
