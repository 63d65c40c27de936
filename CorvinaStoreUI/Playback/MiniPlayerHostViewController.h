// Shows one controller and above its lower edge the host's mini player, for which it keeps room.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/HostingViewController.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

class MiniPlayerControllerProtocol {  // for the host's mini player, a view controller
 public:
  virtual ~MiniPlayerControllerProtocol() = default;
  virtual void setContentInsets(UIEdgeInsets insets) = 0;
  virtual Ref<UIInteraction> tearDown() = 0;
  virtual void setUp(Ref<UIInteraction> interaction) = 0;
};

class MiniPlayerHostViewController : public UIViewController,
                                     public HostingViewController,
                                     public MiniPlayerHostingViewController {
 public:
  static constexpr CGFloat playerHeight = 65;
  void init(Ref<UIViewController> contentViewController, Ref<MiniPlayerControllerProtocol> miniPlayer = {});
  Ref<UIViewController> contentViewController() const override { return content_; }
  void setContentViewController(Ref<UIViewController> controller) override;
  Ref<UIInteraction> tearDown() override;  // null without a mini player
  void setUp(Ref<UIInteraction> interaction) override;

  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;
  Ref<UIViewController> childForStatusBarStyle() const override { return content_; }

 private:
  void embed();

  Ref<UIViewController> content_;
  Ref<MiniPlayerControllerProtocol> miniPlayer_;
};

}
