#include "module/history/Steps.h"

#include "document/UnderWay.h"
#include "module/app/News.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"

void GoInHistory(int steps) {
  const News::Pause toldOnce;
  const UINT command = steps > 0 ? cmd::undo : cmd::redo;
  for (int left = std::abs(steps); left > 0; --left) {
    WVGDoc* const document = GetActiveVGDoc();
    if (!document) return;
    // Who chooses a step means that, and not what he has begun.
    while (steps > 0 && document::takeBackLast(*document)) {
    }
    const std::size_t before = document->GetTransactionMgr()->GetNumUndos();
    AfxGetMainWnd()->SendMessage(WM_COMMAND, command);
    // One that fails has told why.
    if (document->GetTransactionMgr()->GetNumUndos() == before) return;
  }
}
