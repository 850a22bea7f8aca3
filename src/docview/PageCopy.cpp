#include "module/docview/PageCopy.h"

#include "document/DocumentData.h"
#include "document/operations/Arranging.h"
#include "document/operations/Pages.h"
#include "module/docview/WVGDoc.h"

namespace {

using document::Node;
using document::Version;

/// Counted from 0.
int activePage(const Version& version) {
  const auto pages = version.pages();
  return int(std::ranges::find(pages, version.data().activePage, &Node::id) - pages.begin());
}

document::Nodes objectsOf(const WVGDoc& document, document::NodeId layer) {
  document::Nodes objects;
  const Version& version = document.version();
  version.forEachChild(*version.find(layer),
                       [&](const Node& object) { objects.push_back(document.handle(object)); });
  return objects;
}

std::vector<document::NodeId> layersOf(const Version& version, document::NodeId page) {
  std::vector<document::NodeId> layers;
  version.forEachChild(*version.find(page),
                       [&](const Node& layer) { layers.push_back(layer.id); });
  return layers;
}

/// Puts a copy of everything on the active page onto a new one behind it.
Result copyContents(WVGDoc& document) {
  const document::NodeId source = document.version().data().activePage;
  const document::PageData size = *document.version().find(source)->details->page;
  const auto made = LogPageCreate(document, {.page = activePage(document.version()) + 1,
                                             .width = size.width,
                                             .height = size.height,
                                             .paperType = size.paperType});
  if (!made) return made.result();
  const std::vector<document::NodeId> from = layersOf(document.version(), source);
  const std::vector<document::NodeId> to =
      layersOf(document.version(), made->front().GetStaticID());
  for (std::size_t i = 0; i < std::min(from.size(), to.size()); ++i) {
    const document::Nodes objects = objectsOf(document, from[i]);
    if (objects.empty()) continue;
    if (Result copied = LogPageCopyTo({document, objects}, document.handle(to[i])); !copied) {
      return copied;
    }
  }
  return {};
}

}  // namespace

Result copyPage(WVGDoc& document) {
  return copyPageTo(document, activePage(document.version()));
}

Result copyPageTo(WVGDoc& document, int place) {
  document.TreeMgr()->ClearSel();
  const int source = activePage(document.version());
  const WNodeHandle neighbour = document.handle(*document.version().pages()[place]);
  CTransactionMgr& history = *document.GetTransactionMgr();
  history.StartGroup();
  Result copied = copyContents(document);
  if (copied && place != source) {
    const WNodeHandle copy = document.handle(document.version().data().activePage);
    copied = LogPageMove(document, copy, neighbour, place < source);
  }
  history.EndGroup();
  return copied;
}
