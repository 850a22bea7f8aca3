/*
 * Turns named icons and pictures into what Qt's widgets can draw. An icon made by name keeps the
 * name, not pixels: its engine asks surface::icon for a bitmap whenever Qt wants one, at the size
 * and scale of that moment. An unknown name gives an empty QIcon, on which menuIcon relies to
 * choose the check mark and IconView to take no room.
 */
#include "framework/native/ThemeIcon.h"

#include <QIconEngine>
#include <QPainter>

#include "surface/Icons.h"

namespace framework {

namespace {

constexpr int iconSize = 16;

// No stride is given, so the pixels must lie row after row without gaps, 4 bytes each: a row of 24
// takes 96 bytes.
QPixmap pixmapOf(const CBitmap& bitmap) {
  const PixelSize size = bitmap.picture().size();
  const auto pixels = bitmap.picture().pixels();
  return QPixmap::fromImage(QImage(reinterpret_cast<const uchar*>(pixels.data()), size.width,
                                   size.height, QImage::Format_ARGB32_Premultiplied));
}

class ThemeIcon : public QIconEngine {
 public:
  explicit ThemeIcon(std::string name) : name_(std::move(name)) {}

  QIconEngine* clone() const override { return new ThemeIcon(*this); }
  QString key() const override { return QStringLiteral("framework"); }

  // The rectangle is in logical units: at a scale of 1.5, 16 by 16 becomes 24 by 24 pixels, and
  // scaledPixmap divides by 1.5 again to ask for an icon of 16.
  void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State state) override {
    const double scale = painter->device()->devicePixelRatioF();
    painter->drawPixmap(rect, scaledPixmap(rect.size() * scale, mode, state, scale));
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override {
    return scaledPixmap(size, mode, state, 1);
  }

  QPixmap scaledPixmap(const QSize& size, QIcon::Mode mode, QIcon::State, qreal scale) override {
    // A size in pixels of the screen, but icons are made in pixels of the desktop.
    const CBitmap drawn = surface::icon(
        name_, qRound(std::min(size.width(), size.height()) / scale), scale,
        mode == QIcon::Disabled ? surface::IconLook::disabled : surface::IconLook::normal);
    if (!drawn) return {};
    QPixmap pixmap = pixmapOf(drawn);
    pixmap.setDevicePixelRatio(scale);
    return pixmap;
  }

 private:
  std::string name_;
};

/// Keeps the room of an icon free, and is a check mark where the entry is on.
class CheckMark : public ThemeIcon {
 public:
  CheckMark() : ThemeIcon("check-mark") {}

  // The inherited clone would make a plain ThemeIcon, which ignores the state and would show the
  // mark on entries that are off.
  QIconEngine* clone() const override { return new CheckMark(*this); }

  QPixmap scaledPixmap(const QSize& size, QIcon::Mode mode, QIcon::State state,
                       qreal scale) override {
    if (state == QIcon::On) return ThemeIcon::scaledPixmap(size, mode, state, scale);
    QPixmap nothing(size);
    nothing.setDevicePixelRatio(scale);
    // A new pixmap has undefined contents until it is filled.
    nothing.fill(Qt::transparent);
    return nothing;
  }
};

}  // namespace

QIcon menuIcon(const std::string& name) {
  const QIcon icon = themeIcon(name);
  return icon.isNull() ? QIcon(new CheckMark) : icon;
}

QIcon themeIcon(const std::string& name) {
  return surface::icon(name) ? QIcon(new ThemeIcon(name)) : QIcon();
}

QIcon iconOf(const Choice& choice) {
  if (!choice.picture) return themeIcon(choice.icon);
  QPixmap pixmap = pixmapOf(choice.picture);
  pixmap.setDevicePixelRatio(choice.picture.picture().scale());
  return pixmap;
}

IconView::IconView(const QIcon& icon) {
  setIcon(icon);
}

void IconView::setIcon(const QIcon& icon) {
  icon_ = icon;
  setFixedSize(icon.isNull() ? QSize(0, 0) : QSize(iconSize, iconSize));
  // One icon replacing another leaves the size as it was, which alone causes no repaint.
  update();
}

void IconView::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  icon_.paint(&painter, rect());
}

}  // namespace framework
