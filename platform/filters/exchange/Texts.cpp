#include "filters/exchange/Texts.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "base/Text.h"
#include "filters/exchange/Fitting.h"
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

std::shared_ptr<text::CharacterFormat> formatOf(const Text& run, const std::string& family) {
  auto format = std::make_shared<text::CharacterFormat>();
  const auto lineOf = [](bool is) { return is ? text::LineKind::thin : text::LineKind::none; };
  format->types.fill({.family = family,
                      .size = std::clamp(toUnit(run.size), text::smallestSize, text::largestSize),
                      .style = run.style,
                      .underline = lineOf(run.isUnderlined),
                      .strikeout = lineOf(run.isStruckOut)});
  format->link = run.address;
  format->verticalShift = millionths(run.rise / format->types.front().size);
  return format;
}

fills::Outline penOf(const foreign::Line& line) {
  const fills::OutlinePtr pen = outlineOf(line);
  return pen ? *pen : fills::Outline::none();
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

/// Where lines are broken between words alone, as other programs do: a frame breaks a word that is
/// wider than itself. Null where there is none.
std::shared_ptr<const text::Story> brokenBetweenWords(const text::Layout& free, double width) {
  struct Span {
    double left = HUGE_VAL;
    double right = -HUGE_VAL;
  };
  const auto& story = free.story();
  const std::u32string characters = toUtf32(story->text());
  std::vector<Span> spans(characters.size());
  for (const text::PlacedGlyph& glyph : free.contents(0, {0, story->length()}).glyphs) {
    if (glyph.sign != 0 || std::size_t(glyph.position) >= spans.size()) continue;
    Span& span = spans[std::size_t(glyph.position)];
    span.left = std::min(span.left, glyph.matrix.c);
    span.right =
        std::max(span.right, glyph.matrix.c + glyph.face->advance(glyph.glyph) * glyph.matrix.a);
  }
  std::vector<int> breaks;
  bool hasWideWord = false;
  double lineLeft = HUGE_VAL;
  for (std::size_t begin = 0; begin < characters.size();) {
    const std::size_t end = std::min(characters.find_first_of(U" \n", begin), characters.size());
    Span word;
    for (std::size_t i = begin; i < end; ++i) {
      word = {std::min(word.left, spans[i].left), std::max(word.right, spans[i].right)};
    }
    hasWideWord = hasWideWord || word.right - word.left > width;
    if (word.right - lineLeft > width) {
      breaks.push_back(int(begin) - 1);
      lineLeft = word.left;
    }
    lineLeft = end < characters.size() && characters[end] == U'\n' ? HUGE_VAL
                                                                   : std::min(lineLeft, word.left);
    begin = end + 1;
  }
  if (!hasWideWord) return nullptr;
  std::shared_ptr<const text::Story> broken = story;
  for (auto place = breaks.rbegin(); place != breaks.rend(); ++place) {
    broken = broken->replace({*place, *place + 1}, "\n").story;
  }
  return broken;
}

/// In a frame as wide as the file says and as deep as the text needs, where its lines are longer.
SetText wrapped(const SetText& free, const Text& first) {
  if (first.wrapWidth < first.size || free.layout->inkBox(0).width() <= first.wrapWidth)
    return free;
  if (const auto broken = brokenBetweenWords(*free.layout, first.wrapWidth)) {
    return {text::Layout::of(broken, {text::Frame()}), free.toPage, free.replacedFonts};
  }
  text::Frame frame;
  frame.kind = text::Frame::Kind::box;
  frame.width = toUnit(std::min(first.wrapWidth, largestSide));
  frame.height = toUnit(largestSide);
  auto layout = text::Layout::of(free.layout->story(), {frame});
  if (layout->overflows()) return free;
  frame.height = toUnit(layout->depth(0) + first.size / 2);
  const Matrix toAnchor = Matrix::translation(-frame.width * int(first.anchor) / 2.0, 0);
  return {layout->updated(layout->story(), {frame}), then(toAnchor, free.toPage),
          free.replacedFonts};
}

/// Behind the last letters of the lines, on average.
double roomBehindLines(const text::Layout& layout) {
  const std::vector<text::Line> lines = layout.lines(0);
  double room = 0;
  for (const text::Line& line : lines) {
    const std::vector<text::PlacedGlyph> glyphs = layout.contents(0, line.range).glyphs;
    if (glyphs.empty()) continue;
    const text::PlacedGlyph& last = glyphs.back();
    room += foreign::roomBehind(*last.face, last.glyph) * last.matrix.a;
  }
  return room / std::max(double(lines.size()), 1.0);
}

/// Below the baseline.
double depthOf(const fonts::Face& face, double size) {
  return -face.outline(face.glyph(U'p')).box.bottom * size / fonts::em;
}

/// Room between the characters of a run that its letters don't need.
struct Extra {
  int behind = 0;  ///< how many characters of the paragraph
  double room = 0;
};

std::vector<Extra> extrasOf(const text::Paragraph& paragraph, int begin,
                            const std::vector<double>& blanks, double gap) {
  std::vector<Extra> extras;
  const std::u32string& characters = paragraph.characters;
  std::size_t place = std::size_t(begin);
  for (const double room : blanks) {
    place = characters.find_first_not_of(U' ', characters.find(U' ', place));
    if (place == characters.npos) break;
    if (room != 0) extras.push_back({int(place), room});
  }
  if (gap != 0 && paragraph.length() > begin) extras.push_back({paragraph.length(), gap});
  return extras;
}

/// Where all blanks of a line are alike, the line has wide blanks.
bool spreadWords(text::Paragraph& paragraph, const std::vector<double>& blanks, double blank,
                 double tolerance) {
  if (blanks.empty() || paragraph.characters.find(U"  ") != std::u32string::npos) return false;
  const auto [least, most] = std::ranges::minmax(blanks);
  if (most - least > tolerance) return false;
  const double mean = std::accumulate(blanks.begin(), blanks.end(), 0.0) / double(blanks.size());
  auto format = std::make_shared<text::ParagraphFormat>(*paragraph.format);
  format->spacing.word = std::max(0, millionths(1 + mean / blank));
  paragraph.format = std::move(format);
  return true;
}

}  // namespace

SetText setText(const std::vector<Text>& runs) {
  const Text& first = runs.front();
  Matrix toPage = first.curve ? Matrix() : first.matrix;
  const auto second = std::ranges::find(runs, true, &Text::beginsNextLine);
  std::vector<text::Paragraph> paragraphs{paragraphOf(
      first, (first.lineDistance > 0 || second == runs.end() ? first : *second).lineDistance)};
  std::map<std::string, std::string> replacedFonts;
  bool isOfOtherFont = false;
  double lowest = 0;
  for (std::size_t i = 0; i < runs.size(); ++i) {
    Text run = runs[i];
    if (run.beginsNextLine && i > 0) paragraphs.push_back(paragraphOf(first, run.lineDistance));
    const ChosenFont font = fontFor(run);
    isOfOtherFont = isOfOtherFont || font.isSubstitute;
    if (font.isReplaced) replacedFonts.emplace(run.family, font.face->family());
    const int capitals = font.face ? font.face->metrics().capitalHeight : 0;
    if (run.capitalHeight > 0 && capitals > 0) run.size *= run.capitalHeight * fonts::em / capitals;
    if (font.face) lowest = depthOf(*font.face, run.size);
    const bool isAlone = runs.size() == 1 && !first.curve;
    Fitting fitting = fittingOf(run, font, isAlone);
    toPage =
        then(Matrix::scaling(fitting.stretch, run.fit == Text::Fit::scaled ? fitting.stretch : 1),
             toPage);

    const auto format = formatOf(run, font.family);
    if (i > 0) {
      const fills::FillPtr own = fillOf(run.fill, {});
      const bool isAsFirst = run.fill.colour == first.fill.colour &&
                             bool(run.fill.gradient) == bool(first.fill.gradient);
      if (!isAsFirst) format->fill = own ? own : std::make_shared<fills::Fill>();
      const fills::Outline pen = penOf(run.line);
      if (pen != penOf(first.line)) format->outline = std::make_shared<fills::Outline>(pen);
    }
    // Room between letters counts in blanks.
    const double part = font.face ? font.face->advance(font.face->glyph(U' ')) : 0;
    const double blank = std::max(part * run.size / fonts::em, 1.0);
    format->kerning = millionths(fitting.letterSpace / blank);

    text::Paragraph& paragraph = paragraphs.back();
    const int begin = paragraph.length();
    paragraph.characters += text::cleaned(run.characters, true).front();
    if (isAlone && spreadWords(paragraph, fitting.blanks, blank, run.size / 15)) {
      fitting.blanks.clear();
    }
    double gap = 0;
    if (i + 1 < runs.size() && runs[i + 1].continuesLine) {
      const std::size_t blanks = run.characters.size() - (run.characters.find_last_not_of(' ') + 1);
      gap = runs[i + 1].gap + run.wordSpace * double(blanks);
    }
    int end = begin;
    const auto add = [&](int to, std::shared_ptr<const text::CharacterFormat> look) {
      if (to > end) paragraph.runs.push_back({to, std::move(look)});
      end = std::max(end, to);
    };
    for (const Extra& extra : extrasOf(paragraph, begin, fitting.blanks, gap)) {
      auto wide = std::make_shared<text::CharacterFormat>(*format);
      wide->kerning = millionths((fitting.letterSpace + extra.room) / blank);
      add(extra.behind - 1, format);
      add(extra.behind, std::move(wide));
    }
    add(paragraph.length(), format);
  }

  SetText set{text::Layout::of(text::Story::of(std::move(paragraphs)), {text::Frame()}), toPage,
              std::move(replacedFonts)};
  if (first.curve) return set;
  if (first.capitalHeight > 0 && first.width == 0 && first.anchor != Text::Anchor::start) {
    const double shift = roomBehindLines(*set.layout) * int(first.anchor) / 2;
    set.toPage = then(Matrix::translation(shift, 0), set.toPage);
  }
  if (first.standsOnLowest) set.toPage = then(Matrix::translation(0, lowest), set.toPage);
  if (first.wrapWidth <= 0 && first.lift == 0) return set;
  Text room = first;
  // Other letters run a little wider, which must break no line that was whole.
  if (isOfOtherFont && first.capitalHeight > 0) room.wrapWidth *= 1.1;
  set = wrapped(set, room);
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
