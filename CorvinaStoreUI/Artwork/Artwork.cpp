/*
 * Shows a placeholder until the loader has a picture, then the picture. The view holds no loading
 * state of its own: body reads the image from the loader, and both a change of configuration and
 * an appearance go through load, which adds the display scale and object graph from the
 * environment. Disappearing cancels the request.
 */
#include "CorvinaStoreUI/Artwork/Artwork.h"

#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Core/Animation.h"
#include "Platform/Vellum/Drawing/Image.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

Artwork::Artwork(ArtworkConfiguration configuration)
    : configuration_(std::move(configuration)), loader_([] { return make<ArtworkImageLoader>(); }) {}

View Artwork::placeholder() const {
  // Null for a missing model and for an ArtworkKey, which has no background colour, so both get
  // the tertiary one.
  const auto* artwork = configuration_.model ? std::get_if<ArtworkModel>(&*configuration_.model) : nullptr;
  const auto stays = AnyTransition::modifier(0, 1);  // unchanged under the picture that fades in
  return Rectangle()
      .foregroundStyle(artwork && artwork->backgroundColor ? Color(artwork->backgroundColor) : Color::tertiary())
      .transition(stays);
}

void Artwork::load(const ArtworkConfiguration& configuration) const {
  loader_->load(configuration, displayScale_(), objectGraph_());
}

View Artwork::body() const {
  const auto& image = loader_->image();
  auto content = ZStack({image ? Image(image).resizable().aspectRatio({}, configuration_.contentMode) : placeholder()})
                     .accessibilityIgnoresInvertColors(true);
  if (!configuration_.isResizable)
    content = content.frame({.width = configuration_.fittingImageSize.width,
                             .height = configuration_.fittingImageSize.height,
                             .alignment = configuration_.alignment});
  constexpr bool isAskedForAtOnce = true;  // lists make rows before they come into sight: then the picture is there
  // On first display both callbacks may ask for the same configuration; the loader returns early
  // on the second call. After onDisappear its request is gone, so onAppear does start a new one.
  return content
      .onChange<ArtworkConfiguration>(
          configuration_, [*this](const auto&, const auto& now) { load(now); }, isAskedForAtOnce)
      .onAppear([*this] { load(configuration_); })
      .onDisappear([*this] { loader_->cancelCurrentRequest(); });
}

}
