// What the rows of the table of transactions do with texts.
#pragma once

#include "document/TransactionTable.h"
#include "document/operations/text/TextData.h"

namespace document::operations {

Result textEdit(Work& work, IDrawTextEditData& data);
Result textUndoRedo(Work& work, IDrawTextUndoData& data);
Result changeCase(Work& work, IDrawTextChangeCaseData& data);

Result linkTextFrames(Work& work, IDrawTextLinkFramesData& data);
Result separateTextFrames(Work& work);
Result editColumns(Work& work, IDrawTextColumnsData& data);

/// Texts of several lines become lines, or paragraphs, these words, and words letters.
Result breakTextApart(Work& work);
/// The first text takes over the others.
Result combineTexts(Work& work);
/// Free text gets a frame, and framed text loses it.
Result convertTexts(Work& work);
/// Makes the letters as large as the frames allow.
Result fitTextToFrame(Work& work);

Result replaceAttributes(Work& work, IDrawTextReplaceData& data);
/// Takes away what web pages can't show.
Result makeWebText(Work& work);

Result repelText(Work& work, IDrawTextRepelData& data);
Result fitTextToShape(Work& work, IDrawTextShapeData& data);

}  // namespace document::operations
