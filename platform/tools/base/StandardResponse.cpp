#include "tools/base/StandardResponse.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"

namespace {

constexpr UINT deleteCommand = 33555;

/// How far an arrow key moves what is selected: a tenth of it with Control, ten times with Shift.
constexpr std::int32_t nudge = unitsPerMillimetre;

void nudgeSelection(CZozivorDoc& document, int x, int y) {
  const std::int32_t distance = isKeyDown(VK_CONTROL) ? nudge / 10
                                : isKeyDown(VK_SHIFT) ? nudge * 10
                                                      : nudge;
  if (document.TreeMgr()->NumSelected() > 0) {
    tools::report(LogDistortMove(document, {x * distance, y * distance}));
  }
}

}  // namespace

void SMDelStandardResponse(CZozivorDoc& document) {
  if (document.TreeMgr()->NumSelected() > 0) tools::report(LogObjectDelete(document));
}

void SMStandardStateResponse(CZozivorView& view, UINT message, WPARAM wParam, LPARAM) {
  CZozivorDoc& document = *view.GetDocument();
  if (message == deleteCommand) return SMDelStandardResponse(document);
  if (message != WM_KEYDOWN) return;
  switch (wParam.number()) {
    case VK_ESCAPE:
      return document.TreeMgr()->ClearSel();
    case VK_LEFT:
      return nudgeSelection(document, -1, 0);
    case VK_RIGHT:
      return nudgeSelection(document, 1, 0);
    case VK_UP:
      return nudgeSelection(document, 0, 1);
    case VK_DOWN:
      return nudgeSelection(document, 0, -1);
    default:
      break;
  }
}
