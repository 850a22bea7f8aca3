#include "framework/native/DesktopColours.h"

#include <QApplication>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QPalette>

namespace framework {

namespace {

constexpr auto service = "org.freedesktop.portal.Desktop";
constexpr auto place = "/org/freedesktop/portal/desktop";
constexpr auto settings = "org.freedesktop.portal.Settings";
constexpr auto group = "org.freedesktop.appearance";
constexpr auto name = "color-scheme";
constexpr unsigned preferDark = 1, preferLight = 2;

/// The start must not wait for a desktop that does not answer.
constexpr int patience = 200;

bool isThemeDark() {
  const QPalette theme = QApplication::palette();
  return theme.color(QPalette::Window).lightness() < theme.color(QPalette::WindowText).lightness();
}

/// The value lies in a variant in a variant, depending on the desktop.
unsigned schemeIn(QVariant value) {
  while (value.canConvert<QDBusVariant>()) value = value.value<QDBusVariant>().variant();
  return value.toUInt();
}

}  // namespace

DesktopColours::DesktopColours(QObject& owner, std::function<void(bool)> changed)
    : QObject(&owner), changed_(std::move(changed)), dark_(isThemeDark()) {
  QDBusConnection bus = QDBusConnection::sessionBus();
  if (!bus.isConnected()) return;
  QDBusMessage question = QDBusMessage::createMethodCall(service, place, settings, "Read");
  question << QString(group) << QString(name);
  const QDBusMessage answer = bus.call(question, QDBus::Block, patience);
  if (answer.type() == QDBusMessage::ReplyMessage && !answer.arguments().isEmpty()) {
    const unsigned scheme = schemeIn(answer.arguments().first());
    if (scheme == preferDark || scheme == preferLight) dark_ = scheme == preferDark;
  }
  bus.connect(service, place, settings, "SettingChanged", this,
              SLOT(hear(QString, QString, QDBusVariant)));
}

void DesktopColours::hear(const QString& changedGroup, const QString& changedName,
                          const QDBusVariant& value) {
  if (changedGroup != group || changedName != name) return;
  const bool dark = schemeIn(value.variant()) == preferDark;
  if (dark == dark_) return;
  dark_ = dark;
  changed_(dark);
}

}  // namespace framework
