// Round "more" buttons that open the menu of the item beside them. It is built anew at each opening.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/StyledHeaderButton.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class UIButton;

namespace KestrelEngine {
class BaseObjectGraph;
class ExpressibleByJSON;
}

namespace CorvinaStoreUI {

class GlyphButton;

// "More" in bars and headers, for one model of the store.
class ContextMenuButton : public UIControl, public StyledHeaderButton, public InteractionContextViewProviding {
 public:
  [[nodiscard]] bool init(CGRect frame, const Glyph& glyph, Ref<ExpressibleByJSON> model,
                          const Ref<BaseObjectGraph>& objectGraph);  // false for a model without a menu
  const Ref<GlyphButton>& button() const { return button_; }

  void setBlurEffect(Ref<UIVisualEffect> effect) override;
  GlyphButtonStyle style() const override;
  void setStyle(GlyphButtonStyle style) override;
  Ref<UIColor> platterFillColor() const override;
  void setPlatterFillColor(Ref<UIColor> color) override;
  std::optional<std::string> vevGroupName() const override;
  void setVevGroupName(std::optional<std::string> name) override;

  void setHighlighted(bool isHighlighted) override;
  Ref<UIContextMenuConfiguration> contextMenuInteraction(UIContextMenuInteraction& interaction,
                                                         CGPoint configurationForMenuAtLocation) override;
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::moreButton; }

 private:
  Ref<EpisodeControllerProtocol> episodeController_{};
  Ref<ExpressibleByJSON> model_{};
  Ref<GlyphButton> button_{};
};

class ContextMenuConfigurationProvider {
 public:
  virtual ~ContextMenuConfigurationProvider() = default;
  virtual Ref<UIContextMenuConfiguration> contextMenuConfiguration(
      const PresentationSource& presentationSource, const InteractionContext& interactionContext) = 0;  // may be none
};

// "More" at the trailing edge of an episode's row, whose cell or presenter knows the menu.
class DynamicContextMenuButton : public UIControl, public AutomationSupportSubcomponentProvider {
 public:
  using UIControl::init;
  void init(CGRect frame) override;
  const Ref<UIButton>& button() const { return button_; }
  void setConfigProvider(Weak<ContextMenuConfigurationProvider> provider) { configProvider_ = std::move(provider); }
  const std::optional<Glyph>& glyph() const { return glyph_; }
  void setGlyph(std::optional<Glyph> glyph);  // none: the button goes

  Ref<UIColor> tintColor() const override;
  void setTintColor(Ref<UIColor> color) override;
  void setHighlighted(bool isHighlighted) override;
  CGSize intrinsicContentSize() const override;
  Ref<UIContextMenuConfiguration> contextMenuInteraction(UIContextMenuInteraction& interaction,
                                                         CGPoint configurationForMenuAtLocation) override;

 private:
  Ref<UIButton> button_{};
  Weak<ContextMenuConfigurationProvider> configProvider_{};
  std::optional<Glyph> glyph_{};
};

}

}
