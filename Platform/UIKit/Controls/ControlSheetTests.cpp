/*
 * Fills a window with the toolkit's controls in their various states and does so for each
 * appearance to paint. Sheet sets up the window with the given traits, builds the controls and
 * lays them out in lines from top to bottom. The test then opens the menu, lets the run loop turn,
 * checks that no text is cut and paints the window. Building has to happen with the window's
 * traits current, because fonts and sizes are taken from them.
 */
#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using State = UIControl::State;
using Configuration = UIButton::Configuration;

// Sets the common title, image and symbol size first and calls change last, so a caller can
// replace or clear any of them.
Configuration with(Configuration configuration, const std::function<void(Configuration&)>& change) {
  configuration.title = "Latest Episode";
  configuration.image = UIImage::systemNamed("play.fill");
  configuration.imagePadding = 6;
  // Reads the current traits, which is why fill() runs inside performAsCurrent().
  configuration.preferredSymbolConfigurationForImage = UIImageSymbolConfiguration::withFont(
      UIFont::preferredFont(UIFontTextStyle::subheadline, UITraitCollection::current()));
  change(configuration);
  return configuration;
}

class Sheet {
 public:
  // The size and traits must be set before fill(), as row() measures each view and wraps at the
  // window's width. The turn of the run loop lets pending work finish before anyone looks.
  explicit Sheet(CGFloat height, const UITraitCollection& traits) {
    window->setBackgroundColor(UIColor::systemBackground());
    window->makeKeyAndVisible();
    window->resize({420, height}, traits);
    window->performAsCurrent([this] { fill(); });
    RunLoop::main().turn();
  }
  // Takes the window off the screen before the next appearance gets one of its own.
  ~Sheet() { window->setHidden(true); }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIButton> menuButton = make<UIButton>(Configuration::gray());

 private:
  // Places views side by side and starts a new line where one doesn't fit. In a window 420 wide
  // the limit is 404: a view of 200 starts at 16 and the next would start at 228, so one of 180
  // would reach 408 and wraps.
  void row(const std::vector<Ref<UIView>>& views) {
    constexpr CGFloat margin = 16, gap = 12;
    CGFloat x = margin, lineHeight = 0;
    for (auto& view : views) {
      view->sizeToFit();
      auto size = view->frame().size;
      // The first view of a line never wraps. One wider than the window would otherwise leave an
      // empty gap above it and still not fit.
      if (x > margin && x + size.width > window->bounds().width() - margin) {
        x = margin;
        y_ += lineHeight + gap;
        lineHeight = 0;
      }
      window->addSubview(view);
      view->setFrame(leadingRect({x, y_, size.width, size.height}, *window));
      x += size.width + gap;
      // The tallest view decides where the next line begins, so mixed heights don't overlap.
      lineHeight = std::max(lineHeight, size.height);
    }
    y_ += lineHeight + gap;
  }

  // The state is read as bits, and only disabled and highlighted have an effect.
  Ref<UIButton> button(const std::function<void(Configuration&)>& change, std::uint32_t state = State::normal) {
    auto button = make<UIButton>(with(Configuration::gray(), change));
    button->setEnabled(!(state & State::disabled));
    button->setHighlighted(state & State::highlighted);
    return button;
  }

  // The order of the calls is the order on the sheet, since row() moves y_ down each time.
  void fill() {
    row({button([](auto&) {}), button([](auto&) {}, State::highlighted)});
    row({button([](auto& own) { own.cornerStyle = Configuration::CornerStyle::capsule; }),
         button([](auto&) {}, State::disabled)});
    row({button([](auto& own) {
           own.imagePlacement = Configuration::ImagePlacement::trailing;
           own.image = UIImage::systemNamed("chevron.down");
           // Without a background color the button is shown with no plate of its own, and the
           // image stands behind the title.
           own.background.backgroundColor = nullptr;
         }),
         button([](auto& own) {
           own.baseBackgroundColor = UIColor::tintColor();
           own.baseForegroundColor = UIColor::white();
           // Clears the image that with() has set, leaving a filled button with text only.
           own.image = nullptr;
         })});

    auto classic = make<UIButton>(), push = UIButton::buttonWithType(UIButton::ButtonType::macPush),
         prominent = UIButton::buttonWithType(UIButton::ButtonType::macProminent);
    classic->setImage(UIImage::systemNamed("ellipsis"), State::normal);
    classic->setContentEdgeInsets({5, 0, 5, 0});
    // The list holds copies of the references, so the titles are set on the very buttons placed
    // below.
    for (auto& each : {classic, push, prominent}) each->setTitle("Subscribe", State::normal);
    row({classic, push, prominent});

    auto on = make<UISwitch>(), off = make<UISwitch>(), disabled = make<UISwitch>();
    on->setOn(true);
    // On as well as disabled, so that the dimmed look of the filled track is painted too.
    disabled->setOn(true);
    disabled->setEnabled(false);
    row({on, off, disabled});

    auto segments = make<UISegmentedControl>(std::vector<std::string>{"All", "Unplayed", "Saved", "Played"});
    segments->setSelectedSegmentIndex(1);
    row({segments});
    // 388 is the window's width of 420 less a margin of 16 on both sides.
    auto progress = make<UIProgressView>(CGRect(0, 0, 388, 4));
    progress->setProgress(0.4);
    row({progress});

    menuButton->setTitle("Sort", State::normal);
    std::vector<Ref<UIMenuElement>> order, actions;
    // An empty symbol gives an entry without an image. The handler is null because the menu is
    // only shown and no entry is chosen.
    auto action = [](std::string title, std::string symbol) {
      return make<UIAction>(title, symbol.empty() ? nullptr : UIImage::systemNamed(symbol), nullptr);
    };
    auto newest = action("Newest to Oldest", ""), remove = action("Remove Download", "xmark");
    newest->setOn(true);
    remove->setDestructive(true);
    // Puts a plain, a destructive and a checked entry and a titled menu inside the menu together,
    // so one picture covers them all.
    menuButton->setMenu(make<UIMenu>(
        "", std::vector<Ref<UIMenuElement>>{
                action("Share Episode with a Friend or Two…", "arrow.up.forward"), remove,
                make<UIMenu>("Sort by", std::vector<Ref<UIMenuElement>>{newest, action("Oldest to Newest", "")})}));
    row({menuButton});
  }

  // Top of the next line; the initial value is the space above the first.
  CGFloat y_ = 24;
};

TEST(ControlSheetTest, showsEveryControlUncutInEveryAppearance) {
  resetUIKit();
  for (auto& [name, traits] : appearancesToPaint()) {
    SCOPED_TRACE(name);
    // The largest text makes lines higher and wraps them more often, so that sheet needs far more
    // height.
    Sheet sheet(name == "largest text" ? 1900 : 640, traits);
    sheet.menuButton->showMenu();
    // The menu needs a turn of the run loop before its texts can be measured along with the rest.
    RunLoop::main().turn();
    EXPECT_THAT(cutTexts(*sheet.window), testing::IsEmpty());
    Painting("toolkit controls " + name, sheet.window->bounds().size,
             [&](CGContext& context) { sheet.window->paint(context); });
  }
  resetUIKit();
}
}

}
