// Saves an episode, or forgets it.
#pragma once

#include "AppFamily/MercatorKit/Buttons/BookmarkButtonPresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"

namespace CorvinaKit::CorvinaStoreUI {

// Both the button and the view of its presenter: a tap goes out through the presenter, and the new
// state comes back through update.
class BookmarkNavButton : public GlyphButton, public BookmarkButtonView {
 public:
  void init(BookmarkButtonPresenter::Data data, const Ref<BaseObjectGraph>& graph, AutolayoutMode autolayoutMode);
  const Glyph& bookmarkGlyph() const { return bookmarkGlyph_; }  // while it isn't saved
  void setBookmarkGlyph(Glyph glyph);
  const Glyph& bookmarkedGlyph() const { return bookmarkedGlyph_; }
  void setBookmarkedGlyph(Glyph glyph);

  // Trusts the value it is given and doesn't store it.
  void update(bool isBookmarked) override;
  std::optional<std::string> accessibilityLabel() const override;
  std::optional<std::string> accessibilityValue() const override;

 private:
  void primaryActionTriggered() { presenter_->tap(); }

  // init draws the first of these; the second appears once update is called with true.
  Glyph bookmarkGlyph_ = Glyph::HeaderButtons::bookmark, bookmarkedGlyph_ = Glyph::HeaderButtons::bookmarked;
  // Null until init, which has to run before the other methods that use it.
  Ref<BookmarkButtonPresenter> presenter_{};
};

}
