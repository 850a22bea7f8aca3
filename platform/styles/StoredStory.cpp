/*
 * Stores texts and their frames as numbered fields and reads them back. Formats are shared by runs
 * and paragraphs: each is written once, ahead of the first paragraph that needs it, and from then
 * on named by its place among the formats of its kind. The reader collects them in the same order,
 * so that the places agree. Bad values make the reader fail, and readStory() then answers null,
 * while a frame is filled in place and the caller has to ask the reader.
 */
#include "styles/StoredStory.h"

#include <cstdlib>
#include <limits>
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
namespace ofFrame {
// The numbers follow from the order, so a new field belongs at the end: one put in between would
// shift those behind it, and stored frames would be misread.
enum : std::uint32_t {
  kind = 1,
  width,
  height,
  slant,
  path,
  fit,
  columnsAndAlignment,
  obstacle,
  isEndless,
};
}
namespace ofObstacle {
enum : std::uint32_t { outline = 1, wrap, distance, fewestLetters };
}

/// Formats in the order in which they are first met, written when they are.
template <class Format>
class FormatWriter {
 public:
  FormatWriter(wire::Writer& out, std::uint32_t field) : out_(out), field_(field) {}

  // Formats are told apart by address, not by content, so they have to live as long as the writer.
  // Runs with the formats A, B, A get the places 0, 1, 0, and A and B are written once each. The
  // writing happens during the call, into whatever message is open at that moment.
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
  // Only formats that came earlier in the bytes can be named. For any other place the reader fails
  // and the null goes into the story being built, which readStory() discards.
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
    // Below the space only the tab and the column break are let through; other control characters
    // make the reader fail.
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
      // Pairs of where a run ends and the place of its format: runs that end at 5 and 9 with the
      // formats 0 and 1 become 5, 0, 9, 1.
      std::vector<std::int64_t> ends;
      for (const text::Run& run : p.runs) {
        ends.push_back(run.end);
        ends.push_back(characterFormats.placeOf(run.format));
      }
      // Has to be asked before the message of the paragraph opens, like the formats of the runs
      // above: placeOf() may write a format, which would otherwise land inside the paragraph,
      // where the reader does not look for it.
      const std::int64_t ownFormat = paragraphFormats.placeOf(p.format);
      out.message(paragraph, [&] {
        out.text(characters, toUtf8(p.characters));
        writeRow(out, runs, ends);
        out.integer(format, ownFormat);
      });
    }
    // What holds for the whole story travels as text attributes, with set naming those that are
    // given. A story with neither gets no such field.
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
            // Goes by pairs; a single number left at the end has no partner and is passed over.
            for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
              // Checked as 64 bits, before the cast to int below could cut a large number down to
              // one that looks right.
              if (numbers[i] < 0 || numbers[i] > text::Story::mostCharacters) part.fail();
              p.runs.push_back(
                  {static_cast<int>(numbers[i]), formatAt(characterFormats, numbers[i + 1], part)});
            }
          }
          if (part.field() == format) p.format = formatAt(paragraphFormats, part.integer(), part);
        });
        // One more for the end of each paragraph, so that empty ones count too: paragraphs of 3
        // and 0 characters make 5. The sum is compared after every paragraph, long before it could
        // overflow.
        length += p.characters.size() + 1;
        if (p.runs.empty() || !p.format || length > text::Story::mostCharacters) field.fail();
        break;
      }
    }
  });
  if (paragraphs.empty()) in.fail();
  // Before the story is made: after a failure, runs may hold null formats.
  if (!in.ok()) return nullptr;
  return text::Story::of(std::move(paragraphs), whole.isVertical, whole.rules);
}

// The members are named one by one, so that this does not compile before a new one is stored too.
void write(wire::Writer& out, std::uint32_t field, const text::Frame& frame) {
  using Kind = text::Frame::Kind;
  const auto& [kind, width, height, slant, path, fit, isEndless, columns, alignment, obstacles,
               unknown] = frame;
  out.message(field, [&] {
    out.integer(ofFrame::kind, int(kind));
    if (width != 0) out.integer(ofFrame::width, width);
    if (height != 0) out.integer(ofFrame::height, height);
    if (slant != 0) out.integer(ofFrame::slant, slant);
    if (path) fills::write(out, ofFrame::path, *path);
    // The fit and the endless flag are stored for curves alone; frames of other kinds leave both
    // out.
    if (kind == Kind::curve) {
      const auto [isOnOtherSide, orientation, kept1, kept2, offset, vertical, distance, placement,
                  avoidsCorners] = fit;
      // Known by position only: the reader takes the numbers by index, so their order must stay,
      // and a new one can only go behind the last.
      writeRow(
          out, ofFrame::fit,
          std::initializer_list<std::int64_t>{isOnOtherSide, int(orientation), kept1, kept2, offset,
                                              int(vertical), distance, placement, avoidsCorners});
      if (isEndless) out.integer(ofFrame::isEndless, 1);
    }
    // Both are written if either differs from its default, as the reader takes both from this
    // field without asking set.
    if (columns != text::Columns() || alignment != text::Frame().verticalAlignment) {
      TXT_Attributes attributes;
      attributes.columns = columns;
      attributes.verticalAlignment = alignment;
      attributes.set = {text::Field::columns, text::Field::verticalAlignment};
      write(out, ofFrame::columnsAndAlignment, attributes);
    }
    for (const auto& [outline, wrap, distance, fewestLetters] : obstacles) {
      out.message(ofFrame::obstacle, [&] {
        if (outline) fills::write(out, ofObstacle::outline, *outline);
        out.integer(ofObstacle::wrap, int(wrap));
        out.integer(ofObstacle::distance, distance);
        out.integer(ofObstacle::fewestLetters, fewestLetters);
      });
    }
    // Fields that read() did not know go back out here, so that loading and saving does not lose
    // them.
    out.kept(unknown);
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
      case ofFrame::kind:
        frame.kind = readEnumeration(field, Kind::free, Kind::curve);
        break;
      case ofFrame::width:
        frame.width = field.integer<std::int32_t>();
        break;
      case ofFrame::height:
        frame.height = field.integer<std::int32_t>();
        break;
      case ofFrame::slant:
        frame.slant = field.integer<std::int32_t>();
        break;
      case ofFrame::path:
        frame.path = readPath(field);
        break;
      case ofFrame::fit: {
        std::vector<std::int32_t> numbers;
        readRow(field, [&](std::int64_t number) {
          // Numbers beyond 32 bits fail, since the cast would change them: 4294967297 would arrive
          // as 1.
          if (number != std::int32_t(number)) field.fail();
          numbers.push_back(std::int32_t(number));
        });
        // The size is asked first, so that the indices behind it exist. The orientation goes from
        // 0 to 3, the vertical place from 0 to 4 and the placement from 1 to 4; the first two are
        // checked because they are cast to enumerations next.
        if (numbers.size() < 8 || numbers[1] < 0 || numbers[1] > 3 || numbers[5] < 0 ||
            numbers[5] > 4 || numbers[7] < 1 || numbers[7] > 4) {
          return field.fail();
        }
        frame.fit = {numbers[0] != 0, FITTEXTDATA::Orientation(numbers[1]), numbers[2], numbers[3],
                     numbers[4],      FITTEXTDATA::Vertical(numbers[5]),    numbers[6], numbers[7]};
        // The ninth number may be missing; corners are then not avoided.
        frame.fit.avoidsCorners = numbers.size() > 8 && numbers[8] != 0;
        break;
      }
      case ofFrame::isEndless:
        frame.isEndless = field.integer() != 0;
        break;
      case ofFrame::columnsAndAlignment: {
        TXT_Attributes attributes;
        read(field, attributes);
        frame.columns = attributes.columns;
        frame.verticalAlignment = attributes.verticalAlignment;
        break;
      }
      case ofFrame::obstacle: {
        text::Obstacle& o = frame.obstacles.emplace_back();
        readInside(field, [&](wire::Reader& part) {
          if (part.field() == ofObstacle::outline) o.outline = readPath(part);
          if (part.field() == ofObstacle::wrap) {
            // The two names are the first and the last value allowed, so a new kind of wrap
            // outside them needs this line changed as well.
            o.wrap = readEnumeration(part, text::Wrap::contourLeft, text::Wrap::boxAboveAndBelow);
          }
          if (part.field() == ofObstacle::distance) o.distance = part.integer<std::int32_t>();
          if (part.field() == ofObstacle::fewestLetters)
            o.fewestLetters = part.integer<std::int32_t>();
        });
        if (!o.outline) field.fail();
        break;
      }
      default:
        field.keep(frame.unknown);
    }
  });
  // Asked after all fields are read, as kind and path may come in either order.
  if ((frame.kind == Kind::shape || frame.kind == Kind::curve) && !frame.path) in.fail();
  // All corners have to be places.
  constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();
  // Added in 64 bits, where the sum cannot overflow: a width of 2000000000 with a slant of
  // 1000000000 gives 3000000000, more than 2147483647, and fails. The lowest 32-bit height fails
  // too, as its positive counterpart does not fit.
  if (std::abs(std::int64_t(frame.width) + frame.slant) > most ||
      std::abs(std::int64_t(frame.height)) > most)
    in.fail();
}

}  // namespace styles
