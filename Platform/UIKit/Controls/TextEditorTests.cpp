/*
 * Drives one editor with keys, commands and taps and checks its text, selection and history. The
 * helpers of the fixture turn keys and letters into presses for handle, so the tests take the same
 * way as a user's input. Callbacks and the shared pasteboard show what the editor passes on.
 */
#include "Platform/UIKit/Controls/TextEditor.h"

#include <gmock/gmock.h>

#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit {

namespace {
using Modifiers = KeyModifiers;

class TextEditorTest : public testing::Test {
 protected:
  TextEditorTest() { resetUIKit(); }

  void press(std::initializer_list<Key> keys, std::uint32_t modifiers = 0) {
    for (auto key : keys) editor_.handle({key, "", modifiers});
  }
  void command(const std::string& letter) { editor_.handle({Key::text, letter, Modifiers::control}); }
  void type(const std::string& text) { editor_.handle({Key::text, text}); }

  TextEditor editor_;
};

TEST_F(TextEditorTest, movesAndDeletesByWholeCharacters) {
  // The family is one character of 11 units and the accented e one of 2, so two steps lead from 14
  // over 12 to 1.
  editor_.setText("a👨‍👩‍👧‍👦e\u0301");
  press({Key::left, Key::left});
  EXPECT_EQ(editor_.selectedRange(), (NSRange{1, 0}));
  press({Key::delete_});
  EXPECT_EQ(editor_.text(), "ae\u0301");
  // After the first backspace only "a" is left. The second left and the last backspace meet the
  // start and change nothing.
  press({Key::end, Key::backspace, Key::left, Key::left, Key::backspace});
  EXPECT_EQ(editor_.text(), "a");
  // Both ends lie behind the text, whose length is 1, and are brought back to 1.
  editor_.select({5, 7});
  EXPECT_EQ(editor_.selectedRange(), (NSRange{1, 0}));
}

TEST_F(TextEditorTest, selectsFromAnAnchor) {
  editor_.setText("one two");
  press({Key::left, Key::left, Key::left});
  press({Key::left, Key::left}, Modifiers::shift);
  EXPECT_EQ(editor_.selectedRange(), (NSRange{2, 2}));
  // Three steps from 2 cross the anchor at 4 and end at 5, so the selection changes sides.
  press({Key::right, Key::right, Key::right}, Modifiers::shift);
  EXPECT_EQ(editor_.selectedRange(), (NSRange{4, 1}));
  // Only leaves the selection, at its start. That makes 4 the anchor for the next press, which
  // selects "one ".
  press({Key::left});
  EXPECT_EQ(editor_.selectedRange(), (NSRange{4, 0}));
  press({Key::home}, Modifiers::shift);
  type("x");
  EXPECT_EQ(editor_.text(), "xtwo");
}

TEST_F(TextEditorTest, cutsAndPastes) {
  editor_.setText("one\ntwo");
  command("a");
  command("x");
  EXPECT_EQ(editor_.text(), "");
  command("v");
  EXPECT_EQ(editor_.text(), "one\ntwo");
  UIPasteboard::general().setString("one\ntwo\n");
  editor_.isSingleLine = true;
  command("a");
  command("v");
  EXPECT_EQ(editor_.text(), "one two");
  editor_.isSecret = true;
  command("a");
  command("v");
  EXPECT_EQ(editor_.text(), "onetwo");
  // The text is now "onetwopin". Copying it leaves the old lines on the pasteboard, and these
  // replace it.
  type("pin");
  command("a");
  command("c");
  command("v");  // not what is secret
  EXPECT_EQ(editor_.text(), "onetwo");
}

TEST_F(TextEditorTest, asksBeforeAndReportsAfterEachChange) {
  std::vector<std::string> events;
  editor_.setText("ab");
  editor_.shouldChange = [&](NSRange range, const std::string& replacement) {
    events.push_back("ask " + std::to_string(range.location) + "+" + std::to_string(range.length) + replacement);
    return replacement != "no";
  };
  editor_.didChange = [&] { events.push_back(editor_.text()); };
  // The refused text is asked about but never reported, hence two questions in a row below.
  type("no");
  type("c");
  press({Key::backspace});
  EXPECT_THAT(events, testing::ElementsAre("ask 2+0no", "ask 2+0c", "abc", "ask 2+1", "ab"));
}

TEST_F(TextEditorTest, movesDeletesAndMarksByWords) {
  editor_.setText("one, two-three");
  press({Key::left, Key::left}, Modifiers::command);
  EXPECT_EQ(editor_.selectedRange(), (NSRange{5, 0}));
  // Forward, the step stops at 8, behind "two" and before the hyphen.
  press({Key::right}, Modifiers::command | Modifiers::shift);
  EXPECT_EQ(editor_.selectedRange(), (NSRange{5, 3}));
  press({Key::end});
  press({Key::backspace}, Modifiers::command);
  EXPECT_EQ(editor_.text(), "one, two-");
  press({Key::home});
  press({Key::delete_}, Modifiers::alternate);
  EXPECT_EQ(editor_.text(), ", two-");
  editor_.press(4, 2);
  EXPECT_EQ(editor_.selectedRange(), (NSRange{2, 3}));
  editor_.press(4, 3);
  EXPECT_EQ(editor_.selectedRange(), (NSRange{0, 6}));
  editor_.isSecret = true;
  editor_.press(4, 2);
  EXPECT_EQ(editor_.selectedRange(), (NSRange{0, 6}));
}

TEST_F(TextEditorTest, takesBackAWordOrAChangeAtATime) {
  for (auto letter : {"o", "n", "e", " ", "t", "w", "o"}) type(letter);
  press({Key::backspace});
  std::vector<std::string> texts;
  // Three moments were kept: before the first letter, before the space and before the backspace.
  // The fourth undo finds none.
  for (int i = 0; i < 4; ++i) {
    command("z");
    texts.push_back(editor_.text());
  }
  EXPECT_THAT(texts, testing::ElementsAre("one two", "one", "", ""));
  command("y");
  EXPECT_EQ(editor_.text(), "one");
  // Typing drops what could still be redone, so the redo after it does nothing.
  type("!");
  command("y");
  EXPECT_EQ(editor_.text(), "one!");
}

TEST_F(TextEditorTest, whatAnInputMethodOffersIsNoTextYet) {
  int changes = 0;
  editor_.didChange = [&] { ++changes; };
  editor_.setText("ab");
  editor_.select({1, 0});
  editor_.setUndecided("にほ", 1);
  editor_.setUndecided("日本");
  EXPECT_EQ(editor_.text(), "ab");
  EXPECT_EQ(editor_.shownText(), "a日本b");
  // Without a caret of its own the offered text has it at its end: 1 + 2.
  EXPECT_EQ(editor_.shownCaret(), 3);
  EXPECT_EQ(changes, 0);
  // Inserting moves the caret, which clears the offered text, so it isn't shown twice.
  editor_.insertText("日本");
  EXPECT_EQ(editor_.shownText(), "a日本b");
  editor_.setUndecided("x");
  editor_.setUndecided("");
  EXPECT_EQ(editor_.shownText(), "a日本b");
  EXPECT_EQ(changes, 1);
}

TEST_F(TextEditorTest, whatCanOnlyBeReadCanBeCopied) {
  editor_.setText("one two");
  editor_.isReadOnly = true;
  EXPECT_FALSE(editor_.handle({Key::text, " "}));
  EXPECT_FALSE(editor_.handle({Key::down}));
  editor_.press(1, 2);
  command("c");
  // Refused before anything is copied, so the pasteboard keeps "one".
  command("x");
  command("v");
  EXPECT_EQ(editor_.text(), "one two");
  EXPECT_EQ(UIPasteboard::general().string(), "one");
}
}

}
