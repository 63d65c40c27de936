// A text that fades out at the end of its last visible line when it is cut.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaKit::CorvinaStoreUI {

struct FadingText {
  FadingText(AttributedString text, Vellum::ShapeStyle foregroundStyle);  // also from a plain string
  Vellum::View body() const;

 private:
  AttributedString attributedText_;
  Vellum::ShapeStyle foregroundStyle_;
  Vellum::State<CGSize> size_{};
  Vellum::State<CGRect> fadeOutFrame_{};  // without a size: no fade
  Vellum::Environment<Vellum::LayoutDirectionKey> layoutDirection_{};
};

}
