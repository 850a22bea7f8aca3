/*
 * Builds a new TrueType file from an existing face and one drawn character. withCharacter() copies
 * the tables, turns the shape into contours and those into a glyph record, and appends it as the
 * last glyph, so that the old glyphs keep their numbers. The tables that count or list glyphs must
 * then agree on one more, which is why places, widths, limits and the character map are changed
 * together. takesCharacters() and freeCode() answer questions beforehand, but withCharacter()
 * makes its own checks and returns a failure when the font or shape does not fit.
 */
#include "fonts/AddedCharacter.h"

#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <map>
#include <memory>

#include "base/Strings.h"
#include "base/Text.h"
#include "fonts/Characters.h"
#include "geometry/Hits.h"
#include "geometry/Segment.h"
#include "geometry/Subpaths.h"
#include "names/texts/characters.h"

namespace fonts {

namespace {

// Unicode's private use area in the first 65536 codes, so a code from here also fits the older
// form of the character map.
constexpr char32_t firstFree = 0xE000;
constexpr char32_t lastFree = 0xF8FF;

using Blob = std::unique_ptr<hb_blob_t, decltype(&hb_blob_destroy)>;

/// Numbers of a font's tables: the higher byte comes first.
class Bytes {
 public:
  Bytes() = default;
  explicit Bytes(std::string bytes) : bytes_(std::move(bytes)) {}

  std::size_t size() const { return bytes_.size(); }
  const std::string& string() const { return bytes_; }

  /// 0 behind the end.
  unsigned at(std::size_t place, int count = 2) const {
    unsigned number = 0;
    for (int i = 0; i < count; ++i) {
      const std::size_t byte = place + std::size_t(i);
      // Without the cast a byte from 0x80 on could be negative and fill the higher bits with ones.
      number = number << 8 | (byte < bytes_.size() ? std::uint8_t(bytes_[byte]) : 0U);
    }
    return number;
  }
  void put(std::size_t place, unsigned number, int count = 2) {
    // A number that does not fit wholly is not written at all. withCharacter() relies on this when
    // there is no OS/2 table to change.
    if (place + std::size_t(count) > bytes_.size()) return;
    // Starts with the lowest byte at the last place. Higher bits are cut off, so a negative number
    // passed as unsigned comes out in two's complement: -1 in two bytes is FF FF.
    for (int i = count; i-- > 0; number >>= 8) bytes_[place + std::size_t(i)] = char(number & 0xFF);
  }
  Bytes& add(unsigned number, int count = 2) {
    bytes_.resize(bytes_.size() + std::size_t(count));
    put(bytes_.size() - std::size_t(count), number, count);
    return *this;
  }
  void add(const std::string& more) { bytes_ += more; }
  void cut(std::size_t size) { bytes_.resize(size); }

 private:
  std::string bytes_;
};

Bytes tableOf(hb_face_t* face, hb_tag_t tag) {
  // A table the font does not have comes as an empty blob, and so as empty Bytes.
  const Blob blob(hb_face_reference_table(face, tag), &hb_blob_destroy);
  unsigned length = 0;
  const char* const data = hb_blob_get_data(blob.get(), &length);
  return Bytes(std::string(data ? data : "", length));
}

// The shape

struct Corner {
  int x = 0;
  int y = 0;
  bool isOnLine = true;
};
using Contour = std::vector<Corner>;

/// TrueType knows curves with one control point alone: each of ours becomes some of those.
void addCurve(const geometry::Segment& segment, double scale, Contour& contour) {
  const auto corner = [&](RealPoint point, bool isOnLine) {
    return Corner{int(std::lround(point.x * scale)), int(std::lround(point.y * scale)), isOnLine};
  };
  // Only the end is added, here as for curves: the start is the end of the segment before, or of
  // the last one in a closed contour.
  if (segment.isLine) return contour.push_back(corner(segment.at(1), true));
  constexpr double exact = 0.3;
  const RealPoint bend = segment.end - segment.control2 * 3 + segment.control1 * 3 - segment.start;
  // The greatest distance between the cubic curve and one quadratic curve in its place, in font
  // units. It falls with the cube of the number of parts, hence the cube root: a scaled bend of
  // 100 gives about 4.8, and 4.8 / 0.3 has the cube root 2.5, so 3 parts.
  const double error = length(bend) * scale * std::sqrt(3.0) / 36;
  const int parts = std::clamp(int(std::ceil(std::cbrt(error / exact))), 1, 16);
  for (int i = 0; i < parts; ++i) {
    const geometry::Segment part = segment.part(double(i) / parts, double(i + 1) / parts);
    // The quadratic curve with this control point has the same middle as the cubic one. If the
    // part is a raised quadratic curve, this gives back its control point exactly.
    const RealPoint control = ((part.control1 + part.control2) * 3 - part.start - part.end) * 0.25;
    contour.push_back(corner(control, false));
    contour.push_back(corner(part.end, true));
  }
}

// Twice the signed area inside the corners, control points included. With y upwards it is positive
// for counterclockwise: the square (0,0), (1,0), (1,1), (0,1) gives 2.
double turning(const Contour& contour) {
  double area = 0;
  for (std::size_t i = 0; i < contour.size(); ++i) {
    const Corner& a = contour[i];
    const Corner& b = contour[(i + 1) % contour.size()];
    area += double(a.x) * b.y - double(b.x) * a.y;
  }
  return area;
}

/// Outer lines run clockwise and those of holes the other way.
std::vector<Contour> contoursOf(const geometry::Path& shape, double scale) {
  // A glyph's contours are closed by definition, so open lines have to be closed before they are
  // split up.
  const geometry::Path path = geometry::allClosed(shape);
  std::vector<geometry::Path> parts;
  for (const geometry::Subpath& subpath : geometry::subpathsOf(path))
    parts.push_back(geometry::extracted(path, subpath));
  std::vector<Contour> contours;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    Contour contour;
    for (const geometry::SegmentPlace place : geometry::segmentsOf(parts[i]))
      addCurve(place.segment(), scale, contour);
    const auto isSame = [](const Corner& a, const Corner& b) {
      return a.x == b.x && a.y == b.y && a.isOnLine == b.isOnLine;
    };
    // Rounding to whole units can put neighbours on the same spot. What then has fewer than three
    // corners encloses nothing and is left out.
    contour.erase(std::unique(contour.begin(), contour.end(), isSame), contour.end());
    if (contour.size() < 3) continue;
    // Counts the other parts that hold this one's first point. Even means an outer line, odd a
    // hole: in a ring the outside has 0 and the inside 1, and a dot within the hole has 2 and is
    // an outer line again.
    int around = 0;
    for (std::size_t k = 0; k < parts.size(); ++k) {
      if (k != i && geometry::isInFill(parts[k], RealPoint(parts[i].points.front()))) ++around;
    }
    // Reversing keeps each control point between its two neighbours, so only the direction
    // changes.
    if ((turning(contour) > 0) == (around % 2 == 0)) std::ranges::reverse(contour);
    contours.push_back(std::move(contour));
  }
  return contours;
}

// Beside the record itself, what other tables need to know: the left edge for the widths, and the
// counts for the limits in maxp.
struct Glyph {
  Bytes bytes;
  int left = 0;
  int points = 0;
  int contours = 0;
};

Glyph glyphOf(const std::vector<Contour>& contours) {
  Glyph glyph;
  // Turned inside out, so that the first corner replaces all four. The contours must not be empty,
  // which withCharacter() checks before.
  int left = 0x7FFF, bottom = 0x7FFF, right = -0x7FFF, top = -0x7FFF;
  for (const Contour& contour : contours) {
    for (const Corner& corner : contour) {
      left = std::min(left, corner.x);
      right = std::max(right, corner.x);
      bottom = std::min(bottom, corner.y);
      top = std::max(top, corner.y);
    }
  }
  Bytes& bytes = glyph.bytes;
  bytes.add(unsigned(contours.size()));
  for (const int edge : {left, bottom, right, top}) bytes.add(unsigned(edge));
  for (const Contour& contour : contours) {
    glyph.points += int(contour.size());
    // The number of each contour's last point, counted through the glyph: contours of 4 and 3
    // corners give 3 and 6.
    bytes.add(unsigned(glyph.points - 1));
  }
  bytes.add(0);  // no instructions
  for (const Contour& contour : contours) {
    // Only the bit for a point on the line is set. As the bits for short or repeated values stay
    // clear, each difference below must take two bytes.
    for (const Corner& corner : contour) bytes.add(corner.isOnLine ? 1 : 0, 1);
  }
  for (int Corner::*const axis : {&Corner::x, &Corner::y}) {
    // Starts at 0 for each axis but not for each contour: the first corner of a contour is told
    // from the last one of the contour before.
    int before = 0;
    for (const Contour& contour : contours) {
      for (const Corner& corner : contour) {
        bytes.add(unsigned(corner.*axis - before));
        before = corner.*axis;
      }
    }
  }
  while (bytes.size() % 4 != 0) bytes.add(0, 1);
  glyph.left = left;
  glyph.contours = int(contours.size());
  return glyph;
}

// Which character has which glyph

/// Codes that follow each other with glyphs that do.
struct Stretch {
  unsigned first = 0;
  unsigned last = 0;
  unsigned glyph = 0;
};

// Needs the codes in rising order, as the map gives them, since readers search both forms by
// halving.
Bytes characterMap(const std::map<unsigned, unsigned>& glyphs) {
  std::vector<Stretch> all;
  for (const auto& [code, glyph] : glyphs) {
    // Codes 65, 66, 67 with glyphs 5, 6, 7 become one stretch. One never runs across 0x10000, so
    // that each belongs to the older form wholly or not at all.
    if (!all.empty() && code == all.back().last + 1 && code != 0x10000 &&
        glyph == all.back().glyph + code - all.back().first) {
      all.back().last = code;
    } else {
      all.push_back({code, code, glyph});
    }
  }
  std::vector<Stretch> small;
  std::ranges::copy_if(all, std::back_inserter(small),
                       [](const Stretch& each) { return each.last < 0xFFFF; });
  // The older form has to end with a stretch for 0xFFFF.
  small.push_back({0xFFFF, 0xFFFF, 0});
  // The older form counts its own length in 16 bits; what cannot is read from the newer one.
  constexpr std::size_t most = 8'000;
  // At 8000 stretches the length is 16 + 8 * 8000 = 64016, still below 65536.
  const bool hasOlder = small.size() <= most;

  Bytes older;
  const unsigned count = unsigned(small.size());
  // Values for the readers' search, from the greatest power of two that is not above the count.
  // For 5 stretches it is 4, and the fields are 10, 8, 2 and 2.
  const unsigned power = std::bit_floor(count);
  older.add(4).add(16 + 8 * count).add(0).add(2 * count).add(2 * power);
  older.add(unsigned(std::countr_zero(power))).add(2 * (count - power));
  for (const Stretch& each : small) older.add(each.last);
  older.add(0);
  for (const Stretch& each : small) older.add(each.first);
  // A difference that readers add to the code, modulo 65536. For 0xE000 and glyph 300 it is
  // 0x212C, and the sum 0x1012C is cut to 0x12C, which is 300. The last stretch has 1, which takes
  // 0xFFFF to glyph 0.
  for (const Stretch& each : small) older.add(each.first == 0xFFFF ? 1 : each.glyph - each.first);
  // Zero says that the glyph follows from the difference alone, without a list of glyphs.
  for (std::size_t i = 0; i < small.size(); ++i) older.add(0);

  Bytes newer;
  newer.add(12).add(0).add(unsigned(16 + 12 * all.size()), 4).add(0, 4);
  newer.add(unsigned(all.size()), 4);
  for (const Stretch& each : all) newer.add(each.first, 4).add(each.last, 4).add(each.glyph, 4);

  Bytes table;
  const unsigned tables = hasOlder ? 2 : 1;
  // The forms begin behind the header and 8 bytes for each: at 20 when there are two, at 12 when
  // there is one.
  unsigned place = 4 + 8 * tables;
  table.add(0).add(tables);
  if (hasOlder) {
    table.add(3).add(1).add(place, 4);
    place += unsigned(older.size());
  }
  table.add(3).add(10).add(place, 4);
  if (hasOlder) table.add(older.string());
  table.add(newer.string());
  return table;
}

// Names

Bytes namesOf(hb_face_t* face, const std::string& family) {
  std::string compact;
  for (const char c : family) {
    // The PostScript name may have neither spaces, brackets, slashes, percent signs nor letters
    // beyond ASCII: "My Font (2)" becomes "MyFont2".
    if (c > ' ' && c < 0x7F && std::string_view("[](){}<>/%").find(c) == std::string_view::npos)
      compact += c;
  }
  std::map<unsigned, std::string> names{{1, family}, {2, "Regular"},     {3, family + " 1.0"},
                                        {4, family}, {5, "Version 1.0"}, {6, compact}};
  // Whose work it is, and what one may do with it.
  for (const unsigned kept : {0U, 7U, 8U, 9U, 11U, 12U, 13U, 14U}) {
    const hb_language_t english = hb_language_from_string("en", -1);
    // The first call only measures, without the closing zero, for which one more is added. The
    // second one sets the length to what it has written.
    unsigned length = hb_ot_name_get_utf8(face, kept, english, nullptr, nullptr) + 1;
    std::string name(length, '\0');
    hb_ot_name_get_utf8(face, kept, english, &length, name.data());
    name.resize(length);
    // A text the font does not have gets no record.
    if (!name.empty()) names[kept] = name;
  }
  Bytes records, letters;
  for (const auto& [id, name] : names) {
    const std::u16string units = toUtf16(name);
    // Windows, Unicode, American English. Length and place are counted in bytes, the place from
    // the start of the letters. Records must come in the order of their numbers, which the map
    // ensures.
    records.add(3).add(1).add(0x409).add(id).add(unsigned(units.size() * 2));
    records.add(unsigned(letters.size()));
    for (const char16_t unit : units) letters.add(unit);
  }
  Bytes table;
  table.add(0).add(unsigned(names.size())).add(unsigned(6 + records.size()));
  table.add(records.string());
  table.add(letters.string());
  return table;
}

/// Tables that tell something of each glyph, of which there is one more now, or of other weights of
/// the same font.
bool isDropped(hb_tag_t tag) {
  // Copied as they are, those with an entry for each glyph would be one short, and a signature
  // would no longer match the changed file.
  constexpr hb_tag_t all[] = {
      HB_TAG('g', 'v', 'a', 'r'), HB_TAG('f', 'v', 'a', 'r'), HB_TAG('a', 'v', 'a', 'r'),
      HB_TAG('c', 'v', 'a', 'r'), HB_TAG('H', 'V', 'A', 'R'), HB_TAG('V', 'V', 'A', 'R'),
      HB_TAG('M', 'V', 'A', 'R'), HB_TAG('S', 'T', 'A', 'T'), HB_TAG('D', 'S', 'I', 'G'),
      HB_TAG('h', 'd', 'm', 'x'), HB_TAG('L', 'T', 'S', 'H'), HB_TAG('V', 'D', 'M', 'X'),
      HB_TAG('v', 'm', 't', 'x'), HB_TAG('v', 'h', 'e', 'a'), HB_TAG('P', 'C', 'L', 'T')};
  return std::ranges::count(all, tag) > 0;
}

}  // namespace

bool takesCharacters(const Face& face) {
  // The length is given because the text begins with a zero byte: without it the view would be
  // empty, and each file would start with it.
  constexpr std::string_view trueType("\0\1\0\0", 4);
  return face.embedding() != Embedding::forbidden && face.index() >> 16 == 0 &&
         std::string_view(face.data().data(), face.data().size()).starts_with(trueType);
}

char32_t freeCode(const Face& face) {
  for (char32_t code = firstFree; code <= lastFree; ++code) {
    if (!face.has(code)) return code;
  }
  // Stands for no free code, since 0 lies outside the range.
  return 0;
}

Outcome<std::string> withCharacter(const Face& face, const AddedCharacter& character,
                                   const std::string& family) {
  // Belongs to the font, so it is not destroyed here.
  hb_face_t* const from = hb_font_get_face(face.shaper());
  if (face.embedding() == Embedding::forbidden)
    return Result::failure(filled(loadString(texts::fontForbidsChanges), {face.family()}));
  Bytes head = tableOf(from, HB_TAG('h', 'e', 'a', 'd'));
  Bytes maximum = tableOf(from, HB_TAG('m', 'a', 'x', 'p'));
  Bytes across = tableOf(from, HB_TAG('h', 'h', 'e', 'a'));
  Bytes widths = tableOf(from, HB_TAG('h', 'm', 't', 'x'));
  Bytes places = tableOf(from, HB_TAG('l', 'o', 'c', 'a'));
  Bytes glyphs = tableOf(from, HB_TAG('g', 'l', 'y', 'f'));
  const unsigned count = face.glyphCount();
  const bool hasLongPlaces = head.at(50) != 0;
  const std::size_t placeSize = hasLongPlaces ? 4 : 2;
  const unsigned wide = across.at(34);
  // Reads behind the end give 0 and writes there do nothing, so a table that is too short has to
  // be found here and not later. Places need one more entry than there are glyphs, and widths take
  // 4 bytes for the first ones and 2 for the others: 300 glyphs with 250 full entries need 1100.
  // The count stays below 0xFFFF because one more must still fit into 16 bits.
  const bool isSound = head.size() >= 54 && maximum.size() >= 32 && across.size() >= 36 &&
                       places.size() >= placeSize * (count + 1) && glyphs.size() > 0 && wide > 0 &&
                       wide <= count && widths.size() >= 4 * wide + 2 * (count - wide) &&
                       count < 0xFFFF && head.at(18) > 0 && face.index() >> 16 == 0;
  if (!isSound) return Result::failure(filled(loadString(texts::fontNotTrueType), {face.family()}));

  const double scale = double(head.at(18)) / em;
  const std::vector<Contour> contours = contoursOf(character.shape, scale);
  if (contours.empty()) return Result::failure(texts::fontShapeEmpty);
  const Glyph glyph = glyphOf(contours);

  // The glyph comes last. All places are written anew in the longer form, which has always room.
  Bytes longPlaces;
  for (unsigned i = 0; i <= count; ++i) {
    // The short form stores half of each place: 150 stands for byte 300.
    longPlaces.add(hasLongPlaces ? places.at(4 * i, 4) : places.at(2 * i) * 2, 4);
  }
  // Whatever lies behind the last glyph goes. If that ends at 1001, the table is filled up to
  // 1004, which becomes the end of the old glyph and the start of the new one; with 60 bytes the
  // final place is 1064.
  glyphs.cut(std::min<std::size_t>(glyphs.size(), longPlaces.at(4 * count, 4)));
  while (glyphs.size() % 4 != 0) glyphs.add(0, 1);
  longPlaces.put(4 * count, unsigned(glyphs.size()), 4);
  glyphs.add(glyph.bytes.string());
  longPlaces.add(unsigned(glyphs.size()), 4);
  head.put(50, 1);
  maximum.put(4, count + 1);
  maximum.put(6, std::max(maximum.at(6), unsigned(glyph.points)));
  maximum.put(8, std::max(maximum.at(8), unsigned(glyph.contours)));

  // Each glyph gets a width of its own.
  Bytes allWidths;
  // Glyphs behind the full entries share the last advance and store only their left edges. With
  // 250 full entries, that of glyph 252 is at 4 * 250 + 2 * 2 = 1004.
  const unsigned last = widths.at(4 * (wide - 1));
  for (unsigned i = 0; i < count; ++i) {
    allWidths.add(i < wide ? widths.at(4 * i) : last);
    allWidths.add(i < wide ? widths.at(4 * i + 2) : widths.at(4 * wide + 2 * (i - wide)));
  }
  const auto advance = unsigned(std::lround(character.advance * scale));
  allWidths.add(advance).add(unsigned(glyph.left));
  across.put(34, count + 1);
  across.put(10, std::max(across.at(10), advance));

  std::map<unsigned, unsigned> map;
  for (const char32_t code : charactersOf(face)) map[code] = face.glyph(code);
  // Glyphs are numbered from 0, so the old count is the new one's number. Set after the others, it
  // also takes over a code that was in use.
  map[character.code] = count;

  Bytes post = tableOf(from, HB_TAG('p', 'o', 's', 't'));
  if (post.size() >= 32) {
    // Without names of glyphs.
    post.cut(32);
    // This version of the table consists of the header alone, so no list of names has to grow with
    // the glyphs.
    post.put(0, 0x00030000, 4);
  }
  Bytes system = tableOf(from, HB_TAG('O', 'S', '/', '2'));
  // The field for the highest character has 16 bits; codes above that are told as 0xFFFF.
  system.put(66, std::min<unsigned>(std::max<unsigned>(system.at(66), character.code), 0xFFFF));

  std::map<hb_tag_t, std::string> tables;
  unsigned number = hb_face_get_table_tags(from, 0, nullptr, nullptr);
  std::vector<hb_tag_t> tags(number);
  hb_face_get_table_tags(from, 0, &number, tags.data());
  for (const hb_tag_t tag : tags) {
    // First the old tables, then the changed ones over them: the other way round the changes would
    // be lost.
    if (!isDropped(tag)) tables[tag] = tableOf(from, tag).string();
  }
  tables[HB_TAG('h', 'e', 'a', 'd')] = head.string();
  tables[HB_TAG('m', 'a', 'x', 'p')] = maximum.string();
  tables[HB_TAG('h', 'h', 'e', 'a')] = across.string();
  tables[HB_TAG('h', 'm', 't', 'x')] = allWidths.string();
  tables[HB_TAG('l', 'o', 'c', 'a')] = longPlaces.string();
  tables[HB_TAG('g', 'l', 'y', 'f')] = glyphs.string();
  tables[HB_TAG('c', 'm', 'a', 'p')] = characterMap(map).string();
  tables[HB_TAG('n', 'a', 'm', 'e')] = namesOf(from, family).string();
  if (post.size() > 0) tables[HB_TAG('p', 'o', 's', 't')] = post.string();
  if (system.size() > 0) tables[HB_TAG('O', 'S', '/', '2')] = system.string();

  const std::unique_ptr<hb_face_t, decltype(&hb_face_destroy)> builder(hb_face_builder_create(),
                                                                       &hb_face_destroy);
  for (const auto& [tag, bytes] : tables) {
    const Blob blob(hb_blob_create(bytes.data(), unsigned(bytes.size()), HB_MEMORY_MODE_DUPLICATE,
                                   nullptr, nullptr),
                    &hb_blob_destroy);
    // The builder keeps its own reference, so the blob may go at the end of the round.
    hb_face_builder_add_table(builder.get(), tag, blob.get());
  }
  const Blob file(hb_face_reference_blob(builder.get()), &hb_blob_destroy);
  unsigned length = 0;
  const char* const data = hb_blob_get_data(file.get(), &length);
  // An empty result means that no file could be built, and is turned away before its data is used.
  if (length == 0) return Result::failure(texts::fontShapeEmpty);
  return std::string(data, length);
}

}  // namespace fonts
