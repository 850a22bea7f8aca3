// Lines that show a body and not something flat: they don't tell it themselves.
#pragma once

#include <vector>

#include "document/CDrawingProfile.h"
#include "document/Node.h"

namespace document {

/// Whether lines show a body of which edges lead out of a plane. They are looked at as `onPage`
/// leaves them.
bool showBody(const std::vector<const Node*>& lines, const CDrawingProfile& profile,
              const Matrix& plane, const Matrix& onPage = {});

}  // namespace document
