// An app that has a window already, and opens the store from it: `planner SERVER`
#include <cstdio>

#include "Planner.h"

int main(int count, char** arguments) {
  if (count < 2) return std::puts("planner SERVER"), 1;
  QApplication app(count, arguments);
  Podcasts::keepSettingsIn("planner.json");
  Planner planner(arguments[1]);
  planner.show();
  return app.exec();
}
