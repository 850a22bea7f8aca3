// Builders of undoable operations on texts.
#pragma once

#include "document/Log.h"
#include "document/operations/text/TextData.h"

/// Makes a step of what was changed through a TEXT since its record was taken.
Result LogTextEdit(const TEXT_GLOBALUNDORECORD& record);
/// The same for texts without a frame, whose step has a name of its own.
Result LogArtisticTextEdit(const TEXT_GLOBALUNDORECORD& record);
/// The same for a text that is edited on the screen: what is typed in one go becomes one step.
Result LogTextUndoRedo(WNodeHandle frame, const TEXT_GLOBALUNDORECORD& record);

/// The story of the first frame goes on in the second, with that one's own text behind it.
Result LogTextLinkFrames(WNodeHandle first, WNodeHandle second, WNodeHandle created = {},
                         WNodeHandle recorded = {});
/// The same for frames that lie in groups.
Result LogTextGroupLinkFrames(WNodeHandle first, WNodeHandle second, WNodeHandle created = {},
                              WNodeHandle recorded = {});
Result LogTextSeparateFrames(const document::Subject& subject);
Result LogTextEditColumns(const document::Subject& subject, const TXT_Columns& columns);

Outcome<document::Nodes> LogTextBreakApart(const document::Subject& subject);
Outcome<document::Nodes> LogTextCombine(const document::Subject& subject);
Result LogTextConvertToParagraph(const document::Subject& subject);
Result LogTextConvertToArtistic(const document::Subject& subject);
Result LogTextChangeCase(const document::Subject& subject, text::Case wanted);
Result LogTextMakeHtml(const document::Subject& subject);
/// Letters that have all that `wanted` sets get what `change` sets.
Result LogTextReplace(const document::Subject& subject, const TXT_Attributes& wanted,
                      const TXT_SetAttributes& change);
Result LogTextFitToFrame(const document::Subject& subject);

/// Nothing to let text run over the objects again.
Result LogTextRepel(const document::Subject& subject, const std::optional<CTxtRepelInfo>& wrap);
Result LogTextFitToPath(WNodeHandle text, WNodeHandle path, const FITTEXTDATA& fit);
Result LogTextPlaceInsidePath(WNodeHandle text, WNodeHandle shape);
