// The caret's ways, as commands that keys and macros can be given.

#include "application/text/OnscreenText.h"
#include "application/transient/CTransientObjectMgr.h"
#include "module/docview/WVGDoc.h"
#include "module/text/TextCommands.h"

namespace {

constexpr UINT first = 34753;
constexpr UINT last = 34792;
/// What a text calls the first of them.
constexpr int firstOfText = 43002;

void run(WVGView& view, UINT command) {
  OnscreenText* edited = OnscreenText::of(*view.GetDocument());
  if (!edited) return;
  edited->change(
      [&](TEXT& text) { return text.RunEditCommand(int(command - first) + firstOfText); });
  view.GetTransientObjectMgr().UpdateObjects();
}

void update(WVGView& view, CCmdUI& ui) {
  ui.Enable(OnscreenText::of(*view.GetDocument()) != nullptr);
}

}  // namespace

void addTextEditCommands(ViewCommands& map) {
  map.commands(first, last, &run).updates(first, last, &update);
}
