#include "module/technical/BoundaryPicking.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/operations/shapes/Boundary.h"
#include "module/docview/SelectionTests.h"
#include "module/states/ShapingPick.h"
#include "module/technical/ShapingOptions.h"
#include "names/commands.h"
#include "names/texts/technical.h"

namespace technical {

namespace {

/// Behind the side of a filled body, say, nobody would see the area.
bool isCovered(const document::Version& version, Point place) {
  const document::Node& page = *version.find(version.data().activePage);
  return std::ranges::any_of(objectsAt(version, page, place, 0), [&](const document::Node* object) {
    return covers(version, *object, place);
  });
}

Result outlineArea(WVGDoc& document, const document::Nodes& lines, const document::Nodes&,
                   Point place) {
  const ShapingOptions& options = shapingOptions();
  const bool isInFront = options.isBoundaryInFront || isCovered(document.version(), place);
  const auto made = LogBoundary({document, lines}, place, isInFront, options.deletesLines);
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
