/*
 * Shows a menu's entries in a scrolling list, with a preview if there is one, and finds room for
 * both near the source. setSections() and setPreview() build the views and ask for layout or leave
 * it to the next pass; layoutSubviews() then measures the entries, chooses a scale for the preview
 * and hands over to placeBelowOrAbove() or placeBeside(). Touches, a sliding finger and the
 * pointer all work on the same entries_, and a choice leaves through the chosen callback. A touch
 * beside everything, or leaving the window, calls dismissed.
 */
#include "Platform/UIKit/Controls/MenuPanel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Graphics/UIRaisedTrait.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat distance = 8;  // from what the menu belongs to, and from the edges of the window
constexpr CGFloat leastWidthOnMac = 140;

struct MenuLook {  // for a finger, or dense for the Mac's pointer
  CGFloat margin = 16, entryHeight = 44, textMargin = 11, sectionGap = 8, roundness = 13;
  CGFloat padding = 0, entryRoundness = 0;  // around and of the entries
  bool isForFinger = true;
};
// Without an argument it reads the current traits, so while views are being built it must run
// inside performAsCurrent(); layout passes the panel's own traits instead.
MenuLook menuLook(const UITraitCollection& traits = UITraitCollection::current()) {
  if (traits.userInterfaceIdiom != UIUserInterfaceIdiom::mac) return {};
  return {.margin = 10,
          .entryHeight = 24,
          .textMargin = 4,
          .sectionGap = 11,
          .roundness = 8,
          .padding = 5,
          .entryRoundness = 5,
          .isForFinger = false};
}

Ref<UIFont> font(UIFontTextStyle style) { return UIFont::preferredFont(style, UITraitCollection::current()); }

Ref<UILabel> makeLabel(const std::string& title, UIFontTextStyle style, Ref<UIColor> color) {
  auto label = make<UILabel>();
  label->setNumberOfLines(0);
  label->setAdjustsFontForContentSizeCategory(true);
  label->setFont(font(style));
  label->setTextColor(std::move(color));
  label->setText(title);
  return label;
}

// One choice: a title, a check mark before it if it is on, and a picture at the far end. Colours
// follow the highlighted state at each layout.
class MenuEntry : public UIControl {
 public:
  void init(const Ref<UIMenuElement>& element, bool leavesRoomForCheckMark) {
    UIControl::init(CGRect());
    look_ = menuLook();
    setCornerRadius(look_.entryRoundness, CGCornerCurve::continuous);
    auto action = as<UIAction>(element);
    auto command = as<UICommand>(element);
    color_ = action && action->isDestructive() ? UIColor::systemRed() : UIColor::label();
    setTintColor(color_);
    // Only a UICommand can be disabled; other elements are always enabled here.
    setEnabled(!command || command->isEnabled());
    title_ = makeLabel(element->title(), UIFontTextStyle::body, color_);
    title_->setEnabled(isEnabled());
    addSubview(title_);
    // Grows with the text: a font of 17 points gives signs 23.8 wide.
    signWidth_ = 1.4 * title_->font()->pointSize();
    // Entries that are off are indented too, so that all titles line up.
    if (leavesRoomForCheckMark) indent_ = signWidth_;
    if (action && action->isOn()) addSubview(check_ = makeSign(UIImage::systemNamed("checkmark")));
    if (element->image()) addSubview(picture_ = makeSign(element->image()));
    setAccessibilityElement(true);
    setAccessibilityLabel(element->title());
    setAccessibilityTraits(UIAccessibilityTraits::button | (check_ ? UIAccessibilityTraits::selected : 0));
  }

  // Long titles wrap and make the entry taller. For a finger, text 22 high needs 22 + 2 * 11 = 44,
  // just the least height; a second line goes beyond it.
  CGSize sizeThatFits(CGSize size) const override {
    auto text = title_->sizeThatFits({textWidth(size.width), 0});
    return {size.width, std::max(look_.entryHeight, text.height + 2 * look_.textMargin)};
  }
  // textWidth(0) is minus all that isn't text, so subtracting it adds the margins and signs. On
  // the Mac a plain title 100 wide gives 100 - (-20) = 120.
  CGFloat widthOfContent() const { return std::ceil(title_->sizeThatFits({}).width) - textWidth(0); }
  void layoutSubviews() override {
    UIControl::layoutSubviews();
    const auto& margin = look_.margin;
    auto [width, height] = bounds().size;
    auto sign = [&](CGFloat x) { return leadingRect({x, 0, signWidth_, height}, *this); };
    title_->setFrame(leadingRect({margin + indent_, 0, textWidth(width), height}, *this));
    if (check_) check_->setFrame(sign(margin - 4));
    if (picture_) picture_->setFrame(sign(width - margin - signWidth_));
    // For a finger the text keeps its colour and only the ground changes.
    if (look_.isForFinger) return setBackgroundColor(isHighlighted() ? UIColor::tertiarySystemFill() : nullptr);
    const auto color = isHighlighted() ? UIColor::white() : color_;
    title_->setTextColor(color);
    setTintColor(color);
    // The fill comes from the superview's tint, since the entry's own tint has just turned white
    // for the signs.
    setBackgroundColor(isHighlighted() ? superview()->tintColor() : nullptr);
  }

 private:
  static Ref<UIImageView> makeSign(const Ref<UIImage>& image) {
    auto view = make<UIImageView>(image);
    view->setPreferredSymbolConfiguration(UIImageSymbolConfiguration::withFont(font(UIFontTextStyle::body)));
    view->setContentMode(ContentMode::center);
    return view;
  }
  // For a finger, an entry 250 wide with an indent and a picture, both signs 23.8 wide, leaves 250
  // - 32 - 23.8 - 31.8 = 162.4 for the title.
  CGFloat textWidth(CGFloat width) const {
    return width - 2 * look_.margin - indent_ - (picture_ ? signWidth_ + distance : 0);
  }

  MenuLook look_{};
  Ref<UIColor> color_{};
  Ref<UILabel> title_{};
  Ref<UIImageView> check_{}, picture_{};
  CGFloat signWidth_ = 0, indent_ = 0;
};

class MenuHeader : public UIView {
 public:
  void init(const std::string& title) {
    UIView::init(CGRect());
    look_ = menuLook();
    addSubview(title_ = makeLabel(title, UIFontTextStyle::footnote, UIColor::secondaryLabel()));
  }
  CGSize sizeThatFits(CGSize size) const override {
    return {size.width, title_->sizeThatFits({size.width - 2 * look_.margin, 0}).height + look_.textMargin};
  }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    title_->setFrame(bounds().insetBy(look_.margin, 0));
  }

 private:
  MenuLook look_{};
  Ref<UILabel> title_{};
};

class MenuLine : public UIView {  // between entries or, with more room, between sections
 public:
  void init(CGFloat height, bool isBetweenSections) {
    UIView::init(CGRect());
    const auto look = menuLook();
    height_ = height;
    const bool isBroad = isBetweenSections && look.isForFinger;
    // Between sections on the Mac a thin line stands in the middle of the gap: 11 high at scale 2
    // gives (11 - 0.5) / 2 = 5.25 above and below. For a finger the whole gap is filled instead.
    if (isBetweenSections && !look.isForFinger) inset_ = {look.margin, (height - hairline()) / 2};
    line_ = make<UIView>();
    line_->setBackgroundColor(isBroad ? UIColor::tertiarySystemFill() : UIColor::separator());
    addSubview(line_);
  }
  // A scale of 0, which stands for unspecified, counts as 1 and never divides by zero.
  static CGFloat hairline() { return 1 / std::max<CGFloat>(UITraitCollection::current().displayScale, 1); }
  CGSize sizeThatFits(CGSize size) const override { return {size.width, height_}; }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    line_->setFrame(bounds().insetBy(inset_.x, inset_.y));
  }

 private:
  CGFloat height_ = 0;
  CGPoint inset_{};
  Ref<UIView> line_{};
};

// Takes the height of one entry while a section is still loading.
class MenuWheel : public UIActivityIndicatorView {
 public:
  CGSize sizeThatFits(CGSize size) const override { return {size.width, menuLook().entryHeight}; }
};
}

void MenuPanel::init(CGRect frame) {
  UIView::init(frame);
  setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  list_ = make<UIScrollView>();
  list_->setMaximumContentSizeCategory(UIContentSizeCategory::accessibilityLarge);  // beyond it, words are cut
  list_->setBackgroundColor(UIColor::tertiarySystemBackground());
  list_->setContentInsetAdjustmentBehavior(UIScrollView::ContentInsetAdjustmentBehavior::never);
  box_ = addLifted(list_);
  // These sit on the box around the list, so they cover all entries at once and outlast any change
  // of sections.
  box_->addGestureRecognizer(make<UIPanGestureRecognizer>(TargetAction(this, &MenuPanel::slid)));
  box_->addGestureRecognizer(make<UIHoverGestureRecognizer>(TargetAction(this, &MenuPanel::hovered)));
}

// Two views are needed: the inner one clips to its round corners, which would cut off a shadow of
// its own, so the box around it carries the shadow. The caller places the box, and the inner view
// stretches with it.
Ref<UIView> MenuPanel::addLifted(const Ref<UIView>& view) {
  auto box = make<UIView>(view->bounds());
  auto shadow = box->layer();
  shadow->setShadowColor(UIColor::black());
  shadow->setShadowOpacity(0.25);
  shadow->setShadowRadius(20);
  shadow->setShadowOffset({0, 8});
  view->setClipsToBounds(true);
  view->setCornerRadius(menuLook().roundness, CGCornerCurve::continuous);
  view->setFrame(box->bounds());
  view->setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  box->addSubview(view);
  addSubview(box);
  return box;
}

// The size is given unscaled and the origin is where the scaled corner should be. Bounds and
// centre are set rather than the frame, which means nothing reliable once there is a transform.
// Size 300 at scale 0.5 from x 20 puts the centre at 20 + 75 = 95. The shadow's path doesn't
// follow the bounds by itself, so it is made anew each time.
void MenuPanel::place(UIView& box, CGPoint origin, CGSize size, CGFloat scale) const {
  box.setTransform(CGAffineTransform::scale(scale, scale));
  box.setBounds({{}, size});
  auto snap = [&](CGFloat value) { return roundToViewScale(value, *this); };
  box.setCenter({snap(origin.x) + size.width * scale / 2, snap(origin.y) + size.height * scale / 2});
  box.layer()->setShadowPath(CGPath::roundedRect(box.bounds(), menuLook(traitCollection()).roundness));
}

void MenuPanel::setSource(PopupSource source) {
  source_ = std::move(source);
  // If the source can't be placed at present, the last known rectangle stays in use.
  near_ = source_.placeIn(*this).value_or(near_);
  setNeedsLayout();
}

// Replaces all entries. For a finger, a titled section of two elements followed by an untitled one
// of one gives header, entry, hairline, entry, gap, entry. On the Mac the hairlines are left out.
void MenuPanel::setSections(const std::vector<MenuSection>& sections) {
  for (auto& entry : std::exchange(entries_, {})) entry->removeFromSuperview();
  // Counted over all sections, because one check mark anywhere indents every entry.
  bool isAnyOn = false;
  for (auto& section : sections)
    for (auto& element : section.elements)
      if (auto action = as<UIAction>(element)) isAnyOn = isAnyOn || action->isOn();

  auto add = [&](const Ref<UIView>& entry) {
    list_->addSubview(entry);
    entries_.push_back(entry);
  };
  auto addSection = [&](const MenuSection& section) {
    const auto look = menuLook();
    if (!entries_.empty()) add(make<MenuLine>(look.sectionGap, true));
    if (!section.title.empty()) add(make<MenuHeader>(section.title));
    bool isFirst = true;
    for (auto& element : section.elements) {
      if (!std::exchange(isFirst, false) && look.isForFinger) add(make<MenuLine>(MenuLine::hairline(), false));
      auto entry = make<MenuEntry>(element, isAnyOn);
      // The callback is looked up at the moment of choosing, so it may be set after the sections.
      auto choose = [this, element](UIAction&) {
        if (chosen) chosen(element);
      };
      entry->addAction(make<UIAction>("", choose), UIControl::Event::touchUpInside);
      add(entry);
    }
    if (section.isLoading) {
      auto wheel = make<MenuWheel>();
      wheel->startAnimating();
      add(wheel);
    }
  };
  // menuLook(), font() and hairline() read the current traits. Taking the list's makes them
  // respect its limit on text size, whatever is current for the caller.
  list_->performAsCurrent([&] { std::for_each(sections.begin(), sections.end(), addSection); });
  setNeedsLayout();
}

void MenuPanel::setPreview(Ref<UIView> view, CGSize size, bool hasShadow, Block tapped) {
  // A width of 0 or less means the usual one. A height of 0 means no height to fit, and
  // scaleOfPreview() then looks at the width alone.
  previewSize_ = {size.width > 0 ? size.width : widthOfPreview, std::max<CGFloat>(size.height, 0)};
  tapped_ = std::move(tapped);
  preview_ = addLifted(view);
  if (!hasShadow) preview_->layer()->setShadowOpacity(0);
  preview_->addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &MenuPanel::previewTapped)));
  UITraitCollection raised;
  raised.setValue<UIRaisedTrait>(true);
  preview_->setTraitOverrides(raised);
  // Only a menu with a preview darkens what lies behind it, more strongly in dark mode.
  setBackgroundColor(UIColor::dynamic(UIColor::white(0, 0.2), UIColor::white(0, 0.6)));
}
void MenuPanel::previewTapped() {
  if (tapped_) tapped_();
}

// For a finger the width depends on the text size alone. On the Mac the widest entry decides, with
// its padding: content of 200 gives 210. It is never below 140 nor above widthForLargeText, and
// longer titles wrap. Headers have no say.
CGFloat MenuPanel::widthOfEntries() const {
  const auto& traits = traitCollection();
  const auto usual = isAccessibilityCategory(traits.preferredContentSizeCategory) ? widthForLargeText : width;
  const auto look = menuLook(traits);
  if (look.isForFinger) return usual;
  CGFloat widest = leastWidthOnMac;
  for (const auto& each : entries_)
    if (const auto entry = as<MenuEntry>(each)) widest = std::max(widest, entry->widthOfContent() + 2 * look.padding);
  return std::min(widest, widthForLargeText);
}

// Stacks the entries and returns their full height, even if it is more than the window has; the
// caller cuts the box and the list scrolls the rest. On the Mac three entries of 24 give 5 + 72 +
// 5 = 82.
CGFloat MenuPanel::layOutEntries(CGFloat width) {
  const auto padding = menuLook(traitCollection()).padding;
  auto y = padding;
  for (auto& entry : entries_) {
    auto height = entry->sizeThatFits({width - 2 * padding, 0}).height;
    entry->setFrame({padding, y, width - 2 * padding, height});
    y += height;
  }
  y += padding;
  list_->setContentSize({width, y});
  return y;
}

void MenuPanel::didMoveToWindow() {
  UIView::didMoveToWindow();
  // The window is also null when the panel is taken out by others, so they needn't report it.
  if (!window() && dismissed) dismissed();
}

// The preview is shrunk but never enlarged, and room below zero gives 0. A preview of 300 by 400
// in 360 by 200 could have 1.2 by width but 0.5 by height, so it gets 0.5.
CGFloat MenuPanel::scaleOfPreview(CGSize room) const {
  auto scale = room.width / previewSize_.width;
  if (previewSize_.height > 0) scale = std::min(scale, room.height / previewSize_.height);
  return std::clamp<CGFloat>(scale, 0, 1);
}

void MenuPanel::layoutSubviews() {
  UIView::layoutSubviews();
  // Asked again at each layout, as the source may have moved, for instance when the window changed
  // its size.
  near_ = source_.placeIn(*this).value_or(near_);
  const auto room = bounds().inset(safeAreaInsets()).insetBy(distance, distance);
  const auto width = std::min(widthOfEntries(), std::max<CGFloat>(room.width(), 0));
  const auto height = std::min(layOutEntries(width), std::max<CGFloat>(room.height(), 0));
  if (!preview_) return placeBelowOrAbove({width, height}, 1, room);

  // Long entries get half of the height, or all that the preview leaves. It shrinks to the rest.
  const auto most = std::max(room.height() / 2, room.height() - distance - previewSize_.height);
  // In a room 600 high, a preview of 200 leaves 600 - 8 - 200 = 392 for the entries. One of 500
  // would leave 92, so they may take 300 and the preview shrinks to fit into 292.
  const CGSize entries{width, std::min(height, most)};
  const auto scale = scaleOfPreview({room.width(), room.height() - distance - entries.height});
  const auto scaleBeside = scaleOfPreview(room.size);
  // Side by side needs a larger preview and enough width. In a room of 800 by 320, a preview of
  // 300 by 400 above entries cut to 160 gets 152 / 400 = 0.38. Beside them it gets 0.8, and 240 +
  // 8 + 250 = 498 fits. The entries then keep their full height.
  if (scale < scaleBeside && previewSize_.width * scaleBeside + distance + width <= room.width())
    return placeBeside({width, height}, scaleBeside, room);
  placeBelowOrAbove(entries, scale, room);
}

// A preview covers what it shows. The entries stand below, or above if there is room only there.
void MenuPanel::placeBelowOrAbove(CGSize entries, CGFloat scale, CGRect room) {
  const CGSize preview{previewSize_.width * scale, previewSize_.height * scale};
  auto covered = near_;
  if (preview_) {
    // std::clamp needs its bounds in order, so the lower one must not rise above the top of the
    // room.
    const auto lowest = std::max(room.maxY() - preview.height, room.minY());
    const auto top = std::clamp(near_.midY() - preview.height / 2, room.minY(), lowest);
    covered = {near_.minX(), top, near_.width(), preview.height};
  }
  // In a room from 8 to 592, entries 200 high for an item from 450 to 500 would end at 708 below
  // it, so they start at 450 - 8 - 200 = 242. If neither side fits, below is taken and corrected
  // next.
  const auto below = covered.maxY() + distance, above = covered.minY() - distance - entries.height;
  auto y = below + entries.height <= room.maxY() || above < room.minY() ? below : above;
  // The top is applied last, so the first entries stay in view if the bounds conflict.
  y = std::max(std::min(y, room.maxY() - entries.height), room.minY());
  // In the same room a preview from 150 to 450 leaves no side for 200: the entries are pushed up
  // to 392, and the preview moves to 392 - 8 - 300 = 84.
  if (preview_ && y < covered.maxY() && y + entries.height > covered.minY())  // no room on either side: both move
    covered.origin.y = std::max(y - distance - covered.height(), room.minY());
  // Both begin where the item does, or end with it if there is no room.
  const auto widest = std::max(entries.width, preview.width);
  // The wider of the two decides for both, so they share an edge. With the room ending at 392 and
  // an item from 300 to 350, a width of 250 doesn't fit from 300 and ends at 350 instead, starting
  // at 100. Right to left, ending with the item is tried first.
  const bool startsAtLeft =
      isRightToLeft() ? near_.maxX() - widest < room.minX() : near_.minX() + widest <= room.maxX();
  const auto x = [&](CGFloat width) {
    return std::max(std::min(startsAtLeft ? near_.minX() : near_.maxX() - width, room.maxX() - width), room.minX());
  };
  place(*box_, {x(entries.width), y}, entries, 1);
  // The preview keeps its full size in its bounds and is only drawn smaller, so its contents
  // aren't laid out anew for the scale.
  if (preview_) place(*preview_, {x(preview.width), covered.minY()}, previewSize_, scale);
}

// In a low window, where one below the other would leave the preview too small.
void MenuPanel::placeBeside(CGSize entries, CGFloat scale, CGRect room) {
  const CGSize preview{previewSize_.width * scale, previewSize_.height * scale};
  auto x = std::clamp(near_.midX() - preview.width / 2, room.minX(), room.maxX() - preview.width);
  const auto y = std::clamp(near_.midY() - preview.height / 2, room.minY(), room.maxY() - preview.height);
  const auto left = x - distance - entries.width, right = x + preview.width + distance;
  const bool fitsLeft = left >= room.minX(), fitsRight = right + entries.width <= room.maxX();
  // Entries go to the right if they fit there; right to left they prefer the left.
  const bool isAtRight = fitsRight && (!isRightToLeft() || !fitsLeft);
  const auto besideX = isAtRight ? right : fitsLeft ? left : room.maxX() - entries.width;
  // The preview gives way if neither side has room. In a room from 8 to 608 with a preview of 240
  // around 308, entries of 250 go to 358 and the preview to 358 - 8 - 240 = 110. It stays inside
  // because layoutSubviews() has checked that both widths fit.
  if (!fitsLeft && !fitsRight) x = besideX - distance - preview.width;
  place(*preview_, {}, previewSize_, scale);
  preview_->setCenter({x + preview.width / 2, y + preview.height / 2});
  // The entries begin level with the preview, or higher if they would reach below the room.
  place(*box_, {besideX, std::min(y, room.maxY() - entries.height)}, entries, 1);
}

// A finger needn't be lifted between opening the menu and choosing, nor meet its entry at once.

void MenuPanel::follow(CGPoint finger) {
  // The finger is in window coordinates and is converted for each entry. Headers, lines and the
  // wheel are no controls and are passed over; disabled entries are never highlighted, so lift()
  // can't choose them.
  for (const auto& entry : entries_)
    if (const auto control = as<UIControl>(entry))
      control->setHighlighted(control->isEnabled() &&
                              control->pointInside(control->convertFrom(finger, nullptr), nullptr));
}
void MenuPanel::lift(CGPoint finger) {
  follow(finger);
  // Goes through a copy, because the action may call setSections() and change entries_ under the
  // loop. If nothing is highlighted, nothing is chosen and the menu stays open.
  for (const auto& entry : std::vector(entries_))
    if (const auto control = as<UIControl>(entry); control && control->isHighlighted())
      return control->sendActions(UIControl::Event::touchUpInside);
}
void MenuPanel::slid(UIPanGestureRecognizer* finger) {
  const auto at = finger->location(nullptr);
  // Only a proper end chooses; a cancelled slide just updates the highlight.
  finger->state() == UIGestureRecognizer::State::ended ? lift(at) : follow(at);
}
// Over a gap, a header or a disabled entry the focus stays where it was.
void MenuPanel::hovered(UIHoverGestureRecognizer* pointer) {  // the arrow keys go on from there
  for (const auto& entry : entries_)
    if (const auto control = as<UIControl>(entry);
        control && control->isEnabled() && control->pointInside(pointer->location(control.get()), nullptr))
      return KeyboardFocus::shared().set(control);
}

// What is touched beside the entries closes the menu, and nothing below it is told.
void MenuPanel::touchesBegan(const std::vector<Ref<UITouch>>&, UIEvent*) {}
void MenuPanel::touchesMoved(const std::vector<Ref<UITouch>>&, UIEvent*) {}
void MenuPanel::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent*) {
  // A touch that began on an entry or the preview has another view, so only one on the bare panel
  // closes it.
  if (touches.front()->view().get() == this && dismissed) dismissed();
}
void MenuPanel::touchesCancelled(const std::vector<Ref<UITouch>>&, UIEvent*) {}

}
