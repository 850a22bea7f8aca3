/*
 * Builds the templates: framed sheets in ISO and ANSI sizes, sheets for illustrations in three
 * views, and two pages for manuals. Each builder makes a Drafter, lets layersForParts() set up the
 * common layers first, adds its own layers and content, and stores what finish() returns in a
 * Sheet. Helpers draw on whichever layer was made last, so their order matters: titleBlock()
 * counts on the frame's layer still being current. Places are millimetres from the upper left
 * corner of the page.
 */
#include "Sheets.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "Drafter.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "names/texts/styles.h"

namespace samples {
namespace {

constexpr double inch = 25.4;
constexpr document::NodeFlags onAllPages{.isLockedItself = true, .master = true};
constexpr Lettering label{.size = 1.8, .alignment = text::Alignment::left, .colour = faintInk};

/// Each with a style, for what the user writes beside it.
constexpr Lettering entry(const char* style) {
  // The look defines the style when its name is first used on a sheet, so one name should go with
  // one look.
  return {.size = 2.5, .alignment = text::Alignment::left, .style = style};
}
constexpr Lettering heading(const char* style) {
  return {.size = 4, .isBold = true, .alignment = text::Alignment::left, .style = style};
}

// Edges in millimetres, either on the page or, for the cells of the title block, from that block's
// upper left corner.
struct Area {
  double left, top, right, bottom;
};

void layersForParts(Drafter& sheet) {
  // This has to come first: it renames the layer that is active at the start.
  sheet.firstLayer("Parts");
  sheet.layer("Centre lines", 0x5b636b);
  // Applies to the centre lines, as that layer is still the current one.
  sheet.layerStyle(loadString(texts::styleCentreLine));
  sheet.layer("Dimensions", 0x0b7285);
  sheet.layer("Callouts", ink);
}

/// With numbers and letters around it, by which places on the sheet are named.
void frame(Drafter& sheet, const Area& in) {
  constexpr double band = 5, usualZone = 50;
  const Area out{in.left - band, in.top - band, in.right + band, in.bottom + band};
  sheet.layer("Frame", faintInk, onAllPages);
  sheet.box(in.left, in.top, in.right, in.bottom, contour);
  sheet.box(out.left, out.top, out.right, out.bottom, edge);
  // An even number of zones puts a mark into the middle of each side.
  const auto zonesOf = [](double side) { return 2 * int(std::lround(side / usualZone / 2)); };
  const int columns = zonesOf(sheet.width()), rows = zonesOf(sheet.height());
  // The count comes from the whole sheet, but the zones share the inside of the frame: on A4
  // landscape six of them share 267 mm, 44.5 mm each.
  const double wide = (in.right - in.left) / columns, high = (in.bottom - in.top) / rows;
  for (int i = 0; i < columns; ++i) {
    const double x = in.left + i * wide;
    for (const double y : {out.top, in.bottom}) {
      // No mark at i = 0, where the corner is. The one in the middle is drawn heavier.
      if (i > 0) sheet.rule(x, y, x, y + band, 2 * i == columns ? contour : edge);
      sheet.letter(x + wide / 2, y + band / 2, std::to_string(i + 1), {.size = 2.5});
    }
  }
  // I and O could be taken for figures.
  constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUV";
  // The twenty letters must be enough for the highest sheet: A0 landscape, 841 mm high, has 16
  // rows.
  for (int i = 0; i < rows; ++i) {
    const double y = in.top + i * high;
    for (const double x : {out.left, in.right}) {
      if (i > 0) sheet.rule(x, y, x + band, y, 2 * i == rows ? contour : edge);
      sheet.letter(x + band / 2, y + high / 2, letters.substr(i, 1), {.size = 2.5});
    }
  }
}

/// Lines and labels go into the frame; what is filled in lies on layers that can be edited.
void titleBlock(Drafter& sheet, const Area& in, const std::string& size) {
  // The block is 180 by 30 mm in the lower right corner. On A4 portrait, with margins of 20 and 10
  // mm, it fills the frame's width exactly, so it can't grow wider without leaving that frame.
  const double left = in.right - 180, top = in.bottom - 30;
  // The sheet number has to stay the last cell, because it is filled in separately below.
  const struct {
    Area area;
    const char* name;
    std::string value;
  } cells[] = {
      {{0, 0, 50, 10}, "Drawn by", "Name"},          {{0, 10, 50, 20}, "Approved by", "Name"},
      {{0, 20, 50, 30}, "Owner", "Company"},         {{50, 0, 130, 20}, "Title", "Title"},
      {{50, 20, 110, 30}, "Material", "–"},          {{110, 20, 130, 30}, "Scale", "1 : 1"},
      {{130, 0, 180, 10}, "Drawing number", "0000"}, {{130, 10, 150, 20}, "Revision", "A"},
      {{150, 10, 180, 20}, "Date", "YYYY-MM-DD"},    {{130, 20, 150, 30}, "Size", size},
      {{150, 20, 180, 30}, "Sheet", "1 of 1"},
  };
  for (const auto& [area, name, value] : cells) {
    sheet.box(left + area.left, top + area.top, left + area.right, top + area.bottom, edge);
    sheet.letter(left + area.left + 1.5, top + area.top + 2.4, name, label);
  }
  // Drawn after the cells, so that the heavy border lies over their thinner edges.
  sheet.box(left, top, in.right, in.bottom, contour);
  const auto fillIn = [&](const auto& cell) {
    // Only the cell for the title is taller than 10 mm; it gets the large heading, set lower to
    // clear its label.
    const bool isTall = cell.area.bottom - cell.area.top > 10;
    sheet.letter(left + cell.area.left + 1.5, top + cell.area.top + (isTall ? 11 : 6.8), cell.value,
                 isTall ? heading("Drawing title") : entry("Title block"));
  };
  // Macros that fill it in find the same texts on sheets of all sizes, however many zones these
  // have.
  sheet.numberFrom(1000);
  // What is written there holds for all sheets of the drawing, but for their number.
  sheet.layer("Title block", faintInk, {.master = true});
  // All cells but the last go onto the master layer.
  std::ranges::for_each(std::span(cells).first(std::size(cells) - 1), fillIn);
  sheet.layer("Sheet number", faintInk);
  // The last cell is the sheet number. It gets a layer that isn't a master one, so that it can
  // differ from sheet to sheet.
  fillIn(std::end(cells)[-1]);
}

// The binding is the margin on the left; the other three sides share the same margin. The title
// block must follow the frame, whose layer takes its lines and labels.
document::Drawing framed(Drafter&& sheet, const std::string& size, double margin, double binding) {
  const Area in{binding, margin, sheet.width() - margin, sheet.height() - margin};
  layersForParts(sheet);
  frame(sheet, in);
  titleBlock(sheet, in, size);
  return sheet.finish();
}

Sheet iso(const std::string& size, int width, int height) {
  // The orientation follows from the sides alone, so A4 can be listed twice with its sides
  // swapped.
  return {"iso", size + (width > height ? " landscape" : " portrait"),
          std::to_string(width) + " × " + std::to_string(height) +
              " mm, with frame, zones and title block",
          framed(Drafter(width, height), size, 10, 20)};
}

Sheet ansi(const std::string& size, const std::string& inches, double width, double height) {
  // Only rulers, units and steps are in inches; the sheet itself is still drawn in millimetres.
  WPrefsDoc inInches;
  inInches.SetXRulerUnits(Unit::inch);
  inInches.SetYRulerUnits(Unit::inch);
  inInches.SetWorldPageUnits(Unit::inch);
  inInches.SetNudgeAndDuplicateUnits(Unit::inch);
  inInches.SetNudgeOffset(unitsPerInch / 16);
  inInches.SetXGridFreq(4);
  inInches.SetYGridFreq(4);
  // Half an inch on every side, with no wider edge for binding.
  return {"ansi", "ANSI " + size, inches + " inches, with frame, zones and title block",
          framed(Drafter(width * inch, height * inch, inInches), size, inch / 2, inch / 2)};
}

/// The axes of the ground rise by these degrees; a view from afar shortens them as it must then.
Sheet illustration(const std::string& name, int left, int right) {
  const double a = left * std::numbers::pi / 180, b = right * std::numbers::pi / 180;
  // Vertical lengths shrink by this factor: 30° and 30° give the square root of 2/3, about 0.816.
  // Both angles must be above 0° and their sum below 90°, or there is no such view.
  const double upright = std::sqrt(1 - std::tan(a) * std::tan(b));
  // How far the object is turned about its upright axis. Equal angles give 45°, and then both axes
  // of the ground are shortened alike; 15° and 45° give about 27.4°, with scales of about 0.92 and
  // 0.65.
  const double turn = std::atan(std::sqrt(std::tan(a) / std::tan(b)));
  WPrefsDoc preferences;
  preferences.SetGridVisible(true);
  preferences.SetDrawingPlane(int(EDrawingPlane::xz));
  Drafter sheet(297, 210, preferences);
  // Angles are counted from 0° up to 360°, so an axis leaning 30° down to the right is at 330° and
  // its partner at 210°.
  sheet.draft().data().drawingProfile =
      CDrawingProfile({.xAxis = (360 - left) * angleUnitsPerDegree,
                       .zAxis = (180 + right) * angleUnitsPerDegree,
                       .xScale = std::cos(turn) / std::cos(a),
                       .yScale = upright,
                       .zScale = std::sin(turn) / std::cos(b),
                       .name = name});
  layersForParts(sheet);
  sheet.layer("Caption", faintInk);
  sheet.rule(15, 190, 282, 190, edge);
  sheet.letter(
      15, 196, "Figure 1",
      {.size = 2.8, .isBold = true, .alignment = text::Alignment::left, .style = "Figure number"});
  sheet.letter(36, 196, name + " view",
               {.size = 2.8, .alignment = text::Alignment::left, .style = "Caption"});
  return {"illustrations", name,
          "A4 with layers for parts, dimensions and callouts; axes at " + std::to_string(left) +
              "° and " + std::to_string(right) + "°",
          sheet.finish()};
}

// Leaves the layer "Page" current, so what the caller draws next lands there.
void beginPageOfManual(Drafter& sheet, const char* title) {
  layersForParts(sheet);
  sheet.layer("Page", faintInk);
  sheet.letter(15, 18, title, heading("Page title"));
  sheet.rule(15, 24, 195, 24, contour);
}

Sheet steps() {
  Drafter sheet(210, 297);
  beginPageOfManual(sheet, "Assembly");
  for (int step = 0; step < 6; ++step) {
    // Two columns and three rows, worked out from left to right: step 3 (the fourth) gives 3 % 2 *
    // 93 = 93 and 3 / 2 * 86 = 86, so its box begins at (108, 116). Boxes are 87 by 80, which
    // leaves gaps of 6 mm.
    const double left = 15 + step % 2 * 93, top = 30 + step / 2 * 86;
    sheet.group("Step " + std::to_string(step + 1), [&] {
      sheet.box(left, top, left + 87, top + 80, edge);
      sheet.letter(left + 4, top + 6, std::to_string(step + 1), heading("Step number"));
      sheet.letter(left + 4, top + 75, "What is done in this step", entry("Step text"));
    });
  }
  // No text here uses this style; it is only made available to the user.
  sheet.textStyle(styles::Kind::paragraphText, entry("Instructions"));
  return {"manuals", "Assembly steps", "A4 with six numbered steps", sheet.finish()};
}

Sheet partsList() {
  constexpr double top = 194, row = 8;
  // Counts the heading too, so ten rows remain for parts. The table ends at 194 + 11 × 8 = 282, 15
  // mm above the lower edge.
  constexpr int rows = 11;
  constexpr std::pair<double, const char*> columns[] = {
      {15, "Item"}, {31, "Part number"}, {71, "Description"}, {171, "Quantity"}};
  Drafter sheet(210, 297);
  beginPageOfManual(sheet, "Spare parts");
  // A macro knows it by this name.
  sheet.group("Table for parts", [&] {
    sheet.box(15, top, 195, top + rows * row, edge);
    for (const auto& [x, name] : columns) {
      // The first column needs no rule, as the box already has its left side there.
      if (x > 15) sheet.rule(x, top, x, top + rows * row);
      sheet.letter(x + 2, top + row / 2, name,
                   {.size = 2.5,
                    .isBold = true,
                    .alignment = text::Alignment::left,
                    .style = "List heading"});
    }
    // Starts at 1 because row 0 is the heading; the rule below that is heavier. The half added to
    // i centres each number in its row.
    for (int i = 1; i < rows; ++i) {
      sheet.rule(15, top + i * row, 195, top + i * row, i == 1 ? edge : thin);
      sheet.letter(17, top + (i + 0.5) * row, std::to_string(i), entry("List entry"));
    }
  });
  return {"manuals", "Spare parts", "A4 with room for an exploded view above the list of its parts",
          sheet.finish()};
}

}  // namespace

std::vector<Sheet> sheets() {
  return {iso("A4", 210, 297),
          iso("A4", 297, 210),
          iso("A3", 420, 297),
          iso("A2", 594, 420),
          iso("A1", 841, 594),
          iso("A0", 1189, 841),
          ansi("A", "11 × 8.5", 11, 8.5),
          ansi("B", "17 × 11", 17, 11),
          ansi("C", "22 × 17", 22, 17),
          ansi("D", "34 × 22", 34, 22),
          illustration("Isometric", 30, 30),
          illustration("Dimetric", 15, 15),
          illustration("Trimetric", 15, 45),
          steps(),
          partsList()};
}

}  // namespace samples
