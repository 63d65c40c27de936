// Tells the desktop's screen readers what is on screen, and lets them press it.
#pragma once

#include <functional>
#include <memory>

class QAccessibleEvent;
class QAccessibleInterface;
class QObject;
class QString;
class QWindow;

namespace CorvinaKit::Desktop {

class ScreenReader {
 public:
  using Teller = std::function<void(QAccessibleEvent&)>;
  explicit ScreenReader(QWindow& window, Teller tell = {});  // without a teller, all programs that listen are told
  ~ScreenReader();
  QAccessibleInterface* root() const;  // for the window's accessibleRoot
  void follow();  // after each painting: reports soon what has changed, if somebody listens

 private:
  class Element;
  class Root;
  class Tree;
  static QAccessibleInterface* makeRoot(const QString& className, QObject* object);
  static Tree* current;
  std::unique_ptr<Tree> tree_;
};

}
