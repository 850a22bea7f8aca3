/*
 * Renders small bitmaps of fills, colours, lines and pens with the same painting code that draws
 * paths elsewhere. The functions for fills choose a scale and go through filledWith; those for
 * lines and pens set up a Sheet themselves. A Sheet takes places in swatch pixels, turns them into
 * drawing units and paints them. Its finish then corrects the pixels for the screen and puts them
 * into the bitmap, so it has to be the last call.
 */
#include "panels/Swatch.h"

#include <algorithm>

#include "application/CZozivorApp.h"
#include "colour/WAppColorInfo.h"
#include "display/Painting.h"
#include "fills/Relaying.h"
#include "geometry/Shapes.h"
#include "surface/Palette.h"
#include "windows/CWnd.h"

namespace swatches {

namespace {

using colour::Colour;
using fills::Outline;

constexpr double unitsPerPixel = unitsPerInch / 96.0;
constexpr double cornerRadius = 2.5;
/// How much smaller than life tiles and hatches are in a swatch.
constexpr double reduction = 2;

// Without an application object the plain conversion serves, so swatches can be drawn even then.
const std::shared_ptr<const colour::Conversion>& sharedConversion() {
  CZozivorApp* app = DRAWGetAppInterface();
  return app ? app->GetAppColorInfo().conversion() : colour::Conversion::plain();
}

/// The opaque pixels go through the screen's profile, as those of a drawing do. A warning takes one
/// corner only, so that the colour can still be told.
void correctForScreen(raster::Picture& picture) {
  CZozivorApp* app = DRAWGetAppInterface();
  if (!app || !app->GetAppColorInfo().screen()) return;
  const auto corrected = [&picture](const colour::PixelConversion& conversion) {
    // Works on a copy, because both versions have to start from the uncorrected pixels.
    std::vector<std::uint32_t> pixels = picture.pixels;
    conversion.row(pixels.data(), pixels.data(), pixels.size());
    return pixels;
  };
  const auto warned = corrected(*app->GetAppColorInfo().screen());
  const auto plain = corrected(*app->GetAppColorInfo().screenWithoutWarnings());
  // Column plus row below three fifths of the shorter side marks a triangle at the first pixel. In
  // a swatch of 20 by 20 its legs are 12 pixels long.
  const int corner = std::min(picture.width, picture.height) * 3 / 5;
  for (std::size_t i = 0; i < plain.size(); ++i) {
    const bool isInCorner = int(i % picture.width + i / picture.width) < corner;
    // Pixels that are not fully opaque keep their values.
    if (picture.pixels[i] >> 24 == 0xFF) picture.pixels[i] = isInCorner ? warned[i] : plain[i];
  }
}

/// Draws in pixels of the desktop from the lower left corner, as sharply as the screen can show.
class Sheet {
 public:
  // A larger value of smaller puts more drawing units on each pixel and so shrinks what is drawn:
  // at 2, a tile appears at half its size. The scale of the main window makes the bitmap finer on
  // dense screens; without a window it is 1.
  explicit Sheet(PixelSize size, double smaller = 1)
      : size_(size),
        unit_(unitsPerPixel * smaller),
        bitmap_(size, AfxGetMainWnd() ? AfxGetMainWnd()->GetScale() : 1),
        painting_(bitmap_.picture().size(), toScreen(), {.colours = sharedConversion()}) {}

  std::int32_t length(double pixels) const { return toUnit(pixels * unit_); }
  Point at(double x, double y) const { return {length(x), length(y)}; }

  // A COLORREF keeps red in its lowest byte and blue in its third.
  Outline pen(double pixels, COLORREF colour) const {
    return Outline(length(pixels), Colour::rgb(int(colour & 0xFF), int(colour >> 8 & 0xFF),
                                               int(colour >> 16 & 0xFF)));
  }

  void draw(geometry::Path path, Outline outline) {
    painting_.port().path({.path = std::make_shared<const geometry::Path>(std::move(path)),
                           .outline = std::make_shared<const Outline>(std::move(outline))});
  }

  void drawLine(Point from, Point to, Outline outline) {
    geometry::Path path;
    path.moveTo(from);
    path.lineTo(to);
    draw(std::move(path), std::move(outline));
  }

  /// Across the middle, on whole pixels.
  void drawAcross(Outline outline, double margin = 2) {
    // The whole-number division comes first: a height of 16 gives 8.5, the centre of a row of
    // pixels, so that a line one pixel wide does not blur over two rows.
    const double y = size_.height / 2 + 0.5;
    drawLine(at(margin, y), at(size_.width - margin, y), std::move(outline));
  }

  void cover(const fills::Fill& fill) {
    painting_.port().path({.path = std::make_shared<const geometry::Path>(edge()),
                           .fill = std::make_shared<const fills::Fill>(fill)});
  }

  void frame() { draw(edge(), pen(1, surface::Palette::current().border)); }

  CBitmap finish() {
    raster::Picture picture = painting_.finish();
    correctForScreen(picture);
    const PixelSize all = bitmap_.picture().size();
    bitmap_.picture().put({0, 0, all.width, all.height}, picture.pixels);
    return bitmap_;
  }

 private:
  // Drawing units grow upwards and bitmap rows downwards, hence the negative scale and the shift
  // by the full height. Dividing by unit_ undoes what length multiplied: at a scale of 2, one
  // swatch pixel covers two of the bitmap.
  Matrix toScreen() const {
    const double scale = bitmap_.picture().scale() / unit_;
    return {scale, 0, 0, 0, -scale, double(bitmap_.picture().size().height)};
  }

  // The path runs half a pixel inside the swatch, so that a frame one pixel wide fills whole
  // pixels. The factor 0.45 sets the control points about where a Bézier curve comes close to a
  // quarter circle.
  geometry::Path edge() const {
    const double left = 0.5, bottom = 0.5, right = size_.width - 0.5, top = size_.height - 0.5;
    constexpr double r = cornerRadius, c = cornerRadius * 0.45;
    geometry::Path path;
    path.moveTo(at(left + r, bottom));
    path.lineTo(at(right - r, bottom));
    path.curveTo(at(right - c, bottom), at(right, bottom + c), at(right, bottom + r));
    path.lineTo(at(right, top - r));
    path.curveTo(at(right, top - c), at(right - c, top), at(right - r, top));
    path.lineTo(at(left + r, top));
    path.curveTo(at(left + c, top), at(left, top - c), at(left, top - r));
    path.lineTo(at(left, bottom + r));
    path.curveTo(at(left, bottom + c), at(left + c, bottom), at(left + r, bottom));
    path.close();
    return path;
  }

  // The order of these members matters: the constructor makes painting_ from bitmap_ and, through
  // toScreen, from unit_, so both must be declared before it.
  PixelSize size_;
  double unit_;
  CBitmap bitmap_;
  display::Painting painting_;
};

const fills::Fill paper(Colour::rgb(255, 255, 255));

CBitmap filledWith(const fills::Fill& fill, PixelSize size, double smaller) {
  Sheet sheet(size, smaller);
  // Anything but a uniform fill may let the ground show through, so white paper goes beneath it.
  if (!fill.as<fills::Uniform>()) sheet.cover(paper);
  if (fill.isNone()) {
    // A red stroke, as on a form that has nothing to tell.
    sheet.drawLine(sheet.at(1.5, 1.5), sheet.at(size.width - 1.5, size.height - 1.5),
                   sheet.pen(1.5, RGB(200, 60, 40)));
  } else {
    sheet.cover(fill);
  }
  // The frame comes last, over the edge of the fill.
  sheet.frame();
  return sheet.finish();
}

// Arrowheads and other measures grow along with the width: from 100 to 400, enlarge gets the
// factor 4. The width is then set outright, so that an outline of width 0 gets it too; the lower
// bound of 1 avoids dividing by zero.
void scaleTo(Outline& outline, std::int32_t width) {
  enlarge(outline, double(width) / std::max(outline.width, 1));
  outline.width = width;
}

}  // namespace

Look Look::current() {
  CZozivorApp* app = DRAWGetAppInterface();
  return {surface::Palette::current(), sharedConversion(),
          app ? app->GetAppColorInfo().screen() : nullptr};
}

const colour::Conversion& conversion() {
  return *sharedConversion();
}

CBitmap ofFill(const fills::Fill& fill, PixelSize size) {
  return filledWith(fill, size, reduction);
}

CBitmap inTrueSize(const fills::Fill& fill, PixelSize size) {
  return filledWith(fill, size, 1);
}

// The longer side of the tile has to fit one and a half times into the shorter side of the swatch.
// A tile of 64 pixels needs 96, so a swatch of 48 is drawn at half size. The lower bound of 1
// keeps small tiles from being enlarged.
CBitmap withWholeTile(const fills::Fill& fill, PixelSize size) {
  constexpr double tilesAcross = 1.5;
  const fills::TilePlace tile = tilePlace(fill, {}).value_or(fills::TilePlace());
  const double needed = std::max(tile.width, tile.height) * tilesAcross / unitsPerPixel;
  return filledWith(fill, size, std::max(1.0, needed / std::min(size.width, size.height)));
}

CBitmap ofScreen(const fills::Screen& screen, const Colour& ink, PixelSize size) {
  constexpr double pixelsOfCell = 12;
  fills::Fill tints;
  auto& run = tints.content.emplace<fills::Fountain>();
  run.stops = {{ink.withTint(0), 0}, {ink.withTint(100), 100}};
  run.screen = screen;
  const double cell = double(unitsPerInch) / std::max<int>(screen.frequency, 1);
  return filledWith(tints, size, cell / pixelsOfCell / unitsPerPixel);
}

CBitmap ofColour(const Colour& colour, PixelSize size) {
  return ofFill(colour.isNone() ? fills::Fill() : fills::Fill(colour), size);
}

CBitmap ofOutline(const Outline& outline, PixelSize size) {
  return ofColour(outline.isNone() ? Colour() : outline.colour, size);
}

// The real width is replaced by a fixed one: 8 pixels for enhanced outlines, 3 with arrowheads,
// otherwise 1.5. The outline comes by value, so these changes do not reach the caller's.
CBitmap ofLineStyle(Outline outline, PixelSize size) {
  Sheet sheet(size);
  const bool isWide = outline.kind == fills::OutlineKind::enhanced;
  const bool hasArrow = outline.startArrow || outline.endArrow;
  const Outline plain = sheet.pen(isWide     ? 8
                                  : hasArrow ? 3
                                             : 1.5,
                                  surface::Palette::current().text);
  outline.dotLength = 0;
  scaleTo(outline, plain.width);
  outline.colour = plain.colour;
  // Some arrowheads stand on the end of the line with their middle.
  sheet.drawAcross(std::move(outline), hasArrow ? 8 : 2);
  return sheet.finish();
}

CBitmap ofWidth(std::int32_t width, PixelSize size) {
  Sheet sheet(size);
  // Even a hairline gets 0.3 pixels, and a thick line leaves 4 pixels of the height free: 12 at
  // most in a swatch of 16. The height must be above 4.3, or the bounds would cross. Width 0 gives
  // an empty swatch.
  const double pixels = std::clamp(width / unitsPerPixel, 0.3, size.height - 4.0);
  if (width > 0) sheet.drawAcross(sheet.pen(pixels, surface::Palette::current().text));
  return sheet.finish();
}

CBitmap ofPen(Outline outline, PixelSize size) {
  // Thin lines are shown larger than life, and thick ones smaller.
  Sheet sheet(size, std::clamp(outline.width / (unitsPerPixel * 8), 0.5, 200.0));
  sheet.cover(paper);
  sheet.frame();
  // Places are given as fractions of the swatch, so the sample line fits any size.
  const auto at = [&](double x, double y) { return sheet.at(x * size.width, y * size.height); };
  geometry::Path path;
  path.moveTo(at(0.08, 0.35));
  path.lineTo(at(0.28, 0.35));
  path.lineTo(at(0.36, 0.75));
  path.lineTo(at(0.44, 0.3));
  path.curveTo(at(0.6, 0.3), at(0.58, 0.6), at(0.72, 0.6));
  path.lineTo(at(0.92, 0.6));
  sheet.draw(std::move(path), std::move(outline));
  return sheet.finish();
}

}  // namespace swatches
