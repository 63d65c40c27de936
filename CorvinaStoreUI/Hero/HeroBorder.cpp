/*
 * Lays a rim with a tab and a label over a hero if there is a text for it. The label measures
 * itself and stores the result in textSize_, from which rim() and backdrop() build their shapes,
 * so the tab grows with the text. Until that first measurement the size is zero and the backdrop
 * is left out.
 */
#include "CorvinaStoreUI/Hero/HeroBorder.h"

#include <utility>

#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CABackdropLayer.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

struct HeroBorderShape {  // the rim and the tab behind the text
  CGSize textSize{};
  CGPath path(CGRect in) const {
    constexpr CGFloat rimWidth = 4;
    // A stroke lies half on either side of its path, so the inset of 2 puts the outer edge of the
    // 4 points right on the card's outline.
    const auto rim = heroShape().inset(rimWidth / 2).strokedPath({.width = rimWidth}).path(in);
    // With a width of 300 and a text of 90 by 20, the tab runs from 210 to 300 and down to 20.
    const CGRect tab{in.maxX() - textSize.width, 0, textSize.width, textSize.height};
    return rim.united(CGPath::roundedRect(tab, {.topRight = heroCornerRadius, .bottomLeft = 12}));
  }
};

LinearGradient heroRimGradient(const Color& color) {  // gone below three quarters of the height
  // On a card 400 high the gradient ends at 300, and the colour stays full down to about 90.
  return {
      .stops = {{color, 0}, {color, 32.0 / 107}, {color.opacity(0), 1}}, .startPoint = {0, 0}, .endPoint = {0, 0.75}};
}

}

View HeroBorder::body(const View& content) const {
  // label() dereferences the string, so it may only be reached past this check.
  if (!borderString_ || borderString_->empty()) return content;
  return content.overlay(rim()).overlay(label(), Alignment::topTrailing);
}

View HeroBorder::label() const {
  // The padding is applied before the measuring, so the tab encloses the text with its margins.
  return View(Text(*borderString_))
      .font(Font::system(textFontSize_(), UIFontWeight::semibold))
      .padding({4, 10, 3, 10})
      .foregroundStyle(Color::white(1, 0.4))
      .modifier(withSizing([size = textSize_](CGSize measured) { size.set(measured); }))
      .blendMode(CGBlendMode::plusLighter);
}

View HeroBorder::rim() const {
  const Shape shape(HeroBorderShape{textSize_()});
  return ZStack({backdrop(), shape.fill(heroRimGradient(Color::white(1, 0.5))),
                 shape.fill(ShapeStyle(heroRimGradient(Color::white(0, 0.3))).blendMode(CGBlendMode::plusDarker))});
}

// The average colour of what lies behind it, so that the text can be read on any picture.
View HeroBorder::backdrop() const {
  constexpr CGFloat fade = 10;
  const auto text = textSize_(), cell = cellSize_();
  const CGRect band{0, 0, cell.width, text.height + fade};
  // Nothing to draw before the label is measured, or if the band would fill the whole cell.
  if (cell.width <= 0 || text.height <= fade || band.height() >= cell.height) return {};
  const bool isRightToLeft = layoutDirection_() == UIUserInterfaceLayoutDirection::rightToLeft;
  return LayerView<CABackdropLayer>([=](CABackdropLayer& layer) {
           const auto border = make<CAShapeLayer>();
           border->setFrame(band);
           // The path is built for the whole cell, as in rim(), so that both coincide; the band
           // only cuts off its lower part. It has to be mirrored by hand here for right-to-left
           // layouts.
           border->setPath(Shape(HeroBorderShape{text}).pathInView(CGRect({}, cell), isRightToLeft));
           const auto faded = make<CAGradientLayer>();
           faded->setFrame(band);
           faded->setColors({UIColor::white(), UIColor::white(), UIColor::clear()});
           // For a text 20 high the band is 30, so the mask is opaque down to two thirds and then
           // fades out.
           faded->setLocations({0, text.height / band.height(), 1});
           // The masks are nested: the shape cuts the gradient, and the gradient cuts the
           // backdrop.
           faded->setMask(border);
           layer.setFilters({CAFilter::averageColor});
           layer.setMask(faded);
         })
      .frame({.height = band.height()})
      .frame({.maxWidth = infinity, .maxHeight = infinity, .alignment = Alignment::topTrailing});
}

}
