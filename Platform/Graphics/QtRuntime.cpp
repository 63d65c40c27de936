#include "Platform/Graphics/QtRuntime.h"

#include <errno.h>  // the name of the program

#include <QGuiApplication>
#include <clocale>

namespace CorvinaKit {

void startQt(QtScreen screen) {
  if (QCoreApplication::instance()) return;
  static int count = screen == QtScreen::none ? 3 : 1;
  static char option[] = "-platform", platform[] = "offscreen";
  static char* arguments[] = {program_invocation_name, option, platform, nullptr};
  // It says on the error output where it keeps its runtime files, for lack of a place that the system names.
  auto* handler = qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {});
  new QGuiApplication(count, arguments);  // never destroyed: fonts outlive main
  qInstallMessageHandler(handler);
  std::setlocale(LC_NUMERIC, "C");  // it takes the user's, and decimal commas would get into data
}

}
