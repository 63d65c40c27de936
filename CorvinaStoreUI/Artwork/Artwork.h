// Artwork in declarative screens: a placeholder, then the picture, which it loads while it is on screen.
#pragma once

#include <optional>
#include <string>
#include <variant>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace KestrelEngine {
class ExpressibleByJSON;
}

namespace CorvinaStoreUI {

class ArtworkImageLoader;

struct ArtworkKey {  // of a picture in the library
  std::string key{};
  bool operator==(const ArtworkKey&) const = default;
};

struct ArtworkConfiguration {
  using Model = std::variant<ArtworkKey, ArtworkModel>;
  std::optional<Model> model{};  // none: only the placeholder
  CGSize fittingImageSize{};  // for which the picture is loaded; also the size of the view
  bool isResizable = false;  // which then takes what it is offered
  Vellum::Alignment alignment = Vellum::Alignment::top;
  std::optional<CropCode> cropCodeOverride{};
  Vellum::ContentMode contentMode = Vellum::ContentMode::fill;
  bool operator==(const ArtworkConfiguration&) const = default;

  static std::optional<Model> modelOf(const Ref<ExpressibleByJSON>& item);  // none: the item has no artwork
};

struct Artwork {  // Artwork({.model = artwork, .fittingImageSize = {80, 80}})
  explicit Artwork(ArtworkConfiguration configuration);
  Vellum::View body() const;

 private:
  ArtworkConfiguration configuration_;
  Vellum::StateObject<ArtworkImageLoader> loader_;
};

}
