// Lays an invisible button over declarative content: a tap opens the menu.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit {

class UIMenu;

namespace KestrelEngine {
class BaseObjectGraph;
class ExpressibleByJSON;
}

namespace CorvinaStoreUI {

class ContextMenuProviding {
 public:
  virtual ~ContextMenuProviding() = default;
  virtual bool hasMenu() const = 0;
  virtual Ref<UIMenu> contextMenu(const Ref<UIView>& openedFrom) const = 0;
};

class CorvinaContextMenuProvider : public Object, public ContextMenuProviding {  // of one model of the store
 public:
  void init(Ref<ExpressibleByJSON> model, Ref<BaseObjectGraph> graph);
  bool hasMenu() const override;
  Ref<UIMenu> contextMenu(const Ref<UIView>& openedFrom) const override;  // filled anew at each opening

 private:
  Ref<ExpressibleByJSON> model_{};
  Ref<BaseObjectGraph> graph_{};
};

class CorvinaContextUIButton : public UIButton {
 public:
  std::vector<UIAccessibilityCustomAction> accessibilityCustomActions() const override;  // one, which opens the menu
};

struct CorvinaContextMenu {
  Ref<ContextMenuProviding> menuProvider{};
  Ref<CorvinaContextUIButton> makeUIView() const;
  void updateUIView(CorvinaContextUIButton& button) const;
  std::optional<CGSize> sizeThatFits(Vellum::ProposedViewSize proposal, const UIView& button) const;
};

struct ContextMenuOverlay {  // nothing without a menu
  Ref<ContextMenuProviding> menuProvider{};
  Vellum::EdgeInsets padding{};  // within the content; negative: around it
  std::function<Vellum::View()> view{};
  Vellum::View body() const;
};

}

}
