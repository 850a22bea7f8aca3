/*
 * Writes a fill as a message of numbered fields and reads it back. The kind goes first, because it
 * decides which content begin() sets up and so which overload of Read gets the fields that follow;
 * Written is its counterpart, and both must agree on every number and order. Fields that no
 * overload takes are gathered in the fill's `unknown` and written again at the end. Once all
 * fields are in, isWhole() judges the result, and any failure leaves an empty fill. Drawing
 * patterns hold fills themselves, so reading carries a depth along.
 */
#include <algorithm>
#include <filesystem>
#include <limits>

#include "base/Strings.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "names/texts/fills.h"

namespace fills {
namespace {

// Numbers of the fields. One that was ever written keeps its meaning for good. All stand side by
// side, so that what a newer version adds to any kind is kept.
enum Field : std::uint32_t {
  // Only the first number of a group is given and the rest count up: `fountainType` is 20, `blend`
  // 21, `angle` 22. An enumerator put in between would renumber those after it up to the next
  // given number, so new ones belong at the end of their group.
  kind = 1,
  placement,
  overprints,
  styledColour,
  // Shared by several kinds
  colour,
  secondColour,
  screen,
  tiling,
  name,
  library,
  // Fountains
  fountainType = 20,
  blend,
  angle,
  centreX,
  centreY,
  edgePad,
  midPoint,
  steps,
  span,
  stop,
  lightAlong,
  lightAcross,
  // Textures of the printer
  textureNumber = 40,
  textureValueCount,
  // Dot patterns
  dotWidth = 50,
  dotHeight,
  dotRows,
  // Image patterns
  image = 55,
  attachedImage,
  // Drawing patterns
  extent = 60,
  shape,
  // Textures, and those of the printer
  style = 70,
  values,
  resolution,
  greatestTileWidth,
  // Hatches
  hatchFlags = 80,
  scale,
  lineWidthScale,
  lines,
  // Meshes
  meshSize = 90,
  meshNode
};

// Bits of a single stored number, so each is a power of two. The next one for hatches would be 16.
enum HatchFlag { followsObject = 1, scalesLineWidths = 2, linesFollowObject = 4, fromLibrary = 8 };
enum TilingFlag { shiftsColumns = 1, mirrored = 2, tilesFollowObject = 4 };

// A pattern may hold shapes that are filled with patterns, but not without end.
constexpr int deepestPattern = 4;

/// Of the file that a pattern was made of. Where its user keeps that is nobody else's business.
std::string nameAlone(const std::string& file) {
  // A relative name is returned whole, with any folders in it; only an absolute path is cut down
  // to its last part.
  const std::filesystem::path path(file);
  return path.is_absolute() ? path.filename().string() : file;
}

void writeTiling(wire::Writer& out, const Tiling& t) {
  // Packs the three switches into the fourth number of the row: shifted columns together with
  // tiles that follow their object give 1 + 4 = 5. readTiling() takes the same bits apart.
  const int flags = (t.shiftsColumns ? shiftsColumns : 0) | (t.mirrored ? mirrored : 0) |
                    (t.followsObject ? tilesFollowObject : 0);
  writeRow(out, tiling, std::initializer_list<std::int64_t>{t.width, t.height, t.shift, flags});
}

// Takes the first `count` numbers of a row and passes over the rest, so a longer row is still
// readable. A shorter one fails the reader but is filled up with zeros, so that callers can index
// all `count` places without asking first.
std::vector<std::int64_t> numbersOf(wire::Reader& in, std::size_t count) {
  std::vector<std::int64_t> numbers;
  readRow(in, [&](std::int64_t number) {
    if (numbers.size() < count) numbers.push_back(number);
  });
  if (numbers.size() < count) in.fail();
  numbers.resize(count);
  return numbers;
}

void readTiling(wire::Reader& in, Tiling& t) {
  const auto numbers = numbersOf(in, 4);
  // Tiles that were stretched with their object can be larger than those that are typed.
  const auto isSize = [](std::int64_t size) {
    return size >= 1 && size <= std::numeric_limits<std::int32_t>::max();
  };
  // The numbers are still 64 bits wide here. Checking them before they are narrowed keeps a size
  // such as 4294967297 from turning into 1. On failure the tiling stays as it was.
  if (!isSize(numbers[0]) || !isSize(numbers[1]) || numbers[2] < 0 || numbers[2] > 100) {
    return in.fail();
  }
  t.width = std::int32_t(numbers[0]);
  t.height = std::int32_t(numbers[1]);
  t.shift = int(numbers[2]);
  t.shiftsColumns = numbers[3] & shiftsColumns;
  t.mirrored = numbers[3] & mirrored;
  t.followsObject = numbers[3] & tilesFollowObject;
}

// Writes the fields of one content, with an overload for each kind that std::visit can meet. Plain
// numbers inside nested messages are a numbering of their own and have their counterparts in Read.
struct Written {
  wire::Writer& out;

  void operator()(const std::monostate&) const {}

  void operator()(const Uniform& u) const {
    write(out, colour, u.colour);
    write(out, screen, u.screen);
  }

  void operator()(const Fountain& f) const {
    const Fountain plain;
    // Members that still have their default value are left out, and the reader gets them back by
    // starting from a new Fountain. A changed default in Fountain would therefore change the
    // meaning of bytes that are already stored.
    const auto changed = [&](Field field, auto member) {
      if (f.*member != plain.*member) out.integer(field, f.*member);
    };
    out.integer(fountainType, int(f.type));
    if (f.blend != plain.blend) out.integer(blend, int(f.blend));
    changed(angle, &Fountain::angle);
    changed(centreX, &Fountain::centreX);
    changed(centreY, &Fountain::centreY);
    changed(edgePad, &Fountain::edgePad);
    changed(midPoint, &Fountain::midPoint);
    changed(steps, &Fountain::steps);
    if (f.span) {
      // Six places of a matrix carry the two points and the breadth; the last is unused. The
      // breadth is stored less 1, so 1.5 travels as 0.5 and a plain 0 means a breadth of 1. The
      // span has to precede the light, which the reader refuses without it.
      out.matrix(span, {f.span->start.x, f.span->start.y, f.span->end.x, f.span->end.y,
                        f.span->breadth - 1, 0});
      if (f.span->light.x != 0) out.real(lightAlong, f.span->light.x);
      if (f.span->light.y != 0) out.real(lightAcross, f.span->light.y);
    }
    for (const Stop& s : f.stops) {
      out.message(stop, [&] {
        out.integer(1, s.position);
        write(out, 2, s.colour);
      });
    }
    write(out, screen, f.screen);
  }

  void operator()(const PrinterTexture& t) const {
    out.integer(textureNumber, t.number);
    out.integer(textureValueCount, t.valueCount);
    // All values go out, whatever `valueCount` says, because the reader fails on a row that is
    // shorter than the array.
    writeRow(out, values, t.values);
  }

  void operator()(const DotPattern& p) const {
    out.integer(dotWidth, p.dots.width);
    out.integer(dotHeight, p.dots.height);
    out.text(dotRows, {reinterpret_cast<const char*>(p.dots.rows.data()), p.dots.rows.size()});
    write(out, colour, p.foreground);
    write(out, secondColour, p.background);
    write(out, screen, p.screen);
    writeTiling(out, p.tiling);
  }

  void operator()(const ImagePattern& p) const {
    out.text(name, nameAlone(p.name));
    // Where the writer collects attachments, the picture goes there and only the number that add()
    // returns is stored. Otherwise the picture itself is written into the field. The two have
    // different field numbers, and the reader accepts either.
    if (p.image && out.attachments()) {
      out.integer(attachedImage, out.attachments()->add(p.image));
    } else if (p.image) {
      write(out, image, *p.image);
    }
    writeTiling(out, p.tiling);
  }

  void operator()(const DrawingPattern& p) const {
    out.text(name, nameAlone(p.name));
    writeTiling(out, p.tiling);
    if (!p.drawing) return;
    const Rect& r = p.drawing->extent;
    writeRow(out, extent, std::initializer_list<std::int64_t>{r.left, r.top, r.right, r.bottom});
    for (const DrawingPattern::Shape& s : p.drawing->shapes) {
      out.message(shape, [&] {
        write(out, 1, s.path);
        if (s.fill) write(out, 2, *s.fill);
        if (s.outline) write(out, 3, *s.outline);
      });
    }
  }

  void operator()(const Texture& t) const {
    out.text(library, t.library);
    out.text(name, t.name);
    out.text(style, t.style);
    // The numbers of all values are put into one flat sequence, value after value. The reader
    // finds its place again by counting, so their order must not change.
    out.message(values, [&] {
      for (const TextureValue& value : t.values) {
        for (const std::int16_t number : value) out.bare(number);
      }
    });
    out.integer(resolution, t.resolution);
    out.integer(greatestTileWidth, t.greatestTileWidth);
    writeTiling(out, t.tiling);
  }

  void operator()(const Hatch& h) const {
    out.integer(hatchFlags, (h.followsObject ? followsObject : 0) |
                                (h.scalesLineWidths ? scalesLineWidths : 0) |
                                (h.linesFollowObject ? linesFollowObject : 0) |
                                (h.isFromLibrary ? fromLibrary : 0));
    out.real(scale, h.scale);
    out.real(lineWidthScale, h.lineWidthScale);
    if (!h.background.isNone()) write(out, colour, h.background);
    write(out, screen, h.screen);
    if (!h.library.empty()) out.text(library, h.library);
    if (!h.name.empty()) out.text(name, h.name);
    for (const HatchLines& family : h.lines) {
      out.message(lines, [&] {
        writeRow(out, 1,
                 std::initializer_list<std::int64_t>{family.origin.x, family.origin.y, family.angle,
                                                     family.spacing, family.shift});
        write(out, 2, family.pen);
      });
    }
  }

  void operator()(const Mesh& m) const {
    writeRow(out, meshSize, std::initializer_list<std::int64_t>{m.columns, m.rows});
    for (const MeshNode& node : m.nodes) {
      out.message(meshNode, [&] {
        write(out, 1, node.colour);
        std::uint32_t field = 2;
        const auto point = [&](RealPoint p) {
          for (const double number : {p.x, p.y}) {
            // Zeros are left out, but the field number moves on all the same, so each coordinate
            // keeps its own. A node whose place is (0, 5) has no field 2 and a 5 in field 3. The
            // ways start at field 4.
            if (number != 0) out.real(field, number);
            ++field;
          }
        };
        point(node.place);
        for (const RealPoint way : node.ways) point(way);
      });
    }
  }
};

// Declared ahead because Read and readFill() call each other for patterns inside patterns.
void readFill(wire::Reader& in, Fill& fill, int depth);

/// Reads the fields of one kind; false for those that it does not know.
struct Read {
  // True means that the field was recognized, even if its value was bad: that is told by failing
  // the reader. False hands the field back to readFill(), which keeps it for writing.
  wire::Reader& in;
  int depth;

  bool operator()(std::monostate&) const { return false; }

  bool operator()(Uniform& u) const {
    if (in.field() == colour) return read(in, u.colour), true;
    if (in.field() == screen) return read(in, u.screen), true;
    return false;
  }

  bool operator()(Fountain& f) const {
    const auto number = [&](int& value, int least, int most) {
      value = int(in.integerBetween(least, most));
      return true;
    };
    switch (in.field()) {
      case fountainType:
        f.type = readEnumeration(in, FountainType::linear, FountainType::square);
        return true;
      case blend:
        f.blend = readEnumeration(in, FountainBlend::straight, FountainBlend::stops);
        return true;
      case angle:
        f.angle = in.integer<Angle>();
        return true;
      case centreX:
        return number(f.centreX, -100, 100);
      case centreY:
        return number(f.centreY, -100, 100);
      case edgePad:
        return number(f.edgePad, 0, Fountain::greatestEdgePad);
      case midPoint:
        return number(f.midPoint, 0, 100);
      case steps:
        return number(f.steps, 0, Fountain::mostSteps);
      case span: {
        const Matrix m = in.matrix();
        // Undoes the subtraction of the writer and holds the breadth between 0.001 and 1000, so a
        // stored -1 gives 0.001 and not 0. The whole span is replaced, including its light, which
        // is why the light has to come later.
        f.span = {{m.a, m.b}, {m.c, m.d}, std::clamp(m.e + 1, 1e-3, 1e3)};
        return true;
      }
      case lightAlong:
      case lightAcross: {
        // The light is part of the span and has no place to go before that was read. Its length is
        // checked after each coordinate, and the negated comparison also refuses values that are
        // not numbers.
        if (!f.span) {
          in.fail();
          return true;
        }
        (in.field() == lightAlong ? f.span->light.x : f.span->light.y) = in.real();
        // Outside of the edge there would be no circles around it.
        if (!(length(f.span->light) < 1)) in.fail();
        return true;
      }
      case stop: {
        // Checked before a stop is added, so that damaged bytes cannot make the list grow beyond
        // its limit.
        if (f.stops.size() == Fountain::mostStops) {
          in.fail();
          return true;
        }
        Stop& s = f.stops.emplace_back();
        readInside(in, [&](wire::Reader& part) {
          if (part.field() == 1) s.position = int(part.integerBetween(0, 100));
          if (part.field() == 2) read(part, s.colour);
        });
        return true;
      }
      case screen:
        return read(in, f.screen), true;
    }
    return false;
  }

  bool operator()(PrinterTexture& t) const {
    switch (in.field()) {
      case textureNumber:
        t.number = in.integer<std::uint16_t>();
        return true;
      case textureValueCount:
        t.valueCount = std::uint16_t(in.integerBetween(0, t.values.size()));
        return true;
      case values: {
        const auto numbers = numbersOf(in, t.values.size());
        for (std::size_t i = 0; i < numbers.size(); ++i) t.values[i] = std::int16_t(numbers[i]);
        return true;
      }
    }
    return false;
  }

  bool operator()(DotPattern& p) const {
    switch (in.field()) {
      case dotWidth:
        p.dots.width = in.integer<std::uint16_t>();
        return true;
      case dotHeight:
        p.dots.height = in.integer<std::uint16_t>();
        return true;
      case dotRows: {
        const std::string_view rows = in.bytes();
        p.dots.rows.assign(rows.begin(), rows.end());
        return true;
      }
      case colour:
        return read(in, p.foreground), true;
      case secondColour:
        return read(in, p.background), true;
      case screen:
        return read(in, p.screen), true;
      case tiling:
        return readTiling(in, p.tiling), true;
    }
    return false;
  }

  bool operator()(ImagePattern& p) const {
    switch (in.field()) {
      case name:
        p.name = in.text();
        return true;
      case image: {
        // This local variable hides the functions of the same name, hence the qualified call
        // below.
        raster::ImagePtr read;
        fills::read(in, read);
        p.image = std::move(read);
        return true;
      }
      case attachedImage:
        // The cast does not check what it gets. It relies on the rule that attachments of readers
        // are images.
        p.image = std::static_pointer_cast<const raster::Image>(in.attachment());
        return true;
      case tiling:
        return readTiling(in, p.tiling), true;
    }
    return false;
  }

  bool operator()(DrawingPattern& p) const {
    switch (in.field()) {
      case name:
        p.name = in.text();
        return true;
      case tiling:
        return readTiling(in, p.tiling), true;
      case extent: {
        const auto n = numbersOf(in, 4);
        for (const std::int64_t number : n) {
          // A number that does not survive the conversion to 32 bits, such as 2147483648, fails
          // the reader. The extent is still assigned below, but readFill() empties the whole fill
          // after a failure.
          if (number != std::int32_t(number)) in.fail();
        }
        drawingOf(p).extent = {std::int32_t(n[0]), std::int32_t(n[1]), std::int32_t(n[2]),
                               std::int32_t(n[3])};
        return true;
      }
      case shape: {
        // The outermost fill has depth 0 and each fill of a shape one more. Patterns at depths 0
        // to 3 may hold shapes; at depth 4 the first shape is a failure, which bounds the
        // recursion.
        if (depth == deepestPattern) {
          in.fail();
          return true;
        }
        auto& s = drawingOf(p).shapes.emplace_back();
        readInside(in, [&](wire::Reader& part) {
          if (part.field() == 1) read(part, s.path);
          if (part.field() == 2) {
            auto fill = std::make_shared<Fill>();
            readFill(part, *fill, depth + 1);
            s.fill = std::move(fill);
          }
          if (part.field() == 3) {
            auto outline = std::make_shared<Outline>();
            read(part, *outline);
            s.outline = std::move(outline);
          }
        });
        return true;
      }
    }
    return false;
  }

  bool operator()(Texture& t) const {
    switch (in.field()) {
      case library:
        t.library = in.text();
        return true;
      case name:
        t.name = in.text();
        return true;
      case style:
        t.style = in.text();
        return true;
      case values: {
        const auto numbers = numbersOf(in, t.values.size() * 4);
        for (std::size_t i = 0; i < numbers.size(); ++i) {
          // Four numbers make one value: number 6 of the row goes to place 2 of value 1.
          t.values[i / 4][i % 4] = std::int16_t(numbers[i]);
        }
        return true;
      }
      case resolution:
        t.resolution = std::uint16_t(in.integerBetween(1, 10000));
        return true;
      case greatestTileWidth:
        t.greatestTileWidth = std::uint16_t(in.integerBetween(33, 65535));
        return true;
      case tiling:
        return readTiling(in, t.tiling), true;
    }
    return false;
  }

  bool operator()(Hatch& h) const {
    switch (in.field()) {
      case hatchFlags: {
        const auto flags = in.integer();
        h.followsObject = flags & followsObject;
        h.scalesLineWidths = flags & scalesLineWidths;
        h.linesFollowObject = flags & linesFollowObject;
        h.isFromLibrary = flags & fromLibrary;
        return true;
      }
      case scale:
        h.scale = in.real();
        return true;
      case lineWidthScale:
        h.lineWidthScale = in.real();
        return true;
      case colour:
        return read(in, h.background), true;
      case screen:
        return read(in, h.screen), true;
      case library:
        h.library = in.text();
        return true;
      case name:
        h.name = in.text();
        return true;
      case lines: {
        HatchLines& family = h.lines.emplace_back();
        readInside(in, [&](wire::Reader& part) {
          if (part.field() == 2) read(part, family.pen);
          if (part.field() != 1) return;
          const auto n = numbersOf(part, 5);
          for (const std::int64_t number : n) {
            if (number != std::int32_t(number)) part.fail();
          }
          // Lines need a positive distance from each other. Where the row was too short, the
          // missing spacing arrives here as 0 and is refused as well.
          if (n[3] <= 0) part.fail();
          family.origin = {std::int32_t(n[0]), std::int32_t(n[1])};
          family.angle = Angle(n[2]);
          family.spacing = std::int32_t(n[3]);
          family.shift = std::int32_t(n[4]);
        });
        return true;
      }
    }
    return false;
  }

  bool operator()(Mesh& m) const {
    if (in.field() == meshSize) {
      const auto size = numbersOf(in, 2);
      // Clamped while still 64 bits wide, since narrowing alone could turn a huge size into a
      // small one that looks right. Whether the size is valid is asked in isWhole(), when the
      // nodes are there too.
      m.columns = int(std::clamp<std::int64_t>(size[0], 0, Mesh::most + 1));
      m.rows = int(std::clamp<std::int64_t>(size[1], 0, Mesh::most + 1));
      return true;
    }
    if (in.field() != meshNode) return false;
    if (m.nodes.size() > (Mesh::most + 1) * (Mesh::most + 1)) {
      in.fail();
      return true;
    }
    MeshNode& node = m.nodes.emplace_back();
    readInside(in, [&](wire::Reader& part) {
      constexpr std::uint32_t first = 2, last = 11;
      const std::uint32_t field = part.field();
      if (field == 1) read(part, node.colour);
      if (field < first || field > last) return;
      // Turns a field number back into a point and a coordinate: even fields are x, odd ones y.
      // Field 7 gives (7 - 2) / 2 - 1 = 1, so it is the y of the second way; fields 2 and 3 are
      // the place.
      RealPoint& point = field < first + 2 ? node.place : node.ways[(field - first) / 2 - 1];
      (field % 2 == 0 ? point.x : point.y) = part.real();
    });
    return true;
  }

 private:
  // Nobody else has seen the drawing yet.
  static DrawingPattern::Drawing& drawingOf(DrawingPattern& p) {
    if (!p.drawing) p.drawing = std::make_shared<DrawingPattern::Drawing>();
    // Casting const away is allowed because the drawing was created just above as an object that
    // is not const. It holds only while the content was begun by this reader and its drawing is
    // not shared.
    return const_cast<DrawingPattern::Drawing&>(*p.drawing);
  }
};

/// An empty content of the kind, into which stops and lines are read. None for a kind that only a
/// newer version knows.
bool begin(Fill& fill, std::int64_t kind) {
  // Refuses numbers that do not fit a byte, as the conversion below would otherwise cut 257 down
  // to 1 and take it for another kind.
  if (kind != std::uint8_t(kind)) return false;
  switch (FillKind(kind)) {
    case FillKind::none:
      fill.content = std::monostate();
      break;
    case FillKind::uniform:
      fill.content = Uniform();
      break;
    case FillKind::fountain:
      // Stops are appended as they are read, so any that a new Fountain brings along would end up
      // before the stored ones. Lines of hatches and nodes of meshes are cleared for the same
      // reason.
      fill.content.emplace<Fountain>().stops.clear();
      break;
    case FillKind::printerTexture:
      fill.content = PrinterTexture();
      break;
    case FillKind::dotPattern:
      fill.content = DotPattern();
      break;
    case FillKind::imagePattern:
      fill.content = ImagePattern();
      break;
    case FillKind::drawingPattern:
      fill.content = DrawingPattern();
      break;
    case FillKind::texture:
      fill.content = Texture();
      break;
    case FillKind::hatch:
      fill.content.emplace<Hatch>().lines.clear();
      break;
    case FillKind::mesh:
      fill.content.emplace<Mesh>().nodes.clear();
      break;
    default:
      // The content is left as it was. After an unknown kind it is still empty, so the fields that
      // belong to that kind find no taker either and are kept along with it.
      return false;
  }
  return true;
}

// Asks what can only be known once all fields are in, since stops, lines, nodes and the sizes of a
// dot pattern arrive one by one. The rows of dots must have exactly the length that width and
// height call for. Other kinds pass.
bool isWhole(const Fill& fill) {
  if (const auto* fountain = fill.as<Fountain>()) return fountain->isValid();
  if (const auto* hatch = fill.as<Hatch>()) return !hatch->lines.empty();
  if (const auto* mesh = fill.as<Mesh>()) return mesh->isValid();
  if (const auto* pattern = fill.as<DotPattern>()) {
    const auto& dots = pattern->dots;
    return dots.width > 0 && dots.height > 0 &&
           dots.rows.size() == std::size_t(dots.rowBytes()) * dots.height;
  }
  return true;
}

void readFill(wire::Reader& in, Fill& fill, int depth) {
  // Fields that are missing in the bytes have to mean their defaults, so nothing of the earlier
  // value may remain.
  fill = {};
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case kind:
        if (!begin(fill, field.integer())) field.keep(fill.unknown);
        return;
      case placement:
        fill.placement = field.matrix();
        return;
      case overprints:
        fill.overprints = field.integer() != 0;
        return;
      case styledColour:
        readInside(field, [&](wire::Reader& part) {
          // The field number itself carries the slot, raised by one: slot 0 travels as field 1,
          // slot 3 as field 4.
          const auto slot = std::uint16_t(part.field() - 1);
          fill.styledColours.push_back({slot, part.fixed()});
        });
        return;
    }
    // The content that is set at this moment decides. A field that comes before its kind, or
    // belongs to a different one, is kept as unknown and not applied.
    if (!std::visit(Read{field, depth}, fill.content)) field.keep(fill.unknown);
  });
  // A damaged fill is not examined further. Failing `in` also makes the surrounding value fail,
  // and the caller never sees a fill that is half read.
  if (in.ok() && !isWhole(fill)) in.fail();
  if (!in.ok()) fill = {};
}

}  // namespace

void write(wire::Writer& out, std::uint32_t field, const Fill& fill) {
  out.message(field, [&] {
    // It comes first: the others are read by what it says.
    if (!fill.isNone()) out.integer(kind, int(fill.kind()));
    if (!fill.placement.isIdentity()) out.matrix(placement, fill.placement);
    if (fill.overprints) out.integer(overprints, 1);
    if (!fill.styledColours.empty()) {
      out.message(styledColour, [&] {
        for (const StyledColour& c : fill.styledColours) out.fixed(c.slot + 1u, c.style);
      });
    }
    std::visit(Written{out}, fill.content);
    // Kept fields go last, after the kind and everything that this version understands.
    out.kept(fill.unknown);
  });
}

void read(wire::Reader& in, Fill& fill) {
  readFill(in, fill, 0);
}

std::string toBytes(const Fill& fill) {
  wire::Writer out;
  write(out, 1, fill);
  return out.take();
}

Outcome<Fill> fillFrom(std::string_view bytes) {
  Fill fill;
  wire::Reader in(bytes);
  // The fill has to be the first field and bear the number 1 that toBytes() gives it; fields after
  // it are not looked at. The number is tested again below because this condition also passes over
  // a wrong first field without failing the reader.
  if (in.next() && in.field() == 1) read(in, fill);
  if (in.field() != 1 || !in.ok()) return Result::failure(texts::fillDamaged);
  return fill;
}

}  // namespace fills
