/*
 * Turns what one text frame shows into HTML: a DIV for the frame, DIVs for columns, paragraphs or
 * single lines in it, and inline elements around the letters. For each paragraph a Writer takes
 * one of two ways: it lets the browser flow the text with margins and line heights measured from
 * the layout, or it puts every line at a place of its own where the browser would break or space
 * it differently. Output grows in one string, while the list of open inline elements and the
 * height used so far carry over from step to step, so paragraphs must be written in order. Fonts,
 * links and style classes met on the way are gathered in TextNeeds. canStayText answers whether a
 * text can be shown like this at all.
 */
#include "module/web/TextMarkup.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/StyledLook.h"
#include "document/TextFrames.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "fonts/Library.h"
#include "module/web/Markup.h"
#include "text/Commands.h"
#include "text/Layout.h"

namespace web {

namespace {

using document::Node;

/// An element around letters.
struct Tag {
  std::string name;
  // turnTo writes this right behind the name, so it has to bring its own leading blank.
  std::string attributes;

  // turnTo keeps an element open only if name and attributes are both equal; a FONT with another
  // colour is another element.
  friend bool operator==(const Tag&, const Tag&) = default;
};

// Two decimals: 12.3456 becomes 12.35. snprintf stops at the end of the buffer.
std::string fixed(double value) {
  char text[32];
  std::snprintf(text, sizeof text, "%.2f", value);
  return text;
}

std::string pixels(double value) {
  return fixed(value) + "px";
}

// Good for one call of write(), which moves the result out. It holds references to the node, its
// layout, the place and the needs, so all of them must outlive it. Lengths stay in the drawing's
// units until they are multiplied by scale_ on the way into a rule.
class Writer {
 public:
  // The node must be a text: its details and their layout are dereferenced without asking.
  Writer(const Node& node, const TextPlace& place, TextNeeds& needs)
      : node_(node),
        layout_(*node.details->layout),
        place_(place),
        scale_(place.pixelsPerUnit),
        needs_(needs) {}

  std::string write() {
    const int frame = node_.details->frame;
    const int columns = layout_.columnCount(frame);
    // Otherwise browsers make letters as wide as whole pixels.
    all_ +=
        "<DIV STYLE=\"position: relative; display: flow-root; text-rendering: geometricPrecision; "
        "overflow-wrap: anywhere; width: " +
        pixels(document::frameOf(node_).width * scale_) +
        // One line more in a browser would push the rest of a table apart.
        (place_.isExact ? "\">\r\n" : "; height: 0px\">\r\n");
    // A single column needs no box of its own. It is written straight into the frame as column 0,
    // and columnLeft_ stays 0.
    if (columns < 2) {
      writeColumn(layout_.shown(frame), 0);
      all_ += "</DIV>\r\n";
      return std::move(all_);
    }
    const std::vector<text::Columns::Column> widths = layout_.columns(frame).columns;
    double left = 0;
    // Stops at the shorter of the two counts, so that widths is never read past its end.
    for (int i = 0; i < columns && i < int(widths.size()); ++i) {
      const text::Columns::Column& column = widths[std::size_t(i)];
      // Lines count from the edge of the frame, but their DIV already stands at the edge of the
      // column, so openLine takes this off again. With a first column 100 wide and a gutter of 10,
      // the second begins at 110, and a line at 115 gets a left of 5 units.
      columnLeft_ = left;
      all_ += "<DIV STYLE=\"position: absolute; left: " + pixels(left * scale_) +
              "; top: 0px; display: flow-root; width: " + pixels(column.width * scale_) + "\">\r\n";
      writeColumn(layout_.shown(frame, i), i);
      all_ += "</DIV>\r\n";
      left += column.width + column.gutter;
    }
    all_ += "</DIV>\r\n";
    return std::move(all_);
  }

 private:
  // Sets up what the methods below share for one column. bottom_ starts at 0 again because each
  // column begins at the top; signs_ stays, since it covers the whole frame.
  void writeColumn(text::Range shown, int column) {
    shown_ = shown;
    bottom_ = 0;
    lines_ = layout_.lines(node_.details->frame);
    // Without the lines of other columns, searches in lines_ can't hit a neighbouring one.
    std::erase_if(lines_, [column](const text::Line& line) { return line.column != column; });
    const text::Story& story = *layout_.story();
    for (int i = 0; i < story.paragraphCount(); ++i) {
      const text::Paragraph& paragraph = story.paragraph(i);
      const int begin = story.position({i, 0}), end = begin + paragraph.length();
      // The larger end lets an empty range still show an empty paragraph: with 5 to 5 shown, one
      // that begins and ends at 5 passes, as 5 >= 5 and 5 < 6.
      if (end >= shown_.begin && begin < std::max(shown_.end, shown_.begin + 1))
        write(paragraph, begin);
    }
  }

  void write(const text::Paragraph& paragraph, int begin) {
    // From positions in the story to places in the paragraph. If 120 to 180 is shown and the
    // paragraph has 50 letters from 100 on, first is 20 and last is 50.
    const int first = std::max(shown_.begin - begin, 0);
    const int last = std::min(shown_.end - begin, paragraph.length());
    if (needsLines(paragraph, begin, first, last)) return writeLines(paragraph, begin);
    // placeOf also moves bottom_ on, so it has to be called just once for a paragraph, in the
    // order of the text.
    all_ += "<DIV STYLE=\"" + placeOf(paragraph, begin + first, begin + last) + "\">\r\n";
    // A DIV without content would have no height, and the empty line would vanish.
    if (first >= last) all_ += "&nbsp;";
    // A paragraph that only goes on here has had its bullet where it began. Texts that aren't
    // exact get theirs as a list item from placeOf.
    if (place_.isExact && first == 0) addBullet(paragraph, begin);
    forEachRun(paragraph, first, last,
               [&](const text::CharacterFormat& format, std::u32string_view letters, int start) {
                 wear(format, paragraph, letters);
                 const int opening = paragraph.opening();
                 // Counts from the first letter of this run, so only the run that holds the
                 // opening letter passes the test below. With the opening at 0, the first run has
                 // 0 and a run from 12 on has -12. Only texts that aren't exact come here with a
                 // drop cap, since needsLines sends the others to writeLines.
                 const int cap = opening - start;
                 const bool hasDropCap =
                     paragraph.format->dropCap.isOn && cap >= 0 && cap < int(letters.size());
                 if (hasDropCap)
                   addDropCap(letters.substr(std::size_t(cap), 1), paragraph, begin + opening);
                 addLetters(letters.substr(hasDropCap ? std::size_t(cap) + 1 : 0));
               });
    // Inline elements must be closed before the DIV is, and the next paragraph has to start with
    // none open.
    turnTo({});
    all_ += "</DIV>\r\n";
  }

  template <class Visitor>
  static void forEachRun(const text::Paragraph& paragraph, int first, int last, Visitor visit) {
    // Runs store only their ends, so each begins where the one before ended. They are cut to first
    // and last: with ends at 4 and 10, a call for 2 to 7 visits 2 to 4 and then 4 to 7.
    int from = 0;
    for (const text::Run& run : paragraph.runs) {
      const int start = std::max(from, first), stop = std::min(run.end, last);
      // Has to move on before the skip below, or the next run would begin too early.
      from = run.end;
      if (start >= stop) continue;
      visit(*run.format,
            std::u32string_view(paragraph.characters)
                .substr(std::size_t(start), std::size_t(stop - start)),
            start);
    }
  }

  /// Turns to what letters wear.
  void wear(const text::CharacterFormat& format, const text::Paragraph& paragraph,
            std::u32string_view letters) {
    useFont(format, letters);
    // addWords reads this, so wear has to be called before the letters are added.
    hasSmallCapitals_ = typeOf(format).capitals == text::Capitals::small;
    turnTo(tagsOf(format, *paragraph.format));
  }

  // Lines that have places of their own

  /// Browsers know neither tab stops nor what a text makes way for, they divide no words as the
  /// drawing does, and they never narrow blanks to make room for one more word. Beside a drop cap
  /// they leave other room. What goes on in another frame has no last line for them.
  bool needsLines(const text::Paragraph& paragraph, int begin, int first, int last) {
    // Comes first because it holds for texts that aren't exact as well.
    if (hasOwnLines(node_)) return true;
    // Below this only exact texts with letters in this frame are left; the others can flow.
    if (!place_.isExact || first >= last) return false;
    if (paragraph.format->dropCap.isOn) return true;
    const auto letters = std::u32string_view(paragraph.characters)
                             .substr(std::size_t(first), std::size_t(last - first));
    return !document::frameOf(node_).obstacles.empty() ||
           letters.find(U'\t') != std::u32string_view::npos ||
           hasUnequalLetters(paragraph, first, last) ||
           (isJustified(paragraph) && last < paragraph.length()) ||
           std::ranges::any_of(lines_, [&](const text::Line& line) {
             // isIn has to be asked first: the tests behind it look up characters by the line's
             // range and rely on its being neither empty nor in another paragraph.
             return isIn(paragraph, begin, line) &&
                    (squeezeOf(paragraph, begin, line) > 0 || isDivided(line) ||
                     endsWithinWord(paragraph, begin, line) ||
                     endsInSeveralBlanks(paragraph, begin, line));
           });
  }

  /// Browsers make all lines equally high, or as high as the letters want it.
  bool hasUnequalLetters(const text::Paragraph& paragraph, int first, int last) const {
    // The first run sets the measure for the size. Raised or lowered letters and small capitals
    // count even if the paragraph has a single run.
    std::optional<text::Type> all;
    bool isUnequal = false;
    forEachRun(paragraph, first, last,
               [&](const text::CharacterFormat& format, std::u32string_view, int) {
                 const text::Type type = typeOf(format);
                 if (!all) all = type;
                 isUnequal = isUnequal || type.size != all->size ||
                             type.elevation != text::Elevation::none ||
                             type.capitals == text::Capitals::small;
               });
    return isUnequal;
  }

  static bool isIn(const text::Paragraph& paragraph, int begin, const text::Line& line) {
    // Goes by where the line begins. Empty lines belong to no paragraph, so callers may look at
    // the character before a line's end.
    return !line.range.isEmpty() && line.range.begin >= begin &&
           line.range.begin <= begin + paragraph.length();
  }

  static bool isJustified(const text::Paragraph& paragraph) {
    return paragraph.format->alignment == text::Alignment::full ||
           paragraph.format->alignment == text::Alignment::forced;
  }

  /// By how much the blanks of a justified line are narrower than usual.
  double squeezeOf(const text::Paragraph& paragraph, int begin, const text::Line& line) const {
    // Compares the last blank of the line as the layout placed it with its width in the font,
    // spacing included. If that is 3 units and the layout gave it 2.4, the answer is 0.6. Other
    // alignments and lines without a blank answer 0.
    if (!isJustified(paragraph)) return 0;
    const auto blank = std::u32string_view(paragraph.characters)
                           .substr(0, std::size_t(line.range.end - begin))
                           .rfind(U' ');
    // The search runs back to the start of the paragraph, so a blank found before this line
    // doesn't count.
    if (blank == std::u32string_view::npos || int(blank) < line.range.begin - begin) return 0;
    const text::CharacterFormat& format = *paragraph.formatAt(int(blank));
    const text::Spacing& spacing = paragraph.format->spacing;
    const double usual = blankIn(typeOf(format)) *
                         (double(spacing.word) + spacing.character + format.kerning) / text::whole;
    const int position = begin + int(blank);
    // The distance between the carets before and behind the blank. It is taken without its sign
    // because carets move to the left in right-to-left text.
    const double narrower = usual - std::abs(alongOf({position + 1, true}) - alongOf({position}));
    constexpr double share = 0.01;
    // Differences up to a hundredth of the usual width count as none; for a blank of 3 units that
    // is 0.03.
    return narrower > share * usual ? narrower : 0;
  }

  /// Without a size of its own its letters alone decide where they stand.
  void openLine(RealPoint start, double ascent, double descent, bool runsLeft) {
    // Up is positive in the drawing and down on the page, hence the minus. A baseline at -20 with
    // an ascent of 10 and a descent of -3 gives a top of 10 and a line height of 13 units. Blanks
    // are kept and nothing wraps, as the layout has already broken the line. The caller closes the
    // DIV.
    all_ += "<DIV STYLE=\"position: absolute; left: " + pixels((start.x - columnLeft_) * scale_) +
            "; top: " + pixels(-(start.y + ascent) * scale_) +
            "; line-height: " + pixels((ascent - descent) * scale_) +
            "; font-size: 0px; white-space: pre" + (runsLeft ? "; direction: rtl\">" : "\">");
  }

  void writeLines(const text::Paragraph& paragraph, int begin) {
    const int opening = begin + paragraph.opening();
    // Only the frame that shows the opening letter draws the cap; later frames have just the
    // lines.
    if (paragraph.format->dropCap.isOn && opening >= shown_.begin) writeDropCap(paragraph, begin);
    for (const text::Line& line : lines_) {
      if (!isIn(paragraph, begin, line)) continue;
      const bool runsLeft = paragraph.format->isRightToLeft;
      openLine(line.start, line.ascent, line.descent, runsLeft);
      // Has to come before the letters, as its margin is measured from the start of the line.
      if (line.range.begin == opening) addBullet(paragraph, begin);
      int from = line.range.begin - begin;
      const int end = line.range.end - begin;
      // Where the current part of the line begins: on the right for right-to-left text, otherwise
      // on the left.
      double edge = runsLeft ? line.end.x : line.start.x;
      // Cuts the line at its tabs. Each part becomes a box that reaches from edge to the tab's
      // stop, whatever width the browser gives the letters in it. From 0 with stops at 50 and 80,
      // the boxes are 50 and 30 wide, and what follows the last tab is written below.
      for (int tab = from; tab < end; ++tab) {
        if (paragraph.characters[std::size_t(tab)] != U'\t') continue;
        // The caret behind a tab stands at its stop.
        const double stop = alongOf({begin + tab + 1, true});
        openPart(std::abs(stop - edge));
        writeLetters(paragraph, from, tab);
        addLeader(paragraph, begin + tab);
        // Whoever copies the line gets its columns.
        all_ += "\t</SPAN>";
        from = tab + 1;
        edge = stop;
      }
      // Only what stands behind the last tab is fitted to the end of the line. Browsers widen
      // blanks by themselves but don't narrow them, so a squeezed line gets negative word spacing
      // instead.
      if (isJustified(paragraph)) {
        const double squeeze = squeezeOf(paragraph, begin, line);
        openPart(std::abs((runsLeft ? line.start.x : line.end.x) - edge),
                 squeeze > 0 ? "; word-spacing: " + pixels(-squeeze * scale_)
                             : "; text-align-last: justify");
      }
      writeLetters(paragraph, from, end);
      // The hyphen comes from the layout and isn't in the text, so it is added here without
      // becoming part of a copy.
      if (isDivided(line)) addSigns(paragraph, signsAt(line.range.end - 1), {});
      if (isJustified(paragraph)) all_ += "</SPAN>";
      // Without it the last word would be one with the first of the next line, for whoever copies
      // or reads them.
      if (end >= paragraph.length() || paragraph.characters[std::size_t(end)] == U'\u2028') {
        all_ += '\n';
      } else if (paragraph.characters[std::size_t(end)] == U' ') {
        all_ += ' ';
      }
      // Where a word goes on in the next line nothing has been added, so that a copy has it in one
      // piece.
      all_ += "</DIV>\r\n";
    }
  }

  /// Where lines begin and end, as indents count.
  struct Sides {
    // Margins and floats name physical sides and don't follow the direction of the text, so
    // right-to-left paragraphs swap them here.
    explicit Sides(const text::ParagraphFormat& format)
        : begin(format.isRightToLeft ? "right" : "left"),
          end(format.isRightToLeft ? "left" : "right") {}
    const std::string begin, end;
  };

  double alongOf(text::Caret place) const {
    const auto caret = layout_.caretLine(place);
    // Without a caret the answer is 0, which stands for the edge and not for a failure.
    return caret ? caret->base.x : 0;
  }

  void openPart(double width, const std::string& rules = {}) {
    // The width is in the drawing's units. Further rules have to begin with a semicolon, and the
    // caller closes the SPAN.
    all_ += "<SPAN STYLE=\"display: inline-block; width: " + pixels(width * scale_) + rules + "\">";
  }

  void writeLetters(const text::Paragraph& paragraph, int first, int last) {
    forEachRun(paragraph, first, last,
               [&](const text::CharacterFormat& format, std::u32string_view letters, int) {
                 wear(format, paragraph, letters);
                 addLetters(letters);
               });
    // Leaves nothing open, so that callers can close the box or line around the letters right
    // away.
    turnTo({});
  }

  using Signs = std::vector<const text::PlacedGlyph*>;

  /// What the frame shows at a character without its being in the text.
  Signs signsAt(int position) {
    // Fetched once for the whole frame and then kept for all columns. The answers point into this
    // list, so it must not change while the Writer works.
    if (!signs_) {
      signs_ = layout_.contents(node_.details->frame).glyphs;
      // Glyphs without a sign belong to letters of the text and are written from there.
      std::erase_if(*signs_, [](const text::PlacedGlyph& glyph) { return glyph.sign == 0; });
    }
    Signs found;
    for (const text::PlacedGlyph& glyph : *signs_) {
      if (glyph.position == position) found.push_back(&glyph);
    }
    return found;
  }

  /// Whether its last word goes on in the next one.
  bool isDivided(const text::Line& line) {
    // The layout puts its hyphen at the last character of the line. The line must not be empty.
    const Signs signs = signsAt(line.range.end - 1);
    return !signs.empty() && signs.back()->sign == U'-';
  }

  /// Where a word fits into no line, browsers part it elsewhere, or not at all.
  static bool endsWithinWord(const text::Paragraph& paragraph, int begin, const text::Line& line) {
    // True if the characters on both sides of the break belong to words. A break after "won" in
    // "wonder" counts; one after the blank in "one two" doesn't.
    const int end = line.range.end - begin;
    const auto isOfWord = [&paragraph](int place) {
      constexpr std::u32string_view others = U" \t\u2028\f";
      return others.find(paragraph.characters[std::size_t(place)]) == others.npos;
    };
    return end < paragraph.length() && isOfWord(end - 1) && isOfWord(end);
  }

  /// Browsers begin the next line with the second one.
  static bool endsInSeveralBlanks(const text::Paragraph& paragraph, int begin,
                                  const text::Line& line) {
    const std::u32string_view letters = paragraph.characters;
    const auto end = std::size_t(line.range.end - begin);
    const std::size_t next = letters.find_first_not_of(U' ', end);
    // Measures from the last letter before the end to the first one behind it; more than 2 means
    // at least two blanks between. In "ab  cd" with the end at 2, these are 1 and 4, so the
    // difference is 3. With a single blank it is 2. Blanks that end the paragraph don't count, as
    // no letter follows them.
    return next != letters.npos && next - letters.find_last_not_of(U' ', end - 1) > 2;
  }

  /// Nobody wants to copy or to hear them.
  void addSigns(const text::Paragraph& paragraph, const Signs& signs, const std::string& rules) {
    // There must be at least one sign: all of them wear the format of the first. The SPAN opens
    // inside the elements from wear and closes before turnTo ends those, which keeps the nesting
    // right.
    std::u32string letters;
    for (const text::PlacedGlyph* const each : signs) letters += each->sign;
    wear(*signs.front()->format, paragraph, letters);
    all_ += "<SPAN ARIA-HIDDEN=\"true\" STYLE=\"user-select: none" + rules + "\">";
    addLetters(letters);
    all_ += "</SPAN>";
    turnTo({});
  }

  static double widthOf(const text::PlacedGlyph& sign) {
    // The advance is in units of the font; the glyph's matrix brings it to those of the drawing.
    return sign.face->advance(sign.glyph) * sign.matrix.xScale();
  }

  Signs bulletOf(const text::Paragraph& paragraph, int begin) {
    const text::Bullet& bullet = paragraph.format->bullet;
    Signs signs = bullet.isOn ? signsAt(begin) : Signs();
    // Other signs may stand at the same character, so only those that match the bullet stay.
    std::erase_if(
        signs, [&bullet](const text::PlacedGlyph* each) { return each->sign != bullet.character; });
    return signs;
  }

  /// From the edge to the first letter, which stands behind a bullet.
  double firstIndentOf(const text::Paragraph& paragraph, int begin) {
    const text::Indents& indents = paragraph.format->indents;
    // The browser puts its own there, and makes room for it.
    if (!place_.isExact) return paragraph.format->bullet.isOn ? indents.bullet : indents.first;
    // The first letter stands at its indent unless the bullet reaches further. A bullet at 10 that
    // is 6 wide ends at 16: an indent of 12 gives way to 16, one of 20 stays.
    return std::max(bulletEndOf(paragraph, begin), double(indents.first));
  }

  /// The same to the lines that follow.
  double leftIndentOf(const text::Paragraph& paragraph, int begin) {
    const text::Indents& indents = paragraph.format->indents;
    // Only in a hanging indent do the later lines line up behind the bullet.
    const bool isBehindBullet = place_.isExact && isHangingIndent(*paragraph.format);
    return std::max(isBehindBullet ? bulletEndOf(paragraph, begin) : 0, double(indents.left));
  }

  /// 0 where there is none.
  double bulletEndOf(const text::Paragraph& paragraph, int begin) {
    const Signs signs = bulletOf(paragraph, begin);
    double end = signs.empty() ? 0 : paragraph.format->indents.bullet;
    for (const text::PlacedGlyph* const sign : signs) end += widthOf(*sign);
    return end;
  }

  /// Before the first letter, which stays where it is.
  void addBullet(const text::Paragraph& paragraph, int begin) {
    const Signs signs = bulletOf(paragraph, begin);
    const auto line = std::ranges::find(lines_, begin + paragraph.opening(),
                                        [](const text::Line& each) { return each.range.begin; });
    // The line may be missing, for instance if it stands in another column, and it is dereferenced
    // below.
    if (signs.empty() || line == lines_.end()) return;
    const text::PlacedGlyph& bullet = *signs.front();
    const bool runsLeft = paragraph.format->isRightToLeft;
    // Where the bullet stands from the start of the line, mostly negative. With the line at 30 and
    // the bullet at 12, the left margin is -18. Right-to-left text measures from the right end of
    // the line to the right side of the bullet. Being absolute, the bullet takes no room from the
    // letters.
    const double gap = runsLeft ? line->end.x - bullet.matrix.c - widthOf(bullet)
                                : bullet.matrix.c - line->start.x;
    addSigns(paragraph, signs,
             std::string("; position: absolute; text-indent: 0px; margin-") +
                 (runsLeft ? "right: " : "left: ") + pixels(gap * scale_));
  }

  /// Between the letters before a tab and its stop.
  void addLeader(const text::Paragraph& paragraph, int tab) {
    const Signs signs = signsAt(tab);
    if (signs.empty()) return;
    const text::PlacedGlyph& first = *signs.front();
    const double width = widthOf(first);
    // From one sign to the next. Letter spacing adds to a sign's own width, so only the rest is
    // written: dots 3 wide at 40 and 45 have a step of 5 and a spacing of 2. A single sign gets
    // none.
    const double step = signs.size() > 1 ? signs[1]->matrix.c - first.matrix.c : width;
    // The room between the letters and the nearest sign: the first one, or in right-to-left text
    // the last.
    const double gap = paragraph.format->isRightToLeft
                           ? alongOf({tab}) - signs.back()->matrix.c - step
                           : first.matrix.c - alongOf({tab});
    const char* const side = paragraph.format->isRightToLeft ? "right: " : "left: ";
    addSigns(paragraph, signs,
             std::string("; margin-") + side + pixels(gap * scale_) +
                 "; letter-spacing: " + pixels((step - width) * scale_));
  }

  /// Null where a paragraph has none.
  static const text::PlacedGlyph* dropCapIn(const text::Contents& shown, int begin) {
    const auto glyph = std::ranges::find(shown.glyphs, begin, &text::PlacedGlyph::position);
    // Points into the contents passed in, so callers have to keep those for as long as they use
    // the glyph.
    return glyph == shown.glyphs.end() ? nullptr : &*glyph;
  }

  /// By how much a drop cap that stands before the text keeps all lines from the edge.
  double hangOf(const text::Paragraph& paragraph, int begin) const {
    const text::DropCap& dropCap = paragraph.format->dropCap;
    // A cap that the lines flow around moves none of them as a whole.
    if (!dropCap.isOn || !dropCap.isHanging) return 0;
    const text::Contents shown = layout_.contents(node_.details->frame, {begin, begin + 1});
    const text::PlacedGlyph* const glyph = dropCapIn(shown, begin);
    return glyph ? widthOf(*glyph) + dropCap.distance : 0;
  }

  /// It stands apart from the lines, which begin behind it.
  void writeDropCap(const text::Paragraph& paragraph, int begin) {
    const int opening = paragraph.opening(), first = begin + opening;
    // The first line from the opening on. What stands between the opening and its start is the
    // cap, or all the rest of the paragraph if there is no such line.
    const auto line = std::ranges::find_if(lines_, [&](const text::Line& each) {
      return isIn(paragraph, begin, each) && each.range.begin >= first;
    });
    const int end = line == lines_.end() ? paragraph.length() : line->range.begin - begin;
    const text::Contents shown = layout_.contents(node_.details->frame, {first, first + 1});
    const text::PlacedGlyph* const glyph = dropCapIn(shown, first);
    // Where there is no room for it, it is a letter like others.
    if (!glyph || end == opening) return;
    // The glyph's own scale, by which the metrics of the font become lengths in the drawing.
    // openLine thus puts the baseline where the glyph has it.
    const double size = glyph->matrix.yScale();
    const fonts::Metrics& metrics = glyph->face->metrics();
    openLine({glyph->matrix.c, glyph->matrix.f}, metrics.ascent * size, metrics.descent * size,
             false);
    const text::CharacterFormat& format = *paragraph.formatAt(opening);
    const auto letter = std::u32string_view(paragraph.characters)
                            .substr(std::size_t(opening), std::size_t(end - opening));
    wear(format, paragraph, letter);
    // Stands inside the elements from wear, so this size wins over the one of the format.
    all_ += "<SPAN STYLE=\"font-size: " + pixels(size * fonts::em * scale_) + "\">";
    addLetters(letter);
    all_ += "</SPAN>";
    turnTo({});
    all_ += "</DIV>\r\n";
  }

  /// As large as in the drawing; the text flows around it, or stands beside it.
  void addDropCap(std::u32string_view letter, const text::Paragraph& paragraph, int begin) {
    const text::Contents shown = layout_.contents(node_.details->frame, {begin, begin + 1});
    const text::PlacedGlyph* const glyph = dropCapIn(shown, begin);
    if (!glyph) return addLetters(letter);
    const double size = glyph->matrix.yScale() * fonts::em * scale_;
    // placeOf has moved all lines in by this much. The float is as wide and is pulled back by a
    // negative margin, so it fills the room beside the text: with 30 pixels, the width is 30 and
    // the margin -30. A cap that doesn't hang keeps its distance by a margin on the side of the
    // letters.
    const double hang = hangOf(paragraph, begin) * scale_;
    constexpr double lineShare = 0.8;
    const Sides sides(*paragraph.format);
    all_ +=
        "<SPAN STYLE=\"float: " + sides.begin + "; font-size: " + pixels(size) +
        "; line-height: " + pixels(size * lineShare) +
        (hang > 0 ? "; width: " + pixels(hang) + "; margin-" + sides.begin + ": " + pixels(-hang)
                  : "; margin-" + sides.end + ": " +
                        pixels(paragraph.format->dropCap.distance * scale_)) +
        "\">";
    addLetters(letter);
    all_ += "</SPAN>";
  }

  text::Type typeOf(const text::CharacterFormat& format) const {
    // Which type counts depends on the script of the letters' language. Every lookup of a font
    // goes through here, so that a missing family falls back to the same default everywhere.
    text::Type type = format.type(text::scriptGroup(format.language));
    if (type.family.empty()) type.family = fonts::Library::installed().defaultFamily();
    return type;
  }

  static double blankIn(const text::Type& type) {
    constexpr double usual = 0.25;
    // Without a face a blank counts as a quarter of the size, 3 units for letters of 12.
    const auto face = fonts::Library::installed().find(type.family, type.style).face;
    return type.size * (face ? double(face->advance(face->glyph(U' '))) / fonts::em : usual);
  }

  void useFont(const text::CharacterFormat& format, std::u32string_view letters) {
    const text::Type type = typeOf(format);
    needs_.fonts.use(type.family, type.style, letters);
    // The browser makes the capitals.
    if (type.capitals != text::Capitals::asTyped)
      needs_.fonts.use(type.family, type.style, toUtf32(toUpper(toUtf8(letters))));
  }

  /// Browsers make smaller capitals than the drawing does, and would break lines elsewhere.
  void addWords(std::u32string_view letters) {
    if (!hasSmallCapitals_) {
      all_ += escapedLetters(letters);
      return;
    }
    const auto isSmall = [](char32_t letter) {
      const std::string typed = toUtf8(std::u32string_view(&letter, 1));
      return toUpper(typed) != typed;
    };
    while (!letters.empty()) {
      const bool areSmall = isSmall(letters.front());
      // Finds the first letter of the other kind, so that each stretch gets one element. Digits
      // and blanks have no capital and count as large: "Ab 12c" is cut into "A", "b", " 12" and
      // "c".
      const auto last = std::ranges::find(letters, !areSmall, isSmall);
      const auto count = std::size_t(last - letters.begin());
      const std::string written = escapedLetters(letters.substr(0, count));
      all_ += areSmall
                  ? "<SPAN STYLE=\"text-transform: uppercase; font-size: 80%; line-height: 0\">" +
                        written + "</SPAN>"
                  : written;
      letters.remove_prefix(count);
    }
  }

  void addLetters(std::u32string_view letters) {
    while (!letters.empty()) {
      // Line separators and form feeds become line breaks. Without either, the end is that of the
      // letters.
      const std::size_t end = std::min(letters.find_first_of(U"\u2028\f"), letters.size());
      addWords(letters.substr(0, end));
      if (end < letters.size()) all_ += "<BR>";
      // Skips the separator too, but never more than is left.
      letters.remove_prefix(std::min(end + 1, letters.size()));
    }
  }

  /// Closes what the next letters don't have, from the innermost element on, and opens what they
  /// have besides.
  void turnTo(std::vector<Tag> tags) {
    const auto same = std::size_t(std::ranges::mismatch(open_, tags).in2 - tags.begin());
    for (std::size_t i = open_.size(); i > same; --i) all_ += "</" + open_[i - 1].name + '>';
    for (std::size_t i = same; i < tags.size(); ++i)
      all_ += '<' + tags[i].name + tags[i].attributes + '>';
    open_ = std::move(tags);
  }

  /// What all letters have: a font, a colour and a size.
  std::vector<std::string> looksOf(const text::CharacterFormat& format) const {
    const text::Type type = typeOf(format);
    std::vector<std::string> rules{"font-family: " + familyInStyle(type.family)};
    // Letters without a fill of their own take that of the node. Only a uniform one gives a colour
    // rule.
    const fills::FillPtr& fill = format.fill ? format.fill : node_.fill;
    if (const auto* uniform = fill ? fill->as<fills::Uniform>() : nullptr)
      rules.push_back("color: " + colourText(place_.colours.rgb(uniform->colour), place_.colours));
    const bool isSmall = type.elevation != text::Elevation::none;
    // Raised and lowered letters get 0.7 of the size, and none fall below one pixel. At 1.5 pixels
    // a unit, a size of 10 gives 15, or 10.5 if raised.
    rules.push_back("font-size: " +
                    pixels(std::max(type.size * scale_ * (isSmall ? 0.7 : 1), 1.0)));
    return rules;
  }

  /// Of a text style, so that whoever edits the page can change all its letters at once.
  const TextClass& classOf(const std::string& style) {
    // A style that isn't found leaves an entry with an empty name, so it is looked up only once,
    // and tagsOf gives it no class.
    const auto [known, isNew] = needs_.classes.try_emplace(style);
    const WStylePtr named = isNew ? place_.styles.GetStyle(style) : nullptr;
    if (!named) return known->second;
    // Those that come with the program go by identifiers.
    const std::string caption = style.starts_with("NubixDefaultID_") ? loadString(style) : style;
    std::string plain;
    // Only ASCII letters and digits stay, and a name that wouldn't begin with a letter gets a z in
    // front: "Body 1" becomes "Body1" and "12 pt" becomes "z12pt".
    std::ranges::copy_if(caption, std::back_inserter(plain), [](unsigned char letter) {
      return letter < 0x80 && std::isalnum(letter);
    });
    if (plain.empty() || !std::isalpha(static_cast<unsigned char>(plain.front())))
      plain = 'z' + plain;
    const auto isTaken = [this](const std::string& name) {
      return std::ranges::any_of(needs_.classes,
                                 [&](const auto& each) { return each.second.name == name; });
    };
    std::string name = plain;
    // Different styles can shrink to the same name. If "Body" is taken, the next is "Body1z", then
    // "Body2z".
    for (int next = 1; isTaken(name); ++next) name = plain + std::to_string(next) + 'z';
    // Made by looksOf like the rules of single letters, so that tagsOf can compare them as text.
    known->second = {name, looksOf(document::lookFrom(*named, node_).character)};
    return known->second;
  }

  std::vector<Tag> tagsOf(const text::CharacterFormat& format,
                          const text::ParagraphFormat& paragraph) {
    const text::Spacing& spacing = paragraph.spacing;
    // From the outermost element to the innermost. The order is fixed, so that turnTo finds as
    // many equal ones at the front as it can.
    std::vector<Tag> tags;
    const TextClass common = place_.isExact ? classOf(paragraph.style) : TextClass();
    if (!common.name.empty()) tags.push_back({"SPAN", " CLASS=\"" + common.name + '"'});
    std::vector<std::string> looks = looksOf(format);
    // The link of the whole text, unless the letters have one that resolves.
    std::string link = place_.link;
    if (const std::string address = place_.links.resolve(format.link); !address.empty()) {
      link = attribute("HREF", address) + place_.opening;
      // Every run with the address adds it again, so the list may hold it several times.
      needs_.links.push_back(address);
    }
    if (!link.empty()) {
      // The line below a link has the colour of this element.
      const auto colour = std::ranges::find_if(
          looks, [](const std::string& rule) { return rule.starts_with("color:"); });
      if (colour != looks.end()) {
        if (!place_.hasLinkColour) link += " STYLE=\"" + escaped(*colour) + '"';
        // The colour leaves the FONT in either case: it has gone to the link itself, or gives way
        // if hasLinkColour is set.
        looks.erase(colour);
      }
      tags.push_back({"A", link});
    }
    const text::Type type = typeOf(format);
    const auto style = [&tags](const std::string& rule) {
      tags.push_back({"FONT", " STYLE=\"" + escaped(rule) + '"'});
    };
    for (const std::string& rule : looks)
      if (std::ranges::count(common.rules, rule) == 0) style(rule);
    // Both count in widths of a space.
    const auto space = [&](text::Millionths share) {
      // A share of text::whole is one blank. A tenth of it, with a blank of 3 units at 2 pixels
      // each, gives 0.60px.
      return pixels(blankIn(type) * scale_ * share / text::whole);
    };
    if (const text::Millionths wider = spacing.character + format.kerning; wider != 0)
      style("letter-spacing: " + space(wider));
    // The browser adds this to the blank's own width, so only what differs from the whole is
    // written.
    if (spacing.word != text::whole) style("word-spacing: " + space(spacing.word - text::whole));
    if (type.capitals == text::Capitals::all) style("text-transform: uppercase");
    constexpr int normal = 400;
    // Lighter letters are a B as well; the rule in it says how heavy they are.
    if (type.style.weight != normal)
      tags.push_back({"B", " STYLE=\"font-weight: " + std::to_string(type.style.weight) + '"'});
    if (type.style.italic) tags.push_back({"I", ""});
    if (type.underline != text::LineKind::none) tags.push_back({"U", ""});
    // Otherwise their line would become higher.
    const std::string inLine = " STYLE=\"line-height: 1\"";
    if (type.elevation == text::Elevation::subscript) tags.push_back({"SUB", inLine});
    if (type.elevation == text::Elevation::superscript) tags.push_back({"SUP", inLine});
    if (type.strikeout != text::LineKind::none) tags.push_back({"STRIKE", ""});
    if (type.overline != text::LineKind::none)
      tags.push_back({"SPAN", " STYLE=\"text-decoration: overline\""});
    return tags;
  }

  /// Where the lines of a paragraph stand, from those that the drawing shows.
  std::string placeOf(const text::Paragraph& paragraph, int begin, int end) {
    // The lines that begin in this part of the paragraph. Without any, no height is written and
    // bottom_ stays where it is.
    std::vector<const text::Line*> own;
    for (const text::Line& line : lines_) {
      if (line.range.begin >= begin && line.range.begin <= end) own.push_back(&line);
    }
    const text::ParagraphFormat& format = *paragraph.format;
    std::string rules;
    if (!own.empty()) {
      const text::Line& first = *own.front();
      const double letters = first.ascent - first.descent;
      // The mean distance of the baselines, or the height of the letters if there is one line.
      // Baselines at -10, -24 and -38 give 28 / 2 = 14 units.
      const double height =
          std::max(1.0, scale_ * (own.size() > 1 ? std::abs(first.start.y - own.back()->start.y) /
                                                       double(own.size() - 1)
                                                 : letters));
      // A browser puts half of what is left above the letters.
      const double top =
          -first.start.y * scale_ - first.ascent * scale_ - (height - letters * scale_) / 2;
      rules += "margin-top: " + pixels(top - bottom_) + "; line-height: " + pixels(height) + ';';
      // The margin of the next paragraph counts from here. Three lines of 14 from 0 on end at 42,
      // so one whose top is 50 gets a margin of 8. The margin is negative where it begins higher
      // up.
      bottom_ = top + height * double(own.size());
    }
    switch (format.alignment) {
      case text::Alignment::centre:
        rules += " text-align: center;";
        break;
      case text::Alignment::right:
        rules += " text-align: right;";
        break;
      case text::Alignment::forced:
        // Stretches the last line too, which justifying alone leaves as it is.
        rules += " text-align-last: justify;";
        [[fallthrough]];
      case text::Alignment::full:
        rules += " text-align: justify;";
        break;
      case text::Alignment::left:
        // Has to be said here, because text in this direction otherwise starts on the right.
        if (format.isRightToLeft) rules += " text-align: left;";
        break;
      case text::Alignment::none:
        break;
    }
    const text::Indents& indents = format.indents;
    // The part shown may begin in the middle of a paragraph, but the bullet is found at its start.
    const int paragraphBegin =
        layout_.story()->position({layout_.story()->place(begin).paragraph, 0});
    const Sides sides(format);
    const auto indent = [&](const std::string& side, double width) {
      if (width != 0) rules += " margin-" + side + ": " + pixels(width * scale_) + ';';
    };
    const double left = leftIndentOf(paragraph, paragraphBegin);
    indent(sides.begin, left + hangOf(paragraph, begin));
    indent(sides.end, indents.right);
    // The browser counts this from the margin that all lines have: a first indent of 30 with a
    // left one of 20 gives 10, and one of 0 gives -20. A paragraph that goes on from another frame
    // begins with no first line, so it gets none.
    const double first = firstIndentOf(paragraph, paragraphBegin) - left;
    if (first != 0 && begin == paragraphBegin)
      rules += " text-indent: " + pixels(first * scale_) + ';';
    if (format.isRightToLeft) rules += " direction: rtl;";
    if (format.bullet.isOn && !place_.isExact) {
      rules += " display: list-item; list-style-position: inside; list-style-type: '" +
               escapedInStyle(toUtf8(std::u32string(1, format.bullet.character))) + "  ';";
    }
    return rules;
  }

  const Node& node_;
  const text::Layout& layout_;
  const TextPlace& place_;
  const double scale_;
  TextNeeds& needs_;
  /// Of the column that is being written.
  std::vector<text::Line> lines_;
  text::Range shown_;
  // The inline elements open right now, outermost first. Only turnTo changes it, and it has to be
  // empty whenever the DIV of a paragraph or line is closed.
  std::vector<Tag> open_;
  bool hasSmallCapitals_ = false;
  // In the drawing's units, from the edge of the frame.
  double columnLeft_ = 0;
  /// All that are not in the text, once they have been asked for.
  std::optional<std::vector<text::PlacedGlyph>> signs_;
  /// Of its paragraphs so far, in pixels below the top of the frame.
  double bottom_ = 0;
  std::string all_;
};

/// Letters without a colour are not seen.
bool isPlain(const fills::FillPtr& fill) {
  return fill && fill->as<fills::Uniform>();
}

bool isPlain(const fills::OutlinePtr& outline) {
  // Here a missing outline is fine, as letters normally have none, while a missing fill is not.
  return !outline || outline->isNone();
}

bool isMovedByHand(const text::CharacterFormat& format) {
  // The Writer has no rules for such letters, so canStayText turns their text away.
  return format.horizontalShift != 0 || format.verticalShift != 0 || format.angle != 0;
}

}  // namespace

bool hasOwnLines(const Node& text) {
  return document::frameOf(text).kind == text::Frame::Kind::free;
}

bool canStayText(const Node& node, bool isExact) {
  // Has to come first, as the frame and the layout are there only for texts.
  if (!document::isText(node)) return false;
  const text::Frame& frame = document::frameOf(node);
  const text::Story& story = *node.details->layout->story();
  // The markup can place an upright box but not turn, scale or bend it. Obstacles are no hindrance
  // for exact texts, as their lines get places of their own.
  if ((frame.kind != text::Frame::Kind::box && !hasOwnLines(node)) || frame.slant != 0 ||
      (!isExact && !frame.obstacles.empty()) || story.isVertical() ||
      !node.transformation.isTranslation() || node.details->transparency || node.details->lens ||
      node.details->bends) {
    return false;
  }
  const text::Range shown = node.details->layout->shown(node.details->frame);
  const int last = story.place(shown.end).paragraph;
  // Takes in every paragraph the frame shows any part of, and looks at all its runs, even those
  // that stand in another frame.
  for (int i = story.place(shown.begin).paragraph; i <= last; ++i) {
    const text::DropCap& dropCap = story.paragraph(i).format->dropCap;
    // One that hangs moves the lines of all frames.
    const bool isInOneFrame = node.details->layout->frames().size() == 1;
    if (dropCap.isOn && (!frame.obstacles.empty() || (dropCap.isHanging && !isInOneFrame)))
      return false;
    for (const text::Run& run : story.paragraph(i).runs) {
      if (isMovedByHand(*run.format)) return false;
      // Falls back to the node just as looksOf does, so what is judged here is what gets written.
      if (!isPlain(run.format->fill ? run.format->fill : node.fill) ||
          !isPlain(run.format->outline ? run.format->outline : node.outline)) {
        return false;
      }
    }
  }
  return true;
}

std::string textMarkup(const Node& text, const TextPlace& place, TextNeeds& needs) {
  // Adds to needs and never clears it, so one object can serve several texts; they then share
  // classes, whose names stay distinct.
  return Writer(text, place, needs).write();
}

}  // namespace web
