#include "module/albums/SheetOptions.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/Settings.h"
#include "base/Units.h"
#include "module/app/WVGApp.h"

namespace albums {

namespace {

constexpr const char* section = "Media Folders Printing";
constexpr std::int32_t smallestGap = 50'800;

struct Switch {
  const char* key;
  bool SheetOptions::*value;
};
constexpr Switch switches[] = {{"Thumbnails", &SheetOptions::hasThumbnails},
                               {"AutoAdjustOrientation", &SheetOptions::turnsPages},
                               {"Recursive", &SheetOptions::goesDeeper},
                               {"Border", &SheetOptions::hasBorder},
                               {"ThumbnailFrame", &SheetOptions::hasFrames},
                               {"ThumbnailName", &SheetOptions::hasNames},
                               {"ThumbnailPath", &SheetOptions::hasFolders},
                               {"HeaderInclude", &SheetOptions::hasHeader},
                               {"HeaderTitle", &SheetOptions::isHeaderOnAll},
                               {"HeaderPageNumbers", &SheetOptions::hasPageNumbers}};

}  // namespace

SheetOptions SheetOptions::load() {
  SheetOptions options;
  const Settings settings(g_pVGApp->settingsFile());
  for (const auto& [key, value] : switches)
    options.*value = settings.number(section, key).value_or(options.*value) != 0;
  options.columns = int(std::clamp<std::int64_t>(
      settings.number(section, "ThumbnailColumns").value_or(options.columns), fewestColumns,
      mostColumns));
  options.headerText = settings.text(section, "HeaderCustomText").value_or("");
  options.font = fontFrom(settings.text(section, "Font").value_or("")).value_or(options.font);
  options.fontColour = std::uint32_t(settings.number(section, "FontColor").value_or(0)) & 0xFFFFFF;
  return options;
}

void SheetOptions::save() const {
  Settings settings(g_pVGApp->settingsFile());
  for (const auto& [key, value] : switches) settings.set(section, key, std::int64_t(this->*value));
  settings.set(section, "ThumbnailColumns", std::int64_t(columns));
  settings.set(section, "HeaderCustomText", headerText);
  settings.set(section, "Font", toText(font));
  settings.set(section, "FontColor", std::int64_t(fontColour));
  (void)settings.save();
}

std::int32_t SheetOptions::fontSize() const {
  constexpr int screen = 96;
  constexpr int largest = 400;
  return std::int32_t(std::clamp(std::abs(font.height), 1, largest) * unitsPerInch / screen);
}

std::int32_t SheetOptions::lineHeight() const {
  return fontSize() + 2540;
}

SheetGrid SheetGrid::of(const SheetOptions& options, const Rect& room) {
  const std::int32_t width = room.width(), height = room.height();
  const std::int32_t captions =
      options.hasNames ? (options.lineHeight() + captionGap) * (options.hasFolders ? 2 : 1) : 0;
  SheetGrid grid{.columns = std::max(options.columns, 1)};
  grid.cell = std::min((width - grid.columns * smallestGap) / grid.columns,
                       height - captions - smallestGap);
  grid.cell = std::max(grid.cell, 1);
  grid.gapAcross = (width - grid.cell * grid.columns) / grid.columns;
  grid.rows = std::max(height / (grid.cell + std::max(smallestGap, captions)), 1);
  const auto gap = [&] { return (height - grid.rows * grid.cell) / (grid.rows + 1); };
  while (grid.rows > 1 && gap() < captions) --grid.rows;
  grid.gapDown = std::max(gap(), 0);
  return grid;
}

Rect SheetGrid::cellAt(int place, const Rect& room) const {
  const int row = place / columns, column = place % columns;
  const std::int32_t left = room.left + column * (gapAcross + cell) + gapAcross / 2;
  // The last row has its captions below it; with one row they stand close to the edge.
  const std::int32_t top = room.top - row * (cell + gapDown) - gapDown / (rows > 1 ? 1 : 2);
  return {left, top, left + cell, top - cell};
}

Rect fitted(const Rect& extent, const Rect& target) {
  if (extent.width() <= 0 || extent.height() <= 0) return target;
  const double scale =
      std::min(double(target.width()) / extent.width(), double(target.height()) / extent.height());
  const auto half = [scale](std::int64_t length) {
    return std::max<std::int32_t>(1, std::int32_t(std::lround(double(length) * scale / 2)));
  };
  const Point middle = rounded(target.centre());
  const std::int32_t x = half(extent.width()), y = half(extent.height());
  return {middle.x - x, middle.y + y, middle.x + x, middle.y - y};
}

}  // namespace albums
