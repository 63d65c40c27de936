// Shows one view with vibrancy on a blurred platter.
#pragma once

#include <optional>
#include <utility>
#include <variant>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIVisualEffect;
class UIVisualEffectView;

namespace CorvinaStoreUI {

struct BlurAndVibrancyViews {
  Ref<UIVisualEffectView> blur{}, vibrancy{};  // the second fills the first
};
// The two views come back already nested, ready to be passed to init.
BlurAndVibrancyViews makeBlurAndVibrancyViews(Ref<UIVisualEffect> blurEffect, Ref<UIVisualEffect> vibrancyEffect);
void setBlurEffect(UIVisualEffectView& of, Ref<UIVisualEffect> effect, bool animated);  // none removes it

// Does the work without knowing the type of the content, which VisualEffectContainerView adds on
// top.
class VisualEffectContainerBase : public UIView {
 public:
  struct Inverted {};  // light in the dark, and dark else
  using InterfaceStyleBehavior = std::variant<UIUserInterfaceStyle, Inverted>;  // unspecified: as around it

  // Has to come before the methods that size or style the container, since those use the content
  // and both effect views unchecked.
  void init(Ref<UIView> content, BlurAndVibrancyViews views);
  const InterfaceStyleBehavior& interfaceStyleBehavior() const { return interfaceStyleBehavior_; }
  // Applies at once and stays in force through later changes of the surroundings.
  void setInterfaceStyleBehavior(InterfaceStyleBehavior behavior);
  const Ref<UIVisualEffectView>& blurView() const { return views_.blur; }
  const Ref<UIVisualEffectView>& vibrancyView() const { return views_.vibrancy; }
  bool usesLabelForBaseline() const { return usesLabelForBaseline_; }  // true: the content's baseline is this view's
  void setUsesLabelForBaseline(bool uses) { usesLabelForBaseline_ = uses; }

  CGSize intrinsicContentSize() const override;  // the content's, with the layout margins around it
  // Lets a change of the content's size, such as a new text, reach whoever lays out this view.
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;
  Ref<UIView> viewForFirstBaselineLayout() override, viewForLastBaselineLayout() override;
  // Inverted depends on the surroundings, so the style is worked out again here and on a move to
  // another window.
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void didMoveToWindow() override;

 protected:
  const Ref<UIView>& contentView() const { return content_; }

 private:
  void applyInterfaceStyleBehavior();

  Ref<UIView> content_{};
  BlurAndVibrancyViews views_{};
  // Unspecified puts no style of its own on the blur view, so the surrounding one passes through.
  InterfaceStyleBehavior interfaceStyleBehavior_ = UIUserInterfaceStyle::unspecified;
  bool usesLabelForBaseline_ = true;
};

template <class Content> class VisualEffectContainerView : public VisualEffectContainerBase {
 public:
  void init(Ref<Content> content, BlurAndVibrancyViews views) {
    VisualEffectContainerBase::init(std::move(content), std::move(views));
  }
  // The static cast holds because the init of this class accepts only a Content, and its name
  // hides the init of the base class.
  Ref<Content> content() const { return std::static_pointer_cast<Content>(contentView()); }
};

}

}
