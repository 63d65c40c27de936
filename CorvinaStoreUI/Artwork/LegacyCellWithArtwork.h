// How the cells of a page get their artwork when they come into sight, and give it up when they leave. In spite of its
// name this is the road for nearly every cell. Beside it, for other places:
//   ShowArtwork               other artwork than the item's, put into a view by its owner
//   LegacyCachingArtworkView  a picture that the library keeps, by its key
//   CachingArtworkView        a view that loads by itself, anew for each size
//   Artwork                   declarative screens
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class ExpressibleByJSON;
}

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class ArtworkView;
enum class ArtworkAlignment;

class LegacyCellWithArtwork {
 public:
  virtual ~LegacyCellWithArtwork() = default;
  virtual void loadArtwork(const std::optional<ArtworkModel>& model, ArtworkLoader& artworkLoader) = 0;
  virtual void cancelArtworkLoad(ArtworkLoader& artworkLoader) = 0;
  // A model of the cell's own for that item; without one, the item's counts.
  virtual std::optional<ArtworkModel> artworkModel(const Ref<ExpressibleByJSON>&) const { return {}; }
};

class LegacyCellWithArtworkView : public virtual LegacyCellWithArtwork {  // says where and how; the rest is done here
 public:
  virtual bool showsArtwork() const { return true; }
  virtual Ref<ArtworkView> artworkView() const = 0;
  virtual CGSize preferredArtworkSize() const = 0;
  virtual UIView::ContentMode contentMode(const ArtworkCrop& crop) const { return crop.preferredContentMode(); }
  virtual std::optional<ArtworkAlignment> artworkAlignment() const { return {}; }
  virtual std::optional<ArtworkAspectRule> artworkAspectRule() const { return {}; }  // counts with an alignment
  virtual std::optional<ArtworkStyle> artworkViewStyle() const { return {}; }  // in place of the model's

  void loadArtwork(const std::optional<ArtworkModel>& model, ArtworkLoader& artworkLoader) override;
  void prefetchArtwork(const ArtworkModel& model, ArtworkLoader& artworkLoader);  // then it needn't fade in
  void cancelArtworkLoad(ArtworkLoader& artworkLoader) override;
  bool hasOutgrownArtwork() const;  // the view has become much larger than the picture that was asked for

 private:
  CGSize artworkSize_{};  // that was asked for last
};

// For any cell: without artwork they do nothing. Views that fetch their picture by key see to it themselves.
void loadLegacyCellArtwork(const Ref<ExpressibleByJSON>& item, const Ref<Object>& cell, ArtworkLoader& artworkLoader);
void prefetchLegacyCellArtwork(const Ref<ExpressibleByJSON>& item, const Ref<Object>& cell,
                               ArtworkLoader& artworkLoader);
void cancelLegacyCellArtwork(const Ref<Object>& cell, ArtworkLoader& artworkLoader);

}

}
