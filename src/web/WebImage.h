// The page, or what is selected, as one picture for the web: the user sees what a format does to it
// and how large the file becomes.
#pragma once

#include "module/docview/WVGDoc.h"

namespace web {

void previewAsWebImage(WVGDoc& document);

}  // namespace web
