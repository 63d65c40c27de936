#include "Platform/UIKit/Controls/MenuPanel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Graphics/UIRaisedTrait.h"
#include "Platform/UIKit/Controls/UIControl.h"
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

namespace {
constexpr CGFloat margin = 16, entryHeight = 44, textMargin = 11, sectionGap = 8;
constexpr CGFloat distance = 8;  // from what the menu belongs to, and from the edges of the window
constexpr CGFloat panelRoundness = 13;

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

class MenuEntry : public UIControl {
 public:
  void init(const Ref<UIMenuElement>& element, bool leavesRoomForCheckMark) {
    UIControl::init(CGRect());
    auto action = as<UIAction>(element);
    auto command = as<UICommand>(element);
    auto color = action && action->isDestructive() ? UIColor::systemRed() : UIColor::label();
    setTintColor(color);
    setEnabled(!command || command->isEnabled());
    title_ = makeLabel(element->title(), UIFontTextStyle::body, color);
    title_->setEnabled(isEnabled());
    addSubview(title_);
    signWidth_ = 1.4 * title_->font()->pointSize();
    if (leavesRoomForCheckMark) indent_ = signWidth_;
    if (action && action->isOn()) addSubview(check_ = makeSign(UIImage::systemNamed("checkmark")));
    if (element->image()) addSubview(picture_ = makeSign(element->image()));
    setAccessibilityElement(true);
    setAccessibilityLabel(element->title());
    setAccessibilityTraits(UIAccessibilityTraits::button | (check_ ? UIAccessibilityTraits::selected : 0));
  }

  CGSize sizeThatFits(CGSize size) const override {
    auto text = title_->sizeThatFits({textWidth(size.width), 0});
    return {size.width, std::max(entryHeight, text.height + 2 * textMargin)};
  }
  void layoutSubviews() override {
    UIControl::layoutSubviews();
    auto [width, height] = bounds().size;
    auto sign = [&](CGFloat x) { return leadingRect({x, 0, signWidth_, height}, *this); };
    title_->setFrame(leadingRect({margin + indent_, 0, textWidth(width), height}, *this));
    if (check_) check_->setFrame(sign(margin - 4));
    if (picture_) picture_->setFrame(sign(width - margin - signWidth_));
    setBackgroundColor(isHighlighted() ? UIColor::tertiarySystemFill() : nullptr);
  }

 private:
  static Ref<UIImageView> makeSign(const Ref<UIImage>& image) {
    auto view = make<UIImageView>(image);
    view->setPreferredSymbolConfiguration(UIImageSymbolConfiguration::withFont(font(UIFontTextStyle::body)));
    view->setContentMode(ContentMode::center);
    return view;
  }
  CGFloat textWidth(CGFloat width) const {
    return width - 2 * margin - indent_ - (picture_ ? signWidth_ + distance : 0);
  }

  Ref<UILabel> title_{};
  Ref<UIImageView> check_{}, picture_{};
  CGFloat signWidth_ = 0, indent_ = 0;
};

class MenuHeader : public UIView {
 public:
  void init(const std::string& title) {
    UIView::init(CGRect());
    addSubview(title_ = makeLabel(title, UIFontTextStyle::footnote, UIColor::secondaryLabel()));
  }
  CGSize sizeThatFits(CGSize size) const override {
    return {size.width, title_->sizeThatFits({size.width - 2 * margin, 0}).height + textMargin};
  }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    title_->setFrame(bounds().insetBy(margin, 0));
  }

 private:
  Ref<UILabel> title_{};
};

class MenuLine : public UIView {  // between entries or, thicker, between sections
 public:
  void init(CGFloat height) {
    UIView::init(CGRect());
    height_ = height;
    setBackgroundColor(height < sectionGap ? UIColor::separator() : UIColor::tertiarySystemFill());
  }
  CGSize sizeThatFits(CGSize size) const override { return {size.width, height_}; }

 private:
  CGFloat height_ = 0;
};

class MenuWheel : public UIActivityIndicatorView {
 public:
  CGSize sizeThatFits(CGSize size) const override { return {size.width, entryHeight}; }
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
  box_->addGestureRecognizer(make<UIPanGestureRecognizer>(TargetAction(this, &MenuPanel::slid)));
}

Ref<UIView> MenuPanel::addLifted(const Ref<UIView>& view) {
  auto box = make<UIView>(view->bounds());
  auto shadow = box->layer();
  shadow->setShadowColor(UIColor::black());
  shadow->setShadowOpacity(0.25);
  shadow->setShadowRadius(20);
  shadow->setShadowOffset({0, 8});
  view->setClipsToBounds(true);
  view->setCornerRadius(panelRoundness, CGCornerCurve::continuous);
  view->setFrame(box->bounds());
  view->setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  box->addSubview(view);
  addSubview(box);
  return box;
}

void MenuPanel::place(UIView& box, CGPoint origin, CGSize size, CGFloat scale) const {
  box.setTransform(CGAffineTransform::scale(scale, scale));
  box.setBounds({{}, size});
  auto snap = [&](CGFloat value) { return roundToViewScale(value, *this); };
  box.setCenter({snap(origin.x) + size.width * scale / 2, snap(origin.y) + size.height * scale / 2});
  box.layer()->setShadowPath(CGPath::roundedRect(box.bounds(), panelRoundness));
}

void MenuPanel::setNear(CGRect rect, const Ref<UIView>& of) {
  nearInSource_ = rect;
  source_ = of;
  near_ = of->convertTo(rect, nullptr);
  setNeedsLayout();
}

void MenuPanel::setSections(const std::vector<MenuSection>& sections) {
  for (auto& entry : std::exchange(entries_, {})) entry->removeFromSuperview();
  bool isAnyOn = false;
  for (auto& section : sections)
    for (auto& element : section.elements)
      if (auto action = as<UIAction>(element)) isAnyOn = isAnyOn || action->isOn();

  auto hairline = 1 / std::max<CGFloat>(UITraitCollection::current().displayScale, 1);
  auto add = [&](const Ref<UIView>& entry) {
    list_->addSubview(entry);
    entries_.push_back(entry);
  };
  auto addSection = [&](const MenuSection& section) {
    if (!entries_.empty()) add(make<MenuLine>(sectionGap));
    if (!section.title.empty()) add(make<MenuHeader>(section.title));
    bool isFirst = true;
    for (auto& element : section.elements) {
      if (!std::exchange(isFirst, false)) add(make<MenuLine>(hairline));
      auto entry = make<MenuEntry>(element, isAnyOn);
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
  list_->performAsCurrent([&] { std::for_each(sections.begin(), sections.end(), addSection); });
  setNeedsLayout();
}

void MenuPanel::setPreview(Ref<UIView> view, CGSize size, bool hasShadow, Block tapped) {
  previewSize_ = size;
  tapped_ = std::move(tapped);
  preview_ = addLifted(view);
  if (!hasShadow) preview_->layer()->setShadowOpacity(0);
  preview_->addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &MenuPanel::previewTapped)));
  UITraitCollection raised;
  raised.setValue<UIRaisedTrait>(true);
  preview_->setTraitOverrides(raised);
  setBackgroundColor(UIColor::dynamic(UIColor::white(0, 0.2), UIColor::white(0, 0.6)));
}
void MenuPanel::previewTapped() {
  if (tapped_) tapped_();
}

CGFloat MenuPanel::layOutEntries(CGFloat width) {
  CGFloat y = 0;
  for (auto& entry : entries_) {
    auto height = entry->sizeThatFits({width, 0}).height;
    entry->setFrame({0, y, width, height});
    y += height;
  }
  list_->setContentSize({width, y});
  return y;
}

void MenuPanel::didMoveToWindow() {
  UIView::didMoveToWindow();
  if (!window() && dismissed) dismissed();
}

void MenuPanel::layoutSubviews() {
  UIView::layoutSubviews();
  if (const auto source = source_.lock(); source && source->window()) near_ = source->convertTo(nearInSource_, nullptr);
  auto room = bounds().inset(safeAreaInsets()).insetBy(distance, distance);
  bool isTextLarge = isAccessibilityCategory(traitCollection().preferredContentSizeCategory);
  auto width = std::min(isTextLarge ? widthForLargeText : MenuPanel::width, std::max<CGFloat>(room.width(), 0));
  auto height = layOutEntries(width);
  CGSize preview{};
  CGFloat scale = 1, gap = preview_ ? distance : 0;
  if (preview_) {
    preview = {previewSize_.width > 0 ? previewSize_.width : widthOfPreview, std::max<CGFloat>(previewSize_.height, 0)};
    height = std::min(height, std::max(room.height() / 2, room.height() - gap - preview.height));
    if (preview.height > 0) scale = std::min(scale, (room.height() - gap - height) / preview.height);
    scale = std::clamp<CGFloat>(std::min(scale, room.width() / preview.width), 0, 1);
  }
  height = std::min(height, std::max<CGFloat>(room.height(), 0));

  // A preview covers what it shows. The entries stand below, or above if there is room only there.
  auto covered = near_;
  if (preview_) {
    auto previewHeight = preview.height * scale;
    auto top =
        std::clamp(near_.midY() - previewHeight / 2, room.minY(), std::max(room.maxY() - previewHeight, room.minY()));
    covered = {near_.minX(), top, near_.width(), previewHeight};
  }
  auto below = covered.maxY() + distance, above = covered.minY() - distance - height;
  auto y = below + height <= room.maxY() || above < room.minY() ? below : above;
  y = std::max(std::min(y, room.maxY() - height), room.minY());
  if (preview_ && y < covered.maxY() && y + height > covered.minY())  // no room on either side: both move
    covered.origin.y = std::max(y - gap - covered.height(), room.minY());
  // Both begin where the item does, or end with it if there is no room.
  auto widest = std::max(width, preview.width * scale);
  auto startsAtLeft = isRightToLeft() ? near_.maxX() - widest < room.minX() : near_.minX() + widest <= room.maxX();
  auto x = [&](CGFloat width) {
    return std::max(std::min(startsAtLeft ? near_.minX() : near_.maxX() - width, room.maxX() - width), room.minX());
  };
  place(*box_, {x(width), y}, {width, height}, 1);
  if (preview_) place(*preview_, {x(preview.width * scale), covered.minY()}, preview, scale);
}

// A finger needn't be lifted between opening the menu and choosing, nor meet its entry at once.

void MenuPanel::follow(CGPoint finger) {
  for (const auto& entry : entries_)
    if (const auto control = as<UIControl>(entry))
      control->setHighlighted(control->isEnabled() &&
                              control->pointInside(control->convertFrom(finger, nullptr), nullptr));
}
void MenuPanel::lift(CGPoint finger) {
  follow(finger);
  for (const auto& entry : std::vector(entries_))
    if (const auto control = as<UIControl>(entry); control && control->isHighlighted())
      return control->sendActions(UIControl::Event::touchUpInside);
}
void MenuPanel::slid(UIPanGestureRecognizer* finger) {
  const auto at = finger->location(nullptr);
  finger->state() == UIGestureRecognizer::State::ended ? lift(at) : follow(at);
}

// What is touched beside the entries closes the menu, and nothing below it is told.
void MenuPanel::touchesBegan(const std::vector<Ref<UITouch>>&, UIEvent*) {}
void MenuPanel::touchesMoved(const std::vector<Ref<UITouch>>&, UIEvent*) {}
void MenuPanel::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent*) {
  if (touches.front()->view().get() == this && dismissed) dismissed();
}
void MenuPanel::touchesCancelled(const std::vector<Ref<UITouch>>&, UIEvent*) {}
