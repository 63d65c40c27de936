/*
 * Turns the button items of a page into controls, either as items of a navigation bar or as views
 * that a header places itself. Both entry points match on the kind of item and share the helpers
 * for downloads, but differ in glyphs, sizing and in which kinds they accept. Bar items around a
 * custom view go through barItem, which widens their touch area. Either entry point can return
 * null, so callers have to check.
 */
#include "CorvinaStoreUI/Headers/HeaderButtonItems.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/Models.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/BarButtonItems.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/BookmarkNavButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowNavButton.h"
#include "CorvinaStoreUI/Playback/DownloadButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Negative insets enlarge the area: a button 28 points high gains 8 above and 8 below, which makes
// 44.
constexpr UIEdgeInsets reach{-8, -8, -8, -8};  // 44 points square to hit

Ref<UIBarButtonItem> barItem(const Ref<UIView>& button) {
  button->setHitTestInsets(reach);
  return make<UIBarButtonItem>(button);
}

Ref<UIBarButtonItem> glyphButton(const Glyph& glyph, GlyphButtonStyle style, const Ref<Action>& action,
                                 const std::string& name) {
  const auto button = make<GlyphButton>(CGRect{}, glyph, Glyph::Color(), style, GlyphButton::Layout::glyphOnly,
                                        GlyphButton::AutolayoutMode::navBar);
  setAction(*button, action, false);
  // The symbol alone says nothing to VoiceOver, so the action's title becomes the spoken name. The
  // name passed in serves actions without a title.
  button->setAccessibilityLabel(action->title().value_or(name));
  return barItem(button);
}

// None on pages that can't be edited, whatever their document says.
Ref<UIBarButtonItem> editingButton(UIBarButtonSystemItem kind, const Block& handler) {
  return handler ? barButtonItem(kind, handler) : nullptr;
}

// Wraps the settings page in a popover action, so that the glyph button can run it like any other
// action.
Ref<UIBarButtonItem> upNextSettings() {
  const auto settings = make<FlowAction>(FlowPage::prototypeUpNextSettings);
  settings->setPresentationContext(FlowPresentationContext::presentPopover);
  const auto popover = make<PopoverAction>();
  popover->setFlowAction(settings);
  return glyphButton({"gear", 16, UIFontWeight::bold}, GlyphButtonStyle::filledBackground, popover,
                     localizedString("ACTION_SETTINGS"));
}

// Shared by both entry points: the bar uses a ring 2.5 wide and navigation bar sizing, a header a
// ring 2 wide and no constraints.
Ref<DownloadButton> downloadButton(const HeaderButtonItem::Download& download, const Glyph& glyph,
                                   const Glyph& downloadedGlyph, CGFloat lineWidth, GlyphButton::AutolayoutMode mode,
                                   const Ref<BaseObjectGraph>& objectGraph) {
  const CircularProgressStyle ring{.lineWidth = lineWidth, .stopGlyphSize = CGSize{7, 7}, .stopGlyphCornerRadius = 1.5};
  const auto button =
      make<DownloadButton>(DownloadButtonStyle{glyph, ring, downloadedGlyph}, download.data, mode, objectGraph);
  button->setStyle(GlyphButtonStyle::filledBackground);
  return button;
}

Ref<UIBarButtonItem> contextMenu(const HeaderButtonItem::ContextMenu& menu, const Ref<BaseObjectGraph>& objectGraph) {
  const auto button = make<ContextMenuButton>(CGRect{}, Glyph::HeaderButtons::more, menu.model, objectGraph);
  // The button can't be made for a model that has no menu. Returning null here keeps a bar item
  // from being wrapped around nothing.
  if (!button) {
    Loggers::shelfSystem().fault("Error loading context menu, model didn't work: %{public}s", as<Object>(menu.model));
    return nullptr;
  }
  // The constraints below set the size; those derived from the frame, which is empty, would
  // conflict with them.
  button->setTranslatesAutoresizingMaskIntoConstraints(false);
  NSLayoutConstraint::activate(sizeConstraints(*button, GlyphButton::navBarSize));
  return barItem(button);
}

}

// The target matters only to action buttons and the item's handler only to edit and done. The
// object graph goes to the buttons that follow, download, bookmark or open a context menu.
Ref<UIBarButtonItem> makeBarButtonItem(const HeaderButtonItem& item, const Ref<UIResponder>& target,
                                       const Ref<BaseObjectGraph>& objectGraph) {
  using Item = HeaderButtonItem;
  constexpr auto navBar = GlyphButton::AutolayoutMode::navBar;
  return match<Ref<UIBarButtonItem>>(
      item.type, [&](const Item::Edit&) { return editingButton(UIBarButtonSystemItem::edit, item.handler); },
      [&](const Item::Done&) { return editingButton(UIBarButtonSystemItem::done, item.handler); },
      [](const Item::Back&) {
        return glyphButton(Glyph::HeaderButtons::back, GlyphButtonStyle::blurryBackground, make<NavigateBackAction>(),
                           systemText("Back"));
      },
      [](const Item::UpNextSettings&) { return upNextSettings(); },
      [&](const Item::Follow& follow) { return barItem(make<FollowNavButton>(follow.data, objectGraph)); },
      [&](const Item::Download& download) {
        return barItem(downloadButton(download, Glyph::HeaderButtons::download, Glyph::HeaderButtons::downloaded, 2.5,
                                      navBar, objectGraph));
      },
      [&](const Item::Bookmark& bookmark) {
        return barItem(make<BookmarkNavButton>(bookmark.data, objectGraph, navBar));
      },
      [](const Item::TitledMenu& menu) {
        return make<UIBarButtonItem>(menu.title, Ref<UIImage>(), Ref<UIAction>(), menu.menu);
      },
      [](const Item::SortMenu& menu) {
        return make<UIBarButtonItem>(localizedString("SORT_BUTTON"), Ref<UIImage>(), Ref<UIAction>(), menu.menu);
      },
      [&](const Item::ActionButton& button) {
        // As a glyph, the action becomes a round button whose title is only spoken. Otherwise a
        // plain bar item takes its look from the action; its local name hides the helper barItem,
        // which isn't needed there as there is no custom view.
        if (button.asGlyph)
          return glyphButton({"ellipsis"}, GlyphButtonStyle::blurryBackground, button.action,
                             localizedString("AX_CONTEXT_MENU_BUTTON_LABEL"));
        const auto barItem = make<UIBarButtonItem>();
        configure(*barItem, button.action, target);
        return barItem;
      },
      [&](const Item::ContextMenu& menu) { return contextMenu(menu, objectGraph); });
}

// Has no responder to pass on, and so accepts only the kinds that work from their own data and the
// object graph. They are made without constraints, since the header sets their frames.
Ref<UIView> makeStandaloneButton(const HeaderButtonItem& item, const Ref<BaseObjectGraph>& objectGraph) {
  using Item = HeaderButtonItem;
  using Glyphs = Glyph::StandaloneHeaderButtons;
  constexpr auto noConstraints = GlyphButton::AutolayoutMode::noConstraints;
  // Lets null through, because a context menu button may fail to be made. The follow button does
  // not pass through here and keeps its own colour.
  const auto onPlatter = [](const auto& button) -> Ref<UIView> {
    if (button) button->setPlatterFillColor(Theme::tintedPlatterColor());
    return button;
  };
  // The result type is spelled out because the branches return different button types, and one
  // returns a bare nullptr.
  return match<Ref<UIView>>(
      item.type, [&](const Item::Follow& follow) { return make<FollowNavButton>(follow.data, objectGraph); },
      [&](const Item::Download& download) {
        return onPlatter(downloadButton(download, Glyphs::download, Glyphs::downloaded, 2, noConstraints, objectGraph));
      },
      [&](const Item::Bookmark& bookmark) {
        const auto button = make<BookmarkNavButton>(bookmark.data, objectGraph, noConstraints);
        // Replaces the glyphs meant for the bar with those for a header, for both states; setting
        // just one would change the look on saving.
        button->setBookmarkGlyph(Glyphs::bookmark);
        button->setBookmarkedGlyph(Glyphs::bookmarked);
        return onPlatter(button);
      },
      [&](const Item::ContextMenu& menu) {
        // Gets its size through the frame instead of constraints. Null for a model without a menu
        // is returned without a log line, unlike in contextMenu.
        return onPlatter(
            make<ContextMenuButton>(CGRect({}, GlyphButton::navBarSize), Glyphs::more, menu.model, objectGraph));
      },
      [](const auto&) {
        Loggers::shelfSystem().fault("Button of this type is not supported in standard button mode");
        return nullptr;
      });
}

void configure(UIBarButtonItem& item, const Ref<Action>& action, const Ref<UIResponder>& target) {
  // Clears both first, so that an item configured before doesn't keep its old action or menu. With
  // a null action it stays without either.
  item.setPrimaryAction(nullptr);
  item.setMenu(nullptr);
  if (!action) return;
  const auto uiAction = action->createUIAction(target);
  // An action that doesn't prefer a menu becomes the primary action, and nothing more has to be
  // set.
  if (!action->prefersToShowMenu()) return item.setPrimaryAction(uiAction);
  item.setMenu(action->createMenu(target));
  // With a menu there is no primary action to supply the title and image, so they are copied from
  // the one just created.
  item.setTitle(uiAction->title());
  item.setImage(uiAction->image());
}

void setStyledHeaderButtonsGroupName(UINavigationItem& of, const std::optional<std::string>& name) {
  // Goes over both sides of the bar. Items with only a title or a menu have no custom view, and
  // those whose view isn't a styled header button are passed over too.
  for (const auto& items : {of.leftBarButtonItems(), of.rightBarButtonItems()}) {
    for (const auto& item : items)
      if (const auto button = as<StyledHeaderButton>(item->customView())) button->setVevGroupName(name);
  }
}

}
