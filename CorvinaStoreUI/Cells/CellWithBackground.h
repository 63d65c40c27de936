// Rows that show by a background that they are selected or under the pointer.
#pragma once

#include <cstdint>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelectableCell.h"
#include "CorvinaStoreUI/Primitives/HoverableView.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIView;

namespace CorvinaStoreUI {

class CellWithBackground : public virtual HoverableView {
 public:
  virtual Ref<UIView> backgroundView() const = 0;  // may be none
  virtual void updateBackground() = 0;
  void didChangeHover() override;
};

// Selected rows below each other make one block: it has round corners outside, and no lines.
class CellWithBackgroundNeighbor : public CellWithBackground, public SelectableCell {
 public:
  enum class BackgroundState { none, hovered, selected };
  struct Backgrounds {
    BackgroundState above = BackgroundState::none, me = BackgroundState::none, below = BackgroundState::none;
    bool operator==(const Backgrounds&) const = default;
  };
  const Backgrounds& neighborsWithBackgrounds() const { return backgrounds_; }
  void updateBackground() override;  // by its selection and hover; tells the rows beside it

 private:
  BackgroundState backgroundState() const;
  std::uint32_t maskedCorners() const;
  void updateNeighbors(bool mayTryAgain);
  void setBackgrounds(const Backgrounds& backgrounds);

  Backgrounds backgrounds_{};
};

}

}
