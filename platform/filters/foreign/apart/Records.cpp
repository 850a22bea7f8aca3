#include "filters/foreign/apart/Records.h"

#include <cstring>

#include "base/LittleEndian.h"
#include "base/Text.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/apart/Archive.h"
#include "geometry/Nodes.h"
#include "raster/Builder.h"

namespace foreign::apart {

namespace {

constexpr std::size_t sendAtOnce = 1 << 17;
/// No record may be larger, or a lie about its length could fill the memory.
constexpr std::uint64_t longestRecord = std::uint64_t(3) << 30;

}  // namespace

template <class Archive>
void carry(Archive& archive, colour::Colour& colour) {
  using colour::Colour;
  auto model = static_cast<std::int32_t>(colour.model());
  std::array<std::int32_t, 4> parts{colour[0], colour[1], colour[2], colour[3]};
  std::string ink;
  Colour look;
  if constexpr (Archive::isPacking) {
    if (colour.ink()) {
      // The number of an ink means something in one process only.
      model = static_cast<std::int32_t>(colour::Model::ink);
      ink = colour.ink()->name;
      look = colour.ink()->look;
    }
  }
  archive(model, parts);
  const bool isInk = model == static_cast<std::int32_t>(colour::Model::ink);
  if (isInk) archive(ink, look);
  if constexpr (!Archive::isPacking) {
    archive.expect(model >= 0 && model <= 25 && !look.isSpot() && isUtf8(ink));
    colour = isInk ? Colour::ofInk(ink, look, std::clamp(parts[1], 0, 100))
                   : Colour(static_cast<colour::Model>(model), parts);
  }
}

template <class Archive>
void carry(Archive& archive, Matrix& m) {
  archive(m.a, m.b, m.c, m.d, m.e, m.f);
}

template <class Archive>
void carry(Archive& archive, geometry::Path& path) {
  carryRow(archive, path.points);
  carryRow(archive, path.types);
  if constexpr (!Archive::isPacking) {
    const bool isWhole = path.isWellFormed();
    archive.expect(isWhole);
    if (isWhole) findJoints(path);
  }
}

template <class Archive>
void carry(Archive& archive, Stop& stop) {
  archive(stop.place, stop.colour, stop.opacity);
}

template <class Archive>
void carry(Archive& archive, Gradient& gradient) {
  archive(gradient.isRadial, gradient.light.x, gradient.light.y, gradient.toPage, gradient.stops);
  if constexpr (!Archive::isPacking) {
    archive.expect(!gradient.stops.empty() && length(gradient.light) < 1);
  }
}

template <class Archive>
void carry(Archive& archive, Line& line) {
  archive(line.colour);
  if (line.colour.isNone()) return;
  archive(line.opacity, line.overprints, line.isDrawnWithPath, line.pen.width,
          line.pen.sharpestMitre, line.pen.dashes, line.pen.dashOffset, line.pen.nibStretch,
          line.pen.nibAngle);
  carryChoice(archive, line.pen.cap, 3);
  carryChoice(archive, line.pen.join, 3);
}

template <class Archive>
void carry(Archive& archive, HatchLines& lines) {
  archive(lines.origin.x, lines.origin.y, lines.degrees, lines.step.x, lines.step.y, lines.line);
}

template <class Archive>
void carry(Archive& archive, Paint& paint) {
  archive(paint.colour, paint.gradient, paint.opacity, paint.overprints, paint.hatch);
}

template <class Archive>
void carry(Archive& archive, Shape& shape) {
  archive(shape.path, shape.matrix, shape.fill, shape.line);
  carryChoice(archive, shape.rule, 2);
}

template <class Archive>
void carry(Archive& archive, fonts::Style& style) {
  archive(style.weight, style.italic);
  if constexpr (!Archive::isPacking) archive.expect(style.weight >= 100 && style.weight <= 900);
}

template <class Archive>
void carry(Archive& archive, Text::Blank& blank) {
  archive(blank.from, blank.to);
}

template <class Archive>
void carry(Archive& archive, Text& text) {
  archive(text.characters, text.family, text.style, text.size, text.matrix, text.width,
          text.continuesLine, text.fill, text.line);
  archive(text.isUnderlined, text.isStruckOut, text.rise, text.gap, text.letterSpace,
          text.wordSpace, text.likeness, text.blanks, text.beginsNextLine, text.lineDistance,
          text.wrapWidth, text.lift, text.standsOnLowest, text.curve, text.curveOffset, text.turn,
          text.capitalHeight, text.lastLetter, text.address);
  carryChoice(archive, text.anchor, 3);
  carryChoice(archive, text.fit, 3);
  if constexpr (!Archive::isPacking) {
    archive.expect(isUtf8(text.characters) && isUtf8(text.family) && isUtf8(text.likeness) &&
                   isUtf8(text.address) && text.size >= 0);
  }
}

template <class Archive>
void carry(Archive& archive, RealPoint& point) {
  archive(point.x, point.y);
}

template <class Archive>
void carry(Archive& archive, Dimension& dimension) {
  archive(dimension.start, dimension.end, dimension.vertex, dimension.line, dimension.text,
          dimension.words, dimension.perMillimetre);
  carryChoice(archive, dimension.kind, 4);
  if constexpr (!Archive::isPacking) archive.expect(isUtf8(dimension.words));
}

template <class Archive>
void carry(Archive& archive, Group& group) {
  archive(group.name, group.clip, group.opacity, group.fading, group.stencil.matrix, group.address,
          group.window, group.tip, group.attributes, group.letters, group.isOneObject,
          group.dimension);
  carryChoice(archive, group.clipRule, 2);
  carryChoice(archive, group.mergeMode, 16);
}

template <class Archive>
void carry(Archive& archive, Flow::Run& run) {
  archive(run.characters, run.family, run.style, run.size, run.colour, run.isUnderlined,
          run.isStruckOut, run.isInSmallCapitals, run.elevation, run.rise);
  if constexpr (!Archive::isPacking) {
    archive.expect(isUtf8(run.characters) && isUtf8(run.family) && run.size >= 0);
  }
}

template <class Archive>
void carry(Archive& archive, Flow::Tab& tab) {
  archive(tab.place, tab.leader);
  carryChoice(archive, tab.alignment, 4);
}

template <class Archive>
void carry(Archive& archive, Flow::Paragraph& paragraph) {
  archive(paragraph.before, paragraph.after, paragraph.left, paragraph.right, paragraph.first,
          paragraph.lines, paragraph.runsLeft, paragraph.tabs, paragraph.cells, paragraph.runs);
  carryChoice(archive, paragraph.alignment, 4);
  if constexpr (!Archive::isPacking) archive.expect(!paragraph.runs.empty());
}

template <class Archive>
void carry(Archive& archive, Flow& flow) {
  archive(flow.paragraphs);
}

template <class Archive>
void carry(Archive& archive, Page& page) {
  bool hasZero = page.zero.has_value();
  Point zero = page.zero.value_or(Point());
  archive(page.area.left, page.area.top, page.area.right, page.area.bottom, page.name,
          page.worldScale, hasZero, zero.x, zero.y, page.coordinates);
  if constexpr (!Archive::isPacking) {
    archive.expect(page.worldScale > 0 && isUtf8(page.coordinates));
    if (hasZero) page.zero = zero;
  }
}

template <class Archive>
void carry(Archive& archive, Layer& layer) {
  archive(layer.name, layer.isVisible, layer.isPrinted, layer.isLocked, layer.colour,
          layer.lineType, layer.dashes, layer.id);
}

template <class Archive>
void carry(Archive& archive, raster::Rgb& colour) {
  archive(colour.red, colour.green, colour.blue);
}

template <class Archive>
void carry(Archive& archive, raster::FileHeader& header) {
  double horizontal = header.horizontal.perMetre(), vertical = header.vertical.perMetre();
  carryChoice(archive, header.kind, static_cast<int>(raster::Kind::mask));
  archive(header.size.width, header.size.height, header.planes, header.pages, header.isAnimated,
          horizontal, vertical);
  if constexpr (!Archive::isPacking) {
    header.horizontal = Resolution::perMetre(horizontal);
    header.vertical = Resolution::perMetre(vertical);
  }
}

/// Pictures have no empty state, so that they are made and not filled.
void pack(Packer& archive, const raster::Image& image, bool isAlpha = false) {
  auto kind = static_cast<std::int32_t>(image.kind());
  std::int32_t width = image.width(), height = image.height();
  const raster::Properties& properties = image.properties();
  double horizontal = properties.horizontal.perMetre(), vertical = properties.vertical.perMetre();
  auto palette = image.palette() ? image.palette()->colours() : std::vector<raster::Rgb>();
  auto profile = properties.profile ? properties.profile->bytes() : std::vector<std::uint8_t>();
  std::vector<colour::Colour> inks = properties.inks;
  archive(kind, width, height, horizontal, vertical, palette, inks);
  carryRow(archive, profile);
  archive.bytes(image.row(0), image.rowBytes() * static_cast<std::size_t>(height));
  bool hasAlpha = image.alpha() && !isAlpha;
  archive(hasAlpha);
  if (hasAlpha) pack(archive, *image.alpha(), true);
}

raster::ImagePtr unpackImage(Unpacker& archive, bool isAlpha = false) {
  std::int32_t kind = 0, width = 0, height = 0;
  double horizontal = 0, vertical = 0;
  std::vector<raster::Rgb> palette;
  std::vector<std::uint8_t> profile;
  std::vector<colour::Colour> inks;
  archive(kind, width, height, horizontal, vertical, palette, inks);
  carryRow(archive, profile);
  using raster::Kind;
  const bool isKnown = kind == int(Kind::rgb) || kind == int(Kind::cmyk) ||
                       kind == int(Kind::grey) || kind == int(Kind::blackWhite) ||
                       kind == int(Kind::palette) || kind == int(Kind::lab) ||
                       kind == int(Kind::rgb16) || kind == int(Kind::grey16) ||
                       kind == int(Kind::mask) || (kind == int(Kind::deviceN) && !inks.empty());
  archive.expect(isKnown && width > 0 && height > 0 && palette.size() <= 256);
  if (archive.isDamaged()) return nullptr;
  auto builder = raster::Builder::make(static_cast<Kind>(kind), {width, height}, int(inks.size()));
  if (!builder) {
    archive.fail();
    return nullptr;
  }
  archive.bytes(builder->row(0), builder->rowBytes() * static_cast<std::size_t>(height));
  builder->properties.horizontal = Resolution::perMetre(std::max(horizontal, 1.0));
  builder->properties.vertical = Resolution::perMetre(std::max(vertical, 1.0));
  builder->properties.inks = std::move(inks);
  if (!palette.empty()) {
    builder->properties.palette = std::make_shared<raster::Palette>(std::move(palette));
  }
  if (!profile.empty()) {
    if (auto read = colour::Profile::read(std::move(profile))) builder->properties.profile = *read;
  }
  bool hasAlpha = false;
  archive(hasAlpha);
  if (hasAlpha && !isAlpha) builder->properties.alpha = unpackImage(archive, true);
  return archive.isDamaged() ? nullptr : builder->finish();
}

/// Each record begins with its length.
void RecordWriter::record(char kind, const std::function<void(Packer&)>& pack) {
  const std::size_t start = waiting_.size();
  appendNumber(waiting_, std::uint64_t(0));
  const std::size_t content = waiting_.size();
  waiting_ += kind;
  Packer packer(waiting_);
  pack(packer);
  const std::uint64_t size = waiting_.size() - content;
  std::memcpy(&waiting_[start], &size, sizeof size);
  if (waiting_.size() >= sendAtOnce) {
    send_(waiting_);
    waiting_.clear();
  }
}

void RecordWriter::beginPage(const Page& page) {
  record('P', [&](Packer& to) { to(page); });
}
void RecordWriter::endPage() {
  record('p', [](Packer&) {});
}
void RecordWriter::beginLayer(const Layer& layer) {
  record('L', [&](Packer& to) { to(layer); });
}
void RecordWriter::endLayer() {
  record('l', [](Packer&) {});
}
void RecordWriter::beginGroup(const Group& group) {
  const std::uint32_t stencil = numberOf(group.stencil.image);
  record('G', [&](Packer& to) { to(group, stencil); });
}
void RecordWriter::endGroup() {
  record('g', [](Packer&) {});
}
void RecordWriter::shape(const Shape& shape) {
  record('s', [&](Packer& to) { to(shape); });
}
void RecordWriter::text(const Text& text) {
  record('t', [&](Packer& to) { to(text); });
}
void RecordWriter::flow(const Flow& flow) {
  record('f', [&](Packer& to) { to(flow); });
}
void RecordWriter::header(const raster::FileHeader& header) {
  record('h', [&](Packer& to) { to(header); });
}

void RecordWriter::lost(Loss loss) {
  record('x', [&](Packer& to) { to(static_cast<std::int32_t>(loss)); });
}

std::uint32_t RecordWriter::numberOf(const raster::ImagePtr& image) {
  if (!image) return 0;
  const auto [known, isNew] =
      pictures_.try_emplace(image, static_cast<std::uint32_t>(pictures_.size() + 1));
  if (isNew) record('I', [&](Packer& to) { pack(to, *image); });
  return known->second;
}

void RecordWriter::picture(const Picture& picture) {
  const std::uint32_t number = numberOf(picture.image);
  if (number != 0) record('i', [&](Packer& to) { to(picture.matrix, picture.isSmooth, number); });
}

void RecordWriter::finish(const Result& result) {
  record('.', [&](Packer& to) { to(result.ok(), result.reason()); });
  send_(waiting_);
  waiting_.clear();
}

/// A damaged length must not take all memory.
constexpr std::size_t mostAwaited = 256 << 20;

bool RecordReader::take(std::string_view bytes) {
  waiting_ += bytes;
  std::size_t at = 0;
  constexpr std::size_t header = sizeof(std::uint64_t);
  while (waiting_.size() - at >= header) {
    const auto size = numberAt<std::uint64_t>(waiting_, at);
    if (size == 0 || size > longestRecord) return false;
    if (waiting_.size() - at - header < size) {
      // Pictures are large: their memory is taken once.
      if (size < mostAwaited) waiting_.reserve(at + header + size);
      break;
    }
    if (!play(std::string_view(waiting_).substr(at + header, size))) return false;
    at += header + size;
  }
  waiting_.erase(0, at);
  return true;
}

bool RecordReader::play(std::string_view record) {
  Unpacker archive(record.substr(1));
  // Calls the port with a record of its type, when it is sound.
  const auto hand = [&]<class Record>(void (Port::*function)(const Record&)) {
    Record value;
    archive(value);
    if (!archive.isDamaged()) (port_.*function)(value);
    return !archive.isDamaged();
  };
  const auto takeImage = [&](raster::ImagePtr& image) {
    std::uint32_t number = 0;
    archive(number);
    archive.expect(number < pictures_.size());
    if (!archive.isDamaged()) image = pictures_[number];
    return !archive.isDamaged();
  };
  const char kind = record.front();
  if (kind == 'P' || kind == 'L' || kind == 'G') {
    // Pages hold layers and groups, layers hold groups, and those hold each other.
    if ((kind == 'P') != open_.empty() || (kind == 'L' && open_.back() != 'P')) return false;
    open_ += kind;
  } else if (kind == 'p' || kind == 'l' || kind == 'g') {
    if (open_.empty() || open_.back() != kind - 32) return false;
    open_.pop_back();
  } else if (open_.empty() && kind != '.' && kind != 'x' && kind != 'I' && kind != 'h') {
    return false;
  }
  switch (kind) {
    case 'P':
      return hand(&Port::beginPage);
    case 'p':
      port_.endPage();
      return true;
    case 'L':
      return hand(&Port::beginLayer);
    case 'l':
      port_.endLayer();
      return true;
    case 'G': {
      Group group;
      archive(group);
      if (!takeImage(group.stencil.image)) return false;
      if (auto curves = curvesOf(std::exchange(group.letters, {})); !curves.isEmpty()) {
        group.clip = std::make_shared<geometry::Path>(std::move(curves));
        group.clipRule = geometry::FillRule::nonZero;
      }
      port_.beginGroup(group);
      return true;
    }
    case 'g':
      port_.endGroup();
      return true;
    case 's':
      return hand(&Port::shape);
    case 't':
      return hand(&Port::text);
    case 'f':
      return hand(&Port::flow);
    case 'h':
      return hand(&Port::header);
    case 'I':
      pictures_.push_back(unpackImage(archive));
      return pictures_.back() != nullptr;
    case 'i': {
      Picture picture;
      archive(picture.matrix, picture.isSmooth);
      if (!takeImage(picture.image)) return false;
      port_.picture(picture);
      return true;
    }
    case 'x': {
      Loss loss{};
      carryChoice(archive, loss, static_cast<int>(Loss::count));
      if (!archive.isDamaged()) port_.lost(loss);
      return !archive.isDamaged();
    }
    case '.': {
      bool isOk = false;
      std::string reason;
      archive(isOk, reason);
      result_ = isOk ? Result() : Result::failure(reason);
      return !archive.isDamaged();
    }
    default:
      return false;
  }
}

}  // namespace foreign::apart
