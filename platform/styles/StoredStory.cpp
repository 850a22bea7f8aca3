#include "styles/StoredStory.h"

#include <unordered_map>

#include "base/Text.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "styles/StoredText.h"

namespace styles {
namespace {

using fills::readEnumeration;
using fills::readInside;
using fills::readRow;
using fills::writeRow;

// Numbers of the fields. One that was ever written keeps its meaning for good.
enum StoryField : std::uint32_t { characterFormat = 1, paragraphFormat, paragraph, common };
enum ParagraphField : std::uint32_t { characters = 1, runs, format };
enum FrameField : std::uint32_t {
  kind = 1,
  width,
  height,
  slant,
  path,
  fit,
  columnsAndAlignment,
  obstacle
};
enum ObstacleField : std::uint32_t { obstacleOutline = 1, wrap, distance };

/// Formats in the order in which they are first met, written when they are.
template <class Format>
class FormatWriter {
 public:
  FormatWriter(wire::Writer& out, std::uint32_t field) : out_(out), field_(field) {}

  std::int64_t placeOf(const std::shared_ptr<const Format>& format) {
    const auto next = static_cast<std::int64_t>(places_.size());
    const auto [place, isNew] = places_.try_emplace(format.get(), next);
    if (isNew) write(out_, field_, *format);
    return place->second;
  }

 private:
  wire::Writer& out_;
  std::uint32_t field_;
  std::unordered_map<const Format*, std::int64_t> places_;
};

template <class Format>
std::shared_ptr<const Format> formatAt(const std::vector<std::shared_ptr<const Format>>& formats,
                                       std::int64_t place, wire::Reader& in) {
  if (place >= 0 && place < std::ssize(formats)) return formats[static_cast<std::size_t>(place)];
  in.fail();
  return nullptr;
}

template <class Format>
std::shared_ptr<const Format> readFormat(wire::Reader& in) {
  auto format = std::make_shared<Format>();
  read(in, *format);
  return format;
}

std::u32string readCharacters(wire::Reader& in) {
  std::u32string text = toUtf32(in.text());
  for (const char32_t c : text) {
    const bool isAllowed = c >= U' ' || c == U'\t' || c == text::columnBreak;
    if (!isAllowed) in.fail();
  }
  return text;
}

}  // namespace

void write(wire::Writer& out, std::uint32_t field, const text::Story& story) {
  out.message(field, [&] {
    FormatWriter<text::CharacterFormat> characterFormats(out, characterFormat);
    FormatWriter<text::ParagraphFormat> paragraphFormats(out, paragraphFormat);
    for (int i = 0; i < story.paragraphCount(); ++i) {
      const text::Paragraph& p = story.paragraph(i);
      std::vector<std::int64_t> ends;
      for (const text::Run& run : p.runs) {
        ends.push_back(run.end);
        ends.push_back(characterFormats.placeOf(run.format));
      }
      const std::int64_t ownFormat = paragraphFormats.placeOf(p.format);
      out.message(paragraph, [&] {
        out.text(characters, toUtf8(p.characters));
        writeRow(out, runs, ends);
        out.integer(format, ownFormat);
      });
    }
    TXT_Attributes whole;
    whole.isVertical = story.isVertical();
    if (whole.isVertical) whole.set.add(text::Field::verticalWriting);
    whole.rules = story.lineBreakRules();
    if (whole.rules) whole.set.add(text::Field::lineBreakRules);
    if (!whole.set.isEmpty()) write(out, common, whole);
  });
}

std::shared_ptr<const text::Story> readStory(wire::Reader& in) {
  std::vector<std::shared_ptr<const text::CharacterFormat>> characterFormats;
  std::vector<std::shared_ptr<const text::ParagraphFormat>> paragraphFormats;
  std::vector<text::Paragraph> paragraphs;
  TXT_Attributes whole;
  std::size_t length = 0;

  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case characterFormat:
        characterFormats.push_back(readFormat<text::CharacterFormat>(field));
        break;
      case paragraphFormat:
        paragraphFormats.push_back(readFormat<text::ParagraphFormat>(field));
        break;
      case common:
        read(field, whole);
        break;
      case paragraph: {
        text::Paragraph& p = paragraphs.emplace_back();
        readInside(field, [&](wire::Reader& part) {
          if (part.field() == characters) p.characters = readCharacters(part);
          if (part.field() == runs) {
            std::vector<std::int64_t> numbers;
            readRow(part, [&](std::int64_t number) { numbers.push_back(number); });
            for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
              if (numbers[i] < 0 || numbers[i] > text::Story::mostCharacters) part.fail();
              p.runs.push_back(
                  {static_cast<int>(numbers[i]), formatAt(characterFormats, numbers[i + 1], part)});
            }
          }
          if (part.field() == format) p.format = formatAt(paragraphFormats, part.integer(), part);
        });
        length += p.characters.size() + 1;
        if (p.runs.empty() || !p.format || length > text::Story::mostCharacters) field.fail();
        break;
      }
    }
  });
  if (paragraphs.empty()) in.fail();
  if (!in.ok()) return nullptr;
  return text::Story::of(std::move(paragraphs), whole.isVertical, whole.rules);
}

void write(wire::Writer& out, std::uint32_t field, const text::Frame& frame) {
  using Kind = text::Frame::Kind;
  out.message(field, [&] {
    out.integer(kind, int(frame.kind));
    if (frame.width != 0) out.integer(width, frame.width);
    if (frame.height != 0) out.integer(height, frame.height);
    if (frame.slant != 0) out.integer(slant, frame.slant);
    if (frame.path) fills::write(out, path, *frame.path);
    if (frame.kind == Kind::curve) {
      const FITTEXTDATA& f = frame.fit;
      writeRow(
          out, fit,
          std::initializer_list<std::int64_t>{f.isOnOtherSide, int(f.orientation), f.kept1, f.kept2,
                                              f.offset, int(f.vertical), f.distance, f.placement});
    }
    TXT_Attributes attributes;
    attributes.columns = frame.columns;
    attributes.verticalAlignment = frame.verticalAlignment;
    attributes.set = {text::Field::columns, text::Field::verticalAlignment};
    if (frame.columns != text::Columns() ||
        frame.verticalAlignment != text::Frame().verticalAlignment) {
      write(out, columnsAndAlignment, attributes);
    }
    for (const text::Obstacle& o : frame.obstacles) {
      out.message(obstacle, [&] {
        if (o.outline) fills::write(out, obstacleOutline, *o.outline);
        out.integer(wrap, int(o.wrap));
        out.integer(distance, o.distance);
      });
    }
    out.kept(frame.unknown);
  });
}

void read(wire::Reader& in, text::Frame& frame) {
  using Kind = text::Frame::Kind;
  const auto readPath = [](wire::Reader& field) {
    auto path = std::make_shared<geometry::Path>();
    fills::read(field, *path);
    return path;
  };
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case kind:
        frame.kind = readEnumeration(field, Kind::free, Kind::curve);
        break;
      case width:
        frame.width = field.integer<std::int32_t>();
        break;
      case height:
        frame.height = field.integer<std::int32_t>();
        break;
      case slant:
        frame.slant = field.integer<std::int32_t>();
        break;
      case path:
        frame.path = readPath(field);
        break;
      case fit: {
        std::vector<std::int32_t> numbers;
        readRow(field, [&](std::int64_t number) {
          if (number != std::int32_t(number)) field.fail();
          numbers.push_back(std::int32_t(number));
        });
        if (numbers.size() < 8 || numbers[1] < 0 || numbers[1] > 3 || numbers[5] < 0 ||
            numbers[5] > 4 || numbers[7] < 1 || numbers[7] > 4) {
          return field.fail();
        }
        frame.fit = {numbers[0] != 0, FITTEXTDATA::Orientation(numbers[1]), numbers[2], numbers[3],
                     numbers[4],      FITTEXTDATA::Vertical(numbers[5]),    numbers[6], numbers[7]};
        break;
      }
      case columnsAndAlignment: {
        TXT_Attributes attributes;
        read(field, attributes);
        frame.columns = attributes.columns;
        frame.verticalAlignment = attributes.verticalAlignment;
        break;
      }
      case obstacle: {
        text::Obstacle& o = frame.obstacles.emplace_back();
        readInside(field, [&](wire::Reader& part) {
          if (part.field() == obstacleOutline) o.outline = readPath(part);
          if (part.field() == wrap) {
            o.wrap = readEnumeration(part, text::Wrap::contourLeft, text::Wrap::boxAboveAndBelow);
          }
          if (part.field() == distance) o.distance = part.integer<std::int32_t>();
        });
        if (!o.outline) field.fail();
        break;
      }
      default:
        field.keep(frame.unknown);
    }
  });
  if ((frame.kind == Kind::shape || frame.kind == Kind::curve) && !frame.path) in.fail();
}

}  // namespace styles
