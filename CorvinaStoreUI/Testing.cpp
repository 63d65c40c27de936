/*
 * Prepares the process for tests and takes a screen through devices and appearances. For each
 * wanted device, `showInEachForm` makes a window, lets the caller fill it, and then sets one
 * appearance after the other, waits, paints the screen at half size onto a common sheet and calls
 * `check`. It changes state of the whole process and therefore ends with `resetSystem`.
 */
#include "CorvinaStoreUI/Testing.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

void resetSystem() {
  resetFamily();
  // One bundle lasts for the whole process; each reset makes it the main one again.
  static const auto& bundle = *new auto(make<Bundle>(HOST_RESOURCES));
  Bundle::setMain(bundle);
}

void showInEachForm(const std::string& name, const std::function<void(const Ref<UIWindow>& window)>& show,
                    const std::function<void(const Ref<UIWindow>& window, const std::string& form)>& check,
                    const std::set<std::string>& devices) {
  constexpr CGFloat gap = 16, reduction = 0.5;
  const std::pair<const char*, Device> known[] = {
      {"phone", Device::phone()}, {"tablet", Device::tablet()}, {"mac", Device::mac()}};
  for (const auto& [deviceName, device] : known) {
    if (!devices.contains(deviceName)) continue;
    const auto size = CGSize{device.size.width * reduction, device.size.height * reduction};
    // Four places on a sheet: upright devices get 4 columns and 4 / 4 = 1 row, others 2 columns
    // and 2 rows.
    const auto columns = device.size.width < device.size.height ? 4 : 2, rows = 4 / columns;
    const CGSize sheet{columns * (size.width + gap), rows * (size.height + gap)};
    device.becomeCurrent();
    const auto window = make<UIWindow>();
    window->setBackgroundColor(Theme::backgroundColor());
    show(window);
    window->makeKeyAndVisible();

    const auto paint = [&, deviceName = deviceName, device = device](CGContext&) {
      int at = 0;
      for (const auto& [appearance, traits] : appearancesToPaint()) {
        // A fresh copy each time, so that no appearance inherits style or direction from the one
        // before.
        auto shown = device;
        shown.style = traits.userInterfaceStyle;
        shown.direction = traits.layoutDirection;
        UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(traits.preferredContentSizeCategory);
        shown.becomeCurrent();
        RunLoop::main().run(2);
        const auto context = make<CGContext>(shown.size, shown.scale, true);
        UIScreen::main()->paint(*context);
        // With 2 columns, picture 3 goes to column 3 % 2 = 1 and row 3 / 2 = 1, the lower right.
        const CGPoint corner{at % columns * (size.width + gap), at / columns * (size.height + gap)};
        make<UIImage>(context->image(), shown.scale)->draw(CGRect(corner, size));
        check(window, std::string(deviceName) + " " + appearance);
        at++;
      }
    };
    Painting(name + " " + deviceName, sheet, paint, true);
    window->setHidden(true);
    RunLoop::main().run(1);
  }
  resetSystem();
}

}
