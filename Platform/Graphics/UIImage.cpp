/*
 * Loads, caches, varies and draws images, whose content is nothing, a bitmap or a vector symbol.
 * An image combines this content with a treatment (rendering mode, tint, cap insets, mirroring)
 * and perhaps an asset holding variants for other traits. Named images come from a catalogue
 * attached to their bundle, system symbols from a cache of their own. The with... methods leave
 * the image alone and return a changed copy. Drawing goes to the current graphics context, picks
 * the variant for the current traits and then branches to drawBitmap() or drawSymbol(). The
 * renderer at the end supplies such a context and turns what was drawn into a bitmap image.
 */
#include "Platform/Graphics/UIImage.h"

#include <QImage>
#include <QPainter>
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <map>
#include <tuple>

#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/SymbolShapes.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit {

namespace {

constexpr CGFloat grid = 20;  // of the symbols
constexpr CGFloat capHeight = 0.727;  // of the font beside a symbol, for a point

CGFloat baseScale() {
  // A scale that isn't positive counts as not set and gives 2.
  auto scale = UITraitCollection::current().displayScale;
  return scale > 0 ? scale : 2;
}

CGFloat pointSize(const UIImageSymbolConfiguration& configuration) {
  auto size = configuration.pointSize.value_or(17);
  // Zero, negative sizes and NaN fail the comparison and become 17; larger sizes stop at 1000.
  return size > 0 ? std::min(size, 1000.0) : 17;
}

// From the grid to points.
CGFloat symbolScale(const UIImageSymbolConfiguration& configuration) {
  // In the order of UIImageSymbolScale. At 17 points, medium makes a grid unit 17 * 1 / 20 = 0.85
  // points.
  constexpr std::array factors{0.8, 1.0, 1.25};
  return pointSize(configuration) * factors[int(configuration.scale.value_or(UIImageSymbolScale::medium))] / grid;
}

const SymbolShape* shapeOf(const std::string& name, const UIImageSymbolConfiguration& configuration) {
  // Null for an unknown name. size() and the drawing code dereference the result unchecked, so a
  // Symbol may only be made with a name that has a shape.
  return symbolShape(name, configuration.weight.value_or(UIFontWeight::regular));
}

// Where the two cuts of a resizable picture lie; ends that don't fit share the length.
std::array<CGFloat, 4> cuts(CGFloat start, CGFloat length, CGFloat near, CGFloat far) {
  // With a length of 10 and ends of 8 and 12, shrink is 0.5 and the cuts are 0, 4, 4, 10: the
  // middle vanishes and the ends keep their proportion.
  auto shrink = near + far > length ? length / (near + far) : 1;
  return {start, start + near * shrink, start + length - far * shrink, start + length};
}

std::span<const std::byte> bytesOf(const std::string& text) {
  // Only a view, so the text has to outlive it.
  return {reinterpret_cast<const std::byte*>(text.data()), text.size()};
}

}

UIImageSymbolConfiguration UIImageSymbolConfiguration::withFont(const Ref<UIFont>& font,
                                                                std::optional<UIImageSymbolScale> scale) {
  // Point size and weight stay unset, so applying() keeps those of the configuration underneath.
  if (!font) return {.scale = scale};
  return {.pointSize = font->pointSize(), .weight = font->fontDescriptor().weight, .scale = scale};
}

UIImageSymbolConfiguration UIImageSymbolConfiguration::applying(const UIImageSymbolConfiguration& other) const {
  // A field set in the other configuration wins. An empty palette counts as unset, so it can't
  // remove existing colours.
  return {.pointSize = other.pointSize ? other.pointSize : pointSize,
          .weight = other.weight ? other.weight : weight,
          .scale = other.scale ? other.scale : scale,
          .paletteColors = other.paletteColors.empty() ? paletteColors : other.paletteColors};
}

// The named images of a bundle that somebody has asked for, by what its Images.json says.
class UIImage::Catalogue : public Object {
 public:
  static Ref<Catalogue> of(const Ref<Bundle>& bundle) {
    // Only the address of this variable matters: it is the key under which the catalogue hangs on
    // the bundle.
    static const char key = 0;
    auto catalogue = as<Catalogue>(bundle->associatedObject(&key));
    if (!catalogue) {
      catalogue = make<Catalogue>(bundle);
      bundle->setAssociatedObject(&key, catalogue);
    }
    return catalogue;
  }

  void init(const Ref<Bundle>& bundle) { entries_ = bundle->table("Images.json"); }

  Ref<UIImage> image(const std::string& name, const Bundle& bundle) {
    // A failed load is remembered as null, so the same missing name isn't looked up and decoded
    // again.
    auto [found, isNew] = images_.try_emplace(name);
    if (isNew) found->second = load(name, bundle);
    return found->second;
  }

 private:
  Ref<UIImage> load(const std::string& name, const Bundle& bundle) const {
    auto entry = objectAt(entries_, name);
    // The chevron stands in only if the catalogue has no entry of that name; an entry that fails
    // to load gives null.
    if (!entry) return name == "UITableNext.png" ? disclosureChevron() : nullptr;
    auto isTemplate = numberAt(*entry, "template").value_or(0) != 0;
    Treatment treatment{.renderingMode = isTemplate ? RenderingMode::alwaysTemplate : RenderingMode::automatic};
    if (auto symbol = stringAt(*entry, "symbol")) {
      auto size = arrayAt(*entry, "size");
      // Anything but two numbers is ignored, and the box becomes 20 by 20.
      bool hasSize = size && size->size() == 2 && (*size)[0].isNumber() && (*size)[1].isNumber();
      CGSize box = hasSize ? CGSize{(*size)[0].number(), (*size)[1].number()} : CGSize{grid, grid};
      auto margin = numberAt(*entry, "margin").value_or(0);
      // The margin lies on both sides, so a box of 20 with a margin of 10 leaves no room and gives
      // no image.
      if (!shapeOf(*symbol, {}) || !(box.width > 2 * margin && box.height > 2 * margin)) return nullptr;
      return registered(
          Symbol{.name = *symbol, .configuration = {.paletteColors = colors(*entry)}, .box = box, .margin = margin},
          std::nullopt, treatment);
    }
    auto scale = numberAt(*entry, "scale").value_or(1);
    // Reads one of the entry's files. It gives nothing if the contents are missing or can't be
    // decoded, and a scale that isn't positive becomes 1.
    auto bitmap = [&](const char* key) -> std::optional<Content> {
      const auto contents = bundle.contents(stringAt(*entry, key).value_or(""));
      auto pixels = contents ? CGImage::decode(bytesOf(*contents)) : nullptr;
      return pixels ? std::optional<Content>(Bitmap{pixels, scale > 0 ? scale : 1}) : std::nullopt;
    };
    auto standard = bitmap("file");
    // The dark picture is only an addition: without a usable standard one there is no image, even
    // if the dark one would load.
    return standard ? registered(*standard, bitmap("dark"), treatment) : nullptr;
  }

  static std::vector<Ref<UIColor>> colors(const JSON& entry) {  // each is [white, alpha]
    std::vector<Ref<UIColor>> colors;
    for (auto& color : arrayAt(entry, "colors").value_or(JSON::array())) {
      bool isColor = color.isArray() && color.size() == 2 && color[0].isNumber() && color[1].isNumber();
      // Malformed colours are skipped, which moves the later ones up in the palette.
      if (isColor) colors.push_back(UIColor::white(color[0].number(), color[1].number()));
    }
    return colors;
  }

  static Ref<UIImage> disclosureChevron() {
    return registered(
        Symbol{.name = "chevron.forward", .configuration = {.weight = UIFontWeight::semibold}, .box = CGSize{8, 13}},
        std::nullopt, {.renderingMode = RenderingMode::alwaysTemplate});
  }

  static Ref<UIImage> registered(Content standard, std::optional<Content> dark, const Treatment& treatment) {
    auto asset = make<UIImageAsset>();
    // Registered without traits, so it matches wherever the dark variant doesn't. The asset copies
    // content and treatment rather than keeping the image, so the image returned below can own the
    // asset without a cycle.
    asset->registerImage(with(standard, treatment), {});
    if (dark) asset->registerImage(with(*dark, treatment), {.userInterfaceStyle = UIUserInterfaceStyle::dark});
    return with(std::move(standard), treatment, asset);
  }

  JSON entries_;
  std::map<std::string, Ref<UIImage>> images_;
};

Ref<UIImage> UIImage::named(const std::string& name) { return named(name, Bundle::main()); }
Ref<UIImage> UIImage::named(const std::string& name, const Ref<Bundle>& in) {
  auto bundle = in ? in : Bundle::main();
  const auto image = Catalogue::of(bundle)->image(name, *bundle);
  const auto next = Bundle::fallback();
  // The fallback bundle gets one try after the bundle asked for. The comparison with bundle ends
  // the recursion once the fallback itself has failed.
  return image || !next || next == bundle ? image : named(name, next);
}

Ref<UIImage> UIImage::systemNamed(const std::string& name, const SymbolConfiguration& configuration) {
  // Checked before the cache is touched, so unknown names don't leave entries behind.
  if (!shapeOf(name, configuration)) return nullptr;
  using Key = std::tuple<std::string, CGFloat, std::optional<UIFontWeight>, std::optional<UIImageSymbolScale>,
                         std::vector<Ref<UIColor>>>;
  static auto& images = *new std::map<Key, Ref<UIImage>>;
  // The point size enters the key as resolved, so unset and 17 share an image. Weight and scale
  // enter as given, so unset and regular are separate entries.
  auto& image =
      images[{name, pointSize(configuration), configuration.weight, configuration.scale, configuration.paletteColors}];
  if (!image) image = with(Symbol{.name = name, .configuration = configuration}, {});
  return image;
}

Ref<UIImage> UIImage::withData(std::span<const std::byte> file, CGFloat scale, CGSize shownSize) {
  // The size is given in points and decoding takes pixels: 40 by 30 at a scale of 2 asks for 80 by
  // 60.
  auto pixels = CGImage::decode(file, {shownSize.width * scale, shownSize.height * scale});
  return pixels ? make<UIImage>(pixels, scale) : nullptr;
}

void UIImage::init() {}
void UIImage::init(Ref<CGImage> pixels, CGFloat scale) {
  // Without pixels the image stays empty, with a size of zero and nothing to draw.
  if (pixels) content_ = Bitmap{std::move(pixels), scale > 0 ? scale : 1};
}

Ref<UIImage> UIImage::with(Content content, Treatment treatment, Ref<UIImageAsset> asset) {
  auto image = make<UIImage>();
  image->content_ = std::move(content);
  image->treatment_ = std::move(treatment);
  image->asset_ = std::move(asset);
  return image;
}

Ref<UIImage> UIImage::treated(const std::function<void(Treatment&)>& change) const {
  // Works on a copy, because images are shared through the caches. The asset is passed on, so the
  // result still follows the appearance.
  auto treatment = treatment_;
  change(treatment);
  return with(content_, std::move(treatment), asset_);
}

const UIImage::Content& UIImage::currentContent() const {
  // Only the content comes from the variant. The treatment stays this image's own, so a tint set
  // with withTintColor() also holds for the dark picture.
  auto* variant = asset_ ? asset_->variant(UITraitCollection::current()) : nullptr;
  return variant ? variant->content : content_;
}

CGSize UIImage::size() const {
  return match(
      content_, [](std::monostate) { return CGSize(); },
      [](const Bitmap& bitmap) {
        return CGSize{bitmap.pixels->width() / bitmap.scale, bitmap.pixels->height() / bitmap.scale};
      },
      [](const Symbol& symbol) {
        if (symbol.box) return *symbol.box;
        auto box = shapeOf(symbol.name, symbol.configuration)->box;
        // Rounds up to half points: 15 units at 0.85 are 12.75, doubled 25.5, raised to 26, which
        // gives 13.
        auto length = [&](CGFloat units) { return std::ceil(units * symbolScale(symbol.configuration) * 2) / 2; };
        return CGSize{length(box.width), length(box.height)};
      });
}

Ref<CGImage> UIImage::cgImage() const {
  auto& content = currentContent();
  if (auto* bitmap = std::get_if<Bitmap>(&content)) return bitmap->pixels;
  if (std::holds_alternative<std::monostate>(content)) return nullptr;
  // A symbol has no pixels, so it is drawn at the current display scale. The renderer's image
  // holds a bitmap or nothing, so the inner cgImage() returns without coming here again.
  return UIGraphicsImageRenderer(size()).image([&] { draw(CGPoint()); })->cgImage();
}

UIImage::RenderingMode UIImage::renderingMode() const { return treatment_.renderingMode; }
bool UIImage::isTemplate() const {
  if (treatment_.renderingMode != RenderingMode::automatic)
    return treatment_.renderingMode == RenderingMode::alwaysTemplate;
  const auto* symbol = std::get_if<Symbol>(&currentContent());
  // In automatic mode a symbol without colours of its own is a template, while a bitmap keeps its
  // colours.
  return symbol && symbol->configuration.paletteColors.empty();
}

std::optional<CGFloat> UIImage::baselineOffsetFromBottom() const {
  auto* symbol = std::get_if<Symbol>(&content_);
  if (!symbol || symbol->box) return std::nullopt;
  // Centres the capital letters of the neighbouring text on the symbol: at 17 points they are
  // 0.727 * 17 = 12.36 high, so a symbol of 15 goes (15 - 12.36) / 2 = 1.32 below the baseline.
  return (size().height - capHeight * pointSize(symbol->configuration)) / 2;
}

Ref<UIImage> UIImage::withRenderingMode(RenderingMode mode) const {
  return treated([&](Treatment& treatment) { treatment.renderingMode = mode; });
}

Ref<UIImage> UIImage::withTintColor(const Ref<UIColor>& color) const {
  return treated([&](Treatment& treatment) {
    // Needed for the tint to show, since a template takes the context's fill colour instead.
    // Asking for alwaysTemplate afterwards overrides the tint again.
    treatment.renderingMode = RenderingMode::alwaysOriginal;
    treatment.tint = color;
  });
}

Ref<UIImage> UIImage::withConfiguration(const SymbolConfiguration& configuration) const {
  auto* symbol = std::get_if<Symbol>(&content_);
  // Bitmaps and symbols in a fixed box have nothing to configure, so the same object comes back.
  if (!symbol || symbol->box) return strong(const_cast<UIImage*>(this));
  // The asset isn't handed on, because currentContent() would prefer its variants to the new
  // configuration.
  return with(Symbol{.name = symbol->name, .configuration = symbol->configuration.applying(configuration)}, treatment_);
}

Ref<UIImage> UIImage::resizable(const UIEdgeInsets& capInsets) const {
  return treated([&](Treatment& treatment) { treatment.capInsets = capInsets; });
}

Ref<UIImage> UIImage::flippedForRightToLeftLayoutDirection() const {
  return treated([](Treatment& treatment) { treatment.followsReadingDirection = true; });
}

void UIImage::draw(CGPoint at) const { draw(CGRect(at, size())); }

void UIImage::draw(const CGRect& in) const {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context || in.isEmpty()) return;
  auto& content = currentContent();
  auto* symbol = std::get_if<Symbol>(&content);
  bool followsReadingDirection = treatment_.followsReadingDirection ||
                                 (symbol && shapeOf(symbol->name, symbol->configuration)->followsReadingDirection);
  bool isRightToLeft = UITraitCollection::current().layoutDirection == UIUserInterfaceLayoutDirection::rightToLeft;

  // The mirroring, the clip and the colours set while drawing must not reach what the caller draws
  // next.
  context->saveGState();
  // Maps x to 2 * midX - x, so the rectangle lands on itself: between 10 and 30, the edge at 10
  // goes to 30.
  if (followsReadingDirection && isRightToLeft) context->concatenate({-1, 0, 0, 1, 2 * in.midX(), 0});
  match(
      content, [](std::monostate) {}, [&](const Bitmap& bitmap) { drawBitmap(bitmap, *context, in); },
      [&](const Symbol& drawn) { drawSymbol(drawn, *context, in); });
  context->restoreGState();
}

void UIImage::drawBitmap(const Bitmap& bitmap, CGContext& context, const CGRect& in) const {
  // A painted bitmap serves only as a mask: its alpha stays and its colours are replaced.
  bool isPainted = isTemplate() || treatment_.tint;
  if (isPainted) {
    context.clip(in);
    // The fill with sourceIn below keeps colour only where the layer already has alpha. Without a
    // layer, whatever lies behind the image would count as well and the whole rectangle could be
    // painted.
    context.beginTransparencyLayer();
  }
  auto& caps = treatment_.capInsets;
  if (caps == UIEdgeInsets()) {
    context.saveGState();
    // Turns the picture over within its rectangle by mapping y to minY + maxY - y. The branch
    // below paints through QPainter and needs no such turn.
    context.concatenate({1, 0, 0, -1, 0, in.minY() + in.maxY()});
    context.draw(*bitmap.pixels, in);
    context.restoreGState();
  } else {
    auto across = cuts(in.minX(), in.width(), caps.left, caps.right);
    auto down = cuts(in.minY(), in.height(), caps.top, caps.bottom);
    auto& image = bitmap.pixels->qImage();
    // Cap insets are in points and the source is cut in pixels, so an inset of 4 at a scale of 2
    // cuts after 8 pixels.
    auto acrossImage = cuts(0, image.width(), caps.left * bitmap.scale, caps.right * bitmap.scale);
    auto downImage = cuts(0, image.height(), caps.top * bitmap.scale, caps.bottom * bitmap.scale);
    auto part = [](const std::array<CGFloat, 4>& across, const std::array<CGFloat, 4>& down, int column, int row) {
      return QRectF(QPointF(across[column], down[row]), QPointF(across[column + 1], down[row + 1]));
    };
    context.paint([&](QPainter& painter) {
      // Goes through a grid of three by three, row by row: i = 5 is column 2, row 1, the middle of
      // the right edge. The corners keep their size if the caps fit, and the rest is stretched.
      for (int i = 0; i < 9; ++i) {
        auto source = part(acrossImage, downImage, i % 3, i / 3);
        // An inset of 0 leaves a column or row without any pixels, which is skipped.
        if (!source.isEmpty()) painter.drawImage(part(across, down, i % 3, i / 3), image, source);
      }
    });
  }
  if (isPainted) {
    // A template keeps the fill colour the caller has set in the context.
    if (!isTemplate()) context.setFillColor(treatment_.tint->cgColor());
    context.setBlendMode(CGBlendMode::sourceIn);
    context.fill(in);
    context.endTransparencyLayer();
  }
}

void UIImage::drawSymbol(const Symbol& symbol, CGContext& context, const CGRect& in) const {
  auto& shape = *shapeOf(symbol.name, symbol.configuration);
  auto natural = size(), room = CGRect({}, natural).insetBy(symbol.margin, symbol.margin).size;
  // In a box the symbol is fitted whole: a room of 16 by 16 and a shape of 10 by 20 give min(1.6,
  // 0.8) = 0.8. Otherwise the point size decides.
  auto scale = symbol.box ? std::min(room.width / shape.box.width, room.height / shape.box.height)
                          : symbolScale(symbol.configuration);
  // The order matters: the shape's centre moves to the origin first, so that scaling happens
  // around it, and then goes to the middle of the target. A target with other proportions than the
  // natural size stretches the symbol.
  context.concatenate(CGAffineTransform::translation(-shape.box.width / 2, -shape.box.height / 2)
                          .concatenating(CGAffineTransform::scale(scale * in.width() / natural.width,
                                                                  scale * in.height() / natural.height))
                          .concatenating(CGAffineTransform::translation(in.midX(), in.midY())));

  auto& palette = symbol.configuration.paletteColors;
  const bool isTemplate = this->isTemplate();
  // Two colours paint the enclosure first and the sign over it. Further colours aren't used, and a
  // tint or template mode paints the whole shape in one colour instead.
  if (!isTemplate && !treatment_.tint && palette.size() > 1) {
    palette[1]->setFill();
    context.fill(shape.enclosure);
    palette[0]->setFill();
    context.fill(shape.sign);
    return;
  }
  // A template leaves the context's fill colour alone. Otherwise the tint comes before the first
  // palette colour.
  if (!isTemplate)
    context.setFillColor(treatment_.tint   ? treatment_.tint->cgColor()
                         : palette.empty() ? CGColor()
                                           : palette[0]->cgColor());
  context.fill(shape.whole);
}

void UIImageAsset::registerImage(const Ref<UIImage>& image, const UITraitCollection& traits) {
  // Registering for the same traits again replaces the earlier variant.
  std::erase_if(variants_, [&](const Variant& variant) { return variant.traits == traits; });
  variants_.push_back({traits, image->content_, image->treatment_});
  // Puts the variants with the most specified traits first, since variant() takes the first match.
  // The one without traits, which would match everything, comes last and can't hide the dark one.
  // Equal counts keep their order of registration.
  std::ranges::stable_sort(variants_, std::greater(),
                           [](const Variant& variant) { return std::popcount(variant.traits.differences({})); });
}

const UIImageAsset::Variant* UIImageAsset::variant(const UITraitCollection& traits) const {
  for (auto& variant : variants_) {
    if (traits.containsTraits(variant.traits)) return &variant;
  }
  // If nothing matches, the least specific variant is used, so only an empty asset gives null.
  return variants_.empty() ? nullptr : &variants_.back();
}

Ref<UIImage> UIImageAsset::image(const UITraitCollection& traits) {
  auto* found = variant(traits);
  // The image keeps this asset alive and can go on choosing variants when it is drawn under other
  // traits.
  return found ? UIImage::with(found->content, found->treatment, strong(this)) : nullptr;
}

UIGraphicsImageRenderer::UIGraphicsImageRenderer(CGSize size, UIGraphicsImageRendererFormat format)
    : size_(size), format_(format) {}

Ref<UIImage> UIGraphicsImageRenderer::image(const std::function<void()>& actions) const {
  auto scale = format_.scale > 0 ? format_.scale : baseScale();
  auto context = make<CGContext>(size_, scale, format_.isOpaque);
  {
    // Makes the context current for the actions only; the block ends that before the picture is
    // taken.
    CurrentContext current(*context);
    actions();
  }
  // With an empty size the actions have still run, but the result is an image without content.
  return CGRect({}, size_).isEmpty() ? make<UIImage>() : make<UIImage>(context->image(), scale);
}

}
