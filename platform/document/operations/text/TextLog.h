// Builders of undoable operations on texts.
#pragma once

#include <functional>

#include "document/Log.h"
#include "document/operations/text/TextData.h"

/// What becomes of a text, through its TEXT or in the draft itself. False where it can't be done:
/// then nothing has happened.
using TextChange = std::function<bool(TEXT& text, document::Draft& draft)>;
/// Changes a text, and makes a step of it.
Result LogTextEdit(WNodeHandle text, const TextChange& change);
/// The same for what the user types: in one go it is one step.
Result LogTyping(WNodeHandle text, const TextChange& change);
/// Other words or another look.
Result LogTextEdit(WNodeHandle text, std::shared_ptr<const text::Story> story);

/// Makes a step of what was changed through a TEXT since its record was taken.
Result LogTextEdit(const TEXT_GLOBALUNDORECORD& record);
/// The same for texts without a frame, whose step has a name of its own.
Result LogArtisticTextEdit(const TEXT_GLOBALUNDORECORD& record);
/// The same for a text that is edited on the screen: what is typed in one go becomes one step.
Result LogTextUndoRedo(WNodeHandle frame, const TEXT_GLOBALUNDORECORD& record);

/// The story of the first frame goes on in the second, with that one's own text behind it.
Result LogTextLinkFrames(WNodeHandle first, WNodeHandle second, WNodeHandle created = {},
                         WNodeHandle recorded = {});
Result LogTextSeparateFrames(const document::Subject& subject);
/// In the measures of the page. A frame without columns of its own is one.
Result LogTextEditColumns(const document::Subject& subject, const Each<TXT_Columns>& each);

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

/// How text flows around each object. Those that it runs over have nothing; what makes way again
/// does so at its former distance, unless another one is told.
Result LogTextRepel(const document::Subject& subject, const Each<CTxtRepelInfo>& each);
Result LogTextFitToPath(WNodeHandle text, WNodeHandle path, const FITTEXTDATA& fit);
Result LogTextPlaceInsidePath(WNodeHandle text, WNodeHandle shape);
