/*
 * Follows the desktop's color scheme, contrast and text size through the settings portal on the
 * D-Bus session bus. The constructor asks for the current values and waits briefly; an answer that
 * takes longer arrives in a slot. The first answer also leads to the subscription to changes, and
 * first and changed values alike go through take(). Contrast and text size are applied there at
 * once, while the style is stored for style() and its changes are reported through the callback.
 */
#include "AppFamily/Desktop/Appearance.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QGuiApplication>
#include <QObject>
#include <algorithm>
#include <iterator>
#include <utility>

#include "Platform/Graphics/UIContentSizeCategory.h"
#include "Platform/UIKit/UIAccessible.h"

namespace CorvinaKit::Desktop {

namespace {

constexpr auto portal = "org.freedesktop.portal.Desktop", portalPath = "/org/freedesktop/portal/desktop",
               portalSettings = "org.freedesktop.portal.Settings";
constexpr auto appearanceSettings = "org.freedesktop.appearance", textSettings = "org.gnome.desktop.interface",
               contrastSettings = "org.gnome.desktop.a11y.interface";

UIContentSizeCategory textSizeFor(double factor) {
  using Category = UIContentSizeCategory;
  constexpr std::pair<double, Category> sizes[] = {{0.85, Category::small},
                                                   {0.95, Category::medium},
                                                   {1.06, Category::large},
                                                   {1.17, Category::extraLarge},
                                                   {1.29, Category::extraExtraLarge}};
  const auto found = std::ranges::find_if(sizes, [&](auto& each) { return factor <= each.first; });
  return found == std::end(sizes) ? Category::extraExtraExtraLarge : found->second;
}

}

// A QObject because D-Bus delivers late answers and changes to its slots. Without a session bus it
// keeps the light style it starts with.
class Appearance::Settings : public QObject {
  Q_OBJECT
 public:
  explicit Settings(std::function<void()> styleDidChange) : styleDidChange_(std::move(styleDidChange)) {
    constexpr int longestWait = 500, longestStart = 120'000;  // ms
    auto bus = QDBusConnection::sessionBus();
    if (!bus.isConnected()) return;
    auto question = QDBusMessage::createMethodCall(portal, portalPath, portalSettings, "ReadAll");
    question << QStringList{appearanceSettings, textSettings, contrastSettings};
    // Blocking lets the right style be known when the constructor returns, but startup is held up
    // for half a second at most.
    const auto answer = bus.call(question, QDBus::Block, longestWait);
    if (answer.type() == QDBusMessage::ReplyMessage) {
      // Not through follow(): the callback would run while Appearance is still being built and has
      // no settings_ for style() to use.
      learn(answer);
    } else {  // it may be about to start
      bus.callWithCallback(question, this, SLOT(hasAnsweredLate(QDBusMessage)), longestStart);
    }
  }
  UIUserInterfaceStyle style() const { return style_; }

 private Q_SLOTS:
  void hasAnsweredLate(const QDBusMessage& answer) {
    follow([&] { learn(answer); });
  }
  void settingChanged(const QString& space, const QString& key, const QDBusVariant& value) {
    follow([&] { take(space, key, value.variant()); });
  }

 private:
  // Compares the style before and after the news as a whole, so an answer with many settings
  // causes one callback at most.
  template <class News> void follow(const News& takeNews) {
    const auto before = style_;
    takeNews();
    if (style_ != before) styleDidChange_();
  }
  void learn(const QDBusMessage& answer) {
    // An answer without arguments gives an empty map, which changes no value.
    const auto known = qdbus_cast<QMap<QString, QVariantMap>>(answer.arguments().value(0));
    for (auto space = known.begin(); space != known.end(); ++space)
      for (auto each = space->begin(); each != space->end(); ++each) take(space.key(), each.key(), each.value());
    // Not before the first answer, or nothing is connected.
    QDBusConnection::sessionBus().connect(portal, portalPath, portalSettings, "SettingChanged", this,
                                          SLOT(settingChanged(QString, QString, QDBusVariant)));
  }
  // A value can arrive wrapped in QDBusVariant more than once, so the layers come off first. For
  // the color scheme 1 means dark, and other numbers light.
  void take(const QString& space, const QString& key, QVariant value) {
    while (value.canConvert<QDBusVariant>()) value = value.value<QDBusVariant>().variant();
    if (space == appearanceSettings && key == "color-scheme")
      style_ = value.toUInt() == 1 ? UIUserInterfaceStyle::dark : UIUserInterfaceStyle::light;
    if ((space == appearanceSettings && key == "contrast") || (space == contrastSettings && key == "high-contrast")) {
      // Kept by namespace, so that a no from one does not undo a yes from the other: transparency
      // stays reduced while either says yes.
      highContrasts_[space] = value.toUInt() == 1;
      UIAccessibility::setReduceTransparencyEnabled(highContrasts_.values().contains(true));
    }
    // On X11 the factor is part of the scale of all windows.
    if (space == textSettings && key == "text-scaling-factor" && QGuiApplication::platformName() != "xcb")
      UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(textSizeFor(value.toDouble()));
  }

  std::function<void()> styleDidChange_;
  UIUserInterfaceStyle style_ = UIUserInterfaceStyle::light;
  QMap<QString, bool> highContrasts_;  // a desktop may know it by one name, and say no to the other
};

Appearance::Appearance(std::function<void()> styleDidChange)
    : settings_(std::make_unique<Settings>(std::move(styleDidChange))) {}
// Stands here because Settings must be complete where unique_ptr deletes it.
Appearance::~Appearance() = default;
UIUserInterfaceStyle Appearance::style() const { return settings_->style(); }

}

#include "Appearance.moc"
