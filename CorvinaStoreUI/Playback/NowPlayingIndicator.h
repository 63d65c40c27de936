// The host's small marks for the episode in the player: beside a line of text, or over artwork.
#pragma once

#include <cstdint>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIView;

namespace CorvinaStoreUI {

enum class NowPlayingIndicatorState : std::uint8_t { inactive, paused, playing, buffering };

class NowPlayingIndicator {
 public:
  virtual ~NowPlayingIndicator() = default;
  virtual NowPlayingIndicatorState state() const = 0;
  virtual void setState(NowPlayingIndicatorState state) = 0;
  virtual Ref<UIView> view() = 0;
};
class NowPlayingIndicatorInlineProtocol : public NowPlayingIndicator {
 public:
  virtual CGSize size(CGFloat forLineHeight) const = 0;
};
class NowPlayingIndicatorOverArtworkProtocol : public NowPlayingIndicator {
 public:
  virtual CGSize artworkSize() const = 0;
  virtual void setArtworkSize(CGSize size) = 0;
};

}

}
