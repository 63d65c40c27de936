#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Controls/PopupSource.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIHoverGestureRecognizer;
class UIMenuElement;
class UIPanGestureRecognizer;
class UIScrollView;

struct MenuSection {
  std::string title{};
  std::vector<Ref<UIMenuElement>> elements{};
  bool isLoading = false;  // more elements are on their way
};

// Covers a window while a menu is open: the entries, a preview above them, and around both what closes the menu.
class MenuPanel : public UIView {
 public:
  static constexpr CGFloat width = 250, widthForLargeText = 400, widthOfPreview = 360;
  using UIView::init;
  void init(CGRect frame) override;
  void setSource(PopupSource source);  // the entries stand beside it, wherever it moves
  void setSections(const std::vector<MenuSection>& sections);
  void setPreview(Ref<UIView> view, CGSize size, bool hasShadow, Block tapped);  // width 0: `widthOfPreview`
  void follow(CGPoint finger), lift(CGPoint finger);  // a finger over the entries, or the keyboard's focus
  void layoutSubviews() override;
  void didMoveToWindow() override;
  void touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override;
  void touchesMoved(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override;
  void touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override;
  void touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override;

  std::function<void(const Ref<UIMenuElement>&)> chosen{};
  Block dismissed{};  // also when the window closes

 private:
  Ref<UIView> addLifted(const Ref<UIView>& view);  // answers the box around it, which has a shadow
  void place(UIView& box, CGPoint origin, CGSize size, CGFloat scale) const;
  CGFloat scaleOfPreview(CGSize room) const;  // at most 1
  void placeBelowOrAbove(CGSize entries, CGFloat scale, CGRect room);  // the scale is the preview's
  void placeBeside(CGSize entries, CGFloat scale, CGRect room);
  CGFloat widthOfEntries() const;  // without regard to the room
  CGFloat layOutEntries(CGFloat width);  // answers their height
  void previewTapped();
  void slid(UIPanGestureRecognizer* finger);
  void hovered(UIHoverGestureRecognizer* pointer);

  PopupSource source_{};
  CGRect near_{};  // in the window, when the source was last there
  Ref<UIView> box_{}, preview_{};
  Ref<UIScrollView> list_{};
  std::vector<Ref<UIView>> entries_{};
  CGSize previewSize_{};
  Block tapped_{};
};

}
