#include "framework/Look.h"

#include <QApplication>
#include <QFont>
#include <QPalette>
#include <QStyleFactory>

#include "surface/Palette.h"

namespace framework {

namespace {

constexpr auto styleSheet = R"(
QToolTip { color: palette(window-text); background: palette(base); border: 1px solid palette(dark); padding: 3px 6px; }
QMenuBar { padding: 1px 4px; }
QMenuBar::item { padding: 3px 9px; border-radius: 4px; background: transparent; }
QMenuBar::item:selected { background: palette(midlight); }
QMenu { padding: 4px; background: palette(window); border: 1px solid palette(dark); }
QMenu::item { padding: 4px 24px 4px 8px; border-radius: 4px; }
QMenu::item:selected { background: palette(midlight); color: palette(text); }
QMenu::separator { height: 1px; margin: 4px 8px; background: palette(dark); }
QToolBar { border: none; spacing: 2px; padding: 1px 6px; }
QToolButton { border: none; border-radius: 4px; padding: 5px; }
QToolButton:hover { background: palette(midlight); }
QLineEdit, QComboBox, QAbstractSpinBox {
  border: 1px solid palette(dark); border-radius: 4px; padding: 2px 6px; background: palette(base);
}
QLineEdit:focus, QComboBox:focus, QAbstractSpinBox:focus { border-color: palette(highlight); }
QTabBar::tab { padding: 6px 10px; border: none; border-bottom: 2px solid transparent; }
QTabBar::tab:selected { border-bottom-color: palette(highlight); }
QTabBar::tab:hover { background: palette(midlight); }
)";

QColor toQt(COLORREF c) {
  return {int(c & 0xFF), int(c >> 8 & 0xFF), int(c >> 16 & 0xFF)};
}

QPalette paletteOf(const surface::Palette& colours) {
  QPalette palette;
  const auto set = [&palette](QPalette::ColorRole role, COLORREF colour) {
    palette.setColor(role, toQt(colour));
  };
  set(QPalette::Window, colours.window);
  set(QPalette::Button, colours.window);
  set(QPalette::Base, colours.base);
  set(QPalette::AlternateBase, colours.window);
  set(QPalette::ToolTipBase, colours.base);
  for (const auto role :
       {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText}) {
    set(role, colours.text);
    palette.setColor(QPalette::Disabled, role, toQt(colours.label));
  }
  set(QPalette::PlaceholderText, colours.label);
  set(QPalette::Highlight, colours.highlight);
  set(QPalette::HighlightedText, colours.highlightedText);
  set(QPalette::Link, colours.highlight);
  set(QPalette::Midlight, colours.hover);
  set(QPalette::Mid, colours.desktop);
  set(QPalette::Dark, colours.border);
  return palette;
}

bool isDesktopDark() {
  const QPalette desktop = QApplication::palette();
  return desktop.color(QPalette::Window).lightness() <
         desktop.color(QPalette::WindowText).lightness();
}

}  // namespace

void applyLook() {
  surface::Palette::use(isDesktopDark() ? surface::Palette::dark : surface::Palette::light);
  QApplication::setStyle(QStyleFactory::create("Fusion"));
  QApplication::setPalette(paletteOf(surface::Palette::current()));
  QFont font("Noto Sans");
  font.setPointSizeF(9);
  QApplication::setFont(font);
  qApp->setStyleSheet(styleSheet);
}

}  // namespace framework
