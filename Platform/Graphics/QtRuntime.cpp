#include "Platform/Graphics/QtRuntime.h"

#include <errno.h>  // the name of the program

#include <QGuiApplication>
#include <clocale>
#include <cstdio>
#include <cstdlib>

namespace CorvinaKit {

void startQt(QtScreen screen, void (*beforeTheEnd)()) {
  if (QCoreApplication::instance()) return;
  static void (*lastCall)() = nullptr;
  lastCall = beforeTheEnd;
  static int count = screen == QtScreen::none ? 3 : 1;
  static char option[] = "-platform", platform[] = "offscreen";
  static char* arguments[] = {program_invocation_name, option, platform, nullptr};
  // It says on the error output where it keeps its runtime files, for lack of a place that the system names. Only what
  // ends the program matters, such as that there is no display.
  auto* handler = qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& message) {
    if (type != QtFatalMsg) return;
    if (lastCall) lastCall();
    std::fprintf(stderr, "%s\n", message.toUtf8().constData());
  });
  // Never destroyed, since fonts outlive main. Qt would complain of that at the end, where the network was used.
  new QGuiApplication(count, arguments);
  qInstallMessageHandler(handler);
  std::atexit([] { qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {}); });
  std::setlocale(LC_NUMERIC, "C");  // it takes the user's, and decimal commas would get into data
}

}
