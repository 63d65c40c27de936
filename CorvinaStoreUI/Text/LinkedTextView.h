// A short text in which some pieces run an action when they are tapped.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

class DynamicTypeTextView;
struct FontUseCase;

class LinkedTextView : public UIView, public UITextViewDelegate {
 public:
  struct Item {
    // Has to occur in the text letter for letter to become a link.
    std::string text{};
    Ref<Action> action{};
  };
  // Has to run before the other methods, which use the text view that it makes.
  void init(const FontUseCase& useCase);
  const Ref<DynamicTypeTextView>& textView() const { return textView_; }
  const std::optional<std::string>& text() const { return text_; }
  const std::vector<Item>& items() const { return items_; }
  // Replaces text and items together. An item that isn't found behind the one before it stays in
  // items() but gets no link.
  void setText(std::optional<std::string> text, std::vector<Item> items);  // which stand in the text in this order
  // Answers nothing for a URL that belongs to none of the current items.
  std::optional<Item> itemFor(const URL& url) const;

  bool textViewShouldInteractWithURL(UITextView& view, const URL& url, NSRange in,
                                     UITextItemInteraction interaction) override;
  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize size) const override;

 private:
  // Takes an index into items_, which must be in range.
  std::optional<URL> linkOf(std::size_t item) const;

  // Empty until init.
  Ref<DynamicTypeTextView> textView_{};
  std::vector<Item> items_{};
  std::optional<std::string> text_{};
};

}

}
