/*
 * Copies samples between a picture and a plug-in's memory. `layOut` first turns the wanted area
 * and layout into strides and a size; once `data` points to that much memory, `copyOut` fills it
 * and `copyIn` brings it back. Both directions share the same two walks, one for whole bytes and
 * one for single bits, and differ in the small function that moves a sample and in what happens
 * beyond the edges. Rows hides whether the picture is finished or still being built.
 */
#include "plugins/PixelExchange.h"

#include <algorithm>
#include <cstring>

#include "plugins/ImagePlugins.h"
#include "raster/Bits.h"

namespace plugins {

namespace {

constexpr std::int64_t mostBytes = std::int64_t(1) << 32;

// Calculated in 64 bits, since the difference of two 32-bit edges may not fit into 32.
std::int64_t widthOf(const PluginArea& area) {
  return std::int64_t(area.right) - area.left;
}
std::int64_t heightOf(const PluginArea& area) {
  return std::int64_t(area.bottom) - area.top;
}

/// Plug-ins count red first, and ink as light.
std::size_t placeOf(raster::Kind kind, int plane) {
  // These pictures hold blue first: red, plane 0 for the plug-in, lies at place 2, and green stays
  // at 1.
  const bool isBackwards = kind == raster::Kind::rgb || kind == raster::Kind::rgb16;
  return std::size_t(isBackwards ? 2 - plane : plane);
}

/// Calls move(the sample in the picture, the one of the plug-in, its bytes, whether it is ink).
template <class Move>
void eachSample(const Rows& rows, const PluginPixels& pixels, bool clamps, Move move) {
  // A step of 0 counts as 1.
  const int step = std::max(pixels.step, 1);
  const std::size_t bytes =
      rows.kind == raster::Kind::rgb16 || rows.kind == raster::Kind::grey16 ? 2 : 1;
  const std::size_t pixelBytes = bytes * std::size_t(rows.planes);
  for (int y = pixels.area.top; y < pixels.area.bottom; ++y) {
    // The area counts in steps. With step 2, y = 5 means row 10; in a picture of 8 rows that
    // becomes row 7 when clamping, and is skipped otherwise.
    const std::int64_t wantedRow = std::int64_t(y) * step;
    const int row = int(std::clamp<std::int64_t>(wantedRow, 0, rows.size.height - 1));
    if (!clamps && row != wantedRow) continue;
    std::uint8_t* const line = rows.row(row);
    std::uint8_t* const alpha = rows.alpha ? rows.alpha(row) : nullptr;
    for (int x = pixels.area.left; x < pixels.area.right; ++x) {
      const std::int64_t wantedColumn = std::int64_t(x) * step;
      const int column = int(std::clamp<std::int64_t>(wantedColumn, 0, rows.size.width - 1));
      if (!clamps && column != wantedColumn) continue;
      // `data` belongs to the area's upper left corner and to `firstPlane`, not to the picture's
      // corner and plane 0.
      std::uint8_t* at = pixels.data + std::ptrdiff_t(y - pixels.area.top) * pixels.rowBytes +
                         std::ptrdiff_t(x - pixels.area.left) * pixels.columnBytes;
      for (int plane = pixels.firstPlane; plane <= pixels.lastPlane; ++plane) {
        if (plane < rows.planes) {
          move(line + std::size_t(column) * pixelBytes + placeOf(rows.kind, plane) * bytes, at,
               bytes, rows.kind == raster::Kind::cmyk);
        } else if (alpha) {
          move(alpha + column, at, 1, false);
        }
        // Also for a plane that has no source, so that the following ones keep their places; its
        // bytes stay as they were.
        at += pixels.planeBytes;
      }
    }
  }
}

/// Pixels of one bit lie side by side in both.
template <class Move>
void eachBit(const Rows& rows, const PluginPixels& pixels, bool clamps, Move move) {
  const int step = std::max(pixels.step, 1);
  for (int y = pixels.area.top; y < pixels.area.bottom; ++y) {
    for (int x = pixels.area.left; x < pixels.area.right; ++x) {
      const std::int64_t wanted[] = {std::int64_t(x) * step, std::int64_t(y) * step};
      const int column = int(std::clamp<std::int64_t>(wanted[0], 0, rows.size.width - 1));
      const int row = int(std::clamp<std::int64_t>(wanted[1], 0, rows.size.height - 1));
      if (!clamps && (column != wanted[0] || row != wanted[1])) continue;
      // Only `rowBytes` counts here: each row begins with a whole byte, and the column within the
      // area is the number of the bit.
      std::uint8_t* const at = pixels.data + std::ptrdiff_t(y - pixels.area.top) * pixels.rowBytes;
      move(rows.row(row), column, at, x - pixels.area.left);
    }
  }
}

}  // namespace

PluginPicture described(const raster::Image& image) {
  PluginPicture picture{};
  picture.width = image.width();
  picture.height = image.height();
  // Kinds that no plug-in knows are called rgb here; `modeOf` tells whether there is a real mode.
  picture.mode = modeOf(image).value_or(pluginRgb);
  picture.planes = image.planes();
  picture.bitsPerSample = image.bitsPerPlane();
  picture.horizontalResolution = image.properties().horizontal.perInch();
  picture.verticalResolution = image.properties().vertical.perInch();
  if (const raster::Palette* const palette = image.palette()) {
    // The record has room for 256 colours; entries behind the last one stay zero.
    picture.colours = std::min(palette->size(), 256);
    for (int i = 0; i < picture.colours; ++i) {
      const raster::Rgb colour = palette->colours()[std::size_t(i)];
      picture.palette[i][0] = colour.red;
      picture.palette[i][1] = colour.green;
      picture.palette[i][2] = colour.blue;
    }
  }
  return picture;
}

Rows Rows::of(const raster::Image& image) {
  const auto rowsOf = [](const raster::Image& of) {
    // Only a reference is held, so the picture must outlive the Rows. The cast lets finished
    // pictures share the type of those being built.
    return [&of](int y) { return const_cast<std::uint8_t*>(of.row(y)); };
  };
  Rows rows{image.kind(), image.size(), image.planes(), rowsOf(image)};
  if (image.alpha()) rows.alpha = rowsOf(*image.alpha());
  return rows;
}

Rows Rows::of(raster::Builder& image, raster::Builder* alpha) {
  const auto rowsOf = [](raster::Builder& of) { return [&of](int y) { return of.row(y); }; };
  Rows rows{image.kind(), image.size(), image.planes(), rowsOf(image)};
  if (alpha) rows.alpha = rowsOf(*alpha);
  return rows;
}

bool isEmpty(const PluginArea& area) {
  return area.left >= area.right || area.top >= area.bottom;
}

// Both planes are inclusive, and `planes` must count transparency if that may be asked for.
// `layOut` relies on the order of the planes, since it divides by their number.
bool isPossible(const PluginPixels& pixels, int planes) {
  return pixels.firstPlane >= 0 && pixels.firstPlane <= pixels.lastPlane &&
         pixels.lastPlane < planes && pixels.layout >= pluginUsual &&
         pixels.layout <= pluginPlanesColumnsRows && pixels.step >= 0;
}

std::optional<std::size_t> layOut(PluginPixels& pixels, int bitsPerSample) {
  const std::int64_t width = widthOf(pixels.area), height = heightOf(pixels.area);
  const std::int64_t planes = pixels.lastPlane - pixels.firstPlane + 1;
  const std::int64_t sample = std::max(bitsPerSample / 8, 1);
  // The order matters: empty areas go first, so that nothing is divided by zero, and dividing the
  // limit avoids products that overflow.
  if (width <= 0 || height <= 0 || width > mostBytes / height ||
      width * height > mostBytes / (planes * sample)) {
    return {};
  }
  if (bitsPerSample == 1) {
    // Rows are filled up to whole bytes: 10 pixels take 2.
    pixels.rowBytes = std::int32_t((width + 7) / 8);
    pixels.columnBytes = pixels.planeBytes = 0;
    return std::size_t(pixels.rowBytes * height);
  }
  struct Strides {
    std::int64_t row, column, plane;
  };
  // Counted in samples, not yet in bytes. Four columns, three rows and three planes give row 12,
  // column 3, plane 1 in the usual layout, and row 4, column 1, plane 12 when planes change last.
  const auto strides = [&]() -> Strides {
    switch (pixels.layout) {
      case pluginRowsPlanesColumns:
        return {width * planes, 1, width};
      case pluginColumnsRowsPlanes:
        return {planes, height * planes, 1};
      case pluginColumnsPlanesRows:
        return {1, height * planes, height};
      case pluginPlanesRowsColumns:
        return {width, 1, width * height};
      case pluginPlanesColumnsRows:
        return {1, height, width * height};
      default:
        return {width * planes, planes, 1};
    }
  }();
  // The total may reach 4 GiB, but each stride must fit into a 32-bit field of the record.
  const std::int64_t farthest = std::max({strides.row, strides.column, strides.plane}) * sample;
  if (farthest > std::numeric_limits<std::int32_t>::max()) return {};
  pixels.rowBytes = std::int32_t(strides.row * sample);
  pixels.columnBytes = std::int32_t(strides.column * sample);
  pixels.planeBytes = std::int32_t(strides.plane * sample);
  return std::size_t(width * height * planes * sample);
}

void copyOut(const Rows& from, const PluginPixels& to) {
  if (from.kind == raster::Kind::blackWhite) {
    // Clamping repeats the edge, so every wanted bit gets a value.
    return eachBit(from, to, true, [](std::uint8_t* row, int column, std::uint8_t* at, int place) {
      raster::setBit(at, place, raster::bit(row, column));
    });
  }
  eachSample(from, to, true,
             [](const std::uint8_t* sample, std::uint8_t* at, std::size_t bytes, bool isInk) {
               std::memcpy(at, sample, bytes);
               // Ink is only reported for cmyk, whose samples have one byte, so turning that byte
               // is enough: 255 becomes 0, full ink for the plug-in.
               if (isInk) *at = std::uint8_t(255 - *at);
             });
}

void copyIn(const PluginPixels& from, const Rows& to) {
  if (to.kind == raster::Kind::blackWhite) {
    return eachBit(to, from, false, [](std::uint8_t* row, int column, std::uint8_t* at, int place) {
      raster::setBit(row, column, raster::bit(at, place));
    });
  }
  // Without clamping, as otherwise pixels from outside would overwrite those at the edge.
  eachSample(to, from, false,
             [](std::uint8_t* sample, const std::uint8_t* at, std::size_t bytes, bool isInk) {
               std::memcpy(sample, at, bytes);
               if (isInk) *sample = std::uint8_t(255 - *sample);
             });
}

}  // namespace plugins
