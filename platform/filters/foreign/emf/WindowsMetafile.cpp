/*
 * Rewrites the 16-bit records of a Windows metafile as the 32-bit records of an enhanced one, in a
 * string. convert works out the size of the drawing, writes a header and the mapping, and passes
 * each record to take, which writes its counterpart through record, make, drawText or drawPicture.
 * On the way it follows what later records depend on: the places of objects, the character set of
 * the chosen font, and the window. A file should have passed isWindowsMetafile before enhanced
 * gets it, since convert reads the first number without checking the length.
 */
#include "filters/foreign/emf/WindowsMetafile.h"

#include <unicode/unistr.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>
#include <vector>

#include "base/Geometry.h"
#include "base/LittleEndian.h"
#include "base/Units.h"
#include "filters/foreign/CharacterSets.h"
#include "filters/foreign/emf/Records.h"

namespace foreign::emf {

namespace {

// A file that begins with this number has 22 bytes ahead of its ordinary header of 18, with the
// bounds of the drawing and its units per inch.
constexpr std::uint32_t sizedStart = 0x9AC6CDD7;
constexpr std::size_t sizedHeader = 22;
constexpr std::size_t header = 18;
/// The pixels of the screen that the new file is made for, in a millimetre.
constexpr int perMillimetre = 100;

// The values stand in the files and must not change. A number without a name here can still be
// cast to Call; take then does nothing with it.
enum class Call : std::uint16_t {
  end = 0x0000,
  saveContext = 0x001E,
  createPalette = 0x00F7,
  setBackgroundMode = 0x0102,
  setRasterOperation = 0x0104,
  setFillMode = 0x0106,
  restoreContext = 0x0127,
  selectClipRegion = 0x012C,
  selectObject = 0x012D,
  setTextAlign = 0x012E,
  createDibBrush = 0x0142,
  deleteObject = 0x01F0,
  createPatternBrush = 0x01F9,
  setBackgroundColour = 0x0201,
  setTextColour = 0x0209,
  setWindowOrigin = 0x020B,
  setWindowExtent = 0x020C,
  moveWindow = 0x020F,
  lineTo = 0x0213,
  moveTo = 0x0214,
  createPen = 0x02FA,
  createFont = 0x02FB,
  createBrush = 0x02FC,
  polygon = 0x0324,
  polyline = 0x0325,
  scaleWindow = 0x0410,
  excludeClipRect = 0x0415,
  intersectClipRect = 0x0416,
  ellipse = 0x0418,
  rectangle = 0x041B,
  setPixel = 0x041F,
  text = 0x0521,
  polyPolygon = 0x0538,
  roundRectangle = 0x061C,
  fillBox = 0x061D,
  escape = 0x0626,
  createRegion = 0x06FF,
  arc = 0x0817,
  pie = 0x081A,
  chord = 0x0830,
  dibToBox = 0x0940,
  placedText = 0x0A32,
  dibToStretchedBox = 0x0B41,
  dibToDevice = 0x0D33,
  stretchDib = 0x0F43,
};

/// A record whose fields are read by their numbers; what lies outside counts as 0.
class Call16 {
 public:
  explicit Call16(std::string_view fields) : fields_(fields) {}

  // Counts in fields of 16 bits, and reads them with a sign; callers cast where a count has none.
  int at(std::size_t i) const {
    return 2 * i + 2 <= fields_.size() ? numberAt<std::int16_t>(fields_, 2 * i) : 0;
  }
  std::uint32_t wide(std::size_t i) const {
    // The low half comes first: 0x5678 and 0x1234 give 0x12345678. The casts keep the sign of the
    // low half from spilling into the high one.
    return std::uint32_t(std::uint16_t(at(i))) | std::uint32_t(std::uint16_t(at(i + 1))) << 16;
  }
  std::string_view from(std::size_t i) const {
    // substr throws when it starts past the end, so the start is limited, and a short record gives
    // an empty view.
    return fields_.substr(std::min(2 * i, fields_.size()));
  }
  std::size_t count() const { return fields_.size() / 2; }

 private:
  std::string_view fields_;
};

/// How long the head of a picture is, with its colours.
std::size_t headOf(std::string_view dib) {
  // Returns 0 where the head cannot be read. The result may still be greater than the picture,
  // which callers have to check.
  if (dib.size() < 16) return 0;
  const auto size = numberAt<std::uint32_t>(dib, 0);
  constexpr std::uint32_t oldHead = 12, usualHead = 40;
  const int bits = numberAt<std::uint16_t>(dib, size == oldHead ? 10 : 14);
  // One bit a pixel means 2 colours, and 8 bits 256; deeper pictures have no table.
  std::size_t colours = bits <= 8 ? std::size_t(1) << bits : 0;
  // The old head has three bytes for a colour, others four: with one bit a pixel it is 12 + 3 * 2
  // = 18 long.
  if (size == oldHead) return size + 3 * colours;
  if (size < usualHead || dib.size() < usualHead) return 0;
  constexpr std::uint32_t hasMasks = 3;
  // A smaller table may be announced; a count above 256 is not believed.
  if (const auto used = numberAt<std::uint32_t>(dib, 32); used > 0 && used <= 256) colours = used;
  // Longer heads hold the masks inside, so only the usual one has 12 bytes more: 52 at 16 bits a
  // pixel, without a table.
  const bool areMasksBehind = size == usualHead && numberAt<std::uint32_t>(dib, 16) == hasMasks;
  return size + 4 * colours + (areMasksBehind ? 12 : 0);
}

class Converter {
 public:
  std::string convert(std::string_view file);

 private:
  void take(Call call, const Call16& fields);
  /// A new object takes the first free place. Palettes and regions have one too, and no record.
  std::size_t takePlace();
  std::size_t make(Kind kind, std::vector<std::int64_t> fields, std::string_view bytes = {});
  void record(Kind kind, const std::vector<std::int64_t>& fields, std::string_view bytes = {});
  void setWindow();
  /// `box` is what its background fills, if it does.
  void drawText(int x, int y, const std::vector<std::int64_t>& box, std::string_view characters,
                std::string_view distances);
  /// `from` is counted from the picture's upper left corner, `to` on the page: left, top, width and
  /// height each.
  void drawPicture(std::string_view dib, std::uint32_t operation, const int (&from)[4],
                   const int (&to)[4]);

  // The new file, to which each record is appended.
  std::string records_;
  /// Whether each place for an object is taken, and which characters the font there has.
  std::vector<bool> objects_;
  // Has entries for fonts only, by place, so that selectObject can tell them from other objects.
  std::map<std::size_t, int> characterSets_;
  int characterSet_ = 0;
  // The window in force, kept in fractions so that repeated scaling does not add up errors of
  // rounding.
  double left_ = 0, top_ = 0, width_ = 0, height_ = 0;
};

// Each record is its kind, its size in bytes, the fields and then the bytes, filled up to a
// multiple of four. The size includes the first 8 bytes: two fields and 5 bytes make 8 + 8 + 8 =
// 24. Negative fields keep their low 32 bits, and so their sign.
void Converter::record(Kind kind, const std::vector<std::int64_t>& fields, std::string_view bytes) {
  const std::size_t padded = (bytes.size() + 3) / 4 * 4;
  appendNumber(records_, std::uint32_t(kind));
  appendNumber(records_, std::uint32_t(8 + 4 * fields.size() + padded));
  for (const std::int64_t field : fields) appendNumber(records_, std::uint32_t(field));
  records_ += bytes;
  records_.append(padded - bytes.size(), '\0');
}

// Later records name objects by these places, so the order must be just that of Windows: after 0,
// 1 and 2 were made and 1 deleted, the next object gets 1. The character set of a former font
// there is forgotten.
std::size_t Converter::takePlace() {
  const auto place = std::size_t(std::ranges::find(objects_, false) - objects_.begin());
  if (place == objects_.size()) objects_.push_back(false);
  objects_[place] = true;
  characterSets_.erase(place);
  return place;
}

std::size_t Converter::make(Kind kind, std::vector<std::int64_t> fields, std::string_view bytes) {
  const std::size_t place = takePlace();
  // Numbers of objects start at 1 in enhanced metafiles, where 0 is the file itself, so each is
  // one above its place here.
  fields.insert(fields.begin(), std::int64_t(place) + 1);
  record(kind, fields, bytes);
  return place;
}

void Converter::setWindow() {
  record(Kind::setWindowOrigin, {std::lround(left_), std::lround(top_)});
  record(Kind::setWindowExtent, {std::lround(width_), std::lround(height_)});
}

void Converter::drawText(int x, int y, const std::vector<std::int64_t>& box,
                         std::string_view characters, std::string_view distances) {
  // The bytes are read in the character set of the font chosen last, and written as UTF-16.
  const icu::UnicodeString text(characters.data(), int(characters.size()),
                                encodingOf(characterSet_));
  std::string bytes;
  for (int i = 0; i < text.length(); ++i) appendNumber(bytes, std::uint16_t(text[i]));
  // The distances behind the text have to start at a multiple of four.
  bytes.resize((bytes.size() + 3) / 4 * 4);
  // The bytes follow 8 bytes of kind and size and 17 fields of four, so they start at 8 + 68 = 76.
  constexpr std::int64_t start = 76;
  // Each of several bytes for one character has a distance of its own, too.
  const bool hasDistances =
      distances.size() >= 2 * characters.size() && std::size_t(text.length()) == characters.size();
  // Counted from the record's start; 0 says that there are no distances.
  const std::int64_t behind = hasDistances ? start + std::int64_t(bytes.size()) : 0;
  for (std::size_t i = 0; hasDistances && i < characters.size(); ++i)
    appendNumber(bytes, std::int32_t(numberAt<std::int16_t>(distances, 2 * i)));
  constexpr int isOnBox = 2;
  // Four fields for the bounds, the mode, two scales, the place, then the length of the text and
  // where it starts.
  std::vector<std::int64_t> fields{0, 0, 0, 0, 1, 0, 0, x, y, text.length(), start};
  fields.push_back(box.empty() ? 0 : isOnBox);
  fields.insert(fields.end(), box.begin(), box.end());
  // Without a box this puts four zeros in its place, so that the place of the distances is always
  // the 17th field.
  fields.resize(16);
  fields.push_back(behind);
  record(Kind::text, fields, bytes);
}

void Converter::drawPicture(std::string_view dib, std::uint32_t operation, const int (&from)[4],
                            const int (&to)[4]) {
  const std::size_t head = headOf(dib);
  // A head that is damaged or longer than the data draws nothing.
  if (head == 0 || head > dib.size()) return;
  const bool isOld = numberAt<std::uint32_t>(dib, 0) == 12;
  // The remainder is taken before the sign is dropped, because the lowest number of 32 bits has no
  // positive counterpart.
  const int height =
      isOld ? numberAt<std::int16_t>(dib, 6) : std::abs(numberAt<std::int32_t>(dib, 8) % 100'000);
  // 8 bytes and 18 fields of four come before the picture.
  constexpr std::int64_t start = 80;
  // The new record counts the source from the picture's lower edge. In a picture 100 high, a part
  // 20 high that begins 10 from the top starts at 100 - 10 - 20 = 70.
  record(Kind::stretchDIBits,
         {0, 0, 0, 0, to[0], to[1], from[0], height - from[1] - from[3], from[2], from[3], start,
          std::int64_t(head), start + std::int64_t(head), std::int64_t(dib.size() - head), 0,
          operation, to[2], to[3]},
         dib);
}

void Converter::take(Call call, const Call16& f) {
  // The fields of boxes and of two points stand from the last to the first.
  const auto area = [&f](std::size_t i) {
    // Bottom, right, top and left become left, top, right and bottom; two points come out as x and
    // y of the first, then of the second.
    return std::vector<std::int64_t>{f.at(i + 3), f.at(i + 2), f.at(i + 1), f.at(i)};
  };
  // Curves have their box behind the two points where they start and end, while the new record
  // wants the box first.
  const auto drawCurve = [&](Kind kind) {
    std::vector<std::int64_t> fields = area(4);
    std::ranges::copy(area(0), std::back_inserter(fields));
    record(kind, fields);
  };
  switch (call) {
    case Call::end:
      return;
    case Call::saveContext:
      return record(Kind::saveContext, {});
    case Call::restoreContext:
      // Only steps back are carried over; 0 or a positive number becomes a single step.
      return record(Kind::restoreContext, {f.at(0) < 0 ? f.at(0) : -1});
    case Call::setBackgroundMode:
      return record(Kind::setBackgroundMode, {f.at(0)});
    case Call::setRasterOperation:
      return record(Kind::setRasterOperation, {f.at(0)});
    case Call::setFillMode:
      return record(Kind::setFillMode, {f.at(0)});
    case Call::setTextAlign:
      return record(Kind::setTextAlign, {f.at(0)});
    case Call::setBackgroundColour:
      return record(Kind::setBackgroundColour, {f.wide(0)});
    case Call::setTextColour:
      return record(Kind::setTextColour, {f.wide(0)});
    case Call::setWindowOrigin:
    case Call::moveWindow:
      // moveWindow adds to the origin in force, and the other call replaces it.
      top_ = f.at(0) + (call == Call::moveWindow ? top_ : 0);
      left_ = f.at(1) + (call == Call::moveWindow ? left_ : 0);
      return setWindow();
    case Call::setWindowExtent:
      height_ = f.at(0);
      width_ = f.at(1);
      return setWindow();
    case Call::scaleWindow:
      // Each divisor stands before its factor, with the height first: 2 and 3 turn 100 into 150. A
      // divisor of 0 leaves that side as it is.
      if (f.at(0) != 0) height_ *= double(f.at(1)) / f.at(0);
      if (f.at(2) != 0) width_ *= double(f.at(3)) / f.at(2);
      return setWindow();
    case Call::selectClipRegion:
      // No data and mode 5, which is a copy, set the clipping back to the default. Regions are not
      // carried over, so the one that is named plays no part.
      return record(Kind::extendedSelectClipRegion, {0, 5});
    case Call::selectObject:
      // Choosing a pen or a brush finds nothing here, and so leaves the character set alone.
      if (const auto font = characterSets_.find(std::size_t(f.at(0))); font != characterSets_.end())
        characterSet_ = font->second;
      return record(Kind::selectObject, {f.at(0) + 1});
    case Call::deleteObject:
      // A negative number becomes a huge one by the cast, and fails the comparison.
      if (std::size_t(f.at(0)) < objects_.size()) objects_[std::size_t(f.at(0))] = false;
      return record(Kind::deleteObject, {f.at(0) + 1});
    case Call::createPen:
      make(Kind::createPen, {f.at(0), f.at(1), f.at(2), f.wide(3)});
      return;
    case Call::createBrush:
      make(Kind::createBrush, {f.at(0), f.wide(1), f.at(3)});
      return;
    case Call::createDibBrush: {
      const std::string_view dib = f.from(2);
      // headOf may claim more than there is; the limit keeps the length of the pixels below from
      // wrapping round.
      const std::size_t head = std::min(headOf(dib), dib.size());
      // 8 bytes and six fields of four, the first of which is the number that make adds.
      constexpr std::int64_t start = 32;
      // Such a pattern has the colours of texts, unless it brings some.
      constexpr int isPattern = 3;
      const bool isPlain =
          f.at(0) == isPattern && head > 16 && numberAt<std::uint16_t>(dib, 14) == 1;
      make(isPlain ? Kind::createMonoBrush : Kind::createPatternBrush,
           {0, start, std::int64_t(head), start + std::int64_t(head),
            std::int64_t(dib.size() - head)},
           dib);
      return;
    }
    case Call::createFont: {
      // Behind five numbers stand eight bytes, and then the name.
      const std::string_view looks = f.from(5).substr(0, 8), rest = f.from(9);
      // At most 31 characters, so that the 32 written below end in a zero.
      const std::string_view name = rest.substr(0, std::min<std::size_t>(rest.find('\0'), 31));
      if (looks.size() < 8) {
        // Even a damaged font takes a place, or the numbers of all later objects would be off by
        // one.
        takePlace();
        return;
      }
      std::string bytes(looks);
      const icu::UnicodeString family(name.data(), int(name.size()), "windows-1252");
      for (int i = 0; i < 32; ++i)
        appendNumber(bytes, std::uint16_t(i < family.length() ? family[i] : u'\0'));
      const std::size_t place =
          make(Kind::createFont, {f.at(0), f.at(1), f.at(2), f.at(3), f.at(4)}, bytes);
      // The fourth of the eight bytes is the character set. It must be stored after make, since
      // takePlace clears the entry.
      characterSets_[place] = static_cast<unsigned char>(looks[3]);
      return;
    }
    case Call::createPalette:
    case Call::createPatternBrush:
    case Call::createRegion:
      takePlace();
      return;
    case Call::lineTo:
      // The old record has y before x.
      return record(Kind::lineTo, {f.at(1), f.at(0)});
    case Call::moveTo:
      return record(Kind::moveTo, {f.at(1), f.at(0)});
    case Call::excludeClipRect:
      return record(Kind::excludeClipRect, area(0));
    case Call::intersectClipRect:
      return record(Kind::intersectClipRect, area(0));
    case Call::ellipse:
      return record(Kind::ellipse, area(0));
    case Call::rectangle:
      return record(Kind::rectangle, area(0));
    case Call::setPixel:
      // The colour fills the first two fields, with y and x behind it.
      return record(Kind::setPixel, {f.at(3), f.at(2), f.wide(0)});
    case Call::roundRectangle: {
      std::vector<std::int64_t> fields = area(2);
      fields.insert(fields.end(), {f.at(1), f.at(0)});
      return record(Kind::roundRectangle, fields);
    }
    case Call::arc:
      return drawCurve(Kind::arc);
    case Call::pie:
      return drawCurve(Kind::pie);
    case Call::chord:
      return drawCurve(Kind::chord);
    case Call::polygon:
    case Call::polyline:
      // The points are pairs of 16 bits in both formats and are copied as they are. The count has
      // no sign.
      return record(call == Call::polygon ? Kind::polygon16 : Kind::polyline16,
                    {0, 0, 0, 0, std::uint16_t(f.at(0))}, f.from(1));
    case Call::polyPolygon: {
      const std::size_t polygons = std::uint16_t(f.at(0));
      // There must be a field for each count, so a greater number means damage, and nothing is
      // drawn.
      if (polygons >= f.count()) return;
      std::vector<std::int64_t> fields{0, 0, 0, 0, std::int64_t(polygons), 0};
      for (std::size_t i = 0; i < polygons; ++i) {
        fields.push_back(std::uint16_t(f.at(1 + i)));
        // The sixth field sums the points of all polygons: 3 and 4 make 7. The points themselves
        // stand behind the counts.
        fields[5] += fields.back();
      }
      return record(Kind::polyPolygon16, fields, f.from(1 + polygons));
    }
    case Call::fillBox:
      // A copy without a source, where the operation works on the box with the brush alone. The
      // zeros fill up the fields that would describe a picture.
      return record(Kind::bitBlt, {0, 0, 0, 0, f.at(5), f.at(4), f.at(3), f.at(2), f.wide(0)},
                    std::string(56, '\0'));
    case Call::escape: {
      // Orders to printers; of those that draw, other programs write this one.
      constexpr int setMitreLimit = 23;
      // The number of bytes stands between the order and its value, so the value starts at field
      // 2.
      if (f.at(0) == setMitreLimit) record(Kind::setMitreLimit, {f.wide(2)});
      return;
    }
    case Call::text: {
      // The text fills whole fields, with y and x behind it: 5 bytes take fields 1 to 3, so y is
      // field 4 and x field 5.
      const std::size_t size = std::uint16_t(f.at(0)), words = (size + 1) / 2;
      return drawText(f.at(2 + words), f.at(1 + words), {}, f.from(1).substr(0, size), {});
    }
    case Call::placedText: {
      constexpr int isOnBox = 2, hasBox = isOnBox | 4;
      // Either option brings a box of four fields, which moves the text from field 4 to 8. Only
      // the first one has the box filled, so only then is it passed on.
      const std::size_t size = std::uint16_t(f.at(2)), start = f.at(3) & hasBox ? 8 : 4;
      std::vector<std::int64_t> box;
      if (f.at(3) & isOnBox) box = {f.at(4), f.at(5), f.at(6), f.at(7)};
      return drawText(f.at(1), f.at(0), box, f.from(start).substr(0, size),
                      f.from(start + (size + 1) / 2));
    }
    case Call::dibToBox: {
      // Without a picture there is a field more, and the brush is used.
      if (f.count() < 20)
        return record(Kind::bitBlt, {0, 0, 0, 0, f.at(8), f.at(7), f.at(6), f.at(5), f.wide(0)},
                      std::string(56, '\0'));
      // Nothing is stretched here, so fields 4 and 5 give the size of both source and goal.
      return drawPicture(f.from(8), f.wide(0), {f.at(3), f.at(2), f.at(5), f.at(4)},
                         {f.at(7), f.at(6), f.at(5), f.at(4)});
    }
    case Call::dibToStretchedBox:
      return drawPicture(f.from(10), f.wide(0), {f.at(5), f.at(4), f.at(3), f.at(2)},
                         {f.at(9), f.at(8), f.at(7), f.at(6)});
    case Call::stretchDib:
      // As dibToStretchedBox, but with one field more behind the operation, which moves all the
      // others by one.
      return drawPicture(f.from(11), f.wide(0), {f.at(6), f.at(5), f.at(4), f.at(3)},
                         {f.at(10), f.at(9), f.at(8), f.at(7)});
    case Call::dibToDevice:
      // This record has no operation of its own, so the plain copy is used.
      return drawPicture(f.from(9), 0x00CC0020, {f.at(4), f.at(3), f.at(6), f.at(5)},
                         {f.at(8), f.at(7), f.at(6), f.at(5)});
  }
}

std::string Converter::convert(std::string_view file) {
  double perInch = 0;
  if (numberAt<std::uint32_t>(file, 0) == sizedStart) {
    const Call16 head(file.substr(0, sizedHeader));
    // The corners may come in either order, hence the smaller one and the absolute differences.
    left_ = std::min(head.at(3), head.at(5));
    top_ = std::min(head.at(4), head.at(6));
    width_ = std::abs(head.at(5) - head.at(3));
    height_ = std::abs(head.at(6) - head.at(4));
    // At least 1, because it is a divisor below, and 0 there means that it is not known.
    perInch = std::max(std::uint16_t(head.at(7)), std::uint16_t(1));
    // From here on both kinds of file begin with the ordinary header.
    file.remove_prefix(sizedHeader);
  }
  // Calls `take` for each record up to the end record, and returns true only if that was reached.
  // Sizes count in units of two bytes. One below 6 bytes could keep the loop from moving on, and
  // one past the file's end would read outside, so both stop it.
  const auto forEach = [&](auto&& take) {
    for (std::size_t at = header; at + 6 <= file.size();) {
      const std::size_t size = 2 * std::size_t(numberAt<std::uint32_t>(file, at));
      const auto call = static_cast<Call>(numberAt<std::uint16_t>(file, at + 4));
      if (size < 6 || size > file.size() - at) return false;
      take(call, Call16(file.substr(at + 6, size - 6)));
      if (call == Call::end) return true;
      at += size;
    }
    return false;
  };
  // This first pass only looks for a size and writes no records, as the header has to come before
  // them.
  if (width_ <= 0 || height_ <= 0) {
    // The first window that the file looks through.
    forEach([&](Call call, const Call16& f) {
      if (call != Call::setWindowExtent || width_ != 0) return;
      width_ = f.at(1);
      height_ = f.at(0);
    });
  }
  // A window may have negative sides, which mirror the drawing; the size of the page needs them
  // positive, and at least 1.
  const double width = std::max(std::abs(width_), 1.0), height = std::max(std::abs(height_), 1.0);
  constexpr double usualInches = 6, millimetresPerInch = 25.4;
  // Without a scale the longer side becomes 6 inches.
  if (perInch == 0) perInch = std::max(width, height) / usualInches;
  // At 1440 units an inch, a side of 1440 is 25.4 mm and so 2540 pixels. The limits keep damaged
  // sizes within range.
  const auto pixels = [&](double side) {
    return std::clamp(std::lround(side / perInch * millimetresPerInch * perMillimetre), 1l,
                      1'000'000l);
  };
  const std::int64_t across = pixels(width), down = pixels(height);
  constexpr int screen = 300;
  // The bounds count in pixels and the frame in hundredths of a millimetre. With 100 pixels in a
  // millimetre the two are equal, which is why the same numbers stand twice; perMillimetre cannot
  // change alone.
  record(Kind::header, {0,
                        0,
                        across,
                        down,
                        0,
                        0,
                        across,
                        down,
                        0x464D4520,
                        0x10000,
                        0,
                        0,
                        0,
                        0,
                        0,
                        0,
                        screen * perMillimetre,
                        screen * perMillimetre,
                        screen,
                        screen});
  constexpr int anisotropic = 8;
  // The mode has to come first, since extents count only in modes that let the file choose its
  // scales.
  record(Kind::setMapMode, {anisotropic});
  record(Kind::setViewportExtent, {across, down});
  // A window to start with, until the file sets its own.
  setWindow();
  const bool isWhole = forEach([&](Call call, const Call16& f) { take(call, f); });
  // A file that breaks off keeps the records read so far, but gets no end record.
  if (isWhole) record(Kind::end, {0, 0, 0});
  return std::move(records_);
}

}  // namespace

bool isWindowsMetafile(std::string_view file) {
  // Room for the header and one record of the smallest size.
  if (file.size() < header + 6) return false;
  if (numberAt<std::uint32_t>(file, 0) == sizedStart) return file.size() > sizedHeader + header;
  // Ordinary files have no mark of their own, so several fields must agree: the kind, a header of
  // 9 units of two bytes, and one of two versions.
  const auto kind = numberAt<std::uint16_t>(file, 0), version = numberAt<std::uint16_t>(file, 4);
  return (kind == 1 || kind == 2) && numberAt<std::uint16_t>(file, 2) == header / 2 &&
         (version == 0x100 || version == 0x300);
}

std::string enhanced(std::string_view file) {
  // A Converter holds the state of one file, so each gets a new one.
  return Converter().convert(file);
}

}  // namespace foreign::emf
