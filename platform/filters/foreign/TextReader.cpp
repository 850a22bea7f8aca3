/*
 * Turns plain text and RTF into one Flow of paragraphs and hands it to a Port between beginPage()
 * and endPage(). Plain bytes are decoded as a whole by textOf() and then cut at line ends. RTF
 * runs through RtfReader::read(), which sends backslashes to control() and on to apply(), and
 * other bytes to putByte() and put(). These gather characters, which finishRun() makes into runs,
 * and endParagraph(), or endCell() with endRow(), makes paragraphs of those. Formats live in a
 * state that braces save and restore, so waiting characters must become a run before the state's
 * run changes.
 */
#include "filters/foreign/TextReader.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <set>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/CharacterSets.h"
#include "filters/foreign/FontNames.h"
#include "filters/foreign/Signs.h"
#include "filters/foreign/pdf/GlyphNames.h"
#include "names/texts/drawing.h"

namespace foreign {

namespace {

constexpr double unitsPerPoint = unitsPerInch / 72.0;
constexpr double unitsPerTwip = unitsPerPoint / 20;
/// A sheet of 210 by 297 millimetres.
const Page sheet{{-105 * unitsPerMillimetre, 1485 * unitsPerMillimetre / 10,
                  105 * unitsPerMillimetre, -1485 * unitsPerMillimetre / 10},
                 {}};

// Codes below 32 pass unchanged, so that tabs and line ends survive; the others go through the
// table for Windows.
char16_t ofWindows(char byte) {
  const auto code = static_cast<unsigned char>(byte);
  return code < 32 ? code
                   : static_cast<char16_t>(pdf::characterOfCode(pdf::Encoding::windows, code));
}

// Reads one text once, as read() consumes the view and moves the flow out. The view is not copied,
// so the bytes must outlive the reader.
class RtfReader {
 public:
  explicit RtfReader(std::string_view text) : rest_(text) {}

  Flow read();
  /// Whether there was more than words: pictures, drawings or footnotes.
  bool hasLeftOut() const { return hasLeftOut_; }

 private:
  /// A part of a row of a table.
  struct Cell {
    Flow::Paragraph::Alignment alignment{};
    std::vector<Flow::Run> runs;
  };
  /// What holds until the group ends.
  struct State {
    // Copied whole at each opening brace and put back at the closing one; what must outlast a
    // group has to be a member of the reader instead.
    Flow::Run run;
    Flow::Paragraph paragraph;
    /// Fonts, colours and the like are tables; most others are left out.
    enum class Place { text, fonts, colours, field, nowhere } place = Place::text;
    // In the font table this is the font being told of, in the text the one in use. Either way it
    // is the key to fonts_ and characterSets_.
    int font = 0;
    int skippedAfterUnicode = 1;
    bool isHidden = false;
    bool isInCapitals = false;
    /// The number or bullet of a paragraph, which says nothing of it.
    bool isMark = false;
    /// What else is told of a paragraph.
    struct Further {
      // Alignment and leader come in words before the \tx that places the tab, so they wait here.
      Flow::Tab nextTab;
      bool beginsPage = false;
      bool isInTable = false;
      /// From line to line: in lines of 240, or else in twips, which are the least unless negative.
      int lineDistance = 0;
      bool isInLines = false;
    } further;
  };

  void control();
  void apply(std::string_view word, int value, bool hasValue);
  void put(char16_t character);
  void putByte(char byte);
  std::string encoding() const;
  void endParagraph();
  void endCell();
  void endRow();
  void setUsualFont(Flow::Run& run) const;
  double linesOf(const std::vector<Flow::Run>& runs) const;
  void finishRun();
  void endField();

  std::string_view rest_;
  State state_;
  std::vector<State> states_;
  std::map<int, std::string> fonts_;
  /// As on a Mac: "TimesNewRomanPSMT".
  bool namesFontsAsPrinters_ = false;
  std::map<int, int> characterSets_;
  /// Of fonts that don't say.
  int codePage_ = 1252;
  /// The first half of a character that takes two bytes.
  std::string half_;
  // By encoding and bytes, so that a character that comes again needs no second conversion.
  std::map<std::pair<std::string, std::string>, std::u16string> decoded_;
  std::vector<colour::Colour> colours_;
  int red_ = 0, green_ = 0, blue_ = 0;
  // Whether the entry of the colour table has named a colour since the last semicolon; one that
  // hasn't becomes black.
  bool hasColour_ = false;
  std::u16string characters_;
  std::u16string fontName_;
  int skipped_ = 0;
  Flow flow_;
  // Finished runs of the paragraph or cell being read; whoever ends one takes them and leaves this
  // empty.
  std::vector<Flow::Run> runs_;
  int usualFont_ = 0;
  /// What a field shows, for the program that wrote the file.
  std::u16string field_;
  bool isFieldShown_ = false;
  /// Of the table's row: what stands in it, where its cells end, and how far its text keeps from
  /// that.
  std::vector<Cell> cells_;
  // Stay after \row, so that a further row without its own \trowd has the same columns.
  std::vector<double> edges_;
  double rowStart_ = 0;
  double cellMargin_ = 0;
  bool hasLeftOut_ = false;
  /// Some programs tell of a paragraph before its number, others behind it.
  bool isParagraphTold_ = false;
};

Flow RtfReader::read() {
  state_.run.size = 12 * unitsPerPoint;
  state_.run.family = "serif";
  state_.run.colour = colour::Colour::black();
  while (!rest_.empty()) {
    const char c = rest_.front();
    if (c == '\\') {
      control();
      continue;
    }
    rest_.remove_prefix(1);
    if (c == '{') {
      constexpr std::size_t deepest = 1000;
      // Reading stops at a thousand open groups, and what was read until then still becomes the
      // result below.
      if (states_.size() >= deepest) break;
      // The characters so far belong to the format outside the group, and a run takes its format
      // when it is finished.
      finishRun();
      states_.push_back(state_);
    } else if (c == '}') {
      finishRun();
      // A brace that closes nothing ends the text.
      if (states_.empty()) break;
      // A paragraph goes on behind the group that formats a part of it.
      const Flow::Paragraph paragraph = state_.paragraph;
      const State::Further further = state_.further;
      // Asked before the outer state comes back. A number or bullet is no part of this, or its own
      // indents would become those of the paragraph.
      const bool wasText = state_.place == State::Place::text && !state_.isMark;
      const bool wasFonts = state_.place == State::Place::fonts;
      const bool wasField = state_.place == State::Place::field;
      state_ = std::move(states_.back());
      states_.pop_back();
      if (wasText && state_.place == State::Place::text) {
        state_.paragraph = paragraph;
        state_.further = further;
      }
      // Only the end of the whole font table leads back to text, as groups for single fonts lie
      // within it. The usual font can be looked up from here on.
      if (wasFonts && state_.place == State::Place::text) {
        setUsualFont(state_.run);
        state_.font = usualFont_;
      }
      // After the outer state is back, so that a sign gets the format of the text around the
      // field.
      if (wasField && state_.place == State::Place::text) endField();
    } else if (c != '\r' && c != '\n') {
      putByte(c);
    }
  }
  // Cells that no \row has closed would be lost otherwise.
  if (!cells_.empty()) endRow();
  // Adds a paragraph even where nothing is waiting, so the flow has at least one.
  endParagraph();
  // The last paragraph is as a rule the empty one behind the last end.
  if (flow_.paragraphs.size() > 1 && flow_.paragraphs.back().runs.size() == 1 &&
      flow_.paragraphs.back().runs.front().characters.empty()) {
    flow_.paragraphs.pop_back();
  }
  return std::move(flow_);
}

// A character set of 1 says nothing of its own, as if none were given; then the code page of the
// file counts, such as "cp1252".
std::string RtfReader::encoding() const {
  constexpr int usual = 1;
  const auto set = characterSets_.find(state_.font);
  const bool isTold = set != characterSets_.end() && set->second != usual;
  return isTold ? encodingOf(set->second) : "cp" + std::to_string(codePage_);
}

/// Bytes are characters of the font's country.
void RtfReader::putByte(char byte) {
  const auto code = static_cast<unsigned char>(byte);
  if (skipped_ > 0 || (code < 0x80 && half_.empty())) return put(ofWindows(byte));
  const std::string encoding = this->encoding();
  half_ += byte;
  const bool isOfTwo = encoding.ends_with("932") || encoding.ends_with("936") ||
                       encoding.ends_with("949") || encoding.ends_with("950");
  // In 932 the bytes from 0xA0 to 0xDF are whole characters, so 0xB1 is decoded at once while 0x83
  // waits for the next byte.
  const bool isKana = encoding.ends_with("932") && code >= 0xA0 && code < 0xE0;
  if (isOfTwo && half_.size() == 1 && code > 0x80 && !isKana) return;
  // Emptied before anything else, so that the next byte begins a new character even if this one
  // can't be decoded.
  const std::string whole = std::exchange(half_, {});
  const auto [known, isNew] = decoded_.try_emplace({encoding, whole});
  if (isNew) {
    const icu::UnicodeString text(whole.data(), int(whole.size()), encoding.c_str());
    known->second.assign(text.getBuffer(), std::size_t(text.length()));
    // Where the conversion yields nothing, the last byte is read as one of Windows.
    if (text.isEmpty()) known->second = ofWindows(byte);
  }
  for (const char16_t character : known->second) put(character);
}

// The one way for characters, whose meaning depends on the place: text, the name of a font, the
// end of a colour or the words of a field. Skipping comes first and so counts in each place.
void RtfReader::put(char16_t character) {
  if (skipped_ > 0) {
    --skipped_;
    return;
  }
  switch (state_.place) {
    case State::Place::text:
      if (state_.isHidden) break;
      // Takes one character for one, so those with longer capitals, such as the German sharp s,
      // stay as they are.
      characters_ += state_.isInCapitals ? static_cast<char16_t>(u_toupper(character)) : character;
      break;
    case State::Place::fonts:
      // A semicolon ends the name, which goes to the number that \f gave before it; a number told
      // twice keeps the later name.
      if (character != ';') {
        fontName_ += character;
      } else {
        const std::string name = toUtf8(fontName_);
        fonts_[state_.font] = namesFontsAsPrinters_ ? fontNamed(name).family : name;
        fontName_.clear();
      }
      break;
    case State::Place::colours:
      // The place in the list is the number for \cf. From ";\red255;" come black as 0 and red as
      // 1.
      if (character == ';') {
        colours_.push_back(hasColour_ ? colour::Colour::rgb(red_, green_, blue_)
                                      : colour::Colour::black());
        red_ = green_ = blue_ = 0;
        hasColour_ = false;
      }
      break;
    case State::Place::field:
      field_ += character;
      break;
    case State::Place::nowhere:
      break;
  }
}

// Makes a run of the waiting characters in the format that holds now, and does nothing if there
// are none. So it has to come before a change of format, not after it.
void RtfReader::finishRun() {
  if (characters_.empty()) return;
  Flow::Run run = state_.run, usual{.family = "serif"};
  run.characters = toUtf8(characters_);
  setUsualFont(usual);
  tellSigns(run.characters, run.family, usual.family);
  characters_.clear();
  runs_.push_back(std::move(run));
}

/// One like 'SYMBOL 109 \f "Symbol"' is a sign in the text, and shows nothing else.
void RtfReader::endField() {
  // Emptied whatever the field says, so that its words don't run into those of the next.
  const std::string words = toUtf8(std::exchange(field_, {}));
  std::string_view rest = trimmed(words);
  constexpr std::string_view name = "SYMBOL ", font = "\\f \"";
  if (!rest.starts_with(name)) return;
  rest = trimmed(rest.substr(name.size()));
  const bool isHexadecimal = rest.starts_with("0x");
  if (isHexadecimal) rest.remove_prefix(2);
  unsigned code = 0;
  // Stops at the first character that is no digit, and leaves 0 if there is none, which the next
  // line turns away. The example above gives 109, and so an "m" in the family Symbol.
  std::from_chars(rest.data(), rest.data() + rest.size(), code, isHexadecimal ? 16 : 10);
  if (code < 32 || code > 0xFFFF) return;
  // Text before the sign must be finished in its own family, and the sign before the family goes
  // back.
  finishRun();
  const std::string around = state_.run.family;
  if (const std::size_t start = rest.find(font); start != rest.npos) {
    rest.remove_prefix(start + font.size());
    state_.run.family = rest.substr(0, rest.find('"'));
  }
  put(char16_t(code));
  finishRun();
  state_.run.family = around;
  // Lets apply() leave out the \fldrslt that follows, which would show the same again.
  isFieldShown_ = true;
}

// Leaves the family alone if the table has no such font, so callers set a fallback first.
void RtfReader::setUsualFont(Flow::Run& run) const {
  const auto font = fonts_.find(usualFont_);
  if (font != fonts_.end()) run.family = font->second;
}

// Positive results count lines, negative ones multiples of the first run's type size. In lines,
// 480 gives 2. In twips, -480 is 24 points and gives -2 for type of 12 points, while 280 is 14
// points, below 1.2 times 12, and gives 1. There must be at least one run.
double RtfReader::linesOf(const std::vector<Flow::Run>& runs) const {
  const int distance = state_.further.lineDistance;
  if (distance == 0) return 1;
  if (state_.further.isInLines) return std::clamp(distance / 240.0, 0.1, 20.0);
  const double length = std::abs(distance) * unitsPerTwip;
  // Most fonts need about that much, and have it where it is the least.
  constexpr double usual = 1.2;
  const double largest = std::ranges::max(runs, {}, &Flow::Run::size).size;
  if (distance > 0 && length <= usual * largest) return 1;
  return -std::clamp(length / std::max(runs.front().size, 1.0), 0.1, 25.0);
}

void RtfReader::endCell() {
  finishRun();
  // Tabs lead to the next cell.
  for (Flow::Run& run : runs_) std::ranges::replace(run.characters, '\t', ' ');
  // The alignment is that of the cell's last paragraph, as it holds when \cell comes.
  cells_.push_back({state_.paragraph.alignment, std::exchange(runs_, {})});
}

/// A row is a line in which tabs lead from column to column.
void RtfReader::endRow() {
  using Alignment = Flow::Paragraph::Alignment;
  Flow::Paragraph row;
  row.before = state_.paragraph.before;
  row.after = state_.paragraph.after;
  // The first cell begins at the margin of the paragraph and so needs no tab if it runs from the
  // left.
  row.left = std::max(rowStart_ + cellMargin_, 0.0);
  row.cells = {rowStart_};
  for (const double edge : edges_) {
    // Edges that don't lead further right are dropped here only; edges_ keeps them, since cells
    // find theirs by number.
    if (edge > row.cells.back()) row.cells.push_back(edge);
  }
  double left = rowStart_;
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    Cell& cell = cells_[i];
    // A cell without an edge of its own has no width, so it gets a tab character but no place for
    // it.
    const double right = i < edges_.size() ? edges_[i] : left;
    const bool isLeft = cell.alignment == Alignment::left || cell.alignment == Alignment::full;
    // For a second cell from 100 to 300 with a margin of 5, the tab stands at 105 from the left,
    // at 200 centred and at 295 from the right.
    if (right > left && (i > 0 || !isLeft)) {
      row.tabs.push_back(isLeft ? Flow::Tab{left + cellMargin_}
                         : cell.alignment == Alignment::centre
                             ? Flow::Tab{(left + right) / 2, Flow::Tab::Alignment::centre}
                             : Flow::Tab{right - cellMargin_, Flow::Tab::Alignment::right});
    }
    if (i > 0 || !isLeft) {
      // The tab looks like the text it leads to, or like the current format if the cell is empty.
      Flow::Run tab = cell.runs.empty() ? state_.run : cell.runs.front();
      tab.characters = "\t";
      row.runs.push_back(std::move(tab));
    }
    std::ranges::move(cell.runs, std::back_inserter(row.runs));
    left = std::max(left, right);
  }
  cells_.clear();
  // A single empty cell leaves no run, and linesOf() needs one.
  if (row.runs.empty()) row.runs.push_back(state_.run);
  row.lines = linesOf(row.runs);
  flow_.paragraphs.push_back(std::move(row));
}

void RtfReader::endParagraph() {
  finishRun();
  isParagraphTold_ = false;
  // A copy, since the settings hold for the following paragraphs until \pard.
  Flow::Paragraph paragraph = state_.paragraph;
  // An empty paragraph keeps a run without characters, which tells its type size and which
  // linesOf() needs.
  if (runs_.empty()) runs_.push_back(state_.run);
  paragraph.lines = linesOf(runs_);
  // The first paragraph begins a page anyway, and a form feed would leave an empty one before it.
  if (state_.further.beginsPage && !flow_.paragraphs.empty()) {
    runs_.front().characters.insert(0, 1, '\f');
  }
  paragraph.runs = std::exchange(runs_, {});
  flow_.paragraphs.push_back(std::move(paragraph));
}

void RtfReader::control() {
  rest_.remove_prefix(1);
  if (rest_.empty()) return;
  const char first = rest_.front();
  if (!std::isalpha(static_cast<unsigned char>(first))) {
    rest_.remove_prefix(1);
    // Goes through putByte() as a raw byte would, so both halves of a character may be written
    // this way.
    if (first == '\'' && rest_.size() >= 2) {
      unsigned code = 0;
      std::from_chars(rest_.data(), rest_.data() + 2, code, 16);
      rest_.remove_prefix(2);
      putByte(static_cast<char>(code));
    } else if (first == '*') {
      // What not everybody has to know.
      state_.place = State::Place::nowhere;
    } else if (first == '~') {
      put(u'\u00A0');
    } else if (first == '-') {
      put(u'\u00AD');
    } else if (first == '_') {
      put(u'\u2011');
    } else if (first == '\\' || first == '{' || first == '}') {
      put(static_cast<char16_t>(first));
    } else if (first == '\n' || first == '\r') {
      apply("par", 0, false);
    }
    return;
  }
  std::size_t size = 1;
  while (size < rest_.size() && std::isalpha(static_cast<unsigned char>(rest_[size]))) ++size;
  const std::string_view word = rest_.substr(0, size);
  rest_.remove_prefix(size);
  int value = 0;
  const auto [end, error] = std::from_chars(rest_.data(), rest_.data() + rest_.size(), value);
  const bool hasValue = error == std::errc();
  if (hasValue) rest_.remove_prefix(static_cast<std::size_t>(end - rest_.data()));
  // One blank belongs to the word; further ones are text.
  if (rest_.starts_with(' ')) rest_.remove_prefix(1);
  if (word == "bin" && value > 0) {
    // These bytes may contain braces and backslashes, so they must not be read. A length beyond
    // the end takes the rest.
    rest_.remove_prefix(std::min(rest_.size(), static_cast<std::size_t>(value)));
    return;
  }
  apply(word, value, hasValue);
}

// The order of the questions matters: first words that count in each place, then those of the
// colour table, then \f, which serves two places, and only behind the test for text the words that
// format it.
void RtfReader::apply(std::string_view word, int value, bool hasValue) {
  static const std::set<std::string_view> leftOut = {
      "stylesheet", "info",    "pict",    "object",  "header",   "headerl",   "headerr",  "headerf",
      "footer",     "footerl", "footerr", "footerf", "footnote", "listtable", "themedata"};
  static const std::map<std::string_view, char16_t> characters = {
      {"tab", u'\t'},           {"line", u'\u2028'},      {"emdash", u'\u2014'},
      {"endash", u'\u2013'},    {"lquote", u'\u2018'},    {"rquote", u'\u2019'},
      {"ldblquote", u'\u201C'}, {"rdblquote", u'\u201D'}, {"bullet", u'\u2022'},
      {"page", u'\f'},          {"column", u'\f'},        {"enspace", u'\u2002'},
      {"emspace", u'\u2003'},   {"qmspace", u'\u2005'},   {"zwnj", u'\u200C'},
      {"zwj", u'\u200D'},       {"ltrmark", u'\u200E'},   {"rtlmark", u'\u200F'}};
  static const std::set<std::string_view> missed = {"pict", "shppict", "shp", "object", "footnote"};
  // A word without a number switches on, as does \b1; \b0 switches off.
  const bool isOn = !hasValue || value != 0;
  // Finishes the run before the member changes, or the characters already read would get the new
  // format.
  const auto change = [&](auto& member, auto wanted) {
    if (state_.place == State::Place::text) finishRun();
    member = wanted;
  };
  // Looks at the group around this one, since a \* before the word has already taken this one out
  // of the text.
  if (missed.contains(word) && !states_.empty() && states_.back().place == State::Place::text)
    hasLeftOut_ = true;
  if (const auto character = characters.find(word); character != characters.end()) {
    put(character->second);
  } else if (word == "u") {
    skipped_ = 0;
    put(static_cast<char16_t>(value));
    // Older programs read what follows instead.
    skipped_ = state_.skippedAfterUnicode;
  } else if (word == "uc") {
    state_.skippedAfterUnicode = std::clamp(value, 0, 100);
  } else if (leftOut.contains(word) || (word == "fldrslt" && isFieldShown_)) {
    state_.place = State::Place::nowhere;
  } else if (word == "fldinst") {
    state_.place = State::Place::field;
    isFieldShown_ = false;
  } else if (word == "deff") {
    usualFont_ = value;
  } else if (word == "ansicpg" && value > 0) {
    codePage_ = value;
  } else if (word == "fcharset") {
    characterSets_[state_.font] = value;
  } else if (word == "cocoartf") {
    namesFontsAsPrinters_ = true;
  } else if (word == "fonttbl") {
    state_.place = State::Place::fonts;
  } else if (word == "colortbl") {
    state_.place = State::Place::colours;
  } else if (state_.place == State::Place::colours) {
    hasColour_ = true;
    (word == "red" ? red_ : word == "green" ? green_ : blue_) = std::clamp(value, 0, 255);
  } else if (word == "f") {
    state_.font = value;
    // An unknown number leaves the family as it is, though the number itself still chooses the
    // character set.
    if (state_.place == State::Place::text && fonts_.contains(value)) {
      change(state_.run.family, fonts_[value]);
    }
  } else if (state_.place != State::Place::text) {
    return;
  } else if (word == "listtext" || word == "pntext") {
    // Its characters are shown like others; only its paragraph settings end with the group.
    state_.isMark = true;
  } else if (word == "cell") {
    endCell();
  } else if (word == "row") {
    endRow();
  } else if (word == "par" && state_.further.isInTable) {
    // A row becomes one paragraph, so paragraphs within a cell are parted by line separators.
    put(u'\u2028');
  } else if (word == "par" || word == "sect") {
    endParagraph();
  } else if (word == "pard") {
    state_.paragraph = {};
    state_.further = {};
    // A \pard within the number itself tells nothing of the paragraph around it.
    isParagraphTold_ = isParagraphTold_ || !state_.isMark;
  } else if (word == "intbl") {
    state_.further.isInTable = true;
  } else if (word == "sl") {
    state_.further.lineDistance = std::clamp(value, -100'000, 100'000);
  } else if (word == "slmult") {
    state_.further.isInLines = isOn;
  } else if (word == "rtlpar" || word == "ltrpar") {
    state_.paragraph.runsLeft = word == "rtlpar";
  } else if (word == "pagebb") {
    state_.further.beginsPage = isOn;
  } else if (word == "trowd") {
    edges_.clear();
    rowStart_ = cellMargin_ = 0;
  } else if (word == "plain") {
    // Numbers look like their paragraph, but for what they say themselves.
    if (state_.isMark && isParagraphTold_) return;
    Flow::Run plain;
    // Kept for the case that setUsualFont() finds no font.
    plain.family = state_.run.family;
    setUsualFont(plain);
    plain.size = 12 * unitsPerPoint;
    plain.colour = colour::Colour::black();
    change(state_.run, plain);
    state_.font = usualFont_;
    // These are no part of the run, so a new one doesn't reset them.
    state_.isHidden = state_.isInCapitals = false;
  } else if (word == "fs") {
    // In half points: 24 is type of 12 points.
    change(state_.run.size, std::clamp(value, 1, 3000) / 2.0 * unitsPerPoint);
  } else if (word == "b") {
    change(state_.run.style.weight, isOn ? 700 : 400);
  } else if (word == "i") {
    change(state_.run.style.italic, isOn);
  } else if (word == "v" || word == "deleted") {
    // Needs no new run, as put() drops hidden characters one by one.
    state_.isHidden = isOn;
  } else if (word == "caps") {
    state_.isInCapitals = isOn;
  } else if (word == "scaps") {
    change(state_.run.isInSmallCapitals, isOn);
  } else if (word.starts_with("ul") && word != "ulc") {
    // Other programs have a dozen kinds of lines.
    change(state_.run.isUnderlined, isOn && word != "ulnone");
  } else if (word == "strike") {
    change(state_.run.isStruckOut, isOn);
  } else if (word == "super" || word == "sub" || word == "nosupersub") {
    change(state_.run.elevation, !isOn || word[0] == 'n' ? 0 : word == "super" ? 1 : -1);
  } else if (word == "up" || word == "dn") {
    // In half points, as type sizes are; 6 where nothing is said.
    const double rise = (hasValue ? std::clamp(value, -3000, 3000) : 6) / 2.0 * unitsPerPoint;
    change(state_.run.rise, word == "up" ? rise : -rise);
  } else if (word == "cf" && value >= 0 && static_cast<std::size_t>(value) < colours_.size()) {
    change(state_.run.colour, colours_[static_cast<std::size_t>(value)]);
  } else if (word == "ql" || word == "qc" || word == "qr" || word == "qj") {
    using Alignment = Flow::Paragraph::Alignment;
    state_.paragraph.alignment = word == "ql"   ? Alignment::left
                                 : word == "qc" ? Alignment::centre
                                 : word == "qr" ? Alignment::right
                                                : Alignment::full;
  } else {
    // Words that nobody asks for come here too and change nothing. The limit keeps lengths from
    // absurd numbers within bounds.
    const double length = std::clamp(value, -100'000, 100'000) * unitsPerTwip;
    if (word == "sb") state_.paragraph.before = length;
    if (word == "sa") state_.paragraph.after = length;
    if (word == "li") state_.paragraph.left = length;
    if (word == "ri") state_.paragraph.right = length;
    if (word == "fi") state_.paragraph.first = length;
    if (word == "trleft") rowStart_ = length;
    // The widest of the margins counts for the whole row, until \trowd sets it back.
    if (word == "trgaph" || word == "clpadl") cellMargin_ = std::max(cellMargin_, length);
    if (word == "cellx") edges_.push_back(length);
    using Alignment = Flow::Tab::Alignment;
    Flow::Tab& tab = state_.further.nextTab;
    if (word == "tqr") tab.alignment = Alignment::right;
    if (word == "tqc") tab.alignment = Alignment::centre;
    if (word == "tqdec") tab.alignment = Alignment::decimal;
    if (word == "tldot" || word == "tlmdot") tab.leader = '.';
    if (word == "tlhyph") tab.leader = '-';
    if (word == "tlul") tab.leader = '_';
    if (word == "tx") {
      tab.place = length;
      // Takes the waiting alignment and leader and clears them for the next tab: \tqr\tldot\tx1440
      // is one at an inch, from the right and with dots.
      state_.paragraph.tabs.push_back(std::exchange(tab, {}));
    }
  }
}

}  // namespace

// A byte order mark decides first. Without one for UTF-16, the bytes are taken as UTF-8 if they
// are valid as such, and else one by one as characters of Windows.
std::string textOf(std::string_view bytes) {
  const bool isBigEndian = bytes.starts_with("\xFE\xFF");
  std::u16string text;
  if (isBigEndian || bytes.starts_with("\xFF\xFE")) {
    // Begins behind the mark; a single byte left at the end is ignored.
    for (std::size_t i = 2; i + 1 < bytes.size(); i += 2) {
      const auto a = static_cast<unsigned char>(bytes[i]),
                 b = static_cast<unsigned char>(bytes[i + 1]);
      text += static_cast<char16_t>(isBigEndian ? a << 8 | b : b << 8 | a);
    }
    return toUtf8(text);
  }
  if (bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);
  // Where texts of DOS end.
  bytes = bytes.substr(0, bytes.find('\x1A'));
  if (isUtf8(bytes)) return std::string(bytes);
  for (const char byte : bytes) text += ofWindows(byte);
  return toUtf8(text);
}

Flow::Run plainRun(std::string characters) {
  return {.characters = std::move(characters),
          .family = "sans-serif",
          .size = 12 * unitsPerPoint,
          .colour = colour::Colour::black()};
}

Result readPlainText(std::string_view file, Port& port) {
  Flow flow;
  const std::string text = textOf(file);
  std::string_view rest = text;
  // Runs at least once, so an empty file gives one empty paragraph, while a line end at the very
  // end adds none: "a\r\nb\n" gives two.
  do {
    const std::size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
    flow.paragraphs.push_back({.runs = {plainRun(std::string(rest.substr(0, end)))}});
    rest.remove_prefix(end);
    rest.remove_prefix(rest.starts_with("\r\n") ? 2 : rest.empty() ? 0 : 1);
  } while (!rest.empty());
  port.beginPage(sheet);
  port.flow(flow);
  port.endPage();
  return {};
}

Result readRtf(std::string_view file, Port& port) {
  // Asked before anything reaches the port, so a refused file leaves no page behind.
  if (!file.starts_with("{\\rtf")) return Result::failure(texts::importDamaged);
  RtfReader reader(file);
  port.beginPage(sheet);
  port.flow(reader.read());
  port.endPage();
  // Known only once read() has run.
  if (reader.hasLeftOut()) port.lost(Loss::besideWords);
  return {};
}

}  // namespace foreign
