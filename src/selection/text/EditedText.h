// Which text of a drawing the user is editing, for those who need no more than that. `alsoInDialog`
// counts the window for its words as well.
#pragma once

#include "document/TEXT.h"

/// The text that the window for its words is open for; none while that is closed.
WNodeHandle& textInDialog();

/// Null for none.
TEXT* GetTextStreamBeingEditedOnscreen(const ZAdadTransDoc& document, bool alsoInDialog = false);
inline bool CurrentlyEditingTextOnscreen(const ZAdadTransDoc& document, bool alsoInDialog = false) {
  return GetTextStreamBeingEditedOnscreen(document, alsoInDialog) != nullptr;
}
/// Whether some of its letters are selected.
bool TestTextStreamBeingEdited(const ZAdadTransDoc& document, bool alsoInDialog = false);

struct Overprint {
  bool fill = true;
  bool outline = true;
};
/// What all selected letters do, or those that are typed next; nothing while no text is edited.
std::optional<Overprint> GetEditedTextOverprint(const ZAdadTransDoc& document);

/// The frame that has the caret.
WNodeHandle GetTextObjectBeingEdited(const ZAdadTransDoc& document);
/// Whether that is framed text.
bool EditingBulkText(const ZAdadTransDoc& document);
