// The caret's ways, as commands that keys and macros can be given.

#include "application/text/OnscreenText.h"
#include "application/transient/CTransientObjectMgr.h"
#include "module/docview/WVGDoc.h"
#include "module/text/TextCommands.h"
#include "names/commands.h"

namespace {

void run(WVGView& view, UINT command) {
  OnscreenText* edited = OnscreenText::of(*view.GetDocument());
  if (!edited) return;
  edited->change([&](TEXT& text) {
    return text.RunEditCommand(int(command - cmd::firstTextEditing + cmd::firstCaretMove));
  });
  view.GetTransientObjectMgr().UpdateObjects();
}

void update(WVGView& view, CCmdUI& ui) {
  ui.Enable(OnscreenText::of(*view.GetDocument()) != nullptr);
}

}  // namespace

void addTextEditCommands(ViewCommands& map) {
  map.commands(cmd::firstTextEditing, cmd::lastTextEditing, &run)
      .updates(cmd::firstTextEditing, cmd::lastTextEditing, &update);
}
