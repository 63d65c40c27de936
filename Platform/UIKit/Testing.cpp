/*
 * Helps tests of the interface: it puts shared state back between them, lists the traits to paint
 * with, finds labels whose text doesn't fit, and compares a picture built up from changes with one
 * painted whole. The last two report through their result, which is empty when nothing is wrong,
 * and leave the judgement to the caller.
 */
#include "Platform/UIKit/Testing.h"

#include "Platform/Foundation/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controllers/UIActivityViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/Layers/CATransaction.h"
#include "Platform/UIKit/Layers/LayerAnimations.h"
#include "Platform/UIKit/Screen/ScreenPainter.h"
#include "Platform/UIKit/UIAccessible.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIResponder.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

void resetUIKit() {
  MenuPresenter::shared().reset();
  InputDispatcher::shared().reset();
  KeyboardFocus::shared().reset();
  UIMenuSystem::main().reset();
  FeedbackLog::reset();
  ActivityLog::reset();
  UIApplication::shared()->reset();
  UIResponder::dropFirstResponder();
  // The same size as in the light traits below, so a test that changed the preference doesn't
  // alter the layout in the next one.
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(UIContentSizeCategory::large);
  UIScreen::main()->reset();
  UIAccessibility::reset();
  UIView::setAnimationsEnabled(true);
  CATransaction::reset();
  LayerAnimations::reset();
  UIPasteboard::general().setString(std::nullopt);
  resetFoundation();
}

std::map<std::string, UITraitCollection> appearancesToPaint() {
  UITraitCollection light{.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                          .userInterfaceStyle = UIUserInterfaceStyle::light,
                          .layoutDirection = UIUserInterfaceLayoutDirection::leftToRight,
                          .preferredContentSizeCategory = UIContentSizeCategory::large,
                          .displayScale = 2};
  // Each copy differs from light in a single trait, so what looks different in its picture comes
  // from that trait. The map is sorted by name, so dark is the first when it is walked through.
  auto dark = light, rightToLeft = light, largest = light;
  dark.userInterfaceStyle = UIUserInterfaceStyle::dark;
  rightToLeft.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
  largest.preferredContentSizeCategory = UIContentSizeCategory::accessibilityExtraExtraExtraLarge;
  return {{"light", light}, {"dark", dark}, {"right to left", rightToLeft}, {"largest text", largest}};
}

std::vector<std::string> cutTexts(const UIView& view) {
  std::vector<std::string> texts;
  for (auto& subview : view.subviews()) {
    // Skips everything below a hidden or fully transparent view too, since the recursion comes
    // after this. The view passed in is itself not looked at, only what it holds.
    if (subview->isHidden() || subview->alpha() == 0) continue;
    if (auto label = as<UILabel>(subview)) {
      auto size = label->frame().size;
      auto smallest = label->minimumScaleFactor() > 0 ? label->minimumScaleFactor() : 0.5;
      auto shrinking = label->adjustsFontSizeToFitWidth() ? smallest : 1;
      // Measures at full font size in a frame enlarged by the shrinking, then scales back. A label
      // 100 wide that may shrink to 0.5 is measured at 201; if it needs a height of 40 there, 20
      // is compared with the frame. The half point allows for rounding.
      auto needed = label->sizeThatFits({(size.width + 0.5) / shrinking, 0});
      // A single line can fit in height and still be too wide, so its width counts as well: at 0.5
      // in a frame of 100, 201 points still fit and 202 are cut.
      bool isCut = needed.height * shrinking > size.height + 0.5 ||
                   (label->numberOfLines() == 1 && label->sizeThatFits({}).width * shrinking > size.width + 0.5);
      if (isCut) texts.push_back(*label->text());
    }
    for (auto& text : cutTexts(*subview)) texts.push_back(text);
  }
  return texts;
}

std::string differenceFromWhole(const ScreenPainter& painted, const std::string& name) {
  const auto screen = UIScreen::main();
  // A new context with the screen's own size and scale holds nothing from earlier frames, so it
  // shows what the painter's picture has to look like.
  const auto context = make<CGContext>(screen->bounds().size, screen->scale(), true);
  screen->paint(*context);
  const auto changes = painted.picture().image(), whole = context->image();
  const auto [greatest, where] = difference(*changes, *whole);
  // A null rectangle means no pixel differs; the two pictures are written only when there is
  // something to look at.
  if (where.isNull()) return "";
  writePicture(*changes, name + " changes");
  writePicture(*whole, name + " whole");
  return std::to_string(greatest) + " of 255 in " + NSStringFromRect(where);
}

}
