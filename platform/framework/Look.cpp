/*
 * Brings Qt and the program's own surfaces to the same colours. applyLook sets style and font,
 * applies the light or dark palette, and leaves a function with DesktopColours that applies either
 * one later. Each time, applyColours sets the surface palette, then Qt's palette, then a style
 * sheet. That sheet is look.qss with its placeholders replaced by colour values and by paths of
 * icon files written for this palette.
 */
#include "framework/Look.h"

#include <QApplication>
#include <QFont>
#include <QPalette>
#include <QRegularExpression>
#include <fstream>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "framework/native/DesktopColours.h"
#include "framework/native/Style.h"
#include "surface/Icons.h"
#include "windows/native/Window.h"

namespace framework {

namespace {

// A COLORREF has red in its lowest byte: 0x00FF8000 gives red 0, green 128 and blue 255.
QColor colourOf(COLORREF c) {
  return {int(c & 0xFF), int(c >> 8 & 0xFF), int(c >> 16 & 0xFF)};
}

// Mixes each channel by itself in whole numbers, rounding down. With 100 in a, 200 in b and 40
// percent, the channel becomes (100 * 60 + 200 * 40) / 100 = 140.
COLORREF between(COLORREF a, COLORREF b, int percentOfB) {
  const auto part = [&](int shift) {
    return ((a >> shift & 0xFF) * (100 - percentOfB) + (b >> shift & 0xFF) * percentOfB) / 100;
  };
  return RGB(part(0), part(8), part(16));
}

/// Of what cannot be used now: fainter than labels.
COLORREF disabledIn(const surface::Palette& colours) {
  return between(colours.label, colours.window, 40);
}

QPalette paletteOf(const surface::Palette& colours) {
  QPalette palette;
  const auto set = [&palette](QPalette::ColorRole role, COLORREF colour) {
    palette.setColor(role, colourOf(colour));
  };
  set(QPalette::Window, colours.window);
  set(QPalette::Button, colours.window);
  set(QPalette::Base, colours.base);
  set(QPalette::AlternateBase, colours.window);
  set(QPalette::ToolTipBase, colours.base);
  for (const auto role :
       {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText}) {
    set(role, colours.text);
    // Must follow the call above, which sets the role for all states and would overwrite the
    // fainter colour.
    palette.setColor(QPalette::Disabled, role, colourOf(disabledIn(colours)));
  }
  set(QPalette::PlaceholderText, colours.label);
  set(QPalette::Highlight, colours.highlight);
  set(QPalette::HighlightedText, colours.highlightedText);
  set(QPalette::Link, colours.highlight);
  set(QPalette::LinkVisited, between(colours.highlight, colours.text, 50));
  set(QPalette::Midlight, colours.hover);
  set(QPalette::Mid, colours.desktop);
  set(QPalette::Dark, colours.border);
  return palette;
}

/// Style sheets take pictures from files only, and Qt remembers them by their paths: each palette
/// gets a folder of its own.
class IconFiles {
 public:
  IconFiles() : folder_(TemporaryFile::createFolder()) {}

  QString path(const QString& name, surface::IconLook look) const {
    // Without a folder the path is empty, and the sheet names no picture in that place.
    if (!folder_) return {};
    const std::string file =
        name.toStdString() + (look == surface::IconLook::normal ? "" : "-highlighted") + ".svg";
    const auto path = folder_->path() / file;
    // It ends with the program, so it need not survive a power cut: waiting for the disk would cost
    // more than all else here.
    std::ofstream out(path, std::ios::binary);
    out << surface::iconDrawing(name.toStdString(), look);
    // The flush brings a failed write to light here, while the stream can still be asked. The path
    // is answered even then, so a missing icon does not stop the rest of the sheet.
    if (!out.flush()) logError("The icon " + path.string() + " cannot be written.");
    return QString::fromStdString(path.string());
  }

 private:
  Outcome<TemporaryFile> folder_;
};

// Gives the colour for a word that follows @ in look.qss, or none for a word it does not know.
std::optional<COLORREF> colourNamed(const QString& name, const surface::Palette& colours) {
  if (name == "window") return colours.window;
  if (name == "base") return colours.base;
  if (name == "text") return colours.text;
  if (name == "label") return colours.label;
  if (name == "disabled") return disabledIn(colours);
  if (name == "highlight") return colours.highlight;
  if (name == "highlightedText") return colours.highlightedText;
  if (name == "hover") return colours.hover;
  if (name == "desktop") return colours.desktop;
  if (name == "border") return colours.border;
  if (name == "selected") return colours.selected;
  return {};
}

/// resources/look.qss with the colours and icons of a palette in their places.
QString styleSheetIn(const surface::Palette& colours) {
  // Kept beyond the call, because the sheet refers to the files by path and Qt reads them after
  // this function has returned.
  static std::unique_ptr<IconFiles> icons;
  const auto read = readFile(folders::program() / "look.qss", 1 << 20);
  if (!read) {
    logError(read.reason());
    return {};
  }
  // Replaced only once the sheet has been read, so a failed read leaves the earlier files alone.
  icons = std::make_unique<IconFiles>();
  const QString pattern = native::toQt(*read);
  // "@icon(close, highlighted)" fills the first group with "close" and also the second; "@window"
  // fills only the third. The icon form stands first, or "@icon" would be taken for the name of a
  // colour.
  static const QRegularExpression places(R"(@icon\(([\w-]+)(, highlighted)?\)|@(\w+))");
  QString result;
  qsizetype done = 0;
  for (const auto& place : places.globalMatch(pattern)) {
    result += QStringView(pattern).mid(done, place.capturedStart() - done);
    // Moved past the placeholder before it is looked up, so one with an unknown name leaves
    // nothing in the result.
    done = place.capturedEnd();
    if (place.hasCaptured(1)) {
      result += icons->path(place.captured(1), place.hasCaptured(2) ? surface::IconLook::highlighted
                                                                    : surface::IconLook::normal);
    } else if (const auto colour = colourNamed(place.captured(3), colours)) {
      result += colourOf(*colour).name();
    }
  }
  // The text behind the last placeholder, or the whole sheet if it has none.
  result += QStringView(pattern).mid(done);
  return result;
}

}  // namespace

void applyColours(const surface::Palette& colours) {
  // Comes first: styleSheetIn draws icons that differ by palette, but iconDrawing is handed no
  // colours.
  surface::Palette::use(colours);
  QApplication::setPalette(paletteOf(colours));
  qApp->setStyleSheet(styleSheetIn(colours));
}

void applyLook() {
  // It belongs to the application object and ends with it.
  const auto* desktop = new DesktopColours(*qApp, [](bool dark) {
    applyColours(dark ? surface::Palette::dark : surface::Palette::light);
  });
  // The application takes ownership of the style, so nobody here deletes it.
  QApplication::setStyle(makeStyle());
  QFont font("Noto Sans");
  font.setPointSizeF(9);
  QApplication::setFont(font);
  applyColours(desktop->areDark() ? surface::Palette::dark : surface::Palette::light);
}

}  // namespace framework
