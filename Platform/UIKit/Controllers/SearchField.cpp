/*
 * Puts a magnifying glass at the leading end of a text field and a clear button at the trailing
 * end, and gives the text the room between them. Each of the two gets a square as high as the
 * field, set anew in every layout pass, which also hides the button while there is no text. A
 * plain Down key may move the focus out of the field.
 */
#include "Platform/UIKit/Controllers/SearchField.h"

#include <algorithm>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit {

void SearchField::init(CGRect frame) {
  UITextField::init(frame);
  glass_ = make<UIImageView>(UIImage::systemNamed("magnifyingglass"));
  glass_->setTintColor(UIColor::secondaryLabel());
  glass_->setContentMode(ContentMode::center);
  clearButton_ = UIButton::buttonWithType(UIButton::ButtonType::system);
  clearButton_->setImage(UIImage::systemNamed("xmark.circle.fill"), State::normal);
  clearButton_->setTintColor(UIColor::tertiaryLabel());
  clearButton_->setAccessibilityLabel(systemText("Clear text"));
  clearButton_->setPointerInteractionEnabled(false);  // the text field has an outline of its own
  clearButton_->addTarget({this, &SearchField::clear}, Event::touchUpInside);
  addSubview(glass_);
  addSubview(clearButton_);
}

// Sends editingChanged itself, so that listeners learn of the empty text, and then takes the focus
// back for more typing.
void SearchField::clear() {
  setText("");
  sendActions(Event::editingChanged);
  becomeFirstResponder();
}

// The symbol's size and the button's visibility are set in layoutSubviews, so a new font or text
// needs a layout pass.
void SearchField::invalidateIntrinsicContentSize() {  // with a new text or font
  UITextField::invalidateIntrinsicContentSize();
  setNeedsLayout();
}

void SearchField::layoutSubviews() {
  UITextField::layoutSubviews();
  const auto [width, height] = bounds().size;
  glass_->setPreferredSymbolConfiguration(UIImageSymbolConfiguration::withFont(font()));
  glass_->setFrame(leadingRect({0, 0, height, height}, *this));
  clearButton_->setFrame(leadingRect({width - height, 0, height, height}, *this));
  clearButton_->setHidden(isEmpty());
}

bool SearchField::handle(const KeyPress& press) {
  // With a modifier, or when there are no rows to go to, the key stays with the text field.
  const bool leaves = press.key == Key::down && press.modifiers == 0;
  return (leaves && KeyboardFocus::shared().goToRowsBeside(strong(this))) || UITextField::handle(press);
}

CGRect SearchField::textArea() const {
  constexpr CGFloat gap = 7.5, margin = 8;
  const auto [width, height] = bounds().size;
  // The glass is centred in its square, so it ends half a font size past the middle: height 36 and
  // size 17 give 26.5, and the gap makes 34.
  const auto start = (height + font()->pointSize()) / 2 + gap;  // the glass is as wide as the font is high
  const auto end = width - (isEmpty() ? margin : height);
  return leadingRect({start, 0, std::max<CGFloat>(end - start, 0), height}, *this);
}

}
