#include "document/Dressing.h"

#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "styles/WStyleList.h"

namespace document {

namespace {

const Node* layerDrawnOn(const Version& version) {
  return version.layerOf(*version.find(placeInUse(version)));
}

}  // namespace

WStylePtr styleOfNew(const Version& version, const Node* layer) {
  const WStyleList& all = *version.data().styles;
  if (!layer) layer = layerDrawnOn(version);
  const bool hasOwn = layer && layer->details && !layer->details->style.empty();
  const WStylePtr own = hasOwn ? all.GetStyle(layer->details->style) : nullptr;
  return own && own->kind() == styles::Kind::graphic ? own : all.defaultOf(styles::Kind::graphic);
}

void leaveStyleOfLayer(Draft& draft) {
  const Node* const layer = layerDrawnOn(draft.version());
  if (!layer || !layer->details || layer->details->style.empty()) return;
  for (const NodeId id : nodesOfLayer(draft.version(), *layer))
    draft.changeDetails(id, [](Details& details) { details.style.clear(); });
}

void dress(Node& node, const Version& version, const Node* layer) {
  const WStylePtr style = styleOfNew(version, layer);
  if (!style->IsDefault() && !node.outline) {
    auto details =
        node.details ? std::make_shared<Details>(*node.details) : std::make_shared<Details>();
    details->style = style->GetName();
    node.details = std::move(details);
  }
  if (!node.outline) node.outline = style->outline().GetRefCountOutline();
  const WFillHandle fill = version.data().styles->defaultOf(styles::Kind::graphic)->fill();
  if (!node.fill && !fill.GetCGEFill().isNone()) node.fill = fill.GetRefCountFill();
}

}  // namespace document
