#include "module/technical/BoundaryPicking.h"

#include "document/operations/shapes/Boundary.h"
#include "module/docview/SelectionTests.h"
#include "module/states/ShapingPick.h"
#include "module/technical/ShapingOptions.h"
#include "names/commands.h"
#include "names/texts/technical.h"

namespace technical {

namespace {

Result outlineArea(WVGDoc& document, const document::Nodes& lines, const document::Nodes&,
                   Point place) {
  const ShapingOptions& options = shapingOptions();
  const auto made =
      LogBoundary({document, lines}, place, options.isBoundaryInFront, options.deletesLines);
  // It lies below the lines, where nobody could click it to fill it.
  if (made) selection::choose(document, {*made});
  return made.result();
}

}  // namespace

void addBoundaryPick() {
  addShapingPick({.command = cmd::outlineClickedArea,
                  .prompt = texts::pickArea,
                  .cursor = Cursor::outlining,
                  .cursorForSeveral = Cursor::outlining,
                  .wantsPlace = true,
                  .run = &outlineArea});
}

}  // namespace technical
