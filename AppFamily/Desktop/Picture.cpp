/*
 * Draws the main screen into a PNG file, either as it is or after the run loop had time to load
 * and scroll the content.
 */
#include "AppFamily/Desktop/Picture.h"

#include <algorithm>
#include <fstream>
#include <set>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::Desktop {

Result<bool> writePicture(const std::filesystem::path& file, const CorvinaFoundation::Device& device, double scroll) {
  constexpr TimeInterval timeToSettle = 5;
  RunLoop::main().run(timeToSettle);
  const auto step = device.size.height / 2;
  // Scrolls by half a screen at a time, the last step cut to what is left: at a height of 800, a
  // scroll of 1000 turns the wheel by 400, 400 and 200.
  for (; scroll > 0; scroll -= step) {  // a page knows how long it is only where it has been
    InputDispatcher::shared().wheelTurned({device.size.width * 0.6, step}, {0, std::min(scroll, step)});
    RunLoop::main().run(0.1);
  }
  RunLoop::main().run(timeToSettle);
  return writeScreen(file, device);
}

Result<bool> writeScreen(const std::filesystem::path& file, const CorvinaFoundation::Device& device) {
  const auto screen = UIScreen::main();
  const auto context = make<CGContext>(screen->bounds().size, device.scale, true);
  screen->paint(*context);
  const auto image = context->image();
  constexpr std::size_t fewestColours = 20;
  // Counts different pixel values, so a blank screen is an error before the file is opened and an
  // older picture stays.
  if (std::set(image->pixels().begin(), image->pixels().end()).size() < fewestColours)
    return make<Error>("The screen shows nothing");
  const auto bytes = image->encodePNG();
  std::ofstream stream(file, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
  // Also catches a file that couldn't be opened, as a failed stream stays failed.
  if (!stream.flush()) return make<Error>("Can't write " + file.string());
  return true;
}

}
