// Guides from the place that the pointer has snapped to last, at right angles to the selected
// curve or touching it.

#include "application/snapping/CSnappingManager.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/snapping/CurveGuides.h"
#include "module/docview/WVGDoc.h"
#include "module/guides/GuideCommands.h"
#include "names/commands.h"
#include "names/texts/rulers.h"
#include "tools/base/Creation.h"

namespace {

// Adds a dynamic guide through the last snap point, in a direction worked out from the selected
// nodes. One handler serves both commands and tells them apart by the command it is given. Without
// a snap point it does nothing, and without a direction it reports a failure and adds no guide.
// The transient objects are updated last, once the guide is there.
void addGuide(WVGView& view, UINT command) {
  CSnappingManager& snapping = view.GetSnappingMgr();
  const WVGDoc& document = *view.GetDocument();
  const auto from = snapping.GetLastSnapPoint();
  if (!from) return;
  const document::Version& version = document.version();
  const std::vector<document::NodeId> selected = document.selection().ids();
  const auto way = command == cmd::tangentGuide
                       ? document::tangentWay(version, selected, *from)
                       : document::perpendicularWay(version, selected, *from, view.drawingPlane());
  if (!way) return tools::report(Result::failure(texts::guidesNoDirection));
  snapping.AddDynamicGuide(*from, *from + *way);
  view.GetTransientObjectMgr().UpdateObjects();
}

void update(WVGView& view, CCmdUI& ui) {
  // Checks that there is a point and a selection, not that a direction can be found; that shows
  // only when the command runs.
  ui.Enable(view.GetSnappingMgr().GetLastSnapPoint() && !view.GetDocument()->selection().isEmpty());
}

}  // namespace

void addCurveGuideCommands(ViewCommands& map) {
  for (const UINT command : {cmd::perpendicularGuide, cmd::tangentGuide}) {
    map.command(command, &addGuide).update(command, &update);
  }
}
