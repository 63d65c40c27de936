/*
 * Carries text between Qt's input methods and the editor of the first responder. Events enter
 * through handle(): queries are answered from the editor's state, and written text goes through
 * write(). When the editor has to end what is being composed, finish() makes the input method
 * commit, and written_ and echo_ let write() drop the same text if it comes once more. follow()
 * compares the text and caret with those of the last painting, and calls the input method only
 * when one has changed.
 */
#include "AppFamily/Desktop/TextInput.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>
#include <utility>

#include "Platform/Foundation/NSRange.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/TextEditor.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::Desktop {

namespace {

// Null unless the first responder takes keys and has an editor that may be changed, so callers use
// its UIKeyInput and editor without another check.
Ref<UIResponder> typedText() {
  const auto input = as<UIKeyInput>(UIResponder::firstResponder());
  const auto* editor = input ? input->editor() : nullptr;
  return editor && !editor->isReadOnly ? UIResponder::firstResponder() : nullptr;
}

CGRect caretOnScreen(const Ref<UIResponder>& text) {
  const auto view = as<UIView>(text);
  auto caret = view ? view->convertToScreen(as<UIKeyInput>(text)->caretRect()) : CGRect();
  caret.size.width = caretWidth;
  return caret;
}

void answer(QInputMethodQueryEvent& event) {
  const auto text = typedText();
  const auto* editor = text ? as<UIKeyInput>(text)->editor() : nullptr;
  event.setValue(Qt::ImEnabled, editor != nullptr);
  if (!editor) return;
  const auto caret = caretOnScreen(text);
  event.setValue(Qt::ImCursorRectangle, QRectF(caret.minX(), caret.minY(), caret.width(), caret.height()));
  if (editor->isSecret)  // a keyboard on the screen may write it, but none that suggests words gets to know it
    return event.setValue(
        Qt::ImHints, int(Qt::ImhHiddenText | Qt::ImhSensitiveData | Qt::ImhNoPredictiveText | Qt::ImhNoAutoUppercase));
  const auto range = editor->selectedRange();
  const auto content = QString::fromStdString(editor->text());
  // The anchor is the end of the selection where the caret isn't: with 2 to 5 selected and the
  // caret at 5 it is 2, with the caret at 2 it is 5.
  const auto other = editor->caret() == range.end() ? range.location : range.end();
  event.setValue(Qt::ImSurroundingText, content);
  event.setValue(Qt::ImCursorPosition, int(editor->caret()));
  event.setValue(Qt::ImAnchorPosition, int(other));
  event.setValue(Qt::ImCurrentSelection, content.mid(int(range.location), int(range.length)));
}

}

static void commitAll() {
  QGuiApplication::inputMethod()->commit();
  QGuiApplication::inputMethod()->reset();  // else it would go on with that
}

TextInput::TextInput(Block commitAll) : commitAll_(commitAll ? std::move(commitAll) : Desktop::commitAll) {
  TextEditor::setInputMethod([this] { finish(); });
}
// The handler holds a bare pointer to this object, so it must not outlive it.
TextInput::~TextInput() { TextEditor::setInputMethod({}); }

void TextInput::write(const QInputMethodEvent& event) {
  const auto committed = event.commitString().toStdString();
  // Compared before echo_ is cleared below. After finish() has committed "é", one more "é" is
  // dropped, but the next is typed. An event without any text leaves echo_ waiting.
  const bool isEcho = !committed.empty() && committed == echo_;
  if (!committed.empty() || !event.preeditString().isEmpty()) echo_.clear();
  const auto text = typedText();
  if (!text || isEcho || MenuPresenter::shared().isOpen()) return;
  if (!committed.empty()) written_ = committed;
  const auto input = as<UIKeyInput>(text);
  auto& editor = *input->editor();
  // The start counts from the caret: with the caret at 5, a start of -2 and a length of 2, the two
  // units from 3 on go.
  if (event.replacementLength() > 0)
    editor.replace({editor.caret() + event.replacementStart(), event.replacementLength()}, "");
  editor.setUndecided("");
  if (!committed.empty()) input->insertText(committed);
  if (UIResponder::firstResponder() != text) return;  // what was written has led elsewhere
  // Stays NSNotFound if the event names no cursor; of several, the last counts.
  NSInteger caret = NSNotFound;
  for (const auto& each : event.attributes())
    if (each.type == QInputMethodEvent::Cursor) caret = each.start;
  editor.setUndecided(event.preeditString().toStdString(), caret);
}

// written_ is emptied first, so that an older commit isn't taken for an echo if nothing is written
// now. echo_ is set last, since write() clears it.
void TextInput::finish() {
  written_.clear();
  commitAll_();
  echo_ = written_;
}

bool TextInput::handle(QEvent& event) {
  if (event.type() == QEvent::InputMethodQuery) {
    answer(static_cast<QInputMethodQueryEvent&>(event));
  } else if (event.type() == QEvent::InputMethod) {
    write(static_cast<QInputMethodEvent&>(event));
  } else {
    return false;
  }
  event.accept();
  return true;
}

void TextInput::follow() {
  const auto text = typedText();
  const auto caret = text ? caretOnScreen(text) : CGRect();
  auto* methods = QGuiApplication::inputMethod();
  if (text != text_.lock()) {
    methods->reset();
    methods->update(Qt::ImQueryAll);
    text ? methods->show() : methods->hide();
  } else if (caret != caret_) {
    methods->update(Qt::ImQueryInput);
  }
  text_ = text;
  caret_ = caret;
}

void TextInput::showKeyboard(CGPoint at) {
  const auto text = as<UIView>(typedText());
  if (text && text->convertToScreen(text->bounds()).contains(at)) QGuiApplication::inputMethod()->show();
}

}
