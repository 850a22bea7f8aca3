/*
 * Takes the chosen character out of its font, either as a curve in the drawing or as a letter in
 * the text being edited. For a curve, GetSymbolOutline gives a shape around (0, 0), and
 * CreateSymbolCurve moves it to its place, adds it, projects it onto the drawing plane and, if
 * wanted, repeats it over the page. TypeSymbolIntoText needs no outline: it switches the family
 * for one character and then switches back.
 */
#include "module/characters/SymbolCurve.h"

#include "application/text/OnscreenText.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Step.h"
#include "document/operations/Projection.h"
#include "document/operations/Tiling.h"
#include "document/preferences/WPrefsApp.h"
#include "fonts/Library.h"
#include "module/characters/SymbolTiling.h"
#include "module/docview/WVGView.h"
#include "styles/WStyleList.h"
#include "tools/base/Creation.h"

namespace {

using document::Node;
using text::Field;
using text::Fields;

/// A letter looks like a letter, not like a shape.
Node curveOf(const document::Version& version, geometry::Path outline) {
  // Outline and fill come from the default style of artistic text.
  const WStyle& style = *version.data().styles->defaultOf(styles::Kind::artisticText);
  Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<const geometry::Path>(std::move(outline));
  node.outline = style.outline().GetRefCountOutline();
  node.fill = style.fill().GetRefCountFill();
  return node;
}

TXT_SetAttributes familyChange(const std::string& family) {
  TXT_SetAttributes change;
  for (text::Type& type : change.character.types) type.family = family;
  // Names the family as the one field that is set, for all scripts, so size and the other
  // attributes are left alone.
  change.set = Fields::ofAllScripts(Field::family);
  return change;
}

}  // namespace

geometry::Path GetSymbolOutline(const SYMBOLINFO& info) {
  if (!info.face || info.character() == 0) return {};
  const fonts::Outline& outline = info.face->outline(info.face->glyph(info.character()));
  const double scale = double(tools::preferences().GetSymbolSize()) / fonts::em;
  const RealPoint middle = outline.box.centre();
  geometry::Path path = outline.path;
  // Scales and moves the middle of the box to (0, 0). A box from 200 to 600 at scale 0.5 is
  // shifted by -200 and reaches from -100 to 100.
  path.transform({scale, 0, -middle.x * scale, 0, scale, -middle.y * scale});
  return path;
}

bool CreateSymbolCurve(WVGView& view, Point place, geometry::Path outline, bool isTiled) {
  // Fewer than two points make no line, as with the empty path for a space.
  if (outline.points.size() < 2) return false;
  WVGDoc& document = *view.GetDocument();
  const Node& page = *document.version().find(document.version().data().activePage);
  const Rect paper = page.details->page->area();
  // Tiling is dropped when the place lies off the page; a single curve is made there instead.
  isTiled = isTiled && paper.contains(place);
  const SymbolTileOptions tiles = SymbolTileOptions::ofUser();
  // The place that was pointed at gives way to the middle of the first tile, at the upper left.
  // With the corner at (0, 1000) and tiles of 200 by 100 that is (100, 950), since y grows upward.
  if (isTiled) place = {paper.left + tiles.across / 2, paper.top - tiles.up / 2};
  outline.transform(Matrix::translation(place.x, place.y));
  // Adding, projecting and tiling succeed or fail together, so a failure in a later one leaves no
  // lone curve behind.
  const Result made = document::allOrNothing(document, [&] {
    const auto layer = placeOfNewObjects(document.version());
    if (!layer) return layer.result();
    const auto added = document::addObjects(
        document, document::Operation::createObject, document::Selects::added,
        [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
          // The outline is moved into the node, so it is empty after this and must not be used
          // again below.
          return std::vector{draft.add(curveOf(draft.version(), std::move(outline)),
                                       document::Spot::frontOf(*layer))};
        });
    if (!added) return added.result();
    const CDrawingPlane& plane = view.GetDrawingPlane();
    const document::Subject curve(document, *added);
    // A plane that changes nothing needs no projection. It comes before the tiling, which
    // therefore starts from the projected curve.
    const Result laid =
        plane.IsIdentity() ? Result() : LogDistortProject(curve, plane, place).result();
    if (!laid || !isTiled) return laid;
    return LogSymbolClone(document, {.width = tiles.across,
                                     .height = tiles.up,
                                     .area = paper,
                                     .placement = tiles.isBrick ? IDrawSymbolCloneData::shifted
                                                                : IDrawSymbolCloneData::straight});
  });
  tools::report(made);
  return bool(made);
}

bool TypeSymbolIntoText(const WVGDoc& document, const SYMBOLINFO& info) {
  OnscreenText* const text = OnscreenText::of(document);
  if (!text || info.character() == 0) return false;
  text->settle();
  return text->change([&](TEXT& stream) {
    // Read before anything is typed, as typing changes both the selection and its attributes.
    const TXT_Attributes before = stream.GetSelectionAttributes();
    // Of letters that differ, the first one says how the next ones look.
    const int first = stream.GetSelection().begin;
    const std::string family =
        (before.has(Field::family) ? before : stream.story()->attributes({first, first}))
            .character.types[0]
            .family;
    // Text without a family of its own has the usual one.
    const std::string shown = family.empty() ? fonts::Library::installed().defaultFamily() : family;
    // Letters of several families count as different too, even if the first has the wanted one.
    const bool isOther = !before.has(Field::family) || shown != info.family;
    if (isOther) stream.SetTypingAttributes(familyChange(info.family));
    const bool isTyped = stream.Type(toUtf8(std::u32string(1, info.character())));
    // Restores family and not shown: text that had no family of its own goes back to having none.
    // This runs even if the typing failed, so the symbol's font does not stay behind.
    if (isOther) stream.SetTypingAttributes(familyChange(family));
    return isTyped;
  });
}
