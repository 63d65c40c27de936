/*
 * Two controls that draw a "more" button and open a context menu on a plain tap. In both, the
 * visible button is an inner view, while the outer control opens the menu and passes its
 * highlighting inwards. ContextMenuButton is bound to one model and asks the episode controller
 * for the menu; DynamicContextMenuButton asks a weakly held provider, which can be set or replaced
 * at any time after init. Both ask when the menu is requested, so no configuration is stored.
 */
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The control around the button takes the touches, opens the menu and speaks.
void embed(UIControl& control, const Ref<UIView>& button) {
  // A touch on the inner button would otherwise end there and not reach the control that has the
  // menu.
  button->setUserInteractionEnabled(false);
  control.setContextMenuInteractionEnabled(true);
  // Without this the menu would wait for a long press.
  control.setShowsMenuAsPrimaryAction(true);
  control.setAccessibilityElement(true);
  control.setAccessibilityTraits(UIAccessibilityTraits::button);
  control.setAccessibilityLabel(localizedString("AX_CONTEXT_MENU_BUTTON_LABEL"));
}

}

bool ContextMenuButton::init(CGRect frame, const Glyph& glyph, Ref<ExpressibleByJSON> model,
                             const Ref<BaseObjectGraph>& objectGraph) {
  const auto episodeController = objectGraph->inject<EpisodeControllerProtocol>();
  // Asked before anything is stored or built: after false, button_ and episodeController_ are
  // still null, so the methods that forward to them must not be called.
  if (!episodeController->hasMenu(model)) return false;
  episodeController_ = episodeController;
  model_ = std::move(model);
  button_ = make<GlyphButton>(CGRect{}, glyph, Glyph::Color(), GlyphButtonStyle::filledBackground);
  button_->setAccessibilityIdentifier("corvina.contextMenuNavButton");
  UIControl::init(frame);
  constrainFullSizeSubview(*this, button_);
  embed(*this, button_);
  addInteraction(make<UIPointerInteraction>(weak(button_.get())));
  return true;
}

void ContextMenuButton::setBlurEffect(Ref<UIVisualEffect> effect) { button_->setBlurEffect(std::move(effect)); }
GlyphButtonStyle ContextMenuButton::style() const { return button_->style(); }
void ContextMenuButton::setStyle(GlyphButtonStyle style) { button_->setStyle(style); }
Ref<UIColor> ContextMenuButton::platterFillColor() const { return button_->platterFillColor(); }
void ContextMenuButton::setPlatterFillColor(Ref<UIColor> color) { button_->setPlatterFillColor(std::move(color)); }
std::optional<std::string> ContextMenuButton::vevGroupName() const { return button_->vevGroupName(); }
void ContextMenuButton::setVevGroupName(std::optional<std::string> name) { button_->setVevGroupName(std::move(name)); }

void ContextMenuButton::setHighlighted(bool isHighlighted) {
  UIControl::setHighlighted(isHighlighted);
  button_->setHighlighted(isHighlighted);
}

Ref<UIContextMenuConfiguration> ContextMenuButton::contextMenuInteraction(UIContextMenuInteraction&, CGPoint) {
  // The control is both the source of the presentation and the origin of the interaction context,
  // through which the episode controller learns that a "more" button was used.
  return episodeController_->contextMenuConfiguration(model_, {}, PresentationSource(strong(this)),
                                                      interactionContext(*this));
}

void DynamicContextMenuButton::init(CGRect frame) {
  // Made before UIControl::init, and needed by the size, tint and highlight overrides below.
  button_ = make<UIButton>(frame);
  button_->setImage(Glyph::GenericContextMenuButton::more.image(), UIControl::State::normal);
  button_->setTintColor(UIColor::tertiaryLabel());
  button_->imageView()->setContentMode(ContentMode::scaleAspectFit);
  button_->setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::contextualMenu));
  UIControl::init(frame);
  setHasFingerReach(true);
  addConstrainedSubviews(*this, {button_});
  // The button is pinned to the trailing edge and may not pass the leading one. In a control 44
  // wide, a button of 20 leaves 24 free on the leading side, which still belongs to the control.
  NSLayoutConstraint::activate({button_->centerYAnchor().constraintEqualTo(centerYAnchor()),
                                button_->trailingAnchor().constraintEqualTo(trailingAnchor()),
                                button_->leadingAnchor().constraintGreaterThanOrEqualTo(leadingAnchor())});
  embed(*this, button_);
}

// Until this is first called, glyph() is empty although the button shows the "more" image from
// init. An empty glyph hides the inner button but not the control, and leaves the old image set.
void DynamicContextMenuButton::setGlyph(std::optional<Glyph> glyph) {
  glyph_ = std::move(glyph);
  button_->setHidden(!glyph_);
  if (glyph_) button_->setImage(glyph_->image(), UIControl::State::normal);
}

// The tint may be asked for before init has made the button; the control's own answers until then.
// The setter needs the button.
Ref<UIColor> DynamicContextMenuButton::tintColor() const {
  return button_ ? button_->tintColor() : UIControl::tintColor();
}
void DynamicContextMenuButton::setTintColor(Ref<UIColor> color) { button_->setTintColor(std::move(color)); }

void DynamicContextMenuButton::setHighlighted(bool isHighlighted) {
  UIControl::setHighlighted(isHighlighted);
  button_->setHighlighted(isHighlighted);
}

CGSize DynamicContextMenuButton::intrinsicContentSize() const { return button_->intrinsicContentSize(); }
Ref<UIContextMenuConfiguration> DynamicContextMenuButton::contextMenuInteraction(UIContextMenuInteraction&,
                                                                                 CGPoint location) {
  // Locking keeps the provider alive for the whole call. If it is gone or was not set, or if no
  // view controller is found for this control, no menu opens.
  const auto provider = configProvider_.lock();
  const auto controller = PresentationSource(strong(this)).viewController();
  if (!provider || !controller) return nullptr;
  return provider->contextMenuConfiguration(PresentationSource(controller, strong(this), location),
                                            interactionContext(*this));
}

}
