/*
 * Lays out texts, text fields and action rows in a scrolling box, with a cancelling last action in
 * a box of its own when asked for. init comes first, as it makes the box; setTextFields and
 * setActions then fill their lists. places works out the rectangles in the box from a width alone,
 * and both sizeThatFits and layoutSubviews use it, so measuring and placing agree. A tapped row
 * passes its action to chosen.
 */
#include "Platform/UIKit/Controllers/AlertView.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat margin = 16, headerMargin = 19, textGap = 4, fieldGap = 8, rowHeight = 44, rowMargin = 11;
constexpr CGFloat cancelGap = 8;
constexpr auto largestText = UIContentSizeCategory::accessibilityLarge;  // beyond it, words are cut

Ref<UILabel> makeLabel(const std::string& text, UIFontTextStyle style) {
  auto label = make<UILabel>();
  label->setNumberOfLines(0);
  label->setTextAlignment(NSTextAlignment::center);
  label->setAdjustsFontForContentSizeCategory(true);
  label->setFont(AlertView::font(style));
  label->setText(text);
  return label;
}

void makeBox(UIView& view) {
  view.setBackgroundColor(UIColor::tertiarySystemBackground());
  view.setCornerRadius(AlertView::boxCornerRadius, CGCornerCurve::continuous);
  view.setClipsToBounds(true);
}
}

// One action as a button. AlertView sets the three flags in its own layout and then asks the row
// for a new one, as they take effect only in layoutSubviews.
class AlertView::Row : public UIControl {
 public:
  void init(const Ref<UIAlertAction>& action, bool isBold) {
    UIControl::init(CGRect());
    this->action = action;
    auto color = action->style() == UIAlertActionStyle::destructive ? UIColor::systemRed() : UIColor::tintColor();
    title_ = makeLabel(action->title().value_or(""), isBold ? UIFontTextStyle::headline : UIFontTextStyle::body);
    title_->setTextColor(color);
    title_->setEnabled(action->isEnabled());
    setEnabled(action->isEnabled());
    addSubview(title_);
    for (auto& line : {line_, sideLine_}) {
      line->setBackgroundColor(UIColor::separator());
      addSubview(line);
    }
    if (action->isChecked()) {
      check_ = make<UIImageView>(UIImage::systemNamed("checkmark"));
      check_->setPreferredSymbolConfiguration(UIImageSymbolConfiguration::withFont(title_->font()));
      check_->setContentMode(ContentMode::center);
      addSubview(check_);
    }
    setAccessibilityElement(true);
    setAccessibilityLabel(title_->text());
    setAccessibilityTraits(UIAccessibilityTraits::button | (check_ ? UIAccessibilityTraits::selected : 0));
  }
  Ref<UIAlertAction> action{};
  bool hasLineAbove = true, hasLineBeside = false;
  bool isApart = false;  // in a box of its own

  CGFloat widthOnOneLine() const { return title_->sizeThatFits({}).width + 2 * inset(); }
  CGSize sizeThatFits(CGSize size) const override {
    auto text = title_->sizeThatFits({size.width - 2 * inset(), 0});
    // One line of 20 would need 42 and gets 44; two lines of 40 in all get 62.
    return {size.width, std::max(rowHeight, text.height + 2 * rowMargin)};
  }
  void layoutSubviews() override {
    UIControl::layoutSubviews();
    auto [width, height] = bounds().size;
    const auto thickness = hairline(*this);
    title_->setFrame(bounds().insetBy(inset(), 0));
    // Lines are made 0 thick rather than hidden, so each layout can bring them back.
    line_->setFrame({0, 0, width, hasLineAbove ? thickness : 0});
    sideLine_->setFrame(leadingRect({0, 0, hasLineBeside ? thickness : 0, height}, *this));
    if (check_) check_->setFrame(leadingRect({width - inset(), 0, inset(), height}, *this));
    auto box = isApart ? UIColor::tertiarySystemBackground() : UIColor::clear();
    // Inside the shared box a row is clear and lets the box show; apart, it paints the same colour
    // itself.
    setBackgroundColor(isHighlighted() ? box->blended(UIColor::tertiarySystemFill()) : box);
    setCornerRadius(isApart ? boxCornerRadius : 0, CGCornerCurve::continuous);
  }

 protected:
  void stateDidChange() override {
    UIControl::stateDidChange();
    // The highlight is painted in layoutSubviews, so a change of state needs a new layout.
    setNeedsLayout();
  }

 private:
  // Makes room for the checkmark on both sides, which keeps the title centred: at 17 points it is
  // 16 + 23.8 = 39.8.
  CGFloat inset() const { return check_ ? margin + 1.4 * title_->font()->pointSize() : margin; }
  Ref<UILabel> title_{};
  Ref<UIImageView> check_{};
  Ref<UIView> line_ = make<UIView>(), sideLine_ = make<UIView>();
};

// Reads the current traits, so callers that want those of a view have to make them current first,
// as init and setActions do with performAsCurrent.
Ref<UIFont> AlertView::font(UIFontTextStyle style) {
  auto traits = UITraitCollection::current();
  traits.preferredContentSizeCategory = std::min(traits.preferredContentSizeCategory, largestText);
  return UIFont::preferredFont(style, traits);
}

void AlertView::init(const std::optional<std::string>& title, const std::optional<std::string>& message) {
  UIView::init(CGRect());
  setMaximumContentSizeCategory(largestText);
  box_ = make<UIScrollView>();
  box_->setContentInsetAdjustmentBehavior(UIScrollView::ContentInsetAdjustmentBehavior::never);
  makeBox(*box_);
  addSubview(box_);
  performAsCurrent([&] {
    // An empty text counts as none, so it leaves no gap behind.
    if (title && !title->empty()) texts_.push_back(makeLabel(*title, UIFontTextStyle::headline));
    if (message && !message->empty()) texts_.push_back(makeLabel(*message, UIFontTextStyle::footnote));
  });
  for (auto& text : texts_) box_->addSubview(text);
}

void AlertView::setTextFields(const std::vector<Ref<UITextField>>& fields) {
  fields_ = fields;
  for (auto& field : fields_) box_->addSubview(field);
  setNeedsLayout();
}

void AlertView::setActions(const std::vector<Ref<UIAlertAction>>& actions, const Ref<UIAlertAction>& preferred) {
  for (auto& row : std::exchange(rows_, {})) row->removeFromSuperview();
  performAsCurrent([&] {
    for (auto& action : actions) {
      // If an action is preferred, it alone is bold; otherwise those that cancel are.
      auto row = make<Row>(action, preferred ? action == preferred : action->style() == UIAlertActionStyle::cancel);
      auto choose = [this, action](UIAction&) {
        // Looked up at the tap, so chosen may be set after the actions.
        if (chosen) chosen(*action);
      };
      row->addAction(make<UIAction>("", choose), UIControl::Event::touchUpInside);
      rows_.push_back(row);
    }
  });
  // The new rows have no superview yet; layoutSubviews puts them in the box or beside it.
  setNeedsLayout();
}

void AlertView::setCancelApart(bool isApart) {
  // The presentation calls this in its layout passes, so an unchanged value must not ask for
  // another.
  if (std::exchange(wantsCancelApart_, isApart) != isApart) setNeedsLayout();
}
bool AlertView::isCancelApart() const {
  // Only the last row can stand apart; a cancelling action further up stays in the box.
  return wantsCancelApart_ && !rows_.empty() && rows_.back()->action->style() == UIAlertActionStyle::cancel;
}
CGFloat AlertView::cancelHeight(CGFloat width) const {
  return isCancelApart() ? rows_.back()->sizeThatFits({width, 0}).height + cancelGap : 0;
}

AlertView::Places AlertView::places(CGFloat width) const {
  Places places;
  // Names the result's height, so moving down the column also adds up the total. A title of 20 and
  // a message of 16 stand at 19 and 43, and the rows start at 59 + 19 = 78.
  auto& y = places.height;
  auto contentWidth = std::max<CGFloat>(width - 2 * margin, 0);
  if (!texts_.empty() || !fields_.empty()) y = headerMargin;
  for (auto& text : texts_) {
    if (!places.texts.empty()) y += textGap;
    auto height = text->sizeThatFits({contentWidth, 0}).height;
    places.texts.push_back({margin, y, contentWidth, height});
    y += height;
  }
  for (auto& field : fields_) {
    // A first field without texts above it stays at 19; after texts it keeps 16 away, and further
    // fields keep 8.
    if (y > headerMargin) y += places.fields.empty() ? margin : fieldGap;
    auto height = field->sizeThatFits({contentWidth, 0}).height;
    places.fields.push_back({margin, y, contentWidth, height});
    y += height;
  }
  // With neither texts nor fields y stays 0, and the first row touches the top.
  if (y > 0) y += headerMargin;

  auto count = rows_.size() - (isCancelApart() ? 1 : 0);
  // The count is tested first, so that both rows exist when they are measured. At a width of 270
  // each title with its insets must fit in 135.
  bool isOneLine = count == 2 && !wantsCancelApart_ && rows_[0]->widthOnOneLine() <= width / 2 &&
                   rows_[1]->widthOnOneLine() <= width / 2;
  bool isCancelLast = isOneLine && rows_[1]->action->style() == UIAlertActionStyle::cancel;  // beside another, it leads
  for (std::size_t i = 0; i < count; i++) {
    if (isOneLine) {
      // For OK and Cancel, in this order, OK goes to 135 and Cancel to 0; for any other pair the
      // first goes to 0.
      auto x = (i == 0) == isCancelLast ? width / 2 : 0;
      places.rows.push_back({x, y, width / 2, rows_[i]->sizeThatFits({width / 2, 0}).height});
    } else {
      places.rows.push_back({0, y, width, rows_[i]->sizeThatFits({width, 0}).height});
      y += places.rows.back().height();
    }
  }
  // Rows side by side did not move y, so the taller one counts once.
  if (isOneLine) y += std::max(places.rows[0].height(), places.rows[1].height());
  return places;
}

CGSize AlertView::sizeThatFits(CGSize size) const {
  return {size.width, places(size.width).height + cancelHeight(size.width)};
}

void AlertView::layoutSubviews() {
  UIView::layoutSubviews();
  auto [width, height] = bounds().size;
  auto places = this->places(width);
  // If there is less height than asked for, the box gives way and scrolls while the row that
  // stands apart keeps its height.
  auto boxHeight = std::max<CGFloat>(height - cancelHeight(width), 0);
  box_->setFrame({0, 0, width, boxHeight});
  box_->setContentSize({width, places.height});
  auto inBox = [width = width, this](CGRect rect) {
    bool isMirrored = isRightToLeft();
    // In a width of 270, a row from 0 to 135 moves to 135. Texts and fields have equal margins on
    // both sides and need no mirroring.
    return isMirrored ? CGRect{width - rect.maxX(), rect.minY(), rect.width(), rect.height()} : rect;
  };
  for (std::size_t i = 0; i < texts_.size(); i++) texts_[i]->setFrame(places.texts[i]);
  for (std::size_t i = 0; i < fields_.size(); i++) fields_[i]->setFrame(places.fields[i]);
  for (std::size_t i = 0; i < rows_.size(); i++) {
    auto& row = rows_[i];
    // True only for a last row that places left out, which also keeps places.rows[i] below within
    // range.
    bool isApart = row->isApart = i == places.rows.size();
    // Nothing stands above a row at 0, so it gets no line.
    row->hasLineAbove = !isApart && places.rows[i].minY() > 0;
    row->hasLineBeside = !isApart && places.rows[i].minX() > 0;
    row->setNeedsLayout();
    // Done in every layout, because a row may have to move between the box and this view.
    isApart ? addSubview(row) : box_->addSubview(row);
    // With a height of 200 and a cancel row of 44, the box ends at 148 and the row starts at 156.
    row->setFrame(isApart ? CGRect{0, boxHeight + cancelGap, width, height - boxHeight - cancelGap}
                          : inBox(places.rows[i]));
  }
}

}
