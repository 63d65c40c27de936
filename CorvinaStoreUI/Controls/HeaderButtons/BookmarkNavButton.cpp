/*
 * Shows one of two glyphs for a saved or unsaved episode. Taps go to the presenter, which holds
 * the state; the button keeps no copy, and asks the presenter again when a glyph is replaced or
 * the accessibility value is read.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/BookmarkNavButton.h"

#include <utility>

#include "AppFamily/MercatorKit/Base/Text.h"

namespace CorvinaKit::CorvinaStoreUI {

void BookmarkNavButton::init(BookmarkButtonPresenter::Data data, const Ref<BaseObjectGraph>& graph,
                             AutolayoutMode autolayoutMode) {
  // Made first, because the glyph setters and accessibilityValue use it without a check.
  presenter_ = make<BookmarkButtonPresenter>(std::move(data), graph);
  GlyphButton::init({}, bookmarkGlyph_, {}, Style::filledBackground, Layout::glyphOnly, autolayoutMode);
  addTarget({this, &BookmarkNavButton::primaryActionTriggered}, Event::primaryActionTriggered);
  setAccessibilityIdentifier("corvina.bookmarkNavButton");
  // The view is attached last, once the button is built, and weakly, since the button owns the
  // presenter.
  presenter_->setView(weak(this));
}

void BookmarkNavButton::setBookmarkGlyph(Glyph glyph) {
  bookmarkGlyph_ = std::move(glyph);
  update(presenter_->isBookmarked());
}
void BookmarkNavButton::setBookmarkedGlyph(Glyph glyph) {
  bookmarkedGlyph_ = std::move(glyph);
  update(presenter_->isBookmarked());
}

void BookmarkNavButton::update(bool isBookmarked) {
  setGlyph(isBookmarked ? bookmarkedGlyph_ : bookmarkGlyph_);
  // Tells assistive technology that the button has changed, even when only a glyph was replaced.
  UIAccessibility::post(UIAccessibility::Notification::layoutChanged, strong(this));
}

std::optional<std::string> BookmarkNavButton::accessibilityLabel() const {
  return localizedString("ACCESSIBILITY_BOOKMARK_LABEL");
}
std::optional<std::string> BookmarkNavButton::accessibilityValue() const {
  return localizedString(presenter_->isBookmarked() ? "ACCESSIBILITY_BOOKMARK_VALUE_ON"
                                                    : "ACCESSIBILITY_BOOKMARK_VALUE_OFF");
}

}
