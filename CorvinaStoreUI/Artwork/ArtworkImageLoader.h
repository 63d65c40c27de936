// Brings the picture of a declarative artwork: from the library by its key, or from the catalogue.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Vellum/Core/Values.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

struct ArtworkKey {  // of a picture in the library
  std::string key{};
  bool operator==(const ArtworkKey&) const = default;
};

struct ArtworkConfiguration {
  using Model = std::variant<ArtworkKey, ArtworkModel>;
  std::optional<Model> model{};  // none: only the placeholder
  CGSize fittingImageSize{};  // for which the picture is loaded; also the size of the view
  bool isResizable = false;  // the picture takes the room that it is offered
  Vellum::Alignment alignment = Vellum::Alignment::top;
  std::optional<CropCode> cropCodeOverride{};
  Vellum::ContentMode contentMode = Vellum::ContentMode::fill;
  bool operator==(const ArtworkConfiguration&) const = default;
};

class ArtworkImageLoader : public Object, public Combine::ObservableObject {
 public:
  const Ref<UIImage>& image() const { return image_.get(); }  // may be none
  // Starts anew unless just this is there or on its way. The old picture stays until the new one comes, if it is of the
  // same artwork.
  void load(const ArtworkConfiguration& configuration, CGFloat displayScale, const Ref<BaseObjectGraph>& objectGraph);
  void cancelCurrentRequest();

 private:
  using Request = Combine::AnyCancellable;
  void start();
  Request request(const ArtworkKey& artwork, BaseObjectGraph& objectGraph);
  Request request(const ArtworkModel& artwork, BaseObjectGraph& objectGraph);
  Request requestFromLoader(const ArtworkModel& artwork, BaseObjectGraph& objectGraph);
  void finish(std::uint64_t number, const Ref<UIImage>& image);  // null: it couldn't be had
  void show(const Ref<UIImage>& image);

  Combine::Published<Ref<UIImage>> image_{this, nullptr};
  std::optional<ArtworkConfiguration> configuration_{};
  CGFloat displayScale_ = 0;
  Weak<BaseObjectGraph> objectGraph_{};
  Request currentRequest_{};  // also after it has been answered
  bool hasFailed_ = false;
  std::uint64_t number_ = 0;  // of that request
  bool isStarting_ = false;  // what comes meanwhile had been kept
};

}

}
