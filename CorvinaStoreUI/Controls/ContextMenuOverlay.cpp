/*
 * Lays a UIKit button over declarative content and gives it a menu whose elements are fetched at
 * opening time. ContextMenuOverlay asks the provider whether there is a menu before it adds the
 * button; CorvinaContextMenu then makes the button once and hands it a new menu at each update.
 */
#include "CorvinaStoreUI/Controls/ContextMenuOverlay.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr CGFloat leastLength = 44;  // that a finger hits

void CorvinaContextMenuProvider::init(Ref<ExpressibleByJSON> model, Ref<BaseObjectGraph> graph) {
  model_ = std::move(model);
  graph_ = std::move(graph);
}

bool CorvinaContextMenuProvider::hasMenu() const {
  return graph_->inject<EpisodeControllerProtocol>()->hasMenu(model_);
}

Ref<UIMenu> CorvinaContextMenuProvider::contextMenu(const Ref<UIView>& openedFrom) const {
  // Model and graph are captured themselves, so the menu does not need the provider to live on.
  // The view is captured weakly: the button holds the menu and the menu this closure, so a strong
  // reference would be a cycle. If the view is gone, the elements are made with an empty context.
  const auto fill = [model = model_, graph = graph_,
                     from = Weak<UIView>(openedFrom)](const UIDeferredMenuElement::Completion& completion) {
    const auto view = from.lock();
    completion(graph->inject<EpisodeControllerProtocol>()->menuElements(
        model, PresentationSource(view), view ? interactionContext(*view) : InteractionContext()));
  };
  return make<UIMenu>("", std::vector<Ref<UIMenuElement>>{UIDeferredMenuElement::uncached(fill)});
}

std::vector<UIAccessibilityCustomAction> CorvinaContextUIButton::accessibilityCustomActions() const {
  // Held weakly, so that an action kept by an accessibility client does not keep the button alive.
  const auto open = weakly(const_cast<CorvinaContextUIButton*>(this),
                           [](CorvinaContextUIButton& button) { return button.showMenu(); });
  return {{localizedString("AX_CONTEXT_MENU_BUTTON_LABEL"), open}};
}

Ref<CorvinaContextUIButton> CorvinaContextMenu::makeUIView() const {
  const auto button = make<CorvinaContextUIButton>();
  button->setShowsMenuAsPrimaryAction(true);
  button->setAccessibilityLabel(localizedString("AX_CONTEXT_MENU_BUTTON_LABEL"));
  return button;
}
void CorvinaContextMenu::updateUIView(CorvinaContextUIButton& button) const {
  button.setMenu(menuProvider->contextMenu(strong(&button)));
}
std::optional<CGSize> CorvinaContextMenu::sizeThatFits(Vellum::ProposedViewSize proposal, const UIView&) const {
  // A picture of 20 by 20 gets a button of 44 by 44, which reaches 12 beyond it on each side. A
  // dimension without a proposal becomes 44.
  return CGSize{std::max(proposal.width.value_or(0), leastLength), std::max(proposal.height.value_or(0), leastLength)};
}

Vellum::View ContextMenuOverlay::body() const {
  // Without a menu the content is left out as well, not just the button.
  if (!menuProvider->hasMenu()) return {};
  return view().overlay(Vellum::View(CorvinaContextMenu{menuProvider}).padding(padding));
}

}
