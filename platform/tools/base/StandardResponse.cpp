#include "tools/base/StandardResponse.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/Log.h"
#include "windows/Keys.h"

void SMStandardStateResponse(CZozivorView& view, UINT message, WPARAM wParam, LPARAM) {
  if (message != WM_KEYDOWN) return;
  CZozivorDoc& document = *view.GetDocument();
  switch (wParam.number()) {
    case VK_ESCAPE:
      document.TreeMgr()->ClearSel();
      break;
    default:
      break;
  }
}
