/*
 * Lays out a centred column of image, title, subtitle and action buttons, and can work out its
 * height for given contents. columnIn() does the sums for both: height() feeds it sizes from
 * hidden measuring buttons, layoutSubviews() the sizes of the buttons on show. A change to the
 * spacing therefore belongs in columnIn() and the functions it calls, or the measured height and
 * the layout drift apart. Until apply() has set the texts, sizing and layout do no more than
 * UIView does.
 */
#include "CorvinaStoreUI/Pages/InformationView.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButton.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat topMargin = 30, bottomMargin = 30, imageSide = 63, textGap = 5, buttonGap = 20,
                  unlimited = std::numeric_limits<CGFloat>::max();

// A failure on the Mac has a look of its own.
bool hasMacErrorLook(InformationView::Style style) { return style == InformationView::Style::error && isMac(); }

// With an image, 98 equals the margin of 30, the image's 63 and a gap of 5; the Mac look leaves 15
// more. A change of topMargin or imageSide has to be carried over to these numbers by hand.
CGFloat topOfTitle(bool showsImage, bool isMacError) {
  if (!showsImage) return topMargin;
  return isMacError ? 113 : 98;
}

// Keeps 80 free beside the text, 40 on each side, and caps the rest. In the Mac look a width of
// 600 gives 440, 400 gives 320, and 60 gives 0 rather than -20.
CGFloat textWidth(CGFloat width, bool isMacError) {
  const auto most = isMacError ? 440 : IdiomSpecificFontUseCase::informationSubtitle().font()->readableWidth();
  return std::ceil(std::max<CGFloat>(std::min(most, width - 80), 0));
}

Ref<UIButton> makeActionButton(bool isMacError) {
  if (isMacError) return UIButton::buttonWithType(UIButton::ButtonType::macPush);
  const auto button = make<HeaderButton>(CGRect());
  button->setFontUseCase(IdiomSpecificFontUseCase::productLockupSubtitle());
  // Zero means no limit, so a long title wraps, and buttonSize() lets the button grow in height
  // with it.
  button->titleLabel()->setNumberOfLines(0);
  button->titleLabel()->setLineBreakMode(NSLineBreakMode::byWordWrapping);
  button->titleLabel()->setTextAlignment(NSTextAlignment::center);
  button->setTitleColor(Theme::secondaryTextColor(), UIControl::State::disabled);
  button->setTouchOutsideMargin({8, 8, 8, 8});
  return button;
}

// The Mac button measures itself, while for the other the label is measured and the title's insets
// are added. Rounding goes up to the screen's scale so that the text isn't cut: at a scale of 2,
// 20.3 becomes 20.5.
CGSize buttonSize(UIButton& button, CGFloat width, bool isMacError) {
  const auto offer = CGSize{width, unlimited};
  const auto insets = button.titleEdgeInsets();
  const auto size = isMacError ? button.sizeThatFits(offer)
                               : sizeByModifying(button.titleLabel()->sizeThatFits(offer), insets.left + insets.right,
                                                 insets.top + insets.bottom);
  const auto roundedUp = [&](CGFloat length) {
    return roundedToScaleOf(length, button, FloatingPointRoundingRule::up);
  };
  return {roundedUp(size.width), roundedUp(size.height)};
}

struct ColumnText {
  std::string text{};
  Ref<UIFont> font{};
};
using ColumnButtons = std::optional<std::vector<CGSize>>;
// Both lists keep the order of what was passed in, so callers match frames to views by index.
struct Column {
  std::vector<CGRect> texts{}, buttons{};
  CGFloat height = 0;  // with the margins above and below
};

// Where all but the image stands, in a view of that width.
Column columnIn(CGFloat viewWidth, const std::vector<ColumnText>& texts, const ColumnButtons& buttons, bool showsImage,
                bool isMacError) {
  const auto width = textWidth(viewWidth, isMacError);
  // Rounds to a whole point: a view 375 wide with text 295 wide gives 187.5 - 148 = 39.5, and so
  // 39.
  const auto left = std::floor(viewWidth / 2 - std::ceil(width / 2));
  Column column;
  // The height is summed apart from y, starting with the title's top, the gap between the two
  // texts and the bottom margin. With an image, outside the Mac look, that is 98 + 5 + 30 = 133.
  // Texts 24 and 40 high make it 197, and two buttons 44 high add 30 + 44 + 20 + 44, for 335.
  column.height = topOfTitle(showsImage, isMacError) + textGap + bottomMargin;
  auto y = topOfTitle(showsImage, isMacError);
  for (const auto& [text, font] : texts) {
    const auto height = textHeight(text, width, font, 0);
    column.height += height;
    column.texts.push_back(CGRect(left, y, width, std::ceil(height)).integral());
    // Goes on from the lower edge of the rounded frame, so the next text can't overlap this one.
    y = column.texts.back().maxY() + textGap;
  }
  // An empty list still adds a margin to the height, whereas no list adds nothing.
  if (buttons) {
    column.height += bottomMargin;
    // y already stands textGap below the last text, so 15 more make the gap of 20.
    y += buttonGap - textGap;
    for (const auto& size : *buttons) {
      column.height += size.height + (column.buttons.empty() ? 0 : buttonGap);
      column.buttons.push_back({{left + std::ceil((width - size.width) / 2), y}, size});
      y += size.height + buttonGap;
    }
  }
  column.height = std::ceil(column.height);
  return column;
}

CGSize measuredButtonSize(const std::string& title, CGFloat width, bool isMacError) {
  // Allocated once and never deleted, so the buttons aren't destroyed while the program exits.
  // They are shared by all calls, which is why font and title are set anew before each
  // measurement.
  static auto& buttons = *new std::array<Ref<UIButton>, 2>;  // never shown; one for each look
  auto& button = buttons[isMacError];
  if (!button) button = makeActionButton(isMacError);
  if (const auto headerButton = as<HeaderButton>(button))
    headerButton->setFontUseCase(IdiomSpecificFontUseCase::productLockupSubtitle());  // in the text size of now
  button->setTitle(title, UIControl::State::normal);
  return buttonSize(*button, width, isMacError);
}

}

void InformationView::init(CGRect) { init(Style::default_); }

void InformationView::init(Style style) {
  style_ = style;
  imageView_ = make<UIImageView>();
  imageView_->setContentMode(ContentMode::scaleAspectFit);
  imageView_->setTintColor(UIColor::secondaryLabel());
  imageView_->setPreferredSymbolConfiguration(UIImageSymbolConfiguration{.pointSize = imageSide});
  titleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::informationTitle(), 2);
  subtitleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::informationSubtitle(), 2);
  UIView::init(CGRect());
  setLayoutMargins({});
  addSubview(imageView_);
  for (const auto& label : {titleLabel_, subtitleLabel_}) {
    addSubview(label);
    label->setNumberOfLines(0);  // which leaves the line break mode of two lines
    label->setTextAlignment(NSTextAlignment::center);
  }
  setBackgroundColor(Theme::backgroundColor());
}

void InformationView::apply(const std::string& title, const std::string& subtitle, Actions actions,
                            const std::optional<std::string>& symbolName) {
  titleLabel_->setText(title);
  subtitleLabel_->setText(subtitle);
  actions_ = std::move(actions);
  // Comes after actions_ is replaced, since it builds the buttons from that member.
  updateActionButtons();
  imageView_->setImage(symbolName ? UIImage::systemNamed(*symbolName) : nullptr);
}

void InformationView::apply(const InformationViewCoordinator& coordinator) {
  apply(coordinator.title(), coordinator.subtitle(), coordinator.actions(), coordinator.systemImageName());
}

// Rebuilds the buttons, one for each action and in the same order. actionButtonTapped() relies on
// this when it uses a button's position as the index of its action.
void InformationView::updateActionButtons() {
  for (const auto& button : std::exchange(actionButtons_, {})) {
    button->removeFromSuperview();
    button->removeTarget(this, UIControl::Event::touchUpInside);
  }
  if (!actions_) return;
  for (const auto& action : *actions_) {
    const auto button = makeActionButton(hasMacErrorLook(style_));
    button->setTitle(action->title(), UIControl::State::normal);
    button->addTarget({this, &InformationView::actionButtonTapped}, UIControl::Event::touchUpInside);
    addSubview(button);
    button->setTitleColor(tintColor(), UIControl::State::normal);
    actionButtons_.push_back(button);
  }
}

void InformationView::didMoveToWindow() {
  UIView::didMoveToWindow();
  // This is the only place that announces, so texts applied when the view is already in a window
  // aren't read out.
  if (window() && hasTexts()) announce(*titleLabel_->text(), subtitleLabel_->text());
}

void InformationView::tintColorDidChange() {
  UIView::tintColorDidChange();
  for (const auto& button : actionButtons_) button->setTitleColor(tintColor(), UIControl::State::normal);
}

void InformationView::actionButtonTapped(UIButton* from) {
  // Held for the length of the call, since a closure that applies new actions makes this view drop
  // the button.
  const auto sender = strong(from);
  const auto found = std::ranges::find(actionButtons_, sender);
  // A button that has been replaced in the meantime is no longer in the list, and its tap is
  // ignored.
  if (found == actionButtons_.end() || !actions_) return;
  const auto action = actions_->at(std::size_t(found - actionButtons_.begin()));  // kept: it may apply others
  if (action->closure()) action->closure()(sender);
}

bool InformationView::hasTexts() const { return titleLabel_->text() && subtitleLabel_->text(); }

CGFloat InformationView::height(CGFloat width, const std::string& title, const std::string& subtitle,
                                const Actions& actions, Style style, bool showImage) {
  const auto isMacError = hasMacErrorLook(style);
  ColumnButtons buttons;
  // Without actions the loop below runs over an empty list, so it never reaches into an absent
  // buttons.
  if (actions) buttons.emplace();
  for (const auto& action : actions.value_or(std::vector<Ref<ClosureAction>>()))
    if (action->title())
      buttons->push_back(measuredButtonSize(*action->title(), textWidth(width, isMacError), isMacError));
  return columnIn(width,
                  {{title, IdiomSpecificFontUseCase::informationTitle().font()},
                   {subtitle, IdiomSpecificFontUseCase::informationSubtitle().font()}},
                  buttons, showImage, isMacError)
      .height;
}

CGSize InformationView::sizeThatFits(CGSize size) const {
  if (!hasTexts()) return UIView::sizeThatFits(size);
  // The height is worked out for the width offered, while the width returned is the font's
  // readable one, whatever was offered.
  return {IdiomSpecificFontUseCase::productLockupSubtitle().font()->readableWidth(),
          height(size.width, *titleLabel_->text(), *subtitleLabel_->text(), actions_, style_,
                 imageView_->image() != nullptr)};
}

void InformationView::layoutSubviews() {
  UIView::layoutSubviews();
  if (!hasTexts()) return;
  const auto isMacError = hasMacErrorLook(style_);
  titleLabel_->setTextColor(isMacError ? UIColor::secondaryLabel() : Theme::primaryTextColor());
  subtitleLabel_->setTextColor(isMacError ? UIColor::secondaryLabel() : Theme::secondaryTextColor());

  const auto width = bounds().width();
  const bool showsImage = imageView_->image() != nullptr;
  // Present even without actions, unlike in height(). Only the frames of this column are used, so
  // the margin that an empty list adds to its height has no effect.
  ColumnButtons sizes(std::in_place);
  for (const auto& button : actionButtons_)
    sizes->push_back(buttonSize(*button, textWidth(width, isMacError), isMacError));
  const auto column =
      columnIn(width, {{*titleLabel_->text(), titleLabel_->font()}, {*subtitleLabel_->text(), subtitleLabel_->font()}},
               sizes, showsImage, isMacError);
  // columnIn() merely leaves room for the image, so it is placed here: in a width of 375 its left
  // edge is at (375 - 63) / 2 = 156.
  if (showsImage)
    imageView_->setFrame(CGRect(roundedToScaleOf((width - imageSide) / 2, *this), topMargin, imageSide, imageSide));
  titleLabel_->setFrame(column.texts[0]);
  subtitleLabel_->setFrame(column.texts[1]);
  // One size went in for each button, so the column has a frame at each of these indexes.
  for (std::size_t i = 0; i < actionButtons_.size(); ++i) actionButtons_[i]->setFrame(column.buttons[i]);
}

}
