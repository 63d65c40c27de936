/*
 * Describes an image by one element with one of three sources: a finished UIImage, the name of a
 * symbol or a drawing function. Its node resolves the source in the environment, keeps the natural
 * size for measuring and passes a closure to PaintingNode that paints into the final bounds.
 * Scale, rendering mode and variant travel through the environment, while resizable() makes a
 * changed copy of the element.
 */
#include "Platform/Vellum/Drawing/Image.h"

#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Drawing/Font.h"
#include "Platform/Vellum/Drawing/PaintingNode.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaKit::Vellum {

namespace {

struct ImageElement : Element {
  Ref<UIImage> image{};
  std::string symbol{};
  CGSize size{};
  std::function<void(CGContext&)> draw{};
  bool isResizable = false;

  Ref<UIImage> resolved(const EnvironmentValues& environment) const {
    // Only symbols depend on the environment; a given image is returned as it is.
    if (symbol.empty()) return image;
    auto font = inheritedFont(environment);
    auto configuration = UIImageSymbolConfiguration::withFont(font, environment.get<ImageScaleKey>());
    if (environment.get<SymbolRenderingModeKey>() == SymbolRenderingMode::palette) {
      // Styles that have no single color are left out, so the palette can be shorter than the list
      // of styles.
      for (auto& style : environment.get<ForegroundStyleKey>())
        if (auto color = style.color()) configuration.paletteColors.push_back(color->uiColor());
    }
    auto variant = environment.get<SymbolVariantKey>();
    // The variant "fill" turns "heart" into "heart.fill". If there is no such symbol, the plain
    // name is used.
    auto found = variant.empty() ? nullptr : UIImage::systemNamed(symbol + "." + variant, configuration);
    return found ? found : UIImage::systemNamed(symbol, configuration);
  }

  // The function draws in its own coordinates from 0 to size, which are stretched onto the target:
  // a size of 20 by 10 in a target of 40 by 40 is scaled by 2 and 4. An empty size is not scaled,
  // as that would divide by zero.
  void paint(CGContext& context, const CGRect& in) const {
    context.saveGState();
    context.concatenate(CGAffineTransform::translation(in.minX(), in.minY()));
    if (size.width > 0 && size.height > 0)
      context.concatenate(CGAffineTransform::scale(in.width() / size.width, in.height() / size.height));
    draw(context);
    context.restoreGState();
  }

  struct Live;
  Ref<Node> makeNode() const override;
};

struct ImageElement::Live : NodeOf<ImageElement, PaintingNode> {
  void evaluate() override {
    image_ = self().resolved(environment_);
    size_ = self().draw ? self().size : image_ ? image_->size() : CGSize{};
    // The closure shares ownership of the element, so the drawing function lives as long as the
    // picture that calls it.
    auto element = std::static_pointer_cast<const ImageElement>(element_);
    if (element->draw) return paint([element](CGContext& context, CGRect bounds) { element->paint(context, bounds); });
    // Without an image the size is zero as well, set above, and an earlier picture is dropped.
    if (!image_) return paintNothing();
    if (!isTemplate()) return paint([image = image_](CGContext&, CGRect bounds) { image->draw(bounds); });
    auto style = ShapeStyle::foreground().resolved(environment_);
    // A template gives only its shape: the style supplies the colors, and the image is drawn anew
    // for each color it passes.
    paint(
        [image = image_, style](CGContext& context, CGRect bounds) {
          style.fill(context, bounds, [&](const Ref<UIColor>& color) {
            context.setFillColor(color->cgColor());
            image->draw(bounds);
          });
        },
        style.blendMode());
  }
  // Each side is taken by itself and the proportions are not kept: an image of 20 by 10 that is
  // offered a width of 100 and no height becomes 100 by 10.
  CGSize measure(ProposedViewSize proposal) override {
    if (!self().isResizable) return size_;
    return {proposal.width.value_or(size_.width), proposal.height.value_or(size_.height)};
  }

 private:
  // Needs an image, so evaluate() asks only after its check for null.
  bool isTemplate() const {
    auto mode = image_->renderingMode();
    // A baseline is what tells a symbol from other images here. In automatic mode only symbols
    // take the foreground style.
    bool isSymbol = image_->baselineOffsetFromBottom().has_value();
    bool hasPalette =
        !self().symbol.empty() && environment_.get<SymbolRenderingModeKey>() == SymbolRenderingMode::palette;
    return !hasPalette &&
           (mode == UIImageRenderingMode::alwaysTemplate || (mode == UIImageRenderingMode::automatic && isSymbol));
  }

  Ref<UIImage> image_;
  CGSize size_;
};

Ref<Node> ImageElement::makeNode() const { return make<Live>(); }

// The cast is unchecked and relies on every Image being built around an ImageElement, as the
// constructors and showing() do here.
const ImageElement& imageOf(const View& view) { return static_cast<const ImageElement&>(*view.element()); }

template <class Change> std::shared_ptr<ImageElement> imageElement(Change change) {
  auto element = std::make_shared<ImageElement>();
  change(*element);
  return element;
}

}

Image::Image(Ref<UIImage> uiImage)
    : View(imageElement([&](ImageElement& element) { element.image = std::move(uiImage); })) {}

Image::Image(CGSize size, std::function<void(CGContext&)> draw)
    : View(imageElement([&](ImageElement& element) {
        element.size = size;
        element.draw = std::move(draw);
      })) {}

Image Image::showing(ElementRef element) {
  Image image;
  static_cast<View&>(image) = View(std::move(element));
  return image;
}

Image Image::systemName(std::string name) {
  return showing(imageElement([&](ImageElement& element) { element.symbol = std::move(name); }));
}

Image Image::resizable() const {
  return showing(imageElement([&](ImageElement& element) {
    // The copy has to come first, or it would overwrite the flag. The original element may be
    // shared and stays as it is.
    element = imageOf(*this);
    element.isResizable = true;
  }));
}

// A symbol has no size here, as it can only be found with an environment.
std::optional<CGSize> Image::naturalSize() const {
  auto& image = imageOf(*this);
  if (image.draw) return image.size;
  return image.image ? std::optional(image.image->size()) : std::nullopt;
}

void Image::draw(CGContext& context, const CGRect& in) const {
  auto& image = imageOf(*this);
  if (image.draw) return image.paint(context, in);
  // UIImage draws into the current context and is not given one, so this context has to be made
  // current first.
  CurrentContext current(context);
  if (image.image) image.image->draw(in);
}

Ref<UIImage> Image::uiImage(const EnvironmentValues& environment) const { return imageOf(*this).resolved(environment); }

View View::imageScale(UIImageSymbolScale scale) const { return environment<ImageScaleKey>(scale); }
View View::symbolRenderingMode(SymbolRenderingMode mode) const { return environment<SymbolRenderingModeKey>(mode); }
View View::symbolVariant(std::string variant) const { return environment<SymbolVariantKey>(std::move(variant)); }

}
