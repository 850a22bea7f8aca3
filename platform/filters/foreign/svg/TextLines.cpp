/*
 * Turns the text of an SVG element, or of a web page laid on a drawing, into lines made of runs,
 * where a run is a stretch of characters with one style. A Collector walks down the element tree,
 * hands styles from parent to child and appends runs to a current line, which it closes whenever
 * text starts at a new place. The place of that line, the pending shift and the memory of the last
 * blank carry over from element to element, so the order of calls matters. linesOf() serves
 * drawings; webTextOf() serves pages and also works out the room and background of the words.
 */
#include "filters/foreign/svg/TextLines.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

/// In parts of the type size: letters that are farther from the one before stand apart.
double mostRoomOf(char32_t letter) {
  // With type of size 10, the letter after an "i" stands apart from 6.5 on, the one after an "m"
  // from 12 on.
  constexpr std::u32string_view narrow = U" ()[]{}!|'.,:;/iljtfrI";
  return narrow.find(letter) == narrow.npos ? 1.2 : 0.65;
}

bool isOneOf(std::string_view name, std::initializer_list<std::string_view> names) {
  return std::ranges::find(names, name) != names.end();
}

/// Of web pages: what is seen there and is no text.
bool isPicture(std::string_view tag) {
  return isOneOf(tag, {"img", "svg", "canvas", "video", "iframe", "input", "math"});
}

/// What the tags of web pages mean where no style says more.
Style styleOfTag(std::string_view tag, const Style& around) {
  // The result is handed to styleOf() as the parent's style, so what the sheets or the element
  // itself declare is set over it.
  Style style = around;
  if (isOneOf(tag, {"b", "strong", "th", "h1", "h2", "h3", "h4"})) style.font.weight = 700;
  if (isOneOf(tag, {"i", "em"})) style.font.italic = true;
  if (tag == "u") style.isUnderlined = true;
  if (isOneOf(tag, {"s", "strike", "del"})) style.isStruckOut = true;
  if (isOneOf(tag, {"sub", "sup"})) {
    // The rise is reckoned before the type shrinks: a "sup" in type of size 20 rises by 8 and is
    // then set in size 16. Nested ones add up.
    style.rise += (tag == "sup" ? 0.4 : -0.2) * style.fontSize;
    style.fontSize *= 0.8;
  }
  return style;
}

/// Null where there is anything beside it.
const Element* onlyElementIn(const Element& element) {
  // A child without a name is a piece of text; blank ones come from the layout of the source and
  // don't count.
  const auto isBlank = [](const Element* child) {
    return child->name.empty() && trimmed(child->text).empty();
  };
  const auto& all = element.children;
  const auto first = std::ranges::find_if_not(all, isBlank);
  if (first == all.end() || (*first)->name.empty()) return nullptr;
  return std::find_if_not(first + 1, all.end(), isBlank) == all.end() ? *first : nullptr;
}

// Gathers runs into one open line and finished lines into a list. Call collect() or collectPage()
// first and finish() once at the end, since finish() closes the last line and moves the list out.
class Collector {
 public:
  Collector(RealPoint view, const StyleSheet& sheet) : view_(view), sheet_(sheet) {}

  void collect(const Element& element, const Style& style) {
    place(element, style);
    for (const Element* child : element.children) {
      if (child->name.empty()) {
        // Lists of places, turns and moves are applied only where the text is the element's sole
        // child, so that their entries can be counted from its first letter.
        element.children.size() == 1 ? addPlaced(child->text, element, style)
                                     : add(child->text, style, 0);
      } else if (child->name == "tspan" || child->name == "a" || child->name == "textPath" ||
                 child->name == "flowPara" || child->name == "flowSpan" ||
                 child->name == "flowDiv") {
        Style own = sheet_.styleOf(*child, style);
        // Runs carry no opacity of a whole element, so it is multiplied into fill and stroke: 0.5
        // on a fill of 0.8 gives 0.4.
        own.fillOpacity *= own.opacity;
        own.strokeOpacity *= own.opacity;
        // Names within the file mean nothing in a drawing.
        if (child->name == "a" && !child->attribute("href").starts_with('#'))
          own.address = child->attribute("href");
        // What holds nothing moves nothing.
        if (own.isShown && !child->children.empty()) collect(*child, own);
        // Text that follows must not join the line that runs along the path.
        if (child->name == "textPath" || child->name == "flowPara") endLine();
      }
    }
  }

  /// Of a web page. Answers whether there are lines of words alone.
  bool collectPage(const Element& element, const Style& style) {
    bool isWhole = true;
    for (const Element* child : element.children) {
      const std::string_view tag = child->name;
      if (tag.empty()) {
        add(child->text, style, 0);
      } else if (isPicture(tag)) {
        isWhole = false;
      } else if (isOneOf(tag, {"head", "style", "script", "template"})) {
        continue;
      } else if (const Style own = sheet_.styleOf(*child, styleOfTag(tag, style)); own.isShown) {
        // Tags that aren't listed here, "br" among them, end the line before and after themselves.
        // As lines without runs are dropped, two breaks in a row leave no empty line.
        const bool isInLine =
            isOneOf(tag, {"span", "a", "b", "strong", "i", "em", "u", "s", "strike", "del", "sub",
                          "sup", "font", "code", "small"});
        if (!isInLine) endLine();
        // Words of a page that has them side by side would all stand below each other.
        const bool isLine = tag != "table" && declared(*child, "position") != "absolute";
        // The call stands first so that the words are gathered even where isLine is false.
        isWhole &= collectPage(*child, own) && isLine;
        if (!isInLine) endLine();
      }
    }
    return isWhole;
  }

  std::vector<TextLine> finish() {
    endLine();
    return std::move(lines_);
  }

 private:
  /// A line ends where an element has an x; all else moves letters within it.
  void place(const Element& element, const Style& style) {
    const auto measure = [&](std::string_view name, double whole, double usual) {
      return length(element.attribute(name), {whole, style.fontSize}).value_or(usual);
    };
    // This has to be reckoned before endLine() and before the shift changes. Without an x the
    // line's own start counts; without a y the height reached so far does, which is the line's
    // place plus its shift.
    const RealPoint to{measure("x", view_.x, line_.place.x) + measure("dx", view_.x, 0),
                       measure("y", view_.y, line_.place.y + shift_.y) + measure("dy", view_.y, 0)};
    if (element.has("x") || element.name == "textPath") endLine();
    // Only a pointer is kept, so the element must outlive the lines.
    if (element.name == "textPath") line_.path = &element;
    if (line_.runs.empty()) {
      line_.place = to;
      shift_ = {};
    } else {
      // The two parts work differently: x is a single step that add() uses up, while y is the
      // whole distance from the line's place. With the line at 100 and a shift of 5, a dy of 3
      // makes the height 108 and the shift 8.
      shift_ = {shift_.x + measure("dx", view_.x, 0), to.y - line_.place.y};
    }
  }

  /// Letters may have a place each. Those that stand together stay one text.
  void addPlaced(std::string_view text, const Element& element, const Style& style) {
    if (addTurned(text, element, style)) return;
    const std::vector<double> x = numbers(element.attribute("x"));
    if (x.size() < 2) {
      if (addMoved(text, element, style)) return;
      const std::size_t before = line_.runs.size();
      add(text, style, length(element.attribute("textLength"), {0, style.fontSize}).value_or(0));
      // add() may drop the text as blank or unseen; then the last run belongs to other text and
      // must not be changed.
      if (line_.runs.size() > before)
        line_.runs.back().isStretched = element.attribute("lengthAdjust") == "spacingAndGlyphs";
      return;
    }
    std::vector<double> y = numbers(element.attribute("y"));
    // A short list of heights is filled up with its last entry, so each x has a y.
    y.resize(x.size(), y.empty() ? line_.place.y : y.back());
    const std::u32string letters = toUtf32(text);
    const std::size_t placed = std::min(x.size(), letters.size());
    // A step backwards, a wide gap or another height begins a new line. In size 10, "abc" at 10,
    // 16 and 40 gives "ab" with places 0 and 6, and "c" alone at 40.
    const auto goesOn = [&](std::size_t i) {
      const double way = x[i] - x[i - 1];
      return way >= 0 && way < mostRoomOf(letters[i - 1]) * style.fontSize && y[i] == y[i - 1];
    };
    for (std::size_t first = 0, end = 1; first < placed; first = end++) {
      while (end < placed && goesOn(end)) ++end;
      // The first group already has its place from place().
      if (first > 0) {
        endLine();
        line_.place = {x[first], y[first]};
      }
      const std::size_t before = line_.runs.size();
      // The last group takes along the letters that have no x of their own. It then gets no
      // places, since they would cover only some of its letters.
      add(toUtf8(letters.substr(first, end < placed ? end - first : letters.npos)), style, 0);
      if (line_.runs.size() == before || (end == placed && placed < letters.size())) continue;
      for (std::size_t i = first; i < end; ++i) line_.runs.back().places.push_back(x[i] - x[first]);
    }
  }

  /// Letters may be turned one by one; the last turn holds for the rest. False where none is.
  bool addTurned(std::string_view text, const Element& element, const Style& style) {
    const std::vector<double> turns = numbers(element.attribute("rotate"));
    const auto isTurn = [](double degrees) { return degrees != 0; };
    // This also leaves when the list is empty, so there is at least one turn to fall back on
    // below.
    if (std::ranges::none_of(turns, isTurn)) return false;
    const auto listOf = [&](const char* name) { return numbers(element.attribute(name)); };
    const std::vector<double> x = listOf("x"), y = listOf("y"), dx = listOf("dx"),
                              dy = listOf("dy");
    const std::u32string letters = toUtf32(text);
    for (std::size_t i = 0; i < letters.size(); ++i) {
      const auto at = [i](const std::vector<double>& list, double usual) {
        // The first entry of each list has been applied by place() and must not count twice.
        return i > 0 && i < list.size() ? list[i] : usual;
      };
      if (i > 0 && i < std::max(x.size(), y.size())) {
        const RealPoint place = line_.place;
        if (i < x.size()) endLine();
        line_.place = {at(x, place.x), at(y, place.y)};
      }
      shift_ = shift_ + RealPoint{at(dx, 0), at(dy, 0)};
      const std::size_t before = line_.runs.size();
      add(toUtf8(letters.substr(i, 1)), style, 0);
      // Each letter is a run of its own here, as a run has a single turn.
      if (line_.runs.size() > before) line_.runs.back().turn = turns[std::min(i, turns.size() - 1)];
    }
    return true;
  }

  /// Letters may be moved one by one from where they would stand. False where they are not.
  bool addMoved(std::string_view text, const Element& element, const Style& style) {
    const std::vector<double> across = numbers(element.attribute("dx")),
                              down = numbers(element.attribute("dy"));
    const std::u32string letters = toUtf32(text);
    const auto wayTo = [&](std::size_t letter) {
      return RealPoint{letter < across.size() ? across[letter] : 0,
                       letter < down.size() ? down[letter] : 0};
    };
    // The first one has been moved with the whole text.
    std::size_t first = 0;
    // Text is cut before each letter that has a move. With a dx of "0 0 5", "abc" becomes "ab" and
    // then "c" with a shift of 5; letters without a move stay in the same run.
    for (std::size_t i = 1; i < std::min(std::max(across.size(), down.size()), letters.size());
         ++i) {
      if (wayTo(i) == RealPoint()) continue;
      add(toUtf8(letters.substr(first, i - first)), style, 0);
      shift_ = shift_ + wayTo(i);
      first = i;
    }
    if (first > 0) add(toUtf8(letters.substr(first)), style, 0);
    return first > 0;
  }

  // Appends one run to the open line. Blanks are merged across runs, because the last character of
  // the run before is remembered: "a " followed by " b" keeps one blank. Line breaks and tabs
  // become plain blanks even where blanks are kept.
  void add(std::string_view text, const Style& style, double width) {
    TextLine::Run run{.characters = {}, .style = style, .width = width, .shift = shift_};
    for (const char c : text) {
      const bool isBlank = c == ' ' || c == '\n' || c == '\t' || c == '\r';
      if (isBlank && !style.keepsBlanks && endsWithBlank_) continue;
      run.characters += isBlank ? ' ' : c;
      endsWithBlank_ = isBlank;
    }
    // Unseen text still sets the memory of blanks, but leaves the sideways shift for the next run.
    if (run.characters.empty() || !style.isVisible) return;
    if (style.letterCase == Style::Case::capital) run.characters = toUpper(run.characters);
    if (style.letterCase == Style::Case::small) run.characters = toLower(run.characters);
    // Swaps the anchors numbered 0 and 2 and leaves 1 as it is, so it depends on the order in
    // which Text::Anchor lists them.
    if (style.runsLeft) run.style.anchor = Text::Anchor(2 - int(style.anchor));
    line_.runs.push_back(std::move(run));
    // The step sideways counts once, while the height holds for the runs that follow.
    shift_.x = 0;
  }

  // Closes the open line, and drops it if nothing but blanks was in it. The next line keeps the
  // same place until it is given another, and its leading blanks are skipped because
  // endsWithBlank_ is set again.
  void endLine() {
    // Blanks at its end mean nothing.
    auto& runs = line_.runs;
    // Runs that become empty are removed from the end until one has a letter left or keeps its
    // blanks.
    while (!runs.empty() && !runs.back().style.keepsBlanks) {
      std::string& characters = runs.back().characters;
      while (characters.ends_with(' ')) characters.pop_back();
      if (!characters.empty()) break;
      runs.pop_back();
    }
    const RealPoint place = line_.place;
    if (!runs.empty()) lines_.push_back(std::move(line_));
    line_ = {};
    line_.place = place;
    endsWithBlank_ = true;
  }

  RealPoint view_;
  const StyleSheet& sheet_;
  std::vector<TextLine> lines_;
  TextLine line_;
  // Where the next run goes: x from the end of the run before, y from the place of the line.
  RealPoint shift_;
  bool endsWithBlank_ = true;
};

}  // namespace

std::vector<TextLine> linesOf(const Element& text, const Style& style, RealPoint view,
                              const StyleSheet& sheet) {
  Collector collector(view, sheet);
  collector.collect(text, style);
  return collector.finish();
}

// Looks at everything below the element, but not at the element itself.
static bool holds(const Element& element, bool (*fits)(const Element&)) {
  return std::ranges::any_of(element.children, [fits](const Element* child) {
    return fits(*child) || holds(*child, fits);
  });
}

bool isWritten(const Element& page) {
  return holds(page, [](const Element& each) { return !trimmed(each.text).empty(); }) &&
         !holds(page, [](const Element& each) { return isPicture(each.name); });
}

/// About as large as the lines, which may be laid about a point and have no room of their own.
static geometry::Box boxBehind(const WebText& text) {
  // The caller makes sure that there is a line, and endLine() never stores one without runs.
  const Style& first = text.lines.front().runs.front().style;
  const double most = text.room.right - text.room.left;
  double width = 0, height = 0;
  for (const TextLine& line : text.lines) {
    double length = 0;
    // A rough guess: each byte of the text is half as wide as the type is large.
    for (const auto& run : line.runs) length += 0.5 * run.style.fontSize * run.characters.size();
    // Estimates how often the line is broken. 40 bytes in size 10 are about 200 long; in a room of
    // 80 that makes 3 parts. A room narrower than one letter doesn't break lines, which also
    // avoids dividing by zero.
    const double parts = most < first.fontSize ? 1 : std::max(1., std::ceil(length / most));
    width = std::max(width, length / parts);
    height += parts * first.lineHeight * first.fontSize;
  }
  const double across = int(first.anchor) / 2.0;
  // The box touches the room's left side for anchor 0, its right side for 2 and sits in the middle
  // for 1; the lift does the same for the height.
  const double x = std::lerp(text.room.left, text.room.right, across) - across * width;
  const double y = std::lerp(text.room.bottom, text.room.top, text.lift) - text.lift * height;
  return {x, y, x + width, y + height};
}

WebText webTextOf(const Element& element, const Style& style, const geometry::Box& room,
                  const StyleSheet& sheet) {
  WebText text{.room = room};
  Style around = style;
  // Follows the chain of elements that are alone in their parent, as these only frame the words.
  // Each one narrows or resizes the room left by the one around it, and an inner background or
  // alignment replaces an outer one.
  for (const Element* at = &element; at;) {
    const auto told = [&](std::string_view property, double whole) {
      return length(declared(*at, property), {whole, around.fontSize});
    };
    const double width = text.room.right - text.room.left,
                 height = text.room.top - text.room.bottom;
    text.room.left += told("margin-left", width).value_or(0);
    text.room.bottom += told("padding-top", width).value_or(0);
    // Without a width the right side stays, so a margin of 10 makes a room of 100 only 90 wide;
    // with a width of 50 it reaches from 10 to 60.
    if (const auto own = told("width", width)) text.room.right = text.room.left + *own;
    if (const auto own = told("height", height)) text.room.top = text.room.bottom + *own;
    const std::string_view place = declared(*at, "align-items");
    if (!place.empty())
      text.lift = place.ends_with("center") ? 0.5 : place.ends_with("end") ? 1 : 0;
    if (at != &element) around = sheet.styleOf(*at, around);
    if (!around.background.colour.isNone()) text.background = around.background;
    at = onlyElementIn(*at);
  }
  // No view is needed, since collectPage() never calls place().
  Collector collector({}, sheet);
  text.isIncomplete = !collector.collectPage(element, style);
  text.lines = collector.finish();
  for (TextLine& line : text.lines) {
    for (TextLine::Run& run : line.runs) {
      // Words of a page are painted in the current colour, without the fill and stroke that the
      // drawing around them may hand down.
      run.style.fill = {run.style.current, {}};
      run.style.stroke = {};
      run.style.fillOpacity = 1;
      run.style.anchor = run.style.alignment;
    }
  }
  // A room lower than one line of type can't be the area behind the words, so that is guessed from
  // the lines instead.
  const bool hasRoom = text.room.top - text.room.bottom >= around.fontSize;
  text.behind = hasRoom || text.lines.empty() ? text.room : boxBehind(text);
  return text;
}

}  // namespace foreign::svg
