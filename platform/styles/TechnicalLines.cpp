/*
 * Adds five graphic styles, each made of one outline, to a list. Their widths are given in
 * millimetres and converted to the program's units.
 */
#include "styles/TechnicalLines.h"

#include "base/Strings.h"
#include "names/texts/styles.h"
#include "styles/WStyleList.h"

void addTechnicalLines(WStyleList& styles) {
  struct Line {
    TextId name;
    double width;
    fills::DashPattern dashes;
  };
  // Dashes are as long as ISO 128 wants them for their width.
  const Line lines[] = {{texts::styleVisibleOutline, 0.7, {}},
                        {texts::styleVisibleEdge, 0.35, {}},
                        {texts::styleHiddenEdge, 0.35, {12, 3}},
                        {texts::styleCentreLine, 0.18, {24, 3, 1, 3}},
                        {texts::styleDimensionLine, 0.18, {}}};
  for (const Line& line : lines) {
    fills::Outline outline(toUnit(line.width * unitsPerMillimetre));
    outline.dashes = line.dashes;
    // Without a pattern the outline stays of the kind that a new one has.
    if (!line.dashes.isEmpty()) outline.kind = fills::OutlineKind::dashed;
    TXT_Attributes look;
    look.character.outline = std::make_shared<const fills::Outline>(std::move(outline));
    // With only the outline set, objects that take the style keep their fill.
    look.set = {text::Field::outline};
    (void)styles.add(styles::Kind::graphic, loadString(line.name), look);
  }
}
