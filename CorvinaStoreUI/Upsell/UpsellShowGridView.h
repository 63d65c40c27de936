// The covers of what an offer contains, in a row that fades into the page below. What doesn't fit is cut off at the
// sides.
#pragma once

#include <cstddef>
#include <vector>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace CorvinaUI {
struct ArtworkModel;
}
namespace MercatorKit {
class ArtworkLoader;
class UpsellInformation;
}

namespace CorvinaStoreUI {

class ArtworkView;

// Where a window is low, pictures yield to plans, these to the bar that closes the page, and all to texts and buttons.
constexpr UILayoutPriority upsellPictureHeight = 999.5, upsellPlansSize = 999.7, upsellBarHeight = 999.8;

class UpsellShowGridView : public UIView {
 public:
  static bool isShownFor(const UpsellInformation& information);  // else it has no height
  using Column = std::vector<std::size_t>;  // of one or two covers, by their number
  static std::vector<Column> columns(std::size_t covers, bool isWide, bool hasReferralShow);

  void init(const UpsellInformation& information, const Ref<ArtworkLoader>& artworkLoader, SizeClass sizeClass);
  void layoutSubviews() override;

 private:
  Ref<ArtworkView> makeTile(const ArtworkModel& artwork, ArtworkLoader& artworkLoader);

  std::vector<std::vector<Ref<ArtworkView>>> columns_{};
};

}

}
