// Confirms for a moment what the listener has just done.
#pragma once

#include <optional>
#include <string>

#include "CorvinaStoreUI/Controls/Presentation/HUDController.h"

namespace CorvinaKit {

class UIImage;
class UIImageView;
class UILabel;

namespace CorvinaStoreUI {

struct HUDType {  // texts are keys of the app's string table, or stand for themselves
  std::string title{};
  std::optional<std::string> subtitle{};
  Ref<UIImage> image{};
  CGFloat topGap = 19;  // above and below the image
  bool drawsCheckMark = false;
  static HUDType custom(std::string title, std::optional<std::string> subtitle, Ref<UIImage> image);
  static HUDType addToQueue(), playNext(), following(), addedToBookmarks(), removedFromBookmarks(), composedReview();
};

class HUDViewController : public HUDController {
 public:
  void init(HUDType type);
  void viewDidLoad() override;
  void viewDidAppear(bool animated) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void viewDidLayoutSubviews() override;

 protected:
  void didFadeIn() override;

 private:
  void drawCheckMark();

  HUDType type_;
  Ref<UILabel> primaryLabel_, secondaryLabel_;
  Ref<UIImageView> imageView_;
};

}

}
