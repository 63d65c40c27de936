// The base of all page headers. Its background, a colour and above it a picture, reaches up under the bars and
// stretches when the page is pulled down.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

namespace MercatorKit {
class UberBackgroundProtocol;
}

namespace CorvinaStoreUI {

class UberBackgroundViewProtocol;

class UberCollectionViewCell : public UICollectionViewCell, public UberCell, public ImageViewProtocol {
 public:
  using Presentation = ModernShelf::ItemPresentation;

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  UberStyle uberStyle() const override;  // standard; decides on the background view
  const Ref<UberBackgroundViewProtocol>& uberBackgroundView() const { return uberBackgroundView_; }  // some have none
  const Ref<UIView>& fadeOutView() const { return fadeOutView_; }

  void setBackground(Ref<UIColor> color);  // also drops the picture, and one that is still loading
  void applyBackground(const UberBackgroundProtocol& from, ArtworkLoader& artworkLoader);
  virtual bool animateBackground() const { return false; }  // true: a picture fades in unless it replaces another

  void offsetChanged(UIScrollView& inContainer) override;
  CGFloat fadeOut() const override;
  void setFadeOut(CGFloat fadeOut) override;
  CGFloat uberHeight() const override { return contentView()->frame().height(); }
  UIUserInterfaceStyle interfaceStyle() const override { return contentView()->overrideUserInterfaceStyle(); }

  Ref<UIImage> image() const override { return image_; }
  void setImage(Ref<UIImage> image) override;  // of the background
  void deliver(Ref<UIImage> image) override { setImage(std::move(image)); }
  std::optional<UUID> requestIdentifier() const override { return requestIdentifier_; }
  void setRequestIdentifier(std::optional<UUID> identifier) override { requestIdentifier_ = identifier; }

  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;
  void layoutSubviews() override;

 protected:
  void setInterfaceStyle(UIUserInterfaceStyle style);  // unspecified: as the picture wants it, once it is there
  void loadBackground(const ArtworkModel& artwork, const Ref<ArtworkLoader>& artworkLoader);
  virtual CGSize backgroundSize() const;  // in which the picture is asked for, and again when the page changes it

 private:
  Ref<UberBackgroundViewProtocol> makeBackgroundView() const;
  void applyInterfaceStyle(UIUserInterfaceStyle style);
  void fetchBackground(), fetchBackgroundOfNewSize();

  Ref<UberBackgroundViewProtocol> uberBackgroundView_{};
  Ref<UIView> fadeOutView_{};
  Ref<UIImage> image_{};
  bool takesStyleFromImage_ = false;
  CGFloat yOffset_ = 0;  // where the background begins
  std::optional<UUID> requestIdentifier_{};
  std::optional<ArtworkModel> backgroundArtwork_{};
  Ref<ArtworkLoader> backgroundLoader_{};
  CGSize fetchedSize_{};
};

}

}
