// The upper part of an offer page: a picture, over it the bar, and at its lower edge the covers of what the offer
// contains. Subclasses say what picture it is and where it lies.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
class UpsellInformation;
}

namespace CorvinaStoreUI {

class ArtworkView;
class GradientView;
class UpsellShowGridView;
class UpsellTitleBar;

class UpsellArtwork : public UIView {
 public:
  void init(Ref<UpsellInformation> upsellInformation, Ref<ArtworkLoader> artworkLoader, SizeClass sizeClass);
  const Ref<UpsellTitleBar>& titleBar() const { return titleBar_; }
  const Ref<UpsellShowGridView>& upsellShowGridView() const { return upsellShowGridView_; }
  const Ref<ArtworkView>& backgroundArtworkView() const { return backgroundArtworkView_; }
  const Ref<ArtworkView>& logoArtworkView() const { return logoArtworkView_; }  // null where no logo is shown
  // Fetches the pictures in the size that their views have by now, and colours the rest accordingly.
  void applyArtwork(bool isFormSheet);
  void layoutSubviews() override;

 protected:
  const Ref<UpsellInformation>& upsellInformation() const { return upsellInformation_; }
  SizeClass sizeClass() const { return sizeClass_; }
  virtual void buildArtwork() = 0;  // below the bar and the covers, which are there
  void addBackground(Ref<ArtworkView> artwork);
  void addFillingBackground(Ref<ArtworkView> artwork, CGFloat relativeWidth = 1);  // darkened behind the bar
  void addLogo();

 private:
  std::optional<ArtworkModel> backgroundArtwork() const;
  void showColor(const Ref<UIColor>& color);

  Ref<UpsellInformation> upsellInformation_{};
  Ref<ArtworkLoader> artworkLoader_{};
  SizeClass sizeClass_{};
  Ref<UpsellTitleBar> titleBar_{};
  Ref<UpsellShowGridView> upsellShowGridView_{};
  Ref<ArtworkView> backgroundArtworkView_{}, logoArtworkView_{};
  Ref<GradientView> scrim_{};  // may be none
};

}

}
