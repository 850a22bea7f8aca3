#include "text/Lines.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "text/Commands.h"

namespace text {

namespace {

constexpr double tolerance = 2;

double ratio(std::int32_t millionths) {
  return double(millionths) / whole;
}

/// The distance that a line spacing or a space between paragraphs means for a line.
double distanceOf(std::int32_t value, const Spacing& spacing, const Height& height) {
  switch (spacing.unit) {
    case SpacingUnit::length:
      return value;
    case SpacingUnit::typeSize:
      return ratio(value) * height.size;
    default:
      return ratio(value) * height.line;
  }
}

/// Sets the lines of one paragraph.
class Setter {
 public:
  Setter(const std::shared_ptr<const Paragraph>& paragraph, const Pen& start,
         const std::vector<Area>& areas, const ShapingRules& rules, const LaidParagraph* old,
         bool isInSameAreas)
      : paragraph_(*paragraph),
        format_(*paragraph->format),
        areas_(areas),
        rules_(rules),
        shaping_(old ? Shaping(rules, *paragraph, *old->paragraph, *old->shaped)
                     : Shaping(rules, *paragraph)),
        opening_(paragraph->opening()),
        pen_(start),
        before_(old) {
    made_.paragraph = paragraph;
    made_.start = start;
    // Few lines are set sooner than compared.
    const bool isWorthIt = old && isInSameAreas && old->lines.size() > 12;
    // Bullets grow with the first letter, and all lines may stand behind them.
    const auto hasBulletAsBefore = [&] {
      return !format_.bullet.isOn || *old->paragraph->formatAt(0) == *paragraph_.formatAt(0);
    };
    if (isWorthIt && old->start == start && !format_.dropCap.isOn &&
        *old->paragraph->format == format_ && hasBulletAsBefore()) {
      old_ = old;
      common_ = commonOf(*old->paragraph, *paragraph);
    }
  }

  std::shared_ptr<const LaidParagraph> run() {
    int offset = takeOverStart();
    bool isFirst = offset <= opening_;
    do {
      if (takeOverEnd(offset)) return finished();
      const bool isOpening = offset < opening_;
      // A style may give a drop cap to what has a bullet.
      const bool hasDropCap = format_.dropCap.isOn && !format_.bullet.isOn;
      if (isFirst && !isOpening && offset < paragraph_.length() && hasDropCap)
        offset = setDropCap();
      auto line = isOpening ? openingBreak(offset) : next(offset, isFirst);
      if (!line) {
        made_.isComplete = false;
        break;
      }
      if (isFirst && !isOpening && format_.bullet.isOn) setBullet(*line);
      offset = line->end;
      isFirst = isOpening;
      made_.lines.push_back(std::move(*line));
    } while (offset < paragraph_.length() || endsWithBreak());
    finish();
    return finished();
  }

 private:
  /// A place for a line that was found but is not taken yet.
  struct Stretch {
    Pen pen;  ///< the pen behind it
    Span span;
    double depth = 0;
  };

  /// Behind a break at the end of the paragraph there is one more line, an empty one.
  bool endsWithBreak() const {
    const LaidLine& last = made_.lines.back();
    return last.end == paragraph_.length() && last.end > last.begin &&
           (paragraph_.characters[last.end - 1] == lineBreak ||
            paragraph_.characters[last.end - 1] == columnBreak);
  }

  Height heightOf(int begin, int end) {
    if (begin >= paragraph_.length()) {
      return rules_.faces.of(paragraph_.formatAt(begin), ScriptGroup::latin).height;
    }
    shaping_.reach(std::max(begin, end - 1));
    Height height;
    for (int i = begin; i < std::max(end, begin + 1);) {
      const Shaped::Part& part = shaping_.shaped().partAt(i);
      for (const GlyphRun& run : part.piece->runs) {
        if (part.begin + run.end > i && part.begin + run.begin < std::max(end, begin + 1)) {
          height.include(run.height);
        }
      }
      i = part.end();
    }
    return height;
  }

  double leading(const Height& height) const {
    return distanceOf(format_.spacing.line, format_.spacing, height);
  }

  double gapBefore(const Height& height) const {
    const Spacing& spacing = format_.spacing;
    if (spacing.unit == SpacingUnit::length) return pen_.gap + spacing.before;
    return pen_.gap + distanceOf(std::max(spacing.before - whole, 0), spacing, height);
  }

  void toNextColumn(Pen& pen) const {
    const bool hasMore = pen.column + 1 < areas_[pen.frame].columnCount();
    pen = {.frame = hasMore ? pen.frame : pen.frame + 1, .column = hasMore ? pen.column + 1 : 0};
  }

  std::optional<LaidLine> next(int offset, bool isFirst) {
    Height height = heightOf(offset, offset + 1);
    for (int attempt = 0;; ++attempt) {
      auto line = withHeight(offset, isFirst, height);
      if (!line) return std::nullopt;
      const Height needed = heightOf(line->begin, line->visibleEnd);
      Height larger = height;
      larger.include(needed);
      // Larger letters further on may need more room than there is here.
      if (larger == height || attempt == 3) {
        line->height = needed;
        pen_ = after_;
        if (line->end > offset && paragraph_.characters[line->end - 1] == columnBreak)
          toNextColumn(pen_);
        return line;
      }
      height = larger;
    }
  }

  /// A break of a column at the beginning of the paragraph. In a column that is full by now it
  /// needs no room: it would leave the next one empty.
  std::optional<LaidLine> openingBreak(int offset) {
    const Pen before = pen_;
    auto line = next(offset, true);
    const bool isThere = line && line->frame == before.frame && line->column == before.column;
    if (!line || isThere || before.isAtTop) return line;
    line->frame = before.frame;
    line->column = before.column;
    const Area& area = areas_[before.frame];
    line->depth =
        std::min(before.depth + leading(line->height), area.depth() + line->height.descent);
    line->along = std::max(area.column(before.column).begin, 0.0);
    pen_ = before;
    toNextColumn(pen_);
    return line;
  }

  /// How much lower a line is tried where pictures leave it no room.
  static double stepDown(const Area& area, const Height& height) {
    return std::max({height.line / 4, area.depth() / 1000, 1.0});
  }

  /// The first place from the pen on that takes some of the text, in a line of a height.
  std::optional<LaidLine> withHeight(int offset, bool isFirst, const Height& height) {
    Pen pen = pen_;
    double slip = 0;
    while (pen.frame < int(areas_.size())) {
      const Area& area = areas_[pen.frame];
      double depth = pen.depth;
      if (pen.stretch == 0) {
        depth = pen.isAtTop ? area.firstBaseline(pen.column, height.ascent, height.descent)
                            : pen.depth + leading(height) + area.between(pen.column) +
                                  (isFirst ? gapBefore(height) : 0);
        depth += slip;
      }
      if (!area.holds(depth, height.descent, pen.isAtTop)) {
        toNextColumn(pen);
        slip = 0;
        continue;
      }
      const auto spans = area.room(pen.column, depth - height.ascent, depth - height.descent);
      for (int i = pen.stretch; i < int(spans.size()); ++i) {
        const Span& span = spans[format_.isRightToLeft ? spans.size() - 1 - i : i];
        if (auto line = into(span, depth - height.ascent, area, pen, offset, isFirst)) {
          line->depth = depth;
          after_ = pen;
          after_.isAtTop = false;
          after_.gap = 0;
          after_.depth = depth;
          after_.stretch = i + 1 < int(spans.size()) ? i + 1 : 0;
          return line;
        }
      }
      if (pen.stretch > 0) {
        pen.stretch = 0;
      } else if (area.isUniform()) {
        toNextColumn(pen);
        slip = 0;
      } else {
        slip += stepDown(area, height);
      }
    }
    return std::nullopt;
  }

  /// Sets a line into a stretch, if anything fits.
  std::optional<LaidLine> into(const Span& span, double top, const Area& area, const Pen& pen,
                               int offset, bool isFirst) {
    const Span column = area.column(pen.column);
    const bool isLeft = format_.isRightToLeft;
    // Distances from the edge where lines begin.
    const double behindEdge = isLeft ? column.end - span.end : span.begin - column.begin;
    const double beforeEnd = isLeft ? span.begin - column.begin : column.end - span.end;
    double indent = isFirst ? format_.indents.first : format_.indents.left;
    const bool isBesideCap = isBesideDropCap(pen, top);
    if (isBesideCap || (dropCapWidth_ > 0 && format_.dropCap.isHanging))
      indent = std::max(indent, format_.indents.first + dropCapWidth_);
    if (isFirst ? format_.bullet.isOn : isHangingIndent(format_))
      indent = std::max(indent, bulletEnd());
    const double moved = pen.stretch == 0 ? wayIn(behindEdge) : 0;
    double start = std::isfinite(behindEdge) ? std::max(behindEdge, moved + indent) : 0;
    if (isBesideCap) start = std::max(start, dropCapRight_);
    double end = std::isfinite(beforeEnd) ? std::max(beforeEnd, double(format_.indents.right)) : 0;
    if (!std::isfinite(column.length())) start = end = 0;

    const LineRoom room{.width = column.length() - start - end,
                        .start = start,
                        .left = moved + format_.indents.left,
                        .widest = area.widest(pen.column) - indent - format_.indents.right};
    if (room.width < 0) return std::nullopt;
    LineContent content = lineFrom(offset, room, shaping_, paragraph_);
    if (content.end == offset && offset < paragraph_.length()) return std::nullopt;
    // Nobody reads on from a letter or two between a picture and the edge.
    const bool makesWay = span.length() + tolerance < column.length();
    if (makesWay && content.visibleEnd - offset < area.fewestLetters() && !endsText(content.end))
      return std::nullopt;

    LaidLine line;
    line.start = pen_;
    line.frame = pen.frame;
    line.column = pen.column;
    line.begin = offset;
    line.end = content.end;
    line.visibleEnd = std::max(content.visibleEnd, offset);
    line.width = content.width;
    line.hasHyphen = content.hasHyphen;
    line.tabs = std::move(content.tabs);
    line.own = std::move(content.own);
    line.along = isLeft ? column.end - start - room.width : column.begin + start;
    align(line, room.width, area);
    bulletGap_ = start - moved - format_.indents.bullet;
    return line;
  }

  /// Beside a picture the whole paragraph stands further in, with its bullet, its drop cap and the
  /// indents of its lines: so far, where lines can begin that far behind the edge.
  double wayIn(double behindEdge) const {
    const Indents& indents = format_.indents;
    const int outermost = std::min(indents.first, indents.left);
    const int edge = format_.bullet.isOn ? std::min(outermost, indents.bullet) : outermost;
    return std::isfinite(behindEdge) ? std::max(behindEdge - edge, 0.0) : 0;
  }

  /// Whether the text wants no more in a line that ends there.
  bool endsText(int end) const {
    return end == paragraph_.length() || paragraph_.characters[end - 1] == lineBreak ||
           paragraph_.characters[end - 1] == columnBreak;
  }

  void align(LaidLine& line, double room, const Area& area) {
    Alignment alignment = format_.alignment;
    // The last one is set like the others as far as it has to give way.
    const bool isFilled =
        alignment == Alignment::forced ||
        (alignment == Alignment::full && (!endsText(line.end) || line.width > room));
    if (alignment == Alignment::none || alignment >= Alignment::full) {
      alignment = format_.isRightToLeft ? Alignment::right : Alignment::left;
    }
    if (area.curve()) {
      line.along = area.curve()->startOf(line.width);
      return;
    }
    if (!std::isfinite(room)) {
      line.along = alignment == Alignment::centre  ? -line.width / 2
                   : alignment == Alignment::right ? -line.width
                                                   : 0;
      return;
    }
    const double free = room - line.width;
    if (isFilled && justify(line, free)) {
      line.width = room;
    } else if (alignment == Alignment::centre) {
      line.along += free / 2;
    } else if (alignment == Alignment::right) {
      line.along += free;
    }
  }

  /// How far letters may move apart in a line that is filled, in widths of a blank. As far as the
  /// usual format allows they would no longer read as words, and no search would find them.
  double mostBetweenLetters(const GlyphRun& run) const {
    constexpr double legible = 0.25;
    const Spacing& spacing = format_.spacing;
    const double most = std::max(ratio(spacing.largestCharacter) - ratio(spacing.character), 0.0);
    const bool isUsual = spacing.largestCharacter == Spacing().largestCharacter;
    return isUsual && run.group != ScriptGroup::eastAsian ? std::min(most, legible) : most;
  }

  /// Spreads the free room of a line, or takes what it has too much. The blanks take it first, as
  /// far as the format allows, then all letters, and what is left the blanks again.
  bool justify(LaidLine& line, double free) {
    line.stretchedFrom = line.tabs.empty() ? line.begin : line.tabs.back().offset + 1;
    Measures measures(shaping_);
    int blanks = 0;
    int letters = 0;
    double blankWidth = 0;
    for (int i = line.stretchedFrom; i < line.visibleEnd; ++i) {
      const CharacterMeasure& measure = measures[i];
      if (measure.flags & isBlank) {
        ++blanks;
        blankWidth += measure.advance;
      }
      const bool isLast = i + 1 == line.visibleEnd;
      if (measure.advance > 0 && !(measure.flags & isJoined) && !isLast) ++letters;
    }
    if (blanks == 0 && letters == 0) return false;
    const GlyphRun& run = runAt(shaping_.shaped(), line.stretchedFrom);
    // A single word is not torn apart to fill a line.
    const double mostForWord = letters * mostBetweenLetters(run) * run.height.size / 4;
    if (blanks == 0 && free > std::min(line.width / 4, mostForWord) &&
        format_.alignment != Alignment::forced)
      return false;
    const Spacing& spacing = format_.spacing;
    double forBlanks = free;
    if (blanks == 0) forBlanks = 0;
    if (blanks > 0 && letters > 0 && free > 0) {
      const double word = std::max(ratio(spacing.word), 0.01);
      const double most = blankWidth * std::max(ratio(spacing.largestWord) / word - 1, 0.0);
      const double usualBlank = blankWidth / blanks / word;
      const double mostForLetters = letters * usualBlank * mostBetweenLetters(run);
      const double forLetters = std::clamp(free - most, 0.0, mostForLetters);
      forBlanks = free - forLetters;
    }
    if (blanks > 0) line.blankGap = float(forBlanks / blanks);
    if (letters > 0) line.letterGap = float((free - forBlanks) / letters);
    return true;
  }

  // --- After an edit in a long paragraph most lines stay as they are.

  /// Takes the lines before the change. The one before the changed line may take a word back from
  /// it.
  int takeOverStart() {
    if (!old_) return 0;
    const std::vector<LaidLine>& lines = old_->lines;
    std::size_t kept = 0;
    while (kept + 1 < lines.size() && lines[kept + 1].end + reachOfChange <= common_.atStart)
      ++kept;
    const auto isText = [&](std::size_t line) { return lines[line].kind == LaidLine::Kind::text; };
    if (kept == 0 || !isText(kept - 1) || !isText(kept)) return 0;
    made_.lines.assign(lines.begin(), lines.begin() + kept);
    pen_ = lines[kept].start;
    oldLine_ = kept;
    return lines[kept].begin;
  }

  /// Takes all lines from an offset on when one began there before, at the same pen.
  bool takeOverEnd(int offset) {
    if (!old_) return false;
    const std::vector<LaidLine>& lines = old_->lines;
    const int moved = paragraph_.length() - old_->paragraph->length();
    while (oldLine_ < lines.size() && lines[oldLine_].begin + moved < offset) ++oldLine_;
    if (oldLine_ == lines.size() || lines[oldLine_].begin + moved != offset ||
        !(lines[oldLine_].start == pen_) || lines[oldLine_].kind != LaidLine::Kind::text ||
        lines[oldLine_].begin - reachOfChange < old_->paragraph->length() - common_.atEnd) {
      return false;
    }
    made_.lines.reserve(made_.lines.size() + lines.size() - oldLine_);
    for (; oldLine_ < lines.size(); ++oldLine_) {
      LaidLine& line = made_.lines.emplace_back(lines[oldLine_]);
      line.begin += moved;
      line.end += moved;
      line.visibleEnd += moved;
      line.stretchedFrom += moved;
      for (TabRoom& tab : line.tabs) tab.offset += moved;
      if (line.own) line.own = std::make_shared<const Shaped>(line.own->moved(moved));
    }
    // Their letters may be in pieces that the edit has changed.
    shaping_.reach(made_.lines.back().end - 1);
    made_.isComplete = old_->isComplete;
    made_.end = old_->end;
    return true;
  }

  std::shared_ptr<const LaidParagraph> finished() {
    const bool isAsBefore = before_ && before_->paragraph == made_.paragraph &&
                            before_->shaped->end() == shaping_.shaped().end();
    made_.shaped = isAsBefore ? before_->shaped : std::make_shared<const Shaped>(shaping_.shaped());
    return std::make_shared<const LaidParagraph>(std::move(made_));
  }

  // --- Bullets and drop caps: letters of their own beside the lines.

  /// One letter as a paragraph by itself.
  static std::shared_ptr<const Paragraph> standing(std::u32string characters,
                                                   CharacterFormat character,
                                                   const ParagraphFormat& format) {
    Paragraph paragraph;
    paragraph.characters = std::move(characters);
    paragraph.runs.push_back(
        {paragraph.length(), std::make_shared<const CharacterFormat>(std::move(character))});
    ParagraphFormat plain;
    plain.isRightToLeft = format.isRightToLeft;
    paragraph.format = std::make_shared<const ParagraphFormat>(std::move(plain));
    return std::make_shared<const Paragraph>(std::move(paragraph));
  }

  LaidLine standingLine(LaidLine::Kind kind, std::shared_ptr<const Paragraph> text,
                        int begin = 0) const {
    LaidLine line;
    line.kind = kind;
    line.start = pen_;
    line.own = Shaping(rules_, *text).alone(begin, text->length());
    for (const Shaped::Part& part : line.own->parts()) {
      for (const CharacterMeasure& measure : part.piece->characters) line.width += measure.advance;
      for (const GlyphRun& run : part.piece->runs) line.height.include(run.height);
    }
    line.ownText = std::move(text);
    return line;
  }

  const LaidLine& bullet() {
    if (!bullet_) {
      const Bullet& bullet = format_.bullet;
      bullet_ = standingLine(
          LaidLine::Kind::bullet,
          standing({bullet.character}, lookOf(bullet, *paragraph_.formatAt(0)), format_));
    }
    return *bullet_;
  }

  double bulletEnd() { return format_.indents.bullet + bullet().width; }

  void setBullet(const LaidLine& first) {
    LaidLine line = bullet();
    const Span column = areas_[first.frame].column(first.column);
    line.frame = first.frame;
    line.column = first.column;
    line.begin = line.end = line.visibleEnd = first.begin;
    line.depth = first.depth - format_.bullet.shift;
    if (std::isfinite(column.length())) {
      line.along = format_.isRightToLeft ? first.along + first.width + bulletGap_ - line.width
                                         : first.along - bulletGap_;
    } else {
      line.along = first.along - line.width;
    }
    made_.lines.push_back(std::move(line));
  }

  /// Sets the first letter as high as several lines. Answers where the rest begins.
  int setDropCap() {
    const int begin = opening_;
    const int end = nextLetter(paragraph_.characters, begin);
    const Height height = heightOf(begin, begin + 1);
    const GlyphRun& run = runAt(shaping_.shaped(), begin);
    const int lines = std::clamp(format_.dropCap.lines, 2, 10);
    const double below = (lines - 1) * leading(height);
    // A blank or a break would only leave a hole.
    const bool isSeen = !run.isTab && !(Measures(shaping_)[begin].flags & (isBlank | endsLine));
    if (!isSeen || !run.face || run.face->metrics().capitalHeight <= 0) return begin;
    const double capital = double(run.face->metrics().capitalHeight) / fonts::em;
    const double size = height.size + below / capital;

    Pen pen = pen_;
    double slip = 0;
    while (pen.frame < int(areas_.size())) {
      const Area& area = areas_[pen.frame];
      const auto leads = [&] {
        return leading(height) + area.between(pen.column) + gapBefore(height);
      };
      const double first = area.firstBaseline(pen.column, height.ascent, height.descent);
      const double top = slip + (pen.isAtTop ? first : pen.depth + leads());
      if (!area.holds(top + below, 0, false)) {
        toNextColumn(pen);
        slip = 0;
        continue;
      }
      const auto spans = area.room(pen.column, top - height.ascent, top + below);
      if (spans.empty()) {
        slip += stepDown(area, height);
        continue;
      }
      CharacterFormat character = *paragraph_.formatAt(begin);
      for (Type& type : character.types) type.size = toUnit(size);
      LaidLine line = standingLine(
          LaidLine::Kind::dropCap,
          standing(paragraph_.characters.substr(0, end), std::move(character), format_), begin);
      const bool isLeft = format_.isRightToLeft;
      const Span span = isLeft ? spans.back() : spans[0];
      const Indents& indents = format_.indents;
      const double beside = span.length() - std::max(indents.first, indents.left) - indents.right -
                            line.width - format_.dropCap.distance;
      if (!std::isfinite(beside) || beside < line.width) return begin;
      line.frame = pen.frame;
      line.column = pen.column;
      line.begin = begin;
      line.end = line.visibleEnd = end;
      line.depth = top + below;
      const Span column = area.column(pen.column);
      const double behindEdge = isLeft ? column.end - span.end : span.begin - column.begin;
      const double start = wayIn(behindEdge) + indents.first;
      line.along = isLeft ? column.end - start - line.width : column.begin + start;
      line.height = {below + height.ascent, height.descent, height.line, size};
      dropCapEnd_ = line.depth;
      dropCapWidth_ = line.width + format_.dropCap.distance;
      dropCapRight_ = start + dropCapWidth_;
      pen_ = pen;
      if (slip > 0) {
        // The first line begins beside it.
        pen_.isAtTop = false;
        pen_.depth = top - leads();
      }
      dropCap_ = made_.lines.size();
      made_.lines.push_back(std::move(line));
      return end;
    }
    return begin;
  }

  /// Whether a line whose letters reach up to `top` must make way for it.
  bool isBesideDropCap(const Pen& pen, double top) const {
    if (dropCapWidth_ == 0) return false;
    const LaidLine& cap = made_.lines[dropCap_];
    return pen.frame == cap.frame && pen.column == cap.column && top < dropCapEnd_ &&
           (pen.isAtTop || pen.depth + tolerance < dropCapEnd_);
  }

  void finish() {
    if (!made_.lines.empty()) {
      const LaidLine& last = made_.lines.back();
      pen_.stretch = 0;
      pen_.gap = distanceOf(format_.spacing.after, format_.spacing, last.height);
      const LaidLine& cap = made_.lines[dropCap_];
      if (dropCapWidth_ > 0 && pen_.frame == cap.frame && pen_.column == cap.column) {
        pen_.depth = std::max(pen_.depth, dropCapEnd_);
      }
    }
    made_.end = pen_;
  }

  const Paragraph& paragraph_;
  const ParagraphFormat& format_;
  const std::vector<Area>& areas_;
  const ShapingRules& rules_;
  Shaping shaping_;
  const int opening_;
  Pen pen_;
  Pen after_;  ///< behind the line that was tried last
  LaidParagraph made_;
  const LaidParagraph* before_;         ///< the paragraph as it was, or null
  const LaidParagraph* old_ = nullptr;  ///< null when none of its lines can be taken over
  Common common_;
  std::size_t oldLine_ = 0;
  std::optional<LaidLine> bullet_;
  double bulletGap_ = 0;  ///< from where a bullet begins to the words of the line that was set last
  std::size_t dropCap_ = 0;
  double dropCapWidth_ = 0;
  double dropCapRight_ = 0;  ///< from that edge to where the lines beside it begin
  double dropCapEnd_ = 0;
};

}  // namespace

CharacterFormat lookOf(const Bullet& bullet, CharacterFormat letters) {
  for (Type& type : letters.types) {
    if (!bullet.family.empty()) {
      type.family = bullet.family;
      type.style = bullet.style;
    }
    if (bullet.size > 0) type.size = bullet.size;
    type.underline = type.overline = type.strikeout = LineKind::none;
  }
  return letters;
}

std::shared_ptr<const LaidParagraph> laid(const std::shared_ptr<const Paragraph>& paragraph,
                                          const Pen& start, const std::vector<Area>& areas,
                                          const ShapingRules& rules, const LaidParagraph* old,
                                          bool isInSameAreas) {
  return Setter(paragraph, start, areas, rules, old, isInSameAreas).run();
}

}  // namespace text
