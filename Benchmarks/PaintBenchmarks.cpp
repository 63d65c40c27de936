/*
 * Measures how long a phone-sized window takes to paint. Page fills the window with pictures and
 * labels and empties the run loop's due work before painting is timed. The window is then painted
 * into one reused context, either unchanged or scrolled below a blurring bar.
 */
#include <benchmark/benchmark.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {

constexpr CGSize screen{390, 844};

// The gradient runs from corner to corner and over a tenth of the hue circle, so pictures made
// with different hues differ in every part.
Ref<UIImage> artwork(CGFloat hue) {
  return UIGraphicsImageRenderer({150, 150}).image([&] {
    auto* context = UIGraphicsGetCurrentContext();
    context->drawLinearGradient({{CGColor::hsb(hue, 0.7, 0.9, 1), CGColor::hsb(hue + 0.1, 0.8, 0.4, 1)}, {}}, {0, 0},
                                {150, 150});
  });
}

// 40 labels and 10 pictures with round corners.
struct Page {
  Page() {
    resetUIKit();
    window->setHidden(false);
    window->setBackgroundColor(UIColor::systemBackground());
    for (int i = 0; i < 10; ++i) {
      // Two columns of 171 points with margins of 16: the second starts at 16 + 171 + 16 = 203.
      // The division is of whole numbers, so picture 7 is in row 3 at y = 514. The last label ends
      // at 680 + 88 + 54 + 18 = 840, just inside the screen's 844.
      CGFloat x = i % 2 ? 203 : 16, y = 16 + i / 2 * 166;
      auto picture = make<UIImageView>(artwork(i / 10.0));
      picture->setFrame({x, y, 84, 84});
      picture->setCornerRadius(8, CGCornerCurve::continuous);
      picture->setClipsToBounds(true);
      window->addSubview(picture);
      for (int line = 0; line < 4; ++line) {
        auto label = make<UILabel>(CGRect(x, y + 88 + line * 18, 171, 18));
        label->setFont(UIFont::systemFont(line ? 13 : 15, line ? UIFontWeight::regular : UIFontWeight::semibold));
        label->setTextColor(line ? UIColor::secondaryLabel() : UIColor::label());
        label->setText("Harbour Radio Nights, part " + std::to_string(i * 4 + line));
        window->addSubview(label);
      }
    }
    RunLoop::main().run(0);
  }
  // The window still exists during this reset, as members are destroyed after the destructor's
  // body.
  ~Page() { resetUIKit(); }
  Ref<UIWindow> window = make<UIWindow>(CGRect({}, screen));
};

void paint(benchmark::State& state, UIWindow& window) {
  // Made once, so the loop pays for painting and not for a new bitmap of 780 by 1688 pixels.
  auto context = make<CGContext>(screen, 2, true);
  for (auto _ : state) window.paint(*context);
}

void paintPage(benchmark::State& state) {
  Page page;
  paint(state, *page.window);
}
BENCHMARK(paintPage)->Unit(benchmark::kMillisecond);

// The worst case of scrolling: what lies behind the bar changes with every frame.
void paintPageBelowFrostedBar(benchmark::State& state) {
  Page page;
  auto bar = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::regular));
  bar->setFrame({0, 0, 390, 96});
  // Added last, so that it lies above the pictures and labels it blurs.
  page.window->addSubview(bar);
  auto context = make<CGContext>(screen, 2, true);
  CGFloat y = 0;
  for (auto _ : state) {
    // Moving the origin of the bounds scrolls the content: y climbs by 1 to 300 and then starts
    // again at 0. The bar is a subview and would scroll along, so its frame takes the same y and
    // it stays at the top of the screen.
    page.window->setBounds({{0, y = y < 300 ? y + 1 : 0}, screen});
    bar->setFrame({0, y, 390, 96});
    page.window->paint(*context);
  }
}
BENCHMARK(paintPageBelowFrostedBar)->Unit(benchmark::kMillisecond);

}
