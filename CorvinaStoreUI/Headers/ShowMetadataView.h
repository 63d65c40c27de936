#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

namespace CorvinaKit::CorvinaStoreUI {

// The line that tells about a show in its header: "★ 4.6 (1.2K) · Comedy · Weekly".
class ShowMetadataView : public DynamicTypeLabel {
 public:
  using MetadataComponents = std::vector<HeaderModel::MetadataComponent>;
  void init(bool uppercased = false);
  // Without a treatment nothing is marked as explicit.
  void apply(const MetadataComponents& components, const std::optional<MCRExplicitTreatment>& explicitTreatment);
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  AttributedString attributedMetadata() const;
  void showMetadata();

  bool uppercased_ = false;
  MetadataComponents components_{};
  std::optional<MCRExplicitTreatment> explicitTreatment_{};
};

}
