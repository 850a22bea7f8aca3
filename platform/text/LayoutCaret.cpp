// Where the caret stands in a layout, where the mouse leads it and where the keys do.
#include <algorithm>
#include <cmath>

#include "text/LayoutParts.h"

namespace text {

namespace {

// Leads from a caret to its place in a frame and from a point in a frame back to a caret. Outward,
// `lineOf` finds the line of a story position, `standIn` the letter edge in it, and the area maps
// that edge into the frame. Inward, `flowAt` takes the point into the flow, the nearest line is
// chosen, and `caretIn` picks the letter edge. Lines and letters count characters from the start
// of their paragraph but carets from the start of the story, so `StandingLine::start` is added or
// taken off at each crossing. The layout is only read; what a row of steps remembers lies in the
// caller's `goal`.
double distanceTo(double value, double low, double high) {
  return std::max({low - value, value - high, 0.0});
}

/// Where a point of the flow lies for one line: on a closed curve every place comes round again.
RealPoint inLine(RealPoint flow, const LaidLine& line, const Area& area) {
  if (area.curve() && area.curve()->isClosed()) {
    const double round = area.curve()->length();
    // Whole rounds are added until the point is as near as it can be to the middle of the line.
    // With a curve 100 long, a line whose middle is at 95 and a point at 5, 90 / 100 rounds to 1
    // and the point becomes 105.
    flow.x += std::round((line.along + line.width / 2 - flow.x) / round) * round;
  }
  return flow;
}

// Depth grows downwards while ascent and descent are measured upwards from the baseline, so both
// are subtracted. A baseline at depth 100 with ascent 8 and descent -2 gives a line from 92 to
// 102.
double above(const StandingLine& line) {
  return line.depth - line.line->height.ascent;
}
double below(const StandingLine& line) {
  return line.depth - line.line->height.descent;
}

/// The letter that a caret at an offset belongs to; null in a line without letters.
const Letter* letterAt(const std::vector<Letter>& letters, int offset, bool isBehind) {
  // A caret that is not behind takes the letter that begins at the offset or holds it. If there is
  // none, as after the last letter, it falls back to the letter that ends there, as a caret behind
  // does from the start.
  const Letter* behind = nullptr;
  for (const Letter& letter : letters) {
    if (!isBehind && letter.begin <= offset && offset < letter.end) return &letter;
    if (letter.begin < offset && offset <= letter.end) behind = &letter;
  }
  return behind;
}

/// The caret's place in a line, and the height of the letters there.
struct Stand {
  // In the flow, not yet in the frame.
  double along;
  Height height;
};

Stand standIn(const StandingLine& standing, Caret caret) {
  const LaidLine& line = *standing.line;
  const int offset = caret.position - standing.start;
  const auto letters = lettersOf(line, *standing.paragraph);
  // At the very start of a line no letter of that line lies before the caret, so `isBehind` is
  // dropped there and the caret stands before the first letter.
  const Letter* letter = letterAt(letters, offset, caret.isBehind && offset > line.begin);
  if (!letter) {
    // Without letters, as in an empty paragraph, the caret stands where typing would begin: at the
    // right end if the paragraph runs from right to left.
    const bool runsLeft = standing.paragraph->paragraph->format->isRightToLeft;
    return {runsLeft ? line.along + line.width : line.along, line.height};
  }
  const bool isCap = line.kind == LaidLine::Kind::dropCap;
  return {letter->edge(offset), isCap ? line.height : letter->run->height};
}

/// How far the caret can go in a line: blanks count only at the end of a paragraph.
int lastStop(const StandingLine& standing) {
  const LaidLine& line = *standing.line;
  const std::u32string& characters = standing.paragraph->paragraph->characters;
  // A line that ends in a line break or column break does not count as last even at the end of the
  // characters, or the caret could stand behind the break and still be in the line before it. The
  // test for an empty line comes before `back()`, which needs at least one character.
  const bool isLast = line.end == int(characters.size()) && line.end > line.begin &&
                      characters.back() != lineBreak && characters.back() != columnBreak;
  return isLast ? line.end : line.visibleEnd;
}

/// Where the caret goes on a click: the nearest edge of the nearest letter.
Caret caretIn(const StandingLine& standing, double along) {
  const int end = lastStop(standing);
  // Stays as it is when the line has no letters.
  Caret best{standing.start + standing.line->begin, false};
  double smallest = HUGE_VAL;
  for (const Letter& letter : lettersOf(*standing.line, *standing.paragraph)) {
    if (letter.begin >= end) continue;
    for (int i = 0; i <= letter.parts; ++i) {
      // One letter may stand for several characters and have stops inside it. With begin 4, end 7
      // and 3 parts the stops are 4, 5, 6 and 7; with 1 part they are only 4 and 7.
      const int offset = letter.begin + (letter.end - letter.begin) * i / letter.parts;
      const double distance = std::abs(letter.edge(offset) - along);
      // Where two letters share an edge, the one that comes first in the list keeps it, and
      // `isBehind` records which side was taken.
      if (distance < smallest) {
        smallest = distance;
        best = {standing.start + offset, offset == letter.end};
      }
    }
  }
  return best;
}

/// The caret behind the next letter on one side, as the eye sees it; none at the end of the line.
std::optional<Caret> beside(const StandingLine& standing, Caret from, bool toTheRight) {
  const double along = standIn(standing, from).along;
  const auto letters = lettersOf(*standing.line, *standing.paragraph);
  const int end = lastStop(standing);
  std::optional<Caret> next;
  double smallest = HUGE_VAL;
  for (const Letter& letter : letters) {
    if (letter.begin >= end) continue;
    for (int i = 0; i <= letter.parts; ++i) {
      const int offset = letter.begin + (letter.end - letter.begin) * i / letter.parts;
      // Of the letter that is passed, the far edge.
      if (offset == (toTheRight == letter.runsLeft ? letter.end : letter.begin)) continue;
      const double distance = (letter.edge(offset) - along) * (toTheRight ? 1 : -1);
      // The distance is positive only on the side the caret goes to. The least distance of half a
      // unit keeps it from stopping at another edge in practically the same place, where the key
      // would seem to do nothing.
      if (distance > 0.5 && distance < smallest) {
        smallest = distance;
        next = Caret{standing.start + offset, offset == letter.end};
      }
    }
  }
  return next;
}

bool isText(const StandingLine& line) {
  return line.line->kind == LaidLine::Kind::text;
}

}  // namespace

// Gives the line in which a caret stands, or nothing if its text is not laid out in a frame.
std::optional<StandingLine> Layout::Parts::lineOf(Caret caret) const {
  const Place place = story->place(caret.position);
  if (place.paragraph >= laid.size()) return std::nullopt;
  const LaidParagraph& paragraph = *laid[place.paragraph];
  // Of a paragraph that is cut off, only the text before `textEnd()` has a line. A caret behind
  // the last character shown still belongs to that character and is let through.
  if (!paragraph.isComplete && place.offset >= paragraph.textEnd() &&
      !(caret.isBehind && place.offset == paragraph.textEnd() && place.offset > 0)) {
    return std::nullopt;
  }
  const LaidLine* found = nullptr;
  for (const LaidLine& line : paragraph.lines) {
    if (line.kind == LaidLine::Kind::bullet) continue;
    if (line.begin > place.offset) break;
    // Behind the blanks that end a line the next one begins.
    const bool staysBefore = caret.isBehind && found && line.begin == place.offset &&
                             found->visibleEnd == place.offset && found->begin < found->end;
    if (staysBefore) break;
    found = &line;
  }
  if (!found) return std::nullopt;
  const int start = caret.position - place.offset;
  // In a frame aligned to the top the lines stand at the depth they were laid at, which spares
  // building the list of its lines. Otherwise the depth must come from that list.
  if (frames[found->frame].verticalAlignment == VerticalAlignment::top) {
    return StandingLine{&paragraph, found, start, found->depth};
  }
  for (const StandingLine& line : lines(found->frame)) {
    if (line.line == found) return line;
  }
  return std::nullopt;
}

std::optional<CaretLine> Layout::caretLine(Caret caret) const {
  const auto line = parts_->lineOf(caret);
  if (!line) return std::nullopt;
  const Stand stand = standIn(*line, caret);
  // The width of 0 makes the place a mere point on the baseline; foot and head are measured from
  // there, so the caret leans and turns with the text.
  const Matrix place = parts_->area(*line).placed(stand.along, line->depth, 0);
  return CaretLine{.frame = line->line->frame,
                   .foot = place.map(RealPoint{0, stand.height.descent}),
                   .head = place.map(RealPoint{0, stand.height.ascent}),
                   .base = place.map(RealPoint{})};
}

Caret Layout::caretAt(int frame, RealPoint point) const {
  const Area& area = (*parts_->areas)[frame];
  const RealPoint place = area.flowAt(point);
  const auto lines = parts_->lines(frame);
  const StandingLine* best = nullptr;
  std::array<double, 3> smallest{HUGE_VAL, HUGE_VAL, HUGE_VAL};
  for (const StandingLine& line : lines) {
    if (line.line->kind == LaidLine::Kind::bullet) continue;
    const RealPoint flow = inLine(place, *line.line, area);
    const Span column = area.column(line.line->column);
    // Compared in order: first the column, then the height, and only then the place along the
    // line. A line at (0, 2, 50) thus beats one at (0, 3, 0), so a click beside a short line stays
    // at its height.
    const std::array<double, 3> distance{
        distanceTo(flow.x, column.begin, column.end), distanceTo(flow.y, above(line), below(line)),
        distanceTo(flow.x, line.line->along, line.line->along + line.line->width)};
    if (distance < smallest) {
      smallest = distance;
      best = &line;
    }
  }
  // The point is brought round once more for the chosen line, since on a closed curve each line
  // may have its own number of rounds. A frame without lines gives the start of what it shows.
  return best ? caretIn(*best, inLine(place, *best->line, area).x)
              : Caret{shown(frame).begin, false};
}

bool Layout::isOnText(int frame, RealPoint point) const {
  const Area& area = (*parts_->areas)[frame];
  const RealPoint place = area.flowAt(point);
  const auto lines = parts_->lines(frame);
  return std::any_of(lines.begin(), lines.end(), [&](const StandingLine& line) {
    const RealPoint flow = inLine(place, *line.line, area);
    // The edges count as inside. Bullets count as text here, although `caretAt` passes over them.
    return distanceTo(flow.y, above(line), below(line)) == 0 &&
           distanceTo(flow.x, line.line->along, line.line->along + line.line->width) == 0;
  });
}

std::vector<Quad> Layout::selection(Range range, int frame) const {
  std::vector<Quad> quads;
  for (const StandingLine& standing : parts_->lines(frame)) {
    const LaidLine& line = *standing.line;
    const int begin = std::max(range.begin - standing.start, line.begin);
    const int end = std::min(range.end - standing.start, line.end);
    // The break after a paragraph is one position of the story. For a paragraph of 5 characters
    // that starts at 10, the range 12 to 16 takes the break and 12 to 15 does not. This also keeps
    // an empty paragraph in the selection, where `begin` equals `end`.
    const bool takesBreak = range.begin <= standing.start + line.end &&
                            range.end > standing.start + line.end &&
                            line.end == standing.paragraph->paragraph->length();
    if (line.kind == LaidLine::Kind::bullet || (begin >= end && !takesBreak)) continue;

    const Area& area = parts_->area(standing);
    std::vector<Span> spans;
    const auto add = [&](double from, double to) {
      // Letters that touch are joined into one span, with less than one unit allowed for rounding.
      // On a curve each keeps its own, because one straight quad could not follow the bend.
      const bool isNext = !spans.empty() && std::abs(spans.back().end - from) < 1 && !area.curve();
      if (isNext) {
        spans.back().end = to;
      } else {
        spans.push_back({from, to});
      }
    };
    for (const Letter& letter : lettersOf(line, *standing.paragraph)) {
      if (letter.end <= begin || letter.begin >= end) continue;
      const double one = letter.edge(std::max(begin, letter.begin));
      const double other = letter.edge(std::min(end, letter.end));
      // In a letter that runs to the left the later offset has the smaller edge, so the two are
      // sorted.
      add(std::min(one, other), std::max(one, other));
    }
    if (takesBreak) {
      // The end of a paragraph shows as a blank behind it.
      const double width = line.height.size / 4;
      const Stand stand = standIn(standing, {standing.start + line.end, true});
      const bool runsLeft = standing.paragraph->paragraph->format->isRightToLeft;
      add(stand.along - (runsLeft ? width : 0), stand.along + (runsLeft ? 0 : width));
    }
    for (const Span& span : spans) {
      const Matrix place = area.placed(span.begin, standing.depth, span.length());
      // The height of the whole line, not of each letter, gives the selection an even edge where
      // sizes are mixed.
      const Height& height = line.height;
      quads.push_back({place.map(RealPoint{0, height.descent}),
                       place.map(RealPoint{span.length(), height.descent}),
                       place.map(RealPoint{span.length(), height.ascent}),
                       place.map(RealPoint{0, height.ascent})});
    }
  }
  return quads;
}

std::vector<Unseen> Layout::unseen(int frame) const {
  constexpr std::u32string_view blanks = U" \t\u00A0\u00AD\u2002\u2003\u2005\u3000";
  std::vector<Unseen> found;
  for (const StandingLine& standing : parts_->lines(frame)) {
    if (!isText(standing)) continue;
    const LaidLine& line = *standing.line;
    const Paragraph& paragraph = *standing.paragraph->paragraph;
    const auto add = [&](char32_t character, double along, double width) {
      found.push_back({character, parts_->area(standing).placed(along, standing.depth, width),
                       width, line.height.size});
    };
    for (const Letter& letter : lettersOf(line, *standing.paragraph)) {
      const char32_t character = paragraph.characters[letter.begin];
      if (blanks.find(character) != blanks.npos) add(character, letter.along, letter.width);
    }
    const char32_t last = line.end > line.begin ? paragraph.characters[line.end - 1] : 0;
    const bool isBroken = last == lineBreak || last == columnBreak;
    // The last paragraph has no break behind it: there the sum equals the length of the story, and
    // no mark is added.
    const bool isEnd =
        line.end == paragraph.length() && standing.start + line.end < story()->length();
    if (!isBroken && !isEnd) continue;
    const double width = line.height.size / 2;
    // Taken as behind, so that the mark follows the last letter; in a paragraph that runs to the
    // left it is moved by its own width to lie on the far side.
    const double end = standIn(standing, {standing.start + line.end, true}).along;
    add(isBroken ? last : U'\n', paragraph.format->isRightToLeft ? end - width : end, width);
  }
  return found;
}

// Forgets the goal after each call, so a row of steps up or down drifts towards the ends of short
// lines.
Caret Layout::step(Caret from, Step step) const {
  std::optional<double> goal;
  return this->step(from, step, goal);
}

Caret Layout::step(Caret from, Step step, std::optional<double>& goal) const {
  const Story& story = *this->story();
  const Place place = story.place(from.position);
  const Paragraph& paragraph = story.paragraph(place.paragraph);
  const std::u32string_view text = paragraph.characters;
  const std::string& language = paragraph.formatAt(place.offset)->language;
  const int start = from.position - place.offset;
  const auto line = parts_->lineOf(from);
  // The last line that matches wins. Without a column each line is compared with its own, so all
  // of them match; if none does, the caret stays where it was.
  const auto endOf = [&](int frame, std::optional<int> column) {
    Caret end = from;
    for (const StandingLine& l : parts_->lines(frame)) {
      if (column.value_or(l.line->column) == l.line->column) end = {l.start + lastStop(l), true};
    }
    return end;
  };

  if (step != Step::lineUp && step != Step::lineDown) goal.reset();
  switch (step) {
    case Step::nextCharacter:
      if (place.offset == paragraph.length()) return {std::min(from.position + 1, story.length())};
      // Going on, the caret stays behind the letter it has passed, which at a wrap without blanks
      // keeps it at the end of the upper line. Going back, it stands before the letter.
      return {start + nextLetter(text, place.offset), true};
    case Step::previousCharacter:
      if (place.offset == 0) return {std::max(from.position - 1, 0)};
      return {start + previousLetter(text, place.offset)};
    case Step::left:
    case Step::right: {
      if (line) {
        if (const auto next = beside(*line, from, step == Step::right)) return *next;
      }
      // At the end of the line the step goes on in the order of the text: right means forward in a
      // paragraph that runs to the right, and back in one that runs to the left.
      const bool isForward = (step == Step::right) != paragraph.format->isRightToLeft;
      return this->step(from, isForward ? Step::nextCharacter : Step::previousCharacter, goal);
    }
    case Step::nextWord:
      if (place.offset == paragraph.length()) return {std::min(from.position + 1, story.length())};
      return {start + nextWord(text, place.offset, language)};
    case Step::previousWord:
      if (place.offset == 0) return {std::max(from.position - 1, 0)};
      return {start + previousWord(text, place.offset, language)};
    case Step::paragraphStart:
      return {start};
    case Step::paragraphEnd:
      return {start + paragraph.length()};
    case Step::previousParagraph:
      // From inside a paragraph the first step leads to its own start, and only the next one to
      // the paragraph before.
      return {place.offset > 0 ? start : story.position({place.paragraph - 1, 0})};
    case Step::nextParagraph: {
      const bool isLast = place.paragraph + 1 == story.paragraphCount();
      return {isLast ? story.length() : start + paragraph.length() + 1};
    }
    case Step::textStart:
      return {0};
    case Step::textEnd:
      return {story.length()};
    case Step::lineStart: {
      if (!line) return from;
      // The first line begins with its drop cap.
      const auto& lines = line->paragraph->lines;
      const auto cap = std::ranges::find(lines, LaidLine::Kind::dropCap, &LaidLine::kind);
      const bool isBehindCap = cap != lines.end() && cap->end == line->line->begin;
      return {line->start + (isBehindCap ? cap->begin : line->line->begin)};
    }
    case Step::lineEnd:
      if (!line) return from;
      // `isBehind` holds the caret on this line, since the same position may also begin the next.
      return {std::max(line->start + line->line->visibleEnd, line->start + line->line->begin),
              true};
    case Step::frameStart:
      return {line ? shown(line->line->frame).begin : from.position};
    case Step::frameEnd:
      return line ? endOf(line->line->frame, {}) : from;
    case Step::columnStart:
      if (!line) return from;
      // `shown` gets the column number through `fromLeft`, while `endOf` compares the lines' own
      // numbers and takes it unchanged.
      return {shown(line->line->frame, parts_->area(*line).fromLeft(line->line->column)).begin};
    case Step::columnEnd:
      return line ? endOf(line->line->frame, line->line->column) : from;
    case Step::lineUp:
    case Step::lineDown:
      break;
  }

  if (!line) return from;
  // Set by the first step of a row only, so that passing a short line does not lose the place
  // aimed at.
  if (!goal) goal = standIn(*line, from).along;
  // Lines beside each other count as one: the next has another baseline.
  const int direction = step == Step::lineDown ? 1 : -1;
  int frame = line->line->frame;
  auto lines = parts_->lines(frame);
  int index = int(std::find_if(lines.begin(), lines.end(),
                               [&](const StandingLine& l) { return l.line == line->line; }) -
                  lines.begin());
  const auto isBeside = [&](const StandingLine& a, const StandingLine& b) {
    return a.line->column == b.line->column && a.line->depth == b.line->depth;
  };
  do {
    index += direction;
    // A loop rather than a single test, because frames without lines are passed over. Beyond the
    // first frame the caret goes to the start of the text, beyond the last to the end of what is
    // shown.
    while (index < 0 || index >= int(lines.size())) {
      frame += direction;
      if (frame < 0 || frame >= int(frames().size())) {
        return direction > 0 ? Caret{shownEnd(), true} : Caret{0};
      }
      lines = parts_->lines(frame);
      index = direction > 0 ? 0 : int(lines.size()) - 1;
    }
  } while (!isText(lines[index]) || (frame == line->line->frame && isBeside(lines[index], *line)));

  // In another column the caret stays as far from its edge. The open plane has none.
  const auto edgeOf = [&](const StandingLine& l) {
    // If the columns begin at 0 and 220, a goal of 50 becomes 270 on the way from the first to the
    // second. The caller keeps the changed goal, so the next step starts from the new column.
    return std::max(parts_->area(l).column(l.line->column).begin, 0.0);
  };
  *goal += edgeOf(lines[index]) - edgeOf(*line);

  const auto distance = [&](const StandingLine& l) {
    return distanceTo(*goal, l.line->along, l.line->along + l.line->width);
  };
  // `index` is the first line met of a row that may stand side by side. The others are tried in
  // the same direction, and one replaces it only if it is truly nearer to the goal.
  int best = index;
  for (int i = index; i >= 0 && i < int(lines.size()) && isBeside(lines[i], lines[index]);
       i += direction) {
    if (isText(lines[i]) && distance(lines[i]) < distance(lines[best])) best = i;
  }
  return caretIn(lines[best], *goal);
}

}  // namespace text
