/*
 * Joins the app's pasteboard to the desktop's clipboard, and marked text to the desktop's separate
 * selection. While a Clipboard lives, the general pasteboard reads and writes through two
 * functions; the destructor puts empty ones in their place. The selection is not joined like that:
 * the caller has to offer it after input that may mark something, and to ask for a paste at a
 * point.
 */
#include "AppFamily/Desktop/Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>

#include "AppFamily/Desktop/Pointer.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Accessibility/AccessibleElement.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/TextEditor.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::Desktop {

namespace {

QClipboard& desktopClipboard() { return *QGuiApplication::clipboard(); }

TextEditor* textInUse() {
  const auto input = as<UIKeyInput>(UIResponder::firstResponder());
  return input ? input->editor() : nullptr;
}

}

Clipboard::Clipboard() {
  UIPasteboard::general().connect(
      []() -> std::optional<std::string> {
        const auto text = desktopClipboard().text();
        // A null text means that the clipboard holds no text at all, which differs from an empty
        // one.
        return text.isNull() ? std::nullopt : std::optional(text.toStdString());
      },
      [](const std::optional<std::string>& text) {
        desktopClipboard().setText(QString::fromStdString(text.value_or("")));
      });
}
Clipboard::~Clipboard() { UIPasteboard::general().connect({}, {}); }

std::optional<std::string> Clipboard::markedText() {
  const auto* editor = textInUse();
  if (!editor || editor->isSecret || editor->selectedRange().length == 0) return std::nullopt;
  return substring(editor->text(), editor->selectedRange());
}

bool Clipboard::marks(const KeyPress& press) {
  const bool isForAll = press.modifiers & KeyModifiers::command && press.text == "a";
  return isForAll || press.modifiers & KeyModifiers::shift;
}

void Clipboard::offerSelection() const {
  if (const auto marked = markedText())
    desktopClipboard().setText(QString::fromStdString(*marked), QClipboard::Selection);
}

void Clipboard::pasteSelection(CGPoint at) const {
  const auto view = viewAt(at);
  if (!view || !isTypedInto(*view)) return;
  // Read before the press, so that nothing the press sets off can change what is pasted.
  const auto text = desktopClipboard().text(QClipboard::Selection);
  InputDispatcher::shared().pressed(at);  // puts the caret there
  InputDispatcher::shared().released(at);
  // Asked for after the press, which may have moved the first responder.
  auto* editor = textInUse();
  if (editor && !text.isEmpty()) editor->insertPasted(text.toStdString());
}

}
