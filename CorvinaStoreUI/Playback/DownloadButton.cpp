/*
 * Shows the state of a download and passes taps on to a presenter. The presenter answers through
 * update, which picks a glyph or lays a progress ring over the button; the ring exists only while
 * a download waits or runs. The accessibility texts ask the presenter for its state instead of
 * reading what was last drawn.
 */
#include "CorvinaStoreUI/Playback/DownloadButton.h"

#include <utility>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/Services/AXDurationString.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {

void DownloadButton::init(DownloadButtonStyle style, AutolayoutMode autolayoutMode) {
  style_ = std::move(style);
  GlyphButton::init({}, style_.notDownloadedGlyph, {}, Style::default_, Layout::glyphOnly, autolayoutMode);
  // The button holds this action, so a strong reference back would keep it alive for good. The
  // presenter is looked up at each tap, so one that is set or replaced later is the one that gets
  // it.
  addAction(make<UIAction>("", weakly(this,
                                      [](DownloadButton& self) {
                                        if (const auto presenter = self.presenter_) presenter->tap();
                                      })),
            Event::primaryActionTriggered);
  setAccessibilityIdentifier("corvina.downloadNavButton");
}

void DownloadButton::init(DownloadButtonStyle style, DownloadButtonPresenter::Data data, AutolayoutMode autolayoutMode,
                          const Ref<BaseObjectGraph>& graph) {
  init(std::move(style), autolayoutMode);
  setPresenter(make<DownloadButtonPresenter>(std::move(data), graph));
}

// The old presenter is detached first, or it could go on updating this button. The button holds
// its presenter and is held only weakly in return. Null leaves it without one.
void DownloadButton::setPresenter(Ref<DownloadButtonPresenter> presenter) {
  if (presenter_) presenter_->setView({});
  presenter_ = std::move(presenter);
  if (presenter_) presenter_->setView(weak(this));
}

// Kept even while there is no ring, because show gives it to the next one.
void DownloadButton::setEpisodeCellState(std::optional<EpisodeCellState> state) {
  episodeCellState_ = state;
  if (progressView_) progressView_->setEpisodeCellState(state);
}

// While waiting or running, the last glyph stays set beneath the ring. In the other states the
// ring goes, and the overlay is cleared only if there was one.
void DownloadButton::update(DownloadButtonState state) {
  using Kind = DownloadButtonState::Kind;
  if (state.kind == Kind::notDownloaded) setGlyph(style_.notDownloadedGlyph);
  if (state.kind == Kind::downloaded) setGlyph(style_.downloadedGlyph);
  setActive(state.kind == Kind::downloaded && style_.invertDownloadGlyph);
  if (state.kind == Kind::running) return show(state.fraction);
  if (state.kind == Kind::waiting) return show({});
  if (std::exchange(progressView_, nullptr)) setCustomOverlay(nullptr);
}

// Reuses the ring from one update to the next, so progress moves on in the same view. An empty
// progress means that the extent isn't known.
void DownloadButton::show(CircularProgressView::ProgressState progress) {
  if (!progressView_) {
    progressView_ = make<CircularProgressView>(style_.progressStyle);
    // Touches must reach the button beneath, which handles the tap.
    progressView_->setUserInteractionEnabled(false);
    progressView_->setEpisodeCellState(episodeCellState_);
    setCustomOverlay(progressView_);
  }
  progressView_->setProgressState(progress);
}

// Whatever is neither downloaded nor still to be downloaded is read out as downloading, waiting
// included.
std::optional<std::string> DownloadButton::accessibilityLabel() const {
  using Kind = DownloadButtonState::Kind;
  if (!presenter_) return GlyphButton::accessibilityLabel();
  const auto kind = presenter_->state().kind;
  return localizedString(kind == Kind::notDownloaded ? "AX_DOWNLOAD_BUTTON"
                         : kind == Kind::downloaded  ? "AX_DOWNLOADED_BUTTON"
                                                     : "AX_DOWNLOADING_BUTTON");
}

// Only a running download has a value of its own: a fraction of 0.42 is read out as 42%.
std::optional<std::string> DownloadButton::accessibilityValue() const {
  const auto state = presenter_ ? presenter_->state() : DownloadButtonState();
  if (state.kind != DownloadButtonState::Kind::running) return GlyphButton::accessibilityValue();
  return UIAXFormatFloatWithPercentage(state.fraction);
}

}
