/*
 * Small helpers that episode rows call for actions, artwork, ordinals, fades and play controls;
 * none keeps state of its own.
 */
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<Action> titleAction(const LegacyEpisodeLockup& of) {
  // Null only if the lockup has neither action.
  return of.titleAction() ? of.titleAction() : of.clickAction();
}

UIView::ContentMode episodeArtworkContentMode(const ArtworkCrop& crop) {
  return crop == ArtworkCrop::boundingBox ? UIView::ContentMode::bottom : crop.preferredContentMode();
}

CGSize ordinalSize(const DynamicTypeLabel& label) {
  const auto text = label.text().value_or("");
  if (text.empty()) return {};
  constexpr CGFloat digitWidth = 12;
  auto size = label.intrinsicContentSize();
  // A text of 2 digits gets at least 2 * 12 = 24, one of 4 gets 48; a wider text keeps its own
  // width.
  size.width = std::max(size.width, digitWidth * CGFloat(characterCount(text)));
  return size;
}

void fadeTexts(GradientView& below, CGFloat trailingWidth) {
  constexpr CGFloat fadeWidth = 30;
  // At least 1: it is divided by below, and a view not yet laid out has width 0.
  const auto width = std::max<CGFloat>(below.bounds().width(), 1);
  // Gives a place as a part of the width: 300 wide with trailingWidth 60, the fade runs from 210 /
  // 300 = 0.7 to 240 / 300 = 0.8, or from 0.3 to 0.2 if read from right to left.
  const auto at = [&](CGFloat fromTrailing) {
    return CGPoint{(below.isRightToLeft() ? fromTrailing : width - fromTrailing) / width, 0};
  };
  const auto background = Theme::backgroundColor();
  below.setGradient(Gradient{.colors = {background->withAlphaComponent(0), background},
                             .startPoint = at(trailingWidth + fadeWidth),
                             .endPoint = at(trailingWidth)});
}

Ref<PlayControlsPresenter> makePlayControlsPresenter(const Ref<BaseObjectGraph>& asPartOf) {
  const auto style = isFeatureEnabled(Corvina::newPlayButton) ? PlayControlsStyle::full : PlayControlsStyle::oldFull;
  return make<PlayControlsPresenter>(style, PlayControlsIconsSet::medium(), asPartOf);
}

}
