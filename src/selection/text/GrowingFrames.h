// Frames that are as high as their text, if the user wants them so.
#pragma once

#include "document/Draft.h"
#include "document/WNodeHandle.h"

/// For who has changed texts other than by typing. Locked frames stay as they are.
void growWithText(const document::Nodes& texts);
/// The same within the change itself.
void growWithText(document::Draft& draft, document::NodeId text);
