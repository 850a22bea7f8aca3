// Whether the desktop is light or dark.
#pragma once

#include <QDBusVariant>
#include <QObject>
#include <functional>

namespace framework {

/// Asks the desktop's settings, or else looks at the colours that Qt took from its theme.
class DesktopColours : public QObject {
  Q_OBJECT

 public:
  /// `changed` hears whether they are dark now.
  DesktopColours(QObject& owner, std::function<void(bool dark)> changed);

  bool areDark() const { return dark_; }

 private slots:
  void hear(const QString& group, const QString& name, const QDBusVariant& value);

 private:
  std::function<void(bool)> changed_;
  bool dark_;
};

}  // namespace framework
