/*
 * Turns a description of a picture into the address and size to ask for. A model's config()
 * settles crop, format, screen scale and fitted size, and the resulting config's url() fills these
 * into the template as whole pixels. The file also works out corner radii, picks a colour to put
 * behind white text, and defines equality and hashing so that models and configs can serve as
 * keys. The two fitting() overloads share one calculation: the one taking a content mode chooses
 * the rule and hands over to the other.
 */
#include "AppFamily/CorvinaUI/ArtworkModel.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "AppFamily/CorvinaUI/Colors.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::CorvinaUI {

const ArtworkCrop ArtworkCrop::boundingBox{"bb"}, ArtworkCrop::upsellMac{"um"}, ArtworkCrop::upsellWide{"uw"},
    ArtworkCrop::upsellTall{"ut"};

UIView::ContentMode ArtworkCrop::preferredContentMode() const {
  return *this == boundingBox ? UIView::ContentMode::scaleAspectFit : UIView::ContentMode::scaleAspectFill;
}

CGFloat iconCornerRadius(ArtworkStyle style, CGSize size) {
  const CGFloat shorter = std::min(size.width, size.height);
  switch (style) {
    case ArtworkStyle::round:
      return shorter / 2;
    case ArtworkStyle::pill:
      return size.height / 2;
    default:
      // A 50 by 100 picture gets a radius of 4, while 500 by 500 would get 40 and is held at 10.
      return std::min(0.08 * shorter, 10.0);
  }
}

CGSize fitting(CGSize image, CGSize in, ArtworkAspectRule rule) {
  // Written as a negated test so that NaN, which fails each comparison, is caught along with zero
  // and negative sizes. The box itself is then the answer, and nothing below divides by zero.
  if (!(image.width > 0 && image.height > 0)) return in;
  const CGFloat across = in.width / image.width, down = in.height / image.height;
  // For a 600 by 300 picture in a 100 by 100 box the ratios are 1/6 and 1/3. Fitting takes the
  // smaller and gives 100 by 50; filling takes the larger and gives 200 by 100.
  const CGFloat scale = rule == ArtworkAspectRule::aspectFit ? std::min(across, down) : std::max(across, down);
  return {image.width * scale, image.height * scale};
}

CGSize fitting(CGSize image, CGSize in, UIView::ContentMode mode, ArtworkAspectRule rule) {
  switch (mode) {
    case UIView::ContentMode::scaleToFill:
    case UIView::ContentMode::redraw:
      return in;
    case UIView::ContentMode::scaleAspectFit:
      return fitting(image, in, ArtworkAspectRule::aspectFit);
    case UIView::ContentMode::scaleAspectFill:
      return fitting(image, in, ArtworkAspectRule::aspectFill);
    default:
      return fitting(image, in, rule);  // the modes that name a place
  }
}

static std::string pixels(CGFloat length, CGFloat scale) {
  constexpr int most = 4096;
  const CGFloat count = std::ceil(length * scale);
  // The limit is applied before the conversion, because converting a double that int cannot hold
  // is undefined. NaN, zero and negative lengths fail the comparison and become 1.
  return std::to_string(count >= 1 ? int(std::min(count, CGFloat(most))) : 1);
}

std::optional<URL> ArtworkLoaderConfig::url() const {
  auto text = urlTemplate;
  // Placeholders that the template lacks are simply not replaced, so a fixed address passes
  // through unchanged.
  for (const auto& [placeholder, value] : {std::pair<const char*, std::string>{"{w}", pixels(size.width, scale)},
                                           {"{h}", pixels(size.height, scale)},
                                           {"{c}", crop.code},
                                           {"{f}", format == ArtworkFormat::png ? "png" : "jpg"}})
    text = replacingAll(text, placeholder, value);
  return URL::parse(text);
}

CGSize ArtworkModel::size() const { return {width, height}; }

ArtworkLoaderConfig ArtworkModel::config(CGSize size, UIView::ContentMode mode, std::optional<ArtworkFormat> format,
                                         std::optional<ArtworkCrop> crop) const {
  const auto usedCrop = crop.value_or(this->crop);
  // Just the bounding box crop is fitted to the picture's proportions; with another crop the
  // requested size goes into the address as it is.
  return {.urlTemplate = urlTemplate,
          .size = usedCrop == ArtworkCrop::boundingBox ? fitting(this->size(), size, mode, ArtworkAspectRule::aspectFit)
                                                       : size,
          .scale = UIScreen::main()->scale(),
          .format = format.value_or(this->format),
          .crop = usedCrop};
}

Ref<UIColor> ArtworkModel::ivoColor(IvoColorCandidates selecting) const {
  auto color = backgroundColor;
  if (!color && selecting == IvoColorCandidates::all) {
    // Text colours may be null, so the first one that is set stands in for a missing background.
    const auto found =
        std::find_if(textColors.begin(), textColors.end(), [](const auto& each) { return each != nullptr; });
    if (found != textColors.end()) color = *found;
  }
  return color ? backgroundColorSuitableForWhiteText(color) : nullptr;
}

// A picture without a known size still equals itself.
static std::optional<CGFloat> known(CGFloat length) {
  // NaN compares unequal even to itself; as an empty optional it equals another unknown length.
  return std::isnan(length) ? std::nullopt : std::optional(length);
}

static auto identity(const ArtworkModel& model) {
  return std::make_tuple(known(model.width), known(model.height), std::cref(model.urlTemplate),
                         std::cref(model.crop.code), model.format, model.style, model.backgroundColor,
                         std::cref(model.textColors), std::cref(model.accessibilityTitle), std::cref(model.fetchImage));
}

bool ArtworkModel::operator==(const ArtworkModel& other) const { return identity(*this) == identity(other); }

}

std::size_t std::hash<CorvinaKit::CorvinaUI::ArtworkLoaderConfig>::operator()(
    const CorvinaKit::CorvinaUI::ArtworkLoaderConfig& config) const {
  return CorvinaKit::hashOf(config.urlTemplate, config.size, config.scale, config.format, config.crop.code);
}

// Models that differ in colours or style alone are rare.
std::size_t std::hash<CorvinaKit::CorvinaUI::ArtworkModel>::operator()(
    const CorvinaKit::CorvinaUI::ArtworkModel& model) const {
  // Each field used here also takes part in identity(), so equal models hash alike. A field left
  // out merely costs collisions, but one that equality ignores must not be added.
  return CorvinaKit::hashOf(CorvinaKit::CorvinaUI::known(model.width), CorvinaKit::CorvinaUI::known(model.height),
                            model.urlTemplate, model.crop.code, model.format);
}
