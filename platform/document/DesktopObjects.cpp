#include "document/DesktopObjects.h"

#include <vector>

#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/LayerData.h"
#include "document/PageData.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/operations/shapes/Ties.h"

namespace document {
namespace {

/// What the user has hidden or locked stays so, and what he sees stays in sight.
bool isInUse(const Node& layer) {
  return layer.flags.visible && !layer.flags.locked;
}

/// Whether any part of an object, of its effects or of what it is tied to lies on the paper; they
/// stay together.
bool isOn(const Version& version, const Node& object, const Rect& paper) {
  if (version.box(object).touches(paper)) return true;
  Rect whole;
  for (const NodeId id : nodesMeant(version, {object.id}, {}, Partners::together))
    whole.include(version.box(*version.find(id)));
  for (const Link& link : object.details ? object.details->links.to : std::vector<Link>())
    if (version.find(link.node) && isTie(object, link))
      whole.include(version.box(*version.find(link.node)));
  return whole.touches(paper);
}

/// The active layer if it can take what lies on the paper, or else the nearest one that can.
const Node* layerForPaper(const Version& version, const Node& page) {
  const Node& active = *version.find(version.data().activeLayer);
  const Node* nearest = nullptr;
  version.forEachChild(page, [&](const Node& layer) {
    if (!isOrdinaryLayer(layer) || !isInUse(layer)) return;
    if (!nearest || layer.place <= active.place) nearest = &layer;
  });
  return nearest;
}

}  // namespace

void sortDesktop(Draft& draft, NodeId page) {
  const Version version = draft.version();
  const Node& sheet = *version.find(page);
  const Node* const layerOfDesktop = helpLayer(version, sheet, PathType::desktopLayer);
  if (!layerOfDesktop || !isInUse(*layerOfDesktop)) return;
  const NodeId desktop = holderOf(*layerOfDesktop);
  const Rect paper = sheet.details->page->area();
  std::vector<NodeId> beside;
  version.forEachChild(sheet, [&](const Node& layer) {
    if (!isOrdinaryLayer(layer) || !isInUse(layer)) return;
    version.forEachChild(layer, [&](const Node& object) {
      if (!version.box(object).isEmpty() && !isOn(version, object, paper))
        beside.push_back(object.id);
    });
  });
  if (const Node* const layer = layerForPaper(version, sheet)) {
    version.forEachChild(*version.find(desktop), [&](const Node& object) {
      if (isOn(version, object, paper)) draft.move(object.id, Spot::frontOf(holderOf(*layer)));
    });
  }
  for (const NodeId id : beside) draft.move(id, Spot::frontOf(desktop));
}

}  // namespace document
