// Backgrounds of pages that follow a file. A drawing may come from a stranger: no file of this
// machine is read for it before the user has said so.
#pragma once

#include "filters/MovedFiles.h"

class WVGDoc;

namespace links {

/// When a drawing has been opened: asks whether those shall be updated whose files have changed
/// since the drawing has taken them. One that can't be read stays as the drawing has it.
void offerChangedBackgrounds(WVGDoc& document);

/// They were moved with their drawing, and are as it knows them.
void followMovedBackgrounds(WVGDoc& document, const filters::MovedFiles& moved);

/// Before it is saved: it knows the files from now on.
void keepBackgroundFiles(WVGDoc& document);

}  // namespace links
