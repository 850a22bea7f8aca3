// What KeyFrames.h tells of frames, as functions for the table of operations.
#pragma once

#include "document/TransactionTable.h"
#include "document/operations/TimeLines.h"

namespace effects {

Result sequenceFromBlend(document::Work& work);
Result sequenceFromContour(document::Work& work);
Result sequenceFromGroup(document::Work& work);
Result removeFrames(document::Work& work, IDrawFramesData& data);

}  // namespace effects
