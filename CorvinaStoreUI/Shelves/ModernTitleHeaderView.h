// The title above a shelf, with its subtitle, a small artwork and a button; the title may open a menu or a page.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/UUID.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit {

// Forward declarations are enough here because the view holds these types only through Ref. A file
// that calls their methods includes their headers itself, as the tests do for the label and the
// button.
class UIButton;
class UIStackView;
class UIVisualEffectView;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class ArtworkView;
class DynamicTypeLabel;
class HeaderButton;

struct TitleHeaderStyle {  // fonts, and distances from baseline to baseline
  // A copied style keeps the id of its source, so a copy with other fonts or distances needs an id
  // of its own to count as another style.
  UUID id = UUID::random();  // identifies the style: header views are styled anew only when it changes
  Dimension topSpace{};
  FontUseCase titleUseCase = IdiomSpecificFontUseCase::title2Emph();
  // The button takes whatever subtitle font the style is initialized with, unless it is given its
  // own. That relies on this order of declaration, and a later assignment to subtitleUseCase does
  // not carry over.
  FontUseCase subtitleUseCase = IdiomSpecificFontUseCase::subhead(), buttonUseCase = subtitleUseCase;
  UIImageSymbolConfiguration buttonSymbolConfiguration{};
  Dimension titleSubtitleSpace{}, bottomSpace{};

  static const TitleHeaderStyle &medium(), &mediumSpacious(), &mediumExtraSpacious();
  static const TitleHeaderStyle &mediumEyebrow(), &mediumSpaciousEyebrow(), &mediumExtraSpaciousEyebrow();
  static const TitleHeaderStyle& large();
};

// The height comes from layout: callers fix a width, ask for the fitting height and set the frame
// from it.
class ModernTitleHeaderView : public UICollectionReusableView {
 public:
  using Style = TitleHeaderStyle;
  enum class SeparatorOptions { marginToEdge, marginToMargin, none };

  using UICollectionReusableView::init;
  // The using line above keeps the other init overloads of the base class visible, which this
  // override alone would hide.
  void init(CGRect frame) override;
  const Style& style() const { return style_; }
  void setStyle(const Style& style);
  SeparatorOptions separatorOptions() const { return separatorOptions_; }
  void setSeparatorOptions(SeparatorOptions options);
  bool forceHideButton() const { return forceHideButton_; }
  void setForceHideButton(bool hides);  // nor does the title lead anywhere
  // Views are reused, so each call has to replace what the last shelf left, its title action
  // included. Without a header the title becomes empty and the button hides.
  void apply(const std::optional<Header>& header, const Ref<BaseObjectGraph>& objectGraph);
  bool accessibilityHasContextAction() const { return accessibilityHasContextAction_; }
  const Ref<DynamicTypeLabel>& accessibilityTitleLabel() const { return titleLabel_; }
  const Ref<DynamicTypeLabel>& accessibilitySubtitleLabel() const { return subtitleLabel_; }
  const Ref<HeaderButton>& accessibilityHeaderButton() const { return button_; }

  // Before there is a view: one line for each text.
  static CGFloat roughHeightEstimate(const Header& header, const Style& style, const UITraitCollection& traits);

  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void updateConstraints() override;
  void layoutSubviews() override;
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override;

 private:
  void buildViews();
  void applyStyle(), applySpacing();
  void stackButton();
  void arrangeLabels(bool subtitleFirst);
  void renewBaselines();
  void showArtwork(const std::optional<ArtworkModel>& artwork, const Ref<BaseObjectGraph>& objectGraph);
  void loadArtwork(const ArtworkModel& artwork, const Ref<BaseObjectGraph>& objectGraph);
  void showTitle();
  void setTitleAction(const Ref<Action>& action);  // null: it is a plain title
  void updateButtonVisibility();
  void titleButtonPressed(), titleButtonReleased();

  // Held by value with its id, so the view does not depend on the lifetime of the style it was
  // given.
  Style style_ = Style::medium();
  SeparatorOptions separatorOptions_ = SeparatorOptions::none;
  bool forceHideButton_ = false, accessibilityHasContextAction_ = false;
  // Starts empty, which equals neither true nor false, so a comparison with either finds a
  // difference on a new view.
  std::optional<bool> isButtonStacked_{};
  Header header_{};
  std::optional<ArtworkModel> artwork_{};  // the one that is shown
  // An AnyCancellable cancels when it is destroyed, so a load does not outlive the view.
  Combine::AnyCancellable artworkLoad_{};

  Ref<UIView> separator_{};
  Ref<UIVisualEffectView> backgroundView_{};
  Ref<UIStackView> horizontalParentStack_{}, horizontalSubStack_{}, verticalSubStack_{};
  Ref<ArtworkView> artworkView_{};
  Ref<DynamicTypeLabel> titleLabel_{}, subtitleLabel_{};
  Ref<UIButton> titleButton_{};
  Ref<HeaderButton> button_{};
  Ref<NSLayoutConstraint> topConstraint_{}, bottomConstraint_{};
};

}

}
