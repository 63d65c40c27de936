/*
 * Shows and edits a single line of text. Keys and touches go to editor_, which holds the text and
 * selection, asks through shouldChange before an edit and reports through didChange and didMove.
 * Drawing and hit testing build a layout of the shown text, which in a secure field is a row of
 * dots; shownIndex and indexAt convert between positions in the two. draw also settles
 * scrollOffset_, on which indexAt and caretRect then rely. The delegate decides whether editing
 * may begin or end and is told when it does.
 */
#include "Platform/UIKit/Controls/UITextField.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/EditingMenu.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

bool UITextFieldDelegate::textFieldShouldBeginEditing(UITextField&) { return true; }
void UITextFieldDelegate::textFieldDidBeginEditing(UITextField&) {}
bool UITextFieldDelegate::textFieldShouldEndEditing(UITextField&) { return true; }
void UITextFieldDelegate::textFieldDidEndEditing(UITextField&) {}
bool UITextFieldDelegate::textFieldShouldChangeCharacters(UITextField&, NSRange, const std::string&) { return true; }

void UITextField::init(CGRect frame) {
  font_ = UIFont::systemFont(17);
  textColor_ = UIColor::label();
  editor_.isSingleLine = true;
  editor_.shouldChange = [this](NSRange range, const std::string& replacement) {
    auto delegate = this->delegate();
    // Without a delegate every change is allowed.
    return !delegate || delegate->textFieldShouldChangeCharacters(*this, range, replacement);
  };
  editor_.didChange = [this] { didEdit(); };
  editor_.didMove = [this] { setNeedsDisplay(); };
  UIControl::init(frame);
  setContextMenuInteractionEnabled(true);
}

void UITextField::didEdit() {
  // Observers and targets may let go of the field, so it holds on to itself until both have been
  // told.
  auto self = strong(this);
  // Once edited, the text counts as set, even if it was nil before or the edit leaves it empty.
  isTextSet_ = true;
  lookDidChange();
  NotificationCenter::defaultCenter().post(UITextFieldTextDidChangeNotification, self);
  sendActions(Event::editingChanged);
}

std::optional<std::string> UITextField::text() const {
  // The editor knows just strings, so isTextSet_ is what tells a nil text from an empty one.
  return isTextSet_ ? std::optional(editor_.text()) : std::nullopt;
}

void UITextField::setText(std::optional<std::string> text) {
  isTextSet_ = text.has_value();
  editor_.setText(std::move(text).value_or(""));
  lookDidChange();
}

NSRange UITextField::selectedRange() const { return editor_.selectedRange(); }

void UITextField::setSelectedRange(NSRange range) { editor_.select(range); }

// Ranges count UTF-16 units, not bytes or characters.
NSRange UITextField::fullRange() const { return {0, utf16Length(editor_.text())}; }

// Editing

bool UITextField::canBecomeFirstResponder() const { return isEnabled(); }

bool UITextField::canResignFirstResponder() const {
  auto delegate = this->delegate();
  // The delegate takes a field it may change, while this question is const, hence the cast.
  return !delegate || delegate->textFieldShouldEndEditing(const_cast<UITextField&>(*this));
}

bool UITextField::becomeFirstResponder() {
  if (isFirstResponder()) return true;
  auto self = strong(this);
  auto delegate = this->delegate();
  // The delegate may itself begin the editing. It is asked again then, but not for ever.
  if (delegate && openQuestions_ < 2) {
    ++openQuestions_;
    // If the delegate calls becomeFirstResponder in here, it is asked a second time; a third call
    // skips the question and begins the editing. The counter must go down again after each answer,
    // or later attempts would go unasked.
    bool isAllowed = delegate->textFieldShouldBeginEditing(*this);
    --openQuestions_;
    // The delegate began the editing itself, and the inner call has already told it so. Going on
    // would report the beginning twice, and its answer no longer matters.
    if (isFirstResponder()) return true;
    if (!isAllowed) return false;
  }
  if (!UIControl::becomeFirstResponder()) return false;
  setNeedsDisplay();
  if (delegate) delegate->textFieldDidBeginEditing(*this);
  return true;
}

bool UITextField::resignFirstResponder() {
  if (!isFirstResponder()) return true;
  auto self = strong(this);
  // The editor finishes while the field is still first responder, and does so even if the
  // superclass then refuses to resign.
  editor_.finish();
  if (!UIControl::resignFirstResponder()) return false;
  setNeedsDisplay();
  if (auto delegate = this->delegate()) delegate->textFieldDidEndEditing(*this);
  return true;
}

void UITextField::insertText(const std::string& text) { editor_.insertText(text); }
void UITextField::deleteBackward() { editor_.deleteBackward(); }

bool UITextField::handle(const KeyPress& press) {
  // A held Return key is taken but does nothing, so one press sends its actions once.
  if (press.key == Key::enter) return press.isRepeated || pressReturn();
  // Which way an arrow key moves depends on the direction of the text around the caret, so the key
  // is translated by the layout as shown before the editor gets it.
  return editor_.handle(inReadingOrder(press, *layout(shownText()), shownIndex(editor_.caret())));
}

bool UITextField::pressReturn() {
  // The key counts as handled though nothing is sent, just as a disabled return key would do
  // nothing.
  if (enablesReturnKeyAutomatically_ && editor_.text().empty()) return true;
  auto self = strong(this);
  sendActions(Event::primaryActionTriggered);
  // Return ends the editing if a target waits for editingDidEndOnExit; otherwise the field stays
  // first responder.
  if (hasActions(Event::editingDidEndOnExit)) {
    sendActions(Event::editingDidEndOnExit);
    resignFirstResponder();
  }
  return true;
}

bool UITextField::beginTracking(UITouch& touch, UIEvent*) {
  // A field not yet edited waits for the end of the touch, so a press that slides off doesn't
  // start editing.
  if (!isFirstResponder()) return true;
  const auto index = indexAt(touch.location(this));
  // With Shift the selection is extended from where it was; otherwise the number of taps goes to
  // the editor.
  isShiftHeld() ? editor_.moveCaret(index, true) : editor_.press(index, touch.tapCount());
  return true;
}

bool UITextField::continueTracking(UITouch& touch, UIEvent*) {
  // Dragging extends the selection after a single press, but leaves alone what a double or triple
  // press did.
  if (isFirstResponder() && touch.tapCount() == 1) editor_.moveCaret(indexAt(touch.location(this)), true);
  return true;
}

void UITextField::endTracking(UITouch* touch, UIEvent* event) {
  if (isFirstResponder() || !touch || !pointInside(touch->location(this), event)) return;
  // The caret is placed before the field becomes first responder, as layout then changes from a
  // cut text to a scrolling one and the touched spot could mean another index.
  editor_.moveCaret(indexAt(touch->location(this)), false);
  becomeFirstResponder();
}

Ref<UIContextMenuConfiguration> UITextField::contextMenuInteraction(UIContextMenuInteraction&, CGPoint) {
  return editingMenu(strong(this));
}

// Look

std::string UITextField::shownText() const {
  if (!isSecureTextEntry_) return editor_.shownText();
  std::string dots;
  // One dot stands for a character as a person sees it, not for a UTF-16 unit.
  for (auto count = characterCount(editor_.text()); count > 0; --count) dots += "•";
  return dots;
}

NSInteger UITextField::shownIndex(NSInteger index) const {
  // Counts the characters before the index: after an emoji of two units, index 2 becomes 1, behind
  // its single dot.
  return isSecureTextEntry_ ? characterCount(substring(editor_.text(), {0, index})) : index;
}

NSInteger UITextField::indexAt(CGPoint location) const {
  // Undoes what draw does to the origin: takes off the margin and adds the scrolled distance. With
  // a single line, the height doesn't matter.
  auto index = layout(shownText())->caretIndex({location.x - textArea().minX() + scrollOffset_, 0});
  if (!isSecureTextEntry_) return index;
  NSInteger unit = 0;
  // Turns a number of dots back into units by stepping over whole characters, so the caret can't
  // land inside one. In a text of a letter, a two-unit emoji and a letter, two dots lead from 0
  // over 1 to 3.
  for (; index > 0; --index) unit = characterRange(editor_.text(), unit).end();
  return unit;
}

CGRect UITextField::caretRect() const {
  const auto caret = layout(shownText())->caretRect(shownIndex(editor_.shownCaret()));
  return caret.offsetBy(textArea().minX() - scrollOffset_, (bounds().height() - font_->lineHeight()) / 2);
}

CGRect UITextField::textArea() const { return borderStyle_ == BorderStyle::bezel ? bounds().insetBy(7, 0) : bounds(); }

Ref<TextLayout> UITextField::layout(const std::string& text) const {
  auto width = textArea().width();
  TextDefaults defaults{.font = font_, .layoutDirection = effectiveUserInterfaceLayoutDirection()};
  NSTextContainer container{{width, 0}, 1, NSLineBreakMode::byTruncatingTail};
  if (isFirstResponder()) container.lineBreakMode = NSLineBreakMode::byClipping;  // it scrolls
  if (adjustsFontSizeToFitWidth_) defaults.minimumScaleFactor = 0.75;  // still readable; then it is cut, or scrolls
  // Made anew at each call from the current font, width and direction, so no stored layout can go
  // stale.
  return make<TextLayout>(text, container, defaults);
}

CGSize UITextField::sizeThatFits(CGSize) const {
  auto width =
      textSize(editor_.text().empty() ? placeholder_.value_or("") : shownText(), {{NSAttributedStringKey::font, font_}})
          .width;
  CGSize padding = borderStyle_ == BorderStyle::bezel ? CGSize{14, 12} : CGSize{};
  // The caret needs room behind the last letter. A bezel adds 14, the two margins of 7 that
  // textArea takes away.
  return {std::ceil(width) + caretWidth + padding.width, std::ceil(font_->lineHeight()) + padding.height};
}

CGSize UITextField::intrinsicContentSize() const { return sizeThatFits({}); }
CGFloat UITextField::firstBaselineFromTop() const { return font_->ascender(); }
CGFloat UITextField::lastBaselineFromBottom() const { return bounds().height() - font_->ascender(); }

// A caret at the very edge is centred on it, so half its width is drawn outside the bounds.
CGRect UITextField::drawnArea() const { return UIView::drawnArea().insetBy(-caretWidth / 2, 0); }

void UITextField::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context || bounds().isEmpty()) return;
  if (borderStyle_ == BorderStyle::bezel) {
    auto outline = CGPath::roundedRect(bounds().insetBy(0.5, 0.5), 6);
    context->setFillColor(UIColor::tertiarySystemBackground()->cgColor());
    context->fill(outline);
    context->stroke(outline, UIColor::separator()->cgColor(), {});
  }

  auto area = textArea();
  auto shown = layout(shownText());
  auto height = font_->lineHeight();
  CGPoint origin{area.minX(), area.minY() + (area.height() - height) / 2};
  const auto loweredBy = [&](const TextLayout& line) {  // a shrunk text keeps its baseline
    // The origin is meant for the full font. With an ascender of 16 and a scale of 0.75, the
    // line's own baseline is 4 too high and it moves down by 4.
    return font_->ascender() * (1 - line.scaleFactor());
  };
  if (shownText().empty()) {
    scrollOffset_ = 0;
    const auto placeholder = layout(placeholder_.value_or(""));
    placeholder->draw(*context, {origin.x, origin.y + loweredBy(*placeholder)}, UIColor::tertiaryLabel());
  }
  auto selected = editor_.shownSelection();
  auto start = shownIndex(selected.location), end = shownIndex(selected.end());
  auto caret = shown->caretRect(shownIndex(editor_.shownCaret())).minX();
  auto room = area.width();
  if (shown->size().width <= room) scrollOffset_ = 0;
  // Scrolls just far enough to show the caret. With room for 200 and the caret at 260, an offset
  // of 0 becomes 60; if the caret then goes back to 30, it becomes 30. The check of room matters,
  // as clamp needs its lower bound not to exceed the upper.
  scrollOffset_ = isFirstResponder() && room > 0 ? std::clamp(scrollOffset_, caret - room, caret) : 0;
  origin.x -= scrollOffset_;
  origin.y += loweredBy(*shown);
  context->saveGState();
  context->clip(area.insetBy(-caretWidth / 2, 0));  // signs and buttons may lie beside it
  // The selection is drawn before the text, so that the letters stay on top of it.
  if (isFirstResponder())
    drawSelection(*context, *shown, {start, end - start}, origin,
                  insertionPointColor_ ? insertionPointColor_ : tintColor());
  drawUnderline(*context, *shown, editor_.undecidedRange(), origin, textColor_);
  shown->draw(*context, origin, textColor_);
  context->restoreGState();
}

// Properties

void UITextField::lookDidChange() {
  setNeedsDisplay();
  invalidateIntrinsicContentSize();
}

Ref<UITextFieldDelegate> UITextField::delegate() const { return delegate_.lock(); }
void UITextField::setDelegate(Weak<UITextFieldDelegate> delegate) { delegate_ = std::move(delegate); }
std::optional<std::string> UITextField::placeholder() const { return placeholder_; }
void UITextField::setPlaceholder(std::optional<std::string> placeholder) {
  placeholder_ = std::move(placeholder);
  lookDidChange();
}
Ref<UIFont> UITextField::font() const { return font_; }
void UITextField::setFont(Ref<UIFont> font) {
  // Null brings back the default font, so the other methods can use font_ without a check.
  font_ = font ? std::move(font) : UIFont::systemFont(17);
  lookDidChange();
}
void UITextField::setTextColor(Ref<UIColor> color) {
  textColor_ = color ? std::move(color) : UIColor::label();
  lookDidChange();
}
void UITextField::setInsertionPointColor(Ref<UIColor> color) {
  insertionPointColor_ = std::move(color);
  lookDidChange();
}
void UITextField::setAdjustsFontSizeToFitWidth(bool adjusts) {
  adjustsFontSizeToFitWidth_ = adjusts;
  lookDidChange();
}
void UITextField::setSecureTextEntry(bool isSecure) {
  isSecureTextEntry_ = isSecure;
  // The field hides the text it draws, but the editor has to know of the secret for itself.
  editor_.isSecret = isSecure;
  lookDidChange();
}
void UITextField::setEnablesReturnKeyAutomatically(bool enables) { enablesReturnKeyAutomatically_ = enables; }
void UITextField::setBorderStyle(BorderStyle style) {
  borderStyle_ = style;
  lookDidChange();
}
NSInteger UITextField::tag() const { return tag_; }
void UITextField::setTag(NSInteger tag) { tag_ = tag; }
UIKeyboardType UITextField::keyboardType() const { return keyboardType_; }
void UITextField::setKeyboardType(UIKeyboardType type) { keyboardType_ = type; }
UIReturnKeyType UITextField::returnKeyType() const { return returnKeyType_; }
void UITextField::setReturnKeyType(UIReturnKeyType type) { returnKeyType_ = type; }
UITextAutocapitalizationType UITextField::autocapitalizationType() const { return autocapitalizationType_; }
void UITextField::setAutocapitalizationType(UITextAutocapitalizationType type) { autocapitalizationType_ = type; }
UITextAutocorrectionType UITextField::autocorrectionType() const { return autocorrectionType_; }
void UITextField::setAutocorrectionType(UITextAutocorrectionType type) { autocorrectionType_ = type; }

}
