/*
 * Moves framed texts to a layer for web pages, or back to the layer on which the user works. For
 * the web, the layer comes first, then the texts are changed, and then the frames move one by one;
 * the first failure ends the run and is handed to allOrNothing.
 */
#include "document/operations/text/WebCompatible.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/WebObjects.h"
#include "document/operations/text/TextLog.h"
#include "names/texts/writing.h"

namespace {

using document::Node;
using document::Version;

// Gives the node of the active layer that belongs to this page, or the active layer itself when
// none does. There must be an active layer.
const Node* activeLayerOn(const Version& version, const Node& page) {
  const Node* const active = version.find(version.data().activeLayer);
  for (const document::NodeId id : nodesOfLayer(version, *active)) {
    if (version.pageOf(*version.find(id)) == &page) return version.find(id);
  }
  return active;
}

/// One page after the other: each has its own node of a layer.
Result moveToLayers(ZAdadTransDoc& document, const document::Nodes& texts, bool isForWeb) {
  for (const WNodeHandle& text : texts) {
    for (WNodeHandle frame = firstFrameOf(text); frame; frame = nextFrameOf(frame)) {
      // Fetched again for each frame, since the move before it has changed the document.
      const Version& version = document.version();
      const Node& page = *version.pageOf(*version.find(frame.GetStaticID()));
      const Node* const layer = isForWeb ? webLayerOf(version, page) : activeLayerOn(version, page);
      // A page without a web layer leaves its frame in place, and this doesn't count as a failure.
      if (!layer) continue;
      const Result moved = LogLayerMoveTo({document, {frame}}, document.handle(*layer));
      if (!moved) return moved;
    }
  }
  return {};
}

}  // namespace

Result SetTextWebCompatible(ZAdadTransDoc& document, const document::Nodes& texts, bool isForWeb) {
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::webTextStep));
    if (!isForWeb) return moveToLayers(document, texts, false);
    const auto layer = LogLayerCreateHtml(document, loadString(texts::webTextLayer),
                                          colour::Colour::rgb(0, 112, 128));
    if (!layer) return layer.result();
    const Result made = LogTextMakeHtml({document, texts});
    return made ? moveToLayers(document, texts, true) : made;
  });
}
