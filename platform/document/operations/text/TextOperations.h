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

}  // namespace document::operations
