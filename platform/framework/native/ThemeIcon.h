// Icons and pictures for Qt's widgets. Icons are always in the colours of the present palette.
#pragma once

#include <QIcon>
#include <QWidget>

#include "framework/Fields.h"

namespace framework {

/// Empty where there is no icon of that name.
QIcon themeIcon(const std::string& name);

/// For menus, where texts must begin below each other: an entry without an icon has a check mark
/// while it is on.
QIcon menuIcon(const std::string& name);

/// The picture of a choice, or else its icon.
QIcon iconOf(const Choice& choice);

/// Shows an icon of 16 pixels; without one it takes no room.
class IconView : public QWidget {
 public:
  explicit IconView(const QIcon& icon = {});
  void setIcon(const QIcon& icon);

 protected:
  void paintEvent(QPaintEvent* event) override;

 private:
  QIcon icon_;
};

}  // namespace framework
