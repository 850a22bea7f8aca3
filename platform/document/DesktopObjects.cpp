#include "document/DesktopObjects.h"

#include <vector>

#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/PageData.h"
#include "document/PageTree.h"

namespace document {

void sortDesktop(Draft& draft, NodeId page) {
  const Version version = draft.version();
  const Node* desktop = nullptr;
  version.forEachChild(version.masterPage(), [&](const Node& layer) {
    if (layer.pathType == PathType::desktopLayer) desktop = &layer;
  });
  if (page == masterPage || !desktop) return;
  const Rect paper = version.find(page)->details->page->area();
  std::vector<NodeId> beside;
  version.forEachChild(*version.find(page), [&](const Node& layer) {
    if (!isOrdinaryLayer(layer)) return;
    version.forEachChild(layer, [&](const Node& object) {
      const Rect& box = version.box(object);
      if (!box.isEmpty() && !box.touches(paper)) beside.push_back(object.id);
    });
  });
  std::vector<NodeId> onPaper;
  version.forEachChild(*desktop, [&](const Node& object) {
    if (version.box(object).touches(paper)) onPaper.push_back(object.id);
  });
  const NodeId layer = holderOf(*version.find(version.data().activeLayer));
  for (const NodeId id : beside) draft.move(id, Spot::frontOf(desktop->id));
  for (const NodeId id : onPaper) draft.move(id, Spot::frontOf(layer));
}

}  // namespace document
