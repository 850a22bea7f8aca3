/*
 * Draws icons by name through a Qt icon engine, which fetches a picture when Qt asks for one and
 * not when the QIcon is made. Painting and requests for a pixmap both end in the virtual
 * scaledPixmap, which looks the icon up by name, size and scale and converts it with toPixmap. A
 * menu entry whose name has no icon gets an engine that differs only in that step. toIcon takes a
 * finished bitmap instead, so its pixels stay as they are.
 */
#include "windows/native/ThemeIcon.h"

#include <QIconEngine>
#include <QPainter>

#include "surface/Icons.h"

namespace native {

namespace {

class ThemeIcon : public QIconEngine {
 public:
  explicit ThemeIcon(std::string name) : name_(std::move(name)) {}

  QIconEngine* clone() const override { return new ThemeIcon(*this); }
  QString key() const override { return QStringLiteral("theme"); }

  void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State state) override {
    const double scale = painter->device()->devicePixelRatioF();
    painter->drawPixmap(rect, scaledPixmap(rect.size() * scale, mode, state, scale));
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override {
    return scaledPixmap(size, mode, state, 1);
  }

  // The smaller side decides, so the icon fits: 36 by 24 pixels at scale 1.5 ask for size 16, made
  // for scale 1.5.
  QPixmap scaledPixmap(const QSize& size, QIcon::Mode mode, QIcon::State, qreal scale) override {
    // A size in pixels of the screen, but icons are made in pixels of the desktop.
    return toPixmap(surface::icon(
        name_, qRound(std::min(size.width(), size.height()) / scale), scale,
        mode == QIcon::Disabled ? surface::IconLook::disabled : surface::IconLook::normal));
  }

 private:
  std::string name_;
};

/// Keeps the room of an icon free, and is a check mark where the entry is on.
class CheckMark : public ThemeIcon {
 public:
  CheckMark() : ThemeIcon("check-mark") {}

  // The inherited clone would copy only the ThemeIcon part, and that copy would show the mark even
  // while the entry is off.
  QIconEngine* clone() const override { return new CheckMark(*this); }

  QPixmap scaledPixmap(const QSize& size, QIcon::Mode mode, QIcon::State state,
                       qreal scale) override {
    if (state == QIcon::On) return ThemeIcon::scaledPixmap(size, mode, state, scale);
    QPixmap nothing(size);
    nothing.setDevicePixelRatio(scale);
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
  return surface::hasIcon(name) ? QIcon(new ThemeIcon(name)) : QIcon();
}

QPixmap toPixmap(const CBitmap& bitmap) {
  if (!bitmap) return {};
  const surface::Surface& picture = bitmap.picture();
  const auto pixels = picture.pixels();
  // No line length is given, so Qt takes the rows to follow each other without gaps, at four bytes
  // a pixel.
  const QImage image(reinterpret_cast<const uchar*>(pixels.data()), picture.size().width,
                     picture.size().height, QImage::Format_ARGB32_Premultiplied);
  // The pixmap must not share the bitmap's memory, which may change.
  QPixmap pixmap = QPixmap::fromImage(image.copy());
  pixmap.setDevicePixelRatio(picture.scale());
  return pixmap;
}

QIcon toIcon(const CBitmap& picture) {
  const QPixmap pixmap = toPixmap(picture);
  QIcon icon(pixmap);
  icon.addPixmap(pixmap, QIcon::Selected);
  return icon;
}

}  // namespace native
