// Frames that are as high as their text, if the user wants them so.
#pragma once

#include <functional>

#include "base/Result.h"
#include "document/Draft.h"
#include "document/WNodeHandle.h"

class ZAdadTransDoc;

/// For who has changed texts other than by typing. Locked frames stay as they are.
void growWithText(const document::Nodes& texts);
/// The same within the change itself.
void growWithText(document::Draft& draft, document::NodeId text);
/// Carries out a step of the selected texts. Frames that they have grown out of grow in the same
/// one.
Result growWithStep(ZAdadTransDoc& document, const std::function<Result()>& step);
