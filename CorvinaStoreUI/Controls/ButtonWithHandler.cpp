#include "CorvinaStoreUI/Controls/ButtonWithHandler.h"

#include <utility>

#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaStoreUI {
namespace {

class UIButtonActionHandler : public Object {  // belongs to its button
 public:
  void init(TapHandler handler) { handler_ = std::move(handler); }
  void handleAction(UIView* sender) { handler_(*sender); }

 private:
  TapHandler handler_;
};

Ref<UIBarButtonItem> withAction(Ref<UIBarButtonItem> item, std::string title, Ref<UIImage> image, Block handler) {
  item->setPrimaryAction(make<UIAction>(std::move(title), std::move(image), [handler = std::move(handler)](UIAction&) {
    if (handler) handler();
  }));
  return item;
}

}

void setHandler(UIButton& button, TapHandler handler) {
  static const char key = 0;
  constexpr auto event = UIControl::Event::primaryActionTriggered;
  if (const auto old = button.associatedObject(&key)) button.removeTarget(old.get(), event);
  const auto target = handler ? make<UIButtonActionHandler>(std::move(handler)) : nullptr;
  if (target) button.addTarget({target.get(), &UIButtonActionHandler::handleAction}, event);
  button.setAssociatedObject(&key, target);
}

Ref<UIBarButtonItem> barButtonItem(UIBarButtonSystemItem systemItem, Block handler) {
  return withAction(make<UIBarButtonItem>(systemItem), "", nullptr, std::move(handler));
}
Ref<UIBarButtonItem> barButtonItem(Ref<UIImage> image, Block handler) {
  return withAction(make<UIBarButtonItem>(), "", std::move(image), std::move(handler));
}
Ref<UIBarButtonItem> barButtonItem(std::string title, Block handler) {
  return withAction(make<UIBarButtonItem>(), std::move(title), nullptr, std::move(handler));
}

}
