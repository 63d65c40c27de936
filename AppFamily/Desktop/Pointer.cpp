/*
 * Finds the view at a place on screen and picks the cursor shape that suits it. Windows are asked
 * in the order the application lists them, and the first hit wins.
 */
#include "AppFamily/Desktop/Pointer.h"

#include <QCursor>
#include <QWindow>

#include "Platform/UIKit/Controls/UIPointerInteraction.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::Desktop {

Ref<UIView> viewAt(CGPoint place) {
  for (auto& window : UIApplication::shared()->windows()) {
    // hitTest gets the place relative to the window, so the window's origin is taken off.
    const auto [x, y] = window->frame().origin;
    if (auto view = window->hitTest({place.x - x, place.y - y}, nullptr)) return view;
  }
  return nullptr;
}

namespace {

Qt::CursorShape shapeAt(CGPoint place) {
  const auto view = viewAt(place);
  if (as<UITextField>(view)) return Qt::IBeamCursor;
  const auto text = as<UITextView>(view);
  // Links come before selectable text, or a link within such text would show the beam.
  if (text && text->hasLink(text->convertFrom(place, nullptr))) return Qt::PointingHandCursor;
  if (text && (text->isSelectable() || text->isEditable())) return Qt::IBeamCursor;
  return UIPointerInteraction::isAnyStyled() ? Qt::PointingHandCursor : Qt::ArrowCursor;
}

}

void showPointer(QWindow& on, CGPoint at) {
  const auto shape = shapeAt(at);
  if (on.cursor().shape() != shape) on.setCursor(shape);
}

}
