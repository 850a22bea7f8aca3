/*
 * Writes a flow of paragraphs as RTF. The body is made first, because its runs name fonts and
 * colours by their place in tables that grow meanwhile; the file is then put together with the
 * finished tables in front, where readers expect them. Lengths go out in twips, sizes of letters
 * in half points.
 */
#include "filters/foreign/RtfWriter.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"

namespace foreign {

namespace {

constexpr double unitsPerTwip = unitsPerInch / 1440.0;

/// The place of a value in a table that grows by it.
template <class Value>
int placeIn(std::vector<Value>& table, const Value& value) {
  // Entries are never moved or removed, so numbers already written stay right: families A, B, A
  // give 0, 1, 0.
  const auto found = std::ranges::find(table, value);
  if (found != table.end()) return static_cast<int>(found - table.begin());
  table.push_back(value);
  return static_cast<int>(table.size()) - 1;
}

std::string escaped(std::string_view text) {
  std::string result;
  for (const char16_t unit : toUtf16(text)) {
    if (unit == '\\' || unit == '{' || unit == '}') {
      result += '\\';
      result += static_cast<char>(unit);
    } else if (unit == '\t') {
      result += "\\tab ";
    } else if (unit == '\n') {
      result += "\\line ";
    } else if (unit == '\f') {
      result += "\\page ";
    } else if (unit < 128) {
      result += static_cast<char>(unit);
    } else {
      // Some programs miss the next letter where a plain sign stands for those who know no Unicode.
      result += "\\u" + std::to_string(static_cast<std::int16_t>(unit)) + "\\'3f";
    }
  }
  return result;
}

}  // namespace

std::string rtfOf(const Flow& flow, const colour::Conversion& colours) {
  std::vector<std::string> fonts;
  std::vector<colour::Rgb> shades{{}};
  std::string body;
  const auto length = [](double units) {
    return std::to_string(std::lround(units / unitsPerTwip));
  };
  for (const Flow::Paragraph& paragraph : flow.paragraphs) {
    constexpr const char* alignments[] = {"\\ql", "\\qc", "\\qr", "\\qj"};
    // \pard drops all settings of the paragraph before, tabs included.
    body += "\\pard" + std::string(paragraph.runsLeft ? "\\rtlpar" : "") +
            std::string(alignments[static_cast<int>(paragraph.alignment)]) + "\\li" +
            length(paragraph.left) + "\\ri" + length(paragraph.right) + "\\fi" +
            length(paragraph.first) + "\\sb" + length(paragraph.before) + "\\sa" +
            length(paragraph.after);
    // 240 stands for single spacing, so 1.5 gives \sl360. Below zero it is a fixed height, in
    // sizes of the first run, which must exist: -1.2 at 10 points gives \sl-240, where the minus
    // means "exactly".
    const long lines = std::lround(paragraph.lines * 240);
    if (lines < 0) {
      body += "\\sl" + length(paragraph.lines * paragraph.runs.front().size) + "\\slmult0";
    } else if (lines != 240) {
      body += "\\sl" + std::to_string(lines) + "\\slmult1";
    }
    for (const Flow::Tab& tab : paragraph.tabs) {
      // In the order of the enum. Kind and leader only apply to the \tx that follows them, so they
      // come first.
      constexpr const char* kinds[] = {"", "\\tqr", "\\tqc", "\\tqdec"};
      body += kinds[static_cast<int>(tab.alignment)];
      if (tab.leader != 0)
        body += tab.leader == '-' ? "\\tlhyph" : tab.leader == '_' ? "\\tlul" : "\\tldot";
      body += "\\tx" + length(tab.place);
    }
    body += '\n';
    for (const Flow::Run& run : paragraph.runs) {
      // The braces keep these settings to this run. There are 144 half points to an inch, so 10.5
      // points give \fs21.
      body += "{\\f" + std::to_string(placeIn(fonts, run.family)) + "\\fs" +
              std::to_string(std::lround(run.size * 144 / unitsPerInch)) + "\\cf" +
              std::to_string(placeIn(shades, colours.rgb(run.colour)));
      if (run.style.weight >= 600) body += "\\b";
      if (run.style.italic) body += "\\i";
      if (run.isUnderlined) body += "\\ul";
      if (run.isStruckOut) body += "\\strike";
      if (run.isInSmallCapitals) body += "\\scaps";
      if (run.elevation != 0) body += run.elevation > 0 ? "\\super" : "\\sub";
      // The direction is in the word and the number has no sign: 3 points down give \dn6.
      if (const long rise = std::lround(run.rise * 144 / unitsPerInch); rise != 0)
        body += (rise > 0 ? "\\up" : "\\dn") + std::to_string(std::abs(rise));
      // The blank ends the last control word. Without it, the text "2" behind \cf1 would be read
      // as \cf12.
      body += ' ' + escaped(run.characters) + '}';
    }
    body += "\\par\n";
  }
  std::string file = "{\\rtf1\\ansi\\ansicpg1252\\uc1\\deff0\n{\\fonttbl";
  for (std::size_t i = 0; i < fonts.size(); ++i) {
    file += "{\\f" + std::to_string(i) + ' ' + escaped(fonts[i]) + ";}";
  }
  file += "}\n{\\colortbl";
  for (const colour::Rgb c : shades) {
    file += "\\red" + std::to_string(c.red) + "\\green" + std::to_string(c.green) + "\\blue" +
            std::to_string(c.blue) + ';';
  }
  return file + "}\n" + body + "}\n";
}

}  // namespace foreign
