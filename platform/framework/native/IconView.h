// Small pictures on bars.
#pragma once

#include <QIcon>
#include <QWidget>

#include "framework/Fields.h"

namespace framework {

/// Of the icons on bars, in pixels.
inline constexpr int iconSize = 16;

/// The picture of a choice, or else its icon.
QIcon iconOf(const Choice& choice);

/// Shows an icon; without one it takes no room.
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
