// The state in which the user clicks what the selected objects are to be welded or intersected
// with, or cut from. With Shift he clicks several, and lets go of the key when these are all.
#pragma once

#include "base/TextId.h"
#include "module/docview/DocumentCommands.h"
#include "windows/CWnd.h"

struct ShapingPick {
  /// Starts the state, and tells whether the selection is one to shape with.
  UINT command;
  TextId prompt;
  Cursor cursor;
  Cursor cursorForSeveral;
  /// The click means a place of the drawing: there are no targets then.
  bool wantsPlace = false;
  Result (*run)(WVGDoc& document, const document::Nodes& sources, const document::Nodes& targets,
                Point place);
};

void addShapingPicks(DocumentCommands& map);
/// One of a feature, from its install().
void addShapingPick(const ShapingPick& pick);
/// The user has turned to another of them: what waits for a click is left, unless it is this one.
void endShapingPickBut(UINT command);
/// Once, before any view is made.
void initializeShapingPick();
