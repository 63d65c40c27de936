/*
 * Turns a value and a total into an optional fraction and hands it to the style found in the
 * environment. The default style shows a spinning wheel whatever the fraction is.
 */
#include "Platform/Vellum/Controls/ProgressView.h"

#include <algorithm>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/Vellum/Core/Environment.h"

namespace CorvinaKit::Vellum {

namespace {

struct Indicator {
  Ref<UIActivityIndicatorView> makeUIView() const {
    auto indicator = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
    indicator->setColor(UIColor::tintColor());
    // Started here because nothing later starts it; the wheel turns from the moment it is made.
    indicator->startAnimating();
    return indicator;
  }
  std::optional<CGSize> sizeThatFits(ProposedViewSize, UIActivityIndicatorView& indicator) const {
    return indicator.intrinsicContentSize();
  }
};

struct StyledProgress {
  std::optional<double> fraction;
  Environment<ProgressViewStyleKey> style{};
  View body() const { return style()({fraction}); }
};

std::optional<double> fractionOf(std::optional<double> value, double total) {
  // Written as a negation so that a NaN total gives no fraction either, like zero and negative
  // totals. Beyond that, 9 of 4 is limited to 1.
  if (!value || !(total > 0)) return {};
  return std::clamp(*value / total, 0.0, 1.0);
}

}

ProgressViewStyleKey::Value ProgressViewStyleKey::defaultValue() {
  return [](const ProgressViewStyleConfiguration&) { return View(Indicator{}); };
}

ProgressView::ProgressView(std::optional<double> value, double total)
    : View(StyledProgress{fractionOf(value, total)}) {}

View View::settingProgressViewStyle(std::function<View(const ProgressViewStyleConfiguration&)> makeBody) const {
  return environment<ProgressViewStyleKey>(std::move(makeBody));
}

}
