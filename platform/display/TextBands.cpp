#include "display/TextBands.h"

#include <algorithm>
#include <span>

#include "document/TextFrames.h"
#include "fills/Outline.h"
#include "text/Layout.h"

namespace display {

namespace {

using document::Node;
using text::Line;

/// A letter may change how those look that stand so near to it.
constexpr int reachOfChange = 8;

bool draws(const fills::OutlinePtr& outline) {
  return outline && !outline->isNone();
}

bool staysInLine(const text::Paragraph& paragraph) {
  const auto strays = [](const text::Run& run) {
    const text::CharacterFormat& format = *run.format;
    return format.angle != 0 || format.verticalShift != 0 || draws(format.outline);
  };
  return !paragraph.format->bullet.isOn && !paragraph.format->dropCap.isOn &&
         std::ranges::none_of(paragraph.runs, strays);
}

/// On the page, and without a width. Marks and other scripts reach over the line's own height.
Rect bandOf(const Line& line, const Matrix& toPage) {
  const double margin = (line.ascent - line.descent) / 2;
  return toPage.mapBox({0, toUnit(line.start.y + line.ascent + margin), 0,
                        toUnit(line.start.y + line.descent - margin)});
}

/// To the end of a later line.
void extend(std::optional<text::Range>& range, const Line& line) {
  // From inside the line, so that the one before it does not count as touched.
  if (!range) range = {std::min(line.range.begin + 1, line.range.end), 0};
  range->end = line.range.end;
}

text::Contents contentsOf(const Node& text, const std::optional<text::Range>& range) {
  return range ? text.details->layout->contents(text.details->frame, *range) : text::Contents();
}

bool isSameGlyph(const text::PlacedGlyph& a, const text::PlacedGlyph& b) {
  return a.face == b.face && a.glyph == b.glyph && a.matrix == b.matrix &&
         a.format->fill == b.format->fill;
}

/// Whether all paragraphs that differ between two stories have one format.
bool keepsParagraphFormat(const text::Story& a, const text::Story& b) {
  const auto shared = a.paragraphs().sharedWith(b.paragraphs());
  const text::ParagraphFormat* format = nullptr;
  for (const text::Story* story : {&a, &b}) {
    for (int i = shared.atStart; i < story->paragraphCount() - shared.atEnd; ++i) {
      const text::ParagraphFormat* const own = story->paragraph(i).format.get();
      if (format && own != format && !(*own == *format)) return false;
      format = own;
    }
  }
  return format != nullptr;
}

}  // namespace

bool isSetInBands(const Node& node) {
  if (!isText(node) || node.transformation.b != 0 || node.transformation.d != 0 ||
      draws(node.outline) || node.details->transparency || node.details->lens ||
      node.details->bends) {
    return false;
  }
  const text::Frame::Kind kind = frameOf(node).kind;
  const text::Story& story = *node.details->layout->story();
  if (kind == text::Frame::Kind::curve || story.isVertical()) return false;
  const text::Range shown = node.details->layout->shown(node.details->frame);
  const int last = story.place(shown.end).paragraph;
  for (int i = story.place(shown.begin).paragraph; i <= last; ++i) {
    if (!staysInLine(story.paragraph(i))) return false;
  }
  return true;
}

std::optional<text::Range> rangeInBand(const Node& text, const Rect& area) {
  std::optional<text::Range> range;
  for (const Line& line : text.details->layout->lines(text.details->frame)) {
    const Rect band = bandOf(line, text.transformation);
    if (band.top < area.bottom || band.bottom > area.top) continue;
    extend(range, line);
  }
  return range;
}

std::optional<Rect> changedInk(const Node& before, const Node& after) {
  if (!isSetInBands(before) || !isSetInBands(after) || frameOf(before) != frameOf(after)) return {};
  // Without a frame, the fill is laid over the letters there are.
  if (frameOf(after).kind == text::Frame::Kind::free) return {};
  const text::Story& old = *before.details->layout->story();
  const text::Story& now = *after.details->layout->story();
  if (!keepsParagraphFormat(old, now)) return {};

  const text::Range changed = changedPart(old, now);
  const int growth = now.length() - old.length();
  const auto isKept = [&](const Line& was, const Line& is) {
    const bool isBefore = is.range.end + reachOfChange < changed.begin;
    const bool isBehind = is.range.begin - reachOfChange > changed.end;
    const int moved = isBehind ? growth : 0;
    return (isBefore || isBehind) && was.start == is.start && was.end == is.end &&
           is.range == text::Range{was.range.begin + moved, was.range.end + moved};
  };
  const auto were = before.details->layout->lines(before.details->frame);
  const auto are = after.details->layout->lines(after.details->frame);
  std::optional<text::Range> gone, come;
  for (std::size_t i = 0; i < std::max(were.size(), are.size()); ++i) {
    if (i < were.size() && i < are.size() && isKept(were[i], are[i])) continue;
    if (i < were.size()) extend(gone, were[i]);
    if (i < are.size()) extend(come, are[i]);
  }
  const text::Contents was = contentsOf(before, gone);
  const text::Contents is = contentsOf(after, come);
  const auto same = std::size_t(std::ranges::mismatch(was.glyphs, is.glyphs, isSameGlyph).in1 -
                                was.glyphs.begin());
  Rect ink;
  for (const text::Contents* contents : {&was, &is}) {
    for (const text::PlacedGlyph& glyph : std::span(contents->glyphs).subspan(same)) {
      ink.include(glyph.matrix.mapBox(glyph.face->outline(glyph.glyph).box));
    }
    for (const text::Decoration& bar : contents->decorations) ink.include(bar.outline.pointBox());
  }
  return after.transformation.mapBox(ink);
}

}  // namespace display
