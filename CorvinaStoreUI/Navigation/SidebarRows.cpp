/*
 * Turns an outline item of the sidebar into a configured collection view cell. The provider from
 * makeSidebarRows picks a registration by the kind of content the item holds, and the function
 * behind that registration fills the cell in. Group headers are configured once per dequeue, while
 * tabs and actions install an update handler that redraws them from the cell's state, so editing
 * or selection recolours them without a new dequeue. Accessories are set outside those handlers
 * and carry their own rule for when they are displayed.
 */
#include "CorvinaStoreUI/Navigation/SidebarRows.h"

#include <utility>
#include <vector>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelUI/Automation.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using AccessoryKind = UICellAccessory::Kind;
using Displayed = UICellAccessory::DisplayedState;

std::string automationName(TabMenu::Group group) {
  switch (group) {
    case TabMenu::Group::main:
      return "group.haldenCorvina";
    case TabMenu::Group::library:
      return "group.library";
    case TabMenu::Group::stations:
      return "group.stations";
  }
  // The switch has no default, which lets a compiler warn about a group without a name; a value
  // outside the three cases ends up here with an empty string.
  return {};
}

void fitToColumn(UIListContentConfiguration& content, const UITraitCollection& traits) {
  if (!isMac(traits)) return;  // there it is narrow
  // Eight on each side replaces the default margins, and the next line keeps the margins of the
  // superview from widening them again.
  content.directionalLayoutMargins.leading = content.directionalLayoutMargins.trailing = 8;
  content.axesPreservingSuperviewLayoutMargins = UIListContentConfiguration::Axes::none;
}

void showGroup(SidebarHeaderCell& cell, const IndexPath&, const OutlineItem& item) {
  const auto* group = std::get_if<TabMenu::Group>(&item.content);
  if (!group) return;
  auto content = cell.defaultContentConfiguration();
  content.text = TabMenu::title(*group);
  fitToColumn(content, cell.traitCollection());
  cell.setContentConfiguration(content);
  cell.setBackgroundConfiguration(UIBackgroundConfiguration::listSidebarHeader());

  std::vector<UICellAccessory> accessories;
  // On the Mac the disclosure is still added below but drawn in a clear colour; elsewhere the null
  // tint sets no colour of its own.
  const UICellAccessory::Options options{.tintColor = isMac(cell.traitCollection()) ? UIColor::clear() : nullptr};
  if (*group != TabMenu::Group::main)
    accessories.push_back(
        {.kind = AccessoryKind::outlineDisclosure, .displayed = Displayed::whenNotEditing, .options = options});
  // Called even when the list is empty, as it is for the main group, so that a reused cell doesn't
  // keep the disclosure of another header.
  cell.setAccessories(std::move(accessories));
  setAutomationSemantics(cell,
                         AutomationSemantics::tabBar(automationName(*group)).attribute("collapsed", options.isHidden));
}

// Builds the content from scratch for each state, so nothing of an earlier state has to be undone.
// The item must hold a tab, since the pointer isn't checked here; showTab returns before it
// installs the handler for an item without one.
void drawTab(UICollectionViewCell& cell, const UICellConfigurationState& state, const OutlineItem& item) {
  const auto& tab = *item.tabItem();
  auto content = UIListContentConfiguration::sidebarCell();
  content.text = tab.title;
  fitToColumn(content, cell.traitCollection());
  // A tab that uses its alternate glyph but has none gets no image; it doesn't fall back to the
  // usual glyph.
  if (!tab.usesAlternateGlyph) {
    content.image = tab.glyph.image();
  } else if (tab.alternateGlyph) {
    content.image = tab.alternateGlyph->image();
  }
  if (isMac(cell.traitCollection()) && !state.isFocused && !state.isFilled())
    content.imageProperties.tintColor =
        tab.hasSecondaryTint ? UIColor::secondaryLabel() : Theme::sidebarIconTintColor();
  // Has to follow the tint above so that gray wins: on the Mac, a row that can't be moved first
  // gets its sidebar tint and then turns gray, icon and title alike, while the list is edited.
  if (state.isEditing && !isReorderable(item))
    content.textProperties.color = content.imageProperties.tintColor = UIColor::systemGray();
  cell.setContentConfiguration(content);
  cell.setBackgroundConfiguration(UIBackgroundConfiguration::listSidebarCell());
}

void showTab(UICollectionViewListCell& cell, const IndexPath& indexPath, const OutlineItem& item) {
  const auto* tab = item.tabItem();
  if (!tab) return;
  // The item is captured by value because the handler outlives this call and runs again when the
  // state of the cell changes.
  cell.setConfigurationUpdateHandler(
      [item](UICollectionViewCell& cell, const UICellConfigurationState& state) { drawTab(cell, state, item); });

  std::vector<UICellAccessory> accessories;
  const auto count = episodeCountText(item);
  // These checks add up: a station that can be reordered and is in the library gets the delete,
  // reorder and multiselect controls together while editing.
  if (tab->tab.kind == NavigationTab::Kind::station)
    accessories.push_back({.kind = AccessoryKind::delete_, .displayed = Displayed::whenEditing});
  if (isReorderable(item)) accessories.push_back({.kind = AccessoryKind::reorder, .displayed = Displayed::whenEditing});
  if (isInLibrary(tab->tab))
    accessories.push_back({.kind = AccessoryKind::multiselect, .displayed = Displayed::whenEditing});
  // The count is displayed only while the list isn't edited, so it never competes with the editing
  // controls above.
  if (count && !isMac(cell.traitCollection()))
    accessories.push_back({.kind = AccessoryKind::label, .displayed = Displayed::whenNotEditing, .text = *count});
  cell.setAccessories(std::move(accessories));
  setAutomationSemantics(cell, AutomationSemantics::tabBar(tab->accessibilityIdentifier())
                                   .attribute("index", indexPath.item())
                                   .attribute("section", indexPath.section())
                                   .attribute("isReorderable", isReorderable(item)));
}

void showAction(UICollectionViewListCell& cell, const IndexPath&, const OutlineItem& item) {
  const auto* action = std::get_if<TabMenu::ActionItem>(&item.content);
  if (!action) return;
  cell.setConfigurationUpdateHandler(
      [action = *action](UICollectionViewCell& cell, const UICellConfigurationState& state) {
        auto content = UIListContentConfiguration::sidebarCell().updated(state);
        content.text = action.title;
        content.image = action.glyph.image();
        // In UIKit a null background colour stands for the tint colour, so a row without one is
        // filled with tint, and tinted text would vanish on it; hence white.
        const auto isFilled = !UIBackgroundConfiguration::listSidebarCell().updated(state).backgroundColor;
        content.textProperties.color = isFilled ? UIColor::white() : UIColor::tintColor();
        // Comes last to override white or tint. Unlike tabs, actions turn gray without exception
        // while editing.
        if (state.isEditing) content.textProperties.color = content.imageProperties.tintColor = UIColor::systemGray();
        cell.setContentConfiguration(content);
        cell.setBackgroundConfiguration(UIBackgroundConfiguration::listSidebarCell());
        cell.setAccessibilityIdentifier(action.accessibilityIdentifier);
      });
}

}

// The registrations are made once and copied into the provider, which outlives this function.
// UIKit ties cell reuse to the registration, so making them inside the provider would defeat
// reuse. Tabs and actions share a cell class but need separate registrations, because different
// functions configure them.
SidebarDataSource::CellProvider makeSidebarRows() {
  const UICollectionView::CellRegistration<SidebarHeaderCell, OutlineItem> group(showGroup);
  const UICollectionView::CellRegistration<UICollectionViewListCell, OutlineItem> tab(showTab), action(showAction);
  return [=](UICollectionView& view, const IndexPath& at, const OutlineItem& item) {
    return match<Ref<UICollectionViewCell>>(
        item.content, [&](TabMenu::Group) { return view.dequeueConfiguredReusableCell(group, at, item); },
        [&](const TabMenu::Item&) { return view.dequeueConfiguredReusableCell(tab, at, item); },
        [&](const TabMenu::ActionItem&) { return view.dequeueConfiguredReusableCell(action, at, item); });
  };
}

}
