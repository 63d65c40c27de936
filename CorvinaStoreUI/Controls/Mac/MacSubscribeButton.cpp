/*
 * Shows whether a podcast is followed by restyling one inner MacButton. configure creates the
 * presenter and gives it this view; states then arrive through update, which settles title, look,
 * menu and touch handling together. Tap targets, size and hit testing are passed on to the inner
 * button, which fills the whole view.
 */
#include "CorvinaStoreUI/Controls/Mac/MacSubscribeButton.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Controls/Mac/MacButton.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {

void MacSubscribeButton::init() {
  // Made before UIView::init(), because overrides such as intrinsicContentSize use the button
  // without a null check.
  actionButton_ = make<MacButton>(MacButton::Style::rounded, MacButton::Symbol::plus, MacButton::Fill::lightKeyColor);
  UIView::init();
  setLayoutMargins({});
  addSubview(actionButton_);
}

void MacSubscribeButton::configure(const OfferDisplayProperties& displayProperties, const Ref<Action>& buttonAction,
                                   Ref<UIMenu> menu) {
  const auto* root = AppServices::shared();
  if (!root) fatalError("A follow button needs the app's services");
  // For other kinds the earlier menu and presenter stay in place.
  if (displayProperties.kind != OfferDisplayProperties::Kind::podcast) return;
  // The menu has to be set before the presenter gets its view, as update looks at menu() to decide
  // whether a followed button can be tapped.
  actionButton_->setMenu(std::move(menu));
  presenter_ = make<PodcastOfferButtonPresenter>(displayProperties, buttonAction,
                                                 root->libraryDataProvider->showStateController());
  UIView::performWithoutAnimation([&] {
    setHidden(false);
    // The view owns the presenter, so a strong reference back would keep both alive for good.
    presenter_->setView(weak(this));
  });
  invalidateIntrinsicContentSize();
}

void MacSubscribeButton::update(PodcastOfferState state) {
  using Kind = PodcastOfferState::Kind;
  const auto show = [&](std::optional<std::string> title, MacButton::Style style, MacButton::Glyph glyph,
                        const std::string& name) {
    // The title is copied here and for the label, and moved only into setTitle, after its last
    // other use.
    addableTitle_ = title;
    actionButton_->setAccessibilityLabel(title ? title : localizedString("PRODUCT_FOLLOWING"));
    actionButton_->setTitle(std::move(title), UIControl::State::normal);
    actionButton_->setStyle(style, std::move(glyph), MacButton::Fill::lightKeyColor);
    actionButton_->setAccessibilityIdentifier("corvina.showHeader.followButton[state=" + name + "]");
  };
  // A state in progress matches neither this test nor the next, so title and style stay as they
  // were.
  if (state.kind == Kind::notFollowing)
    show(std::move(state.title), MacButton::Style::rounded, MacButton::Symbol::plus, "notFollowing");
  if (state.kind == Kind::following)
    show({}, MacButton::Style::round,
         UIImage::systemNamed("checkmark",
                              {.pointSize = 13, .weight = UIFontWeight::bold, .scale = UIImageSymbolScale::large}),
         "following");
  const bool opensMenu = state.kind == Kind::following && actionButton_->menu();
  actionButton_->setShowsMenuAsPrimaryAction(opensMenu);
  actionButton_->setContextMenuInteractionEnabled(opensMenu);
  setUserInteractionEnabled(state.kind == Kind::notFollowing || opensMenu);  // one request is enough
  invalidateIntrinsicContentSize();
  // The handler runs from a copy, so it may replace itself while it is running.
  if (const auto handler = visibilityChangeHandler_) handler();
}

void MacSubscribeButton::addButtonTapped(TargetAction action) {
  actionButton_->addTarget(std::move(action), UIControl::Event::touchUpInside);
}
void MacSubscribeButton::removeAllActions(const Object* target) {
  actionButton_->removeTarget(target, UIControl::Event::touchUpInside);
}
void MacSubscribeButton::perform(Ref<Action> action, Any sender) {
  runAction(std::move(action), std::move(sender), *this);
}

void MacSubscribeButton::layoutSubviews() {
  UIView::layoutSubviews();
  actionButton_->setFrame(bounds());
}
CGSize MacSubscribeButton::intrinsicContentSize() const { return actionButton_->intrinsicContentSize(); }
bool MacSubscribeButton::pointInside(CGPoint point, UIEvent* event) const {
  return actionButton_->pointInside(point, event);
}

}
