/*
 * Shows the picture of an AVPlayer with a play button, a done button and an error text above it.
 * The view's own layer is the player layer, so the picture needs no layout here. A player may be
 * set before the view is loaded; playerDidChange then takes it over at the end of viewDidLoad,
 * when the layer and the controls exist. From then on two subscriptions, to the rate and to the
 * status of the item, refresh the button and the error text.
 */
#include "Platform/Media/AVPlayerViewController.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVPlayerLayer.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"

namespace CorvinaKit {

namespace {

constexpr CGFloat buttonSize = 44, margin = 16;

struct PlayerView : UIView {
  Ref<CALayer> makeLayer() override { return make<AVPlayerLayer>(); }
};

Ref<UIButton> buttonOverVideo() {  // dark behind the white, so that it stands out from any picture
  auto button = UIButton::buttonWithType(UIButton::ButtonType::system);
  button->setBackgroundColor(UIColor::black()->withAlphaComponent(0.5));
  // Half of the height of 44 makes a square button a circle, and gives a wider one round ends.
  button->layer()->setCornerRadius(buttonSize / 2);
  return button;
}

}

void AVPlayerViewController::init() {
  UIViewController::init();
  setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
}

std::vector<UIKeyCommand> AVPlayerViewController::keyCommands() {
  // Without a presenter there is nothing to dismiss, so Escape is not taken. The done button hides
  // on the same condition.
  if (!presentingViewController()) return {};
  return {{UIKeyCommand::inputEscape, 0, {this, &AVPlayerViewController::finish}}};
}

void AVPlayerViewController::setPlayer(Ref<AVPlayer> player) {
  player_ = std::move(player);
  // Until the view is loaded there is neither a layer nor a button to update.
  if (isViewLoaded()) playerDidChange();
}

void AVPlayerViewController::loadView() { setView(make<PlayerView>()); }

void AVPlayerViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::black());
  view()->setTintColor(UIColor::white());
  // The cast relies on loadView, whose PlayerView makes an AVPlayerLayer as its layer.
  playerLayer_ = as<AVPlayerLayer>(view()->layer());
  playButton_ = buttonOverVideo();
  playButton_->setPreferredSymbolConfiguration({.pointSize = 22}, UIControl::State::normal);
  playButton_->addTarget({this, &AVPlayerViewController::togglePlaying}, UIControl::Event::touchUpInside);
  doneButton_ = buttonOverVideo();
  doneButton_->setContentEdgeInsets({0, margin, 0, margin});
  doneButton_->setTitle(systemText("Done"), UIControl::State::normal);
  doneButton_->addTarget({this, &AVPlayerViewController::finish}, UIControl::Event::touchUpInside);
  errorLabel_ = make<UILabel>();
  errorLabel_->setFont(UIFont::preferredFont(UIFont::TextStyle::body));
  errorLabel_->setAdjustsFontForContentSizeCategory(true);
  errorLabel_->setTextColor(UIColor::white());
  errorLabel_->setTextAlignment(NSTextAlignment::center);
  errorLabel_->setNumberOfLines(0);
  view()->addSubview(errorLabel_);
  view()->addSubview(playButton_);
  view()->addSubview(doneButton_);
  playerDidChange();
}

void AVPlayerViewController::viewWillLayoutSubviews() {
  UIViewController::viewWillLayoutSubviews();
  const auto area = view()->bounds().inset(view()->safeAreaInsets());
  playButton_->setFrame({area.midX() - buttonSize / 2, area.maxY() - buttonSize - margin, buttonSize, buttonSize});
  // Keeps long errors clear of both buttons: 44 + 16 = 60 points stay free at the top and at the
  // bottom.
  errorLabel_->setFrame(area.inset({buttonSize + margin, margin, buttonSize + margin, margin}));
  const auto done = doneButton_->sizeThatFits(area.size);
  // Without a safe area inset the button begins 8 points below the edge; with one of 47 it begins
  // at 47.
  doneButton_->setFrame({area.minX() + margin, std::max(area.minY(), margin / 2), done.width, buttonSize});
  doneButton_->setHidden(!presentingViewController());
}

void AVPlayerViewController::playerDidChange() {
  playerLayer_->setPlayer(player_);
  // The new subscription replaces that to the former player, which then no longer reaches this
  // controller.
  rate_ = player_ ? player_->rate()->sink(weakly(this, &AVPlayerViewController::updatePlayButton))
                  : Combine::AnyCancellable();
  const auto item = player_ ? player_->currentItem() : nullptr;
  status_ = item ? item->status()->sink(weakly(this, &AVPlayerViewController::updateError)) : Combine::AnyCancellable();
  updatePlayButton();
  updateError();
}

void AVPlayerViewController::updateError() {
  const auto error = player_ ? player_->error() : std::nullopt;
  errorLabel_->setText(error);
  // No error clears the text and brings the button back, for instance after a change of player.
  playButton_->setHidden(error.has_value());
}

void AVPlayerViewController::updatePlayButton() {
  const bool isPlaying = player_ && player_->rate()->value() > 0;
  playButton_->setImage(UIImage::systemNamed(isPlaying ? "pause.fill" : "play.fill"), UIControl::State::normal);
  playButton_->setAccessibilityLabel(isPlaying ? systemText("Pause") : systemText("Play"));
}

void AVPlayerViewController::togglePlaying() {
  if (!player_) return;
  // The same test as in updatePlayButton, so a tap does what the symbol shows.
  if (player_->rate()->value() > 0) return player_->pause();
  const auto item = player_->currentItem();
  // At 10 of 10 seconds there is nothing left to play, so it goes back first. An indefinite
  // duration is NaN in seconds, for which the comparison is false.
  if (item && item->currentTime().seconds() >= item->duration().seconds()) player_->seek({});  // once more
  player_->play();
}

void AVPlayerViewController::finish() { dismiss(true); }

}
