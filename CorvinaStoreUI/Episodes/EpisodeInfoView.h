// The text of an episode's row: caption, title, summary, and in charts a footer. It follows how far the episode was
// played. Title and summary share their lines: what the title leaves is the summary's.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoViewStyle.h"
#include "CorvinaStoreUI/Playback/InlineNowPlayingIndicator.h"
#include "CorvinaStoreUI/Primitives/HoverableView.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
class LegacyEpisodeLockup;
class StoreDataProvider;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class EpisodeEyebrowView;

class EpisodeInfoView : public UIView,
                        public HoverableView,
                        public InlineNowPlayingIndicatorCoordinating,
                        public PlaybackStatusViewProtocol {
 public:
  using Indicator = InlineNowPlayingIndicator;
  void init(EpisodeInfoViewStyle style, EpisodeInfoViewCapabilities capabilities, const Ref<BaseObjectGraph>& graph);
  void apply(const Ref<LegacyEpisodeLockup>& episode);
  void prepareForReuse();
  void beginUpdates(), endUpdates();  // of the captions; by itself when it enters and leaves a window

  // The size that it needs at this width, none without any text. An episode is measured once for each width.
  CGSize prepareForLayout(CGFloat fitting);
  static CGFloat estimatedHeight(EpisodeInfoViewStyle of, const UITraitCollection& traits);  // of any episode

  const Ref<EpisodeEyebrowView>& eyebrowView() const { return eyebrowView_; }  // each of these may be none
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<DynamicTypeLabel>& descriptionLabel() const { return descriptionLabel_; }
  const Combine::Subject<EpisodePlayState>& playStatePublisher() const { return playStatePublisher_; }  // as shown
  void setSuperviewSelected(bool isSelected);

  void updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) override;
  void setInitialPlayState(const EpisodePlayState& state) override;
  void playStateDidChange(const EpisodePlayState& state) override;
  void inlineNowPlayingIndicatorWillChangeFrom(Indicator& indicator, State from, State to) override;
  void inlineNowPlayingIndicatorChangingFrom(Indicator& indicator, State from, State to) override;
  void inlineNowPlayingIndicatorDidChangeFrom(Indicator&, State, State, bool) override {}
  void willMoveToWindow(UIWindow* window) override;
  void didMoveToWindow() override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;
  void layoutSubviews() override;

 private:
  struct Line {
    Ref<UIView> view{};
    CGRect frame{};  // x counts from the leading edge
  };
  void makeLine(EpisodeInfoViewElement element);
  void configureTitle(const LegacyEpisodeLockup& episode);
  void configureDescription(const LegacyEpisodeLockup& episode);
  void configureFooter(const Ref<LegacyEpisodeLockup>& episode);
  void followPlayState(const LegacyEpisodeLockup& episode);
  void showInFooter(const std::optional<std::string>& caption, const LegacyEpisodeLockup& episode);
  void show(DynamicTypeLabel& label, const std::optional<std::string>& text);
  void titleTapped();
  void updateTitleUnderline();
  void contentDidChange();
  std::vector<Line> lines(CGFloat width) const;
  void shareLines(int titleLines);

  EpisodeInfoViewStyle style_{};
  EpisodeInfoViewCapabilities capabilities_{};
  Ref<StoreDataProvider> storeDataProvider_{};
  Ref<Action> titleAction_{};
  Ref<PlaybackStatusPresenter> playbackStatusObservance_{};
  Ref<Indicator> nowPlayingIndicator_{};
  Ref<EpisodeEyebrowView> eyebrowView_{};
  Ref<DynamicTypeLabel> titleLabel_{}, descriptionLabel_{}, footerLabel_{};
  Combine::Subject<EpisodePlayState> playStatePublisher_{};
  Ref<EyebrowBuilder> eyebrowBuilder_{}, footerBuilder_{};
  Ref<LegacyEpisodeLockup> footerEpisode_{};
  std::vector<Combine::AnyCancellable> captionUpdates_{};
  bool isHoveringOnTitle_ = false;
};

}

}
