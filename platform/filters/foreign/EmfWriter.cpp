/*
 * Writes the first page of a document as an enhanced metafile. Shapes, pictures and text become
 * records that pile up in one string, and finish() sends a header ahead of them, since it tells
 * sizes and counts that are known only at the end. beginPage() has to come first, because its page
 * gives the origin for the coordinates. What reading programs draw badly is taken apart
 * beforehand: gradients into bands, dashes into separate lines, some corners into filled areas,
 * turned pictures into upright ones behind a clip. The pieces go back through the same methods, so
 * shape() often calls itself.
 */
#include "filters/foreign/EmfWriter.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "base/LittleEndian.h"
#include "base/Text.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/Plain.h"
#include "filters/foreign/ReadingOrder.h"
#include "filters/foreign/emf/Records.h"
#include "geometry/Areas.h"
#include "geometry/Segment.h"
#include "geometry/Shapes.h"
#include "raster/Dib.h"

namespace foreign {

namespace {

using emf::Kind;

/// The picture counts in thousandths of a millimetre.
constexpr double unitsPerStep = unitsPerMillimetre / 1000.0;
/// The screen that it is made for has so many pixels to the millimetre.
constexpr int pixelsPerMillimetre = 10;

/// Corners sharper than this are bevelled, and by some office programs those up to the second. The
/// files can say otherwise, but only some programs know: others go on with this, or leave out all
/// lines.
constexpr double sharpestMitre = 11.478, sharpestInOffices = 15;

/// Programs show each line at least a pixel wide, but lose areas that are thinner.
constexpr double thinnestArea = unitsPerMillimetre / 3.0;

/// Whether that cuts other corners than the pen does, somewhere.
bool hasOtherCorners(const geometry::Path& path, const Matrix& matrix, const geometry::Pen& pen) {
  // A thin pen stays a line even if its corners differ, since as an area it could vanish.
  if (pen.join != geometry::Join::mitred || pen.width < thinnestArea) return false;
  const double least = std::min(pen.sharpestMitre, sharpestMitre);
  const double most = std::max(pen.sharpestMitre, sharpestInOffices);
  const auto isBetween = [&](RealPoint in, RealPoint out) {
    // Turning the incoming direction round gives the angle inside the corner: 180 for a straight
    // run, 90 for a square corner, near 0 for a spike. With a pen limit of 30, a corner of 20
    // degrees is bevelled by the pen but mitred by the programs, so it counts.
    const double degrees =
        std::abs(std::atan2(cross(in * -1, out), dot(in * -1, out))) * 180 / std::numbers::pi;
    return in != RealPoint() && out != RealPoint() && degrees > least && degrees < most;
  };
  // The zero point stands for "no direction yet"; isBetween() then says no, so the start of a
  // subpath is not taken for a corner.
  RealPoint first, before;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(path)) {
    const geometry::Segment segment = place.segment().mapped(matrix);
    const RealPoint start = segment.tangent(0), end = segment.tangent(1);
    // A segment without length has no direction.
    if (start != RealPoint()) {
      if (before == RealPoint()) first = start;
      if (isBetween(before, start)) return true;
      before = end;
    }
    if (!place.endsSubpath()) continue;
    // A closed subpath has one more corner, where its last direction meets its first. This stands
    // outside the test for length above, so that a closing segment without length still gets here.
    if (path.types[place.last()].isClosed() && isBetween(before, first)) return true;
    before = {};
  }
  return false;
}

// Keeps records_ a row of whole records, each a multiple of four bytes long. A record is opened
// with begin(), filled with put() and closed with end(); record() does the three at once for plain
// numbers. Records can't be nested, so tools are made and chosen before the record that uses them
// is begun.
class EmfWriter : public Writer {
 public:
  explicit EmfWriter(const EmfOptions& options) : options_(options) {}

  void beginPage(const Page& page) override {
    // A metafile holds one picture, so later pages are only counted, which makes isShown() false
    // for what is drawn on them.
    if (++pages_ > 1) return;
    page_ = page.area;
    const auto pixels = [](double units) {
      return static_cast<std::int32_t>(std::ceil(units * pixelsPerMillimetre / unitsPerMillimetre));
    };
    constexpr std::uint32_t anisotropic = 8, transparent = 1, baseline = 24;
    record(Kind::setMapMode, {anisotropic});
    // Window and viewport cover the same page, one in steps and the other in pixels, which fixes
    // the scale for the records that follow: a page 210 mm wide is 210000 steps and 2100 pixels.
    record(Kind::setWindowExtent, {step(double(page_.width())), step(double(page_.height()))});
    record(Kind::setViewportExtent,
           {pixels(double(page_.width())), pixels(double(page_.height()))});
    record(Kind::setBackgroundMode, {transparent});
    // add() for text gives a point on the baseline, which is right only with this alignment.
    record(Kind::setTextAlign, {baseline});
  }
  void beginGroup(const Group& group) override;
  void endGroup() override;
  void shape(const Shape& shape) override;
  void picture(const Picture& picture) override;
  void text(const Text& text) override;
  void add(const Picture& picture);
  void add(const Text& text);
  Result finish(const Sink& sink) override;

 private:
  bool isShown() const { return pages_ == 1; }
  static std::int32_t step(double units) {
    // Clamping first keeps far-off coordinates within 32 bits, where the cast would otherwise give
    // nonsense.
    return static_cast<std::int32_t>(std::lround(std::clamp(units / unitsPerStep, -2e9, 2e9)));
  }

  // Carries the bits of a float as a whole number, so that it can stand in one list with the
  // others; put() keeps the low 32 bits and so passes them on unchanged.
  static std::int64_t real(double value) {
    return std::int64_t(std::bit_cast<std::uint32_t>(static_cast<float>(value)));
  }

  void put(std::int64_t value) { appendNumber(records_, static_cast<std::uint32_t>(value)); }
  // Pages count upwards from below, the metafile downwards from the page's top left corner, so y
  // is turned over here.
  void put(RealPoint page) {
    put(step(page.x - page_.left));
    put(step(page_.top - page.y));
  }
  std::size_t begin(Kind kind) {
    ++count_;
    put(std::int64_t(kind));
    // Holds the place of the record's size, which end() fills in at four bytes after the start.
    put(0);
    return records_.size() - 8;
  }
  void end(std::size_t start);
  void record(Kind kind, std::initializer_list<std::int64_t> values) {
    const std::size_t start = begin(kind);
    for (const std::int64_t value : values) put(value);
    end(start);
  }

  std::uint32_t rgb(const colour::Colour& colour) const {
    const colour::Rgb c = options_.colours->rgb(colour);
    // Red is in the lowest byte: pure red is 0x0000FF and pure blue 0xFF0000.
    return std::uint32_t(c.red) | std::uint32_t(c.green) << 8 | std::uint32_t(c.blue) << 16;
  }
  /// Chooses a pen, a brush or a font, which is made when it is new.
  void choose(const std::string& look, const std::function<void(std::uint32_t number)>& make);
  void path(const geometry::Path& path, const Matrix& matrix);
  void cutOut(const geometry::Path& path, const Matrix& matrix, geometry::FillRule rule);
  void setRule(geometry::FillRule rule) {
    record(Kind::setFillMode, {rule == geometry::FillRule::evenOdd ? 1 : 2});
  }
  void choosePen(const Line& line);

  EmfOptions options_;
  std::string records_;
  std::uint32_t count_ = 0;
  // Pens, brushes and fonts share one numbering, so each look starts with the kind of tool. Tools
  // are not deleted, and a number stays good to the end of the file.
  std::map<std::string, std::uint32_t> tools_;
  Rect page_;
  int pages_ = 0;
  // One entry for each open group, also for those without a clip, so that endGroup() knows whether
  // there is a context to restore.
  std::vector<bool> clipped_;
};

void EmfWriter::end(std::size_t start) {
  // Pads with zeros to a multiple of four, which also puts the next record at such a place. The
  // size counts the padding: a record of 18 bytes becomes 20.
  records_.resize((records_.size() + 3) / 4 * 4);
  const auto size = static_cast<std::uint32_t>(records_.size() - start);
  for (std::size_t i = 0; i < 4; ++i) records_[start + 4 + i] = static_cast<char>(size >> (8 * i));
}

void EmfWriter::choose(const std::string& look, const std::function<void(std::uint32_t)>& make) {
  const auto [tool, isNew] =
      tools_.try_emplace(look, static_cast<std::uint32_t>(tools_.size() + 1));
  if (isNew) make(tool->second);
  record(Kind::selectObject, {tool->second});
}

void EmfWriter::path(const geometry::Path& path, const Matrix& matrix) {
  record(Kind::beginPath, {});
  for (std::size_t i = 0; i < path.points.size();) {
    const geometry::NodeType type = path.types[i];
    if (type.isStart()) {
      const std::size_t start = begin(Kind::moveTo);
      put(matrix.map(RealPoint(path.points[i++])));
      end(start);
      continue;
    }
    // As many of one kind as follow each other, but no further than the subpath.
    const bool isCurve = type.isControl();
    // The end point of a curve counts with the control points before it. A start, a line and two
    // curves thus give a move, a polyline of one point and a Bézier record of six.
    std::size_t last = i;
    while (last < path.points.size() && !path.types[last].isStart() &&
           (path.types[last].isControl() ||
            path.types[last].kind() == geometry::PointKind::curve) == isCurve) {
      ++last;
    }
    const std::size_t start = begin(isCurve ? Kind::polyBezierTo : Kind::polylineTo);
    // Left 0 and right -1 make an empty box: no bounds are worked out for these records.
    for (const int bound : {0, 0, -1, -1}) put(bound);
    put(static_cast<std::int64_t>(last - i));
    for (; i < last; ++i) put(matrix.map(RealPoint(path.points[i])));
    end(start);
    if (path.types[last - 1].isClosed()) record(Kind::closeFigure, {});
  }
  record(Kind::endPath, {});
}

// Leaves a saved context open, which the caller must close with restoreContext and -1. The clip is
// intersected with the one in force, so nested groups narrow each other; the fill rule is set
// after saving and goes back with the rest.
void EmfWriter::cutOut(const geometry::Path& clip, const Matrix& matrix, geometry::FillRule rule) {
  constexpr std::int64_t intersect = 1;
  record(Kind::saveContext, {});
  setRule(rule);
  path(clip, matrix);
  record(Kind::selectClipPath, {intersect});
}

void EmfWriter::beginGroup(const Group& group) {
  clipped_.push_back(isShown() && group.clip);
  if (clipped_.back()) cutOut(*group.clip, {}, group.clipRule);
}

void EmfWriter::endGroup() {
  if (clipped_.back()) record(Kind::restoreContext, {-1});
  clipped_.pop_back();
}

void EmfWriter::choosePen(const Line& line) {
  if (line.isNone()) return record(Kind::selectObject, {emf::stockObject | emf::stockNullPen});
  constexpr std::uint32_t geometric = 0x10000;
  // The places in these tables follow the order of the enumerations for caps and joins, and must
  // change with them.
  constexpr std::uint32_t caps[] = {0x200, 0, 0x100}, joins[] = {0x2000, 0, 0x1000};
  const std::uint32_t style =
      geometric | caps[static_cast<int>(line.pen.cap)] | joins[static_cast<int>(line.pen.join)];
  // The width is taken as it is, without the shape's matrix. A line of no width still gets one
  // step. A red line of half a millimetre with the first cap and join has the look "pen 74240 500
  // 255".
  const std::int64_t width = std::max(step(line.pen.width), 1), colour = rgb(line.colour);
  const std::string look =
      "pen " + std::to_string(style) + ' ' + std::to_string(width) + ' ' + std::to_string(colour);
  choose(look, [&](std::uint32_t number) {
    record(Kind::createExtendedPen, {number, 0, 0, 0, 0, style, width, 0, colour, 0, 0});
  });
}

void EmfWriter::shape(const Shape& shape) {
  if (!isShown() || !shape.path || shape.path->isEmpty()) return;
  if (shape.fill.gradient) {
    // The bands are laid over the box of the path on the page, and the clip gives them its shape.
    const geometry::Box area(shape.matrix.mapBox(shape.path->pointBox()));
    cutOut(*shape.path, shape.matrix, shape.rule);
    for (const Shape& band : bandsOf(*shape.fill.gradient, area, *options_.colours))
      this->shape(band);
    record(Kind::restoreContext, {-1});
    // The line is drawn after the clip is gone, which would otherwise cut away the half outside
    // the path.
    Shape line = shape;
    line.fill = {};
    return this->shape(line);
  }
  const geometry::Pen& pen = shape.line.pen;
  const bool isInk = !shape.line.isNone() && hasOtherCorners(*shape.path, shape.matrix, pen);
  if (isInk || !pen.dashes.empty()) {
    // The fill goes first, so that the line lies over it. The path is mapped before stroking or
    // dashing, since pen and dashes are measured on the page, and the emptied part then needs no
    // matrix.
    geometry::Path onPage = *shape.path;
    onPage.transform(shape.matrix);
    Shape part = shape;
    part.line = {};
    this->shape(part);
    part = {};
    if (isInk) {
      // Where parts of the ink overlap, office programs leave holes.
      part.path = std::make_shared<geometry::Path>(
          geometry::cleaned(geometry::stroke(onPage, pen), geometry::FillRule::nonZero));
      part.fill.colour = shape.line.colour;
      return this->shape(part);
    }
    // Many programs draw dashes of other lengths, or none.
    part.path =
        std::make_shared<geometry::Path>(geometry::dashed(onPage, pen.dashes, pen.dashOffset));
    part.line = shape.line;
    // Without this the call below would come back here without end.
    part.line.pen.dashes.clear();
    return this->shape(part);
  }
  const bool hasFill = !shape.fill.isNone(), hasLine = !shape.line.isNone();
  if (!hasFill && !hasLine) return;
  if (hasFill) {
    const std::uint32_t colour = rgb(shape.fill.colour);
    choose("brush " + std::to_string(colour), [&](std::uint32_t number) {
      record(Kind::createBrush, {number, 0, colour, 0});
    });
    setRule(shape.rule);
  }
  if (hasLine) choosePen(shape.line);
  // Brush, fill rule and pen must be set by now: between the path and the record that paints it
  // nothing else may come.
  path(*shape.path, shape.matrix);
  record(!hasFill  ? Kind::strokePath
         : hasLine ? Kind::strokeAndFillPath
                   : Kind::fillPath,
         {0, 0, -1, -1});
}

void EmfWriter::picture(const Picture& picture) {
  if (!isShown() || !picture.image) return;
  const auto flat = onPaper(*picture.image, raster::Kind::rgb, *options_.colours);
  if (!flat) return lost(Loss::damagedPicture);
  const Matrix& m = picture.matrix;
  // A picture fills the unit square, so these are the lengths its sides cover on the page; less
  // than one step counts as nothing.
  const auto isNone = [](double x, double y) { return std::hypot(x, y) < unitsPerStep; };
  if (isNone(m.b, m.d) || !m.isInvertible()) return add({*flat, m});
  // Office programs squeeze turned pictures into their boxes, and leave them unturned.
  const auto around = upright({*flat, m});
  if (!around) return lost(Loss::damagedPicture);
  // After a quarter turn the picture fills its upright box exactly and needs no clip. At other
  // angles the box has corners beyond the picture, which the clip hides.
  if (isNone(m.a, m.e)) return add(*around);
  cutOut(geometry::rectangle({0, 1, 1, 0}), m, geometry::FillRule::nonZero);
  add(*around);
  record(Kind::restoreContext, {-1});
}

void EmfWriter::add(const Picture& picture) {
  const auto bytes = raster::toDib(*picture.image);
  if (!bytes) return lost(Loss::damagedPicture);
  const std::size_t head = raster::dibHeaderSize(*bytes);
  // Mirrored ones are drawn through a transformation.
  const Matrix& m = picture.matrix;
  const std::int32_t width = picture.image->width(), height = picture.image->height();
  const RealPoint corner = m.map(RealPoint{0, 1});
  record(Kind::saveContext, {});
  // Takes pixels, counted from the top left, to steps on the page. An upright picture 200 pixels
  // wide on 50 mm gets 50000 / 200 = 250 steps to the pixel. The corner (0, 1) of the unit square
  // is where the first pixel goes.
  record(
      Kind::setWorldTransform,
      {real(m.a / width / unitsPerStep), real(-m.d / width / unitsPerStep),
       real(-m.b / height / unitsPerStep), real(m.e / height / unitsPerStep),
       real((corner.x - page_.left) / unitsPerStep), real((page_.top - corner.y) / unitsPerStep)});
  constexpr std::int64_t copy = 0x00CC0020;
  // Eight bytes of kind and size and 18 numbers make 80, where the bitmap's header begins; its
  // pixels follow right after that.
  constexpr std::size_t start = 80;
  const std::size_t record = begin(Kind::stretchDIBits);
  for (const std::int64_t value :
       {0L, 0L, -1L, -1L, 0L, 0L, 0L, 0L, long(width), long(height), long(start), long(head),
        long(start + head), long(bytes->size() - head), 0L, long(copy), long(width),
        long(height)}) {
    put(value);
  }
  records_ += *bytes;
  end(record);
  this->record(Kind::restoreContext, {-1});
}

void EmfWriter::text(const Text& text) {
  if (!isShown() || text.characters.empty()) return;
  // Parts without characters have nothing to write as text, so their letters are drawn.
  for (const Text& part : placedFromLeft(text))
    part.characters.empty() ? drawLetters(part, *this) : add(part);
}

void EmfWriter::add(const Text& text) {
  const Matrix& m = text.matrix;
  const double height = std::hypot(m.b, m.e);
  // The font record below holds one size and one angle, so stretched, slanted or mirrored text
  // can't be told with it. Scales may differ by less than one per cent: 1.005 to 1 passes, 1.02 to
  // 1 is drawn as letters.
  const bool isPlain = !text.fill.isNone() && !text.fill.gradient && text.line.isNone() &&
                       std::abs(m.xScale() - height) < 0.01 * height &&
                       std::abs(m.a * m.b + m.d * m.e) < 0.01 * height * height &&
                       m.determinant() > 0;
  if (options_.textAsCurves || !isPlain || text.letters.empty()) return drawLetters(text, *this);

  // Tenths of a degree, anticlockwise: a quarter turn is 900.
  const auto tenths =
      static_cast<std::int64_t>(std::lround(std::atan2(m.d, m.a) * 1800 / std::numbers::pi));
  const std::int32_t size = step(text.size * height);
  // Whatever the font record depends on must be in this look, or text would get an earlier font
  // that differs.
  const std::string look = "font " + text.family + ' ' + std::to_string(size) + ' ' +
                           std::to_string(tenths) + ' ' + std::to_string(text.style.weight) +
                           (text.style.italic ? " i" : "");
  choose(look, [&](std::uint32_t number) {
    const std::size_t start = begin(Kind::createFont);
    // A negative height means that of the characters, without the room above them that a positive
    // one includes.
    for (const std::int64_t value : {std::int64_t(number), std::int64_t(-size), std::int64_t(0),
                                     tenths, tenths, std::int64_t(text.style.weight)}) {
      put(value);
    }
    constexpr std::int64_t anyCharacters = 0x01000000;
    put((text.style.italic ? 1 : 0) | anyCharacters);
    put(0);
    // The field has 32 units, and the last must stay zero to end the name.
    std::u16string family = toUtf16(text.family).substr(0, 31);
    family.resize(32);
    for (const char16_t unit : family) appendNumber(records_, static_cast<std::uint16_t>(unit));
    records_.resize(start + 332);
    end(start);
  });
  record(Kind::setTextColour, {rgb(text.fill.colour)});

  // Each character tells how much room it takes, whichever way it is read; those of one letter
  // share that.
  const std::u16string characters = toUtf16(text.characters);
  std::vector<std::int32_t> distances(characters.size());
  // Maps the byte where a character starts to the room of its letters. The entry at the end has no
  // letters; it only marks where the last character stops.
  std::map<std::size_t, double> rooms{{text.characters.size(), 0}};
  for (std::size_t i = 0; i < text.letters.size(); ++i) {
    const double end =
        i + 1 < text.letters.size() ? text.letters[i + 1].x : text.letters.front().x + text.width;
    rooms[text.letters[i].character] += end - text.letters[i].x;
  }
  const auto unitsBefore = [&](std::size_t byte) {
    return toUtf16(std::string_view(text.characters).substr(0, byte)).size();
  };
  for (auto place = rooms.begin(); std::next(place) != rooms.end(); ++place) {
    // Room is shared by the UTF-16 units up to the next entry. If one letter of 600 steps stands
    // for "fi", each unit gets 300; two letters for one character add up instead.
    const std::size_t from = unitsBefore(place->first), to = unitsBefore(std::next(place)->first);
    const double room = std::max(0.0, place->second) * height;
    for (std::size_t k = from; k < to; ++k) distances[k] = step(room / double(to - from));
  }

  const std::size_t start = begin(Kind::text);
  for (const std::int64_t value : {0, 0, -1, -1, 2, 0, 0}) put(value);
  put(m.map(RealPoint{text.letters.front().x, 0}));
  constexpr std::size_t header = 76;
  // Distances must start at a multiple of four: three characters take 6 bytes, padded to 8, so the
  // distances begin at 76 + 8 = 84.
  const std::size_t textBytes = (characters.size() * 2 + 3) / 4 * 4;
  put(std::int64_t(characters.size()));
  put(std::int64_t(header));
  for (int i = 0; i < 5; ++i) put(0);
  put(std::int64_t(header + textBytes));
  for (const char16_t unit : characters) appendNumber(records_, static_cast<std::uint16_t>(unit));
  records_.resize(start + header + textBytes);
  for (const std::int32_t distance : distances) put(distance);
  end(start);
}

Result EmfWriter::finish(const Sink& sink) {
  // The last record repeats its own size at its end: 8 bytes of kind and size and three numbers
  // make 20.
  record(Kind::end, {0, 16, 20});
  const std::string content = std::move(records_);
  // The string is used again for the header, which therefore starts at 0, as end(0) expects.
  records_.clear();
  // Programs read who made it: a name, and none for the picture.
  constexpr std::u16string_view description(u"NubixEMF\0\0", 10);
  constexpr std::int64_t place = 108, signature = 0x464D4520, version = 0x10000;
  // Comes to 108 + 20 = 128. The description needs an even number of units, or end() would add
  // padding that this sum lacks.
  constexpr std::int64_t headerSize = place + 2 * std::int64_t(description.size());
  const double width = double(page_.width()), height = double(page_.height());
  const auto hundredths = [](double units) {
    return std::llround(units * 100 / unitsPerMillimetre);
  };
  const auto pixels = [](double units) {
    return std::llround(units * pixelsPerMillimetre / unitsPerMillimetre);
  };
  constexpr std::int64_t screen = 1000;  // in millimetres
  // This has to come before count_ is read below, because the header counts itself.
  begin(Kind::header);
  for (const std::int64_t value : {std::int64_t(0),
                                   std::int64_t(0),
                                   std::int64_t(pixels(width)),
                                   std::int64_t(pixels(height)),
                                   std::int64_t(0),
                                   std::int64_t(0),
                                   std::int64_t(hundredths(width)),
                                   std::int64_t(hundredths(height)),
                                   signature,
                                   version,
                                   headerSize + std::int64_t(content.size()),
                                   std::int64_t(count_),
                                   std::int64_t(tools_.size() + 1),
                                   std::int64_t(description.size()),
                                   place,
                                   std::int64_t(0),
                                   screen * pixelsPerMillimetre,
                                   screen * pixelsPerMillimetre,
                                   screen,
                                   screen,
                                   std::int64_t(0),
                                   std::int64_t(0),
                                   std::int64_t(0),
                                   screen * 1000,
                                   screen * 1000}) {
    put(value);
  }
  for (const char16_t letter : description) appendNumber(records_, std::uint16_t(letter));
  end(0);
  // The header goes out first, and if that fails the records are not sent.
  if (Result written = sink(records_); !written.ok()) return written;
  return sink(content);
}

}  // namespace

std::unique_ptr<Writer> makeEmfWriter(const EmfOptions& options) {
  return std::make_unique<EmfWriter>(options);
}

}  // namespace foreign
