#include "tools/base/StandardResponse.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"

namespace {

constexpr UINT deleteCommand = 33555;

/// The arrow keys' commands: left, right, up, down, each way by another distance.
constexpr UINT nudge = 34732;
constexpr UINT farNudge = 34737;
constexpr UINT slightNudge = 34741;

constexpr UINT pickTool = 39800;
UINT toolLeft = pickTool;

void switchTool() {
  const bool picks = SMGetActiveStateMachine() &&
                     SMGetActiveStateMachine()->GetBaseState()->GetStateID() == pickState;
  AfxGetMainWnd()->PostMessage(WM_COMMAND, picks ? toolLeft : pickTool);
}

}  // namespace

void noteToolLeft(UINT command) {
  if (command != pickTool) toolLeft = command;
}

std::optional<Point> nudgeOf(UINT command, const WPrefsDoc& preferences) {
  static constexpr Point ways[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
  const int distance = preferences.GetNudgeOffset();
  const auto by = [&](UINT first, int size) {
    const Point& way = ways[command - first];
    return Point{way.x * size, way.y * size};
  };
  if (command >= nudge && command < nudge + 4) return by(nudge, distance);
  if (command >= farNudge && command < farNudge + 4) {
    return by(farNudge, distance * preferences.GetSuperNudgeMultiple());
  }
  if (command >= slightNudge && command < slightNudge + 4) {
    return by(slightNudge, distance / preferences.GetMicroNudgeDivisor());
  }
  return std::nullopt;
}

void SMDelStandardResponse(CZozivorDoc& document) {
  if (document.TreeMgr()->NumSelected() > 0) tools::report(LogObjectDelete(document));
}

void SMStandardStateResponse(CZozivorView& view, UINT message, WPARAM wParam, LPARAM) {
  CZozivorDoc& document = *view.GetDocument();
  if (message == deleteCommand) return SMDelStandardResponse(document);
  if (message == WM_KEYDOWN && wParam.number() == VK_ESCAPE) document.TreeMgr()->ClearSel();
  if (message == WM_KEYDOWN && wParam.number() == VK_SPACE) switchTool();
  const std::optional<Point> way = nudgeOf(message, document.version().preferences());
  if (way && document.TreeMgr()->NumSelected() > 0) tools::report(LogDistortMove(document, *way));
}
