/*
 * This is the content of menus without their display: elements with a title and an image, actions
 * that run a handler, menus that hold children, and deferred elements that get theirs from a
 * provider when asked.
 */
#include "Platform/UIKit/Controls/UIMenu.h"

#include <utility>

#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit {

std::string UIMenuElement::title() const { return title_; }
void UIMenuElement::setTitle(std::string title) { title_ = std::move(title); }
Ref<UIImage> UIMenuElement::image() const { return image_; }
void UIMenuElement::setImage(Ref<UIImage> image) { image_ = std::move(image); }

void UIAction::init(std::string title, Ref<UIImage> image, Handler handler) {
  UIMenuElement::init();
  setTitle(std::move(title));
  setImage(std::move(image));
  handler_ = std::move(handler);
}
void UIAction::init(std::string title, Handler handler) { init(std::move(title), nullptr, std::move(handler)); }
std::string UIAction::identifier() const { return identifier_; }
void UIAction::setIdentifier(std::string identifier) { identifier_ = std::move(identifier); }
bool UIAction::isDestructive() const { return isDestructive_; }
void UIAction::setDestructive(bool isDestructive) { isDestructive_ = isDestructive; }
bool UIAction::isOn() const { return isOn_; }
void UIAction::setOn(bool isOn) { isOn_ = isOn; }
Ref<Object> UIAction::sender() const { return sender_; }

void UIAction::perform(Ref<Object> sender) {
  if (!handler_) return;
  // The handler may drop the menu that owns this action, and sender_ is still written afterwards.
  auto self = strong(this);
  // The sender is known only while the handler runs. The outer one is put back at the end, so if a
  // handler started by A performs the same action for B, it finds A again afterwards.
  auto outer = std::exchange(sender_, std::move(sender));
  handler_(*this);
  sender_ = std::move(outer);
}

void UIMenu::init(std::string title, std::vector<Ref<UIMenuElement>> children) {
  UIMenuElement::init();
  setTitle(std::move(title));
  children_ = std::move(children);
}
std::vector<Ref<UIMenuElement>> UIMenu::children() const { return children_; }

Ref<UIDeferredMenuElement> UIDeferredMenuElement::uncached(Provider provider) {
  auto element = make<UIDeferredMenuElement>();
  element->provider_ = std::move(provider);
  return element;
}
// The provider is asked at each call and its answer isn't kept here. Without a provider the
// completion is called at once with no elements, so the caller isn't left waiting.
void UIDeferredMenuElement::provide(Completion completion) const {
  if (provider_) {
    provider_(std::move(completion));
  } else {
    completion({});
  }
}

}
