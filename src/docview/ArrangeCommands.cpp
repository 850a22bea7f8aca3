// Order, groups, locks, and where objects stand to each other.

#include "application/Status.h"
#include "document/PageTree.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Alignment.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WDrawingInfo.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

using Side = IDrawAlignDistributeData::Side;
using Target = IDrawAlignDistributeData::Target;

constexpr int pickTool = 1;

template <auto log>
void arrange(WVGDoc& document) {
  const Result allowed = CheckSelectedConnectorEnds(document);
  tools::report(allowed ? log(document) : allowed);
}

void group(WVGDoc& document) {
  const Result allowed = document::checkActiveLayer(document.version());
  tools::report(allowed ? LogGroup(document).result() : allowed);
}

// Locking.

/// No other tool has a use for what can't be changed.
void lock(WVGDoc& document) {
  if (SMGetCurrentStateID(SMGetActiveStateMachine()) != pickTool) restartBaseState();
  tools::report(LogObjectLock(document));
}

void unlockAll(WVGDoc& document) {
  const document::Nodes locked = selection::lockedObjects(document);
  const Result unlocked = LogObjectUnlock({document, locked});
  if (unlocked) selection::choose(document, locked);
  tools::report(unlocked);
}

void updateLockGuideline(WVGDoc& document, CCmdUI& ui) {
  const WNodeHandle first = document.TreeMgr()->FirstSelected(ELocking::ordinary);
  ui.Enable(first.GetPathType() == document::PathType::guideline);
}

void updateUnlock(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected(ELocking::locked) > 0);
}

void updateUnlockAll(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.GetDrawingStatistics().lockedObjects > 0);
}

// Aligning and distributing.

struct Alignment {
  UINT command;
  Side horizontal;
  Side vertical;
  Target target = Target::object;
};

constexpr Alignment alignments[] = {
    {33991, Side::second, Side::none},
    {33992, Side::none, Side::centre},
    {33993, Side::first, Side::none},
    {33994, Side::none, Side::first},
    {33995, Side::centre, Side::none},
    {33996, Side::none, Side::second},
    {33997, Side::centre, Side::none, Target::pageCentre},
    {33998, Side::none, Side::centre, Target::pageCentre},
    {33999, Side::centre, Side::centre, Target::pageCentre},
    {34036, Side::centre, Side::none, Target::pageCentre},
    {34037, Side::none, Side::centre, Target::pageCentre},
    {34038, Side::centre, Side::centre, Target::pageCentre},
};

constexpr Alignment distributions[] = {
    {34024, Side::second, Side::none}, {34025, Side::centre, Side::none},
    {34026, Side::first, Side::none},  {34027, Side::gaps, Side::none},
    {34028, Side::none, Side::first},  {34029, Side::none, Side::centre},
    {34030, Side::none, Side::second}, {34031, Side::none, Side::gaps},
};

template <const auto& table>
const Alignment& rowOf(UINT command) {
  return *std::ranges::find(table, command, &Alignment::command);
}

/// That the objects stand in line already is not worth a window.
void mention(const Result& result) {
  if (!result) StatusSetMessageText(result.reason());
}

void align(WVGDoc& document, UINT command) {
  const Alignment& row = rowOf<alignments>(command);
  IDrawAlignDistributeData data;
  data.isHorizontal = row.horizontal != Side::none;
  data.isVertical = row.vertical != Side::none;
  data.horizontal = row.horizontal;
  data.vertical = row.vertical;
  data.target = row.target;
  mention(LogAlign(document, data));
}

void distribute(WVGDoc& document, UINT command) {
  const Alignment& row = rowOf<distributions>(command);
  IDrawAlignDistributeData data;
  data.horizontal = row.horizontal;
  data.vertical = row.vertical;
  mention(LogDistribute(document, data));
}

}  // namespace

void addArrangeCommands(DocumentCommands& map) {
  map.command(33573, &arrange<LogArrangeToFront>)
      .command(33574, &arrange<LogArrangeToBack>)
      .command(33575, &arrange<LogArrangeForwardOne>)
      .command(33576, &arrange<LogArrangeBackOne>)
      .command(33579, &arrange<LogArrangeReverse>)
      .command(34219, &arrange<LogArrangeReverse>);
  map.command(33580, &group)
      .command(33581, &operate<LogUngroup>)
      .command(33582, &operate<LogUngroupAll>);

  map.command(33710, &lock)
      .update(33710, &updateWithObjects<1>)
      .command(35983, &lock)
      .update(35983, &updateLockGuideline)
      .command(33711, &operate<LogObjectUnlock>)
      .update(33711, &updateUnlock)
      .command(33712, &unlockAll)
      .update(33712, &updateUnlockAll);

  for (const Alignment& row : alignments) {
    map.command(row.command, &align);
    map.update(row.command,
               row.target == Target::object ? &updateWithObjects<2> : &updateWithObjects<1>);
  }
  for (const Alignment& row : distributions) {
    map.command(row.command, &distribute).update(row.command, &updateWithObjects<2>);
  }
}
