// The older control that adds an item to the library, downloads it, and shows how far that has come.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class UIFont;
class UIImage;
class UIImageView;
class UILabel;

namespace CorvinaStoreUI {

class LyraDownloadProgressView;

// Downloading and downloadPaused are shown by the ring, and the others except none by a picture
// that may be left out. The values are also the keys of the titles.
enum class LyraLibraryAddKeepLocalControlStatusType : std::uint8_t {
  none,
  add,
  keepLocal,
  waiting,
  downloading,
  downloadPaused,
  downloaded
};
// The progress is drawn by the ring alone, so it does not alter the look of a status without one.
struct LyraLibraryAddKeepLocalControlStatus {
  LyraLibraryAddKeepLocalControlStatusType statusType = LyraLibraryAddKeepLocalControlStatusType::none;
  double downloadProgress = 0;  // from 0 to 1
};

class LyraLibraryAddKeepLocalControl : public UIControl {
 public:
  using Status = LyraLibraryAddKeepLocalControlStatus;
  using StatusType = LyraLibraryAddKeepLocalControlStatusType;
  enum class DisplayStyle { default_, filled };  // filled: "add" stands on a capsule in the tint
  // Applies while downloading; a paused download shows the resume glyph whatever is chosen here.
  enum class DownloadingCenterIcon { stop, pause, none };
  enum class OfferButtonSize { regular, small };
  using UIControl::init;
  void init(CGRect frame) override;
  const Status& controlStatus() const { return status_; }
  // With animated, the ring grows to new progress, and a change to downloaded fills an existing
  // ring before it gives way. Other changes of type show at once.
  void setControlStatus(Status status, bool animated = false);
  // Empty if no title was set for that status, which differs from a title that is an empty string.
  std::optional<std::string> title(StatusType forControlStatusType) const;
  void setTitle(std::optional<std::string> title, StatusType forControlStatusType);
  void setDisplayStyle(DisplayStyle style);
  void setAllowsAddImage(bool allows);  // true
  void setAdjustsFontSizeToFitWidth(bool adjusts);  // false
  void setOfferButtonSize(OfferButtonSize size) {
    offerButtonSize_ = size;
  }  // this and the next: from the next status on
  void setDownloadingCenterIcon(DownloadingCenterIcon icon) { downloadingCenterIcon_ = icon; }
  void setControlHitOutsets(CGFloat outsets) { controlHitOutsets_ = outsets; }  // −16: touches count that far around it
  CGSize maximumSize(CGFloat preferredHeight) const;  // enough for every status

  void setHighlighted(bool isHighlighted) override;
  void touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override;
  void touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override;
  bool pointInside(CGPoint point, UIEvent* event) const override;
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override;
  // Uses the height offered and ignores the width, so the answer can be wider than the offer.
  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;

 private:
  // What picture() hands to showPicture(); without an image there is nothing to show.
  struct Picture {
    Ref<UIImage> image{};
    Ref<UIColor> tint{};  // none: the control's
    UIEdgeInsets insets{};
  };
  bool isFilled() const { return displayStyle_ == DisplayStyle::filled; }
  bool showsRing() const;
  // Runs the four steps after it, then asks for layout.
  void showStatus();
  void showRing();
  void showBackground();
  void showPicture();
  void showTitle();
  Picture picture() const;
  Ref<UIFont> titleFont(StatusType type) const;
  CGSize expectedSize(StatusType type, CGFloat preferredHeight) const;
  CGRect placed(CGSize size) const;

  Status status_{};
  // Goes up with each status that is accepted. A delayed update compares it with the number it
  // started from to learn whether it is outdated.
  int statusRevision_ = 0;
  std::map<StatusType, std::string> titles_{};
  DisplayStyle displayStyle_ = DisplayStyle::default_;
  DownloadingCenterIcon downloadingCenterIcon_ = DownloadingCenterIcon::stop;
  OfferButtonSize offerButtonSize_ = OfferButtonSize::regular;
  // The last of these is true from the first change of highlight until the touch ends or is
  // cancelled.
  bool allowsAddImage_ = true, adjustsFontSizeToFitWidth_ = false, wasHighlightedInThisTouch_ = false;
  CGFloat controlHitOutsets_ = -16;
  // Stored by showPicture() for layoutSubviews(), which needs it for the room and the place of the
  // picture.
  UIEdgeInsets pictureInsets_{};
  Ref<UIView> content_{};  // all of the following, which fade together
  // This and the three views after it are null while their part is absent, and the layout relies
  // on that.
  Ref<UIView> backgroundView_{};
  Ref<UIImageView> controlImageView_{};
  Ref<UILabel> controlTitleLabel_{};
  Ref<LyraDownloadProgressView> downloadProgressView_{};
};

}

}
