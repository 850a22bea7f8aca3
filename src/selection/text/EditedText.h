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
/// Whether some of its letters are selected.
bool TestTextStreamBeingEdited(const ZAdadTransDoc& document, bool alsoInDialog = false);

/// Whether a program works on the text that the user edits in the drawing.
enum class TextEditMode { none, byProgram, onScreen };
TextEditMode GetCurrentTextEditMode(const ZAdadTransDoc& document);

/// For who has changed the text that is edited in the drawing, or its caret, from outside: the
/// change becomes a step, and views, bars and panels look again.
void RefreshEditedTextState(const ZAdadTransDoc& document);

/// Lets the text that is edited in the drawing take part in a step that changes its story.
Result withEditedText(const ZAdadTransDoc& document, const std::function<Result()>& change);

/// What its selected letters have in common, or those that are typed next; nothing while no text is
/// edited in the drawing.
std::optional<TXT_Attributes> GetEditedTextFontInfo(const ZAdadTransDoc& document);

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
