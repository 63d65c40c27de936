// Opens and closes the planner's store as people do, and ends the app from its own window or from the store's:
// `tryPlanner SERVER planner|store`
#include <QTimer>
#include <QWindow>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string>
#include <vector>

#include "Planner.h"

// Drives a Planner through a real Qt event loop, one step a second: click its button, click again,
// close the store, reopen it, then end the app. Each step first checks what the one before it
// should have left on the screen, and the first wrong finding ends the process as a failure. The
// store is recognised as a visible top-level window whose title isn't "Planner", so main must set
// that title before it shows the planner.
static QWindow* openStore() {
  for (auto* window : QGuiApplication::topLevelWindows())
    if (window->isVisible() && window->title() != QLatin1String("Planner")) return window;
  return nullptr;
}
static void expect(bool isSo, const char* what) {
  if (isSo) return;
  std::printf("The planner's store %s\n", what);
  std::_Exit(EXIT_FAILURE);
}

int main(int count, char** arguments) {
  if (count < 3) return std::puts("tryPlanner SERVER planner|store"), 1;
  QApplication app(count, arguments);
  Planner planner(arguments[1]);
  planner.setWindowTitle(QLatin1String("Planner"));
  planner.show();
  const auto click = [&] { planner.findChild<QPushButton*>()->click(); };
  const std::vector<std::function<void()>> steps{click,
                                                 [&] {
                                                   expect(openStore(), "doesn't open");
                                                   click();  // once more
                                                 },
                                                 [&] {
                                                   expect(openStore(), "doesn't stay open");
                                                   openStore()->close();
                                                 },
                                                 [&] {
                                                   expect(!openStore(), "doesn't close");
                                                   click();
                                                 },
                                                 [&] {
                                                   expect(openStore(), "doesn't open again");
                                                   if (arguments[2] == std::string("planner"))
                                                     return QApplication::quit();
                                                   // With the planner gone the store is the last
                                                   // window, and Qt by default quits when the last one
                                                   // closes.
                                                   planner.close();
                                                   openStore()->close();
                                                 },
                                                 [&] { expect(false, "keeps the app open"); }};
  // The first step runs after 1000 ms and the one that ends the app after 5000 ms. The last, at
  // 6000 ms, is reached only if the event loop is still running then, and reports that.
  for (std::size_t i = 0; i < steps.size(); ++i) QTimer::singleShot(1000 * int(i + 1), steps[i]);
  return QApplication::exec();
}
