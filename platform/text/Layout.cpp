/*
 * Fits a story into a row of frames and tells what each of them shows: ranges, lines, boxes,
 * glyphs and bars. `Parts::lay` does the fitting, with a pen that passes from the end of one
 * paragraph to the start of the next. A finished layout keeps its lines; `updated` makes another
 * one that shares the paragraphs that are still right. Most questions about a frame go through
 * `Parts::lines`, which gathers its lines at their final depth, and `Drawing` turns such lines
 * into glyphs and outlines. Ink boxes are worked out when first asked for and kept behind a mutex.
 */
#include "text/Layout.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "text/LayoutParts.h"

namespace text {

namespace {

/// Where a line at letters lies and how thick it is, in parts of the type size.
struct Bar {
  // The lower edge, counted upwards from the baseline.
  double offset;
  double thickness;
};

/// The bars of a kind; doubled lines have two.
std::vector<Bar> barsOf(LineKind kind, std::array<Bar, 4> shapes) {
  // Of the four shapes the first is the thin line, the second the thick one, and the last two
  // together are the doubled one.
  switch (kind) {
    case LineKind::none:
      return {};
    case LineKind::thin:
    case LineKind::thinWords:
      return {shapes[0]};
    case LineKind::thick:
    case LineKind::thickWords:
      return {shapes[1]};
    // Both doubled kinds end here, as would a kind added to LineKind later.
    default:
      return {shapes[2], shapes[3]};
  }
}

bool leavesOutBlanks(LineKind kind) {
  return kind == LineKind::thinWords || kind == LineKind::thickWords ||
         kind == LineKind::doubledWords;
}

// At a type size of 1000 the thin line reaches from about -90.9 to -45.5, just below the baseline.
constexpr std::array<Bar, 4> under{
    {{-0.090909, 0.045455}, {-0.090909, 0.090909}, {-0.090909, 0.045455}, {-0.181819, 0.045455}}};
constexpr std::array<Bar, 4> over{
    {{0.845455, 0.045455}, {0.868182, 0.090909}, {0.8, 0.045455}, {0.89091, 0.045455}}};
constexpr std::array<Bar, 4> through{
    {{0.333333, 0.045455}, {0.35606, 0.090909}, {0.378788, 0.045455}, {0.287878, 0.045455}}};

/// Collects what one frame shows.
class Drawing {
 public:
  // Sets the line, the area and the text that all other methods read, so nothing else may run
  // before it. What several lines show piles up in `contents`.
  void add(const StandingLine& standing, const Area& area) {
    standing_ = &standing;
    area_ = &area;
    const LaidLine& line = *standing.line;
    // A line with a text of its own, such as a bullet, has offsets that count in that text and not
    // in the paragraph.
    text_ = line.ownText ? line.ownText.get() : standing.paragraph->paragraph.get();
    const auto letters = lettersOf(line, *standing.paragraph);
    for (const Letter& letter : letters) addLetter(letter);
    if (line.hasHyphen) addHyphen(letters);
    const auto hasBars = [](const Run& run) {
      return std::any_of(run.format->types.begin(), run.format->types.end(), [](const Type& type) {
        return type.underline != LineKind::none || type.overline != LineKind::none ||
               type.strikeout != LineKind::none;
      });
    };
    // A quick way past lines without bars. It looks at all three types of a run, whichever its
    // letters use; `addBars` then decides letter by letter.
    if (std::any_of(text_->runs.begin(), text_->runs.end(), hasBars)) addBars(letters);
  }

  Contents contents;

 private:
  /// Letters beside each other mostly have the same format.
  const CharacterFormat& formatOf(const Letter& letter) {
    // The last format found holds for offsets from `formatBegin_` up to `formatEnd_`, and only in
    // `formatText_`, since offsets start again in each text.
    if (letter.begin < formatBegin_ || letter.begin >= formatEnd_ || formatText_ != text_) {
      formatText_ = text_;
      formatBegin_ = 0;
      // With runs that end at 5 and 12, a letter at 7 passes the first, which sets the beginning
      // to 5, and stops at the second. The text needs at least one run, or there is no format to
      // return.
      for (const Run& run : text_->runs) {
        formatEnd_ = run.end;
        format_ = run.format.get();
        if (letter.begin < run.end) break;
        formatBegin_ = run.end;
      }
    }
    return *format_;
  }

  int positionOf(int offset) const {
    // Letters of a bullet are not in the story, so they all stand for the start of the paragraph.
    return standing_->start + (standing_->line->kind == LaidLine::Kind::bullet ? 0 : offset);
  }

  void addLetter(const Letter& letter) {
    if (letter.run->isTab) return addLeader(letter);
    if (letter.glyphs.empty()) return;
    const GlyphRun& run = *letter.run;
    const CharacterFormat& format = formatOf(letter);
    const Matrix place = placeOf(letter, format);
    const double scale = run.scale;
    double pen = letter.glyphsFrom;
    for (const Glyph& glyph : letter.glyphs) {
      const double x = pen + glyph.x * scale;
      const double y = run.rise + glyph.y * scale;
      if (run.isUpright) {
        // The glyph's origin lies on the middle of the line and it is turned back against the flow.
        const double middle = (run.height.ascent + run.height.descent) / 2;
        // A quarter turn to the left: the glyph's x axis points up and its y axis points back
        // along the line. With an ascent of 800 and a descent of -200 the origin lies 300 above
        // the baseline, before the glyph's own offset is added.
        const Matrix own{0, -scale, pen - glyph.y * scale, scale, 0, middle + glyph.x * scale};
        put(run, glyph.id, then(own, place), letter, format);
      } else {
        // Only the origin needs the full mapping; the other four values are those of `place`,
        // scaled from the glyph's units.
        const RealPoint origin = place.map(RealPoint{x, y});
        put(run, glyph.id,
            {place.a * scale, place.b * scale, origin.x, place.d * scale, place.e * scale,
             origin.y},
            letter, format);
      }
      pen += glyph.advance * scale;
    }
  }

  /// From the letter's own place, its left end on the baseline, to the frame.
  Matrix placeOf(const Letter& letter, const CharacterFormat& format) const {
    const Matrix place = area_->placed(letter.along, standing_->depth, letter.width);
    // Most text is not moved by hand and needs no further matrix.
    if (format.angle == 0 && format.horizontalShift == 0 && format.verticalShift == 0) return place;
    const double size = letter.run->height.size / whole;
    // The turn comes before the shift, so the letter turns about its own origin and is then moved
    // along the unturned axes. Shifts are millionths of the type size.
    const Matrix own =
        then(Matrix::rotation(toDegrees(format.angle)),
             Matrix::translation(format.horizontalShift * size, format.verticalShift * size));
    return then(own, place);
  }

  // `sign` is the character shown when the glyph stands for no letter of the story: a hyphen, a
  // leader or a bullet. Such a glyph gets length 0. It refers to the format in the text's run and
  // does not copy it, so that text has to outlive the contents.
  void put(const GlyphRun& run, fonts::GlyphId glyph, const Matrix& matrix, const Letter& letter,
           const CharacterFormat& format, char32_t sign = 0) {
    if (standing_->line->kind == LaidLine::Kind::bullet) {
      sign = text_->characters[static_cast<std::size_t>(letter.begin)];
    }
    constexpr Matrix leaning{1, 0.2, 0, 0, 1, 0};
    // A leaning run is slanted in the glyph's own coordinates, before anything else: a point 1000
    // above the baseline moves 200 to the right.
    contents.glyphs.push_back({.face = run.face,
                               .glyph = glyph,
                               .matrix = run.leans ? then(leaning, matrix) : matrix,
                               .position = positionOf(letter.begin),
                               .length = sign != 0 ? 0 : letter.end - letter.begin,
                               .format = &format,
                               .sign = sign});
  }

  void addLeader(const Letter& letter) {
    const std::vector<TabRoom>& rooms = standing_->line->tabs;
    const auto room = std::ranges::find(rooms, letter.begin, &TabRoom::offset);
    const GlyphRun& run = *letter.run;
    // A tab without a leader, without room on this line or without a font shows nothing.
    if (room == rooms.end() || !room->hasLeader || !run.face) return;
    const Tabs& tabs = standing_->paragraph->paragraph->format->tabs;
    const fonts::GlyphId glyph = run.face->glyph(tabs.leader);
    const double space = run.face->advance(run.face->glyph(U' ')) * run.scale;
    const double step = run.face->advance(glyph) * run.scale + tabs.leaderSpacing * space;
    // A step of nothing would keep the loop below from ending.
    if (step <= 0) return;
    // Counted from the edge, so that the leaders of several lines stand below each other.
    for (double x = std::ceil(letter.along / step) * step; x + step <= letter.right(); x += step) {
      const Matrix place = area_->placed(x, standing_->depth, step);
      put(run, glyph, then(Matrix::scaling(run.scale, run.scale), place), letter, formatOf(letter),
          tabs.leader);
    }
  }

  void addHyphen(const std::vector<Letter>& letters) {
    // Blanks at the end of the line do not count. A letter may cover several characters, so the
    // one that contains this offset is searched for.
    const int last = standing_->line->visibleEnd - 1;
    const auto letter = std::find_if(letters.begin(), letters.end(), [&](const Letter& l) {
      return l.begin <= last && last < l.end;
    });
    if (letter == letters.end() || !letter->run->face) return;
    const GlyphRun& run = *letter->run;
    const fonts::GlyphId glyph = run.face->glyph(U'-');
    const double width = run.face->advance(glyph) * run.scale;
    // The hyphen takes font and format from the letter before it and stands behind it in reading
    // direction, which is on its left when the run goes to the left.
    const double along = letter->runsLeft ? letter->along - width : letter->right();
    const Matrix place = area_->placed(along, standing_->depth, width);
    put(run, glyph, then(Matrix::scaling(run.scale, run.scale), place), *letter, formatOf(*letter),
        U'-');
  }

  void addBars(const std::vector<Letter>& letters) {
    const LaidLine& line = *standing_->line;
    // Blanks behind the visible end of a line get no bar; a text of its own is covered in full.
    const int end = line.ownText ? line.ownText->length() : line.visibleEnd;
    const auto typeOf = [this](const Letter& letter) -> const Type& {
      return formatOf(letter).type(letter.run->group);
    };
    const bool isStraight = !area_->curve();
    // Draws one kind of bar for the whole line. Letters are joined into one bar as long as kind
    // and format stay the same, so they have to come in order along the line.
    const auto draw = [&](LineKind Type::*member, const std::array<Bar, 4>& shapes) {
      for (std::size_t i = 0; i < letters.size();) {
        const Letter& first = letters[i];
        const LineKind kind = typeOf(first).*member;
        const auto goesOn = [&](const Letter& letter) {
          return letter.begin < end && typeOf(letter).*member == kind &&
                 &formatOf(letter) == &formatOf(first) &&
                 !(leavesOutBlanks(kind) && text_->characters[letter.begin] == U' ');
        };
        // On a curve the next letter is never joined, as each has a direction of its own and needs
        // a bar of its own.
        std::size_t next = i + 1;
        if (kind != LineKind::none && goesOn(first)) {
          while (isStraight && next < letters.size() && goesOn(letters[next])) ++next;
          const double width = letters[next - 1].right() - first.along;
          // The bar is placed by the line alone; a letter's own shift or angle does not move it.
          const Matrix place = area_->placed(first.along, standing_->depth, width);
          for (const Bar& bar : barsOf(kind, shapes)) {
            addBar(bar, width, first.run->height.size, place, formatOf(first));
          }
        }
        i = next;
      }
    };
    draw(&Type::underline, under);
    draw(&Type::overline, over);
    draw(&Type::strikeout, through);
  }

  void addBar(const Bar& bar, double width, double size, const Matrix& place,
              const CharacterFormat& format) {
    const double low = bar.offset * size;
    const double high = low + bar.thickness * size;
    Decoration decoration{.outline = {}, .format = &format};
    decoration.outline.moveTo(rounded(place.map(RealPoint{0, low})));
    // Corners are rounded after they are mapped, so that the rounding happens in the frame's
    // coordinates.
    for (const RealPoint corner : {RealPoint{width, low}, {width, high}, {0, high}}) {
      decoration.outline.lineTo(rounded(place.map(corner)));
    }
    decoration.outline.close();
    contents.decorations.push_back(std::move(decoration));
  }

  const StandingLine* standing_ = nullptr;
  const Area* area_ = nullptr;
  const Paragraph* text_ = nullptr;
  const Paragraph* formatText_ =
      nullptr;  ///< what `format_` was found in, and for which characters
  const CharacterFormat* format_ = nullptr;
  int formatBegin_ = 0;
  int formatEnd_ = 0;
};

/// The first paragraph that reaches into a frame.
int firstIn(const Sequence<LaidParagraph>& laid, int frame) {
  // Halves the stretch until one place is left, which works because paragraphs end in ascending
  // frames. If they end in frames 0, 0, 1 and 2, frame 1 gives index 2. When none reaches so far
  // the result is the number of paragraphs.
  int first = 0;
  for (int step = laid.size(); step > 0;) {
    const int half = step / 2;
    if (laid[first + half]->end.frame < frame) {
      first += half + 1;
      step -= half + 1;
    } else {
      step = half;
    }
  }
  return first;
}

}  // namespace

// Lays what may differ from `old`, or everything when that is null. Unchanged paragraphs at the
// start are kept, then paragraphs are laid until an old one behind the change begins just where
// the pen stands. Story, frames and library have to be set before.
void Layout::Parts::lay(const Parts* old) {
  const Sequence<Paragraph>& paragraphs = story->paragraphs();
  // The direction of the first paragraph decides for the areas of all frames.
  const auto runsLeft = [](const Story& in) { return in.paragraph(0).format->isRightToLeft; };
  const bool isAlike = old && old->story->isVertical() == story->isVertical() &&
                       runsLeft(*old->story) == runsLeft(*story) &&
                       old->story->lineBreakRules() == story->lineBreakRules();
  if (isAlike && old->frames == frames) {
    // Sharing the same areas is also how `isInSameAreas` below knows that no frame has changed.
    areas = old->areas;
  } else {
    auto made = std::make_shared<std::vector<Area>>();
    for (const Frame& frame : frames)
      made->emplace_back(frame, story->isVertical(), runsLeft(*story));
    areas = std::move(made);
  }
  Faces faces(*library);
  const ShapingRules rules{faces, story->lineBreakRules().get(), story->isVertical()};

  // Another direction or other rules for breaking lines may move any line, so nothing old is of
  // use then.
  if (!isAlike) old = nullptr;
  Sequence<Paragraph>::Shared shared;
  int first = 0;
  int moved = 0;
  bool isInSameAreas = false;
  if (old) {
    laid = old->laid;
    isInSameAreas = areas == old->areas && old->loweredFrame == noFrame;
    shared = paragraphs.sharedWith(old->story->paragraphs());
    moved = paragraphs.size() - old->story->paragraphs().size();
    // The old layout may have stopped before the change, where its frames were full.
    first = std::min(shared.atStart, laid.size());
    if (!isInSameAreas) {
      // Before the first frame that changed all lines stay.
      const auto changed =
          std::mismatch(frames.begin(), frames.end(), old->frames.begin(), old->frames.end());
      // If a fourth frame is added behind three equal ones this is 3, unless an earlier frame was
      // lowered. Paragraphs that reach it or go beyond are laid again.
      const int frame = std::min(int(changed.first - frames.begin()), old->loweredFrame);
      while (first > 0 && laid[first - 1]->end.frame >= frame) --first;
    }
    // A paragraph that did not fit completely is the last one laid. In the same areas a change
    // behind it is not seen, so the old result stands; in others it may have more room now and is
    // laid again.
    if (first > 0 && !laid[first - 1]->isComplete) {
      if (isInSameAreas) return;
      --first;
    }
  }

  std::vector<std::shared_ptr<const LaidParagraph>> made;
  Pen pen = first > 0 ? laid[first - 1]->end : Pen{};
  // All the old rest, unless the loop finds a place from which it can stay.
  int replaced = laid.size() - first;
  for (int i = first; i < paragraphs.size(); ++i) {
    // Behind the change, indices differ by the paragraphs gained or lost. If one is inserted
    // before paragraph 3 of ten, the new index 4 is the old 3.
    const bool isBehindChange = i >= paragraphs.size() - shared.atEnd;
    const int oldIndex = isBehindChange ? i - moved : i;
    const LaidParagraph* before =
        old && oldIndex < old->laid.size() ? old->laid[oldIndex].get() : nullptr;
    // The same paragraphs from the same place in the same areas come out as before. If only
    // paragraph 3 has changed and ends where it did, the loop stops at i = 4 and one old paragraph
    // is replaced.
    if (before && isBehindChange && isInSameAreas && before->start == pen) {
      replaced = oldIndex - first;
      break;
    }
    made.push_back(text::laid(paragraphs[i], pen, *areas, rules, before, isInSameAreas));
    pen = made.back()->end;
    // The frames are full; what follows is not laid at all.
    if (!made.back()->isComplete) break;
  }
  laid.splice(first, replaced, std::move(made));
  lower(rules);
}

// The lines point into the laid paragraphs and are valid as long as these parts are.
std::vector<StandingLine> Layout::Parts::lines(int frame) const {
  const int first = firstIn(laid, frame);
  constexpr std::size_t usualLines = 64;
  std::vector<StandingLine> found;
  found.reserve(usualLines);
  // Looked up once in the story, then carried on by each paragraph's extent.
  int start = first < laid.size() ? story->position({first, 0}) : 0;
  for (int i = first; i < laid.size() && laid[i]->start.frame <= frame; ++i) {
    const LaidParagraph& paragraph = *laid[i];
    for (const LaidLine& line : paragraph.lines) {
      // A paragraph may spread over several frames, so its lines are picked one by one.
      if (line.frame == frame) found.push_back({&paragraph, &line, start, line.depth});
    }
    start += paragraph.paragraph->extent();
  }
  // Works on the depths copied into `found`, as the laid lines may be shared with other layouts.
  if (frames[frame].verticalAlignment != VerticalAlignment::top) settle(found, frame);
  return found;
}

std::shared_ptr<const Layout> Layout::of(std::shared_ptr<const Story> story,
                                         std::vector<Frame> frames, fonts::Library& library) {
  auto parts = std::make_unique<Parts>();
  parts->story = std::move(story);
  parts->frames = std::move(frames);
  // Only the address is kept, so the library must outlive this layout and those updated from it.
  parts->library = &library;
  parts->lay(nullptr);
  return std::shared_ptr<const Layout>(new Layout(std::move(parts)));
}

std::shared_ptr<const Layout> Layout::updated(std::shared_ptr<const Story> story,
                                              std::vector<Frame> frames) const {
  auto parts = std::make_unique<Parts>();
  parts->story = std::move(story);
  parts->frames = std::move(frames);
  parts->library = parts_->library;
  // This layout only lends its parts and goes on showing the old story.
  parts->lay(parts_.get());
  return std::shared_ptr<const Layout>(new Layout(std::move(parts)));
}

std::shared_ptr<const Layout> Layout::updated(std::shared_ptr<const Story> story) const {
  // With equal frames the areas are kept, which lets most paragraphs stay after a small change.
  return updated(std::move(story), parts_->frames);
}

Layout::Layout(std::unique_ptr<const Parts> parts) : parts_(std::move(parts)) {}
// Defined where `Parts` is complete, which the pointer needs to delete it.
Layout::~Layout() = default;

const std::shared_ptr<const Story>& Layout::story() const {
  return parts_->story;
}
const std::vector<Frame>& Layout::frames() const {
  return parts_->frames;
}

int Layout::shownEnd() const {
  const auto& laid = parts_->laid;
  if (laid.size() == 0) return 0;
  const LaidParagraph& last = *laid[laid.size() - 1];
  // Laying stops only at an incomplete paragraph, so a complete last one means that the whole
  // story is shown.
  return last.isComplete ? story()->length() : story()->position({laid.size() - 1, last.textEnd()});
}

Range Layout::shown(int frame) const {
  const auto lines = parts_->lines(frame);
  if (lines.empty()) {
    // The text goes on behind it.
    const bool isLast = frame + 1 >= int(frames().size());
    // Asks the following frames in turn until one has lines; behind the last frame it is the end
    // of all shown text. Either way the range is empty.
    const int next = isLast ? shownEnd() : shown(frame + 1).begin;
    return {next, next};
  }
  const StandingLine& last = lines.back();
  return {lines.front().start + lines.front().line->begin, last.start + last.line->end};
}

Range Layout::shown(int frame, int column) const {
  std::optional<Range> range;
  for (const StandingLine& line : parts_->lines(frame)) {
    // Lines count columns in the order of the text, callers from the left. `fromLeft` is used for
    // both directions.
    if (parts_->area(line).fromLeft(line.line->column) != column) continue;
    if (!range) range = {line.start + line.line->begin, 0};
    range->end = line.start + line.line->end;
  }
  // A column without lines gives an empty range at the end of all shown text.
  return range.value_or(Range{shownEnd(), shownEnd()});
}

int Layout::columnCount(int frame) const {
  return (*parts_->areas)[frame].columnCount();
}

Columns Layout::columns(int frame) const {
  const Area& area = (*parts_->areas)[frame];
  Columns found;
  found.areEqual = frames()[frame].columns.areEqual;
  for (int i = 0; i < area.columnCount(); ++i) {
    const Span column = area.column(area.fromLeft(i));
    // A column without an end has no width to report, so the list ends here.
    if (!std::isfinite(column.length())) return found;
    const bool isLast = i + 1 == area.columnCount();
    // The gap to the right: columns from 0 to 3000 and from 3500 to 6500 give gaps of 500 and 0.
    const double next = isLast ? column.end : area.column(area.fromLeft(i + 1)).begin;
    found.columns.push_back({toUnit(column.length()), toUnit(next - column.end)});
  }
  return found;
}

std::vector<Line> Layout::lines(int frame) const {
  std::vector<Line> found;
  for (const StandingLine& standing : parts_->lines(frame)) {
    const LaidLine& line = *standing.line;
    // Bullets are lines of their own here and are left out.
    if (line.kind != LaidLine::Kind::text) continue;
    const Area& area = parts_->area(standing);
    const auto at = [&](double along) {
      return area.placed(along, standing.depth, 0).map(RealPoint{});
    };
    found.push_back({.range = standing.range(),
                     .column = area.fromLeft(line.column),
                     .start = at(line.along),
                     .end = at(line.along + line.width),
                     .ascent = line.height.ascent,
                     .descent = line.height.descent});
  }
  return found;
}

double Layout::depth(int frame) const {
  double depth = 0;
  for (const StandingLine& line : parts_->lines(frame)) {
    // Takes the depth from laying, not the one moved by vertical alignment, so it tells how far
    // the text reaches when it starts at the top.
    depth = std::max(depth, line.line->depth - line.line->height.descent);
  }
  return depth;
}

Rect Layout::inkBox(int frame) const {
  // Held while the box is made, so that a second caller waits for it instead of finding an
  // unfinished one.
  const std::lock_guard lock(parts_->inkMutex);
  const auto [known, isNew] = parts_->inkBoxes.try_emplace(frame);
  Rect& box = known->second;
  if (!isNew) return box;
  for (const StandingLine& line : parts_->lines(frame)) {
    Drawing drawing;
    drawing.add(line, parts_->area(line));
    for (const PlacedGlyph& glyph : drawing.contents.glyphs) {
      box.include(glyph.matrix.mapBox(glyph.face->outline(glyph.glyph).box));
    }
    for (const Decoration& bar : drawing.contents.decorations) box.include(bar.outline.pointBox());
  }
  return box;
}

// A cheaper box that may be larger than the ink. It needs no glyph outlines unless the frame is
// free or a curve, or letters were moved by hand.
Rect Layout::roughBox(int frame) const {
  const Frame::Kind kind = frames()[frame].kind;
  if (kind == Frame::Kind::free || kind == Frame::Kind::curve) return inkBox(frame);
  const auto isMoved = [](const Run& run) {
    const CharacterFormat& format = *run.format;
    return format.angle != 0 || format.horizontalShift != 0 || format.verticalShift != 0;
  };
  // In the flow, with y upwards.
  geometry::Box box;
  const LaidParagraph* last = nullptr;
  for (const StandingLine& standing : parts_->lines(frame)) {
    const LaidLine& line = *standing.line;
    if (standing.paragraph != last) {
      last = standing.paragraph;
      // Shifts have no limit that a margin could cover. Each paragraph is checked once, at its
      // first line here.
      if (std::ranges::any_of(last->paragraph->runs, isMoved)) return inkBox(frame);
    }
    // Letters reach over the line that they stand in, but not by their own size.
    const double margin = line.height.size;
    // At depth 1000, with an ascent of 800, a descent of -200 and a size of 1000, the box reaches
    // from 800 down to -2200.
    box.include(RealPoint{line.along - margin, line.height.ascent + margin - standing.depth});
    box.include(
        RealPoint{line.along + line.width + margin, line.height.descent - margin - standing.depth});
  }
  if (!last) return {};
  // In boxes and shapes one matrix serves all lines, so the finished box can be mapped as a whole.
  return (*parts_->areas)[frame].placed(0, 0, 0).mapBox(
      {toUnit(box.left), toUnit(box.top), toUnit(box.right), toUnit(box.bottom)});
}

// Compares laid paragraphs by address, as `lay` hands on the old ones where it can. One that was
// laid again may look the same and still count as different, so false only means that the frame
// may have changed. `frame` has to exist in this layout.
bool Layout::showsSame(const Layout& other, int frame) const {
  if (frame >= int(other.frames().size()) || frames()[frame] != other.frames()[frame]) return false;
  const auto& own = parts_->laid;
  const auto& others = other.parts_->laid;
  const auto isIn = [frame](const auto& laid, int i) {
    return i < laid.size() && laid[i]->start.frame <= frame;
  };
  // The indices may differ, since paragraphs can be added or removed in earlier frames.
  int i = firstIn(own, frame);
  int j = firstIn(others, frame);
  while (isIn(own, i) && isIn(others, j) && own[i] == others[j]) ++i, ++j;
  // Both have to run out together, or one shows more paragraphs than the other.
  return !isIn(own, i) && !isIn(others, j);
}

Contents Layout::contents(int frame, Range range) const {
  Drawing drawing;
  const auto lines = parts_->lines(frame);
  // Only an estimate to save moving the glyphs; leaders, hyphens and bullets may add to it.
  drawing.contents.glyphs.reserve(std::min(range.length(), shown(frame).length()));
  for (const StandingLine& line : lines) {
    // Ends count as inside, so an empty range still gets the line it stands in. Lines are drawn
    // whole, with glyphs outside the range too.
    const bool isAsked =
        line.start + line.line->begin <= range.end && line.start + line.line->end >= range.begin;
    if (isAsked) drawing.add(line, parts_->area(line));
  }
  return std::move(drawing.contents);
}

Contents Layout::contents(int frame) const {
  return contents(frame, {0, story()->length()});
}

}  // namespace text
