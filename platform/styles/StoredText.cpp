/*
 * Writes text attributes and formats as numbered fields and reads them back. The public functions
 * let a visitor go over the fields; for each it gets the field and an accessor to its value.
 * numberOf gives the stored number, and the type of the value picks the overload of Write or Read
 * that codes it. Attribute records store what their set names, whole formats what differs from a
 * new one. Damage is reported only through the reader, which is made to fail, so callers have to
 * ask it afterwards.
 */
#include "styles/StoredText.h"

#include <algorithm>
#include <array>
#include <type_traits>

#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "text/EachField.h"

namespace styles {
namespace {

using fills::readInside;
using fills::readRow;
using fills::writeRow;
using text::Field;

using Numbers = std::initializer_list<std::int64_t>;

// The number by which a field is stored. One that was ever written keeps its meaning for good. Of
// fields for each script the next two numbers belong to the other scripts.
std::uint32_t numberOf(Field field) {
  constexpr std::pair<Field, std::uint32_t> ofScripts[] = {
      {Field::family, 1},     {Field::size, 4},       {Field::weight, 7},
      {Field::slant, 10},     {Field::underline, 13}, {Field::overline, 16},
      {Field::strikeout, 19}, {Field::elevation, 22}, {Field::capitals, 25},
  };
  constexpr std::pair<Field, std::uint32_t> others[] = {
      {Field::language, 30},
      {Field::fill, 31},
      {Field::outline, 32},
      {Field::kerning, 33},
      {Field::horizontalShift, 34},
      {Field::verticalShift, 35},
      {Field::angle, 36},
      {Field::link, 37},
      {Field::mergeField, 38},
      {Field::alignment, 50},
      {Field::direction, 51},
      {Field::characterSpacing, 52},
      {Field::wordSpacing, 53},
      {Field::spacingUnit, 54},
      {Field::lineSpacing, 55},
      {Field::spaceBefore, 56},
      {Field::spaceAfter, 57},
      {Field::largestCharacterSpacing, 58},
      {Field::smallestWordSpacing, 59},
      {Field::largestWordSpacing, 60},
      {Field::bulletIndent, 61},
      {Field::rightIndent, 62},
      {Field::firstIndent, 63},
      {Field::leftIndent, 64},
      {Field::hyphenation, 65},
      {Field::tabs, 66},
      {Field::bullet, 67},
      {Field::dropCap, 68},
      {Field::style, 69},
      {Field::columns, 80},
      {Field::verticalAlignment, 81},
      {Field::verticalWriting, 82},
      {Field::lineBreakRules, 83},
  };
  // A field of a script is found by its distance from the first of its group, so the enumerators
  // of a group must stand next to each other. With size at 4, the East Asian size is at distance 1
  // and gets 5, the right-to-left one gets 6.
  for (const auto& [first, number] : ofScripts) {
    const int group = int(field) - int(first);
    if (group >= 0 && group < text::scriptGroups) return number + group;
  }
  const auto place = std::ranges::find(others, field, &std::pair<Field, std::uint32_t>::first);
  return place == std::end(others) ? 0 : place->second;
}

// The last value of each enumeration that is stored.
constexpr int lastOf(text::LineKind) {
  // Read takes this as the upper bound of the stored number. When an enumeration grows at its end,
  // its new last value has to be named here.
  return int(text::LineKind::doubledWords);
}
constexpr int lastOf(text::Elevation) {
  return int(text::Elevation::subscript);
}
constexpr int lastOf(text::Capitals) {
  return int(text::Capitals::all);
}
constexpr int lastOf(text::Alignment) {
  return int(text::Alignment::forced);
}
constexpr int lastOf(text::SpacingUnit) {
  return int(text::SpacingUnit::typeSize);
}
constexpr int lastOf(text::VerticalAlignment) {
  return int(text::VerticalAlignment::full);
}

// The order is part of the format: rules are stored without the name of their language and told
// apart by position alone.
constexpr const char* ruledLanguages[] = {"zh-CN", "zh-TW", "ja", "ko"};
static_assert(std::size(ruledLanguages) == text::LineBreakRules::languages);

// Writes one value under one field number. Each overload has its counterpart in Read, which
// expects the numbers in the same order.
struct Write {
  wire::Writer& out;
  std::uint32_t field;

  void operator()(const std::string& value) const { out.text(field, value); }
  template <class Value>
  requires(std::is_enum_v<Value> || std::is_integral_v<Value>) void operator()(Value value) const {
    out.integer(field, static_cast<std::int64_t>(value));
  }
  void operator()(const std::shared_ptr<const fills::Fill>& fill) const {
    // A null pointer writes no field at all, so after reading the value is as in a new record.
    if (fill) fills::write(out, field, *fill);
  }
  void operator()(const std::shared_ptr<const fills::Outline>& outline) const {
    if (outline) fills::write(out, field, *outline);
  }
  void operator()(const text::Hyphenation& h) const {
    writeRow(out, field,
             Numbers{h.isOn, h.breaksCapitalised, h.shortestWord, h.lettersBefore, h.lettersAfter,
                     h.zone});
  }
  void operator()(const text::Tabs& tabs) const {
    out.message(field, [&] {
      out.bare(tabs.leader);
      out.bare(tabs.leaderSpacing);
      for (const text::TabStop& stop : tabs.stops) {
        out.bare(stop.position);
        // Two values share one number: the low two bits hold the alignment, 8 the leader.
        // Alignment 2 with a leader is written as 10, from which Read gets 10 & 3 = 2 and a bit of
        // 8 that is set.
        out.bare(int(stop.alignment) | (stop.hasLeader ? 8 : 0));
      }
    });
  }
  void operator()(const text::Bullet& b) const {
    out.message(field, [&] {
      out.text(1, b.family);
      writeRow(out, 2,
               Numbers{b.isOn, b.style.weight, b.style.italic, b.character, b.size, b.shift});
    });
  }
  void operator()(const text::DropCap& d) const {
    writeRow(out, field, Numbers{d.isOn, d.isHanging, d.lines, d.distance});
  }
  void operator()(const text::Columns& columns) const {
    out.message(field, [&] {
      out.bare(columns.areEqual);
      for (const auto& column : columns.columns) out.bare(column.width), out.bare(column.gutter);
    });
  }
  void operator()(const std::shared_ptr<const text::LineBreakRules>& rules) const {
    if (!rules) return;
    out.message(field, [&] {
      for (const char* language : ruledLanguages) {
        const auto& characters = *rules->of(language);
        // Written even if all three rows are empty, since leaving a language out would shift those
        // after it.
        out.message(1, [&] {
          writeRow(out, 1, characters.notAtStart);
          writeRow(out, 2, characters.notAtEnd);
          writeRow(out, 3, characters.hanging);
        });
      }
    });
  }
};

struct Read {
  wire::Reader& in;

  void operator()(std::string& value) const { value = in.text(); }
  // bool would match the template for integers as well; an overload that is no template wins over
  // it. Any number but 0 is true.
  void operator()(bool& value) const { value = in.integer() != 0; }
  template <class Value>
  requires std::is_enum_v<Value>
  void operator()(Value& value) const { value = Value(in.integerBetween(0, lastOf(value))); }
  template <class Value>
  requires(std::is_integral_v<Value>) void operator()(Value& value) const {
    value = in.integer<Value>();
  }
  void operator()(std::shared_ptr<const fills::Fill>& fill) const { share(fill); }
  void operator()(std::shared_ptr<const fills::Outline>& outline) const { share(outline); }
  void operator()(text::Hyphenation& h) const {
    const auto n = numbers<6>();
    h = {n[0] != 0, n[1] != 0, n[2], n[3], n[4], n[5]};
  }
  void operator()(text::Tabs& tabs) const {
    const auto all = numbers(2 + 2 * text::Tabs::mostStops);
    // After the leader and its spacing come pairs, so the count is even and at least 2: two stops
    // make 6 numbers. 0x10FFFF is the last code point of Unicode.
    if (all.size() < 2 || all.size() % 2 != 0 || all[0] < 0 || all[0] > 0x10FFFF) return in.fail();
    tabs = {};
    tabs.leader = char32_t(all[0]);
    tabs.leaderSpacing = all[1];
    for (std::size_t i = 2; i < all.size(); i += 2) {
      tabs.stops.push_back({all[i], text::TabAlignment(all[i + 1] & 3), (all[i + 1] & 8) != 0});
    }
    // The stops have to come in order of their positions; equal positions pass.
    if (!std::ranges::is_sorted(tabs.stops, {}, &text::TabStop::position)) in.fail();
  }
  void operator()(text::Bullet& b) const {
    readInside(in, [&](wire::Reader& part) {
      if (part.field() == 1) b.family = part.text();
      if (part.field() != 2) return;
      const auto n = Read{part}.numbers<6>();
      if (n[3] < 0 || n[3] > 0x10FFFF) return part.fail();
      b.isOn = n[0] != 0;
      b.style = {n[1], n[2] != 0};
      b.character = char32_t(n[3]);
      b.size = n[4];
      b.shift = n[5];
    });
  }
  void operator()(text::DropCap& d) const {
    const auto n = numbers<4>();
    d = {n[0] != 0, n[1] != 0, n[2], n[3]};
  }
  void operator()(text::Columns& columns) const {
    const auto all = numbers(1 + 2 * text::Columns::most);
    // One flag and then pairs of width and gutter: three columns make 7 numbers. An empty row has
    // an even count and fails here, before all[0] is read.
    if (all.size() % 2 != 1) return in.fail();
    columns = {};
    columns.areEqual = all[0] != 0;
    for (std::size_t i = 1; i < all.size(); i += 2) columns.columns.push_back({all[i], all[i + 1]});
  }
  void operator()(std::shared_ptr<const text::LineBreakRules>& rules) const {
    auto read = std::make_shared<text::LineBreakRules>();
    std::size_t language = 0;
    readInside(in, [&](wire::Reader& one) {
      // Languages beyond the known ones are skipped. If there are fewer, the rest stay as in new
      // rules.
      if (one.field() != 1 || language == std::size(ruledLanguages)) return;
      auto& characters = *read->of(ruledLanguages[language++]);
      readInside(one, [&](wire::Reader& part) {
        std::u32string* const places[] = {&characters.notAtStart, &characters.notAtEnd,
                                          &characters.hanging};
        if (part.field() > std::size(places)) return;
        readRow(part, [&](std::int64_t c) {
          if (c < 0 || c > 0x10FFFF) return part.fail();
          *places[part.field() - 1] += char32_t(c);
        });
      });
    });
    rules = std::move(read);
  }

 private:
  template <class Value>
  void share(std::shared_ptr<const Value>& value) const {
    // Filled while it is still its own, and shared as const only afterwards.
    auto read = std::make_shared<Value>();
    fills::read(in, *read);
    value = std::move(read);
  }

  /// A row of numbers of 32 bits, at most so many.
  std::vector<std::int32_t> numbers(std::size_t most) const {
    std::vector<std::int32_t> all;
    readRow(in, [&](std::int64_t number) {
      // One number too many fails the reader, and so does one that 32 bits cannot hold, such as
      // 2147483648.
      if (number != std::int32_t(number) || all.size() == most) return in.fail();
      all.push_back(std::int32_t(number));
    });
    return all;
  }
  template <std::size_t count>
  std::array<std::int32_t, count> numbers() const {
    const auto all = numbers(count);
    // A row that is too short leaves zeros at the end. One that is too long has already failed and
    // is cut to the count, so the copy fits.
    std::array<std::int32_t, count> row{};
    std::ranges::copy(all, row.begin());
    return row;
  }
};

// Texts are laid out within these limits, whatever they say.
void limitTypes(text::CharacterFormat& format) {
  for (text::Type& type : format.types) {
    type.size = std::clamp(type.size, text::smallestSize, text::largestSize);
    // A stored weight of 1000 becomes 900, and one of 0 becomes 100.
    type.style.weight = std::clamp(type.style.weight, 100, 900);
  }
}

// Stores only what differs from a new Format. readFormat starts from a new one too, so a changed
// default in Format also changes what bytes already written mean.
template <class Format, class Visit>
void writeChanged(wire::Writer& out, std::uint32_t field, const Format& format, Visit each) {
  const Format plain;
  out.message(field, [&] {
    each([&](Field f, auto access) {
      if (!text::isSame(access(format), access(plain))) Write{out, numberOf(f)}(access(format));
    });
    out.kept(format.unknown);
  });
}

// Offers each stored field to all known ones and compares the numbers. What none of them claims is
// kept as it came, and writeChanged puts it out again.
template <class Format, class Visit>
void readFormat(wire::Reader& in, Format& format, Visit each) {
  format = {};
  readInside(in, [&](wire::Reader& value) {
    bool isKnown = false;
    each([&](Field f, auto access) {
      if (numberOf(f) != value.field()) return;
      Read{value}(access(format));
      isKnown = true;
    });
    if (!isKnown) value.keep(format.unknown);
  });
}

}  // namespace

void write(wire::Writer& out, std::uint32_t field, const TXT_Attributes& attributes,
           const std::string& unknown) {
  out.message(field, [&] {
    text::eachField([&](Field f, auto access) {
      // The set decides, not the value: an attribute that is set to its default is written all the
      // same, unlike in a whole format.
      if (attributes.has(f)) Write{out, numberOf(f)}(access(attributes));
    });
    out.kept(unknown);
  });
}

// The record is cleared first, but `unknown` is not. Without a place for them, unknown fields are
// dropped.
void read(wire::Reader& in, TXT_Attributes& attributes, std::string* unknown) {
  attributes = {};
  readInside(in, [&](wire::Reader& value) {
    bool isKnown = false;
    text::eachField([&](Field f, auto access) {
      if (numberOf(f) != value.field()) return;
      Read{value}(access(attributes));
      // Being stored is what makes an attribute set, whatever its value. A style overrides its
      // base in just these fields.
      attributes.set.add(f);
      isKnown = true;
    });
    if (!isKnown && unknown) value.keep(*unknown);
  });
  // Also limits types that were not stored, without adding them to the set.
  limitTypes(attributes.character);
}

void write(wire::Writer& out, std::uint32_t field, const text::CharacterFormat& format) {
  writeChanged(out, field, format, [](auto visit) { text::eachCharacterField(visit); });
}

void write(wire::Writer& out, std::uint32_t field, const text::ParagraphFormat& format) {
  writeChanged(out, field, format, [](auto visit) { text::eachParagraphField(visit); });
}

void read(wire::Reader& in, text::CharacterFormat& format) {
  readFormat(in, format, [](auto visit) { text::eachCharacterField(visit); });
  limitTypes(format);
}

void read(wire::Reader& in, text::ParagraphFormat& format) {
  readFormat(in, format, [](auto visit) { text::eachParagraphField(visit); });
}

}  // namespace styles
