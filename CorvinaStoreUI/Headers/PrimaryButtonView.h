// Rows of a header that lead to the provider of a show: a small picture and a name.
#pragma once

#include <cstdint>
#include <optional>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

class ArtworkView;
class CachingArtworkView;
class ChevronButton;
class LegacyCachingArtworkView;

class ProviderRow : public UIView, public AutomationSupportProductPageProvider {
 public:
  static constexpr CGSize iconSize{22, 22};
  const Ref<ChevronButton>& button() const { return button_; }
  Ref<UIView> viewForFirstBaselineLayout() override, viewForLastBaselineLayout() override;
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override;  // the whole row means the button

 protected:
  void init(const Ref<ArtworkView>& icon);

 private:
  Ref<ChevronButton> button_{};
};

class PrimaryButtonView : public ProviderRow {
 public:
  enum class Style : std::uint8_t { round, roundedRect };
  void init(Style style, const Ref<BaseObjectGraph>& asPartOf);
  const Ref<CachingArtworkView>& icon() const { return icon_; }
  void applyArtwork(const std::optional<ArtworkModel>& artwork);  // none: without picture
  void applyAction(const Ref<Action>& action);  // may be null

 private:
  Ref<CachingArtworkView> icon_{};
};

class LegacyPrimaryButtonView : public ProviderRow {  // its owner fills the parts
 public:
  void init();
  const Ref<LegacyCachingArtworkView>& icon() const { return icon_; }

 private:
  Ref<LegacyCachingArtworkView> icon_{};
};

}

}
