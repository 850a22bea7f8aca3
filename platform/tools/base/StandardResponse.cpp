/*
 * Answers input that a tool passes on: Escape, the space bar, deletion and the arrow keys'
 * commands. SMStandardStateResponse() tries these in turn and has nudgeOf() turn a command into an
 * offset before the selection is moved. Nothing is kept between calls: selection, preferences and
 * active state machine are looked up anew. leavesHandAlone() stands apart and just classifies a
 * command.
 */
#include "tools/base/StandardResponse.h"

#include <algorithm>
#include <utility>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"

namespace {

/// The space bar goes to the pick tool, and from there back to the tool that was left last.
void switchTool() {
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  if (machine && machine->GetBaseState()->GetStateID() == pickState) {
    tools::report(machine->ActivateBaseState());
  } else {
    // Posted, not sent, so the command is handled after this key press has been dealt with.
    // Without an active machine the space bar ends up here too.
    AfxGetMainWnd()->PostMessage(WM_COMMAND, cmd::pickTool);
  }
}

}  // namespace

std::optional<Point> nudgeOf(UINT command, const WPrefsDoc& preferences) {
  if (command < cmd::nudgeLeft || command > cmd::nudgeDownSlightly) return std::nullopt;
  // Of the arrow keys' commands, which go each way by three distances.
  static constexpr Point ways[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
  const int distance = preferences.GetNudgeOffset();
  // Each distance has four consecutive ids in the order of `ways`, so the offset from `first`
  // picks the direction: with a distance of 100, nudgeLeft + 1 gives {100, 0}.
  const auto by = [&](UINT first, int size) {
    const Point& way = ways[command - first];
    return Point{way.x * size, way.y * size};
  };
  if (command >= cmd::nudgeLeft && command <= cmd::nudgeDown) return by(cmd::nudgeLeft, distance);
  if (command >= cmd::nudgeLeftFar && command <= cmd::nudgeDownFar) {
    return by(cmd::nudgeLeftFar, toUnit(double(distance) * preferences.GetSuperNudgeMultiple()));
  }
  if (command >= cmd::nudgeLeftSlightly && command <= cmd::nudgeDownSlightly) {
    // `size` is whole, so a fraction is dropped: 25 divided by 10 moves by 2.
    return by(cmd::nudgeLeftSlightly, distance / preferences.GetMicroNudgeDivisor());
  }
  // Reached by ids that lie between the three blocks.
  return std::nullopt;
}

void SMDelStandardResponse(CZozivorDoc& document) {
  if (document.TreeMgr()->NumSelected() > 0) tools::report(LogObjectDelete(document));
}

// `message` holds either a window message or a command id. Deletion returns at once, while the
// keys run on to nudgeOf().
void SMStandardStateResponse(CZozivorView& view, UINT message, WPARAM wParam, LPARAM) {
  CZozivorDoc& document = *view.GetDocument();
  if (message == cmd::deleteSelection) return SMDelStandardResponse(document);
  if (message == WM_KEYDOWN && wParam.number() == VK_ESCAPE) document.TreeMgr()->ClearSel();
  if (message == WM_KEYDOWN && wParam.number() == VK_SPACE) switchTool();
  const std::optional<Point> way = nudgeOf(message, document.version().preferences());
  if (way && document.TreeMgr()->NumSelected() > 0) tools::report(LogDistortMove(document, *way));
}

// Both ends of a range count, so a single command is listed as its own first and last. A command
// missing from the table gives false.
bool tools::leavesHandAlone(UINT command) {
  // They only change what the view shows, or what the pointer snaps to. Undo takes back a drag.
  constexpr std::pair<UINT, UINT> ranges[] = {{cmd::scrollLeft, cmd::scrollRightAndDown},
                                              {cmd::snapToGrid, cmd::snapToObjects},
                                              {cmd::showGrid, cmd::showPrintableArea},
                                              {cmd::snapping, cmd::snapping},
                                              {cmd::dynamicGuides, cmd::dynamicGuides},
                                              {cmd::actualSize, cmd::actualSize},
                                              {cmd::perpendicularGuide, cmd::tangentGuide},
                                              {cmd::firstSnapKey, cmd::lastSnapKey},
                                              {cmd::undo, cmd::undo},
                                              {cmd::undoSteps, cmd::undoSteps}};
  return std::ranges::any_of(ranges, [command](const auto& range) {
    return command >= range.first && command <= range.second;
  });
}
