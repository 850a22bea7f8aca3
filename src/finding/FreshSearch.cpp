// What a new search begins with: the settings of tools and the look of new texts.

#include "application/text/TextPreferences.h"
#include "document/DocumentData.h"
#include "document/preferences/WPrefsApp.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/CFindInfo.h"
#include "module/selection/text/TextAttributes.h"
#include "styles/WStyleList.h"
#include "tools/base/Creation.h"

using namespace finding;

namespace {

// Fills in values and a unit but switches no condition on. The letters for Latin script stand for
// the whole style.
void setType(LetterTest& test, const WVGDoc& document, styles::Kind kind) {
  const text::Type type =
      GetAttributesOfNewText(document, kind).character.type(text::ScriptGroup::latin);
  test.family.value = type.family;
  test.size.value = type.size;
  test.size.unit = textPreferences().GetDefaultTextUnit();
}

}  // namespace

// The values are suggestions: no condition is switched on here, so they show in the dialogs
// without narrowing the search. Without a document, the units, the outline width and the type keep
// their defaults.
CFindInfo CFindInfo::fresh(const WVGDoc* document) {
  CFindInfo info;
  const WPrefsApp& wanted = tools::preferences();
  // Equal angles mean a whole ellipse, so the shape is left alone: 90 to 90 is whole, 0 to 90 is a
  // pie or an arc.
  if (wanted.GetEllipseStart() != wanted.GetEllipseEnd())
    info.ellipse.shape.value =
        wanted.GetEllipseIsPie() ? EllipseTest::Shape::pie : EllipseTest::Shape::arc;
  info.ellipse.start = wanted.GetEllipseStart();
  info.ellipse.end = wanted.GetEllipseEnd();
  info.polygon.corners.value = wanted.GetPolygonCorners();
  // A step of 1 joins neighbouring corners; with a larger one the lines pass over corners and make
  // a star.
  if (wanted.GetPolygonStep() > 1) info.polygon.shape.value = PolygonTest::Shape::star;
  info.linearDimension.style.value = wanted.GetDimensUnitsStyleIdx();
  info.linearDimension.precision.value = wanted.GetDimensPrecisionIdx();
  info.angularDimension.precision.value = wanted.GetADimPrecisionIdx();
  // Both kinds of dimension share one prefix and one suffix, though each has its own precision.
  for (auto* prefix : {&info.linearDimension.prefix, &info.angularDimension.prefix})
    prefix->value = wanted.GetDimensPrefix();
  for (auto* suffix : {&info.linearDimension.suffix, &info.angularDimension.suffix})
    suffix->value = wanted.GetDimensSuffix();
  if (document) {
    const WPrefsDoc& shown = document->version().preferences();
    // Heights too are given the unit of the horizontal ruler.
    for (SizeTest* size : {&info.rectangle.size, &info.ellipse.size, &info.polygon.size})
      size->width.unit = size->height.unit = shown.GetXRulerUnits();
    info.linearDimension.distance.unit = info.contour.offset.unit = shown.GetXRulerUnits();
    info.outline.width.unit = shown.GetOutlineThicknessUnits();
    info.outline.width.value =
        document->version().data().styles->defaultOf(styles::Kind::graphic)->outline().GetWidth();
    setType(info.artisticText, *document, styles::Kind::artisticText);
    // Text on a path begins with the look of artistic text.
    setType(info.textOnPath, *document, styles::Kind::artisticText);
    setType(info.paragraphText, *document, styles::Kind::paragraphText);
  }
  return info;
}
