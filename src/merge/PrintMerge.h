// The print merge of a drawing: its data, its commands, and the fields that the user places.
#pragma once

#include <optional>

#include "module/docview/DocumentCommands.h"
#include "module/merge/CMergeData.h"

class WCmnUI_FrameWrkMgr;

namespace merge {

/// Lives as long as the drawing is open, and is no step of its history.
struct PrintMergeContext {
  /// Nothing until the user has set it up.
  std::optional<CMergeData> data;
  /// The one that is placed next.
  std::size_t chosenField = 0;
};
PrintMergeContext& contextOf(WVGDoc& document);

/// What was typed and is in no file is about to go: the user is asked, in these words.
bool mayLoseRecords(WVGDoc& document, TextId question);

/// The bar that the wizard has opened goes with the last drawing that uses it.
void putBarAway(WVGDoc& closing);

/// True when the user has finished the wizard.
bool StartNewPrintMerge(WVGDoc& document);
bool EditPrintMerge(WVGDoc& document);
/// Prints the drawing once for each record that is marked for it.
void PerformPrintMerge(WVGDoc& document);

void addMergeCommands(DocumentCommands& map);

/// Into the text that is being edited, or else where the user clicks.
void placeField(WVGDoc& document);
void registerFieldPlacing(WCmnUI_FrameWrkMgr& frame);
/// Once, before any view is made.
void initializeFieldPlacing();

}  // namespace merge
