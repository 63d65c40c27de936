// An app that was there before the store: it has a window and classes of its own. A button opens the store.
#pragma once

#include <QAction>
#include <QApplication>
#include <QMainWindow>
#include <QMenuBar>
#include <QPushButton>
#include <optional>

#include "Store.h"

// The library has classes of these names, too. Neither side sees the other's.
struct Object {
  virtual ~Object() = default;
  QString name;
};
struct Date {
  int day = 24, month = 12;
};
struct Timer {
  int minutes = 50;
};
struct URL {
  QString recipe;
};
struct Error {
  QString reason;
};
struct Task : Object {
  Date due;
  Timer timer;
  URL page;
  std::optional<Error> error;
};

class Planner : public QMainWindow {
 public:
  explicit Planner(std::string server) : server_(std::move(server)) {
    Task task;
    task.name = tr("Bake bread");
    auto* button = new QPushButton(tr("%1: %2 minutes. Listen?").arg(task.name).arg(task.timer.minutes));
    connect(button, &QPushButton::clicked, this, [this] { openStore(); });
    setCentralWidget(button);
    menuBar()->addMenu(tr("App"))->addAction(tr("Quit"), qApp, &QApplication::quit);
  }

 private:
  void openStore() {
    if (!store_) store_.emplace(CorvinaStoreUI::Device::tablet(), server_);
    store_->open();
  }

  std::string server_;
  std::optional<Podcasts::Store> store_;  // made once, and kept
};
