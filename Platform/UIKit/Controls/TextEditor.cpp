/*
 * Edits a text whose places are counted in UTF-16 units. Typing, deleting and pasting end in
 * replace, which asks shouldChange, remembers the old state, changes the text, moves the caret and
 * then calls didChange. The selection is a fixed anchor and a moving caret, from which moveCaret
 * works out the range. What an input method offers stays apart in undecided_ until it is inserted,
 * and the methods for showing mix it in. Undo and redo are two lists of whole texts with their
 * selections.
 */
#include "Platform/UIKit/Controls/TextEditor.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"

namespace CorvinaKit {

namespace {

bool isCommandPress(const KeyPress& press) { return press.modifiers & (KeyModifiers::command | KeyModifiers::control); }
bool goesByWord(const KeyPress& press) { return isCommandPress(press) || press.modifiers & KeyModifiers::alternate; }

// Judges by the first code point, so an accent behind a letter changes nothing; the character must
// not be empty. Whatever is neither white space nor in these ranges belongs to a word, digits and
// the underscore included.
bool belongsToWord(const std::string& character) {
  const auto first = codePoints(character).front();
  const auto isIn = [&](char32_t least, char32_t greatest) { return first >= least && first <= greatest; };
  const bool isSign = isIn('!', '/') || isIn(':', '@') || isIn('[', '^') || first == '`' || isIn('{', '~') ||
                      isIn(U'\u2010', U'\u205e') || isIn(U'\u3001', U'\u303f');
  return !isWhitespace(first) && !isSign;
}

}

bool isShiftHeld() { return InputDispatcher::shared().modifiers() & KeyModifiers::shift; }

TextEditor* UIKeyInput::editor() { return nullptr; }
CGRect UIKeyInput::caretRect() const { return {}; }

// The text

bool TextEditor::replace(NSRange range, const std::string& replacement) {
  if (isReadOnly || (shouldChange && !shouldChange(range, replacement))) return false;
  // Has to come before the change, since it stores text_ and the selection as they are now.
  remember(range, replacement);
  text_ = replacing(text_, range, replacement);
  moveCaret(std::clamp<NSInteger>(range.location, 0, utf16Length(text_)) + utf16Length(replacement), false);
  if (didChange) didChange();
  return true;
}

void TextEditor::insertText(const std::string& inserted) { replace(selectedRange_, inserted); }

void TextEditor::deleteBackward() { handle({Key::backspace}); }

// Calls neither shouldChange nor didChange. The history goes only if the text differs, for its
// moments belong to the old one; setting an equal text just moves the caret to the end.
void TextEditor::setText(std::string text) {
  if (text != text_) {
    before_.clear();
    undone_.clear();
  }
  text_ = std::move(text);
  moveCaret(utf16Length(text_), false);
}

// The selection

void TextEditor::select(NSRange range) {
  auto length = utf16Length(text_);
  // A unit in the middle of a character goes back to its start, so that a selection never splits
  // one.
  auto boundary = [&](NSInteger unit) {
    return unit >= length ? length : characterRange(text_, std::max<NSInteger>(0, unit)).location;
  };
  auto start = boundary(range.location);
  // The end is added up only for a length below that of the text, because location plus NSNotFound
  // could overflow. Longer ones mean up to the end.
  auto end = range.length <= 0 ? start : boundary(range.length < length ? range.end() : length);
  // The first move sets the anchor at the start, the second takes the caret to the end; didMove is
  // called for both.
  moveCaret(start, false);
  if (end > start) moveCaret(end, true);
}

// The end opposite the anchor: with the anchor at 4 and units 2 to 4 selected, it is 2.
NSInteger TextEditor::caret() const {
  return anchor_ == selectedRange_.end() ? selectedRange_.location : selectedRange_.end();
}

// Drops what an input method offers, as that belonged to the old place. When extending, the anchor
// stays: anchor 4 and a move to 2 give location 2, length 2.
void TextEditor::moveCaret(NSInteger to, bool extendsSelection) {
  undecided_.clear();
  if (!extendsSelection) anchor_ = to;
  selectedRange_ = {std::min(anchor_, to), std::abs(to - anchor_)};
  if (didMove) didMove();
}

void TextEditor::press(NSInteger at, int tapCount) {
  if (tapCount == 1) return moveCaret(at, false);
  if (tapCount > 2 || isSecret) return select({0, NSNotFound});  // not even where a secret has its words
  // An empty range, as at the end of the text, is no word and stops the search to the right.
  const auto isWord = [&](NSInteger unit) {
    const auto range = characterRange(text_, unit);
    return range.length > 0 && belongsToWord(substring(text_, range));
  };
  // The search to the left begins one character earlier, so a double tap on the space in "one two"
  // still takes "one".
  auto start = at, end = at;
  while (isWord(end)) end = next(end, 1, false);
  while (start > 0 && isWord(next(start, -1, false))) start = next(start, -1, false);
  select({start, end - start});
}

// The end of the character there, or of the word.
NSInteger TextEditor::next(NSInteger from, int direction, bool byWord) const {
  // Before the start there is an empty range at 0, so going back from 0 stays at 0.
  const auto character = [&](NSInteger at) {
    if (direction > 0) return characterRange(text_, at);
    return at > 0 ? characterRange(text_, at - 1) : NSRange();
  };
  const auto behind = [&](NSRange range) { return direction > 0 ? range.end() : range.location; };
  if (!byWord) return behind(character(from));
  // Passes signs and spaces first, then one word, and stops behind it. Back from the end of "one,
  // two-three", at 14, this gives 9 and then 5.
  for (bool isInWord = false;;) {
    const auto range = character(from);
    if (range.length == 0) return from;
    const bool belongs = belongsToWord(substring(text_, range));
    if (isInWord && !belongs) return from;
    isInWord = belongs;
    from = behind(range);
  }
}

// Keys

bool TextEditor::handle(const KeyPress& press) {
  // Has to go before the caret is used below: a key acts on the text proper, not on what is merely
  // offered.
  if (!undecided_.empty()) setUndecided("");
  if (press.key == Key::text && isCommandPress(press))
    return handleCommand(press.text, press.modifiers & KeyModifiers::shift);
  const bool extends = press.modifiers & KeyModifiers::shift;
  const bool isSideways = press.key == Key::left || press.key == Key::right;
  if (isSideways && press.modifiers & KeyModifiers::alternate) return false;  // from page to page, as in a browser
  // Without editing, a key only gets past here to extend a selection; for the others false tells
  // the caller that they are still free. Commands were handled above, so copying works.
  if (isReadOnly && !(extends && selectedRange_.length > 0)) return false;
  // A plain arrow only leaves the selection, at the arrow's own side, while one that goes by word
  // sets out from the caret.
  const bool collapses = selectedRange_.length > 0 && !extends && !goesByWord(press);
  const auto remove = [&](int direction) {
    // A selection is removed whole, whatever the direction. At the edge of the text the range is
    // empty and shouldChange isn't asked.
    auto range = selectedRange_;
    if (range.length == 0) {
      const auto end = next(caret(), direction, goesByWord(press));
      range = {std::min(caret(), end), std::abs(end - caret())};
    }
    if (range.length > 0) replace(range, "");
  };
  switch (press.key) {
    case Key::text:
      if (isReadOnly) return false;
      insertText(press.text);
      return true;
    case Key::backspace:
      remove(-1);
      return true;
    case Key::delete_:
      remove(1);
      return true;
    case Key::left:
      moveCaret(collapses ? selectedRange_.location : next(caret(), -1, goesByWord(press)), extends);
      return true;
    case Key::right:
      moveCaret(collapses ? selectedRange_.end() : next(caret(), 1, goesByWord(press)), extends);
      return true;
    // The editor knows no lines, so up leads to the start of the whole text and down to its end.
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
    case Key::tab:
    case Key::menu:
      return false;
  }
  return false;
}

// Selecting and copying stand before the check for read-only since they leave the text alone; the
// other commands come after it.
bool TextEditor::handleCommand(const std::string& letter, bool withShift) {
  if (letter == "a") {
    select({0, NSNotFound});
  } else if (letter == "c") {
    copy();
  } else if (isReadOnly) {
    return false;
  } else if (letter == "x") {
    copy();
    // copy skips a secret, so cutting one would lose it without a copy on the pasteboard.
    if (!isSecret && selectedRange_.length > 0) replace(selectedRange_, "");
  } else if (letter == "v") {
    paste();
  } else if (letter == "z" && !withShift) {
    // Undo and redo are one method with the lists exchanged: a moment leaves one and the present
    // state joins the other.
    restoreLast(before_, undone_);
  } else if (letter == "z" || letter == "y") {
    restoreLast(undone_, before_);
  } else {
    return false;
  }
  return true;
}

void TextEditor::copy() const {
  if (selectedRange_.length > 0 && !isSecret) UIPasteboard::general().setString(substring(text_, selectedRange_));
}

void TextEditor::paste() {
  if (const auto pasted = UIPasteboard::general().string()) insertPasted(*pasted);
}

void TextEditor::insertPasted(std::string text) {
  const auto isBreak = [](char c) { return c == '\n' || c == '\r'; };
  // Breaks at both ends go. Those inside become spaces, or vanish from a secret: "one\ntwo\n"
  // gives "one two" or "onetwo".
  if (isSingleLine) {
    while (!text.empty() && isBreak(text.back())) text.pop_back();
    text.erase(text.begin(), std::find_if_not(text.begin(), text.end(), isBreak));
    if (isSecret) std::erase_if(text, isBreak);
    std::replace_if(text.begin(), text.end(), isBreak, ' ');
  }
  insertText(text);
}

// Undo

// The letters of a word go together.
void TextEditor::remember(NSRange range, const std::string& replacement) {
  constexpr std::size_t limit = 100;
  const auto typed = characterRange(replacement, 0);
  const bool isLetter = typed.length > 0 && typed.length == utf16Length(replacement);
  // Holds when a single word character lands just where the last typed one ended, with nothing
  // selected. After "one" the space stores a moment, but the letters of "two" go on from it, so
  // one undo takes back " two".
  const bool goesOn = isLetter && range == NSRange{typedUpTo_, 0} && belongsToWord(replacement);
  typedUpTo_ = isLetter ? range.location + typed.length : NSNotFound;
  // What could be redone followed from a text that is now being changed.
  undone_.clear();
  if (goesOn) return;
  if (before_.size() == limit) before_.erase(before_.begin());
  before_.push_back({text_, selectedRange_});
}

void TextEditor::restoreLast(std::vector<Moment>& from, std::vector<Moment>& to) {
  if (from.empty()) return;
  // A copy, as pop_back destroys the element. If shouldChange refuses, both lists stay as they
  // are.
  const auto moment = from.back();
  if (shouldChange && !shouldChange({0, utf16Length(text_)}, moment.text)) return;
  from.pop_back();
  to.push_back({text_, selectedRange_});
  // Makes the next letter store a moment of its own, even where the last one was typed.
  typedUpTo_ = NSNotFound;
  text_ = moment.text;
  select(moment.selection);
  if (didChange) didChange();
}

// What an input method offers

void TextEditor::setUndecided(std::string text, NSInteger caret) {
  if (isReadOnly || isSecret || (text.empty() && undecided_.empty())) return;
  // Takes the selection away as typing would. It must precede the assignment below, because
  // replace moves the caret and that clears undecided_.
  if (!text.empty() && selectedRange_.length > 0) replace(selectedRange_, "");
  undecided_ = std::move(text);
  undecidedCaret_ = std::clamp<NSInteger>(caret, 0, utf16Length(undecided_));
  if (didMove) didMove();
}

// One for all editors, and never destroyed, so it can still be called while other statics are
// being torn down.
static Block& inputMethod() {
  static auto& shared = *new Block;
  return shared;
}
void TextEditor::setInputMethod(Block finish) { inputMethod() = std::move(finish); }

// The input method has the first chance to settle its text; what is then still undecided is
// dropped.
void TextEditor::finish() {
  if (!undecided_.empty() && inputMethod()) inputMethod()();
  setUndecided("");
}

NSRange TextEditor::undecidedRange() const { return {selectedRange_.location, utf16Length(undecided_)}; }

std::string TextEditor::shownText() const {
  return undecided_.empty() ? text_ : replacing(text_, {selectedRange_.location, 0}, undecided_);
}

NSInteger TextEditor::shownCaret() const {
  return undecided_.empty() ? caret() : selectedRange_.location + undecidedCaret_;
}

NSRange TextEditor::shownSelection() const { return undecided_.empty() ? selectedRange_ : NSRange{shownCaret(), 0}; }

// Drawing

KeyPress inReadingOrder(KeyPress press, const TextLayout& layout, NSInteger caret) {
  if (press.key != Key::left && press.key != Key::right) return press;
  // handle takes left as back and right as forward in the text, so the keys change places where
  // the text runs the other way.
  if (layout.direction(caret) == UIUserInterfaceLayoutDirection::rightToLeft)
    press.key = press.key == Key::left ? Key::right : Key::left;
  return press;
}

void drawSelection(CGContext& context, const TextLayout& layout, NSRange selected, CGPoint origin,
                   const Ref<UIColor>& color) {
  const auto caret = layout.caretRect(selected.location).insetBy(-caretWidth / 2, 0);  // between two letters
  auto areas = selected.length > 0 ? layout.enclosingRects(selected) : std::vector{caret};
  context.saveGState();
  // A range is tinted at a quarter of the opacity, to leave its letters readable, while the caret
  // gets the full colour.
  context.setFillColor((selected.length > 0 ? color->withAlphaComponent(0.25) : color)->cgColor());
  for (const auto& area : areas) context.fill(area.offsetBy(origin.x, origin.y));
  context.restoreGState();
}

void drawUnderline(CGContext& context, const TextLayout& layout, NSRange range, CGPoint origin,
                   const Ref<UIColor>& color) {
  context.saveGState();
  context.setFillColor(color->cgColor());
  for (const auto& area : layout.enclosingRects(range))
    context.fill({origin.x + area.minX(), origin.y + area.maxY() - 1, area.width(), 1});
  context.restoreGState();
}

}
