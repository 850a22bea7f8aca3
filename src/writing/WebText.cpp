// Framed text that stays text on web pages: it has a simpler look, and a layer of its own.

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/WebObjects.h"
#include "document/operations/text/TextLog.h"
#include "module/writing/Writing.h"
#include "names/commands.h"
#include "names/texts/writing.h"
#include "tools/base/Creation.h"

namespace {

using document::Node;
using document::Version;

document::Nodes selectedThat(WVGDoc& document, bool (*suits)(WNodeHandle)) {
  document::Nodes found;
  for (const WNodeHandle& each : document.TreeMgr()->selectedNodes()) {
    if (suits(each)) found.push_back(each);
  }
  return found;
}

bool canBecome(WNodeHandle text) {
  return text.GetPathType() == document::PathType::paragraphText && !TUSRIsHTMLText(text) &&
         TUSRIsValidHTMLTextNode(text);
}

const Node* activeLayerOn(const Version& version, const Node& page) {
  const Node* const active = version.find(version.data().activeLayer);
  for (const document::NodeId id : nodesOfLayer(version, *active)) {
    if (version.pageOf(*version.find(id)) == &page) return version.find(id);
  }
  return active;
}

/// One page after the other: each has its own node of a layer.
Result moveToLayers(WVGDoc& document, const document::Nodes& texts, bool isForWeb) {
  for (const WNodeHandle& text : texts) {
    for (WNodeHandle frame = TUSRGetFirstTextFrame(text); frame;
         frame = TUSRGetNextTextFrame(frame)) {
      const Version& version = document.version();
      const Node& page = *version.pageOf(*version.find(frame.GetStaticID()));
      const Node* const layer = isForWeb ? webLayerOf(version, page) : activeLayerOn(version, page);
      if (!layer) continue;
      const Result moved = LogLayerMoveTo({document, {frame}}, document.handle(*layer));
      if (!moved) return moved;
    }
  }
  return {};
}

Result SetTextWebCompatible(WVGDoc& document, const document::Nodes& texts, bool isForWeb) {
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

void ToggleWebCompatibleText(WVGDoc& document) {
  const document::Nodes others = selectedThat(document, &canBecome);
  const document::Nodes texts = others.empty() ? selectedThat(document, &TUSRIsHTMLText) : others;
  if (!texts.empty()) tools::report(SetTextWebCompatible(document, texts, !others.empty()));
}

}  // namespace

void addWebTextCommand(DocumentCommands& map) {
  map.command(cmd::webCompatibleText, &ToggleWebCompatibleText)
      .update(cmd::webCompatibleText, [](WVGDoc& document, CCmdUI& ui) {
        const bool isAny = !selectedThat(document, &TUSRIsHTMLText).empty();
        const bool canBe = !selectedThat(document, &canBecome).empty();
        ui.Enable(isAny || canBe);
        ui.SetCheck(isAny && !canBe);
      });
}
