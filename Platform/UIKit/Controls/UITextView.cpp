/*
 * Shows text that can be scrolled, marked, edited and tapped for links. The text lives in two
 * places: content_ holds what is laid out and drawn, editor_ holds the typing, the caret and the
 * selection. The text setters change content_ and copy its string to the editor, while edits come
 * back through the editor's didMove callback into didEdit. Changes to the content end in
 * contentDidChange, which restyles links and asks for a new drawing and layout. The layout knows
 * nothing of the inset, so points lose it on the way in and rectangles gain it on the way out.
 */
#include "Platform/UIKit/Controls/UITextView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/DataDetector.h"
#include "Platform/UIKit/Controls/EditingMenu.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit {

using TextKey = NSAttributedStringKey;

// Presents one link to accessibility as an element of its own. The text view is looked up at each
// use, because the element can outlive it.
class UITextView::LinkElement : public UIAccessibilityElement {
 public:
  void init(UITextView& view, Link link) {
    UIAccessibilityElement::init(weak<UIView>(&view));
    link_ = std::move(link);
    setAccessibilityElement(true);
    setAccessibilityLabel(view.content_.value().substring(link_.range).string());
  }
  const Link& link() const { return link_; }
  std::optional<CGPath> accessibilityPath() const override {
    const auto view = as<UITextView>(container());
    if (!view) return std::nullopt;
    auto place = CGRect::null();
    // A link broken over lines has several rectangles; their union may take in text beside the
    // link. Starting from the null rectangle keeps the point (0, 0) out of the result.
    for (const auto& part : view->textLayout()->enclosingRects(link_.range)) place = place.united(part);
    return CGPath::rect(view->convertToScreen(place.offsetBy(view->inset_.left, view->inset_.top)));
  }
  bool accessibilityActivate() override {
    if (const auto view = as<UITextView>(container())) view->open(link_);
    // Counts as handled even when the delegate has refused the link.
    return true;
  }

 private:
  Link link_{};
};

// Marks text with a mouse, where a finger would scroll the page.
class UITextView::Marking : public UIGestureRecognizer {
 public:
  void init(UITextView& text) {
    UIGestureRecognizer::init();
    text_ = weak(&text);
  }

 protected:
  void touchesBegan(UITouch& touch, UIEvent&) override {
    const auto text = text_.lock();
    // Window coordinates stay put when the text scrolls under the pointer, so the distance
    // measured later is that of the pointer alone.
    start_ = touch.location(nullptr);
    if (!text || !text->isSelectable() || touch.type() != UITouchType::indirectPointer) return setState(State::failed);
    // A double click or a shift click marks on the way down. A plain click stays undecided until
    // it has been dragged.
    if (touch.tapCount() > 1 || extendsMark()) begin(touch);
  }
  void touchesMoved(UITouch& touch, UIEvent&) override {
    constexpr CGFloat distanceToBegin = 3;
    const auto [x, y] = touch.location(nullptr);
    // From (10, 10) a move to (12, 12) is about 2.8 long and decides nothing, while one to (13,
    // 10) is exactly 3 and begins.
    if (isUndecided() && std::hypot(x - start_.x, y - start_.y) >= distanceToBegin) begin(touch);
    const auto text = text_.lock();
    // After a double click the selection made by the press stays as it is, however the pointer
    // moves.
    if (isUndecided() || !text || touch.tapCount() > 1) return;
    text->editor_.moveCaret(text->caretIndex(touch.location(text.get())), true);
  }
  void touchesEnded(UITouch&, UIEvent&) override { setState(isUndecided() ? State::failed : State::ended); }
  void touchesCancelled(UITouch&, UIEvent&) override { setState(State::cancelled); }

 private:
  void begin(UITouch& touch) {
    setState(State::began);
    const auto text = text_.lock();
    // Must be read before becomeFirstResponder below, after which a shift click into a text
    // without focus would look like one that extends a mark.
    const bool extends = extendsMark();
    // The start can be turned down by the recognizer's own rules and the focus by the view, so
    // both are checked before the selection changes.
    if (state() != State::began || !text || !text->becomeFirstResponder()) return;
    // Uses the place where the button went down, not the present one, so the characters passed
    // before the drag was recognized are marked too.
    const auto index = text->caretIndex(text->convertFrom(start_, nullptr));
    extends ? text->editor_.moveCaret(index, true) : text->editor_.press(index, touch.tapCount());
  }
  bool extendsMark() const {
    const auto text = text_.lock();
    return text && text->isFirstResponder() && isShiftHeld();
  }

  Weak<UITextView> text_{};
  CGPoint start_{};  // in the window
};

bool UITextViewDelegate::textViewShouldInteractWithURL(UITextView&, const URL&, NSRange, UITextItemInteraction) {
  return true;
}

void UITextView::init(CGRect frame) {
  textColor_ = UIColor::label();
  // The callback holds a bare this, so it must not be handed to anything that outlives the view.
  editor_.didMove = [this] { didEdit(); };
  UIScrollView::init(frame);
  tap_ = make<UITapGestureRecognizer>(TargetAction(this, &UITextView::didTap));
  addGestureRecognizer(tap_);
  marking_ = make<Marking>(*this);
  addGestureRecognizer(marking_);
  addInteraction(make<UIContextMenuInteraction>(weak(this)));
}

// Content

void UITextView::contentDidChange() {
  content_.addLook([&](AttributedString& shown) {
    auto add = [&](const std::vector<DetectedLink>& links) {
      for (const auto& link : links) shown.addAttribute(TextKey::link, link.url, link.range);
    };
    // Phone numbers go in first, so a web address replaces them where both claim the same
    // characters. The colour loop comes last and thereby tints detected links as well as those the
    // text came with.
    if (dataDetectorTypes_ & DataDetectorTypes::phoneNumber) add(detectPhoneNumbers(shown.string()));
    if (dataDetectorTypes_ & DataDetectorTypes::link) add(detectWebAddresses(shown.string()));
    for (const auto& run : shown.runs(TextKey::link, shown.fullRange()))
      if (run.value) shown.addAttribute(TextKey::foregroundColor, UIColor::tintColor(), run.range);
  });
  setNeedsDisplay();
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

std::optional<std::string> UITextView::text() const {
  // While some input is undecided, content_ has been given the editor's shown text, so the answer
  // has to come from the editor itself.
  return editor_.undecidedRange().length > 0 ? editor_.text() : content_.text();
}

void UITextView::setText(std::optional<std::string> text) {
  content_.setText(std::move(text));
  // Copied from content_ after its change, so that a range or a caret index means the same in
  // both. If the editor reports a move here, didEdit finds equal strings and stops.
  editor_.setText(content_.value().string());
  contentDidChange();
}

Ref<NSAttributedString> UITextView::attributedText() const { return content_.attributedText(); }

void UITextView::setAttributedText(Ref<NSAttributedString> text) {
  content_.setAttributedText(std::move(text));
  editor_.setText(content_.value().string());
  contentDidChange();
}

Ref<UIFont> UITextView::font() const { return content_.font; }

void UITextView::setFont(Ref<UIFont> font) {
  // Null brings back the default font.
  content_.font = font ? std::move(font) : UIFont::systemFont(17);
  contentDidChange();
}

Ref<UIColor> UITextView::textColor() const { return textColor_; }

void UITextView::setTextColor(Ref<UIColor> color) {
  textColor_ = color ? std::move(color) : UIColor::label();
  // The colour is handed over at drawing time and changes no measure, so no new layout is needed.
  setNeedsDisplay();
}

void UITextView::setTextAlignment(NSTextAlignment alignment) {
  content_.alignment = alignment;
  contentDidChange();
}

void UITextView::setDataDetectorTypes(std::uint32_t types) {
  dataDetectorTypes_ = types;
  contentDidChange();
}

// Layout

NSTextContainer UITextView::containerFor(CGFloat width) const {
  auto container = container_;
  auto sides = inset_.left + inset_.right;
  // Zero stands for no limit, in both directions. A positive width eaten up by the insets must
  // therefore not reach zero: 10 with sides of 12 becomes 1, not one endless line.
  container.size = {width > 0 ? std::max(1.0, width - sides) : 0, 0};
  return container;
}

NSTextContainer UITextView::textContainer() const { return containerFor(bounds().width()); }

void UITextView::setTextContainer(NSTextContainer container) {
  container_ = container;
  contentDidChange();
}

void UITextView::setTextContainerInset(UIEdgeInsets inset) {
  inset_ = inset;
  contentDidChange();
}

// Takes the width from the present bounds at each call, so a caller that has just set the frame
// gets matching lines without waiting for layoutSubviews.
Ref<TextLayout> UITextView::textLayout() const { return content_.layout(textContainer(), *this); }

TextContent::Fitting UITextView::fitting(CGFloat width) const {
  // The insets come off the width before measuring and go back onto the result, so callers deal in
  // sizes of the whole view.
  auto fitting = content_.fitting(containerFor(width), *this);
  fitting.size.width += inset_.left + inset_.right;
  fitting.size.height += inset_.top + inset_.bottom;
  fitting.firstBaselineFromTop += inset_.top;
  fitting.lastBaselineFromBottom += inset_.bottom;
  return fitting;
}

CGSize UITextView::sizeThatFits(CGSize size) const {
  // Kept for the two baseline methods, which take no width and answer for the one measured last.
  measuredWidth_ = size.width;
  return fitting(size.width).size;
}

CGSize UITextView::intrinsicContentSize() const {
  // A scrolling text fits any frame and so claims no size. Otherwise the size is that of lines
  // broken only where the text breaks them itself.
  return isScrollEnabled() ? CGSize{noIntrinsicMetric, noIntrinsicMetric} : fitting(0).size;
}

CGFloat UITextView::firstBaselineFromTop() const { return fitting(measuredWidth_).firstBaselineFromTop; }
CGFloat UITextView::lastBaselineFromBottom() const { return fitting(measuredWidth_).lastBaselineFromBottom; }

void UITextView::layoutSubviews() {
  UIScrollView::layoutSubviews();
  // The exchange stores the new size and hands back the old one, so this is true once for each
  // change.
  const bool hasNewSize = std::exchange(lastSize_, bounds().size) != bounds().size;
  if (hasNewSize && isEditable_ && isFirstResponder())  // once the views around it have theirs, too
    RunLoop::main().perform(weakly(this, &UITextView::showCaret));
  auto caret = textLayout()->caretRect(NSNotFound);  // may stand below the last line
  setContentSize({bounds().width(), std::max(textLayout()->size().height, caret.maxY()) + inset_.top + inset_.bottom});
}

// A negative inset enlarges the area, to cover strokes that reach past the bounds.
CGRect UITextView::drawnArea() const { return UIScrollView::drawnArea().insetBy(-letterReach, -letterReach); }

void UITextView::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context || bounds().isEmpty()) return;
  CGPoint origin{inset_.left, inset_.top};
  auto layout = textLayout();
  // Read-only text shows a selection but no bare caret. It is painted before the text, so the
  // letters stay on top.
  if (isFirstResponder() && (isEditable_ || editor_.selectedRange().length > 0))
    drawSelection(*context, *layout, editor_.shownSelection(), origin, tintColor());
  drawUnderline(*context, *layout, editor_.undecidedRange(), origin, textColor_);
  layout->draw(*context, origin, textColor_);
}

// Links and editing

bool UITextView::isSelectable() const { return isSelectable_; }
void UITextView::setSelectable(bool isSelectable) { isSelectable_ = isSelectable; }
bool UITextView::isEditable() const { return isEditable_; }
void UITextView::setEditable(bool isEditable) {
  isEditable_ = isEditable;
  editor_.isReadOnly = !isEditable;
}

std::vector<UITextView::Link> UITextView::links() const {
  std::vector<Link> links;
  // Without links here, taps, link menus and accessibility elements all go quiet at once.
  if (!isSelectable_) return links;
  for (const auto& run : content_.value().runs(TextKey::link, content_.value().fullRange()))
    if (auto* url = run.value ? run.value->as<URL>() : nullptr) links.push_back({run.range, *url});
  return links;
}

std::optional<UITextView::Link> UITextView::linkAt(CGPoint location) const {
  if (!isSelectable_) return std::nullopt;
  auto index = textLayout()->characterIndex({location.x - inset_.left, location.y - inset_.top});
  if (!index) return std::nullopt;
  // Ranges are half open: {9, 24} covers the characters 9 to 32, and 33 is already outside.
  for (auto& link : links())
    if (*index >= link.range.location && *index < link.range.end()) return link;
  return std::nullopt;
}

bool UITextView::hasLink(CGPoint at) const { return linkAt(at).has_value(); }

std::vector<Ref<UIAccessibilityElement>> UITextView::accessibilityElementsOfText() {
  auto shown = links();
  if (!shown.empty()) {
    const auto layout = textLayout();
    // A link without a rectangle, such as one cut off by a limit on lines, has no place to point
    // at.
    std::erase_if(shown, [&](auto& link) { return layout->enclosingRects(link.range).empty(); });
  }
  const auto isKnown = [](auto& link, auto& element) { return element->link() == link; };
  // Elements are kept as long as the links are the same, so accessibility goes on holding the same
  // objects. With both ends given, std::equal also compares the lengths, and a shorter list does
  // not pass as a match.
  if (!std::equal(shown.begin(), shown.end(), linkElements_.begin(), linkElements_.end(), isKnown)) {
    linkElements_.clear();
    for (auto& link : shown) linkElements_.push_back(make<LinkElement>(*this, link));
  }
  return {linkElements_.begin(), linkElements_.end()};
}

bool UITextView::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  // Only the view's own tap is decided here. In read-only text it begins on a link and nowhere
  // else.
  if (&recognizer != tap_.get()) return UIScrollView::gestureRecognizerShouldBegin(recognizer);
  return isEditable_ || linkAt(recognizer.location(this));
}

bool UITextView::allows(const Link& link, UITextItemInteraction interaction) {
  auto delegate = as<UITextViewDelegate>(this->delegate());
  // Without a delegate, or with one that is no UITextViewDelegate, links are allowed.
  return !delegate || delegate->textViewShouldInteractWithURL(*this, link.url, link.range, interaction);
}

// Taps, accessibility and the menu's "Open Link" all come through here, so the delegate is asked
// in each case.
void UITextView::open(const Link& link) {
  if (allows(link, UITextItemInteraction::invokeDefaultAction)) UIApplication::shared()->open(link.url);
}

Ref<UIContextMenuConfiguration> UITextView::contextMenuInteraction(UIContextMenuInteraction&, CGPoint at) {
  const auto link = linkAt(at);
  if (!link) return editingMenu(strong(this));
  if (!allows(*link, UITextItemInteraction::presentActions)) return nullptr;
  // The actions run after this method has returned, so they hold the link by value and the view
  // weakly.
  const auto open = make<UIAction>(systemText("Open Link"),
                                   [open = weakly(this, &UITextView::open), link = *link](UIAction&) { open(link); });
  const auto copy = make<UIAction>(systemText("Copy Link"), [url = link->url](UIAction&) {
    UIPasteboard::general().setString(url.absoluteString());
  });
  return make<UIContextMenuConfiguration>("", nullptr, [=](auto&) {
    return make<UIMenu>("", std::vector<Ref<UIMenuElement>>{open, copy});
  });
}

void UITextView::didTap() {
  auto location = tap_->location(this);
  // A link wins over placing the caret, in editable text too.
  if (auto link = linkAt(location)) return open(*link);
  if (!isEditable_) return;
  editor_.moveCaret(caretIndex(location), false);
  becomeFirstResponder();
}

NSInteger UITextView::caretIndex(CGPoint location) const {
  return textLayout()->caretIndex({location.x - inset_.left, location.y - inset_.top});
}

CGRect UITextView::caretRect() const {
  return textLayout()->caretRect(editor_.shownCaret()).offsetBy(inset_.left, inset_.top);
}

// Read-only text can take the focus as well, so that a selection can be shown and keys for copying
// reach it.
bool UITextView::canBecomeFirstResponder() const { return isEditable_ || isSelectable_; }

bool UITextView::becomeFirstResponder() {
  // Caret and selection are drawn for the first responder alone, so gaining or losing that role
  // needs a new drawing.
  setNeedsDisplay();
  return UIScrollView::becomeFirstResponder();
}

bool UITextView::resignFirstResponder() {
  editor_.finish();
  setNeedsDisplay();
  return UIScrollView::resignFirstResponder();
}

void UITextView::didEdit() {
  setNeedsDisplay();
  // The callback comes for plain caret moves too. Those need a redraw, but equal text stops here
  // and spares a new layout.
  if (!isEditable_ || editor_.shownText() == content_.value().string()) return;
  content_.setText(editor_.shownText());
  contentDidChange();
}

void UITextView::insertText(const std::string& text) {
  editor_.insertText(text);
  showCaret();
}

void UITextView::deleteBackward() {
  editor_.deleteBackward();
  showCaret();
}

bool UITextView::handle(const KeyPress& press) {
  // Without a caret to follow, nothing is scrolled for read-only text.
  if (!isEditable_) return editor_.handle(press);
  bool extends = press.modifiers & KeyModifiers::shift;
  bool isUsed = true;
  if (press.key == Key::enter) {
    editor_.insertText("\n");
  } else if (press.key == Key::up || press.key == Key::down) {
    // Lines depend on where the text wraps, which the layout knows and the editor does not.
    moveByLine(press.key == Key::up ? -1 : 1, extends);
  } else {
    isUsed = editor_.handle(inReadingOrder(press, *textLayout(), editor_.caret()));
  }
  showCaret();
  return isUsed;
}

void UITextView::moveByLine(int lines, bool extendsSelection) {
  auto layout = textLayout();
  auto caret = layout->caretRect(editor_.caret());
  // Aims one caret height away from the caret's middle: with a height of 20 and a middle at 10,
  // down looks at 30, inside the next line.
  editor_.moveCaret(layout->caretIndex({caret.minX(), caret.midY() + lines * caret.height()}), extendsSelection);
}

// In the lists around it, too: on a phone on its side a sheet is lower than the field in it.
void UITextView::showCaret() {
  // A new line must be in the content size before scrolling, or the list would not reach far
  // enough down.
  layoutIfNeeded();
  const auto caret = caretRect();
  const CGRect place(caret.minX(), caret.minY(), caret.width(), caret.height() + inset_.bottom);
  // Starts with this view and goes outwards. The place is converted anew for each list, because
  // the lists inside it may just have scrolled.
  for (auto view = strong<UIView>(this); view; view = view->superview())
    if (const auto list = as<UIScrollView>(view)) list->scrollRectToVisible(convertTo(place, list.get()));
}

}
