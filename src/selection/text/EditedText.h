// Which text of a drawing the user is editing, for those who need no more than that. `alsoInDialog`
// counts the window for its words as well.
#pragma once

#include <functional>

#include "document/TEXT.h"

/// The text that the window for its words is open for; none while that is closed.
WNodeHandle& textInDialog();

/// Null for none.
TEXT* GetTextStreamBeingEditedOnscreen(const ZAdadTransDoc& document, bool alsoInDialog = false);
inline bool CurrentlyEditingTextOnscreen(const ZAdadTransDoc& document, bool alsoInDialog = false) {
  return GetTextStreamBeingEditedOnscreen(document, alsoInDialog) != nullptr;
}

/// Whether a program works on the text that the user edits in the drawing.
enum class TextEditMode { none, byProgram, onScreen };

/// For who has changed the text that is edited in the drawing, or its caret, from outside: the
/// change becomes a step, and views, bars and panels look again.
void RefreshEditedTextState(const ZAdadTransDoc& document);

/// Lets the text that is edited in the drawing take part in a step that changes its story.
Result withEditedText(const ZAdadTransDoc& document, const std::function<Result()>& change);

struct Overprint {
  bool fill = true;
  bool outline = true;
};
/// What all selected letters do, or those that are typed next; nothing while no text is edited.
std::optional<Overprint> GetEditedTextOverprint(const ZAdadTransDoc& document);

/// The frame that has the caret.
WNodeHandle GetTextObjectBeingEdited(const ZAdadTransDoc& document);
