// What becomes of colours that follow colour styles when the user changes a fill.
#pragma once

#include "fills/Fill.h"

namespace fills {

/// Colours that are as they were go on following their styles, also where others were put in or
/// taken out in front of them. The others follow none.
void keepStyles(Fill& fill, const Fill& before);

}  // namespace fills
