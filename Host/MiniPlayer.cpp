#include "Host/MiniPlayer.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIProgressView.h"

namespace Host {

Ref<UIButton> playerButton(const std::string& face, const std::string& label, TargetAction action) {
  const auto button = UIButton::buttonWithType(UIButton::ButtonType::system);
  if (const auto glyph = UIImage::systemNamed(face)) {
    button->setImage(glyph, UIControl::State::normal);
  } else {
    button->setTitle(face, UIControl::State::normal);
  }
  button->setAccessibilityLabel(label);
  button->addTarget(std::move(action), UIControl::Event::touchUpInside);
  return button;
}

void showPlayPause(UIButton& button, bool isPaused) {
  button.setImage(UIImage::systemNamed(isPaused ? "play.fill" : "pause.fill"), UIControl::State::normal);
  button.setAccessibilityLabel(isPaused ? "Play" : "Pause");
}

void MiniPlayer::init(Ref<SamplePlayer> player) {
  player_ = std::move(player);
  UIView::init();
  setBackgroundColor(UIColor::secondarySystemBackground());
  line_ = make<UIView>();
  line_->setBackgroundColor(UIColor::separator());
  title_ = make<UILabel>();
  title_->setFont(UIFont::preferredFont(UIFont::TextStyle::subheadline));
  title_->setMaximumContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);
  title_->setAdjustsFontForContentSizeCategory(true);
  open_ = make<UIButton>();
  open_->addTarget({this, &MiniPlayer::openPlayer}, UIControl::Event::touchUpInside);
  playPause_ = playerButton("pause.fill", "Pause", {player_.get(), &SamplePlayer::togglePlaying});
  forward_ = playerButton("+30", "Skip 30 seconds", {this, &MiniPlayer::skipForward});
  progress_ = make<UIProgressView>();
  for (const auto& view : std::vector<Ref<UIView>>{line_, progress_, title_, open_, playPause_, forward_})
    addSubview(view);
  subscription_ = player_->item()->sink(weakly(this, &MiniPlayer::show));
}

void MiniPlayer::openPlayer() { player_->presentNowPlaying(true); }
void MiniPlayer::skipForward() { player_->skip(30); }

void MiniPlayer::show(const std::optional<PlayingItem>& item) {
  if (isHidden() == item.has_value()) {
    setHidden(!item);
    if (superview()) superview()->setNeedsLayout();
  }
  if (!item) return;
  title_->setText(item->title);
  open_->setAccessibilityLabel(item->title);
  showPlayPause(*playPause_, item->isPaused);
  progress_->setProgress(float(item->position / item->duration));
}

void MiniPlayer::layoutSubviews() {
  UIView::layoutSubviews();
  constexpr CGFloat side = 44, margin = 16;
  const auto size = bounds().size;
  const auto place = [&](UIView& view, CGRect rect) { view.setFrame(leadingRect(rect, *this)); };
  const auto top = (height - side) / 2;
  place(*line_, {0, 0, size.width, 0.5});
  place(*progress_, {0, height - 2, size.width, 2});
  place(*forward_, {size.width - margin - side, top, side, side});
  place(*playPause_, {size.width - margin - 2 * side, top, side, side});
  const auto textWidth = std::max<CGFloat>(0, size.width - 2 * margin - 2 * side - 8);
  place(*title_, {margin, 0, textWidth, height});
  place(*open_, {0, 0, margin + textWidth, height});
}

void MiniPlayerInteraction::didMove(UIView* to) {
  UIInteraction::didMove(to);
  if (to) {
    to->addSubview(miniPlayer_);
  } else {
    miniPlayer_->removeFromSuperview();
  }
}

}
