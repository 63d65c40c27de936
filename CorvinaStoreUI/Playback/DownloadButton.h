// Downloads an episode, and shows how far the download has come.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Buttons/DownloadButtonPresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/CircularProgressView.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"

namespace CorvinaKit::CorvinaStoreUI {

struct DownloadButtonStyle {  // DownloadButton::Style
  Glyph notDownloadedGlyph{};
  CircularProgressStyle progressStyle{};
  Glyph downloadedGlyph{};
  bool invertDownloadGlyph = false;  // once downloaded, the glyph is cut out of a disc
};

class DownloadButton : public GlyphButton, public DownloadButtonView {
 public:
  void init(DownloadButtonStyle style, AutolayoutMode autolayoutMode);  // without a presenter it does nothing yet
  void init(DownloadButtonStyle style, DownloadButtonPresenter::Data data, AutolayoutMode autolayoutMode,
            const Ref<BaseObjectGraph>& graph);
  const Ref<DownloadButtonPresenter>& presenter() const { return presenter_; }
  void setPresenter(Ref<DownloadButtonPresenter> presenter);
  std::optional<EpisodeCellState> episodeCellState() const { return episodeCellState_; }
  void setEpisodeCellState(std::optional<EpisodeCellState> state);
  const Ref<CircularProgressView>& progressView() const { return progressView_; }  // none while nothing runs

  void update(DownloadButtonState state) override;
  std::optional<std::string> accessibilityLabel() const override;
  std::optional<std::string> accessibilityValue() const override;

 private:
  void show(CircularProgressView::ProgressState progress);

  DownloadButtonStyle style_{};
  std::optional<EpisodeCellState> episodeCellState_{};
  Ref<DownloadButtonPresenter> presenter_{};
  Ref<CircularProgressView> progressView_{};
};

}
