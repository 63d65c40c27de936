// An episode as search results and the preview above a context menu show it: artwork with its progress, and beside it
// texts that share four lines. The found words are marked. On the Mac the pointer brings a button for the menu.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/CellWithBackground.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Playback/InlineNowPlayingIndicator.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIButton;

namespace CorvinaUI {
struct LanguageAwareString;
}
namespace MercatorKit {
class Action;
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class ArtworkView;
class DynamicTypeLabel;
class EpisodeEyebrowView;
class GradientView;
class LegacyArtworkWithPlaybackStatusView;
class MarkedLabel;

class EpisodeView : public UIView,
                    public HoverableLegacyCellWithArtworkContainer,
                    public LegacyCellWithArtworkView,
                    public CellWithBackgroundNeighbor,
                    public InlineNowPlayingIndicatorCoordinating,
                    public PlaybackStatusViewProtocol {
 public:
  // A preview keeps the full sizes on every device and its estimate expects a longer title. The
  // static sizes make no difference between a row and a tile.
  enum class Style { searchRow, searchTile, preview };
  // 60 points on a phone or in compact surroundings, else 102. The Mac and previews keep 102 at
  // any width.
  static CGFloat artworkSide(const UITraitCollection& traits, Style style);
  static FontUseCase summaryFontUseCase(const UITraitCollection& traits, Style style);
  static CGFloat textInset(const UITraitCollection& traits, Style style);  // from the leading edge
  // It counts on a fixed number of lines and needs no view, so it can differ from what
  // heightFitting answers once the texts are known.
  static CGFloat estimatedHeight(Style style, const UITraitCollection& traits);  // of any episode

  void init(Style style);
  void apply(const Ref<LegacyEpisodeLockup>& episode);
  void prepareForReuse();
  std::vector<UIAccessibilityCustomAction> accessibilityCustomActions() const override;
  bool accessibilityIsPlaying() const { return playState_.isEpisodePlaying(); }
  void accessibilityPerformPlayPauseAction();
  // More than a measurement: it moves the subviews and hides summaries that get no line, as a
  // layout does. The next layoutSubviews places them again for the actual bounds.
  CGFloat heightFitting(CGFloat width) { return placeSubviews(width); }  // of this episode

  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<MarkedLabel>& summaryLabel() const { return summaryLabel_; }
  const Ref<MarkedLabel>& secondSummaryLabel() const { return secondSummaryLabel_; }
  const Ref<UIButton>& contextButton() const { return contextButton_; }  // on the Mac

  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }
  Ref<UIView> backgroundView() const override { return backgroundView_; }  // in the rows of the Mac
  void setHovering(bool isHovering) override;
  void updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) override;
  void playStateDidChange(const EpisodePlayState& state) override;
  void inlineNowPlayingIndicatorWillChangeFrom(InlineNowPlayingIndicator&, State, State) override {}
  void inlineNowPlayingIndicatorChangingFrom(InlineNowPlayingIndicator&, State from, State to) override;
  void inlineNowPlayingIndicatorDidChangeFrom(InlineNowPlayingIndicator&, State, State, bool) override {}
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void layoutSubviews() override;

 private:
  void makeMacControls();
  void showSummaries();
  void show(MarkedLabel& label, const std::optional<LanguageAwareString>& text);
  void updateCaption();
  void updateTitleUnderline();
  void titleTapped(), play();
  void playFrom(double seconds);
  // Measuring and layout both run this, so a change here reaches the two alike. It needs the
  // artwork container, the caption and the labels to exist, and can run repeatedly because it
  // decides anew each time which summaries show.
  CGFloat placeSubviews(CGFloat width);  // answers the height that they need
  // Zero without a button, and also with a button but no duration: then the texts run on below the
  // button and fade out there.
  CGFloat placeTrailingAccessories(CGFloat width);  // answers the width that they take

  Style style_{};
  Ref<LegacyArtworkWithPlaybackStatusView> artworkView_{};
  Ref<ArtworkContainer> artworkContainer_{};
  Ref<InlineNowPlayingIndicator> nowPlayingIndicator_{};
  Ref<EpisodeEyebrowView> captionView_{};
  // The duration can be missing. With it, the texts end before the button and the duration;
  // without it, a view that has a button needs textFade_.
  Ref<DynamicTypeLabel> titleLabel_{}, durationLabel_{};
  Ref<MarkedLabel> summaryLabel_{}, secondSummaryLabel_{};
  Ref<UIView> backgroundView_{};
  // Must exist wherever there is a button but no duration, as the layout then relies on it.
  Ref<GradientView> textFade_{};
  Ref<UIButton> contextButton_{};
  // While this is null, layoutSubviews leaves the artwork, the texts and the accessories where
  // they are.
  Ref<LegacyEpisodeLockup> episode_{};
  EpisodePlayState playState_{};
  bool isHoveringOnTitle_ = false;
};

}

}
