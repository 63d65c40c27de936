/*
 * Runs the app either to write one picture of a page or in a desktop window until that is closed.
 * Both ways share the parsed options and the main bundle, which is set before an App is made. The
 * picture branch returns early and leaves the listener's settings and library file alone. The
 * window branch needs its order: the desktop first, then the settings, then the window whose last
 * size they hold, and the app last. After the window's loop, the size is put into the defaults
 * before these are written, and then the library is closed.
 */
#include <unistd.h>

#include <QStandardPaths>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Desktop/Picture.h"
#include "AppFamily/Desktop/Window.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "Host/App.h"
#include "Host/LibraryTables.h"
#include "Host/Options.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/QtRuntime.h"
#include "Platform/Graphics/UIContentSizeCategory.h"

namespace {

using namespace Host;

// Returns the exit code of a failure, so that main can report and leave in one statement.
int complain(const std::string& message) {
  std::fprintf(stderr, "corvina: %s\n", message.c_str());
  return EXIT_FAILURE;
}

std::filesystem::path folderFor(QStandardPaths::StandardLocation kind) {  // the listener's own
  const auto folder = std::filesystem::path(QStandardPaths::writableLocation(kind).toStdString()) / "corvina";
  // With an error code nothing is thrown: a folder that can't be made is reported, its path is
  // still returned and the program goes on.
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  if (error) complain("Nothing is kept in " + folder.string() + ", which can't be made");
  // Sets the permissions to read, write and search for the owner and none for others, also on a
  // folder that was there before.
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
  return folder;
}

void keepSettings() {
  const auto folder = folderFor(QStandardPaths::GenericConfigLocation);
  NSUserDefaults::standard()->keepIn(folder / "settings.json");
  CorvinaFoundation::sharedUserDefaults()->keepIn(folder / "shared.json");
}

// The window opens as large as it was when it was closed. Only one that stands for a phone always looks like one.
bool isPhone(const Options& options) { return options.device.idiom == UIUserInterfaceIdiom::phone; }
const std::string isMaximizedKey = "isMainWindowMaximized";

Ref<Desktop::Window> windowOfLastSize(const Options& options) {
  // A size that was asked for, or a phone, wins over the one that was kept.
  if (options.hasOwnSize || isPhone(options)) return make<Desktop::Window>(options.device);
  auto device = options.device;
  const auto& defaults = *NSUserDefaults::standard();
  const auto last = lastMainWindowFrame(defaults);
  // Just the size of the kept frame is used, and if it is missing or refused by isWindowSize, the
  // device keeps its own.
  if (last && isWindowSize(last->size)) device.size = last->size;
  return make<Desktop::Window>(device, defaults.boolForKey(isMaximizedKey));
}

void keepSize(const Options& options, const Desktop::Window& window) {
  if (isPhone(options)) return;
  auto& defaults = *NSUserDefaults::standard();
  // The frame has an empty origin, as the position isn't kept. The size is the normal one, and
  // being maximized is stored under a key of its own.
  setLastMainWindowFrame(defaults, CGRect({}, window.normalSize()));
  defaults.set(isMaximizedKey, window.isMaximized());
}

// Where there is no desktop, Qt ends the program. It starts again then, to write a picture.
void startOnDesktop(char** arguments) {
  // Static, so that the function given to startQt can reach it without a capture. The loop stops
  // at the null that ends argv, so a new null has to be added below.
  static std::vector<char*> others;
  for (; *arguments; ++arguments) others.push_back(*arguments);
  startQt(QtScreen::desktop, [] {
    auto picture = std::filesystem::absolute("corvina.png").string();
    std::printf(
        "There is no desktop for a window here, so the screen is written to %s\n"
        "Others: ./run --picture FILE.png --page browse\n",
        picture.c_str());
    // execv replaces the process without flushing stdio, which would lose the message.
    std::fflush(stdout);
    char option[] = "--picture";
    others.insert(others.end(), {option, picture.data(), nullptr});
    // Starts the same executable again, whatever the first argument says. After "./run --page
    // browse" the arguments are "./run --page browse --picture" and the absolute path, so main
    // takes the picture branch and doesn't get here again.
    execv("/proc/self/exe", others.data());
  });
}

bool openPage(App& app, const Options& options) {
  // The result for an address is ignored. False therefore implies that options.page is set, and
  // the callers rely on this when they put it in their message.
  if (options.url) app.open(*options.url);
  return !options.page || app.open(*options.page);
}

}

int main(int argc, char** argv) {
  const std::filesystem::path resources = HOST_RESOURCES;
  const auto usage = contentsOf(URL::file(resources / "Usage.txt"));  // ./run shows it before anything is built
  if (!usage || !std::filesystem::exists(resources / "Catalogue"))
    return complain("The sample catalogue is missing: " + (resources / "Catalogue").string());
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  const auto parsed = parseOptions(arguments);
  if (!parsed) return complain(parsed.error()->description() + "\n" + usage.value());
  const auto options = parsed.value();
  if (options.isHelpWanted) return std::fputs(usage.value().c_str(), stdout) < 0 ? EXIT_FAILURE : EXIT_SUCCESS;
  Bundle::setMain(make<Bundle>(resources));

  const auto enlargeText = [&] {
    if (options.hasLargeText)
      UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
          UIContentSizeCategory::extraExtraExtraLarge);
  };
  if (options.picture) {
    enlargeText();
    options.device.becomeCurrent();
    setDateOfCatalogue(tableIn(resources / "Library.json"));
    const auto app = make<App>(resources);
    if (!openPage(*app, options)) return complain("There is no page named " + *options.page);
    const auto written = Desktop::writePicture(*options.picture, options.device, options.scroll);
    return written ? EXIT_SUCCESS : complain(written.error()->description());
  }
  // Comes before settings and library are opened, since without a desktop the process is replaced
  // here.
  startOnDesktop(argv);
  keepSettings();
  const auto window = windowOfLastSize(options);
  enlargeText();  // whatever the desktop says
  const auto app = make<App>(resources, folderFor(QStandardPaths::GenericDataLocation) / "library.db");
  if (!openPage(*app, options)) return complain("There is no page named " + *options.page);
  if (!options.page && !options.url) app->welcomeNewListener();
  window->run();
  keepSize(options, *window);
  NSUserDefaults::writeAll();
  app->closeLibrary();
  // _Exit doesn't flush open stdio streams, so all of them are flushed here.
  std::fflush(nullptr);
  std::_Exit(EXIT_SUCCESS);  // all is saved, and there is no order in which shared objects could go
}
