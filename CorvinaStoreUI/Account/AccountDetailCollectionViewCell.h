// A row of the account page.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/Accessory.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

class UIImage;

namespace CorvinaStoreUI {

class ArtworkView;
class DividerView;
class DynamicTypeLabel;

struct AccountRow {  // what stands in a row of the account page
  Ref<UIImage> image{};  // shown round
  std::optional<std::string> title{}, subtitle{}, detail{};
  enum class TitleColor { label, secondary, tint } titleColor = TitleColor::label;
  std::optional<Accessory> accessory{};
  bool isFirst = true, isLast = true;  // of its group: lines there go from edge to edge, others begin at the title
};

class AccountDetailCollectionViewCell : public UICollectionViewCell {
 public:
  // Measured without a cell.
  static CGSize estimatedSize(CGSize fitting, const UIEdgeInsets& layoutMargins, const AccountRow& row,
                              const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  void apply(const AccountRow& row);
  void layoutSubviews() override;

 private:
  void placeDividers();

  Ref<ArtworkView> imageView_{};
  Ref<DynamicTypeLabel> titleLabel_{}, subtitleLabel_{}, detailLabel_{};
  Ref<UIView> accessoryView_{};
  Ref<DividerView> topDivider_{}, bottomDivider_{};
  AccountRow row_{};
};

}

}
