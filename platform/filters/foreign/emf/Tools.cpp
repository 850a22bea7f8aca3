/*
 * Decodes the records that make pens, brushes and fonts into values of Tool, and pictures into
 * images. toolOf picks a reader by the kind of record, and each reader takes its fields from fixed
 * places, counted in bytes from the record's start. stockTool needs no record, only a number.
 * imageOf reads a picture through four numbers in the record, and seenThrough merges a mask and a
 * picture into one image. Nothing is kept between calls.
 */
#include "filters/foreign/emf/Tools.h"

#include <algorithm>

#include "base/Text.h"
#include "raster/Convert.h"
#include "raster/Dib.h"

namespace foreign::emf {

namespace {

// Both kinds of pen record hold the same things at different places, hence the pairs of numbers.
Line penOf(const Record& record, bool isExtended) {
  constexpr std::uint32_t invisible = 5, ownDashes = 7;
  constexpr geometry::Cap caps[] = {geometry::Cap::round, geometry::Cap::square,
                                    geometry::Cap::flat};
  constexpr geometry::Join joins[] = {geometry::Join::round, geometry::Join::bevelled,
                                      geometry::Join::mitred};
  // Holds three choices: the low four bits are the kind of line, bits 8 to 11 the cap and 12 to 15
  // the join. 0x2101 is kind 1 with a square cap and a mitred join.
  const std::uint32_t style = record.at(isExtended ? 28 : 12);
  const std::uint32_t kind = style & 15;
  Line line;
  // An invisible pen keeps the colour that a Line starts with, just as stockTool returns for the
  // null pen.
  if (kind != invisible) line.colour = record.colour(isExtended ? 40 : 24);
  line.pen.width = std::abs(record.number(isExtended ? 32 : 16));
  // The limit of 2 keeps damaged styles inside the table.
  line.pen.cap = caps[std::min(style >> 8 & 15, 2u)];
  line.pen.join = joins[std::min(style >> 12 & 15, 2u)];
  const std::vector<double> dashes[] = {{}, {3, 1}, {1, 1}, {3, 1, 1, 1}, {3, 1, 1, 1, 1, 1}};
  // Wide pens of the older call have no dashes.
  if (kind < std::size(dashes) && (isExtended || line.pen.width <= 1))
    line.pen.dashes = dashes[kind];
  // At most 16 lengths are read, whatever the record claims. They are divided by the width, as
  // dashes count in widths: 12 for a pen of 4 becomes 3.
  for (std::uint32_t i = 0; isExtended && kind == ownDashes && i < std::min(record.at(48), 16u);
       ++i) {
    line.pen.dashes.push_back(record.at(52 + 4 * i) / std::max(line.pen.width, 1.0));
  }
  return line;
}

Brush brushOf(const Record& record) {
  constexpr std::uint32_t hollow = 1, hatched = 2;
  const std::vector<double> hatches[] = {{0}, {90}, {135}, {45}, {0, 90}, {45, 135}};
  Brush brush{record.at(12) == hollow ? colour::Colour() : record.colour(16)};
  // A hatch with a number beyond the table stays a plain fill.
  if (record.at(12) == hatched && record.at(20) < std::size(hatches))
    brush.degrees = hatches[record.at(20)];
  return brush;
}

/// A pattern of a few pixels is seen as the colour that they have together.
Brush brushOf(const raster::ImagePtr& pattern) {
  const auto picture = pattern ? pattern->picture(0, *colour::Conversion::plain()) : nullptr;
  // Without a readable picture the brush is the default one, which is white.
  if (!picture) return {};
  // The mean of one channel, rounded down: as many black as white pixels give 127. The sum has 64
  // bits, so large patterns do not overflow it.
  const auto mean = [&](int shift) {
    std::uint64_t sum = 0;
    for (const std::uint32_t pixel : picture->pixels) sum += pixel >> shift & 255;
    return int(sum / picture->pixels.size());
  };
  return {colour::Colour::rgb(mean(16), mean(8), mean(0))};
}

/// One without colours of its own.
Brush plainBrushOf(const Record& record) {
  constexpr std::size_t headSize = 40;
  constexpr std::string_view blackAndWhite("\0\0\0\0\xFF\xFF\xFF\0", 8);
  // Builds the picture anew from its head, a table of black and white in place of its own, and its
  // pixels. The mean colour then tells how much of the pattern is white.
  std::string dib(record.bytes(record.at(16), headSize));
  dib.append(blackAndWhite).append(record.bytes(record.at(24), record.at(28)));
  const auto image = raster::fromDib(dib, headSize + blackAndWhite.size());
  Brush brush = brushOf(image ? *image : nullptr);
  brush.isInTwoColours = true;
  return brush;
}

Font fontOf(const Record& record) {
  // Above 0 it is the height of a line, not of the type.
  constexpr double typeInLine = 0.87;
  Font font;
  const double height = record.number(12);
  // -20 is a type size of 20, while 20 is a line's height and gives 17.4. At 0 the default size
  // stays.
  if (height != 0) font.size = height < 0 ? -height : height * typeInLine;
  // The record counts in tenths of a degree, so 900 is 90.
  font.degrees = record.number(20) / 10;
  // Weights are rounded down to hundreds, 450 to 400, and kept from 100 to 900; 0 leaves the
  // default.
  if (record.at(28) != 0)
    font.style.weight = std::clamp(int(record.number(28)) / 100 * 100, 100, 900);
  // Four fields of one byte each, read as one number: italic, underlined, struck out, and the
  // character set on top.
  font.style.italic = (record.at(32) & 0xFF) != 0;
  font.isUnderlined = (record.at(32) & 0xFF00) != 0;
  font.isStruckOut = (record.at(32) & 0xFF0000) != 0;
  font.characterSet = int(record.at(32) >> 24);
  if (const std::u16string name = record.characters(40, 32); !name.empty())
    font.family = toUtf8(name);
  return font;
}

}  // namespace

std::optional<Tool> toolOf(Kind kind, const Record& record) {
  switch (kind) {
    case Kind::createPen:
    case Kind::createExtendedPen:
      return penOf(record, kind == Kind::createExtendedPen);
    case Kind::createBrush:
      return brushOf(record);
    case Kind::createMonoBrush:
      return plainBrushOf(record);
    case Kind::createPatternBrush:
      return brushOf(imageOf(record, 16));
    case Kind::createFont:
      return fontOf(record);
    default:
      return std::nullopt;
  }
}

std::optional<Tool> stockTool(std::uint32_t number) {
  constexpr std::uint32_t greys[] = {0xFFFFFF, 0xC0C0C0, 0x808080, 0x404040, 0};
  if (number < std::size(greys)) return Brush{colourOf(greys[number])};
  if (number == stockNullBrush) return Brush{colour::Colour()};
  if (number == stockNullPen) return Line();
  if (number > stockNullPen) return std::nullopt;
  // Only 6 and 7 get this far, the white and the black pen.
  return Line{.pen = {}, .colour = colourOf(number == stockBlackPen ? 0 : 0xFFFFFF)};
}

raster::ImagePtr imageOf(const Record& record, std::size_t place, bool hasAlpha) {
  const std::string_view head = record.bytes(record.at(place), record.at(place + 4));
  const std::string_view pixels = record.bytes(record.at(place + 8), record.at(place + 12));
  const Record about(head);
  const PixelSize size{toUnit(about.number(4)), toUnit(std::abs(about.number(8)))};
  // Pixels are read here only if they fill exactly four bytes each; everything else goes to the
  // general reader, without alpha. The product has 64 bits, since sizes from a file could overflow
  // an int.
  if (!hasAlpha || size.isEmpty() || std::uint64_t(size.width) * size.height * 4 != pixels.size()) {
    const auto image = raster::fromDib(std::string(head).append(pixels), head.size());
    return image ? *image : nullptr;
  }
  raster::Picture picture{size.width, size.height, {}};
  for (int y = 0; y < size.height; ++y) {
    // With a positive height the rows stand from bottom to top: of three rows, the first of the
    // picture is row 2. A negative height means top to bottom.
    const std::size_t row = std::size_t(about.number(8) < 0 ? y : size.height - 1 - y) * size.width;
    for (int x = 0; x < size.width; ++x)
      picture.pixels.push_back(numberAt<std::uint32_t>(pixels, 4 * (row + x)));
  }
  const auto image = raster::imageOf(picture);
  return image ? *image : nullptr;
}

raster::ImagePtr seenThrough(const raster::Image& mask, Joining first, const raster::Image& image,
                             Joining second) {
  // OR with a white mask turns what lies below white, and AND then leaves the picture there.
  const bool isWhiteSeen = first == Joining::byOr && second == Joining::byAnd;
  // AND with a black mask turns what lies below black, and OR or XOR then puts the picture in.
  const bool isBlackSeen =
      first == Joining::byAnd && (second == Joining::byOr || second == Joining::byXor);
  // The pixels are paired by their index, so both sizes must be the same.
  if ((!isWhiteSeen && !isBlackSeen) || mask.size() != image.size()) return nullptr;
  const auto levels = mask.picture(0, *colour::Conversion::plain());
  const auto colours = image.picture(0, *colour::Conversion::plain());
  if (!levels || !colours) return nullptr;
  raster::Picture picture{image.width(), image.height(), {}};
  picture.pixels.reserve(colours->pixels.size());
  for (std::size_t i = 0; i < colours->pixels.size(); ++i) {
    const std::uint32_t grey = levels->pixels[i] & 255;
    // A mask with real colours would act differently on each channel, which one opacity cannot
    // express.
    if ((levels->pixels[i] & 0xFFFFFF) != grey * 0x010101) return nullptr;
    const std::uint32_t opacity = isWhiteSeen ? grey : 255 - grey;
    std::uint32_t pixel = opacity << 24;
    for (int shift = 0; shift < 24; shift += 8) {
      const std::uint32_t part = colours->pixels[i] >> shift & 255;
      // What comes by OR has been weakened before.
      const std::uint32_t seen =
          second == Joining::byOr ? std::min(part, opacity) : (part * opacity + 127) / 255;
      pixel |= seen << shift;
    }
    picture.pixels.push_back(pixel);
  }
  const auto joined = raster::imageOf(picture);
  return joined ? *joined : nullptr;
}

}  // namespace foreign::emf
