#include "module/text/ZAdadTextCommands.h"

#include "application/text/TextPreferences.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Objects.h"
#include "document/operations/text/TextLog.h"
#include "module/text/WTextEditor.h"
#include "tools/base/Creation.h"

namespace {

Result commit(const TEXT_GLOBALUNDORECORD& before, bool isNew) {
  const WNodeHandle node = before.frame;
  ZAdadTransDoc& document = *node.GetDocument();
  TEXT& text = *TUSRGetTextStreamPtr(node);
  const bool isFree = text.LineBreaksAreCharacters();
  // Free text without letters could not be seen any more.
  const bool isGone = isFree && text.IsEmpty();
  if (isNew ? isGone : *text.story() == *before.story) {
    document.GetTransactionMgr()->TakeBackUnlogged();
    return {};
  }
  if (isGone) return LogObjectDelete({document, {node}});
  if (textPreferences().GetExpandShrinkTxtFrame()) TUSRAdjustFrameHeight(text.GetLastFrame());
  if (!isNew) return isFree ? LogArtisticTextEdit(before) : LogTextEdit(before);
  document.TreeMgr()->restore(document::Selection({node.GetStaticID()}));
  return LogObjectCreate({document, {node}});
}

}  // namespace

ZAdadTextCommands& ZAdadTextCommands::instance() {
  static ZAdadTextCommands commands;
  return commands;
}

bool ZAdadTextCommands::EditTextInDialog(WNodeHandle node, bool isNew) {
  const auto before = TUSRCreateUndoRecord(node);
  TEXT* const text = TUSRGetTextStreamPtr(node);
  if (isDialogOpen_ || !before || !text->BeginEdit(TEXT::EditState::byProgram)) return false;
  isDialogOpen_ = true;
  const int answer = WTextEditor(*text).DoModal();
  isDialogOpen_ = false;
  text->EndEdit();
  text->ClearUndoRecords();
  if (answer == IDOK) {
    tools::report(commit(*before, isNew));
  } else {
    node.GetDocument()->GetTransactionMgr()->TakeBackUnlogged();
  }
  return answer != -1;
}
