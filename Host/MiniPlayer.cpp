#include "Host/MiniPlayer.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIProgressView.h"

namespace Host {

static Ref<UIButton> glyphButton(const std::string& glyph, const std::string& label, TargetAction action) {
  const auto button = UIButton::buttonWithType(UIButton::ButtonType::system);
  button->setImage(UIImage::systemNamed(glyph), UIControl::State::normal);
  button->setAccessibilityLabel(label);
  button->addTarget(std::move(action), UIControl::Event::touchUpInside);
  return button;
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
  playPause_ = glyphButton("pause.fill", "Pause", {this, &MiniPlayer::togglePlaying});
  forward_ = UIButton::buttonWithType(UIButton::ButtonType::system);
  forward_->setTitle("+30", UIControl::State::normal);
  forward_->setAccessibilityLabel("Skip 30 seconds");
  forward_->addTarget({this, &MiniPlayer::skipForward}, UIControl::Event::touchUpInside);
  progress_ = make<UIProgressView>();
  for (const auto& view : std::vector<Ref<UIView>>{line_, progress_, title_, open_, playPause_, forward_})
    addSubview(view);
  subscription_ = player_->item()->sink(weakly(this, &MiniPlayer::show));
}

void MiniPlayer::openPlayer() { player_->presentNowPlaying(true); }
void MiniPlayer::skipForward() { player_->skip(30); }
void MiniPlayer::togglePlaying() {
  const auto item = player_->item()->value();
  if (!item) return;
  if (item->isPaused) {
    player_->resume();
  } else {
    player_->pause();
  }
}

void MiniPlayer::show(const std::optional<PlayingItem>& item) {
  if (isHidden() == item.has_value()) {
    setHidden(!item);
    if (superview()) superview()->setNeedsLayout();
  }
  if (!item) return;
  title_->setText(item->title);
  open_->setAccessibilityLabel(item->title);
  playPause_->setImage(UIImage::systemNamed(item->isPaused ? "play.fill" : "pause.fill"), UIControl::State::normal);
  playPause_->setAccessibilityLabel(item->isPaused ? "Play" : "Pause");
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
