/*
 * Turns the description of a header button into a bar item, by its kind. Edit and done run the
 * item's handler, the two menu kinds pass their menu straight on, and the others carry an action,
 * either in a glyph button used as custom view or on the bar item itself through configure. A
 * separate pass names the group of the styled buttons that a navigation item already holds.
 */
#include "CorvinaStoreUI/Controls/HeaderButtonItems.h"

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "CorvinaStoreUI/Controls/BarButtonItems.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaStoreUI {
namespace {

// The action must not be null: its title becomes the spoken label, as the button shows only a
// glyph.
Ref<UIBarButtonItem> glyphButton(const Glyph& glyph, GlyphButtonStyle style, const Ref<Action>& action) {
  const auto button = make<GlyphButton>(CGRect{}, glyph, Glyph::Color(), style, GlyphButton::Layout::glyphOnly,
                                        GlyphButton::AutolayoutMode::navBar);
  setAction(*button, action, false);
  button->setAccessibilityLabel(action->title());
  return make<UIBarButtonItem>(button);
}

// The button gets the popover action, which wraps the flow action that names the page.
Ref<UIBarButtonItem> upNextSettings() {
  const auto settings = make<FlowAction>(FlowPage::prototypeUpNextSettings);
  settings->setPresentationContext(FlowPresentationContext::presentPopover);
  const auto popover = make<PopoverAction>();
  popover->setFlowAction(settings);
  return glyphButton({"gear", 16, UIFontWeight::bold}, GlyphButtonStyle::filledBackground, popover);
}

}

Ref<UIBarButtonItem> makeBarButtonItem(const HeaderButtonItem& item, const Ref<UIResponder>& target,
                                       const Ref<BaseObjectGraph>&) {
  using Item = HeaderButtonItem;
  // The result type is spelled out because the last case returns a bare nullptr; that case takes
  // each kind that has none of its own.
  return match<Ref<UIBarButtonItem>>(
      item.type, [&](const Item::Edit&) { return barButtonItem(UIBarButtonSystemItem::edit, item.handler); },
      [&](const Item::Done&) { return barButtonItem(UIBarButtonSystemItem::done, item.handler); },
      [](const Item::Back&) {
        return glyphButton(Glyph::HeaderButtons::back, GlyphButtonStyle::blurryBackground, make<NavigateBackAction>());
      },
      [](const Item::UpNextSettings&) { return upNextSettings(); },
      [](const Item::TitledMenu& menu) {
        return make<UIBarButtonItem>(menu.title, Ref<UIImage>(), Ref<UIAction>(), menu.menu);
      },
      [](const Item::SortMenu& menu) {
        return make<UIBarButtonItem>(localizedString("SORT_BUTTON"), Ref<UIImage>(), Ref<UIAction>(), menu.menu);
      },
      [&](const Item::ActionButton& button) {
        if (button.asGlyph) return glyphButton({"ellipsis"}, GlyphButtonStyle::blurryBackground, button.action);
        const auto barItem = make<UIBarButtonItem>();
        configure(*barItem, button.action, target);
        return barItem;
      },
      [](const auto&) { return nullptr; });
}

void configure(UIBarButtonItem& item, const Ref<Action>& action, const Ref<UIResponder>& target) {
  // Both are cleared first, so that an item configured again doesn't keep its earlier action or
  // menu; a null action leaves it with neither.
  item.setPrimaryAction(nullptr);
  item.setMenu(nullptr);
  if (!action) return;
  const auto uiAction = action->createUIAction(target);
  if (!action->prefersToShowMenu()) return item.setPrimaryAction(uiAction);
  item.setMenu(action->createMenu(target));
  // An item with a menu gets no primary action to supply these, so they are copied from the one
  // just made.
  item.setTitle(uiAction->title());
  item.setImage(uiAction->image());
}

void setStyledHeaderButtonsGroupName(UINavigationItem& of, const std::optional<std::string>& name) {
  for (const auto& items : {of.leftBarButtonItems(), of.rightBarButtonItems()}) {
    // Items with another kind of custom view are passed over.
    for (const auto& item : items)
      if (const auto button = as<StyledHeaderButton>(item->customView())) button->setVevGroupName(name);
  }
}

}
