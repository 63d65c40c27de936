/*
 * Builds the colors and glyphs of the older download controls from system colors and symbols, anew
 * at each call.
 */
#include "CorvinaStoreUI/Playback/Legacy/LyraAppTheme.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIColor> LyraAppTheme::systemLightGrayColor() { return UIColor::secondarySystemBackground(); }

// The stop and pause glyphs are smaller than the resume arrow, 8 points against 12.
Ref<UIImage> LyraAppTheme::stopButtonImage() { return UIImage::systemNamed("square.fill", {.pointSize = 8}); }
Ref<UIImage> LyraAppTheme::pauseButtonImage() { return UIImage::systemNamed("pause.fill", {.pointSize = 8}); }
Ref<UIImage> LyraAppTheme::resumeButtonImage() { return UIImage::systemNamed("arrow.down", {.pointSize = 12}); }
Ref<UIImage> LyraAppTheme::addButtonImage(CGFloat pointSize) {
  return UIImage::systemNamed("plus", {.pointSize = pointSize, .weight = UIFontWeight::semibold});
}
Ref<UIImage> LyraAppTheme::cloudDownloadImage(const Ref<UIColor>& tintColor, CGFloat pointSize) {
  // The color becomes part of the returned image, so another tint needs another call.
  return UIImage::systemNamed("cloud.and.arrow.down", {.pointSize = pointSize})->withTintColor(tintColor);
}

}
