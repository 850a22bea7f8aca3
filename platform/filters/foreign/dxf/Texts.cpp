/*
 * Turns one text entity into a list of runs, each of one format and with a matrix that lays it on
 * the page. textsOf gathers the content, builds a plain Text from the entity and its style, and
 * hands both to a Formatter, which splits the content at its codes. Attributes of several lines
 * and texts in columns are rewritten as simpler MTEXT entities and pass through textsOf again. The
 * order of the runs carries meaning, since flags on each tell whether it continues a line or
 * begins the next.
 */
#include "filters/foreign/dxf/Texts.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

#include "base/Text.h"
#include "filters/foreign/Signs.h"
#include "filters/foreign/dxf/Colours.h"
#include "filters/foreign/dxf/Units.h"
#include "filters/foreign/pdf/GlyphNames.h"

namespace foreign::dxf {

namespace {

/// Fonts of single lines, which only CAD programs have, by the names that all of them use.
bool isOfLines(std::string_view name) {
  constexpr std::string_view names[] = {"cursive", "greekc",  "greeks",   "iso",    "iso3098",
                                        "isocp",   "italicc", "italict",  "kst32b", "monotxt",
                                        "romanc",  "romand",  "romans",   "romant", "scriptc",
                                        "scripts", "simplex", "standard", "txt",    "unicode"};
  // An empty name counts as well, so a style without a font file ends up with sans-serif.
  return name.empty() ||
         std::ranges::any_of(names, [&](auto known) { return equalsIgnoringCase(name, known); });
}

// A name under 1000 wins over the font file under 3. The file name is cut at its first dot:
// "romans.shx" becomes sans-serif, while "arial.ttf" gives "arial". Fonts of signs are asked for
// first, because theirs may be .shx files too and must keep their names.
std::string familyOf(const Entity& style) {
  if (style.has(1000)) return utf8(style.text(1000));
  const std::string file = utf8(style.text(3));
  const std::string name = file.substr(0, file.find('.'));
  if (isOfSigns(name)) return name;
  return endsWithIgnoringCase(file, ".shx") || isOfLines(name) ? "sans-serif" : name;
}

// The remainder brings the angle to between -180 and 180, so that 350 counts as -10. The limit of
// 85 degrees keeps the tangent from growing without bound.
double slantOf(const Entity& entity, int code) {
  return std::tan(std::clamp(std::remainder(entity.number(code), 360), -85.0, 85.0) * degree);
}

bool isDigit(char c) {
  return c >= '0' && c <= '9';
}

bool isNumber(std::string_view digits) {
  return digits.size() == 3 && std::ranges::all_of(digits, isDigit);
}

/// Fonts of single lines have the first three at places of their own.
std::string characterNumbered(std::string_view digits) {
  // A number such as 200 is one byte in the characters of Windows, which utf8 translates; below 32
  // or above 255 nothing is written.
  int code = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), code);
  if (code >= 127 && code <= 129) return code == 127 ? "°" : code == 128 ? "±" : "Ø";
  return code < 32 || code > 255 ? "" : utf8(std::string(1, char(code)));
}

/// Takes the codes out of a text, and follows them.
class Formatter {
 public:
  /// `breadth` is how much wider than usual the letters are.
  Formatter(const Text& plain, double scale, double breadth)
      : plain_(plain), now_(plain), scale_(scale), breadth_(breadth) {}

  // Takes the text from its front, piece by piece. The runs are moved out at the end, so a
  // Formatter serves for one text.
  std::vector<Text> read(std::string_view text, bool isLong);

 private:
  void endRun();
  void endLine();
  void follow(char code, std::string_view value);
  void stack(std::string_view value);

  // Only referred to, so it must outlive the Formatter. Some codes return to its values.
  const Text& plain_;
  // The format in force, with the characters gathered for the next run.
  Text now_;
  double scale_;
  double breadth_;
  // The formats to return to, one for each brace that is open.
  std::vector<Text> outer_;
  std::vector<Text> runs_;
  bool isLineBegun_ = false;
  /// The run that began the last one.
  std::size_t line_ = 0;
};

// Closes the run being gathered. Without characters nothing happens, so codes that follow one
// another make no empty runs, and other methods may rely on a stored run having characters.
void Formatter::endRun() {
  if (now_.characters.empty()) return;
  if (!isLineBegun_) line_ = runs_.size();
  runs_.push_back(now_);
  // Larger letters need more room above their line.
  double& distance = runs_[line_].lineDistance;
  // Only the first run of a line keeps the distance. With a plain size of 10 and a distance of 20,
  // a run of size 15 raises it to 30; smaller letters do not lower it.
  distance = std::max(distance, plain_.lineDistance * now_.size / plain_.size);
  runs_.back().continuesLine = isLineBegun_;
  runs_.back().beginsNextLine = !isLineBegun_ && runs_.size() > 1;
  isLineBegun_ = true;
  // Characters and gap belong to one run; the rest of the format stays for the next.
  now_.characters.clear();
  now_.gap = 0;
}

void Formatter::endLine() {
  // endRun drops empty runs, and an empty line would vanish with its run, so it gets a space.
  if (!isLineBegun_ && now_.characters.empty()) now_.characters = " ";
  endRun();
  isLineBegun_ = false;
}

/// Tolerances stand above each other; fractions get their stroke.
void Formatter::stack(std::string_view value) {
  // "1/2" and "1#2" both become the one run "1/2"; "+0.1^-0.2" becomes two runs, one above the
  // other.
  const std::size_t middle = value.find_first_of("^/#");
  if (middle == value.npos || value[middle] != '^') {
    // Beside whole units, which it would make another number of.
    const bool isBehindNumber = isLineBegun_ && isDigit(runs_.back().characters.back());
    now_.characters = (isBehindNumber ? " " : "") + std::string(value);
    std::ranges::replace(now_.characters, '#', '/');
    return;
  }
  // follow has ended the run already, so this holds a format without characters.
  const Text before = now_;
  const std::string_view upper = value.substr(0, middle), lower = trimmed(value.substr(middle + 1));
  now_.characters = upper;
  now_.rise = 0.5 * now_.size;
  endRun();
  now_.characters = lower;
  now_.rise = -0.35 * now_.size;
  const double digit = 0.5 * now_.size;
  // Goes back over the upper part, with each byte taken as half the small size. At a small size of
  // 10, four bytes above give a gap of -20.
  now_.gap = -digit * double(upper.size());
  endRun();
  now_ = before;
  // Where the upper part is longer, what follows must clear it: four above and two below, at a
  // small size of 10, leave 10 to go. This comes after the format is restored, which would
  // overwrite it.
  now_.gap = digit * std::max(double(upper.size()) - double(lower.size()), 0.0);
}

void Formatter::follow(char code, std::string_view value) {
  // What was gathered so far must keep the old format, so its run ends before anything changes.
  endRun();
  const double number = Pair{0, value}.number();
  if (code == 'L' || code == 'l') now_.isUnderlined = code == 'L';
  if (code == 'K' || code == 'k') now_.isStruckOut = code == 'K';
  // With an "x" the number multiplies the present size; otherwise it is a height of capitals in
  // the drawing. At a scale of 10, 1.43 gives 1.43 / 0.715 * 10 = 20. The limit stops repeated
  // factors from growing without end.
  if (code == 'H' && number > 0) {
    now_.size =
        std::min(value.ends_with('x') ? now_.size * number : number / capitalHeight * scale_, 1e9);
  }
  if (code == 'C') {
    const int index = toUnit(number);
    // Numbers outside 1 to 255 return to the colour of the whole text.
    now_.fill.colour = index > 0 && index < 256 ? colourOf(index) : plain_.fill.colour;
  }
  if (code == 'c') {
    // The lowest byte is red, so 255 is pure red and 16711680 pure blue.
    const int bgr = toUnit(number);
    now_.fill.colour = colour::Colour::rgb(bgr & 255, bgr >> 8 & 255, bgr >> 16 & 255);
  }
  if (code == 'f') {
    // "Arial|b1|i0" gives the family Arial, bold and upright.
    now_.family = value.substr(0, value.find('|'));
    now_.style = {value.find("|b1") != value.npos ? 700 : 400, value.find("|i1") != value.npos};
  }
  if (code == 'F') {
    const std::string_view name = value.substr(0, value.find_first_of(".|"));
    now_.family = isOfSigns(name) ? name : "sans-serif";
  }
  // Only the whole text can be narrower or wider.
  if (code == 'W' && runs_.empty() && number > 0) {
    // The plain matrix holds the old breadth already, so only the ratio is applied: from 0.8 to
    // 1.2 it is 1.5. The wrap width is divided by the same ratio, which keeps the box as wide on
    // the page.
    now_.matrix = then(Matrix::scaling(number / breadth_, 1), plain_.matrix);
    now_.wrapWidth = plain_.wrapWidth * breadth_ / number;
  }
  constexpr double leaning = 5, usualLetter = 0.55;
  if (code == 'Q') now_.style.italic = std::abs(number) > leaning;
  // A factor is turned into a distance by way of a usual letter's width: 1.5 at size 10 gives 0.5
  // * 0.55 * 10 = 2.75.
  if (code == 'T' && number > 0) now_.letterSpace = (number - 1) * usualLetter * now_.size;
  if (code == 'S') stack(value);
}

// Each turn of the loop takes at least one byte, so it ends on damaged codes too. The branches
// depend on their order: a number of three digits behind "%%" must be tried before the single
// letters.
std::vector<Text> Formatter::read(std::string_view text, bool isLong) {
  // A count beyond the end takes all that is left, which is also what happens to a code that lacks
  // its ";".
  const auto take = [&](std::size_t count) {
    const std::string_view taken = text.substr(0, count);
    text.remove_prefix(taken.size());
    return taken;
  };
  while (!text.empty()) {
    // Stays 0 for a backslash at the very end, which is then kept as a character.
    const char code = text.size() > 1 ? text[1] : '\0';
    if (text.starts_with("\\U+") && text.size() >= 7) {
      unsigned character = 0;
      const std::string_view digits = take(7).substr(3);
      std::from_chars(digits.data(), digits.data() + digits.size(), character, 16);
      now_.characters += toUtf8(std::u16string(1, static_cast<char16_t>(character)));
    } else if (text.starts_with("%%") && isNumber(text.substr(2, 3))) {
      now_.characters += characterNumbered(take(5).substr(2));
    } else if (text.starts_with("%%") && text.size() > 2) {
      // Setting bit 32 makes capitals small and leaves "%" as it is. Signs that are not known
      // disappear.
      const char sign = static_cast<char>(take(3).back() | 32);
      if (sign == 'u') follow(now_.isUnderlined ? 'l' : 'L', {});
      now_.characters += sign == 'c'   ? "Ø"
                         : sign == 'd' ? "°"
                         : sign == 'p' ? "±"
                         : sign == '%' ? "%"
                                       : "";
    } else if (isLong &&
               (text.starts_with("\\P") || text.starts_with("\\X") || text.starts_with("^J"))) {
      take(2);
      endLine();
    } else if (text.starts_with("^I") || text.starts_with("^ ")) {
      // A tab, as behind the number of an item, or a caret.
      now_.characters += take(2) == "^I" ? "  " : "^";
    } else if (isLong && text.front() == '\\' && code > 0) {
      take(2);
      if (std::string_view("\\{}~").find(code) != text.npos) {
        now_.characters += code == '~' ? ' ' : code;
      } else if (std::string_view("fFHCcWATQpS").find(code) != text.npos) {
        // The value reaches up to the ";", which is then dropped.
        follow(code, take(text.find(';')));
        take(1);
      } else {
        // Codes without a value, such as those for underlining; one that follow does not know
        // merely ends the run.
        follow(code, {});
      }
    } else if (isLong && (text.front() == '{' || text.front() == '}')) {
      // The run must end first, or its characters would be saved with the format and come back at
      // the closing brace.
      endRun();
      if (take(1) == "{") {
        outer_.push_back(now_);
      } else if (!outer_.empty()) {
        now_ = std::move(outer_.back());
        outer_.pop_back();
      }
    } else {
      now_.characters += take(1);
    }
  }
  endRun();
  // A code may have cut a character in two.
  for (Text& run : runs_) {
    run.characters = utf8(run.characters);
    run.family = utf8(run.family);
    tellSigns(run.characters, run.family, isOfSigns(plain_.family) ? "sans-serif" : plain_.family);
  }
  return std::move(runs_);
}

/// In degrees, of a text of several lines.
double turnOf(const Entity& entity) {
  // A direction wins over the angle, and the entity's own over the embedded one: (0, 1) gives 90.
  for (const int code : {11, embedded + 10}) {
    if (entity.has(code)) return std::atan2(entity.number(code + 10), entity.number(code)) / degree;
  }
  return entity.number(50);
}

// Splits at "\N" and returns at least one column, which may be empty. Other codes are copied in
// pairs, so that an escaped backslash before an N does not count as a break.
std::vector<std::string> columnsIn(std::string_view content) {
  std::vector<std::string> columns(1);
  for (std::size_t i = 0; i < content.size(); ++i) {
    const bool isCode = content[i] == '\\' && i + 1 < content.size();
    if (isCode && content[i + 1] == 'N') {
      columns.emplace_back();
      ++i;
      continue;
    }
    if (isCode) columns.back() += content[i++];
    columns.back() += content[i];
  }
  return columns;
}

std::vector<Text> textsInColumns(Entity entity, std::string_view content, const File& file,
                                 const colour::Colour& colour, const Matrix& toPage) {
  const double width = entity.number(embedded + 44), gap = entity.number(embedded + 45);
  // A width of 30 and a gap of 5, not turned, put the columns at 0, 35 and 70 along the text's own
  // direction.
  const RealPoint step = Matrix::rotation(turnOf(entity)).mapVector({width + gap, 0});
  // The embedded 71 has to go, or textsOf would come back here without end. The old content and
  // wrap width make room for those of a column.
  std::erase_if(entity.pairs, [](const Pair& pair) {
    return pair.code == 1 || pair.code == 3 || pair.code == 41 || pair.code == embedded + 71;
  });
  entity.pairs.push_back({41, {}, width});
  // This pair must stay the last, since the loop writes each column's content into it.
  entity.pairs.push_back({1, {}});
  std::vector<Text> texts;
  RealPoint moved;
  for (const std::string& column : columnsIn(content)) {
    entity.pairs.back().value = column;
    std::ranges::move(
        textsOf(entity, file, colour, then(Matrix::translation(moved.x, moved.y), toPage)),
        std::back_inserter(texts));
    moved = moved + step;
  }
  return texts;
}

}  // namespace

std::string utf8(std::string_view text) {
  if (isUtf8(text)) return std::string(text);
  std::u16string characters;
  for (const char byte : text) {
    const auto code = static_cast<unsigned char>(byte);
    characters +=
        static_cast<char16_t>(code < 32 ? ' ' : pdf::characterOfCode(pdf::Encoding::windows, code));
  }
  return toUtf8(characters);
}

std::vector<Text> textsOf(const Entity& entity, const File& file, const colour::Colour& colour,
                          const Matrix& toPage) {
  const bool isLong = entity.type == "MTEXT";
  if (!isLong && entity.has(embedded + 1)) {
    // An attribute of several lines.
    Entity lines{"MTEXT", {}};
    // The embedded codes are shifted down to the usual ones, so embedded + 10 becomes 10. As the
    // new entity is an MTEXT, this branch is not taken again.
    for (const Pair& pair : entity.pairs) {
      if (pair.code >= embedded)
        lines.pairs.push_back({pair.code - embedded, pair.value, pair.stored});
    }
    return textsOf(lines, file, colour, toPage);
  }
  std::string content;
  for (const Pair& pair : entity.pairs) {
    // Long contents come in pieces, and the last of them stands under 1.
    if (pair.code == 3 && isLong) content += pair.value;
  }
  content += entity.text(1);
  if (isLong && entity.whole(embedded + 71) != 0)
    return textsInColumns(entity, content, file, colour, toPage);
  const double height = entity.number(40, 1);
  const double scale = toPage.meanScale();
  // Written so that NaN fails too. Below, the scale is a divisor, and so is the size in the
  // Formatter.
  if (!(height > 0 && scale > 0)) return {};

  Text text;
  text.fill.colour = colour;
  text.size = height / capitalHeight * scale;
  text.capitalHeight = capitalHeight;
  const Entity& style = entryOf(file.textStyles, entity.text(7));
  text.family = familyOf(style);
  text.style = {style.whole(1071) & boldFont ? 700 : 400, (style.whole(1071) & italicFont) != 0};
  RealPoint place = entity.point(10);
  double turned = entity.number(50);
  // How far the baseline lies below the place, in heights of capitals.
  double down = 0;
  Matrix shape;
  if (isLong) {
    turned = turnOf(entity);
    // Nine places of the text's box: from left to right, and from top to bottom.
    const int corner = std::clamp(entity.whole(71, 1), 1, 9) - 1;
    text.anchor = static_cast<Text::Anchor>(corner % 3);
    text.lift = corner / 3 / 2.0;
    down = 1 - text.lift;
    text.standsOnLowest = text.lift == 1;
    text.lineDistance = height * 5 / 3 * std::max(entity.number(44, 1), 0.25) * scale;
    // Its style says how wide and how slanted its letters are.
    if (const double wide = style.number(41); wide > 0) shape.a = std::clamp(wide, 0.01, 100.0);
    shape.b = slantOf(style, 50);
    // The wrap width counts before the matrix widens the letters, hence the division.
    text.wrapWidth = entity.number(41) * scale / shape.a;
  } else {
    enum Along { left, centred, right, aligned, middle, fitted };
    const int along = entity.whole(72), up = entity.whole(entity.type == "TEXT" ? 73 : 74);
    if (along == aligned || along == fitted) {
      // Both ends are given here, so the way between them sets the width and the direction, and
      // the angle under 50 is not used.
      const RealPoint way = entity.point(11) - place;
      text.width = length(way) * scale;
      text.fit = along == fitted ? Text::Fit::stretched : Text::Fit::scaled;
      turned = std::atan2(way.y, way.x) / degree;
    } else {
      // With another alignment than the default, the second point is the one that counts, if there
      // is one.
      if ((along != left || up != 0) && entity.has(11)) place = entity.point(11);
      shape.a = std::clamp(entity.number(41, 1), 0.01, 100.0);
    }
    text.anchor = along == centred || along == middle ? Text::Anchor::middle
                  : along == right                    ? Text::Anchor::end
                                                      : Text::Anchor::start;
    down = up == 3 ? 1 : up == 2 ? 0.5 : 0;
    text.standsOnLowest = up == 1;
    if (along == middle) {
      // The middle of all that is seen, with what hangs below the line.
      const bool hangs = content.find_first_of("gjpqyQ,;()[]{}|") != content.npos;
      down = hangs ? 0.38 : 0.5;
    }
    shape.b = slantOf(entity, 51);
    shape =
        then(shape, Matrix::scaling(entity.whole(71) & 2 ? -1 : 1, entity.whole(71) & 4 ? -1 : 1));
  }
  const Matrix laid =
      then(then(Matrix::rotation(turned), Matrix::translation(place.x, place.y)), toPage);
  // The size already contains the scale, and toPage brings it again, so it is divided out first.
  // In the same step the baseline drops below the place; then come breadth and slant, and last the
  // turn and the place.
  text.matrix = then(then({1 / scale, 0, 0, 0, 1 / scale, -down * height}, shape), laid);
  std::vector<Text> runs = Formatter(text, scale, shape.a).read(utf8(content), isLong);
  if (runs.size() > 1) {
    // The width is that of the whole text; left in, it would stretch every run to all of it.
    for (Text& run : runs) run.width = 0;
  }
  if (isLong && !runs.empty()) {
    // It is the highest letters of the first line that reach up to the place.
    double highest = runs.front().size;
    for (std::size_t i = 1; i < runs.size() && runs[i].continuesLine; ++i)
      highest = std::max(highest, runs[i].size);
    // At a size of 10 with letters of 20 in the first line, and the place at the top, this moves
    // the line by -10 * 0.715, so down. With the place at the bottom the factor is 0 and nothing
    // moves.
    runs.front().matrix =
        then(Matrix::translation(0, (text.size - highest) * capitalHeight * (1 - text.lift)),
             runs.front().matrix);
  }
  return runs;
}

}  // namespace foreign::dxf
