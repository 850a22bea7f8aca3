/*
 * Stores outlines, with the colours, paths, screens, arrowheads and wide lines inside them, as
 * numbered wire fields. Readers and writers come in pairs and nest: the outline's reader hands its
 * current field to the reader of the part. A failure deep inside is passed up to the outermost
 * reader, where outlineFrom turns it into an error. Fields may come in any order, so what depends
 * on several of them is checked or built after the last.
 */
#include "fills/Stored.h"
#include "fills/StoredParts.h"

#include "base/Strings.h"
#include "names/texts/fills.h"

namespace fills {
namespace {

using colour::Colour;
using colour::Model;

// Numbers of the fields. One that was ever written keeps its meaning for good.
enum OutlineField : std::uint32_t {
  kind = 1,
  flags,
  cap,
  join,
  width,
  outlineColour,
  nibStretch,
  nibAngle,
  dashes,
  dotLength,
  startArrow,
  endArrow,
  wideLine,
  screen,
  colourStyle,
  dashOffset,
  sharpestMitre
};

// Bits, so that one number holds them all: behindFill with overprints gives 1 + 4 = 5. The next
// free bit is 8.
enum Flag { behindFill = 1, scalesWithObject = 2, overprints = 4 };

// For 4, 1, 2 the pattern grows by an element of 1 each time; the 4 and the 2 are then set, the 1
// stays as it came. A length that set refuses fails. Where resize returns false the length is
// passed over without failing.
void readDashes(wire::Reader& in, DashPattern& pattern) {
  pattern = {};
  readRow(in, [&](std::int64_t length) {
    const int i = pattern.size();
    // New elements are 1 each, also where that brings a pattern above the greatest sum.
    if (pattern.resize(i + 1) && length != 1 && !pattern.set(i, int(length))) in.fail();
  });
}

// Of the numbers 1 to 8, just the four kinds named here pass. The value is returned even after a
// failure, so the caller has to look at the reader.
OutlineKind readKind(wire::Reader& in) {
  const auto kind = OutlineKind(in.integerBetween(1, 8));
  if (kind != OutlineKind::none && kind != OutlineKind::solid && kind != OutlineKind::dashed &&
      kind != OutlineKind::enhanced) {
    in.fail();
  }
  return kind;
}

template <class Value>
std::shared_ptr<const Value> readShared(wire::Reader& in) {
  auto value = std::make_shared<Value>();
  read(in, *value);
  return value;
}

}  // namespace

void write(wire::Writer& out, std::uint32_t field, const Colour& colour) {
  out.message(field, [&] {
    out.integer(1, int(colour.model()));
    if (colour.palette() != colour::noPalette) out.integer(2, colour.palette());
    // Zeros at the end are left out, as the reader starts from four zeros: 0, 50, 0, 0 goes out as
    // 0, 50. Four zeros leave out field 3 altogether.
    int used = 4;
    while (used > 0 && colour[used - 1] == 0) --used;
    if (used > 0) {
      out.message(3, [&] {
        for (int i = 0; i < used; ++i) out.bare(colour[i]);
      });
    }
    if (colour.model() == Model::ink && colour.ink()) {
      out.text(4, colour.ink()->name);
      write(out, 5, colour.ink()->look);
    }
  });
}

void read(wire::Reader& in, Colour& colour) {
  // Gathered first and built at the end, since the way to build the colour depends on model and
  // palette together.
  Model model = Model::none;
  std::uint16_t palette = colour::noPalette;
  std::array<std::int32_t, 4> components{};
  std::string ink;
  Colour look;
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case 1:
        model = Model(field.integer<std::uint16_t>());
        break;
      case 2:
        palette = field.integer<std::uint16_t>();
        break;
      case 3: {
        std::size_t i = 0;
        readRow(field, [&](std::int64_t value) {
          if (i == components.size() || value != std::int32_t(value)) return field.fail();
          components[i++] = std::int32_t(value);
        });
        break;
      }
      case 4:
        ink = field.text();
        break;
      case 5: {
        // How an ink looks is said in a plain model: an ink cannot look like another one.
        bool isPlain = true;
        // The first pass only looks; read then takes the same field from its start again. With
        // fields 4 and 5 ruled out, a look cannot hold another look, so read calls itself one
        // level deep at most, whatever the file says.
        readInside(field, [&](wire::Reader& part) {
          isPlain = isPlain && part.field() < 4 &&
                    (part.field() != 1 || Model(part.integer<std::uint16_t>()) != Model::ink);
        });
        if (!isPlain) return field.fail();
        read(field, look);
        break;
      }
    }
  });
  if (!in.ok()) {
    colour = {};
  } else if (model == Model::ink) {
    colour = Colour::ofInk(ink, look, components[1]).inPalette(palette);
  } else if (model != Model::none && colour::modelKeptByNumber(palette) == model) {
    // For a palette whose colours are kept by number, the first two components are all that is
    // needed, and the others are dropped.
    colour = Colour::ofPalette(palette, components[0], components[1]);
  } else {
    colour = Colour(model, components, palette);
  }
}

void write(wire::Writer& out, std::uint32_t field, const geometry::Path& path) {
  out.message(field, [&] {
    // Neighbours lie near each other: their distances take fewer bytes than their places.
    out.message(1, [&] {
      // The places 100, 200 and 103, 198 go out as 100, 200, 3, -2. The reader starts at 0, 0, so
      // this must too. Differences are taken in 64 bits: from -2,000,000,000 to 2,000,000,000 is
      // 4,000,000,000, too much for 32.
      Point last;
      for (const Point p : path.points) {
        out.bare(std::int64_t(p.x) - last.x);
        out.bare(std::int64_t(p.y) - last.y);
        last = p;
      }
    });
    out.text(2, {reinterpret_cast<const char*>(path.types.data()), path.types.size()});
  });
}

void read(wire::Reader& in, geometry::Path& path) {
  path = {};
  readInside(in, [&](wire::Reader& field) {
    if (field.field() == 1) {
      std::int64_t x = 0;
      std::int64_t y = 0;
      wire::Reader row(field.bytes());
      // A guess of four bytes to a point, to save growing. The loop decides how many there are.
      path.points.reserve(field.bytes().size() / 4);
      while (!row.atEnd()) {
        // Sums of numbers from outside may wrap around; what results is checked.
        x = std::int64_t(std::uint64_t(x) + std::uint64_t(row.bare()));
        y = std::int64_t(std::uint64_t(y) + std::uint64_t(row.bare()));
        if (x != std::int32_t(x) || y != std::int32_t(y)) return field.fail();
        path.points.push_back({std::int32_t(x), std::int32_t(y)});
      }
      if (!row.ok()) field.fail();
    } else if (field.field() == 2) {
      for (const char type : field.bytes()) path.types.emplace_back(std::uint8_t(type));
    }
  });
  // Points and types come in separate fields, so the path can be judged as a whole only here. A
  // bad one is left empty.
  if (in.ok() && path.isWellFormed()) return;
  in.fail();
  path = {};
}

void write(wire::Writer& out, std::uint32_t field, const Screen& screen) {
  // A default screen leaves no field. The outline's reader has the default already, from clearing
  // the outline first.
  if (screen == Screen()) return;
  writeRow(out, field,
           std::initializer_list<std::int64_t>{int(screen.kind), screen.function, screen.frequency,
                                               screen.angle});
}

void read(wire::Reader& in, Screen& screen) {
  std::vector<std::int64_t> numbers;
  readRow(in, [&](std::int64_t number) {
    if (numbers.size() < 4) numbers.push_back(number);
  });
  // Missing numbers count as 0; those after the fourth were dropped above.
  numbers.resize(4);
  const auto [kind, function, frequency, angle] =
      std::array{numbers[0], numbers[1], numbers[2], numbers[3]};
  // Each number must come through the cast to its type unchanged: 70000 in 16 bits would turn into
  // 4464, so it fails instead.
  if (kind < 0 || kind > int(Screen::Kind::function) || function != std::uint16_t(function) ||
      frequency != std::uint16_t(frequency) || angle != Angle(angle)) {
    return in.fail();
  }
  screen = {Screen::Kind(kind), std::uint16_t(function), std::uint16_t(frequency), Angle(angle)};
}

void write(wire::Writer& out, std::uint32_t field, const Arrowhead& arrowhead) {
  out.message(field, [&] {
    out.text(1, arrowhead.name);
    write(out, 2, arrowhead.path);
    out.integer(3, arrowhead.tip);
    out.integer(4, arrowhead.lineEnd);
  });
}

void read(wire::Reader& in, Arrowhead& arrowhead) {
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case 1:
        arrowhead.name = field.text();
        break;
      case 2:
        read(field, arrowhead.path);
        break;
      case 3:
        arrowhead.tip = field.integer<std::int32_t>();
        break;
      case 4:
        arrowhead.lineEnd = field.integer<std::int32_t>();
        break;
    }
  });
  // The line may not end beyond the tip. This waits until both fields have had their chance to
  // come.
  if (arrowhead.lineEnd > arrowhead.tip) in.fail();
}

void write(wire::Writer& out, std::uint32_t field, const WideLine& line) {
  out.message(field, [&] {
    out.integer(1, line.penWidth);
    for (const WideLine::Strand& strand : line.strands) {
      out.message(2, [&] {
        out.integer(1, strand.distance);
        out.integer(2, strand.width);
        if (!strand.dashes.isEmpty()) writeRow(out, 3, strand.dashes.elements());
      });
    }
  });
}

void read(wire::Reader& in, WideLine& line) {
  // The strands are cleared but penWidth is not, so a caller needs a fresh line where that field
  // may be missing, as readShared gives.
  line.strands.clear();
  readInside(in, [&](wire::Reader& field) {
    if (field.field() == 1) line.penWidth = std::int32_t(field.integerBetween(0, INT32_MAX));
    if (field.field() != 2) return;
    if (line.strands.size() == WideLine::mostStrands) return field.fail();
    WideLine::Strand& strand = line.strands.emplace_back();
    readInside(field, [&](wire::Reader& part) {
      if (part.field() == 1) strand.distance = int(part.integerBetween(0, 100));
      if (part.field() == 2) strand.width = int(part.integerBetween(1, 1000));
      if (part.field() == 3) readDashes(part, strand.dashes);
    });
  });
}

// Many fields are left out when they equal those of a plain Outline, and the reader gets them back
// by starting from one. The defaults are thus part of the format: if one changed, stored outlines
// without that field would take on the new value.
void write(wire::Writer& out, std::uint32_t field, const Outline& o) {
  const Outline plain;
  out.message(field, [&] {
    out.integer(kind, int(o.kind));
    const int bits = (o.behindFill ? behindFill : 0) | (o.scalesWithObject ? scalesWithObject : 0) |
                     (o.overprints ? overprints : 0);
    if (bits) out.integer(flags, bits);
    if (o.cap != plain.cap) out.integer(cap, int(o.cap));
    if (o.join != plain.join) out.integer(join, int(o.join));
    out.integer(width, o.width);
    write(out, outlineColour, o.colour);
    if (o.nibStretch != plain.nibStretch) out.integer(nibStretch, o.nibStretch);
    if (o.nibAngle != plain.nibAngle) out.integer(nibAngle, o.nibAngle);
    if (!o.dashes.isEmpty()) writeRow(out, dashes, o.dashes.elements());
    if (o.dotLength != plain.dotLength) out.integer(dotLength, o.dotLength);
    if (o.dashOffset != plain.dashOffset) out.integer(dashOffset, o.dashOffset);
    if (o.sharpestMitre != plain.sharpestMitre) out.integer(sharpestMitre, o.sharpestMitre);
    if (o.startArrow) write(out, startArrow, *o.startArrow);
    if (o.endArrow) write(out, endArrow, *o.endArrow);
    if (o.wideLine) write(out, wideLine, *o.wideLine);
    write(out, screen, o.screen);
    // 0 means that no style is followed, and needs no field.
    if (o.colourStyle) out.fixed(colourStyle, o.colourStyle);
    out.kept(o.unknown);
  });
}

void read(wire::Reader& in, Outline& o) {
  // This empties unknown as well, so fields kept from an earlier outline are not written with this
  // one.
  o = {};
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case kind:
        o.kind = readKind(field);
        break;
      case flags: {
        const auto bits = field.integer();
        o.behindFill = bits & behindFill;
        o.scalesWithObject = bits & scalesWithObject;
        o.overprints = bits & overprints;
        break;
      }
      case cap:
        o.cap = readEnumeration(field, geometry::Cap::flat, geometry::Cap::square);
        break;
      case join:
        o.join = readEnumeration(field, geometry::Join::mitred, geometry::Join::bevelled);
        break;
      case width:
        o.width = std::int32_t(field.integerBetween(0, INT32_MAX));
        break;
      case outlineColour:
        read(field, o.colour);
        break;
      case nibStretch:
        o.nibStretch = int(field.integerBetween(1, 100));
        break;
      case nibAngle:
        o.nibAngle = field.integer<Angle>();
        break;
      case dashes:
        readDashes(field, o.dashes);
        break;
      case dotLength:
        o.dotLength = std::int32_t(field.integerBetween(0, INT32_MAX));
        break;
      case dashOffset:
        o.dashOffset = field.integer<std::int32_t>();
        break;
      case sharpestMitre:
        o.sharpestMitre = Angle(field.integerBetween(0, toAngle(180)));
        break;
      case startArrow:
        o.startArrow = readShared<Arrowhead>(field);
        break;
      case endArrow:
        o.endArrow = readShared<Arrowhead>(field);
        break;
      case wideLine:
        o.wideLine = readShared<WideLine>(field);
        break;
      case screen:
        read(field, o.screen);
        break;
      case colourStyle:
        o.colourStyle = field.fixed();
        break;
      default:
        field.keep(o.unknown);
    }
  });
}

// The outline is wrapped as field 1, which is what outlineFrom looks for.
std::string toBytes(const Outline& outline) {
  wire::Writer out;
  write(out, 1, outline);
  return out.take();
}

Outcome<Outline> outlineFrom(std::string_view bytes) {
  Outline outline;
  wire::Reader in(bytes);
  // Looks at the first field alone, which must be 1 and read without failure. An outline read in
  // part is dropped, not returned.
  if (in.next() && in.field() == 1) read(in, outline);
  if (in.field() != 1 || !in.ok()) return Result::failure(texts::outlineDamaged);
  return outline;
}

}  // namespace fills
