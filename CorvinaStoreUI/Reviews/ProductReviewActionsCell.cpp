/*
 * Lays out two links in a shelf cell, on one line where they fit and otherwise on two. Building
 * the cell makes both buttons and their glyphs; a model then fills in titles and actions and hides
 * a button whose action is missing. The layout measures the buttons that still show, so it has to
 * follow the model, which asks for it with setNeedsLayout(). The shelf's estimate and the measured
 * height start from the same line height.
 */
#include "CorvinaStoreUI/Reviews/ProductReviewActionsCell.h"

#include <algorithm>
#include <cmath>

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

CGFloat reviewActionLineHeight(const UITraitCollection& traits) {
  return Dimension{32, IdiomSpecificFontUseCase::highlightItem()}.value(traits);
}

Ref<DynamicTypeButton> makeReviewActionButton(CGFloat spacing) {
  const auto button = make<DynamicTypeButton>(IdiomSpecificFontUseCase::highlightItem());
  auto configuration = UIButtonConfiguration::plain();
  configuration.contentInsets = {};
  configuration.imagePadding = spacing;
  button->setConfiguration(configuration);
  button->setHasFingerReach(true);
  return button;
}

// Works on a copy of the configuration and hands it back, so the insets and padding given when the
// button was made survive a new glyph.
void showReviewGlyph(UIButton& button, const Ref<UIImage>& image) {
  auto configuration = *button.configuration();
  configuration.image = image;
  button.setConfiguration(std::move(configuration));
}

// With no action the button loses its title and is hidden, which also takes it out of the widths
// that cellLayout() adds up.
void showReviewAction(UIButton& button, const Ref<Action>& action) {
  button.setHidden(!action);
  button.setTitle(action ? action->title() : std::nullopt, UIControl::State::normal);
  setAction(button, action, false);
}

}

ShelfCell ProductReviewActionsCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection& traits) {
  return {.layout = ShelfGrid{.columns = Grid::a,
                              .cellHeight = {.absolute = reviewActionLineHeight(traits)},
                              .usesEstimatedHeight = true}};
}

void ProductReviewActionsCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  const CGFloat spacing = isMac(traitCollection()) ? 4 : 9;
  writeReviewButton_ = makeReviewActionButton(spacing);
  supportButton_ = makeReviewActionButton(spacing);
  addSubviews(*contentView(), {writeReviewButton_, supportButton_});
  showGlyphs();
}

void ProductReviewActionsCell::showGlyphs() {  // as large as the texts beside them
  const auto scaled = [&](CGFloat length) { return UIFontMetrics().scaledValue(length, traitCollection()); };
  const auto support = frameworkImage("Support");
  const CGSize size{scaled(support->size().width), scaled(support->size().height)};
  // This image isn't a symbol with a point size to ask for, so it is redrawn at the scaled size.
  // As a template it takes the button's tint.
  const auto drawn = UIGraphicsImageRenderer(size).image([&] { support->draw(CGRect({}, size)); });
  showReviewGlyph(*writeReviewButton_, Glyph{"square.and.pencil", scaled(15)}.image());
  showReviewGlyph(*supportButton_, drawn->withRenderingMode(UIImageRenderingMode::alwaysTemplate));
}

void ProductReviewActionsCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewCell::traitCollectionDidChange(previous);
  showGlyphs();
}

void ProductReviewActionsCell::applyModel(const Ref<ReviewActions>& model) {
  showReviewAction(*writeReviewButton_, model->writeReviewAction());
  showReviewAction(*supportButton_, model->supportAction());
  setNeedsLayout();
}

std::optional<CellLayout> ProductReviewActionsCell::cellLayout() {
  const auto& content = *contentView();
  const auto width = content.bounds().width(), line = reviewActionLineHeight(traitCollection());
  // What is left of the width decides: in 350, buttons of 150 and 110 leave 90 and share a line;
  // in 200 they leave -60 and take two. Zero left still counts as fitting.
  auto rest = width;
  for (const auto& button : {writeReviewButton_, supportButton_})
    if (!button->isHidden()) rest -= button->sizeThatFits({}).width;
  const int lines = rest >= 0 ? 1 : 2;

  const auto place = [&](DynamicTypeButton& button, bool isAtEnd, CGFloat lineEnd) {
    auto size = button.sizeThatFits({});
    size.width = std::min(size.width, width);
    button.setFrame({{}, size});  // its baseline goes by its size
    const auto descent = -button.titleLabel()->font()->descender();
    // The descender is negative, so descent is positive. For a line ending at 32, a descent of 4
    // and a baseline 16 below the button's top, y is 12, and the baseline lies at 28.
    const auto y = std::floor(lineEnd - descent - button.firstBaselineFromTop());
    button.setFrame(leadingRect({{isAtEnd ? width - size.width : 0, y}, size}, content));
  };
  place(*writeReviewButton_, false, line);
  place(*supportButton_, lines == 1, lines * line);
  return CellLayout{.height = lines * line};
}

}
