#include "AppFamily/Desktop/Window.h"

#include <QAbstractEventDispatcher>
#include <QBackingStore>
#include <QDesktopServices>
#include <QGuiApplication>
#include <QIcon>
#include <QMouseEvent>
#include <QPainter>
#include <QScreen>
#include <QStyleHints>
#include <QTimer>
#include <QUrl>
#include <QWheelEvent>
#include <QWindow>
#include <atomic>
#include <chrono>
#include <cmath>
#include <limits>
#include <thread>
#include <utility>

#include "AppFamily/Desktop/Appearance.h"
#include "AppFamily/Desktop/Clipboard.h"
#include "AppFamily/Desktop/Fingers.h"
#include "AppFamily/Desktop/Pointer.h"
#include "AppFamily/Desktop/ScreenReader.h"
#include "AppFamily/Desktop/TextInput.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/QtRuntime.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/InputTime.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Screen/ScreenPainter.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::Desktop {

namespace {

Date dateOfToday() {
  return {std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count()};
}

// The run loop's clock stands still while the machine sleeps, and nobody tells it that the date was set. Pages look for
// news then, as they do when somebody comes back to the app.
void followDate() {
  const auto today = dateOfToday();
  constexpr double tolerance = 1;  // else it would go back a little at times
  if (std::abs(today.secondsSince1970 - Date::now().secondsSince1970) < tolerance) return;
  RunLoop::main().setDate(today);
  const auto scene = UIWindowScene::main();
  if (scene->activationState() != UIScene::ActivationState::foregroundActive) return;
  scene->setActivationState(UIScene::ActivationState::foregroundInactive);
  scene->setActivationState(UIScene::ActivationState::foregroundActive);
}

class DesktopClock : public RunLoopClock {
 public:
  DesktopClock() : events_(QAbstractEventDispatcher::instance()) {
    timer_.setSingleShot(true);
    timer_.setTimerType(Qt::PreciseTimer);
  }
  Time now() const override { return std::chrono::steady_clock::now().time_since_epoch(); }
  void wait(std::optional<Time> until) override {
    const auto start = now();
    if (until) {
      const auto rest = std::chrono::ceil<std::chrono::milliseconds>(*until - now());
      timer_.start(std::clamp<std::chrono::milliseconds>(rest, std::chrono::milliseconds(0), std::chrono::hours(1)));
    }
    events_->processEvents(woken_.exchange(false) ? QEventLoop::AllEvents : QEventLoop::WaitForMoreEvents);
    timer_.stop();
    followDate();
    constexpr std::chrono::milliseconds late(50);
    if (until && now() - std::max(*until, start) > late) catchUp();
  }
  void wake() override {
    woken_ = true;
    events_->wakeUp();
  }

 private:
  // The machine stood still. What came meanwhile, such as the end of a touch, goes before the timers that are due.
  void catchUp() {
    constexpr std::chrono::milliseconds timeToRead(5);
    std::this_thread::sleep_for(timeToRead);  // Qt reads it on a thread of its own
    events_->processEvents(QEventLoop::AllEvents);
  }

  QAbstractEventDispatcher* events_;
  QTimer timer_;
  std::atomic<bool> woken_{false};
};

bool openOnDesktop(const OpenRequest& request) {
  const auto url = URL::parse(request.target);
  return request.kind != OpenRequest::Kind::application && url && mayBeOpened(*url) &&
         QDesktopServices::openUrl(QUrl(QString::fromStdString(url->absoluteString()), QUrl::StrictMode));
}

std::uint32_t modifiers(Qt::KeyboardModifiers pressed) {
  const std::pair<Qt::KeyboardModifier, std::uint32_t> pairs[] = {{Qt::ShiftModifier, KeyModifiers::shift},
                                                                  {Qt::ControlModifier, KeyModifiers::command},
                                                                  {Qt::MetaModifier, KeyModifiers::control},
                                                                  {Qt::AltModifier, KeyModifiers::alternate}};
  std::uint32_t result = 0;
  for (const auto& [theirs, ours] : pairs)
    if (pressed.testFlag(theirs)) result |= ours;
  return result;
}

std::optional<KeyPress> keyPress(const QKeyEvent& event) {
  const std::pair<int, Key> keys[] = {{Qt::Key_Return, Key::enter},      {Qt::Key_Enter, Key::enter},
                                      {Qt::Key_Escape, Key::escape},     {Qt::Key_Backspace, Key::backspace},
                                      {Qt::Key_Delete, Key::delete_},    {Qt::Key_Left, Key::left},
                                      {Qt::Key_Right, Key::right},       {Qt::Key_Up, Key::up},
                                      {Qt::Key_Down, Key::down},         {Qt::Key_Home, Key::home},
                                      {Qt::Key_End, Key::end},           {Qt::Key_PageUp, Key::pageUp},
                                      {Qt::Key_PageDown, Key::pageDown}, {Qt::Key_Tab, Key::tab},
                                      {Qt::Key_Backtab, Key::tab},       {Qt::Key_Menu, Key::menu}};
  KeyPress press{.modifiers = modifiers(event.modifiers())};
  if (event.key() == Qt::Key_F10 && press.modifiers == KeyModifiers::shift) return KeyPress{Key::menu};
  if (event.key() == Qt::Key_F5) return KeyPress{Key::text, "r", KeyModifiers::command};  // both refresh
  for (const auto& [theirs, ours] : keys)
    if (event.key() == theirs) {
      press.key = ours;
      return press;
    }
  // With the control key the text is a control character; the key's own letter is meant.
  const bool isCommand = press.modifiers & (KeyModifiers::command | KeyModifiers::control);
  const auto text = isCommand && event.key() < 0x80 ? QString(QChar(event.key())).toLower() : event.text();
  if (text.isEmpty() || (!isCommand && !text.front().isPrint())) return std::nullopt;
  press.text = text.toStdString();
  return press;
}

}

class Window::Surface : public QWindow {
 public:
  Surface(CorvinaFoundation::Device device, bool isMaximized)
      : device_(device),
        followsStyle_(device.style == UIUserInterfaceStyle::unspecified),
        isMaximized_(isMaximized),
        store_(this) {
    normalSize_ = {qRound(device.size.width), qRound(device.size.height)};
    resize(normalSize_);
    fitOnScreen();
    follow();
    UIApplication::shared()->setPaintHandler([this] {
      paint();
      reader_.follow();
      textInput_.follow();
    });
    followStyle();
    followScaleOf(screen());
    connect(this, &QWindow::screenChanged, this, &Surface::followScaleOf);
    const auto* hints = QGuiApplication::styleHints();
    followDoubleClicks(hints->mouseDoubleClickInterval());
    connect(hints, &QStyleHints::mouseDoubleClickIntervalChanged, this, followDoubleClicks);
    qGuiApp->installEventFilter(this);
    settling_.setSingleShot(true);
    settling_.callOnTimeout(this, &Surface::remember);
  }
  ~Surface() override { UIApplication::shared()->setPaintHandler({}); }
  QAccessibleInterface* accessibleRoot() const override { return reader_.root(); }

  bool eventFilter(QObject* of, QEvent* event) override {  // a host that quits waits for run() to return
    if (of == qGuiApp && event->type() == QEvent::Quit) close();
    return QWindow::eventFilter(of, event);
  }

  void followActivation() {  // the desktop calls an application with a minimised window merely inactive
    using State = UIScene::ActivationState;
    const bool isInSight = isExposed() && !(windowStates() & Qt::WindowMinimized);
    const bool isActive = QGuiApplication::applicationState() == Qt::ApplicationActive;
    UIWindowScene::main()->setActivationState(!isInSight ? State::background
                                              : isActive ? State::foregroundActive
                                                         : State::foregroundInactive);
  }

  bool isMaximized() const { return isMaximized_; }
  QSize normalSize() const { return normalSize_; }
  void open() {  // as it was left: show() would make it normal
    auto states = windowStates() & ~Qt::WindowMinimized;
    if (!handle())  // not in full screen: X11 would put its title above the screen when that ends
      states = isMaximized_ ? Qt::WindowMaximized : Qt::WindowNoState;
    if (!isVisible()) {
      resize(normalSize_);
      isFitted_ = false;  // the screen may be another one
    }
    setWindowStates(states);
    setVisible(true);
  }

  void openAgainIfLeftBehind() {  // GNOME on Wayland brings nothing to the front but what opens
    if (!QGuiApplication::platformName().startsWith("wayland")) return;
    QTimer::singleShot(timeToSettle, this, [this] {
      if (!isVisible() || isActive()) return;
      hide();
      open();
    });
  }

 protected:
  void exposeEvent(QExposeEvent*) override {
    followActivation();
    if (!isExposed()) return;
    settle();
    follow();
    paint(true);  // what was there may be lost
  }
  void resizeEvent(QResizeEvent*) override {
    settle();
    follow();
  }
  void mouseMoveEvent(QMouseEvent* event) override {
    if (isFinger(*event) && event->buttons() == Qt::NoButton) return;  // it hovers nowhere
    input().pointerMoved(location(*event));
    showPointer(*this, location(*event));
  }
  // Qt would make a mouse of the first finger alone.
  void touchEvent(QTouchEvent* event) override {
    if (event->device()->type() != QInputDevice::DeviceType::TouchScreen) return event->ignore();
    fingers_.follow(*event);
    if (event->type() == QEvent::TouchEnd) textInput_.showKeyboard(location(event->points().front()));
  }
  void mousePressEvent(QMouseEvent* event) override {
    const auto by = isFinger(*event) ? UITouchType::direct : UITouchType::indirectPointer;
    const auto held = modifiers(event->modifiers());
    if (event->button() == Qt::LeftButton) input().pressed(location(*event), PointerButton::primary, held, by);
    if (event->button() == Qt::RightButton) input().pressed(location(*event), PointerButton::secondary, held, by);
    if (event->button() == Qt::BackButton) input().keyPressed({Key::left, "", KeyModifiers::alternate});
    if (event->button() == Qt::MiddleButton) clipboard_.pasteSelection(location(*event));
  }
  void mouseReleaseEvent(QMouseEvent* event) override {
    if (event->button() == Qt::LeftButton || event->button() == Qt::RightButton) input().released(location(*event));
    if (event->button() == Qt::LeftButton) clipboard_.offerSelection();
    if (event->button() == Qt::LeftButton) textInput_.showKeyboard(location(*event));
    if (isFinger(*event)) input().pointerLeft();
  }
  void wheelEvent(QWheelEvent* event) override {
    constexpr double pointsForAStep = 60, unitsOfAStep = 120;
    // Slow fingers move by less than a pixel at times. X11 doesn't count in pixels, though it has a number there.
    const bool countsPixels = event->phase() != Qt::NoScrollPhase || event->hasPixelDelta();
    const auto delta = countsPixels && QGuiApplication::platformName() != "xcb"
                           ? QPointF(event->pixelDelta())
                           : QPointF(event->angleDelta()) * (pointsForAStep / unitsOfAStep);
    if (event->phase() == Qt::ScrollBegin) input().wheelBegan();
    input().wheelTurned(location(*event), {-delta.x(), -delta.y()}, modifiers(event->modifiers()));
  }
  void keyPressEvent(QKeyEvent* event) override {
    auto press = keyPress(*event);
    if (!press) return;
    press->isRepeated = isRepeated(*event);
    input().keyPressed(*press);
    if (Clipboard::marks(*press)) clipboard_.offerSelection();
  }
  void keyReleaseEvent(QKeyEvent* event) override { lifted_ = {event->key(), event->timestamp()}; }
  bool event(QEvent* event) override {
    const ReadingInput reading(event->isInputEvent() ? timeOf(static_cast<QInputEvent&>(*event)) : std::nullopt);
    return take(event);
  }

 private:
  bool take(QEvent* event) {
    if (textInput_.handle(*event)) return true;
    switch (event->type()) {
      case QEvent::Leave:
        input().pointerLeft();
        break;
      case QEvent::Close:
        remember();
        RunLoop::main().stop();
        break;
      case QEvent::WindowStateChange:
        // GNOME on Wayland leaves the frame to Qt, whose button for minimising takes the maximising off.
        if (isMaximized_ && visibility() == Minimized && windowStates() == Qt::WindowNoState)
          QTimer::singleShot(timeToSettle, this, [this] { setWindowStates(Qt::WindowMaximized); });
        settle();
        break;
      default:
        break;
    }
    return QWindow::event(event);
  }
  // X and Wayland count the milliseconds of the steady clock, in 32 bits. Another machine's X may have another one.
  static std::optional<double> timeOf(const QInputEvent& event) {
    constexpr double longest = 10;
    const auto now = RunLoop::main().now();
    const auto late = static_cast<std::uint32_t>(static_cast<std::uint64_t>(now * 1000) - event.timestamp()) / 1000.0;
    return late < longest ? std::optional(now - late) : std::nullopt;
  }
  // X lifts and presses a key that repeats in the same moment. Qt misses that if it reads the one before the other.
  bool isRepeated(const QKeyEvent& press) const {
    const auto time = press.timestamp();  // 0: made by a program
    return press.isAutoRepeat() || (time != 0 && lifted_ == std::pair(press.key(), time));
  }
  static InputDispatcher& input() { return InputDispatcher::shared(); }
  bool isFinger(const QMouseEvent& event) const {  // as the mouse, too, where the window stands for a phone
    return device_.idiom == UIUserInterfaceIdiom::phone || event.source() != Qt::MouseEventNotSynthesized;
  }
  template <class Event> static CGPoint location(const Event& event) {
    return {event.position().x(), event.position().y()};
  }

  bool isNormal() const { return !(windowStates() & (Qt::WindowMaximized | Qt::WindowFullScreen)); }
  QSize room() const { return screen()->availableGeometry().marginsRemoved(frameMargins()).size(); }
  void fitOnScreen() {
    normalSize_ = normalSize_.boundedTo(room());
    if (size() != size().boundedTo(room())) resize(normalSize_);  // as large as when it was maximised, perhaps
  }
  // Each desktop has its own order: some enlarge a window before they call it maximised, others after that.
  void settle() {
    const bool isMac = device_.idiom == UIUserInterfaceIdiom::mac;
    setMinimumSize((isMac ? QSize(800, 480) : QSize(320, 320)).boundedTo(room()));  // some screens have less
    if (isExposed() && isNormal() && !isFitted_) fitOnScreen();
    settling_.start(timeToSettle);
  }
  void remember() {  // what it is, or was before it was minimised or filled the screen
    if (!isExposed() || windowStates() & (Qt::WindowMinimized | Qt::WindowFullScreen)) return;
    isMaximized_ = !isNormal();
    if (isMaximized_) return;
    normalSize_ = size();
    isFitted_ = true;  // people may make it larger now
  }

  void follow() {  // the device has the size of the window
    const CGSize size{CGFloat(width()), CGFloat(height())};
    if (size == device_.size && devicePixelRatio() == device_.scale) return;
    device_.size = size;
    device_.scale = devicePixelRatio();
    device_.becomeCurrent();
  }

  // When people change the scale of X11, the window keeps its pixels, and Qt sends it no event. It has the new scale a
  // little after the screen.
  void followScaleOf(QScreen* screen) {
    constexpr auto laterAndOnce = Qt::ConnectionType(Qt::QueuedConnection | Qt::UniqueConnection);
    if (screen) connect(screen, &QScreen::geometryChanged, this, &Surface::followScale, laterAndOnce);
  }
  void followScale() {
    follow();
    paint(true);
  }

  static void followDoubleClicks(int milliseconds) { UITapGestureRecognizer::longestPause = milliseconds / 1000.; }

  void followStyle() {
    if (!followsStyle_ || device_.style == appearance_.style()) return;
    device_.style = appearance_.style();
    device_.becomeCurrent();
  }

  void paint(bool showsAll = false) {
    if (!isExposed()) return;
    if (!painter_ || size() != paintedSize_ || device_.scale != paintedScale_) {
      painter_ = make<ScreenPainter>(UIScreen::main()->bounds().size, device_.scale, painter_);
      paintedSize_ = size();
      paintedScale_ = device_.scale;
      store_.resize(paintedSize_);
    }
    const QRect all(QPoint(), paintedSize_);
    QRegion changed;
    for (const auto& pixels : painter_->paint()) changed += inPoints(pixels);
    changed = showsAll ? QRegion(all) : changed & all;
    if (changed.isEmpty()) return;
    store_.beginPaint(changed);
    QPainter painter(store_.paintDevice());
    painter.setClipRegion(changed);
    painter.scale(1 / paintedScale_, 1 / paintedScale_);  // pixels on pixels, which are only copied
    const auto& picture = painter_->picture().qImage(inPixels(changed.boundingRect()));
    painter.drawImage(QPoint(), QImage(picture.constBits(), picture.width(), picture.height(), picture.bytesPerLine(),
                                       QImage::Format_RGB32));
    painter.end();
    store_.endPaint();
    store_.flush(changed);
  }
  QRect inPoints(const CGRect& pixels) const {
    const auto [x, y] = pixels.origin;
    const auto [width, height] = pixels.size;
    return QRectF(x / paintedScale_, y / paintedScale_, width / paintedScale_, height / paintedScale_).toAlignedRect();
  }

  CGRect inPixels(const QRect& points) const {
    return {points.x() * paintedScale_, points.y() * paintedScale_, points.width() * paintedScale_,
            points.height() * paintedScale_};
  }

  CorvinaFoundation::Device device_;
  bool followsStyle_, isMaximized_, isFitted_ = false;
  Appearance appearance_{[this] { followStyle(); }};
  ScreenReader reader_{*this};
  TextInput textInput_;
  Fingers fingers_;
  Clipboard clipboard_;
  QBackingStore store_;
  Ref<ScreenPainter> painter_;
  std::pair<int, quint64> lifted_{};  // the last key, and when
  QSize normalSize_, paintedSize_;
  CGFloat paintedScale_ = 0;
  static constexpr std::chrono::milliseconds timeToSettle{250};
  QTimer settling_;
};

Window::Window() = default;
Window::~Window() = default;

void Window::init(CorvinaFoundation::Device device, bool isMaximized) {
  startQt(QtScreen::desktop);
  // Else Qt takes a window on Wayland for hidden when the desktop is busy for 100 ms.
  setenv("QT_WAYLAND_FRAME_CALLBACK_TIMEOUT", "1000", false);
  device.becomeCurrent();
  if (RunLoop::main().isTurnedByHand())  // else another window may be waiting in its clock
    RunLoop::main().setClock(std::make_unique<DesktopClock>());
  RunLoop::main().setDate(dateOfToday());
  LSApplicationWorkspace::defaultWorkspace().setHandler(openOnDesktop);
  surface_ = std::make_unique<Surface>(device, isMaximized);
  QObject::connect(qGuiApp, &QGuiApplication::applicationStateChanged, surface_.get(), &Surface::followActivation);
}

bool Window::isMaximized() const { return surface_->isMaximized(); }

CGSize Window::normalSize() const {
  const auto size = surface_->normalSize();
  return {CGFloat(size.width()), CGFloat(size.height())};
}

void Window::run() {
  surface_->setTitle(QString::fromStdString(Bundle::main()->displayName().value_or("")));
  surface_->setIcon(QIcon(QString::fromStdString(Bundle::main()->folder() + "/AppIcon.png")));
  const bool wasOpen = surface_->isVisible();  // behind others, perhaps
  surface_->open();
  surface_->raise();
  surface_->requestActivate();
  if (wasOpen) surface_->openAgainIfLeftBehind();
  DispatchQueue::main().setWorkingBeside(true);
  RunLoop::main().run(std::numeric_limits<double>::infinity());
  DispatchQueue::main().setWorkingBeside(false);
  NSUserDefaults::writeAll();
}

}
