#include "Platform/UIKit/Controls/TextEditor.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"

bool TextEditor::replace(NSRange range, const std::string& replacement) {
  if (shouldChange && !shouldChange(range, replacement)) return false;
  text_ = replacing(text_, range, replacement);
  moveCaret(std::clamp<NSInteger>(range.location, 0, utf16Length(text_)) + utf16Length(replacement), false);
  if (didChange) didChange();
  return true;
}

void TextEditor::insertText(const std::string& inserted) { replace(selectedRange_, inserted); }

void TextEditor::deleteBackward() {
  if (selectedRange_.length > 0) {
    replace(selectedRange_, "");
  } else if (selectedRange_.location > 0) {
    replace(characterRange(text_, selectedRange_.location - 1), "");
  }
}

void TextEditor::setText(std::string text) {
  text_ = std::move(text);
  moveCaret(utf16Length(text_), false);
}

void TextEditor::select(NSRange range) {
  auto length = utf16Length(text_);
  auto boundary = [&](NSInteger unit) {
    return unit >= length ? length : characterRange(text_, std::max<NSInteger>(0, unit)).location;
  };
  auto start = boundary(range.location);
  auto end = range.length <= 0 ? start : boundary(range.length < length ? range.end() : length);
  anchor_ = start;
  selectedRange_ = {start, std::max(start, end) - start};
}

NSInteger TextEditor::caret() const {
  return anchor_ == selectedRange_.end() ? selectedRange_.location : selectedRange_.end();
}

void TextEditor::moveCaret(NSInteger to, bool extendsSelection) {
  if (!extendsSelection) anchor_ = to;
  selectedRange_ = {std::min(anchor_, to), std::abs(to - anchor_)};
}

bool TextEditor::handle(const KeyPress& press) {
  bool extends = press.modifiers & KeyModifiers::shift;
  bool isCommand = press.modifiers & (KeyModifiers::command | KeyModifiers::control);
  bool collapses = selectedRange_.length > 0 && !extends;
  switch (press.key) {
    case Key::text:
      if (isCommand) return handleCommand(press.text);
      insertText(press.text);
      return true;
    case Key::backspace:
      deleteBackward();
      return true;
    case Key::delete_:
      if (selectedRange_.length > 0) {
        replace(selectedRange_, "");
      } else if (auto next = characterRange(text_, selectedRange_.location); next.length > 0) {
        replace(next, "");
      }
      return true;
    case Key::left:
      moveCaret(collapses     ? selectedRange_.location
                : caret() > 0 ? characterRange(text_, caret() - 1).location
                              : 0,
                extends);
      return true;
    case Key::right:
      moveCaret(collapses ? selectedRange_.end() : characterRange(text_, caret()).end(), extends);
      return true;
    case Key::up:
    case Key::home:
      moveCaret(0, extends);
      return true;
    case Key::down:
    case Key::end:
      moveCaret(utf16Length(text_), extends);
      return true;
    case Key::enter:
    case Key::escape:
    case Key::pageUp:
    case Key::pageDown:
      return false;
  }
  return false;
}

bool TextEditor::handleCommand(const std::string& letter) {
  if (letter == "a") {
    select({0, NSNotFound});
    return true;
  }
  if (letter == "c" || letter == "x") {
    if (selectedRange_.length == 0 || isSecret) return true;
    UIPasteboard::general().setString(substring(text_, selectedRange_));
    if (letter == "x") replace(selectedRange_, "");
    return true;
  }
  if (letter != "v") return false;
  if (auto pasted = UIPasteboard::general().string()) {
    if (isSingleLine)
      std::replace_if(
          pasted->begin(), pasted->end(), [](char c) { return c == '\n' || c == '\r'; }, ' ');
    insertText(*pasted);
  }
  return true;
}

KeyPress inReadingOrder(KeyPress press, const TextLayout& layout, NSInteger caret) {
  if (press.key != Key::left && press.key != Key::right) return press;
  if (layout.direction(caret) == UIUserInterfaceLayoutDirection::rightToLeft)
    press.key = press.key == Key::left ? Key::right : Key::left;
  return press;
}

void drawSelection(CGContext& context, const TextLayout& layout, NSRange selected, CGPoint origin,
                   const Ref<UIColor>& color) {
  auto caret = layout.caretRect(selected.location);
  caret.size.width = caretWidth;
  auto areas = selected.length > 0 ? layout.enclosingRects(selected) : std::vector{caret};
  context.saveGState();
  context.setFillColor((selected.length > 0 ? color->withAlphaComponent(0.25) : color)->cgColor());
  for (const auto& area : areas) context.fill(area.offsetBy(origin.x, origin.y));
  context.restoreGState();
}
