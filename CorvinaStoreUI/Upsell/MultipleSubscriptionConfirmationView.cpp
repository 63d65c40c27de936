/*
 * Builds the sheet as a scroll view of title and channels with the buttons set into its bottom
 * edge, and reports to metrics when it is seen. The geometry of the sheet is handed down, so the
 * text and the grid work from the same width. Measured sizes flow back through state: the height
 * of the text sets the least height of the grid, and the height of the whole content decides what
 * lies behind the buttons. Appearing and disappearing set isVisible, which in turn decides whether
 * changes of the app's own state are passed on.
 */
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionConfirmationView.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionChannelLockupView.h"
#include "CorvinaStoreUI/Upsell/UpsellSheetButtonStyle.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Vellum::Edge;
using Vellum::GeometryProxy;
using Vellum::View;

View gap(CGFloat height) { return Vellum::Spacer(0).frame({.height = height}); }
// Unlike gap(), this counts from the baseline of the text and not from the edge of its frame, so
// the Mac's numbers can't be compared with the others.
View gapFromBaseline(CGFloat height) { return Vellum::TextBaselineRelativeSpacer(height); }

struct MultipleSubscriptionTextView {
  GeometryProxy parentGeometry{};

  View body() const {
    const auto width = parentGeometry.size.width;
    const SizeClass sizeClass(width);
    const auto isWide = sizeClass.isTabletWide();
    constexpr CGFloat largestOnNarrowPages = 34;  // larger, a word would break
    const auto titleFont =
        sizeClass.index == 0 ? Vellum::Font::system(largestOnNarrowPages) : Vellum::Font::largeTitle();
    constexpr CGFloat wideInset = 106, largestWord = 400;  // on a phone on its side there isn't room for both
    const auto margin = sizeClass.margins(width);
    // The text keeps 400 points where it can: a width of 1000 would allow an inset of 300, cut to
    // 106, while 560 gives 80 if the margin is no larger. The inner max keeps the upper bound from
    // falling below the margin, as std::clamp requires.
    const CGFloat inset =
        isWide ? (isMac() ? 0 : std::clamp((width - largestWord) / 2, margin, std::max(margin, wideInset))) : margin;
    const auto text = [&](const char* key) {
      return View(Vellum::Text(localizedString(key)))
          .multilineTextAlignment(Vellum::HorizontalAlignment::center)
          .padding(Edge::horizontal, inset);
    };
    return Vellum::VStack({isMac() ? gapFromBaseline(61) : gap(50),
                           text("MULTIPLE_SUBSCRIPTION_CONFIRMATION_TITLE").font(titleFont).bold(),
                           isMac() ? gapFromBaseline(33) : gap(14), text("MULTIPLE_SUBSCRIPTION_CONFIRMATION_SUBTITLE"),
                           gap(isMac() ? 29 : 14)});
  }
};

// The flavour tells the two buttons apart; what they do comes wholly from the blocks. The padding
// is part of the view, so the bar drawn behind it covers that as well.
struct MultipleSubscriptionConfirmationButtonView {
  Block primaryAction{}, dismissAction{};

  View body() const {
    using Flavour = UpsellSheetButtonStyle::Flavour;
    const auto button = [](const char* title, const Block& action, Flavour flavour) {
      return Vellum::Button(action, Vellum::Text(localizedString(title))).buttonStyle(UpsellSheetButtonStyle{flavour});
    };
    constexpr CGFloat buttonSpacing = 4;
    return Vellum::VStack(Vellum::HorizontalAlignment::center, buttonSpacing,
                          {button("SUBSCRIPTION_CONFIRMATION_BUTTON_TITLE", primaryAction, Flavour::primaryAction),
                           button("SUBSCRIPTION_CONFIRMATION_DISMISS_TITLE", dismissAction, Flavour::dismiss)})
        .padding(Edge::top, isMac() ? 14 : 27)
        .padding(Edge::bottom, isMac() ? 19 : 0);
  }
};

// The grid takes at least what the text leaves over: in a sheet 700 high with a text of 200 it
// gets 500 or more, and grows past that when its rows need it. Until the text has been measured
// its height counts as 0, so the grid first asks for the full 700.
struct MultipleSubscriptionScrollableContentView {  // fills the sheet at least
  GeometryProxy globalProxy{};
  std::vector<Ref<LegacyChannelLockup>> channels{};
  std::function<void(Ref<LegacyChannelLockup>)> showChannelAction{};
  Vellum::State<CGFloat> heightOfTextView{0};

  View body() const {
    return Vellum::Group({
        View(MultipleSubscriptionTextView{globalProxy}).modifier(withSizing([*this](CGSize size) {
          heightOfTextView.set(size.height);
        })),
        View(MultipleSubscriptionChannelLockupView{globalProxy, channels, showChannelAction})
            .frame({.minHeight = globalProxy.size.height - heightOfTextView()}),
    });
  }
};

}

View MultipleSubscriptionConfirmationView::body() const {
  // The closures take a copy of the view, because the struct itself may be gone when they run.
  // What they set has to go through its State members to be seen by the next body().
  const auto scrolledContent = [*this](const GeometryProxy& sheet) {
    const auto content = View(MultipleSubscriptionScrollableContentView{sheet, channels, showChannelAction});
    const auto fits = [*this, height = sheet.size.height](CGSize size) {
      // Rounding may leave the sum slightly above the sheet: 700.2 in 700 still fits, 700.6
      // doesn't.
      constexpr CGFloat tolerance = 0.5;  // content that just fills the sheet is a sum
      contentFitsScrollView.set(size.height <= height + tolerance);
    };
    return Vellum::ScrollView(content.modifier(withSizing(fits)))
        .onAppear([*this] {
          updateVisibility(PageEvent::appear, true, "Multiple Subscription Confirmation Sheet is now visible.");
        })
        .onDisappear([*this] {
          updateVisibility(PageEvent::disappear, false,
                           "Multiple Subscription Confirmation Sheet is no longer visible.");
        });
  };
  // Nothing passes beneath the buttons while the content fits, so they need no backing. Once it
  // scrolls, the material keeps them readable.
  const auto bar = contentFitsScrollView() ? Vellum::ShapeStyle(Vellum::Color::clear())
                                           : Vellum::ShapeStyle(Vellum::Material::regular);
  auto& notifications = NotificationCenter::defaultCenter();
  return Vellum::GeometryReader(scrolledContent)
      .safeAreaInset(View(MultipleSubscriptionConfirmationButtonView{primaryAction, dismissAction}).background(bar))
      .onReceive(notifications.publisher(ZTApplicationDidBecomeActiveNotification),
                 [*this](const Notification&) { forwardAppLifecycleEvent(PageEvent::active); })
      .onReceive(notifications.publisher(ZTApplicationDidEnterBackgroundNotification),
                 [*this](const Notification&) { forwardAppLifecycleEvent(PageEvent::background); });
}

// The flag and the log follow the view even when there is no metrics controller; only the event is
// dropped then.
void MultipleSubscriptionConfirmationView::updateVisibility(PageEvent event, bool isVisible,
                                                            const char* message) const {
  if (const auto controller = metricsController()) controller->handle(event);
  this->isVisible.set(isVisible);
  Loggers::purchases().log(LogType::default_, message);
}

// Without the check for visibility, an app that becomes active after the sheet has gone would
// count its page as seen again.
void MultipleSubscriptionConfirmationView::forwardAppLifecycleEvent(PageEvent event) const {
  const auto controller = metricsController();
  if (isVisible() && controller) controller->handle(event);
}

}
