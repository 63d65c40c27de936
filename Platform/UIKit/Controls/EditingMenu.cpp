/*
 * Builds the context menu of a text input from the state of its editor and the pasteboard at the
 * time of the call. Commands that can't do anything now are left out, and the others send their
 * key press to the input, so menu and keyboard share one path. The view must be a UIKeyInput with
 * an editor, as both are used unchecked.
 */
#include "Platform/UIKit/Controls/EditingMenu.h"

#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/TextEditor.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

Ref<UIContextMenuConfiguration> editingMenu(const Ref<UIView>& textInput) {
  const auto& editor = *as<UIKeyInput>(textInput)->editor();
  // A selection counts only while the input has the focus; otherwise there is nothing to cut or
  // copy.
  const auto marked = textInput->isFirstResponder() ? editor.selectedRange().length : 0;
  // A secret text can be pasted into but never copied or cut.
  const bool canWrite = !editor.isReadOnly, canCopy = marked > 0 && !editor.isSecret;
  const struct {
    std::string title, key;
    bool isOfUse = false;
  } commands[] = {{"Cut", "x", canCopy && canWrite},
                  {"Copy", "c", canCopy},
                  {"Paste", "v", canWrite && UIPasteboard::general().string()},
                  {"Select All", "a", canWrite && marked < utf16Length(editor.text())}};
  std::vector<Ref<UIMenuElement>> entries;
  for (const auto& [title, key, isOfUse] : commands) {
    if (!isOfUse) continue;
    const auto pressKey = weakly(textInput.get(), [key = key](UIView& view, UIAction&) {
      // The key is sent only if the input accepts the focus. The action holds the view weakly, so
      // an open menu doesn't keep it alive.
      if (view.becomeFirstResponder()) as<UIKeyInput>(strong(&view))->handle({Key::text, key, KeyModifiers::command});
    });
    entries.push_back(make<UIAction>(systemText(title), pressKey));
  }
  if (entries.empty()) return nullptr;
  return make<UIContextMenuConfiguration>("", nullptr, [menu = make<UIMenu>("", entries)](auto&) { return menu; });
}

}
