// Framed text that stays text on web pages: it has a simpler look, and a layer of its own.

#include "document/KeyFrames.h"
#include "document/TUSR.h"
#include "document/operations/text/WebCompatible.h"
#include "module/writing/Writing.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

document::Nodes selectedThat(WVGDoc& document, bool (*suits)(WNodeHandle)) {
  document::Nodes found = document.handles(seenNow(document.version(), document.selection().ids()));
  std::erase_if(found, [&](const WNodeHandle& each) { return !suits(each); });
  return found;
}

bool canBecome(WNodeHandle text) {
  return text.GetPathType() == document::PathType::paragraphText && !isWebText(text) &&
         canBeWebText(text);
}

void ToggleWebCompatibleText(WVGDoc& document) {
  const document::Nodes others = selectedThat(document, &canBecome);
  const document::Nodes texts = others.empty() ? selectedThat(document, &isWebText) : others;
  if (!texts.empty()) tools::report(SetTextWebCompatible(document, texts, !others.empty()));
}

}  // namespace

void addWebTextCommand(DocumentCommands& map) {
  map.command(cmd::webCompatibleText, &ToggleWebCompatibleText)
      .update(cmd::webCompatibleText, [](WVGDoc& document, CCmdUI& ui) {
        const bool isAny = !selectedThat(document, &isWebText).empty();
        const bool canBe = !selectedThat(document, &canBecome).empty();
        ui.Enable(isAny || canBe);
        ui.SetCheck(isAny && !canBe);
      });
}
