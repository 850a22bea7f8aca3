#include "filters/exchange/Texts.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "filters/exchange/Looks.h"
#include "filters/foreign/Letters.h"
#include "geometry/Ruler.h"
#include "text/Plain.h"

namespace filters {
namespace {

using foreign::Text;

constexpr double largestSide = 10'000.0 * unitsPerMillimetre;

text::Millionths millionths(double ratio) {
  return toUnit(std::clamp(ratio, -20.0, 20.0) * text::whole);
}

/// Files write the names of fonts without their blanks, or with too many.
bool isWanted(const fonts::Found& found, const std::string& family) {
  const auto bare = [](std::string name) {
    std::erase(name, ' ');
    return toLower(name);
  };
  return found.face && bare(found.face->family()) == bare(family);
}

/// It names no font, but a kind of them.
bool isGeneric(const std::string& family) {
  return family.empty() || family == "sans-serif" || family == "serif" || family == "monospace";
}

/// How a run is made as long as the file says.
struct Length {
  double stretch = 1;
  double letterSpace = 0;
};

Length lengthOf(const Text& run, bool isSubstitute, bool mayStretch) {
  if (run.width <= 0) return {.letterSpace = run.letterSpace};
  Text natural = run;
  natural.width = 0;
  const double usual = foreign::withLetters(natural).width;
  // Another font runs wider or narrower: the text keeps its length, so that it fits where it
  // stands.
  if (isSubstitute && mayStretch && usual > 0) {
    return {.stretch = std::clamp(run.width / usual, 0.5, 2.0)};
  }
  // Files know the end of their last letter only roughly.
  const std::size_t letters = toUtf32(run.characters).size();
  if (letters < 2 || std::abs(run.width - usual) < run.size / 2) return {};
  return {.letterSpace = (run.width - usual) / double(letters - 1)};
}

std::shared_ptr<text::CharacterFormat> formatOf(const Text& run, const std::string& family) {
  auto format = std::make_shared<text::CharacterFormat>();
  const auto lineOf = [](bool is) { return is ? text::LineKind::thin : text::LineKind::none; };
  format->types.fill({.family = family,
                      .size = std::clamp(toUnit(run.size), text::smallestSize, text::largestSize),
                      .style = run.style,
                      .underline = lineOf(run.isUnderlined),
                      .strikeout = lineOf(run.isStruckOut)});
  format->verticalShift = millionths(run.rise / format->types.front().size);
  return format;
}

text::Paragraph paragraphOf(const Text& first, double lineDistance) {
  auto format = std::make_shared<text::ParagraphFormat>();
  if (first.anchor == Text::Anchor::middle && !first.curve) {
    format->alignment = text::Alignment::centre;
  } else if (first.anchor == Text::Anchor::end && !first.curve) {
    format->alignment = text::Alignment::right;
  }
  if (lineDistance > 0) {
    format->spacing.unit = text::SpacingUnit::length;
    format->spacing.line = toUnit(std::min(lineDistance, 2.0 * text::largestSize));
    format->spacing.before = 0;
  }
  text::Paragraph paragraph;
  paragraph.format = std::move(format);
  return paragraph;
}

/// In a frame as wide as the file says and as deep as the text needs, where its lines are longer.
SetText wrapped(const SetText& free, const Text& first) {
  if (first.wrapWidth < first.size || free.layout->inkBox(0).width() <= first.wrapWidth)
    return free;
  text::Frame frame;
  frame.kind = text::Frame::Kind::box;
  frame.width = toUnit(std::min(first.wrapWidth, largestSide));
  frame.height = toUnit(largestSide);
  auto layout = text::Layout::of(free.layout->story(), {frame});
  if (layout->overflows()) return free;
  frame.height = toUnit(layout->depth(0) + first.size / 2);
  const Matrix toAnchor = Matrix::translation(-frame.width * int(first.anchor) / 2.0, 0);
  return {layout->updated(layout->story(), {frame}), then(toAnchor, free.toPage)};
}

}  // namespace

SetText setText(const std::vector<Text>& runs) {
  const Text& first = runs.front();
  Matrix toPage = first.curve ? Matrix() : first.matrix;
  const auto second = std::ranges::find(runs, true, &Text::beginsNextLine);
  std::vector<text::Paragraph> paragraphs{paragraphOf(
      first, (first.lineDistance > 0 || second == runs.end() ? first : *second).lineDistance)};
  for (std::size_t i = 0; i < runs.size(); ++i) {
    const Text& run = runs[i];
    if (run.beginsNextLine && i > 0) paragraphs.push_back(paragraphOf(first, run.lineDistance));
    const fonts::Found found = fonts::Library::installed().find(run.family, run.style);
    const bool isSubstitute = !isWanted(found, run.family);
    const bool keepsName = !found.face || (isSubstitute && !isGeneric(run.family));
    const Length length = lengthOf(run, isSubstitute, runs.size() == 1 && !first.curve);
    toPage = then(Matrix::scaling(length.stretch, 1), toPage);

    const auto format = formatOf(run, keepsName ? run.family : found.face->family());
    if (i > 0) {
      const fills::FillPtr own = fillOf(run.fill, {});
      const bool isAsFirst = run.fill.colour == first.fill.colour &&
                             bool(run.fill.gradient) == bool(first.fill.gradient);
      if (!isAsFirst) format->fill = own ? own : std::make_shared<fills::Fill>();
    }
    // Room between letters counts in blanks.
    const double blank = found.face ? found.face->advance(found.face->glyph(U' ')) : 0;
    const double perBlank = 1 / std::max(blank * run.size / fonts::em, 1.0);
    format->kerning = millionths(length.letterSpace * perBlank);

    text::Paragraph& paragraph = paragraphs.back();
    const int begin = paragraph.length();
    paragraph.characters += text::cleaned(run.characters, true).front();
    const double gap = i + 1 < runs.size() && runs[i + 1].continuesLine ? runs[i + 1].gap : 0;
    if (gap == 0 || paragraph.length() == begin) {
      paragraph.runs.push_back({paragraph.length(), format});
      continue;
    }
    if (paragraph.length() - 1 > begin) paragraph.runs.push_back({paragraph.length() - 1, format});
    auto last = std::make_shared<text::CharacterFormat>(*format);
    last->kerning = millionths((length.letterSpace + gap) * perBlank);
    paragraph.runs.push_back({paragraph.length(), std::move(last)});
  }

  SetText set{text::Layout::of(text::Story::of(std::move(paragraphs)), {text::Frame()}), toPage};
  if (first.curve || (first.wrapWidth <= 0 && first.lift == 0)) return set;
  set = wrapped(set, first);
  const std::vector<text::Line> lines = set.layout->lines(0);
  if (lines.empty()) return set;
  const double baseline = std::lerp(lines.front().start.y, lines.back().start.y, first.lift);
  set.toPage = then(Matrix::translation(0, -baseline), set.toPage);
  return set;
}

FITTEXTDATA fitOf(const Text& text) {
  using Placement = FITTEXTDATA::OpenPlacement;
  constexpr Placement placements[] = {Placement::start, Placement::middle, Placement::end};
  const double anchor = geometry::Ruler(*text.curve).length() * int(text.anchor) / 2;
  return {.offset = toUnit(std::clamp(text.curveOffset - anchor, -largestSide, largestSide)),
          .placement = int(placements[int(text.anchor)])};
}

}  // namespace filters
