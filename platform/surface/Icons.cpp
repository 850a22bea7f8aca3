#include "surface/Icons.h"

#include <QFile>
#include <QPainter>
#include <QStandardPaths>
#include <QSvgRenderer>
#include <map>
#include <tuple>

#include "surface/ScreenPainter.h"

namespace surface {
namespace {

/// Names come from tables and macros; none may lead to another folder.
bool isName(std::string_view name) {
  return !name.empty() && std::all_of(name.begin(), name.end(), [](char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '-' || c == '_';
  });
}

/// Where the drawing of an icon lies: ours come first, then those of the theme that were made for
/// 16 pixels. Empty when nobody has one.
QString fileOf(std::string_view name) {
  static const std::vector<std::string> folders = [] {
    const std::string theme =
        QStandardPaths::locate(QStandardPaths::GenericDataLocation, "icons/breeze",
                               QStandardPaths::LocateDirectory)
            .toStdString();
    std::vector<std::string> result{":/icons/"};
    for (const char* folder :
         {"actions/16", "devices/16", "places/16", "status/16", "mimetypes/16", "actions/22"}) {
      if (!theme.empty()) result.push_back(theme + "/" + folder + "/");
    }
    return result;
  }();
  if (!isName(name)) return {};
  for (const std::string& folder : folders) {
    QString file = QString::fromStdString(folder + std::string(name) + ".svg");
    if (QFile::exists(file)) return file;
  }
  return {};
}

QByteArray drawing(std::string_view name) {
  const QString file = fileOf(name);
  QFile svg(file);
  return !file.isEmpty() && svg.open(QFile::ReadOnly) ? svg.readAll() : QByteArray();
}

/// Icons are drawn in one blue and in darker colours: the blue becomes the accent and the rest the
/// colour of text, so that they look like one family on any background. Those whose colours
/// mean something say so, and keep them.
QByteArray recoloured(QByteArray svg, QColor text, QColor accent) {
  if (svg.contains(R"(class="own-colours")")) return svg;
  const auto isHex = [&](qsizetype i) { return i < svg.size() && std::isxdigit(uchar(svg[i])); };
  for (qsizetype i = svg.indexOf('#'); i > 0; i = svg.indexOf('#', i + 1)) {
    const bool isColour = (svg[i - 1] == ':' || svg[i - 1] == ' ' || svg[i - 1] == '"') &&
                          isHex(i + 1) && isHex(i + 2) && isHex(i + 3) && isHex(i + 4) &&
                          isHex(i + 5) && isHex(i + 6) && !isHex(i + 7);
    if (!isColour) continue;
    const QColor colour(QLatin1String(svg.constData() + i, 7));
    const bool isBlue = colour.blue() > 180 && colour.red() < 100;
    svg.replace(i, 7, (isBlue ? accent : text).name().toLatin1());
  }
  return svg;
}

QByteArray drawingInColours(std::string_view name, IconLook look) {
  const Palette& palette = Palette::current();
  const bool highlighted = look == IconLook::highlighted;
  return recoloured(drawing(name), toColor(highlighted ? palette.highlightedText : palette.text),
                    toColor(highlighted ? palette.highlightedText : palette.highlight));
}

CBitmap render(std::string_view name, int size, double scale, IconLook look) {
  const QByteArray svg = drawingInColours(name, look);
  if (svg.isEmpty()) return {};
  QSvgRenderer renderer(svg);
  CBitmap bitmap({size, size}, scale);
  if (!renderer.isValid() || !bitmap) return {};
  QImage image = toImage(*bitmap.picture().target());
  image.fill(Qt::transparent);
  QPainter painter(&image);
  if (look == IconLook::disabled) painter.setOpacity(0.4);
  renderer.setAspectRatioMode(Qt::KeepAspectRatio);
  renderer.render(&painter, QRectF(image.rect()));
  return bitmap;
}

}  // namespace

bool hasIcon(std::string_view name) {
  return !fileOf(name).isEmpty();
}

CBitmap icon(std::string_view name, int size, double scale, IconLook look) {
  static std::map<std::tuple<std::string, int, double, IconLook>, CBitmap> known;
  static Palette coloursOfKnown = Palette::current();
  if (coloursOfKnown != Palette::current()) {
    known.clear();
    coloursOfKnown = Palette::current();
  }
  const auto [place, isNew] = known.try_emplace({std::string(name), size, scale, look});
  if (isNew) place->second = render(name, size, scale, look);
  return place->second;
}

std::string iconDrawing(std::string_view name, IconLook look) {
  return drawingInColours(name, look).toStdString();
}

}  // namespace surface
